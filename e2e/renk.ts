import type { ServiceSettings } from '../service/settings';
import { HOSTED_GAME_DEFINITIONS } from '../src/games/hosts';
import { buildDeck } from '../src/games/renk/rules/cards';
import type { RenkState } from '../src/games/renk/rules/match';
import type { Journeys, JourneyWorld } from './journey';
import { startNetworkProxy } from './networkProxy';
import type { Player } from './player';
import { ScreenReaderUser } from './screenReaderUser';
import { readTableOnScreen } from './tableOnScreen';

/** This game is tested with its animations and sounds. */
export const journeysNeedAnimations = true;

export const settings: Partial<ServiceSettings> = { countdownMs: 1500, turnMs: 60_000 };

const TIMEOUT_MS = 10_000;
const PILE = 'renk-yigin';
/**
 * Milliseconds to wait before tapping a new table. The table ignores earlier taps, because they may have been meant for
 * the lobby.
 */
const ARRIVAL_MS = 600;

const joinTable = (player: Player) => player.choose(/masasına katıl \(Renk Atak\)/);

async function openTable(player: Player, seats: number) {
  await player.tap('Masalar');
  await player.tap('Yeni Masa Aç');
  await player.tap('Renk Atak');
  await player.tap(`${seats} kişi`);
  await player.tap('Masa Aç');
  await player.see(`${seats} kişi olunca başlar · 1/${seats}`);
}

/**
 * Decides which cards are dealt in matches with as many seats as there are `hands`. The table owner gets the first
 * hand, the card `startId` is on the pile, and the cards `nextDrawn` are drawn next. This works because the service
 * runs in the same process.
 */
function prepareHands(startId: string, hands: readonly string[], nextDrawn: string) {
  const engine = HOSTED_GAME_DEFINITIONS.renk.engine;
  const deal = engine.newMatch;
  engine.newMatch = (setup, rng, now) => {
    const state = deal.call(engine, setup, rng, now) as RenkState;
    if (setup.seats.length !== hands.length) return state;
    const byId = new Map(buildDeck(true).map((card) => [card.id, card]));
    const takeCards = (ids: string) =>
      ids.split(' ').map((id) => {
        const card = byId.get(id)!;
        byId.delete(id);
        return card;
      });
    const [start] = takeCards(startId);
    const players = state.players.map((player, seat) => ({ ...player, hand: takeCards(hands[seat]) }));
    const drawnNext = takeCards(nextDrawn).reverse();
    const match = { color: start.color!, matchKind: start.kind, matchValue: start.value ?? null };
    return { ...state, ...match, turn: 0, starter: 0, players, pile: [start], deck: [...byId.values(), ...drawnNext] };
  };
}

/** Taps the left part of a card, which the next card in the fan doesn't cover. */
async function tapCard(player: Player, label: string | RegExp) {
  const box = await player.page.getByLabel(label).first().boundingBox({ timeout: 1000 });
  if (!box) throw new Error(`${label} isn't on the screen`);
  await player.page.touchscreen.tap(box.x + 0.3 * box.width, box.y + box.height / 2);
}

/** If one of these buttons is there, the player presses it before looking for a card to play. */
const FIRST_BUTTONS = /^(Rengi Mavi yap|SON KART! de|Çektiğin kartı at|(Desteden kart|\d+ ceza kartını) çek, .*)$/;

/** On each of this player's turns, plays a card that fits or draws, until the match ends. */
async function playToTheEnd(player: Player) {
  const { page } = player;
  for (;;) {
    const { says, find } = await readTableOnScreen(player);
    if (says('Tekrar oyna')) return;
    if (find(/^Sen, .*sıra sende$/)) {
      const button = find(FIRST_BUTTONS);
      if (button) await page.touchscreen.tap(button.x, button.y);
      // In the fan, the next card may cover everything except the left part.
      const card = !button || button.label === 'SON KART! de' ? find(/, at$/) : undefined;
      if (card) await page.touchscreen.tap(card.x - 0.2 * card.width, card.y);
    }
    await page.waitForTimeout(120);
  }
}

async function atOneTable({ newMember, address }: JourneyWorld) {
  const elif = await newMember('Elif Yıldız');
  await openTable(elif, 2);
  const proxy = await startNetworkProxy(address);
  const mert = await newMember('Mert Kaya', proxy.address);
  await mert.tap('Masalar');
  await joinTable(mert);
  for (const player of [elif, mert]) await player.tap('Hazırım');
  for (const player of [elif, mert]) await player.page.getByTestId(PILE).waitFor({ timeout: TIMEOUT_MS });
  await elif.page.waitForTimeout(ARRIVAL_MS);
  return { elif, mert, proxy };
}

export const journeys: Journeys = {
  'two players and a bot play a whole match': async ({ newPlayer }) => {
    const [ayse, can] = await Promise.all([newPlayer(), newPlayer()]);
    await openTable(ayse, 3);
    await can.tap('Masalar');
    await joinTable(can);
    for (const player of [ayse, can]) await player.tap('Hazırım');
    await ayse.see(/2\/2 hazır/, TIMEOUT_MS);
    await ayse.tap('Botlarla başla');
    await Promise.all([ayse, can].map(playToTheEnd));

    const results = await Promise.all(
      [ayse, can].map((player) => player.find(/kartlarını ilk bitirdi|ilk sen bitirdin/).innerText()),
    );
    if (results[0] === results[1] && results[0].includes('sen')) throw new Error('Both have won');
  },

  'a wild card waits on the pile until its colour is chosen, and forgetting to call the last card costs two cards':
    async (world) => {
      prepareHands('R5a', ['Wa R1a R2a', 'R3a R4a R6a'], 'G7a G8a');
      const { elif, mert, proxy } = await atOneTable(world);
      const ghost = elif.page.getByTestId('renk-ghost');
      const isOnPile = async () => {
        const [card, pile] = await Promise.all(
          [ghost, elif.page.getByTestId(PILE)].map((found) => found.boundingBox()),
        );
        const opacity = await ghost.evaluate((element) => getComputedStyle(element).opacity);
        return opacity === '1' && Math.abs(card!.x + card!.width / 2 - pile!.x - pile!.width / 2) < 10;
      };

      await elif.drag(elif.page.getByLabel('Renk Seç, at'), elif.page.getByTestId(PILE));
      await elif.see('Renk Seç atıyorsun');
      mert.expectError(/ERR_|WebSocket/);
      proxy.disconnect();
      await elif.see('kopuk', TIMEOUT_MS);
      proxy.reconnect();
      await elif.seeNo('kopuk', TIMEOUT_MS);
      if (!(await isOnPile())) throw new Error('The card has left the pile while its colour was being chosen');
      await elif.tap('Rengi Kırmızı yap');
      await mert.see('Ortadaki kart: Renk Seç');

      await mert.see(/^Sen, .*sıra sende$/, TIMEOUT_MS);
      await tapCard(mert, 'Kırmızı 3, at');
      await elif.see(/^Sen, .*sıra sende$/);
      // She plays one of her last two cards without calling the last one.
      await tapCard(elif, 'Kırmızı 1, at');
      await elif.see('SON KART! demedin: 2 kart çektin');
      await elif.see('Sen, 3 kart');

      // One thumb is already on the card when the other one calls the last card.
      const card = mert.page.getByLabel('Kırmızı 4, at');
      await mert.drag(card, card, {
        steps: 0,
        hold: async (tapBeside) => {
          await tapBeside('SON KART! de');
          // A touch this long isn't a tap.
          await mert.page.waitForTimeout(1300);
        },
      });
      await tapCard(mert, 'Kırmızı 4, at');
      await mert.see('Herkese SON KART! dedin');
      await elif.see('Mert Kaya SON KART! dedi');
      await tapCard(elif, 'Kırmızı 2, at');
      await mert.see(/^Sen, .*sıra sende$/);
      await tapCard(mert, 'Kırmızı 6, at');
      await mert.see('Kartlarını ilk sen bitirdin');
      await elif.see('Mert Kaya kartlarını ilk bitirdi');
      proxy.close();
    },

  'buttons and cards can be tapped while the other thumb rests on a card': async ({ newPlayer }) => {
    prepareHands('R5a', ['G1a G2a G3a', 'R3a R4a R6a'], 'R7a');
    const player = await newPlayer();
    await openTable(player, 2);
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    await player.see('Sen, 3 kart, sıra sende', TIMEOUT_MS);
    await player.page.waitForTimeout(ARRIVAL_MS);
    // Press the button as a screen reader does, without a touch.
    await new ScreenReaderUser(player).press(/^Desteden kart çek/);
    await player.see('Geç, sırayı bırak');

    const [resting, other] = ['Yeşil 1', 'Yeşil 3'].map((card) => player.page.getByLabel(new RegExp(`^${card}`)));
    await player.drag(resting, resting, {
      steps: 0,
      hold: async (tapBeside) => {
        await tapBeside(other);
        await tapBeside('Geç, sırayı bırak');
        await player.seeNo('Geç, sırayı bırak');
      },
    });
  },

  'a hand of 25 cards can be scrolled and played': async ({ newPlayer }) => {
    const cardIds = buildDeck(true)
      .filter(({ id }) => id.endsWith('a') && id !== 'G7a')
      .slice(0, 25)
      .map(({ id }) => id);
    prepareHands('G7a', [cardIds.join(' '), 'R1b R2b R3b', 'Y1b Y2b Y3b', 'B1b B2b B3b'], 'Wd');
    const player = await newPlayer();
    await openTable(player, 4);
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    await player.see('Sen, 25 kart, sıra sende', TIMEOUT_MS);
    await player.page.waitForTimeout(ARRIVAL_MS);

    const strip = player.page.getByTestId('renk-serit');
    const scrollOffset = () => strip.evaluate((element) => element.scrollLeft);
    const { y, height } = (await strip.boundingBox())!;
    const middle = y + 0.6 * height;
    await player.drag({ x: 320, y: middle }, { x: 60, y: middle });
    if ((await scrollOffset()) < 150) throw new Error(`The swipe scrolled the cards by only ${await scrollOffset()}`);
    await player.page.waitForTimeout(300);

    // Drag the card up and out of the strip. Hold it by its left edge, because the next card covers its middle.
    const card = (await player.page.getByLabel('Sarı 7, at').boundingBox())!;
    const from = { x: card.x + 10, y: card.y + card.height / 2 };
    await player.drag(from, player.page.getByTestId(PILE), { hold: () => player.see('BIRAK') });
    // Check the hand instead of the pile. The bots are quick, so other cards may already cover this one there.
    await player.see(/^Sen, 24 kart/);
    await player.seeNo(/^Sarı 7, /);
  },
};
