import { NavigationContainer } from '@react-navigation/native';
import { StyleSheet, Text } from 'react-native';
import { act, create } from 'react-test-renderer';
import { navigationRef } from '../core/navigation';
import type { RootStackParamList } from '../core/routes';
import { createScreenStack } from './screenStack.web';

const screen = (name: string) => () => <Text>{name}</Text>;
const [tabs, sheet, page] = ['tabs', 'sheet', 'page'].map(screen);

test('a page covers all that lies below it, a sheet lets it show through', async () => {
  const Stack = createScreenStack<RootStackParamList>();
  let app!: ReturnType<typeof create>;
  await act(async () => {
    app = create(
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen name="Main" component={tabs} />
          <Stack.Screen name="DailyTasks" component={sheet} options={{ presentation: 'transparentModal' }} />
          <Stack.Screen name="Shop" component={page} />
        </Stack.Navigator>
      </NavigationContainer>,
    );
  });
  /** What can be seen, from the lowest. */
  const seen = () =>
    app.root
      .findAll(({ type, props }) => typeof type === 'string' && 'aria-hidden' in props)
      .filter(({ props }) => !('visibility' in StyleSheet.flatten(props.style)))
      .map((each) => each.findByType(Text).props.children);

  await act(async () => navigationRef.navigate('DailyTasks'));
  expect(seen()).toEqual(['tabs', 'sheet']);
  await act(async () => navigationRef.navigate('Shop'));
  expect(seen()).toEqual(['page']);
  await act(async () => navigationRef.goBack());
  expect(seen()).toEqual(['tabs', 'sheet']);
  await act(async () => app.unmount());
});
