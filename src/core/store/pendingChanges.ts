import type { NewestAnswer } from '../newestAnswer';
import { stillPlaying } from './lateAnswers';

interface Change<Item> {
  make: (items: Item[]) => Item[];
  /** The next player's list is another one. */
  isHere: () => boolean;
}

/**
 * What the player has just done to a list that the service is asked for again and again. Until the service has heard of it,
 * the change is laid over whatever it answers.
 */
export class PendingChanges<Item> {
  private readonly changes = new Set<Change<Item>>();

  constructor(private readonly answers: NewestAnswer) {}

  /** `telling` ends when the service has answered, or can't: then its list holds. */
  async add(make: Change<Item>['make'], telling: Promise<unknown>): Promise<void> {
    const change = { make, isHere: stillPlaying() };
    this.changes.add(change);
    this.answers.changedHere();
    await telling.catch(() => undefined);
    this.changes.delete(change);
    // Whoever asked before the service heard of it may still get the old list.
    if (change.isHere()) this.answers.changedHere();
  }

  over = (items: Item[]): Item[] =>
    [...this.changes].reduce((changed, { make, isHere }) => (isHere() ? make(changed) : changed), items);
}
