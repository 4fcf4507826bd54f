import type { TabParamList } from '../core/routes';
import { StageScreen } from '../home/StageScreen';
import { TabsSight } from '../ui/inSight';
import { lazyScreen } from '../ui/lazyScreen';
import { colors } from '../ui/theme';
import { AppTabBar } from './TabBar';
import { createAppTabNavigator, type TabBarProps } from './TabNavigator';

const Tabs = createAppTabNavigator<TabParamList>();

const TablesScreen = lazyScreen(() => import('../table/ways/TablesScreen').then((file) => file.TablesScreen));
const DiscoverScreen = lazyScreen(() =>
  import('../social/discover/DiscoverScreen').then((file) => file.DiscoverScreen),
);
const MessagesScreen = lazyScreen(() =>
  import('../social/messages/MessagesScreen').then((file) => file.MessagesScreen),
);
const ProfileScreen = lazyScreen(() => import('../social/profile/ProfileScreen').then((file) => file.ProfileScreen));

/** All but the first, which comes with the app itself. */
export const tabScreens = [TablesScreen, DiscoverScreen, MessagesScreen, ProfileScreen];

const tabBar = (props: TabBarProps) => <AppTabBar {...props} />;
const options = { sceneStyle: { backgroundColor: colors.bg } };

/** The five tabs between which the player lives. */
export const MainTabs = () => (
  <TabsSight>
    <Tabs.Navigator tabBar={tabBar} screenOptions={options}>
      <Tabs.Screen name="Oyna" component={StageScreen} />
      <Tabs.Screen name="Masalar" component={TablesScreen} />
      <Tabs.Screen name="Keşfet" component={DiscoverScreen} />
      <Tabs.Screen name="Mesajlar" component={MessagesScreen} />
      <Tabs.Screen name="Profil" component={ProfileScreen} />
    </Tabs.Navigator>
  </TabsSight>
);
