/*
 * Renders the real table with a fixed stage size and a stubbed send function, then calls the
 * hand's gesture handlers directly. The tests check which card id a touch sends, how a move by the
 * opponent is worded, and that a drag leaves the dealt cards mounted.
 */
import type { Gesture } from 'react-native-gesture-handler';
import { getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { DealIn } from '../cards/layers';
import { PistiTableView } from './PistiTable';
import { pistiViewFor } from './rules/view';
import { matchWithHands } from './testTable';

/**
 * Jest hoists mock factories above the imports and lets them refer to outer variables only if
 * their names begin with "mock".
 */
const mockSent: string[] = [];
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  // Records the card and never resolves, so a play stays unconfirmed for the rest of the test.
  sendGameAction: ({ cardId }: { cardId: string }) => new Promise(() => mockSent.push(cardId)),
}));
// The test renderer does no layout, so the size is fixed here. The touch points below depend on
// it.
jest.mock('../../table/match/useStageSize', () => ({ useStageSize: () => ({ w: 390, h: 726, onLayout: () => {} }) }));

jest.useFakeTimers();

const view = pistiViewFor(matchWithHands('D4', ['S7 H9 CQ DK', 'H2 H3 H4 H5']), 0);
let table!: ReactTestRenderer;
beforeEach(async () => {
  useGameSession.setState({ ...initialGameSession(), view });
  await act(async () => {
    table = create(<PistiTableView view={view} roster={[] as never} />);
  });
});
afterEach(() => act(async () => table.unmount()));

type Touch = 'onTouchesDown' | 'onTouchesMove' | 'onTouchesUp';
const manager = { handlerTag: 0, begin: () => {}, activate: () => {}, end: () => {}, fail: () => {} };
/** Sends a touch event, at a point of the hand. */
function touch(kind: Touch, x: number, y: number) {
  // Looked up for each touch, because a render in between may have replaced the handlers.
  const { handlers } = getByGestureTestId('pisti-hand') as ReturnType<typeof Gesture.Manual>;
  const event = { changedTouches: [{ id: 0, x, y }], numberOfTouches: kind === 'onTouchesUp' ? 0 : 1 };
  return act(async () => {
    handlers[kind]?.(event as never, manager);
    await jest.advanceTimersByTimeAsync(1);
  });
}

// The cards lean outwards. Positions are relative to the hand's touch area, which begins above the cards, 550 points
// below the table's top edge.
test.each([
  ['the outer edge of the first card', 40, 75, 'S7'],
  ['the upper left corner of the second', 115, 57, 'H9'],
  ['the upper right corner of the third', 275, 57, 'CQ'],
  ['the outer edge of the last', 350, 75, 'DK'],
])('a tap on %s plays the card that is visible there', async (_where, x, y, cardId) => {
  // The mock holds on to this array, so it is emptied in place.
  mockSent.length = 0;
  await touch('onTouchesDown', x, y);
  await touch('onTouchesUp', x, y);
  expect(mockSent).toEqual([cardId]);
});

test('an opponent named "Sen" isn\'t taken for the player', async () => {
  const players = view.players.map((player) => ({ ...player, name: 'Sen' }));
  // The view belongs to seat 0, so seat 1 is the opponent.
  const lastMove = { seat: 1, card: view.myHand[0], captured: true, count: 2, pisti: 10 };
  await act(async () =>
    table.update(<PistiTableView view={{ ...view, players, lastMove } as typeof view} roster={[] as never} />),
  );
  const shown = JSON.stringify(table.toJSON());
  expect(shown).toContain('ile pişti yaptı, 10 puan');
  // The inner quotes come from the JSON, so this matches a text node that is exactly " yaptı! ".
  expect(shown).toContain('" yaptı! "');
});

test("a card that returns from a drag isn't dealt again", async () => {
  const dealt = () => table.root.findAllByType(DealIn);
  const inHand = () => table.root.findAll(({ props }) => props.accessibilityRole === 'button' && props.onPress).length;
  const [before, all] = [dealt(), inHand()];
  await touch('onTouchesDown', 115, 57);
  // Moving up by 27 points takes the card out of the hand, which leaves one button fewer.
  await touch('onTouchesMove', 115, 30);
  expect(inHand()).toBeLessThan(all);
  await touch('onTouchesUp', 115, 30);
  await act(async () => jest.advanceTimersByTimeAsync(2000));
  expect(inHand()).toBe(all);
  // Compares instances by identity: a remounted card would be a new instance and would play its
  // deal animation again.
  expect(dealt().map((card, i) => card === before[i])).toEqual(before.map(() => true));
});
