import {
  type HostClockTimes,
  type PublicPlayerFields,
  pickPublicPlayerFields,
  type TurnBasedSeatView,
} from '../../engine';
import { canPlayOn, colorRequired, type RenkCardData, type RenkCardKind, type RenkColor, sortHand } from './cards';
import type { RenkMove, RenkState } from './match';
import { canakTotal } from './steps';

/** A view shows at most this many cards from the top of the pile. */
export const RECENT_CARDS = 4;

export interface RenkViewPlayer extends PublicPlayerFields {
  cardCount: number;
  sonKart: boolean;
}

export interface RenkView extends TurnBasedSeatView {
  gameType: 'renk';
  phase: 'playing' | 'finished';
  stake: number;
  myHand: RenkCardData[];
  players: RenkViewPlayer[];
  top: RenkCardData;
  /** The top cards of the pile, oldest first. */
  recent: RenkCardData[];
  color: RenkColor;
  matchKind: RenkCardKind;
  matchValue: number | null;
  dir: 1 | -1;
  pending: number;
  deckCount: number;
  pileCount: number;
  /** The card just drawn, if it may still be played. Only the seat that drew it sees this. */
  drawnId: string | null;
  /** Whether the seat to act has drawn a card that it may still play. */
  afterDraw: boolean;
  canakOn: boolean;
  stack2: boolean;
  canakUnit: number;
  canakCount: number;
  canakTotal: number;
  last: RenkMove | null;
  winner: number | null;
}

export function renkViewFor(state: RenkState, seat: number, clock?: HostClockTimes): RenkView {
  const afterDraw = state.phase === 'playing' && state.drawnId !== null;
  return {
    gameType: 'renk',
    seq: state.seq,
    phase: state.phase,
    round: state.round,
    starter: state.starter,
    turn: state.turn,
    turnSeq: state.turnSeq,
    matchOver: state.matchOver,
    stake: state.stake,
    mySeat: seat,
    myHand: sortHand(state.players[seat]?.hand ?? []),
    players: state.players.map((player, index) => ({
      ...pickPublicPlayerFields(player),
      cardCount: player.hand.length,
      sonKart: state.sonKart[index] === true,
    })),
    top: state.pile.at(-1)!,
    recent: state.pile.slice(-RECENT_CARDS),
    color: state.color,
    matchKind: state.matchKind,
    matchValue: state.matchValue,
    dir: state.dir,
    pending: state.pending,
    deckCount: state.deck.length,
    pileCount: state.pile.length,
    drawnId: afterDraw && seat === state.turn ? state.drawnId : null,
    afterDraw,
    canakOn: state.opts.canak,
    stack2: state.opts.stack2,
    canakUnit: state.canakUnit,
    canakCount: state.canakCount,
    canakTotal: canakTotal(state),
    last: state.last,
    winner: state.winner,
    ...clock,
  };
}

export interface RenkLegal {
  playable: RenkCardData[];
  canDraw: boolean;
  canPass: boolean;
}

/**
 * Returns the moves that are possible with a hand. Pass the other fields from the match state or from a seat's view.
 */
export function legalCore({
  hand,
  pending,
  drawnId,
  color,
  matchKind,
  matchValue,
}: { hand: readonly RenkCardData[] } & Pick<
  RenkState,
  'pending' | 'drawnId' | 'color' | 'matchKind' | 'matchValue'
>): RenkLegal {
  if (pending > 0) {
    return { playable: hand.filter((card) => card.kind === 'plus2'), canDraw: true, canPass: false };
  }
  if (drawnId) return { playable: hand.filter((card) => card.id === drawnId), canDraw: false, canPass: true };
  const playable = hand.filter((card) => canPlayOn(card, color, matchKind, matchValue));
  return { playable, canDraw: playable.length === 0, canPass: false };
}

export function legalOf(state: RenkState, seat: number): RenkLegal {
  const player = state.players[seat];
  if (state.phase !== 'playing' || seat !== state.turn || !player) {
    return { playable: [], canDraw: false, canPass: false };
  }
  return legalCore({ ...state, hand: player.hand });
}

export interface RenkViewLegal {
  myTurn: boolean;
  /** Card ids, in the order of the hand. */
  playable: string[];
  /** The playable cards that need a colour. */
  needColor: string[];
  canDraw: boolean;
  canPass: boolean;
  /** Whether playing a card now leaves the player with only one card, which they have to call. */
  needSonKart: boolean;
}

export function legalFromView(view: RenkView): RenkViewLegal {
  const { myHand, mySeat } = view;
  const myTurn = view.phase === 'playing' && view.turn === mySeat && mySeat >= 0;
  if (!myTurn) {
    return { myTurn, playable: [], needColor: [], canDraw: false, canPass: false, needSonKart: false };
  }
  const { playable, canDraw, canPass } = legalCore({ ...view, hand: myHand });
  return {
    myTurn,
    playable: playable.map((card) => card.id),
    needColor: playable.filter((card) => colorRequired(card, myHand.length)).map((card) => card.id),
    canDraw,
    canPass,
    needSonKart: myHand.length === 2 && playable.length > 0,
  };
}
