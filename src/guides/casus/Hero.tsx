/*
 * Draws the static banner of the Casus guide: a spy card overlapping two tilted place cards, with
 * a question and an answer beside them. It takes no props and has no animation or state.
 * Everything is laid out by hand on a canvas of 390 by 176, and the order of the elements decides
 * what covers what, from the paper pattern at the back to the speech bubbles in front.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { BazaarIcon } from '../../games/casus/art';
import { MicIcon } from '../../games/social/icons';
import { DecorativeText } from '../../ui/FixedSizeText';
import { PatternedPaper } from '../kit/BrightSceneBackground';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import { Stripes } from '../kit/socialParts';
import { DARK_INDIGO, DEEP_INDIGO, FerryIcon, INDIGO, Lens, PALE_INDIGO, SAMPLE_SECRET_PLACE } from './parts';

/**
 * Builds a map pin whose round head has radius 7 around (x, y) and whose tip is 11 below that
 * centre. The path goes from the tip up the left side, over the top and down the right. pin(35,
 * 124) has its tip at (35, 135). The white dots reuse the same centres, so move each dot along
 * with its pin.
 */
const pin = (x: number, y: number) =>
  `M${x} ${y + 11}C${x - 2} ${y + 7} ${x - 7} ${y + 5} ${x - 7} ${y}A7 7 0 0 1 ${x + 7} ${y}C${x + 7} ${y + 5} ${x + 2} ${y + 7} ${x} ${y + 11}Z`;

interface PlaceCardProps {
  x: number;
  rot: number;
  name: string;
  /**
   * The picture should fit a card 82 wide. Both callers pass one of width 62, which leaves 10 on
   * each side.
   */
  icon: ReactNode;
}
/**
 * The height and top are fixed, so callers choose just the position across and the tilt. Clipping
 * in the place style is what rounds the upper corners of the full-width header.
 */
const PlaceCard = ({ x, rot, name, icon }: PlaceCardProps) => (
  <View style={[at(x, 34, 82, 110), styles.place, tiltStyle(rot)]}>
    <View style={[styles.placeHead, center]}>
      <DecorativeText style={getHeavyTextStyle(8.5, 11, '#E0E7FF', 1.2)}>YER</DecorativeText>
    </View>
    <View style={styles.picture}>{icon}</View>
    <DecorativeText style={getHeavyTextStyle(11.5, 15, '#1E1B4B')}>{name}</DecorativeText>
  </View>
);

/**
 * A soft white glow behind the cards. Its box, 300 wide from x 45, is centred on 195, the middle
 * of the banner, and it fades to nothing before the corners.
 */
const LIGHT = bg('radial-gradient(closest-side, rgba(255, 255, 255, 0.8) 0%, rgba(255, 255, 255, 0) 100%)');

/** Two place cards, and the card of the spy, who doesn't know the secret place. */
export const CasusHero = () => (
  <View style={[styles.hero, bg('linear-gradient(180deg, #F5F7FF 0%, #D3DAFE 100%)')]}>
    <PatternedPaper width={390} height={176} step={26} color={INDIGO} opacity={0.1} lines />
    <View style={[at(45, 16, 300, 160), LIGHT]} />
    <View style={fill}>
      <Svg width={390} height={176}>
        <Path
          d="M18 140C60 116 88 164 130 120M262 46C300 18 334 78 372 50"
          fill="none"
          stroke="#6366F1"
          strokeOpacity={0.45}
          strokeWidth={1.5}
          strokeDasharray={[4, 5]}
        />
        <Path d={pin(35, 124)} fill="#EC4899" />
        <Path d={pin(363, 40)} fill="#F59E0B" />
        <Circle cx={35} cy={124} r={2.4} fill="#FFFFFF" />
        <Circle cx={363} cy={40} r={2.4} fill="#FFFFFF" />
      </Svg>
    </View>
    <PlaceCard x={92} rot={-13} name="Vapur" icon={<FerryIcon width={62} />} />
    <PlaceCard
      x={216}
      rot={13}
      name={SAMPLE_SECRET_PLACE}
      icon={<BazaarIcon width={62} color={DARK_INDIGO} strokeWidth={2.4} />}
    />
    <View style={[at(152, 22, 86, 116), center, styles.spy]}>
      <Stripes w={86} h={116} step={12} color="#3730A3" />
      <View style={[circle(52), center, styles.secret]}>
        <DecorativeText style={getHeavyTextStyle(32, 38, '#FFFFFF')}>?</DecorativeText>
      </View>
      <DecorativeText style={getHeavyTextStyle(9, 12, '#E0E7FF', 1.6)}>CASUS</DecorativeText>
    </View>
    <View style={at(238, 104)}>
      <Lens />
    </View>
    <View style={[at(14, 52), styles.bubble, styles.question]}>
      <MicIcon size={11} color={INDIGO} strokeWidth={2.6} />
      <DecorativeText style={[getHeavyTextStyle(10.5, 13, DEEP_INDIGO), styles.said, styles.asked]}>
        Buraya kimlerle gelinir?
      </DecorativeText>
    </View>
    <View style={[styles.bubble, styles.answer]}>
      <DecorativeText style={[getHeavyTextStyle(10.5, 13, '#FFFFFF'), styles.said, styles.answered]}>
        Herkesle, hep kalabalık!
      </DecorativeText>
    </View>
  </View>
);

/**
 * The hero size is repeated in the pattern and the Svg, so the three must change together. Touches
 * pass through the whole banner. The cards are symmetric around x 195: the spy card spans 152 to
 * 238 and covers 22 of each place card's untilted box. The answer is pinned by its right edge, so
 * longer text grows toward the middle, and the maxWidth values make both sentences wrap.
 */
const styles = StyleSheet.create({
  hero: { width: 390, height: 176, overflow: 'hidden', pointerEvents: 'none' },
  place: {
    alignItems: 'center',
    overflow: 'hidden',
    borderRadius: 12,
    backgroundColor: '#FFFDF7',
    boxShadow: '0 8px 18px rgba(49, 46, 129, 0.22)',
  },
  placeHead: { width: '100%', height: 22, ...bg('linear-gradient(90deg, #6366F1 0%, #4338CA 100%)') },
  picture: { marginTop: 10, marginBottom: 6 },
  spy: {
    gap: 8,
    overflow: 'hidden',
    borderRadius: 13,
    borderWidth: 2,
    borderColor: '#A5B4FC',
    backgroundColor: DEEP_INDIGO,
    boxShadow: '0 12px 24px rgba(30, 27, 75, 0.4), 0 0 22px rgba(99, 102, 241, 0.5)',
  },
  secret: { borderWidth: 1.5, borderColor: 'rgba(165, 180, 252, 0.7)', backgroundColor: 'rgba(17, 14, 60, 0.72)' },
  bubble: { ...rowStyle, paddingVertical: 6, paddingHorizontal: 9, borderRadius: 12, borderWidth: 1 },
  question: {
    alignItems: 'flex-start',
    gap: 5,
    borderBottomLeftRadius: 3,
    borderColor: PALE_INDIGO,
    backgroundColor: 'rgba(255, 255, 255, 0.94)',
  },
  answer: {
    position: 'absolute',
    top: 64,
    right: 14,
    borderBottomRightRadius: 3,
    borderColor: 'rgba(165, 180, 252, 0.5)',
    backgroundColor: DARK_INDIGO,
  },
  said: { fontWeight: '700' },
  asked: { maxWidth: 92 },
  answered: { maxWidth: 80 },
});
