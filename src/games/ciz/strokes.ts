import { CIZ_CANVAS, CIZ_COLORS, CIZ_MAX_POINTS, CIZ_WIDTHS, type CizStroke } from './rules/match';

export const CANVAS_BG = '#FFFFFF';
/** Minimum distance between two points in canvas units, horizontal plus vertical. Closer points are skipped. */
const MIN_STEP = 4;

export type CizTool = Pick<CizStroke, 'c' | 'w' | 'e'>;

export type InkShape =
  | { kind: 'path'; key: string; color: string; width: number; d: string }
  | { kind: 'dot'; key: string; color: string; width: number; x: number; y: number };

const onCanvas = (at: number) => Math.min(CIZ_CANVAS, Math.max(0, Math.round(at)));

/** Converts a distance from the canvas's edge, in points, to canvas units. */
export const toUnit = (at: number, size: number): number => (size > 0 ? onCanvas((at / size) * CIZ_CANVAS) : 0);

const isSameTool = (a: CizTool, b: CizTool) => a.c === b.c && a.w === b.w && a.e === b.e;

/** Whether two pieces of a line have the same pen and points. The service echoes each piece unchanged. */
export const sameStroke = (a: CizStroke, b: CizStroke): boolean =>
  a === b || (isSameTool(a, b) && a.p.length === b.p.length && a.p.every((at, i) => at === b.p[i]));

/** Whether a piece starts where the previous one ended, as the pieces of one line usually do. */
export const continuesStroke = (before: readonly number[], piece: readonly number[]): boolean =>
  before.at(-2) === piece[0] && before.at(-1) === piece[1];

const strokeColor = ({ c, e }: CizTool) => (e ? CANVAS_BG : (CIZ_COLORS[c] ?? CIZ_COLORS[0]));
/** The eraser is twice as wide as the pen. */
const strokeWidth = ({ w, e }: CizTool) => (CIZ_WIDTHS[w] ?? CIZ_WIDTHS[1]) * (e ? 2 : 1);

const isDot = (p: readonly number[]) => p.every((at, i) => at === p[i % 2]);

/**
 * Returns a smooth SVG path. The inner points are its control points, and each curve ends halfway to the next point.
 */
export function polylinePath(p: readonly number[]): string {
  const last = Math.floor(p.length / 2) - 1;
  if (last < 0) return '';
  let d = `M${p[0]} ${p[1]}`;
  for (let i = 1; i < last; i++) {
    const [x, y, nextX, nextY] = p.slice(2 * i, 2 * i + 4);
    d += `Q${x} ${y} ${(x + nextX) / 2} ${(y + nextY) / 2}`;
  }
  return last > 0 ? `${d}L${p[2 * last]} ${p[2 * last + 1]}` : d;
}

/**
 * Returns the shapes for these strokes. Pieces of a line are joined, and consecutive lines with the same pen share a
 * path.
 */
export function strokeShapes(strokes: readonly CizStroke[]): InkShape[] {
  const shapes: InkShape[] = [];
  let run: { at: number; tool: CizStroke; lines: number[][] } | null = null;
  const endRun = () => {
    if (!run) return;
    const { at, tool, lines } = run;
    const d = lines.map(polylinePath).join('');
    shapes.push({ kind: 'path', key: `p${at}`, color: strokeColor(tool), width: strokeWidth(tool), d });
    run = null;
  };
  for (const [at, stroke] of strokes.entries()) {
    const { p } = stroke;
    if (p.length < 2) continue;
    if (isDot(p)) {
      endRun();
      const style = { color: strokeColor(stroke), width: strokeWidth(stroke) };
      shapes.push({ kind: 'dot', key: `d${at}`, ...style, x: p[0], y: p[1] });
      continue;
    }
    if (run && !isSameTool(run.tool, stroke)) endRun();
    run ??= { at, tool: stroke, lines: [] };
    const line = run.lines.at(-1);
    if (line && continuesStroke(line, p)) line.push(...p.slice(2));
    else run.lines.push([...p]);
  }
  endRun();
  return shapes;
}

/** A part of a drawing that is rebuilt only when its own strokes change */
export interface StrokeBlock {
  strokes: readonly CizStroke[];
  shapes: InkShape[];
}

/** Strokes per block: few enough to rebuild the block for every piece that arrives */
export const STROKES_PER_BLOCK = 24;

/** Splits a drawing into blocks. Reuses the blocks in `previous` whose strokes are still the same objects. */
export function splitStrokesIntoBlocks(
  strokes: readonly CizStroke[],
  previous: readonly StrokeBlock[] = [],
): StrokeBlock[] {
  const blocks: StrokeBlock[] = [];
  for (let from = 0; from < strokes.length; from += STROKES_PER_BLOCK) {
    const part = strokes.slice(from, from + STROKES_PER_BLOCK);
    const old = previous[blocks.length];
    const isUnchanged = old?.strokes.length === part.length && part.every((stroke, i) => stroke === old.strokes[i]);
    blocks.push(isUnchanged ? old : { strokes: part, shapes: strokeShapes([...endOf(strokes[from - 1]), ...part]) });
  }
  return blocks;
}

/**
 * Returns the end of a stroke: the second half of its last segment. Each block starts with the end of the stroke before
 * it. Otherwise, there would be a seam in a line that continues from one block to the next.
 */
function endOf(stroke: CizStroke | undefined): CizStroke[] {
  if (!stroke || stroke.p.length < 2) return [];
  const [x, y, lastX = x, lastY = y] = stroke.p.slice(-4);
  return [{ ...stroke, p: [(x + lastX) / 2, (y + lastY) / 2, lastX, lastY] }];
}

/** Records the path of one finger, which is sent in pieces while it is still being drawn. */
export class StrokeRecorder {
  private readonly points: number[] = [];
  /** Number of points already sent */
  private sent = 0;
  private readonly tool: CizTool;

  constructor({ c, w, e }: CizTool) {
    this.tool = { c, w, e };
  }

  get count() {
    return this.points.length / 2;
  }

  /** Adds a point, or returns false if it is too close to the last one. */
  add(x: number, y: number): boolean {
    const at = [onCanvas(x), onCanvas(y)];
    const [lastX, lastY] = this.points.slice(-2);
    if (this.count > 0 && Math.abs(at[0] - lastX) + Math.abs(at[1] - lastY) < MIN_STEP) return false;
    this.points.push(...at);
    return true;
  }

  /** Whether the unsent points fill a piece, or all but one point of it. */
  full(): boolean {
    return this.count - this.sent >= CIZ_MAX_POINTS - 1;
  }

  /**
   * Returns the next piece, which starts where the last one ended, or null. If the line has only a single point, that
   * point waits for a second one, unless the piece is the `final` one.
   */
  take(final: boolean): CizStroke | null {
    if (this.count <= this.sent || (!final && this.sent === 0 && this.count < 2)) return null;
    const start = Math.max(0, this.sent - 1);
    this.sent = Math.min(this.count, start + CIZ_MAX_POINTS);
    return { ...this.tool, p: this.points.slice(2 * start, 2 * this.sent) };
  }

  /** Returns the unsent part of the line, or null. */
  tail(): CizStroke | null {
    if (this.count <= this.sent) return null;
    return { ...this.tool, p: this.points.slice(2 * Math.max(0, this.sent - 1)) };
  }
}
