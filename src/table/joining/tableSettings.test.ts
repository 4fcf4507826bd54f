/*
 * Follows a table's settings from the owner's request through the service's answer to the store,
 * the lobby session and its feed. It also covers refusals, lost and late responses, the one-line
 * description and the resetting of options. The store and the session are shared by all tests, so
 * both are set up again before each one, with the player waiting in the lobby of t1.
 */
import { fakeSignIn, fakeTable } from '../../core/service/fakePlayer';
import { installFakeService } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import { mapTable } from '../../core/store/records';
import { lobbyLive, resetLobbySession, useLobbySession } from '../lobbySession';
import {
  applyTableSettings,
  saveTableSettings,
  settingsLine,
  settingsSig,
  type TableSettingsRequest,
  withTableOption,
} from './tableSettings';

jest.mock('../../platform/secretStore');

const SAVE = 'POST /v1/tables/t1/settings';
/**
 * Has more than any one game needs, so the tests can see what is left out.
 */
const request: TableSettingsRequest = {
  gameType: 'okey',
  stake: 5000,
  rounds: 20,
  mode: 'ESLI',
  name: 'Ege',
  isPrivate: false,
  password: 'gizli',
};
const game = { tableId: 't1', phase: 'lobby', stake: 0, players: [] };
/**
 * Differs from `request` on purpose: it is a pisti table, while the request asks for okey. This
 * shows that the app applies the service's answer and not what it sent.
 */
const saved = { id: 't1', name: 'Ege', gameType: 'pisti', stake: 5000, maxPlayers: 2, options: { target: 51 } };

beforeEach(() => {
  fakeSignIn({ id: 'u1' });
  const table = fakeTable({ id: 't1' });
  // The second table is there to show that saving leaves other tables in the list alone.
  useAppStore.setState({ lobbyTable: table, tables: [table, fakeTable({ id: 't2' })], game: game as never });
  // Saved changes reach the feed only if the session belongs to the same table.
  resetLobbySession('t1');
});

// Okey is always sent as 'TEK', even though the request says 'ESLI'. A password goes along only if
// the table is private and the password isn't empty. Pisti gets `options` even when none were
// chosen, and okey and okey101 get none.
test.each([
  [{}, { gameType: 'okey', stake: 5000, rounds: 20, mode: 'TEK', name: 'Ege', isPrivate: false }],
  [
    { gameType: 'okey101', isPrivate: true },
    { gameType: 'okey101', mode: 'ESLI', isPrivate: true, password: 'gizli' },
  ],
  [
    { gameType: 'pisti', isPrivate: true, password: '' },
    { gameType: 'pisti', options: {} },
  ],
] as const)('sends only the settings that belong to the game, with %j', async (changes, body) => {
  const sent = installFakeService({ [SAVE]: { json: { table: saved } } });
  await saveTableSettings({ ...request, ...changes });
  expect(sent[0].body).toMatchObject(body);
  // `toMatchObject` ignores extra fields, so these two have to be checked for absence separately.
  expect('password' in (sent[0].body as object)).toBe('password' in body);
  expect('options' in (sent[0].body as object)).toBe('options' in body);
});

test('applies saved settings everywhere, and announces them in the lobby once', async () => {
  installFakeService({ [SAVE]: { json: { table: saved } } });
  await expect(saveTableSettings(request)).resolves.toEqual({ ok: true });
  const { lobbyTable, tables, game: currentGame } = useAppStore.getState();
  // The service's answer has no `turn`; `mapTable` adds it.
  expect(lobbyTable).toMatchObject({ gameType: 'pisti', stake: 5000, options: { target: 51, turn: 15 } });
  expect(tables.map(({ stake }) => stake)).toEqual([5000, 0]);
  // The pot is the stake times the seats: 5000 × 2 = 10,000. It changes here because the game is
  // still in its lobby.
  expect(currentGame).toMatchObject({ gameType: 'pisti', tableName: 'Ege', pot: 10_000, maxRounds: 1 });
  // The table has to be mapped first, since the values that `mapTable` fills in are part of the
  // signature.
  expect(lobbyLive.settingsSig).toBe(settingsSig(mapTable(saved)));
  expect(useLobbySession.getState().feed).toMatchObject([
    { text: 'Masa ayarlarını değiştirdin: Pişti · 51 puan · 15 sn · 5K', avatarUrl: expect.stringContaining('/') },
  ]);
});

// After a failed request, the table is loaded and its signature compared with the earlier one. A
// stake of 5000 instead of 0 means that the change went through, so the result is a success. With
// equal signatures the original error counts.
test.each([
  ['have changed', saved, { ok: true }, 5000],
  ['are unchanged', fakeTable({ id: 't1' }), { ok: false, reason: 'error' }, 0],
])('if the response is lost, loads the table and finds that its settings %s', async (_what, table, result, stake) => {
  installFakeService({ [SAVE]: 'cut off', 'GET /v1/tables/t1': { json: { table } } });
  await expect(saveTableSettings(request)).resolves.toMatchObject(result);
  expect(useAppStore.getState().lobbyTable?.stake).toBe(stake);
});

test('a late response does not change the next lobby', async () => {
  installFakeService({ [SAVE]: { json: { table: saved }, afterMs: 10 } });
  // The table's id is read before the first `await`, so this request belongs to t1 even though the
  // lobby changes right below.
  const saving = saveTableSettings(request);
  resetLobbySession('t2');
  useAppStore.setState({ lobbyTable: fakeTable({ id: 't2' }) });
  await saving;
  // The session now belongs to t2, so neither its signature nor its feed may take anything from
  // the answer for t1.
  expect([lobbyLive.settingsSig, useLobbySession.getState().feed]).toEqual(['', []]);
  expect(useAppStore.getState().lobbyTable?.stake).toBe(0);
});

// A refusal is recognised by its code or by its whole text, so 'the table_locked again' is only a
// general error. For `players_chips` and `seats_locked`, the service's own sentence is shown, but
// the second has no reason of its own and becomes 'error'.
test.each([
  [{ code: 'forbidden', error: 'x' }, 'not_host', /yalnız masayı açan/],
  [{ error: 'table_locked' }, 'locked', /artık düzenlenemez/],
  [{ error: 'the table_locked again' }, 'error', /kaydedilemedi/],
  [{ code: 'players_chips', error: 'Can için fazla.' }, 'players_chips', /^Can için fazla\.$/],
  [{ code: 'seats_locked', error: 'Masada 3 kişi var.' }, 'error', /^Masada 3/],
  [{ error: 'insufficient_chips' }, 'chips', /çipin yetmiyor/],
  [{ error: 'password_min_4' }, 'password', /en az 4 karakter/],
])('the refusal %j means %s', async (json, reason, message) => {
  installFakeService({ [SAVE]: { status: 409, json } });
  await expect(saveTableSettings(request)).resolves.toEqual({
    ok: false,
    reason,
    message: expect.stringMatching(message),
  });
  // A refused change must not be announced.
  expect(useLobbySession.getState().feed).toEqual([]);
});

test('sends nothing without a lobby', async () => {
  const sent = installFakeService({});
  useAppStore.setState({ lobbyTable: null });
  await expect(saveTableSettings(request)).resolves.toMatchObject({ reason: 'error', message: 'Masa bulunamadı.' });
  expect(sent).toEqual([]);
});

// The lobby's table takes the new stake of 900, but players in a match have already begun with 0,
// so the game keeps it.
test('a match in play keeps the stake that it began with', () => {
  useAppStore.setState({ game: { ...game, phase: 'playing' } as never });
  applyTableSettings(fakeTable({ id: 't1', stake: 900 }));
  expect(useAppStore.getState()).toMatchObject({ lobbyTable: { stake: 900 }, game: { stake: 0 } });
});

// If the rounds are missing, `settingsLine` assumes 20 for okey and 1 for okey101, and a mode
// other than 'ESLI' reads as 'Tekli'.
test.each([
  [{ gameType: 'okey', stake: 5000 }, 'Okey · 5K · Puanlı · 20 puan'],
  [{ stake: 5000, mode: 'ESLI', rounds: 3 }, '101 Okey · 5K · 3 el · Eşli'],
  [{}, '101 Okey · 0 · 1 el · Tekli'],
] as const)('describes the table %j as "%s"', (table, line) =>
  expect(settingsLine(fakeTable({ id: 't1', ...table }))).toBe(line),
);

// Fewer players can make another choice invalid, which then returns to its default. In gece,
// `extended: 1` is reset at 6 players but still allowed at 8; in casus, 4 players are too few for
// 2 spies.
test.each([
  ['gece', { players: 8, extended: 1 }, 6, { players: 6, extended: 0 }],
  ['gece', { players: 10, extended: 1 }, 8, { players: 8, extended: 1 }],
  ['casus', { players: 6, spies: 2 }, 4, { players: 4, spies: 1 }],
] as const)('%s with %j keeps only valid options for %d players', (gameType, options, players, expected) => {
  expect(withTableOption(gameType, options, 'players', players)).toEqual(expected);
});
