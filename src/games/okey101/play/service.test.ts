import type { Table } from '../../../core/store/records';
import { HOSTED_GAME_DEFINITIONS } from '../../hosts';
import { seededRng } from '../../random';
import { botChooseDiscard } from '../rules/bots';
import { filledTiles } from '../rules/tiles';
import { get101Game } from './record';

// The service is Node code and isn't part of the app's types.
const { startService } = require('../../../../service/app');

const random = seededRng(21);
const sockets = new Set<{ terminate(): void }>();
const realSocket = globalThis.WebSocket as unknown as new (url: string) => WebSocket & { terminate(): void };

class CutSocket extends realSocket {
  constructor(url: string) {
    super(url);
    sockets.add(this);
    this.addEventListener('close', () => sockets.delete(this));
  }
}

const realTimeout = globalThis.setTimeout;
/** Like `setTimeout`, but the timer doesn't keep the process alive. The phones may still have timers after the test. */
const unrefTimeout = ((work: () => void, ms?: number) => {
  const timer = realTimeout(work, ms);
  (timer as unknown as { unref?(): void }).unref?.();
  return timer;
}) as typeof setTimeout;

/** Loads a separate instance of the app, as if on another phone. */
function openPhone() {
  let modules!: {
    store: typeof import('../../../core/store');
    api: typeof import('../../../core/service/api');
    http: typeof import('../../../core/service/http');
    records: typeof import('../../../core/store/records');
    alert: typeof import('../../../core/alert');
  };
  jest.isolateModules(() => {
    modules = {
      store: require('../../../core/store'),
      api: require('../../../core/service/api'),
      http: require('../../../core/service/http'),
      records: require('../../../core/store/records'),
      alert: require('../../../core/alert'),
    };
  });
  const { useAppStore } = modules.store;
  const { api } = modules.api;
  // The app shows an alert when a move is refused, which can happen after a lost connection.
  jest.spyOn(modules.alert.AppAlert, 'alert').mockImplementation(() => undefined);
  const app = () => useAppStore.getState();
  const tableNow = async (id: string): Promise<Table> => modules.records.mapTable((await api.table(id)).table);

  async function signIn() {
    const { user, tokens } = await api.guestLogin();
    modules.http.setTokens(tokens!);
    app().applyRemoteUser(user!);
    useAppStore.setState({ appSettings: (await api.config()).settings! });
  }

  const scores = () => Object.fromEntries(get101Game(app())!.players.map(({ user, score }) => [user.id, score]));
  /** The players' scores at the end of each round. Rounds whose end this phone missed are absent. */
  const hands = new Map<number, Record<string, number>>();

  /** Makes the player's next moves, or requests the next hand. Does nothing while the player has to wait. */
  function play() {
    const { online } = app();
    const game = get101Game(app());
    if (!game?.online || online?.status !== 'live') return;
    if (game.phase === 'finished') {
      hands.set(game.round, scores());
      if (!game.matchOver) app().startNextRound();
    } else if (game.turnIndex === 0) {
      if (!game.drawnThisTurn) {
        app().drawFromStock(29);
        return;
      }
      app().sortMyRack('series');
      app().processPending();
      const now = get101Game(app())!;
      const held = filledTiles(now.players[0].rack);
      if (now.turnIndex === 0)
        app().discardTile(botChooseDiscard(held, now.okeyTile, { opened: now.players[0].opened }).id);
    }
  }

  const setTables = (tables: Table[]) => useAppStore.setState({ tables });

  return { app, api, hands, play, scores, setTables, signIn, tableNow };
}

async function until(done: () => boolean | Promise<boolean>, step = () => {}): Promise<void> {
  for (const limit = Date.now() + 50_000; !(await done()); ) {
    if (Date.now() > limit) throw new Error('Nothing happens any more');
    step();
    await new Promise((next) => setTimeout(next, 5));
  }
}

test('two phones and two bots play a whole match through the service while both phones keep losing their connections', async () => {
  const started = await startService({ port: 0, seed: 5, countdownMs: 20, botMs: 3, pauseMs: 300 });
  process.env.EXPO_PUBLIC_API_BASE = started.address;
  globalThis.WebSocket = CutSocket as unknown as typeof WebSocket;
  globalThis.setTimeout = unrefTimeout;
  const apply = jest.spyOn(HOSTED_GAME_DEFINITIONS.okey101.engine, 'applyAction');
  const phones = [openPhone(), openPhone()];
  const [ada, ben] = phones;
  try {
    for (const phone of phones) await phone.signIn();
    const chips = ada.app().user.chips;
    const { id = '' } = await ada.app().createTable({ stake: 500, mode: 'TEK', rounds: 2 });
    ben.setTables([await ben.tableNow(id)]);
    expect(await ben.app().joinTable(id)).toEqual({ ok: true });
    for (const { app } of phones) await app().setLobbyReady(app().user.id, true);
    await ada.api.fillTableBots(id);
    await until(async () => (await ada.tableNow(id)).status === 'playing');
    for (const phone of phones) {
      phone.app().restoreLobby(await phone.tableNow(id));
      expect(phone.app().startGameFromLobby()).toBe(true);
    }

    let cuts = 0;
    let stepsLeft = 10;
    await until(
      () => phones.every(({ app }) => app().online?.result),
      () => {
        for (const phone of phones) phone.play();
        if (--stepsLeft > 0) return;
        stepsLeft = 15 + random() * 60;
        const open = [...sockets];
        open[Math.floor(random() * open.length)]?.terminate();
        cuts++;
      },
    );
    // On a busy machine, the loop above runs less often during the match and cuts fewer connections. So the minimum is
    // low.
    expect(cuts).toBeGreaterThan(2);

    // A phone that was offline when a hand ended may miss that hand's result, but it never sees a different one.
    for (const [round, scores] of ada.hands) expect(ben.hands.get(round) ?? scores).toEqual(scores);
    expect(ben.scores()).toEqual(ada.scores());
    expect(ben.app().online?.end?.summary).toEqual(ada.app().online?.end?.summary);

    // A tile can be thrown only once in a hand, because a tile taken from the pile can't be thrown.
    const thrown = apply.mock.results.flatMap(({ value }, call) => {
      const [state, , action] = apply.mock.calls[call] as unknown as [
        { round: number },
        number,
        { type: string; tileId: string },
      ];
      return value.ok && action.type === 'discard' ? [`${state.round} ${action.tileId}`] : [];
    });
    expect(thrown.length).toBeGreaterThan(20);
    expect(new Set(thrown).size).toBe(thrown.length);
    // Chips only move through the pot, so nobody loses more than their stake.
    for (const { app } of phones) expect(app().online?.result?.chips).toBeGreaterThanOrEqual(chips - 500);
  } finally {
    for (const { app } of phones) app().leaveGame();
    globalThis.WebSocket = realSocket as unknown as typeof WebSocket;
    await started.app.close();
  }
}, 60_000);
