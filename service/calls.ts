import type { FastifyInstance } from 'fastify';
import { phoneIdOf, requireSignIn } from './accounts';
import { charge } from './chips';
import { requireCompliance } from './compliance';
import { CALL_CONFIG } from './config';
import { bodyFields, isOneOf } from './input';
import { notifyPlayer } from './notices';
import { findPlayerOrRefuse, hasBlockBetween, isOnline, nameOnlyRecord, shortUserRecord } from './players';
import { refuse } from './refusal';
import { newId } from './secrets';
import type { Service } from './service';
import type { Account } from './state';
import type { VoiceChannels } from './voiceChannels';

type Status = 'ringing' | 'accepted' | 'declined' | 'missed' | 'ended' | 'failed';
type Role = 'caller' | 'callee';

interface Call {
  id: string;
  kind: 'voice' | 'video';
  caller: Account;
  callee: Account;
  status: Status;
  reason: string;
  pricePerMin: number;
  startedAt: number;
  answeredAt: number;
  /** Id of the phone on which each of the two has the call. The callee's is empty until somebody answers. */
  phone: Record<Role, string>;
  /**
   * Whether each phone hears the other, by its latest report. Only minutes that begin while both values are true are
   * charged.
   */
  hears: Record<Role, boolean>;
  paidUntil: number;
  billedMinutes: number;
  /**
   * When each phone last reported that it hears the other. Until its first report, this is when the call was accepted.
   */
  lastBeat: Record<Role, number>;
  /** Number of the caller's consecutive unanswered calls to this player before this one, plus 1. */
  tries: number;
  endedAt: number;
  timer?: ReturnType<typeof setTimeout>;
}

/**
 * Number of calls to remember. Phones can still ask about a call that has ended, because they may have missed the end.
 */
const MAX_REMEMBERED_CALLS = 500;
/** A call ends if one of the two phones hasn't heard the other for this many beats. */
const MAX_MISSED_BEATS = 3;
/**
 * Maximum number of consecutive unanswered calls before the caller has to pause. Each call covers the callee's table
 * while it rings.
 */
const MAX_TRIES = 3;
const PAUSE_MS = 300_000;

const isRunning = (call: Call) => call.status === 'ringing' || call.status === 'accepted';

/**
 * Manages calls between two players. The caller pays for each minute that begins, from the moment the two are
 * connected.
 */
export class PrivateCalls {
  private readonly calls = new Map<string, Call>();
  /** Called when a call starts to ring, so that residents can respond. */
  onRing: (callee: Account, decline: () => void) => void = () => undefined;

  constructor(
    private readonly service: Service,
    private readonly relay: VoiceChannels,
  ) {}

  stop() {
    for (const call of this.calls.values()) clearTimeout(call.timer);
  }

  callOf = (player: Account) =>
    [...this.calls.values()].find((call) => isRunning(call) && (call.caller === player || call.callee === player));

  /** Returns the reason why the callee doesn't accept this player's calls, or an empty string. */
  closedTo(caller: Account, callee: Account): string {
    // A guest's phone doesn't ring.
    if (callee.provider === 'guest' || callee.acceptsCalls === 'off') return 'calls_off';
    const isStranger = callee.acceptsCalls === 'following' && !callee.following.includes(caller.id);
    return isStranger ? 'calls_following_only' : '';
  }

  start(caller: Account, calleeId: unknown, kind: Call['kind'], phone: string): Call {
    if (!this.service.settings.calls) refuse(409, 'calls_disabled');
    if (caller.provider === 'guest') refuse(403, 'guest_forbidden');
    requireCompliance(caller);
    // With "not_found", a phone would assume that the service doesn't offer calls yet.
    const callee = findPlayerOrRefuse(this.service, calleeId, 'user_unavailable');
    if (callee === caller) refuse(422, 'unavailable');
    if (hasBlockBetween(caller, callee)) refuse(403, 'blocked');
    const reason = this.closedTo(caller, callee);
    if (reason) refuse(409, reason);
    const currentCall = this.callOf(caller);
    // A phone can only have one call at a time, so end its previous one. The phone may not know about that call any
    // more, for example because its app was killed.
    if (currentCall?.phone[roleOf(currentCall, caller)] === phone) this.hangUp(caller, currentCall.id);
    else if (currentCall) refuse(409, 'in_call');
    if (this.callOf(callee)) refuse(409, 'busy');
    const tries = this.triesOf(caller, callee);
    // Players who hide their presence can be called even if they're offline, and find a missed call later.
    if (tries >= MAX_TRIES || !(isOnline(callee) || callee.hideOnline)) refuse(409, 'peer_unavailable');
    const pricePerMin = kind === 'video' ? CALL_CONFIG.videoPerMin : CALL_CONFIG.voicePerMin;
    if (caller.chips < pricePerMin) refuse(409, 'chips', 'chips');

    const call: Call = {
      id: newId('call'),
      kind,
      caller,
      callee,
      status: 'ringing',
      reason: '',
      pricePerMin,
      startedAt: Date.now(),
      answeredAt: 0,
      phone: { caller: phone, callee: '' },
      paidUntil: 0,
      billedMinutes: 0,
      hears: { caller: false, callee: false },
      lastBeat: { caller: 0, callee: 0 },
      tries: tries + 1,
      endedAt: 0,
    };
    this.calls.set(call.id, call);
    const oldest = this.calls.size > MAX_REMEMBERED_CALLS && [...this.calls.values()].find((one) => !isRunning(one));
    if (oldest) this.calls.delete(oldest.id);
    // End the call here if nobody answers. The caller's phone can't do that reliably, because it may have lost its
    // connection.
    call.timer = setTimeout(() => this.finish(call, 'missed'), CALL_CONFIG.ringSeconds * 1000);
    this.onRing(callee, () => call.status === 'ringing' && this.finish(call, 'declined'));
    return call;
  }

  find(player: Account, id: string): Call {
    const call = this.calls.get(id) ?? refuse(404, 'not_found');
    if (call.caller !== player && call.callee !== player) refuse(403, 'forbidden');
    return call;
  }

  /**
   * Returns how many calls in a row the callee hasn't answered. An answered call between the two, or a pause, resets
   * the number.
   */
  private triesOf(caller: Account, callee: Account): number {
    const last = [...this.calls.values()].findLast(
      (call) =>
        (call.caller === caller && call.callee === callee) ||
        (call.caller === callee && call.callee === caller && isAnswered(call)),
    );
    return last && !isAnswered(last) && Date.now() - last.endedAt < PAUSE_MS ? last.tries : 0;
  }

  ringingFor = (player: Account) =>
    [...this.calls.values()].find((call) => call.status === 'ringing' && call.callee === player);

  accept(player: Account, id: string, phone: string): Call {
    const call = this.find(player, id);
    if (call.callee !== player) refuse(403, 'forbidden');
    // The call may already be answered on another phone of the callee. With both phones in the call, there would be
    // feedback.
    if (call.status !== 'ringing') refuse(409, `call_${call.status}`);
    if (call.caller.chips < call.pricePerMin) {
      this.finish(call, 'failed', 'chips');
      refuse(409, 'caller_chips');
    }
    call.status = 'accepted';
    call.answeredAt = Date.now();
    call.phone.callee = phone;
    call.lastBeat = { caller: Date.now(), callee: Date.now() };
    this.watch(call);
    return call;
  }

  /**
   * Declines a call. This has no effect if another phone of the player has already answered. But the phone that has
   * answered can still decline, which ends the call. It may still show the call as ringing, because the response to its
   * answer was lost.
   */
  decline(player: Account, id: string, phone: string): Call {
    const call = this.find(player, id);
    const canDecline = call.status === 'ringing' || (call.callee === player && call.phone.callee === phone);
    return canDecline ? this.hangUp(player, id) : call;
  }

  /** Ends the call between these two players, if there is one. */
  part(player: Account, other: Account) {
    const call = this.callOf(player);
    if (call && (call.caller === other || call.callee === other)) this.hangUp(player, call.id);
  }

  /** Ends a call: the callee declines it, the caller cancels it, or either hangs up. */
  hangUp(player: Account, id: string, failed = false): Call {
    const call = this.find(player, id);
    if (call.status === 'ringing') {
      if (call.callee === player) this.finish(call, 'declined');
      else this.finish(call, 'missed', 'cancel');
    } else if (call.status === 'accepted') this.finish(call, failed || call.billedMinutes === 0 ? 'failed' : 'ended');
    return call;
  }

  beat(player: Account, id: string, connected: boolean): Call {
    const call = this.find(player, id);
    if (call.status !== 'accepted') return call;
    const role = roleOf(call, player);
    call.hears[role] = connected;
    // Only beats with `connected` count, because a phone keeps sending beats even if the two no longer hear each other.
    if (connected) call.lastBeat[role] = Date.now();
    if (isTwoWay(call) && call.paidUntil <= Date.now()) this.bill(call, Date.now());
    else this.watch(call);
    return call;
  }

  record(call: Call, player: Account) {
    const role = roleOf(call, player);
    const now = Date.now();
    const { pricePerMin, caller } = call;
    const peer = role === 'caller' ? call.callee : caller;
    const { id, name, gender, avatarUrl, isVip } = shortUserRecord(peer);
    return {
      id: call.id,
      role,
      status: call.status,
      reason: call.reason,
      kind: call.kind,
      peer: hasBlockBetween(player, peer) ? nameOnlyRecord(peer) : { id, name, gender, avatarUrl, isVip },
      // Only the caller gets these, because either of them would reveal the caller's balance.
      ...(role === 'caller' && {
        chips: caller.chips,
        ...(pricePerMin > 0 && { minutesLeft: Math.floor(caller.chips / pricePerMin) }),
      }),
      serverTime: now / 1000,
      ringLeft: call.status === 'ringing' ? Math.max(0, CALL_CONFIG.ringSeconds - (now - call.startedAt) / 1000) : 0,
      answeredAt: call.answeredAt ? call.answeredAt / 1000 : '',
      pricePerMin,
      paidUntil: (call.paidUntil || call.answeredAt) / 1000,
      maxMinutes: CALL_CONFIG.maxMinutes,
      billedMinutes: call.billedMinutes,
      beatSeconds: CALL_CONFIG.beatSeconds,
    };
  }

  /** Returns what the player's phone needs to connect to the other one. Empty unless the call is accepted. */
  mediaFor(call: Call, player: Account) {
    if (call.status !== 'accepted') return {};
    const uid = roleOf(call, player) === 'caller' ? 1 : 2;
    return { agora: { ...this.relay.admit(call.id, uid), peerUid: 3 - uid } };
  }

  private finish(call: Call, status: Status, reason = '') {
    clearTimeout(call.timer);
    call.status = status;
    call.reason = reason;
    call.endedAt = Date.now();
    this.relay.close(call.id);
    if (status !== 'missed') return;
    const { caller, callee } = call;
    const body = `${caller.name} seni aradı`;
    notifyPlayer(this.service, callee, { kind: 'call', title: 'Cevapsız arama', body, refId: caller.id, from: caller });
  }

  /** Charges for the minute that begins at `from`, or ends the call if the caller has run out of chips or time. */
  private bill(call: Call, from: number) {
    if (call.billedMinutes >= CALL_CONFIG.maxMinutes) return this.finish(call, 'ended', 'max');
    if (call.caller.chips < call.pricePerMin) return this.finish(call, 'ended', 'chips');
    charge(this.service, call.caller, call.pricePerMin);
    call.billedMinutes++;
    call.paidUntil = from + this.service.settings.minuteMs;
    this.watch(call);
  }

  /** Checks the call again when the paid minute ends, or when one of the two hasn't heard the other for too long. */
  private watch(call: Call) {
    const now = Date.now();
    const { caller, callee } = call.lastBeat;
    const lostAt = Math.min(caller, callee) + CALL_CONFIG.beatSeconds * 1000 * MAX_MISSED_BEATS;
    clearTimeout(call.timer);
    if (lostAt <= now) return this.finish(call, call.billedMinutes > 0 ? 'ended' : 'failed', 'lost');
    const checkAt = isTwoWay(call) ? Math.min(call.paidUntil, lostAt) : lostAt;
    call.timer = setTimeout(
      () => {
        if (isTwoWay(call) && call.paidUntil <= Date.now()) this.bill(call, call.paidUntil);
        else this.watch(call);
      },
      Math.max(1, checkAt - now),
    );
  }
}

const isAnswered = ({ answeredAt }: Call) => answeredAt > 0;
const isTwoWay = ({ hears }: Call) => hears.caller && hears.callee;
const roleOf = (call: Call, player: Account): Role => (call.caller === player ? 'caller' : 'callee');

export function callRoutes(app: FastifyInstance, service: Service, calls: PrivateCalls) {
  const idOf = (request: { params: unknown }) => (request.params as { id: string }).id;
  const isConnected = (body: unknown) => bodyFields(body).connected === true;

  app.post(
    '/v1/calls',
    requireSignIn(service, (player, request) => {
      const { userId, kind } = bodyFields(request.body);
      if (!isOneOf(kind, ['voice', 'video'])) return refuse(422, 'kind_invalid');
      return { call: calls.record(calls.start(player, userId, kind, phoneIdOf(service, request)), player) };
    }),
  );
  app.get(
    '/v1/calls/incoming',
    requireSignIn(service, (player) => {
      const call = calls.ringingFor(player);
      return call ? { call: calls.record(call, player) } : {};
    }),
  );
  app.get(
    '/v1/calls/:id',
    requireSignIn(service, (player, request) => ({ call: calls.record(calls.find(player, idOf(request)), player) })),
  );
  app.post(
    '/v1/calls/:id/accept',
    requireSignIn(service, (player, request) => {
      const call = calls.accept(player, idOf(request), phoneIdOf(service, request));
      return { call: calls.record(call, player), ...calls.mediaFor(call, player) };
    }),
  );
  app.post(
    '/v1/calls/:id/decline',
    requireSignIn(service, (player, request) => {
      const call = calls.decline(player, idOf(request), phoneIdOf(service, request));
      return { call: calls.record(call, player) };
    }),
  );
  app.post(
    '/v1/calls/:id/fail',
    requireSignIn(service, (player, request) => ({
      call: calls.record(calls.hangUp(player, idOf(request), true), player),
    })),
  );
  app.post(
    '/v1/calls/:id/end',
    requireSignIn(service, (player, request) => ({ call: calls.record(calls.hangUp(player, idOf(request)), player) })),
  );
  app.post(
    '/v1/calls/:id/beat',
    requireSignIn(service, (player, request) => {
      const call = calls.beat(player, idOf(request), isConnected(request.body));
      return { call: calls.record(call, player), ...calls.mediaFor(call, player) };
    }),
  );

  app.get(
    '/v1/me/call-prefs',
    requireSignIn(service, (player) => ({ accept: player.acceptsCalls })),
  );
  app.post(
    '/v1/me/call-prefs',
    requireSignIn(service, (player, request) => {
      const { accept } = bodyFields(request.body);
      if (!isOneOf(accept, ['all', 'following', 'off'])) return refuse(422, 'accept_invalid');
      player.acceptsCalls = accept;
      service.changed();
      return { accept };
    }),
  );
  app.get(
    '/v1/users/:id/call-status',
    requireSignIn(service, (player, request) => {
      const callee = findPlayerOrRefuse(service, idOf(request));
      const reason = hasBlockBetween(player, callee) ? 'unavailable' : calls.closedTo(player, callee);
      return { accepts: reason === '', reason };
    }),
  );
}
