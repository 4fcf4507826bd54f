import type { TileFace } from '../src/games/tilekit/rules/tiles';
import type { Player } from './player';
import type { SeenTile } from './tileSight';

/** What a table of tiles shows to someone who looks at the screen. */
export interface RackSight {
  rack: SeenTile[];
  okey: TileFace | null;
  /** What the table asks of the player; null while the others play. */
  asked: 'draw' | 'throw' | null;
  /** The hand has ended. */
  over: boolean;
}

export const MOVE_MS = 500;

/** A hand that plays with tiles by touch and knows only what the screen shows. */
export abstract class RackHand<Sight extends RackSight> {
  /** All that it has done so far, in words. */
  readonly done = new Set<string>();
  /** The others take no longer than this until it is the player's turn again. */
  protected readonly roundMs: number = 60_000;
  private turns = 0;

  constructor(readonly player: Player) {}

  abstract look(): Promise<Sight>;

  /** One whole turn, from the drawn tile to the thrown one; the first one has number 0. */
  protected abstract play(turn: number, draws: boolean): Promise<void>;

  /** The tile that a good player would miss least. */
  protected abstract worst(sight: Sight): SeenTile;

  /** Looks until the table shows what is waited for. */
  async lookFor(what: string, shown: (sight: Sight) => boolean, timeout = MOVE_MS * 10): Promise<Sight> {
    const latest = Date.now() + timeout;
    for (;;) {
      const sight = await this.look();
      if (shown(sight)) return sight;
      if (Date.now() > latest) throw new Error(`The table does not show ${what}: ${describe(sight)}`);
      await this.player.page.waitForTimeout(60);
    }
  }

  /** Plays to the end of the hand, each turn in another way. `atTurn` is called as each turn begins. */
  async playHand(atTurn?: (turn: number) => Promise<unknown>): Promise<void> {
    for (;;) {
      const { asked, over } = await this.lookFor('a turn', (sight) => sight.over || sight.asked !== null, this.roundMs);
      if (over) return;
      await atTurn?.(this.turns);
      await this.playTurn(asked === 'draw');
    }
  }

  playTurn(draws: boolean): Promise<void> {
    return this.play(this.turns++, draws);
  }

  protected get stock() {
    return this.player.find(/^İstifte \d+ taş/);
  }

  /** Its name lies over it for screen readers only: the finger goes through to the pile. */
  protected tapStock(timeout?: number) {
    return this.stock.tap({ force: true, timeout });
  }

  async throwWorst(way: 'slot' | 'drag' | 'double tap'): Promise<void> {
    const sight = await this.look();
    const tile = this.worst(sight);
    const slot = this.player.find('Taş at');
    const touch = () => this.player.page.touchscreen.tap(tile.at.x, tile.at.y);
    if (way === 'drag') await this.player.drag(tile.at, slot);
    else await touch();
    if (way === 'double tap') await touch();
    if (way === 'slot') await slot.tap();
    await this.lookFor('the throw', ({ over, rack }) => over || rack.length === sight.rack.length - 1);
    this.done.add(`throw by ${way}`);
  }
}

const describe = ({ rack, asked, over }: RackSight) =>
  `${rack.length} tiles on the rack, ${over ? 'the hand is over' : `the player is asked to ${asked ?? 'wait'}`}`;
