import type { ColorAndValue } from '../src/games/tilekit/rules/tiles';
import type { Player } from './player';
import type { TileOnScreen } from './tilesOnScreen';

/** What the screen shows of a table with tiles. */
export interface TileTableOnScreen {
  rack: TileOnScreen[];
  okey: ColorAndValue | null;
  /** What the player has to do now, or null if it isn't their turn. */
  nextMove: 'draw' | 'throw' | null;
  /** Whether the hand has ended. */
  isOver: boolean;
}

export const MOVE_WAIT_MS = 500;

/** Plays a game with tiles by touch, knowing only what the screen shows. */
export abstract class TileGameDriver<Sight extends TileTableOnScreen> {
  /** The kinds of moves made so far. */
  readonly madeMoves = new Set<string>();
  /** Maximum milliseconds until it is the player's turn again. */
  protected readonly roundMs: number = 60_000;
  private turnCount = 0;

  constructor(readonly player: Player) {}

  abstract look(): Promise<Sight>;

  /**
   * Plays a whole turn, up to the discard. `turn` counts from 0, and `draws` is whether the player has to draw first.
   */
  protected abstract play(turn: number, draws: boolean): Promise<void>;

  /** Returns the tile that a good player would miss least. */
  protected abstract worst(sight: Sight): TileOnScreen;

  /** Waits until `condition` returns true for the table, and returns what the table shows. */
  async lookFor(what: string, condition: (sight: Sight) => boolean, timeout = MOVE_WAIT_MS * 10): Promise<Sight> {
    const deadline = Date.now() + timeout;
    for (;;) {
      const sight = await this.look();
      if (condition(sight)) return sight;
      if (Date.now() > deadline) throw new Error(`The table does not show ${what}: ${describe(sight)}`);
      await this.player.page.waitForTimeout(60);
    }
  }

  /** Plays to the end of the hand, and varies the gestures from turn to turn. Calls `atTurn` before each turn. */
  async playHand(atTurn?: (turn: number) => Promise<unknown>): Promise<void> {
    for (;;) {
      const { nextMove, isOver } = await this.lookFor(
        'a turn',
        (sight) => sight.isOver || sight.nextMove !== null,
        this.roundMs,
      );
      if (isOver) return;
      await atTurn?.(this.turnCount);
      await this.playTurn(nextMove === 'draw');
    }
  }

  playTurn(draws: boolean): Promise<void> {
    return this.play(this.turnCount++, draws);
  }

  protected get stock() {
    return this.player.find(/^İstifte \d+ taş/);
  }

  /**
   * Taps the pile to draw from. Skips Playwright's checks, because the label is on an element for screen readers, which
   * lets touches through to the pile.
   */
  protected tapStock(timeout?: number) {
    return this.stock.tap({ force: true, timeout });
  }

  async throwWorst(gesture: 'slot' | 'drag' | 'double tap'): Promise<void> {
    const sight = await this.look();
    const tile = this.worst(sight);
    const slot = this.player.find('Taş at');
    const tapTile = () => this.player.page.touchscreen.tap(tile.at.x, tile.at.y);
    if (gesture === 'drag') await this.player.drag(tile.at, slot);
    else await tapTile();
    if (gesture === 'double tap') await tapTile();
    if (gesture === 'slot') await slot.tap();
    await this.lookFor('the discard', ({ isOver, rack }) => isOver || rack.length === sight.rack.length - 1);
    this.madeMoves.add(`throw by ${gesture}`);
  }
}

const describe = ({ rack, nextMove, isOver }: TileTableOnScreen) =>
  `${rack.length} tiles on the rack, ${isOver ? 'the hand is over' : `the player is asked to ${nextMove ?? 'wait'}`}`;
