import type { GameKey } from '../src/core/catalog';
import type { EarnedProgress, MatchResult } from '../src/core/progression';
import type { NotifyPref, PrivacyPref } from '../src/core/store/prefsRecord';
import type { Gender, SignInMethod, TableMode } from '../src/core/store/records';
import type { BotSkill, TurnBasedMatchState } from '../src/games/engine';

/** A player's results since a Monday. */
export interface WeekResults {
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
  /** New profile photos and gallery pictures that others don't see as such until they're approved. */
  pending: { path: string; use: 'avatar' | 'photo'; until: number }[];
  /**
   * Pictures that the player has uploaded. The service deletes those that nothing uses any more, and the others with
   * the account. Reported ones stay until the report expires.
   */
  uploads: string[];
  chips: number;
  /** Total chips won at tables. */
  earned: number;
  xp: number;
  leaguePoints: number;
  gamesPlayed: number;
  wins: number;
  week: WeekResults;
  vipUntil: number;
  popular: boolean;
  createdAt: number;
  seenAt: number;
  /** Whether the service controls this player. */
  resident: boolean;
  /** Extra followers that a resident starts with. */
  fans: number;

  provider: SignInMethod;
  google: string;
  facebook: string;
  guestKeyHash: string;
  barred: boolean;
  deleted: boolean;

  birthDate: string;
  /** When a player who entered a birth date under 18 can enter another one. */
  underageUntil: number;
  termsVersion: string;

  following: string[];
  blocked: string[];
  /** Players who viewed the profile, latest first. */
  viewers: { id: string; at: number; views?: number }[];
  acceptsCalls: 'all' | 'following' | 'off';

  /** Date of the last daily reward (YYYY-MM-DD), and which day of the list of rewards it was for, counted from 1. */
  dailyOn: string;
  dailyStreak: number;
  /** Date on which the player last completed the daily task that the service tracks. */
  taskOn: string;
  wheelOn: string;
  wheelIndex: number;
  purchases: number;
}

export interface Session {
  /** Id of the phone. It tells a player's phones apart. */
  id: string;
  playerId: string;
  accessHash: string;
  accessUntil: number;
  refreshHash: string;
  /**
   * Hash of the previous refresh token. That token stays valid until the new ones are first used, because the response
   * with them may be lost.
   */
  formerRefreshHash: string;
  usedAt: number;
}

export interface Message {
  id: string;
  from: string;
  text: string;
  type: 'text' | 'image' | 'gift' | 'system';
  at: number;
  /** Id that the sender's phone gave the message before sending it. */
  clientId?: string;
}

export interface Thread {
  id: string;
  /** The ids of a player and of another player, a bot or the support desk. */
  members: [string, string];
  /**
   * Never mutated, but replaced with each new message. The store writes the list to its own file, and doesn't notice
   * changes within it.
   */
  messages: readonly Message[];
  updatedAt: number;
  /** By member: time up to which they have read everything. */
  readAt: Record<string, number>;
  /** By member: time up to which they have deleted everything. */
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
  /** Id of the player whose action the notice reports. */
  actorId?: string;
  actorName: string;
  imageUrl: string;
}

export interface SupportTicketRecord {
  id: string;
  playerId: string;
  title: string;
  category: string;
  urgency: string;
  body: string;
  status: 'open' | 'answered';
  createdAt: string;
}

/** Never mutated. The store writes each report to its own file, and doesn't notice changes within it. */
export interface PlayerReport {
  from: string;
  about: string;
  category: string;
  context: string;
  note: string;
  ref: string;
  /**
   * The reported player's latest messages, and the reported one. Like the drawing and the profile below, they are
   * copies, because the originals may be changed or deleted.
   */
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

/** The phone on which a player did something, and when. */
export interface SeatUse {
  phone: string;
  usedAt: number;
}

/**
 * `phone` and `usedAt` say where and when the player last used the seat. If the service doesn't run the match, the
 * match exists only on that phone.
 */
export interface Seat extends Partial<SeatUse> {
  /** Number of the seat, counted from 0 around the table. */
  seat: number;
  playerId: string;
  ready: boolean;
  readySince?: number;
  /** Set if a bot has the seat. Bots have no account. */
  bot?: Bot;
}

export interface TableMessage {
  id: string;
  userId: string;
  name: string;
  avatarUrl: string;
  text: string;
  /** Whether it was sent before the table's latest match began. The chat of that match leaves it out. */
  beforeMatch?: boolean;
}

/** One player's result of a settled match. */
export interface SettledMatchResult {
  ok: boolean;
  chips: number;
  progress: EarnedProgress | null;
  table: { stake: number; pot: number; payout: number; extra: number };
}

/** Turn-based games use the fields of `TurnBasedMatchState`, and phase-based games have a `deadline`. */
export type HostedState = TurnBasedMatchState & { deadline?: number };

/** A match that the service runs. */
export interface HostedMatch {
  state: HostedState;
  options: Record<string, number>;
  /** By seat. If a bot takes over a seat, its id replaces the player's. */
  playerIds: string[];
  afk: boolean[];
  /** End of the turn or of the pause between rounds. Phase-based games keep theirs in `state`. */
  deadline: number;
  /** Milliseconds by which a phase-based match's clock was set back because the service was down. */
  stoodMs?: number;
  /** Whether the match is over and paid out. Its players may still see the last scene. */
  settled: boolean;
}

/** One match at a table, with its stakes. */
export interface StakedMatch {
  /** The match's id. Normally, this is the announced end of the countdown. */
  startedAt: number;
  stake: number;
  /** The stakes that the match can pay out. When a phone reports a result, its payout is subtracted. */
  pot: number;
  seats: number;
  /** Ids of players who have seen the match on a phone. */
  begun?: string[];
  /** Whether the service runs the match. Otherwise phones do, and report their results. */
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
  /**
   * By player id: the phone on which the player left the table. Their other phones mustn't take the seat back
   * automatically.
   */
  leftOn?: Record<string, string>;
  /** End of the running countdown; 0 if there is none. */
  startsAt: number;
  chat: TableMessage[];
  /** Ids of players who can sit down without the password. */
  invited: string[];
  /** Ids of players whom a person at the table has invited, and who haven't sat down yet. */
  awaited?: string[];
  play: StakedMatch | null;
  /**
   * Whether the last match here is over, but none of its players is back in the lobby yet. Until then, nobody else can
   * sit down.
   */
  atResults?: boolean;
  /** The match that the service runs here, or the last one if it hasn't been deleted yet. */
  match: HostedMatch | null;
  /** Results that phones have reported for the latest match, by player id. */
  reports: Record<string, SettledMatchResult>;
  createdAt: number;
}

/** A phone's report about a match that it ran itself. */
export interface ReportedMatchResult {
  outcome: MatchResult;
  /** The phone's own id for the match; empty if it has none. */
  matchId: string;
  /** The service's id for the match, if the phone knows it. */
  playId?: number;
}

/**
 * The end of a player's last match on the service. Phones that weren't connected at the time can still get it later.
 */
export interface MissedMatchEnd {
  tableId: string;
  at: number;
  /** The table as it was at the end. */
  view?: object;
  messages: object[];
  /** Whether a phone has received these messages and its connection was then closed properly. */
  isSeen?: boolean;
}

/** By player id: the player's answer to the question of this day, and the players who were picked for them. */
export interface DailyQuestionAnswers {
  day: string;
  options: Map<string, number>;
  matches: Map<string, string[]>;
}

/** Everything that survives a restart, except for uploaded pictures. */
export interface ServiceState {
  accounts: Map<string, Account>;
  sessions: Map<string, Session>;
  tables: Map<string, Table>;
  /** By player id. */
  lastWords: Map<string, MissedMatchEnd>;
  /** By player id: the last match played on a phone, and its result. */
  lastResults: Map<string, { matchId: string; report: SettledMatchResult }>;
  threads: Map<string, Thread>;
  notices: Map<string, NoticeRecord[]>;
  tickets: SupportTicketRecord[];
  reports: PlayerReport[];
  /**
   * By device id: when the phone's lock ends. After somebody has entered a birth date under 18, nobody can enter
   * another one on that phone until then.
   */
  lockedDevices: Map<string, number>;
  /** Player who was credited for a purchase, by hash of the purchase token. */
  receipts: Map<string, string>;
  dayAnswers: DailyQuestionAnswers;
  lastClick: { round: number; holderId: string; lastWinnerId: string };
}

export const freshState = (): ServiceState => ({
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
