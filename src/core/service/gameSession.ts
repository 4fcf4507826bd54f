import { create } from 'zustand';
import type { GameEvent, SeatView } from '../../games/engine';
import { GAME_KEYS, type GameKey, type TableOptions } from '../catalog';
import type { User } from '../store/records';
import type { ActionResult } from '../store/storeTypes';
import {
  type MatchConnectionListener,
  type MatchConnectionStatus,
  type MatchEndRecord,
  type MatchResultRecord,
  OnlineConnection,
  type onlineAuth,
} from './onlineConnection';

/** State of the player's match in a game that runs only on the service. The functions below update it. */
export interface GameSessionState {
  active: boolean;
  gameType: GameKey | null;
  tableId: string;
  tableName: string;
  stake: number;
  options: TableOptions;
  /** The players who sat at the table when this phone opened the match, by user id. */
  roster: Record<string, User>;
  view: SeatView | null;
  /** The last batch of events. `light` means that they came without a new view. */
  events: { seq: number; list: GameEvent[]; light: boolean };
  status: MatchConnectionStatus | 'idle';
  info?: string;
  end: MatchEndRecord | null;
  result: MatchResultRecord | null;
  /** Tells the player why a move failed. `seq` is different each time, even if the reason is the same. */
  rejected: { seq: number; reason: string } | null;
  /**
   * Why the player can't continue here: they have lost the seat, or play in another window or on another phone. Null
   * while they can.
   */
  removed: string | null;
  /** Changes with each session. */
  startedAt: number;
}

export interface GameSessionSetup {
  gameType: GameKey;
  tableId: string;
  tableName: string;
  stake: number;
  options: TableOptions;
  roster: User[];
  url: string;
  auth: typeof onlineAuth;
  /**
   * Wraps the session's listener in one that also updates the rest of the app, for example if the player has lost the
   * seat. `connect` starts the session again on a new connection.
   */
  follow(listener: MatchConnectionListener, connect: () => void): MatchConnectionListener;
}

export const initialGameSession = (): GameSessionState => ({
  active: false,
  gameType: null,
  tableId: '',
  tableName: '',
  stake: 0,
  options: {},
  roster: {},
  view: null,
  events: { seq: 0, list: [], light: false },
  status: 'idle',
  info: undefined,
  end: null,
  result: null,
  rejected: null,
  removed: null,
  startedAt: 0,
});

export const useGameSession = create<GameSessionState>()(initialGameSession);

/**
 * Returns false if the player can't continue the match in this window, because they have lost the seat, or play in
 * another window or on another phone.
 */
export const hasSeatInThisWindow = ({ removed }: GameSessionState): boolean => removed === null;

let connection: OnlineConnection | null = null;
let refusalCount = 0;

export function startGameSession(setup: GameSessionSetup): void {
  const { gameType, tableId, tableName, stake, options, url, auth } = setup;
  const { setState } = useGameSession;
  const listener = setup.follow(
    {
      onView: (view, events) => setState({ view, ...nextEvents(events, false) }),
      onEvents: (_seq, events) => setState(nextEvents(events, true)),
      onEnd: (end) => setState({ end }),
      onResult: (result) => setState({ result }),
      onStatus: (status, info) => setState({ status, info }),
      onRemoved: (removed) => setState({ removed }),
    },
    connect,
  );
  connect();

  function connect() {
    stopGameSession();
    setState({
      ...initialGameSession(),
      active: true,
      gameType,
      tableId,
      tableName,
      stake,
      options,
      roster: Object.fromEntries(setup.roster.map((user) => [user.id, user])),
      status: 'connecting',
      startedAt: Date.now(),
    });
    connection = new OnlineConnection(url, auth, tableId, listener, { games: GAME_KEYS }, gameType);
    connection.start();
  }
}

function nextEvents(list: GameEvent[], light: boolean): Partial<GameSessionState> {
  if (list.length === 0) return {};
  return { events: { seq: useGameSession.getState().events.seq + 1, list, light } };
}

/**
 * Sends a move. The promise never rejects. If the move fails while the session goes on, the function requests a new
 * view, because the screen may already show the move. It also sets `rejected`, unless `isPast` returns true because the
 * table has moved on.
 */
export async function sendGameAction(action: unknown, isPast = () => false): Promise<ActionResult> {
  const sender = connection;
  if (!sender) return { ok: false, reason: 'Masaya bağlı değilsin' };
  const answer = await sender.act(action);
  if (!answer.ok && connection === sender) {
    if (!isPast()) {
      refusalCount += 1;
      useGameSession.setState({ rejected: { seq: refusalCount, reason: answer.reason || 'Hamle yapılamadı' } });
    }
    sender.sync();
  }
  return answer;
}

/** Requests a complete view. A screen that opens during a match needs one if it has missed events. */
export const syncGameSession = (): void => connection?.sync();

export const readyNextRound = (): void => void connection?.next();
/** Reports that the player is back at the table after turns were played for them. */
export const markBack = (): void => connection?.back();

/** Ends the session of a player who is leaving the match. If the connection is open, the service is told first. */
export function leaveGameSession(): void {
  connection?.leave();
  stopGameSession();
}

export function stopGameSession(): void {
  const ended = connection;
  connection = null;
  ended?.stop();
  if (useGameSession.getState().active) useGameSession.setState(initialGameSession(), true);
}
