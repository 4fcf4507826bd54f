/*
 * Renders bare seats that write what they show into arrays, then records gifts and checks which
 * seats change. All seats read one module-wide store, so its scope is set back to no table before
 * each test. `give` records at once, without the flight delay, which has a test of its own with
 * fake timers.
 */
import { act, create } from 'react-test-renderer';
import { type GiftReceiver, recordSeatGift, scopeSeatGifts, summarizeGifts, useSeatGifts } from './seatGifts';

interface RenderedSeats {
  giftIds: (readonly string[])[];
  renderCounts: number[];
}
function Seat({
  who,
  place,
  seats: { giftIds, renderCounts },
}: {
  who: GiftReceiver;
  place: number;
  seats: RenderedSeats;
}) {
  giftIds[place] = useSeatGifts(who);
  renderCounts[place] = (renderCounts[place] ?? 0) + 1;
  return null;
}
/** Renders a seat for each receiver. Returns the gifts that each seat shows, and how often it has rendered. */
function renderSeats(...receivers: GiftReceiver[]) {
  // Later renders write into these same arrays, so a test can destructure them once and still read
  // the newest values.
  const seats: RenderedSeats = { giftIds: [], renderCounts: [] };
  act(() => {
    create(receivers.map((who, index) => <Seat key={index} who={who} place={index} seats={seats} />) as never);
  });
  return seats;
}
const give = (who: GiftReceiver, gift: string, table = 't1') => act(() => recordSeatGift(table, who, gift, 0));

beforeEach(() => act(() => scopeSeatGifts(null)));

test('a seat shows its own gifts, by id or by name, and re-renders only for them', () => {
  const { giftIds, renderCounts } = renderSeats({ id: 'u1', name: 'Ali' }, { name: 'Ali' }, { id: 'u2', name: 'Ali' });
  give({ id: 'u1', name: 'Ali' }, 'tea');
  give({ id: 'u1', name: 'Ali' }, 'crown');
  give({ name: 'Ali' }, 'rose');
  give({ id: 'u1' }, 'palace');
  give({ id: '', name: '' }, 'tea');
  // "palace" is no known gift, and a receiver without id and name has no key, so neither is
  // stored. The third seat has an id, so gifts stored under its name don't count for it.
  expect(giftIds).toEqual([['tea', 'crown'], ['tea', 'crown', 'rose'], []]);
  expect(renderCounts).toEqual([3, 4, 1]);
});

test('starts without gifts at another table', () => {
  const { giftIds } = renderSeats({ id: 'u1' });
  give({ id: 'u1' }, 'tea');
  act(() => scopeSeatGifts('t1'));
  expect(giftIds).toEqual([['tea']]);
  // Recording for "t2" clears the gifts of "t1" before it adds the rose.
  give({ id: 'u1' }, 'rose', 't2');
  expect(giftIds).toEqual([['rose']]);
  act(() => scopeSeatGifts('t3'));
  expect(giftIds).toEqual([[]]);
});

test('counts a gift once it has landed', () => {
  jest.useFakeTimers();
  const { giftIds } = renderSeats({ id: 'u1' });
  recordSeatGift('t1', { id: 'u1' }, 'tea');
  act(() => jest.advanceTimersByTime(1299));
  expect(giftIds).toEqual([[]]);
  act(() => jest.advanceTimersByTime(1));
  expect(giftIds).toEqual([['tea']]);
  jest.useRealTimers();
});

test('lists the most expensive gift first', () => {
  expect(summarizeGifts(['tea', 'crown', 'tea'])).toEqual([
    { id: 'crown', count: 1 },
    { id: 'tea', count: 2 },
  ]);
  expect(summarizeGifts([])).toEqual([]);
});
