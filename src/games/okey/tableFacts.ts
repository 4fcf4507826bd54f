import type { Tile } from '../tilekit/rules/tiles';
import { othersTurnLabel, relativeSeat, seatsFrom } from '../tilekit/viewSeats';
import { indicatorTwin, OKEY_HAND_MAX } from './rules/finish';
import type { OkeySeatView } from './rules/view';

/** What the player sees and may do now, worked out from the view. Seats count from the player on. */
export function okeyFacts(view: OkeySeatView) {
  const { mySeat, myHand, phase, turn, drawn, format, shownBy, indicator } = view;
  const seats = seatsFrom(mySeat).map((seat) => view.players[seat]);
  const myTurn = phase === 'playing' && turn === mySeat;
  const mayShow = myTurn && format !== 'tek' && !view.firstTurnDone[mySeat] && shownBy === null;
  return {
    seats,
    myTurn,
    onTurn: relativeSeat(turn, mySeat),
    isSingle: format === 'tek',
    canDraw: myTurn && !drawn && myHand.length < OKEY_HAND_MAX,
    /** The player holds 15 tiles: one must be thrown, or ends the hand. */
    canThrow: myTurn && myHand.length >= OKEY_HAND_MAX,
    /** The left neighbour's last throw. */
    takeable: topOf(seats[3].discards),
    /** The tile that the player could show now. */
    twin: mayShow ? indicatorTwin(myHand, indicator) : null,
  };
}

export type OkeyFacts = ReturnType<typeof okeyFacts>;

export const topOf = (pile: readonly Tile[]): Tile | null => pile.at(-1) ?? null;

export function okeyStatus(
  view: OkeySeatView,
  { myTurn, canDraw, canThrow, onTurn }: OkeyFacts,
  names: readonly string[],
): string {
  if (myTurn && canDraw) return 'SIRA SENDE';
  if (myTurn && canThrow) return 'AT ya da BİTİR';
  // The player's last tile lies, and the service hasn't said yet that the hand is over.
  if (myTurn || view.phase !== 'playing') return '';
  return othersTurnLabel(names[onTurn], view.drawn);
}
