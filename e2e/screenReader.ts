import { checkFinish } from '../src/games/okey/rules/finish';
import { botChooseDiscard } from '../src/games/okey101/rules/bots';
import { OPEN_POINTS } from '../src/games/okey101/rules/melds';
import { resolveOkey, type Tile, tileDeckWithoutIds } from '../src/games/tilekit/rules/tiles';
import { tileName } from '../src/games/tilekit/tileName';
import type { Journeys } from './journey';
import { startOkeyWithBots } from './okey';
import { start101WithBots } from './okey101';
import { worstTile } from './okeyDriver';
import { ScreenReaderUser } from './screenReaderUser';

/** Maximum milliseconds to wait for the player's next turn, or for a change of the rack. */
const TURN_TIMEOUT_MS = 60_000;
const PROMPT = /^(SIRA SENDE|TAŞ AT|AT ya da BİTİR|El bitti\. .+)$/;
const STOCK = /^İstifte \d+ taş, çek$/;

const FACES_BY_NAME = new Map(tileDeckWithoutIds().map((face) => [tileName({ ...face, id: '' }), face]));
const faceOf = (name: string) => FACES_BY_NAME.get(name.split(', ')[0]);

interface NamedTile extends Tile {
  name: string;
}

/** Plays a tile game with a screen reader, and recognizes the tiles by the names of their buttons. */
class SpokenRackDriver extends ScreenReaderUser {
  async rack(): Promise<NamedTile[]> {
    return (await this.buttons()).flatMap((name, index) => {
      const face = faceOf(name);
      return face ? [{ ...face, name, id: String(index) }] : [];
    });
  }

  rackOf = (count: number) =>
    this.until(
      `The rack doesn't have ${count} tiles`,
      TURN_TIMEOUT_MS,
      async () => (await this.rack()).length === count,
    );

  async okey() {
    return resolveOkey({ ...faceOf(await this.told('Gösterge taşı: '))!, id: '' });
  }

  /**
   * Plays to the end of the hand and returns the announcement of its end. `pileOf` returns the name of the pile to draw
   * from. `play` makes the moves that follow once the tiles are sorted.
   */
  async playHand(play: () => Promise<unknown>, pileOf: (turn: number) => RegExp = () => STOCK): Promise<string> {
    await this.hear(PROMPT);
    await this.hearNothing(2500);
    for (let turn = 0; ; turn += 1) {
      const prompt = await this.hear(PROMPT, PROMPT, TURN_TIMEOUT_MS);
      if (await this.has('Tamam')) await this.press('Tamam');
      if (prompt.startsWith('El bitti')) return prompt;
      if (prompt === 'SIRA SENDE') {
        const { length } = await this.rack();
        // In Okey, the left neighbour's pile ignores presses that come just after the turn has begun.
        await this.player.page.waitForTimeout(500);
        await this.press(pileOf(turn));
        await this.rackOf(length + 1);
        await this.hear(/^Çektin: /);
        await this.hear(/^(TAŞ AT|AT ya da BİTİR)$/, PROMPT);
      }
      await this.press('Sıralı diz');
      await play();
    }
  }

  async throw({ name }: NamedTile) {
    await this.press(name);
    await this.forget();
    await this.press('Taş at');
  }
}

export const journeys: Journeys = {
  'a hand of 101 can be played to its end with a screen reader': async (world) => {
    const player = await world.newPlayer();
    const driver = new SpokenRackDriver(player);
    await driver.listen();
    await start101WithBots(world, player);
    await driver.playHand(async () => {
      if (Number.parseInt(await driver.told('Dizili '), 10) >= OPEN_POINTS) {
        const { length } = await driver.rack();
        await driver.press('SERİ AÇ');
        // Wait until the opened tiles have left the rack. The names of the others then say if they can be laid off.
        await driver.until(
          "The hand wasn't opened",
          TURN_TIMEOUT_MS,
          async () => (await driver.told('Elin açık')) !== '' && (await driver.rack()).length < length,
        );
      }
      for (;;) {
        const rack = await driver.rack();
        const tileToLayOff = rack.find(({ name }) => name.endsWith('işlenir'));
        if (!tileToLayOff || rack.length === 1) {
          const { id } = botChooseDiscard(rack, await driver.okey(), { opened: true });
          return driver.throw(rack.find((tile) => tile.id === id)!);
        }
        await driver.press(tileToLayOff.name);
        await driver.press('İŞLE');
        await driver.rackOf(rack.length - 1);
      }
    });
    await driver.press('Sonuçlara geç');
    await player.read('Masa sıralaması');
    await driver.press('Ana Menü');
    await player.seeFirstTab();
  },

  'holding a key selects a tile, and pressing the key again discards it': async (world) => {
    const player = await world.newPlayer();
    const driver = new SpokenRackDriver(player);
    await driver.listen();
    await start101WithBots(world, player);
    // Wait for all 22 tiles. The player who begins the hand has one more than the others.
    await driver.rackOf(22);
    const { keyboard } = player.page;
    const isSelected = () => driver.has(/, atmak için yeniden dokun$/);
    do await keyboard.press('Tab');
    while (!faceOf(await player.page.evaluate(() => document.activeElement?.ariaLabel ?? '')));
    // Hold the key for two seconds. A held key repeats.
    for (let time = 0; time < 4; time += 1) {
      await keyboard.down('Enter');
      await player.page.waitForTimeout(500);
    }
    await keyboard.up('Enter');
    if (!(await isSelected()) || (await driver.rack()).length < 22)
      throw new Error('The held key did more than select the tile');
    await keyboard.press('Enter');
    await driver.rackOf(21);
  },

  'a hand of Okey can be played to its end with a screen reader': async ({ newPlayer, setPlayId }) => {
    const player = await newPlayer();
    const driver = new SpokenRackDriver(player);
    await driver.listen();
    await startOkeyWithBots({ newPlayer: async () => player, setPlayId }, 388_155);
    const end = await driver.playHand(
      async () => {
        if (await driver.has('Göstergeyi göster')) await driver.press('Göstergeyi göster');
        const [rack, okey] = [await driver.rack(), await driver.okey()];
        const finishingTile = rack.find(({ id }) => checkFinish(rack, id, okey).ok);
        if (!finishingTile) return driver.throw(worstTile(rack, okey));
        await driver.press(finishingTile.name);
        await driver.press(/^Eli bitir/);
        await driver.hear(/^El bitti/);
      },
      (turn) => (turn === 1 ? /^Solundakinin attığı: .+, al$/ : STOCK),
    );
    if (!end.endsWith('Bu eli sen bitirdin.')) throw new Error(end);
    await player.read('Masa sıralaması');
    await driver.press('Sonraki El');
    await player.see('EL 2');
  },
};
