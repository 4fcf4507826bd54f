import type { World } from './journey';
import type { Player } from './player';

const SOON_MS = 15_000;

/** Sits down with three bots at the table that `openTable` leads to. A match of this name always has the same tiles. */
export async function startWithBots(
  { nameMatches }: Pick<World, 'nameMatches'>,
  player: Player,
  playId: number,
  openTable: (player: Player) => Promise<void>,
) {
  await player.page.evaluate(() => {
    // Bots take their time so that people can follow them.
    const wait = window.setTimeout;
    const hurry = (ms = 0) => (ms >= 1500 && ms <= 2300 ? ms / 8 : ms);
    window.setTimeout = ((work: TimerHandler, ms?: number, ...rest: unknown[]) =>
      wait(work, hurry(ms), ...rest)) as typeof setTimeout;
  });
  await openTable(player);
  nameMatches(playId);
  await player.tap('Hazırım');
  await player.tap('Botlarla başla');
  await player.see(/^Gösterge taşı/, SOON_MS);
  // The next match at the table is another one.
  nameMatches(0);
}
