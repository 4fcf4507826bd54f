/*
 * Runs the game's free chips: a daily reward that grows with a streak, a wheel with one spin a
 * day, and a contest won by whoever tapped last when a round ends. Days begin at midnight in
 * Turkey, and claims are recorded as dates on the account. No timer ends a contest round. Instead,
 * the first status request or tap after its end pays the winner. Handlers record a claim and pay
 * it without waiting in between, so simultaneous requests can't both be paid.
 */
import type { FastifyInstance } from 'fastify';
import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import { requireSignIn } from './accounts';
import { dateInTurkey, TURKEY_OFFSET_MS } from './calendar';
import { credit } from './chips';
import { hasBlockBetween, shortUserRecord } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account } from './state';

const DAY = 24 * 3_600_000;
/** Extra time after midnight, because a slow connection or clock mustn't cost a player the streak. */
const GRACE_MS = 5 * 60_000;

const { daily, wheel, lastClick } = CONTENT_DEFAULTS;

/** Returns the current streak, which ends `GRACE_MS` after a missed day. */
function streakOf(player: Account, now: number) {
  // Dates in the form 2026-12-30 sort chronologically as text, so they can be compared directly. A
  // claim made yesterday or today keeps the streak.
  return player.dailyOn >= dateInTurkey(now - DAY - GRACE_MS) ? player.dailyStreak : 0;
}

/**
 * Keeps the contest's round and holder in the service's state, but the cooldowns only in this
 * object. The routes must therefore share one instance.
 */
export class LastClickContest {
  /**
   * For each player id, the time in milliseconds from which the player may tap again.
   */
  private readonly nextTap = new Map<string, number>();

  private readonly roundMs: number;

  constructor(private readonly service: Service) {
    // A setting of 0 also selects the default length.
    this.roundMs = service.settings.lastClickMs || lastClick.roundSecs * 1000;
  }

  /** Ends the last round if its time is up, and pays its holder the prize, however long ago that was. */
  private turnOver(now: number) {
    // Rounds are numbered from the Unix epoch, so the time alone tells which one is running, even
    // after a restart.
    const round = Math.floor(now / this.roundMs);
    const { state } = this.service;
    const game = state.lastClick;
    // This keeps the prize from being paid twice: once the new round is stored, later calls stop
    // here.
    if (game.round === round) return;
    const winner = state.accounts.get(game.holderId);
    if (winner) credit(this.service, winner, lastClick.prize);
    // Players see the last winner only if that round came directly before this one.
    state.lastClick = { round, holderId: '', lastWinnerId: game.round === round - 1 ? game.holderId : '' };
    this.service.changed();
  }

  status(player: Account, now = Date.now()) {
    this.turnOver(now);
    // Read this only after `turnOver`, which may replace the whole `lastClick` object.
    const { round, holderId, lastWinnerId } = this.service.state.lastClick;
    // The round ends where the next number begins. If that is 21:20 and it's 21:05 now, `secsLeft`
    // is 900.
    const endsAt = (round + 1) * this.roundMs;
    // Gives null if there is no such account or a block stands between the two players.
    const visibleRecord = (id: string) => {
      const account = this.service.state.accounts.get(id);
      return account && !hasBlockBetween(player, account) ? shortUserRecord(account) : null;
    };
    return {
      secsLeft: Math.ceil((endsAt - now) / 1000),
      roundSecs: this.roundMs / 1000,
      prizeChips: lastClick.prize,
      holder: visibleRecord(holderId),
      lastWinner: visibleRecord(lastWinnerId),
      cooldownLeft: Math.max(0, Math.ceil(((this.nextTap.get(player.id) ?? 0) - now) / 1000)),
      endsAt: new Date(endsAt).toISOString(),
    };
  }

  tap(player: Account, now = Date.now()) {
    // The old round must end first. Otherwise this tap would replace its holder, and the wrong
    // player would get the prize.
    this.turnOver(now);
    // A refused tap changes neither the holder nor the waiting time. The cooldown also continues
    // into the next round.
    if ((this.nextTap.get(player.id) ?? 0) > now) refuse(429, 'cooldown');
    this.nextTap.set(player.id, now + lastClick.cooldownSecs * 1000);
    this.service.state.lastClick.holderId = player.id;
    this.service.changed();
    // Passing the same `now` keeps the round from changing in between and makes `cooldownLeft`
    // start at its full value.
    return { ...this.status(player, now), cooldownSecs: lastClick.cooldownSecs };
  }
}

export function economyRoutes(app: FastifyInstance, service: Service, click: LastClickContest) {
  app.get(
    '/v1/daily/status',
    requireSignIn(service, (player) => {
      // One reading of the clock serves all three fields, so they can't disagree around midnight.
      const now = Date.now();
      return {
        streak: streakOf(player, now),
        claimedToday: player.dailyOn === dateInTurkey(now),
        resetsIn: Math.ceil((DAY - ((now + TURKEY_OFFSET_MS) % DAY)) / 1000),
      };
    }),
  );
  app.post(
    '/v1/daily/claim',
    requireSignIn(service, (player) => {
      const now = Date.now();
      // If the player has already claimed today's reward, the first response may have been lost. Send it again, but pay
      // only once.
      if (player.dailyOn !== dateInTurkey(now)) {
        // Work out the streak before changing `dailyOn`, which `streakOf` reads. A streak of 4
        // becomes 5 and pays the reward at index 4. After the last reward, the remainder is 0 and
        // the streak is 1 again.
        player.dailyStreak = (streakOf(player, now) % daily.rewards.length) + 1;
        player.dailyOn = dateInTurkey(now);
        credit(service, player, daily.rewards[player.dailyStreak - 1]);
      }
      return { chips: player.chips, streak: player.dailyStreak };
    }),
  );

  app.get(
    '/v1/wheel/status',
    requireSignIn(service, (player) => {
      const spunToday = player.wheelOn === dateInTurkey(Date.now());
      // This runs before the first spin, too, so `wheelIndex` must be a valid index even in a new
      // account.
      const { chips, label } = wheel.slices[player.wheelIndex];
      return { spunToday, ...(spunToday && { prizeChips: chips, prizeLabel: label }) };
    }),
  );
  app.post(
    '/v1/wheel/spin',
    requireSignIn(service, (player) => {
      const today = dateInTurkey(Date.now());
      if (player.wheelOn === today) refuse(409, 'already_spun');
      // `rng` must return less than 1, or the index could lie past the last slice.
      const prizeIndex = Math.floor(service.rng() * wheel.slices.length);
      // The index is stored so that the status can show today's prize again later.
      Object.assign(player, { wheelOn: today, wheelIndex: prizeIndex });
      const prizeChips = wheel.slices[prizeIndex].chips;
      credit(service, player, prizeChips);
      return { chips: player.chips, prizeIndex, prizeChips };
    }),
  );

  app.get(
    '/v1/last-click/status',
    requireSignIn(service, (player) => click.status(player)),
  );
  app.post(
    '/v1/last-click/claim',
    requireSignIn(service, (player) => click.tap(player)),
  );
}
