import type { WebSocket } from '@fastify/websocket';
import type { FastifyRequest } from 'fastify';
import { isRecord, type UncheckedRecord } from '../src/core/lookup';
import { extrasKey, withoutExtras } from './extras';
import { withMediaAddress } from './media';

/**
 * Time between pings. A phone in a tunnel can't close its connection, so one that doesn't respond to a ping counts as
 * gone.
 */
const PING_MS = 10_000;
/**
 * Maximum number of messages per second from one connection, far more than the fastest player produces by drawing. The
 * rest wait for the next second, so nobody else has to.
 */
const MESSAGES_A_SECOND = 200;
const SECOND = 1000;
/** WebSocket close code of a connection that dropped without a close frame. */
const BROKEN = 1006;
/** Maximum number of bytes buffered for a phone that hasn't read them yet. */
const MOST_UNREAD = 4 * 1024 * 1024;

/**
 * Returns the address at which the client reaches the service. Behind a proxy, only the proxy knows whether that's
 * https.
 */
export function baseUrlOf({ headers, protocol, host }: FastifyRequest) {
  return `${headers['x-forwarded-proto'] === 'https' ? 'https' : protocol}://${host}`;
}

/** Exchanges messages with a client, one JSON object per frame. Ignores all other frames. */
export function talk(
  socket: WebSocket,
  request: FastifyRequest,
  heard: (message: UncheckedRecord) => void,
  /** `byItself` is true if the phone closed the connection, and false if it dropped. */
  gone: (byItself: boolean) => void = () => undefined,
) {
  const { plain } = request.server.service.settings;
  const passed = <Message extends object>(message: Message) =>
    plain ? withoutExtras(extrasKey(message), message) : message;
  let alive = true;
  let since = 0;
  let said = 0;
  let rest: ReturnType<typeof setTimeout> | undefined;
  /**
   * Messages to handle later. One packet can contain hundreds, and pausing the socket only holds back the next packets.
   */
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
      // A faulty message closes its sender's connection. It mustn't stop the service for everybody else.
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
      socket.send(withMediaAddress(JSON.stringify(passed(message)), baseUrlOf(request)));
    },
    close: () => socket.close(),
  };
}
