import { setTimeout as pause } from 'node:timers/promises';
import type { ServiceSettings } from '../service/settings';
import { formatChips } from '../src/ui/format';
import { startWithBots } from './bots';
import type { Journeys, JourneyWorld } from './journey';
import { startNetworkProxy } from './networkProxy';
import { describeTiles, tilePositionSortKey } from './okey101';
import { OkeyDriver } from './okeyDriver';
import type { Player } from './player';
import { MOVE_WAIT_MS } from './rackDriver';
import { startQuickPlay } from './stage';

/**
 * `pauseMs: 0` keeps the full pause after each hand. Turns are short, so that the service never waits long for a
 * disconnected player.
 */
export const settings: Partial<ServiceSettings> = { pauseMs: 0, turnMs: 2500 };

const TIMEOUT_MS = 15_000;
const CONNECTION_LOST = 'Bağlantı koptu, yeniden bağlanılıyor…';
const MOVES = [
  'draw by tap',
  'draw by drag',
  'take the neighbour’s tile',
  'show the indicator',
  'sort',
  'throw by drag',
  'throw by slot',
  'throw by double tap',
  'finish',
];

async function openOkeyTable(player: Player) {
  await startQuickPlay(player, 'Okey');
  await player.tap('Bu modla oyna');
}

/**
 * Starts a match against bots. Unless the service is `plain`, the tiles of the first hand depend only on `playId`: with
 * the ids used here, the player begins, can show the indicator, and usually finishes in the fourth turn.
 */
export async function startOkeyWithBots(
  world: Pick<JourneyWorld, 'newPlayer' | 'setPlayId'>,
  playId: number,
): Promise<OkeyDriver> {
  const player = await world.newPlayer();
  await startWithBots(world, player, playId, openOkeyTable);
  return new OkeyDriver(player);
}

/** Plays the first hand, each turn on a screen of another size. */
async function playFirstHand(driver: OkeyDriver, sizes: { width: number; height: number }[]) {
  const { player } = driver;
  await driver.playHand(async (turn) => {
    await player.page.setViewportSize(sizes[turn % sizes.length]);
    await player.page.waitForTimeout(500);
  });
  const missed = MOVES.filter((move) => !driver.madeMoves.has(move));
  if (missed.length > 0) throw new Error(`The hand ended before the player could ${missed.join(', ')}`);
  await player.see('Güzel oyun! Bu eli sen bitirdin.');
  // The buttons of the results page ignore taps at first, because nobody reads the results so fast.
  await player.page.waitForTimeout(500);
}

export const journeys: Journeys = {
  'a hand can be played by touch in portrait, and the next one is dealt': async (world) => {
    const driver = await startOkeyWithBots(world, 388_155);
    const { player } = driver;
    await playFirstHand(driver, [
      { width: 360, height: 640 },
      { width: 390, height: 844 },
    ]);
    await player.tap('Sonraki El');
    await player.see('EL 2');
    await player.tap('Masadan ayrıl');
    await player.tap('Ayrıl');
    await player.seeFirstTab();
    await player.seeNo('Oyuna dön');
  },

  "a hand can be played by touch in landscape, where moving a tile to the end of the rack doesn't discard it": async (
    world,
  ) => {
    const driver = await startOkeyWithBots(world, 940_397);
    const { page } = driver.player;
    await page.setViewportSize({ width: 640, height: 360 });
    await page.waitForTimeout(500);
    const before = await driver.lookFor('the first turn to discard', ({ nextMove }) => nextMove === 'throw');
    const rack = await page.getByTestId('rack').boundingBox();
    if (!rack) throw new Error('There is no rack');
    await driver.player.drag(before.rack[0].at, { x: rack.x + rack.width - 12, y: rack.y + 12 });
    await page.waitForTimeout(800);
    if ((await driver.look()).rack.length !== before.rack.length) throw new Error('The tile was discarded');
    await playFirstHand(driver, [
      { width: 844, height: 390 },
      { width: 640, height: 360 },
    ]);
  },

  'a match against bots continues with the same tiles after a reload': async (world) => {
    const driver = await startOkeyWithBots(world, 388_155);
    const lookAtRack = async () => {
      const { rack } = await driver.lookFor('a new turn', ({ nextMove }) => nextMove === 'draw', TIMEOUT_MS);
      return describeTiles(rack.sort((a, b) => tilePositionSortKey(a) - tilePositionSortKey(b)));
    };
    await driver.playTurn(false);
    const left = await lookAtRack();
    // The phone saves the order of the rack a moment after a change.
    await driver.player.page.waitForTimeout(500);
    await driver.player.reload();
    const found = await lookAtRack();
    if (found !== left) throw new Error(`${left} became ${found}`);
  },

  'two players who keep losing their connections finish a match with two bots and see the same results': async (
    world,
  ) => {
    const proxies = [await startNetworkProxy(world.address), await startNetworkProxy(world.address)];
    const players = await Promise.all(
      proxies.map(async (proxy) => {
        const player = await world.newPlayer(proxy.address);
        // The browser logs requests that fail without a response.
        player.expectError(/ERR_|WebSocket/);
        return player;
      }),
    );
    for (const player of players) {
      await openOkeyTable(player);
      await player.tap('Hazırım');
    }
    // Let the match end after a few hands.
    for (const table of world.state.tables.values()) table.rounds = 3;
    await players[0].see(/2\/2 hazır/, TIMEOUT_MS);
    await players[0].tap('Botlarla başla');
    for (const player of players) await player.see(/^Gösterge taşı/, TIMEOUT_MS);

    let isOver = false;
    const interruptions = proxies.map(async (proxy) => {
      while (!isOver) {
        await pause(3000 + Math.random() * 6000);
        proxy.disconnect();
        await pause(200 + Math.random() * 1500);
        proxy.reconnect();
      }
    });
    const [ayse, can] = await Promise.all(players.map(playToTheEnd)).finally(() => {
      isOver = true;
    });
    await Promise.all(interruptions);

    // A player who was offline when a hand ended may miss its results, but never sees different ones.
    for (const [title, scores] of ayse) {
      const other = can.get(title) ?? scores;
      if (other !== scores) throw new Error(`${title}: ${scores} for one, ${other} for the other`);
    }
    // The winner gets four stakes, because the bots bring theirs too. If several players share first place, everybody
    // gets their own stake back.
    const [{ seats, stake }] = world.state.tables.values();
    const balances = seats.map(({ playerId }) => world.state.accounts.get(playerId)!.chips);
    const [lost, won] = [100_000 - stake, 100_000 + 3 * stake];
    const possible = [`${lost},${lost}`, `${won},${lost}`, `${lost},${won}`, '100000,100000'];
    if (!possible.includes(String(balances))) throw new Error(`They have ${balances}`);
    // The results lead back to the lobby automatically.
    for (const [seat, player] of players.entries()) await player.see(formatChips(balances[seat]));
    for (const proxy of proxies) proxy.close();
  },
};

/** Plays until the match ends, and returns the results that the player has seen, by their titles. */
async function playToTheEnd(player: Player) {
  const driver = new OkeyDriver(player);
  const results = new Map<string, string>();
  for (;;) {
    const text = await player.page.locator('body').innerText();
    const title = /(MAÇ|EL \d+) SONUCU/.exec(text)?.[0];
    if (title) results.set(title, readScores(text));
    if (title === 'MAÇ SONUCU') break;
    if (title)
      await player
        .find('Sonraki El')
        .tap({ timeout: MOVE_WAIT_MS })
        .catch(() => undefined);
    else if (!text.includes(CONNECTION_LOST)) await driver.touchOnce().catch(() => undefined);
    await player.page.waitForTimeout(150);
  }
  await player.see('Bu maçtan kazandıkların', TIMEOUT_MS);
  return results;
}

/** Returns the names and scores listed on a results page. */
function readScores(text: string): string {
  const rows = [...text.matchAll(/\n0\d\n(.+)\n.+\n(-?\d+)(?=\n)/g)];
  return rows.map(([, name, score]) => `${name} ${score}`).join(', ');
}
