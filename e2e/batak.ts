import type { ServiceSettings } from '../service/settings';
import { type BatakCard, fullDeck, type TrickEntry } from '../src/games/batak/rules/cards';
import type { BatakState } from '../src/games/batak/rules/match';
import { HOSTED_GAME_DEFINITIONS } from '../src/games/hosts';
import type { Journeys, JourneyWorld } from './journey';
import { startNetworkProxy } from './networkProxy';
import type { Player } from './player';

export const settings: Partial<ServiceSettings> = { countdownMs: 1500, turnMs: 12_000, pauseMs: 4000 };

const TIMEOUT_MS = 10_000;

async function openTable(player: Player, mode: 'Tekli' | 'Eşli') {
  await player.tap('Masalar');
  await player.tap('Yeni Masa Aç');
  await player.tap('Batak');
  await player.tap(mode);
  await player.tap('5 El');
  await player.tap('Masa Aç');
}

const button = (player: Player, name: string | RegExp) =>
  player.page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .and(player.page.locator(':visible'))
    .first();

/** Returns the middle of the rank in a card's upper corner. The next card may cover the middle of this one. */
async function cornerOf(player: Player, name: RegExp) {
  const corner = button(player, name)
    .getByText(/^([2-9]|10|[AKQJ])$/)
    .first();
  const box = await corner.boundingBox({ timeout: 1000 });
  if (!box) throw new Error(`${name} isn't on the screen`);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

async function touchCard(player: Player, name: RegExp) {
  const { x, y } = await cornerOf(player, name);
  await player.page.touchscreen.tap(x, y);
}

/** Labels of the buttons to press, or parts of them, by priority. The players bid low and choose spades as trump. */
const LABELS_BY_PRIORITY = ['Sonraki el', 'Koz: Maça', 'İhale 5', 'Pas', 'At: ', ', seç'];

/**
 * Returns where to tap next, "end" after the match, or `null` if there is nothing to do. Uses a single query, because a
 * match has so many steps that several queries for each would take too long.
 */
const nextTouch = ({ page }: Player) =>
  page.evaluate((wantedLabels) => {
    if (document.body.textContent.includes('Tekrar oyna')) return 'end' as const;
    const buttons = [...document.querySelectorAll('[role=button]:not([aria-disabled=true])')];
    for (const wanted of wantedLabels) {
      const found = buttons.find((candidate) => {
        const label = candidate.getAttribute('aria-label') ?? '';
        return (
          label === wanted ||
          (wanted === 'At: ' && label.startsWith(wanted)) ||
          (wanted === ', seç' && label.endsWith(wanted))
        );
      });
      if (!found) continue;
      const isCard = wanted === ', seç';
      const corner = [...found.querySelectorAll('*')].find((part) =>
        /^([2-9]|10|[AKQJ])$/.test(part.textContent ?? ''),
      );
      const box = (isCard && corner ? corner : found).getBoundingClientRect();
      const isBid = wanted === 'Pas' || wanted.startsWith('İhale');
      return { x: box.x + box.width / 2, y: box.y + box.height / 2, isCard, isBid };
    }
    return null;
  }, LABELS_BY_PRIORITY);

/** Plays any allowed move until the match ends. */
async function playToTheEnd(player: Player, beforeCard = async () => {}) {
  for (;;) {
    const touch = await nextTouch(player);
    if (touch === 'end') return;
    // While the player bids, the seats at the sides move up to make room. Check that nothing covers the exit button.
    if (touch?.isBid) await player.find('Masadan ayrıl').click({ trial: true, timeout: 5000 });
    if (touch?.isCard) await beforeCard();
    if (touch) await player.page.touchscreen.tap(touch.x, touch.y);
    await player.page.waitForTimeout(60);
  }
}

/** Returns the cards in the middle of the table as this player sees them. */
async function trickOf({ page }: Player) {
  const labels = await page
    .getByLabel(/ attın?: /)
    .and(page.locator(':visible'))
    .evaluateAll((cards) => cards.map((card) => card.getAttribute('aria-label') ?? ''));
  return labels
    .map((label) => label.replace(/^.* attın?: |, .*$/g, ''))
    .sort()
    .join(', ');
}

const wholeMatch = (mode: 'Tekli' | 'Eşli') => async (world: JourneyWorld) => {
  const ayse = await world.newPlayer();
  const proxy = await startNetworkProxy(world.address);
  const can = await world.newPlayer(proxy.address);
  await openTable(ayse, mode);
  await can.tap('Masalar');
  await can.choose(/masasına katıl \(Batak\)/);
  for (const player of [ayse, can]) await player.tap('Hazırım');
  await ayse.see(/2\/2 hazır/, TIMEOUT_MS);
  await ayse.tap('Botlarla başla');

  let wasDisconnected = false;
  // Disconnects Can while a trick is half played and everybody waits for Ayşe.
  const disconnectOnce = async () => {
    if (wasDisconnected) return;
    // Wait until the last card has landed. With four cards, the trick is already over.
    await ayse.page.waitForTimeout(400);
    const trick = await trickOf(ayse);
    if (![2, 3].includes(trick.split(', ').length)) return;
    wasDisconnected = true;
    const [{ match }] = world.state.tables.values();
    // End the match after two deals. More of them wouldn't test anything else.
    Object.assign(match!.state, { deals: 2 });
    can.expectError(/ERR_|WebSocket/);
    proxy.disconnect();
    await can.see('Bağlantı yeniden kuruluyor…');
    proxy.reconnect();
    await can.seeNo('Bağlantı yeniden kuruluyor…', TIMEOUT_MS);
    await can.page.waitForTimeout(300);
    const seen = await trickOf(can);
    if (seen !== trick) throw new Error(`Back at the table, Can sees ${seen} instead of ${trick}`);
  };
  await Promise.all([playToTheEnd(ayse, disconnectOnce), playToTheEnd(can)]);
  if (!wasDisconnected) throw new Error('The connection was never dropped');

  const results = await Promise.all([ayse, can].map(scores));
  if (results[0] !== results[1]) throw new Error(`One phone shows ${results[0]}, the other ${results[1]}`);
  proxy.close();
};

/** Returns the points that are shown at the end of the match. */
async function scores({ page }: Player) {
  const points = page.getByText(/^−?\d+ puan$/).filter({ visible: true });
  // The points appear a moment after the buttons.
  await points.first().waitFor();
  return (await points.allInnerTexts()).join(' : ');
}

/**
 * Makes this owner's matches begin at the last three tricks of a deal, with the owner holding three tens that nobody
 * can beat.
 */
function prepareLastTricks(owner: string) {
  const engine = HOSTED_GAME_DEFINITIONS.batak.engine;
  const deal = engine.newMatch;
  engine.newMatch = (setup, rng, now) => {
    const state = deal.call(engine, setup, rng, now) as BatakState;
    if (state.players[0].name !== owner) return state;
    const rank = ['10', '9', '8', '7'];
    const hands = rank.map((held) => fullDeck().filter((card) => card.rank === held && card.suit !== 'H'));
    const playedCards = fullDeck().filter((card) => !hands.flat().some(({ id }) => id === card.id));
    const trickAt = (k: number): TrickEntry[] =>
      playedCards.slice(4 * k, 4 * k + 4).map((card: BatakCard, seat) => ({ seat, card }));
    const tricks = Array.from({ length: 10 }, (_, k) => ({ cards: trickAt(k), winner: 0 }));
    return {
      ...state,
      stage: 'play',
      turn: 0,
      leader: 0,
      bid: 5,
      bidder: 0,
      trump: 'H',
      trumpBroken: true,
      tricks,
      lastTrick: tricks[9],
      players: state.players.map((player, seat) => ({ ...player, hand: hands[seat], tricks: seat === 0 ? 10 : 0 })),
    };
  };
}

/**
 * Records where a ten is rendered, frame by frame: in the hand, on its way, or on the table. Returns a function that
 * returns the places so far.
 */
async function followCard({ page }: Player, name: string) {
  await page.evaluate((label) => {
    const seen: string[] = [];
    const layer = (id: string) => document.querySelector(`[data-testid=batak-layer-${id}]`);
    const look = () => {
      const inHand = layer('table')?.querySelector(`[role=button][aria-label^="${label}"]`);
      const onTable = layer('table')?.querySelector('[aria-label^="Sen attın: "][aria-label*=" 10"]');
      const onItsWay = ['drag', 'notice'].some((id) => layer(id)?.textContent?.includes('10'));
      const where = [inHand && 'hand', onItsWay && 'way', onTable && 'table'].filter(Boolean).join('+') || 'nowhere';
      if (seen.at(-1) !== where) seen.push(where);
      if (seen.length < 50) requestAnimationFrame(look);
    };
    look();
    Object.assign(window, { course: seen });
  }, name);
  return () => page.evaluate(() => (window as unknown as { course: string[] }).course.join(' '));
}

export const journeys: Journeys = {
  'two players and two bots finish a solo match although one connection drops during a trick': wholeMatch('Tekli'),
  'two players and two bots finish a match in pairs although one connection drops during a trick': wholeMatch('Eşli'),

  'a card moves to the table exactly once, whether it is tapped, dragged or played by the clock': async (world) => {
    prepareLastTricks('Elif Yıldız');
    const proxy = await startNetworkProxy(world.address);
    const elif = await world.newMember('Elif Yıldız', proxy.address);
    await openTable(elif, 'Tekli');
    await elif.tap('Hazırım');
    await elif.tap('Botlarla başla');
    await elif.see('SIRA SENDE', TIMEOUT_MS);
    // Simulate a distant service, which responds slowly.
    proxy.slowDown(120);
    // A request may still be running when the proxy closes at the end.
    elif.expectError(/ERR_CONNECTION/);

    const seeOnTable = (timeout = TIMEOUT_MS) => elif.see(/^Sen attın: \S+ 10/, timeout);
    const throws: [string, () => Promise<unknown>][] = [
      [
        'Maça 10',
        async () => {
          // Choosing another card replaces the choice, even while the other thumb rests on the cards.
          await touchCard(elif, /^Sinek 10/);
          await elif.see('At: Sinek 10');
          const thumb = await cornerOf(elif, /^Karo 10/);
          await elif.drag(thumb, thumb, {
            steps: 0,
            hold: async (tapBeside) => {
              // A touch this long isn't a tap.
              await elif.page.waitForTimeout(1300);
              await tapBeside(await cornerOf(elif, /^Maça 10/));
            },
          });
          // The right mouse button plays nothing.
          const { x, y } = await cornerOf(elif, /^Maça 10/);
          await elif.page.mouse.click(x, y, { button: 'right' });
          // The other thumb rests on the empty table.
          const felt = { x: 180, y: 250 };
          await elif.drag(felt, felt, { steps: 0, hold: (tapBeside) => tapBeside('At: Maça 10') });
          await seeOnTable();
        },
      ],
      [
        'Sinek 10',
        async () => {
          await elif.drag(button(elif, /^Sinek 10/), elif.page.getByText('Kartını'));
          await seeOnTable();
        },
      ],
      ['Karo 10', () => seeOnTable(20_000)],
    ];
    for (const [name, throwCard] of throws) {
      await elif.see('SIRA SENDE', TIMEOUT_MS);
      // Wait until the previous trick has been swept up.
      await elif.page.waitForTimeout(2000);
      const pathSoFar = await followCard(elif, name);
      await throwCard();
      await elif.page.waitForTimeout(200);
      const path = await pathSoFar();
      if (!/^hand way( way\+table)? table$/.test(path)) throw new Error(`${name} took this path: ${path}`);
    }
    proxy.close();
  },
};
