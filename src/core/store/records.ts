import { resolveAvatarUrl } from '../avatarAddress';
import { API_HOST } from '../buildConfig';
import { type GameKey, normalizeGameKey, normalizeOptions, seatCount, type TableOptions } from '../catalog';
import { isNonNullish, isRecord, isTrueOrOne, seatsOf, toStringOrDefault, type UncheckedRecord } from '../lookup';

export type Gender = 'M' | 'F';
export type SignInMethod = 'guest' | 'google' | 'facebook' | 'email';
/**
 * "TEK": no partners. "ESLI", only in 101: partners sit across from each other, but each player scores and wins alone.
 * In Batak, playing in pairs is one of the game's options instead.
 */
export type TableMode = 'TEK' | 'ESLI';
export type TableStatus = 'waiting' | 'full' | 'playing' | 'finished';

export interface User {
  id: string;
  name: string;
  age: number;
  city: string;
  gender: Gender;
  avatarUrl: string;
  /** League code. */
  rank: string;
  level?: number;
  chips: number;
  followers: number;
  following: number;
  earned: number;
  online: boolean;
  bio: string;
  photos: string[];
  videos?: string[];
  /** Photos that the service has not approved yet. */
  pendingAvatar?: string;
  pendingPhotos?: string[];
  popular?: boolean;
  isVip?: boolean;
  gamesPlayed?: number;
  wins?: number;
  xp?: number;
  leaguePoints?: number;
  isGuest?: boolean;
  authProvider?: SignInMethod;
  linkedGoogle?: boolean;
  linkedFacebook?: boolean;
  profileIncomplete?: boolean;
}

/** Whether this is a bot. The ids of all bots start with "bot". */
export const isBot = ({ id }: Pick<User, 'id'>): boolean => id.startsWith('bot');

/** A user record as the service sends it. */
export type UncheckedUser = UncheckedRecord;

export interface Table {
  id: string;
  /** Seat numbers by player id. */
  seatOf?: Record<string, number>;
  gameType: GameKey;
  options?: TableOptions;
  name: string;
  city: string;
  rankTier: string;
  mode: TableMode;
  stake: number;
  players: User[];
  maxPlayers: number;
  rounds?: number;
  status: TableStatus;
  /** The countdown is running, so everyone seated is ready. */
  isStarting?: boolean;
  /** The service's id for the match that is running, or that the countdown leads to. */
  playId?: number;
  /** The match is running, or about to begin, on another of the player's phones. */
  begunElsewhere?: boolean;
  ownerId?: string;
  isPrivate?: boolean;
  hasPassword?: boolean;
  /**
   * The password that the player has entered for a private room. The app needs it again to get back a lost seat or to
   * open the next room.
   */
  password?: string;
}

export type MessageType = 'text' | 'image' | 'video' | 'gift' | 'system';

export interface ChatMessage {
  /** The phone gives the player's new messages ids that start with "msg-". The service's copies may have other ids. */
  id: string;
  /** "me" for the player's own messages. */
  senderId: string;
  text: string;
  createdAt: string;
  type: MessageType;
  read: boolean;
  /** The player wrote it on this phone, and the service hasn't confirmed it yet. */
  waits?: boolean;
  /** Id of the newest message from the service when the player wrote this one. */
  writtenAfter?: string;
  /**
   * The id under which this phone showed the message before the service's copy arrived. Screens treat both as the same
   * message.
   */
  shownAs?: string;
  /** The id that the sender's phone gave it, if the service sends that. */
  clientId?: string;
  /** Local address of a photo that was sent from this phone. */
  localUri?: string;
}

export interface ChatThread {
  id: string;
  user: User;
  lastMessage: string;
  unread: number;
  updatedAt: string;
  messages: ChatMessage[];
  /** The service's id for the version of the chat that these messages come from. */
  version?: string;
  lastMine: boolean;
  /** The last message is the player's own, and the peer has read it. */
  lastSeen: boolean;
  /**
   * Keeps the chat in the phone's list while the service doesn't list it, for example because it was just created here.
   */
  keepLocal?: boolean;
}

/** An entry of the notification centre. `kind`, `refId` and `screen` decide what it opens. */
export interface Notice {
  id: string;
  title: string;
  body: string;
  createdAt?: string;
  kind?: string;
  read: boolean;
  refId: string;
  screen: string;
  actorName: string;
  actorAvatar: string;
  imageUrl: string;
}

export interface ChipPackage {
  id: string;
  tierName: string;
  amount: number;
  bonus: number;
  priceLabel: string;
  oldPrice?: string;
  badge?: string;
  playProductId?: string;
  appStoreProductId?: string;
}

export interface VipPlan {
  id: string;
  name: string;
  subtitle: string;
  chipsPerMonth: number;
  days?: number;
  priceLabel: string;
  badge?: string;
  perks: string[];
  playProductId?: string;
  appStoreProductId?: string;
}

const number = (value: unknown, standard = 0): number => (isNonNullish(value) ? Number(value) || 0 : standard);
const list = (value: unknown): string[] => (Array.isArray(value) ? value.filter(Boolean).map(String) : []);

const PROVIDERS: readonly unknown[] = ['guest', 'google', 'facebook', 'email'];

const idOf = (user: UncheckedRecord): string => toStringOrDefault(user.id ?? user.public_id);

/** Converts a user record of the service. Some of its fields can have several names. */
export function mapUser(record: unknown): User {
  const from: UncheckedRecord = isRecord(record) ? record : {};
  const gender = from.gender === 'M' ? 'M' : 'F';
  const id = idOf(from);
  const user: User = {
    id,
    name: toStringOrDefault(from.name, 'Oyuncu'),
    age: number(from.age, 25),
    city: toStringOrDefault(from.city),
    gender,
    avatarUrl: resolveAvatarUrl({ id, avatarUrl: toStringOrDefault(from.avatarUrl ?? from.avatar_url), gender }),
    rank: toStringOrDefault(from.rank, 'BRONZ'),
    level: Math.max(1, number(from.level, 1)),
    chips: number(from.chips),
    followers: number(from.followers),
    following: number(from.following),
    earned: number(from.earned),
    online: from.online !== false,
    bio: toStringOrDefault(from.bio),
    photos: list(from.photos),
    videos: list(from.videos)
      // Unencrypted addresses are accepted only from the service's own host: a service on a developer's computer has no
      // certificate.
      .filter((address) => /^https:\/\//i.test(address) || address.startsWith(`${API_HOST}/`))
      .slice(0, 3),
    pendingAvatar: typeof from.pendingAvatar === 'string' ? from.pendingAvatar : '',
    pendingPhotos: list(from.pendingPhotos),
    popular: from.popular === true || from.is_popular === 1 || from.is_popular === true,
    isVip: Boolean(from.isVip ?? from.is_vip ?? from.vip),
    gamesPlayed: number(from.gamesPlayed ?? from.games_played),
    wins: number(from.wins),
    xp: number(from.xp),
    leaguePoints: number(from.leaguePoints ?? from.league_points),
    isGuest: from.isGuest === true || from.authProvider === 'guest',
  };
  if (!isNonNullish(from.authProvider)) return user;
  return {
    ...user,
    authProvider: PROVIDERS.includes(from.authProvider) ? (from.authProvider as SignInMethod) : 'email',
    linkedGoogle: from.linkedGoogle === true,
    linkedFacebook: from.linkedFacebook === true,
    profileIncomplete: from.profileIncomplete === true,
  };
}

/** Returns the user record of a seat entry. Some responses nest it, others don't. */
function seatedUser(entry: unknown): UncheckedRecord | null {
  if (!isRecord(entry)) return null;
  if (isRecord(entry.user)) return entry.user;
  if (isRecord(entry.player)) return entry.player;
  return isNonNullish(entry.id) && entry.id !== '' ? entry : null;
}

const tableStatus = (status: unknown): TableStatus => {
  if (status === 'playing' || status === 'full') return status;
  return status === 'finished' || status === 'closed' ? 'finished' : 'waiting';
};

export function mapTable(record: unknown): Table {
  const from: UncheckedRecord = isRecord(record) ? record : {};
  const players: User[] = [];
  const seatOf: [string, number][] = [];
  seatsOf(from).forEach((entry, position) => {
    const seated = seatedUser(entry);
    if (!seated) return;
    const user = mapUser(seated);
    players.push(user);
    const seat = isNonNullish(entry?.seat) ? Number(entry?.seat) : Number.NaN;
    if (user.id) seatOf.push([user.id, Number.isFinite(seat) ? seat : position]);
  });
  const gameType = normalizeGameKey(from.gameType);
  const options = isRecord(from.options) ? normalizeOptions(gameType, from.options) : undefined;
  const rounds = number(from.rounds ?? from.maxRounds);
  const playId = number(from.playId);
  const isPrivate = isTrueOrOne(from.isPrivate);
  const ownerId = toStringOrDefault(from.ownerId) || players[0]?.id;
  return {
    id: toStringOrDefault(from.id),
    seatOf: Object.fromEntries(seatOf),
    gameType,
    ...(options && { options }),
    name: toStringOrDefault(from.name, 'Masa'),
    city: toStringOrDefault(from.city),
    rankTier: toStringOrDefault(from.rankTier, 'BRONZ'),
    mode: from.mode === 'ESLI' ? 'ESLI' : 'TEK',
    stake: number(from.stake),
    players,
    maxPlayers: number(from.maxPlayers, options ? seatCount(gameType, options) : 4),
    ...(rounds !== 0 && { rounds }),
    status: tableStatus(from.status),
    ...(isNonNullish(from.startsAt) && { isStarting: true }),
    ...(playId !== 0 && { playId }),
    ...(from.begunElsewhere === true && { begunElsewhere: true }),
    ...(ownerId && { ownerId }),
    isPrivate,
    hasPassword: isPrivate || isTrueOrOne(from.hasPassword),
  };
}

/** Returns each player's ready flag from a table record of the service. */
export function readyFlagsOf(
  record: UncheckedRecord,
  isReady: (flag: unknown) => boolean = isTrueOrOne,
): Record<string, boolean> {
  const flags: Record<string, boolean> = {};
  for (const entry of seatsOf(record).filter(isRecord)) {
    const id = idOf(seatedUser(entry) ?? {});
    if (id) flags[id] = isReady(entry.ready);
  }
  return flags;
}

/** Converts an entry of the service's notification list. */
export function mapNotice(record: UncheckedRecord): Notice {
  return {
    id: toStringOrDefault(record.id),
    title: toStringOrDefault(record.title),
    body: toStringOrDefault(record.body),
    ...(isNonNullish(record.createdAt) && { createdAt: String(record.createdAt) }),
    ...(isNonNullish(record.kind) && { kind: String(record.kind) }),
    read: [record.read, record.isRead, record.is_read].some(isTrueOrOne),
    refId: toStringOrDefault(record.refId),
    screen: toStringOrDefault(record.screen),
    actorName: toStringOrDefault(record.actorName),
    actorAvatar: toStringOrDefault(record.actorAvatar),
    imageUrl: toStringOrDefault(record.imageUrl),
  };
}
