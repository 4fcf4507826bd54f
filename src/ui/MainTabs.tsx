/*
 * Connects the names of the tabs with their screens and draws them with the app's own tab bar. The
 * first tab is imported directly and is loaded along with this module, while the other four go
 * through `lazyScreen`.
 */
import { PlayTab } from '../home/PlayTab';
import { lazyScreen } from './lazyScreen';
import type { TabParamList } from './routes';
import { AppTabBar } from './TabBar';
import { createAppTabNavigator, type TabBarProps } from './TabNavigator';
import { colors } from './theme';

const Tabs = createAppTabNavigator<TabParamList>();

/**
 * The `import()` sits inside a function, so the module isn't requested until that function is
 * called. `then` picks the named export.
 */
const TablesScreen = lazyScreen(() => import('../table/TablesScreen').then((file) => file.TablesScreen));
const DiscoverTab = lazyScreen(() => import('../social/DiscoverTab').then((file) => file.DiscoverTab));
const MessagesTab = lazyScreen(() => import('../social/MessagesTab').then((file) => file.MessagesTab));
const ProfileTab = lazyScreen(() => import('../social/ProfileTab').then((file) => file.ProfileTab));

/**
 * Kept outside the component, like `options`, so that each render passes the same function and
 * object to the navigator.
 */
const tabBar = (props: TabBarProps) => <AppTabBar {...props} />;
const options = { sceneStyle: { backgroundColor: colors.bg } };

/** The five tabs between which the player lives. */
export const MainTabs = () => (
  <Tabs.Navigator tabBar={tabBar} screenOptions={options}>
    <Tabs.Screen name="Oyna" component={PlayTab} />
    <Tabs.Screen name="Masalar" component={TablesScreen} />
    <Tabs.Screen name="Keşfet" component={DiscoverTab} />
    <Tabs.Screen name="Mesajlar" component={MessagesTab} />
    <Tabs.Screen name="Profil" component={ProfileTab} />
  </Tabs.Navigator>
);
