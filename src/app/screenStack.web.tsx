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
import { type ReactNode, useDeferredValue } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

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
        <Screen
          key={key}
          inFront={place === state.index}
          covered={place < lowestInSight}
          style={descriptors[key].options.contentStyle}
        >
          {descriptors[key].render()}
        </Screen>
      ))}
    </View>,
  );
}

interface ScreenProps {
  inFront: boolean;
  covered: boolean;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

function Screen({ inFront, covered, style, children }: ScreenProps) {
  // It lies there unseen until what covers it stands, which would otherwise come later by what hiding takes.
  const coveredBefore = useDeferredValue(covered);
  return (
    <View aria-hidden={!inFront} style={[StyleSheet.absoluteFill, style, covered && coveredBefore && styles.covered]}>
      {children}
    </View>
  );
}

export const createScreenStack = createNavigatorFactory(ScreenStack) as typeof createNativeStackNavigator;

const styles = StyleSheet.create({
  stack: { flex: 1 },
  // Neither drawn nor touched, read out or reached by a key, as with `display: none`. But it stays laid out.
  covered: { visibility: 'hidden' } as ViewStyle,
});
