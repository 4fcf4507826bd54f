import { api } from '../../../core/api';
import { getAccessToken, WS_URL } from '../../../core/http';
import { storeGuards } from '../../../core/storeGuards';
import { stopPlaySession } from '../../../core/tableActions';
import type { Store } from './moves';
import { onlineTableId } from './online';
import { isServerTable } from './record';

const NOTICE_MS = 4000;
const JOIN_MS = 200;

/** Leaves the table, whatever is played there. The player is free at once; the service is told in the background. */
export function leaveGame(store: Store, abandon: boolean): void {
  const { lobbyTable, game, user } = store.get();
  // While an online game connects, only its connection knows the table whose seat is already paid for.
  const tableId = lobbyTable?.id ?? game?.tableId ?? onlineTableId() ?? '';
  stopPlaySession(store);
  if (isServerTable(tableId)) storeGuards.pendingLeave = tellService(store, tableId, abandon);

  store.set(({ tables }) => ({
    game: null,
    lobbyTable: null,
    lobbyReady: {},
    tables: tables
      .map((table) =>
        table.id === tableId
          ? { ...table, status: 'waiting' as const, players: table.players.filter(({ id }) => id !== user.id) }
          : table,
      )
      .filter((table) => table.id !== tableId || table.players.length > 0),
  }));
}

async function tellService({ get, set }: Store, tableId: string, abandon: boolean): Promise<void> {
  const balance = storeGuards.balance;
  const player = get().user.id;
  const chips = (await api.leaveTable(tableId, { abandon }).catch(() => null))?.chips;
  const { user } = get();
  if (typeof chips === 'number' && storeGuards.balance === balance && user.id === player) {
    storeGuards.balance += 1;
    set({ user: { ...user, chips } });
  }
  const token = getAccessToken();
  if (token) announceLeave(token, tableId);
}

/** Tells the people still at the table, over the main socket. Nobody waits for it. */
function announceLeave(token: string, tableId: string): void {
  let socket: WebSocket;
  try {
    socket = new WebSocket(WS_URL);
  } catch {
    return;
  }
  const timer = setTimeout(() => socket.close(), NOTICE_MS);
  const close = () => {
    clearTimeout(timer);
    socket.close();
  };
  const send = (message: object) => {
    if (socket.readyState === WebSocket.OPEN) socket.send(JSON.stringify(message));
  };
  socket.onopen = () => send({ type: 'auth', token });
  socket.onmessage = ({ data }) => {
    if (typeOf(data) !== 'auth_ok') return;
    send({ type: 'join_table', tableId });
    setTimeout(() => {
      send({ type: 'leave_table' });
      close();
    }, JOIN_MS);
  };
  socket.onerror = close;
}

function typeOf(data: unknown): unknown {
  try {
    return JSON.parse(String(data))?.type;
  } catch {
    return null;
  }
}
