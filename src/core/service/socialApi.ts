import { type AvatarOwner, resolveAvatarUrl } from '../avatarAddress';
import { parseRecords } from '../lookup';
import type { Gender } from '../store/records';
import { apiRequest } from './http';

export type LeaguePeriod = 'week' | 'all';

/** An entry of a league board. */
export interface LeagueEntry {
  /** Counted from 1. */
  pos: number;
  id: string;
  name: string;
  avatarUrl: string;
  gender?: Gender;
  rank: string;
  isVip: boolean;
  /** The weekly board counts only the points since Monday, so this may be negative. The other board counts all. */
  points: number;
  /** All league points. */
  lp?: number;
  wins: number;
  games: number;
  isMe: boolean;
}

export interface LeagueView {
  items?: LeagueEntry[];
  /** The player's own entry, even if it isn't in `items`. */
  me?: LeagueEntry | null;
  /** League points for each result; negative for a loss. */
  points?: { win: number; draw: number; lose: number };
  /** Seconds until the next week begins. */
  resetsIn?: number | null;
}

/** A player who viewed this player's profile. The service names viewers only to VIP members. */
export interface ProfileViewer {
  id?: string | null;
  name?: string | null;
  age?: number | null;
  avatarUrl: string;
  gender: Gender;
  online: boolean;
  isVip: boolean;
  city?: string | null;
  /** Seconds since the last view. */
  ago?: number | null;
  /** How often they have viewed the profile. */
  views: number;
}

export interface ViewersReport {
  viewers?: ProfileViewer[];
  /** The player is a VIP member and may see who the viewers are. */
  isVip?: boolean;
  total?: number;
  /** Maximum age of the listed views, in days. */
  days?: number;
  today?: number;
}

/** A follower, as shown to a player who is inviting people to their table. */
export interface InvitableUser {
  id: string;
  name: string;
  age?: number | null;
  avatarUrl: string;
  gender: Gender;
  online: boolean;
  city: string;
  invited: boolean;
}

export interface InvitableList {
  users?: InvitableUser[];
}

/** A player who gave the same answer to the question of the day. */
export interface SameAnswerMatch {
  id: string;
  name: string;
  age?: number | null;
  city?: string;
  gender: Gender;
  avatarUrl: string;
  online: boolean;
  isVip: boolean;
}

/** The question of the day, the answers so far, and the players that this player was matched with. */
export interface SameAnswerEvent {
  enabled?: boolean;
  /** The question is open. */
  active?: boolean;
  title?: string;
  /** In the service's time zone, such as "2025-03-07 21:30:00". */
  nextStart?: string;
  question?: { id: string; text: string; options: string[] } | null;
  /** Index of the option that the player chose. */
  myAnswer?: number | null;
  /** Number of answers for each option. */
  totals?: number[];
  participants?: number;
  isVip?: boolean;
  /** Number of matches that the player has requested today, and the limit. */
  picks?: { used: number; max: number };
  same?: { count: number; preview: { avatarUrl: string; gender: Gender }[] };
  matches?: SameAnswerMatch[];
}

export interface DailyQuestionEvents {
  sameAnswer?: SameAnswerEvent;
}

const tablePath = (tableId: string) => `/v1/tables/${encodeURIComponent(tableId)}`;
const post = <Answer>(path: string, body?: object) =>
  apiRequest<Answer>(path, { method: 'POST', ...(body && { body: JSON.stringify(body) }) });

/**
 * Gives players without a photo a drawn face. If the response contains their id, it is the same one as on their
 * profile.
 */
const withFace = <One extends AvatarOwner>(player: One): One => ({ ...player, avatarUrl: resolveAvatarUrl(player) });
const withFaces = <One extends AvatarOwner>(list?: One[]) => parseRecords(list)?.map(withFace);

/** Operations for the league, profile viewers, invitations and the question of the day. */
export const socialApi = {
  async league(period: LeaguePeriod): Promise<LeagueView> {
    const view = await apiRequest<LeagueView>(`/v1/league?period=${period}`);
    return { ...view, items: withFaces(view.items), me: view.me && withFace(view.me) };
  },
  async viewers(): Promise<ViewersReport> {
    const report = await apiRequest<ViewersReport>('/v1/me/viewers');
    return { ...report, viewers: withFaces(report.viewers) };
  },
  async invitable(tableId: string): Promise<InvitableList> {
    const list = await apiRequest<InvitableList>(`${tablePath(tableId)}/invitable`);
    return { ...list, users: withFaces(list.users) };
  },
  invite: (tableId: string, userId: string) => post(`${tablePath(tableId)}/invite`, { userId }),
  eventsToday: () => apiRequest<DailyQuestionEvents>('/v1/events/today'),
  answer: (questionId: string, option: number) =>
    post<DailyQuestionEvents>('/v1/events/answer', { questionId, option }),
  /** Matches the player with somebody who gave the same answer. */
  pickMatch: () => post<DailyQuestionEvents & { match?: SameAnswerMatch }>('/v1/events/match'),
};
