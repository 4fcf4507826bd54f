/*
 * Reduces the full match to what one seat may know and derives from that view the moves the seat
 * can send and the sentence that announces the result. casusViewFor is the step that withholds
 * secrets: other roles, the place, and who voted for whom. legalFromView and casusResultText work
 * on its output alone, so they need no access to the match.
 */
import type { HostClockTimes, SeatView } from '../../engine';
import { CASUS_MAX_QUESTIONS } from './limits';
import {
  activeSeats,
  askTargets,
  type CasusEndReason,
  type CasusGuess,
  type CasusLogEntry,
  type CasusMatch,
  type CasusPhase,
  type CasusRole,
  type CasusWinner,
  castVoteCount,
  isActive,
  voteCounts,
  voteNeedOf,
  voteRequestsOf,
} from './match';
import { type CasusPlace, type CasusPlaceListId, casusPlaceName } from './places';
import type { CasusAction } from './steps';

export interface CasusViewPlayer {
  id: string;
  name: string;
  avatarUrl: string | null;
  level: number;
  isVip: boolean;
  left: boolean;
  out: boolean;
  /** Null while the viewer may not know it */
  role: CasusRole | null;
  /** Number of votes for this player in the current vote */
  votes: number;
  score: number;
}

export interface CasusResult {
  winner: CasusWinner;
  reason: CasusEndReason;
  /**
   * Seat numbers, not player ids. Spies who were put out or have left are included.
   */
  spies: number[];
  place: CasusPlace;
  guesses: CasusGuess[];
}

/** The match as far as one seat may know it. */
export interface CasusView extends SeatView {
  gameType: 'casus';
  tableId: string;
  tableName: string;
  phase: CasusPhase;
  mySeat: number;
  myRole: CasusRole | null;
  /** The secret place. Only agents see it before the match is over. */
  place: CasusPlace | null;
  /** All possible places, including the secret one */
  places: CasusPlace[];
  placeList: CasusPlaceListId;
  spyCount: number;
  players: CasusViewPlayer[];
  asker: number | null;
  target: number | null;
  lastAsker: number | null;
  questions: number;
  maxQuestions: number;
  /**
   * Counts finished questions only, so the one in progress is still included here.
   */
  questionsLeft: number;
  questionsEnd: number | null;
  stepEnd: number | null;
  voteRequests: number;
  voteNeed: number;
  myVoteRequest: boolean;
  finalVote: boolean;
  votedCount: number;
  voterCount: number;
  myVote: number | null;
  revealed: { seat: number; role: CasusRole } | null;
  lastChanceSeat: number | null;
  result: CasusResult | null;
  log: CasusLogEntry[];
}

const placeOf = (id: string): CasusPlace => ({ id, name: casusPlaceName(id) });

/**
 * Builds a fresh view for one seat. Fields that belong to a single phase are null, zero or false
 * outside it, so leftovers in the match, such as the asker during a vote, don't reach the client.
 */
export function casusViewFor(match: CasusMatch, mySeat: number, clock?: HostClockTimes): CasusView {
  const { phase, players, matchOver, questions } = match;
  const asking = phase === 'questions';
  const voting = phase === 'vote';
  // Undefined if the seat isn't at the table. The view then has no role, no place and no vote of
  // its own.
  const me = players[mySeat];
  // Totals for each seat. The view passes them on during a vote, but names no voter; a player
  // finds only their own choice, in myVote.
  const votes = voteCounts(match);
  // Another player's role is filled in once their card has been shown or the match is over. The
  // place goes to agents, and to everybody at the end. The clock fields are spread in
  // conditionally, so a missing time leaves its key out instead of setting it to undefined.
  return {
    gameType: 'casus',
    seq: match.seq,
    tableId: match.tableId,
    tableName: match.tableName,
    phase,
    mySeat,
    myRole: me?.role ?? null,
    place: matchOver || me?.role === 'agent' ? placeOf(match.place) : null,
    places: match.placeIds.map(placeOf),
    placeList: match.placeList,
    spyCount: match.spyCount,
    players: players.map((player, seat) => ({
      id: player.id,
      name: player.name,
      avatarUrl: player.avatarUrl,
      level: player.level,
      isVip: player.isVip,
      left: player.left,
      out: player.out,
      role: matchOver || seat === mySeat || player.shown ? player.role : null,
      votes: voting ? votes[seat] : 0,
      score: player.score,
    })),
    asker: asking ? match.asker : null,
    target: asking ? match.target : null,
    lastAsker: asking ? match.lastAsker : null,
    questions,
    maxQuestions: CASUS_MAX_QUESTIONS,
    questionsLeft: Math.max(0, CASUS_MAX_QUESTIONS - questions),
    questionsEnd: match.questionsEnd,
    stepEnd: asking ? match.stepEnd : null,
    voteRequests: asking ? voteRequestsOf(match) : 0,
    voteNeed: voteNeedOf(match),
    myVoteRequest: asking && (me?.voteReq ?? false),
    finalVote: match.finalVote,
    votedCount: voting ? castVoteCount(match) : 0,
    voterCount: activeSeats(match).length,
    myVote: voting ? (me?.vote ?? null) : null,
    revealed: match.revealed && { ...match.revealed },
    lastChanceSeat: match.lastChanceSeat,
    result: resultOf(match),
    log: match.log.map((entry) => ({ ...entry })),
    matchOver,
    ...(clock?.deadline != null && { deadline: clock.deadline }),
    ...(clock?.serverNow != null && { serverNow: clock.serverNow }),
  };
}

function resultOf({ phase, winner, endReason, players, place, guesses }: CasusMatch): CasusResult | null {
  // Needs all three, so a match that is over but lacks a winner or a reason gives no result.
  if (phase !== 'over' || !winner || !endReason) return null;
  return {
    winner,
    reason: endReason,
    spies: players.flatMap(({ role }, seat) => (role === 'spy' ? [seat] : [])),
    place: placeOf(place),
    guesses: guesses.map((guess) => ({ ...guess })),
  };
}

/** Returns the actions that the player may send now. An action that the table is waiting for comes first. */
export function legalFromView(view: CasusView): CasusAction[] {
  const { phase, mySeat, myRole, players, places } = view;
  // Somebody without a role, or who has left or is out, can only watch.
  if (phase === 'over' || !myRole || !isActive(players[mySeat])) return [];
  const others = players.flatMap((player, seat) => (seat !== mySeat && isActive(player) ? [seat] : []));
  const guesses = () => places.map(({ id }): CasusAction => ({ type: 'guess', place: id }));
  // Stays available after voting, because a vote can be changed until it is resolved.
  if (phase === 'vote') return others.map((seat) => ({ type: 'vote', seat }));
  if (phase === 'lastChance') return view.lastChanceSeat === mySeat ? guesses() : [];
  if (phase !== 'questions') return [];

  // Asking and answering come before the moves that are open throughout the questions. callVote is
  // offered as a switch: with a request already open, the move takes it back.
  return [
    ...askTargets(view, mySeat).map((seat): CasusAction => ({ type: 'ask', seat })),
    ...(view.target === mySeat ? [{ type: 'answered' as const }] : []),
    { type: 'callVote', on: !view.myVoteRequest },
    ...(myRole === 'spy' ? guesses() : []),
  ];
}

/**
 * Written in lower case because casusResultText puts them after a colon. The Record type demands a
 * text for each reason.
 */
const REASON_TEXTS: Record<CasusEndReason, string> = {
  guessRight: 'casus yeri doğru tahmin etti',
  guessWrong: 'casus yeri yanlış tahmin etti',
  wrongReveal: 'oylamada casus olmayan biri seçildi',
  lastGuessRight: 'yakalanan casus yeri bildi',
  allCaught: 'bütün casuslar yakalandı',
  finalTie: 'son oylama berabere bitti',
  fewAgents: 'masada yeterli oyuncu kalmadı',
};

export function casusResultText({ result, spyCount }: Pick<CasusView, 'result' | 'spyCount'>): string {
  if (!result) return '';
  const { winner, reason, place } = result;
  const spies = spyCount > 1 ? 'Casuslar' : 'Casus';
  // A reason without a text leaves this part empty instead of printing undefined.
  const why = Object.hasOwn(REASON_TEXTS, reason) ? REASON_TEXTS[reason] : '';
  // With one spy, a correct guess and the place Vapur, this reads "Casus kazandı: casus yeri doğru
  // tahmin etti. Yer: Vapur."
  return `${winner === 'spies' ? spies : 'Oyuncular'} kazandı: ${why}. Yer: ${place.name}.`;
}
