import type { CizCanvasStore } from './canvasStore';
import { DrawQueue } from './drawQueue';
import type { CizStroke } from './rules/match';
import { continuesStroke, sameStroke } from './strokes';

/** Sends the player's strokes, and undoes them one whole line at a time. */
export class DrawingSender {
  private readonly queue: DrawQueue;
  /** The lines of this drawing since the table was mounted, each as the pieces in which it was sent */
  private lines: CizStroke[][] = [];

  constructor(
    private readonly store: CizCanvasStore,
    send: ConstructorParameters<typeof DrawQueue>[0],
  ) {
    this.queue = new DrawQueue(send);
  }

  /** `begins` marks the first piece of a line. */
  draw(piece: CizStroke, begins: boolean): void {
    if (begins || this.lines.length === 0) this.lines.push([]);
    this.lines.at(-1)!.push(piece);
    this.store.addPending(piece);
    this.queue.push({ type: 'stroke', s: piece }, (isAccepted) => {
      if (!isAccepted) this.store.dropPending(piece);
    });
  }

  /**
   * Removes the last line by undoing its pieces one by one. Pieces that aren't on the canvas don't count. They may have
   * been lost with the connection, and undoing them too would remove parts of an older line. If the line was drawn
   * before this table was mounted, pieces count as one line as long as each starts where the previous one ended.
   */
  undo(): void {
    const shown = [...this.store.strokes, ...this.store.pending];
    const last = shown.at(-1);
    if (!last) return;
    const line = this.lines.findLast((pieces) => pieces.some((piece) => sameStroke(piece, last)));
    let count = 1;
    const isOfLine = (stroke: CizStroke, next: CizStroke) =>
      line ? count < line.length && line.some((piece) => sameStroke(piece, stroke)) : continuesStroke(stroke.p, next.p);
    while (count < shown.length && isOfLine(shown.at(-1 - count)!, shown.at(-count)!)) count++;
    for (const piece of shown.slice(-count).reverse()) this.takeBack([piece], 'undo');
  }

  clear(): void {
    this.takeBack([...this.store.strokes, ...this.store.pending], 'clear');
  }

  /**
   * Hides the pieces immediately. If they disappeared only with the response, players would tap again and remove too
   * much.
   */
  private takeBack(pieces: readonly CizStroke[], type: 'undo' | 'clear') {
    this.store.hide(pieces);
    this.queue.push({ type }, (isAccepted) => {
      if (!isAccepted) this.store.bringBack(pieces);
    });
  }

  /** Prepares for the next drawing. */
  forget(): void {
    this.lines = [];
    this.stop();
  }

  /** Drops everything that hasn't been sent yet. */
  stop(): void {
    this.queue.clear();
  }
}
