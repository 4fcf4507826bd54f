import type { CurrentGame } from '../core/store/currentGame';
import { seededRng } from '../games/random';
import {
  EVENING_TEST_TIMEOUT_MS,
  runEveningTest,
  simulateClockAndNetwork,
  sleepSimulatedMs,
  statusOfTestService,
  TestPhone,
} from './testPhone';

// One player starts on a tablet, which loses its connection, and continues on a phone.

jest.mock('../core/service/outsideSignIn', () => ({
  ...jest.requireActual('../core/service/outsideSignIn'),
  googleIdToken: async () => 'local-google:elif@ornek.test',
}));

// The service is Node code, which the app's types don't cover.
const { startService } = require('../../service/app');

/** Run this with ORDERS=200 ORDER=1000 to play 200 other orders. A failed one prints the end of its story. */
const COUNT = Number(process.env.ORDERS ?? 12);
const FIRST = Number(process.env.ORDER ?? 1);

const CHIPS = 100_000;
const STAKE = 500;
/** Chips that the player gains or loses after paying the stake, by how the match ended. */
const CHIPS_BY_END = { open: 0, won: 4 * STAKE, left: -2 * STAKE, 'got up': 0, 'not seen': STAKE };
type End = keyof typeof CHIPS_BY_END;

interface ServiceTable {
  id: string;
  play: { startedAt: number } | null;
  seats: { playerId: string }[];
}

class TwoPhones {
  readonly story: string[] = [];
  private readonly random;
  private readonly begun = Date.now();
  private readonly tablet = new TestPhone('tablet', (line) => this.tell(line));
  private readonly phone = new TestPhone('phone', (line) => this.tell(line));
  private readonly gameType;
  private running!: Awaited<ReturnType<typeof startService>>;
  /** Outcomes of the matches that the player has paid for, by `playId`. */
  private readonly matches = new Map<number, End>();
  /** How a match on the tablet ended, if the tablet hasn't reported that yet. */
  private pendingReport: [playId: number, end: End] | null = null;

  constructor(seed: number) {
    this.random = seededRng(seed);
    this.gameType = this.pick(['okey101', 'pisti'] as const);
  }

  private tell = (line: string) => void this.story.push(`${Math.round((Date.now() - this.begun) / 1000)} s  ${line}`);
  private pick = <One>(list: readonly One[]): One => list[Math.floor(this.random() * list.length)];

  private async until(done: () => unknown, what: string) {
    for (const limit = Date.now() + 60_000; !done(); await sleepSimulatedMs(200)) {
      if (Date.now() > limit) throw new Error(`Never came: ${what}`);
    }
  }

  /** Returns the match that this phone is playing. */
  private matchOn = ({ app }: TestPhone): CurrentGame | null => {
    const { game, lobbyTable } = app();
    return !lobbyTable && game?.phase === 'playing' ? game : null;
  };

  /**
   * Whether the player has seen their tiles or cards on this phone. In Pişti the service deals, and a player who leaves
   * before the cards arrive loses nothing.
   */
  private hasSeenMatch = ({ code }: TestPhone) =>
    this.gameType === 'okey101' || code.useGameSession.getState().view !== null;

  private seat(): ServiceTable | undefined {
    const tables: ServiceTable[] = [...this.running.app.service.state.tables.values()];
    return tables.find(({ seats }) => seats.some(({ playerId }) => playerId === this.phone.app().user.id));
  }

  /**
   * Opens a new table, or continues at the one where the player already has a seat, if that is possible on this phone.
   */
  private async sitDown({ app, code }: TestPhone) {
    if (app().game?.matchOver) app().leaveGame();
    for (;;) {
      const opened = await app().createTable({ gameType: this.gameType, stake: STAKE, mode: 'TEK', rounds: 1 });
      if (opened.ok) return;
      if (!opened.tableId) throw new Error(`No table: ${opened.reason}`);
      const table = code.mapTable((await code.api.table(opened.tableId)).table);
      if (table.status !== 'playing') {
        code.useAppStore.setState({ tables: [table] });
        if ((await app().joinTable(table.id)).ok) return;
      } else if (this.gameType === 'pisti') return app().restoreLobby(table);
      else {
        // The match can't continue on this phone, because its tiles are on the other one. Leave it.
        const { playId } = table;
        await code.api.leaveTable(table.id, { playId });
        if (this.matches.get(playId!) === 'open') this.matches.set(playId!, 'got up');
      }
    }
  }

  /** Starts a match. With `isCutOff`, the connection drops during the countdown. */
  private async start(phone: TestPhone, isCutOff = false) {
    const { app, code } = phone;
    if (this.matchOn(phone)) return;
    if (!app().lobbyTable) await this.sitDown(phone);
    await sleepSimulatedMs(1000);
    if (app().lobbyTable && !app().lobbyReady[app().user.id]) code.toggleReady();
    await sleepSimulatedMs(1000);
    if (app().lobbyTable) await code.startNow();
    if (isCutOff) return phone.changeLine('cut');
    const hasBegun = () => this.matchOn(phone) && this.seat()?.play && this.hasSeenMatch(phone);
    await this.until(hasBegun, `a match on the ${phone.name}`);
    this.noteMatch();
  }

  /** Records the latest match that the player has paid for, and returns its `playId`. */
  private noteMatch(): number {
    const { startedAt } = this.seat()!.play!;
    if (!this.matches.has(startedAt)) this.matches.set(startedAt, 'open');
    return startedAt;
  }

  /**
   * Lets the player leave or win the match on this phone. Returns how it ended, or null if there was no match or if the
   * service decides its result.
   */
  private finish(phone: TestPhone, how: 'leave' | 'result'): End | null {
    const { app, code } = phone;
    const match = this.matchOn(phone);
    if (how === 'leave') {
      const end = this.hasSeenMatch(phone) ? 'left' : 'not seen';
      app().leaveGame({ abandon: match !== null });
      return match && end;
    }
    if (!match || this.gameType !== 'okey101') return null;
    const won = { ...match, phase: 'finished', matchOver: true, winnerId: 'me' } as const;
    code.useAppStore.setState({ game: won });
    return 'won';
  }

  private async act(phone: TestPhone, what: 'start' | 'leave' | 'result') {
    this.tell(`== ${phone.name}: ${what}`);
    if (what === 'start') return this.start(phone);
    const playId = this.matchOn(phone)?.playId;
    const end = this.finish(phone, what);
    if (!end || !playId) return;
    if (phone.line === 'cut') this.pendingReport = [playId, end];
    else this.matches.set(playId, end);
  }

  /**
   * Reconnects the tablet, which then sends its pending report, if any. The report counts only if its match is still
   * open and the player isn't playing that match on the phone.
   */
  private async plugIn() {
    this.tell('== the tablet is back on line');
    const [playId, end] = this.pendingReport ?? [0, 'open'];
    const playIdOnPhone = this.matchOn(this.phone)?.playId;
    if (this.matches.get(playId) === 'open' && playIdOnPhone !== playId) this.matches.set(playId, end);
    this.tablet.changeLine('good');
    // Wait longer than the longest pause between two attempts to send the report.
    await sleepSimulatedMs(35_000);
    expect([this.matchOn(this.phone)?.playId, playIdOnPhone && this.seat()?.play?.startedAt]).toEqual([
      playIdOnPhone,
      playIdOnPhone,
    ]);
  }

  async spend() {
    const pace = { countdownMs: 3000, turnMs: 3_600_000, awayMs: 3_600_000, onlineEngine: 0, allGames: true };
    this.running = await startService({ port: 0, welcomeChips: CHIPS, residents: 0, ...pace });
    Object.assign(statusOfTestService, { address: this.running.address, isUp: true });
    const { tablet, phone } = this;
    for (const one of [tablet, phone]) {
      await one.start();
      await one.code.loginWithSocial('google');
    }
    await this.sitDown(tablet);
    const isCutOffAtStart = this.random() < 0.3;
    if (isCutOffAtStart || this.random() < 0.7) await this.start(tablet, isCutOffAtStart);
    this.tell('== the tablet has no line');
    tablet.changeLine('cut');
    // If the connection was lost during the countdown, some players act at once. Others wait until the tablet starts
    // the match on its own.
    const isInLobby = this.gameType === 'okey101' && this.random() < 0.5;
    if (isCutOffAtStart && !isInLobby) await this.until(() => this.matchOn(tablet), 'the tablet’s own match');
    const lastAction = this.pick(['leave', 'leave', 'result', null] as const);
    if (lastAction) await this.act(tablet, lastAction);
    if (isCutOffAtStart) {
      await this.until(() => this.seat()?.play, 'the match that the tablet has asked for');
      const playId = this.noteMatch();
      if (isInLobby && lastAction === 'leave') this.pendingReport = [playId, 'not seen'];
    }

    // Nobody picks up the other device at once, and on a busy machine every message takes time.
    await sleepSimulatedMs(20_000);
    const actions = Array.from({ length: 3 }, () => this.pick(['start', 'start', 'leave', 'result'] as const));
    const reconnectIndex = Math.floor(this.random() * 4);
    for (const [index, act] of actions.entries()) {
      if (index === reconnectIndex) await this.plugIn();
      await this.act(phone, act);
      await sleepSimulatedMs(1000);
    }
    if (reconnectIndex === actions.length) await this.plugIn();
    await sleepSimulatedMs(5000);

    const { accounts } = this.running.app.service.state;
    const expectedChips = [...this.matches.values()].reduce((chips, end) => chips - STAKE + CHIPS_BY_END[end], CHIPS);
    // On a busy machine, the last result takes longer to reach the service.
    await this.until(() => accounts.get(phone.app().user.id).chips === expectedChips, `a balance of ${expectedChips}`);
  }

  async end() {
    for (const one of [this.tablet, this.phone]) one.kill();
    await this.running.app.close();
  }
}

let endAll: () => void;
beforeAll(async () => {
  endAll = await simulateClockAndNetwork();
});
afterAll(() => endAll());

test.each(Array.from({ length: COUNT }, (_, count) => FIRST + count))(
  'a tablet that reconnects undoes nothing that the player has done on the phone, in order %i of starts, leaves and results',
  (seed) => runEveningTest(new TwoPhones(seed)),
  EVENING_TEST_TIMEOUT_MS,
);
