import { GAMES, isNewGame } from '../src/core/catalog';
import type { MatchResult } from '../src/core/progression';
import type { MatchOutcome } from '../src/games/engine';
import { HOSTED_GAME_DEFINITIONS, splitPot } from '../src/games/hosts';
import { charge, credit } from './chips';
import { CHAT_AND_LEAVE_FEES } from './config';
import { addMatchToProgress } from './progress';
import { hasEnteredMatch, hasEnteredMatchSinceRestart, PLAY_ID_WITHOUT_MATCH } from './seatUse';
import type { Service } from './service';
import type { Account, ReportedMatchResult, SettledMatchResult, StakedMatch, Table } from './state';

// Payouts of matches, and the cost of leaving them.

/** Whether the player's stake is still in play. */
export const hasStakeInPlay = ({ play, match, reports }: Table, playerId: string) =>
  play !== null && !match?.settled && !(playerId in reports);

/**
 * Whether the player needn't pay for the match, because they have never seen it. If the service was restarted during
 * the match, only the time since then counts.
 */
export const isExcusedFromStake = (play: StakedMatch, { id, resident }: Account) =>
  play.hosted && !resident && !hasEnteredMatchSinceRestart(play, id);

/** Refunds the stakes that are still in play, because the match can't go on. */
export function returnStakes(service: Service, table: Table) {
  for (const { playerId } of table.seats) {
    const player = service.state.accounts.get(playerId);
    if (player && hasStakeInPlay(table, playerId)) credit(service, player, table.play!.stake);
  }
}

/** Players who have left a running match, but whose phone hasn't said yet whether they abandon it. */
const undecided = new WeakMap<Account, { tableId: string; play: StakedMatch }>();

const chargePenalty = (service: Service, player: Account, { stake }: StakedMatch) =>
  charge(service, player, Math.min(player.chips, stake * CHAT_AND_LEAVE_FEES.leaveMultiplier));

/**
 * Settles the cost of leaving a running match. The player loses the stake and, if they `abandon` the match, also pays a
 * penalty. `abandon` is undefined if the phone hasn't said yet whether they do. Players who left from the lobby or are
 * excused get their stake back.
 */
export function settleLeavingCost(service: Service, player: Account, table: Table, playId: number, abandon?: boolean) {
  const play = table.play!;
  // The countdown may have ended while the player's request to leave the lobby was on its way.
  if (playId === PLAY_ID_WITHOUT_MATCH || isExcusedFromStake(play, player)) {
    credit(service, player, play.stake);
    // In most games, a bot takes the seat and brings its own stake. Voice games have no bots, so the pot gets smaller.
    if (GAMES[table.gameType].voice) play.pot -= play.stake;
    return;
  }
  addMatchToProgress(service, player, 'left');
  if (abandon) chargePenalty(service, player, play);
  if (abandon === undefined) undecided.set(player, { tableId: table.id, play });
}

/**
 * Handles a match that the player has already left, but without saying whether they abandon it. If `abandon` is true
 * now, they pay the penalty. Returns false if there is no such match.
 */
export function settleLeavingPenalty(
  service: Service,
  player: Account,
  tableId: string,
  playId: number,
  abandon?: boolean,
) {
  const leftMatch = undecided.get(player);
  if (leftMatch?.tableId !== tableId || leftMatch.play.startedAt !== playId) return false;
  undecided.delete(player);
  if (abandon) chargePenalty(service, player, leftMatch.play);
  return true;
}

/** Pays one player at the end of a match, or charges them, and records the match. */
export function settleMatchForPlayer(
  service: Service,
  { gameType, play }: Table,
  player: Account,
  outcome: MatchResult,
  fromPot: number,
  extra = 0,
  isWalkover = false,
): SettledMatchResult {
  const { stake, seats } = play!;
  if (extra < 0) charge(service, player, -extra);
  credit(service, player, fromPot + Math.max(0, extra));
  const isRefund = outcome === 'draw' && fromPot === stake;
  player.earned += (isRefund ? 0 : fromPot) + Math.max(0, extra);
  return {
    ok: true,
    progress: addMatchToProgress(service, player, outcome, isWalkover),
    table: {
      stake,
      pot: stake * seats,
      // 101 and Okey show a returned stake as an amount. The end card of the other games says in words that it was
      // returned.
      payout: isRefund && isNewGame(gameType) ? 0 : fromPot,
      extra,
    },
    chips: player.chips,
  };
}

/** Pays out a result that a phone reports, up to what is left in the pot. */
export function settleReportedMatch(
  service: Service,
  table: Table,
  player: Account,
  { outcome, matchId }: ReportedMatchResult,
) {
  const play = table.play!;
  const fromPot = { win: play.pot, draw: Math.min(play.pot, play.stake), lose: 0 }[outcome];
  play.pot -= fromPot;
  const report = settleMatchForPlayer(service, table, player, outcome, fromPot);
  table.reports[player.id] = report;
  service.state.lastResults.set(player.id, { matchId, report });
  return report;
}

/**
 * Settles a match on the service. `players` contains undefined for the seats of bots and of players who have left.
 * Players who get their stake back because they weren't there get no report.
 */
export function settleHostedMatch(
  service: Service,
  table: Table,
  players: readonly (Account | undefined)[],
  matchOutcome: MatchOutcome,
) {
  const play = table.play!;
  const excused = players.map((player) => player !== undefined && isExcusedFromStake(play, player));
  const outcome = denyWins(
    matchOutcome,
    players.map((player, seat) => excused[seat] && !hasEnteredMatch(play, player!.id)),
  );
  const payers = players.map((player, seat) =>
    excused[seat] && outcome[seat].outcome === 'lose' ? undefined : player,
  );
  for (const player of players) {
    if (!player || payers.includes(player)) continue;
    credit(service, player, play.stake);
    play.pot -= play.stake;
  }
  const payable = outcome.map((one, seat) => (players[seat] === payers[seat] ? one : { ...one, extra: 0 }));
  const fromPot = splitPot(payable, play.stake, play.pot);
  const extras = fairExtras(payable, payers);
  const hasGoneRound = HOSTED_GAME_DEFINITIONS[table.gameType].hasGoneRound?.(table.match!.state);
  const isWalkover = payers.filter(Boolean).length < 2 && hasGoneRound === false;
  const reports = payers.map(
    (player, seat) =>
      player &&
      settleMatchForPlayer(service, table, player, outcome[seat].outcome, fromPot[seat], extras[seat], isWalkover),
  );
  return { outcome, reports };
}

/**
 * Takes the win from players who were never at the match. They may have won only because the service played for them.
 * The other winners get their share. If there are none, everybody else draws.
 */
function denyWins(outcome: MatchOutcome, isAbsent: readonly boolean[]): MatchOutcome {
  if (!outcome.some(({ share }, seat) => isAbsent[seat] && share > 0)) return outcome;
  const remainingShare = outcome.reduce((sum, { share }, seat) => sum + (isAbsent[seat] ? 0 : share), 0);
  return outcome.map((one, seat) => {
    if (isAbsent[seat]) return { outcome: 'lose', share: 0, extra: 0 };
    return remainingShare > 0 ? { ...one, share: one.share / remainingShare } : { outcome: 'draw', share: 0, extra: 0 };
  });
}

/**
 * Returns the chips that each seat wins (or, if negative, pays) besides the pot. Losers pay no more than they have, and
 * the winners share what was paid. The house pays for bots, and keeps what they win.
 */
function fairExtras(outcome: MatchOutcome, players: readonly (Account | undefined)[]): number[] {
  const affordable = outcome.map(({ extra }, index) =>
    Math.max(extra, -(players[index]?.chips ?? Number.MAX_SAFE_INTEGER)),
  );
  const paid = -affordable.reduce((sum, extra) => sum + Math.min(0, extra), 0);
  const claimed = affordable.reduce((sum, extra) => sum + Math.max(0, extra), 0);
  return affordable.map((extra) =>
    extra > 0 ? Math.floor((extra / claimed) * Math.min(paid, claimed)) : Math.ceil(extra),
  );
}
