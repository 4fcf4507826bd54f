/*
 * Carries out one action of a seat on a match state and returns either a refusal or a new state
 * with the events that tell what happened. applyRenkAction checks the phase, the seat and the
 * turn, then hands over to play, draw or pass. Each of these tests its own rules against the old
 * state first and then works on a copy, which the helpers modify in place while they append to one
 * event list. The events are therefore in the order in which things happened, and a refused action
 * leaves the old state as it was.
 */
import { refuse, type StepResult, seatAfter } from '../../engine';
import {
  canPlayOn,
  colorRequired,
  isColor,
  needsColor,
  type RenkCardData,
  type RenkColor,
  shuffleSeeded,
} from './cards';
import type { RenkMove, RenkState } from './match';

export type RenkAction =
  | {
      type: 'play';
      cardId: string;
      /** The colour that a wild card sets. */
      color?: RenkColor;
      /** Calls the last card together with the play. */
      sonKart?: boolean;
    }
  | { type: 'draw' }
  | { type: 'pass' };

/** Events about a draw don't name the cards, so all seats can receive the same list. */
export type RenkEvent =
  | { kind: 'play'; seat: number; card: RenkCardData; color: RenkColor }
  | { kind: 'sonKart'; seat: number }
  | { kind: 'draw'; seat: number; count: number; reason: 'sonKart' | 'penalty' | 'normal' }
  | { kind: 'skip'; seat: number }
  | { kind: 'reverse'; dir: 1 | -1 }
  | { kind: 'stack'; seat: number; pending: number }
  | { kind: 'canak'; seat: number; count: number; total: number }
  | { kind: 'turn'; seat: number; turnSeq: number }
  | { kind: 'pass'; seat: number }
  | { kind: 'reshuffle'; count: number }
  | { kind: 'end'; winner: number; canakCount: number; canakTotal: number };

type Step = StepResult<RenkState, RenkEvent>;
type Play = Extract<RenkAction, { type: 'play' }>;

/**
 * If you change this number, also change the texts for players in rulesText.ts, in eventTexts.ts and in the guide
 * (src/guides/renk).
 */
const FORGOTTEN_CALL_CARDS = 2;

/**
 * Checks only the shape of the value. Whether the card is in the hand and fits is decided later in
 * play. Extra fields are ignored, so a draw that also carries a cardId is accepted.
 */
export function isRenkAction(value: unknown): value is RenkAction {
  if (typeof value !== 'object' || value === null) return false;
  const { type, cardId, color, sonKart } = value as Record<string, unknown>;
  if (type === 'draw' || type === 'pass') return true;
  return (
    type === 'play' &&
    typeof cardId === 'string' &&
    cardId.length >= 1 &&
    cardId.length <= 6 &&
    (color === undefined || isColor(color)) &&
    (sonKart === undefined || typeof sonKart === 'boolean')
  );
}

/** Number of chips in the pot. */
export const canakTotal = (state: RenkState) => state.canakUnit * state.players.length * state.canakCount;

export function applyRenkAction(state: RenkState, seat: number, action: RenkAction): Step {
  if (state.phase !== 'playing') return refuse('El bitti.');
  if (!Number.isInteger(seat) || seat < 0 || seat >= state.players.length) return refuse('Geçersiz koltuk.');
  if (seat !== state.turn) return refuse('Sıra sende değil.');
  // With the optional chaining, a null or undefined action ends in the default refusal instead of
  // throwing.
  switch (action?.type) {
    case 'play':
      return play(state, seat, action);
    case 'draw':
      return draw(state, seat);
    case 'pass':
      return pass(state, seat);
    default:
      return refuse('Bilinmeyen hamle.');
  }
}

/** Copies a state for the next step, including its lists, so that the step can modify them. */
const copyForStep = (state: RenkState): RenkState => ({
  ...state,
  seq: state.seq + 1,
  players: state.players.map((player) => ({ ...player, hand: [...player.hand] })),
  deck: [...state.deck],
  pile: [...state.pile],
  sonKart: [...state.sonKart],
  voids: [...state.voids],
});

/**
 * `hand` stays the hand before the play throughout, so a length of 1 means that this is the last
 * card and a length of 2 means that one card remains.
 */
function play(state: RenkState, seat: number, { cardId, color, sonKart }: Play): Step {
  const { hand } = state.players[seat];
  const card = hand.find((held) => held.id === cardId);
  if (!card) return refuse('Bu kart elinde yok.');
  if (state.pending > 0 && card.kind !== 'plus2') {
    return refuse('Üstüne yalnız +2 atabilirsin ya da cezayı çekersin.');
  }
  if (state.drawnId && card.id !== state.drawnId) {
    return refuse('Yalnız az önce çektiğin kartı atabilirsin ya da geçersin.');
  }
  if (!canPlayOn(card, state.color, state.matchKind, state.matchValue)) {
    return refuse('Bu kartı atamazsın: renge ya da sayıya uymalı.');
  }
  if (colorRequired(card, hand.length) && !isColor(color)) return refuse('Bir renk seçmelisin.');

  const next = copyForStep(state);
  next.players[seat].hand = hand.filter((held) => held.id !== cardId);
  // The card must be on the pile before anyone draws: a reshuffle keeps only the top card, and
  // that has to be this one.
  next.pile.push(card);
  // passTurn clears this too, but finish doesn't call it.
  next.drawnId = null;
  // Must run before the event and the move are built, because both read the new colour from
  // next.color.
  setCardToMatch(next, card, color);

  const events: RenkEvent[] = [{ kind: 'play', seat, card, color: next.color }];
  const move: PlayMove = {
    kind: 'play',
    seat,
    card,
    color: next.color,
    sonKart: false,
    forgot: false,
    target: null,
    drew: 0,
    skipped: null,
  };
  // The state holds this same object, so what callLastCard and applyEffect write to `move` later
  // also shows up in next.last.
  next.last = move;

  if (hand.length === 1) {
    finish(next, seat, events);
  } else {
    // The call counts only at this point; with any other hand size the sonKart flag is ignored.
    // Cards for a forgotten call are drawn before the effect, so they leave the deck ahead of a
    // penalty for the neighbour.
    if (hand.length === 2) callLastCard(next, move, sonKart === true, events);
    passTurn(next, applyEffect(next, move, events), events);
  }
  removeOldCalls(next);
  return { ok: true, state: next, events };
}

type PlayMove = Extract<RenkMove, { kind: 'play' }>;

function setCardToMatch(next: RenkState, card: RenkCardData, chosenColor: RenkColor | undefined) {
  // A pot card changes neither the colour nor the card to match.
  if (card.kind === 'canak') return;
  // A card with its own colour ignores the chosen one. If a wild card gets here without a colour,
  // the current colour stays.
  if (card.color) next.color = card.color;
  else if (needsColor(card) && isColor(chosenColor)) next.color = chosenColor;
  next.matchKind = card.kind;
  next.matchValue = card.value ?? null;
}

function callLastCard(next: RenkState, move: PlayMove, hasCalled: boolean, events: RenkEvent[]) {
  const { seat } = move;
  if (hasCalled) {
    next.sonKart[seat] = true;
    move.sonKart = true;
    events.push({ kind: 'sonKart', seat });
  } else {
    const count = drawCards(next, seat, FORGOTTEN_CALL_CARDS, events);
    move.forgot = true;
    events.push({ kind: 'draw', seat, count, reason: 'sonKart' });
  }
}

/** Applies the effect of the played card and returns the seat that is on turn next. */
function applyEffect(next: RenkState, move: PlayMove, events: RenkEvent[]): number {
  const { seat, card } = move;
  const seatCount = next.players.length;
  // Uses the direction before the card takes effect, so a reverse has to work out its own next
  // seat.
  const neighbour = seatAfter(seat, seatCount, next.dir);

  const skip = () => {
    move.skipped = neighbour;
    events.push({ kind: 'skip', seat: neighbour });
    // With four seats and direction 1, a skip by seat 0 passes over seat 1 and gives the turn to
    // seat 2. With two seats, the turn comes back to the player.
    return seatAfter(neighbour, seatCount, next.dir);
  };
  const giveCards = (cards: number) => {
    const count = drawCards(next, neighbour, cards, events);
    move.target = neighbour;
    move.drew = count;
    events.push({ kind: 'draw', seat: neighbour, count, reason: 'penalty' });
    return skip();
  };

  switch (card.kind) {
    case 'skip':
      return skip();
    case 'rev':
      // With two seats, a reverse acts as a skip.
      if (seatCount === 2) return skip();
      next.dir = next.dir === 1 ? -1 : 1;
      events.push({ kind: 'reverse', dir: next.dir });
      return seatAfter(seat, seatCount, next.dir);
    case 'plus2': {
      // If 2 cards are pending, another +2 makes 4. When stacking is on and the neighbour holds a
      // +2, those 4 stay pending and the neighbour is on turn. Otherwise the neighbour draws them
      // at once and is skipped, with nothing left pending.
      const total = next.pending + 2;
      next.pending = 0;
      const canAnswer = next.players[neighbour].hand.some((held) => held.kind === 'plus2');
      if (!next.opts.stack2 || !canAnswer) return giveCards(total);
      next.pending = total;
      events.push({ kind: 'stack', seat: neighbour, pending: total });
      return neighbour;
    }
    case 'wild4':
      return giveCards(4);
    case 'canak':
      // Raised before the total is computed, so the event includes this card: with a unit of 10
      // and four players, the second pot card gives 10 × 4 × 2 = 80. A pot card played as the last
      // card never gets here and adds nothing.
      next.canakCount += 1;
      events.push({ kind: 'canak', seat, count: next.canakCount, total: canakTotal(next) });
      return neighbour;
    case 'num':
    case 'wild':
      return neighbour;
  }
}

/** Ends the match. The last card wins whatever it is, and its effect no longer applies. */
function finish(next: RenkState, seat: number, events: RenkEvent[]) {
  next.phase = 'finished';
  next.matchOver = true;
  next.winner = seat;
  // The last card may be a +2 played onto a pending penalty, which nobody has to draw any more.
  next.pending = 0;
  next.players[seat].score += 1;
  events.push({ kind: 'end', winner: seat, canakCount: next.canakCount, canakTotal: canakTotal(next) });
}

function draw(state: RenkState, seat: number): Step {
  const fits = (card: RenkCardData) => canPlayOn(card, state.color, state.matchKind, state.matchValue);
  // A pending penalty may be drawn even if the hand holds a +2 that could answer it. Without one,
  // a seat draws once per turn and only when nothing in its hand fits.
  if (state.pending === 0) {
    if (state.drawnId) return refuse('Bu sıra zaten çektin: kartı at ya da geç.');
    if (state.players[seat].hand.some(fits)) return refuse('Atabileceğin kart varken çekemezsin.');
  }

  const next = copyForStep(state);
  const events: RenkEvent[] = [];
  const penalty = state.pending > 0;
  const count = drawCards(next, seat, penalty ? state.pending : 1, events);
  events.push({ kind: 'draw', seat, count, reason: penalty ? 'penalty' : 'normal' });
  next.last = { kind: 'draw', seat, count, penalty };
  // The penalty is settled even if the deck and the pile ran out before all its cards were drawn.
  next.pending = 0;

  // drawCards appends to the hand, so the last card is the one just drawn.
  const drawn = count > 0 ? next.players[seat].hand.at(-1)! : null;
  if (!penalty && drawn && fits(drawn)) {
    // The seat stays on turn and turnSeq doesn't change. It can now only play this card or pass.
    next.drawnId = drawn.id;
  } else {
    // Neither the hand nor a drawn card fitted, so the colour is noted for this seat. This must
    // come after drawCards, which resets the entry. A penalty draw notes nothing, because the hand
    // wasn't tested.
    if (!penalty) next.voids[seat] = state.color;
    passTurn(next, seatAfter(seat, next.players.length, next.dir), events);
  }
  removeOldCalls(next);
  return { ok: true, state: next, events };
}

/**
 * Needs no removeOldCalls, since no hand changes.
 */
function pass(state: RenkState, seat: number): Step {
  if (!state.drawnId) {
    return refuse(state.pending > 0 ? '+2 at ya da cezayı çek.' : 'Geçmek için önce kart çekmelisin.');
  }
  const next = copyForStep(state);
  const events: RenkEvent[] = [{ kind: 'pass', seat }];
  next.last = { kind: 'pass', seat };
  passTurn(next, seatAfter(seat, next.players.length, next.dir), events);
  return { ok: true, state: next, events };
}

function passTurn(next: RenkState, seat: number, events: RenkEvent[]) {
  next.turn = seat;
  // Rises even when the same seat is on turn again, as after a skip with two seats, so the two
  // turns can be told apart.
  next.turnSeq += 1;
  next.drawnId = null;
  events.push({ kind: 'turn', seat, turnSeq: next.turnSeq });
}

/** Cancels the last-card calls of seats that don't hold exactly one card any more. */
function removeOldCalls(next: RenkState) {
  next.sonKart = next.sonKart.map((hasCalled, seat) => hasCalled && next.players[seat].hand.length === 1);
}

/** Draws up to `count` cards into a hand. Returns how many it drew, because the deck and the pile may run out. */
export function drawCards(next: RenkState, seat: number, count: number, events: RenkEvent[]): number {
  // Cards are pushed into this array directly, so `next` must be a state that the caller may
  // modify.
  const { hand } = next.players[seat];
  let drawn = 0;
  for (; drawn < count; drawn++) {
    // This can happen in the middle of a draw: with 1 card in the deck and 5 on the pile, a draw
    // of 4 takes 1, reshuffles 4 and takes 3 more.
    if (next.deck.length === 0 && next.pile.length > 1) reshuffle(next, events);
    const card = next.deck.pop();
    if (!card) break;
    hand.push(card);
  }
  // The new cards may include the noted colour, so the note no longer holds.
  if (drawn > 0) next.voids[seat] = null;
  return drawn;
}

/**
 * Replaces the deck, so it may only be called when the deck is empty. The new seed is stored so
 * that the next shuffle continues from it.
 */
function reshuffle(next: RenkState, events: RenkEvent[]) {
  const { out, seed } = shuffleSeeded(next.pile.slice(0, -1), next.seed);
  next.deck = out;
  next.seed = seed;
  next.pile = next.pile.slice(-1);
  events.push({ kind: 'reshuffle', count: out.length });
}
