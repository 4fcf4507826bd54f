import type { WebSocket } from '@fastify/websocket';
import type { FastifyRequest } from 'fastify';
import { isRecord, type UncheckedRecord } from '../src/core/lookup';
import { socketMessageTypeWithReason, withoutServiceExtras } from './extras';
import { withMediaAddress } from './media';

/**
 * Time between pings. A phone in a tunnel can't close its connection, so it counts as gone if nothing arrives from it
 * between two pings.
 */
const PING_MS = 10_000;
/**
 * Maximum number of messages per second from one connection, far more than the fastest player produces by drawing. The
 * rest wait for the next second, so that other connections don't have to wait for them.
 */
const MAX_MESSAGES_PER_SECOND = 200;
const SECOND = 1000;
/** WebSocket close code of a connection that dropped without a close frame. */
const DROPPED_CODE = 1006;
/** A phone that leaves more bytes than this unread is disconnected. */
const MAX_UNREAD_BYTES = 4 * 1024 * 1024;

/**
 * Returns the address at which the client reaches the service. Behind a proxy, only the proxy's header tells whether
 * the client uses https.
 */
export function serviceUrlOfRequest({ headers, protocol, host }: FastifyRequest) {
  return `${headers['x-forwarded-proto'] === 'https' ? 'https' : protocol}://${host}`;
}

/** Exchanges messages with a client. Each one is a JSON object, and anything else is ignored. */
export function handleSocketMessages(
  socket: WebSocket,
  request: FastifyRequest,
  onMessage: (message: UncheckedRecord) => void,
  /** `isClosedByPhone` is true if the phone has sent a close frame, even in response to one from the service. */
  onClose: (isClosedByPhone: boolean) => void = () => undefined,
) {
  const { plain } = request.server.service.settings;
  const stripExtras = <Message extends object>(message: Message) =>
    plain ? withoutServiceExtras(socketMessageTypeWithReason(message), message) : message;
  let isAlive = true;
  let secondStartedAt = 0;
  let handledCount = 0;
  let resumeTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Messages to handle later. One packet can contain hundreds, and pausing the socket only holds back the next packets.
   */
  const waiting: Buffer[] = [];
  const pingTimer = setInterval(() => {
    if (!isAlive) return socket.terminate();
    isAlive = false;
    socket.ping();
  }, PING_MS);

  socket.on('pong', () => {
    isAlive = true;
  });
  socket.on('message', (data: Buffer) => {
    isAlive = true;
    waiting.push(data);
    if (!resumeTimer) handleWaiting();
  });
  function handleWaiting() {
    if (Date.now() - secondStartedAt >= SECOND) [secondStartedAt, handledCount] = [Date.now(), 0];
    for (; waiting.length > 0 && handledCount < MAX_MESSAGES_PER_SECOND; handledCount += 1) handle(waiting.shift()!);
    if (handledCount < MAX_MESSAGES_PER_SECOND) return;
    socket.pause();
    resumeTimer = setTimeout(() => {
      resumeTimer = undefined;
      socket.resume();
      handleWaiting();
    }, SECOND);
  }
  function handle(data: Buffer) {
    let message: unknown;
    try {
      message = JSON.parse(data.toString());
    } catch {
      return;
    }
    if (!isRecord(message)) return;
    try {
      onMessage(stripExtras(message));
    } catch (error) {
      // If handling a message fails, close its sender's connection. The error mustn't stop the service for everybody
      // else.
      console.error(`A message to ${request.url} failed:`, error);
      socket.terminate();
    }
  }
  socket.on('error', () => socket.terminate());
  socket.on('close', (code) => {
    clearInterval(pingTimer);
    clearTimeout(resumeTimer);
    onClose(code !== DROPPED_CODE);
  });

  return {
    send: (message: object) => {
      if (socket.readyState !== socket.OPEN) return;
      if (socket.bufferedAmount > MAX_UNREAD_BYTES) return socket.terminate();
      socket.send(withMediaAddress(JSON.stringify(stripExtras(message)), serviceUrlOfRequest(request)));
    },
    close: () => socket.close(),
  };
}
