import type { AuthProvider, Gender } from '../src/core/records';

export interface Account {
  id: string;
  name: string;
  age: number;
  city: string;
  /** Empty until the player has chosen. */
  gender: Gender | '';
  bio: string;
  avatarUrl: string;
  photos: string[];
  chips: number;
  /** Chips won at tables, in all. */
  earned: number;
  xp: number;
  leaguePoints: number;
  gamesPlayed: number;
  wins: number;
  vipUntil: number;
  popular: boolean;
  createdAt: number;
  seenAt: number;
  /** One of the evening's other players, moved by the service itself. */
  resident: boolean;
  /** Followers from before this service's time: residents are known in town. */
  fans: number;

  provider: AuthProvider;
  google: string;
  facebook: string;
  guestKeyHash: string;
  barred: boolean;
  deleted: boolean;

  birthDate: string;
  termsVersion: string;

  following: string[];
  blocked: string[];
  /** Who looked at the profile, the last look first. */
  viewers: { id: string; at: number }[];
  followNotif: boolean;
  profileViewNotif: boolean;
  acceptsCalls: 'all' | 'following' | 'off';

  /** The day of the last reward as YYYY-MM-DD, and how many days in a row there were by then. */
  dailyOn: string;
  dailyStreak: number;
  wheelOn: string;
  wheelIndex: number;
  purchases: number;
}

export interface Session {
  id: string;
  playerId: string;
  accessHash: string;
  accessUntil: number;
  refreshHash: string;
  /** The refresh token before this one. It stays good until the new tokens are first used: their answer may be lost. */
  formerRefreshHash: string;
  usedAt: number;
}

export interface Message {
  id: string;
  from: string;
  text: string;
  type: 'text' | 'image' | 'gift' | 'system';
  at: number;
}

export interface Thread {
  id: string;
  /** Two player ids, or one player and the support desk. */
  members: [string, string];
  messages: Message[];
  updatedAt: number;
  /** By member: the time up to which everything has been read. */
  readAt: Record<string, number>;
  /** By member: the thread is off the list until a newer message comes. */
  hiddenAt: Record<string, number>;
}

export interface NoticeRecord {
  id: string;
  title: string;
  body: string;
  createdAt: string;
  kind: string;
  read: boolean;
  refId: string;
  screen: string;
  actorName: string;
  actorAvatar: string;
  imageUrl: string;
}

export interface Ticket {
  id: string;
  playerId: string;
  title: string;
  category: string;
  urgency: string;
  body: string;
  status: 'open' | 'answered';
  createdAt: string;
}

export interface Report {
  from: string;
  about: string;
  category: string;
  context: string;
  note: string;
  ref: string;
  at: number;
}

/** Everything that outlives a restart. */
export interface State {
  accounts: Map<string, Account>;
  sessions: Map<string, Session>;
  threads: Map<string, Thread>;
  notices: Map<string, NoticeRecord[]>;
  tickets: Ticket[];
  reports: Report[];
  /** Installations that may not sign in before a time, since someone under age used them. */
  lockedDevices: Map<string, number>;
  /** Purchase token to the player who was credited for it. */
  receipts: Map<string, string>;
}

export const freshState = (): State => ({
  accounts: new Map(),
  sessions: new Map(),
  threads: new Map(),
  notices: new Map(),
  tickets: [],
  reports: [],
  lockedDevices: new Map(),
  receipts: new Map(),
});
