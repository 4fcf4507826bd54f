/*
 * Defines the colours and texts that give each game's lobby its look, along with small style
 * helpers. `cardLook` and `voiceLook` each merge hand-picked values with colours derived from
 * `GAME_THEME`, and `LOOKS` stores the results by game key. Card games get a felt, while voice
 * games get a room, its texts and a page tint, so readers of a look must expect the other kind's
 * fields to be absent. `lookOf` is the lookup for keys that may be unknown. The looks are built
 * once, when the module loads, and are then shared by whoever reads them.
 */
import type { ViewStyle } from 'react-native';
import type { GameKey } from '../../core/catalog';
import { ownPropertyOf } from '../../core/lookup';
import { GAME_THEME, lookRgba } from '../gameLooks';

export const NAVY = '#1B2A4A';
export const MUTED = '#64748B';
export const BORDER = '#E2E8F0';
/**
 * The page tints of the voice rooms end in this colour, so a change here also changes those
 * gradients.
 */
export const PAGE = '#F3F5F9';
/**
 * The middle colour of `RING_READY` repeats this value as a literal. Change both to keep them
 * matching.
 */
export const READY_GREEN = '#10B981';
/** A bright green, for example for the ring around a speaking player. */
export const TALK_GREEN = '#3DDC84';

/**
 * Fixed-length tuples let the compiler reject a gradient with the wrong number of colours.
 */
export type ColorPair = readonly [string, string];
export type ColorTriple = readonly [string, string, string];

// Rings around the avatars.
export const RING_READY: ColorTriple = ['#A7F3D0', '#10B981', '#065F46'];
export const RING_ME: ColorTriple = ['#FFE9A8', '#F5B93E', '#A85E12'];
/**
 * Partly transparent, unlike the two rings above, so the background shows through. Of the voice
 * rooms, only `gece` uses it, and the others define their own idle ring.
 */
export const RING_IDLE: ColorTriple = ['rgba(232,240,255,0.70)', 'rgba(170,190,225,0.35)', 'rgba(12,24,48,0.7)'];

/** Colours of the table in the lobby. Voice rooms have others. */
export interface LobbyFelt {
  /**
   * Runs from the lightest to the darkest shade in each of the tables below.
   */
  felt: ColorTriple;
  /** The pool of light on the felt, centre first. */
  glow: ColorPair;
  /**
   * Needs transparency, or it would hide the felt below it. The tables use opacities from 0.45 to
   * 0.55.
   */
  vignette: string;
  line: string;
  /** A light colour for details, such as empty seats and the bars of the player count. */
  pale: string;
  inner: string;
  /**
   * Repeats another colour of the same game: `inner` for the Okey felt, the middle felt colour for
   * `renk` and `batak`, and the look's `light` for `pisti` and `tavla`. The values are separate
   * literals, so they don't follow a change by themselves.
   */
  badgeEdge: string;
  pill: string;
  name: string;
  /** Default background of the notes and counts on the felt. */
  shade: string;
  invitePill: string;
  inviteEdge: string;
  /** The wooden rim around the felt, if the table has one. */
  rim?: ColorTriple;
}

interface MicColors {
  bg: string;
  edge: string;
  color: string;
}

/** Colours of the seats and of the frame in the waiting room of a voice game. */
export interface LobbyRoom {
  /**
   * True for `gece` and `casus`, which put light names on dark pills. `ciz` is the light room,
   * with navy names on white. The flag doesn't derive any colour, so it has to agree with the
   * values chosen next to it.
   */
  dark: boolean;
  /** The ring around the other players' avatars. */
  idle: ColorTriple;
  inner: string;
  pill: string;
  pillEdge: string;
  name: string;
  wait: string;
  ready: string;
  badgeEdge: string;
  mic: MicColors;
  micOff: MicColors;
  talk: string;
  /**
   * Separate from `talk` because text on a light background needs more contrast. `ciz` uses a
   * darker green here, while the dark rooms use `TALK_GREEN` for both.
   */
  talkText: string;
  empty: { edge: string; bg: string; plus: string; pill: string; pillEdge: string; pillText: string; sub: string };
  /** The name plate at the player's own seat. */
  me: { pill: string; edge: string; text: string };
  frame: string;
}

/** A voice room's texts about the coming match, and about who wins the pool. */
interface RoomTexts {
  hint: string;
  pool: string;
}

/** The appearance of one game's lobby. */
export interface LobbyLook {
  /**
   * After the fallback in `lookOf`, this is 'okey101' and not the key that was asked for.
   */
  key: GameKey;
  voice: boolean;
  main: string;
  /**
   * Filled from the `dark` colour of `GAME_THEME`, so it changes with the theme and not in
   * `LOOKS`.
   */
  accent: string;
  light: string;
  /**
   * Card games derive it from the theme colour, while voice games set it by hand and also use it
   * for `inputEdge`.
   */
  lightEdge: string;
  /** The glow at the top of a page that has no tint. */
  pageGlow: string;
  pageTint?: ColorTriple;
  /**
   * The card games below give two colours and the voice games three, so code that pairs this
   * gradient with fixed stops has to handle both lengths.
   */
  lead: ColorPair | ColorTriple;
  action: ColorTriple;
  actionShadow: string;
  stripEdge: string;
  hintColor: string;
  inputEdge: string;
  /** Ready-made chat messages. */
  quick: readonly string[];
  /**
   * Set for card games only. `felt` and `room` exclude each other, but the type doesn't enforce
   * this. The builders and the test do.
   */
  felt?: LobbyFelt;
  room?: LobbyRoom;
  words?: RoomTexts;
}

/**
 * Here `felt` is required, although `LobbyLook` leaves it optional, so a card game without a felt
 * doesn't compile.
 */
type CardLook = Pick<LobbyLook, 'light' | 'lead' | 'action' | 'quick'> & { felt: LobbyFelt; glow?: number };

/**
 * `glow` is taken out of the argument first, so that it only feeds `pageGlow` and doesn't end up
 * as an extra field of the look. Without a value it is 0.16; the two Okey games pass 0.14.
 */
function cardLook(key: GameKey, { glow = 0.16, ...look }: CardLook): LobbyLook {
  const { main, dark } = GAME_THEME[key];
  return {
    key,
    voice: false,
    main,
    accent: dark,
    lightEdge: lookRgba(key, 0.3),
    pageGlow: lookRgba(key, glow),
    actionShadow: lookRgba(key, 0.38),
    stripEdge: BORDER,
    hintColor: dark,
    inputEdge: BORDER,
    ...look,
  };
}

/**
 * `room` and `words` become required here, but `pageTint` stays optional, as it is in `LobbyLook`.
 * The compiler therefore accepts a voice game without a tint, and only the test catches it.
 */
type VoiceLook = Pick<
  LobbyLook,
  'light' | 'lightEdge' | 'pageTint' | 'lead' | 'action' | 'actionShadow' | 'stripEdge' | 'hintColor'
> & { room: LobbyRoom; words: RoomTexts };

/**
 * `pageGlow` is filled in although these pages have a tint, because `LobbyLook` requires it.
 * `inputEdge` copies `lightEdge`, so for `gece` both are '#FECDD3'.
 */
function voiceLook(key: GameKey, look: VoiceLook): LobbyLook {
  const { main, dark } = GAME_THEME[key];
  return {
    key,
    voice: true,
    main,
    accent: dark,
    pageGlow: lookRgba(key, 0.16),
    inputEdge: look.lightEdge,
    // A voice room has no ready-made messages. If there is space, a note about the microphone takes their place.
    quick: [],
    ...look,
  };
}

/**
 * `okey101` and `okey` share this one object, so an edit shows in both lobbies. It is the only
 * felt here with a rim, so the other tables leave `rim` undefined.
 */
const OKEY_FELT: LobbyFelt = {
  felt: ['#23885A', '#156B43', '#0C4A2E'],
  glow: ['rgba(255,255,255,0.16)', 'rgba(255,255,255,0.04)'],
  vignette: 'rgba(0,18,10,0.5)',
  line: 'rgba(255,255,255,0.12)',
  pale: '#FFC542',
  inner: '#0B3B2E',
  badgeEdge: '#0B3B2E',
  pill: 'rgba(0,0,0,0.42)',
  name: '#FDF0DC',
  shade: 'rgba(5,30,20,0.72)',
  invitePill: 'rgba(255,197,66,0.30)',
  inviteEdge: 'rgba(255,197,66,0.6)',
  rim: ['#7A4A22', '#4A2A12', '#2E1A0B'],
};

const OKEY_QUICK = ['Selam 👋', 'Hadi başlayalım!', 'Bol şans 🍀', 'Hazırım ✅'];

/**
 * Three greetings are common to the card games other than 101 and Okey, and only the last is the
 * game's own. For `tavla` the list ends with 'Zarlar benden!'.
 */
const quickMessages = (last: string) => ['Selam', 'Hadi başlayalım!', 'Bol şans', last];

/**
 * The `Record` type makes the compiler demand an entry for each game key. It doesn't compare the
 * property name with the key passed to the builder, and a mismatch would silently give a game
 * another game's theme colours and `key`.
 */
export const LOOKS: Record<GameKey, LobbyLook> = {
  okey101: cardLook('okey101', {
    light: '#FFF1EE',
    glow: 0.14,
    lead: ['#FF8A7A', '#E85D4C'],
    action: ['#FF8A7A', '#E85D4C', '#B93A2B'],
    quick: OKEY_QUICK,
    felt: OKEY_FELT,
  }),
  okey: cardLook('okey', {
    light: '#EFF6FF',
    glow: 0.14,
    lead: ['#7DB4FF', '#3B82F6'],
    action: ['#7DB4FF', '#3B82F6', '#1D4ED8'],
    quick: OKEY_QUICK,
    felt: OKEY_FELT,
  }),
  renk: cardLook('renk', {
    light: '#FAE8FF',
    lead: ['#D946EF', '#A21CAF'],
    action: ['#E879F9', '#C026D3', '#A21CAF'],
    quick: quickMessages('Çanak benim!'),
    felt: {
      felt: ['#284A76', '#1E3A5F', '#152A45'],
      glow: ['rgba(192,38,211,0.34)', 'rgba(192,38,211,0.08)'],
      vignette: 'rgba(0,0,0,0.45)',
      line: 'rgba(240,171,252,0.16)',
      pale: '#F0ABFC',
      inner: '#0E1C36',
      badgeEdge: '#1E3A5F',
      pill: 'rgba(8,16,34,0.55)',
      name: '#F4F7FC',
      shade: 'rgba(9,18,36,0.72)',
      invitePill: 'rgba(192,38,211,0.32)',
      inviteEdge: 'rgba(240,171,252,0.55)',
    },
  }),
  pisti: cardLook('pisti', {
    light: '#ECFDF5',
    lead: ['#34D399', '#059669'],
    action: ['#34D399', '#10B981', '#047857'],
    quick: quickMessages('Pişti benden!'),
    felt: {
      felt: ['#0E6B4A', '#0C5D41', '#0A4D36'],
      glow: ['rgba(52,211,153,0.34)', 'rgba(16,185,129,0.10)'],
      vignette: 'rgba(0,20,12,0.55)',
      line: 'rgba(167,243,208,0.16)',
      pale: '#6EE7B7',
      inner: '#062A1D',
      badgeEdge: '#ECFDF5',
      pill: 'rgba(2,24,16,0.55)',
      name: '#F4FBF7',
      shade: 'rgba(2,26,18,0.72)',
      invitePill: 'rgba(16,185,129,0.34)',
      inviteEdge: 'rgba(110,231,183,0.6)',
    },
  }),
  batak: cardLook('batak', {
    light: '#F5F3FF',
    lead: ['#A78BFA', '#6D28D9'],
    action: ['#A78BFA', '#7C3AED', '#5B21B6'],
    quick: quickMessages('İhale benim!'),
    felt: {
      felt: ['#3B1D6E', '#321863', '#26124A'],
      glow: ['rgba(124,58,237,0.42)', 'rgba(124,58,237,0.10)'],
      vignette: 'rgba(6,2,16,0.55)',
      line: 'rgba(196,181,253,0.16)',
      pale: '#C4B5FD',
      inner: '#1A0B33',
      badgeEdge: '#321863',
      pill: 'rgba(8,3,20,0.58)',
      name: '#F4F0FF',
      shade: 'rgba(12,6,28,0.62)',
      invitePill: 'rgba(124,58,237,0.40)',
      inviteEdge: 'rgba(196,181,253,0.6)',
    },
  }),
  tavla: cardLook('tavla', {
    light: '#FEF3C7',
    lead: ['#F59E0B', '#B45309'],
    action: ['#FBBF24', '#D97706', '#B45309'],
    quick: quickMessages('Zarlar benden!'),
    felt: {
      felt: ['#8B5A2B', '#6E4522', '#5C3A1A'],
      glow: ['rgba(245,158,11,0.30)', 'rgba(217,119,6,0.08)'],
      vignette: 'rgba(20,8,0,0.55)',
      line: 'rgba(255,236,205,0.18)',
      pale: '#FCD34D',
      inner: '#2F1A0B',
      badgeEdge: '#FEF3C7',
      pill: 'rgba(30,16,5,0.58)',
      name: '#FFF7ED',
      shade: 'rgba(30,16,5,0.72)',
      invitePill: 'rgba(217,119,6,0.40)',
      inviteEdge: 'rgba(252,211,77,0.6)',
    },
  }),
  gece: voiceLook('gece', {
    light: '#FFF1F2',
    lightEdge: '#FECDD3',
    pageTint: ['#FFE4EA', '#F8EFF3', PAGE],
    lead: ['#FB7185', '#E11D48', '#BE123C'],
    action: ['#F43F5E', '#BE123C', '#9F1239'],
    actionShadow: 'rgba(159,18,57,0.32)',
    stripEdge: '#FFE4E6',
    hintColor: '#9F1239',
    words: { hint: 'Roller oyun başlayınca gizlice dağıtılır', pool: 'kazanan taraf paylaşır' },
    room: {
      dark: true,
      idle: RING_IDLE,
      inner: '#0E1C36',
      pill: 'rgba(8,16,34,0.62)',
      pillEdge: 'rgba(255,255,255,0.08)',
      name: '#F4F7FC',
      wait: 'rgba(222,232,250,0.6)',
      ready: '#6EE7B7',
      badgeEdge: '#131A3A',
      mic: { bg: '#121C33', edge: 'rgba(255,255,255,0.4)', color: '#F4F7FC' },
      micOff: { bg: '#1B2440', edge: 'rgba(255,255,255,0.22)', color: 'rgba(222,232,250,0.6)' },
      talk: TALK_GREEN,
      talkText: TALK_GREEN,
      empty: {
        edge: 'rgba(253,164,175,0.6)',
        bg: 'rgba(10,17,36,0.45)',
        plus: '#FDA4AF',
        pill: 'rgba(225,29,72,0.22)',
        pillEdge: 'rgba(253,164,175,0.4)',
        pillText: '#FECDD3',
        sub: 'rgba(222,232,250,0.5)',
      },
      me: { pill: 'rgba(245,197,66,0.22)', edge: 'rgba(245,197,66,0.45)', text: '#FCE7B0' },
      frame: 'rgba(253,164,175,0.28)',
    },
  }),
  ciz: voiceLook('ciz', {
    light: '#F0FDFA',
    lightEdge: '#99F6E4',
    pageTint: ['#DDF5F0', '#EEF8F6', PAGE],
    lead: ['#2DD4BF', '#0D9488', '#0F766E'],
    action: ['#2DD4BF', '#0D9488', '#0F766E'],
    actionShadow: 'rgba(13,148,136,0.32)',
    stripEdge: '#CCFBF1',
    hintColor: '#0F766E',
    words: { hint: 'Çizim sırası oyun başlayınca belirlenir', pool: 'birinci alır' },
    room: {
      dark: false,
      idle: ['#FFFFFF', '#CBD5E1', '#94A3B8'],
      inner: '#E2E8F0',
      pill: '#FFFFFF',
      pillEdge: '#E2E8F0',
      name: NAVY,
      wait: MUTED,
      ready: '#059669',
      badgeEdge: '#FFFFFF',
      mic: { bg: '#FFFFFF', edge: '#CBD5E1', color: NAVY },
      micOff: { bg: '#F1F5F9', edge: '#CBD5E1', color: '#94A3B8' },
      talk: '#22C55E',
      talkText: '#16A34A',
      empty: {
        edge: '#2DD4BF',
        bg: 'rgba(255,255,255,0.75)',
        plus: '#0D9488',
        pill: '#F0FDFA',
        pillEdge: '#99F6E4',
        pillText: '#0F766E',
        sub: '#94A3B8',
      },
      me: { pill: '#FEF3C7', edge: '#FCD34D', text: '#92400E' },
      frame: '#99F6E4',
    },
  }),
  casus: voiceLook('casus', {
    light: '#EEF2FF',
    lightEdge: '#C7D2FE',
    pageTint: ['#E3E6FB', '#EEF0FA', PAGE],
    lead: ['#818CF8', '#4F46E5', '#4338CA'],
    action: ['#818CF8', '#4F46E5', '#4338CA'],
    actionShadow: 'rgba(67,56,202,0.35)',
    stripEdge: '#E0E7FF',
    hintColor: '#4338CA',
    words: { hint: 'Casus oyun başlayınca gizlice seçilir', pool: 'kazanan taraf paylaşır' },
    room: {
      dark: true,
      idle: ['rgba(224,231,255,0.85)', 'rgba(165,180,252,0.45)', 'rgba(30,27,75,0.8)'],
      inner: '#1E1B4B',
      pill: 'rgba(15,13,48,0.62)',
      pillEdge: 'rgba(255,255,255,0.08)',
      name: '#EEF2FF',
      wait: 'rgba(224,231,255,0.6)',
      ready: '#6EE7B7',
      badgeEdge: '#272463',
      mic: { bg: '#1E1B4B', edge: 'rgba(199,210,254,0.45)', color: '#EEF2FF' },
      micOff: { bg: '#2A2760', edge: 'rgba(199,210,254,0.22)', color: 'rgba(224,231,255,0.55)' },
      talk: TALK_GREEN,
      talkText: TALK_GREEN,
      empty: {
        edge: 'rgba(165,180,252,0.65)',
        bg: 'rgba(15,13,48,0.45)',
        plus: '#A5B4FC',
        pill: 'rgba(99,102,241,0.25)',
        pillEdge: 'rgba(165,180,252,0.4)',
        pillText: '#E0E7FF',
        sub: 'rgba(224,231,255,0.5)',
      },
      me: { pill: 'rgba(245,197,66,0.22)', edge: 'rgba(245,197,66,0.45)', text: '#FCE7B0' },
      frame: 'rgba(165,180,252,0.3)',
    },
  }),
};

/** Returns a game's look, or that of 101 Okey for an unknown game. */
export const lookOf = (game: string | null | undefined): LobbyLook => ownPropertyOf(LOOKS, game ?? '') ?? LOOKS.okey101;

/**
 * The loose comparison with null matches both null and undefined but keeps 0, which is a real
 * size. Spreading null adds nothing, so an open size leaves no key behind: `abs(4, 8, null, 20)`
 * has a height but no width.
 */
export function abs(left: number, top: number, width?: number | null, height?: number | null): ViewStyle {
  return {
    position: 'absolute',
    left,
    top,
    ...(width == null ? null : { width }),
    ...(height == null ? null : { height }),
  };
}

/**
 * Half the size as radius makes the square a full circle: a size of 40 gets a radius of 20.
 */
export const round = (size: number): ViewStyle => ({ width: size, height: size, borderRadius: size / 2 });

/** Returns the start and end of a gradient that runs in a compass direction: 0 is up, 90 is right. */
export function angle(degrees: number) {
  const radians = (degrees * Math.PI) / 180;
  // Half the sine and cosine, because the line extends equally to both sides of the centre at 0.5,
  // 0.5 and has a total length of 1.
  const x = Math.sin(radians) / 2;
  const y = Math.cos(radians) / 2;
  // Coordinates are fractions of the box, and y grows downwards, so the end subtracts the cosine
  // to point up at 0 degrees. At 90 degrees x is 0.5 and y almost 0, so the line runs from 0, 0.5
  // to 1, 0.5. At 45 degrees both are about 0.354, and the line goes from 0.146, 0.854 to 0.854,
  // 0.146, short of the corners.
  return { start: { x: 0.5 - x, y: 0.5 + y }, end: { x: 0.5 + x, y: 0.5 - y } };
}
