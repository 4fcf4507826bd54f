import type { CizStroke } from './rules/match';
import { type CizTool, StrokeRecorder, toUnit } from './strokes';

/** The canvas's current settings for the pen. They may change while the finger is down. */
export interface PenTrackerSettings {
  canDraw: boolean;
  /** Whether the drawing has time left. */
  timeOk: () => boolean;
  tool: CizTool;
  /** Side length of the canvas on the screen */
  size: number;
  /** Receives each piece of a line; `begins` marks the first one. */
  onPiece: (piece: CizStroke, begins: boolean) => void;
}

/** Milliseconds between the pieces of an unfinished line */
const PIECE_MS = 150;
/** Longest touch, in milliseconds, that counts as a dot */
const MAX_DOT_MS = 1200;
/** Maximum average time from one point to the next, in milliseconds. Even slow drawers are faster. */
const MAX_POINT_MS = 200;

/** Follows one finger. Shows its line immediately and sends it piece by piece. */
export class PenTracker {
  /** The unsent end of the line */
  tail: CizStroke | null = null;
  private recorder: StrokeRecorder | null = null;
  /** Side length of the canvas when the line, or its latest part, began */
  private size = 0;
  private hasBegun = false;
  private timer: ReturnType<typeof setInterval> | undefined;
  private frame: number | null = null;
  private readonly listeners = new Set<() => void>();

  constructor(private readonly pen: { readonly current: PenTrackerSettings }) {}

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  /**
   * Begins a line. If `isContinued` is set, the finger was already drawing, so undo removes the old and the new part
   * together.
   */
  begin(x: number, y: number, isContinued = false): void {
    const { canDraw, timeOk, tool, size } = this.pen.current;
    if (!canDraw || this.recorder || !timeOk()) return;
    this.size = size;
    this.recorder = new StrokeRecorder(tool);
    this.recorder.add(toUnit(x, size), toUnit(y, size));
    this.hasBegun = isContinued;
    this.show();
  }

  /**
   * Adds a point to the line. Doesn't send anything until `isDrawing` is true, because the finger may just be holding
   * the phone. `hasSlipped` means that the canvas has moved under the finger.
   */
  move(x: number, y: number, isDrawing = true, hasSlipped = false): void {
    if (!this.recorder) return;
    const { size } = this.pen.current;
    if (hasSlipped || size !== this.size) {
      // The canvas has moved or changed its size, for example because the phone was turned, so the finger is now at
      // another place in the drawing. Finish the line and begin a new part there. If the finger was only resting on the
      // canvas, there is no line to finish.
      if (this.timer) this.sendRest(false);
      this.drop();
      this.begin(x, y, this.hasBegun);
      return;
    }
    if (isDrawing) this.timer ??= setInterval(() => this.beat(), PIECE_MS);
    if (!this.recorder.add(toUnit(x, size), toUnit(y, size))) return;
    if (this.timer && this.recorder.full()) this.send(false);
    this.showSoon();
  }

  /**
   * Ends the line. Sends the rest of it if time is left and the finger wasn't only holding the phone. `stayedMs` is how
   * long the finger was down, or 0 if it has moved far. A finger that hasn't moved far may have drawn something small,
   * such as an eye. It was only holding the phone if it stayed too long for a dot and drew too few points in that time.
   */
  end(stayedMs = 0): void {
    const wasHolding = stayedMs > Math.max(MAX_DOT_MS, MAX_POINT_MS * (this.recorder?.count ?? 0));
    // Send a single point as a dot, unless the canvas has just moved under a finger that was drawing. The point then
    // only marks where the line would have continued.
    if (!wasHolding) this.sendRest(!this.hasBegun);
    this.drop();
  }

  /** Ends the line and discards its unsent part. */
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

  /** Redraws the line at most once per frame, however fast the finger moves. */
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
