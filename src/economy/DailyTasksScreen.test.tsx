import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { signedIn } from '../core/service/fakePlayer';
import { fakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { mapNotice } from '../core/store/records';
import { DailyTasksScreen } from './DailyTasksScreen';

jest.mock('../platform/secretStore');

const navigation = { goBack: jest.fn(), replace: jest.fn() };
const chips = () => useAppStore.getState().user.chips;
let screen: ReactTestRenderer;

const open = () =>
  act(() => {
    screen = create(<DailyTasksScreen navigation={navigation} />);
  });

/** No two tests are the same player, so none finds what another has collected. */
let players = 0;
beforeEach(() => {
  jest.useFakeTimers();
  players += 1;
  signedIn({ id: `u${players}`, chips: 10_000 });
  open();
});
afterEach(() => {
  act(() => screen.unmount());
  jest.useRealTimers();
});

const take = () =>
  screen.root
    .findAllByProps({ accessibilityLabel: '3 kişiye mesaj at: 1.5K çip al' })[0]
    .props.onPress({ nativeEvent: { pageX: 300, pageY: 400 } });

test('two quick taps collect a reward once', () => {
  act(() => {
    take();
    take();
  });
  expect(chips()).toBe(11_500);
  expect(screen.root.findAllByProps({ children: 'Ödül alındı' })).not.toEqual([]);
});

test('a reward that was collected today is not offered again', () => {
  act(take);
  act(() => screen.unmount());
  open();
  expect(screen.root.findAllByProps({ children: 'Ödül alındı' })).not.toEqual([]);
  act(() => screen.unmount());
  jest.setSystemTime(Date.now() + 24 * 3_600_000);
  open();
  act(take);
  expect(chips()).toBe(13_000);
});

test('at midnight the tasks begin anew, and the notice of the day before brings no second reward', async () => {
  jest.setSystemTime(new Date(2026, 2, 10, 23, 59, 50));
  const createdAt = new Date().toISOString();
  act(() =>
    useAppStore.setState({ notifications: [mapNotice({ id: `n${players}`, screen: 'DailyTasks', createdAt })] }),
  );
  const offers = () => screen.root.findAllByProps({ children: 'Al' }).length > 0;
  expect(offers()).toBe(true);
  act(take);
  expect(screen.root.findAllByProps({ children: 'Ödül alındı' })).not.toEqual([]);
  await act(() => jest.advanceTimersByTimeAsync(30_000));
  expect(screen.root.findAllByProps({ children: 'Ödül alındı' })).toEqual([]);
  expect(screen.root.findAllByProps({ children: '0/5 tamamlandı' })).not.toEqual([]);
  expect(offers()).toBe(false);
});

test('a reward of yesterday is still there for who finds its notice in the morning', () => {
  const createdAt = new Date(Date.now() - 30 * 3_600_000).toISOString();
  act(() =>
    useAppStore.setState({ notifications: [mapNotice({ id: `n${players}`, screen: 'DailyTasks', createdAt })] }),
  );
  act(take);
  expect(chips()).toBe(11_500);
});

test('a reward that the balance holds already is not added to it again', async () => {
  fakeService({ 'GET /v1/me': { json: { user: { id: `u${players}`, chips: 10_000 } } } });
  await act(async () => {
    take();
    await jest.advanceTimersByTimeAsync(10);
  });
  expect(chips()).toBe(10_000);
});

test('nothing is collected without a session', () => {
  useAppStore.setState({ isAuthenticated: false });
  act(take);
  expect(chips()).toBe(10_000);
  expect(navigation.replace).toHaveBeenCalledWith('LoginSheet');
});
