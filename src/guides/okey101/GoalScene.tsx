/*
 * Moves three run tiles and then three group tiles from the rack into two labelled areas, and
 * brings them all back before the loop restarts. The labels give the sums of the tiles: 9 + 10 +
 * 11 = 30 and 3 × 7 = 21.
 */
import { View } from 'react-native';
import { type Keyframes, keyframes, moveTransforms } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { TONE_101 } from '../kit/feltStage';
import { kfS2, kfS4, LOOP_MS } from '../kit/okeyBeats';
import { Star, ToneTag } from '../kit/okeyKit';
import { Rack, s } from '../kit/okeyTable';
import { T, Tile } from '../kit/okeyTiles';
import { at, center } from '../kit/sceneStyles';

/**
 * The first tile goes from 28, 226 to 59, 104, which is 6 right of and 8 below the corner of its
 * area at 53, 96.
 */
const kfLayRun = keyframes({
  '0%, 8%': { transform: moveTransforms(0, 0) },
  '22%': { transform: moveTransforms(31, -128) },
  '26%, 86%': { transform: moveTransforms(31, -122) },
  '96%, 100%': { transform: moveTransforms(0, 0) },
});

/**
 * Starts at 32 percent, after the run has settled at 26. Here 142 + 45 = 187, again 6 inside the
 * area at 181.
 */
const kfLayGroup = keyframes({
  '0%, 32%': { transform: moveTransforms(0, 0) },
  '46%': { transform: moveTransforms(45, -128) },
  '50%, 86%': { transform: moveTransforms(45, -122) },
  '96%, 100%': { transform: moveTransforms(0, 0) },
});

/**
 * Laid over the slot with the same box, so the two edges must keep matching.
 */
const FRAME = {
  borderRadius: 14,
  borderWidth: 2,
  borderColor: 'rgba(255, 138, 122, 0.95)',
  backgroundColor: 'rgba(232, 93, 76, 0.16)',
  boxShadow: '0 0 20px rgba(232, 93, 76, 0.55)',
};

/** The area for three tiles, labelled with the kind and the points of their group. */
const Laid = ({ x, kf, text }: { x: number; kf: Keyframes; text: string }) => (
  <>
    <View style={[at(x, 96, 124, 66), s.slot]} />
    <A kf={kf} dur={LOOP_MS} ease="ease-out" style={[at(x, 96, 124, 66), FRAME]} />
    <A kf={kf} dur={LOOP_MS} ease="ease-out" style={[at(x, 66, 124), center]}>
      <ToneTag text={text} tone={TONE_101} />
    </A>
  </>
);

/**
 * The still pose repeats the resting shift of the keyframes, so a new target has to be entered in
 * both.
 */
const RUN = { kf: kfLayRun, still: { transform: moveTransforms(31, -122) } };
const GROUP = { kf: kfLayGroup, still: { transform: moveTransforms(45, -122) } };

/** Position on the rack, tile, flight, and delay within the group in milliseconds. */
const FLYING = [
  [28, 'r9', RUN, 0],
  [66, 'r10', RUN, 70],
  [104, 'r11', RUN, 140],
  [142, 'k7', GROUP, 0],
  [180, 'b7', GROUP, 70],
  [218, 'y7', GROUP, 140],
] as const;

/** A run and a group move from the rack to the table. */
export const GoalScene = () => (
  <>
    <Laid x={53} kf={kfS2} text="SERİ · 30" />
    <Laid x={181} kf={kfS4} text="PER · 21" />
    <Rack y={226} tiles=". . . . . . b2 y12">
      {FLYING.map(([x, code, flight, delay]) => (
        <A key={code} {...flight} dur={LOOP_MS} delay={delay} ease="ease-out" style={at(x, 226)}>
          <Tile t={T(code)} />
        </A>
      ))}
    </Rack>
    <Star x={44} y={82} size={12} />
    <Star x={306} y={90} size={9} delay={-1200} />
  </>
);
