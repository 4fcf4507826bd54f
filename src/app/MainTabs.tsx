import { TAB_NAMES, type TabParamList } from '../core/routes';
import { StageScreen } from '../home/StageScreen';
import { lazyScreen } from '../ui/lazyScreen';
import { colors } from '../ui/theme';
import { AppTabBar } from './TabBar';
import { createAppTabNavigator, type TabBarProps } from './TabNavigator';

const Tabs = createAppTabNavigator<TabParamList>();

const later = {
  Masalar: lazyScreen(() => import('../table/ways/TablesScreen').then((file) => file.TablesScreen)),
  Keşfet: lazyScreen(() => import('../social/discover/DiscoverScreen').then((file) => file.DiscoverScreen)),
  Mesajlar: lazyScreen(() => import('../social/messages/MessagesScreen').then((file) => file.MessagesScreen)),
  Profil: lazyScreen(() => import('../social/profile/ProfileScreen').then((file) => file.ProfileScreen)),
};
const tabs = { Oyna: StageScreen, ...later };

/** All but the first, which comes with the app itself. */
export const tabScreens = Object.values(later);

const tabBar = (props: TabBarProps) => <AppTabBar {...props} />;
const options = { sceneStyle: { backgroundColor: colors.bg } };

/** The tabs between which the player lives. */
export const MainTabs = () => (
  <Tabs.Navigator tabBar={tabBar} screenOptions={options}>
    {TAB_NAMES.map((name) => (
      <Tabs.Screen key={name} name={name} component={tabs[name]} />
    ))}
  </Tabs.Navigator>
);
