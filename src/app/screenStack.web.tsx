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
import type { CSSProperties } from 'react';
import { StyleSheet, View } from 'react-native';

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
      {state.routes.map(({ key }, place) => {
        const isCovered = place < lowestInSight;
        return (
          // What has made its own entrance shows itself whatever lies around it: only `inert` keeps keys away from that.
          <div key={key} aria-hidden={place !== state.index} inert={isCovered} style={isCovered ? COVERED : IN_SIGHT}>
            <View style={[styles.screen, descriptors[key].options.contentStyle]}>{descriptors[key].render()}</View>
          </div>
        );
      })}
    </View>,
  );
}

export const createScreenStack = createNavigatorFactory(ScreenStack) as typeof createNativeStackNavigator;

const IN_SIGHT: CSSProperties = { position: 'absolute', inset: 0, zIndex: 0, display: 'flex' };
// Neither drawn nor touched, as with `display: none`. But it stays laid out.
const COVERED: CSSProperties = { ...IN_SIGHT, visibility: 'hidden' };

const styles = StyleSheet.create({
  stack: { flex: 1 },
  screen: { flex: 1 },
});
