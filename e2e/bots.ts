import type { Player } from './player';

const SOON_MS = 15_000;

interface Deal {
  /** What the page's chance always says while the tiles are dealt … */
  chance: number;
  /** … and by how much one answer differs from the next, for what must never be the same twice. */
  step: number;
}

/** Sits down with three bots at the table that `openTable` leads to, where one deal always gives the same tiles. */
export async function startWithBots(player: Player, deal: Deal, openTable: (player: Player) => Promise<void>) {
  const chance = await player.page.evaluateHandle(({ chance, step }) => {
    // Bots take their time so that people can follow them.
    const wait = window.setTimeout;
    const hurry = (ms = 0) => (ms >= 1500 && ms <= 2300 ? ms / 8 : ms);
    window.setTimeout = ((work: TimerHandler, ms?: number, ...rest: unknown[]) =>
      wait(work, hurry(ms), ...rest)) as typeof setTimeout;
    const { random } = Math;
    let count = 0;
    Math.random = () => chance + (count++ % 1000) * step;
    // The tiles of a match with a name are its own; here the page's chance deals them.
    const { parse } = JSON;
    JSON.parse = (text, reviver) => {
      const answer = parse(text, reviver);
      if (answer?.table) delete answer.table.playId;
      return answer;
    };
    return { random, parse };
  }, deal);
  await openTable(player);
  await player.tap('Hazırım');
  await player.tap('Botlarla başla');
  await player.see(/^Gösterge taşı/, SOON_MS);
  await chance.evaluate(({ random, parse }) => {
    Math.random = random;
    JSON.parse = parse;
  });
}
