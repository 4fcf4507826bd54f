/*
 * Toggles one tile at set times under fake timers and compares both the rendered selection and
 * `chosen()` with the expected ids.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeHand } from '../../ui/fakeTap';
import { useChosenTiles } from './chosenTiles';
import type { TableStage } from './tableStage';

/**
 * With no rack mounted, there is no pending tap to ask for, so `chosen()` returns the plain
 * selection.
 */
const stage = { places: { rack: { current: null } } } as unknown as TableStage;
let tiles!: ReturnType<typeof useChosenTiles>;
function Table() {
  tiles = useChosenTiles(stage);
  return null;
}

test.each([
  ['a quick hand lets go of a tile', 80, [0, 500], []],
  ['a slow hand that taps twice has chosen it', 180, [0, 500], ['A']],
  ['a slow hand lets go of it with the next tap', 180, [0, 500, 900], []],
])('%s', async (_who, ms, times, expected) => {
  jest.useFakeTimers();
  fakeHand(ms);
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<Table />);
  });
  let now = 0;
  for (const at of times) {
    // Times count from the start: `[0, 500, 900]` advances the clock by 0, 500 and 400 ms.
    jest.advanceTimersByTime(at - now);
    now = at;
    await act(async () => tiles.toggle('A'));
  }
  expect([tiles.selected, tiles.chosen()]).toEqual([expected, expected]);
  await act(async () => table.unmount());
});
