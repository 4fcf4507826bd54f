/*
 * Runs `acceptTableInvite` against a fake service and the real store, and checks which screens
 * open, which dialogs appear and which requests go out. Dialogs and navigation are spies that only
 * record their calls, and the helpers below read those records or press a recorded button. Before
 * each test the records are cleared and a player with 5000 chips signs in.
 */
import { AppAlert } from '../../core/alert';
import { navigationRef } from '../../core/navigation';
import { fakeSignIn, fakeTable } from '../../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import { acceptTableInvite } from './tableInvite';

jest.mock('../../platform/secretStore');
// No navigator is mounted in these tests, so the reference has to pretend that it is ready.
jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
jest.spyOn(navigationRef, 'getRootState').mockReturnValue(undefined as never);
const navigate = jest.spyOn(navigationRef, 'navigate').mockImplementation(() => {});
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});

const state = () => useAppStore.getState();
const openedRoutes = () => navigate.mock.calls.map(([route]) => route);
const alertTitles = () => alerts.mock.calls.map(([title]) => title);
/**
 * Presses the button of the first dialog that moves the player to the other table. Does nothing if
 * there is no such button, so wait for the dialog first.
 */
const changeTables = () => alerts.mock.calls[0][2]?.find(({ text }) => text === 'Masaya geç')?.onPress?.();
/**
 * Puts the player in a game whose `phase` tells a lobby from a match. Its table is neither the
 * invited one nor the current lobby's.
 */
const inGame = (phase: string) => ({ game: { phase, tableId: 't0', players: [] } as never });

/**
 * The answer for an open table where someone else sits. `changes` overrides its fields, e.g. the
 * stake or the status.
 */
const record = (changes: object = {}) => ({
  json: { table: { id: 't1', status: 'waiting', players: [{ user: { id: 'u9' } }], ...changes } },
});
const GET = 'GET /v1/tables/t1';
const JOIN = 'POST /v1/tables/t1/join';

beforeEach(() => {
  alerts.mockClear();
  navigate.mockClear();
  fakeSignIn({ id: 'u1', chips: 5000 });
});

test('an invitation seats the player', async () => {
  installFakeService({ [GET]: record(), [JOIN]: {} });
  await acceptTableInvite('t1');
  expect(openedRoutes()).toEqual(['Lobby']);
});

test("an invitation to the player's own table opens its lobby without a request", async () => {
  // No answers are needed, as the invited table is already the current lobby. A request would show
  // up in `sent`.
  const sent = installFakeService({});
  useAppStore.setState({ lobbyTable: fakeTable({ id: 't1' }) });
  await acceptTableInvite('t1');
  expect(openedRoutes()).toEqual(['Lobby']);
  expect(sent).toEqual([]);
});

// A 404 is a refusal by the service, while no answer at all counts as a lost connection, so the
// two get different texts. The stake of 9000 exceeds the player's 5000 chips, and JOIN has no
// answer in that row: the dialog must come before the seat is requested.
test.each<[string, Record<string, FakeAnswer>, string, string]>([
  [
    'the table has closed',
    { [GET]: record({ status: 'finished' }) },
    'Masa kapandı',
    'Davet edildiğin masa artık açık değil.',
  ],
  [
    'the table no longer exists',
    { [GET]: { status: 404, json: { error: 'not_found' } } },
    'Masa bulunamadı',
    'Davet edildiğin masa artık açık değil.',
  ],
  ['the service is unreachable', {}, 'Masaya katılamadın', 'Bağlantını kontrol edip tekrar dene.'],
  [
    'the stake is too high',
    { [GET]: record({ stake: 9000 }) },
    'Çip yetmiyor',
    'Çipin bu masa ücreti için yetmiyor.\nBugünkü 10.000 çiplik ödülün hazır.',
  ],
  [
    'the table needs a password',
    { [GET]: record(), [JOIN]: { status: 403, json: { error: 'wrong_password' } } },
    'Masaya katılamadın',
    'Bu masaya şifreyle girilir.',
  ],
  [
    'the player sits at another table',
    { [GET]: record(), [JOIN]: { status: 409, json: { error: 'already_seated:t7' } } },
    'Zaten açık bir masan var',
    'Daha önce oturduğun bir masa hâlâ açık. Aynı anda tek masada oturabilirsin.',
  ],
])('an invitation shows a single dialog if %s', async (_name, answers, title, text) => {
  const sent = installFakeService(answers);
  const first = acceptTableInvite('t1');
  // Waits until the first attempt has sent its request. Only then does the second call find that
  // attempt under way and return at once; started earlier, it could miss it.
  while (sent.length === 0) await null;
  await acceptTableInvite('t1');
  await first;
  expect(alerts.mock.calls.map(([heading, message]) => [heading, message])).toEqual([[title, text]]);
});

test('an invitation shows no message over a match that began while the table was loading', async () => {
  // A finished table would normally bring up 'Masa kapandı'. The delay of 20 ms leaves room for
  // the match to begin before the answer arrives.
  const sent = installFakeService({ [GET]: { ...record({ status: 'finished' }), afterMs: 20 } });
  useAppStore.setState({ lobbyTable: fakeTable({ id: 't5' }), ...inGame('lobby') });
  const accepted = acceptTableInvite('t1');
  while (sent.length === 0) await null;
  // From here on the invitation is no longer wanted, because the phase counts as a match.
  useAppStore.setState({ lobbyTable: null, ...inGame('playing') });
  await accepted;
  expect(alertTitles()).toEqual([]);
  expect(state().game?.phase).toBe('playing');
});

test('an invitation moves the player from one lobby to another', async () => {
  const sent = installFakeService({
    'POST /v1/tables/t5/leave': { json: { chips: 1000 } },
    [GET]: record(),
    [JOIN]: {},
  });
  useAppStore.setState({ lobbyTable: fakeTable({ id: 't5' }), ...inGame('lobby') });
  const accepted = acceptTableInvite('t1');
  // The move waits for the player's decision, so `accepted` can be awaited only after the button
  // has been pressed.
  while (alertTitles().length === 0) await new Promise((resolve) => setTimeout(resolve));
  changeTables();
  await accepted;
  // The order matters: the player gives up the seat at t5 only after the invited table has been
  // loaded, and joins only after leaving.
  expect(sent.map(({ call }) => call)).toEqual([GET, 'POST /v1/tables/t5/leave', JOIN]);
  expect(state().lobbyTable?.id).toBe('t1');
});
