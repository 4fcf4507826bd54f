/** The colours of a table: dark in Gece Köyü, light in Casus Kim */
export interface SocialTone {
  /** Also affects a few sizes */
  dark: boolean;
  /**
   * Every field is required, so a colour added here must be set in both tones before the code
   * compiles.
   */
  text: string;
  sub: string;
  card: string;
  cardBorder: string;
  tag: string;
  timer: string;
  /**
   * Transparent in the dark tone, as is `timerBorder`, so the timer gets a visible box only in the
   * light tone.
   */
  timerBg: string;
  timerBorder: string;
  progressTrack: string;
  /**
   * The tuple type fixes the number of colours at two. Their order matters: both tones go from
   * pale to strong.
   */
  progress: readonly [string, string];
  pill: string;
  pillBorder: string;
  pillText: string;
  namePill: string;
  namePillBorder: string;
  nameText: string;
  /**
   * The three `meName` colours are amber in both tones, so they stand out from the neutral
   * `namePill` and `nameText`.
   */
  meNamePill: string;
  meNamePillBorder: string;
  meNameText: string;
  /**
   * Fainter than `nameText` in both tones. The dark tone uses the colour of `sub` with less
   * opacity, 0.55 instead of 0.66.
   */
  deadName: string;
  /**
   * Has three colours where `frameDead` has two, so code that handles both can't assume a fixed
   * number of stops.
   */
  frame: readonly [string, string, string];
  frameDead: readonly [string, string];
  avatarBg: string;
  seatShadow: string;
  voteBadge: readonly [string, string];
  voteBadgeBorder: string;
  /** A seat that can be tapped */
  select: string;
  /** A seat that leads the vote */
  lead: string;
  /** The seat that is being asked */
  target: string;
  micBadgeBg: string;
  micBadgeBorder: string;
  micBadgeIcon: string;
  /**
   * Equals `VOICE_GREEN` in the dark tone, but is written out there, so a change to one doesn't
   * reach the other. The light tone has a darker green, which is easier to read on white.
   */
  speakText: string;
  bar: string;
  barBorder: string;
  barSub: string;
  primary: readonly [string, string, string];
  /**
   * The last colour of `primary` with transparency. In the dark tone, #9F1239 is 159, 18, 57.
   * Change the two together.
   */
  primaryShadow: string;
  ghostBg: string;
  ghostBorder: string;
  ghostText: string;
  btn: string;
  btnBorder: string;
  icon: string;
  /**
   * Transparent in the dark tone, which leaves only the stroke visible.
   */
  guideFill: string;
  guideStroke: string;
  panel: string;
  panelBorder: string;
  input: string;
  placeholder: string;
}

/**
 * Cards, pills and bars are translucent, so what lies behind them shows through. `panel` is almost
 * opaque at 0.94. The borders of the card, bar and panel and the guide's stroke are #FDA4AF (253,
 * 164, 175) at different opacities, so a new accent has to be changed in those places as well as
 * in `tag`, `barSub` and `progress`.
 */
export const DARK_TONE: SocialTone = {
  dark: true,
  text: '#FFFFFF',
  sub: 'rgba(222,232,250,0.66)',
  card: 'rgba(22,14,36,0.58)',
  cardBorder: 'rgba(253,164,175,0.24)',
  tag: '#FDA4AF',
  timer: '#FFFFFF',
  timerBg: 'transparent',
  timerBorder: 'transparent',
  progressTrack: 'rgba(255,255,255,0.08)',
  progress: ['#FDA4AF', '#E11D48'],
  pill: 'rgba(8,10,24,0.5)',
  pillBorder: 'rgba(255,255,255,0.08)',
  pillText: '#E2E8F0',
  namePill: 'rgba(8,16,34,0.62)',
  namePillBorder: 'transparent',
  nameText: '#F4F7FC',
  meNamePill: 'rgba(245,197,66,0.22)',
  meNamePillBorder: 'transparent',
  meNameText: '#FCE7B0',
  deadName: 'rgba(222,232,250,0.55)',
  frame: ['rgba(232,240,255,0.70)', 'rgba(170,190,225,0.35)', 'rgba(12,24,48,0.7)'],
  frameDead: ['rgba(160,170,190,0.4)', 'rgba(60,70,90,0.4)'],
  avatarBg: '#0E1C36',
  seatShadow: 'rgba(0,0,0,0.35)',
  voteBadge: ['#FB7185', '#E11D48'],
  voteBadgeBorder: '#FFE4E6',
  select: '#FB7185',
  lead: 'rgba(225,29,72,0.65)',
  target: '#FB7185',
  micBadgeBg: '#121C33',
  micBadgeBorder: 'rgba(255,255,255,0.4)',
  micBadgeIcon: '#F4F7FC',
  speakText: '#3DDC84',
  bar: 'rgba(18,12,30,0.62)',
  barBorder: 'rgba(253,164,175,0.2)',
  barSub: '#FDA4AF',
  primary: ['#F43F5E', '#BE123C', '#9F1239'],
  primaryShadow: 'rgba(159,18,57,0.55)',
  ghostBg: 'rgba(255,255,255,0.08)',
  ghostBorder: 'rgba(255,255,255,0.18)',
  ghostText: '#FFFFFF',
  btn: 'rgba(9,18,36,0.6)',
  btnBorder: 'rgba(220,232,255,0.14)',
  icon: '#F4F7FC',
  guideFill: 'transparent',
  guideStroke: 'rgba(253,164,175,0.13)',
  panel: 'rgba(14,16,36,0.94)',
  panelBorder: 'rgba(253,164,175,0.3)',
  input: 'rgba(255,255,255,0.08)',
  placeholder: 'rgba(222,232,250,0.5)',
};

/**
 * Cards, pills, bars and panels are opaque white here, so their borders do the separating, and
 * `namePillBorder` has a real colour instead of being transparent. `lead` is the colour of
 * `select`, #6366F1 (99, 102, 241), at 0.55.
 */
export const LIGHT_TONE: SocialTone = {
  dark: false,
  text: '#121826',
  sub: '#64748B',
  card: '#FFFFFF',
  cardBorder: '#E0E7FF',
  tag: '#4F46E5',
  timer: '#312E81',
  timerBg: '#EEF2FF',
  timerBorder: '#A5B4FC',
  progressTrack: '#EEF2FF',
  progress: ['#A5B4FC', '#4F46E5'],
  pill: '#FFFFFF',
  pillBorder: '#E2E8F0',
  pillText: '#1B2A4A',
  namePill: '#FFFFFF',
  namePillBorder: '#E2E8F0',
  nameText: '#1B2A4A',
  meNamePill: '#FEF3C7',
  meNamePillBorder: '#FCD34D',
  meNameText: '#92400E',
  deadName: '#94A3B8',
  frame: ['#FFFFFF', '#E0E7FF', '#A5B4FC'],
  frameDead: ['#E2E8F0', '#CBD5E1'],
  avatarBg: '#E2E8F0',
  seatShadow: 'rgba(27,42,74,0.16)',
  voteBadge: ['#818CF8', '#4338CA'],
  voteBadgeBorder: '#FFFFFF',
  select: '#6366F1',
  lead: 'rgba(99,102,241,0.55)',
  target: '#6366F1',
  micBadgeBg: '#FFFFFF',
  micBadgeBorder: '#CBD5E1',
  micBadgeIcon: '#1B2A4A',
  speakText: '#16A34A',
  bar: '#FFFFFF',
  barBorder: '#E2E8F0',
  barSub: '#4F46E5',
  primary: ['#818CF8', '#4F46E5', '#4338CA'],
  primaryShadow: 'rgba(67,56,202,0.35)',
  ghostBg: '#EEF2FF',
  ghostBorder: '#C7D2FE',
  ghostText: '#312E81',
  btn: '#FFFFFF',
  btnBorder: '#E2E8F0',
  icon: '#1B2A4A',
  guideFill: 'rgba(255,255,255,0.55)',
  guideStroke: 'rgba(67,56,202,0.2)',
  panel: '#FFFFFF',
  panelBorder: '#E2E8F0',
  input: '#F3F5F9',
  placeholder: '#94A3B8',
};

/** Gradient for the frame of the player's own picture */
export const GOLD_FRAME = ['#FFE9A8', '#F5B93E', '#A85E12'] as const;

/** The green for what is active, such as a player who is speaking or an open microphone */
export const VOICE_GREEN = '#3DDC84';
