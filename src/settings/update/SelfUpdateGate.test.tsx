/*
 * Renders UpdatePrompt with a fake controller and checks when it shows itself, resumes the update
 * and handles the back button. The tests share one mutable update state, which the controller
 * reads and changeState replaces. Calls, lobbies and matches are simulated by writing to the real
 * stores.
 */
import { BackHandler, type HardwareBackPressEvent, Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import type { StoreState } from '../../core/store/storeTypes';
import { useCallStore } from '../../voice/callStore';
import { UpdatePrompt } from './SelfUpdateGate';
import type { UpdateController } from './updateController';
import { initialUpdateState, type UpdateState } from './updateState';

const release = { versionCode: 41, versionName: '2.4', url: '', sha256: '', size: 9, notes: '', mandatory: false };
const found: UpdateState = { ...initialUpdateState, phase: 'available', release };

let state: UpdateState;
let prompt: ReactTestRenderer;
/**
 * Captured when the prompt subscribes. Changing `state` alone would not re-render anything.
 */
let notifyListener = () => {};
/**
 * Holds the handler registered last, so pressBack can return what the system would get: true means
 * that the press was consumed.
 */
let onBack: (event: HardwareBackPressEvent) => boolean | null | undefined = () => false;
const pressBack = () => onBack({} as HardwareBackPressEvent);
/**
 * Has the methods that these tests reach. The cast hides the absence of the others, so a test that
 * presses a download button needs more mocks here.
 */
const controller = {
  getState: () => state,
  subscribe: (listener: () => void) => {
    notifyListener = listener;
    return () => {};
  },
  check: jest.fn(async () => {}),
  resume: jest.fn(),
  snooze: jest.fn(),
} as unknown as jest.Mocked<UpdateController>;

/**
 * A hidden prompt renders null, so its tree has no Text.
 */
const isShown = () => prompt.root.findAllByType(Text).length > 0;
const changeState = (next: UpdateState) =>
  act(async () => {
    state = next;
    notifyListener();
  });

beforeEach(async () => {
  // The controller outlives a single test, and the call counts below start from zero.
  jest.clearAllMocks();
  jest.useFakeTimers();
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_event, handler) => {
    onBack = handler;
    return { remove: () => {} };
  });
  state = found;
  await act(async () => {
    prompt = create(<UpdatePrompt controller={controller} />);
  });
});
// Unmounting ends the store subscriptions before the next test begins.
afterEach(() => act(async () => prompt.unmount()));

// Every row undoes its own change in `end`, because the stores keep their state between rows.
test.each([
  [
    'a call, even a minimized one',
    () => useCallStore.setState({ phase: 'active', minimized: true }),
    () => useCallStore.setState({ phase: 'idle' }),
  ],
  [
    'a stay in a lobby',
    () => useAppStore.setState({ lobbyTable: {} as Table }),
    () => useAppStore.setState({ lobbyTable: null }),
  ],
  [
    'a match, even between two rounds',
    () => useAppStore.setState({ game: { phase: 'finished', players: [] as unknown } as StoreState['game'] }),
    () => useAppStore.setState({ game: null }),
  ],
])('hides during %s, and then resumes the update', async (_what, begin, end) => {
  expect(isShown()).toBe(true);
  // Mounting visibly resumes once. Hiding adds no call, and becoming visible again makes it two.
  expect(controller.resume).toHaveBeenCalledTimes(1);
  await act(async () => begin());
  expect(isShown()).toBe(false);
  await act(async () => end());
  expect(isShown()).toBe(true);
  expect(controller.resume).toHaveBeenCalledTimes(2);
});

test('the back button postpones an update that can wait, and never reaches the app below', async () => {
  expect(pressBack()).toBe(true);
  expect(controller.snooze).toHaveBeenCalledTimes(1);
  // A download and a mandatory release still consume the press, but the snooze count stays at one.
  await changeState({ ...found, phase: 'downloading' });
  expect(pressBack()).toBe(true);
  await changeState({ ...found, release: { ...release, mandatory: true } });
  expect(pressBack()).toBe(true);
  expect(controller.snooze).toHaveBeenCalledTimes(1);
});
