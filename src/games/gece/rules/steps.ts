import { accept, type GameEvent, refuse, replaceAt, type StepResult } from '../../engine';
import type { Rng } from '../../random';
import {
  type DeathCause,
  emptyChoices,
  type GeceLogEntry,
  type GeceState,
  geceLiving,
  geceLivingSeats,
  geceNightDone,
  geceReadyCount,
  geceReadyNeeded,
  geceSeatOfRole,
  geceTally,
  geceVotedSeatCount,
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

export type GeceAction =
  | { type: 'target'; seat: number }
  | { type: 'vote'; seat: number }
  | { type: 'hunt'; seat: number }
  | { type: 'ready'; on: boolean };

/** Choices at night aren't events, because nobody may learn about them. */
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
interface Turn {
  now: number;
  /** Absent in a player's own action, which leaves nothing to chance */
  rng?: Rng;
  events: GeceEvent[];
}

const isSeat = (value: unknown) =>
  Number.isInteger(value) && (value as number) >= 0 && (value as number) < GECE_MAX_PLAYERS;

export function isGeceAction(value: unknown): value is GeceAction {
  if (typeof value !== 'object' || value === null) return false;
  const { type, seat, on } = value as { type?: unknown; seat?: unknown; on?: unknown };
  if (type === 'ready') return typeof on === 'boolean';
  return (type === 'target' || type === 'vote' || type === 'hunt') && isSeat(seat);
}

export function applyGeceAction(match: GeceState, seat: number, action: GeceAction, now: number): Step {
  if (!isGeceAction(action)) return refuse('Geçersiz hamle.');
  const reason = whyNot(match, seat, action);
  if (reason) return refuse(reason);
  const turn: Turn = { now, events: [] };
  return accept(match, act(match, seat, action, turn), turn.events);
}

/** Ends the current phase if its time is up. */
export function geceTick(match: GeceState, now: number, rng: Rng): Step {
  if (match.phase === 'over' || match.deadline === null) return refuse('Oyun bitti.');
  if (now < match.deadline) return refuse('Süre dolmadı.');
  const turn: Turn = { now, rng, events: [] };
  const ends: Record<Exclude<GecePhase, 'over'>, (match: GeceState, turn: Turn) => GeceState> = {
    role: startNight,
    night: resolveNight,
    morning: goOn,
    day: startVote,
    vote: resolveVote,
    reveal: goOn,
    hunter: passHunt,
  };
  return accept(match, ends[match.phase](match, turn), turn.events);
}

/** Lets a player leave. The choices of others who had picked this seat are reset. */
export function geceLeave(match: GeceState, seat: number, now: number, rng: Rng): Step {
  const leaver = match.players[seat];
  if (match.phase === 'over') return refuse('Oyun bitti.');
  if (!leaver) return refuse('Bu masada oyuncu değilsin.');
  if (leaver.left) return refuse('Zaten masadan ayrıldın.');

  const without = (choices: GeceState['votes']) =>
    choices.map((choice, chooser) => (chooser === seat || choice === seat ? null : choice));
  const gone = log(
    {
      ...match,
      players: replaceAt(match.players, seat, { ...leaver, left: true }),
      ready: replaceAt(match.ready, seat, false),
      picks: without(match.picks),
      votes: without(match.votes),
    },
    { kind: 'left', round: match.round, seat },
  );
  const turn: Turn = { now, rng, events: [{ kind: 'left', seat }] };
  return accept(match, afterLeave(gone, leaver.role, turn), turn.events);
}

function afterLeave(match: GeceState, role: GeceRole, turn: Turn): GeceState {
  const { phase } = match;
  if (phase === 'hunter') return role === 'hunter' ? passHunt(match, turn) : match;
  // The winner is announced when the phase that shows a death ends.
  if (phase === 'morning' || phase === 'reveal') return match;
  const winner = geceWinnerOf(match);
  if (winner) return endGame(match, winner, turn);
  if (phase === 'night' && geceNightDone(match)) return resolveNight(match, turn);
  if (phase === 'day' && geceReadyCount(match) >= geceReadyNeeded(match)) return startVote(match, turn);
  if (phase === 'vote' && geceVotedSeatCount(match) >= geceLivingSeats(match).length) return resolveVote(match, turn);
  return match;
}

function whyNot(match: GeceState, seat: number, action: GeceAction): string | null {
  const { phase, players } = match;
  const player = players[seat];
  if (phase === 'over') return 'Oyun bitti.';
  if (!player) return 'Bu masada oyuncu değilsin.';
  if (player.left) return 'Masadan ayrıldın.';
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

function whyNotAtNight({ players, lastProtect }: GeceState, seat: number, target: number): string | null {
  switch (players[seat].role) {
    case 'vampire':
      if (target === seat) return 'Kendini seçemezsin.';
      return players[target].role === 'vampire' ? 'Vampir arkadaşını seçemezsin.' : null;
    case 'doctor':
      return target === lastProtect ? 'Aynı kişiyi iki gece üst üste koruyamazsın.' : null;
    case 'seer':
      return target === seat ? 'Kendine bakamazsın; başka birini seç.' : null;
    default:
      return 'Gece senin bir görevin yok; uyu.';
  }
}

function act(match: GeceState, seat: number, action: GeceAction, turn: Turn): GeceState {
  switch (action.type) {
    case 'target': {
      const chosen = { ...match, picks: replaceAt(match.picks, seat, action.seat) };
      return geceNightDone(chosen) ? resolveNight(chosen, turn) : chosen;
    }
    case 'ready': {
      const asked = { ...match, ready: replaceAt(match.ready, seat, action.on) };
      const count = geceReadyCount(asked);
      const needed = geceReadyNeeded(asked);
      turn.events.push({ kind: 'ready', count, needed });
      return count >= needed ? startVote(asked, turn) : asked;
    }
    case 'vote': {
      const given = { ...match, votes: replaceAt(match.votes, seat, action.seat) };
      const voted = geceVotedSeatCount(given);
      const voters = geceLivingSeats(given).length;
      turn.events.push({ kind: 'vote', voted, voters });
      return voted >= voters ? resolveVote(given, turn) : given;
    }
    case 'hunt': {
      const reveal = { round: match.round, cause: 'hunter' as const, seat: action.seat, tally: null };
      return openPhase({ ...kill(match, action.seat, 'hunter', turn), reveal }, 'reveal', turn);
    }
  }
}

const log = (match: GeceState, entry: GeceLogEntry): GeceState => ({ ...match, log: [...match.log, entry] });

/** Starts a phase and resets the choices of the previous one. */
function openPhase(match: GeceState, phase: Exclude<GecePhase, 'over'>, { now, events }: Turn): GeceState {
  const deadline = now + (phase === 'day' ? match.daySec * 1000 : GECE_PHASE_MS[phase]);
  events.push({ kind: 'phase', phase, round: match.round, deadline });
  return { ...match, ...emptyChoices(match), phase, deadline };
}

function startNight(match: GeceState, turn: Turn): GeceState {
  if (match.round >= GECE_MAX_ROUNDS) return endGame(match, 'draw', turn);
  const round = match.round + 1;
  return openPhase(log({ ...match, round }, { kind: 'night', round }), 'night', turn);
}

const startVote = (match: GeceState, turn: Turn) => openPhase(match, 'vote', turn);

function resolveNight(match: GeceState, turn: Turn): GeceState {
  const { round, players, picks } = match;
  const victim = nightVictim(match, turn.rng);
  const covered = choiceOf(match, 'doctor');
  // The seer still learns the role, even if this was the last night.
  const seen = choiceOf(match, 'seer');
  const seerLog = seen === null ? match.seerLog : [...match.seerLog, { round, seat: seen, role: players[seen].role }];
  const known = { ...match, picks, lastProtect: covered, seerLog, resume: 'day' as const };
  if (victim === null || victim === covered) {
    turn.events.push({ kind: 'calm', round });
    return openPhase(log({ ...known, lastNight: { round, victim: null } }, { kind: 'calm', round }), 'morning', turn);
  }
  return openPhase({ ...kill(known, victim, 'night', turn), lastNight: { round, victim } }, 'morning', turn);
}

/** Returns the seat that the living player of this role chose, or null. */
function choiceOf(match: GeceState, role: 'doctor' | 'seer'): number | null {
  const { players, picks } = match;
  const seat = geceSeatOfRole(match, role);
  const choice = geceLiving(players[seat]) ? picks[seat] : null;
  return choice !== null && geceLiving(players[choice]) ? choice : null;
}

/** Returns the seat that most vampires chose. Chance decides a tie, or among all non-vampires if no vampire chose. */
function nightVictim(match: GeceState, rng: Rng = () => 0): number | null {
  const { players, picks } = match;
  const living = geceLivingSeats(match);
  const prey = living.filter((seat) => players[seat].role !== 'vampire');
  const hunted = (seat: number) =>
    living.filter((hunter) => players[hunter].role === 'vampire' && picks[hunter] === seat).length;
  const most = Math.max(0, ...prey.map(hunted));
  const candidates = prey.filter((seat) => hunted(seat) === most);
  if (candidates.length <= 1) return candidates[0] ?? null;
  return candidates[Math.min(candidates.length - 1, Math.floor(rng() * candidates.length))];
}

function kill(match: GeceState, seat: number, cause: DeathCause, { events }: Turn): GeceState {
  const { round, players } = match;
  const { role } = players[seat];
  events.push({ kind: 'death', seat, cause, role });
  const dead = { ...players[seat], dead: true, death: { cause, round } };
  const hunterPending = match.hunterPending || (role === 'hunter' && cause !== 'hunter');
  return log(
    { ...match, players: replaceAt(players, seat, dead), hunterPending },
    { kind: 'death', round, seat, cause, role },
  );
}

/** Eliminates the player with the most votes. A tie eliminates nobody. */
function resolveVote(match: GeceState, turn: Turn): GeceState {
  const { round } = match;
  const tally = geceTally(match);
  const top = Math.max(0, ...tally);
  const first = tally.indexOf(top);
  const seat = top > 0 && tally.lastIndexOf(top) === first ? first : null;
  const reveal = { round, cause: 'vote' as const, seat, tally };
  const counted = { ...match, reveal, resume: 'night' as const };
  if (seat !== null) return openPhase(kill(counted, seat, 'vote', turn), 'reveal', turn);
  turn.events.push({ kind: 'novote', round });
  return openPhase(log(counted, { kind: 'novote', round }), 'reveal', turn);
}

/** Continues without a shot from the hunter. */
const passHunt = (match: GeceState, turn: Turn) =>
  goOn(log(match, { kind: 'nohunt', round: match.round, seat: geceSeatOfRole(match, 'hunter') }), turn);

/** Continues after a morning or a reveal. A pending shot comes first, then the winner is decided. */
function goOn(match: GeceState, turn: Turn): GeceState {
  const settled = { ...match, hunterPending: false };
  const winner = geceWinnerOf(match);
  const hunter = match.players[geceSeatOfRole(match, 'hunter')];
  // If the last vampire is gone, a shot has no purpose.
  if (match.hunterPending && hunter && !hunter.left && winner !== 'village') return openPhase(settled, 'hunter', turn);
  if (winner) return endGame(settled, winner, turn);
  return match.resume === 'day' ? openPhase(settled, 'day', turn) : startNight(settled, turn);
}

function endGame(match: GeceState, winner: GeceWinner, { events }: Turn): GeceState {
  events.push({ kind: 'phase', phase: 'over', round: match.round, deadline: null }, { kind: 'over', winner });
  const players = match.players.map((player) => ({ ...player, score: hasWon(player, winner) ? 1 : 0 }));
  const over = { phase: 'over' as const, deadline: null, matchOver: true, hunterPending: false, winner, players };
  return log({ ...match, ...emptyChoices(match), ...over }, { kind: 'end', round: match.round, winner });
}

/** Whether a player wins. The dead win with their team; a player who left doesn't. */
export const hasWon = ({ left, role }: { left: boolean; role: GeceRole }, winner: GeceWinner | null) =>
  !left && geceTeamOf(role) === winner;
