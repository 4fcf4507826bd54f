/*
 * Exercises the game catalogue with plain values, without a service or storage. Keys and options
 * of the wrong type go through the normalizers. Each game's state is followed from a raw
 * configuration through `gameStateSettings` to the lists of playable and visible games. The last
 * table covers classic Okey, whose format and starting score share the single number `rounds`.
 */
import {
  GAME_KEYS,
  GAMES,
  gameStateOf,
  gameStateSettings,
  isNewGame,
  normalizeGameKey,
  normalizeOptions,
  okeyFormatOf,
  okeyStartOf,
  okeyTableRounds,
  playableGames,
  seatCount,
  visibleGames,
} from './catalog';

test("every option's default is one of its choices", () => {
  const options = GAME_KEYS.flatMap((key) => GAMES[key].options);
  for (const option of options) expect(option.choices.map(({ value }) => value)).toContain(option.default);
});

test("reads an unknown game as 101 Okey, and doesn't count the tile games as new", () => {
  // 'constructor' exists on every plain object, but it still falls back, because keys are compared
  // with the list and not looked up in an object.
  expect([undefined, 'OKEY', 101, 'constructor', 'casus'].map(normalizeGameKey)).toEqual([
    'okey101',
    'okey101',
    'okey101',
    'okey101',
    'casus',
  ]);
  expect(['', null, 'okey', 'okey101', 'renk'].map(isNewGame)).toEqual([false, false, false, false, true]);
});

test.each([
  ['accepts numbers sent as text', 'renk', { players: '3' }, { players: 3, canak: 1, stack2: 1, turn: 15 }],
  [
    "replaces values that aren't a choice and drops unknown options",
    'renk',
    { players: 5, dice: 6 },
    { players: 4, canak: 1, stack2: 1, turn: 15 },
  ],
  ['reads null as 0 if 0 is a choice', 'renk', { canak: null }, { players: 4, canak: 0, stack2: 1, turn: 15 }],
  ['returns the defaults if given a list', 'tavla', [3], { target: 5, turn: 30 }],
  ['returns none for 101 Okey', 'okey101', { players: 3 }, {}],
] as const)('normalizeOptions %s', (_rule, key, given, options) => {
  expect(normalizeOptions(key, given)).toEqual(options);
});

test('a table has the number of seats in its options, or that of its game if it has no such option', () => {
  expect(seatCount('gece', { players: 6 })).toBe(6);
  expect(seatCount('gece', {})).toBe(10);
  // Pişti has no option that sets seats, so `players` is ignored and the game's own 2 seats count.
  expect(seatCount('pisti', { players: 4 })).toBe(2);
});

test("the service's configuration decides which games can be played", () => {
  // 'maybe' isn't a state, so Pişti falls back to 'soon', while the valid 'on' replaces Renk
  // Atak's default.
  const settings = gameStateSettings({ games: ['okey101', 'okey'], gameStates: { renk: 'on', pisti: 'maybe' } });
  expect(playableGames(settings)).toEqual(['okey101', 'okey', 'renk']);
  expect(settings.game_state_pisti).toBe('soon');

  // Without a configuration, classic Okey is hidden. If the settings don't contain its state, it counts as playable.
  const none = gameStateSettings(null);
  expect(visibleGames(none)).toEqual(GAME_KEYS.filter((key) => key !== 'okey'));
  expect([gameStateOf({}, 'okey'), gameStateOf(undefined, 'tavla')]).toEqual(['on', 'soon']);
});

test.each([
  [1, 'tek', 20],
  ['1', 'tek', 20],
  [1.9, 'tek', 20],
  [2, 'puan', 3],
  [10.7, 'puan', 10],
  [55, 'puan', 40],
  [0, 'puan', 20],
  [-5, 'puan', 20],
  [undefined, 'puan', 20],
  ['yirmi', 'puan', 20],
])('reads the format and starting score of a classic Okey table with %j rounds', (rounds, format, start) => {
  expect([okeyFormatOf(rounds), okeyStartOf(rounds)]).toEqual([format, start]);
  // Encoding and reading again must change nothing. 55 is limited to 40, is written as 40 and
  // reads back as 40. A single hand is written as 1, which no limited score can equal, because
  // those start at 3.
  const back = okeyTableRounds(okeyFormatOf(rounds), okeyStartOf(rounds));
  expect([okeyFormatOf(back), okeyStartOf(back)]).toEqual([format, start]);
});
