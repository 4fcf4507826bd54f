/*
 * Tests which gate or screen `RootNavigator` shows as the stores change, and whether the tab bar
 * and the navigator keep in step. Mocks replace the screens: each renders a short word, by which
 * `gate` recognises it, and logs its drawing and focus in `mockSteps`. A test calls `start`, then
 * changes a store or navigates inside `act`, and moves the fake clock on, because the delays in
 * the tested code pass only that way.
 */
import { Text } from 'react-native';
import { act, create, type ReactTestInstance, type ReactTestRenderer } from 'react-test-renderer';
import { refreshCompliance, useCompliance } from '../account/compliance';
import { navigationRef } from '../core/navigation';
import { installFakeService } from '../core/service/fakeService';
import { apiRequest } from '../core/service/http';
import { useAppStore } from '../core/store';
import { RootNavigator } from './RootNavigator';

// This must be a function declaration, because the mocks below run before everything else in this file.
function mockScreen(text: string) {
  // Touches neither `MockScreen` nor `mockSteps` until a screen renders. `mockSteps` doesn't have
  // its value yet when the mocks of directly imported screens are created.
  return () => <MockScreen text={text} />;
}
function MockScreen({ text }: { text: string }) {
  const { useWhileFocused, useWhileUncovered } = jest.requireActual('../ui/screenFocus');
  const { Text: Line } = jest.requireActual('react-native');
  // Logs both the start of an effect and its cleanup, so gaining focus gives "play in front" and
  // losing it "play no longer in front".
  const logStep = (what: string) => () => {
    mockSteps.push(`${text} ${what}`);
    return () => mockSteps.push(`${text} no longer ${what}`);
  };
  useWhileFocused(logStep('in front'), []);
  useWhileUncovered(logStep('in sight'), []);
  // Logged while rendering and not in an effect, so that each needless re-render leaves an entry.
  mockSteps.push(`${text} drawn`);
  return <Line>{text}</Line>;
}
/** What has happened to the screens, in order. */
const mockSteps: string[] = [];
jest.mock('../account/OnboardingScreen', () => ({ OnboardingScreen: mockScreen('intro') }));
jest.mock('../account/UnderAgeScreen', () => ({ UnderageScreen: mockScreen('under age') }));
jest.mock('../account/SignInSheet', () => ({ LoginSheet: mockScreen('sign in') }));
jest.mock('../account/AgeConsentScreen', () => ({ AgeConsentScreen: mockScreen('consent') }));
jest.mock('../account/ProfileSetupScreen', () => ({ ProfileSetupScreen: mockScreen('profile') }));
jest.mock('../home/StageScreen', () => ({ StageScreen: mockScreen('play') }));
jest.mock('../table/joining/TablesScreen', () => ({ TablesScreen: mockScreen('tables') }));
jest.mock('../social/discover/DiscoverScreen', () => ({ DiscoverScreen: mockScreen('discover') }));
jest.mock('../social/messages/MessagesScreen', () => ({ MessagesScreen: mockScreen('messages') }));
jest.mock('../social/profile/ProfileScreen', () => ({ ProfileScreen: mockScreen('me') }));
jest.mock('../games/GameRoute', () => ({ GameRoute: mockScreen('table') }));
// A real zustand store holds the compliance state, so the gates react to `setState` as they would
// in the app. The mocked `refreshCompliance` reports success but leaves this store alone; tests
// set the outcome of a check themselves.
jest.mock('../account/compliance', () => {
  const { create: createStore } = jest.requireActual('zustand');
  return {
    useCompliance: createStore(() => ({ checkedFor: '', ageRequired: false, consentRequired: false, lockedUntil: 0 })),
    loadAgeLock: jest.fn(async () => {}),
    refreshCompliance: jest.fn(async () => true),
  };
});

let app: ReactTestRenderer;
/**
 * Advances the clock inside `act`, so that the renders caused by timers and promises are finished
 * when it returns.
 */
const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
const texts = () => app.root.findAllByType(Text).map((text) => text.props.children);
/**
 * Returns undefined if none of these words is on the screen. "play" stands for the app itself, and
 * is found even while another screen covers the tabs.
 */
const gate = () =>
  texts().find((text) => ['intro', 'under age', 'sign in', 'consent', 'profile', 'play'].includes(text));
/**
 * Recognises tab items by their props. The pill has an `indicator` too, but no `label`.
 */
const tabs = () => app.root.findAll(({ props }) => props.indicator && props.label);
const tab = (label: string) => tabs().find((item) => item.props.label === label)!;
const press = (label: string) => act(async () => void tab(label).props.onPress(tab(label).props.index));
const chosenTab = () => tabs().find((item) => item.props.focused)?.props.label;

/**
 * The spaces belong to the test: with '2' as the version already seen, ' 2 ' must not bring up the
 * intro.
 */
const signedIn = { isAuthenticated: true, appSettings: { onboarding_version: ' 2 ' } };
const player = (change: object = {}) => ({ ...useAppStore.getInitialState().user, id: 'u1', ...change });

/**
 * Starts from the initial state, so that nothing remains of the previous test. `seen` follows in a
 * second step because it lies inside `prefs`, whose other values must stay. The wait counts
 * towards later timings: a further 5 seconds end 7.5 seconds after the start.
 */
async function start(state: object, seen = '2') {
  useAppStore.setState({ ...useAppStore.getInitialState(), user: player(), ...state });
  useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, onboardingSeen: seen } }));
  await act(async () => {
    app = create(<RootNavigator />);
  });
  await wait(2500);
}

beforeEach(() => {
  jest.useFakeTimers();
  useCompliance.setState(useCompliance.getInitialState());
});
// A tree left mounted would go on reacting to the shared stores while the next test sets them up.
afterEach(async () => {
  await act(async () => app.unmount());
  jest.clearAllTimers();
});

test('shows the gates one after another, and again after signing out', async () => {
  // The age lock is on from the start, yet the intro is expected first, because version 2 is newer
  // than the '1' already seen.
  useCompliance.setState({ lockedUntil: Date.now() + 60_000 });
  await start({ ...signedIn, isAuthenticated: false }, '1');
  expect(gate()).toBe('intro');
  // Makes one change, gives the screens 50 ms to follow, and returns the gate shown then.
  const pass = async (step: () => void) => {
    await act(async () => step());
    await wait(50);
    return gate();
  };
  expect(await pass(() => useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, onboardingSeen: '2' } })))).toBe(
    'under age',
  );
  expect(await pass(() => useCompliance.setState({ lockedUntil: 0 }))).toBe('sign in');
  // The profile screen waits for the age check, because the consent screen may have to come first.
  expect(
    await pass(() => useAppStore.setState({ isAuthenticated: true, user: player({ profileIncomplete: true }) })),
  ).toBeUndefined();
  // `checkedFor` has to name the signed-in player for the result to count. The profile is still
  // incomplete here, so this also checks that consent comes first.
  expect(await pass(() => useCompliance.setState({ checkedFor: 'u1', consentRequired: true }))).toBe('consent');
  expect(await pass(() => useCompliance.setState({ consentRequired: false }))).toBe('profile');
  // While a gate is shown, the navigation container isn't mounted, so nothing can navigate yet.
  expect(navigationRef.isReady()).toBe(false);
  expect(await pass(() => useAppStore.setState({ user: player() }))).toBe('play');
  expect(navigationRef.isReady()).toBe(true);
  // A response about another player brings up no gate.
  expect(await pass(() => useCompliance.setState({ checkedFor: 'u2', ageRequired: true }))).toBe('play');
  // Opens a screen before signing out, so that the end of the test can show that navigation starts
  // afresh at the first tab.
  await act(async () => navigationRef.navigate('Support'));
  expect(await pass(() => useAppStore.setState({ isAuthenticated: false }))).toBe('sign in');
  await pass(() => useAppStore.setState({ isAuthenticated: true }));
  expect(navigationRef.getCurrentRoute()?.name).toBe('Oyna');
});

test.each(['game', 'lobbyTable'] as const)('delays a new intro while there is a %s', async (field) => {
  // The object has both `id` and `tableId`, so that it can serve as a game and as a lobby table.
  await start({ ...signedIn, [field]: { id: 't1', tableId: 't1', players: [] } });
  await act(async () => useAppStore.setState({ appSettings: { onboarding_version: '3' } }));
  expect(gate()).toBe('play');
  await act(async () => useAppStore.setState({ [field]: null }));
  await wait(50);
  expect(gate()).toBe('intro');
});

test('shows no new intro between two matches', async () => {
  await start({ ...signedIn, game: { tableId: 't1', players: [] } });
  // Puts the game screen on top, so that it is still open when the game ends. That alone has to
  // hold back the intro.
  await act(async () => navigationRef.navigate('Game'));
  await act(async () => useAppStore.setState({ appSettings: { onboarding_version: '3' } }));
  await act(async () => useAppStore.setState({ game: null }));
  await wait(50);
  expect(gate()).toBe('play');
  await act(async () => navigationRef.navigate('Main', undefined, { pop: true }));
  // Going back to the tabs is a change in the navigator, not in the store, so an unrelated store
  // change follows before the intro is expected.
  await act(async () => useAppStore.setState({ tables: [] }));
  await wait(50);
  expect(gate()).toBe('intro');
});

test('repeats the compliance check until the service responds, but not at a table', async () => {
  const refresh = jest.mocked(refreshCompliance);
  refresh.mockClear();
  // Two checks fail, later ones succeed by the mock's default. Both failures fall within the first
  // 7.5 seconds; then 20 seconds at a table add no call, and the 20 seconds after it add just one,
  // because its success ends the repeats.
  refresh.mockResolvedValueOnce(false).mockResolvedValueOnce(false);
  await start(signedIn);
  await wait(5000);
  expect(refresh).toHaveBeenCalledTimes(2);
  const lobbyTable = { id: 't1', players: [] } as unknown as NonNullable<
    ReturnType<typeof useAppStore.getState>['lobbyTable']
  >;
  await act(async () => useAppStore.setState({ lobbyTable }));
  await wait(20_000);
  expect(refresh).toHaveBeenCalledTimes(2);
  await act(async () => useAppStore.setState({ lobbyTable: null }));
  await wait(20_000);
  expect(refresh).toHaveBeenCalledTimes(3);
});

test('repeats the compliance check if the service refuses a request for lack of consent', async () => {
  const refresh = jest.mocked(refreshCompliance);
  await start(signedIn);
  // Drops the check made at the start, so that only the one caused by the refusal is counted.
  refresh.mockClear();
  installFakeService({ 'POST /v1/calls': { status: 403, json: { error: 'consent_required' } } });
  await act(async () => void (await apiRequest('/v1/calls', { method: 'POST' }).catch(() => undefined)));
  await wait(100);
  expect(refresh.mock.calls).toEqual([['u1']]);
});

test("doesn't show the intro again because the settings failed to load", async () => {
  // Without a version in the settings there is nothing to compare with the '2' already seen, and
  // that must not count as a new intro.
  await start({ isAuthenticated: true, appSettings: {} }, '2');
  expect(gate()).toBe('play');
});

test('changes the tab below a screen that opens right after the press', async () => {
  await start(signedIn);
  await press('Masalar');
  // Stops short of the 230 ms after which the tab bar tells the navigator, so Support opens in
  // between. The late tab change must then happen beneath it without closing it.
  await wait(100);
  await act(async () => navigationRef.navigate('Support'));
  await wait(400);
  expect(navigationRef.getCurrentRoute()?.name).toBe('Support');
  await act(async () => navigationRef.goBack());
  await wait(400);
  expect([navigationRef.getCurrentRoute()?.name, chosenTab()]).toEqual(['Masalar', 'Masalar']);
});

test('lets no touch reach either tab during a switch', async () => {
  await start(signedIn);
  await wait(3000);
  // Climbs from the screen's text to the root. If it gets past the root without meeting a view
  // that has `pointerEvents` set to "none", touches can reach the screen.
  const takesTouches = (screen: string) => {
    let view: ReactTestInstance | null = app.root.findAllByType(Text).find(({ props }) => props.children === screen)!;
    while (view && view.props.pointerEvents !== 'none') view = view.parent;
    return view === null;
  };
  const touchable = () => ['play', 'tables'].filter(takesTouches);
  expect(touchable()).toEqual(['play']);
  await press('Masalar');
  // The clock hasn't moved since the press, so this looks at the middle of the switch.
  expect(touchable()).toEqual([]);
  await wait(400);
  expect(touchable()).toEqual(['tables']);
});

test("doesn't re-render the tabs when another screen opens, and tells each one whether it is visible and focused", async () => {
  await start(signedIn);
  await wait(3000);
  // Empties the array in place, because the mocked screens write to the same one. The result is
  // sorted, as the order among the screens doesn't matter. A "drawn" entry would make the
  // comparison fail.
  const during = async (step: () => void) => {
    mockSteps.length = 0;
    await act(async () => step());
    await wait(400);
    return [...mockSteps].sort();
  };
  const tabs = ['discover', 'me', 'messages', 'play', 'tables'];
  // All five tabs count as in sight until a screen covers them, although just one is in front.
  expect(await during(() => navigationRef.navigate('Support'))).toEqual(
    [...tabs.map((name) => `${name} no longer in sight`), 'play no longer in front'].sort(),
  );
  expect(await during(() => navigationRef.navigate('Masalar'))).toEqual(
    [...tabs.map((name) => `${name} in sight`), 'tables in front'].sort(),
  );
  expect(await during(() => navigationRef.navigate('Profil'))).toEqual(['me in front', 'tables no longer in front']);
});

test('navigates only to the last of several quickly pressed tabs, and moves the bar when a tab is opened from elsewhere', async () => {
  await start(signedIn);
  const visited: (string | undefined)[] = [];
  const unsubscribe = navigationRef.addListener('state', () => visited.push(navigationRef.getCurrentRoute()?.name));
  // The presses come at 0, 60, 120 and 180 ms, each before the previous one's 230 ms are over, so
  // only the last timer fires, at 410 ms.
  for (const label of ['Keşfet', 'Profil', 'Oyna', 'Mesajlar']) {
    await press(label);
    await wait(60);
  }
  await wait(400);
  expect(visited).toEqual(['Mesajlar']);
  expect(chosenTab()).toBe('Mesajlar');

  await act(async () => navigationRef.navigate('Notifications'));
  await act(async () => navigationRef.navigate('Masalar', { game: 'okey' }));
  await wait(400);
  expect(navigationRef.getCurrentRoute()).toMatchObject({ name: 'Masalar', params: { game: 'okey' } });
  expect(chosenTab()).toBe('Masalar');
  // The tab at index 1 is already selected, so the press reports no change.
  expect(await tab('Masalar').props.onPress(1)).toBe(false);

  await act(async () => navigationRef.navigate('Profil'));
  // Masalar was open before Profil, but going back from a tab leads to the first tab.
  await act(async () => navigationRef.goBack());
  await wait(400);
  expect(chosenTab()).toBe('Oyna');
  unsubscribe();
});
