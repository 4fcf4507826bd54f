import type { WebSocket } from '@fastify/websocket';
import type { FastifyRequest } from 'fastify';
import { isRecord, type Loose } from '../src/core/lookup';
import { placeOf, withoutExtras } from './extras';
import { withMediaAddress } from './media';

/** A phone in a tunnel can't close its connection: without an answer to a ping it counts as gone. */
const PING_MS = 10_000;
/** Far more than the fastest hand draws. Whoever says more waits for the next second, so that nobody else has to. */
const MESSAGES_A_SECOND = 200;
const SECOND = 1000;
/** How a socket names an end without a word. */
const BROKEN = 1006;
/** What a phone has not read yet is kept for it in memory, up to so many bytes. */
const MOST_UNREAD = 4 * 1024 * 1024;

/** By which a phone reaches the service. Only a proxy knows whether that is by https. */
export function addressOf({ headers, protocol, host }: FastifyRequest) {
  return `${headers['x-forwarded-proto'] === 'https' ? 'https' : protocol}://${host}`;
}

/** One JSON object a frame, both ways. Frames of any other kind are dropped. */
export function talk(
  socket: WebSocket,
  request: FastifyRequest,
  heard: (message: Loose) => void,
  /** `byItself`: the phone has closed the connection, as opposed to a line that broke. */
  gone: (byItself: boolean) => void = () => undefined,
) {
  const { plain } = request.server.service.settings;
  const passed = <Message extends object>(message: Message) =>
    plain ? withoutExtras(placeOf(message), message) : message;
  let alive = true;
  let since = 0;
  let said = 0;
  let rest: ReturnType<typeof setTimeout> | undefined;
  /** One packet may hold hundreds: a pause keeps only the next ones away. */
  const waiting: Buffer[] = [];
  const ping = setInterval(() => {
    if (!alive) return socket.terminate();
    alive = false;
    socket.ping();
  }, PING_MS);

  socket.on('pong', () => {
    alive = true;
  });
  socket.on('message', (data: Buffer) => {
    alive = true;
    waiting.push(data);
    if (!rest) listen();
  });
  function listen() {
    if (Date.now() - since >= SECOND) [since, said] = [Date.now(), 0];
    for (; waiting.length > 0 && said < MESSAGES_A_SECOND; said += 1) take(waiting.shift()!);
    if (said < MESSAGES_A_SECOND) return;
    socket.pause();
    rest = setTimeout(() => {
      rest = undefined;
      socket.resume();
      listen();
    }, SECOND);
  }
  function take(data: Buffer) {
    let message: unknown;
    try {
      message = JSON.parse(data.toString());
    } catch {
      return;
    }
    if (!isRecord(message)) return;
    try {
      heard(passed(message));
    } catch (error) {
      // Whatever somebody sends ends their own connection, never the others' evening.
      console.error(`A message to ${request.url} failed:`, error);
      socket.terminate();
    }
  }
  socket.on('error', () => socket.terminate());
  socket.on('close', (code) => {
    clearInterval(ping);
    clearTimeout(rest);
    gone(code !== BROKEN);
  });

  return {
    send: (message: object) => {
      if (socket.readyState !== socket.OPEN) return;
      if (socket.bufferedAmount > MOST_UNREAD) return socket.terminate();
      socket.send(withMediaAddress(JSON.stringify(passed(message)), addressOf(request)));
    },
    close: () => socket.close(),
  };
}
