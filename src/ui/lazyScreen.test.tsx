import { NavigationContext } from '@react-navigation/native';
import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { reloadOutdatedPage } from '../platform/outdatedPage';
import { PrimaryButton } from './Buttons';
import { lazyComponentWhenIdle, lazyScreen } from './lazyScreen';
import { HeaderTextButton } from './PageHeader';

jest.mock('../platform/outdatedPage', () => ({ reloadOutdatedPage: jest.fn() }));

/**
 * An empty list means that the page renders no text at all, as during the blank first 300 ms.
 */
const shown = (page: ReactTestRenderer) => page.root.findAllByType(Text).map((text) => text.props.children);

test('shows a screen that fails to load as soon as a retry succeeds', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  let tries = 0;
  const Screen = lazyScreen(async () => {
    tries += 1;
    // Attempts 1 to 3 fail and the 4th succeeds, so passing needs three retries within the 10
    // seconds below.
    if (tries < 4) throw new Error('offline');
    return () => <Text>Buradayım</Text>;
  });
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Screen />);
  });
  expect(shown(page)).toEqual([]);
  await act(async () => jest.advanceTimersByTimeAsync(10_000));
  expect(shown(page)).toEqual(['Buradayım']);
  await act(async () => page.unmount());
  jest.useRealTimers();
});

test('lets the player leave a screen that fails to load, or retry at once', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  let isOnline = false;
  const Screen = lazyScreen(async () => {
    if (!isOnline) throw new Error('offline');
    return () => <Text>Buradayım</Text>;
  });
  const goBack = jest.fn();
  // The back button appears only if the state's type is `stack`.
  const stack = { getState: () => ({ type: 'stack' }), canGoBack: () => true, goBack };
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(
      <NavigationContext value={stack as never}>
        <Screen />
      </NavigationContext>,
    );
  });
  // The header replaces the blank view after 300 ms, so 400 ms is enough to find its button.
  await act(async () => jest.advanceTimersByTimeAsync(400));
  page.root.findByType(HeaderTextButton).props.onPress();
  expect(goBack).toHaveBeenCalledTimes(1);

  await act(async () => jest.advanceTimersByTimeAsync(10_500));
  expect(shown(page)).toContain('Sayfa yüklenemedi');
  isOnline = true;
  // `onRetry` calls the loader directly, so the screen appears without advancing the timers to the
  // next automatic attempt.
  await act(async () => page.root.findByType(PrimaryButton).props.onPress());
  expect(shown(page)).toEqual(['Buradayım']);
  await act(async () => page.unmount());
  jest.useRealTimers();
});

test('shows a prefetched screen in its first render', async () => {
  const Screen = lazyScreen(async () => () => <Text>Buradayım</Text>);
  // Once this resolves, the first render already finds the code, so a synchronous `act` is enough
  // below.
  await Screen.fetch();
  let page!: ReactTestRenderer;
  act(() => {
    page = create(<Screen />);
  });
  expect(shown(page)).toEqual(['Buradayım']);
  act(() => page.unmount());
});

test('reloads an outdated page only for a screen that the player is waiting for', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  // The tests above mount failing screens, which also call this mock.
  jest.mocked(reloadOutdatedPage).mockClear();
  const load = () => Promise.reject(new Error('gone'));
  const [Screen, Watcher] = [lazyScreen(load), lazyComponentWhenIdle(load)];
  void Screen.fetch();
  let watcher!: ReactTestRenderer;
  await act(async () => {
    watcher = create(<Watcher />);
  });
  await act(async () => jest.advanceTimersByTimeAsync(10_000));
  await act(async () => watcher.unmount());
  expect(reloadOutdatedPage).not.toHaveBeenCalled();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Screen />);
  });
  await act(async () => jest.advanceTimersByTimeAsync(10_000));
  expect(reloadOutdatedPage).toHaveBeenCalled();
  await act(async () => page.unmount());
  jest.useRealTimers();
});
