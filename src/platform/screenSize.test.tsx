/*
 * Renders a probe component under a safe area frame of a given size, with the window fixed at 360
 * × 592, and compares the hook's result with the expected size.
 */
import { SafeAreaFrameContext } from 'react-native-safe-area-context';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useScreenSize } from './screenSize';

const window = { width: 360, height: 592 };
jest.mock('react-native/Libraries/Utilities/useWindowDimensions', () => ({ __esModule: true, default: () => window }));

let measured: ReturnType<typeof useScreenSize>;
function Probe() {
  measured = useScreenSize();
  return null;
}

// In the first case, the frame's height of 640 wins over 592. The other two frames are wider than
// they are high while the window isn't, so they are ignored. Without that check, the third result
// would be 640 × 592.
test.each([
  [
    'includes the system bars if the app is drawn behind them but the window size leaves them out',
    { width: 360, height: 640 },
    { width: 360, height: 640 },
  ],
  ['keeps the window size while the keyboard makes the app smaller', { width: 360, height: 300 }, window],
  ['uses the window size while the phone is rotating', { width: 640, height: 360 }, window],
])('%s', async (_, frame, size) => {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(
      <SafeAreaFrameContext value={{ x: 0, y: 0, ...frame }}>
        <Probe />
      </SafeAreaFrameContext>,
    );
  });
  expect(measured).toEqual(size);
  await act(async () => page.unmount());
});
