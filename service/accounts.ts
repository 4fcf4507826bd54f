import type { FastifyInstance, FastifyRequest } from 'fastify';
import { canPassForSupportName } from '../src/core/guestTexts';
import { bodyFields, limitedText, singleLine } from './input';
import { newAccount, newPlayerId, ownUserRecord } from './players';
import { Refusal, refuse } from './refusal';
import { hashOf, newId, newSecret } from './secrets';
import type { Service } from './service';
import type { Account, Session } from './state';

const MAX_SESSIONS_PER_PLAYER = 10;
const HOUR = 3_600_000;

/** Returns the player who can use the service with this access token, or null if there is none. */
export function authenticateToken(service: Service, token: string): Account | null {
  const hash = hashOf(token);
  const session = service.state.sessions.get(hash);
  if (!session || session.accessUntil < Date.now()) return null;
  const player = service.state.accounts.get(session.playerId);
  if (!player || player.deleted || player.barred) return null;
  revokePreviousTokens(service, session);
  session.usedAt = Date.now();
  player.seenAt = Date.now();
  return player;
}

/**
 * When a session's tokens are first used, revokes the refresh token that they replaced, and any other tokens that were
 * issued to replace it.
 */
function revokePreviousTokens(service: Service, session: Session) {
  const { sessions } = service.state;
  const previous = session.formerRefreshHash;
  if (!previous) return;
  session.formerRefreshHash = '';
  for (const [key, other] of sessions) if (other.formerRefreshHash === previous) sessions.delete(key);
  service.changed();
}

const bearerOf = (request: FastifyRequest) => /^Bearer (\S+)$/.exec(request.headers.authorization ?? '')?.[1] ?? '';

const authenticate = (service: Service, request: FastifyRequest): Account =>
  authenticateToken(service, bearerOf(request)) ?? refuse(401, 'unauthorized');

/** Returns the id of the phone that has this access token. The service uses it to tell a player's phones apart. */
export const phoneIdOfToken = ({ state }: Service, token: string): string =>
  state.sessions.get(hashOf(token))?.id ?? '';
export const phoneIdOf = (service: Service, request: FastifyRequest): string =>
  phoneIdOfToken(service, bearerOf(request));

/** Wraps a request handler that is only for signed-in players. */
export const requireSignIn =
  <Answer>(service: Service, handler: (player: Account, request: FastifyRequest) => Answer) =>
  (request: FastifyRequest) =>
    handler(authenticate(service, request), request);

function openSession(service: Service, player: Account, phone: string) {
  const { sessions } = service.state;
  const mine = [...sessions].filter(([, session]) => session.playerId === player.id);
  mine.sort(([, a], [, b]) => a.usedAt - b.usedAt);
  for (const [key] of mine.slice(0, Math.max(0, mine.length - MAX_SESSIONS_PER_PLAYER + 1))) sessions.delete(key);
  return issueTokens(service, { id: phone || newId('s'), playerId: player.id, refreshHash: '' });
}

function issueTokens(service: Service, session: Pick<Session, 'id' | 'playerId' | 'refreshHash'>) {
  const tokens = { access_token: newSecret(), refresh_token: newSecret() };
  const accessHash = hashOf(tokens.access_token);
  service.state.sessions.set(accessHash, {
    id: session.id,
    playerId: session.playerId,
    accessHash,
    accessUntil: Date.now() + service.settings.accessTokenSeconds * 1000,
    refreshHash: hashOf(tokens.refresh_token),
    formerRefreshHash: session.refreshHash,
    usedAt: Date.now(),
  });
  service.changed();
  return tokens;
}

function renew(service: Service, refreshToken: unknown) {
  const hash = typeof refreshToken === 'string' ? hashOf(refreshToken) : '';
  const session = [...service.state.sessions.values()].find(
    (one) => hash !== '' && (one.refreshHash === hash || one.formerRefreshHash === hash),
  );
  const player = session && service.state.accounts.get(session.playerId);
  if (!session || !player || player.barred || player.deleted) return refuse(401, 'invalid_refresh_token');
  // If the phone sends its former token again, the response to the first renewal may be lost or late. Keep the tokens
  // in that response valid, because the phone may still receive them.
  if (session.refreshHash === hash) {
    revokePreviousTokens(service, session);
    service.state.sessions.delete(session.accessHash);
  }
  return issueTokens(service, { ...session, refreshHash: hash });
}

export function endSessions(service: Service, player: Account) {
  for (const [key, session] of service.state.sessions) {
    if (session.playerId === player.id) service.state.sessions.delete(key);
  }
  service.changed();
}

export function accountRoutes(app: FastifyInstance, service: Service) {
  const { state, settings } = service;
  /**
   * By IP address: when accounts were created there. Each address has its own limit, so a phone that creates hundreds
   * of accounts locks out only those with the same address. Behind a proxy, all phones have the same one.
   */
  const createdAtByIp = new Map<string, number[]>();

  const createAccount = (request: FastifyRequest, details: Partial<Account>) => {
    const recent = (createdAtByIp.get(request.ip) ?? []).filter((at) => at > Date.now() - HOUR);
    if (recent.length >= settings.accountsPerHour) refuse(429, 'too_many_accounts');
    createdAtByIp.set(request.ip, [...recent, Date.now()]);
    const player = newAccount({ id: newPlayerId(state), chips: settings.welcomeChips, ...details });
    state.accounts.set(player.id, player);
    return player;
  };

  const signIn = (
    player: Account,
    request: FastifyRequest,
    details: { linked?: boolean; created?: boolean; guestKey?: string },
  ) => {
    if (player.barred) refuse(403, 'account_barred');
    player.seenAt = Date.now();
    return {
      // Keep the phone's id: a player who was signed out may still have a match on that phone.
      tokens: openSession(service, player, limitedText(bodyFields(request.body).phone, 64)),
      user: ownUserRecord(service, player),
      linked: false,
      created: false,
      ...details,
    };
  };

  app.post('/v1/auth/guest', (request) => {
    const { guestKey } = bodyFields(request.body);
    const hash = typeof guestKey === 'string' && guestKey !== '' ? hashOf(guestKey) : '';
    const knownGuest = hash && [...state.accounts.values()].find((one) => one.guestKeyHash === hash && !one.deleted);
    if (knownGuest) return signIn(knownGuest, request, { guestKey: guestKey as string });

    const key = newSecret();
    const number = 1000 + Math.floor(Math.random() * 9000);
    const guest = createAccount(request, { name: `Misafir ${number}`, guestKeyHash: hashOf(key) });
    return signIn(guest, request, { guestKey: key, created: true });
  });

  const signInWith = (provider: 'google' | 'facebook', field: string) => (request: FastifyRequest) => {
    if (!settings.outsideSignIn) refuse(503, 'not_configured');
    const email = readLocalProof(provider, bodyFields(request.body)[field]);
    const owner = [...state.accounts.values()].find((one) => one[provider] === email && !one.deleted);
    if (owner) return signIn(owner, request, {});

    const current = authenticateToken(service, bearerOf(request));
    if (!current || current[provider]) {
      const member = createAccount(request, { name: nameFromEmail(email), provider, [provider]: email });
      return signIn(member, request, { created: true });
    }
    // The guest becomes a member and keeps everything except the name. The phone's guest key no longer opens the
    // account.
    if (current.provider === 'guest') {
      Object.assign(current, { provider, guestKeyHash: '', name: nameFromEmail(email) });
    }
    current[provider] = email;
    return signIn(current, request, { linked: true });
  };
  app.post('/v1/auth/google', signInWith('google', 'idToken'));
  app.post('/v1/auth/facebook', signInWith('facebook', 'accessToken'));

  app.post('/v1/auth/refresh', (request) => ({ tokens: renew(service, bodyFields(request.body).refresh_token) }));

  app.get(
    '/v1/me',
    requireSignIn(service, (player) => ({ user: ownUserRecord(service, player) })),
  );
}

/** Returns the email address from the plain-text token of the browser's account chooser. Refuses all other tokens. */
function readLocalProof(provider: string, proof: unknown): string {
  const email = typeof proof === 'string' && proof.startsWith(`local-${provider}:`) ? proof.split(':', 2)[1] : '';
  if (!/^[^\s@:]{1,64}@[^\s@:]{1,190}$/.test(email)) throw new Refusal(401, 'invalid_token');
  return email.toLowerCase();
}

function nameFromEmail(email: string): string {
  const words = email
    .split('@')[0]
    .split(/[._\-+\d]+/)
    .filter(Boolean)
    .slice(0, 2);
  const name = singleLine(words.map((word) => word[0].toLocaleUpperCase('tr') + word.slice(1)).join(' '), 24);
  return name && !canPassForSupportName(name) ? name : 'Oyuncu';
}
