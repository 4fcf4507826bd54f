/*
 * Draws the reusable pieces of an illustrated guide to a night-and-vote role game: backdrop, role
 * signs, seats, face-down cards, a village, talk rings, votes and a trophy. The components hold no
 * state and turn props straight into views. Many sit at fixed scene coordinates, so sizes and
 * offsets in different pieces depend on each other. Where a caller passes `kf`, the piece sets its
 * own duration, and a piece made of two layers gives both the same timing to keep them in step.
 */
import type { ReactNode } from 'react';
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Circle, G, Path, Rect } from 'react-native-svg';
import { BatIcon, RoleIcon } from '../../games/gece/RoleArt';
import { MicIcon, MoonIcon, VoteIcon } from '../../games/social/icons';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes, kfSpin, kfTwinkle } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';

const TROPHY = require('../../assets/table/trophy.webp');

/**
 * The same colour is written out as rgba(253, 164, 175, …) in the default tag border and the
 * secret card's borders, and as hex in the skyline's stroke, so a new tint has to be made there
 * too.
 */
export const PINK = '#FDA4AF';
export const PALE_PINK = '#FFE4E6';
/**
 * Colours the ring, badge, bars and label of a speaker. The glow in `styles.talking` repeats it as
 * 61, 220, 132 and doesn't follow a change here.
 */
export const TALK_COLOR = '#3DDC84';

// ---- Roles

export type GuideRole = 'vampire' | 'villager' | 'doctor' | 'seer';

/**
 * The Record type makes a new member of GuideRole a compile error until it has a gradient here.
 */
export const ROLE_GRAD: Record<GuideRole, string> = {
  vampire: 'linear-gradient(145deg, #F43F5E 0%, #9F1239 100%)',
  villager: 'linear-gradient(145deg, #FBBF24 0%, #B45309 100%)',
  doctor: 'linear-gradient(145deg, #34D399 0%, #047857 100%)',
  seer: 'linear-gradient(145deg, #38BDF8 0%, #0369A1 100%)',
};
const SIGN_COLORS = { vampire: '#FFF1F2', villager: '#FFFBEB', doctor: '#ECFDF5', seer: '#F0F9FF' };

interface RoleSignProps {
  role: GuideRole;
  size?: number;
}

/**
 * The bat has its own component, and the check narrows `role` so that RoleIcon receives just the
 * other three.
 */
const RoleSign = ({ role, size = 14 }: RoleSignProps) =>
  role === 'vampire' ? (
    <BatIcon width={size} color={SIGN_COLORS.vampire} />
  ) : (
    <RoleIcon role={role} size={size} color={SIGN_COLORS[role]} strokeWidth={2.4} />
  );

interface RoleDotProps {
  role: GuideRole;
  size: number;
  /** Size of the icon inside. */
  sign: number;
  style?: StyleProp<ViewStyle>;
}

export const RoleDot = ({ role, size, sign, style }: RoleDotProps) => (
  <View style={[circle(size), center, bg(ROLE_GRAD[role]), style]}>
    <RoleSign role={role} size={sign} />
  </View>
);

// ---- Background of all steps

const GROUND = [
  'radial-gradient(80% 80% at 50% 50%, rgba(0, 0, 0, 0) 55%, rgba(0, 0, 0, 0.45) 100%)',
  'radial-gradient(75% 60% at 50% 0%, rgba(225, 29, 72, 0.36) 0%, rgba(225, 29, 72, 0.1) 55%, rgba(225, 29, 72, 0) 100%)',
  'linear-gradient(180deg, #0A1124 0%, #131A3A 36%, #23122F 68%, #2C0A1D 100%)',
].join(', ');
/**
 * Each row is x, y, size, duration and elapsed time in milliseconds. The x also serves as the
 * React key, so it must be unique, and 214 picks out the gold star.
 */
const STARS = [
  [30, 52, 2, 2800, 0],
  [96, 30, 2, 3400, 1200],
  [150, 76, 1.5, 2400, 600],
  [214, 26, 2, 3000, 2000],
  [330, 120, 1.5, 2600, 1600],
  [18, 140, 1.5, 3200, 300],
];

/**
 * Elapsed times become negative delays, so the stars start partway through their cycles instead of
 * twinkling together. The first gradient in GROUND lies on top, which puts the dark edges over the
 * red glow and the night colours.
 */
export const GeceStage = () => (
  <View style={[fill, bg(GROUND)]}>
    {STARS.map(([x, y, size, dur, elapsed]) => (
      <A
        key={x}
        kf={kfTwinkle}
        dur={dur}
        delay={-elapsed}
        still={{ opacity: 0.6 }}
        style={[at(x, y, size, size), styles.star, x === 214 && styles.goldStar]}
      />
    ))}
  </View>
);

// ---- Tags

interface TopTagProps {
  back?: string;
  border?: string;
  children: ReactNode;
}

/** A tag at the upper right, opposite the step's number. */
export const TopTag = ({
  back = 'rgba(8, 10, 24, 0.55)',
  border = 'rgba(253, 164, 175, 0.35)',
  children,
}: TopTagProps) => (
  <View style={[at(0, 14, 344), styles.right]}>
    <View style={[styles.topTag, { backgroundColor: back, borderColor: border }]}>{children}</View>
  </View>
);
export const KICKER_TEXT_STYLE = getHeavyTextStyle(10.5, 13, PINK, 1);
/**
 * `as const` keeps '700' a literal type; widened to string, it would no longer fit React Native's
 * fontWeight.
 */
export const TAG_TEXT_STYLE = { ...getHeavyTextStyle(10.5, 13, '#FFFFFF'), fontWeight: '700' } as const;

interface SeatProps {
  name: string;
  x: number;
  y: number;
  size?: number;
  gold?: boolean;
}

export const GLASS_GRAD =
  'linear-gradient(141deg, rgba(232, 240, 255, 0.7) 0%, rgba(120, 140, 180, 0.35) 50%, rgba(8, 12, 30, 0.7) 100%)';
const GOLD = 'linear-gradient(141deg, #FFE9A8 0%, #F5B93E 50%, #A85E12 100%)';

/**
 * The face is 4 smaller than the seat, so the gradient behind it shows as a rim 2 wide: a 50 seat
 * holds a 46 face.
 */
export const Seat = ({ name, x, y, size = 50, gold = false }: SeatProps) => (
  <View style={[at(x, y), circle(size), center, gold ? styles.goldSeat : styles.seat, bg(gold ? GOLD : GLASS_GRAD)]}>
    <Face name={name} size={size - 4} />
  </View>
);

interface NameTagProps {
  name: string;
  x: number;
  y: number;
  gold?: boolean;
  h?: number;
  size?: number;
}

/**
 * Here `x` is the left edge of an 80-wide column in which the tag is centred, not the edge of the
 * tag. To centre it under a 50-wide seat, pass the seat's x minus 15. Half the height as radius
 * keeps the ends round for any `h`.
 */
export const NameTag = ({ name, x, y, gold = false, h = 16, size = 10 }: NameTagProps) => (
  <View style={[at(x, y, 80), center]}>
    <View style={[styles.nameTag, { height: h, borderRadius: h / 2 }, gold && styles.goldName]}>
      <DecorativeText numberOfLines={1} style={getHeavyTextStyle(size, size + 2, gold ? '#FCE7B0' : '#F4F7FC')}>
        {name}
      </DecorativeText>
    </View>
  </View>
);

// ---- Secret cards

/** Diagonal stripes that cover a box, including its corners. */
export const Stripes = ({ w, h }: { w: number; h: number }) => {
  // Stripe i rises from (17i - h, h) to (17i, 0), so the run must go on past the right edge to
  // reach the bottom corner. With w 100 and h 136, 372 / 17 rounds up to 22 stripes; the corner
  // needs 17i = 236, about i = 14, and the Svg's bounds cut off the rest.
  const count = Math.ceil((w + 2 * h) / 17);
  const d = Array.from({ length: count }, (_, i) => `M${17 * i - h} ${h}L${17 * i} 0`).join('');
  return (
    <Svg width={w} height={h} style={styles.over}>
      <Rect width={w} height={h} fill="#4C0519" />
      <Path d={d} stroke="#5B0A22" strokeWidth={6} />
    </Svg>
  );
};

interface SecretCardProps {
  w: number;
  h: number;
  /** Size of the moon. */
  icon: number;
  label: string;
  font: number;
}

/**
 * The frame loses 13 because the card's 1.5 borders take 3 and a gap of 5 on both sides takes 10:
 * a width of 100 leaves 97 inside and a frame of 87.
 */
export const SecretCard = ({ w, h, icon, label, font }: SecretCardProps) => (
  <View style={[{ width: w, height: h, borderRadius: w > 90 ? 16 : 12 }, styles.secret]}>
    <Stripes w={w} h={h} />
    <View style={[at(5, 5, w - 13, h - 13), styles.secretFrame]} />
    {/* Without the wrapper, a browser draws the icon below the stripes. */}
    <View>
      <MoonIcon size={icon} />
    </View>
    <DecorativeText style={getHeavyTextStyle(font, font + 2, PALE_PINK, 1.3)}>{label}</DecorativeText>
  </View>
);

/**
 * Over the chip's 3200 ms the light starts to rise at 896, is full from 1280 to 2432 and is gone
 * by 2880, so the loop restarts unlit without a jump.
 */
const kfLit = keyframes({ '0%, 28%, 90%, 100%': { opacity: 0 }, '40%, 76%': { opacity: 1 } });

/**
 * The lit layer starts at -1 because absolute children are placed inside the chip's 1-wide border;
 * at 0 it would miss the outer edge. It comes first so that the icon and label stay above it.
 */
export const RoleChip = ({ role, label, on = false }: { role: GuideRole; label: string; on?: boolean }) => (
  <View style={styles.chip}>
    {on ? <A kf={kfLit} dur={3200} still={{ opacity: 1 }} style={[at(-1, -1, 76, 54), styles.chipOn]} /> : null}
    <RoleDot role={role} size={24} sign={role === 'vampire' ? 16 : 14} />
    <DecorativeText style={getHeavyTextStyle(10.5, 13, '#F4F7FC')}>{label}</DecorativeText>
  </View>
);

// ---- The sleeping village

const conifer = (left: number, right: number, tip: number) => `M${left} 124L${(left + right) / 2} ${tip}L${right} 124Z`;
/**
 * Walls stand on y 124 and the ridge is centred: house(18, 82, 70, 44) peaks at x 50.
 */
const house = (left: number, right: number, eaves: number, ridge: number) =>
  `M${left} 124V${eaves}L${(left + right) / 2} ${ridge}L${right} ${eaves}V124Z`;
/**
 * The outlines can be joined without separators since each starts with M and ends with Z. They all
 * run the same way round, so overlaps such as x 96 to 98 stay filled.
 */
const SKYLINE =
  conifer(0, 16, 98) +
  house(18, 82, 70, 44) +
  conifer(84, 98, 96) +
  house(96, 124, 46, 22) +
  house(140, 212, 66, 38) +
  house(226, 262, 84, 70) +
  conifer(262, 274, 104) +
  house(272, 336, 66, 42) +
  conifer(340, 358, 94);

/**
 * The ground is drawn after the skyline and hides its base line, from y 122 down. The doors are
 * centred at x 50, 176 and 304, under three of the ridges, so moving those houses means moving the
 * doors.
 */
export const Village = () => (
  <>
    <View style={[fill, bg('linear-gradient(180deg, rgba(190, 18, 60, 0) 30%, rgba(190, 18, 60, 0.3) 100%)')]} />
    <Svg width={358} height={134}>
      <Path d={SKYLINE} fill="#0B1022" stroke="#FDA4AF" strokeOpacity={0.22} strokeWidth={0.8} />
      <Rect y={122} width={358} height={12} fill="#14091F" />
      <Path d="M46 104H54V122H46ZM171 102H181V122H171ZM300 104H308V122H300Z" fill="#05070F" />
    </Svg>
  </>
);

// ---- The player who speaks

const kfPulse = keyframes({
  '0%': { opacity: 0.7, transform: [{ scale: 1 }] },
  '100%': { opacity: 0, transform: [{ scale: 1.45 }] },
});
const kfBar = keyframes({ '0%, 100%': { transform: [{ scaleY: 0.35 }] }, '50%': { transform: [{ scaleY: 1 }] } });
/**
 * Duration and elapsed time of each bar. Different durations keep the bars out of step, and they
 * double as React keys, so no two may be equal.
 */
const BARS = [
  [800, 0],
  [700, 300],
  [900, 500],
];

/** A ring around the seat of a player who speaks. `x` is 15 less than the seat's left edge. */
export const TalkRing = ({ x, kf }: { x: number; kf: Keyframes }) => {
  // Ring and label share this value, so they agree when still. The 56 ring at offset 12 has its
  // centre at x + 40, the same as a 50 seat at x + 15.
  const still = x < 100 && { opacity: 1 };
  return (
    <>
      <A kf={kf} dur={3600} ease="ease" still={still} style={at(x, 164, 80, 80)}>
        {[0, -700].map((delay) => (
          <A
            key={delay}
            kf={kfPulse}
            dur={1400}
            delay={delay}
            ease="ease-out"
            still={false}
            style={[at(12, 12), circle(56), styles.pulse]}
          />
        ))}
        <View style={[at(12, 12), circle(56), styles.talking]} />
        <View style={[at(10, 11), circle(18), center, styles.talkBadge]}>
          <MicIcon size={11} color="#121C33" strokeWidth={2.6} />
        </View>
      </A>
      <A kf={kf} dur={3600} ease="ease" still={still} style={[at(x, 251, 80, 13), styles.talkLabel]}>
        <View style={styles.bars}>
          {BARS.map(([dur, elapsed]) => (
            <A key={dur} kf={kfBar} dur={dur} delay={-elapsed} style={styles.bar} />
          ))}
        </View>
        <DecorativeText style={getHeavyTextStyle(9.5, 12, TALK_COLOR, 0.3)}>konuşuyor</DecorativeText>
      </A>
    </>
  );
};

// ---- Votes

export const VoteBadge = ({ x, kf, children }: { x: number; kf?: Keyframes; children: ReactNode }) => {
  // With keyframes the width is fixed at 30; without them it is left out and the badge grows with
  // its content from the minimum of 20.
  const look = [at(x, 51, kf && 30, 20), styles.vote, bg('linear-gradient(180deg, #FB7185 0%, #E11D48 100%)')];
  const content = (
    <>
      <VoteIcon check={false} size={11} color="#FFFFFF" strokeWidth={3} />
      {children}
    </>
  );
  return kf ? (
    <A kf={kf} dur={3000} ease="ease-out" style={look}>
      {content}
    </A>
  ) : (
    <View style={look}>{content}</View>
  );
};
export const COUNT_TEXT_STYLE = getHeavyTextStyle(10.5, 13, '#FFFFFF');

interface VoteRowProps {
  name: string;
  /**
   * Goes straight into a View, as the badge's children do, so text must come wrapped in a text
   * component; React Native rejects a bare string there.
   */
  value: ReactNode;
  /** The bar inside the track. */
  children: ReactNode;
}

/**
 * Face, name and value have fixed widths and the track takes the rest, so the bars line up from
 * row to row however long the names are.
 */
export const VoteRow = ({ name, value, children }: VoteRowProps) => (
  <View style={styles.voteRow}>
    <Face name={name} size={22} />
    <DecorativeText numberOfLines={1} style={[getHeavyTextStyle(12, 15, '#FFFFFF'), styles.voter]}>
      {name}
    </DecorativeText>
    <View style={styles.track}>{children}</View>
    <View style={styles.votes}>{value}</View>
  </View>
);

// ---- Light

const WEDGES = Array.from({ length: 15 }, (_, i) => {
  // Gives a point on a circle of radius 50 around (50, 50), with 0 degrees at the top and angles
  // growing clockwise, hence sine for x and minus cosine for y.
  const edge = (degrees: number) => {
    const turn = (degrees * Math.PI) / 180;
    return `${(50 + 50 * Math.sin(turn)).toFixed(2)} ${(50 - 50 * Math.cos(turn)).toFixed(2)}`;
  };
  // Each wedge spans 9 of its 24 degrees, and 15 × 24 closes the circle. The first runs from 50.00
  // 0.00 to 57.82 0.62.
  return `M50 50L${edge(24 * i)}A50 50 0 0 1 ${edge(24 * i + 9)}Z`;
}).join('');

export const Rays = ({ size, color }: { size: number; color: string }) => (
  <Svg width={size} height={size} viewBox="0 0 100 100">
    <Path d={WEDGES} fill={color} />
  </Svg>
);

/**
 * Rays and cup are both centred on x 79; a `top` of 142 also centres them vertically, at y 170.
 * The spin has its own inner layer, so it can't clash with a transform in `kf`.
 */
export const Trophy = ({ kf, top, glow }: { kf: Keyframes; top: number; glow: string }) => (
  <>
    <A kf={kf} dur={3400} ease="ease-out" still={{ opacity: 1 }} style={at(19, 110, 120, 120)}>
      <A kf={kfSpin} dur={9000} ease="linear" style={[fill, styles.rays]}>
        <Rays size={120} color={glow} />
      </A>
    </A>
    <A kf={kf} dur={3400} ease="ease-out" still={{ opacity: 1 }} style={at(51, top, 56, 56)}>
      <Image source={TROPHY} resizeMode="contain" style={styles.trophy} />
    </A>
  </>
);

export const MOON_GRAD = 'radial-gradient(circle at 36% 30%, #FFF8F0 0%, #FDE2E4 60%, #F9A8B4 100%)';

/**
 * Drawn for a disc 56 wide: the craters stay inside its circle, so nothing has to clip them. There
 * is no viewBox, so changing the size alone would not scale them.
 */
export const Craters = () => (
  <Svg width={56} height={56}>
    <G fill="#F4B6C0" fillOpacity={0.5}>
      <Circle cx={19} cy={21} r={5} />
      <Circle cx={37} cy={37} r={7} />
      <Circle cx={37} cy={15} r={3} />
    </G>
  </Svg>
);

/**
 * Defined after the components, which is fine as they read it while rendering; a constant above
 * that used it at load time would throw.
 */
const styles = StyleSheet.create({
  over: { position: 'absolute', left: 0, top: 0 },
  right: { alignItems: 'flex-end' },
  star: { borderRadius: 1, backgroundColor: '#FFFFFF' },
  goldStar: { backgroundColor: '#FDE68A' },
  topTag: { ...rowStyle, height: 24, gap: 5, paddingLeft: 8, paddingRight: 10, borderRadius: 12, borderWidth: 1 },
  seat: { boxShadow: '0 6px 12px rgba(0, 0, 0, 0.45)' },
  goldSeat: { boxShadow: '0 0 14px rgba(245, 185, 62, 0.75)' },
  nameTag: { justifyContent: 'center', paddingHorizontal: 7, backgroundColor: 'rgba(8, 12, 30, 0.62)' },
  goldName: { backgroundColor: 'rgba(168, 94, 18, 0.62)' },
  secret: {
    ...center,
    overflow: 'hidden',
    gap: 6,
    borderWidth: 1.5,
    borderColor: 'rgba(253, 164, 175, 0.55)',
  },
  secretFrame: { borderRadius: 8, borderWidth: 1, borderColor: 'rgba(253, 164, 175, 0.25)' },
  chip: {
    ...center,
    width: 76,
    height: 54,
    gap: 4,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.1)',
    backgroundColor: 'rgba(255, 255, 255, 0.06)',
  },
  chipOn: {
    borderRadius: 14,
    borderWidth: 1.5,
    borderColor: '#6EE7B7',
    backgroundColor: 'rgba(52, 211, 153, 0.14)',
    boxShadow: '0 0 14px rgba(52, 211, 153, 0.6)',
  },
  pulse: { borderWidth: 2, borderColor: TALK_COLOR },
  talking: { borderWidth: 2.5, borderColor: TALK_COLOR, boxShadow: '0 0 14px rgba(61, 220, 132, 0.75)' },
  talkBadge: { backgroundColor: TALK_COLOR },
  talkLabel: { ...rowStyle, justifyContent: 'center', gap: 4 },
  bars: { ...rowStyle, gap: 2 },
  bar: { width: 2.4, height: 10, borderRadius: 1.2, backgroundColor: TALK_COLOR },
  vote: {
    ...rowStyle,
    minWidth: 20,
    justifyContent: 'center',
    gap: 2,
    paddingHorizontal: 5,
    borderRadius: 10,
    borderWidth: 1.5,
    borderColor: PALE_PINK,
    boxShadow: '0 4px 8px rgba(225, 29, 72, 0.5)',
  },
  voteRow: { ...rowStyle, height: 26, gap: 8 },
  voter: { width: 54 },
  track: { flex: 1, height: 8, overflow: 'hidden', borderRadius: 4, backgroundColor: 'rgba(255, 255, 255, 0.1)' },
  votes: { width: 12, height: 16 },
  rays: { overflow: 'hidden', borderRadius: 60, opacity: 0.85 },
  trophy: { width: 56, height: 56 },
});
