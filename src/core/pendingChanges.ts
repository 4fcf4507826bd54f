import type { NewestAnswer } from './newestAnswer';

/**
 * What the player has just done to a list that the service is asked for again and again. Until the service has heard of it,
 * the change is laid over whatever it answers.
 */
export class PendingChanges<Item> {
  private readonly changes = new Set<(items: Item[]) => Item[]>();

  constructor(private readonly answers: NewestAnswer) {}

  /** `telling` ends when the service has answered, or can't: then its list holds. */
  async add(change: (items: Item[]) => Item[], telling: Promise<unknown>): Promise<void> {
    this.changes.add(change);
    this.answers.changedHere();
    await telling.catch(() => undefined);
    this.changes.delete(change);
    // Whoever asked before the service heard of it may still get the old list.
    this.answers.changedHere();
  }

  over = (items: Item[]): Item[] => [...this.changes].reduce((changed, change) => change(changed), items);
}
