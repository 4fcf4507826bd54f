import { closeSocket } from './closeSocket';
import { WS_URL } from './http';

const TIMEOUT_MS = 4000;
const LEAVE_DELAY_MS = 200;

/**
 * Reports over a separate WebSocket that this player has left the table. The local service ignores this, because it
 * already knows from another request. Doesn't wait for the result.
 */
export function sendLeaveNotice(token: string, tableId: string): void {
  let socket: WebSocket;
  try {
    socket = new WebSocket(WS_URL);
  } catch {
    return;
  }
  const timer = setTimeout(() => closeSocket(socket), TIMEOUT_MS);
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
    }, LEAVE_DELAY_MS);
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
