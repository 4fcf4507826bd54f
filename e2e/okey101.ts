/*
 * Plays 101 Okey by touch, and provides the helpers with which other journeys start such a match
 * and compare racks. `Okey101Driver` reads the tiles from the screen and makes the moves, while
 * the journeys decide when to interfere: with a second finger, a small screen, repeated visits to
 * the results or a lost connection. Racks are compared as text made by `describeTiles`, in which
 * the order of the tiles counts.
 */
import type { Locator } from 'playwright-core';
import { startWithBots } from './bots';
import type { Journeys, JourneyWorld } from './journey';
import { startNetworkProxy } from './networkProxy';
import { Okey101Driver } from './okey101Driver';
import type { Player } from './player';
import { open101Table } from './stage';
import type { TileOnScreen } from './tilesOnScreen';

const TIMEOUT_MS = 15_000;
const OFFLINE_MS = 10_000;
const CONNECTION_LOST = 'Bağlantı koptu, yeniden bağlanılıyor…';

/** Starts a match against bots. Unless the service is `plain`, the player begins and can open at once. */
export async function start101WithBots(world: Pick<JourneyWorld, 'setPlayId'>, player: Player): Promise<Okey101Driver> {
  await startWithBots(world, player, 38, open101Table);
  return new Okey101Driver(player);
}

/** Starts a match of two players and two bots. With two players, the match runs on the service instead of a phone. */
export async function start101Together(...players: Player[]) {
  // Both players have to be ready before the first one starts the match, and the text below
  // expects exactly two of them.
  for (const player of players) {
    await open101Table(player);
    await player.tap('Hazırım');
  }
  await players[0].see(/2\/2 hazır/, TIMEOUT_MS);
  await players[0].tap('Botlarla başla');
  for (const player of players) await player.see(/^Gösterge taşı/, TIMEOUT_MS);
}

const sitDownWithBots = async (world: JourneyWorld) => start101WithBots(world, await world.newPlayer());

/**
 * Gives a text such as "red 5,blue 12". It keeps the order of the array, so callers sort by
 * position first if the driver's order shouldn't matter.
 */
export const describeTiles = (tiles: { color: string; value: number }[]) =>
  tiles.map(({ color, value }) => `${color} ${value}`).join();

/** Returns a sort key that orders tiles row by row, from left to right. */
export const tilePositionSortKey = ({ at }: TileOnScreen) => 1000 * Math.round(at.y / 30) + at.x;

export const journeys: Journeys = {
  'a match against bots can be played by touch, from the first tile to the way back to the menu': async (world) => {
    const driver = await sitDownWithBots(world);
    const { player } = driver;
    await driver.playHand();
    await player.tap('Sonuçlar için dokun');
    await player.see('Masa sıralaması');
    await player.see('Bu maçtan kazandıkların');
    // One hand has to include every move in `MOVES`, so a hand that ends too early fails here even
    // if it was won.
    const missed = MOVES.filter((move) => !driver.madeMoves.has(move));
    if (missed.length > 0) throw new Error(`The hand ended before the player could ${missed.join(', ')}`);
    // The buttons of the results page ignore taps at first, because nobody reads the results so fast.
    await player.page.waitForTimeout(500);
    await player.tap('Ana Menü');
    await player.seeFirstTab();
    await player.seeNo('Oyuna dön');
  },

  'buttons work while the other thumb rests on a tile': async (world) => {
    const driver = await sitDownWithBots(world);
    const { player } = driver;
    const { rack } = await driver.lookFor('her turn to discard', ({ nextMove }) => nextMove === 'throw');
    // Tiles at y 300 and 310 both round to row 10, so x decides between them. `sort` reorders the
    // given array itself.
    const order = (tiles: TileOnScreen[]) =>
      describeTiles(tiles.sort((a, b) => tilePositionSortKey(a) - tilePositionSortKey(b)));
    const before = order(rack);
    // `order` has just sorted `rack` in place, so this is the leftmost tile of the upper row.
    const [resting] = rack;
    // Start and end are the same, so the first finger rests there while `tapBeside` taps with
    // another one.
    const tapBesideThumb = (place: Locator) =>
      player.drag(resting.at, resting.at, { hold: (tapBeside) => tapBeside(place) });
    await tapBesideThumb(player.find(/^SIRALI/));
    await driver.lookFor('sorted tiles', (sight) => order(sight.rack) !== before);
    await driver.open();
    await tapBesideThumb(player.find(/^Bu pere taş işle/));
    await player.see(/^Takozdan taş seç, sonra masadaki pere dokun/);
  },

  "a tile moved to the end of the rack isn't discarded, even beside the slot of a small phone in landscape": async (
    world,
  ) => {
    const driver = await sitDownWithBots(world);
    const { page } = driver.player;
    await page.setViewportSize({ width: 640, height: 360 });
    await page.waitForTimeout(500);
    // A drag can discard a tile only when a discard is due, so the check would mean nothing
    // earlier.
    const before = await driver.lookFor('her turn to discard', ({ nextMove }) => nextMove === 'throw');
    const rack = await page.getByTestId('rack').boundingBox();
    if (!rack) throw new Error('There is no rack');
    // Keeps the tiles above the middle of the rack, which are those of the upper row.
    const upper = before.rack.filter(({ at }) => at.y < rack.y + rack.height / 2);
    // Ends 10 pixels inside the right edge and 12 below the top, so still on the rack.
    await driver.player.drag(upper[0].at, { x: rack.x + rack.width - 10, y: rack.y + 12 });
    await page.waitForTimeout(800);
    const after = await driver.look();
    if (after.rack.length !== before.rack.length) throw new Error('The tile was discarded');
  },

  'a match counts once, however often its results are opened': async (world) => {
    const driver = await sitDownWithBots(world);
    const { player } = driver;
    let reports = 0;
    // Listens before the hand starts, so that a report sent right at its end is counted too.
    player.page.on('request', (request) => {
      if (request.url().endsWith('/games/result')) reports += 1;
    });
    await driver.playHand();
    // Leaves the results and returns to them three times. A report sent on each visit would raise
    // the count above one.
    for (let visit = 0; visit < 3; visit += 1) {
      await player.see('Bu maçtan kazandıkların', TIMEOUT_MS);
      await player.page.goBack();
      await player.tap('Oyuna dön');
    }
    await player.page.waitForTimeout(500);
    await player.tap('Ana Menü');
    await player.see('115K');
    // Zero fails as well, because the match has to be reported once.
    if (reports !== 1) throw new Error(`The match was reported ${reports} times`);
  },

  'a player who is offline for ten seconds finds every tile on returning': async ({ address, ...world }) => {
    // Only the first player connects through the proxy, so the match goes on for the other one.
    const proxy = await startNetworkProxy(address);
    const ayse = await world.newPlayer(proxy.address);
    const can = await world.newPlayer();
    await start101Together(ayse, can);
    const [driver, other] = [new Okey101Driver(ayse), new Okey101Driver(can)];
    const before = await driver.lookFor('the dealt tiles', ({ rack }) => rack.length >= 21, TIMEOUT_MS);

    // The browser logs requests that fail without a response.
    ayse.expectError(/ERR_|WebSocket/);
    proxy.disconnect();
    await ayse.see(CONNECTION_LOST);
    await ayse.page.waitForTimeout(OFFLINE_MS);
    // Checked again after ten seconds, because the message has to stay for as long as the
    // connection is gone.
    await ayse.see(CONNECTION_LOST);
    proxy.reconnect();
    await ayse.seeNo(CONNECTION_LOST, TIMEOUT_MS);

    const after = await driver.look();
    // Neither rack is sorted here, so the tiles also have to be listed in the same order as
    // before.
    if (describeTiles(after.rack) !== describeTiles(before.rack))
      throw new Error(`${describeTiles(before.rack)} became ${describeTiles(after.rack)}`);
    // The match goes on for both.
    const { nextMove } = await other.look();
    // It may be somebody else's turn, and then there is nothing to play.
    if (nextMove) await other.playTurn(nextMove === 'draw');
    // Her turn comes only if the moves of the others reach her again.
    const mine = await driver.lookFor('her turn', (sight) => sight.nextMove !== null, TIMEOUT_MS);
    await driver.playTurn(mine.nextMove === 'draw');
    proxy.close();
  },
};

/**
 * Declared after the journeys, which is fine because they read it when they run, after the module
 * has loaded. The names have to match those that the driver records in `madeMoves`.
 */
const MOVES = [
  'draw by tap',
  'draw by drag',
  'sort',
  'open with runs',
  'lay off',
  'throw by slot',
  'throw by drag',
  'throw by double tap',
];
