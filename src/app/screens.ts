import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { ComponentType } from 'react';
import type { RouteName } from '../core/routes';
import { gameScreens } from '../games/gameScreens';
import { ModeSheet } from '../home/StageScreen';
import { lazyScreen, lazySheet } from '../ui/lazyScreen';
import { LoginSheet } from './gates';
import { lazyTabScreens, MainTabs } from './MainTabs';

/**
 * The screens of the stack, except for the tabs and the guides. Each is loaded when it is first opened, or in advance
 * once the app is idle.
 */
const appScreens = {
  Welcome: lazyScreen(() => import('../account/WelcomeScreen').then((file) => file.WelcomeScreen)),
  LoginSheet,
  AllGames: lazyScreen(() => import('../home/AllGamesScreen').then((file) => file.AllGamesScreen)),
  Chat: lazyScreen(() => import('../social/chat/ChatScreen').then((file) => file.ChatScreen)),
  CreateTable: lazyScreen(() => import('../table/joining/CreateTableScreen').then((file) => file.CreateTableScreen)),
  Lobby: lazyScreen(() => import('../table/lobby/LobbyScreen').then((file) => file.LobbyScreen)),
  DailyTasks: lazySheet(() => import('../economy/DailyTasksScreen').then((file) => file.DailyTasksScreen)),
  DailyReward: lazySheet(() => import('../economy/DailyRewardScreen').then((file) => file.DailyRewardScreen)),
  Shop: lazyScreen(() => import('../economy/ShopScreen').then((file) => file.ShopScreen)),
  VipMembership: lazyScreen(() => import('../economy/VipMembershipScreen').then((file) => file.VipMembershipScreen)),
  Notifications: lazyScreen(() =>
    import('../social/notices/NotificationsScreen').then((file) => file.NotificationsScreen),
  ),
  NotificationDetail: lazyScreen(() =>
    import('../social/notices/NotificationDetailScreen').then((file) => file.NotificationDetailScreen),
  ),
  Settings: lazyScreen(() => import('../settings/SettingsScreen').then((file) => file.SettingsScreen)),
  Privacy: lazyScreen(() => import('../settings/PrivacyScreen').then((file) => file.PrivacyScreen)),
  BlockedUsers: lazyScreen(() => import('../settings/BlockedUsersScreen').then((file) => file.BlockedUsersScreen)),
  ProfileEdit: lazyScreen(() => import('../settings/ProfileEditScreen').then((file) => file.ProfileEditScreen)),
  Gallery: lazyScreen(() => import('../settings/GalleryScreen').then((file) => file.GalleryScreen)),
  DeleteAccount: lazyScreen(() => import('../settings/DeleteAccountScreen').then((file) => file.DeleteAccountScreen)),
  Support: lazyScreen(() => import('../settings/SupportScreen').then((file) => file.SupportScreen)),
  Legal: lazyScreen(() => import('../settings/LegalScreen').then((file) => file.LegalScreen)),
  UserProfile: lazyScreen(() => import('../social/player/UserProfileScreen').then((file) => file.UserProfileScreen)),
  FollowList: lazyScreen(() => import('../social/profile/FollowListScreen').then((file) => file.FollowListScreen)),
  ProfileViewers: lazyScreen(() =>
    import('../social/profile/ProfileViewersScreen').then((file) => file.ProfileViewersScreen),
  ),
  League: lazyScreen(() => import('../social/league/LeagueScreen').then((file) => file.LeagueScreen)),
  Game: lazyScreen(() => import('../games/GameRoute').then((file) => file.GameRoute)),
};

/** Guides with animations for nine games. They aren't loaded in advance, only when a player opens one. */
const guideScreens = {
  GameIntro: lazySheet(() => import('../guides/GuideRoute').then((file) => file.GameIntroScreen)),
  GameHowTo: lazyScreen(() => import('../guides/GuideRoute').then((file) => file.GameHowToScreen)),
};

// biome-ignore lint/suspicious/noExplicitAny: each screen takes the props of its own route
type Screen = ComponentType<any>;

export const screens: Record<RouteName, Screen> = { Main: MainTabs, ...appScreens, ...guideScreens };

/** Screens to load in advance while the player looks at the first one. */
export const screensToFetch = [
  ...lazyTabScreens,
  ModeSheet,
  ...Object.values(appScreens),
  ...Object.values(gameScreens),
];

/** Lets the screen below show through. */
const overlay: NativeStackNavigationOptions = {
  presentation: 'transparentModal',
  animation: 'fade',
  contentStyle: { backgroundColor: 'transparent' },
};

/** Options of the screens that differ from the standard ones. */
export const screenOptions: Partial<Record<RouteName, NativeStackNavigationOptions>> = {
  Main: { animation: 'fade' },
  // Rotates with the phone, unless the player has locked the rotation.
  Game: { animation: 'fade', orientation: 'default' },
  GameIntro: overlay,
  Shop: { animation: 'slide_from_right', contentStyle: { backgroundColor: '#071831' } },
  DailyTasks: overlay,
  DailyReward: overlay,
  LoginSheet: { ...overlay, animation: 'slide_from_bottom' },
};
