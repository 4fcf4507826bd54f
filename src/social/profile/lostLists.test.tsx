/*
 * Checks that the follower and visitor screens recover from a failed load and drop people who have
 * left the list. Each test runs once per screen against a fake service, which gives the listed
 * answers in order.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { installFakeService } from '../../core/service/fakeService';
import { FollowListScreen } from './FollowListScreen';
import { ProfileViewersScreen } from './ProfileViewersScreen';

jest.mock('../../platform/secretStore');
// The screens are rendered without a navigation container, so focus is faked. Without it the
// visitor list wouldn't poll.
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

const navigation = { goBack: jest.fn(), canGoBack: () => true, navigate: jest.fn() };
/**
 * Waits 20 real milliseconds inside `act`, so that answers and the state updates they cause are
 * finished before the checks.
 */
const settle = () => act(async () => void (await new Promise((resolve) => setTimeout(resolve, 20))));

const LISTS = [
  ['followers', 'GET /v1/me/follows?kind=followers', 'users', FollowListScreen],
  ['visitors', 'GET /v1/me/viewers', 'viewers', ProfileViewersScreen],
] as const;

test.each(LISTS)('a list of %s that failed to load can be reloaded', async (_who, call, field, Screen) => {
  fakeSignIn({ id: 'u1' });
  // Fails first, then succeeds. The null entry checks that an unusable item doesn't keep the
  // others from showing.
  installFakeService({ [call]: ['offline', { json: { [field]: [null, { id: 'a1', name: 'Ayşe' }] } }] });
  let screen!: ReactTestRenderer;
  act(() => {
    screen = create(<Screen navigation={navigation} route={{ params: { kind: 'followers' } }} />);
  });
  const shows = (text: string) => screen.root.findAll(({ props }) => props.children === text).length > 0;
  await settle();
  expect(shows('Liste yüklenemedi')).toBe(true);
  act(() => screen.root.findAll(({ props }) => props.title === 'Tekrar dene')[0].props.onPress());
  await settle();
  expect([shows('Ayşe'), shows('Liste yüklenemedi')]).toEqual([true, false]);
  act(() => screen.unmount());
});

test.each(LISTS)('an open list drops players who are no longer among the %s', async (_who, call, field, Screen) => {
  fakeSignIn({ id: 'u1' });
  const [ayse, can] = ['Ayşe', 'Can'].map((name) => ({ id: name, name }));
  installFakeService({ [call]: [{ json: { [field]: [ayse, can] } }, { json: { [field]: [can] } }] });
  // Must come before the render, so that the timers the screen starts are fake ones.
  jest.useFakeTimers();
  let screen!: ReactTestRenderer;
  await act(async () => {
    screen = create(<Screen navigation={navigation} route={{ params: { kind: 'followers' } }} />);
  });
  const names = () =>
    ['Ayşe', 'Can'].filter((name) => screen.root.findAll(({ props }) => props.children === name).length);
  await act(() => jest.advanceTimersByTimeAsync(20));
  expect(names()).toEqual(['Ayşe', 'Can']);
  // Long enough for the next poll, which brings the second answer.
  await act(() => jest.advanceTimersByTimeAsync(61_000));
  expect(names()).toEqual(['Can']);
  act(() => screen.unmount());
  // `settle` depends on real timers.
  jest.useRealTimers();
});
