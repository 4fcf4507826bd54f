import { okeyHandValue } from '../src/games/okey/rules/bots';
import { checkFinish, OKEY_HAND_MAX } from '../src/games/okey/rules/finish';
import { isWild, type TileFace } from '../src/games/tilekit/rules/tiles';
import type { Player } from './player';
import { lookAtTiles, type SeenTile } from './tileSight';

/** A classic table as someone sees it who looks at the screen. */
export interface OkeySight {
  rack: SeenTile[];
  okey: TileFace | null;
  /** What the table asks of the player; null while the others play. */
  asked: 'draw' | 'throw' | null;
  canShow: boolean;
  canTake: boolean;
  /** The hand has ended and its result is there. */
  over: boolean;
}

const MOVE_MS = 500;
const ROUND_MS = 60_000;

/** A hand that plays classic Okey by touch and knows only what the screen shows. */
export class OkeyHand {
  /** All that it has done so far, in words. */
  readonly done = new Set<string>();
  private turns = 0;

  constructor(readonly player: Player) {}

  async look(): Promise<OkeySight> {
    const { rack, okey, places, says } = await lookAtTiles(this.player.page, 'Göstergeyi göster');
    return {
      rack,
      okey,
      asked: says('SIRA SENDE') ? 'draw' : says('AT ya da BİTİR') ? 'throw' : null,
      canShow: places.length > 0,
      canTake: says('AL'),
      over: says('Masa sıralaması') || says('Tekli masa'),
    };
  }

  /** Looks until the table shows what is waited for. */
  async lookFor(what: string, shown: (sight: OkeySight) => boolean, timeout = MOVE_MS * 10): Promise<OkeySight> {
    const latest = Date.now() + timeout;
    for (;;) {
      const sight = await this.look();
      if (shown(sight)) return sight;
      if (Date.now() > latest) {
        throw new Error(`The table does not show ${what}: ${sight.rack.length} tiles, asked to ${sight.asked}`);
      }
      await this.player.page.waitForTimeout(60);
    }
  }

  /** Plays to the end of the hand. `atTurn` is called as each turn begins. */
  async playHand(atTurn?: (turn: number) => Promise<unknown>): Promise<void> {
    for (;;) {
      const { asked, over } = await this.lookFor('a turn', (sight) => sight.over || sight.asked !== null, ROUND_MS);
      if (over) return;
      await atTurn?.(this.turns);
      await this.playTurn(asked === 'draw');
    }
  }

  /** Each turn in another way. */
  async playTurn(draws: boolean): Promise<void> {
    const turn = this.turns++;
    if (draws) await this.draw(turn);
    if ((await this.look()).canShow) await this.show();
    await this.player.find(/^SIRALI/).tap();
    this.done.add('sort');
    await this.player.page.waitForTimeout(MOVE_MS);
    if (!(await this.finish())) await this.throwWorst((['drag', 'slot', 'double tap'] as const)[turn % 3]);
  }

  private async draw(turn: number): Promise<void> {
    const { rack, canTake } = await this.look();
    const stock = this.player.find(/^İstifte \d+ taş$/);
    const onRack = this.player.page.getByTestId('rack');
    if (turn === 1 && canTake) {
      await this.player.drag(this.player.find('AL').locator('../..'), onRack);
      this.done.add('take the neighbour’s tile');
    } else if (turn % 2 === 0) {
      await stock.tap();
      this.done.add('draw by tap');
    } else {
      // The count sits on the pile's corner; a finger takes the tile in the middle.
      await this.player.drag(stock.locator('..'), onRack);
      this.done.add('draw by drag');
    }
    await this.lookFor('the drawn tile', (sight) => sight.rack.length === rack.length + 1);
  }

  private async show(): Promise<void> {
    await this.player.find('Göstergeyi göster').tap();
    await this.player.see('GÖSTERGE! +1');
    this.done.add('show the indicator');
  }

  /** Lays the tile that ends the hand, if there is one. */
  private async finish(): Promise<boolean> {
    const { rack, okey } = await this.look();
    const last = rack.find((tile) => checkFinish(rack, tile.id, okey).ok);
    if (!last) return false;
    await this.player.drag(last.at, this.player.find(/^Eli bitir/));
    await this.player.see('BİTTİ');
    this.done.add('finish');
    return true;
  }

  /** One quick touch of somebody whose line may break at any moment: what fails is looked at anew. */
  async touchOnce(): Promise<void> {
    const { page } = this.player;
    const { asked, rack, okey } = await this.look();
    const dismiss = this.player.find('Tamam');
    if (await dismiss.isVisible()) return dismiss.tap({ timeout: MOVE_MS });
    if (asked === 'draw') return this.player.find(/^İstifte \d+ taş$/).tap({ timeout: MOVE_MS });
    if (asked !== 'throw' || rack.length < OKEY_HAND_MAX) return;
    const last = rack.find((tile) => checkFinish(rack, tile.id, okey).ok);
    const { x, y } = (last ?? worst({ rack, okey })).at;
    await page.touchscreen.tap(x, y);
    if (!last) return page.touchscreen.tap(x, y);
    await page.waitForTimeout(MOVE_MS);
    await this.player.find(/^Eli bitir/).tap({ timeout: MOVE_MS });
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
  }
}

const faceOf = ({ color, value }: TileFace) => `${color}${value}`;

/** The tile without which the hand is worth most. */
function worst({ rack, okey }: Pick<OkeySight, 'rack' | 'okey'>): SeenTile {
  const valueWithout = (tile: SeenTile) =>
    okeyHandValue(
      rack.filter((held) => held !== tile),
      okey!,
    );
  return rack
    .filter((tile) => !isWild(tile, okey))
    .sort((a, b) => valueWithout(b) - valueWithout(a) || (faceOf(a) < faceOf(b) ? -1 : 1))[0];
}
