/*
 * Checks what leaving a table changes at once in the store and what follows in the background.
 * leaveGame clears the game synchronously; the leave request comes next, and then, with an access
 * token, a short-lived socket announces the leave. MainSocket logs each text sent and its closing
 * in notices, so the tests can compare the exact order.
 */
import { type FakeAnswer, fakeService, type SentRequest } from '../../../core/fakeService';
import { setTokens } from '../../../core/http';
import { useAppStore } from '../../../core/store';
import { killApp, sitDown } from './testTable';

const app = () => useAppStore.getState();
const realSocket = globalThis.WebSocket;
const realFetch = globalThis.fetch;

let notices: string[];
let accepts: boolean;

class MainSocket {
  /**
   * announceLeave compares readyState with WebSocket.OPEN, and this class replaces the global one.
   * Without the constant, no message would be sent.
   */
  static OPEN = 1;
  readyState = 1;
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  constructor(readonly url: string) {
    // The delay matters because onopen is assigned only after the constructor has returned.
    setTimeout(() => this.onopen?.(), 10);
  }
  send(text: string) {
    notices.push(text);
    if (accepts && text.includes('"auth"')) this.onmessage?.({ data: '{"type":"auth_ok"}' });
  }
  close() {
    this.readyState = 3;
    notices.push('closed');
  }
}

const leaveWith = (answer: FakeAnswer): SentRequest[] => fakeService({ 'POST /v1/tables/12/leave': answer });

beforeEach(() => {
  jest.useFakeTimers();
  globalThis.WebSocket = MainSocket as unknown as typeof WebSocket;
  notices = [];
  accepts = true;
  setTokens({ access_token: 'a' });
});

afterEach(() => {
  killApp();
  setTokens(null);
  jest.useRealTimers();
  globalThis.WebSocket = realSocket;
  globalThis.fetch = realFetch;
});

test('tells the service and the people at the table, and takes the balance that comes back', async () => {
  const sent = leaveWith({ json: { chips: 4600 } });
  sitDown({ id: '12' });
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

test('a purchase made meanwhile is not undone by the balance from before', async () => {
  leaveWith({ json: { chips: 4600 } });
  sitDown({ id: '12' });
  app().leaveGame();
  app().applyPurchaseBalance(90_000);
  await jest.advanceTimersByTimeAsync(1000);
  // tellService notes storeGuards.balance before its request and drops the returned 4600 if that
  // counter has changed when the answer arrives.
  expect(app().user.chips).toBe(90_000);
});

test('a main socket that never answers is closed after four seconds', async () => {
  leaveWith('offline');
  accepts = false;
  sitDown({ id: '12' });
  app().leaveGame();
  await jest.advanceTimersByTimeAsync(3990);
  // Only the auth message is out: join_table waits for auth_ok, and the socket stays open until
  // the 4000 ms timer closes it.
  expect(notices).toHaveLength(1);
  await jest.advanceTimersByTimeAsync(20);
  expect(notices).toEqual(['{"type":"auth","token":"a"}', 'closed']);
});

// The last column is the number of leave requests. A signed-out player still sends one, but
// without a token no socket is opened.
test.each([
  ['a table that only the phone knows', 't-new-1', 'a', 0],
  ['a signed-out player', '12', null, 1],
])('%s needs no notice', async (_who, id, token, requests) => {
  setTokens(token ? { access_token: token } : null);
  const sent = leaveWith('offline');
  sitDown({ id });
  app().leaveGame();
  await jest.advanceTimersByTimeAsync(1000);
  expect(sent).toHaveLength(requests);
  expect(notices).toEqual([]);
});
