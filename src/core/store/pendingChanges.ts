import type { NewestAnswer } from '../newestAnswer';
import { sessionGuard } from './staleResponses';

interface Change<Item> {
  make: (items: Item[]) => Item[];
  /** False once the player has signed out: the next player has another list. */
  isHere: () => boolean;
}

/**
 * Changes that the player has made to a list that the app keeps polling. Each one is reapplied to every response until
 * the service has processed it.
 */
export class PendingChanges<Item> {
  private readonly changes = new Set<Change<Item>>();

  constructor(private readonly answers: NewestAnswer) {}

  /** `telling` settles when the service has responded or can't be reached. From then on, its list counts. */
  async add(make: Change<Item>['make'], telling: Promise<unknown>): Promise<void> {
    const change = { make, isHere: sessionGuard() };
    this.changes.add(change);
    this.answers.changedHere();
    await telling.catch(() => undefined);
    this.changes.delete(change);
    // A request that was sent before the service processed the change may still return the old list.
    if (change.isHere()) this.answers.changedHere();
  }

  over = (items: Item[]): Item[] =>
    [...this.changes].reduce((changed, { make, isHere }) => (isHere() ? make(changed) : changed), items);
}
