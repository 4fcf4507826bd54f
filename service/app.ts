import { createHash } from 'node:crypto';
import { createSocket, type Socket } from 'node:dgram';
import { once } from 'node:events';
import type { IncomingMessage } from 'node:http';
import { type AddressInfo, createServer, isIP, isIPv6 } from 'node:net';
import { networkInterfaces } from 'node:os';
import { resolve } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import multipart from '@fastify/multipart';
import websocket from '@fastify/websocket';
import fastify, { type FastifyInstance, type FastifyReply, type FastifyRequest } from 'fastify';
import { accountRoutes } from './accounts';
import { callRoutes, PrivateCalls } from './calls';
import { chatRoutes, PrivateChats } from './chats';
import { complianceRoutes } from './compliance';
import { configRoutes } from './config';
import { deletionRoutes } from './deletion';
import { economyRoutes, LastClickContest } from './economy';
import { withEquivalentJsonTypes, withoutServiceExtras } from './extras';
import { startFreeingSeats } from './forgottenSeats';
import { GameHost, gameSocketRoute } from './gameHost';
import { leagueRoutes } from './league';
import { legalAndProfilePageRoutes } from './legal';
import { MediaStore, mediaRoutes, withMediaAddress } from './media';
import { noticeRoutes } from './notices';
import { PlayerPhotoStore, playerPhotoRoutes } from './playerPhotos';
import { profileRoutes } from './profiles';
import { Refusal } from './refusal';
import { releaseRoutes } from './releases';
import { reportRoutes } from './reports';
import { startResidentMoves } from './residents/residentMoves';
import { ResidentSimulation } from './residents/simulation/residentSimulation';
import { dailyQuestionRoutes } from './sameAnswer';
import { logSaveError, openServiceState, type Service } from './service';
import { DEFAULT_SERVICE_SETTINGS, getEarlierBuildsFolder, type ServiceSettings } from './settings';
import { shopRoutes } from './shop';
import { serviceUrlOfRequest } from './sockets';
import { supportRoutes } from './support';
import { TableChats, tableChatRoutes } from './tableChat';
import { tableRoutes } from './tableRoutes';
import { Tables } from './tables';
import { TableVoiceSessions, tableVoiceRoutes } from './tableVoice';
import { profileVisitRoutes } from './visits';
import { VoiceChannels, voiceSocketRoute } from './voiceChannels';

declare module 'fastify' {
  interface FastifyInstance {
    service: Service;
  }
}

const MAX_PICTURE_BYTES = 8 * 1024 * 1024;
/**
 * How long to wait for a phone's close frame. A sleeping phone sends none, and the next service can't start before this
 * one has ended.
 */
const CLOSE_TIMEOUT_MS = 1000;
/**
 * How long responses are kept in case a phone repeats its request. Phones retry within seconds, or later if the request
 * contains a large picture.
 */
const KEEP_RESPONSE_MS = 2 * 60_000;

/** Builds the whole service, ready to listen. Settings that aren't given have defaults that suit tests. */
function buildService(overrides: Partial<ServiceSettings>, reservation: Socket): FastifyInstance {
  const settings = { ...DEFAULT_SERVICE_SETTINGS, ...overrides };
  const service = openServiceState(settings);
  const app = fastify({ forceCloseConnections: true });
  app.decorate('service', service);
  const media = new MediaStore(service);
  const tables = new Tables(service);
  const stopFreeing = startFreeingSeats(service, tables);
  const tableChat = new TableChats(service);
  const host = new GameHost(service, tables);
  const chats = new PrivateChats(service, tables, tableChat);
  const relay = new VoiceChannels();
  const calls = new PrivateCalls(service, relay);
  const tableVoice = new TableVoiceSessions(service, tables, relay);
  const lastClick = new LastClickContest(service);
  const pictures = new PlayerPhotoStore(service, media);
  const simulation = new ResidentSimulation(service, tables, tableChat, chats, lastClick, calls);
  const stopResidents = startResidentMoves(service, host, tableChat, simulation.recentLines);

  app.register(multipart, { limits: { files: 1, fileSize: MAX_PICTURE_BYTES, fieldSize: 1000 } });
  // A separate variable, because TypeScript would reject `closeTimeout` in a literal: the library's types don't have it
  // yet.
  const socketOptions = { maxPayload: 64 * 1024, perMessageDeflate: !settings.plain, closeTimeout: CLOSE_TIMEOUT_MS };
  app.register(websocket, { options: socketOptions });
  allowLocalPages(app, settings);
  acceptEmptyBodies(app);
  handleErrors(app);
  if (settings.plain) leaveOutExtras(app);
  handleRepeats(app);
  app.addHook('onSend', async (request, reply, payload) => {
    // Save before responding, because the phone relies on the response: it then discards its purchase token, or stores
    // its guest key.
    try {
      if (['POST', 'PATCH'].includes(request.method)) await service.store.save();
    } catch (error) {
      logSaveError(error);
      // A retry may still save the change. Without a reason in the response, the phone assumes neither success nor
      // failure.
      reply.code(500);
      return '{}';
    }
    if (typeof payload !== 'string') return payload;
    const text = withMediaAddress(payload, serviceUrlOfRequest(request));
    if (text.length < MIN_LONG_LENGTH) return text;
    // Don't add "authorization": phones store the request headers named here with their cached responses, in plain
    // text. They don't need it to tell players apart, because they revalidate each cached response.
    reply.header('vary', 'origin, accept-encoding');
    return !settings.plain && isUnchanged(text, request, reply) ? null : compress(text, request, reply);
  });

  // Register the routes after the plugins, because some routes need the one for WebSockets.
  app.register(async (routes) => {
    accountRoutes(routes, service);
    complianceRoutes(routes, service);
    configRoutes(routes, service);
    mediaRoutes(routes, media);
    profileRoutes(routes, service, pictures, calls, tables);
    playerPhotoRoutes(routes, service, media, pictures);
    reportRoutes(routes, service, media);
    deletionRoutes(routes, service, media, tables, calls);
    profileVisitRoutes(routes, service);
    leagueRoutes(routes, service);
    dailyQuestionRoutes(routes, service);
    noticeRoutes(routes, service);
    chatRoutes(routes, service, chats, media);
    supportRoutes(routes, service, chats);
    economyRoutes(routes, service, lastClick);
    shopRoutes(routes, service);
    tableRoutes(routes, service, tables);
    tableChatRoutes(routes, service, tables, tableChat);
    tableVoiceRoutes(routes, service, tableVoice);
    callRoutes(routes, service, calls);
    gameSocketRoute(routes, service, host);
    voiceSocketRoute(routes, relay);
    legalAndProfilePageRoutes(routes, service);
    releaseRoutes(routes, settings);
  });

  serveApp(app, settings.webFolder);
  app.addHook('onClose', async () => {
    simulation.stop();
    stopResidents();
    host.stop();
    calls.stop();
    pictures.stop();
    stopFreeing();
    tables.stop();
    await service.store.close().catch(logSaveError);
    // Release the port only once everything is saved, because the next service reads the files as soon as it has the
    // port.
    reservation.close();
  });
  return app;
}

export async function startService(overrides: Partial<ServiceSettings> = {}) {
  const { host, port } = { ...DEFAULT_SERVICE_SETTINGS, ...overrides };
  // Reserve the port before opening the state. Otherwise two services on the same port could write to the same file.
  const reservation = await reservePort(host, port);
  const app = buildService(overrides, reservation);
  // Save once before anyone waits for a response. This migrates an earlier version's file and removes what a killed
  // process has left. If nothing can be written, starting fails here, because nobody could sign in either.
  app.service.changed();
  await app.service.store.save();
  await app.listen({ host, port });
  const { port: actualPort } = app.server.address() as AddressInfo;
  const [address, ...others] = hostNamesOf(host).map((name) => `http://${name}:${actualPort}`);
  return { app, address, others };
}

/** Returns the host names at which browsers reach the service: first on this machine, then from its network. */
function hostNamesOf(host: string): string[] {
  if (host === '127.0.0.1') return ['localhost'];
  if (!['0.0.0.0', '::'].includes(host)) return [isIPv6(host) ? `[${host}]` : host];
  const networkAddresses = Object.values(networkInterfaces())
    .flatMap((found = []) => found)
    .filter(({ internal, family }) => !internal && family === 'IPv4');
  return ['localhost', ...networkAddresses.map(({ address }) => address)];
}

/**
 * Reserves the port for this process, so that a second service on the same port can't write to the same data file. The
 * reservation is a UDP socket that carries no data. Only one process on this machine can bind it, and the system frees
 * it however that process ends.
 */
async function reservePort(host: string, port: number) {
  const reservation = createSocket('udp4');
  if (port === 0) return reservation;
  const probe = createServer();
  try {
    await once(reservation.bind(port, '127.0.0.1'), 'listening');
    await once(probe.listen(port, host), 'listening');
  } catch (error) {
    reservation.close();
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    throw new Error(
      `Port ${port} is taken, perhaps by a game that already runs. Another one: npm start -- --port ${port + 1}`,
    );
  }
  await promisify(probe.close.bind(probe))();
  return reservation;
}

const THIS_MACHINE = ['localhost', '127.0.0.1', '::1'];
/** Removes the brackets around an IPv6 address. */
const withoutBrackets = (name: string) => name.replace(/[[\]]/g, '');

/**
 * Rejects requests from websites, except for those on this machine and at the service's own host name. The port doesn't
 * matter, because the bundler may serve the app's pages. If only this machine can reach the service, also rejects
 * requests to any domain name but `localhost`, because a website could make its own name resolve to this machine.
 */
function allowLocalPages(app: FastifyInstance, { host }: ServiceSettings) {
  app.addHook('onRequest', async (request, reply) => {
    const { origin } = request.headers;
    const name = withoutBrackets(request.hostname);
    const page = origin && URL.canParse(origin) ? withoutBrackets(new URL(origin).hostname) : '';
    const isForeignPage = origin !== undefined && ![...THIS_MACHINE, name].includes(page);
    const isForeignDomain = THIS_MACHINE.includes(host) && name !== 'localhost' && isIP(name) === 0;
    if (isForeignPage || isForeignDomain) return reply.code(403).send({ error: 'forbidden' });
    if (!origin) return;
    reply.header('access-control-allow-origin', origin).header('vary', 'origin');
    if (request.method !== 'OPTIONS') return;
    return reply
      .header('access-control-allow-methods', 'GET, POST, PATCH')
      .header('access-control-allow-headers', 'authorization, content-type, idempotency-key')
      .header('access-control-max-age', '600')
      .code(204)
      .send();
  });
}

/** Minimum length in characters for compression and etags. A shorter response usually fits into one packet anyway. */
const MIN_LONG_LENGTH = 1000;

/**
 * Whether the client already has this exact response. If so, sets the status to 304, and the text needn't be sent
 * again. This saves a lot, because open apps request the same long lists every few seconds. Browsers and phones
 * revalidate their cached copy automatically.
 */
function isUnchanged(text: string, request: FastifyRequest, reply: FastifyReply) {
  if (request.method !== 'GET' || reply.statusCode !== 200) return false;
  const tag = `W/"${createHash('sha1').update(text).digest('base64url')}"`;
  reply.header('etag', tag).header('cache-control', 'private, no-cache');
  if (request.headers['if-none-match'] !== tag) return false;
  reply.code(304);
  return true;
}

function compress(text: string, request: FastifyRequest, reply: FastifyReply) {
  if (!/\bgzip\b(?!\s*;\s*q=0)/.test(String(request.headers['accept-encoding']))) return text;
  reply.header('content-encoding', 'gzip');
  return promisify(gzip)(text);
}

/** Accepts an empty JSON body: phones send the JSON content type even without a body. */
function acceptEmptyBodies(app: FastifyInstance) {
  const parse = app.getDefaultJsonParser('error', 'error');
  app.removeContentTypeParser('application/json');
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body, done) => {
    if (body === '') done(null, {});
    else parse(request, body as string, done);
  });
}

function leaveOutExtras(app: FastifyInstance) {
  const placeOf = ({ routeOptions }: FastifyRequest) => routeOptions.url ?? '';
  app.addHook('preHandler', async (request) => {
    const { headers, query, body } = request;
    Object.assign(request, withoutServiceExtras(placeOf(request), { query, body }));
    delete headers['idempotency-key'];
  });
  app.addHook('preSerialization', async (request, _reply, answer) =>
    withEquivalentJsonTypes(withoutServiceExtras(placeOf(request), answer)),
  );
}

function handleErrors(app: FastifyInstance) {
  app.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    if (error instanceof Refusal) {
      return reply.code(error.status).send({ error: error.message, ...(error.code && { code: error.code }) });
    }
    const status = error.statusCode ?? 500;
    if (status === 413) return reply.code(413).send({ error: 'file_too_large' });
    if (status < 500) return reply.code(status).send({ error: 'bad_request' });
    console.error(`${request.method} ${request.routeOptions.url}:`, error);
    // Send no reason. A phone would take it to mean that nothing has happened, but chips may have moved before the
    // error.
    return reply.code(500).send({});
  });
}

/**
 * Sends the first response again if a signed-in player's POST request is repeated, unless the first attempt failed.
 * Phones retry automatically after a dropped connection, even if the service has received the request. Carrying out the
 * request again could charge the player twice.
 */
function handleRepeats(app: FastifyInstance) {
  const firstResponses = new Map<string, { request: WeakRef<IncomingMessage>; answer: Promise<unknown> }>();
  const remember = (name: string, request: IncomingMessage, answer: Promise<unknown>) => {
    // Don't keep the request alive: it can hold a whole picture. Once the request is complete, only its response is
    // needed.
    firstResponses.set(name, { request: new WeakRef(request), answer });
    void pause(KEEP_RESPONSE_MS, null, { ref: false }).then(() => firstResponses.delete(name));
  };
  app.addHook('onRoute', (route) => {
    if (route.method !== 'POST') return;
    const { handler } = route;
    route.handler = function (request, reply) {
      const respond = async () => handler.call(this, request, reply);
      const { authorization, 'idempotency-key': key } = request.headers;
      // Never reuse the response to a request without an access token. The response to a sign-in contains tokens, which
      // anybody with the same key would get.
      if (!authorization || !key) return respond();
      const name = `${authorization} ${key} ${request.url}`;
      const first = firstResponses.get(name);
      const firstRequest = first?.request.deref();
      // If the first upload is still incomplete, the phone has probably switched networks, and the rest won't arrive.
      if (firstRequest?.complete === false) firstRequest.destroy();
      // If the first attempt failed, carry out this one. Perhaps only the first upload broke off, and this one is
      // complete.
      const answer = first?.answer.catch(respond) ?? respond();
      remember(name, request.raw, answer);
      return answer;
    };
  });
}

/** Serves the web build from the service's own address. The URLs of all screens lead to the same page. */
function serveApp(app: FastifyInstance, folder: string) {
  if (folder) {
    const latestBuild = resolve(folder);
    app.register(import('@fastify/static'), {
      root: [latestBuild, getEarlierBuildsFolder(latestBuild)],
      preCompressed: true,
      setHeaders: (reply, path) => {
        const isImmutable = path.includes('/_expo/static/') || path.includes('/assets/');
        reply.header('cache-control', isImmutable ? 'public, max-age=31536000, immutable' : 'no-cache');
      },
    });
  }
  app.setNotFoundHandler((request, reply) => {
    const wantsPage = request.method === 'GET' && request.headers.accept?.includes('text/html');
    if (folder && wantsPage && !request.url.startsWith('/v1/')) return reply.sendFile('index.html');
    return reply.code(404).send({ error: 'not_found' });
  });
}
