/*
 * Builds the tab navigator by going through `TAB_NAMES` in order and looking up each name's screen
 * in `tabs`, so a new tab needs an entry in both.
 */
import { TAB_NAMES, type TabParamList } from '../core/routes';
import { StageScreen } from '../home/StageScreen';
import { lazyScreen } from '../ui/lazyScreen';
import { colors } from '../ui/theme';
import { AppTabBar } from './TabBar';
import { createAppTabNavigator, type TabBarProps } from './TabNavigator';

const Tabs = createAppTabNavigator<TabParamList>();

const lazyTabs = {
  Masalar: lazyScreen(() => import('../table/joining/TablesScreen').then((file) => file.TablesScreen)),
  Keşfet: lazyScreen(() => import('../social/discover/DiscoverScreen').then((file) => file.DiscoverScreen)),
  Mesajlar: lazyScreen(() => import('../social/messages/MessagesScreen').then((file) => file.MessagesScreen)),
  Profil: lazyScreen(() => import('../social/profile/ProfileScreen').then((file) => file.ProfileScreen)),
};
/**
 * The tab order doesn't come from this object, whose keys serve only for the lookup.
 */
const tabs = { Oyna: StageScreen, ...lazyTabs };

/** All tabs but the first, whose code is part of the app's main bundle. */
export const lazyTabScreens = Object.values(lazyTabs);

/**
 * Created once, outside the component, like `options` below, so that the navigator gets the same
 * function at each render of `MainTabs`.
 */
const tabBar = (props: TabBarProps) => <AppTabBar {...props} />;
const options = { sceneStyle: { backgroundColor: colors.bg } };

export const MainTabs = () => (
  <Tabs.Navigator tabBar={tabBar} screenOptions={options}>
    {TAB_NAMES.map((name) => (
      <Tabs.Screen key={name} name={name} component={tabs[name]} />
    ))}
  </Tabs.Navigator>
);
