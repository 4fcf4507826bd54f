/*
 * Checks which saved games can be loaded again, which are deleted, and whose they are. Most tests
 * start from one complete deal, change a single detail of the save and read it back through
 * `readGameSnapshot`. The clock is fixed, so a save's age is exact, and storage is emptied before
 * each test.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { unencryptedStore } from '../../../platform/unencryptedStore';
import { seededRng } from '../../random';
import { dealHand } from './deal';
import type { GameRecord } from './record';
import { clearGameSnapshot, readGameSnapshot, savedGameKey, writeGameSnapshot } from './snapshot';
import { createTestUser } from './testTable';

const DAY = 24 * 60 * 60 * 1000;
const NOW = 50 * DAY;

/**
 * The seeded generator deals the same tiles in every run. The complete deal passes
 * `tilesConserved`, so a rejected save fails because of its change alone.
 */
function deal(): GameRecord {
  const seats = ['ben', 'bot-1', 'bot-2', 'bot-3'].map((id) => ({
    user: createTestUser(id),
    score: 0,
    isBot: id !== 'ben',
  }));
  return { ...dealHand(seats, 2, seededRng(4)), tableId: '12', round: 1, maxRounds: 3, stake: 100, mode: 'TEK' };
}

const game = deal();
/**
 * Writes straight to storage, because `writeGameSnapshot` would ignore the invalid games.
 * `changes` comes last and so overrides the valid fields. A field set to `undefined` is missing
 * from the JSON.
 */
const store = (changes: object) =>
  unencryptedStore.set(
    savedGameKey('ben'),
    JSON.stringify({ version: 1, savedAt: NOW, userId: 'ben', game, ...changes }),
  );

beforeEach(async () => {
  jest.useFakeTimers({ now: NOW });
  await AsyncStorage.clear();
});
afterEach(() => jest.useRealTimers());

// Table `12` counts as a table of the service, so its save loads even when it's nine days old. A
// finished hand is only a break between rounds while `matchOver` is false.
test.each([
  ['that is a minute less than a day old', { savedAt: NOW - DAY + 60_000 }],
  ["with a date in the future, as after a reset of the phone's clock", { savedAt: NOW + 5000 * DAY }],
  ['of a table of the service, whatever its date', { savedAt: NOW - 9 * DAY }],
  ['whose current hand is finished', { game: { ...game, phase: 'finished', matchOver: false } }],
])('loads a saved game %s', async (_which, changes) => {
  await store(changes);
  expect(await readGameSnapshot('ben')).toMatchObject({ userId: 'ben' });
});

const [first, second] = game.stock;
// An age of exactly one day is already too old. The duplicate replaces the first stock tile, so
// there are still 106 tiles but only 105 different ids. With the shared id, all faces still occur
// twice, so only the check of the ids catches it.
test.each([
  [
    'that is a day old, from a table that no service knows',
    { savedAt: NOW - DAY, game: { ...game, tableId: 't-new-1' } },
  ],
  ['from another version', { version: 2 }],
  ['without a date', { savedAt: undefined }],
  ['whose match is over', { game: { ...game, phase: 'finished', matchOver: true } }],
  ['with a missing tile', { game: { ...game, stock: game.stock.slice(1) } }],
  ['with a duplicate tile', { game: { ...game, stock: [second, ...game.stock.slice(1)] } }],
  [
    'with two tiles that share an id',
    { game: { ...game, stock: [{ ...first, id: second.id }, ...game.stock.slice(1)] } },
  ],
  ['with invalid racks', { game: { ...game, players: game.players.map((seat) => ({ ...seat, rack: 7 })) } }],
  ['without players', { game: { ...game, players: [null, null, null, null] } }],
  ['without a match record', { game: null }],
])('removes a saved game %s', async (_which, changes) => {
  await store(changes);
  expect(await readGameSnapshot('ben')).toBeNull();
  // Reading is what deletes the save, so this check has to come after it.
  expect(await unencryptedStore.get(savedGameKey('ben'))).toBeNull();
});

test('saves a separate match for each player of the phone', async () => {
  await writeGameSnapshot('ada', game);
  expect(await readGameSnapshot('ben')).toBeNull();
  await writeGameSnapshot('ben', { ...game, tableId: '13' });
  expect((await readGameSnapshot('ada'))?.game.tableId).toBe('12');
});

test("loads a match stored under the phone's old shared key only for its own player, until it ends", async () => {
  await clearGameSnapshot('ben');
  await unencryptedStore.set('okey_saved_game_v1', JSON.stringify({ version: 1, savedAt: NOW, userId: 'ben', game }));
  // Clearing one player's save must leave the shared key alone, as it holds another player's
  // match. The same goes for the read below, since `ben` still has to find the match afterwards.
  await clearGameSnapshot('can');
  expect(await readGameSnapshot('can')).toBeNull();
  // When the app starts, two of its parts may read the save at the same time.
  const found = await Promise.all([readGameSnapshot('ben'), readGameSnapshot('ben')]);
  expect(found.map((saved) => saved?.game)).toEqual([game, game]);
  await clearGameSnapshot('ben');
  // After clearing, the match must not come back from the old key.
  expect(await readGameSnapshot('ben')).toBeNull();
});

test('never replaces a valid save with an invalid game', async () => {
  await writeGameSnapshot('ben', game);
  // `first` is still in the stock, so its id occurs twice and the write is ignored. If it were
  // saved, the round would be 2.
  await writeGameSnapshot('ben', { ...game, round: 2, discard: [first] });
  expect((await readGameSnapshot('ben'))?.game).toEqual(game);
});
