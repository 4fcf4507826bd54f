import { type Pictured, resolveAvatarUrl } from '../avatarAddress';
import { recordsOf } from '../lookup';
import type { Gender } from '../store/records';
import { apiRequest } from './http';

export type LeaguePeriod = 'week' | 'all';

/** A place on a league board. */
export interface LeagueEntry {
  /** Counted from 1. */
  pos: number;
  id: string;
  name: string;
  avatarUrl: string;
  gender?: Gender;
  rank: string;
  isVip: boolean;
  /** On the weekly board what was won since Monday, which can be less than nothing; else all league points. */
  points: number;
  /** All league points. */
  lp?: number;
  wins: number;
  games: number;
  isMe: boolean;
}

export interface LeagueView {
  items?: LeagueEntry[];
  /** The player's own place, wherever it is. */
  me?: LeagueEntry | null;
  /** What a match brings; a loss is below zero. */
  points?: { win: number; draw: number; lose: number };
  /** Seconds until the week starts anew. */
  resetsIn?: number | null;
}

/** Who looked at the player's profile. The service names them to members only. */
export interface ProfileViewer {
  id?: string | null;
  name?: string | null;
  age?: number | null;
  avatarUrl: string;
  gender: Gender;
  online: boolean;
  isVip: boolean;
  city?: string | null;
  /** Seconds since the last look. */
  ago?: number | null;
  /** How often. */
  views: number;
}

export interface ViewersReport {
  viewers?: ProfileViewer[];
  /** The player is a member and may know who it was. */
  isVip?: boolean;
  total?: number;
  /** How far back the list goes. */
  days?: number;
  today?: number;
}

/** A follower of the player, who can be asked to the table. */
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

/** Somebody who gave the same answer to the question of the day. */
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

/** The question of the day, and who answered it like the player. */
export interface SameAnswerEvent {
  enabled?: boolean;
  /** The question is open now. */
  active?: boolean;
  title?: string;
  /** Local time: "2025-03-07 21:30:00". */
  nextStart?: string;
  question?: { id: string; text: string; options: string[] } | null;
  /** The option that the player took. */
  myAnswer?: number | null;
  /** Answers for each option. */
  totals?: number[];
  participants?: number;
  isVip?: boolean;
  /** How many matches the player may still ask for today. */
  picks?: { used: number; max: number };
  same?: { count: number; preview: { avatarUrl: string; gender: Gender }[] };
  matches?: SameAnswerMatch[];
}

export interface EventAnswer {
  sameAnswer?: SameAnswerEvent;
}

const table = (tableId: string) => `/v1/tables/${encodeURIComponent(tableId)}`;
const post = <Answer>(path: string, body?: object) =>
  apiRequest<Answer>(path, { method: 'POST', ...(body && { body: JSON.stringify(body) }) });

/** Who has no photo has the same drawn face here as on their profile. */
const withFace = <One extends Pictured>(one: One): One => ({ ...one, avatarUrl: resolveAvatarUrl(one) });
const withFaces = <One extends Pictured>(list?: One[]) => recordsOf(list)?.map(withFace);

/** The league, visitors, invitations and the question of the day; all else between players is in `api`. */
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
    const list = await apiRequest<InvitableList>(`${table(tableId)}/invitable`);
    return { ...list, users: withFaces(list.users) };
  },
  invite: (tableId: string, userId: string) => post(`${table(tableId)}/invite`, { userId }),
  eventsToday: () => apiRequest<EventAnswer>('/v1/events/today'),
  answer: (questionId: string, option: number) => post<EventAnswer>('/v1/events/answer', { questionId, option }),
  /** Asks for one of those who gave the same answer. */
  pickMatch: () => post<EventAnswer & { match?: SameAnswerMatch }>('/v1/events/match'),
};
