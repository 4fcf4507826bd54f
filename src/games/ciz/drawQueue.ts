import type { ActionResult } from '../../core/store/storeTypes';
import type { CizAction } from './rules/steps';

export type DrawingAction = Extract<CizAction, { type: 'stroke' | 'undo' | 'clear' }>;

interface Entry {
  action: DrawingAction;
  done: (isAccepted: boolean) => void;
}

const SEND_GAP_MS = 70;

/** Sends the player's drawing actions in order, without waiting for responses. */
export class DrawQueue {
  private waiting: Entry[] = [];
  private last = Number.NEGATIVE_INFINITY;
  private timer: ReturnType<typeof setTimeout> | null = null;

  constructor(private readonly send: (action: DrawingAction) => Promise<ActionResult>) {}

  /** `done` receives whether the service has confirmed the action. */
  push(action: DrawingAction, done: Entry['done']): void {
    this.waiting.push({ action, done });
    this.pump();
  }

  /** Drops every action that hasn't been sent yet. */
  clear(): void {
    const dropped = this.waiting;
    this.waiting = [];
    if (this.timer) clearTimeout(this.timer);
    this.timer = null;
    for (const { done } of dropped) done(false);
  }

  private pump(): void {
    if (this.timer || this.waiting.length === 0) return;
    // Never wait longer than the gap, even if the phone's clock has been set back since the last action was sent.
    const wait = Math.min(SEND_GAP_MS, this.last + SEND_GAP_MS - Date.now());
    if (wait > 0) {
      this.timer = setTimeout(() => {
        this.timer = null;
        this.pump();
      }, wait);
      return;
    }
    this.last = Date.now();
    const { action, done } = this.waiting.shift()!;
    this.send(action).then(
      ({ ok }) => done(ok),
      () => done(false),
    );
    this.pump();
  }
}
