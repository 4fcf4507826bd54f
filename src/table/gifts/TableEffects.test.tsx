/*
 * Renders the effect layer with a test renderer and drives it through its ref, as a table would.
 * Each test gets a fresh layer with a faked window position and size, then reads the banners back
 * from the rendered tree.
 */
import { createRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { type TableFxHandle, TableFxLayer } from './TableEffects';

jest.mock('../../platform/secretStore');

const AT = { x: 200, y: 300 };
const fx = createRef<TableFxHandle>();
let layer: ReactTestRenderer;
/**
 * Waits inside `act`, so that state updates from animation frames are applied. 20 ms is a little
 * longer than one frame at 60 Hz.
 */
const frames = (count: number) => act(() => new Promise((resolve) => setTimeout(resolve, 20 * count)));
const banners = () =>
  layer.root.findAllByType(Text).flatMap(({ props }) => (/^\d+$/.test(props.children) ? [props.children] : []));

beforeEach(() => {
  act(() => {
    layer = create(<TableFxLayer ref={fx} />);
  });
  const view = layer.root.findAllByType(View)[0];
  // Puts the layer at (10, 100) in the window, so the window point (200, 300) becomes (190, 200)
  // inside it.
  view.instance.measureInWindow = (callback: (...frame: number[]) => void) => callback(10, 100, 360, 600);
  act(() => view.props.onLayout({ nativeEvent: { layout: { width: 360, height: 600 } } }));
});

afterEach(() => act(() => layer.unmount()));

test('starts one effect per frame and keeps the newest twelve', async () => {
  act(() => {
    for (let i = 0; i < 15; i += 1) fx.current!.banner(AT, String(i));
  });
  expect(banners()).toHaveLength(1);
  await frames(20);
  // Banner 0 starts at once. The queue then keeps 3 to 14, and the start of 14 pushes 0 out of the
  // running list.
  expect(banners()).toEqual(Array.from({ length: 12 }, (_, i) => String(i + 3)));
});

// The banner is 210 wide. Case one: 190 - 105 = 85 and 200 - 16 = 184. Case two stops at the right
// edge, 360 - 210 - 6 = 144, and at the smallest top, 4. Case three stops at the left margin, 6.
test.each([
  [
    { x: 200, y: 300 },
    { left: 85, top: 184 },
  ],
  [
    { x: 365, y: 105 },
    { left: 144, top: 4 },
  ],
  [
    { x: 12, y: 300 },
    { left: 6, top: 184 },
  ],
])('keeps a banner over %j inside the layer', (at, position) => {
  act(() => fx.current!.banner(at, '1'));
  const positions = layer.root.findAllByType(View).map(({ props }) => StyleSheet.flatten(props.style) ?? {});
  expect(positions).toContainEqual(expect.objectContaining(position));
});
