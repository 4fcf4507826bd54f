/*
 * Draws the pieces that the scenes of this guide share: the stage background, pill labels, card
 * backs, a pulsing card outline and framed faces. Placed pieces take canvas coordinates through
 * at(), and text is centred by giving it a box of known width instead of measuring it. Row
 * supplies that box and Tag the pill; the name and match labels combine the two with a colour set.
 */
import { Children, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { SCENE_W } from '../frame/Canvas';
import { keyframes, kfSway } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Sparkle } from '../kit/cards';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';

/** Players in the scenes: one is skipped, one draws two cards, one draws four. */
export const [SKIPPED_PLAYER_NAME, DRAWS_TWO_PLAYER_NAME, DRAWS_FOUR_PLAYER_NAME] = SAMPLE_PLAYER_NAMES;

/**
 * One loop of a scene. Keyframes are percentages of it, so 42% falls at 1260 ms, but delays are
 * plain milliseconds: -1000 and -2000 are thirds of the loop only while this stays 3000.
 */
export const LOOP_MS = 3000;

// ---- Background of all steps

const BEAM = 'radial-gradient(18% 70% at 50% 0%, rgba(240, 171, 252, 0.16) 0%, rgba(240, 171, 252, 0) 100%)';
/**
 * The first layer of a CSS background list is painted on top, so the opaque linear gradient has to
 * come last or it would hide the other two.
 */
const GROUND = [
  'radial-gradient(80% 80% at 50% 50%, rgba(0, 0, 0, 0) 55%, rgba(0, 0, 0, 0.42) 100%)',
  'radial-gradient(75% 60% at 50% 0%, rgba(192, 38, 211, 0.44) 0%, rgba(192, 38, 211, 0.12) 55%, rgba(192, 38, 211, 0) 100%)',
  'linear-gradient(180deg, #284A76 0%, #1E3A5F 55%, #152A45 100%)',
].join(', ');

/**
 * The beam pivots on the middle of its top edge (styles.beam), and its box starts 60 units left of
 * and 40 above the stage to leave room for the sway.
 */
export const RenkStage = () => (
  <View style={[fill, bg(GROUND)]}>
    <A kf={kfSway(7)} dur={8000} still={{}} style={[at(-60, -40, 478, 420), styles.beam, bg(BEAM)]} />
    <Sparkle x={34} y={58} size={9} color="#F0ABFC" />
    <Sparkle x={318} y={46} size={7} dur={2200} delay={-1100} />
    <Sparkle x={330} y={196} color="#F0ABFC" dur={3000} delay={-600} />
    <Sparkle x={22} y={214} size={6} dur={2400} delay={-1800} />
  </View>
);

// ---- Labels

interface TagProps {
  children: ReactNode;
  color?: string;
  border?: string;
  back?: string;
  h?: number;
  size?: number;
  style?: StyleProp<ViewStyle>;
}

/**
 * React Native allows bare strings only inside a text element, so each string child is wrapped and
 * other children pass through as they are. A number child would not be wrapped: pass it as a
 * string. The three colour props are gathered in look so that a caller can spread a whole colour
 * set.
 */
export function Tag({ children, h = 20, size = 10, style, ...look }: TagProps) {
  const { color = '#FFFFFF', border = 'rgba(255, 255, 255, 0.2)', back = 'rgba(13, 22, 43, 0.72)' } = look;
  // Half the height as radius gives fully round ends at any height: 20 gives 10, 28 gives 14.
  const box = { height: h, borderRadius: h / 2, borderColor: border, backgroundColor: back };
  return (
    <View style={[styles.tag, box, style]}>
      {Children.map(children, (child) =>
        typeof child === 'string' ? (
          <DecorativeText numberOfLines={1} style={[getHeavyTextStyle(size, size + 2, color, 0.6), styles.whole]}>
            {child}
          </DecorativeText>
        ) : (
          child
        ),
      )}
    </View>
  );
}

interface RowProps {
  top: number;
  left?: number;
  width?: number;
  children: ReactNode;
}

/**
 * Centres its children on left + width / 2. With left 43 and width 80 that is 83, the middle of a
 * 50-wide card placed at 58.
 */
export const Row = ({ top, left = 0, width = SCENE_W, children }: RowProps) => (
  <View style={[at(left, top, width), styles.centred]}>{children}</View>
);

const GOLD_TAG = {
  color: '#FFE9B0',
  border: 'rgba(245, 197, 66, 0.6)',
  back: 'rgba(120, 84, 10, 0.72)',
};

/**
 * Spreading null adds no props, so a plain name keeps the default colours of Tag.
 */
export const NameTag = ({ name, x, y, gold = false }: { name: string; x: number; y: number; gold?: boolean }) => (
  <Row top={y} left={x} width={80}>
    <Tag h={16} {...(gold ? GOLD_TAG : null)}>
      {name}
    </Tag>
  </Row>
);

export const Check = ({ color = '#6EE7B7' }: { color?: string }) => (
  <Svg width={10} height={10} viewBox="0 0 24 24">
    <Path d="M4 12.5L10 18.5L20 6.5" stroke={color} strokeWidth={4} fill="none" strokeLinecap="round" />
  </Svg>
);

export const Cross = ({ size = 10, color = '#FFFFFF', w = 3.6 }: { size?: number; color?: string; w?: number }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path d="M5 5L19 19M19 5L5 19" stroke={color} strokeWidth={w} strokeLinecap="round" />
  </Svg>
);

const FITS = { color: '#A7F3D0', border: 'rgba(52, 211, 153, 0.6)', back: 'rgba(6, 78, 59, 0.78)' };
const FITS_NOT = { color: '#FECACA', border: 'rgba(248, 113, 113, 0.6)', back: 'rgba(127, 29, 29, 0.78)' };

/**
 * The fixed top keeps the labels on one line; x is 50 less than the middle of the card above.
 */
export const MatchLabel = ({ x, label, ok }: { x: number; label: string; ok: boolean }) => (
  <Row top={302} left={x} width={100}>
    <Tag {...(ok ? FITS : FITS_NOT)} style={styles.match}>
      {ok ? <Check /> : <Cross color="#FCA5A5" />}
      {label}
    </Tag>
  </Row>
);

// ---- Cards and seats

interface MiniBackProps {
  w?: number;
  h?: number;
  rot?: number;
  ml?: number;
}

export const MiniBack = ({ w = 12, h = 17, rot = 0, ml = 0 }: MiniBackProps) => (
  <View
    style={[
      { width: w, height: h, marginLeft: ml, transform: [{ rotate: `${rot}deg` }] },
      styles.miniBack,
      bg('linear-gradient(160deg, #2A4170 0%, #121C33 100%)'),
    ]}
  />
);

const kfGlow = keyframes({ '0%, 100%': { opacity: 0.55 }, '50%': { opacity: 1 } });

/** A glow around a card that may be played. */
export const GreenGlow = ({ w, h, r = 10 }: { w: number; h: number; r?: number }) => (
  <A
    kf={kfGlow}
    dur={1600}
    still={{ opacity: 1 }}
    style={[at(-3, -3, w + 6, h + 6), styles.greenGlow, { borderRadius: r }]}
  />
);

const SILVER = 'linear-gradient(160deg, #F8FAFC 0%, #94A3B8 100%)';
const GOLD = 'linear-gradient(160deg, #FFE9A8 0%, #D99A1B 100%)';

interface SeatProps {
  name: string;
  x: number;
  y: number;
  size?: number;
  gold?: boolean;
}

/**
 * The face is 4 smaller than the disc, which leaves a ring of 2 units of gradient around it.
 */
export const Seat = ({ name, x, y, size = 44, gold = false }: SeatProps) => (
  <View style={[at(x, y), circle(size), center, bg(gold ? GOLD : SILVER), gold ? styles.goldSeat : styles.seat]}>
    <Face name={name} size={size - 4} />
  </View>
);

/**
 * Built while the module loads, so it can't use styles, which is declared below it.
 */
export const RED_BADGE_STYLE = [bg('linear-gradient(180deg, #F87171 0%, #DC2626 100%)'), center];

const styles = StyleSheet.create({
  beam: { transformOrigin: '50% 0%' },
  tag: { ...rowStyle, alignSelf: 'center', justifyContent: 'center', gap: 5, paddingHorizontal: 9, borderWidth: 1 },
  whole: { flexShrink: 0 },
  match: { gap: 3, paddingHorizontal: 6 },
  centred: { alignItems: 'center' },
  miniBack: { borderRadius: 3, borderWidth: 1, borderColor: '#F3EAD6' },
  greenGlow: { borderWidth: 2, borderColor: '#34D399', boxShadow: '0 0 12px rgba(52, 211, 153, 0.7)' },
  seat: { boxShadow: '0 6px 12px rgba(0, 0, 0, 0.45)' },
  goldSeat: { boxShadow: '0 0 14px rgba(245, 197, 66, 0.7)' },
});
