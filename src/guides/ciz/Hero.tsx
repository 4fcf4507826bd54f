/*
 * Draws the 390 by 176 banner of a drawing game as one fixed composition: patterned paper, a glow,
 * a tilted sheet with a cat, a pencil, two guesses, a winning answer and a colour palette. It has
 * no state and no animation of its own, and later siblings cover earlier ones. The cat reuses
 * CAT_PATHS but takes just three whiskers, and its tail is stroked with a 40-unit dash followed by
 * a 200-unit gap, so the line stops partway.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, G, Path, Polygon, Rect } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { PatternedPaper } from '../kit/BrightSceneBackground';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { at, bg, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';
import { KeyboardIcon } from '../kit/socialMotion';
import { BLUE, BROWN, CAT_PATHS, CORAL, DEEP_GRAD, GREEN, NAVY, Pencil, TEAL, YELLOW } from './parts';

/**
 * The empty slot skips the third name. Removing that comma would silently give FOUR a different
 * player.
 */
const [ONE, TWO, , FOUR] = SAMPLE_PLAYER_NAMES;

/**
 * The caller passes the guess text as children because its look carries the meaning: a rejected
 * guess is grey and struck through, an open one is navy. Face and keyboard icon stay the same for
 * both.
 */
const Guess = ({ x, y, name, children }: { x: number; y: number; name: string; children: ReactNode }) => (
  <View style={[at(x, y), styles.guess]}>
    <Face name={name} size={20} />
    <KeyboardIcon size={12} />
    {children}
  </View>
);

/**
 * Fades to transparent at the nearest edge, so the box shows no outline. At 25,-8 with size 340 by
 * 192 its centre is 195,88, exactly the middle of the banner; the 8 points that stick out above
 * and below are clipped by the hero's hidden overflow.
 */
const LIGHT = bg('radial-gradient(closest-side, rgba(255, 255, 255, 0.8) 0%, rgba(255, 255, 255, 0) 100%)');

/** A drawing of a cat whose tail isn't finished, and the other players' guesses. */
export const CizHero = () => (
  <View style={[styles.hero, bg('linear-gradient(180deg, #F0FDFA 0%, #C9F3EC 100%)')]}>
    <PatternedPaper width={390} height={176} step={14} color={TEAL} opacity={0.16} />
    <View style={[at(25, -8, 340, 192), LIGHT]} />
    <View style={fill}>
      <Svg width={390} height={176}>
        <G transform="rotate(-4 195 92) translate(118 24)">
          <Rect x={3} y={6} width={150} height={126} rx={12} fill="#134E4A" fillOpacity={0.18} />
          <Rect width={150} height={126} rx={12} fill="#FFFDF7" stroke="#E7E1D3" />
          <G fill="none" stroke={NAVY} strokeWidth={3.2} strokeLinecap="round" strokeLinejoin="round">
            <Path d={CAT_PATHS.head + CAT_PATHS.ears + CAT_PATHS.mouth + CAT_PATHS.whiskers.slice(0, 3).join('')} />
            <Path d={CAT_PATHS.tail} stroke={CORAL} strokeDasharray={[40, 200]} />
          </G>
          <Circle cx={64} cy={53} r={3.4} fill={NAVY} />
          <Circle cx={84} cy={53} r={3.4} fill={NAVY} />
          <Polygon points="70,61 78,61 74,67" fill={CORAL} />
        </G>
      </Svg>
    </View>
    <View style={[at(232, 62, 80, 60), styles.pencil]}>
      <Pencil w={80} />
    </View>
    <Guess x={16} y={52} name={ONE}>
      <DecorativeText style={[getHeavyTextStyle(11.5, 15, '#94A3B8'), styles.wrong]}>Ördek mi?</DecorativeText>
    </Guess>
    <Guess x={30} y={104} name={FOUR}>
      <DecorativeText style={getHeavyTextStyle(11.5, 15, NAVY)}>Tavuk?</DecorativeText>
    </Guess>
    <View style={styles.right}>
      <Face name={TWO} size={22} />
      <KeyboardIcon size={13} color="#ECFDF5" strokeWidth={2.2} />
      <DecorativeText style={getHeavyTextStyle(13, 16, '#FFFFFF')}>bildi!</DecorativeText>
      <View style={styles.points}>
        <DecorativeText style={getHeavyTextStyle(10.5, 13, BROWN)}>+100</DecorativeText>
      </View>
    </View>
    <View style={styles.palette}>
      {[NAVY, CORAL, YELLOW, BLUE, GREEN].map((color) => (
        <View key={color} style={[circle(10), { backgroundColor: color }, color === NAVY && styles.taken]} />
      ))}
    </View>
  </View>
);

/**
 * `hero` ignores touches and clips whatever leaves its frame. `pencil` turns around the point
 * 14,56 inside its 80 by 60 box, so changing the angle swings the pencil about that point instead
 * of its middle. `right` and `palette` are anchored to the right edge and widen leftwards when
 * their content grows. `taken` rings the navy swatch, the colour the cat's outline is drawn in.
 */
const styles = StyleSheet.create({
  hero: { width: 390, height: 176, overflow: 'hidden', pointerEvents: 'none' },
  pencil: { transform: [{ rotate: '76deg' }], transformOrigin: [14, 56, 0] },
  guess: {
    ...rowStyle,
    height: 30,
    gap: 5,
    paddingLeft: 5,
    paddingRight: 10,
    borderRadius: 15,
    borderBottomLeftRadius: 4,
    borderWidth: 1,
    borderColor: '#CCFBF1',
    backgroundColor: '#FFFFFF',
    boxShadow: '0 4px 10px rgba(27, 42, 74, 0.1)',
  },
  wrong: { textDecorationLine: 'line-through' },
  right: {
    ...rowStyle,
    position: 'absolute',
    top: 46,
    right: 16,
    height: 34,
    gap: 5,
    paddingHorizontal: 6,
    borderRadius: 17,
    borderBottomRightRadius: 4,
    borderWidth: 1,
    borderColor: '#5EEAD4',
    boxShadow: '0 4px 14px rgba(13, 148, 136, 0.45)',
    ...bg(DEEP_GRAD),
  },
  points: { paddingVertical: 2, paddingHorizontal: 6, borderRadius: 9, backgroundColor: YELLOW },
  palette: {
    ...rowStyle,
    position: 'absolute',
    top: 130,
    right: 12,
    height: 28,
    gap: 7,
    paddingHorizontal: 10,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#CCFBF1',
    backgroundColor: '#FFFFFF',
  },
  taken: { boxShadow: '0 0 0 2px #CBD5E1' },
});
