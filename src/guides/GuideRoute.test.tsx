/*
 * Renders the intro and how-to screens of the game guides with a fake navigation object, and
 * checks what they show, where their buttons lead and what they send to the service. The tests
 * mount into the shared `screen`, which the helpers search and the cleanup unmounts, so a helper
 * works only after `open` or `openSteps`.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useAppContent } from '../core/content';
import { CONTENT_DEFAULTS } from '../core/contentDefaults';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { CLIENT_GAMES } from '../core/service/http';
import { useAppStore } from '../core/store';
import { GameHowToScreen, GameIntroScreen } from './GuideRoute';
import { GUIDES } from './guides';

jest.mock('../platform/secretStore');
const navigation = { navigate: jest.fn(), replace: jest.fn(), goBack: jest.fn(), canGoBack: () => false };

let screen: ReactTestRenderer;
const open = (game: string) =>
  act(async () => {
    screen = create(<GameIntroScreen navigation={navigation} route={{ params: { game } }} />);
  });
const openSteps = (game: string) =>
  act(async () => {
    screen = create(<GameHowToScreen navigation={navigation} route={{ params: { game } }} />);
  });
/**
 * Looks the button up at the moment of the tap, so it runs the handler of the latest render. A
 * missing button throws and fails the test.
 */
const tap = (label: string) => act(async () => find(label).props.onPress());
/**
 * Requires an `onPress` function because nodes without a handler may carry the same label. Returns
 * undefined if there is no such button, which tests use to check that it is absent.
 */
const find = (label: string) =>
  screen.root.findAll(({ props }) => props.accessibilityLabel === label && typeof props.onPress === 'function')[0];

beforeEach(() => {
  // The tests share `navigation`, so calls left over from one test would distort the checks of the
  // next.
  jest.clearAllMocks();
  fakeSignIn({ id: 'u1', chips: 50_000 });
  useAppStore.setState({ appSettings: { game_state_gece: 'on', game_state_pisti: 'on' } });
});
afterEach(() => act(() => screen.unmount()));

test("shows the fee of the table that the button opens, based on the service's stakes", async () => {
  const { stakes } = CONTENT_DEFAULTS;
  useAppContent.setState({
    stakes: {
      ...stakes,
      gece: { ...stakes.gece, stakes: [700, 4000, 9000], default: 4000 },
      pisti: { ...stakes.pisti, stakes: [800, 2000] },
    },
  });
  await open('gece');
  expect(screen.root.findAllByProps({ accessibilityLabel: 'Giriş 4K çip' })).not.toHaveLength(0);
  // The list of open tables is empty, so there is none to join and the button has to create one.
  const sent = installFakeService({ [`GET /v1/tables?games=${CLIENT_GAMES.join(',')}`]: { json: { tables: [] } } });
  // The second tap comes before the response to the first.
  await act(async () => {
    find('Gece Köyü hemen oyna').props.onPress();
    find('Gece Köyü hemen oyna').props.onPress();
  });
  // The array must match in length too, so two taps may create only one table.
  expect(sent.filter(({ call }) => call === 'POST /v1/tables').map(({ body }) => body)).toMatchObject([
    { stake: 4000 },
  ]);

  // `open` overwrites `screen`, and the cleanup unmounts only the last one, so the first must be
  // unmounted here.
  await act(() => screen.unmount());
  await open('pisti');
  expect(screen.root.findAllByProps({ children: 'Min. 800' })).not.toHaveLength(0);
});

test('offers only the how-to for a game that is coming soon', async () => {
  useAppStore.setState({ appSettings: { game_state_gece: 'soon' } });
  await open('gece');
  expect(find('Gece Köyü hemen oyna')).toBeUndefined();
  expect(find('Gece Köyü masa kur')).toBeUndefined();
  await act(async () => find('Nasıl oynanır?').props.onPress());
  expect(navigation.navigate).toHaveBeenLastCalledWith('GameHowTo', { game: 'gece' });
  // `canGoBack` is false in this test, so closing the sheet opens the main screen.
  await act(async () => find('Kapat').props.onPress());
  expect(navigation.navigate).toHaveBeenLastCalledWith('Main');
});

// `toString` is inherited by ordinary objects, so a plain property lookup would find something for
// it. Like the empty string, it must lead to the `okey101` guide.
test.each(['okey101', 'okey', 'toString', ''])('opens the how-to directly for "%s", without a sheet', async (game) => {
  await open(game);
  expect(navigation.replace).toHaveBeenCalledWith('GameHowTo', { game: game === 'okey' ? 'okey' : 'okey101' });
});

const openTab = (tab: string) =>
  act(async () => {
    const tabs = screen.root.findAll(({ props }) => props.accessibilityRole === 'tab' && props.onPress);
    tabs.find((one) => one.findAllByProps({ children: tab }).length > 0)!.props.onPress();
  });
/**
 * Returns the raw `children` props, so `toContain` finds a text only if it is the sole child, as
 * one string.
 */
const texts = () => screen.root.findAll(({ type }) => (type as unknown) === 'Text').map(({ props }) => props.children);

test('keeps the current step while the rules are open, and leaves the guide from the last step', async () => {
  const sent = installFakeService({});
  await openSteps('okey');
  const { length } = GUIDES.okey.howto.steps;
  // Starts at 1 because the first step is already open: with 4 steps, 3 taps reach the last.
  for (let step = 1; step < length; step += 1) await tap('Devam, sonraki adım');
  // Goes back to the last step but one. A guide that forgot its place and reopened at the first
  // step would then fail the check below.
  await tap('Önceki adım');
  await openTab('Kurallar');
  expect(texts()).not.toContain('15. taşı at, bitir');
  await openTab('Adım adım');
  expect(texts()).toContain('15. taşı at, bitir');
  await tap('Devam, sonraki adım');
  expect(find('Devam, sonraki adım')).toBeUndefined();
  // The button that leaves the guide ignores a tap that comes this soon after the last step appeared.
  await tap('Hemen Oyna, oyuna dön');
  expect(navigation.navigate).not.toHaveBeenCalled();
  // Waits in real time until the button accepts taps again.
  await new Promise((resolve) => setTimeout(resolve, 750));
  await tap('Hemen Oyna, oyuna dön');
  expect(navigation.navigate).toHaveBeenLastCalledWith('Main');
  // Neither going through the steps nor leaving the guide may send a request.
  expect(sent).toEqual([]);
});

// Unlike on the last step, the button must work here without a wait.
test('leaves the guide from the points tab with the first tap', async () => {
  installFakeService({});
  await openSteps('okey');
  await openTab('Puanlar');
  await tap('Hemen Oyna, oyuna dön');
  expect(navigation.navigate).toHaveBeenLastCalledWith('Main');
});
