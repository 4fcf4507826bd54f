import { plainStore } from '../../platform/plainStore';
import { isRecord } from '../lookup';

/** What the player has done and the service has still to hear of: it outlives the app, player by player. */
export class KeptList<Item extends { userId: string }> {
  private lastChange: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly key: string,
    /** Nobody does so much without a line; what is older has been given up. */
    private readonly most = 100,
  ) {}

  /** Never fails. Changes wait for each other, so that none takes back what another has written. */
  change(make: (items: Item[]) => Item[]): Promise<unknown> {
    this.lastChange = this.lastChange
      .then(async () => {
        const items = make(await this.readAll()).slice(-this.most);
        await (items.length > 0 ? plainStore.set(this.key, JSON.stringify(items)) : plainStore.remove(this.key));
      })
      .catch(() => undefined);
    return this.lastChange;
  }

  /** In the order in which it was done. */
  async of(playerId: string): Promise<Item[]> {
    await this.lastChange;
    return (await this.readAll()).filter(({ userId }) => userId === playerId);
  }

  private async readAll(): Promise<Item[]> {
    try {
      const stored: unknown = JSON.parse((await plainStore.get(this.key)) ?? '[]');
      return Array.isArray(stored) ? (stored.filter(isRecord) as unknown as Item[]) : [];
    } catch {
      return [];
    }
  }
}
