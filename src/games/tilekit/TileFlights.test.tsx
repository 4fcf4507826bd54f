/*
 * Checks the flight layer with fake timers and a mocked window measurement, then checks the path
 * geometry as plain functions. `openLayer` renders the layer and returns helpers that launch
 * flights, advance time, unmount and count the tiles in the air. The central rule under test is
 * that `onComplete` runs exactly once per flight, whether the tile flies or is skipped.
 */
import { createRef } from 'react';
import { AppState, View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { flightPath, flightPose, flipProgress } from './flightPath';
import { type TileFlight, type TileFlightHandle, TileFlightLayer } from './TileFlights';

/**
 * The mocked hook reads this at call time, so a test can set it after the module is mocked. It has
 * to be set before the launch, because a flying tile keeps the value from its first render.
 */
let mockReduced = false;
jest.mock('../../ui/reducedMotion', () => ({
  ...jest.requireActual('../../ui/reducedMotion'),
  useSystemReducedMotion: () => mockReduced,
}));

const flight: TileFlight = { from: { x: 10, y: 200 }, to: { x: 210, y: 40 }, w: 30, h: 40, faceDown: true };

type MeasureCallback = (x: number, y: number, w: number, h: number) => void;

/** Renders the layer. `answer` mocks the phone's response when the layer measures itself. */
async function openLayer(answer: (callback: MeasureCallback) => void) {
  jest.useFakeTimers();
  jest.spyOn(View.prototype as unknown as View, 'measureInWindow').mockImplementation(answer);
  const ref = createRef<TileFlightHandle>();
  let page!: ReactTestRenderer;
  await act(async () => {
    // The test renderer gives null refs by default, and the layer skips flights when its view ref
    // is null. The node mock is what lets tiles fly here.
    page = create(<TileFlightLayer ref={ref} />, { createNodeMock: () => ({ measureInWindow: answer }) });
  });
  // The handle is captured now because React clears the ref on unmount, and one test launches
  // after that.
  return {
    layer: ref.current!,
    launch: (...flights: TileFlight[]) => act(async () => ref.current!.launch(flights)),
    wait: (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms)),
    close: () => act(async () => page.unmount()),
    // Counts host nodes only; the wrapping components carry the same `testID` and would inflate
    // the number.
    flying: () =>
      page.root.findAll((node) => node.props.testID === 'flying-tile' && typeof node.type === 'string').length,
  };
}

const measureAtOnce = (callback: MeasureCallback) => callback(0, 24, 360, 616);

afterEach(() => {
  AppState.currentState = 'active';
  mockReduced = false;
});

test('a tile lands once, and disappears when its dust has settled', async () => {
  const table = await openLayer(measureAtOnce);
  const landed = [jest.fn(), jest.fn()];
  await table.launch({ ...flight, onComplete: landed[0] });
  await table.launch({ ...flight, duration: 100, lift: true, impact: 'dust', onComplete: landed[1] });
  expect(table.flying()).toBe(2);
  // The second tile lands at 95 + 100 = 195 ms, the first at the default 300 ms. At 350 ms the
  // first is gone, while the second stays until its dust ends at about 195 + 440 = 635 ms.
  await table.wait(250);
  expect(landed.map((done) => done.mock.calls.length)).toEqual([0, 1]);
  await table.wait(100);
  expect(landed.map((done) => done.mock.calls.length)).toEqual([1, 1]);
  expect(table.flying()).toBe(1);
  await table.wait(600);
  expect(table.flying()).toBe(0);
  expect(landed.map((done) => done.mock.calls.length)).toEqual([1, 1]);
});

test.each([
  [
    'reduced motion is on',
    measureAtOnce,
    () => {
      mockReduced = true;
    },
  ],
  [
    'the app is in the background',
    measureAtOnce,
    () => {
      AppState.currentState = 'background';
    },
  ],
  ['the layer has no size', (callback: MeasureCallback) => callback(0, 0, 0, 0), () => {}],
  ['the phone never measures the layer', () => {}, () => {}],
])('hidden tiles show without a flight when %s', async (_reason, answer, prepare) => {
  prepare();
  const table = await openLayer(answer);
  const landed = jest.fn();
  await table.launch({ ...flight, onComplete: landed }, { ...flight, impact: 'gold', onComplete: landed });
  await table.wait(400);
  expect(landed).toHaveBeenCalledTimes(2);
  expect(table.flying()).toBe(0);
});

test('hidden tiles show without a flight when the layer is unmounted', async () => {
  const table = await openLayer(measureAtOnce);
  await table.close();
  const landed = jest.fn();
  table.layer.launch([{ ...flight, onComplete: landed }]);
  expect(landed).toHaveBeenCalledTimes(1);
});

test('a flight starts and ends exactly on its boxes', () => {
  const path = flightPath({ ...flight, fromW: 15, fromH: 20, toW: 60, toH: 80 });
  // Adds half of the 30 × 40 tile, because scaling leaves the centre in place. The start box gives
  // 10 + 7.5 = 17.5 and 200 + 10 = 210, at scale 15 / 30 = 0.5.
  const middle = (t: number) => {
    const { x, y, scale } = flightPose(path, t, 0);
    return [x + 15, y + 20, scale];
  };
  expect(middle(0)).toEqual([17.5, 210, 0.5]);
  expect(middle(1)).toEqual([240, 80, 2]);
  // The path rises above both ends, and the tile leans in the direction of flight.
  expect(path.control.y).toBeLessThan(80);
  expect(path.tilt).toBeGreaterThan(0);
  expect(flightPath({ ...flight, from: flight.to, to: flight.from }).tilt).toBeLessThan(0);
  // Without an arc the control point lies halfway between the centres: (220 + 60) / 2 = 140.
  expect(flightPath({ ...flight, arc: false })).toMatchObject({ control: { y: 140 }, peak: 0.35 });
  expect([0, 0.37, 0.62, 1].map(flipProgress)).toEqual([0, 0.5, 1, 1]);
});
