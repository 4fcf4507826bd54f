import type { OutdatedResponseGuard } from '../responseGuard';
import { stillSignedInGuard } from './staleResponses';

interface Change<Item> {
  make: (items: Item[]) => Item[];
  /** False once the player has signed out. The next player has another list, which this change must not affect. */
  isStillSignedIn: () => boolean;
}

/**
 * Changes that the player has made to a list that the app keeps polling. Each one is reapplied to every response until
 * its own request has succeeded or failed.
 */
export class PendingChanges<Item> {
  private readonly changes = new Set<Change<Item>>();

  constructor(private readonly guard: OutdatedResponseGuard) {}

  /** Applies a change to every response until `request` settles. From then on, the service's list counts. */
  async add(make: Change<Item>['make'], request: Promise<unknown>): Promise<void> {
    const change = { make, isStillSignedIn: stillSignedInGuard() };
    this.changes.add(change);
    this.guard.changedHere();
    await request.catch(() => undefined);
    this.changes.delete(change);
    // Ignore the responses to all requests sent so far: they may still have the list without the change.
    if (change.isStillSignedIn()) this.guard.changedHere();
  }

  applyTo = (items: Item[]): Item[] =>
    [...this.changes].reduce(
      (changed, { make, isStillSignedIn }) => (isStillSignedIn() ? make(changed) : changed),
      items,
    );
}
