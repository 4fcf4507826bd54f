/*
 * Turns the match state into what one seat is shown, and works out from that view what the player
 * may do. `batakViewFor` puts the cards of that seat into `myHand` and gives the size of the other
 * hands as `handCount`. `legalFromView` and `whyNotFromView` then need the view alone. They use
 * the same `bidOptions` and `playError` as `applyBatakAction`, so both sides judge a move by the
 * same rules.
 */
import type { Suit } from '../../cards/suitsAndRanks';
import {
  type HostClockTimes,
  type PublicPlayerFields,
  pickPublicPlayerFields,
  type TurnBasedSeatView,
} from '../../engine';
import {
  type BatakCard,
  bidOptions,
  HAND_SIZE,
  legalCards,
  playError,
  playHint,
  sortCards,
  type TrickEntry,
  teamOf,
  trickWinner,
} from './cards';
import type { BatakBid, BatakOptions, BatakStage, BatakState, BatakTrick, FinishedDeal } from './match';

export interface BatakViewPlayer extends PublicPlayerFields {
  handCount: number;
  /** Tricks won in this deal. */
  tricks: number;
  /** null if everybody plays alone. */
  team: 0 | 1 | null;
  passed: boolean;
}

export interface BatakView extends TurnBasedSeatView, BatakOptions {
  gameType: 'batak';
  phase: 'playing' | 'finished';
  stage: BatakStage;
  dealer: number;
  myHand: BatakCard[];
  players: BatakViewPlayer[];
  bids: BatakBid[];
  bid: number;
  bidder: number | null;
  trump: Suit | null;
  /**
   * Turns true with the first trump played, whether it was led or cut a trick.
   */
  trumpBroken: boolean;
  leader: number;
  trick: TrickEntry[];
  ledSuit: Suit | null;
  /** Number of the current trick, from 1 to 13. */
  trickNo: number;
  lastTrick: BatakTrick | null;
  /** For the even seats, then the odd ones; null if everybody plays alone. */
  teamScores: [number, number] | null;
  teamTricks: [number, number] | null;
  dealResult: FinishedDeal | null;
  results: FinishedDeal[];
}

/**
 * A seat without a player gets an empty hand. `trickNo` is capped because `tricks.length + 1`
 * would be 14 after the 13th trick. `teamScores` reads just seats 0 and 1, since partners score
 * the same, while `teamTricks` has to add up both partners. `clock` is spread last, so its fields
 * win over others of the same name.
 */
export function batakViewFor(state: BatakState, seat: number, clock?: HostClockTimes): BatakView {
  const { players, pairs } = state;
  return {
    gameType: 'batak',
    seq: state.seq,
    phase: state.phase,
    stage: state.stage,
    round: state.round,
    deals: state.deals,
    pairs,
    kozMaca: state.kozMaca,
    mySeat: seat,
    dealer: state.dealer,
    starter: state.starter,
    turn: state.turn,
    turnSeq: state.turnSeq,
    myHand: sortCards(players[seat]?.hand ?? []),
    players: players.map((player, index) => ({
      ...pickPublicPlayerFields(player),
      handCount: player.hand.length,
      tricks: player.tricks,
      team: pairs ? teamOf(index) : null,
      passed: state.passed[index],
    })),
    bids: state.bids,
    bid: state.bid,
    bidder: state.bidder,
    trump: state.trump,
    trumpBroken: state.trumpBroken,
    leader: state.leader,
    trick: state.trick,
    ledSuit: state.trick[0]?.card.suit ?? null,
    trickNo: Math.min(HAND_SIZE, state.tricks.length + 1),
    lastTrick: state.lastTrick,
    teamScores: pairs ? [players[0].score, players[1].score] : null,
    teamTricks: pairs ? [players[0].tricks + players[2].tricks, players[1].tricks + players[3].tricks] : null,
    dealResult: state.dealResult,
    results: state.results,
    matchOver: state.matchOver,
    ...clock,
  };
}

export interface BatakLegal {
  myTurn: boolean;
  stage: BatakStage | null;
  /** Ids of the cards that may be played. */
  cards: string[];
  bids: number[];
  canPass: boolean;
  chooseTrump: boolean;
}

/**
 * Base for the other results, and itself returned when nothing is allowed. It is one shared
 * object, so callers must not change it.
 */
const NO_ACTIONS: BatakLegal = { myTurn: false, stage: null, cards: [], bids: [], canPass: false, chooseTrump: false };

/**
 * The phase has to be checked too: after the last trick of a deal, `turn` still names the seat
 * that won it.
 */
const isMyTurn = (view: BatakView) => view.phase === 'playing' && view.turn === view.mySeat;

/** Returns what the player may do now. */
export function legalFromView(view: BatakView): BatakLegal {
  if (!isMyTurn(view)) return NO_ACTIONS;
  const { stage, trump, myHand, trick, trumpBroken } = view;
  if (stage === 'bid') {
    // `bidOptions` expects `passed` as one array by seat, as in the state, while the view keeps it
    // with each player.
    const passed = view.players.map((player) => player.passed);
    const { values, canPass } = bidOptions({ bid: view.bid, bidder: view.bidder, passed }, view.mySeat);
    return { ...NO_ACTIONS, myTurn: true, stage, bids: values, canPass };
  }
  if (stage === 'trump') return { ...NO_ACTIONS, myTurn: true, stage, chooseTrump: true };
  if (!trump) return NO_ACTIONS;
  const cards = legalCards(myHand, trick, trump, trumpBroken).map((card) => card.id);
  return { ...NO_ACTIONS, myTurn: true, stage, cards };
}

/** Returns why a card can't be played now, in the same words as a refusal by `applyBatakAction`, or null if it can. */
export function whyNotFromView(view: BatakView, cardId: string): string | null {
  const { stage, trump, myHand, trick, trumpBroken } = view;
  // The checks follow the order in `applyBatakAction` and `play`. If several reasons apply, the
  // first one found must be the same in both places.
  if (view.phase !== 'playing') return 'Bu dağıtım bitti.';
  if (view.turn !== view.mySeat) return 'Sıra sende değil.';
  if (stage !== 'play' || !trump) return stage === 'bid' ? 'Önce ihale bitmeli.' : 'Önce koz seçilmeli.';
  const card = myHand.find((held) => held.id === cardId);
  return card ? playError(myHand, trick, trump, trumpBroken, card) : 'Bu kart elinde yok.';
}

/**
 * Returns null outside the player's own turn in the play stage; otherwise the answer comes from
 * `playHint`.
 */
export function hintFromView(view: BatakView): string | null {
  const { stage, trump, myHand, trick, trumpBroken } = view;
  return isMyTurn(view) && stage === 'play' && trump ? playHint(myHand, trick, trump, trumpBroken) : null;
}

/** Returns the seat that is winning the trick, or null if the trick has no cards yet. */
export const leadingSeat = ({ trick, trump }: { trick: readonly TrickEntry[]; trump: Suit | null }): number | null =>
  trick.length > 0 && trump ? trickWinner(trick, trump) : null;
