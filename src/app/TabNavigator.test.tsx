/*
 * Tests that a newly opened tab stays transparent while its screen is blank, and appears soon
 * after its spinner does. The test mounts a navigator with two tabs under fake timers, navigates
 * without the tab bar, and reads the opacity of the new scene as simulated time passes.
 */
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { Text } from 'react-native';
import { getAnimatedStyle } from 'react-native-reanimated';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { lazyScreen } from '../ui/lazyScreen';
import { createAppTabNavigator } from './TabNavigator';
import { TabScene } from './TabScene';

test('keeps the old tab until the new one shows a spinner, however late that is', async () => {
  jest.useFakeTimers();
  // The new tab stays blank for 550 ms, as it may on a slow phone: its second part starts to load after 250 ms, and the
  // spinner appears 300 ms later.
  const secondPart = lazyScreen(() => new Promise<never>(() => {}));
  const New = lazyScreen(() => new Promise<typeof secondPart>((load) => setTimeout(load, 250, secondPart)));
  const Tabs = createAppTabNavigator<{ Old: undefined; New: undefined }>();
  const navigation = createNavigationContainerRef<{ Old: undefined; New: undefined }>();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(
      <NavigationContainer ref={navigation}>
        <Tabs.Navigator tabBar={() => null}>
          <Tabs.Screen name="Old">{() => <Text>Eski</Text>}</Tabs.Screen>
          <Tabs.Screen name="New" component={New} />
        </Tabs.Navigator>
      </NavigationContainer>,
    );
  });
  // Scenes are rendered in the order of the routes, so index 1 is New. The last match in tree
  // order is the deepest one, below the wrapping components.
  const newTab = page.root
    .findAllByType(TabScene)[1]
    .findAll(({ props }) => props.onLayout)
    .at(-1);
  const opacityAfter = async (ms: number) => {
    await act(async () => jest.advanceTimersByTimeAsync(ms));
    return getAnimatedStyle(newTab as never).opacity;
  };
  await act(async () => navigation.navigate('New'));
  // At 530 ms the spinner is still 20 ms away. The next check, at 630 ms, comes 80 ms after it.
  expect(await opacityAfter(530)).toBe(0);
  expect(await opacityAfter(100)).toBe(1);
  await act(async () => page.unmount());
  jest.useRealTimers();
});
