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
import { StyleSheet, View, type ViewStyle } from 'react-native';

/**
 * The stack as a browser shows it. The library's own takes covered screens out of the layout, and whoever came back to one
 * waited until all of it was laid out anew.
 */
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
  // Neither drawn nor touched, read out or reached by a key, as with `display: none`, which older browsers get.
  covered: (CSS.supports('content-visibility', 'hidden')
    ? { contentVisibility: 'hidden' }
    : { display: 'none' }) as ViewStyle,
});
