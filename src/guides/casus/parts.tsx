/*
 * Supplies the palette, the sample names and the drawn pieces from which scenes of the Casus guide
 * are put together: stage, icons, ringed faces, cards, vote rows and timer. The components hold no
 * state and take their look from props and the stylesheet at the end. Animated pieces hand
 * keyframes to A, mostly with LOOP_MS, so their percentages share a time scale with the scene
 * around them; only the glow has its own period of 2000. For a vote bar the scene first builds
 * keyframes with kfBar, then passes them to VoteRow together with the bar's full width.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Circle, Path, Rect } from 'react-native-svg';
import { BazaarIcon, SpyIcon } from '../../games/casus/art';
import { ClockIcon, PinIcon, VoteIcon } from '../../games/social/icons';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { BrightSceneBackground } from '../kit/BrightSceneBackground';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';
import { CheckIcon, kfPopAt, LOOP_MS } from '../kit/socialMotion';
import { Stripes } from '../kit/socialParts';

/**
 * The gradients below and the stage repeat this colour as literals (#4F46E5, or 79, 70, 229), so
 * changing it here does not recolour them.
 */
export const INDIGO = '#4F46E5';
export const DARK_INDIGO = '#4338CA';
export const DEEP_INDIGO = '#312E81';
export const PALE_INDIGO = '#C7D2FE';
export const NAVY = '#1B2A4A';
export const PINK = '#DB2777';
export const LIGHT_PINK = '#FCE7F3';

/**
 * Only the colour stops, so that the user picks the direction by wrapping them in
 * linear-gradient(145deg, ...). SPY_DISC_GRAD, by contrast, is complete and goes to bg as it is.
 */
export const INDIGO_STOPS = '#818CF8 0%, #4F46E5 55%, #4338CA 100%';
/**
 * Shared by the spy's role card and the unmasked suspect, so both reveals look alike.
 */
const SPY_GRAD = 'linear-gradient(145deg, #DB2777 0%, #7C3AED 55%, #4F46E5 100%)';
export const SPY_DISC_GRAD = 'linear-gradient(145deg, #F472B6 0%, #9D174D 100%)';

/** The player who is caught in the vote and exposed in the next step. */
export const SAMPLE_SUSPECT_NAME = SAMPLE_PLAYER_NAMES[2];
/**
 * Shown next to BazaarIcon on the place card and in the last scene, so another place needs another
 * icon. It also marks the chip to be picked in the guessing scene, which compares names.
 */
export const SAMPLE_SECRET_PLACE = 'Kapalıçarşı';

export const CasusStage = () => (
  <BrightSceneBackground
    background={['#F5F7FF', '#D3DAFE']}
    rgb="79, 70, 229"
    glow="99, 102, 241, 0.38"
    step={26}
    lines
  />
);

// ---- Drawings

export const FerryIcon = ({ width }: { width: number }) => (
  <Svg
    width={width}
    height={(40 / 60) * width}
    viewBox="0 0 60 40"
    fill="none"
    strokeWidth={2.4}
    strokeLinecap="round"
    strokeLinejoin="round"
  >
    <Rect x={27} y={3} width={8} height={9} rx={1.5} fill="#E85D4C" />
    <Path d="M12 23V13H47V23M18 18H20M26 18H28M34 18H36M42 18H43" stroke={DARK_INDIGO} />
    <Path d="M4 22H56L50 32H10Z" fill={DEEP_INDIGO} />
    <Path d="M2 37Q7 33 12 37T22 37T32 37T42 37T52 37T58 35.5" stroke="#60A5FA" />
  </Svg>
);

/** A magnifying glass. The centre of its lens is at 24, 24. */
export const Lens = () => (
  <Svg width={64} height={64} fill="none" strokeLinecap="round">
    <Path d="M39 39L56 56" stroke="#F5C542" strokeWidth={8} />
    <Path d="M38 38L42.5 42.5" stroke={DARK_INDIGO} strokeWidth={8} />
    <Circle cx={24} cy={24} r={19} fill="#FFFFFF" fillOpacity={0.22} stroke={INDIGO} strokeWidth={4.5} />
    <Path d="M12.5 20A12.5 12.5 0 0 1 20 12.5" stroke="#FFFFFF" strokeWidth={2.6} />
  </Svg>
);

// ---- Players

const RING = bg('linear-gradient(145deg, #FFFFFF 0%, #E0E7FF 50%, #A5B4FC 100%)');

interface RingedFaceProps {
  name: string;
  /**
   * Outer diameter, ring included. The face is 4 smaller, so a size of 44 gives a face of 40 with
   * a rim of 2 all round.
   */
  size: number;
  /**
   * Applied last, so it can override the ring's own size and look.
   */
  style?: StyleProp<ViewStyle>;
}
export const RingedFace = ({ name, size, style }: RingedFaceProps) => (
  <View style={[circle(size), center, styles.ring, style]}>
    <Face name={name} size={size - 4} />
  </View>
);

/**
 * The big variant changes box and lettering together: 18 high with a line of 13, against 16 with a
 * line of 12. The text is held to one line because the height is fixed.
 */
export const NameTag = ({ name, big = false }: { name: string; big?: boolean }) => (
  <View style={[styles.nameTag, big && styles.bigNameTag]}>
    <DecorativeText
      numberOfLines={1}
      style={big ? getHeavyTextStyle(10.5, 13, NAVY) : getHeavyTextStyle(9.5, 12, NAVY)}
    >
      {name}
    </DecorativeText>
  </View>
);

interface PlayerProps {
  name: string;
  /**
   * With y, gives the top left corner of the player's box, not the middle of the face, which lies
   * 22 further right and down.
   */
  x: number;
  y: number;
  /** Percentage of the loop at which a pin shows that the player knows the place. The spy has none. */
  pinAt?: number;
}

/**
 * The name gets a box of 80 starting at -18, so its middle falls at 22, under the centre of the 44
 * wide face, and longer names may stick out on both sides. The pin is tested against undefined and
 * not for truth, so a pinAt of 0 still shows one.
 */
export const Player = ({ name, x, y, pinAt }: PlayerProps) => (
  <View style={at(x, y, 44, 62)}>
    <RingedFace name={name} size={44} />
    <View style={[at(-18, 46, 80), center]}>
      <NameTag name={name} />
    </View>
    {pinAt === undefined ? null : (
      <A
        kf={kfPopAt(pinAt)}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ opacity: 1 }}
        style={[at(32, -5), circle(18), center, styles.pin]}
      >
        <PinIcon size={9} color={DARK_INDIGO} fill="#FFFFFF" />
      </A>
    )}
  </View>
);

// ---- Cards

interface CardBackProps {
  /**
   * The disc and the question mark scale with this width alone: 100 gives a disc of 44 and a mark
   * of 25 on a line of 30. The caption keeps its size, so a very narrow card would not fit it.
   */
  w: number;
  h: number;
}
export const CardBack = ({ w, h }: CardBackProps) => (
  <View style={[at(0, 0, w, h), center, styles.back]}>
    <Stripes w={w} h={h} step={14} color="#3730A3" />
    <View style={[circle(0.44 * w), center, styles.secret]}>
      <DecorativeText style={getHeavyTextStyle(0.25 * w, 0.3 * w, '#FFFFFF')}>?</DecorativeText>
    </View>
    <DecorativeText style={getHeavyTextStyle(9, 12, PALE_INDIGO, 1.2)}>CASUS KİM?</DecorativeText>
  </View>
);

/**
 * The caller's style comes last and supplies the paint; the shared tile style fixes size and
 * margins, which keeps the text below at the same height on both role cards.
 */
const Tile = ({ style, children }: { style: StyleProp<ViewStyle>; children: ReactNode }) => (
  <View style={[styles.tile, center, style]}>{children}</View>
);

/**
 * The size is fixed at 136 by 180, so a card back meant to pair with it needs the same numbers.
 * Padding, tile, margins and text lines add up to 160, which leaves about 20 free at the bottom.
 */
export const PlaceFront = () => (
  <View style={[at(0, 0, 136, 180), styles.front, styles.placeFront]}>
    <DecorativeText style={getHeavyTextStyle(9, 12, INDIGO, 1.2)}>GİZLİ YER</DecorativeText>
    <Tile style={styles.placeTile}>
      <BazaarIcon width={64} strokeWidth={2.4} />
    </Tile>
    <DecorativeText style={getHeavyTextStyle(17, 21, NAVY)}>{SAMPLE_SECRET_PLACE}</DecorativeText>
    <DecorativeText style={[getHeavyTextStyle(10.5, 13, '#64748B'), styles.note]}>
      Casus bu yeri bilmiyor
    </DecorativeText>
  </View>
);

/**
 * Mirrors the spacing of PlaceFront. The title is smaller, 15 instead of 17, but keeps the line
 * height of 21, so the note beneath sits level with the one on the place card.
 */
export const SpyFront = () => (
  <View style={[at(0, 0, 136, 180), styles.front, styles.spyFront]}>
    <DecorativeText style={getHeavyTextStyle(9, 12, LIGHT_PINK, 1.2)}>ROLÜN</DecorativeText>
    <Tile style={styles.spyTile}>
      <SpyIcon size={40} />
      <DecorativeText style={getHeavyTextStyle(15, 18, '#FFFFFF')}>?</DecorativeText>
    </Tile>
    <DecorativeText style={getHeavyTextStyle(15, 21, '#FFFFFF')}>Sen CASUSSUN</DecorativeText>
    <DecorativeText style={[getHeavyTextStyle(10.5, 13, LIGHT_PINK), styles.note]}>Yeri bilmiyorsun</DecorativeText>
  </View>
);

/**
 * The unmasked side. Its 104 by 130 must equal SuspectBack and the FlipCard that holds both, or
 * the outline would jump during the turn.
 */
export const SuspectFront = () => (
  <View style={[at(0, 0, 104, 130), center, styles.suspect, styles.caught]}>
    <View style={[circle(52), center, styles.caughtDisc]}>
      <SpyIcon size={30} />
    </View>
    <DecorativeText style={[getHeavyTextStyle(15, 19, '#FFFFFF', 1), styles.caughtTitle]}>CASUS</DecorativeText>
    <DecorativeText style={[getHeavyTextStyle(11, 14, LIGHT_PINK), styles.bold]}>{SAMPLE_SUSPECT_NAME}</DecorativeText>
  </View>
);

/**
 * The label "4 oy" is fixed text and has to agree with the four growth steps of the suspect's bar
 * in the voting scene.
 */
export const SuspectBack = () => (
  <View style={[at(0, 0, 104, 130), center, styles.suspect, styles.voted]}>
    <RingedFace name={SAMPLE_SUSPECT_NAME} size={56} />
    <DecorativeText style={[getHeavyTextStyle(13, 16, NAVY), styles.suspectName]}>{SAMPLE_SUSPECT_NAME}</DecorativeText>
    <View style={styles.votes}>
      <VoteIcon size={9} color={DARK_INDIGO} strokeWidth={3} />
      <DecorativeText style={getHeavyTextStyle(10, 13, DARK_INDIGO)}>4 oy</DecorativeText>
    </View>
  </View>
);

// ---- Votes

const barPose = (opacity: number, scaleX: number) => ({ opacity, transform: [{ scaleX }] });

/** Keyframes of a bar that grows to a fraction of its length at each of these moments. */
export function kfBar(steps: readonly (readonly [key: string, fraction: number])[]): Keyframes {
  // Needs at least one step; an empty list would throw here. The final fraction is kept for the
  // fade-out.
  const last = steps[steps.length - 1][1];
  // The bar fades at its last length instead of shrinking, so votes never seem to be taken back.
  // For steps ending in ['57%, 90%', 1] it stays full until 90% and is transparent at 96%. A jump
  // to the first pose follows unseen, provided that pose has fraction 0. Steps should end before
  // 96%, since the closing pose is added after them.
  return keyframes({
    ...Object.fromEntries(steps.map(([key, fraction]) => [key, barPose(1, fraction)])),
    '96%, 100%': barPose(0, last),
  });
}

/**
 * The frame lights up from 60% to 64%, after the last vote has filled the leading bar at 57%.
 */
const kfLeads = keyframes({ '0%, 60%, 96%, 100%': { opacity: 0 }, '64%, 90%': { opacity: 1 } });

interface VoteRowProps {
  name: string;
  /**
   * Top edge within the vote card; rows are 34 high, and the scene spaces them 40 apart.
   */
  y: number;
  /** Length of the full bar. */
  w: number;
  /**
   * Left out for a player without votes, whose track then stays empty.
   */
  kf?: Keyframes;
  /**
   * Meant for one row: besides the frame it adds the "En çok oy" label and the reader's own check
   * mark.
   */
  lead?: boolean;
}

/**
 * The track is 130 wide and clips its content, so w must not exceed 130. The bar is laid out at
 * its full width w and kf scales it, which makes a fraction relative to w and not to the track:
 * 0.5 with w = 74 shows 37. The check mark's 18 must match the moment "Sen" votes in the scene,
 * and the label waits until 62%, when the count is over.
 */
export const VoteRow = ({ name, y, w, kf, lead = false }: VoteRowProps) => (
  <View style={at(12, y, 298, 34)}>
    {lead ? <A kf={kfLeads} dur={LOOP_MS} still={{ opacity: 1 }} style={[at(-6, -3, 310, 40), styles.leads]} /> : null}
    <View style={at(0, 2)}>
      <Face name={name} size={30} />
    </View>
    <View style={at(40, 9, 62)}>
      <DecorativeText numberOfLines={1} style={getHeavyTextStyle(12.5, 16, NAVY)}>
        {name}
      </DecorativeText>
    </View>
    <View style={[at(104, 12, 130, 10), styles.track]}>
      {kf ? <A kf={kf} dur={LOOP_MS} ease="ease-out" style={[at(0, 0, w, 10), styles.bar]} /> : null}
    </View>
    {lead ? (
      <>
        <A
          kf={kfPopAt(18)}
          dur={LOOP_MS}
          ease="ease-out"
          still={{ opacity: 1 }}
          style={[at(19, 17), circle(16), center, styles.ownVote]}
        >
          <CheckIcon size={9} color="#2B1A00" strokeWidth={3.4} />
        </A>
        <A kf={kfPopAt(62)} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={[at(240, 8), styles.most]}>
          <DecorativeText style={getHeavyTextStyle(9, 12, '#FFFFFF')}>En çok oy</DecorativeText>
        </A>
      </>
    ) : null}
  </View>
);

// ---- Clocks

const kfGlow = keyframes({ '0%, 100%': { opacity: 0 }, '50%': { opacity: 1 } });

/** A pulsing light around its parent. */
export const GlowRing = ({ r = 12 }: { r?: number }) => (
  <A kf={kfGlow} dur={2000} still={false} style={[fill, styles.glow, { borderRadius: r }]} />
);

/**
 * There is no props type; TypeScript infers two optional numbers from the defaults.
 */
export const TimerIcon = ({ size = 12, strokeWidth = 2.4 }) => (
  <View>
    <ClockIcon size={size} color={INDIGO} strokeWidth={strokeWidth} />
  </View>
);

/**
 * RING and the gradients are read while this object is built, so they must be declared above it.
 * The bar's left transform origin makes it grow rightwards from the start of the track. The glow
 * is only a shadow, so GlowRing's r should equal the corner radius of its parent, as with 10 on
 * the voting timer.
 */
const styles = StyleSheet.create({
  bold: { fontWeight: '700' },
  ring: { boxShadow: '0 4px 10px rgba(49, 46, 129, 0.22)', ...RING },
  nameTag: {
    height: 16,
    justifyContent: 'center',
    paddingHorizontal: 7,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: '#E2E8F0',
    backgroundColor: '#FFFFFF',
  },
  bigNameTag: { height: 18, paddingHorizontal: 8, borderRadius: 9 },
  pin: { borderWidth: 1.5, borderColor: '#FFFFFF', ...bg('linear-gradient(180deg, #818CF8 0%, #4338CA 100%)') },
  back: {
    gap: 10,
    overflow: 'hidden',
    borderRadius: 18,
    borderWidth: 2,
    borderColor: '#A5B4FC',
    backgroundColor: DEEP_INDIGO,
    boxShadow: '0 8px 20px rgba(79, 70, 229, 0.3)',
  },
  secret: { borderWidth: 1.5, borderColor: 'rgba(165, 180, 252, 0.7)', backgroundColor: 'rgba(17, 14, 60, 0.72)' },
  front: { alignItems: 'center', paddingTop: 16, borderRadius: 18 },
  placeFront: {
    borderWidth: 1.5,
    borderColor: PALE_INDIGO,
    boxShadow: '0 8px 20px rgba(49, 46, 129, 0.16)',
    ...bg('linear-gradient(180deg, #FFFFFF 0%, #EEF2FF 100%)'),
  },
  spyFront: { boxShadow: '0 8px 22px rgba(124, 58, 237, 0.45)', ...bg(SPY_GRAD) },
  tile: { width: 96, height: 72, marginTop: 10, marginBottom: 12, borderRadius: 14 },
  placeTile: {
    boxShadow: '0 4px 12px rgba(67, 56, 202, 0.3)',
    ...bg(`linear-gradient(145deg, ${INDIGO_STOPS})`),
  },
  spyTile: {
    borderWidth: 1.5,
    borderColor: 'rgba(255, 255, 255, 0.8)',
    backgroundColor: 'rgba(255, 255, 255, 0.16)',
  },
  note: { marginTop: 4, fontWeight: '700', textAlign: 'center' },
  suspect: { borderRadius: 16 },
  caught: { boxShadow: '0 0 16px rgba(219, 39, 119, 0.4), 0 8px 20px rgba(124, 58, 237, 0.4)', ...bg(SPY_GRAD) },
  caughtDisc: {
    borderWidth: 1.5,
    borderColor: 'rgba(255, 255, 255, 0.8)',
    backgroundColor: 'rgba(255, 255, 255, 0.18)',
  },
  caughtTitle: { marginTop: 8 },
  voted: {
    borderWidth: 1.5,
    borderColor: PALE_INDIGO,
    boxShadow: '0 8px 18px rgba(49, 46, 129, 0.16)',
    ...bg('linear-gradient(180deg, #FFFFFF 0%, #EEF2FF 100%)'),
  },
  suspectName: { marginTop: 7, marginBottom: 3 },
  votes: { ...rowStyle, height: 18, gap: 4, paddingHorizontal: 7, borderRadius: 9, backgroundColor: '#E0E7FF' },
  leads: {
    borderRadius: 12,
    borderWidth: 1.5,
    borderColor: '#6366F1',
    backgroundColor: 'rgba(99, 102, 241, 0.07)',
  },
  track: { overflow: 'hidden', borderRadius: 5, backgroundColor: '#E0E7FF' },
  bar: { borderRadius: 5, transformOrigin: 'left', ...bg('linear-gradient(90deg, #A5B4FC 0%, #4F46E5 100%)') },
  ownVote: { borderWidth: 1.5, borderColor: '#FFFFFF', ...bg('linear-gradient(180deg, #FFE08A 0%, #F5C542 100%)') },
  most: {
    height: 18,
    justifyContent: 'center',
    paddingHorizontal: 7,
    borderRadius: 9,
    ...bg('linear-gradient(90deg, #DB2777 0%, #7C3AED 100%)'),
  },
  glow: { boxShadow: '0 0 16px 3px rgba(99, 102, 241, 0.45)' },
});
