import { create } from 'zustand';
import type { GameEvent, SeatView } from '../../games/engine';
import { GAME_KEYS, type GameKey, type TableOptions } from '../catalog';
import type { User } from '../store/records';
import type { ActionResult } from '../store/storeTypes';
import {
  type ConnectionListener,
  type ConnectionStatus,
  type EndRecord,
  OnlineConnection,
  type onlineAuth,
  type ResultRecord,
} from './onlineConnection';

/** The one running game that the service plays: what its screens draw. Only the functions below write it. */
export interface GameSessionState {
  active: boolean;
  gameType: GameKey | null;
  tableId: string;
  tableName: string;
  stake: number;
  options: TableOptions;
  /** The players seated at the start, by user id. */
  roster: Record<string, User>;
  view: SeatView | null;
  /** The last batch of events. `light` ones came without a new view. */
  events: { seq: number; list: GameEvent[]; light: boolean };
  status: ConnectionStatus | 'idle';
  info?: string;
  end: EndRecord | null;
  result: ResultRecord | null;
  /** The last refused move. Its number makes two equal refusals in a row two refusals. */
  rejected: { seq: number; reason: string } | null;
  /** Why the seat was taken away. */
  removed: string | null;
  /** A new value means a new session. */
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
  /** Gives a listener that also does what follows from each word of the service. `connect` opens the line anew. */
  follow(listener: ConnectionListener, connect: () => void): ConnectionListener;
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

/** False once the seat was taken away, or has gone to the player's other window with the match and its voice. */
export const isSeatHere = ({ removed }: GameSessionState): boolean => removed === null;

let connection: OnlineConnection | null = null;
let refusals = 0;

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
 * Sends one move; never fails. A refusal also lands in `rejected`, unless the move `isPast` by then, and a fresh view replaces
 * what the screen assumed.
 */
export async function sendGameAction(action: unknown, isPast = () => false): Promise<ActionResult> {
  const sender = connection;
  if (!sender) return { ok: false, reason: 'Masaya bağlı değilsin' };
  const answer = await sender.act(action);
  if (!answer.ok && connection === sender) {
    if (!isPast()) {
      refusals += 1;
      useGameSession.setState({ rejected: { seq: refusals, reason: answer.reason || 'Hamle yapılamadı' } });
    }
    sender.sync();
  }
  return answer;
}

/** Asks for a whole view, for a screen that was away while events came that change one. */
export const syncGameSession = (): void => connection?.sync();

export const readyNextRound = (): void => void connection?.next();
/** The player is at the table again after turns were played in their absence. */
export const markBack = (): void => connection?.back();

/** Gives the seat up. */
export function leaveGameSession(): void {
  connection?.leave();
  stopGameSession();
}

export function stopGameSession(): void {
  const last = connection;
  connection = null;
  last?.stop();
  if (useGameSession.getState().active) useGameSession.setState(initialGameSession(), true);
}
