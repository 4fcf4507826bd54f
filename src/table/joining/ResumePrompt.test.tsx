/*
 * Checks how the age of a saved match is worded and how the resume prompt reacts to sign-ins,
 * button presses and matches that begin or end elsewhere. The long test puts mocked actions into
 * the real app store, drives the prompt through state changes, and then looks at the rendered
 * tree, the alerts and the navigation. Its steps build on each other: the call counts add up from
 * start to end, and signing out and in again brings the sheet back for the next step.
 */
import { Modal, Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../../core/alert';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { useAppStore } from '../../core/store';
import { ResumeGameSheet, savedAgoText } from './ResumeGameSheet';
import { ResumePrompt } from './ResumePrompt';

jest.mock('../../platform/secretStore');
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});

// The first argument of `savedAgoText` is the time of saving and the second is the current time,
// both in milliseconds. The rows pin down the rounding: 20 seconds already count as 1 minute, and
// 90 minutes, which is 1.5 hours, read as 2 hours.
test.each([
  [20, '1 dk önce'],
  [59 * 60, '59 dk önce'],
  [60 * 60, '1 saat önce'],
  [90 * 60, '2 saat önce'],
  [30 * 3600, 'dün'],
  [504 * 3600, '21 gün önce'],
])('describes a match saved %d seconds ago as "%s"', (seconds, text) =>
  expect(savedAgoText(0, seconds * 1000)).toBe(`${text} kaydedildi`),
);

test('updates the age of the saved match while it is offered', () => {
  // The fake clock must be in place before `savedAt` is read, so that the time of saving and the
  // later age come from the same clock.
  jest.useFakeTimers();
  const meta = { tableId: 't1', tableName: 'Ege', round: 1, maxRounds: 3, stake: 0, savedAt: Date.now(), mode: 'TEK' };
  const nothing = async () => {};
  let sheet!: ReactTestRenderer;
  act(() => {
    sheet = create(<ResumeGameSheet meta={meta as never} onResume={nothing} onDiscard={nothing} onLater={nothing} />);
  });
  act(() => jest.advanceTimersByTime(5 * 60_000));
  expect(sheet.root.findAllByProps({ children: '5 dk önce kaydedildi' })).not.toEqual([]);
  // Unmounts while the fake timers are still installed, so the sheet's cleanup meets the same
  // timers that it started with.
  act(() => sheet.unmount());
  jest.useRealTimers();
});

test('offers a saved match at each sign-in, and stays open while the match is being resumed', async () => {
  const saved = {
    tableId: 't-new-1',
    tableName: 'Ege',
    round: 1,
    maxRounds: 3,
    stake: 0,
    savedAt: Date.now(),
    mode: 'TEK',
  };
  // Holds the resolver of the latest `resumeSavedGame` call. The test can thus look at the prompt
  // while a match is still being resumed and then choose the outcome.
  let resumed = (_ok: boolean) => {};
  const loadSavedGame = jest.fn(async () => saved as never);
  const discardSavedGame = jest.fn(async () => {});
  const navigation = { navigate: jest.fn() };
  const resumeSavedGame = jest.fn(
    () =>
      new Promise<boolean>((resolve) => {
        resumed = resolve;
      }),
  );
  // Starts signed out, so the prompt has no player id when it mounts and must not look for a saved
  // match yet.
  useAppStore.setState({ isAuthenticated: false, game: null, loadSavedGame, discardSavedGame, resumeSavedGame });

  let app!: ReactTestRenderer;
  const show = () =>
    act(async () => {
      app = create(<ResumePrompt navigation={navigation} />);
    });
  await show();
  expect(loadSavedGame).not.toHaveBeenCalled();
  await act(async () => {
    fakeSignIn({ id: 'u1' });
    // Sets the mocks again in the same `act` as the sign-in, so the prompt's search finds them
    // whatever the sign-in has written to the store.
    useAppStore.setState({ loadSavedGame, discardSavedGame, resumeSavedGame });
  });
  // The sheet is imported lazily, so it needs some real time to load before its texts can be
  // found.
  await act(async () => void (await new Promise((resolve) => setTimeout(resolve, 50))));
  // A text with embedded values has an array of children. Flattening and joining them gives the
  // whole line as the player sees it.
  const texts = app.root.findAllByType(Text).map(({ props }) => [props.children].flat(3).join(''));
  expect(texts).toContain('Ege · El 1/3');

  await act(async () => app.root.findByProps({ accessibilityLabel: 'Devam Et' }).props.onPress());
  // The resume promise is still pending here, so a request to close the sheet must have no effect.
  app.root.findByType(Modal).props.onRequestClose();
  expect(app.toJSON()).not.toBeNull();
  await act(async () => resumed(false));
  expect(alerts).toHaveBeenCalledWith('Devam edilemedi', 'Kayıtlı oyun açılamadı. Yeni bir oyuna başlayabilirsin.');
  expect(navigation.navigate).not.toHaveBeenCalled();
  expect(app.toJSON()).toBeNull();

  // Signing out turns the player id into null and signing in restores it, which runs the search a
  // second time.
  await act(async () => useAppStore.setState({ isAuthenticated: false }));
  await act(async () => useAppStore.setState({ isAuthenticated: true }));
  expect(loadSavedGame).toHaveBeenCalledTimes(2);
  // A tap beside the sheet doesn't discard the match, but resumes it in the background.
  await act(async () => app.root.findByProps({ accessibilityLabel: 'Kapat' }).props.onPress());
  expect(app.toJSON()).toBeNull();
  expect(discardSavedGame).not.toHaveBeenCalled();
  expect(resumeSavedGame).toHaveBeenCalledTimes(2);
  await act(async () => resumed(true));
  // A resume in the background leaves the player on the current screen, even when it succeeds.
  expect(navigation.navigate).not.toHaveBeenCalled();
  expect(alerts).toHaveBeenCalledTimes(1);

  await act(async () => useAppStore.setState({ isAuthenticated: false }));
  await act(async () => useAppStore.setState({ isAuthenticated: true }));
  await act(async () => app.root.findByProps({ accessibilityLabel: 'Kapat' }).props.onPress());
  await act(async () => resumed(false));
  expect(alerts).toHaveBeenCalledTimes(2);

  await act(async () => useAppStore.setState({ isAuthenticated: false }));
  await act(async () => useAppStore.setState({ isAuthenticated: true }));
  await act(async () => app.root.findByProps({ accessibilityLabel: 'Kapat' }).props.onPress());
  // If the player presses the back button twice, the first press resumes the match and the second one fails. That shows
  // no error message.
  await act(async () => useAppStore.setState({ game: { phase: 'playing', players: [] } as never }));
  // The prompt reads the store after the call has settled, so the running match set above
  // outweighs this `false`.
  await act(async () => resumed(false));
  expect(alerts).toHaveBeenCalledTimes(2);
  // The game has to be cleared, because the prompt doesn't load a saved match while the store
  // holds a game.
  await act(async () => useAppStore.setState({ game: null }));

  await act(async () => useAppStore.setState({ isAuthenticated: false }));
  await act(async () => useAppStore.setState({ isAuthenticated: true }));
  expect(app.toJSON()).not.toBeNull();
  // The player has returned to the match another way. Once it ends, there is nothing to resume.
  await act(async () => useAppStore.setState({ game: { phase: 'playing', players: [] } as never }));
  await act(async () => useAppStore.setState({ game: null }));
  expect(app.toJSON()).toBeNull();
  act(() => app.unmount());
});
