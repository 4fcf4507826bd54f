import type { CizStroke } from './rules/match';
import { type CizTool, StrokeRecorder, toUnit } from './strokes';

/** What the canvas says of the pen now. It may change while the finger is down. */
export interface Pen {
  canDraw: boolean;
  /** Some of the drawing's time is left. */
  timeOk: () => boolean;
  tool: CizTool;
  /** The canvas's side on the screen. */
  size: number;
  /** Takes a piece of the line; `begins` for the first one. */
  onPiece: (piece: CizStroke, begins: boolean) => void;
}

/** A line under way leaves in pieces of this length. */
const PIECE_MS = 150;
/** The slowest dot. */
const DOT_MS = 1200;
/** Whoever draws slowly still gets from one point to the next in this time. */
const POINT_MS = 200;

/** Follows one finger: what it draws is seen at once and leaves piece by piece. */
export class PenStroke {
  /** The end of the line that has not left yet. */
  tail: CizStroke | null = null;
  private recorder: StrokeRecorder | null = null;
  /** The canvas's side when the line began. */
  private size = 0;
  private hasBegun = false;
  private timer: ReturnType<typeof setInterval> | undefined;
  private frame: number | null = null;
  private readonly listeners = new Set<() => void>();

  constructor(private readonly pen: { readonly current: Pen }) {}

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  /** `goesOn`: the finger is already drawing, and it all is one line to take back. */
  begin(x: number, y: number, goesOn = false): void {
    const { canDraw, timeOk, tool, size } = this.pen.current;
    if (!canDraw || this.recorder || !timeOk()) return;
    this.size = size;
    this.recorder = new StrokeRecorder(tool);
    this.recorder.add(toUnit(x, size), toUnit(y, size));
    this.hasBegun = goesOn;
    this.show();
  }

  /**
   * Until the finger `draws` it may only hold the phone, which no finger does without a stir: nothing leaves yet.
   * `hasSlipped`: the canvas has moved under it.
   */
  move(x: number, y: number, draws = true, hasSlipped = false): void {
    if (!this.recorder) return;
    const { size } = this.pen.current;
    if (hasSlipped || size !== this.size) {
      // The phone was turned, or a bar came or went: the finger is at another place of the drawing now. Where it had only
      // touched, there is no line yet.
      this.sendRest(false);
      this.drop();
      this.begin(x, y, this.hasBegun);
      return;
    }
    if (draws) this.timer ??= setInterval(() => this.beat(), PIECE_MS);
    if (!this.recorder.add(toUnit(x, size), toUnit(y, size))) return;
    if (this.timer && this.recorder.full()) this.send(false);
    this.showSoon();
  }

  /**
   * `stayedMs`: for so long the finger was down and never got far. It may have drawn something as small as an eye; one that
   * hardly stirred held the phone.
   */
  end(stayedMs = 0): void {
    const hasHeld = stayedMs > Math.max(DOT_MS, POINT_MS * (this.recorder?.count ?? 0));
    if (!hasHeld) this.sendRest(true);
    this.drop();
  }

  /** The line ends here, and what has not left is lost. */
  drop(): void {
    this.stop();
    this.recorder = null;
    this.show();
  }

  stop(): void {
    clearInterval(this.timer);
    this.timer = undefined;
    if (this.frame !== null) cancelAnimationFrame(this.frame);
    this.frame = null;
  }

  private beat(): void {
    if (!this.pen.current.timeOk()) this.drop();
    else if (this.send(false)) this.showSoon();
  }

  private sendRest(final: boolean): void {
    const { canDraw, timeOk } = this.pen.current;
    if (this.recorder && canDraw && timeOk()) while (this.send(final));
  }

  private send(final: boolean): boolean {
    const piece = this.recorder?.take(final);
    if (!piece) return false;
    this.pen.current.onPiece(piece, !this.hasBegun);
    this.hasBegun = true;
    return true;
  }

  /** However fast the finger is, the line is drawn once a frame. */
  private showSoon(): void {
    this.frame ??= requestAnimationFrame(() => {
      this.frame = null;
      this.show();
    });
  }

  private show(): void {
    const tail = this.recorder?.tail() ?? null;
    if (tail === this.tail) return;
    this.tail = tail;
    for (const listener of this.listeners) listener();
  }
}
