import { GAMES, isNewGame } from '../src/core/catalog';
import type { MatchResult } from '../src/core/progression';
import type { MatchOutcome } from '../src/games/engine';
import { HOSTED_GAMES, potShares } from '../src/games/hosts';
import { charge, credit } from './chips';
import { FEES } from './config';
import { countMatch } from './progress';
import { hasSeen, hasSeenLately, LOBBY } from './seatUse';
import type { Service } from './service';
import type { Account, MatchReport, PhoneResult, Play, Table } from './state';

// All that a match pays, and what leaving it costs.

/** Whether what the player has put in lies on the table. */
export const isAtStake = ({ play, match, reports }: Table, playerId: string) =>
  play !== null && !match?.settled && !(playerId in reports);

/** Nobody pays for a match that they have not been at since it began, or since the service was stopped. */
export const isExcused = (play: Play, { id, resident }: Account) =>
  play.hosted && !resident && !hasSeenLately(play, id);

/** The match can't be played after all: everyone has their stake back. */
export function returnStakes(service: Service, table: Table) {
  for (const { playerId } of table.seats) {
    const player = service.state.accounts.get(playerId);
    if (player && isAtStake(table, playerId)) credit(service, player, table.play!.stake);
  }
}

/** Who has left a running match, while their phone has still to say whether they give it up. */
const undecided = new WeakMap<Account, { tableId: string; play: Play }>();

const punish = (service: Service, player: Account, { stake }: Play) =>
  charge(service, player, Math.min(player.chips, stake * FEES.leaveMultiplier));

/**
 * A running match costs the stake, and a penalty when it is abandoned: what the app has warned of. `abandon` is undefined as
 * long as the phone hasn't said it.
 */
export function payForLeaving(service: Service, player: Account, table: Table, playId: number, abandon?: boolean) {
  const play = table.play!;
  // The lobby's countdown may have run out while the leave was on its way.
  if (playId === LOBBY || isExcused(play, player)) {
    credit(service, player, play.stake);
    // Where a bot plays on, it brings a stake of its own. Elsewhere the others share what they have put in themselves.
    if (GAMES[table.gameType].voice) play.pot -= play.stake;
    return;
  }
  countMatch(service, player, 'left');
  if (abandon) punish(service, player, play);
  if (abandon === undefined) undecided.set(player, { tableId: table.id, play });
}

/** True when the player had left this match before, and the phone only now says how. */
export function decideLeaving(service: Service, player: Account, tableId: string, playId: number, abandon?: boolean) {
  const left = undecided.get(player);
  if (left?.tableId !== tableId || left.play.startedAt !== playId) return false;
  undecided.delete(player);
  if (abandon) punish(service, player, left.play);
  return true;
}

/** Moves the chips of one player, and books the match. */
export function settle(
  service: Service,
  { gameType, play }: Table,
  player: Account,
  outcome: MatchResult,
  fromPot: number,
  extra = 0,
  isWalkover = false,
): MatchReport {
  const { stake, seats } = play!;
  if (extra < 0) charge(service, player, -extra);
  credit(service, player, fromPot + Math.max(0, extra));
  const isRefund = outcome === 'draw' && fromPot === stake;
  player.earned += (isRefund ? 0 : fromPot) + Math.max(0, extra);
  return {
    ok: true,
    progress: countMatch(service, player, outcome, isWalkover),
    table: {
      stake,
      pot: stake * seats,
      // The tile games show a returned stake as an amount, the others' end card says it in words when nothing was won.
      payout: isRefund && isNewGame(gameType) ? 0 : fromPot,
      extra,
    },
    chips: player.chips,
  };
}

/** Pays what a phone has played, and no more than the pot still holds. */
export function settleReported(service: Service, table: Table, player: Account, { outcome, matchId }: PhoneResult) {
  const play = table.play!;
  const fromPot = { win: play.pot, draw: Math.min(play.pot, play.stake), lose: 0 }[outcome];
  play.pot -= fromPot;
  const report = settle(service, table, player, outcome, fromPot);
  table.reports[player.id] = report;
  service.state.lastResults.set(player.id, { matchId, report });
  return report;
}

/** Pays a match of the service, whose `players` have no account where a bot sits. Whoever gets no report has the stake back. */
export function settleHosted(
  service: Service,
  table: Table,
  players: readonly (Account | undefined)[],
  played: MatchOutcome,
) {
  const play = table.play!;
  const excused = players.map((player) => player !== undefined && isExcused(play, player));
  const outcome = withoutSeats(
    played,
    players.map((player, seat) => excused[seat] && !hasSeen(play, player!.id)),
  );
  const payers = players.map((player, seat) =>
    excused[seat] && outcome[seat].outcome === 'lose' ? undefined : player,
  );
  for (const player of players) {
    if (!player || payers.includes(player)) continue;
    credit(service, player, play.stake);
    play.pot -= play.stake;
  }
  const due = outcome.map((one, seat) => (players[seat] === payers[seat] ? one : { ...one, extra: 0 }));
  const fromPot = potShares(due, play.stake, play.pot);
  const extras = fairExtras(due, payers);
  const hasGoneRound = HOSTED_GAMES[table.gameType].hasGoneRound?.(table.match!.state);
  const isWalkover = payers.filter(Boolean).length < 2 && hasGoneRound === false;
  const reports = payers.map(
    (player, seat) =>
      player && settle(service, table, player, outcome[seat].outcome, fromPot[seat], extras[seat], isWalkover),
  );
  return { outcome, reports };
}

/**
 * Nobody wins a match that they have never been at, though the clock has played for them: the other winners share their part,
 * and without any all draw.
 */
function withoutSeats(outcome: MatchOutcome, isOut: readonly boolean[]): MatchOutcome {
  if (!outcome.some(({ share }, seat) => isOut[seat] && share > 0)) return outcome;
  const left = outcome.reduce((sum, { share }, seat) => sum + (isOut[seat] ? 0 : share), 0);
  return outcome.map((one, seat) => {
    if (isOut[seat]) return { outcome: 'lose', share: 0, extra: 0 };
    return left > 0 ? { ...one, share: one.share / left } : { outcome: 'draw', share: 0, extra: 0 };
  });
}

/**
 * Chips beyond the pot. A loser gives what is there, and the winners share what was given; for the seats of bots the house
 * gives and takes.
 */
function fairExtras(outcome: MatchOutcome, players: readonly (Account | undefined)[]): number[] {
  const owed = outcome.map(({ extra }, index) => Math.max(extra, -(players[index]?.chips ?? Number.MAX_SAFE_INTEGER)));
  const given = -owed.reduce((sum, extra) => sum + Math.min(0, extra), 0);
  const claimed = owed.reduce((sum, extra) => sum + Math.max(0, extra), 0);
  return owed.map((extra) => (extra > 0 ? Math.floor((extra / claimed) * Math.min(given, claimed)) : Math.ceil(extra)));
}
