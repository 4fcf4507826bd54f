/*
 * Plays two attempts in one loop: a blue 12 flies to a red run, shakes and goes back, then a red
 * 12 flies to the same gap and stays. The animations share one duration, so their percentages form
 * a common timeline: the refusal takes 6 to 44 percent and the addition starts at 46. Moving one
 * phase means moving the marks that belong to it.
 */
import { StyleSheet, View } from 'react-native';
import { DecorativeText } from '../../ui/FixedSizeText';
import { keyframes, moveTransforms } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { LOOP_MS } from '../kit/okeyBeats';
import { CheckIcon, Label, XIcon } from '../kit/okeyKit';
import { Rack } from '../kit/okeyTable';
import { T, Tile } from '../kit/okeyTiles';
import { at, center, circle, getHeavyTextStyle } from '../kit/sceneStyles';

const tilted = (x: number, y: number, rotate = '0deg') => ({ transform: moveTransforms(x, y, { rotate }) });
const scaled = (opacity: number, scale: number) => ({ opacity, transform: [{ scale }] });

/**
 * From its rack place at 104, 230 the tile moves by 121, -130 to 225, 100, just 8 below the gap at
 * 225, 92, so it never settles in. The alternating tilts make the shake.
 */
const kfWrongTry = keyframes({
  '0%, 6%': tilted(0, 0),
  '20%': tilted(121, -130, '4deg'),
  '23%': tilted(114, -130, '-4deg'),
  '26%': tilted(128, -130, '4deg'),
  '29%': tilted(116, -130, '-3deg'),
  '32%': tilted(121, -130),
  '44%, 100%': tilted(0, 0),
});

/**
 * Appears as the tile arrives at 20 percent and is gone at 42, before the tile is home at 44.
 */
const kfWrongMark = keyframes({
  '0%, 18%': scaled(0, 0.4),
  '22%': scaled(1, 1.15),
  '25%, 36%': scaled(1, 1),
  '42%, 100%': scaled(0, 0.8),
});

/**
 * 180 + 45 and 230 - 138 give 225, 92, exactly the right-hand gap; -144 overshoots by 6 first. The
 * tile fades out before it jumps home, otherwise it would be seen sliding back.
 */
const kfAttach = keyframes({
  '0%, 46%': { opacity: 1, transform: moveTransforms(0, 0) },
  '60%': { opacity: 1, transform: moveTransforms(45, -144) },
  '64%, 90%': { opacity: 1, transform: moveTransforms(45, -138) },
  '94%': { opacity: 0, transform: moveTransforms(45, -138) },
  '95%': { opacity: 0, transform: moveTransforms(0, 0) },
  '100%': { opacity: 1, transform: moveTransforms(0, 0) },
});

/**
 * Drives both the green frame and the label, starting when the tile reaches the run at 60 percent.
 */
const kfAttached = keyframes({
  '0%, 60%': scaled(0, 0.6),
  '65%': scaled(1, 1.12),
  '70%, 88%': scaled(1, 1),
  '94%, 100%': scaled(0, 1),
});

const DEEP = '0 8px 10px rgba(0, 0, 0, 0.45)';

/** A tile that doesn't fit the run on the table is refused. One that fits is added. */
export const AddToMeldScene = () => (
  <>
    <Label text="MASADAKİ SERİ" x={69} y={58} />
    <View style={[at(69, 86, 200, 62), s.tray]} />
    <View style={[at(77, 92, 36, 50), s.dashTile]} />
    <View style={[at(225, 92, 36, 50), s.dashTile]} />
    <Tile t={T('r9')} style={at(114, 92)} />
    <Tile t={T('r10')} style={at(151, 92)} />
    <Tile t={T('r11')} style={at(188, 92)} />
    <A kf={kfAttached} dur={LOOP_MS} ease="ease-out" style={[at(217, 84, 52, 66), s.fits]} />
    <A kf={kfAttached} dur={LOOP_MS} ease="ease-out" style={[at(207, 58), s.done]}>
      <CheckIcon size={11} />
      <DecorativeText style={getHeavyTextStyle(9.5, 12, '#FFFFFF', 1.1)}>İŞLENDİ</DecorativeText>
    </A>
    <Rack y={230} tiles="k5 y2 . y8 . k11 b6 k3">
      <A kf={kfWrongTry} dur={LOOP_MS} style={at(104, 230)}>
        <Tile t={T('b12')} shadow={DEEP} />
      </A>
      <A kf={kfAttach} dur={LOOP_MS} still={{ transform: moveTransforms(45, -138) }} style={at(180, 230)}>
        <Tile t={T('r12')} shadow={DEEP} />
      </A>
    </Rack>
    <A kf={kfWrongMark} dur={LOOP_MS} still={false} style={[at(246, 76), circle(30), center, s.badX]}>
      <XIcon size={14} />
    </A>
  </>
);

/**
 * Only looks live here; positions stay in the scene, where gaps and tiles sit 37 apart: 77, 114,
 * 151, 188, 225.
 */
const s = StyleSheet.create({
  tray: {
    borderRadius: 14,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.08)',
    backgroundColor: 'rgba(5, 12, 28, 0.26)',
  },
  /** A gap for one tile at either end of the run. */
  dashTile: { borderRadius: 7, borderWidth: 1.5, borderStyle: 'dashed', borderColor: 'rgba(255, 255, 255, 0.28)' },
  fits: {
    borderRadius: 11,
    borderWidth: 2.5,
    borderColor: '#34D399',
    boxShadow: '0 0 16px rgba(52, 211, 153, 0.7), inset 0 0 10px rgba(52, 211, 153, 0.35)',
  },
  done: {
    height: 22,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 9,
    borderRadius: 11,
    backgroundColor: '#10B981',
    boxShadow: '0 0 12px rgba(16, 185, 129, 0.6)',
  },
  badX: { backgroundColor: '#EF4444', boxShadow: '0 0 0 4px rgba(239, 68, 68, 0.25), 0 0 14px rgba(239, 68, 68, 0.7)' },
});
