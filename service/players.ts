import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import { LEAGUES, xpForLevel } from '../src/core/progression';
import type { Gender } from '../src/core/records';
import { refuse } from './refusal';
import { newId } from './secrets';
import type { Service } from './service';
import type { Account } from './state';

/** Without a request for this long, a player counts as gone. */
const ONLINE_MS = 90_000;

export function newAccount(fields: Partial<Account>): Account {
  const now = Date.now();
  return {
    id: newId('p'),
    name: 'Oyuncu',
    age: 25,
    city: '',
    gender: '',
    bio: '',
    avatarUrl: '',
    photos: [],
    chips: 0,
    earned: 0,
    xp: 0,
    leaguePoints: 0,
    gamesPlayed: 0,
    wins: 0,
    vipUntil: 0,
    popular: false,
    createdAt: now,
    seenAt: now,
    resident: false,
    fans: 0,
    provider: 'guest',
    google: '',
    facebook: '',
    guestKeyHash: '',
    barred: false,
    deleted: false,
    birthDate: '',
    termsVersion: '',
    following: [],
    blocked: [],
    viewers: [],
    followNotif: true,
    profileViewNotif: true,
    acceptsCalls: 'all',
    dailyOn: '',
    dailyStreak: 0,
    wheelOn: '',
    wheelIndex: 0,
    purchases: 0,
    ...fields,
  };
}

export function levelAt(xp: number): number {
  let level = 1;
  while (xpForLevel(level + 1) <= xp) level++;
  return level;
}

export function leagueAt(points: number) {
  const floors = CONTENT_DEFAULTS.progress.leagueFloors;
  return LEAGUES.findLast((league) => points >= floors[league]) ?? LEAGUES[0];
}

export const isVip = (player: Account) => player.vipUntil > Date.now();
export const isOnline = (player: Account) => Date.now() - player.seenAt < ONLINE_MS;

/** Somebody who can be looked up, written to and played with. */
export function findPlayer(service: Service, id: unknown): Account {
  const player = typeof id === 'string' ? service.state.accounts.get(id) : undefined;
  return player && !player.deleted ? player : refuse(404, 'not_found');
}

export const everybody = (service: Service): Account[] =>
  [...service.state.accounts.values()].filter((player) => !player.deleted);

export const followersOf = (service: Service, id: string): Account[] =>
  everybody(service).filter((player) => player.following.includes(id));

export const blockBetween = (one: Account, other: Account) =>
  one.blocked.includes(other.id) || other.blocked.includes(one.id);

export interface PublicUser {
  id: string;
  name: string;
  age: number;
  city: string;
  gender: Gender;
  avatarUrl: string;
  rank: string;
  level: number;
  isVip: boolean;
  popular: boolean;
  online: boolean;
}

/** What a table or a list shows of a player. */
export const shortRecord = (player: Account): PublicUser => ({
  id: player.id,
  name: player.name,
  age: player.age,
  city: player.city,
  gender: player.gender || 'M',
  avatarUrl: player.avatarUrl,
  rank: leagueAt(player.leaguePoints),
  level: levelAt(player.xp),
  isVip: isVip(player),
  popular: player.popular,
  online: isOnline(player),
});

export const userRecord = (service: Service, player: Account) => ({
  ...shortRecord(player),
  chips: player.chips,
  followers: player.fans + followersOf(service, player.id).length,
  following: player.following.length,
  earned: player.earned,
  bio: player.bio,
  photos: player.photos,
  videos: [],
  gamesPlayed: player.gamesPlayed,
  wins: player.wins,
  xp: player.xp,
  leaguePoints: player.leaguePoints,
  isGuest: player.provider === 'guest',
});

/** The player's own record. It is always complete: what it left out would be shown as nothing. */
export const ownRecord = (service: Service, player: Account) => ({
  ...userRecord(service, player),
  online: true,
  pendingAvatar: '',
  pendingPhotos: [],
  authProvider: player.provider,
  linkedGoogle: player.google !== '',
  linkedFacebook: player.facebook !== '',
  profileIncomplete: player.gender === '' || player.city === '',
});
