import {
  type HostClockTimes,
  type PublicPlayerFields,
  pickPublicPlayerFields,
  type TurnBasedSeatView,
} from '../../engine';
import { captureOf, DEALS, type PistiCapture, type PistiCard, type PistiTally } from './cards';
import type { PistiMove, PistiState } from './match';

export interface PistiViewPlayer extends PublicPlayerFields {
  handCount: number;
  /** Number of cards that the seat took this round. */
  taken: number;
  pistiCount: number;
  pistiPoints: number;
}

export interface PistiView extends TurnBasedSeatView {
  gameType: 'pisti';
  phase: 'playing' | 'finished';
  dealer: number;
  target: number;
  dealNo: number;
  dealsTotal: number;
  myHand: PistiCard[];
  deckCount: number;
  pileCount: number;
  /** Number of face-down cards still on the floor. */
  pileHidden: number;
  /** Face-up cards on the floor, bottom first. */
  pileCards: PistiCard[];
  pileTop: PistiCard | null;
  players: PistiViewPlayer[];
  lastTaker: number | null;
  lastMove: PistiMove | null;
  roundTally: PistiTally[] | null;
  leftover: { seat: number; count: number } | null;
}

export function pistiViewFor(state: PistiState, seat: number, clock?: HostClockTimes): PistiView {
  const pileCards = state.pile.filter((card) => !state.hidden.includes(card.id));
  return {
    gameType: 'pisti',
    seq: state.seq,
    phase: state.phase,
    round: state.round,
    starter: state.starter,
    dealer: state.dealer,
    turn: state.turn,
    turnSeq: state.turnSeq,
    matchOver: state.matchOver,
    target: state.target,
    mySeat: seat,
    dealNo: state.dealNo,
    dealsTotal: DEALS,
    myHand: state.players[seat]?.hand ?? [],
    deckCount: state.deck.length,
    pileCount: state.pile.length,
    pileHidden: state.pile.length - pileCards.length,
    pileCards,
    pileTop: pileCards.at(-1) ?? null,
    players: state.players.map((player) => ({
      ...pickPublicPlayerFields(player),
      handCount: player.hand.length,
      taken: player.taken.length,
      pistiCount: player.pistiCount,
      pistiPoints: player.pistiPoints,
    })),
    lastTaker: state.lastTaker,
    lastMove: state.lastMove,
    roundTally: state.roundTally,
    leftover: state.leftover,
    ...clock,
  };
}

/** Returns the ids of the cards that the player may play now: the whole hand on their turn, else none. */
export function legalFromView(view: PistiView): string[] {
  return view.phase === 'playing' && view.turn === view.mySeat ? view.myHand.map((card) => card.id) : [];
}

/** Returns what one of the player's own cards would take now. */
export function captureFromView(view: PistiView, cardId: string): PistiCapture | null {
  const card = view.myHand.find((held) => held.id === cardId);
  return card ? captureOf(view.pileTop, view.pileCount, card) : null;
}

/** Returns the ids of the player's own cards that would take the pile, even if it isn't their turn. */
export function capturingFromView(view: PistiView): string[] {
  return view.myHand.filter((card) => captureOf(view.pileTop, view.pileCount, card).captures).map((card) => card.id);
}
