/*
 * Plays random but repeatable evenings against a test service on a fake clock, checking tables and
 * chips along the way. `spend` drives a night: `act` picks a deed, `pass` moves the clock, and
 * `restart` reopens the service from the same folder. These three run their work through `during`,
 * which compares purses before and after and looks for faults at the tables. Deeds send requests
 * through `ask`, while the checks read the service's state. `end` must come last, because it
 * closes the service and deletes the folder.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { GAME_KEYS } from '../src/core/catalog';
import { seededRng } from '../src/games/random';
import { dateInTurkey } from './calendar';
import type { Table } from './state';
import { openTestService, type TestResponse, type TestService } from './testing';

/**
 * Number of random nights to simulate. Set NIGHTS=200 and NIGHT=1000 to run two hundred other nights, starting with
 * number 1000. A night that fails prints its last events.
 */
const NIGHT_COUNT = Number(process.env.NIGHTS ?? 3);
/**
 * The seeds count up from here, so the defaults play nights 1, 2 and 3. To repeat only night 1042,
 * set NIGHT=1042 and NIGHTS=1.
 */
const FIRST_SEED = Number(process.env.NIGHT ?? 1);
const ACTION_COUNT = 250;
const PLAYER_COUNT = 6;

const SECOND = 1000;
const HOUR = 3600 * SECOND;
/** Two hours before midnight in Turkey, on the evening before a leap day. */
const EVENING = Date.UTC(2028, 1, 28, 19);

interface Player {
  name: string;
  id: string;
  token: string;
  refreshToken: string;
  phone?: Awaited<ReturnType<TestService['connect']>>;
  /** Whether the player isn't using the phone. */
  isAway: boolean;
}

/** Players who sit down, play, leave, sleep and delete their accounts, while time passes and the service restarts. */
class Night {
  readonly story: string[] = [];
  private readonly random;
  private readonly folder = mkdtempSync(join(tmpdir(), 'night-'));
  /**
   * Each restart puts a new service here, so reach it through this field, and don't keep its
   * accounts or tables across a restart.
   */
  private hall!: TestService;
  private players: Player[] = [];
  private readonly claims = new Set<string>();
  /**
   * Counts replacements for deleted players too, so that no name comes back. `claims` relies on
   * this, because its entries identify a player by name.
   */
  private arrivals = 0;

  constructor(seed: number) {
    this.random = seededRng(seed);
  }

  private tell = (line: string) => void this.story.push(`${new Date().toISOString().slice(5, 19)}  ${line}`);
  private chance = (share: number) => this.random() < share;
  /**
   * Expects a list that isn't empty. A draw of 0.5 from six players gives index 3. Draws share one
   * generator, so an additional one changes the rest of the night for the same seed.
   */
  private pick = <One>(list: readonly One[]): One => list[Math.floor(this.random() * list.length)];
  private get state() {
    return this.hall.service.state;
  }
  private tableOf = ({ id }: Player) =>
    [...this.state.tables.values()].find(({ seats }) => seats.some(({ playerId }) => playerId === id));

  private async open() {
    const pace = { turnMs: 3 * SECOND, botMs: SECOND / 2, pauseMs: 2 * SECOND };
    this.hall = await openTestService({ dataFile: join(this.folder, 'state.json'), ...pace });
  }

  private async arrive() {
    this.arrivals += 1;
    const name = `o${this.arrivals}`;
    const { id, token, refreshToken } = await this.hall.member(name);
    this.players.push({ name, id, token, refreshToken, isAway: false });
    this.tell(`${name} arrives`);
  }

  /**
   * Sends a POST if there is a body, otherwise a GET. An access token can run out as the clock
   * advances, so a 401 renews both tokens and tries once more. Refusals are normal for random
   * deeds, so only a status of 500 or above fails the night.
   */
  private async ask(player: Player, path: string, body?: object): Promise<TestResponse> {
    const send = () => this.hall.send(body ? 'POST' : 'GET', path, body, player.token);
    let answer = await send();
    if (answer.status === 401) {
      const { tokens } = await this.hall.send('POST', '/auth/refresh', { refresh_token: player.refreshToken });
      Object.assign(player, { token: tokens.access_token, refreshToken: tokens.refresh_token });
      answer = await send();
    }
    if (body) this.tell(`${player.name}: ${path} ${answer.error ?? 'done'}`);
    expect(answer.status).toBeLessThan(500);
    return answer;
  }

  /** Returns the number of the player's matches, and their chips, including the stake at a table. */
  private purseOf(player: Player) {
    const { chips, gamesPlayed } = this.state.accounts.get(player.id)!;
    const { play, match, reports = {} } = this.tableOf(player) ?? {};
    // A stake counts as the player's until the match is settled or a report from them is in. With
    // 4,500 chips in the account and a stake of 500 in play, the purse is 5,000, so putting down a
    // stake doesn't look like a loss.
    const isAtStake = play && !match?.settled && !(player.id in reports);
    return { gamesPlayed, chips: chips + (isAtStake ? play!.stake : 0) };
  }

  /**
   * Checks that `act` leaves the tables in order, and that it doesn't change the chips of anybody who is at a table
   * afterwards. Exceptions are `doer` and players whose match has ended.
   */
  private async during(act: () => Promise<unknown>, doer?: Player) {
    const before = new Map(this.players.map((player) => [player, this.purseOf(player)]));
    await act();
    const wrong: string[] = [];
    for (const player of this.players) {
      const [then, now] = [before.get(player), this.purseOf(player)];
      // Players who stay away for too long may lose their seat and their stake.
      const isRemoved = !this.tableOf(player);
      // Somebody who arrived during `act` has no earlier purse, so the comparison with `undefined`
      // skips them as well. A changed number of matches means that one ended, which may move
      // chips.
      if (player === doer || isRemoved || then?.gamesPlayed !== now.gamesPlayed) continue;
      if (now.chips !== then.chips) wrong.push(`${player.name} has ${now.chips} chips instead of ${then.chips}`);
    }
    const tables = [...this.state.tables.values()];
    for (const table of tables) wrong.push(...this.faultsOf(table));
    const seated = tables.flatMap(({ seats }) => seats.map(({ playerId }) => playerId));
    if (new Set(seated).size < seated.length) wrong.push('Somebody sits at two tables');
    // Check everything at once: there are thousands of steps, and `expect` is slow.
    expect(wrong).toEqual([]);
  }

  private faultsOf({ id, ownerId, play, seats, startsAt, seatTotal }: Table): string[] {
    const people = seats.filter(({ bot }) => !bot).map(({ playerId }) => playerId);
    // A missing account counts as a ghost just like a deleted one, because `undefined` isn't
    // `false` either. The owner must be a person, as `people` leaves out bots. Without a match,
    // bots may sit there only while `startsAt` is set.
    const faults = {
      'a ghost': people.some((one) => this.state.accounts.get(one)?.deleted !== false),
      'idle bots': !play && startsAt === 0 && people.length < seats.length,
      'an owner who is not there': !people.includes(ownerId),
      'two on one seat': new Set(seats.map(({ seat }) => seat)).size < seats.length,
      'too many seats': seats.length > seatTotal,
    };
    return Object.entries(faults).flatMap(([fault, isThere]) => (isThere ? `Table ${id} has ${fault}` : []));
  }

  private async pass(ms: number) {
    // Limits the number of checks to about 600, however long the time is: ten minutes pass in
    // steps of 1 s, 50 hours in steps of 300 s.
    const step = Math.max(SECOND, ms / 600);
    for (let left = ms; left > 0; left -= step) {
      await this.during(async () => {
        await jest.advanceTimersByTimeAsync(Math.min(step, left));
        // `setImmediate` stays real, so this gives file and network callbacks a turn that
        // advancing the fake clock alone might not.
        await new Promise((done) => setImmediate(done));
      });
      // Phones in use send requests all the time, which keeps their players online.
      for (const { id, isAway } of this.players) if (!isAway) this.state.accounts.get(id)!.seenAt = Date.now();
    }
  }

  private async restart() {
    this.tell('-- the service stops');
    const outage = this.random() * (this.chance(0.5) ? 10 * SECOND : 2 * HOUR);
    // The earlier purses come from the old service and the later ones from the reloaded state, so
    // this also finds chips that got lost in saving or loading.
    await this.during(async () => {
      for (const player of this.players) this.hangUp(player);
      await this.hall.close();
      await jest.advanceTimersByTimeAsync(outage);
      await this.open();
    });
    this.tell(`-- and is back after ${Math.round(outage / SECOND)} s`);
  }

  private hangUp(player: Player) {
    player.phone?.drop();
    player.phone = undefined;
  }

  /** Claims a reward and checks that it's paid only once a day. */
  private async claim(player: Player, path: string) {
    const account = this.state.accounts.get(player.id)!;
    const { chips } = account;
    await this.ask(player, path, {});
    // A refused claim leaves the chips alone and isn't recorded. The comparison relies on the
    // service updating this same account object in place.
    if (account.chips === chips) return;
    const claim = `${player.name} ${path} ${dateInTurkey(Date.now())}`;
    expect([...this.claims]).not.toContain(claim);
    this.claims.add(claim);
  }

  private async act() {
    const player = this.pick(this.players);
    player.isAway = false;
    const table = this.tableOf(player);
    const other = this.pick(this.players.filter((one) => one !== player));
    const wishes = () => ({ gameType: this.pick(GAME_KEYS), stake: this.pick([500, 5000, 40_000]), name: 'Gece' });
    const atTable = (deed: string, body = {}) => table && this.ask(player, `/tables/${table.id}/${deed}`, body);
    const anywhere: Record<string, () => unknown> = {
      open: () => this.ask(player, '/tables', { ...wishes(), bots: this.chance(0.3) }),
      join: async () => {
        const tables = [...this.state.tables.keys()];
        if (tables.length > 0) await this.ask(player, `/tables/${this.pick(tables)}/join`, { games: GAME_KEYS });
      },
      wheel: () => this.claim(player, '/wheel/spin'),
      gift: () => this.claim(player, '/daily/claim'),
      write: async () => {
        const { thread } = await this.ask(player, '/chats', { userId: other.id });
        if (thread) await this.ask(player, `/chats/${thread.id}/messages`, { type: 'text', text: 'Selam' });
      },
      block: () => this.ask(player, `/users/${other.id}/${this.chance(0.5) ? 'block' : 'unblock'}`, {}),
      read: () => this.readEverything(player),
      // Undoes the `isAway = false` from above, so `pass` stops refreshing `seenAt` until the
      // player is picked again.
      sleep: () => {
        this.hangUp(player);
        player.isAway = true;
        this.tell(`${player.name} sleeps`);
      },
      // A newcomer replaces the deleted player at once, so there are still six. If the old one
      // kept a seat, `faultsOf` would report a ghost.
      erase: async () => {
        this.hangUp(player);
        await this.ask(player, '/me/delete', { confirm: true });
        this.players = this.players.filter((one) => one !== player);
        await this.arrive();
      },
    };
    const seated: Record<string, () => unknown> = {
      ready: () => atTable('ready', { ready: this.chance(0.9) }),
      bots: () => atTable('bots'),
      settings: () => atTable('settings', wishes()),
      start: () => atTable('start'),
      connect: async () => {
        this.hangUp(player);
        if (table) player.phone = await this.hall.connect(player, table.id);
      },
      report: () =>
        this.ask(player, '/games/result', { tableId: table?.id, result: this.pick(['win', 'lose', 'draw']) }),
      leave: () => atTable('leave', { abandon: Boolean(table?.play) }),
    };
    // Repeated names raise the odds. A seated player connects with a chance of 0.6 × 2/6 + 0.4 ×
    // 1/16, which is 22.5%, because the other 40% spread evenly over 16 deeds.
    const often = table ? ['ready', 'ready', 'bots', 'connect', 'connect', 'report'] : ['open', 'join', 'join'];
    const deeds = { ...anywhere, ...(table && seated) };
    const deed = this.pick(this.chance(0.6) ? often : Object.keys(deeds));
    await this.during(async () => deeds[deed](), player);
  }

  private async readEverything(player: Player) {
    const { threads } = await this.ask(player, '/chats');
    for (const { id } of threads) await this.ask(player, `/chats/${id}/messages`);
    await this.ask(player, '/notifications/read', { all: true });
    const unread = (await this.ask(player, '/chats')).threads.filter((thread: TestResponse) => thread.unread > 0);
    const { notifications } = await this.ask(player, '/notifications');
    expect([...unread, ...notifications.filter((notice: TestResponse) => !notice.read)]).toEqual([]);
  }

  async spend() {
    await this.open();
    for (let count = 0; count < PLAYER_COUNT; count++) await this.arrive();
    for (let deed = 0; deed < ACTION_COUNT; deed++) {
      await this.act();
      // Each branch draws again, so over 250 deeds there are about four restarts and five long
      // waits.
      if (this.chance(0.015)) await this.restart();
      else if (this.chance(0.02)) await this.pass(this.random() * (this.chance(0.5) ? 600 * SECOND : 6 * HOUR));
      else if (this.chance(0.6)) await this.pass(this.random() * (this.chance(0.8) ? 2 : 15) * SECOND);
    }
    this.tell('== Everybody goes home');
    for (const player of this.players) {
      this.hangUp(player);
      player.isAway = true;
    }
    await this.pass(50 * HOUR);
    expect([...this.state.tables.keys()]).toEqual([]);
  }

  async end() {
    for (const player of this.players) this.hangUp(player);
    await this.hall.close();
    rmSync(this.folder, { recursive: true });
  }
}

// Requests and file access need these three functions to work in real time. If faked, they would
// wait for a clock that only moves when a test moves it.
beforeEach(() => jest.useFakeTimers({ now: EVENING, doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] }));
afterEach(() => jest.useRealTimers());

test.each(Array.from({ length: NIGHT_COUNT }, (_, count) => FIRST_SEED + count))(
  'in night %i, no chips appear or vanish, nobody has two seats or keeps one after deleting the account, and rewards are paid once a day',
  async (seed) => {
    const night = new Night(seed);
    try {
      await night.spend();
    } catch (error) {
      throw new Error(`${(error as Error).stack}\n\n${night.story.slice(-40).join('\n')}`);
    } finally {
      await night.end();
    }
  },
  // Leave enough time for a busy machine. The simulated night has its own clock.
  120_000,
);

test.each([
  ['the service was down', false],
  ["the service's machine was asleep", true],
])('phones get their full time to return to the lobby after %s', async (_what, sleeps) => {
  const folder = mkdtempSync(join(tmpdir(), 'night-'));
  const dataFile = join(folder, 'state.json');
  let server = await openTestService({ dataFile });
  const { table } = await (await server.guest()).post('/tables', { gameType: 'pisti', stake: 500, name: 'Gece' });
  // Moves the clock without running any timers, as for a process that was suspended. The other
  // case closes the service, lets the hour pass and loads the table from the data file.
  if (sleeps) jest.setSystemTime(Date.now() + HOUR);
  else {
    await server.close();
    await jest.advanceTimersByTimeAsync(HOUR);
    server = await openTestService({ dataFile });
  }
  const isOpenAfter = async (ms: number) => {
    await jest.advanceTimersByTimeAsync(ms);
    return server.service.state.tables.has(table.id);
  };
  // The waits add up: the table must still be open after 60 s and be gone after 150 s. Results are
  // collected first, so the service is closed and the folder deleted even if the expectation
  // fails.
  const isOpen = [await isOpenAfter(60 * SECOND), await isOpenAfter(90 * SECOND)];
  await server.close();
  rmSync(folder, { recursive: true });
  expect(isOpen).toEqual([true, false]);
});
