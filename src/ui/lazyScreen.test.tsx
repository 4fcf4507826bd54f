import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { lazyScreen, ScreenSuspense } from './lazyScreen';

test('a screen that can’t be loaded at first appears once it can', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  let tries = 0;
  const Screen = lazyScreen(async () => {
    tries += 1;
    if (tries < 4) throw new Error('offline');
    return () => <Text>Buradayım</Text>;
  });
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(
      <ScreenSuspense>
        <Screen />
      </ScreenSuspense>,
    );
  });
  expect(page.root.findAllByType(Text)).toHaveLength(0);
  await act(async () => jest.advanceTimersByTimeAsync(10_000));
  expect(page.root.findByType(Text).props.children).toBe('Buradayım');
  await act(async () => page.unmount());
});
