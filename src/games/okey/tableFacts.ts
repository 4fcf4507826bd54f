import type { Tile } from '../tilekit/rules/tiles';
import { othersTurnLabel, relativeSeat, seatOrderFrom } from '../tilekit/viewSeats';
import { indicatorTwin, OKEY_HAND_MAX } from './rules/finish';
import type { OkeySeatView } from './rules/view';

/** Derives from the view what the player sees and may do now. Seats are counted from the player's own. */
export function okeyTurnFacts(view: OkeySeatView) {
  const { mySeat, myHand, phase, turn, drawn, format, shownBy, indicator } = view;
  const seats = seatOrderFrom(mySeat).map((seat) => view.players[seat]);
  const myTurn = phase === 'playing' && turn === mySeat;
  const canShow = myTurn && format !== 'tek' && !view.firstTurnDone[mySeat] && shownBy === null;
  return {
    seats,
    myTurn,
    onTurn: relativeSeat(turn, mySeat),
    isSingle: format === 'tek',
    canDraw: myTurn && !drawn && myHand.length < OKEY_HAND_MAX,
    /** Whether the player holds 15 tiles on their turn, and has to discard one or finish with it. */
    canThrow: myTurn && myHand.length >= OKEY_HAND_MAX,
    /** The top tile of the left neighbour's discard pile. */
    takeable: topTile(seats[3].discards),
    /** The indicator's twin, if the player may show it now. */
    twin: canShow ? indicatorTwin(myHand, indicator) : null,
  };
}

export type OkeyTurnFacts = ReturnType<typeof okeyTurnFacts>;

export const topTile = (pile: readonly Tile[]): Tile | null => pile.at(-1) ?? null;

export function okeyTurnLabel(
  view: OkeySeatView,
  { myTurn, canDraw, canThrow, onTurn }: OkeyTurnFacts,
  names: readonly string[],
): string {
  if (myTurn && canDraw) return 'SIRA SENDE';
  if (myTurn && canThrow) return 'AT ya da BİTİR';
  // If the player can neither draw nor discard on their turn, they have made the move that ends the hand, but the
  // service hasn't confirmed it yet.
  if (myTurn || view.phase !== 'playing') return '';
  return othersTurnLabel(names[onTurn], view.drawn);
}
