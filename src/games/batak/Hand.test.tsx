/*
 * Checks that a card taken out of the hand and released again keeps its mounted `DealIn`. A small
 * table component runs the real hooks and hands the interaction object to the test, which then
 * takes and releases a card inside `act`.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { DealIn } from '../cards/layers';
import { batakGeo } from './geometry';
import { HandFan, useHandPlaces } from './Hand';
import { batakViewFor } from './rules/view';
import { matchWithHands } from './testTable';
import { type HandInteraction, useHand } from './useHand';

const view = batakViewFor(matchWithHands(['SA S5 H2']), 0);
const geo = batakGeo(390, 708);
const warn = () => {};

/**
 * Assigned again on each render of `Table`, so the test calls the functions of the latest render.
 */
let hand!: HandInteraction;
function Table() {
  hand = useHand(view, warn, 7);
  const places = useHandPlaces({ view, geo, hand });
  return <HandFan {...{ view, geo, hand, places }} playable={new Set(['SA', 'S5'])} mustPlay dealKey={4} deals />;
}

test('a card that returns from a drag is not dealt again', async () => {
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<Table />);
  });
  const dealIns = () => table.root.findAllByType(DealIn);
  const shownButtons = () =>
    table.root.findAll((part) => part.props.accessibilityRole === 'button' && !!part.props.onPress);
  const before = dealIns();
  const buttonCount = shownButtons().length;
  await act(async () => hand.take(view.myHand[1]));
  // Proves that the drag really removed a button; otherwise the identity check below could pass
  // without testing anything.
  expect(shownButtons().length).toBeLessThan(buttonCount);
  await act(async () => hand.release());
  expect(shownButtons()).toHaveLength(buttonCount);
  // Compares instances, not props: a remounted card would be a different object here.
  expect(dealIns().map((card, i) => card === before[i])).toEqual([true, true, true]);
  await act(async () => table.unmount());
});
