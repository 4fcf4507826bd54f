import type { CizCanvasStore } from './canvasStore';
import { DrawQueue } from './drawQueue';
import type { CizStroke } from './rules/match';
import { goesOn, sameStroke } from './strokes';

/** Sends what the player draws, and takes it back one line of the finger at a time. */
export class DrawingSender {
  private readonly queue: DrawQueue;
  /** The lines of this drawing, each with the pieces in which it left. */
  private lines: CizStroke[][] = [];

  constructor(
    private readonly store: CizCanvasStore,
    send: ConstructorParameters<typeof DrawQueue>[0],
  ) {
    this.queue = new DrawQueue(send);
  }

  /** `begins`: it is the first piece of a line. */
  draw(piece: CizStroke, begins: boolean): void {
    if (begins || this.lines.length === 0) this.lines.push([]);
    this.lines.at(-1)!.push(piece);
    this.store.addPending(piece);
    this.queue.push({ type: 'stroke', s: piece }, (taken) => {
      if (!taken) this.store.dropPending(piece);
    });
  }

  /**
   * The canvas says how many pieces of the last line there are: some may have been lost with the connection, and an older
   * line must not pay for them. Of a line that was drawn before this table was opened, only its pieces are left.
   */
  undo(): void {
    const shown = [...this.store.strokes, ...this.store.pending];
    const last = shown.at(-1);
    if (!last) return;
    const line = this.lines.findLast((pieces) => pieces.some((piece) => sameStroke(piece, last)));
    let count = 1;
    const isOfLine = (stroke: CizStroke, next: CizStroke) =>
      line ? count < line.length && line.some((piece) => sameStroke(piece, stroke)) : goesOn(stroke.p, next.p);
    while (count < shown.length && isOfLine(shown.at(-1 - count)!, shown.at(-count)!)) count++;
    for (const piece of shown.slice(-count).reverse()) this.takeBack([piece], 'undo');
  }

  clear(): void {
    this.takeBack([...this.store.strokes, ...this.store.pending], 'clear');
  }

  /** What shows only after the answer is asked for once more, and then more goes than was meant. */
  private takeBack(pieces: readonly CizStroke[], type: 'undo' | 'clear') {
    this.store.hide(pieces);
    this.queue.push({ type }, (taken) => {
      if (!taken) this.store.bringBack(pieces);
    });
  }

  /** The next drawing begins. */
  forget(): void {
    this.lines = [];
    this.stop();
  }

  /** Nothing more leaves. */
  stop(): void {
    this.queue.clear();
  }
}
