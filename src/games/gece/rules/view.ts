/*
 * Turns the full match into what one seat may see, and works out from that view what its player
 * can do. `geceViewFor` reads the match and filters secrets by the viewer's role and by who has
 * died. The remaining exported functions need only the view, so they work without the hidden
 * state. `legalFromView` lists the seats that can be chosen, and `seatAction` turns a tap on one
 * of them into an action for the rules.
 */
import type { HostClockTimes, SeatView } from '../../engine';
import {
  type DeathCause,
  type GeceEliminationRecord,
  type GeceLogEntry,
  type GeceState,
  geceCastVoteCount,
  geceLiving,
  geceLivingSeats,
  geceReadyCount,
  geceReadyNeeded,
  geceSeatOfRole,
  geceTally,
  type SeerEntry,
} from './match';
import type { GecePhase, GeceRole, GeceWinner } from './roles';
import { type GeceAction, hasWon } from './steps';

/** A view contains only the newest entries of the match's log. */
const MAX_LOG_ENTRIES = 30;

/**
 * What a role does at night. `legalFromView` uses it to select the seats on offer.
 */
export type NightAction = 'kill' | 'protect' | 'look';

/**
 * Villagers and hunters have no entry, so their `nightAction` is null and they get no choice at
 * night.
 */
const NIGHT_ACTIONS: Partial<Record<GeceRole, NightAction>> = { vampire: 'kill', doctor: 'protect', seer: 'look' };

export interface GeceViewSeat {
  seat: number;
  id: string;
  name: string;
  avatarUrl: string | null;
  level: number;
  isVip: boolean;
  alive: boolean;
  /**
   * Leaving the table doesn't set this, so a player who left alive keeps a hidden role until the
   * match ends.
   */
  dead: boolean;
  left: boolean;
  death: { cause: DeathCause; round: number } | null;
  /** Null while the viewer may not know the role */
  role: GeceRole | null;
  /**
   * Whether the role is open to the whole table. `role` can be filled while this is false, for
   * example for a player the seer has looked at.
   */
  revealed: boolean;
  score: number;
}

/** The match as far as one seat may know it */
export interface GeceView extends SeatView {
  gameType: 'gece';
  phase: GecePhase;
  tableId: string;
  tableName: string;
  round: number;
  extended: boolean;
  daySec: number;
  vampires: number;
  mySeat: number;
  myRole: GeceRole | null;
  myAlive: boolean;
  seats: GeceViewSeat[];
  aliveCount: number;
  nightAction: NightAction | null;
  /**
   * Filled only at night, and null until the viewer has chosen.
   */
  myTarget: number | null;
  /** The choice of each living vampire, including the viewer if they are alive. Null unless the viewer is a vampire. */
  pack: { seat: number; target: number | null }[] | null;
  /**
   * Null unless the viewer is the doctor, because it would give away whom the doctor protected.
   */
  lastProtect: number | null;
  seerLog: SeerEntry[] | null;
  lastNight: { round: number; victim: number | null; role: GeceRole | null } | null;
  ready: { count: number; needed: number; mine: boolean } | null;
  /**
   * Everybody sees the votes per seat, but only their own choice in `mine`.
   */
  vote: { tally: number[]; voted: number; voters: number; mine: number | null } | null;
  reveal: (GeceEliminationRecord & { role: GeceRole | null }) | null;
  hunter: { seat: number; mine: boolean } | null;
  winner: GeceWinner | null;
  /**
   * Null until the match is over, and for a viewer without a seat in it.
   */
  iWon: boolean | null;
  log: GeceLogEntry[];
}

/**
 * Also works for a seat without a player, which gets a view without a role or private knowledge. A
 * deadline in `clock` takes precedence over the one in the match. Nested records are copied, so
 * changing them in the view doesn't change the match.
 */
export function geceViewFor(match: GeceState, seat: number, clock?: HostClockTimes): GeceView {
  const { phase, players, picks, matchOver, lastNight, reveal, winner } = match;
  const me = players[seat];
  const myAlive = geceLiving(me);
  // Skips the check in `visibleRole`, so use it only for seats whose role is public. The victim of
  // the night and the seat of a reveal have both died.
  const roleAt = (other: number | null) => (other === null ? null : players[other].role);
  return {
    gameType: 'gece',
    seq: match.seq,
    tableId: match.tableId,
    tableName: match.tableName,
    phase,
    deadline: clock?.deadline ?? match.deadline,
    serverNow: clock?.serverNow,
    round: match.round,
    extended: match.extended,
    daySec: match.daySec,
    vampires: match.vampires,
    mySeat: seat,
    myRole: me?.role ?? null,
    myAlive,
    seats: players.map((player, index) => ({
      seat: index,
      id: player.id,
      name: player.name,
      avatarUrl: player.avatarUrl,
      level: player.level,
      isVip: player.isVip,
      alive: geceLiving(player),
      dead: player.dead,
      left: player.left,
      death: player.death && { ...player.death },
      role: visibleRole(match, seat, index),
      revealed: matchOver || player.dead,
      score: player.score,
    })),
    aliveCount: geceLivingSeats(match).length,
    nightAction: (myAlive && NIGHT_ACTIONS[me.role]) || null,
    myTarget: phase === 'night' ? (picks[seat] ?? null) : null,
    pack:
      me?.role === 'vampire'
        ? geceLivingSeats(match)
            .filter((other) => players[other].role === 'vampire')
            .map((other) => ({ seat: other, target: phase === 'night' ? picks[other] : null }))
        : null,
    lastProtect: me?.role === 'doctor' ? match.lastProtect : null,
    seerLog: me?.role === 'seer' ? match.seerLog.map((entry) => ({ ...entry })) : null,
    lastNight: lastNight && { ...lastNight, role: roleAt(lastNight.victim) },
    ready:
      phase === 'day'
        ? { count: geceReadyCount(match), needed: geceReadyNeeded(match), mine: match.ready[seat] ?? false }
        : null,
    vote:
      phase === 'vote'
        ? {
            tally: geceTally(match),
            voted: geceCastVoteCount(match),
            voters: geceLivingSeats(match).length,
            mine: match.votes[seat] ?? null,
          }
        : null,
    reveal: reveal && { ...reveal, tally: reveal.tally && [...reveal.tally], role: roleAt(reveal.seat) },
    hunter: phase === 'hunter' ? hunterOf(match, seat) : null,
    winner,
    iWon: matchOver && me ? hasWon(me, winner) : null,
    matchOver,
    log: match.log.slice(-MAX_LOG_ENTRIES).map((entry) => ({ ...entry })),
  };
}

/**
 * Names the hunter to everybody, which is fine only during the hunter's phase, when that player
 * has died and the role is open.
 */
function hunterOf(match: GeceState, viewer: number) {
  const seat = geceSeatOfRole(match, 'hunter');
  return { seat, mine: seat === viewer };
}

/**
 * Decides who may know a role; public knowledge comes first, then what the viewer knows privately.
 * Viewers who have died keep that private knowledge.
 */
function visibleRole({ matchOver, players, seerLog }: GeceState, viewer: number, seat: number): GeceRole | null {
  const { dead, role } = players[seat];
  if (matchOver || dead) return role;
  const me = players[viewer];
  if (!me) return null;
  if (seat === viewer) return role;
  // Vampires learn only who their companions are. For all other seats they get null, not the
  // actual role.
  if (me.role === 'vampire') return role === 'vampire' ? role : null;
  if (me.role === 'seer') return seerLog.find((entry) => entry.seat === seat)?.role ?? null;
  return null;
}

/** What the player may do now, and to whom */
export type GeceLegal =
  | { type: 'target'; action: NightAction; seats: number[] }
  | { type: 'vote' | 'hunt'; seats: number[] }
  | { type: 'ready'; on: boolean; seats: number[] };

/**
 * Follows the same rules as `whyNot` in steps.ts, so change both together, or the table offers
 * moves that are refused. Returns null in phases without a choice, such as the morning.
 */
export function legalFromView(view: GeceView): GeceLegal | null {
  const { phase, mySeat, nightAction } = view;
  if (view.matchOver || !view.myRole) return null;
  const living = view.seats.filter((seat) => seat.alive).map(({ seat }) => seat);
  const others = living.filter((seat) => seat !== mySeat);
  // Comes before the check for living players, because the hunter is dead when they shoot.
  if (phase === 'hunter') return view.hunter?.mine ? { type: 'hunt', seats: others } : null;
  if (!view.myAlive) return null;
  // Offers the opposite of the current mark, so the same button sets and withdraws it.
  if (phase === 'day') return { type: 'ready', on: !view.ready?.mine, seats: [] };
  if (phase === 'vote') return { type: 'vote', seats: others };
  if (phase !== 'night' || !nightAction) return null;
  // A vampire's view shows the roles of companions and null for the other living seats, so the
  // first filter removes only the pack. A null `lastProtect` excludes nobody, and the doctor's own
  // seat stays in the list.
  const seats = {
    kill: living.filter((seat) => geceSeatRole(view, seat) !== 'vampire'),
    protect: living.filter((seat) => seat !== view.lastProtect),
    look: others,
  }[nightAction];
  return { type: 'target', action: nightAction, seats };
}

/** Returns the action for a tap on a seat, or null if the tap does nothing. */
export function seatAction(legal: GeceLegal | null, seat: number): Exclude<GeceAction, { type: 'ready' }> | null {
  if (!legal || legal.type === 'ready' || !legal.seats.includes(seat)) return null;
  // The types of `GeceLegal` and `GeceAction` share their names, so the type can be passed on as
  // it is.
  return { type: legal.type, seat };
}

/**
 * Returns all tied seats, unlike `resolveVote`, which eliminates nobody in a tie. A tally of 0, 2,
 * 2 gives seats 1 and 2 with 2 votes. Without votes, or outside the vote, the list is empty.
 */
export function geceVoteLeaders({ vote }: Pick<GeceView, 'vote'>): { seats: number[]; votes: number } {
  const tally = vote?.tally ?? [];
  const votes = Math.max(0, ...tally);
  return { seats: votes > 0 ? tally.flatMap((count, seat) => (count === votes ? [seat] : [])) : [], votes };
}

/**
 * Returns how many vampires are left. A vampire who leaves the table alive counts until the end of the match, because
 * the number mustn't reveal their role.
 */
export function geceVampiresLeft({ matchOver, seats, vampires }: GeceView): number {
  // With three vampires of whom one died and one left, the result is 3 - 1 = 2 during the match.
  // Once it is over, only the one still alive counts.
  const count = (which: 'alive' | 'dead') => seats.filter((seat) => seat[which] && seat.role === 'vampire').length;
  return matchOver ? count('alive') : vampires - count('dead');
}

/**
 * Null means either that the role is hidden from the viewer or that the seat doesn't exist.
 */
export const geceSeatRole = ({ seats }: Pick<GeceView, 'seats'>, seat: number): GeceRole | null =>
  seats[seat]?.role ?? null;
