import { botChooseDiscard, botPlanTurn } from '../src/games/okey101/rules/bots';
import { attachTilesToSet } from '../src/games/okey101/rules/melds';
import type { TileFace } from '../src/games/tilekit/rules/tiles';
import type { Player } from './player';
import { type Box, lookAtTiles, type Point, type SeenTile } from './tileSight';

/** A 101 table as someone sees it who looks at the screen: the faces of the tiles and where they lie. */
export interface TableSight {
  rack: SeenTile[];
  okey: TileFace | null;
  melds: { at: Box; tiles: SeenTile[] }[];
  /** What the table asks of the player; null while the others play. */
  asked: 'draw' | 'throw' | null;
  /** The hand has ended. */
  over: boolean;
  opened: boolean;
  canOpen: boolean;
}

const MOVE_MS = 500;
const ROUND_MS = 40_000;

/** A hand that plays 101 by touch and knows only what the screen shows. */
export class TileHand {
  /** All that it has done so far, in words. */
  readonly done = new Set<string>();
  private turns = 0;

  constructor(readonly player: Player) {}

  async look(): Promise<TableSight> {
    const { rack, lying, okey, places, says } = await lookAtTiles(this.player.page, 'Bu pere taş işle');
    return {
      rack,
      okey,
      melds: places.map((at) => ({ at, tiles: lying.filter((tile) => holds(at, tile.at)) })),
      asked: says('SIRA SENDE') ? 'draw' : says('TAŞ AT') ? 'throw' : null,
      over: says('Sonuçlar için dokun') || says('Masa sıralaması'),
      opened: says('AÇIK'),
      canOpen: says('AÇ!'),
    };
  }

  /** Looks until the table shows what is waited for. */
  async lookFor(what: string, shown: (sight: TableSight) => boolean, timeout = MOVE_MS * 10): Promise<TableSight> {
    const latest = Date.now() + timeout;
    for (;;) {
      const sight = await this.look();
      if (shown(sight)) return sight;
      if (Date.now() > latest) throw new Error(`The table does not show ${what}: ${describe(sight)}`);
      await this.player.page.waitForTimeout(60);
    }
  }

  /** Plays to the end of the hand, each turn in another way. */
  async playHand(): Promise<void> {
    for (;;) {
      const { asked, over } = await this.lookFor('a turn', (sight) => sight.over || sight.asked !== null, ROUND_MS);
      if (over) return;
      await this.playTurn(asked === 'draw');
    }
  }

  async playTurn(draws: boolean): Promise<void> {
    const turn = this.turns++;
    if (draws) await this.draw(turn % 2 === 0 ? 'tap' : 'drag');
    await this.open();
    await this.layOff();
    await this.throwWorst((['slot', 'drag', 'double tap'] as const)[turn % 3]);
  }

  async draw(way: 'tap' | 'drag'): Promise<void> {
    const { rack } = await this.look();
    const stock = this.player.find(/^İstifte \d+ taş$/);
    if (way === 'tap') await stock.tap();
    // The count sits on the pile's corner; a finger takes the tile in the middle.
    else await this.player.drag(stock.locator('..'), this.player.page.getByTestId('rack'));
    await this.lookFor('the drawn tile', (sight) => sight.rack.length === rack.length + 1);
    this.done.add(`draw by ${way}`);
  }

  /** Sorts, and lays everything down if that is enough. */
  async open(): Promise<void> {
    if ((await this.look()).opened) return;
    await this.player.find(/^SIRALI/).tap();
    this.done.add('sort');
    await this.player.page.waitForTimeout(MOVE_MS);
    if (!(await this.look()).canOpen) return;
    await this.player.find('SERİ AÇ').tap();
    await this.lookFor('the opened hand', ({ opened, melds }) => opened && melds.length > 0);
    // The tiles drop in one after another.
    await this.player.page.waitForTimeout(2 * MOVE_MS);
    this.done.add('open with runs');
  }

  async layOff(): Promise<void> {
    for (;;) {
      const sight = await this.look();
      const fit = sight.opened && sight.rack.length > 1 && fitting(sight);
      if (!fit) return;
      await this.player.drag(fit.tile.at, fit.meld);
      await this.lookFor('the tile at its meld', ({ rack }) => rack.length === sight.rack.length - 1);
      await this.player.page.waitForTimeout(MOVE_MS);
      this.done.add('lay off');
    }
  }

  async throwWorst(way: 'slot' | 'drag' | 'double tap'): Promise<void> {
    const sight = await this.look();
    const tile = worst(sight);
    const slot = this.player.find('Taş at');
    const touch = () => this.player.page.touchscreen.tap(tile.at.x, tile.at.y);
    if (way === 'drag') await this.player.drag(tile.at, slot);
    else await touch();
    if (way === 'double tap') await touch();
    if (way === 'slot') {
      // A single tap counts once no second one has followed it.
      await this.player.page.waitForTimeout(MOVE_MS);
      await slot.tap();
    }
    await this.lookFor('the throw', ({ over, rack }) => over || rack.length === sight.rack.length - 1);
    this.done.add(`throw by ${way}`);
    const warning = this.player.find('Uyarı');
    if (await warning.isVisible()) await this.player.find('Tamam').tap();
  }
}

const describe = ({ rack, asked, over }: TableSight) =>
  `${rack.length} tiles on the rack, ${over ? 'the hand is over' : `the player is asked to ${asked ?? 'wait'}`}`;

const holds = ({ x, y, w, h }: Box, at: Point) => at.x > x && at.x < x + w && at.y > y && at.y < y + h;

/** The tile that a good player would miss least. */
function worst({ rack, okey, opened }: TableSight): SeenTile {
  const { remaining } = botPlanTurn(rack, okey, opened, [], null);
  const { id } = botChooseDiscard(remaining, okey, { opened });
  return rack.find((tile) => tile.id === id)!;
}

/** A tile of the rack that fits a run or group on the table, and the middle of that meld. */
function fitting({ rack, okey, melds }: TableSight) {
  for (const { at, tiles } of melds) {
    const tile = tiles.length > 2 && rack.find((held) => attachTilesToSet(tiles, [held], okey));
    if (tile) return { tile, meld: { x: at.x + at.w / 2, y: at.y + at.h / 2 } };
  }
  return null;
}
