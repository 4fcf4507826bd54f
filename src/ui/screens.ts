import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { ComponentType } from 'react';
import { ModeSheet } from '../home/PlayTab';
import { gameScreens } from '../table/gameScreens';
import { LaterScreen } from './LaterScreen';
import { lazyScreen } from './lazyScreen';
import { MainTabs } from './MainTabs';
import type { RouteName } from './routes';

/** The screens of the stack. Each is loaded when it is first opened, so it costs nothing before. */
const built = {
  Welcome: lazyScreen(() => import('../account/WelcomeScreen').then((file) => file.WelcomeScreen)),
  LoginSheet: lazyScreen(() => import('../account/SignInSheet').then((file) => file.LoginSheet)),
  CreateTable: lazyScreen(() => import('../table/CreateTableScreen').then((file) => file.CreateTableScreen)),
  Lobby: lazyScreen(() => import('../table/lobby/LobbyScreen').then((file) => file.LobbyScreen)),
  Game: lazyScreen(() => import('../table/GameRoute').then((file) => file.GameRoute)),
};

/** Routes that have no screen yet. Whoever builds one moves its name up to the others. */
const toCome = [
  'GameIntro',
  'GameHowTo',
  'AllGames',
  'Shop',
  'DailyTasks',
  'DailyReward',
  'Settings',
  'ProfileEdit',
  'Privacy',
  'BlockedUsers',
  'DeleteAccount',
  'FollowList',
  'ProfileViewers',
  'VipMembership',
  'Support',
  'Gallery',
  'Chat',
  'Notifications',
  'NotificationDetail',
  'UserProfile',
  'League',
  'Legal',
] as const satisfies readonly RouteName[];

// biome-ignore lint/suspicious/noExplicitAny: each screen takes the props of its own route
type Screen = ComponentType<any>;

const laterScreens = Object.fromEntries(toCome.map((name) => [name, LaterScreen])) as Record<
  (typeof toCome)[number],
  Screen
>;

export const screens: Record<RouteName, Screen> = { Main: MainTabs, ...built, ...laterScreens };

/** What can be loaded while the player looks at the first screen. */
export const screensToFetch = [ModeSheet, ...Object.values(built), ...Object.values(gameScreens)];

/** Lets the screen below show through. */
const overlay: NativeStackNavigationOptions = {
  presentation: 'transparentModal',
  animation: 'fade',
  contentStyle: { backgroundColor: 'transparent' },
};

/** How a screen comes in, where it doesn't slide in from the right. */
export const screenOptions: Partial<Record<RouteName, NativeStackNavigationOptions>> = {
  Main: { animation: 'fade' },
  Game: { animation: 'fade', orientation: 'all' },
  GameIntro: overlay,
  Shop: { animation: 'slide_from_right', contentStyle: { backgroundColor: '#071831' } },
  DailyTasks: overlay,
  DailyReward: overlay,
  LoginSheet: { ...overlay, animation: 'slide_from_bottom' },
};
