import { leavePenalty, leaveWarning } from './leaveWarning';

type Settings = Record<string, string | number>;

test.each([
  ['stake', {}, 1000, 2000],
  ['stake times 3', { leave_penalty_mode: 'stake', leave_penalty_multiplier: '3.9' }, 1000, 3000],
  ['an empty factor', { leave_penalty_multiplier: '' }, 1000, 2000],
  ['a way of a later version', { leave_penalty_mode: 'half' }, 1000, 2000],
  ['fixed without an amount', { leave_penalty_mode: 'fixed' }, 1000, 50_000],
  ['fixed, not a number', { leave_penalty_mode: 'fixed', leave_penalty_fixed: 'çok' }, 1000, 50_000],
  ['fixed below nothing', { leave_penalty_mode: 'fixed', leave_penalty_fixed: -5 }, 1000, 0],
  ['none', { leave_penalty_mode: 'none' }, 1000, 0],
])('penalty: %s', (_name, settings, stake, penalty) => expect(leavePenalty(settings as Settings, stake)).toBe(penalty));

const BOT = 'Oyun bitmeden ayrılırsan yerin hemen bir botla dolar.';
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
])('warning with %j at a stake of %d, online %s', (settings, stake, online, text) =>
  expect(leaveWarning(settings as Settings, stake, online)).toBe(text),
);

test('no bot plays on for somebody who was to talk', () => {
  expect(leaveWarning({}, 0, true, true)).toBe('Oyun bitmeden ayrılırsan oyundan çıkarsın ve ödül alamazsın.');
});
