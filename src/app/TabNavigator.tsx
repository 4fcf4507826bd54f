import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type NavigationProp,
  type ParamListBase,
  type TabActionHelpers,
  type TabNavigationState,
  TabRouter,
  type TabRouterOptions,
  type TypedNavigator,
  useNavigationBuilder,
} from '@react-navigation/native';
import { type ReactNode, useLayoutEffect } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { TabScene } from './TabScene';
import { useTabSceneSwitch } from './useTabSceneSwitch';

export interface AppTabOptions {
  title?: string;
  tabBarLabel?: unknown;
  sceneStyle?: StyleProp<ViewStyle>;
}

export type AppTabEvents = {
  tabPress: { data: undefined; canPreventDefault: true };
  tabLongPress: { data: undefined };
};

type TabState = TabNavigationState<ParamListBase>;

type AppTabBuilder = ReturnType<
  typeof useNavigationBuilder<TabState, TabRouterOptions, TabActionHelpers<ParamListBase>, AppTabOptions, AppTabEvents>
>;

export interface TabBarProps {
  state: TabState;
  descriptors: AppTabBuilder['descriptors'];
  navigation: AppTabBuilder['navigation'];
  /** Starts to switch to a tab's scene, without waiting for the navigator's own state to change. */
  switchTo: (index: number) => void;
}

type AppTabNavigatorProps = DefaultNavigatorOptions<
  ParamListBase,
  string | undefined,
  TabState,
  AppTabOptions,
  AppTabEvents,
  unknown
> &
  TabRouterOptions & { tabBar: (props: TabBarProps) => ReactNode };

/** Tabs that all stay mounted. A switch waits a moment for the new scene's layout, to avoid showing it half-built. */
function AppTabNavigator({ tabBar, ...options }: AppTabNavigatorProps) {
  const { state, descriptors, navigation, render } = useNavigationBuilder<
    TabState,
    TabRouterOptions,
    TabActionHelpers<ParamListBase>,
    AppTabOptions,
    AppTabEvents
  >(TabRouter, options);
  const { switchTo, register, onReady } = useTabSceneSwitch(state.routes, state.index);

  // Shows a tab that was opened from outside the tab bar. This is a layout effect, because a normal one might run too
  // late, and the player would first see the old tab.
  useLayoutEffect(() => switchTo(state.index), [switchTo, state.index]);

  return render(
    <View style={styles.column}>
      <View style={styles.scenes}>
        {state.routes.map((route, index) => (
          <TabScene
            key={route.key}
            routeKey={route.key}
            order={index}
            focused={index === state.index}
            register={register}
            onReady={onReady}
            style={descriptors[route.key].options.sceneStyle}
          >
            {descriptors[route.key].render()}
          </TabScene>
        ))}
      </View>
      {tabBar({ state, descriptors, navigation, switchTo })}
    </View>,
  );
}

type AppTabTypes<ParamList extends ParamListBase> = {
  ParamList: ParamList;
  NavigatorID: string | undefined;
  State: TabNavigationState<ParamList>;
  ScreenOptions: AppTabOptions;
  EventMap: AppTabEvents;
  NavigationList: {
    [Name in keyof ParamList]: NavigationProp<
      ParamList,
      Name,
      string | undefined,
      TabNavigationState<ParamList>,
      AppTabOptions,
      AppTabEvents
    >;
  };
  Navigator: typeof AppTabNavigator;
};

export const createAppTabNavigator = <ParamList extends ParamListBase>(): TypedNavigator<
  AppTabTypes<ParamList>,
  undefined
> => createNavigatorFactory(AppTabNavigator)();

const styles = StyleSheet.create({
  column: { flex: 1 },
  // The new scene slides in from slightly to the side and must not be visible outside this view.
  scenes: { flex: 1, overflow: 'hidden' },
});
