/*
 * Drives leaving a table through the app store, with the service's answers and the main socket
 * faked. The tests seat the player, call `leaveGame` and move the fake clock on, so that the
 * request and the socket's messages get through. What the socket sends, and its closing, land in
 * `notices` in order, while `accepts` decides whether it answers the sign-in.
 */
import { fakeSignIn, fakeTable } from '../../service/fakePlayer';
import { type FakeAnswer, installFakeService, type SentServiceRequest } from '../../service/fakeService';
import { setTokens } from '../../service/http';
import { useAppStore } from '../../store';

jest.mock('../../../platform/secretStore');

const app = () => useAppStore.getState();
/**
 * Reads the user when called, so it has to come after the sign-in. The bots are copies of the
 * player under other ids, which is enough because leaving removes a seat by its id.
 */
const sitDown = (id: string) => {
  const others = ['bot-1', 'bot-2', 'bot-3'].map((bot) => ({ ...app().user, id: bot }));
  app().restoreLobby(fakeTable({ id, players: [app().user, ...others] }));
};
const realSocket = globalThis.WebSocket;
const realFetch = globalThis.fetch;

let notices: string[];
let accepts: boolean;

class MainSocket {
  static OPEN = 1;
  readyState = 1;
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  constructor(readonly url: string) {
    setTimeout(() => this.onopen?.(), 10);
  }
  send(text: string) {
    // Recorded before the answer, because `onmessage` runs within this call and may send the next
    // message at once. The other way round, join_table could be listed ahead of auth.
    notices.push(text);
    if (accepts && text.includes('"auth"')) this.onmessage?.({ data: '{"type":"auth_ok"}' });
  }
  close() {
    this.readyState = 3;
    notices.push('closed');
  }
}

const leaveWith = (answer: FakeAnswer): SentServiceRequest[] =>
  installFakeService({ 'POST /v1/tables/12/leave': answer });

beforeEach(() => {
  jest.useFakeTimers();
  globalThis.WebSocket = MainSocket as unknown as typeof WebSocket;
  notices = [];
  accepts = true;
  fakeSignIn({ id: 'ben' });
  setTokens({ access_token: 'a' });
});

afterEach(() => {
  setTokens(null);
  jest.useRealTimers();
  globalThis.WebSocket = realSocket;
  globalThis.fetch = realFetch;
});

test('notifies the service and the people at the table, and applies the new balance', async () => {
  const sent = leaveWith({ json: { chips: 4600 } });
  sitDown('12');
  app().leaveGame();
  expect(app()).toMatchObject({ game: null, lobbyTable: null, lobbyReady: {} });
  expect(app().tables).toMatchObject([{ id: '12', status: 'waiting' }]);
  expect(app().tables[0].players.map(({ id }) => id)).toEqual(['bot-1', 'bot-2', 'bot-3']);
  await jest.advanceTimersByTimeAsync(1000);
  expect(sent).toMatchObject([{ call: 'POST /v1/tables/12/leave', body: { abandon: false } }]);
  expect(app().user.chips).toBe(4600);
  expect(notices).toEqual([
    '{"type":"auth","token":"a"}',
    '{"type":"join_table","tableId":"12"}',
    '{"type":"leave_table"}',
    'closed',
  ]);
});

// The table carries match id 7 in each row, so the status and `begunElsewhere` alone decide
// whether 7 or 0 goes out.
test.each([
  ['sends no match id when leaving a lobby', 'full', false, 0],
  ['sends the match id when leaving on the way back to a match, as the player has seen the tiles', 'playing', false, 7],
  ['sends no match id when leaving on the way back to a match on another phone', 'playing', true, 0],
] as const)('%s', async (_what, status, begunElsewhere, playId) => {
  const sent = leaveWith({ json: { chips: 4600 } });
  app().restoreLobby(fakeTable({ id: '12', status, begunElsewhere, playId: 7, players: [app().user] }));
  app().leaveGame();
  await jest.advanceTimersByTimeAsync(1000);
  expect(sent[0]).toMatchObject({ body: { playId } });
});

// The leave answer takes 100 ms and the purchase lands at 50 ms, so the 4,600 arrives last
// although it is the older balance.
test("an older balance doesn't undo a purchase", async () => {
  leaveWith({ json: { chips: 4600 }, afterMs: 100 });
  sitDown('12');
  app().leaveGame();
  await jest.advanceTimersByTimeAsync(50);
  app().applyPurchaseBalance(90_000);
  await jest.advanceTimersByTimeAsync(1000);
  expect(app().user.chips).toBe(90_000);
});

test('counts a match that the player leaves before its result has arrived', async () => {
  const record = { id: 'ben', chips: 12_000, gamesPlayed: 8, wins: 3 };
  installFakeService({
    'POST /v1/tables/12/leave': { json: { chips: 12_000 } },
    'GET /v1/me': { json: { user: record } },
  });
  sitDown('12');
  // Leaving an online match at its results also reloads the player's record once the leave has
  // settled. The leave answer holds just the chips, so the 8 games and 3 wins have to come from
  // GET /v1/me.
  useAppStore.setState(({ game }) => ({
    game: game && { ...game, gameType: 'pisti', online: true, phase: 'finished', matchOver: true },
  }));
  app().leaveGame();
  await jest.advanceTimersByTimeAsync(1000);
  expect(app().user).toMatchObject(record);
});

test("closes a main socket that doesn't respond after four seconds", async () => {
  leaveWith({ json: { chips: 4600 } });
  accepts = false;
  sitDown('12');
  app().leaveGame();
  // The socket opens at 10 ms and sends its sign-in. Without an auth_ok neither join_table nor
  // leave_table follows, and the closing falls between 3,990 and 4,010 ms.
  await jest.advanceTimersByTimeAsync(3990);
  expect(notices).toHaveLength(1);
  await jest.advanceTimersByTimeAsync(20);
  expect(notices).toEqual(['{"type":"auth","token":"a"}', 'closed']);
});

// The prefix t-new- makes `isServerTable` false, so `leaveGame` skips `leaveSeat`.
test('notifies nobody when leaving a table that only the phone knows', async () => {
  const sent = leaveWith('offline');
  sitDown('t-new-1');
  app().leaveGame();
  await jest.advanceTimersByTimeAsync(1000);
  expect([...sent, ...notices]).toEqual([]);
});
