/*
 * Supplies the shared parts of the tile games' guides: small icons, twinkling stars, tap rings,
 * labels, tags and panels for the animated scenes, and score rows for the points tabs. The
 * components are stateless, and the moving ones hand their keyframes to `A`. A `Tap` runs for
 * `LOOP_MS`, so that it keeps time with other pieces that use the same loop, while a `Star` has
 * its own duration. `toFullRules` stands apart and only reshapes rule data.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { type Keyframes, keyframes } from '../frame/keyframes';
import { A } from '../frame/Layer';
import type { FullRulesSectionData } from '../guide';
import type { TileGameGuideColors } from './feltStage';
import { LOOP_MS } from './okeyBeats';
import { at, bg, circle, getHeavyTextStyle } from './sceneStyles';

/** Converts a tile game's rules to the full rules of its guide. Leaves out any examples. */
export const toFullRules = (sections: readonly { title: string; lines: readonly string[] }[]): FullRulesSectionData[] =>
  sections.map(({ title, lines }) => ({ title, items: lines }));

// ---- Icons

interface IconProps {
  size?: number;
  color?: string;
}

/**
 * `OkPill` passes no colour to either icon, so there the colour is left to `LineIcon`.
 */
export const CheckIcon = ({ size = 13, color }: IconProps) => (
  <LineIcon d="M5 12.5L9.5 17L19 7.5" size={size} color={color} strokeWidth={3.2} />
);
export const XIcon = ({ size = 12, color }: IconProps) => (
  <LineIcon d="M7 7L17 17M17 7L7 17" size={size} color={color} strokeWidth={3.4} />
);

// ---- Parts of the scenes

const kfStar = keyframes({
  '0%, 100%': { opacity: 0.15, transform: [{ scale: 0.5 }, { rotate: '0deg' }] },
  '50%': { opacity: 1, transform: [{ scale: 1.15 }, { rotate: '45deg' }] },
});

/**
 * Four tips at the middle of the edges of a 24 by 24 view box, joined by curves that bend in
 * towards the centre. Changing these bounds means changing the `viewBox` in `Star` too.
 */
const STAR = 'M12 0C12.8 7.2 16.8 11.2 24 12C16.8 12.8 12.8 16.8 12 24C11.2 16.8 7.2 12.8 0 12C7.2 11.2 11.2 7.2 12 0Z';

interface StarProps {
  x: number;
  y: number;
  size: number;
  color?: string;
  dur?: number;
  delay?: number;
}

/**
 * `x` and `y` are the top left corner of the star at its normal size. The keyframes scale it
 * between 0.5 and 1.15 of `size`, so at its peak a star of 20 is 23 wide and needs some room
 * around it.
 */
export const Star = ({ x, y, size, color = '#FFFFFF', dur = 2400, delay }: StarProps) => (
  <A kf={kfStar} dur={dur} delay={delay} still={{ opacity: 0.7 }} style={at(x, y, size, size)}>
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Path d={STAR} fill={color} />
    </Svg>
  </A>
);

/** A ring under a finger that taps. */
export const Tap = ({ x, y, size, kf }: { x: number; y: number; size: number; kf: Keyframes }) => (
  <A kf={kf} dur={LOOP_MS} ease="ease-out" still={false} style={[at(x, y), circle(size), st.tap]} />
);

interface LabelProps {
  text: string;
  x: number;
  y: number;
  /** Centres the label in a box of this width. A longer label extends beyond it on both sides. */
  w?: number;
}

/**
 * With `w`, the box is widened by 20 on each side, which keeps its centre and gives a longer label
 * room. For `x` 100 and `w` 60 it runs from 80 to 180, and its centre is 130, the same as 100 +
 * 30. Without `w`, or with 0, `x` is the left edge of the label itself.
 */
export const Label = ({ text, x, y, w }: LabelProps) => (
  <View style={w ? [at(x - 20, y, w + 40), st.centred] : at(x, y)}>
    <View style={st.label}>
      <DecorativeText style={st.labelText}>{text}</DecorativeText>
    </View>
  </View>
);

/**
 * `grad` holds complete colours and can be used as it is, but `glow` holds bare numbers and has to
 * be wrapped in `rgba()` with an opacity.
 */
export const ToneTag = ({ text, tone: { grad, glow } }: { text: string; tone: TileGameGuideColors }) => (
  <View
    style={[
      st.tag,
      bg(`linear-gradient(135deg, ${grad[0]} 0%, ${grad[1]} 100%)`),
      { boxShadow: `0 4px 10px rgba(${glow}, 0.45)` },
    ]}
  >
    <DecorativeText style={st.tagText}>{text}</DecorativeText>
  </View>
);

/**
 * The panel is 318 wide and starts at 20, so it leaves an equal margin in a scene 358 wide. Its
 * border takes 1 on each side, which is why the title is centred in a width of 316. The title is
 * placed absolutely and takes no space, so the children must leave room for it.
 */
interface OkeyGuideBottomPanelProps {
  y: number;
  h: number;
  title: string;
  children: ReactNode;
}

/** A dark glass panel across the bottom of a scene. */
export const OkeyGuideBottomPanel = ({ y, h, title, children }: OkeyGuideBottomPanelProps) => (
  <View style={[at(20, y, 318, h), st.panel]}>
    <DecorativeText style={[at(0, 10, 316), st.panelTitle]}>{title}</DecorativeText>
    {children}
  </View>
);

interface OkPillProps {
  text: string;
  ok?: boolean;
  /**
   * Half of this is the corner radius, so the ends stay round at any height.
   */
  h?: number;
  /**
   * Font size. The line height follows as `size + 3`, so the default 10.5 gives 13.5, which fits
   * the default height of 26. A larger text may need a larger `h`.
   */
  size?: number;
}

/** A pill with a check mark, or with a cross if `ok` is false. */
export const OkPill = ({ text, ok = true, h = 26, size = 10.5 }: OkPillProps) => (
  <View style={[st.verdict, { height: h, borderRadius: h / 2 }, ok ? st.yes : st.no]}>
    {ok ? <CheckIcon size={13} /> : <XIcon size={12} />}
    <DecorativeText style={getHeavyTextStyle(size, size + 3, '#FFFFFF', 1)}>{text}</DecorativeText>
  </View>
);

// ---- Rows of the points tabs

const TONES = {
  green: { backgroundColor: '#ECFDF5', color: '#059669' },
  red: { backgroundColor: '#FEF2F2', color: '#DC2626' },
  gold: { backgroundColor: '#FFFBEB', color: '#B45309' },
  plain: { backgroundColor: '#F1F5F9', color: '#64748B' },
};

interface ScoreRowProps {
  icon: ReactNode;
  title: string;
  sub: string;
  value: string;
  /**
   * Limited to the four tones of this module. The tones of `ValuePill` are a separate and larger
   * set.
   */
  tone: keyof typeof TONES;
  iconBg?: string;
}

/**
 * Unlike `PointRow`, this row requires both texts and a value, so the pill is always drawn. Each
 * row has a line along its top, including the first one in a card. The two colours of a tone are
 * read separately because the background belongs to the `View` and the text colour to the `Text`.
 */
export const ScoreRow = ({ icon, title, sub, value, tone, iconBg = '#F1F5F9' }: ScoreRowProps) => (
  <View style={st.score}>
    <View style={[st.scoreIcon, { backgroundColor: iconBg }]}>{icon}</View>
    <View style={st.scoreTexts}>
      <Text style={st.scoreTitle}>{title}</Text>
      <Text style={st.scoreSub}>{sub}</Text>
    </View>
    <View style={[st.value, { backgroundColor: TONES[tone].backgroundColor }]}>
      <Text numberOfLines={1} style={[st.valueText, { color: TONES[tone].color }]}>
        {value}
      </Text>
    </View>
  </View>
);

/**
 * Several radii are half of a fixed height: 10 for `label`, 11 for `tag` and 14 for `value`.
 * Change them together to keep the ends round. `verdict` has neither, because `OkPill` sets both
 * from its props.
 */
export const st = StyleSheet.create({
  centred: { alignItems: 'center' },
  tap: { borderWidth: 2, borderColor: '#FFFFFF', boxShadow: '0 0 12px rgba(255, 255, 255, 0.6)' },
  label: {
    height: 20,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.16)',
    backgroundColor: 'rgba(255, 255, 255, 0.12)',
  },
  labelText: getHeavyTextStyle(9.5, 12, 'rgba(255, 255, 255, 0.88)', 1.2),
  tag: { height: 22, justifyContent: 'center', paddingHorizontal: 10, borderRadius: 11 },
  tagText: getHeavyTextStyle(10, 13, '#FFFFFF', 1.2),
  panel: {
    borderRadius: 18,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.1)',
    backgroundColor: 'rgba(5, 12, 28, 0.3)',
  },
  panelTitle: { ...getHeavyTextStyle(9.5, 12, 'rgba(255, 255, 255, 0.62)', 1.2), textAlign: 'center' },
  verdict: { flexDirection: 'row', alignItems: 'center', gap: 5, paddingHorizontal: 11 },
  yes: { backgroundColor: '#10B981', boxShadow: '0 0 12px rgba(16, 185, 129, 0.6)' },
  no: { backgroundColor: '#EF4444', boxShadow: '0 0 12px rgba(239, 68, 68, 0.6)' },
  score: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 10,
    borderTopWidth: 1,
    borderTopColor: '#EEF2F7',
  },
  scoreIcon: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 12 },
  scoreTexts: { flex: 1 },
  scoreTitle: { color: '#121826', fontSize: 14.5, lineHeight: 19, fontWeight: '900' },
  scoreSub: { color: '#64748B', fontSize: 12.5, lineHeight: 16 },
  value: { height: 28, flexShrink: 0, justifyContent: 'center', paddingHorizontal: 11, borderRadius: 14 },
  valueText: { fontSize: 14, fontWeight: '900' },
});

/** Styles that only the points and rules tabs of the tile games use. */
export const pts = StyleSheet.create({
  // The caption stands beside the tiles if there is enough width for it, and otherwise below them.
  caption: { flex: 1, minWidth: 110, color: '#64748B', fontSize: 11.5, lineHeight: 15 },
  scoreCard: { gap: 0, paddingBottom: 6 },
  kicker: { fontSize: 12 },
  intro: { marginTop: 6, marginBottom: 8 },
  winCard: { gap: 10 },
  winTitle: { fontSize: 17, lineHeight: 22 },
  pairs: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
});
