import { normalizeOptions } from '../../../core/catalog';
import { type MatchSetup, type MatchState, type SetupSeat, seatAfter } from '../../engine';
import { type Rng, shuffleWith } from '../../random';
import { CASUS_CARD_MS } from './limits';
import { type CasusPlaceListId, normalizePlaceList, placesFor } from './places';

export const CASUS_LOG_MAX = 60;

export type CasusPhase = 'card' | 'questions' | 'vote' | 'lastChance' | 'over';
export type CasusRole = 'spy' | 'agent';
export type CasusWinner = 'spies' | 'agents';

export type CasusEndReason =
  'guessRight' | 'guessWrong' | 'wrongReveal' | 'lastGuessRight' | 'allCaught' | 'finalTie' | 'fewAgents';

export interface CasusPlayer extends SetupSeat {
  /** At the end of the match, 1 for a winner who stayed */
  score: number;
  left: boolean;
  role: CasusRole;
  /** The player is a spy who was caught and didn't guess the place. They can still win with the other spy. */
  out: boolean;
  /** The card is face up for everybody. */
  shown: boolean;
  /** The player wants a vote. */
  voteReq: boolean;
  /** The seat that the player votes for */
  vote: number | null;
}

export interface CasusLogEntry {
  at: number;
  kind:
    | 'start'
    | 'questions'
    | 'ask'
    | 'answered'
    | 'skip'
    | 'limit'
    | 'vote'
    | 'tie'
    | 'reveal'
    | 'out'
    | 'guess'
    | 'left'
    | 'over';
  text: string;
}

export interface CasusGuess {
  seat: number;
  place: string;
  correct: boolean;
}

export interface CasusMatch extends MatchState {
  gameType: 'casus';
  phase: CasusPhase;
  /** Null only when the match is over. */
  deadline: number | null;
  tableId: string;
  tableName: string;
  players: CasusPlayer[];
  placeList: CasusPlaceListId;
  placeIds: string[];
  /** Id of the secret place */
  place: string;
  spyCount: number;
  questionsMs: number;
  /** The seat whose turn it is to ask. It stays the same after a vote, unless that player is out of the game. */
  asker: number;
  /** The seat that was asked and hasn't answered yet */
  target: number | null;
  /** The seat that the current asker may not ask, because it asked the last finished question */
  lastAsker: number | null;
  questions: number;
  /**
   * When the question time ends; null until the questions start. The time keeps running during votes and last guesses.
   */
  questionsEnd: number | null;
  stepEnd: number | null;
  /** Whether the current vote, or the one that led to this last guess, is the final one */
  finalVote: boolean;
  /** The card that the last vote revealed. Null again once questions or another vote follow. */
  revealed: { seat: number; role: CasusRole } | null;
  lastChanceSeat: number | null;
  guesses: CasusGuess[];
  winner: CasusWinner | null;
  endReason: CasusEndReason | null;
  /** Part of everybody's view */
  log: CasusLogEntry[];
}

export const casusQuestionsMs = (options: MatchSetup['options']) => normalizeOptions('casus', options).time * 60_000;

/** Returns the number of spies. There is a second one only with at least six players. */
export const casusSpyCount = (seatCount: number, options: MatchSetup['options']) =>
  seatCount >= 6 ? normalizeOptions('casus', options).spies : 1;

export function newCasusMatch(
  { seats, options, starter, tableId, tableName }: MatchSetup,
  rng: Rng,
  now: number,
): CasusMatch {
  const spyCount = casusSpyCount(seats.length, options);
  const placeList = normalizePlaceList(options.places);
  const places = placesFor(placeList);
  const place = places[Math.floor(rng() * places.length)].id;
  const spies = shuffleWith([...seats.keys()], rng).slice(0, spyCount);
  const hasStarter = starter !== undefined && starter >= 0 && starter < seats.length;
  return {
    gameType: 'casus',
    seq: 0,
    phase: 'card',
    deadline: now + CASUS_CARD_MS,
    matchOver: false,
    tableId,
    tableName,
    players: seats.map((seat, index) => ({
      ...seat,
      score: 0,
      left: false,
      role: spies.includes(index) ? 'spy' : 'agent',
      out: false,
      shown: false,
      voteReq: false,
      vote: null,
    })),
    placeList,
    placeIds: places.map(({ id }) => id),
    place,
    spyCount,
    questionsMs: casusQuestionsMs(options),
    asker: hasStarter ? starter : Math.floor(rng() * seats.length),
    target: null,
    lastAsker: null,
    questions: 0,
    questionsEnd: null,
    stepEnd: null,
    finalVote: false,
    revealed: null,
    lastChanceSeat: null,
    guesses: [],
    winner: null,
    endReason: null,
    log: [{ at: now, kind: 'start', text: 'Kartlar dağıtıldı. Kartına bak, kimseye gösterme.' }],
  };
}

/** Whether a player is still in the game. Only active players ask, answer, vote and receive votes. */
export const isActive = (player: Pick<CasusPlayer, 'left' | 'out'> | undefined) =>
  player !== undefined && !player.left && !player.out;

interface Seats {
  players: readonly Pick<CasusPlayer, 'left' | 'out'>[];
}

export const activeSeats = ({ players }: Seats) => players.flatMap((player, seat) => (isActive(player) ? [seat] : []));

interface Questions extends Seats, Record<'asker' | 'target' | 'lastAsker', number | null> {
  phase: CasusPhase;
}

/** Returns the seats that `seat` may ask now. Accepts a match or one seat's view of it. */
export function askTargets(match: Questions, seat: number): number[] {
  const { phase, asker, target, lastAsker } = match;
  if (phase !== 'questions' || seat !== asker || target !== null) return [];
  return activeSeats(match).filter((other) => other !== seat && other !== lastAsker);
}

/** Returns the number of active players who vote for each seat. */
export function voteCounts({ players }: Pick<CasusMatch, 'players'>): number[] {
  const votes = players.filter(isActive).map(({ vote }) => vote);
  return players.map((_, seat) => votes.filter((vote) => vote === seat).length);
}

/** Returns how many players have to request a vote: half of the active ones, rounded up. */
export const voteNeedOf = (match: Pick<CasusMatch, 'players'>) => Math.ceil(activeSeats(match).length / 2);

export const voteRequestsOf = ({ players }: Pick<CasusMatch, 'players'>) =>
  players.filter((player) => isActive(player) && player.voteReq).length;

export const castVoteCount = ({ players }: Pick<CasusMatch, 'players'>) =>
  players.filter((player) => isActive(player) && player.vote !== null).length;

/** Returns the next active seat in the direction of play, or the same seat if there is no other. */
export function nextActiveSeat({ players }: Pick<CasusMatch, 'players'>, seat: number): number {
  let next = seat;
  for (let tries = 0; tries < players.length; tries++) {
    next = seatAfter(next, players.length);
    if (isActive(players[next])) return next;
  }
  return seat;
}
