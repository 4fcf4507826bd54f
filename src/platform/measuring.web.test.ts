/*
 * Checks the batch measuring on plain objects that carry the geometry it reads. `measure` files
 * each listener's result under a name in `measured`, which is emptied before each test. Results
 * come only when the fake timers run, so a test queues its elements first and then awaits the
 * timers.
 */
import { UIManager } from 'react-native';
import { installBatchViewMeasuring } from './measuring.web';

interface Box {
  parentElement?: Box;
  offsetLeft: number;
  offsetTop: number;
  clientLeft: number;
  clientTop: number;
  scrollLeft: number;
  scrollTop: number;
  hidden?: boolean;
}

/** Returns an element of 100 by 50 pixels at this position within its parent. */
function box(offsetLeft: number, offsetTop: number, parentElement?: Box, overrides: Partial<Box> = {}) {
  const geometry = { offsetLeft, offsetTop, clientLeft: 0, clientTop: 0, scrollLeft: 0, scrollTop: 0, ...overrides };
  return {
    ...geometry,
    parentElement,
    offsetParent: parentElement ?? null,
    offsetWidth: 100,
    offsetHeight: 50,
    getClientRects: () => (overrides.hidden ? [] : [{}]),
  };
}

let measured: Record<string, number[]> = {};
const measure = (name: string, element: Box) =>
  UIManager.measure(element as never, (...result) => {
    measured[name] = result;
  });

beforeAll(() => {
  jest.useFakeTimers();
  Object.assign(globalThis, { scrollX: 0, scrollY: 0 });
  installBatchViewMeasuring();
});
beforeEach(() => {
  measured = {};
});

test('reports the position within the parent, the size and the position on the page, but nothing for hidden elements', async () => {
  const page = box(0, 0);
  // Positions inside `list` start at 10 + 2 = 12 and 20 + 3 - 200 = -177. So `row` lies at 17, 123
  // on the page, and 7, 103 from the list's corner.
  const list = box(10, 20, page, { clientLeft: 2, clientTop: 3, scrollTop: 200 });
  const row = box(5, 300, list);
  measure('row', row);
  measure('hidden', box(0, 0, page, { hidden: true }));
  measure('in the row', box(1, 1, row));
  measure('list', list);
  // `offsetParent` is still `list` here. Measured from `parentElement`, the result would start
  // with 17, 123.
  measure('in a gesture detector', { ...box(5, 300, list), parentElement: box(0, 0) });
  await jest.runAllTimersAsync();
  expect(measured).toEqual({
    row: [7, 103, 100, 50, 17, 123],
    'in the row': [1, 1, 100, 50, 18, 124],
    list: [10, 20, 100, 50, 10, 20],
    'in a gesture detector': [7, 103, 100, 50, 17, 123],
  });
});

test('measures all elements before the first listener changes the page', async () => {
  const page = box(0, 0);
  const second = box(0, 50, page);
  UIManager.measure(box(0, 0, page) as never, () => {
    // Runs after `second` has been read, so its top stays 50.
    second.offsetTop = 80;
  });
  measure('second', second);
  await jest.runAllTimersAsync();
  expect(measured.second).toEqual([0, 50, 100, 50, 0, 50]);
});
