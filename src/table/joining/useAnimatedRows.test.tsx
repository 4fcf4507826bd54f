import { NavigationContext } from '@react-navigation/native';
import { act, create } from 'react-test-renderer';
import { useAnimatedRows } from './useAnimatedRows';

const places = { rowHeight: 100, headerHeight: () => 300, scrolled: { value: 0 } } as never as Parameters<
  typeof useAnimatedRows
>[2];
let hasJustCome: (id: string) => boolean;

function List({ ids, view = null }: { ids: string[]; view?: unknown }) {
  ({ hasJustCome } = useAnimatedRows(ids, view, places));
  return null;
}

test('ignores a tap just after a row has appeared or moved under the finger', () => {
  jest.useFakeTimers();
  let list!: ReturnType<typeof create>;
  let shown = ['a', 'b', 'c'];
  const show = (ids: string[], view?: unknown) => {
    act(() => list.update(<List ids={ids} view={view} />));
    // Right after the change, the old rows have hardly moved. A tap still hits the row that it was meant for, so it
    // counts.
    expect(shown.filter(hasJustCome)).toEqual([]);
    shown = ids;
    jest.advanceTimersByTime(200);
    return ids.filter(hasJustCome);
  };
  act(() => {
    list = create(<List ids={['a', 'b', 'c']} />);
  });
  expect(shown.filter(hasJustCome)).toEqual([]);
  expect(show(['new', 'a', 'b', 'c'])).toEqual(['new', 'a', 'b', 'c']);
  jest.advanceTimersByTime(1000);
  expect(hasJustCome('a')).toBe(false);
  expect(show(['new', 'a', 'c'])).toEqual(['c']);

  // A scrolled list keeps its visible rows in place. None of them has moved, so only the new row ignores taps.
  jest.advanceTimersByTime(1000);
  places.scrolled.value = 420;
  expect(show(['newest', 'new', 'a', 'c'])).toEqual(['newest']);
  jest.advanceTimersByTime(1000);
  expect(show(['c', 'a'], 'another choice')).toEqual([]);
  act(() => list.unmount());
  jest.useRealTimers();
});

test('rows that changed while another tab was focused accept the first tap', () => {
  jest.useFakeTimers();
  const tab = { isFocused: () => false, getParent: () => ({ isFocused: () => true }) };
  const listOf = (ids: string[]) => (
    <NavigationContext value={tab as never}>
      <List ids={ids} />
    </NavigationContext>
  );
  let list!: ReturnType<typeof create>;
  act(() => {
    list = create(listOf(['a']));
  });
  act(() => list.update(listOf(['new', 'a'])));
  jest.advanceTimersByTime(200);
  expect(['new', 'a'].filter(hasJustCome)).toEqual([]);
  act(() => list.unmount());
  jest.useRealTimers();
});
