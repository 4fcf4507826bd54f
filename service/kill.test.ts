/*
 * Starts the service as a child process, lets several activities send it requests at once, ends it
 * with SIGKILL and then reads its data file directly to compare balances, seats and messages with
 * what the clients were told. The same data file serves all rounds, so each restart continues from
 * what the kill left behind. Requests that got no response stay marked in maps and are sent again
 * under the same key, which shows whether repeats are counted twice. The flag `isUp` starts and
 * ends the activity loops.
 */
import { type ChildProcess, execFile } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import WebSocket from 'ws';
import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import { CHAT_AND_LEAVE_FEES } from './config';
import { freshState } from './state';
import { StateFile } from './stateFile';
import type { TestResponse } from './testing';

// Players constantly buy, write, sign in and play, while the service is killed again and again.

const WELCOME_CHIPS = 100_000;
const STAKE = 1000;
const PACK = { productId: 'pavra.chips.p1', chips: 1_000_000 };
/**
 * Port 0 lets the system pick a free port, so the address has to be read from the output. The text
 * is split at spaces, so no value may contain one.
 */
const SETTINGS =
  '--port 0 --residents 0 --accounts-per-hour 100000 --countdown-ms 20 --gather-ms 20 --turn-ms 1 --bot-ms 1 --pause-ms 1';

const folder = mkdtempSync(join(tmpdir(), 'kill-'));
afterAll(() => rmSync(folder, { recursive: true }));
const dataFile = join(folder, 'state.json');

let service: ChildProcess;
let address = '';
let isUp = false;

async function startService() {
  const args = ['--import', 'tsx', 'service/main.ts', '--data-file', dataFile, ...SETTINGS.split(' ')];
  service = execFile(process.execPath, args, { cwd: join(__dirname, '..') });
  address = await new Promise((resolve, reject) => {
    service.stdout!.on('data', (text: string) => resolve(text.split(': ')[1].trim()));
    service.stderr!.on('data', reject);
  });
  isUp = true;
}

async function killService() {
  // Cleared before the kill, so that no loop begins another round against a dying process.
  isUp = false;
  // Listens before the signal is sent, so the exit can't be missed.
  const ended = new Promise((done) => service.once('exit', done));
  // A process can't catch SIGKILL, so it gets no chance to save on its way out.
  service.kill('SIGKILL');
  await ended;
}

/** Returns null if the service was killed before it responded. */
async function ask(method: string, path: string, token = '', body?: object): Promise<TestResponse | null> {
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
  try {
    const answer = await fetch(`${address}/v1${path}`, {
      method,
      headers,
      ...(body && { body: JSON.stringify(body) }),
    });
    // A refusal with an error status is still a response; only a broken connection or an
    // unreadable body leads to null.
    return { status: answer.status, ...(await answer.json()) };
  } catch {
    return null;
  }
}

interface Guest {
  id: string;
  token: string;
  /** The prize that the service has reported for the wheel. */
  prize?: number;
}

async function newGuest(): Promise<Guest | null> {
  const answer = await ask('POST', '/auth/guest', '', {});
  return answer && { id: answer.user.id, token: answer.tokens.access_token };
}

/** By purchase token: whether the service has responded. */
const purchases = new Map<string, boolean>();

async function buy({ id, token }: Guest) {
  // Purchases run one after another, so at most one token is unanswered. After a kill it's used
  // again, and the service may or may not have stored it already.
  const unanswered = [...purchases].find(([, answered]) => !answered)?.[0];
  const purchaseToken = unanswered ?? `local-purchase:${PACK.productId}:${id}:${purchases.size}`;
  purchases.set(purchaseToken, false);
  const answer = await ask('POST', '/shop/purchase', token, { productId: PACK.productId, purchaseToken });
  if (answer) purchases.set(purchaseToken, true);
}

/** Signs in a member, because guests can't write private messages to other players. */
async function newMember(): Promise<Guest> {
  const { user, tokens } = (await ask('POST', '/auth/google', '', { idToken: 'local-google:elif@ornek.test' }))!;
  const answers = { birthDate: '1990-05-10', adult: true, terms: true, deviceId: 'inst_0123456789abcdef' };
  await ask('POST', '/me/compliance', tokens.access_token, answers);
  return { id: user.id, token: tokens.access_token };
}

/** By the `clientId` of a message: whether the service has responded. */
const written = new Map<string, boolean>();

async function write({ token }: Guest, chatId: string) {
  // Setting an existing key again keeps its place in the map, so the keys stay in the order of
  // writing even after a repeat.
  const unanswered = [...written].find(([, answered]) => !answered)?.[0];
  const clientId = unanswered ?? `line-${written.size}`;
  written.set(clientId, false);
  const answer = await ask('POST', `/chats/${chatId}/messages`, token, { type: 'text', text: 'Selam', clientId });
  if (answer) written.set(clientId, true);
}

/**
 * Reports a win at the player's table with bots, and leaves the table if the win counts. Opens a table first if there
 * is none.
 */
async function winAlone({ token }: Guest) {
  const opened = await ask('POST', '/tables', token, { stake: STAKE, bots: true });
  // If the player already sits at a table, the error is expected to carry that table's id after a
  // colon.
  const tableId = opened?.table?.id ?? opened?.error?.split(':')[1];
  const answer = await ask('POST', '/games/result', token, { tableId, result: 'win' });
  if (answer?.ok) await ask('POST', `/tables/${tableId}/leave`, token, { abandon: false });
}

/**
 * Starts a match on the service, unless one is already running. The clock makes the moves for both players, and only
 * one of them is connected.
 */
async function playTogether(pair: Guest[], tableId: string, socket: WebSocket) {
  for (const { token } of pair) await ask('POST', `/tables/${tableId}/ready`, token, { ready: true });
  if (socket.readyState === WebSocket.OPEN) socket.send(JSON.stringify({ type: 'og_join', tableId }));
}

const guests: Guest[] = [];

test('after a kill at any moment, all balances, seats and pots are consistent', async () => {
  await startService();
  const [solo, ...pair] = (await Promise.all([newGuest(), newGuest(), newGuest()])) as Guest[];
  const buyer = await newMember();
  const { thread } = (await ask('POST', '/chats', buyer.token, { userId: solo.id }))!;
  const { table } = (await ask('POST', '/tables', pair[0].token, { stake: STAKE, gameType: 'pisti' }))!;
  await ask('POST', `/tables/${table.id}/join`, pair[1].token, { games: ['pisti'] });

  const seen = { wins: 0, matches: 0, purchases: 0 };
  for (const ms of [150, 400, 700, 1000, 3000]) {
    const socket = new WebSocket(`${address.replace('http', 'ws')}/ws/og`);
    // Without a listener, the error event of a broken connection would be thrown and end the test.
    socket.on('error', () => undefined);
    socket.on('open', () => {
      socket.send(JSON.stringify({ type: 'og_hello', token: pair[0].token }));
      socket.send(JSON.stringify({ type: 'og_join', tableId: table.id }));
    });
    const activities = [
      async () => {
        await buy(buyer);
        await write(buyer, thread.id);
      },
      () => winAlone(solo),
      () => playTogether(pair, table.id, socket),
      async () => {
        const guest = await newGuest();
        if (!guest) return;
        // Noted before the spin, so a guest whose spin is cut off by the kill is checked too.
        guests.push(guest);
        guest.prize = (await ask('POST', '/wheel/spin', guest.token))?.prizeChips;
      },
    ].map(async (act) => {
      while (isUp) await act();
    });
    await new Promise((done) => setTimeout(done, ms));
    await killService();
    // Waits for the loops to end. One still running at the restart would see `isUp` true again and
    // go on beside the new loops.
    await Promise.all(activities);

    const { accounts, receipts, tables, sessions, threads } = new StateFile(dataFile, freshState).state;
    const chipsOf = ({ id }: Guest) => accounts.get(id)!.chips;
    const { messages } = threads.get(thread.id)!;
    expect(chipsOf(buyer)).toBe(
      WELCOME_CHIPS + PACK.chips * receipts.size - CHAT_AND_LEAVE_FEES.message * messages.length,
    );
    // The stored messages must be the first ones written, without gaps or doubles. If line-2 is
    // unanswered after line-0 and line-1, two or three may be stored.
    const storedIds = messages.map(({ clientId }) => clientId);
    expect(storedIds).toEqual([...written.keys()].slice(0, storedIds.length));
    expect(storedIds.length).toBeGreaterThanOrEqual([...written.values()].filter(Boolean).length);
    expect(receipts.size).toBeGreaterThanOrEqual([...purchases.values()].filter(Boolean).length);

    const soloTables = [...tables.values()].filter(({ seats }) => seats.some(({ playerId }) => playerId === solo.id));
    expect(soloTables.length).toBeLessThanOrEqual(1);
    // The stake is missing from the balance only while a match runs that the player hasn't
    // reported. With two wins and such a match, 100,000 + 6,000 - 1,000 = 105,000 chips.
    const isPlaying = soloTables.some(({ play, reports }) => play && !(solo.id in reports));
    const { wins } = accounts.get(solo.id)!;
    expect(chipsOf(solo)).toBe(WELCOME_CHIPS + wins * 3 * STAKE - (isPlaying ? STAKE : 0));

    const { play, match, seats } = tables.get(table.id)!;
    expect(seats.map(({ playerId }) => playerId)).toEqual(pair.map(({ id }) => id));
    // A settled match only moves chips between the two, so their sum is 200,000 again; during a
    // match it's 198,000.
    expect(chipsOf(pair[0]) + chipsOf(pair[1])).toBe(2 * WELCOME_CHIPS - (play && !match?.settled ? 2 * STAKE : 0));

    const signedIn = new Set([...sessions.values()].map(({ playerId }) => playerId));
    expect(guests.filter(({ id }) => !accounts.has(id) || !signedIn.has(id))).toEqual([]);
    for (const guest of guests) {
      const { wheelOn, wheelIndex } = accounts.get(guest.id)!;
      const prize = wheelOn ? CONTENT_DEFAULTS.wheel.slices[wheelIndex].chips : 0;
      // A reported prize must be the stored one. If the response was lost, the spin and its chips
      // must be stored together or not at all.
      expect([chipsOf(guest), guest.prize ?? prize]).toEqual([WELCOME_CHIPS + prize, prize]);
    }

    Object.assign(seen, { wins, matches: accounts.get(pair[0].id)!.gamesPlayed, purchases: receipts.size });
    await startService();
  }
  await killService();
  // Balances would also agree if nothing had ever happened, so at least one win, match and
  // purchase must have gone through.
  expect(Math.min(...Object.values(seen))).toBeGreaterThan(0);
}, 90_000);
