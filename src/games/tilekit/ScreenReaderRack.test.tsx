/*
 * Checks what a second press on an already selected tile does in the rack for screen readers.
 * `Hand` plays the parent: it keeps the selection, toggles it on each press and collects discarded
 * ids in the module-level `thrown`. Every case replays a script of presses and pauses on a fake
 * clock, then compares the discarded ids and the labels that still carry the discard hint.
 */
import { useState } from 'react';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ScreenReaderButton } from '../../ui/ScreenReaderButton';
import { computeLayout } from './rackGeometry';
import type { Tile } from './rules/tiles';
import { ScreenReaderRack } from './ScreenReaderRack';

jest.useFakeTimers();

const slots = [1, 2].map((value): Tile => ({ id: `r${value}`, color: 'red', value }));
const grid = { ...computeLayout(320, 130), cols: 10, rows: 2 };
const thrown: string[] = [];

function Hand({ canThrow }: { canThrow: boolean }) {
  const [selected, setSelected] = useState<string[]>([]);
  const toggle = (id: string) =>
    setSelected((held) => (held.includes(id) ? held.filter((one) => one !== id) : [...held, id]));
  const props = { slots, grid, selected, hotIds: [], hotLabel: '', canThrow };
  return <ScreenReaderRack {...props} onPress={toggle} onThrow={(id) => thrown.push(id)} />;
}

test.each([
  ['discards it if it is the only selected one', true, '1 500 1', 'r1', 'Kırmızı 1, atmak için yeniden dokun'],
  ['counts as a single press if it follows too fast', true, '1 200 1', '', 'Kırmızı 1, atmak için yeniden dokun'],
  ['deselects it if another one is selected too', true, '1 500 2 500 1', '', 'Kırmızı 2, atmak için yeniden dokun'],
  ["deselects it if it isn't time to discard", false, '1 500 1', '', ''],
])('pressing a selected tile again %s', async (_what, canThrow, presses, expected, expectedLabel) => {
  // `thrown` outlives a case, so ids left by one would show up in the next.
  thrown.length = 0;
  let hand!: ReactTestRenderer;
  await act(async () => {
    hand = create(<Hand canThrow={canThrow} />);
  });
  const tiles = () => hand.root.findAllByType(ScreenReaderButton).map(({ props }) => props);
  for (const step of presses.split(' ').map(Number)) {
    // Numbers above the slot count are pauses in milliseconds, the others 1-based tile positions:
    // '1 500 2' presses r1, waits 500 ms and presses r2.
    if (step > slots.length) jest.advanceTimersByTime(step);
    else await act(async () => tiles()[step - 1].onPress());
  }
  expect(thrown.join()).toBe(expected);
  const names = tiles().map(({ accessibilityLabel }) => accessibilityLabel);
  expect(names.filter((name) => name.endsWith('dokun')).join()).toBe(expectedLabel);
  await act(async () => hand.unmount());
});
