import { createContext, useContext, useEffect } from 'react';
import { create, type ReactTestRenderer } from 'react-test-renderer';
import type { AlertButton } from '../core/alert';

/**
 * Phones for tests that play whole evenings against the local service, which runs in this process. Each runs the app
 * without its screens, with a connection that can fail and storage that outlives a restart. An hour passes in 90
 * seconds, for phones and service alike.
 */

// The app's types don't cover Node.
const { createServer } = require('node:net');

/** How many times faster time runs. If it were much higher, requests on a busy machine would time out. */
const SPEED = 40;
const realNow = Date.now;
const realTimeout = globalThis.setTimeout;
const realInterval = globalThis.setInterval;
const realFetch = globalThis.fetch;

export const sleepSimulatedMs = (ms: number) => new Promise<void>((done) => void realTimeout(done, ms / SPEED));

interface Evening {
  readonly story: readonly string[];
  spend(): Promise<void>;
  end(): Promise<void>;
}

/** Maximum duration of a test in milliseconds. An evening takes far less time, but the machine may be busy. */
export const EVENING_TEST_TIMEOUT_MS = 240_000;

/** Runs an evening. An error includes the end of the evening's story, even if the clean-up fails as well. */
export async function runEveningTest(evening: Evening) {
  const returnError = (error: Error) => error;
  let timer: Timer | undefined;
  const timeout = new Promise<Error>((done) => {
    timer = realTimeout(() => done(new Error('The simulated evening timed out')), EVENING_TEST_TIMEOUT_MS - 20_000);
  });
  const eveningError = await Promise.race([evening.spend().then(() => null, returnError), timeout]);
  clearTimeout(timer);
  const cleanUpError = await evening.end().then(() => null, returnError);
  const error = eveningError ?? cleanUpError;
  if (error) throw new Error(`${error.stack ?? error.message}\n\n${evening.story.slice(-80).join('\n')}`);
}

/** The service's address, whether it is running, and how often it has been stopped. */
export const statusOfTestService = { address: '', isUp: false, starts: 0 };

type Line = 'good' | 'cut' | 'silent';
type Work = () => void;

interface Offer {
  onResume: () => Promise<void>;
  onDiscard: () => void;
}

/**
 * Holds the match that the app offers to resume. `OfferedMatch` sets it, and replaces the sheet that normally asks the
 * player.
 */
const OfferContext = createContext<{ offer: Offer | null }>({ offer: null });

function OfferedMatch(props: Offer) {
  const phone = useContext(OfferContext);
  useEffect(() => {
    phone.offer = props;
    return () => {
      phone.offer = null;
    };
  });
  return null;
}

/** The modules of one run of the app. */
type Code = typeof import('../core/store') &
  typeof import('../core/alert') &
  typeof import('../core/start/boot') &
  typeof import('../core/start/bootstrap') &
  typeof import('../core/start/resume') &
  typeof import('../core/service/api') &
  typeof import('../core/service/http') &
  typeof import('../core/service/gameSession') &
  typeof import('../core/store/records') &
  typeof import('../core/store/chats/chatList') &
  typeof import('../core/store/noticeList') &
  typeof import('../games/okey/play/okeyGame') &
  typeof import('../games/okey/play/okeyStore') &
  typeof import('../social/liveUpdates') &
  typeof import('../account/signIn') &
  typeof import('../table/lobby/lobbyActions') &
  typeof import('../table/lobby/LobbyKeeper') &
  typeof import('../table/joining/ResumePrompt');

/** Modules that all runs can share, as they hold no player's data. */
const sharedModules = ['react', 'react-native', '@react-navigation/native'].map((name) => [name, require(name)]);
const runsByHost = new Map<string, { phone: TestPhone; run: number }>();
const never = new Promise<never>(() => {});

export class TestPhone {
  code!: Code;
  offer: Offer | null = null;
  startedAt = 0;
  /** Latency in milliseconds, each way. */
  lagMs = 0;
  line: Line = 'good';
  /** Number of connection failures. Anything in transit when it increases is lost. */
  breaks = 0;
  run = 0;
  readonly sockets = new Set<PhoneSocket>();
  private readonly stored = [new Map<string, string>(), new Map<string, string>()];
  private stops: Work[] = [];

  constructor(
    readonly name: string,
    private readonly log: (line: string) => void,
  ) {}

  app = () => this.code.useAppStore.getState();

  async start() {
    this.run += 1;
    const { run } = this;
    const isAlive = () => this.run === run;
    const host = `${this.name}-${run}.test`;
    runsByHost.set(host, { phone: this, run });
    process.env.EXPO_PUBLIC_API_BASE = `http://${host}`;
    const [unencryptedStore, secretStore] = this.stored.map((values) => ({
      get: async (key: string) => (isAlive() ? (values.get(key) ?? null) : never),
      set: async (key: string, text: string) => (isAlive() ? Boolean(values.set(key, text)) : never),
      remove: async (key: string) => (isAlive() ? void values.delete(key) : never),
    }));
    jest.isolateModules(() => {
      for (const [name, module] of sharedModules) jest.doMock(name, () => module);
      jest.doMock('../platform/unencryptedStore', () => ({ unencryptedStore }));
      jest.doMock('../platform/secretStore', () => ({ secretStore }));
      jest.doMock('../core/sounds', () => new Proxy({}, { get: () => () => undefined }));
      jest.doMock('../core/start/push', () => ({ initFcm: async () => undefined }));
      jest.doMock('../core/navigation', () => ({
        navigationRef: { isReady: () => true, navigate: () => {}, getCurrentRoute: () => {} },
        showTable: () => undefined,
        getRootStackState: () => undefined,
        leaveLobbyScreen: () => undefined,
      }));
      // The app normally loads `okeyGame` later. Require it now, because a module required later wouldn't belong to
      // this run of the app.
      const lateModules: { okeyGame?: object } = {};
      jest.doMock('../table/joining/ResumeGameSheet', () => ({ ResumeGameSheet: OfferedMatch }));
      jest.doMock('../core/loadCodeWithRetry', () => ({
        loadCodeWithRetry: async (load: () => unknown) =>
          String(load).includes('okeyGame') ? lateModules.okeyGame : load(),
      }));
      lateModules.okeyGame = require('../games/okey/play/okeyGame');
      this.code = {
        ...require('../games/okey/play/okeyGame'),
        ...require('../games/okey/play/okeyStore'),
        ...require('../core/store'),
        ...require('../core/alert'),
        ...require('../core/start/boot'),
        ...require('../core/start/bootstrap'),
        ...require('../core/start/resume'),
        ...require('../core/service/api'),
        ...require('../core/service/http'),
        ...require('../core/service/gameSession'),
        ...require('../core/store/records'),
        ...require('../core/store/chats/chatList'),
        ...require('../core/store/noticeList'),
        ...require('../social/liveUpdates'),
        ...require('../account/signIn'),
        ...require('../table/lobby/lobbyActions'),
        ...require('../table/lobby/LobbyKeeper'),
        ...require('../table/joining/ResumePrompt'),
      };
    });
    const { AppAlert, LobbyKeeper, ResumePrompt, useAppStore } = this.code;
    AppAlert.alert = (title = '', message = '', buttons: AlertButton[] = []) =>
      this.log(`${this.name} reads "${title}": ${message} [${buttons.map(({ text }) => text)}]`);
    useAppStore.subscribe((state, before) => {
      if (!isAlive()) return;
      if (state.isAuthenticated && !before.isAuthenticated) void this.code.bootstrapFromApi(useAppStore);
      const [now, then] = [state, before].map(({ isAuthenticated, user, lobbyTable, game, online }) =>
        [
          isAuthenticated ? user.chips : 'signed out',
          lobbyTable && `lobby of ${lobbyTable.id}`,
          game && `${game.tableId} ${game.phase}${game.matchOver ? ', over' : ''}`,
          online?.status,
        ]
          .filter(Boolean)
          .join(', '),
      );
      if (now !== then) this.log(`${this.name}: ${now}`);
    });
    await this.code.bootApp();
    if (!isAlive()) return;
    this.code.installResume();
    const screen: ReactTestRenderer = create(
      <OfferContext.Provider value={this}>
        <LobbyKeeper />
        <ResumePrompt navigation={{ navigate: () => undefined }} />
      </OfferContext.Provider>,
    );
    this.stops = [this.code.startLiveUpdates(), () => screen.unmount()];
    this.startedAt = Date.now();
  }

  /** Simulates that Android ends the app without a warning. The app can't save or report anything after that. */
  kill() {
    this.run += 1;
    for (const stop of this.stops.splice(0)) stop();
    if (!this.code) return;
    // The app's code still exists, but the new number in `run` cuts it off from the storage and the service. The next
    // lines end its match and its connections.
    this.code.stopGameSession();
    this.code.useAppStore.setState({ game: null, lobbyTable: null, online: null });
    this.hangUp();
  }

  hangUp() {
    for (const socket of [...this.sockets]) socket.terminate();
  }

  changeLine(line: Line) {
    this.line = line;
    if (line !== 'good') this.breaks += 1;
    if (line === 'cut') this.hangUp();
    if (line === 'silent') for (const socket of this.sockets) socket.fallSilent();
  }
}

const pathOf = (url: string) => url.replace(/^\w+:\/\/[^/]+/, '');

async function phoneFetch(url: string, { signal, ...request }: RequestInit = {}): Promise<Response> {
  const { phone, run } = runsByHost.get(new URL(url).hostname)!;
  const { breaks } = phone;
  const { starts } = statusOfTestService;
  const aborted = new Promise<never>((_, fail) => signal?.addEventListener('abort', () => fail(new Error('Aborted'))));
  aborted.catch(() => undefined);
  const crossNetwork = async () => {
    await sleepSimulatedMs(phone.lagMs);
    if (phone.run !== run) await never;
    if (phone.line === 'silent') await aborted;
    const isBroken =
      phone.line === 'cut' ||
      phone.breaks !== breaks ||
      !statusOfTestService.isUp ||
      statusOfTestService.starts !== starts;
    if (isBroken) throw new TypeError('Network request failed');
  };
  await crossNetwork();
  const answer = await realFetch(statusOfTestService.address + pathOf(url), request);
  const text = await answer.text();
  await crossNetwork();
  return { ok: answer.ok, status: answer.status, text: async () => text } as Response;
}

interface NodeSocket {
  readyState: number;
  on(event: string, heard: Work): void;
  emit(...event: unknown[]): boolean;
  send(data: string): void;
  close(): void;
  pause(): void;
  terminate(): void;
}
const RealSocket = globalThis.WebSocket as unknown as new (url: string) => NodeSocket;
let unresponsivePort = 0;

class PhoneSocket extends RealSocket {
  private isSilent = false;
  private readonly phone: TestPhone;
  /**
   * When the last message in transit will arrive, in each direction. Later messages don't overtake it, even if the
   * connection is fast again.
   */
  private readonly arrival = { up: 0, down: 0 };

  constructor(url: string) {
    const { phone, run } = runsByHost.get(new URL(url).hostname)!;
    const isCut = phone.line === 'cut' || !statusOfTestService.isUp;
    const isUnanswered = phone.line === 'silent' || phone.run !== run;
    const address = isCut ? 'ws://127.0.0.1:1' : statusOfTestService.address.replace('http', 'ws');
    super((isUnanswered ? `ws://127.0.0.1:${unresponsivePort}` : address) + pathOf(url));
    this.phone = phone;
    phone.sockets.add(this);
    this.on('error', () => undefined);
    this.on('close', () => phone.sockets.delete(this));
  }

  /** Breaks the connection without either side noticing. */
  fallSilent() {
    this.isSilent = true;
    this.pause();
  }

  private travel(direction: 'up' | 'down', arrive: Work) {
    const at = Math.max(this.arrival[direction], Date.now() + this.phone.lagMs);
    this.arrival[direction] = at;
    if (at <= Date.now()) arrive();
    else void sleepSimulatedMs(at - Date.now()).then(arrive);
  }

  emit(...event: unknown[]) {
    // Unless the line is silent, the phone learns at once that the service has closed the connection.
    if (event[0] === 'close' && this.phone.line !== 'silent') return super.emit(...event);
    if (event[0] !== 'message') return !this.isSilent && super.emit(...event);
    this.travel('down', () => !this.isSilent && this.readyState === WebSocket.OPEN && super.emit(...event));
    return true;
  }

  send(data: string) {
    this.travel('up', () => !this.isSilent && this.readyState === WebSocket.OPEN && super.send(data));
  }

  close() {
    if (!this.isSilent) super.close();
  }
}

type Timer = ReturnType<typeof setTimeout>;

/**
 * Speeds up the clock and simulates the phones' network. Call it once, before the first phone and the service start.
 * Returns a function that stops all timers.
 */
export async function simulateClockAndNetwork() {
  const startedAt = realNow();
  Date.now = () => Math.round(startedAt + (realNow() - startedAt) * SPEED);

  const pendingTimers = new Set<Timer>();
  let isOver = false;
  const accelerated = (set: (work: Work, ms: number) => Timer, isOnce: boolean) => (work: Work, ms?: number) => {
    const timer = set(
      () => {
        if (isOnce) pendingTimers.delete(timer);
        if (!isOver) work();
      },
      (ms ?? 0) / SPEED,
    );
    if (isOver) clearTimeout(timer);
    else pendingTimers.add(timer);
    return timer;
  };
  const clearing = (clear: (timer: Timer) => void) => (timer: Timer) => {
    pendingTimers.delete(timer);
    clear(timer);
  };
  Object.assign(globalThis, {
    setTimeout: accelerated(realTimeout, true),
    setInterval: accelerated(realInterval, false),
    clearTimeout: clearing(clearTimeout),
    clearInterval: clearing(clearInterval),
    fetch: phoneFetch,
    WebSocket: PhoneSocket,
    IS_REACT_ACT_ENVIRONMENT: false,
  });
  const unresponsiveServer = createServer(() => undefined).unref();
  await new Promise<void>((listening) => unresponsiveServer.listen(0, '127.0.0.1', listening));
  unresponsivePort = unresponsiveServer.address().port;

  return () => {
    isOver = true;
    for (const timer of pendingTimers) clearTimeout(timer);
    unresponsiveServer.close();
  };
}
