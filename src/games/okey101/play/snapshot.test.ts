import { plainStore } from '../../../platform/plainStore';
import { seededRng } from '../../random';
import { dealHand } from './deal';
import type { GameRecord } from './record';
import { clearGameSnapshot, readGameSnapshot, savedGameKey, writeGameSnapshot } from './snapshot';
import { person } from './testTable';

const DAY = 24 * 60 * 60 * 1000;
const NOW = 50 * DAY;

function deal(): GameRecord {
  const seats = ['ben', 'bot-1', 'bot-2', 'bot-3'].map((id) => ({ user: person(id), score: 0, isBot: id !== 'ben' }));
  return { ...dealHand(seats, 2, seededRng(4)), tableId: '12', round: 1, maxRounds: 3, stake: 100, mode: 'TEK' };
}

const game = deal();
const store = (changes: object) =>
  plainStore.set(savedGameKey('ben'), JSON.stringify({ version: 1, savedAt: NOW, userId: 'ben', game, ...changes }));

beforeEach(() => jest.useFakeTimers({ now: NOW }));
afterEach(() => jest.useRealTimers());

test.each([
  ['from a minute less than a day ago', { savedAt: NOW - DAY + 60_000 }],
  ['on a phone whose clock has begun anew', { savedAt: NOW + 5000 * DAY }],
  ['of a table of the service, whatever the date', { savedAt: NOW - 9 * DAY }],
  ['of a finished hand', { game: { ...game, phase: 'finished', matchOver: false } }],
])('offers a game %s', async (_which, changes) => {
  await store(changes);
  expect(await readGameSnapshot('ben')).toMatchObject({ userId: 'ben' });
});

const [first, second] = game.stock;
test.each([
  ['a day old, of a table that no service knows', { savedAt: NOW - DAY, game: { ...game, tableId: 't-new-1' } }],
  ['of another version', { version: 2 }],
  ['without its time', { savedAt: undefined }],
  ['of a match that is over', { game: { ...game, phase: 'finished', matchOver: true } }],
  ['that lost a tile', { game: { ...game, stock: game.stock.slice(1) } }],
  ['that holds a tile twice', { game: { ...game, stock: [second, ...game.stock.slice(1)] } }],
  ['with two tiles of one id', { game: { ...game, stock: [{ ...first, id: second.id }, ...game.stock.slice(1)] } }],
  ['with a rack that is none', { game: { ...game, players: game.players.map((seat) => ({ ...seat, rack: 7 })) } }],
  ['without players', { game: { ...game, players: [null, null, null, null] } }],
  ['that is none', { game: null }],
])('removes a game %s', async (_which, changes) => {
  await store(changes);
  expect(await readGameSnapshot('ben')).toBeNull();
  expect(await plainStore.get(savedGameKey('ben'))).toBeNull();
});

test('each player of the phone has a match of their own', async () => {
  await writeGameSnapshot('ada', game);
  expect(await readGameSnapshot('ben')).toBeNull();
  await writeGameSnapshot('ben', { ...game, tableId: '13' });
  expect((await readGameSnapshot('ada'))?.game.tableId).toBe('12');
});

test('a match that an earlier version kept for the whole phone is still there for its player, until it ends', async () => {
  await clearGameSnapshot('ben');
  await plainStore.set('okey_saved_game_v1', JSON.stringify({ version: 1, savedAt: NOW, userId: 'ben', game }));
  await clearGameSnapshot('can');
  expect(await readGameSnapshot('can')).toBeNull();
  // The start of the app looks in two places at once.
  const found = await Promise.all([readGameSnapshot('ben'), readGameSnapshot('ben')]);
  expect(found.map((saved) => saved?.game)).toEqual([game, game]);
  await clearGameSnapshot('ben');
  expect(await readGameSnapshot('ben')).toBeNull();
});

test('a game that does not add up never takes the place of a good one', async () => {
  await writeGameSnapshot('ben', game);
  await writeGameSnapshot('ben', { ...game, round: 2, discard: [first] });
  expect((await readGameSnapshot('ben'))?.game).toEqual(game);
});
