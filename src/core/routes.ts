import type { NavigatorScreenParams } from '@react-navigation/native';
import type { GameKey } from './catalog';
import type { Notice } from './store/records';

/** In the order of the tab bar. */
export const TAB_NAMES = ['Oyna', 'Masalar', 'Keşfet', 'Mesajlar', 'Profil'] as const;
export type TabName = (typeof TAB_NAMES)[number];

export type TabParamList = Record<Exclude<TabName, 'Masalar'>, undefined> & {
  /** `game` preselects the filter for that game. */
  Masalar: { game?: GameKey } | undefined;
};

export type RootStackParamList = {
  Welcome: undefined;
  Main: NavigatorScreenParams<TabParamList> | undefined;
  Lobby: undefined;
  Game: undefined;
  CreateTable: { game?: GameKey; edit?: boolean } | undefined;
  GameIntro: { game: GameKey };
  GameHowTo: { game: GameKey };
  AllGames: undefined;
  /** "subs" shows the memberships, anything else the chips. */
  Shop: { section?: string } | undefined;
  DailyTasks: undefined;
  DailyReward: undefined;
  LoginSheet: { message?: string; reason?: 'link' } | undefined;
  Settings: undefined;
  ProfileEdit: undefined;
  Privacy: undefined;
  BlockedUsers: undefined;
  DeleteAccount: undefined;
  FollowList: { kind: 'followers' | 'following' };
  ProfileViewers: undefined;
  VipMembership: undefined;
  /** `isWriting` is true while the player is writing a new ticket and can't see the support desk's replies. */
  Support: { isWriting?: boolean } | undefined;
  /** The player's own photos. */
  Gallery: undefined;
  Chat: { threadId?: string; userId?: string; draft?: string };
  Notifications: undefined;
  NotificationDetail: { item?: Notice };
  UserProfile: { userId: string };
  League: undefined;
  Legal: { doc?: string } | undefined;
};

export type RouteName = keyof RootStackParamList;
