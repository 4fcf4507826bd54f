/*
 * Tests how the web stack hides, disables and lays out the screens under the top one. Each test
 * starts with a new navigator at `Main`, moves through `navigationRef` and then reads the style
 * and `inert` of the screens' outer divs. `DailyTasks` is the transparent sheet, and `Shop` is a
 * full page.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Dimensions, type ScaledSize, Text } from 'react-native';
import { act, create } from 'react-test-renderer';
import { navigationRef } from '../core/navigation';
import type { RootStackParamList } from '../core/routes';
import { createScreenStack } from './screenStack.web';

const screen = (name: string) => () => <Text>{name}</Text>;
const [tabs, sheet, page] = ['tabs', 'sheet', 'page'].map(screen);

const Stack = createScreenStack<RootStackParamList>();
let app: ReturnType<typeof create>;

beforeEach(() =>
  act(async () => {
    app = create(
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen name="Main" component={tabs} />
          <Stack.Screen name="DailyTasks" component={sheet} options={{ presentation: 'transparentModal' }} />
          <Stack.Screen name="Shop" component={page} />
        </Stack.Navigator>
      </NavigationContainer>,
    );
  }),
);
// Unmounting releases `navigationRef` for the next test's container and removes the screens'
// listeners.
afterEach(() => act(async () => app.unmount()));

/** The screens, lowest first. */
const screens = () =>
  app.root
    .findAll(({ type, props }) => type === 'div' && 'inert' in props)
    .map((each) => {
      // `inert` marks a screen's outer div, and the text inside tells which screen it is.
      const { inert, style } = each.props;
      return { name: each.findByType(Text).props.children, inert, style };
    });

test('hides what is below a page but not below a sheet, and lets only the top screen be used', async () => {
  const visibleScreens = () => {
    const open = screens().filter(({ style }) => style.visibility !== 'hidden');
    // Each call also checks that exactly one screen can be used: the last visible one, which is
    // the topmost.
    expect(screens().filter(({ inert }) => !inert)).toEqual(open.slice(-1));
    return open.map(({ name }) => name);
  };

  await act(async () => navigationRef.navigate('DailyTasks'));
  expect(visibleScreens()).toEqual(['tabs', 'sheet']);
  await act(async () => navigationRef.navigate('Shop'));
  // The page hides the sheet as well as the tabs, although the sheet alone left the tabs visible.
  expect(visibleScreens()).toEqual(['page']);
  await act(async () => navigationRef.goBack());
  expect(visibleScreens()).toEqual(['tabs', 'sheet']);
});

test('lays out no covered screen while the phone is rotated', async () => {
  const portrait = Dimensions.get('window');
  const rotate = (window: ScaledSize) => act(async () => Dimensions.set({ window }));

  await act(async () => navigationRef.navigate('Shop'));
  // The covered screen is still laid out at this point, so covering it is not what removes it from
  // the layout.
  expect(screens()[0].style.display).toBe('flex');
  await rotate({ ...portrait, width: portrait.height, height: portrait.width });
  // Swapping width and height takes only the covered screen out of the layout, and the top one
  // stays.
  expect(screens().map(({ style }) => style.display)).toEqual(['none', 'flex']);
  // Turning back restores the covered screen's layout, and also the window size for later tests.
  await rotate(portrait);
  expect(screens()[0].style.display).toBe('flex');
});
