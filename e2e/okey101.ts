import { layCable } from './cable';
import type { Journeys, World } from './journey';
import type { Player } from './player';
import { signIn } from './signIn';
import { TileHand } from './tileHand';

const SOON_MS = 15_000;
const AWAY_MS = 10_000;
const LOST = 'Bağlantı koptu, yeniden bağlanılıyor…';

/** A match against bots, in which the player begins and can open at once. */
async function sitDownWithBots({ newPlayer }: World): Promise<TileHand> {
  const player = await newPlayer();
  await player.page.evaluate(() => {
    // Bots take their time so that people can follow them.
    const wait = window.setTimeout;
    const hurry = (ms = 0) => (ms >= 1500 && ms <= 2300 ? ms / 8 : ms);
    window.setTimeout = ((work: () => void, ms?: number) => wait(work, hurry(ms))) as typeof setTimeout;
  });
  // A shuffle by one and the same number always gives the same deal; what must differ still does.
  const chance = await player.page.evaluateHandle(() => {
    const { random } = Math;
    let count = 0;
    Math.random = () => 0.1255 + (count++ % 1e5) / 1e9;
    return random;
  });
  await player.tap('Botlarla oyna');
  await player.see('Gösterge taşı', SOON_MS);
  await chance.evaluate((random) => {
    Math.random = random;
  });
  return new TileHand(player);
}

/** Two people and two bots: such a match runs on the service. */
async function sitDownTogether(...players: Player[]) {
  for (const player of players) {
    await player.tap(player.page.getByText('Hemen oyna').first());
    await player.tap('Bu modla oyna');
    await player.tap('Hazırım');
  }
  await players[0].see(/2\/2 hazır/, SOON_MS);
  await players[0].tap('Botlarla başla');
  for (const player of players) await player.see('Gösterge taşı', SOON_MS);
}

const faces = (tiles: { color: string; value: number }[]) =>
  tiles.map(({ color, value }) => `${color} ${value}`).join();

export const journeys: Journeys = {
  'a match against bots is played by touch, from the first tile to the way back': async (world) => {
    const hand = await sitDownWithBots(world);
    const { player } = hand;
    await hand.playHand();
    await player.tap('Sonuçlar için dokun');
    await player.see('Masa sıralaması');
    await player.see('Bu maçtan kazandıkların');
    const missed = WAYS.filter((way) => !hand.done.has(way));
    if (missed.length > 0) throw new Error(`The hand ended before the player could ${missed.join(', ')}`);
    await player.tap('Ana Menü');
    await player.see('Botlarla oyna');
    await player.seeNo('Oyuna dön');
  },

  'a match counts once, however often its results are opened': async (world) => {
    const hand = await sitDownWithBots(world);
    const { player } = hand;
    let reports = 0;
    player.page.on('request', (request) => {
      if (request.url().endsWith('/games/result')) reports += 1;
    });
    await hand.playHand();
    for (let visit = 0; visit < 3; visit += 1) {
      await player.see('Bu maçtan kazandıkların', SOON_MS);
      await player.page.goBack();
      await player.tap('Oyuna dön');
    }
    await player.tap('Ana Menü');
    await player.see('103K');
    if (reports !== 1) throw new Error(`The match was reported ${reports} times`);
  },

  'a table whose network is gone for ten seconds comes back with every tile': async ({ address, ...world }) => {
    const cable = await layCable(address);
    const ayse = await world.firstStart();
    await ayse.page.goto(cable.address);
    await signIn(ayse);
    const can = await world.newPlayer();
    await sitDownTogether(ayse, can);
    const [hand, other] = [new TileHand(ayse), new TileHand(can)];
    const before = await hand.lookFor('the dealt tiles', ({ rack }) => rack.length >= 21, SOON_MS);

    // The browser itself logs each request that nobody answers.
    ayse.expectError(/ERR_|WebSocket/);
    cable.pull();
    await ayse.see(LOST);
    await ayse.page.waitForTimeout(AWAY_MS);
    await ayse.see(LOST);
    cable.plugIn();
    await ayse.seeNo(LOST, SOON_MS);

    const after = await hand.look();
    if (faces(after.rack) !== faces(before.rack)) throw new Error(`${faces(before.rack)} became ${faces(after.rack)}`);
    // The match goes on for both.
    const { asked } = await other.look();
    if (asked) await other.playTurn(asked === 'draw');
    const mine = await hand.lookFor('her turn', (sight) => sight.asked !== null, SOON_MS);
    await hand.playTurn(mine.asked === 'draw');
    cable.remove();
  },
};

const WAYS = [
  'draw by tap',
  'draw by drag',
  'sort',
  'open with runs',
  'lay off',
  'throw by slot',
  'throw by drag',
  'throw by double tap',
];
