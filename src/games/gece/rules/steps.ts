/*
 * Runs a Gece match as a state machine: each entry point takes the current match and hands back a
 * new one with the events that the table should hear about. Player actions, timer ticks and
 * departures come in separately, but all of them end in the same phase functions. A phase function
 * settles the choices made, records deaths and opens the next phase. After a morning or a reveal,
 * `continueMatch` decides between the hunter's shot, the end and the next phase, guided by the
 * `hunterPending` and `resume` fields that earlier steps left in the match.
 */
import { accept, type GameEvent, refuse, replaceAt, type StepResult } from '../../engine';
import type { Rng } from '../../random';
import {
  createEmptyPlayerChoices,
  type DeathCause,
  type GeceLogEntry,
  type GeceState,
  geceCastVoteCount,
  geceLiving,
  geceLivingSeats,
  geceNightDone,
  geceReadyCount,
  geceReadyNeeded,
  geceSeatOfRole,
  geceTally,
  geceWinnerOf,
} from './match';
import {
  GECE_MAX_PLAYERS,
  GECE_MAX_ROUNDS,
  GECE_PHASE_MS,
  type GecePhase,
  type GeceRole,
  type GeceWinner,
  geceTeamOf,
} from './roles';

/**
 * What a player may send. `seat` is the seat aimed at, not the sender's, which is passed
 * separately. A `ready` with `on: false` withdraws an earlier wish to vote.
 */
export type GeceAction =
  | { type: 'target'; seat: number }
  | { type: 'vote'; seat: number }
  | { type: 'hunt'; seat: number }
  | { type: 'ready'; on: boolean };

/** Choices at night aren't events, because events go to everybody at the table. */
export type GeceEvent =
  | { kind: 'phase'; phase: GecePhase; round: number; deadline: number | null }
  | { kind: 'death'; seat: number; cause: DeathCause; role: GeceRole }
  | { kind: 'calm' | 'novote'; round: number }
  | { kind: 'vote'; voted: number; voters: number }
  | { kind: 'ready'; count: number; needed: number }
  | { kind: 'left'; seat: number }
  | { kind: 'over'; winner: GeceWinner };

type Step = StepResult<GeceState, GeceEvent & GameEvent>;

/** A step in progress. `events` collects what happens, in order. */
interface StepContext {
  /**
   * Every deadline of the step counts from this time, in milliseconds.
   */
  now: number;
  /** Absent when a player acts, because the result of an action never depends on chance */
  rng?: Rng;
  /**
   * The functions below push into this one array, whereas they replace the match with a copy.
   */
  events: GeceEvent[];
}

/**
 * Accepts whole numbers from 0 to 9, so '3', 2.5 and NaN fail. The limit is the largest table, so
 * seat 8 passes even with six players; `whyNot` looks at the actual player.
 */
const isSeat = (value: unknown) =>
  Number.isInteger(value) && (value as number) >= 0 && (value as number) < GECE_MAX_PLAYERS;

/**
 * Checks only the shape of an action. Whether the phase and the role allow it is up to `whyNot`.
 */
export function isGeceAction(value: unknown): value is GeceAction {
  if (typeof value !== 'object' || value === null) return false;
  const { type, seat, on } = value as { type?: unknown; seat?: unknown; on?: unknown };
  if (type === 'ready') return typeof on === 'boolean';
  return (type === 'target' || type === 'vote' || type === 'hunt') && isSeat(seat);
}

/**
 * Checks the shape before the rules, because `whyNot` uses `action.seat` as an index. The context
 * has no `rng`, so a night that ends through an action falls back to the default of `nightVictim`.
 */
export function applyGeceAction(match: GeceState, seat: number, action: GeceAction, now: number): Step {
  if (!isGeceAction(action)) return refuse('Geçersiz hamle.');
  const reason = whyNot(match, seat, action);
  if (reason) return refuse(reason);
  const context: StepContext = { now, events: [] };
  return accept(match, act(match, seat, action, context), context.events);
}

/** Ends the current phase if its time is up, and refuses otherwise. */
export function geceTick(match: GeceState, now: number, rng: Rng): Step {
  if (match.phase === 'over' || match.deadline === null) return refuse('Oyun bitti.');
  // A tick exactly at the deadline already ends the phase.
  if (now < match.deadline) return refuse('Süre dolmadı.');
  const context: StepContext = { now, rng, events: [] };
  // The type demands an entry for each phase except 'over', which has returned above, so a new
  // phase doesn't compile until it has an ending here.
  const phaseEnds: Record<Exclude<GecePhase, 'over'>, (match: GeceState, context: StepContext) => GeceState> = {
    role: startNight,
    night: resolveNight,
    morning: continueMatch,
    day: startVote,
    vote: resolveVote,
    reveal: continueMatch,
    hunter: skipHunt,
  };
  return accept(match, phaseEnds[match.phase](match, context), context.events);
}

/** Lets a player leave. Their own choices are reset, and so are those of others who had chosen them. */
export function geceLeave(match: GeceState, seat: number, now: number, rng: Rng): Step {
  const leaver = match.players[seat];
  if (match.phase === 'over') return refuse('Oyun bitti.');
  if (!leaver) return refuse('Bu masada oyuncu değilsin.');
  if (leaver.left) return refuse('Zaten masadan ayrıldın.');

  // Clears the choices made by this seat and those aimed at it. If seats 0 and 1 chose 2 and seat
  // 2 chose 0, all three become null when seat 2 leaves, and seats 0 and 1 can choose again.
  const clearSeat = (choices: GeceState['votes']) =>
    choices.map((choice, chooser) => (chooser === seat || choice === seat ? null : choice));
  // Neither the log entry nor the event carries the role, and `dead` stays as it was, so leaving
  // doesn't disclose what the player was.
  const next = log(
    {
      ...match,
      players: replaceAt(match.players, seat, { ...leaver, left: true }),
      ready: replaceAt(match.ready, seat, false),
      picks: clearSeat(match.picks),
      votes: clearSeat(match.votes),
    },
    { kind: 'left', round: match.round, seat },
  );
  // The departure is the first event, so a phase that ends because of it is announced afterwards.
  const context: StepContext = { now, rng, events: [{ kind: 'left', seat }] };
  return accept(match, afterLeave(next, leaver.role, context), context.events);
}

/**
 * Checks whether the departure decides the match or completes the current phase. `match` must
 * already have the player marked as left and their choices cleared, because the counts are taken
 * from it.
 */
function afterLeave(match: GeceState, role: GeceRole, context: StepContext): GeceState {
  const { phase } = match;
  // The winner stays open during the hunter's phase, since the shot can still change it. Only the
  // hunter's own departure ends the phase early.
  if (phase === 'hunter') return role === 'hunter' ? skipHunt(match, context) : match;
  // A morning or a reveal shows who has died. The winner is announced after that.
  if (phase === 'morning' || phase === 'reveal') return match;
  const winner = geceWinnerOf(match);
  if (winner) return endGame(match, winner, context);
  if (phase === 'night' && geceNightDone(match)) return resolveNight(match, context);
  if (phase === 'day' && geceReadyCount(match) >= geceReadyNeeded(match)) return startVote(match, context);
  // With five living players and four votes, the departure of the fifth leaves four of four, so
  // the vote is settled at once. If one of those votes was for the leaver, it has been cleared and
  // the vote goes on.
  if (phase === 'vote' && geceCastVoteCount(match) >= geceLivingSeats(match).length) return resolveVote(match, context);
  return match;
}

/**
 * Returns the reason to refuse an action, or null if it is allowed. `act` relies on this and
 * checks nothing itself.
 */
function whyNot(match: GeceState, seat: number, action: GeceAction): string | null {
  const { phase, players } = match;
  const player = players[seat];
  if (phase === 'over') return 'Oyun bitti.';
  if (!player) return 'Bu masada oyuncu değilsin.';
  if (player.left) return 'Masadan ayrıldın.';
  // Must come before the check for dead players, because the hunter shoots after dying.
  if (action.type === 'hunt') {
    if (phase !== 'hunter') return 'Şu an avcı sırası değil.';
    if (player.role !== 'hunter') return 'Yalnız Avcı birini yanına alabilir.';
    return geceLiving(players[action.seat]) ? null : 'Yalnız yaşayan birini seçebilirsin.';
  }
  if (player.dead) return 'Elendin; artık yalnız izleyebilirsin.';
  switch (action.type) {
    case 'target':
      if (phase !== 'night') return 'Seçim yalnız gece yapılır.';
      if (!geceLiving(players[action.seat])) return 'Yalnız yaşayan birini seçebilirsin.';
      return whyNotAtNight(match, seat, action.seat);
    case 'vote':
      if (phase !== 'vote') return 'Şu an oylama yok.';
      if (action.seat === seat) return 'Kendine oy veremezsin.';
      return geceLiving(players[action.seat]) ? null : 'Yalnız yaşayan birine oy verebilirsin.';
    case 'ready':
      return phase === 'day' ? null : 'Şu an tartışma evresi değil.';
  }
}

/**
 * Night rules by role. Needs a target that `whyNot` has found to be living, since it reads that
 * player's role directly. The doctor may choose their own seat; the vampires and the seer may not.
 */
function whyNotAtNight({ players, lastProtect }: GeceState, seat: number, target: number): string | null {
  switch (players[seat].role) {
    case 'vampire':
      if (target === seat) return 'Kendini seçemezsin.';
      return players[target].role === 'vampire' ? 'Vampir arkadaşını seçemezsin.' : null;
    case 'doctor':
      // `lastProtect` holds only the previous night's protection. If the doctor protects seat 3 on
      // night 1 and nobody on night 2, it is null on night 3 and seat 3 is allowed again.
      return target === lastProtect ? 'Aynı kişiyi iki gece üst üste koruyamazsın.' : null;
    case 'seer':
      return target === seat ? 'Kendine bakamazsın; başka birini seç.' : null;
    default:
      return 'Gece senin bir görevin yok; uyu.';
  }
}

/**
 * Carries out an action that `whyNot` has allowed. A new choice overwrites the old one, and the
 * phase ends as soon as the choice completes it.
 */
function act(match: GeceState, seat: number, action: GeceAction, context: StepContext): GeceState {
  switch (action.type) {
    case 'target': {
      const next = { ...match, picks: replaceAt(match.picks, seat, action.seat) };
      return geceNightDone(next) ? resolveNight(next, context) : next;
    }
    case 'ready': {
      const next = { ...match, ready: replaceAt(match.ready, seat, action.on) };
      // Counted before `startVote`, which resets the ready marks. The count is also announced
      // before the new phase.
      const count = geceReadyCount(next);
      const needed = geceReadyNeeded(next);
      context.events.push({ kind: 'ready', count, needed });
      return count >= needed ? startVote(next, context) : next;
    }
    case 'vote': {
      const next = { ...match, votes: replaceAt(match.votes, seat, action.seat) };
      const voted = geceCastVoteCount(next);
      const voters = geceLivingSeats(next).length;
      context.events.push({ kind: 'vote', voted, voters });
      return voted >= voters ? resolveVote(next, context) : next;
    }
    case 'hunt': {
      // Has no tally, because no vote led to this death. `resume` keeps its value from the night
      // or vote that killed the hunter, so the match continues from there after the reveal.
      const reveal = { round: match.round, cause: 'hunter' as const, seat: action.seat, tally: null };
      return openPhase({ ...kill(match, action.seat, 'hunter', context), reveal }, 'reveal', context);
    }
  }
}

/**
 * Copies the log instead of pushing to it, so the match passed in stays unchanged.
 */
const log = (match: GeceState, entry: GeceLogEntry): GeceState => ({ ...match, log: [...match.log, entry] });

/** Starts a phase and resets the choices of the previous one. */
function openPhase(match: GeceState, phase: Exclude<GecePhase, 'over'>, { now, events }: StepContext): GeceState {
  // Counts from now, not from the previous deadline, so a late tick doesn't shorten the next
  // phase. A `daySec` of 90 gives 90,000 ms.
  const deadline = now + (phase === 'day' ? match.daySec * 1000 : GECE_PHASE_MS[phase]);
  events.push({ kind: 'phase', phase, round: match.round, deadline });
  // The empty choices must come after `...match`, or the old ones would survive into the new
  // phase. Callers therefore read picks and votes before they open a phase.
  return { ...match, ...createEmptyPlayerChoices(match), phase, deadline };
}

/**
 * The only place where the round goes up, so a night shares its number with the day and vote after
 * it. After round 20 the match ends in a draw instead.
 */
function startNight(match: GeceState, context: StepContext): GeceState {
  if (match.round >= GECE_MAX_ROUNDS) return endGame(match, 'draw', context);
  const round = match.round + 1;
  return openPhase(log({ ...match, round }, { kind: 'night', round }), 'night', context);
}

const startVote = (match: GeceState, context: StepContext) => openPhase(match, 'vote', context);

/**
 * Reads all the night's choices before anybody is killed, so a doctor who dies this night still
 * protects their target.
 */
function resolveNight(match: GeceState, context: StepContext): GeceState {
  const { round, players, picks } = match;
  const victim = nightVictim(match, context.rng);
  const protectedSeat = choiceOf(match, 'doctor');
  // The seer learns the role even if the vampires kill the seer this night.
  const seenSeat = choiceOf(match, 'seer');
  const seerLog =
    seenSeat === null ? match.seerLog : [...match.seerLog, { round, seat: seenSeat, role: players[seenSeat].role }];
  // `lastProtect` becomes null when no protection counted, which lifts the ban for the next night.
  // `resume` tells `continueMatch` to open the day after the morning, even if the hunter shoots in
  // between.
  const next = { ...match, picks, lastProtect: protectedSeat, seerLog, resume: 'day' as const };
  if (victim === null || victim === protectedSeat) {
    context.events.push({ kind: 'calm', round });
    return openPhase(log({ ...next, lastNight: { round, victim: null } }, { kind: 'calm', round }), 'morning', context);
  }
  // `kill` runs first as an argument, so the death is announced before the morning.
  return openPhase({ ...kill(next, victim, 'night', context), lastNight: { round, victim } }, 'morning', context);
}

/** Returns the seat that the living player of this role chose, or null. */
function choiceOf(match: GeceState, role: 'doctor' | 'seer'): number | null {
  const { players, picks } = match;
  const seat = geceSeatOfRole(match, role);
  // Ignores the choice of a dead or departed player, and a choice whose target is no longer
  // living.
  const choice = geceLiving(players[seat]) ? picks[seat] : null;
  return choice !== null && geceLiving(players[choice]) ? choice : null;
}

/**
 * Returns the seat that the vampires chose most often. Chance decides between tied seats. If no vampire chose, it
 * decides between all living players who aren't vampires.
 */
function nightVictim(match: GeceState, rng: Rng = () => 0): number | null {
  const { players, picks } = match;
  const living = geceLivingSeats(match);
  const prey = living.filter((seat) => players[seat].role !== 'vampire');
  const pickCount = (seat: number) =>
    living.filter((vampire) => players[vampire].role === 'vampire' && picks[vampire] === seat).length;
  // The 0 keeps the maximum defined when there is no prey. If no vampire chose, every count equals
  // 0 and all prey become candidates.
  const maxPicks = Math.max(0, ...prey.map(pickCount));
  const candidates = prey.filter((seat) => pickCount(seat) === maxPicks);
  if (candidates.length <= 1) return candidates[0] ?? null;
  // If seats 2 and 5 are tied, an `rng` value of 0.6 gives floor(1.2) = 1, so seat 5 dies. The
  // minimum keeps the index in range should `rng` return 1.
  return candidates[Math.min(candidates.length - 1, Math.floor(rng() * candidates.length))];
}

/**
 * Marks the player dead, which makes their role public, and leaves opening the next phase to the
 * caller.
 */
function kill(match: GeceState, seat: number, cause: DeathCause, { events }: StepContext): GeceState {
  const { round, players } = match;
  const { role } = players[seat];
  events.push({ kind: 'death', seat, cause, role });
  const victim = { ...players[seat], dead: true, death: { cause, round } };
  // Stays set until `continueMatch` handles it. Only a death at night or by vote gives the hunter
  // a shot.
  const hunterPending = match.hunterPending || (role === 'hunter' && cause !== 'hunter');
  return log(
    { ...match, players: replaceAt(players, seat, victim), hunterPending },
    { kind: 'death', round, seat, cause, role },
  );
}

/** Eliminates the player with the most votes. If there is a tie or no vote, nobody is eliminated. */
function resolveVote(match: GeceState, context: StepContext): GeceState {
  const { round } = match;
  const tally = geceTally(match);
  const maxVotes = Math.max(0, ...tally);
  const first = tally.indexOf(maxVotes);
  // The first and last seat with the maximum must be the same. A tally of 0, 2, 2, 1 has its
  // maximum at seats 1 and 2, so nobody is eliminated; 0, 3, 1, 0 eliminates seat 1.
  const seat = maxVotes > 0 && tally.lastIndexOf(maxVotes) === first ? first : null;
  // Keeps the tally for the reveal, because opening that phase resets the votes.
  const reveal = { round, cause: 'vote' as const, seat, tally };
  const next = { ...match, reveal, resume: 'night' as const };
  if (seat !== null) return openPhase(kill(next, seat, 'vote', context), 'reveal', context);
  context.events.push({ kind: 'novote', round });
  return openPhase(log(next, { kind: 'novote', round }), 'reveal', context);
}

/** Continues without a shot from the hunter. */
const skipHunt = (match: GeceState, context: StepContext) =>
  continueMatch(log(match, { kind: 'nohunt', round: match.round, seat: geceSeatOfRole(match, 'hunter') }), context);

/**
 * Continues after a morning, a reveal or a hunter who didn't shoot: lets a hunter who has just died shoot, ends the
 * match or begins the next phase.
 */
function continueMatch(match: GeceState, context: StepContext): GeceState {
  // Cleared on every path, so the hunter's phase can't open a second time for the same death.
  const next = { ...match, hunterPending: false };
  const winner = geceWinnerOf(match);
  const hunter = match.players[geceSeatOfRole(match, 'hunter')];
  // If no vampire is left, the village has won, and the hunter doesn't shoot anybody.
  if (match.hunterPending && hunter && !hunter.left && winner !== 'village') return openPhase(next, 'hunter', context);
  // Comes after the hunter's check, because the shot may still overturn a win of the vampires.
  if (winner) return endGame(next, winner, context);
  return match.resume === 'day' ? openPhase(next, 'day', context) : startNight(next, context);
}

/**
 * Announces the end itself, since `openPhase` accepts only phases with a time limit. Winners score
 * 1 and everybody else 0; in a draw all score 0, because no team equals 'draw'.
 */
function endGame(match: GeceState, winner: GeceWinner, { events }: StepContext): GeceState {
  events.push({ kind: 'phase', phase: 'over', round: match.round, deadline: null }, { kind: 'over', winner });
  const players = match.players.map((player) => ({ ...player, score: hasWon(player, winner) ? 1 : 0 }));
  const changes = { phase: 'over' as const, deadline: null, matchOver: true, hunterPending: false, winner, players };
  return log({ ...match, ...createEmptyPlayerChoices(match), ...changes }, { kind: 'end', round: match.round, winner });
}

/** Whether a player wins. The dead win with their team, but players who left the table never win. */
export const hasWon = ({ left, role }: { left: boolean; role: GeceRole }, winner: GeceWinner | null) =>
  !left && geceTeamOf(role) === winner;
