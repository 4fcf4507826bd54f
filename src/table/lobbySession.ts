import { create } from 'zustand';
import { type AlertButton, AppAlert } from '../core/alert';
import type { Loose } from '../core/lookup';
import { arrivedLines, eachOnce } from '../core/ownLines';
import { api, type TableChatMessage } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { longAgo } from '../core/stopwatch';
import { Speech } from './speech';

/** One line of the lobby's feed: what somebody said, or what happened. */
export interface LobbyFeedItem {
  /** Begins with the kind of line, or is the id that the service gave a message. */
  id: string;
  avatarUrl?: string;
  text: string;
  /** The service's id of a message, once it has it. */
  serverId?: string;
  /** Who has said it, when it wasn't said on this phone. */
  writer?: { id: string; name: string };
}

export interface LobbySessionState {
  tableId: string | null;
  /** Oldest first. */
  feed: LobbyFeedItem[];
  /** When the match starts, on the service's clock. */
  startAtMs: number | null;
  /** Seconds until then. */
  countdown: number | null;
  /** The owner has asked for bots and the lobby waits for them. */
  botsMode: boolean;
  muted: boolean;
}

const emptySession = (tableId: string | null): LobbySessionState => ({
  tableId,
  feed: [],
  startAtMs: null,
  countdown: null,
  botsMode: false,
  muted: false,
});

/** What the lobby's screens show of the table where the player waits. */
export const useLobbySession = create<LobbySessionState>()(() => emptySession(null));

export const isCounting = ({ countdown }: LobbySessionState): boolean => countdown !== null;

/** Only what shows the seconds follows them: all else would be drawn anew each time. */
export const useSecondsLeft = (): number => useLobbySession(({ countdown }) => countdown ?? 0);

const startOfLive = (tableId = '') => ({
  speech: new Speech(tableId),
  /** The player's own ready flag and seat, asked for and not yet seen in an answer. */
  pendingReady: null as boolean | null,
  pendingSeat: null as number | null,
  /** Whether "ready" was said last, or the match begun, on this phone. Unknown until somebody does so. */
  isReadyHere: null as boolean | null,
  /** The service has said that the match, or its countdown, began on another phone of the player's. */
  isBegunElsewhere: false,
  /** Added to the phone's clock, it gives the service's. */
  skew: 0,
  clock: null as { lo: number; hi: number } | null,
  /** Whose coming has been announced. */
  seen: new Set<string>(),
  aloneWarned: false,
  closedHandled: false,
  /** How many polls in a row did not find the table. */
  miss: 0,
  /** The seat was lost and has been asked for again. */
  isReturning: false,
  /** How long it has been the player's again. */
  sinceReturn: longAgo,
  entered: false,
  lastCountdownSound: '',
  /** The table's settings as last seen or saved. */
  settingsSig: '',
  /** The messages that the feed has had. It forgets its oldest lines, the service sends them again at each poll. */
  merged: new Set<string>(),
  /** What the player has asked of the service here, and how much of it is still unanswered. */
  requests: { asked: 0, open: 0 },
  /** How many polls in a row have contradicted a choice of the player that the service had taken. */
  doubts: 0,
  /** Ends the lobby's dialogs with it. */
  end: new AbortController(),
});

/** What has to change without anything being drawn. */
export const lobbyLive = startOfLive();

/** Begins the lobby of a table, or none. */
export function resetLobbySession(tableId: string | null): void {
  lobbyLive.end.abort();
  Object.assign(lobbyLive, startOfLive(tableId ?? ''));
  useLobbySession.setState(emptySession(tableId), true);
}

/** A dialog of the lobby. It goes when the match begins, which would otherwise run unseen behind it. */
export function tellInLobby(title: string, message: string, buttons?: AlertButton[]): void {
  AppAlert.alert(title, message, buttons, { signal: lobbyLive.end.signal, replaces: true });
}

/** Sends a wish of the player's own. A poll that was sent before its answer came may still show the table without it. */
export async function askFor<Answer>(request: Promise<Answer>): Promise<Answer> {
  const { requests } = lobbyLive;
  requests.asked += 1;
  requests.open += 1;
  lobbyLive.doubts = 0;
  try {
    return await request;
  } finally {
    requests.open -= 1;
  }
}

/** A player who reads later that something failed may have it by then. */
const LOOK_MS = 2000;

/** The table after a request that may have worked without its answer. Empty after a refusal, or when nothing more is heard. */
export async function lookAfter(error: unknown, tableId: string): Promise<Loose> {
  const answer = refusalOf(error) ? null : await api.table(tableId, LOOK_MS).catch(() => null);
  return answer?.table ?? {};
}

/** Call it as a poll goes out; the result tells, once the answer is here, whether that knows all the player's wishes. */
export function notePoll(): () => boolean {
  const { open, asked } = lobbyLive.requests;
  return () => open === 0 && lobbyLive.requests.asked === asked;
}

export const FEED_CAP = 30;

let lastFeedNumber = 0;

export function feedId(kind: string): string {
  lastFeedNumber += 1;
  return `${kind}-${Date.now().toString(36)}-${lastFeedNumber}`;
}

/** The feed with more lines at its end. Without any it is the same list, so that nobody redraws it. */
export const appendFeed = (feed: LobbyFeedItem[], items: LobbyFeedItem[], cap = FEED_CAP): LobbyFeedItem[] =>
  items.length === 0 ? feed : [...feed, ...items].slice(-cap);

/**
 * The feed with the table's chat in it. A line that the player has written here gets the service's id where it stands.
 * The same list when there is nothing new.
 */
export function mergeTableChat(feed: LobbyFeedItem[], messages: TableChatMessage[], cap = FEED_CAP): LobbyFeedItem[] {
  const known = new Set(feed.map(({ id, serverId }) => serverId ?? (id.startsWith('tc-') ? id : '')));
  const fresh = eachOnce(messages).filter(({ id }) => !known.has(id));
  if (fresh.length === 0) return feed;

  const lineOf = ({ id, name, text }: TableChatMessage) => ({ id, text: `${name}: ${text}` });
  const waiting = feed.filter(({ serverId }) => !serverId);
  const arrived = arrivedLines(waiting, fresh.filter(({ mine = true }) => mine).map(lineOf));
  const confirmed = new Set(arrived.values());
  const others = fresh.filter(({ id }) => !confirmed.has(id));
  return [
    ...feed.map((item) => (arrived.has(item.id) ? { ...item, serverId: arrived.get(item.id) } : item)),
    ...others.map((message) => ({
      ...lineOf(message),
      ...(message.avatarUrl && { avatarUrl: message.avatarUrl }),
      serverId: message.id,
      writer: { id: message.userId, name: message.name },
    })),
  ].slice(-cap);
}
