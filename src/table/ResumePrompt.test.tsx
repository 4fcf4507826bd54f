/*
 * Checks how the age of a saved game is worded and that the resume prompt appears once per run of
 * the app. The second test is one long sequence: signed out, signed in, resuming, failure, new
 * mount. Its steps depend on each other, because the module behind the prompt remembers that it
 * has asked.
 */
import { Modal, Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { signedIn } from '../core/fakePlayer';
import { useAppStore } from '../core/store';
import { AppAlert } from '../ui/alert';
import { savedAgo } from './ResumeGameSheet';
import { ResumePrompt } from './ResumePrompt';

jest.mock('../platform/secretStore');
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});

// Less than a minute still reads as 1, and 90 minutes round up to 2 hours.
test.each([
  [20, '1 dk'],
  [59 * 60, '59 dk'],
  [60 * 60, '1 saat'],
  [90 * 60, '2 saat'],
])('saved %d seconds ago reads "%s önce"', (seconds, text) =>
  expect(savedAgo(0, seconds * 1000)).toBe(`${text} önce kaydedildi`),
);

test('a match is offered once, and nothing deletes it while it is taken up again', async () => {
  const saved = { tableId: 'b', tableName: 'Ege', round: 1, maxRounds: 3, stake: 0, savedAt: Date.now(), mode: 'TEK' };
  let resumed = (_ok: boolean) => {};
  const loadSavedGame = jest.fn(async () => saved as never);
  const discardSavedGame = jest.fn(async () => {});
  const navigation = { navigate: jest.fn() };
  // Stays pending until the test calls `resumed`, which leaves time to try closing the sheet
  // meanwhile.
  const resumeSavedGame = () =>
    new Promise<boolean>((resolve) => {
      resumed = resolve;
    });
  useAppStore.setState({ isAuthenticated: false, game: null, loadSavedGame, discardSavedGame, resumeSavedGame });

  let app!: ReactTestRenderer;
  const show = () =>
    act(async () => {
      app = create(<ResumePrompt navigation={navigation} />);
    });
  await show();
  expect(loadSavedGame).not.toHaveBeenCalled();
  await act(async () => {
    signedIn({ id: 'u1' });
    useAppStore.setState({ loadSavedGame, discardSavedGame, resumeSavedGame });
  });
  // The sheet is imported lazily, so it needs a moment before its texts exist.
  await act(async () => void (await new Promise((resolve) => setTimeout(resolve, 50))));
  const texts = app.root.findAllByType(Text).map(({ props }) => [props.children].flat(3).join(''));
  expect(texts).toContain('Ege · Tur 1/3');

  await act(async () => app.root.findByProps({ accessibilityLabel: 'Devam Et' }).props.onPress());
  // Neither the system's close request nor the cancel button may delete the match while it is
  // being resumed.
  app.root.findByType(Modal).props.onRequestClose();
  app.root.findByProps({ accessibilityLabel: 'Vazgeç' }).props.onPress();
  expect(discardSavedGame).not.toHaveBeenCalled();
  await act(async () => resumed(false));
  expect(alerts).toHaveBeenCalledWith('Devam edilemedi', 'Kayıtlı oyun açılamadı.');
  expect(navigation.navigate).not.toHaveBeenCalled();
  expect(app.toJSON()).toBeNull();

  act(() => app.unmount());
  // `isAsked` outlives the unmount, so the new mount doesn't load again.
  await show();
  expect(loadSavedGame).toHaveBeenCalledTimes(1);
});
