import { COLOR_SHAPES } from '../colorShapes';
import type { RenkColor } from './rules/cards';

export interface RenkCardColors {
  /** Gradient of a card's panel: light, middle, dark. `mid` is the position of the middle colour. */
  body: readonly [string, string, string];
  mid: number;
  /** Gradient of the ring around the number or sign in the middle, darkest at its outer edge. */
  ring: readonly [string, string];
  /** Colour of the number or sign in the middle. */
  ink: string;
  dot: string;
  /** The colour of `dot` as RGB values, for callers that add an opacity. */
  glow: string;
  shade: string;
  edge: string;
  /** Identifies the colour to players who can't tell the colours apart. The same as in `COLOR_SHAPES`. */
  shape: string;
}

export const RENK_PALETTE: Record<RenkColor, RenkCardColors> = {
  R: {
    body: ['#FF7B6C', '#E2463A', '#B12A20'],
    mid: 0.48,
    ring: ['#C9342A', '#8E1E16'],
    ink: '#D63A2E',
    dot: '#E2463A',
    glow: '226,70,58',
    shade: 'rgba(0,0,0,0.35)',
    edge: '#8E1E16',
    shape: COLOR_SHAPES.red,
  },
  Y: {
    body: ['#FFD35C', '#F2A900', '#C07A00'],
    mid: 0.5,
    ring: ['#D99400', '#9A6400'],
    ink: '#DB9200',
    dot: '#F2A900',
    glow: '242,169,0',
    shade: 'rgba(110,60,0,0.65)',
    edge: '#9A6400',
    shape: COLOR_SHAPES.yellow,
  },
  G: {
    body: ['#5BD98A', '#1E9E54', '#0E6B35'],
    mid: 0.5,
    ring: ['#178A45', '#0A4F25'],
    ink: '#15803D',
    dot: '#22A55A',
    glow: '34,165,90',
    shade: 'rgba(0,40,15,0.5)',
    edge: '#0A4F25',
    shape: COLOR_SHAPES.green,
  },
  B: {
    body: ['#5C93FF', '#2563EB', '#163FA6'],
    mid: 0.5,
    ring: ['#1E54D0', '#12348A'],
    ink: '#2563EB',
    dot: '#2563EB',
    glow: '37,99,235',
    shade: 'rgba(0,0,0,0.35)',
    edge: '#12348A',
    shape: COLOR_SHAPES.blue,
  },
};

/** Order in which all four colours are shown together. A hand is sorted in the deck's own order instead. */
export const RENK_ORDER: readonly RenkColor[] = ['R', 'B', 'Y', 'G'];

export const COLOR_CAPS: Record<RenkColor, string> = { R: 'KIRMIZI', Y: 'SARI', G: 'YEŞİL', B: 'MAVİ' };

/** Height divided by width. Cards are designed at 100 × 144. */
export const CARD_RATIO = 1.44;

export const CREAM = '#FFF8EA';
export const NAVY = '#1B2A4A';
