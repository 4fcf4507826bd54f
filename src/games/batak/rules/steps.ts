/*
 * Applies one player's action to a Batak match and reports what happened as events.
 * `applyBatakAction` checks phase, seat and turn, then hands over to the function for the action,
 * which answers with a refusal or a new state. A deal goes from bidding through the choice of
 * trump (skipped with `kozMaca`) to the play of cards. A fourth card leads on to `endTrick`, and
 * the last trick from there to `endDeal`, which adds the points. `turnSeq` grows by one with each
 * accepted action.
 */
import type { Suit } from '../../cards/suitsAndRanks';
import { accept, refuse, replaceAt, type StepResult } from '../../engine';
import {
  type BatakCard,
  bidOptions,
  cardOf,
  DEALER_MUST_BID_TEXT,
  HAND_SIZE,
  isSuit,
  MAX_BID,
  MIN_BID,
  nextSeat,
  playError,
  SEATS,
  type TrickEntry,
  teamOf,
  trickWinner,
} from './cards';
import type { BatakState, DealScore, FinishedDeal } from './match';

export type BatakAction =
  { type: 'bid'; value: number } | { type: 'pass' } | { type: 'trump'; suit: Suit } | { type: 'play'; cardId: string };

/**
 * Events are listed in the order in which they happened. The play that ends a deal yields `play`,
 * `trick` and `deal_end`, but no `turn`.
 */
export type BatakEvent =
  | { kind: 'bid'; seat: number; value: number }
  | { kind: 'pass'; seat: number }
  | { kind: 'turn'; seat: number; turnSeq: number }
  | { kind: 'contract'; seat: number; bid: number }
  | { kind: 'trump'; seat: number; suit: Suit }
  /** `cut` marks a trump played on a trick that was led with another suit. */
  | { kind: 'play'; seat: number; card: BatakCard; cut: boolean }
  | { kind: 'trick'; winner: number; cards: TrickEntry[] }
  | { kind: 'deal_end'; summary: FinishedDeal; matchOver: boolean };

type Step = StepResult<BatakState, BatakEvent>;

export const TURN_MS = 25_000;

/**
 * A missing, unparsable, zero or negative `turn` falls back to `TURN_MS`, because `NaN > 0` is
 * false as well. A `turn` of 40 gives 40,000 ms.
 */
export function batakTurnMs(options?: Record<string, unknown> | null): number {
  const seconds = Number(options?.turn);
  return seconds > 0 ? seconds * 1000 : TURN_MS;
}

const isBid = (value: unknown): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= MIN_BID && value <= MAX_BID;

/**
 * Checks the shape of an action, not whether it is allowed at this moment; `applyBatakAction`
 * decides that.
 */
export function isBatakAction(action: unknown): action is BatakAction {
  if (typeof action !== 'object' || action === null) return false;
  const { type, value, suit, cardId } = action as Record<string, unknown>;
  switch (type) {
    case 'bid':
      return isBid(value);
    case 'pass':
      return true;
    case 'trump':
      return isSuit(suit);
    case 'play':
      return cardOf(cardId) !== null;
    default:
      return false;
  }
}

export function applyBatakAction(state: BatakState, seat: number, action: BatakAction): Step {
  if (state.phase !== 'playing') return refuse('Bu dağıtım bitti.');
  if (!Number.isInteger(seat) || seat < 0 || seat >= SEATS) return refuse('Geçersiz koltuk');
  if (seat !== state.turn) return refuse('Sıra sende değil.');
  switch (action?.type) {
    case 'bid':
      return bid(state, seat, action.value);
    case 'pass':
      return pass(state, seat);
    case 'trump':
      return chooseTrump(state, seat, action.suit);
    case 'play':
      return play(state, seat, action.cardId);
    default:
      return refuse('Bilinmeyen hamle');
  }
}

function bid(state: BatakState, seat: number, value: number): Step {
  if (state.stage !== 'bid') return refuse('İhale bitti.');
  if (!isBid(value)) return refuse(`İhale ${MIN_BID} ile ${MAX_BID} arası bir sayı olmalı.`);
  if (value <= state.bid) return refuse(`Şu anki ihale ${state.bid}: daha büyük bir sayı söylemelisin.`);
  // A bid must exceed the one before it, so the latest bidder is also the highest, and `bidder`
  // can simply be overwritten.
  return afterBid({ ...state, bids: [...state.bids, { seat, value }], bid: value, bidder: seat }, seat, {
    kind: 'bid',
    seat,
    value,
  });
}

function pass(state: BatakState, seat: number): Step {
  if (state.stage !== 'bid') return refuse('İhale bitti.');
  if (!bidOptions(state, seat).canPass) return refuse(DEALER_MUST_BID_TEXT);
  const passed = replaceAt(state.passed, seat, true);
  return afterBid({ ...state, bids: [...state.bids, { seat, value: null }], passed }, seat, { kind: 'pass', seat });
}

/**
 * Ends the bidding if everyone but the highest bidder has passed, or at a bid of `MAX_BID`. Otherwise passes the turn
 * to the next bidder.
 */
function afterBid(state: BatakState, seat: number, bidEvent: BatakEvent): Step {
  const { bidder, passed } = state;
  const turnSeq = state.turnSeq + 1;
  // True if the other seats have passed and the bidder hasn't. With bidder 1, that is `passed` =
  // [true, false, true, true]: the two sides of `!==` differ at each seat.
  const othersPassed = passed.every((hasPassed, other) => hasPassed !== (other === bidder));
  if (bidder === null || (state.bid < MAX_BID && !othersPassed)) {
    let turn = nextSeat(seat);
    // Seats that have passed stay out of the bidding. The loop needs at least one seat that hasn't
    // passed, or it would never end.
    while (passed[turn]) turn = nextSeat(turn);
    return accept(state, { turn, turnSeq }, [bidEvent, { kind: 'turn', seat: turn, turnSeq }]);
  }

  const events: BatakEvent[] = [bidEvent, { kind: 'contract', seat: bidder, bid: state.bid }];
  const turnEvent: BatakEvent = { kind: 'turn', seat: bidder, turnSeq };
  // With `kozMaca` there is no trump to choose, so play starts at once and `leader` is set here.
  // Otherwise `chooseTrump` sets it later.
  if (!state.kozMaca) return accept(state, { stage: 'trump', turn: bidder, turnSeq }, [...events, turnEvent]);
  return accept(state, { stage: 'play', trump: 'S', turn: bidder, leader: bidder, turnSeq }, [
    ...events,
    { kind: 'trump', seat: bidder, suit: 'S' },
    turnEvent,
  ]);
}

function chooseTrump(state: BatakState, seat: number, suit: Suit): Step {
  if (state.stage !== 'trump') {
    return refuse(state.kozMaca ? 'Bu masada koz hep maça.' : 'Şu an koz seçilmez.');
  }
  if (!isSuit(suit)) return refuse('Geçersiz koz.');
  const turnSeq = state.turnSeq + 1;
  // `turn` isn't among the changes, because the seat that chose the trump also leads the first
  // trick.
  return accept(state, { stage: 'play', trump: suit, leader: seat, turnSeq }, [
    { kind: 'trump', seat, suit },
    { kind: 'turn', seat, turnSeq },
  ]);
}

function play(state: BatakState, seat: number, cardId: string): Step {
  const { stage, trump } = state;
  if (stage !== 'play' || !trump) return refuse(stage === 'bid' ? 'Önce ihale bitmeli.' : 'Önce koz seçilmeli.');
  const player = state.players[seat];
  // This must be the object from the hand itself: the card is removed below by comparing
  // references, not ids.
  const card = player.hand.find((held) => held.id === cardId);
  if (!card) return refuse('Bu kart elinde yok.');
  const reason = playError(player.hand, state.trick, trump, state.trumpBroken, card);
  if (reason) return refuse(reason);

  const trick = [...state.trick, { seat, card }];
  const turnSeq = state.turnSeq + 1;
  // `turnSeq` still has its old value in this state, because `endTrick` adds one itself. Setting
  // the new value here would count the fourth card twice.
  const afterPlay: BatakState = {
    ...state,
    trick,
    trumpBroken: state.trumpBroken || card.suit === trump,
    players: replaceAt(state.players, seat, { ...player, hand: player.hand.filter((held) => held !== card) }),
  };
  // `trick` already contains this card, so `trick[0]` exists even for a lead. A trump that is led
  // is compared with itself and isn't a cut.
  const events: BatakEvent[] = [{ kind: 'play', seat, card, cut: card.suit === trump && trick[0].card.suit !== trump }];
  if (trick.length === SEATS) return endTrick(afterPlay, trump, events);
  const turn = nextSeat(seat);
  return accept(afterPlay, { turn, turnSeq }, [...events, { kind: 'turn', seat: turn, turnSeq }]);
}

function endTrick(state: BatakState, trump: Suit, events: BatakEvent[]): Step {
  const winner = trickWinner(state.trick, trump);
  const lastTrick = { cards: state.trick, winner };
  const taker = state.players[winner];
  const turnSeq = state.turnSeq + 1;
  const changes = {
    trick: [],
    tricks: [...state.tricks, lastTrick],
    lastTrick,
    leader: winner,
    turn: winner,
    turnSeq,
    players: replaceAt(state.players, winner, { ...taker, tricks: taker.tricks + 1 }),
  };
  events.push({ kind: 'trick', winner, cards: state.trick });
  // `changes` must be merged in before the deal is scored, since `endDeal` reads the tricks from
  // `players` and would miss the last one.
  if (changes.tricks.length === HAND_SIZE) return endDeal({ ...state, ...changes }, trump, events);
  return accept(state, changes, [...events, { kind: 'turn', seat: winner, turnSeq }]);
}

function endDeal(state: BatakState, trump: Suit, events: BatakEvent[]): Step {
  const { round, bid, pairs } = state;
  // Cards are played only after someone has won the bidding.
  const bidder = state.bidder!;
  const tricks = state.players.map((player) => player.tricks);
  const summary = { round, bidder, bid, trump, tricks, ...scoreDeal(tricks, bidder, bid, pairs) };
  const matchOver = round >= state.deals;
  // The deltas add to the scores of earlier deals. Partners get equal deltas, which lets
  // `batakViewFor` read a team's score from one seat.
  const players = state.players.map((player, seat) => ({ ...player, score: player.score + summary.deltas[seat] }));
  return accept(
    state,
    { phase: 'finished', players, dealResult: summary, results: [...state.results, summary], matchOver },
    [...events, { kind: 'deal_end', summary, matchOver }],
  );
}

/**
 * Scores a deal: one point for each trick. A bidder who fails the contract gets no points for tricks, and loses as many
 * points as they bid. The tricks of partners are counted together, and both get the same points.
 */
export function scoreDeal(tricks: readonly number[], bidder: number, bid: number, pairs: boolean): DealScore {
  if (!pairs) {
    // With tricks [3, 6, 2, 2], bidder 1 and bid 7, the contract fails because 6 < 7, and the
    // deltas are [3, -7, 2, 2].
    const made = tricks[bidder] >= bid;
    const deltas = tricks.map((taken, seat) => (seat === bidder && !made ? -bid : taken));
    return { made, deltas, teamTricks: null, teamDeltas: null };
  }
  // Seats 0 and 2 play against 1 and 3. Tricks [3, 4, 2, 4] give [5, 8], so a bid of 8 by seat 1
  // is made and the deltas are [5, 8, 5, 8]. With a bid of 9, seats 1 and 3 get -9 each.
  const teamTricks: [number, number] = [tricks[0] + tricks[2], tricks[1] + tricks[3]];
  const made = teamTricks[teamOf(bidder)] >= bid;
  const deltaOf = (team: 0 | 1) => (team === teamOf(bidder) && !made ? -bid : teamTricks[team]);
  return {
    made,
    deltas: tricks.map((_, seat) => deltaOf(teamOf(seat))),
    teamTricks,
    teamDeltas: [deltaOf(0), deltaOf(1)],
  };
}
