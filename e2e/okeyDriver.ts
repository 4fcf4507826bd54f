import { okeyHandValue } from '../src/games/okey/rules/bots';
import { checkFinish, OKEY_HAND_MAX } from '../src/games/okey/rules/finish';
import { type ColorAndValue, isWild, type Tile } from '../src/games/tilekit/rules/tiles';
import { MOVE_WAIT_MS, TileGameDriver, type TileTableOnScreen } from './rackDriver';
import { readTilesOnScreen, type TileOnScreen } from './tilesOnScreen';

/** What the screen shows of a classic Okey table. */
export interface OkeyTableOnScreen extends TileTableOnScreen {
  canShow: boolean;
  canTake: boolean;
}

/** Plays classic Okey by touch, knowing only what the screen shows. */
export class OkeyDriver extends TileGameDriver<OkeyTableOnScreen> {
  async look(): Promise<OkeyTableOnScreen> {
    const { rack, okey, places, hasText } = await readTilesOnScreen(this.player.page, 'Göstergeyi göster');
    return {
      rack,
      okey,
      nextMove: hasText('SIRA SENDE') ? 'draw' : hasText('AT ya da BİTİR') ? 'throw' : null,
      canShow: places.length > 0,
      canTake: hasText('AL'),
      isOver: hasText('Masa sıralaması') || hasText('Tekli masa'),
    };
  }

  protected async play(turn: number, draws: boolean): Promise<void> {
    if (draws) await this.draw(turn);
    if ((await this.look()).canShow) await this.show();
    await this.player.find(/^SIRALI/).tap();
    this.madeMoves.add('sort');
    await this.player.page.waitForTimeout(MOVE_WAIT_MS);
    if (!(await this.finish())) await this.throwWorst((['drag', 'slot', 'double tap'] as const)[turn % 3]);
  }

  private async draw(turn: number): Promise<void> {
    const { rack, canTake } = await this.look();
    const rackElement = this.player.page.getByTestId('rack');
    if (turn === 1 && canTake) {
      await this.player.drag(this.player.find('AL').locator('../..'), rackElement);
      this.madeMoves.add('take the neighbour’s tile');
    } else if (turn % 2 === 0) {
      await this.tapStock();
      this.madeMoves.add('draw by tap');
    } else {
      await this.player.drag(this.stock, rackElement);
      this.madeMoves.add('draw by drag');
    }
    await this.lookFor('the drawn tile', (sight) => sight.rack.length === rack.length + 1);
  }

  private async show(): Promise<void> {
    await this.player.find('Göstergeyi göster').tap();
    await this.player.see('GÖSTERGE! RAKİPLER −1');
    this.madeMoves.add('show the indicator');
  }

  /** Discards the tile that finishes the hand and returns true, or returns false if there is none. */
  private async finish(): Promise<boolean> {
    const { rack, okey } = await this.look();
    const finishingTile = rack.find((tile) => checkFinish(rack, tile.id, okey).ok);
    if (!finishingTile) return false;
    await this.player.drag(finishingTile.at, this.player.find(/^Eli bitir/));
    await this.player.see('BİTTİ');
    this.madeMoves.add('finish');
    return true;
  }

  /**
   * Makes at most one move and doesn't wait for its effect, because the connection may drop at any moment. The caller
   * tries again.
   */
  async touchOnce(): Promise<void> {
    const { page } = this.player;
    const sight = await this.look();
    const { nextMove, rack, okey } = sight;
    const okButton = this.player.find('Tamam');
    if (await okButton.isVisible()) return okButton.tap({ timeout: MOVE_WAIT_MS });
    if (nextMove === 'draw') return this.tapStock(MOVE_WAIT_MS);
    if (nextMove !== 'throw' || rack.length < OKEY_HAND_MAX) return;
    const finishingTile = rack.find((tile) => checkFinish(rack, tile.id, okey).ok);
    const { x, y } = (finishingTile ?? this.worst(sight)).at;
    await page.touchscreen.tap(x, y);
    if (!finishingTile) return page.touchscreen.tap(x, y);
    await this.player.find(/^Eli bitir/).tap({ timeout: MOVE_WAIT_MS });
  }

  protected worst({ rack, okey }: OkeyTableOnScreen): TileOnScreen {
    return worstTile(rack, okey!);
  }
}

/** Returns the best tile to discard: the one without which the hand is worth most. Never returns a wild tile. */
export function worstTile<Held extends Tile>(rack: readonly Held[], okey: ColorAndValue): Held {
  const valueWithout = (tile: Held) =>
    okeyHandValue(
      rack.filter((held) => held !== tile),
      okey,
    );
  return rack
    .filter((tile) => !isWild(tile, okey))
    .sort((a, b) => valueWithout(b) - valueWithout(a) || (faceOf(a) < faceOf(b) ? -1 : 1))[0];
}

const faceOf = ({ color, value }: ColorAndValue) => `${color}${value}`;
