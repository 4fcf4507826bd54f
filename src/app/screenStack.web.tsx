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
import { type CSSProperties, type ReactNode, useRef } from 'react';
import { type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';

/**
 * The screen stack for browsers. The library's own stack removes covered screens from the layout, so a player who goes
 * back would have to wait until everything is laid out again.
 */
function ScreenStack(options: NativeStackNavigatorProps) {
  const { state, descriptors, render } = useNavigationBuilder<
    StackNavigationState<ParamListBase>,
    StackRouterOptions,
    StackActionHelpers<ParamListBase>,
    NativeStackNavigationOptions,
    NativeStackNavigationEventMap
  >(StackRouter, options);
  const lowestVisibleIndex = state.routes.findLastIndex(
    ({ key }) => descriptors[key].options.presentation !== 'transparentModal',
  );
  return render(
    <View style={styles.stack}>
      {state.routes.map(({ key }, index) => (
        <Screen
          key={key}
          inFront={index === state.index}
          covered={index < lowestVisibleIndex}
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
  const { width } = useWindowDimensions();
  const uncoveredWidth = useRef(width);
  if (!covered) uncoveredWidth.current = width;
  const hiddenStyle = width === uncoveredWidth.current ? COVERED : COVERED_AFTER_ROTATION;
  return (
    // `inert` keeps keyboards and screen readers away from every screen but the top one, even from one that is visible
    // below a sheet. Hiding a screen wouldn't be enough, because content with an entrance animation sets its own
    // visibility.
    <div inert={!inFront} style={covered ? hiddenStyle : VISIBLE}>
      <View style={[styles.screen, style]}>{children}</View>
    </div>
  );
}

export const createScreenStack = createNavigatorFactory(ScreenStack) as typeof createNativeStackNavigator;

const VISIBLE: CSSProperties = { position: 'absolute', inset: 0, zIndex: 0, display: 'flex' };
// Unlike `display: none`, this keeps a covered screen laid out.
const COVERED: CSSProperties = { ...VISIBLE, visibility: 'hidden' };
// Hides a covered screen without laying it out while the window has another width, for example at a table with the
// phone rotated. If a covered list were laid out for that width, it could lose its scroll position.
const COVERED_AFTER_ROTATION: CSSProperties = { ...VISIBLE, display: 'none' };

const styles = StyleSheet.create({
  stack: { flex: 1 },
  screen: { flex: 1 },
});
