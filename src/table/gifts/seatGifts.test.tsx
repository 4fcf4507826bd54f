import { act, create } from 'react-test-renderer';
import { type GiftReceiver, recordSeatGift, scopeSeatGifts, summarizeGifts, useSeatGifts } from './seatGifts';

interface RenderedSeats {
  held: (readonly string[])[];
  drawn: number[];
}
function Seat({ who, place, seats: { held, drawn } }: { who: GiftReceiver; place: number; seats: RenderedSeats }) {
  held[place] = useSeatGifts(who);
  drawn[place] = (drawn[place] ?? 0) + 1;
  return null;
}
/** Renders a seat for each receiver. Returns the gifts that each seat shows, and how often it has rendered. */
function renderSeats(...receivers: GiftReceiver[]) {
  const seats: RenderedSeats = { held: [], drawn: [] };
  act(() => {
    create(receivers.map((who, index) => <Seat key={index} who={who} place={index} seats={seats} />) as never);
  });
  return seats;
}
const give = (who: GiftReceiver, gift: string, table = 't1') => act(() => recordSeatGift(table, who, gift, 0));

beforeEach(() => act(() => scopeSeatGifts(null)));

test('a seat shows its own gifts, by id or by name, and re-renders only for them', () => {
  const { held, drawn } = renderSeats({ id: 'u1', name: 'Ali' }, { name: 'Ali' }, { id: 'u2', name: 'Ali' });
  give({ id: 'u1', name: 'Ali' }, 'tea');
  give({ id: 'u1', name: 'Ali' }, 'crown');
  give({ name: 'Ali' }, 'rose');
  give({ id: 'u1' }, 'palace');
  give({ id: '', name: '' }, 'tea');
  expect(held).toEqual([['tea', 'crown'], ['tea', 'crown', 'rose'], []]);
  expect(drawn).toEqual([3, 4, 1]);
});

test('starts without gifts at another table', () => {
  const { held } = renderSeats({ id: 'u1' });
  give({ id: 'u1' }, 'tea');
  act(() => scopeSeatGifts('t1'));
  expect(held).toEqual([['tea']]);
  give({ id: 'u1' }, 'rose', 't2');
  expect(held).toEqual([['rose']]);
  act(() => scopeSeatGifts('t3'));
  expect(held).toEqual([[]]);
});

test('counts a gift once it has landed', () => {
  jest.useFakeTimers();
  const { held } = renderSeats({ id: 'u1' });
  recordSeatGift('t1', { id: 'u1' }, 'tea');
  act(() => jest.advanceTimersByTime(1299));
  expect(held).toEqual([[]]);
  act(() => jest.advanceTimersByTime(1));
  expect(held).toEqual([['tea']]);
  jest.useRealTimers();
});

test('lists the most expensive gift first', () => {
  expect(summarizeGifts(['tea', 'crown', 'tea'])).toEqual([
    { id: 'crown', count: 1 },
    { id: 'tea', count: 2 },
  ]);
  expect(summarizeGifts([])).toEqual([]);
});
