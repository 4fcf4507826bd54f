import { normalizeOptions } from '../../../core/catalog';
import type { MatchSetup, MatchState, SetupSeat } from '../../engine';
import { type Rng, shuffleWith } from '../../random';
import { GECE_PHASE_MS, type GecePhase, type GeceRole, type GeceWinner, geceRoleList, geceVampireCount } from './roles';

export type DeathCause = 'night' | 'vote' | 'hunter';

export interface GecePlayer extends SetupSeat {
  /** 1 for a winner at the end of the match, otherwise 0 */
  score: number;
  /**
   * Whether the player has left the table. Somebody who leaves alive is out of the game but not `dead`, so their role
   * isn't revealed until the end.
   */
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

export interface GeceEliminationRecord {
  round: number;
  cause: 'vote' | 'hunter';
  /** The seat that was eliminated; null if the vote eliminated nobody */
  seat: number | null;
  /** Number of votes for each seat; null if the hunter eliminated the player */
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
  /** Number of the latest night, which may be over already; 0 before the first one */
  round: number;
  players: GecePlayer[];
  /** Number of vampires that were dealt */
  vampires: number;
  /** Each seat's choice at night. This list, `ready` and `votes` are reset whenever a phase begins. */
  picks: (number | null)[];
  /** The seat that the doctor protected last night and may not protect in the next one */
  lastProtect: number | null;
  seerLog: SeerEntry[];
  /** Whether each seat wants the vote to begin */
  ready: boolean[];
  votes: (number | null)[];
  lastNight: { round: number; victim: number | null } | null;
  reveal: GeceEliminationRecord | null;
  /** Whether the current morning or reveal shows the hunter's death. The hunter may shoot after that. */
  hunterPending: boolean;
  /** The phase that follows the current morning or reveal, unless the hunter shoots first or the match ends */
  resume: 'day' | 'night';
  winner: GeceWinner | null;
  log: GeceLogEntry[];
}

export function geceDaySec(value: unknown): number {
  const seconds = Number(value);
  return seconds >= 10 && seconds <= 600 ? Math.round(seconds) : normalizeOptions('gece', null).day;
}

/** Returns the values that `picks`, `ready` and `votes` have at the beginning of a phase. */
export const createEmptyPlayerChoices = ({ players }: Pick<GeceState, 'players'>) => ({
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
  const { picks, ready, votes } = createEmptyPlayerChoices({ players });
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

export const geceCastVoteCount = (match: GeceState) =>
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

/** Returns the winner, or null if nobody has won yet. If nobody is left alive, the village wins. */
export function geceWinnerOf(match: GeceState): GeceWinner | null {
  const living = geceLivingSeats(match);
  const vampires = living.filter((seat) => match.players[seat].role === 'vampire').length;
  if (vampires === 0) return 'village';
  return living.length - vampires <= vampires ? 'vampires' : null;
}
