import { normalizeOptions } from '../../../core/catalog';
import type { MatchSetup, MatchState, SetupSeat } from '../../engine';
import { type Rng, shuffleWith } from '../../random';
import { GECE_PHASE_MS, type GecePhase, type GeceRole, type GeceWinner, geceRoleList, geceVampireCount } from './roles';

export type DeathCause = 'night' | 'vote' | 'hunter';

export interface GecePlayer extends SetupSeat {
  /** At the end of the match, 1 for a winner */
  score: number;
  /** A player who leaves is out but not dead: their role stays hidden. */
  left: boolean;
  role: GeceRole;
  dead: boolean;
  death: { cause: DeathCause; round: number } | null;
}

/** Something that everybody at the table knows about the match */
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
  /** Null if the vote eliminated nobody */
  seat: number | null;
  /** Number of votes for each seat; null for a shot */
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
  /** Number of the night; the day and the vote after it keep it */
  round: number;
  players: GecePlayer[];
  /** Number of vampires that were dealt */
  vampires: number;
  /** Each seat's choice at night. Empty in every other phase, just as `ready` and `votes` are outside theirs. */
  picks: (number | null)[];
  /** The seat that the doctor protected last night and may not protect in the next one */
  lastProtect: number | null;
  seerLog: SeerEntry[];
  /** Whether each seat wants the vote to begin */
  ready: boolean[];
  votes: (number | null)[];
  lastNight: { round: number; victim: number | null } | null;
  reveal: GeceReveal | null;
  /** The hunter has died and hasn't shot yet. */
  hunterPending: boolean;
  /** The phase that follows a morning or a reveal */
  resume: 'day' | 'night';
  winner: GeceWinner | null;
  log: GeceLogEntry[];
}

export function geceDaySec(value: unknown): number {
  const seconds = Number(value);
  return seconds >= 10 && seconds <= 600 ? Math.round(seconds) : normalizeOptions('gece', null).day;
}

/** Returns empty choices, vote requests and votes. */
export const emptyChoices = ({ players }: Pick<GeceState, 'players'>) => ({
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
  const { picks, ready, votes } = emptyChoices({ players });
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

/** Returns the number of living players who vote for each seat. */
export function geceTally({ players, votes }: GeceState): number[] {
  const counts = players.map(() => 0);
  for (const [voter, seat] of votes.entries()) {
    if (seat !== null && geceLiving(players[voter]) && geceLiving(players[seat])) counts[seat]++;
  }
  return counts;
}

export const geceReadyCount = (match: GeceState) => geceLivingSeats(match).filter((seat) => match.ready[seat]).length;

/** Returns how many players have to ask for a vote: more than half of the living. */
export const geceReadyNeeded = (match: GeceState) => Math.floor(geceLivingSeats(match).length / 2) + 1;

export const geceVotedSeatCount = (match: GeceState) =>
  geceLivingSeats(match).filter((seat) => match.votes[seat] !== null).length;

/** Whether everybody with a task at night has chosen, and the vampires agree. */
export function geceNightDone(match: GeceState): boolean {
  const { players, picks } = match;
  const living = geceLivingSeats(match);
  const vampires = living.filter((seat) => players[seat].role === 'vampire');
  if (vampires.length === 0) return true;
  const target = picks[vampires[0]];
  const isAgreed = target !== null && vampires.every((seat) => picks[seat] === target);
  const helpers = living.filter((seat) => players[seat].role === 'doctor' || players[seat].role === 'seer');
  return isAgreed && helpers.every((seat) => picks[seat] !== null);
}

/** Returns the winner, or null if play continues. If nobody is left alive, the village wins. */
export function geceWinnerOf(match: GeceState): GeceWinner | null {
  const living = geceLivingSeats(match);
  const vampires = living.filter((seat) => match.players[seat].role === 'vampire').length;
  if (vampires === 0) return 'village';
  return living.length - vampires <= vampires ? 'vampires' : null;
}
