/*
 * Shows the winning move as a loop: the fifteenth tile lifts off the hand, flies to the dashed
 * area and sets off a burst of sparks, while a pill and green group frames follow their own beats.
 * The pieces are timed only by percentages of the shared `LOOP_MS`, so changing one piece's
 * duration would break the sequence.
 */
import { StyleSheet, View } from 'react-native';
import { DecorativeText } from '../../ui/FixedSizeText';
import { keyframes, moveTransforms } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { kfGlow, kfS3, kfS4, kfTapA, LOOP_MS } from '../kit/okeyBeats';
import { OkPill, Tap } from '../kit/okeyKit';
import { at, bg, circle, getHeavyTextStyle } from '../kit/sceneStyles';
import { FifteenthTile, GroupFrame, Hand, TILE_GROUP_FRAMES } from './parts';

/**
 * Passes rotation and scale even when they are neutral, so each step describes the same set of
 * transforms.
 */
const flown = (opacity: number, x: number, y: number, rotate = '0deg', scale = 1) => ({
  opacity,
  transform: moveTransforms(x, y, { rotate }, { scale }),
});

/**
 * The tile starts at (296, 138), so the offset (-133, -82) lands it at (163, 56), inside the
 * marked area. It overshoots to -90 first and then settles. It fades out by 94% and jumps home
 * while invisible, so the return flight isn't seen. The `still` pose below repeats the landing
 * offset and has to change with it.
 */
const kfFinish = keyframes({
  '0%, 8%': flown(1, 0, 0),
  '12%': flown(1, 0, -8, '0deg', 1.05),
  '28%': flown(1, -133, -90, '-10deg', 1.08),
  '32%, 90%': flown(1, -133, -82),
  '94%': flown(0, -133, -82),
  '95%': flown(0, 0, 0),
  '100%': flown(1, 0, 0),
});

/**
 * The move comes before the scale, so the scale shrinks the spark but not its distance.
 */
const outward = (opacity: number, distance: number, scale: number) => ({
  opacity,
  transform: [{ translateY: -distance }, { scale }],
});

/**
 * Waits until 30%, just as the tile settles on the area.
 */
const kfSpark = keyframes({
  '0%, 30%': outward(0, 0, 0.4),
  '33%': outward(1, 10, 1),
  '50%, 100%': outward(0, 58, 0.6),
});

const GOLD = { backgroundColor: '#FDE68A', boxShadow: '0 0 8px #F5C542' };
const BLUE = { backgroundColor: '#7DB4FF', boxShadow: '0 0 8px #3B82F6' };
const GREEN = { backgroundColor: '#6EE7B7', boxShadow: '0 0 8px #10B981' };
/**
 * One look per direction: eight sparks at 45 degrees fill the circle, and a ninth would cover the
 * first. Their wrappers are centred on (179, 85), the middle of both the marked area and the halo.
 */
const SPARKS = [GOLD, BLUE, GOLD, GREEN, GOLD, BLUE, GOLD, GREEN];

const HALO = bg('radial-gradient(circle, rgba(245, 197, 66, 0.4) 0%, rgba(245, 197, 66, 0) 70%)');

/** The player lays the fifteenth tile on the marked area, which finishes the hand. */
export const FinishScene = () => (
  <>
    <A kf={kfGlow} dur={2200} style={[at(129, 35), circle(100), HALO]} />
    <View style={[at(151, 48, 56, 74), s.zone]} />
    <DecorativeText style={[at(151, 104, 56), s.zoneText]}>BİTİR</DecorativeText>
    {SPARKS.map((look, i) => (
      <View key={i} style={[at(176, 82, 6, 6), { transform: [{ rotate: `${45 * i}deg` }] }]}>
        <A kf={kfSpark} dur={LOOP_MS} ease="ease-out" still={false} style={[circle(6), look]} />
      </View>
    ))}
    <A kf={kfS4} dur={LOOP_MS} ease="ease-out" style={at(220, 72)}>
      <OkPill text="ELİ BİTİRDİN" h={24} size={10} />
    </A>
    <Hand y={146} withOkey>
      <A
        kf={kfFinish}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ transform: moveTransforms(-133, -82) }}
        style={at(296, 138)}
      >
        <FifteenthTile />
      </A>
    </Hand>
    {TILE_GROUP_FRAMES.map(({ x, w, down }, i) => (
      <GroupFrame key={i} x={x} y={142 + down} w={w} kf={kfS3} green />
    ))}
    <Tap x={288} y={136} size={48} kf={kfTapA} />
  </>
);

const s = StyleSheet.create({
  zone: {
    borderRadius: 12,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: 'rgba(245, 197, 66, 0.85)',
    backgroundColor: 'rgba(245, 197, 66, 0.12)',
    boxShadow: '0 0 14px rgba(245, 197, 66, 0.35)',
  },
  zoneText: { ...getHeavyTextStyle(9.5, 12, '#FDE68A', 1.2), textAlign: 'center' },
});
