import {
  createNavigatorFactory,
  type ParamListBase,
  type StackActionHelpers,
  type StackNavigationState,
  StackRouter,
  type StackRouterOptions,
  useNavigationBuilder,
} from '@react-navigation/native';
import type {
  createNativeStackNavigator,
  NativeStackNavigationEventMap,
  NativeStackNavigationOptions,
  NativeStackNavigatorProps,
} from '@react-navigation/native-stack';
import { StyleSheet, View } from 'react-native';

/** The stack as a browser shows it: the library's own would bring its headers along, which no screen here has. */
function ScreenStack(options: NativeStackNavigatorProps) {
  const { state, descriptors, render } = useNavigationBuilder<
    StackNavigationState<ParamListBase>,
    StackRouterOptions,
    StackActionHelpers<ParamListBase>,
    NativeStackNavigationOptions,
    NativeStackNavigationEventMap
  >(StackRouter, options);
  const lowestInSight = state.routes.findLastIndex(
    ({ key }) => descriptors[key].options.presentation !== 'transparentModal',
  );
  return render(
    <View style={styles.stack}>
      {state.routes.map(({ key }, place) => (
        <View
          key={key}
          aria-hidden={place !== state.index}
          style={[
            StyleSheet.absoluteFill,
            descriptors[key].options.contentStyle,
            place < lowestInSight && styles.covered,
          ]}
        >
          {descriptors[key].render()}
        </View>
      ))}
    </View>,
  );
}

export const createScreenStack = createNavigatorFactory(ScreenStack) as typeof createNativeStackNavigator;

const styles = StyleSheet.create({
  stack: { flex: 1 },
  // With `content-visibility: hidden` it would stay laid out. But then what has left it meanwhile leaves on the way back, for
  // all to see, and of what `content-visibility: auto` spares the first picture shows nothing.
  covered: { display: 'none' },
});
