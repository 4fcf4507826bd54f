/*
 * Plays one turn in a loop: a tile moves from the stock into the gap on the rack, and another goes
 * from the rack to the player's discards. Positions are scene coordinates, also for the children
 * of the rack, so a tile's start plus its offset must land on its target. The thrown tile, for
 * example, rests at 294 − 6 = 288 and 226 − 138 = 88, which is 6 inside the discard slot at 282,
 * 82.
 */
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { keyframes, moveTransforms } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { kfTapA, kfTapB, kfThrow, LOOP_MS } from '../kit/okeyBeats';
import { Label, Tap } from '../kit/okeyKit';
import { Pile, Rack, s, TurnBadge } from '../kit/okeyTable';
import { T, Tile } from '../kit/okeyTiles';
import { at, fill } from '../kit/sceneStyles';

/**
 * Offset from the tile's place on the stock, with a scale that is passed on even when it is 1.
 */
const drawn = (x: number, y: number, scale = 1) => moveTransforms(x, y, { scale });

/**
 * The tile starts at 161, 74, and the offset 57, 152 brings it to 218, 226, the corner of the
 * empty slot. It lifts by 8, drops 4 too far, bounces 4 too high and then settles. It fades out
 * where it lies, so the jump back to the stock happens at opacity 0. Moving the slot or the start
 * means changing these offsets and the still style in the scene.
 */
const kfDrawStock = keyframes({
  '0%, 10%': { opacity: 0, transform: drawn(0, 0) },
  '14%': { opacity: 1, transform: drawn(0, -8, 1.06) },
  '36%': { opacity: 1, transform: drawn(57, 156) },
  '40%': { opacity: 1, transform: drawn(57, 148) },
  '44%, 92%': { opacity: 1, transform: drawn(57, 152) },
  '97%, 100%': { opacity: 0, transform: drawn(57, 152) },
});

/** Arrows from the left neighbour's discards and the stock to the rack, and from there to the player's own discards. */
const ARROWS = (
  <Svg style={fill} width={358} height={330} fill="none" strokeWidth={2} strokeLinecap="round" strokeLinejoin="round">
    <Path d="M64 150C84 196 180 176 222 222" stroke="rgba(255, 255, 255, 0.14)" strokeDasharray="4 6" />
    <Path d="M184 136C186 172 226 168 232 214" stroke="rgba(255, 255, 255, 0.3)" strokeDasharray="4 6" />
    <Path d="M314 218C318 196 310 180 308 152" stroke="rgba(255, 255, 255, 0.3)" strokeDasharray="4 6" />
    <Path d="M225.5 207L232 214L237 206M302 159L308 152L314 159" stroke="rgba(255, 255, 255, 0.3)" />
  </Svg>
);

/** The player draws a tile from the stock and discards another. */
export const TurnScene = () => (
  <>
    <TurnBadge />
    <Label text="SOLUNDAKİ" x={12} y={58} w={80} />
    <Label text="İSTİF" x={139} y={46} w={80} />
    <Label text="ATTIĞIN" x={266} y={58} w={80} />
    <View style={[at(28, 82, 48, 62), s.discard]} />
    <Tile t={T('b3')} style={at(34, 88)} />
    <View style={[at(282, 82, 48, 62), s.discard, s.own]} />
    {ARROWS}
    <Pile count={20} />
    <Tap x={153} y={73} size={52} kf={kfTapA} />
    <Rack y={226} tiles="k5 y2 b12 y8 r4 . k11">
      <View style={[at(218, 226, 36, 50), s.emptySlot]} />
      <A
        kf={kfThrow}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ transform: moveTransforms(-6, -138) }}
        style={at(294, 226)}
      >
        <Tile t={T('y12')} />
      </A>
      <A
        kf={kfDrawStock}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ transform: moveTransforms(57, 152) }}
        style={at(161, 74)}
      >
        <Tile t={T('r8')} glow="white" shadow="0 8px 10px rgba(0, 0, 0, 0.45)" />
      </A>
    </Rack>
    <Tap x={288} y={227} size={48} kf={kfTapB} />
  </>
);
