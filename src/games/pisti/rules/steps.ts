/*
 * Carries out one played card and returns either a refusal or the changed state with the events
 * that describe it. applyPistiAction checks the request, playCard works out the new hands and
 * floor, and then either passTurn hands over the turn, dealing again if both hands are empty, or
 * endRound counts the points. The given state isn't modified: changed players and piles are new
 * objects, so a caller can keep the old state for comparison.
 */
import { accept, type GameEvent, refuse, type StepResult, seatAfter } from '../../engine';
import { captureOf, DEFAULT_TURN_SEC, matchWinner, type PistiCard, tallyRound } from './cards';
import { dealHands, type PistiMove, type PistiPlayer, type PistiState } from './match';

export interface PistiAction {
  type: 'play';
  cardId: string;
}

/**
 * A play is reported first. After it come the deal, if there was one, and the next turn, or else
 * the end of the round. `points` and `scores` are indexed by seat.
 */
export type PistiEvent =
  | ({ kind: 'play' } & PistiMove)
  | { kind: 'deal'; dealNo: number; handCount: number; deckCount: number }
  | { kind: 'turn'; seat: number; turnSeq: number }
  | {
      kind: 'round_end';
      leftoverTo: number | null;
      leftoverCount: number;
      points: number[];
      scores: number[];
      matchOver: boolean;
    };

export function isPistiAction(value: unknown): value is PistiAction {
  if (typeof value !== 'object' || value === null) return false;
  const { type, cardId } = value as Partial<PistiAction>;
  // Only the shape is checked, with room for ids such as "S7" and "D10". Whether the card exists
  // and is in the hand is left to applyPistiAction.
  return type === 'play' && typeof cardId === 'string' && (cardId.length === 2 || cardId.length === 3);
}

export function pistiTurnMs(options?: Record<string, unknown> | null): number {
  const seconds = Number(options?.turn);
  // The option is in seconds and the result in milliseconds: 20 gives 20000. Zero, negative and
  // non-numeric values fall back to the default.
  return (Number.isFinite(seconds) && seconds > 0 ? seconds : DEFAULT_TURN_SEC) * 1000;
}

/** Plays a card from seat `seat` to the floor, and takes the pile if the card captures it. */
export function applyPistiAction(
  state: PistiState,
  seat: number,
  action: PistiAction,
): StepResult<PistiState, PistiEvent & GameEvent> {
  if (state.phase !== 'playing') return refuse('El bitti.');
  // This must come before the hand is read below, since `players[seat]` would be undefined for a
  // seat that doesn't exist.
  if (!Number.isInteger(seat) || seat < 0 || seat >= state.players.length) return refuse('Geçersiz koltuk.');
  if (seat !== state.turn) return refuse('Sıra sende değil.');
  if (action?.type !== 'play') return refuse('Bilinmeyen hamle.');
  const card = state.players[seat].hand.find((held) => held.id === action.cardId);
  if (!card) return refuse('Bu kart elinde yok.');

  const played = playCard(state, seat, card);
  const handsEmpty = played.players.every((player) => player.hand.length === 0);
  // Hands run out together only after the second seat's card. The 48 cards beside the floor make
  // six deals of eight, so the deck is empty once the sixth is dealt, and the round ends when
  // those hands are played.
  return handsEmpty && state.deck.length === 0 ? endRound(state, played) : passTurn(state, played, handsEmpty);
}

type Played = Pick<PistiState, 'players' | 'pile' | 'lastTaker'> & { lastMove: PistiMove };

function playCard(state: PistiState, seat: number, card: PistiCard): Played {
  // The pile is judged before the card lands on it, so a length of 1 means a lone card and a
  // possible pişti.
  const { captures, pisti, count } = captureOf(state.pile.at(-1) ?? null, state.pile.length, card);
  const players = state.players.map((player, index): PistiPlayer => {
    if (index !== seat) return player;
    const hand = player.hand.filter((held) => held.id !== card.id);
    if (!captures) return { ...player, hand };
    return {
      ...player,
      hand,
      taken: [...player.taken, ...state.pile, card],
      pistiCount: player.pistiCount + (pisti > 0 ? 1 : 0),
      pistiPoints: player.pistiPoints + pisti,
    };
  });
  return {
    players,
    pile: captures ? [] : [...state.pile, card],
    lastTaker: captures ? seat : state.lastTaker,
    lastMove: { seat, card, captured: captures, count, pisti },
  };
}

function passTurn(state: PistiState, played: Played, dealAgain: boolean) {
  const turn = seatAfter(state.turn, state.players.length);
  const turnSeq = state.turnSeq + 1;
  const events: PistiEvent[] = [{ kind: 'play', ...played.lastMove }];
  let { players } = played;
  let { deck, dealNo } = state;
  if (dealAgain) {
    // Both hands are empty only after the other seat's card, so the starter gets its cards first
    // and also plays next. The deck then holds a multiple of eight cards, which fills both hands:
    // 40 becomes 32.
    const dealt = dealHands(deck, state.starter, players.length);
    players = players.map((player, seat) => ({ ...player, hand: dealt.hands[seat] }));
    deck = dealt.deck;
    dealNo += 1;
    events.push({ kind: 'deal', dealNo, handCount: players[0].hand.length, deckCount: deck.length });
  }
  events.push({ kind: 'turn', seat: turn, turnSeq });
  // `players` must come after `...played`, or the empty hands would replace the newly dealt ones.
  return accept(state, { ...played, players, deck, dealNo, turn, turnSeq }, events);
}

/**
 * Ends the round. The cards left on the floor go to the seat that last took the pile, or to the dealer if nobody did.
 * Then the points are counted.
 */
function endRound(state: PistiState, played: Played) {
  const count = played.pile.length;
  // Seat 0 is a valid taker, so only null may fall through to the dealer; `||` would treat 0 as
  // nobody.
  const leftoverSeat = played.lastTaker ?? state.dealer;
  const withLeftover = played.players.map((player, seat) =>
    seat === leftoverSeat ? { ...player, taken: [...player.taken, ...played.pile] } : player,
  );
  // The leftover cards must be in `taken` by now, because they count for card points and for most
  // cards. They never make a pişti.
  const roundTally = tallyRound(withLeftover);
  const players = withLeftover.map((player, seat) => ({ ...player, score: player.score + roundTally[seat].total }));
  const scores = players.map((player) => player.score);
  // If both seats reach the target with equal scores, this stays false and another round can be
  // dealt.
  const matchOver = matchWinner(scores, state.target) !== null;
  const events: PistiEvent[] = [
    { kind: 'play', ...played.lastMove },
    {
      kind: 'round_end',
      leftoverTo: count > 0 ? leftoverSeat : null,
      leftoverCount: count,
      points: roundTally.map((tally) => tally.total),
      scores,
      matchOver,
    },
  ];
  // The empty `pile` has to follow `...played`, which still contains the leftover cards.
  return accept(
    state,
    {
      ...played,
      phase: 'finished',
      matchOver,
      players,
      pile: [],
      roundTally,
      leftover: count > 0 ? { seat: leftoverSeat, count } : null,
      turnSeq: state.turnSeq + 1,
    },
    events,
  );
}
