import { pathToFileURL } from 'node:url';
import { JourneyWorld } from '../../e2e/journey';
import type { PistiState } from '../../src/games/pisti/rules/match';
import { launchBrowser } from '../browser';
import { exportApp } from '../exportApp';
import { measureFrameGaps, printFrameGaps } from './frames';

const CPU_SLOWDOWN = 4;
const MATCH_COUNT = 5;
/** Time between the last card and the message that the match is over. */
const PAUSE_MS = 3000;
/** Time in which the end card appears and its prize is counted up. */
const ENTRANCE_MS = 2000;

/** Wins matches of Pişti, and prints how regular the frames were while the end card appeared. */
export async function benchmarkEndCard() {
  const browser = await launchBrowser();
  const settings = { webFolder: await exportApp('web'), residents: 60, pace: 0, turnMs: 600_000, pauseMs: PAUSE_MS };
  const world = new JourneyWorld(browser, settings, true);
  try {
    await world.startService();
    const player = await world.newPlayer();
    const { page } = player;
    const session = await page.context().newCDPSession(page);
    // Wait until the other tabs have rendered in the background. All of them stay mounted below the table.
    await page.waitForTimeout(8000);
    for (const label of ['Masalar', 'Yeni Masa Aç', 'Pişti', 'Masa Aç']) await player.tap(label);

    const gaps: number[] = [];
    for (let count = 0; count < MATCH_COUNT; count += 1) {
      if (count > 0) await player.tap('Tekrar oyna');
      await player.tap('Hazırım');
      await player.tap('Botlarla başla');
      await player.see('Masadan ayrıl');
      await page.waitForTimeout(2000);
      const match = [...world.state.tables.values()].find((table) => table.match && !table.match.settled)!.match!;
      match.state = beforeLastCard(match.state as unknown as PistiState) as never;
      // Make the page request the changed match, as when a player returns to the app.
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
      await page.waitForTimeout(2000);
      // Collect garbage now, so that the browser is less likely to do so during the measurement.
      await session.send('HeapProfiler.collectGarbage');
      await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
      // A layer above the cards receives the touches, so Playwright wouldn't click a card without `force`.
      await player.find(/, oyna\b/).click({ force: true });
      await page.waitForTimeout(PAUSE_MS - 500);
      gaps.push(...(await measureFrameGaps(page, () => page.waitForTimeout(500 + ENTRANCE_MS))));
      await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    }
    printFrameGaps('End card: late frames', gaps);
  } finally {
    await world.close();
    await browser.close();
  }
}

/** Returns the state with the player far ahead and about to play the last card of the match. */
function beforeLastCard(state: PistiState): PistiState {
  const me = state.players.findIndex(({ isBot }) => !isBot);
  const players = state.players.map((player, seat) => ({
    ...player,
    hand: player.hand.slice(0, seat === me ? 1 : 0),
    score: seat === me ? 300 : 0,
  }));
  return { ...state, players, turn: me, turnSeq: state.turnSeq + 1, deck: [], pile: [], hidden: [] };
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) void benchmarkEndCard();
