import { plainStore } from '../../platform/plainStore';
import { isShownElsewhere, windowSign } from '../../platform/playerWindow';
import { isRecord } from '../lookup';

const goesOnElsewhere = async (run?: string): Promise<boolean> => run !== undefined && isShownElsewhere(run);

/** Each item with the run of the app in which it was done: the sign of its window. */
type Kept<Item> = Item & { run?: string };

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
        const items = make(await this.readAll())
          .slice(-this.most)
          .map((item): Kept<Item> => ({ run: windowSign, ...item }));
        await (items.length > 0 ? plainStore.set(this.key, JSON.stringify(items)) : plainStore.remove(this.key));
      })
      .catch(() => undefined);
    return this.lastChange;
  }

  /** Of every player of this phone. */
  async all(): Promise<Kept<Item>[]> {
    await this.lastChange;
    return this.readAll();
  }

  /** In the order in which it was done. What another window is at is left to it. */
  async of(playerId: string): Promise<Item[]> {
    const items = (await this.all()).filter(({ userId }) => userId === playerId);
    const runs = [...new Set(items.map(({ run }) => run))];
    const going = await Promise.all(runs.map(goesOnElsewhere));
    return items.filter(({ run }) => !going[runs.indexOf(run)]);
  }

  private async readAll(): Promise<Kept<Item>[]> {
    try {
      const stored: unknown = JSON.parse((await plainStore.get(this.key)) ?? '[]');
      return Array.isArray(stored) ? (stored.filter(isRecord) as unknown as Kept<Item>[]) : [];
    } catch {
      return [];
    }
  }
}
