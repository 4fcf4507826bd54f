/*
 * Holds the colours and sample texts of every game and words its player count and options for
 * display. When the module loads, each entry of `LOOKS` is joined with colours from `GAME_THEME`
 * to give `GAME_LOOK`, so `LOOKS` leaves `main`, `dark` and `tile` out. `peopleText` and
 * `newGameLine` read the catalog instead, which keeps their texts in step with the options that a
 * table can have.
 */
import { GAMES, type GameKey, gameOptionValuesText, normalizeOptions } from '../core/catalog';
import { lowerTr } from '../core/turkish';

export interface GameTheme {
  /**
   * Must be `#` and six hex digits, because `rgbOf` cuts it at fixed places.
   */
  main: string;
  dark: string;
  light: string;
  /** Background of a dark `GameFrame`. Games with a light one or none don't use this colour. */
  bg: string;
  /** Colours of the game's tile, light to dark. */
  tile: readonly [string, string];
}

/**
 * The tile's second colour equals `main` in every game except `gece`, which ends on a darker red.
 * Neither is derived from the other, so a new main colour doesn't reach the tile by itself.
 */
export const GAME_THEME: Record<GameKey, GameTheme> = {
  okey101: { main: '#E85D4C', dark: '#B93A2B', light: '#FFE4E0', bg: '#1E3A5F', tile: ['#FF8A7A', '#E85D4C'] },
  okey: { main: '#3B82F6', dark: '#1D4ED8', light: '#DBEAFE', bg: '#1E3A5F', tile: ['#7DB4FF', '#3B82F6'] },
  renk: { main: '#C026D3', dark: '#A21CAF', light: '#FAE8FF', bg: '#2A1238', tile: ['#F0ABFC', '#C026D3'] },
  pisti: { main: '#10B981', dark: '#047857', light: '#D1FAE5', bg: '#0B4A3A', tile: ['#6EE7B7', '#10B981'] },
  batak: { main: '#7C3AED', dark: '#6D28D9', light: '#EDE9FE', bg: '#22184A', tile: ['#C4B5FD', '#7C3AED'] },
  tavla: { main: '#D97706', dark: '#B45309', light: '#FEF3C7', bg: '#3B2412', tile: ['#FCD34D', '#D97706'] },
  gece: { main: '#E11D48', dark: '#BE123C', light: '#FFE4E6', bg: '#1A0E26', tile: ['#FDA4AF', '#9F1239'] },
  ciz: { main: '#0D9488', dark: '#0F766E', light: '#CCFBF1', bg: '#0F2E2C', tile: ['#5EEAD4', '#0D9488'] },
  casus: { main: '#4F46E5', dark: '#4338CA', light: '#E0E7FF', bg: '#161A3D', tile: ['#A5B4FC', '#4F46E5'] },
};

interface BackgroundLook {
  /** Colours of the gradient, from top to bottom. */
  base: readonly [string, string];
  glow: string;
  /**
   * From 0 to 1; `ciz` uses 0, which leaves its glow invisible.
   */
  glowOpacity: number;
  edge: string;
}

export interface FeltLook extends BackgroundLook {
  line: string;
}

export interface VoiceRoomLook extends BackgroundLook {
  /** Centre and radii of the glow, as fractions of the room's size. */
  glowAt?: { x: number; y: number; rx: number; ry: number };
  /**
   * The type allows no other value, so a room with a visible line doesn't compile.
   */
  line: 'transparent';
  tag: string;
  avatarEdge: string;
  moreBg: string;
  moreText: string;
  /**
   * True for the rooms with a pale `base`, `ciz` and `casus`.
   */
  light: boolean;
}

export interface GameLook extends Pick<GameTheme, 'main' | 'dark' | 'tile'> {
  /** Red, green and blue of `main`, for colours with an opacity. */
  rgb: string;
  badge: string;
  badgeBg: readonly [string, string];
  badgeText: string;
  duration: string;
  sampleName: string;
  /** The felt of card and board games, except 101 and Okey. */
  felt?: FeltLook;
  /** The room of voice games. */
  voice?: VoiceRoomLook;
}

/**
 * What a game states for itself. The theme colours and `rgb` are left out because
 * `withThemeColors` fills them in, and `badgeText` may be missing.
 */
type OwnLook = Omit<GameLook, 'main' | 'dark' | 'tile' | 'rgb' | 'badgeText'> & { badgeText?: string };

/**
 * The record type demands an entry for each `GameKey`. The duration of `batak` is built from its
 * `deals` option while this module loads, so the catalog has to be ready by then.
 */
const LOOKS: Record<GameKey, OwnLook> = {
  okey101: { badge: '101', badgeBg: ['#1F3460', '#14223F'], duration: '~15 dk', sampleName: 'İstanbul Masası' },
  okey: {
    badge: 'OKEY',
    badgeBg: ['#F5C542', '#E2A721'],
    badgeText: '#14223F',
    duration: '~10 dk',
    sampleName: 'Akşam Keyfi',
  },
  renk: {
    badge: 'RENK ATAK',
    badgeBg: ['#D946EF', '#A21CAF'],
    duration: '5–8 dk',
    sampleName: 'Renkli Akşam',
    felt: {
      base: ['#22406A', '#152A45'],
      glow: '#C026D3',
      glowOpacity: 0.45,
      edge: 'rgba(240, 171, 252, 0.55)',
      line: 'rgba(240, 171, 252, 0.35)',
    },
  },
  pisti: {
    badge: 'PİŞTİ',
    badgeBg: ['#10B981', '#047857'],
    duration: '10–15 dk',
    sampleName: 'Pişti Keyfi',
    felt: {
      base: ['#0F6B4F', '#073D2D'],
      glow: '#34D399',
      glowOpacity: 0.4,
      edge: 'rgba(110, 231, 183, 0.55)',
      line: 'rgba(110, 231, 183, 0.32)',
    },
  },
  batak: {
    badge: 'BATAK',
    badgeBg: ['#8B5CF6', '#6D28D9'],
    duration: `${gameOptionValuesText('batak', 'deals')} el`,
    sampleName: 'Batak Ustaları',
    felt: {
      base: ['#33206B', '#170B36'],
      glow: '#7C3AED',
      glowOpacity: 0.5,
      edge: 'rgba(196, 181, 253, 0.55)',
      line: 'rgba(196, 181, 253, 0.32)',
    },
  },
  tavla: {
    badge: 'TAVLA',
    badgeBg: ['#F59E0B', '#B45309'],
    duration: '~10 dk',
    sampleName: 'Tavla Keyfi',
    felt: {
      base: ['#6B3F1D', '#3B2412'],
      glow: '#F59E0B',
      glowOpacity: 0.35,
      edge: 'rgba(252, 211, 77, 0.55)',
      line: 'rgba(252, 211, 77, 0.32)',
    },
  },
  gece: {
    badge: 'GECE KÖYÜ',
    badgeBg: ['#F43F5E', '#BE123C'],
    duration: '~12 dk',
    sampleName: 'Gece Meydanı',
    voice: {
      base: ['#1A1033', '#3B0D24'],
      glow: '#F97316',
      glowOpacity: 0.35,
      glowAt: { x: 0.5, y: 1, rx: 0.6, ry: 0.5 },
      edge: 'rgba(253, 164, 175, 0.35)',
      line: 'transparent',
      tag: '#E11D48',
      avatarEdge: '#2A0F2E',
      moreBg: 'rgba(255, 255, 255, 0.92)',
      moreText: '#9F1239',
      light: false,
    },
  },
  ciz: {
    badge: 'ÇİZ BİL',
    badgeBg: ['#14B8A6', '#0F766E'],
    duration: '10–35 dk',
    sampleName: 'Karalama Kulübü',
    voice: {
      base: ['#F0FDFA', '#CCFBF1'],
      glow: '#0D9488',
      glowOpacity: 0,
      edge: 'rgba(13, 148, 136, 0.28)',
      line: 'transparent',
      tag: '#0D9488',
      avatarEdge: '#FFFFFF',
      moreBg: '#0D9488',
      moreText: '#FFFFFF',
      light: true,
    },
  },
  casus: {
    badge: 'CASUS KİM?',
    badgeBg: ['#6366F1', '#4338CA'],
    duration: '~8 dk',
    sampleName: 'Casus Avı',
    voice: {
      base: ['#EEF2FF', '#E0E7FF'],
      glow: '#6366F1',
      glowOpacity: 0.2,
      glowAt: { x: 0.5, y: 0.4, rx: 0.6, ry: 0.55 },
      edge: 'rgba(79, 70, 229, 0.25)',
      line: 'transparent',
      tag: '#4F46E5',
      avatarEdge: '#FFFFFF',
      moreBg: '#4F46E5',
      moreText: '#FFFFFF',
      light: true,
    },
  },
};

/**
 * Reads two hex digits at 1, 3 and 5, after the `#`: "#E85D4C" gives E8, 5D and 4C, and so "232,
 * 93, 76".
 */
const rgbOf = (hex: string) => [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)).join(', ');

const withThemeColors = ([game, look]: [string, OwnLook]): [string, GameLook] => {
  const { main, dark, tile } = GAME_THEME[game as GameKey];
  // The order decides: a look's own `badgeText`, as in `okey`, replaces the white one, while the
  // theme colours come after the look and win.
  return [game, { badgeText: '#FFFFFF', ...look, main, dark, tile, rgb: rgbOf(main) }];
};

/**
 * `Object.fromEntries` loses the exact keys, hence the cast; it holds because `LOOKS` has them
 * all.
 */
export const GAME_LOOK = Object.fromEntries(Object.entries(LOOKS).map(withThemeColors)) as Record<GameKey, GameLook>;

/** Returns a game's main colour with an opacity. */
export const lookRgba = (game: GameKey, alpha: number): string => `rgba(${GAME_LOOK[game].rgb}, ${alpha})`;

/** Returns how many people can play, e.g. "2–4 kişi". */
export function peopleText(game: GameKey): string {
  const { seats, minPlayers, voice, options } = GAMES[game];
  // The option marked `seats` tells the possible table sizes. Without one, the game's fixed
  // `seats` is the answer.
  const counts = options.find((option) => option.seats)?.choices.map((choice) => choice.value);
  if (!counts) return `${seats} kişi`;
  const max = Math.max(...counts);
  // A voice game counts from `minPlayers`, not from its smallest table, so the lower number can
  // differ from every choice.
  const min = voice ? minPlayers : Math.min(...counts);
  return min === max ? `${max} kişi` : `${min}–${max} kişi`;
}

/**
 * Describes a table's game and options in one line: "Pişti · 101 puan · 15 sn". If `withName` is false, leaves out the
 * game's name.
 */
export function newGameLine(game: GameKey, options: unknown, withName = true): string {
  // The options may be null or incomplete, and a value may be replaced: `{ target: 70 }` for
  // `pisti` comes out as 101.
  const chosen = normalizeOptions(game, options);
  const parts = GAMES[game].options.map(({ key, label, choices }) => {
    const choice = choices.find(({ value }) => value === chosen[key])?.label ?? '';
    // An on/off label says nothing alone, so the option's name goes before it: "Çanak açık". A
    // label such as "101 puan" stands by itself.
    return choice === 'Açık' || choice === 'Kapalı' ? `${label} ${lowerTr(choice)}` : choice;
  });
  // Drops an empty name and the empty text of a value without a choice, so no separator is left
  // over.
  return [withName ? GAMES[game].name : '', ...parts].filter(Boolean).join(' · ');
}
