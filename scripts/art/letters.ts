/**
 * A character of the font that the pictures use. With this font, no picture depends on the fonts of the machine that
 * generates it. `path` is the line that a round pen follows, and `width` is the width of the glyph without the
 * thickness of the pen. Capitals and digits are 100 high, not counting dots and tails.
 */
interface Glyph {
  width: number;
  path: string;
}

const GLYPHS: Record<string, Glyph> = {
  0: { width: 54, path: 'M27 0 C45 0 54 18 54 50 C54 82 45 100 27 100 C9 100 0 82 0 50 C0 18 9 0 27 0 Z' },
  1: { width: 24, path: 'M0 21 L24 1 V100' },
  2: { width: 53, path: 'M1 25 C4 -9 53 -8 52 27 C51 50 18 70 1 100 H53' },
  3: { width: 52, path: 'M2 15 C11 -7 49 -5 48 23 C47 41 34 46 21 46 C38 46 53 53 52 73 C50 108 7 107 0 82' },
  4: { width: 58, path: 'M42 100 V1 L0 71 H58' },
  5: { width: 52, path: 'M47 0 H10 L6 45 C22 31 53 38 52 69 C51 106 8 108 0 83' },
  6: {
    width: 54,
    path: 'M42 1 C18 12 0 38 0 69 C0 89 11 100 27 100 C43 100 54 88 54 70 C54 53 43 42 28 42 C14 42 2 52 0 68',
  },
  7: { width: 53, path: 'M0 0 H53 C38 28 24 60 20 100' },
  8: {
    width: 54,
    path: 'M27 46 C10 46 4 35 4 24 C4 9 13 0 27 0 C41 0 50 9 50 24 C50 35 44 46 27 46 C8 46 0 59 0 73 C0 90 11 100 27 100 C43 100 54 90 54 73 C54 59 46 46 27 46 Z',
  },
  9: {
    width: 54,
    path: 'M12 99 C36 88 54 62 54 31 C54 11 43 0 27 0 C11 0 0 12 0 30 C0 47 11 58 26 58 C40 58 52 48 54 32',
  },
  A: { width: 76, path: 'M0 100 L38 0 L76 100 M13 71 H63' },
  B: {
    width: 52,
    path: 'M0 50 H28 C43 50 52 59 52 75 C52 90 44 100 28 100 H0 V0 H26 C40 0 48 10 48 26 C48 41 41 50 28 50',
  },
  Ç: {
    width: 66,
    path: 'M66 18 C58 6 48 0 36 0 C14 0 0 20 0 50 C0 80 14 100 36 100 C48 100 58 94 66 82 M35 100 C50 112 44 130 24 126',
  },
  E: { width: 46, path: 'M46 0 H0 V100 H46 M0 49 H39' },
  H: { width: 60, path: 'M0 0 V100 M60 0 V100 M0 49 H60' },
  İ: { width: 0, path: 'M0 0 V100 M0 -31 V-30' },
  J: { width: 40, path: 'M40 0 V70 C40 90 32 100 19 100 C8 100 1 92 0 78' },
  K: { width: 56, path: 'M0 0 V100 M53 0 L4 54 M20 38 L56 100' },
  L: { width: 44, path: 'M0 0 V100 H44' },
  M: { width: 78, path: 'M0 100 V0 L39 66 L78 0 V100' },
  N: { width: 62, path: 'M0 100 V0 L62 100 V0' },
  O: { width: 76, path: 'M38 0 C62 0 76 20 76 50 C76 80 62 100 38 100 C14 100 0 80 0 50 C0 20 14 0 38 0 Z' },
  Ö: {
    width: 76,
    path: 'M38 0 C62 0 76 20 76 50 C76 80 62 100 38 100 C14 100 0 80 0 50 C0 20 14 0 38 0 Z M22 -31 V-30 M54 -31 V-30',
  },
  P: { width: 52, path: 'M0 100 V0 H24 C42 0 52 11 52 29 C52 47 42 58 24 58 H2' },
  Q: {
    width: 76,
    path: 'M38 0 C62 0 76 20 76 50 C76 80 62 100 38 100 C14 100 0 80 0 50 C0 20 14 0 38 0 Z M48 72 L74 106',
  },
  R: { width: 55, path: 'M0 100 V0 H24 C42 0 52 10 52 28 C52 46 42 56 24 56 H2 M28 57 L55 100' },
  S: {
    width: 53,
    path: 'M50 17 C45 5 37 0 27 0 C12 0 3 9 3 24 C3 41 15 45 28 50 C42 55 53 60 53 76 C53 92 42 100 27 100 C14 100 4 94 0 80',
  },
  Ş: {
    width: 53,
    path: 'M50 17 C45 5 37 0 27 0 C12 0 3 9 3 24 C3 41 15 45 28 50 C42 55 53 60 53 76 C53 92 42 100 27 100 C14 100 4 94 0 80 M27 100 C42 112 36 130 16 126',
  },
  T: { width: 60, path: 'M0 0 H60 M30 0 V100' },
  U: { width: 60, path: 'M0 0 V62 C0 88 10 100 30 100 C50 100 60 88 60 62 V0' },
  Ü: { width: 60, path: 'M0 0 V62 C0 88 10 100 30 100 C50 100 60 88 60 62 V0 M14 -31 V-30 M46 -31 V-30' },
  V: { width: 66, path: 'M0 0 L33 100 L66 0' },
  Y: { width: 62, path: 'M0 0 L31 50 L62 0 M31 50 V100' },
  Z: { width: 56, path: 'M1 0 H55 L0 100 H56' },
  a: {
    width: 46,
    path: 'M46 34 V100 M46 67 C46 86 36 100 22 100 C8 100 0 86 0 67 C0 48 8 34 22 34 C36 34 46 48 46 67',
  },
  k: { width: 42, path: 'M0 0 V100 M38 34 L2 71 M15 60 L42 100' },
  l: { width: 0, path: 'M0 0 V100' },
  ı: { width: 0, path: 'M0 34 V100' },
  '!': { width: 0, path: 'M0 0 V64 M0 99 V100' },
  '?': { width: 52, path: 'M0 23 C2 8 12 0 26 0 C42 0 52 10 52 24 C52 44 27 44 27 67 M27 99 V100' },
  ' ': { width: 14, path: '' },
};

/**
 * Changes to the gap between certain pairs of letters, in the units of `GLYPHS`. The shapes of these letters leave
 * space between them, so they move closer together.
 */
const KERNING: Record<string, number> = { PA: -16, AV: -29, VR: -4, RA: -3, OK: -2, KE: -4, EY: -10 };

export interface WordSvgPathData {
  /** The `d` attribute of a path. */
  d: string;
  width: number;
}

/**
 * Returns the path of a text, and its width. Capitals and digits are `height` high, and `gap` is the distance between
 * two characters before kerning. These sizes ignore the thickness of the pen.
 */
export function wordSvgPath(text: string, height: number, gap: number, narrow = 1): WordSvgPathData {
  const scale = height / 100;
  let x = 0;
  const parts = [...text].map((letter, i) => {
    const { width, path } = GLYPHS[letter];
    const part = transformPath(path, x, scale, scale * narrow);
    x += (width + (KERNING[letter + text[i + 1]] ?? 0)) * scale * narrow + gap;
    return part;
  });
  return { d: parts.join(' '), width: x - gap };
}

/** Moves and scales a path that uses only absolute M, L, H, V, C and Z commands. */
function transformPath(path: string, dx: number, sy: number, sx: number): string {
  return path.replace(/([MLHVCZ])([^MLHVCZ]*)/g, (_, command: string, rest: string) => {
    const numbers = rest
      .trim()
      .split(/[\s,]+/)
      .filter(Boolean)
      .map(Number);
    const moved = numbers.map((n, i) => {
      const isHorizontal = command === 'H' || (command !== 'V' && i % 2 === 0);
      return (isHorizontal ? dx + n * sx : n * sy).toFixed(2);
    });
    return command + moved.join(' ');
  });
}
