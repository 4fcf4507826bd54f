import type { GameKey } from '../core/catalog';
import { isMatchRunning } from '../core/store/currentGame';
import type { NewTableRequest } from '../core/store/storeTypes';
import { seededRng } from '../games/random';
import {
  EVENING_TEST_TIMEOUT_MS,
  runEveningTest,
  simulateClockAndNetwork,
  sleepSimulatedMs,
  statusOfTestService,
  TestPhone,
} from './testPhone';

// The service is Node code, which the app's types don't cover.
const { startService } = require('../../service/app');
const fs = require('node:fs');
const { tmpdir } = require('node:os');

/** Run this with EVENINGS=200 EVENING=1000 for 200 other evenings. A failed one prints the end of its story. */
const COUNT = Number(process.env.EVENINGS ?? 2);
const FIRST = Number(process.env.EVENING ?? 1);

const SERVICE_GAMES: GameKey[] = ['pisti', 'renk', 'tavla'];
const GAMES: GameKey[] = ['okey101', 'okey', ...SERVICE_GAMES];
const TROUBLES = ['service', 'cut', 'silent', 'slow', 'app', 'sign out', 'deleted elsewhere', 'leave'] as const;
const EVENING_MS = 300_000;
const TIMEOUT_MS = 400_000;

interface ServiceTable {
  id: string;
  play: object | null;
  seats: { playerId: string }[];
}

class Evening {
  readonly story: string[] = [];
  private readonly random;
  private readonly begun = Date.now();
  private readonly folder: string = fs.mkdtempSync(`${tmpdir()}/evening-`);
  private readonly file = `${this.folder}/state.json`;
  private readonly phones: TestPhone[];
  /** Each player's current action. */
  private readonly acts = new Map<TestPhone, Promise<void>>();
  private running!: Awaited<ReturnType<typeof startService>>;
  private wish!: NewTableRequest;
  private matches = 0;

  constructor(seed: number) {
    this.random = seededRng(seed);
    const names = this.random() < 0.4 ? ['ada', 'ben'] : ['ada'];
    this.phones = names.map((name) => new TestPhone(name, this.tell));
    this.makeWish();
  }

  private tell = (line: string) => void this.story.push(`${Math.round((Date.now() - this.begun) / 1000)} s  ${line}`);
  private between = (min: number, max: number) => min + this.random() * (max - min);
  private pick = <One,>(list: readonly One[]): One => list[Math.floor(this.random() * list.length)];

  private makeWish() {
    // Leave out the tile games if there are two players. If the game server reports an error before a phone has seen
    // such a match, that phone may play it alone, and the two players would no longer be in the same match.
    const gameType = this.pick(this.phones.length > 1 ? SERVICE_GAMES : GAMES);
    this.wish = { gameType, stake: this.pick([500, 5000]), mode: 'TEK', rounds: gameType === 'okey' ? 3 : 1 };
  }

  private async startService() {
    const port = statusOfTestService.address ? Number(new URL(statusOfTestService.address).port) : 0;
    const pace = { turnMs: 1500, botMs: 700, pauseMs: 3000 };
    const rich = { welcomeChips: 10_000_000 };
    this.running = await startService({ port, dataFile: this.file, ...pace, ...rich });
    Object.assign(statusOfTestService, { address: this.running.address, isUp: true });
  }

  /** Stops the service as in a crash: anything not yet on the disk is lost. */
  private async killService() {
    statusOfTestService.isUp = false;
    statusOfTestService.starts += 1;
    for (const phone of this.phones) phone.hangUp();
    const state = fs.existsSync(this.file) && fs.readFileSync(this.file);
    await this.running.app.close();
    if (state) fs.writeFileSync(this.file, state);
  }

  /** Does what this player would do next. */
  private async act(phone: TestPhone) {
    const { code, offer, app } = phone;
    const { game, isAuthenticated, lobbyReady, lobbyTable, online, user } = app();
    // A player can't do anything before the first screen appears.
    if (Date.now() - phone.startedAt < 4000) return;
    if (!isAuthenticated) await code.loginAsGuest();
    else if (offer && !game) await (this.random() < 0.7 ? offer.onResume() : offer.onDiscard());
    else if (lobbyTable) {
      const people = lobbyTable.players.filter(({ id }) => !id.startsWith('bot'));
      const isComplete = people.length === this.phones.length && people.every(({ id }) => lobbyReady[id]);
      if (!lobbyReady[user.id]) code.toggleReady();
      else if (isComplete && lobbyTable.ownerId === user.id && people.length < lobbyTable.maxPlayers) {
        await code.startNow();
      }
    } else if (game?.matchOver) {
      this.matches += 1;
      this.makeWish();
      if (this.random() < 0.5) await app().returnToTableLobby();
      else app().leaveGame();
    } else if (online?.status === 'error' || code.useGameSession.getState().status === 'error') app().leaveGame();
    else if (game?.phase === 'finished') app().startNextRound();
    else if (game) app().forceTimeoutTurn();
    else if (!online) await this.sitDown(phone);
  }

  /** Opens a table. If an earlier run of the app has left the player in another lobby, they leave that first. */
  private async openTable({ app, code }: TestPhone, wish = this.wish) {
    const opened = await app().createTable(wish);
    if (opened.reason !== 'seated' || !opened.tableId || app().lobbyTable) return opened;
    const { table } = await code.api.table(opened.tableId);
    if (table?.status !== 'waiting') return opened;
    await code.api.leaveTable(opened.tableId, { playId: code.PLAY_ID_WITHOUT_MATCH });
    return app().createTable(wish);
  }

  private async sitDown(phone: TestPhone) {
    const { app, code, name } = phone;
    if (name === 'ada') return void (await this.openTable(phone));
    const open = this.phones[0].app().lobbyTable;
    if (!open) return;
    const table = code.mapTable((await code.api.table(open.id)).table);
    code.useAppStore.setState({ tables: [table] });
    await app().joinTable(table.id);
  }

  private async makeTrouble() {
    const phone = this.pick(this.phones);
    const trouble = this.pick(TROUBLES);
    const durationMs = this.random() < 0.5 ? this.between(0, 2000) : this.between(2000, 40_000);
    this.tell(`-- ${phone.name}: ${trouble}, ${Math.round(durationMs)} ms`);
    if (trouble === 'sign out') phone.app().logout();
    if (trouble === 'deleted elsewhere') {
      // Deletes the account as if from the player's other phone, without telling the app on this one.
      const request = { method: 'POST', body: JSON.stringify({ confirm: true }) };
      await phone.code.apiRequest('/v1/me/delete', request).catch(() => undefined);
    }
    if (trouble === 'leave') phone.app().leaveGame({ abandon: isMatchRunning(phone.app().game) });
    if (trouble === 'service') await this.killService();
    if (trouble === 'app') phone.kill();
    if (trouble === 'cut' || trouble === 'silent') phone.changeLine(trouble);
    if (trouble === 'slow') phone.lagMs = this.between(100, 4000);
    await sleepSimulatedMs(durationMs);
    phone.lagMs = 0;
    phone.changeLine('good');
    if (trouble === 'service') await this.startService();
    if (trouble === 'app') {
      this.acts.delete(phone);
      await phone.start();
    }
    this.tell('--');
  }

  /** Returns what is wrong now: the player is signed out, or the phone and the service disagree. */
  private async faults({ app, offer }: TestPhone): Promise<string[]> {
    const { game, isAuthenticated, lobbyTable, online, user } = app();
    if (!isAuthenticated) return ['signed out'];
    const { accounts, tables } = this.running.app.service.state;
    const seatedAt = [...(tables.values() as Iterable<ServiceTable>)].find(({ seats }) =>
      seats.some(({ playerId }) => playerId === user.id),
    );
    const saved = await app().loadSavedGame();
    const here = lobbyTable?.id ?? game?.tableId ?? online?.tableId;
    const { chips } = accounts.get(user.id);
    // If the app was ended while it was opening a table, it doesn't know about the player's seat there. That is no
    // fault, because `openTable` leaves this seat.
    const isUnheardOf = seatedAt?.play === null && seatedAt.seats.length === 1;
    const isOffered = offer !== null && saved?.tableId === seatedAt?.id;
    return [
      chips !== user.chips && `${user.chips} chips on the phone, ${chips} at the service`,
      seatedAt && seatedAt.id !== here && !isOffered && !isUnheardOf && `a forgotten seat at ${seatedAt.id}`,
      here && !game?.matchOver && seatedAt?.id !== here && `at ${here} without a seat`,
      saved && saved.tableId !== seatedAt?.id && `a saved match of ${saved.tableId} without a seat`,
    ].filter((fault) => typeof fault === 'string');
  }

  private async mustAgree(phone: TestPhone) {
    let faults: string[] = [];
    for (const limit = Date.now() + TIMEOUT_MS; Date.now() < limit; await sleepSimulatedMs(500)) {
      faults = await this.faults(phone);
      if (faults.length === 0) return;
      if (!phone.app().isAuthenticated) await phone.code.loginAsGuest();
    }
    throw new Error(`${phone.name}: ${faults.join('; ')}`);
  }

  async spend() {
    await this.startService();
    for (const phone of this.phones) await phone.start();
    let trouble: Promise<void> | null = null;
    let calmUntil = Date.now() + this.between(1000, 40_000);
    while (Date.now() - this.begun < EVENING_MS && this.matches < 3) {
      for (const phone of this.phones) {
        if (this.acts.has(phone)) continue;
        const act = this.act(phone)
          .catch((error: Error) => this.tell(`${phone.name} fails: ${error.message}`))
          .finally(() => this.acts.get(phone) === act && this.acts.delete(phone));
        this.acts.set(phone, act);
      }
      if (!trouble && Date.now() > calmUntil) {
        trouble = this.makeTrouble().finally(() => {
          trouble = null;
          calmUntil = Date.now() + (this.random() < 0.3 ? this.between(0, 3000) : this.between(3000, 100_000));
        });
      }
      await sleepSimulatedMs(400);
    }
    await trouble;
    await Promise.all(this.acts.values());
    this.tell('== From here on nothing goes wrong');
    for (const phone of this.phones) await this.mustAgree(phone);
    for (const phone of this.phones) {
      const { app, offer } = phone;
      if (offer) offer.onDiscard();
      const open = () => {
        // The app may have only just returned the player to an earlier table. Leave that one first.
        if (app().game || app().online) app().leaveGame({ abandon: isMatchRunning(app().game) });
        return this.openTable(phone, { stake: 500, mode: 'TEK', rounds: 1 });
      };
      let opened = await open();
      // Try again only if the request failed, or if the app returned the player to an earlier table in the meantime.
      const mayRepeat = () => opened.reason === 'error' || (opened.reason === 'seated' && app().lobbyTable);
      for (let tries = 0; mayRepeat() && tries < 5; tries++) opened = await open();
      if (!opened.ok) throw new Error(`${phone.name} finds no new table: ${JSON.stringify(opened)}`);
      await this.mustAgree(phone);
    }
  }

  async end() {
    for (const phone of this.phones) phone.kill();
    if (statusOfTestService.isUp) await this.killService();
    fs.rmSync(this.folder, { recursive: true });
  }
}

let endAll: () => void;
beforeAll(async () => {
  endAll = await simulateClockAndNetwork();
});
afterAll(() => endAll());

test.each(Array.from({ length: COUNT }, (_, count) => FIRST + count))(
  'after any trouble in evening %i, balance, seat, saved match and screen agree, and a new table opens',
  (seed) => runEveningTest(new Evening(seed)),
  EVENING_TEST_TIMEOUT_MS,
);
