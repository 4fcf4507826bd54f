import type { JourneyWorld } from './journey';
import type { Player } from './player';

const TIMEOUT_MS = 15_000;

/**
 * Starts a match against three bots at the table that `openTable` opens. Unless the service is `plain`, the same
 * `playId` always deals the same tiles.
 */
export async function startWithBots(
  { setPlayId }: Pick<JourneyWorld, 'setPlayId'>,
  player: Player,
  playId: number,
  openTable: (player: Player) => Promise<void>,
) {
  await player.page.evaluate(() => {
    // Bots pause so that people can follow them. Shorten these pauses.
    const originalSetTimeout = window.setTimeout;
    const shorten = (ms = 0) => (ms >= 1500 && ms <= 2300 ? ms / 8 : ms);
    window.setTimeout = ((callback: TimerHandler, ms?: number, ...rest: unknown[]) =>
      originalSetTimeout(callback, shorten(ms), ...rest)) as typeof setTimeout;
  });
  await openTable(player);
  setPlayId(playId);
  await player.tap('Hazırım');
  await player.tap('Botlarla başla');
  await player.see(/^Gösterge taşı/, TIMEOUT_MS);
  // Give each later match a `playId` of its own again.
  setPlayId(0);
}
