/*
 * Plays a hand of 101 through a browser page: every decision starts from a fresh look at the
 * screen, the game's own bot rules and meld rules pick the tile, and touches carry the move out. A
 * turn runs in a fixed order of drawing, opening, laying off and throwing, since tiles can be laid
 * off only once the hand is open. Moves whose effect has been seen are noted in the inherited
 * `madeMoves`.
 */
import { botChooseDiscard, botPlanTurn } from '../src/games/okey101/rules/bots';
import { attachTilesToSet } from '../src/games/okey101/rules/melds';
import { MOVE_WAIT_MS, TileGameDriver, type TileTableOnScreen } from './rackDriver';
import { type Box, type Point, readTilesOnScreen, type TileOnScreen } from './tilesOnScreen';

/** What the screen shows of a 101 table. */
export interface Okey101TableOnScreen extends TileTableOnScreen {
  /**
   * A place with no tile inside it still gets an entry, with an empty list.
   */
  melds: { at: Box; tiles: TileOnScreen[] }[];
  hasOpened: boolean;
  canOpen: boolean;
}

/** Plays 101 by touch, knowing only what the screen shows. */
export class Okey101Driver extends TileGameDriver<Okey101TableOnScreen> {
  protected override readonly roundMs = 40_000;

  async look(): Promise<Okey101TableOnScreen> {
    const { rack, tableTiles, okey, places, hasText } = await readTilesOnScreen(this.player.page, 'Bu pere taş işle');
    return {
      rack,
      okey,
      melds: places.map((at) => ({ at, tiles: tableTiles.filter((tile) => contains(at, tile.at)) })),
      nextMove: hasText('SIRA SENDE') ? 'draw' : hasText('TAŞ AT') ? 'throw' : null,
      isOver: hasText('Sonuçlar için dokun') || hasText('Masa sıralaması'),
      hasOpened: hasText('AÇIK'),
      canOpen: hasText('AÇ!'),
    };
  }

  /**
   * The turn number picks the gestures, so six turns in a row cover each pairing: turn 4 draws by
   * tap (4 % 2 = 0) and throws by drag (4 % 3 = 1).
   */
  protected async play(turn: number, draws: boolean): Promise<void> {
    if (draws) await this.draw(turn % 2 === 0 ? 'tap' : 'drag');
    await this.open();
    await this.layOff();
    await this.throwWorst((['slot', 'drag', 'double tap'] as const)[turn % 3]);
  }

  async draw(gesture: 'tap' | 'drag'): Promise<void> {
    const { rack } = await this.look();
    if (gesture === 'tap') await this.tapStock();
    else await this.player.drag(this.stock, this.player.page.getByTestId('rack'));
    await this.lookFor('the drawn tile', (sight) => sight.rack.length === rack.length + 1);
    this.madeMoves.add(`draw by ${gesture}`);
  }

  /** Sorts the rack, and opens the hand if the tiles are worth enough. Does nothing if the hand is already open. */
  async open(): Promise<void> {
    if ((await this.look()).hasOpened) return;
    await this.player.find(/^SIRALI/).tap();
    this.madeMoves.add('sort');
    await this.player.page.waitForTimeout(MOVE_WAIT_MS);
    if (!(await this.look()).canOpen) return;
    await this.player.find('SERİ AÇ').tap();
    await this.lookFor('the opened hand', ({ hasOpened, melds }) => hasOpened && melds.length > 0);
    // Wait until the tiles have landed, one after another.
    await this.player.page.waitForTimeout(2 * MOVE_WAIT_MS);
    this.madeMoves.add('open with runs');
  }

  /**
   * Looks again after each tile, because laying one off changes both the rack and the meld, which
   * makes earlier positions stale. Stops at one tile, which is kept for the throw.
   */
  async layOff(): Promise<void> {
    for (;;) {
      const sight = await this.look();
      const move = sight.hasOpened && sight.rack.length > 1 && findLayOff(sight);
      if (!move) return;
      await this.player.drag(move.tile.at, move.meld);
      await this.lookFor('the tile in its meld', ({ rack }) => rack.length === sight.rack.length - 1);
      await this.player.page.waitForTimeout(MOVE_WAIT_MS);
      this.madeMoves.add('lay off');
    }
  }

  override async throwWorst(gesture: 'slot' | 'drag' | 'double tap'): Promise<void> {
    await super.throwWorst(gesture);
    const warning = this.player.find('Uyarı');
    if (await warning.isVisible()) await this.player.find('Tamam').tap();
  }

  /**
   * The discard is chosen from what the bot's plan leaves over, not from the whole rack. Its id
   * then leads back to the seen tile, which carries the position to touch.
   */
  protected worst({ rack, okey, hasOpened }: Okey101TableOnScreen): TileOnScreen {
    const { remaining } = botPlanTurn(rack, okey, hasOpened, [], null);
    const { id } = botChooseDiscard(remaining, okey, { opened: hasOpened });
    return rack.find((tile) => tile.id === id)!;
  }
}

const contains = ({ x, y, w, h }: Box, at: Point) => at.x > x && at.x < x + w && at.y > y && at.y < y + h;

/** Returns a tile on the rack that fits a run or group on the table, and the middle of that meld. Null if none fits. */
function findLayOff({ rack, okey, melds }: Okey101TableOnScreen) {
  // Places with fewer than three tiles are skipped, and the first fit wins.
  for (const { at, tiles } of melds) {
    const tile = tiles.length > 2 && rack.find((held) => attachTilesToSet(tiles, [held], okey));
    if (tile) return { tile, meld: { x: at.x + at.w / 2, y: at.y + at.h / 2 } };
  }
  return null;
}
