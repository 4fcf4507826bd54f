import { isFlagSetInOtherWindow, windowId } from '../../platform/browserWindows';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { isRecord } from '../lookup';

const isRunningElsewhere = async (run?: string): Promise<boolean> => run !== undefined && isFlagSetInOtherWindow(run);

/** An item with the id of the browser window that added it. */
type StoredItem<Item> = Item & { run?: string };

/**
 * A stored list of what is still unfinished for the players of this phone, such as unsent messages. It survives
 * restarts of the app.
 */
export class PersistedList<Item extends { userId: string }> {
  private lastChange: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly key: string,
    /** Maximum number of items. If there are more, the list drops the oldest. */
    private readonly maxItems = 100,
  ) {}

  /** Never rejects. Waits for the previous call to finish, as two changes at once could overwrite each other. */
  change(make: (items: Item[]) => Item[]): Promise<unknown> {
    this.lastChange = this.lastChange
      .then(async () => {
        const items = make(await this.readAll())
          .slice(-this.maxItems)
          .map((item): StoredItem<Item> => ({ run: windowId, ...item }));
        await (items.length > 0
          ? unencryptedStore.set(this.key, JSON.stringify(items))
          : unencryptedStore.remove(this.key));
      })
      .catch(() => undefined);
    return this.lastChange;
  }

  /** Returns the items of all players of this phone. */
  async all(): Promise<StoredItem<Item>[]> {
    await this.lastChange;
    return this.readAll();
  }

  /**
   * Returns the player's items, oldest first. Leaves out those that were added in another window that is still open,
   * because that window may still be working on them.
   */
  async of(playerId: string): Promise<Item[]> {
    const items = (await this.all()).filter(({ userId }) => userId === playerId);
    const runs = [...new Set(items.map(({ run }) => run))];
    const areRunning = await Promise.all(runs.map(isRunningElsewhere));
    return items.filter(({ run }) => !areRunning[runs.indexOf(run)]);
  }

  private async readAll(): Promise<StoredItem<Item>[]> {
    try {
      const stored: unknown = JSON.parse((await unencryptedStore.get(this.key)) ?? '[]');
      return Array.isArray(stored) ? (stored.filter(isRecord) as unknown as StoredItem<Item>[]) : [];
    } catch {
      return [];
    }
  }
}
