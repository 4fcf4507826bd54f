import { normalizeOptions } from '../../../core/catalog';
import type { MatchSetup, MatchState, SetupSeat } from '../../engine';
import { type Rng, shuffleWith } from '../../random';
import { GECE_PHASE_MS, type GecePhase, type GeceRole, type GeceWinner, geceRoleList, geceVampireCount } from './roles';

export type DeathCause = 'night' | 'vote' | 'hunter';

export interface GecePlayer extends SetupSeat {
  /** At the end 1 for a winner. */
  score: number;
  /** Whoever leaves is out without being dead: the role stays hidden. */
  left: boolean;
  role: GeceRole;
  dead: boolean;
  death: { cause: DeathCause; round: number } | null;
}

/** What everybody at the table knows of the match. */
export type GeceLogEntry =
  | { kind: 'night' | 'calm' | 'novote'; round: number }
  | { kind: 'death'; round: number; seat: number; cause: DeathCause; role: GeceRole }
  | { kind: 'nohunt' | 'left'; round: number; seat: number }
  | { kind: 'end'; round: number; winner: GeceWinner };

export interface SeerEntry {
  round: number;
  seat: number;
  role: GeceRole;
}

export interface GeceReveal {
  round: number;
  cause: 'vote' | 'hunter';
  /** Null when the vote put nobody out. */
  seat: number | null;
  /** How many votes each seat had; null for a shot. */
  tally: number[] | null;
}

export interface GeceState extends MatchState {
  gameType: 'gece';
  phase: GecePhase;
  /** Null only when the match is over. */
  deadline: number | null;
  tableId: string;
  tableName: string;
  stake: number;
  extended: boolean;
  daySec: number;
  /** The night's number, which the day and the vote after it keep. */
  round: number;
  players: GecePlayer[];
  /** How many were dealt. */
  vampires: number;
  /** Each seat's choice of the night; empty in every other phase, as are wishes and votes in theirs. */
  picks: (number | null)[];
  /** The seat that the doctor covered last night, and may not cover in the next one. */
  lastProtect: number | null;
  seerLog: SeerEntry[];
  /** Who wants the vote to begin. */
  ready: boolean[];
  votes: (number | null)[];
  lastNight: { round: number; victim: number | null } | null;
  reveal: GeceReveal | null;
  /** The hunter has died and has not shot yet. */
  hunterPending: boolean;
  /** Where play goes on after a morning or a reveal. */
  resume: 'day' | 'night';
  winner: GeceWinner | null;
  log: GeceLogEntry[];
}

export function geceDaySec(value: unknown): number {
  const seconds = Number(value);
  return seconds >= 10 && seconds <= 600 ? Math.round(seconds) : normalizeOptions('gece', null).day;
}

/** Nobody has chosen, asked or voted. */
export const noChoices = ({ players }: Pick<GeceState, 'players'>) => ({
  picks: players.map(() => null),
  ready: players.map(() => false),
  votes: players.map(() => null),
});

export function newGeceMatch({ seats, options, tableId, tableName, stake }: MatchSetup, rng: Rng, now: number) {
  const extended = Number(options.extended) === 1;
  const roles = shuffleWith(geceRoleList(seats.length, extended), rng);
  const players = seats.map(
    (seat, index): GecePlayer => ({ ...seat, score: 0, left: false, role: roles[index], dead: false, death: null }),
  );
  const { picks, ready, votes } = noChoices({ players });
  const match: GeceState = {
    gameType: 'gece',
    seq: 0,
    phase: 'role',
    deadline: now + GECE_PHASE_MS.role,
    matchOver: false,
    tableId,
    tableName,
    stake,
    extended,
    daySec: geceDaySec(options.day),
    round: 0,
    players,
    vampires: Math.min(geceVampireCount(seats.length), seats.length),
    picks,
    lastProtect: null,
    seerLog: [],
    ready,
    votes,
    lastNight: null,
    reveal: null,
    hunterPending: false,
    resume: 'day',
    winner: null,
    log: [],
  };
  return match;
}

export const geceLiving = (player: Pick<GecePlayer, 'dead' | 'left'> | undefined) =>
  player !== undefined && !player.dead && !player.left;

export const geceLivingSeats = ({ players }: GeceState) =>
  players.flatMap((player, seat) => (geceLiving(player) ? [seat] : []));

export const geceSeatOfRole = ({ players }: GeceState, role: GeceRole) =>
  players.findIndex((player) => player.role === role);

/** How many living players vote for each seat. */
export function geceTally({ players, votes }: GeceState): number[] {
  const counts = players.map(() => 0);
  for (const [voter, seat] of votes.entries()) {
    if (seat !== null && geceLiving(players[voter]) && geceLiving(players[seat])) counts[seat]++;
  }
  return counts;
}

export const geceReadyCount = (match: GeceState) => geceLivingSeats(match).filter((seat) => match.ready[seat]).length;

/** More than half of the living. */
export const geceReadyNeeded = (match: GeceState) => Math.floor(geceLivingSeats(match).length / 2) + 1;

export const geceVoted = (match: GeceState) =>
  geceLivingSeats(match).filter((seat) => match.votes[seat] !== null).length;

/** Everybody who does something at night has chosen, and the vampires agree. */
export function geceNightDone(match: GeceState): boolean {
  const { players, picks } = match;
  const living = geceLivingSeats(match);
  const vampires = living.filter((seat) => players[seat].role === 'vampire');
  if (vampires.length === 0) return true;
  const target = picks[vampires[0]];
  const agreed = target !== null && vampires.every((seat) => picks[seat] === target);
  const helpers = living.filter((seat) => players[seat].role === 'doctor' || players[seat].role === 'seer');
  return agreed && helpers.every((seat) => picks[seat] !== null);
}

/** Also true of a table where nobody lives any more: that is the village's. */
export function geceWinnerOf(match: GeceState): GeceWinner | null {
  const living = geceLivingSeats(match);
  const vampires = living.filter((seat) => match.players[seat].role === 'vampire').length;
  if (vampires === 0) return 'village';
  return living.length - vampires <= vampires ? 'vampires' : null;
}
