/*
 * Turns one state of a match into the next when a player makes a move, a deadline passes or
 * somebody leaves. The three entry points first refuse what isn't allowed, then hand a Turn with
 * one time and one event list to the helpers, which return changed copies of the match and append
 * events in the order things happen. Play goes from the cards to the questions, moves between
 * questions and votes, and may reach a caught spy's last chance. Whatever ends the match goes
 * through finish.
 */
import { accept, refuse, replaceAt, type StepResult } from '../../engine';
import { CASUS_LAST_CHANCE_MS, CASUS_MAX_QUESTIONS, CASUS_STEP_MS, CASUS_VOTE_MS } from './limits';
import {
  activeSeats,
  CASUS_LOG_MAX,
  type CasusEndReason,
  type CasusLogEntry,
  type CasusMatch,
  type CasusPlayer,
  type CasusRole,
  type CasusWinner,
  castVoteCount,
  isActive,
  nextActiveSeat,
  voteCounts,
  voteNeedOf,
  voteRequestsOf,
} from './match';
import { casusPlaceName } from './places';

/**
 * A move carries no sender. applyCasusAction takes the sender's seat as a separate argument, so a
 * move can't name another player as its author.
 */
export type CasusAction =
  | { type: 'ask'; seat: number }
  | { type: 'answered' }
  | { type: 'callVote'; on: boolean }
  | { type: 'vote'; seat: number }
  | { type: 'guess'; place: string };

/**
 * One move can produce several events. A last vote that catches a spy yields vote, voteResult,
 * reveal and the lastChance phase, in that order.
 */
export type CasusEvent =
  | { kind: 'phase'; phase: 'questions' | 'vote' | 'lastChance'; deadline: number; finalVote: boolean }
  | { kind: 'ask'; asker: number; target: number }
  | { kind: 'answered'; seat: number; questions: number }
  | { kind: 'stepTimeout'; seat: number; next: number }
  | { kind: 'voteRequest'; count: number; need: number }
  /** Tells who has voted, but not for whom. */
  | { kind: 'vote'; seat: number; voted: number }
  | { kind: 'voteResult'; seat: number | null; tie: boolean; finalVote: boolean }
  | { kind: 'reveal'; seat: number; role: CasusRole }
  | { kind: 'out' | 'left'; seat: number }
  | { kind: 'guess'; seat: number; place: string; correct: boolean }
  | { kind: 'over'; winner: CasusWinner; reason: CasusEndReason };

type Step = StepResult<CasusMatch, CasusEvent>;

/** A step in progress. `events` collects what happens, in order. */
interface Turn {
  /**
   * The one time for the whole step. Deadlines, log entries and the check of the question time all
   * read it, and casusTick may set it later than the time it was given.
   */
  now: number;
  events: CasusEvent[];
}

/**
 * Checks the shape, not the table: seat 15 passes even in a match of five, and isInGame refuses it
 * later. Fractions, negative numbers and numeric strings fail.
 */
const isSeat = (value: unknown) => Number.isInteger(value) && (value as number) >= 0 && (value as number) <= 15;

/**
 * Looks only at the fields that the type needs and ignores extra ones. Whether the move is allowed
 * in the current match is left to whyNot.
 */
export function isCasusAction(value: unknown): value is CasusAction {
  if (typeof value !== 'object' || value === null) return false;
  const { type, seat, on, place } = value as Record<string, unknown>;
  switch (type) {
    case 'ask':
    case 'vote':
      return isSeat(seat);
    case 'answered':
      return true;
    case 'callVote':
      return typeof on === 'boolean';
    case 'guess':
      return typeof place === 'string' && place.length >= 1 && place.length <= 40;
    default:
      return false;
  }
}

/**
 * act doesn't repeat the checks, so it relies on whyNot having accepted the same move for the same
 * match.
 */
export function applyCasusAction(match: CasusMatch, seat: number, action: CasusAction, now: number): Step {
  const reason = whyNot(match, seat, action);
  if (reason) return refuse(reason);
  const turn: Turn = { now, events: [] };
  return accept(match, act(match, seat, action, turn), turn.events);
}

/** How early a tick may arrive, in milliseconds. It then acts as if it were on time. */
const MAX_EARLY_MS = 1000;

/** Ends what has run out of time: the phase, or only the current step of a question. */
export function casusTick(match: CasusMatch, now: number): Step {
  const { phase, deadline } = match;
  if (phase === 'over' || deadline === null) return refuse('Oyun bitti.');
  // With a deadline of 45 000, a tick at 43 999 is refused and one at 44 000 is accepted.
  if (now < deadline - MAX_EARLY_MS) return refuse('Süre dolmadı.');
  // Moves an early tick forward to its deadline. Otherwise a tick at 299 500 for a questionsEnd of
  // 300 000 would only end the current step, because timeIsOver would still be false. A late tick
  // keeps its own time, so what follows isn't shortened.
  const turn: Turn = { now: Math.max(now, deadline), events: [] };
  const next = timeUp(match, turn);
  return next ? accept(match, next, turn.events) : refuse('Bilinmeyen evre.');
}

export function casusLeave(match: CasusMatch, seat: number, now: number): Step {
  const leaver = match.players[seat];
  if (!leaver) return refuse('Geçersiz koltuk.');
  if (leaver.left) return refuse('Zaten ayrıldı.');
  if (match.phase === 'over') return refuse('Oyun bitti.');

  const turn: Turn = { now, events: [{ kind: 'left', seat }] };
  // Withdraws the leaver's vote and request, and also the votes cast for the leaver, so that
  // nobody who is gone can be chosen. Those voters may vote again.
  const players = match.players.map((player, index) => {
    if (index === seat) return { ...player, left: true, voteReq: false, vote: null };
    return player.vote === seat ? { ...player, vote: null } : player;
  });
  const next = addLog({ ...match, players }, 'left', `${nameOf(match, seat)} masadan ayrıldı.`, turn);
  // Nothing waits for a player who is already out, so their leaving changes no phase, turn or
  // result.
  return accept(match, leaver.out ? next : afterLeave(next, seat, turn), turn.events);
}

function afterLeave(match: CasusMatch, seat: number, turn: Turn): CasusMatch {
  // This comes before endOf because a last chance has its own ending. The player is already marked
  // as left, so lastChanceFailed won't put them out as well.
  if (match.lastChanceSeat === seat) return lastChanceFailed(match, seat, turn);
  const end = endOf(match);
  if (end) return finish(match, end.winner, end.reason, turn);

  const next = { ...match, lastAsker: match.lastAsker === seat ? null : match.lastAsker };
  // One voter fewer can complete a vote. If four of five have voted and the fifth leaves, it is
  // resolved now, unless a vote for the leaver was withdrawn.
  if (match.phase === 'vote') return allVoted(next) ? resolveVote(next, turn) : next;
  if (match.phase !== 'questions') return next;
  const afterQuestion = reseatQuestion(next, seat, turn);
  // Requests and need are compared again after the departure, so a vote can start without a new
  // request.
  return voteIsDue(afterQuestion) ? enterVote(afterQuestion, false, turn) : afterQuestion;
}

/**
 * If the asker has left, passes the turn to the player who was asked, or else to the next player. If the player who was
 * asked has left, the asker chooses again.
 */
function reseatQuestion(match: CasusMatch, leaver: number, turn: Turn): CasusMatch {
  const { asker, target } = match;
  // If seat 1 leaves while seat 3 is answering, seat 3 asks next. The unfinished question isn't
  // counted, and with lastAsker cleared nobody is barred from being asked.
  if (leaver === asker) {
    return openStep({ ...match, asker: target ?? nextActiveSeat(match, leaver), target: null, lastAsker: null }, turn);
  }
  return leaver === target ? openStep({ ...match, target: null }, turn) : match;
}

/**
 * Returns the text that refuses a move, or null if it is allowed. The match and the sender are
 * checked first, so the cases below can assume a running match and a sender who is still playing.
 */
function whyNot(match: CasusMatch, seat: number, action: CasusAction): string | null {
  if (match.phase === 'over') return 'Oyun bitti.';
  const player = Number.isInteger(seat) ? match.players[seat] : undefined;
  if (!player) return 'Geçersiz koltuk.';
  if (player.left) return 'Masadan ayrıldın.';
  if (player.out) return 'Oyundan çıktın; yalnız izleyebilirsin.';
  switch (action.type) {
    case 'ask':
      return whyNotAsk(match, seat, action.seat);
    case 'answered':
      if (match.phase !== 'questions') return 'Şu an soru sorulmuyor.';
      return seat === match.target ? null : 'Sana soru sorulmadı.';
    case 'callVote':
      return match.phase === 'questions' ? null : 'Oylama isteği yalnız sorular sırasında açılır.';
    case 'vote':
      if (match.phase !== 'vote') return 'Şu an oylama yok.';
      if (action.seat === seat) return 'Kendine oy veremezsin.';
      // An earlier vote is no obstacle: until the vote is resolved, a new one replaces it.
      return isInGame(match, action.seat) ? null : 'Bu oyuncu oyunda değil.';
    case 'guess':
      return whyNotGuess(match, seat, action.place);
    default:
      return 'Bilinmeyen hamle.';
  }
}

const isInGame = (match: CasusMatch, seat: number) => activeSeats(match).includes(seat);

function whyNotAsk(match: CasusMatch, seat: number, chosen: number): string | null {
  if (match.phase !== 'questions') return 'Şu an soru sorulmuyor.';
  if (seat !== match.asker) return 'Soru sırası sende değil.';
  if (match.target !== null) return 'Sorunun cevabı bekleniyor.';
  if (chosen === seat) return 'Kendine soru soramazsın.';
  if (!isInGame(match, chosen)) return 'Bu oyuncu oyunda değil.';
  // After seat 1 has asked seat 3, seat 3 may not ask seat 1. Once seat 3 has asked somebody else,
  // lastAsker is 3 and seat 1 can be asked again.
  return chosen === match.lastAsker ? 'Sana soru sorana hemen geri soramazsın.' : null;
}

function whyNotGuess({ phase, players, placeIds, lastChanceSeat }: CasusMatch, seat: number, place: string) {
  if (!placeIds.includes(place)) return 'Bu yer listede yok.';
  // A spy may guess at any point of the questions, not just when it is their turn.
  if (phase === 'questions') return players[seat].role === 'spy' ? null : 'Yalnız casus yeri tahmin edebilir.';
  if (phase === 'lastChance') return seat === lastChanceSeat ? null : 'Şu an tahmin sırası sende değil.';
  return 'Yer şu an tahmin edilemez.';
}

function act(match: CasusMatch, seat: number, action: CasusAction, turn: Turn): CasusMatch {
  switch (action.type) {
    case 'ask': {
      turn.events.push({ kind: 'ask', asker: seat, target: action.seat });
      const text = `${nameOf(match, seat)} soru soruyor → ${nameOf(match, action.seat)}`;
      return addLog(openStep({ ...match, target: action.seat }, turn), 'ask', text, turn);
    }
    case 'answered':
      return passToTarget(match, seat, true, turn);
    case 'callVote':
      return callVote(match, seat, action.on, turn);
    case 'vote': {
      const next = changePlayer(match, seat, { vote: action.seat });
      // Pushed before the vote is resolved, so that the table learns of the last vote before the
      // result.
      turn.events.push({ kind: 'vote', seat, voted: castVoteCount(next) });
      return allVoted(next) ? resolveVote(next, turn) : next;
    }
    case 'guess':
      return guess(match, seat, action.place, turn);
  }
}

function callVote(match: CasusMatch, seat: number, on: boolean, turn: Turn): CasusMatch {
  const next = changePlayer(match, seat, { voteReq: on });
  // Compares with the match before the change, so repeating a request sends no second event.
  if (match.players[seat].voteReq !== on) {
    turn.events.push({ kind: 'voteRequest', count: voteRequestsOf(next), need: voteNeedOf(next) });
  }
  return voteIsDue(next) ? enterVote(next, false, turn) : next;
}

function guess(match: CasusMatch, seat: number, place: string, turn: Turn): CasusMatch {
  const correct = place === match.place;
  turn.events.push({ kind: 'guess', seat, place, correct });
  const text = `${nameOf(match, seat)} yeri tahmin etti: ${casusPlaceName(place)} — ${correct ? 'doğru!' : 'yanlış.'}`;
  const afterGuess = addLog({ ...match, guesses: [...match.guesses, { seat, place, correct }] }, 'guess', text, turn);
  // A wrong last guess costs only this player the game, and other spies may play on. A guess
  // during the questions ends the match either way.
  if (match.phase === 'lastChance') {
    return correct ? finish(afterGuess, 'spies', 'lastGuessRight', turn) : lastChanceFailed(afterGuess, seat, turn);
  }
  const afterReveal = changePlayer(afterGuess, seat, { shown: true });
  return correct ? finish(afterReveal, 'spies', 'guessRight', turn) : finish(afterReveal, 'agents', 'guessWrong', turn);
}

function timeUp(match: CasusMatch, turn: Turn): CasusMatch | null {
  switch (match.phase) {
    case 'card': {
      // No later step moves questionsEnd, so votes use up question time too. Questions of 300 000
      // ms that start at 10 000 end at 310 000, however many votes come between.
      const started = { ...match, questionsEnd: turn.now + match.questionsMs };
      return enterQuestions(addLog(started, 'start', 'Sorular başladı. İlk soran rastgele seçildi.', turn), turn);
    }
    case 'questions':
      // The deadline may be the end of the step or of the whole question time, so the whole is
      // checked first. An open question is then dropped without being counted.
      if (timeIsOver(match, turn)) return enterVote(addLog(match, 'limit', 'Süre doldu.', turn), true, turn);
      return match.target === null ? skipAsker(match, turn) : passToTarget(match, match.target, false, turn);
    case 'vote':
      return resolveVote(match, turn);
    case 'lastChance': {
      // resolveVote sets this seat together with the phase, so it isn't null here.
      const seat = match.lastChanceSeat!;
      const text = `${nameOf(match, seat)} süresinde tahmin etmedi.`;
      return lastChanceFailed(addLog(match, 'guess', text, turn), seat, turn);
    }
    default:
      return null;
  }
}

const nameOf = ({ players }: CasusMatch, seat: number) => players[seat].name || `Oyuncu ${seat + 1}`;

const changePlayer = (match: CasusMatch, seat: number, changes: Partial<CasusPlayer>): CasusMatch => ({
  ...match,
  players: replaceAt(match.players, seat, { ...match.players[seat], ...changes }),
});

/** Resets all votes and all requests for a vote. */
const clearVotes = ({ players }: CasusMatch) => players.map((player) => ({ ...player, voteReq: false, vote: null }));

/**
 * Drops the oldest entries once there are more than CASUS_LOG_MAX.
 */
const addLog = (match: CasusMatch, kind: CasusLogEntry['kind'], text: string, { now }: Turn): CasusMatch => ({
  ...match,
  log: [...match.log, { at: now, kind, text }].slice(-CASUS_LOG_MAX),
});

const allVoted = (match: CasusMatch) => castVoteCount(match) === activeSeats(match).length;

const voteIsDue = (match: CasusMatch) => voteRequestsOf(match) >= voteNeedOf(match);

const timeIsOver = ({ questionsEnd }: CasusMatch, { now }: Turn) => questionsEnd !== null && now >= questionsEnd;

/** Starts the time in which a player has to choose or answer. It ends no later than the question time. */
function openStep(match: CasusMatch, { now }: Turn): CasusMatch & { deadline: number } {
  const stepEnd = now + CASUS_STEP_MS;
  // If the step would end at 310 000 but the questions end at 300 000, the deadline is 300 000.
  // stepEnd itself keeps the later time.
  return { ...match, stepEnd, deadline: Math.min(match.questionsEnd ?? stepEnd, stepEnd) };
}

/** Ends a question, answered or not, and passes the turn to the player who was asked. */
function passToTarget(match: CasusMatch, seat: number, answered: boolean, turn: Turn): CasusMatch {
  // A timeout counts as a question too, so silent players can't keep the match below
  // CASUS_MAX_QUESTIONS.
  const questions = match.questions + 1;
  turn.events.push(answered ? { kind: 'answered', seat, questions } : { kind: 'stepTimeout', seat, next: seat });
  const name = nameOf(match, seat);
  const text = answered
    ? `${name} cevapladı; şimdi o soruyor.`
    : `${name} süresinde "Cevapladım" demedi; soru sırası onda.`;
  const passed = { ...match, questions, lastAsker: match.asker, asker: seat, target: null };
  const next = addLog(passed, 'answered', text, turn);
  if (questions < CASUS_MAX_QUESTIONS) return openStep(next, turn);
  return enterVote(addLog(next, 'limit', `${CASUS_MAX_QUESTIONS} soru bitti.`, turn), true, turn);
}

/** Passes the turn to the next player, because the asker has chosen nobody in time. */
function skipAsker(match: CasusMatch, turn: Turn): CasusMatch {
  const { asker } = match;
  const next = nextActiveSeat(match, asker);
  // No question was asked, so the count stays as it is. Clearing lastAsker below lets the next
  // player choose freely.
  turn.events.push({ kind: 'stepTimeout', seat: asker, next });
  const text = `${nameOf(match, asker)} süresinde soru sormadı; sıra ${nameOf(match, next)} oyuncusunda.`;
  return addLog(openStep({ ...match, asker: next, lastAsker: null }, turn), 'skip', text, turn);
}

/**
 * Starts the questions, or continues them after a vote. If no time or no question is left, starts the final vote
 * instead.
 */
function enterQuestions(match: CasusMatch, turn: Turn): CasusMatch {
  // This also covers a match with several spies: if a last chance fails after the question time,
  // the next final vote follows at once.
  if (timeIsOver(match, turn) || match.questions >= CASUS_MAX_QUESTIONS) return enterVote(match, true, turn);
  // The asker may have left during the cards or been put out after a vote.
  const asker = isActive(match.players[match.asker]) ? match.asker : nextActiveSeat(match, match.asker);
  const { lastAsker } = match;
  // Keeps the ban on asking straight back across a vote, but drops it if that player is gone or
  // has become the asker.
  const mayNotBeAsked = lastAsker !== null && lastAsker !== asker && isActive(match.players[lastAsker]);
  const next = openStep(
    {
      ...match,
      phase: 'questions',
      finalVote: false,
      revealed: null,
      lastChanceSeat: null,
      target: null,
      players: clearVotes(match),
      asker,
      lastAsker: mayNotBeAsked ? lastAsker : null,
    },
    turn,
  );
  turn.events.push({ kind: 'phase', phase: 'questions', deadline: next.deadline, finalVote: false });
  return addLog(next, 'questions', `Soru sırası: ${nameOf(match, asker)}.`, turn);
}

/**
 * Leaves asker and lastAsker in place, because enterQuestions continues from them if the match
 * goes on.
 */
function enterVote(match: CasusMatch, finalVote: boolean, turn: Turn): CasusMatch {
  const deadline = turn.now + CASUS_VOTE_MS;
  turn.events.push({ kind: 'phase', phase: 'vote', deadline, finalVote });
  const voting: CasusMatch = {
    ...match,
    phase: 'vote',
    finalVote,
    deadline,
    target: null,
    stepEnd: null,
    revealed: null,
    lastChanceSeat: null,
    players: clearVotes(match),
  };
  return addLog(voting, 'vote', `${finalVote ? 'Son oylama' : 'Oylama'} başladı: casus kim?`, turn);
}

/** Reveals the card of the player with the most votes. A tie reveals none. */
function resolveVote(match: CasusMatch, turn: Turn): CasusMatch {
  const { finalVote } = match;
  const counts = voteCounts(match);
  const top = Math.max(0, ...counts);
  const seat = counts.indexOf(top);
  // Counts of 0, 2, 1, 2, 0 have their top at seats 1 and 3, so the first and last index differ
  // and it is a tie. A vote in which nobody voted is treated the same way.
  if (top === 0 || counts.lastIndexOf(top) !== seat) {
    turn.events.push({ kind: 'voteResult', seat: null, tie: true, finalVote });
    return finalVote
      ? finish(addLog(match, 'tie', 'Son oylama berabere bitti.', turn), 'spies', 'finalTie', turn)
      : enterQuestions(addLog(match, 'tie', 'Oylama berabere bitti, sorulara dönülüyor.', turn), turn);
  }

  const { role } = match.players[seat];
  turn.events.push({ kind: 'voteResult', seat, tie: false, finalVote }, { kind: 'reveal', seat, role });
  // Votes have to be cleared before shown is set. In the other order, the list from
  // clearVotes(match) would replace the one with the mark.
  const afterReveal = changePlayer({ ...match, players: clearVotes(match), revealed: { seat, role } }, seat, {
    shown: true,
  });
  const voteText = `En çok oyu ${nameOf(match, seat)} aldı`;
  // One wrongly chosen agent is enough for the spies to win, even if the vote isn't the final one.
  if (role === 'agent') {
    return finish(addLog(afterReveal, 'reveal', `${voteText}: casus değil!`, turn), 'spies', 'wrongReveal', turn);
  }
  const deadline = turn.now + CASUS_LAST_CHANCE_MS;
  turn.events.push({ kind: 'phase', phase: 'lastChance', deadline, finalVote });
  const caught: CasusMatch = { ...afterReveal, phase: 'lastChance', lastChanceSeat: seat, deadline };
  return addLog(caught, 'reveal', `${voteText}: casus! Son şansı: yeri tahmin etmek.`, turn);
}

/** Handles a caught spy who didn't guess the place. The match can continue only if there is another spy. */
function lastChanceFailed(match: CasusMatch, seat: number, turn: Turn): CasusMatch {
  const failed = { ...(match.players[seat].left ? match : putOut(match, seat, turn)), lastChanceSeat: null };
  const end = endOf(failed);
  return end ? finish(failed, end.winner, end.reason, turn) : enterQuestions(failed, turn);
}

function putOut(match: CasusMatch, seat: number, turn: Turn): CasusMatch {
  turn.events.push({ kind: 'out', seat });
  const text = `${nameOf(match, seat)} yeri bilemedi, oyundan çıktı.`;
  return addLog(changePlayer(match, seat, { out: true }), 'out', text, turn);
}

/** Returns the result if the players still in the game can't continue, otherwise null. */
function endOf({ players }: CasusMatch): { winner: CasusWinner; reason: CasusEndReason } | null {
  const active = players.filter(isActive);
  const spies = active.filter(({ role }) => role === 'spy').length;
  if (spies === 0) return { winner: 'agents', reason: 'allCaught' };
  // One spy and two agents can go on, but one spy and one agent can't. The check for no spies
  // comes first, so the agents win even if few of them remain.
  return active.length - spies < 2 ? { winner: 'spies', reason: 'fewAgents' } : null;
}

/**
 * A null deadline makes casusTick refuse later ticks. revealed is kept, so the result can still
 * show whom the vote chose.
 */
function finish(match: CasusMatch, winner: CasusWinner, endReason: CasusEndReason, turn: Turn): CasusMatch {
  turn.events.push({ kind: 'over', winner, reason: endReason });
  const over: CasusMatch = {
    ...match,
    phase: 'over',
    deadline: null,
    matchOver: true,
    winner,
    endReason,
    target: null,
    stepEnd: null,
    lastChanceSeat: null,
    players: clearVotes(match).map((player) => ({ ...player, score: hasWon(player, winner) ? 1 : 0 })),
  };
  return addLog(over, 'over', winner === 'spies' ? 'Casuslar kazandı!' : 'Oyuncular kazandı!', turn);
}

/** Whether a player wins. A caught spy wins with the other spies, but a player who left never wins. */
export const hasWon = ({ left, role }: Pick<CasusPlayer, 'left' | 'role'>, winner: CasusWinner) =>
  !left && role === (winner === 'spies' ? 'spy' : 'agent');
