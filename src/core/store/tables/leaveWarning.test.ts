/*
 * Pins down what leaving a running match costs and how the player is told, by calling both
 * functions with plain settings and stakes.
 */
import { leavePenalty, leaveWarning } from './leaveWarning';

type Settings = Record<string, string | number>;

// The factor '3.9' comes as text and is cut to 3, so a stake of 1,000 costs 3,000. An empty text
// counts as not set and gives the standard 2, and -5 is raised to 0.
test.each([
  ['twice the stake by default', {}, 1000, 2000],
  ['the stake times a whole factor', { leave_penalty_mode: 'stake', leave_penalty_multiplier: '3.9' }, 1000, 3000],
  ['twice the stake if the factor is empty', { leave_penalty_multiplier: '' }, 1000, 2000],
  ['twice the stake if the mode is unknown', { leave_penalty_mode: 'half' }, 1000, 2000],
  ['50.000 if it is fixed without an amount', { leave_penalty_mode: 'fixed' }, 1000, 50_000],
  [
    "50.000 if the fixed amount isn't a number",
    { leave_penalty_mode: 'fixed', leave_penalty_fixed: 'çok' },
    1000,
    50_000,
  ],
  ['zero if the fixed amount is negative', { leave_penalty_mode: 'fixed', leave_penalty_fixed: -5 }, 1000, 0],
  ['zero if there is none', { leave_penalty_mode: 'none' }, 1000, 0],
])('the penalty is %s', (_name, settings, stake, penalty) =>
  expect(leavePenalty(settings as Settings, stake)).toBe(penalty),
);

const BOT = 'Oyun bitmeden ayrılırsan yerin hemen bir botla dolar.';
// A stake of 0 drops the sentence about the stake. By default the penalty is then 0 × 2 = 0 as
// well, so the warning stands alone, while a fixed penalty doesn't depend on the stake.
test.each([
  [{}, 1000, false, BOT],
  [
    {},
    1000,
    true,
    `${BOT}\nMasaya koyduğun 1.000 çip geri verilmez, ayrıca 2.000 çip ceza kesilir. Çipin yetmezse bakiyen 0 olur.`,
  ],
  [{ leave_penalty_mode: 'fixed' }, 0, true, `${BOT}\n50.000 çip ceza kesilir. Çipin yetmezse bakiyen 0 olur.`],
  [{ leave_penalty_mode: 'none' }, 500, true, `${BOT}\nMasaya koyduğun 500 çip geri verilmez.`],
  [{}, 0, true, BOT],
])('names the costs for the settings %j, a stake of %d and online %s', (settings, stake, online, text) =>
  expect(leaveWarning(settings as Settings, stake, online)).toBe(text),
);

test("doesn't say that a bot takes over in a voice game", () => {
  expect(leaveWarning({}, 0, true, true)).toBe('Oyun bitmeden ayrılırsan oyundan çıkarsın ve ödül alamazsın.');
});
