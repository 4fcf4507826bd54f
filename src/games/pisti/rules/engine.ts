/*
 * Gathers the pişti rules into the ENGINE object, through which shared turn-game code can deal,
 * play, view and settle a match. The rest is a consistency check of a whole state, which returns
 * problem texts instead of throwing. The card, seat, face-down and pişti point checks run in both
 * phases, and one more group depends on whether the round is running or finished. The checks only
 * read the state.
 */
import { failedChecks, piecePlacementProblems } from '../../checks';
import { type MatchOutcome, type TurnEngine, winnersPayout } from '../../engine';
import { pistiBotDelayMs, pistiBotStep, pistiTimeoutStep } from './bots';
import {
  cardFromId,
  DEALS,
  DECK_SIZE,
  FLOOR_CARDS,
  FLOOR_HIDDEN,
  HAND_SIZE,
  JACK_PISTI_POINTS,
  matchWinner,
  PISTI_POINTS,
  PISTI_SEATS,
  type PistiCard,
} from './cards';
import { newPistiMatch, nextPistiRound, type PistiState } from './match';
import { applyPistiAction, isPistiAction, type PistiAction, type PistiEvent, pistiTurnMs } from './steps';
import { type PistiView, pistiViewFor } from './view';

export function pistiMatchOutcome(state: PistiState): MatchOutcome | null {
  // A finished round isn't enough. `matchOver` stays false while nobody has reached the target or
  // the leaders are tied, and then another round follows.
  if (state.phase !== 'finished' || !state.matchOver) return null;
  const winner = matchWinner(
    state.players.map((player) => player.score),
    state.target,
  );
  return winnersPayout(state.players.length, winner === null ? [] : [winner]);
}

/** Returns the problems found in a match state; empty if the state is consistent. */
export function checkPistiState(state: PistiState): string[] {
  // Each pişti is worth 10 or 20 points, so a seat with three of them must have between 30 and 60
  // pişti points.
  return [
    ...checkCards(state),
    ...checkSeats(state),
    ...checkHidden(state),
    ...state.players.flatMap(({ pistiCount, pistiPoints }, seat) =>
      pistiPoints < pistiCount * PISTI_POINTS || pistiPoints > pistiCount * JACK_PISTI_POINTS
        ? [`pişti puanı tutarsız (koltuk ${seat})`]
        : [],
    ),
    ...(state.phase === 'playing' ? checkRunning(state) : checkFinished(state)),
  ];
}

const checkCards = ({ deck, pile, players }: PistiState) =>
  piecePlacementProblems({
    piece: 'kart',
    size: DECK_SIZE,
    places: [
      ['deste', deck],
      ['yığın', pile],
      ...players.flatMap(({ hand, taken }, seat): [string, PistiCard[]][] => [
        [`el${seat}`, hand],
        [`aldığı${seat}`, taken],
      ]),
    ],
    isKnown: (id) => cardFromId(id) !== null,
    unknown: 'geçersiz',
  });

function checkSeats({ players, turn, dealer, starter, lastTaker }: PistiState): string[] {
  const isSeat = (seat: number) => Number.isInteger(seat) && seat >= 0 && seat < players.length;
  return failedChecks([
    [players.length !== PISTI_SEATS, `oyuncu sayısı ${players.length}`],
    [!isSeat(turn), `geçersiz sıra ${turn}`],
    [!isSeat(dealer), `geçersiz dağıtan ${dealer}`],
    [starter !== (dealer + 1) % players.length, 'dağıtmayan başlamalı'],
    [lastTaker !== null && !isSeat(lastTaker), 'geçersiz son alan'],
  ]);
}

function checkHidden({ hidden, pile }: PistiState): string[] {
  const isHidden = (card: PistiCard) => hidden.includes(card.id);
  // The list of hidden ids outlives the capture, so only those still in the pile count. A capture
  // empties the whole pile, so either none or all three are left, and they must be the three
  // lowest cards.
  const faceDown = pile.filter(isHidden).length;
  const isAtBottom = faceDown === FLOOR_HIDDEN && pile.slice(0, FLOOR_HIDDEN).every(isHidden);
  return failedChecks([
    [hidden.length !== FLOOR_HIDDEN, `kapalı kart sayısı ${hidden.length}`],
    [faceDown > 0 && !isAtBottom, 'kapalı kartlar yığının altında değil'],
    [faceDown > 0 && pile.length < FLOOR_CARDS, 'kapalı kartların üstünde açık kart yok'],
  ]);
}

function checkRunning(state: PistiState): string[] {
  const { players, starter, turn, dealNo, deck } = state;
  // Each deal takes eight cards: 52 - 4 - 8 leaves 40 after the first deal, and 0 after the sixth.
  const deckSize = DECK_SIZE - FLOOR_CARDS - dealNo * HAND_SIZE * players.length;
  // A starter outside the table gives 0 here instead of throwing, so the problem that checkSeats
  // found still gets reported.
  const first = players[starter]?.hand.length ?? 0;
  const second = players[(starter + 1) % players.length]?.hand.length ?? 0;
  // The starter plays first, so the hands go 4/4, 3/4, 3/3 and so on. 0/0 is no running state,
  // because the last card of a deal leads straight to new hands or to the end of the round.
  const isInStep = turn === starter ? first === second && first >= 1 : first === second - 1;
  return failedChecks([
    [state.matchOver, 'el sürerken maç bitmiş'],
    [dealNo < 1 || dealNo > DEALS, `geçersiz dağıtım ${dealNo}`],
    [deck.length !== deckSize, `deste ${deck.length}, olması gereken ${deckSize}`],
    [!isInStep || second > HAND_SIZE, `el sayıları ${first}/${second}, sıra ${turn}`],
    [state.roundTally !== null, 'el sürerken döküm var'],
  ]);
}

function checkFinished(state: PistiState): string[] {
  return failedChecks([
    [state.deck.length > 0, 'el bitti ama deste var'],
    [state.pile.length > 0, 'el bitti ama yerde kart var'],
    [state.players.some((player) => player.hand.length > 0), 'el bitti ama elde kart var'],
    [state.roundTally === null, 'el bitti ama döküm yok'],
  ]);
}

export const ENGINE: TurnEngine<PistiState, PistiAction, PistiView, PistiEvent> = {
  kind: 'turn',
  gameType: 'pisti',
  newMatch: newPistiMatch,
  nextRound: nextPistiRound,
  applyAction: applyPistiAction,
  botStep: pistiBotStep,
  timeoutStep: pistiTimeoutStep,
  checkState: checkPistiState,
  viewFor: pistiViewFor,
  matchOutcome: pistiMatchOutcome,
  isAction: isPistiAction,
  turnMs: pistiTurnMs,
  botDelayMs: pistiBotDelayMs,
};
