import type { GameKey } from '../src/core/catalog';
import type { MatchProgress, MatchResult } from '../src/core/progression';
import type { NotifyPref, PrivacyPref } from '../src/core/store/prefsRecord';
import type { AuthProvider, Gender, TableMode } from '../src/core/store/records';
import type { BotSkill, TurnState } from '../src/games/engine';

/** A player's matches since a Monday. */
export interface Week {
  from: number;
  points: number;
  games: number;
  wins: number;
}

export interface Account extends Record<NotifyPref | PrivacyPref, boolean> {
  id: string;
  name: string;
  age: number;
  city: string;
  /** Empty until the player has chosen. */
  gender: Gender | '';
  bio: string;
  avatarUrl: string;
  photos: string[];
  /** Pictures that others don't see yet. */
  pending: { path: string; use: 'avatar' | 'photo'; until: number }[];
  /** Pictures that the player has sent. What nothing shows any more goes sooner or later, the others with the account. */
  uploads: string[];
  chips: number;
  /** Chips won at tables, in all. */
  earned: number;
  xp: number;
  leaguePoints: number;
  gamesPlayed: number;
  wins: number;
  week?: Week;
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
  /** When a player who gave a birth date under 18 may give another one. */
  underageUntil: number;
  termsVersion: string;

  following: string[];
  blocked: string[];
  /** Who looked at the profile, the last look first. */
  viewers: { id: string; at: number; views?: number }[];
  acceptsCalls: 'all' | 'following' | 'off';

  /** The day of the last reward as YYYY-MM-DD, and how many days in a row there were by then. */
  dailyOn: string;
  dailyStreak: number;
  /** The day on which the player was last told of a task that is done. */
  taskOn?: string;
  wheelOn: string;
  wheelIndex: number;
  purchases: number;
}

export interface Session {
  /** The phone's own name for itself. It tells a player's phones apart. */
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
  /** What the sender's phone called it before the service had it. */
  clientId?: string;
}

export interface Thread {
  id: string;
  /** Two player ids, or one player and the support desk. */
  members: [string, string];
  /** Replaced with each new one, never changed: the list has a file of its own. */
  messages: readonly Message[];
  updatedAt: number;
  /** By member: the time up to which everything has been read. */
  readAt: Record<string, number>;
  /** By member: the time up to which everything has been deleted for them. */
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
  /** Whose doing it tells of. */
  actorId?: string;
  actorName: string;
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

/** Never changed: each has a file of its own. */
export interface Report {
  from: string;
  about: string;
  category: string;
  context: string;
  note: string;
  ref: string;
  /** The last that the player had said there, what they drew, and who they seemed to be: all of it can be changed. */
  said?: string[];
  drawing?: unknown;
  tableName?: string;
  name?: string;
  city?: string;
  bio?: string;
  avatarUrl?: string;
  photos?: string[];
  at: number;
}

export interface Bot {
  id: string;
  name: string;
  gender: Gender;
  age: number;
  city: string;
  avatarUrl: string;
  level: number;
  skill: BotSkill;
}

/** On which of a player's phones something was done, and when. */
export interface Use {
  phone: string;
  usedAt: number;
}

/** With its player's last use of it. A match that the service doesn't play is on that phone alone. */
export interface Seat extends Partial<Use> {
  /** From 0; the order of the seats is the order of play. */
  seat: number;
  playerId: string;
  ready: boolean;
  readySince?: number;
  /** The player at this seat is no account but one of the service's stand-ins. */
  bot?: Bot;
}

export interface TableLine {
  id: string;
  userId: string;
  name: string;
  avatarUrl: string;
  text: string;
  /** Said before the table's newest match began: that one leaves it out. */
  beforeMatch?: boolean;
}

/** What a settled match brought one player. */
export interface MatchReport {
  ok: boolean;
  chips: number;
  progress: MatchProgress | null;
  table: { stake: number; pot: number; payout: number; extra: number };
}

/** A game of turns has the fields of a turn, a game of phases the end of its phase. */
export type HostedState = TurnState & { deadline?: number };

/** A match that the service runs. */
export interface HostedMatch {
  state: HostedState;
  options: Record<string, number>;
  /** By seat of the match. A seat given up goes on under the id of its bot. */
  playerIds: string[];
  afk: boolean[];
  /** When the turn or the pause between rounds ends; phase games keep it in their own record. */
  deadline: number;
  /** How long a game of phases has stood still because the service did. */
  stoodMs?: number;
  /** It is over and paid out; the table plays its last scene. */
  settled: boolean;
}

/** One start of a table: how much everybody has put in, and what there is to win. */
export interface Play {
  /** The announced end of its countdown. Phones know it before they deal, so it is also what the match is called. */
  startedAt: number;
  stake: number;
  /** Where phones report their results, what is left of it. */
  pot: number;
  seats: number;
  /** Who has seen the match on a phone. */
  begun?: string[];
  /** The service runs the match; otherwise the phones do and report their results. */
  hosted: boolean;
}

export interface Table {
  id: string;
  gameType: GameKey;
  options: Record<string, number>;
  name: string;
  city: string;
  rankTier: string;
  mode: TableMode;
  stake: number;
  rounds: number;
  seatTotal: number;
  ownerId: string;
  isPrivate: boolean;
  passwordHash: string;
  seats: Seat[];
  /** On which phone players have got up, by player id. Their other phones must not sit them down again. */
  leftOn?: Record<string, string>;
  /** When the announced start comes; 0 without one. */
  startsAt: number;
  chat: TableLine[];
  /** Who may sit down without the password. */
  invited: string[];
  /** Who was called and has not come yet. */
  awaited?: string[];
  play: Play | null;
  /** All its players still read how their last match there ended: nobody else can sit down until one of them is back. */
  atResults?: boolean;
  /** The running match, or the last one as long as its table stands. */
  match: HostedMatch | null;
  /** Results of the last start that were played on a phone, by player id. */
  reports: Record<string, MatchReport>;
  createdAt: number;
}

/** What a phone tells of a match that it has played by itself. */
export interface PhoneResult {
  outcome: MatchResult;
  /** The phone's own name for this match; empty when it has none. */
  matchId: string;
  /** What the service has called it when it began, if the phone has heard that. */
  playId?: number;
}

/** The end of a player's last match on the service, for a phone that was away when it came. */
export interface LastWord {
  tableId: string;
  at: number;
  /** The table as it stood at the end. */
  view?: object;
  messages: object[];
  /** A phone has heard it and closed its table then. */
  isSeen?: boolean;
}

/** The answers to the question of one day, and who was shown to whom, by player id. */
export interface DayAnswers {
  day: string;
  options: Map<string, number>;
  matches: Map<string, string[]>;
}

/** Everything that outlives a restart. */
export interface State {
  accounts: Map<string, Account>;
  sessions: Map<string, Session>;
  tables: Map<string, Table>;
  /** By player id. */
  lastWords: Map<string, LastWord>;
  /** By player id: the last match that was played on a phone, and what it brought. */
  lastResults: Map<string, { matchId: string; report: MatchReport }>;
  threads: Map<string, Thread>;
  notices: Map<string, NoticeRecord[]>;
  tickets: Ticket[];
  reports: Report[];
  /** Installations that may not sign in before a time, since someone under age used them. */
  lockedDevices: Map<string, number>;
  /** Hash of a purchase token to the player who was credited for it. */
  receipts: Map<string, string>;
  dayAnswers: DayAnswers;
  lastClick: { round: number; holderId: string; lastWinnerId: string };
}

export const freshState = (): State => ({
  accounts: new Map(),
  sessions: new Map(),
  tables: new Map(),
  lastWords: new Map(),
  lastResults: new Map(),
  threads: new Map(),
  notices: new Map(),
  tickets: [],
  reports: [],
  lockedDevices: new Map(),
  receipts: new Map(),
  dayAnswers: { day: '', options: new Map(), matches: new Map() },
  lastClick: { round: 0, holderId: '', lastWinnerId: '' },
});
