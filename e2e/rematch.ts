import type { ServiceSettings } from '../service/settings';
import type { Journeys } from './journey';
import { LOBBY_TIMEOUT_MS, makeBothReady, sitDownAtPisti } from './lobby';

/** Turns are so short that a match plays itself, but long enough for a busy machine to render them. */
export const settings: Partial<ServiceSettings> = { countdownMs: 3000, turnMs: 150 };

const MATCH_MS = 60_000;

export const journeys: Journeys = {
  'two players meet, chat, finish a match and play again at the same table': async ({ address, newPlayer, state }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await sitDownAtPisti(ayse, can);
    await can.type('Masaya yaz', 'Merhaba, hazır mısın?');
    await can.tap('Gönder');
    await ayse.see(/: Merhaba, hazır mısın\?$/, LOBBY_TIMEOUT_MS);
    await ayse.tap('Gönder: Bol şans');
    await can.see(/: Bol şans$/, LOBBY_TIMEOUT_MS);

    /** Waits until this round begins, and then lowers the winning score to one point. */
    const endInRound = async (round: number) => {
      const [table] = state.tables.values();
      const currentRound = () => (table.match?.state as { round: number } | undefined)?.round ?? 0;
      while (currentRound() < round) await ayse.page.waitForTimeout(50);
      Object.assign(table.match!.state, { target: 1 });
    };
    await makeBothReady(ayse, can);
    // The second round starts without a tap.
    await endInRound(2);
    for (const player of [ayse, can]) await player.see('Tekrar oyna', MATCH_MS);
    for (const player of [ayse, can]) await player.tap('Tekrar oyna');
    // A message from before the match is still there, only once.
    for (const player of [ayse, can]) await player.see('Herkes hazır olunca başlar · 0/2 hazır');
    await ayse.see(/: Merhaba, hazır mısın\?$/);
    const lines = await ayse.page.getByText(/: Merhaba, hazır mısın\?$/).count();
    if (lines !== 1) throw new Error(`The message appears ${lines} times`);

    // One player has won the other one's stake.
    for (const player of [ayse, can]) await player.tap('Lobiyi küçült');
    const balances = await Promise.all(
      [ayse, can].map((player) => player.find(/^(95|105)K çip, çip al$/).getAttribute('aria-label')),
    );
    if (balances[0] === balances[1]) throw new Error(`Both have ${balances[0]}`);
    for (const player of [ayse, can]) await player.tap('Lobiye dön');

    await makeBothReady(can, ayse);
    const openedAt = await Promise.all(
      [ayse, can].map(async (player) => {
        await player.see('Masadan ayrıl');
        return Date.now();
      }),
    );
    // One phone may open the table a little later, because the machine is busy. But if a phone had skipped the
    // countdown, it would have opened the table three seconds before the other one.
    if (Math.abs(openedAt[0] - openedAt[1]) > 2500)
      throw new Error(`The phones opened the match ${openedAt[0] - openedAt[1]} ms apart`);

    // A player whose phone is off when the match ends learns the result on returning to the table.
    await endInRound(1);
    await can.waitForHistory();
    await can.page.goto('about:blank');
    await ayse.see('Tekrar oyna', MATCH_MS);
    await can.page.goto(address);
    await can.see(/^Sen yokken maçın bitti/, LOBBY_TIMEOUT_MS);
    await can.tap('Tamam');
    await can.see('Hazırım');
  },
};
