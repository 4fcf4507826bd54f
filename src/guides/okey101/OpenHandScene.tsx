/*
 * Draws a looping scene in which three tile groups on a rack light up in turn while a counter
 * climbs from 0 to 103 and passes the 101 needed to open. The animated layers use LOOP_MS as their
 * duration, so percentages in one keyframe set line up with the same percentages in another.
 * GROUPS places the points, frames and names, while TILES places the tiles under them, so the two
 * lists must change together. Order in the JSX is paint order: the rack front covers the foot of
 * the tiles, and the frames come after it to stay visible.
 */
import { StyleSheet, View } from 'react-native';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { kfReady, kfS1, kfS3, kfS5, kfTapC, LOOP_MS } from '../kit/okeyBeats';
import { CheckIcon, Tap } from '../kit/okeyKit';
import { RackBack, RackFront, T, Tile } from '../kit/okeyTiles';
import { at, center, circle, fill, getHeavyTextStyle } from '../kit/sceneStyles';
import { OpenButton } from './OpenButton';

/**
 * Opacity of the starting number. It is back at 1 by 97%, matching its value at 0%, so the loop
 * restarts without a jump. Every fade between numbers shares its two percentages with the number
 * that takes over.
 */
const kfCount0 = keyframes({
  '0%, 12%': { opacity: 1 },
  '14%, 94%': { opacity: 0 },
  '97%, 100%': { opacity: 1 },
});
/**
 * Shows 11 + 12 + 13 = 36. It fades in over 12% to 14%, exactly while the 0 fades out, and leaves
 * over 36% to 38%.
 */
const kfCount36 = keyframes({ '0%, 12%': { opacity: 0 }, '14%, 36%': { opacity: 1 }, '38%, 100%': { opacity: 0 } });
/**
 * Adds the four tens: 36 + 40 = 76.
 */
const kfCount76 = keyframes({ '0%, 36%': { opacity: 0 }, '38%, 60%': { opacity: 1 }, '62%, 100%': { opacity: 0 } });
/**
 * Adds 8 + 9 + 10 = 27, so 76 + 27 = 103. It gives way to the 0 again between 94% and 97%.
 */
const kfCount103 = keyframes({
  '0%, 60%': { opacity: 0 },
  '62%, 94%': { opacity: 1 },
  '97%, 100%': { opacity: 0 },
});

/**
 * Share of 101 reached at each stop: 36 / 101 is about 0.36, 76 / 101 about 0.75, and 103 is held
 * at 1 so the bar never outgrows its track. Each move starts slightly before the number changes
 * and, while filling, ends slightly after it, as with 35% to 40% around the change at 36% to 38%.
 */
const kfBarFill = keyframes({
  '0%, 11%': { transform: [{ scaleX: 0.001 }] },
  '16%, 35%': { transform: [{ scaleX: 0.36 }] },
  '40%, 59%': { transform: [{ scaleX: 0.75 }] },
  '64%, 92%': { transform: [{ scaleX: 1 }] },
  '97%, 100%': { transform: [{ scaleX: 0.001 }] },
});

/** Keyframes of the rim that lights up around the button when there are enough points. */
const kfRim = keyframes({
  '0%, 62%': { opacity: 0, transform: [{ scale: 1 }] },
  '65%': { opacity: 0.4, transform: [{ scale: 1 }] },
  '79%': { opacity: 1, transform: [{ scale: 1.04 }] },
  '93%': { opacity: 0.4, transform: [{ scale: 1 }] },
  '97%, 100%': { opacity: 0, transform: [{ scale: 1 }] },
});

/**
 * One of the numbers stacked in the same box, where opacity alone decides which is seen. Linear
 * easing keeps two crossing fades complementary: halfway through, both are at 0.5. The green
 * number hands A a still style with opacity 1, the others hand it false.
 */
const Num = ({ kf, text, green = false }: { kf: Keyframes; text: string; green?: boolean }) => (
  <A kf={kf} dur={LOOP_MS} ease="linear" still={green && { opacity: 1 }} style={fill}>
    <DecorativeText style={[s.counterNum, green && s.green]}>{text}</DecorativeText>
  </A>
);

/** Counts the points of the groups on the rack, out of the 101 that are needed. */
const Counter = () => (
  <View style={[at(113, 46, 132, 46), center, s.counter]}>
    <View style={s.value}>
      <Num kf={kfCount0} text="0" />
      <Num kf={kfCount36} text="36" />
      <Num kf={kfCount76} text="76" />
      <Num kf={kfCount103} text="103" green />
    </View>
    <DecorativeText style={s.counterOf}>/101</DecorativeText>
    <View style={s.barTrack}>
      <A kf={kfBarFill} dur={LOOP_MS} ease="ease-out" style={s.bar} />
    </View>
    <A kf={kfReady} dur={LOOP_MS} style={[fill, s.counterRing]} />
    <A kf={kfReady} dur={LOOP_MS} style={[at(118, -8), circle(22), center, s.counterCheck]}>
      <CheckIcon />
    </A>
  </View>
);

/** Left edge, width, beat, points and name of each group on the rack. */
const GROUPS = [
  [18, 92, kfS1, '+36', 'SERİ'],
  [116, 121, kfS3, '+40', 'PER'],
  [243, 92, kfS5, '+27', 'SERİ'],
] as const;

/**
 * Left edge and code of each tile. Tiles are 28 wide and 29 apart, with 12 free between groups:
 * the first ends at 80 + 28 = 108 and the next starts at 120. Each group starts 4 left of its
 * first tile. The left edge serves as the React key because b10 appears twice.
 */
const TILES = [
  [22, 'r11'],
  [51, 'r12'],
  [80, 'r13'],
  [120, 'k10'],
  [149, 'b10'],
  [178, 'y10'],
  [207, 'r10'],
  [247, 'b8'],
  [276, 'b9'],
  [305, 'b10'],
] as const;

/** The points of runs and groups add up. From 101 on, the hand may be opened. */
export const OpenHandScene = () => (
  <>
    <Counter />
    {GROUPS.map(([x, width, kf, points]) => (
      <A key={x} kf={kf} dur={LOOP_MS} ease="ease-out" style={at(x, 100, width)}>
        <DecorativeText style={s.plus}>{points}</DecorativeText>
      </A>
    ))}
    <RackBack x={12} y={144} w={334} h={28} r={7} />
    {TILES.map(([x, code]) => (
      <Tile key={x} t={T(code)} w={28} h={39} shadow="0 2px 3px rgba(0, 0, 0, 0.3)" style={at(x, 128)} />
    ))}
    <RackFront x={6} y={161} w={346} h={22} r={10} />
    {GROUPS.map(([x, width, kf]) => (
      <A key={x} kf={kf} dur={LOOP_MS} ease="ease-out" style={[at(x, 123, width, 49), s.frame]} />
    ))}
    {GROUPS.map(([x, width, , , name]) => (
      <DecorativeText key={x} style={[at(x, 190, width), s.groupName]}>
        {name}
      </DecorativeText>
    ))}
    <A kf={kfRim} dur={LOOP_MS} style={[at(119, 220, 120, 54), s.rim]} />
    <OpenButton y={224} label="SERİ AÇ" tiles={['r1', 'r2', 'r3']} />
    <Tap x={151} y={218} size={56} kf={kfTapC} />
  </>
);

/**
 * The bar scales from its left edge through transformOrigin; from the centre it would grow both
 * ways. Numbers are right-aligned so that their last digit stays beside the "/101" when 0 becomes
 * 36 or 103. The check mark reaches 8 past the counter's top and right edges, so the counter must
 * not clip its children.
 */
const s = StyleSheet.create({
  counter: {
    flexDirection: 'row',
    gap: 3,
    borderRadius: 23,
    backgroundColor: 'rgba(10, 19, 38, 0.82)',
    boxShadow: '0 6px 14px rgba(0, 0, 0, 0.35)',
  },
  value: { width: 48, height: 28 },
  counterNum: { ...getHeavyTextStyle(24, 28, '#FFFFFF'), textAlign: 'right' },
  green: { color: '#6EE7B7', textShadowColor: 'rgba(52, 211, 153, 0.7)', textShadowRadius: 10 },
  counterOf: { ...getHeavyTextStyle(13, 16, 'rgba(205, 220, 245, 0.66)'), paddingTop: 6 },
  barTrack: {
    position: 'absolute',
    left: 18,
    right: 18,
    bottom: 6,
    height: 3,
    borderRadius: 1.5,
    backgroundColor: 'rgba(255, 255, 255, 0.12)',
  },
  bar: {
    height: 3,
    borderRadius: 1.5,
    backgroundColor: '#F5C542',
    boxShadow: '0 0 6px rgba(245, 197, 66, 0.8)',
    transformOrigin: '0% 50%',
  },
  counterRing: {
    borderRadius: 23,
    borderWidth: 1.5,
    borderColor: '#34D399',
    boxShadow: '0 0 14px rgba(52, 211, 153, 0.55)',
  },
  counterCheck: { backgroundColor: '#10B981', boxShadow: '0 0 10px rgba(16, 185, 129, 0.7)' },
  plus: {
    ...getHeavyTextStyle(15, 19, '#FFD5CC'),
    textAlign: 'center',
    textShadowColor: 'rgba(232, 93, 76, 0.9)',
    textShadowRadius: 8,
  },
  frame: {
    borderRadius: 8,
    borderWidth: 2,
    borderColor: '#FF8A7A',
    backgroundColor: 'rgba(255, 138, 122, 0.1)',
    boxShadow: '0 0 12px rgba(232, 93, 76, 0.55)',
  },
  rim: { borderRadius: 20, borderWidth: 2.5, borderColor: '#FFD35E', backgroundColor: 'rgba(255, 211, 94, 0.16)' },
  groupName: { ...getHeavyTextStyle(9.5, 12, 'rgba(255, 255, 255, 0.55)', 1.2), textAlign: 'center' },
});
