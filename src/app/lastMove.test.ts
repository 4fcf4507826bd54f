import { GAME_KEYS, GAMES, type GameKey } from '../core/catalog';
import type { GameEngine, MatchSetup, MatchState, StepResult, TurnBasedMatchState } from '../games/engine';
import { HOSTED_GAME_DEFINITIONS, type HostedGameDefinition } from '../games/hosts';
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

type Move = { type: string; tileId?: string; [field: string]: unknown };

interface Scene {
  /** The match before its last move. */
  state: MatchState;
  /** The move with which the first seat wins. */
  move: Move;
}

/** Bypasses the phone's simulated network. */
const directFetch = globalThis.fetch;
const rng = seededRng(3);
/** A time far enough ahead for the player to reconnect before a timed phase ends. */
const later = () => Date.now() + 3_600_000;
const pick = <One>(list: readonly One[]): One => list[Math.floor(rng() * list.length)];

const MOVES = 'target vote hunt ready ask answered callVote pick guess'.split(' ');

/** Returns a random move for a game with timed phases. The rules refuse those that don't fit. */
function anyMove(state: object): Move {
  const { players, word, place } = state as { players: object[]; word?: string; place?: string };
  return { type: pick(MOVES), seat: Math.floor(rng() * players.length), on: true, index: 0, text: word, place };
}

/** Plays a match to its end. Returns its state before the last move, if the first seat wins with that move. */
function playOnce(engine: GameEngine, dealt: MatchState): Scene | null {
  let state = dealt as TurnBasedMatchState & { players: object[]; deadline: number };
  let now = later();
  let last: (Scene & { seat: number }) | null = null;
  while (!state.matchOver) {
    if (engine.kind === 'turn' && state.phase !== 'playing') {
      state = engine.nextRound(state, rng) as typeof state;
      continue;
    }
    let step: StepResult<MatchState> = { ok: false, reason: '' };
    let [move, seat] = [{} as Move, state.turn];
    if (engine.kind === 'turn') {
      move = engine.botStep(state, seat, rng) as Move;
      step = engine.applyAction(state, seat, move);
    } else {
      for (let tries = 0; !step.ok && tries < 200; tries++) {
        seat = Math.floor(rng() * state.players.length);
        move = anyMove(state);
        if (engine.isAction(move)) step = engine.applyAction(state, seat, move, now);
      }
    }
    if (step.ok) last = step.state.phase === state.phase ? null : { state, move, seat };
    else if (engine.kind === 'phase') {
      now = state.deadline;
      step = engine.tick(state, now, rng);
    }
    if (!step.ok) throw new Error(step.reason);
    state = step.state as typeof state;
  }
  return last?.seat === 0 && engine.matchOutcome(state)![0].outcome === 'win' ? last : null;
}

/**
 * Makes the service start each match right before the first seat's last move. Returns a function that returns that
 * move.
 */
function startAtLastMove({ engine }: HostedGameDefinition): () => Move {
  const { newMatch } = engine;
  let scene: Scene | null = null;
  engine.newMatch = (setup: MatchSetup) => {
    while (!scene) scene = playOnce(engine, newMatch(setup, rng, later()));
    // Remove the times at which the players finish typing. `playOnce` uses a clock that is ahead of the service's
    // clock. With these times, the service would refuse further guesses as typed too fast.
    for (const player of (scene.state as { players?: { writesUntil?: number }[] }).players ?? [])
      delete player.writesUntil;
    return scene.state as TurnBasedMatchState;
  };
  return () => scene!.move;
}

type Trouble = (phone: TestPhone, play: () => void) => Promise<void>;

/** What can happen to the connection at the moment of the last move. */
const TROUBLES: Record<string, Trouble> = {
  'the connection drops before the move': async (phone, play) => {
    phone.changeLine('cut');
    play();
    await sleepSimulatedMs(2000);
  },
  'the connection drops before the response': async (phone, play) => {
    play();
    phone.changeLine('cut');
    await sleepSimulatedMs(2000);
  },
  'the move is lost silently': async (phone, play) => {
    phone.changeLine('silent');
    play();
    await sleepSimulatedMs(8200);
  },
  'the response is lost silently': async (phone, play) => {
    play();
    phone.changeLine('silent');
    await sleepSimulatedMs(8200);
  },
  'the connection is slow': async (phone, play) => {
    phone.lagMs = 6000;
    play();
    await sleepSimulatedMs(15_000);
  },
};

const STAKE = 5000;
const TIMEOUT_MS = 2_000_000;

interface ServiceTable {
  match: { settled: boolean } | null;
}

/** Plays several matches at the same table. The service starts each match right before its last move. */
class LastMoves {
  readonly story: string[] = [];
  private readonly begun = Date.now();
  private readonly phone: TestPhone;
  private running!: Awaited<ReturnType<typeof startService>>;

  constructor(private readonly gameType: GameKey) {
    this.phone = new TestPhone('ada', this.tell);
  }

  private tell = (line: string) => void this.story.push(`${Math.round((Date.now() - this.begun) / 1000)} s  ${line}`);

  private async until(done: () => unknown, what: string, act = () => {}) {
    for (const limit = Date.now() + TIMEOUT_MS; !done(); await sleepSimulatedMs(1000)) {
      if (Date.now() > limit) throw new Error(`Never came: ${what}`);
      act();
    }
  }

  /** Sends a request to the service for another player. */
  private ask = async (path: string, token = '', body: object = {}) => {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
    const request = { method: 'POST', headers, body: JSON.stringify(body) };
    return (await directFetch(`${this.running.address}/v1${path}`, request)).json();
  };

  private isLive() {
    const { app, code } = this.phone;
    const tables = [app().online, code.useOkeyStore.getState(), code.useGameSession.getState()];
    return tables.some((table) => table?.status === 'live');
  }

  private play(move: Move) {
    const { code, app } = this.phone;
    const { type, tileId = '' } = move;
    if (this.gameType === 'okey101') app().discardTile(tileId);
    else if (this.gameType !== 'okey') void code.sendGameAction(move);
    else if (type === 'finish') code.okeyFinish(tileId);
    else code.okeyDiscard(tileId);
  }

  async spend() {
    const { gameType, phone } = this;
    // The player must not lose their turn or seat while the connection fails, even on a busy machine.
    const pace = { countdownMs: 3000, pauseMs: 2000, turnMs: TIMEOUT_MS, awayMs: TIMEOUT_MS };
    this.running = await startService({ port: 0, allGames: true, onlineEngine: 2, ...pace });
    Object.assign(statusOfTestService, { address: this.running.address, isUp: true });
    const { accounts, tables } = this.running.app.service.state;
    await phone.start();
    const { app, code } = phone;
    while (!(await code.loginAsGuest().then(Boolean, () => false))) await sleepSimulatedMs(1000);
    // Choose the shortest match with the fewest players.
    const options = Object.fromEntries(GAMES[gameType].options.map(({ key, choices }) => [key, choices[0].value]));
    const tableRequest = { gameType, options, stake: STAKE, mode: 'TEK', rounds: 1 } as const;
    while (!app().lobbyTable) await app().createTable(tableRequest);
    const { id, maxPlayers } = app().lobbyTable!;
    const others: string[] = [];
    while (others.length < maxPlayers - 1) {
      const { user, tokens } = await this.ask('/auth/guest');
      // Make this player a resident, because a match doesn't wait for residents to connect.
      accounts.get(user.id).resident = true;
      others.push(tokens.access_token);
      await this.ask(`/tables/${id}/join`, tokens.access_token, { games: [gameType] });
    }

    const lastMove = startAtLastMove(HOSTED_GAME_DEFINITIONS[gameType]!);
    const isMatchRunning = () => (tables.get(id) as ServiceTable).match?.settled === false;
    const chips = () => accounts.get(app().user.id).chips;
    const getReady = () => {
      for (const token of others) this.ask(`/tables/${id}/ready`, token).catch(() => undefined);
      if (app().lobbyTable && !app().lobbyReady[app().user.id]) code.toggleReady();
    };
    /**
     * Lines of the story at which the phone showed the end of a match although the match was still running at the
     * service.
     */
    const lies: string[] = [];
    code.useAppStore.subscribe(({ game }) => {
      if (game?.phase === 'finished' && isMatchRunning()) lies.push(this.story.at(-1)!);
    });
    for (const [trouble, simulateTrouble] of Object.entries(TROUBLES)) {
      this.tell(`== ${trouble}`);
      const before = chips();
      await this.until(() => isMatchRunning() && this.isLive(), 'the match', getReady);
      await simulateTrouble(phone, () => this.play(lastMove()));
      phone.lagMs = 0;
      phone.changeLine('good');
      // Play the last move again if it was lost.
      const repeatMove = () => isMatchRunning() && this.isLive() && this.play(lastMove());
      await this.until(() => app().game?.matchOver && app().user.chips === chips(), 'the end', repeatMove);
      expect({ trouble, won: chips() > before, lies }).toEqual({ trouble, won: true, lies: [] });
      await app().returnToTableLobby();
    }
  }

  async end() {
    this.phone.kill();
    await this.running.app.close();
  }
}

let endAll: () => void;
beforeAll(async () => {
  endAll = await simulateClockAndNetwork();
});
afterAll(() => endAll());

test.each(GAME_KEYS)(
  '%s shows the same end as the service and pays the winner, whatever happens to the connection at the last move',
  (gameType) => runEveningTest(new LastMoves(gameType)),
  EVENING_TEST_TIMEOUT_MS,
);
