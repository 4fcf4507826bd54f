import { randomInt } from 'node:crypto';
import { CONTENT_DEFAULTS, LEAGUES } from '../src/core/contentDefaults';
import { xpForLevel } from '../src/core/progression';
import { type NotifyPref, PRIVACY_PREFS, type PrivacyPref } from '../src/core/store/prefsRecord';
import type { Gender } from '../src/core/store/records';
import { ageToday } from './calendar';
import { residentProfileVideos } from './clips/residentProfileVideos';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account, ServiceState } from './state';

/** A player whose `seenAt` is at least this long ago counts as offline. */
const ONLINE_MS = 90_000;

const ID_DIGITS = 10;
/**
 * Number of digits at the start of an id that other players' profiles show. New players get an id in which these digits
 * differ from everybody else's.
 */
const SHOWN_DIGITS = 7;

/** Returns a new player id, a number that players can read out and search for. */
export function newPlayerId({ accounts }: ServiceState): string {
  const usedPrefixes = new Set([...accounts.keys()].map((id) => id.slice(0, SHOWN_DIGITS)));
  for (;;) {
    const id = String(randomInt(10 ** (ID_DIGITS - 1), 10 ** ID_DIGITS));
    if (!usedPrefixes.has(id.slice(0, SHOWN_DIGITS))) return id;
  }
}

export function newAccount(fields: Partial<Account> & { id: string }): Account {
  const now = Date.now();
  return {
    name: 'Oyuncu',
    age: 25,
    city: '',
    gender: '',
    bio: '',
    avatarUrl: '',
    photos: [],
    pending: [],
    uploads: [],
    chips: 0,
    earned: 0,
    xp: 0,
    leaguePoints: 0,
    gamesPlayed: 0,
    wins: 0,
    week: { from: 0, points: 0, games: 0, wins: 0 },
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
    underageUntil: 0,
    termsVersion: '',
    following: [],
    blocked: [],
    viewers: [],
    followNotif: true,
    profileViewNotif: true,
    hideAge: false,
    hideOnline: false,
    acceptsCalls: 'all',
    dailyOn: '',
    dailyStreak: 0,
    taskOn: '',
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

/** Returns a player whose account still exists, or refuses the request. */
export function findPlayerOrRefuse(service: Service, id: unknown, error = 'not_found'): Account {
  const player = typeof id === 'string' ? service.state.accounts.get(id) : undefined;
  return player && !player.deleted ? player : refuse(404, error);
}

export const findAllPlayers = (service: Service): Account[] =>
  [...service.state.accounts.values()].filter((player) => !player.deleted);

export const followersOf = (service: Service, id: string): Account[] =>
  findAllPlayers(service).filter((player) => player.following.includes(id));

export const hasBlockBetween = (one: Account, other: Account) =>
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

/** Whether the player is online and lets others see it. */
export const seemsOnline = (player: Account) => !player.hideOnline && isOnline(player);

/**
 * Returns the player's age today if their birth date is known. Residents never get older, because their age has to fit
 * their pictures.
 */
const ageOf = ({ resident, birthDate, age }: Account) => (resident ? null : ageToday(birthDate)) ?? age;

/** Returns what a table or a list shows of a player. An age of 0 means that it's hidden. */
export const shortUserRecord = (player: Account): PublicUser => ({
  id: player.id,
  name: player.name,
  age: player.hideAge ? 0 : ageOf(player),
  city: player.city,
  gender: player.gender || 'M',
  avatarUrl: player.avatarUrl,
  rank: leagueAt(player.leaguePoints),
  level: levelAt(player.xp),
  isVip: isVip(player),
  popular: player.popular,
  online: seemsOnline(player),
});

/**
 * Returns little more than a player's name, for places where somebody still sees the player after a block, such as an
 * old chat. The record includes fixed values for `age` and `online`, because phones would make up values if these were
 * missing.
 */
export const nameOnlyRecord = ({ id, name, gender }: Account) => ({
  id,
  name,
  gender: gender || 'M',
  age: 0,
  online: false,
});

export const userRecord = (service: Service, player: Account) => ({
  ...shortUserRecord(player),
  followers: player.fans + followersOf(service, player.id).length,
  following: player.following.length,
  earned: player.earned,
  bio: player.bio,
  photos: player.photos,
  videos: player.resident ? residentProfileVideos(player.id) : [],
  gamesPlayed: player.gamesPlayed,
  wins: player.wins,
  xp: player.xp,
  leaguePoints: player.leaguePoints,
  isGuest: player.provider === 'guest',
});

const pendingOf = ({ pending }: Account, use: 'avatar' | 'photo') =>
  pending.filter((one) => one.use === use).map(({ path }) => path);

export const prefsOf = (player: Account, prefs: readonly (NotifyPref | PrivacyPref)[]) =>
  Object.fromEntries(prefs.map((pref) => [pref, player[pref]]));

/** Whether the player still has to complete their profile. The app asks for this before it shows its tabs. */
export const isProfileIncomplete = ({ gender, city }: Account) => gender === '' || city === '';

/** Returns the player's own record. It's always complete, because the app treats most missing fields as empty. */
export const ownUserRecord = (service: Service, player: Account) => ({
  ...userRecord(service, player),
  chips: player.chips,
  age: ageOf(player),
  online: true,
  ...prefsOf(player, PRIVACY_PREFS),
  pendingAvatar: pendingOf(player, 'avatar')[0] ?? '',
  pendingPhotos: pendingOf(player, 'photo'),
  authProvider: player.provider,
  linkedGoogle: player.google !== '',
  linkedFacebook: player.facebook !== '',
  profileIncomplete: isProfileIncomplete(player),
});
