import type { TableBox } from '../social/socialLayout';

// How the table's parts share the screen. All sizes are in points.

const GAP = 8;
export const MIN_CANVAS_SIDE = 120;
const MAX_CANVAS_SIDE = 560;
const SIDE_MARGIN = 28;
/** If the canvas would be smaller than this fraction of its largest size, a portrait table drops optional parts. */
const MIN_CANVAS_FRACTION = 0.72;

interface PortraitSpace {
  /** Width of the window */
  width: number;
  /** Height available to the table */
  avail: number;
  infoH: number;
  toolsH: number;
  lockedH: number;
  stripH: number;
  inputH: number;
  feedMin: number;
  /** The player has the drawer's tools. They are left out only if the word cards need the space. */
  drawer: boolean;
  /** The player is picking the word to draw. */
  choosing: boolean;
  /** The keyboard is open. */
  compact: boolean;
}

/** The drawer's tools, the placeholder for players who can't draw now, or none */
export type ToolsAreaKind = 'draw' | 'locked' | null;

/** Returns the portrait layout: the size of the canvas, and what else fits. */
export function tableLayout(space: PortraitSpace) {
  const { width, avail, infoH, toolsH, lockedH, stripH, inputH, feedMin, drawer, choosing, compact } = space;
  const maxSide = Math.max(MIN_CANVAS_SIDE, Math.min(width - SIDE_MARGIN, MAX_CANVAS_SIDE));
  const free = avail - infoH - inputH - feedMin - (drawer ? toolsH : 0);
  const tools = drawer ? 'draw' : null;
  const layouts: { showStrip: boolean; toolsKind: ToolsAreaKind; side: number }[] = [
    { showStrip: true, toolsKind: tools ?? 'locked', side: free - stripH - (drawer ? 0 : lockedH) },
    { showStrip: true, toolsKind: tools, side: free - stripH },
    { showStrip: false, toolsKind: tools, side: free },
  ];
  // The word cards need a large canvas to be readable. The tools can make way, because nobody draws before a word is
  // picked.
  if (choosing) layouts.push({ showStrip: false, toolsKind: null, side: free + toolsH });
  const minimalLayout = layouts[layouts.length - 1];
  const chosen = compact
    ? minimalLayout
    : (layouts.find(({ side }) => Math.floor(side) >= MIN_CANVAS_FRACTION * maxSide) ?? minimalLayout);
  return { ...chosen, side: Math.max(MIN_CANVAS_SIDE, Math.floor(Math.min(maxSide, chosen.side))) };
}

/** Minimum width of the column beside the canvas, unless the window is too narrow for it */
const MIN_COL_WIDTH = 312;
const MAX_COL_WIDTH = 440;
const TOP_MARGIN = 6;
const MIN_BOX_SIZE = 104;
const MIN_FEED_HEIGHT = 30;
/** Width of the frame on each side of the drawing */
export const CANVAS_FRAME_WIDTH = 4;

interface LandscapeSpace {
  width: number;
  height: number;
  insets: { left: number; right: number; bottom: number };
  infoH: number;
  guessH: number;
  /** Height of the drawer's tools, or 0 without them */
  drawH: number;
  lockedH: number;
  stripH: number;
  feedMin: number;
  /** The keyboard is open. */
  typing: boolean;
}

/** Returns the landscape layout: the canvas, and one column with whatever fits. */
export function cizLandscapeLayout(space: LandscapeSpace) {
  const { width, height, insets, infoH, guessH, drawH, lockedH, stripH, feedMin, typing } = space;
  const left = insets.left + GAP;
  const bottom = height - (typing ? TOP_MARGIN : Math.max(TOP_MARGIN, insets.bottom));
  const freeW = Math.max(0, width - insets.right - GAP - left);
  const freeH = Math.max(0, bottom - TOP_MARGIN);
  const box = Math.max(MIN_BOX_SIZE, Math.min(freeH, freeW - MIN_COL_WIDTH - GAP));
  const colW = Math.max(0, Math.min(MAX_COL_WIDTH, freeW - box - GAP));
  const x = left + Math.max(0, (freeW - box - GAP - colW) / 2);
  const canvas: TableBox = { x, y: TOP_MARGIN + Math.max(0, (freeH - box) / 2), w: box, h: box };
  const col: TableBox = { x: x + box + GAP, y: TOP_MARGIN, w: colW, h: freeH };

  const guess = { ...col, y: Math.max(TOP_MARGIN, bottom - guessH), h: guessH };
  const end = guess.y - GAP;
  let y = TOP_MARGIN;
  const addBox = (h: number): TableBox => {
    const placed = { ...col, y, h };
    y += h + GAP;
    return placed;
  };
  const info = end - TOP_MARGIN >= infoH ? addBox(infoH) : null;
  let spare = end - y - feedMin;
  const fits = (h: number) => !typing && h > 0 && spare >= h + GAP;

  let toolsKind: ToolsAreaKind = null;
  if (!typing && drawH > 0) {
    toolsKind = 'draw';
    spare -= drawH + GAP;
  }
  const hasStrip = fits(stripH);
  if (hasStrip) spare -= stripH + GAP;
  if (!toolsKind && fits(lockedH)) toolsKind = 'locked';

  const tools = toolsKind ? addBox(toolsKind === 'draw' ? drawH : lockedH) : null;
  const strip = hasStrip ? addBox(stripH) : null;
  const feed = end - y >= MIN_FEED_HEIGHT ? { ...col, y, h: end - y } : null;
  return { side: box - 2 * CANVAS_FRAME_WIDTH, canvas, col, info, tools, toolsKind, strip, feed, guess };
}

const TILE_GAP = 4;
const MAX_TILE_SIZE = 22;
const MIN_TILE_SIZE = 11;
/** If the tiles are at least this large, the word stays on one line. */
const MIN_ONE_LINE_TILE_SIZE = 15;

export type LettersByWord = string[][];

/** Returns the size of the letter tiles, and the word's parts, arranged on one line or two. */
export function maskLayout(
  mask: readonly string[],
  width: number,
): { tile: number; gap: number; lines: LettersByWord[] } {
  const words = mask
    .join('')
    .split(' ')
    .flatMap((word) => (word ? [[...word]] : []));
  if (words.length === 0 || width <= 0) return { tile: MAX_TILE_SIZE, gap: TILE_GAP, lines: [] };

  const tileFor = (line: LettersByWord) => {
    const letters = line.flat().length;
    const breaks = line.length - 1;
    return Math.floor((width - (letters - 1 + breaks) * TILE_GAP) / (letters + breaks / 2));
  };
  let best = { tile: tileFor(words), lines: [words] };
  const breaks = best.tile < MIN_ONE_LINE_TILE_SIZE ? words.length - 1 : 0;
  for (let k = 1; k <= breaks; k++) {
    const lines = [words.slice(0, k), words.slice(k)];
    const tile = Math.min(...lines.map(tileFor));
    if (tile > best.tile) best = { tile, lines };
  }
  return { tile: Math.min(MAX_TILE_SIZE, Math.max(MIN_TILE_SIZE, best.tile)), gap: TILE_GAP, lines: best.lines };
}
