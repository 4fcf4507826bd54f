import { create } from 'zustand';
import { type AlertButton, AppAlert } from '../core/alert';
import { serviceIdsOfLocalMessages, uniqueMessages } from '../core/localMessages';
import type { UncheckedRecord } from '../core/lookup';
import { api, type TableChatMessage } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { unstartedStopwatch } from '../core/stopwatch';
import { TableChatOutbox } from './tableChatOutbox';

/** An item of the lobby's feed: a chat message or a notice. */
export interface LobbyFeedItem {
  /**
   * Starts with the kind of item, such as "join". Messages that the feed got from the table's chat have the service's
   * id instead.
   */
  id: string;
  avatarUrl?: string;
  text: string;
  /**
   * The service's id of a message. Undefined for notices, and for the player's own messages until the table's chat
   * shows them.
   */
  serverId?: string;
  /** The author of a message that the feed got from the table's chat. */
  writer?: { id: string; name: string };
}

export interface LobbySessionState {
  tableId: string | null;
  /** Oldest first. */
  feed: LobbyFeedItem[];
  /** When the match starts, on the service's clock. Null while this phone expects no start. */
  startAtMs: number | null;
  /** Seconds until the match starts. */
  countdown: number | null;
  /** Whether the owner has requested the start on this phone. Bots then fill the free seats, except in voice games. */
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

/** State of the current lobby that components can subscribe to. */
export const useLobbySession = create<LobbySessionState>()(() => emptySession(null));

export const isCountdownRunning = ({ countdown }: LobbySessionState): boolean => countdown !== null;

/**
 * Returns the seconds until the match starts, or 0 if there is no countdown. Use this hook only in components that show
 * them, because it re-renders the component every second.
 */
export const useSecondsToStart = (): number => useLobbySession(({ countdown }) => countdown ?? 0);

const initialLive = (tableId = '') => ({
  speech: new TableChatOutbox(tableId),
  /**
   * The ready flag and seat that the player has requested. Null again once a poll shows them, the request fails, or too
   * many polls contradict them.
   */
  pendingReady: null as boolean | null,
  pendingSeat: null as number | null,
  /**
   * Set to true when the player gets ready, or requests the start, on this phone. Polls set it to false if they show
   * that the player isn't ready, or that the match begins on another of the player's phones. Null before that.
   */
  isReadyHere: null as boolean | null,
  /** Whether the service reports that the match, or its countdown, began on another of the player's phones. */
  isBegunElsewhere: false,
  /** Milliseconds to add to the phone's clock to get the service's. */
  skew: 0,
  clock: null as { lo: number; hi: number } | null,
  /** Ids of the players whose arrival has been announced. */
  seen: new Set<string>(),
  aloneWarned: false,
  closedHandled: false,
  /**
   * Counts the polls which suggest that the table, or the player's seat, is gone for good. 0 again once the player has
   * the seat back.
   */
  miss: 0,
  /** Whether the player has rejoined after losing the seat, but no poll has shown them in a seat yet. */
  isReturning: false,
  /** Returns the milliseconds since the player got a lost seat back, or infinity if that hasn't happened. */
  sinceReturn: unstartedStopwatch,
  entered: false,
  lastCountdownSound: '',
  /** The table's settings as last received or saved. */
  settingsSig: '',
  /**
   * Ids of the messages already added to the feed. The feed alone can't tell which messages are new: it drops its
   * oldest items, but the next polls return them again.
   */
  merged: new Set<string>(),
  /** How many requests `trackLobbyRequest` has counted, and how many of them are still in flight. */
  requests: { asked: 0, open: 0 },
  /** Number of polls in a row that contradicted `pendingReady` or `pendingSeat` after the request for it had ended. */
  doubts: 0,
  /** Closes the lobby's dialogs when the lobby ends. */
  end: new AbortController(),
});

/** Lobby state that changes without a re-render. */
export const lobbyLive = initialLive();

/** Resets the lobby state of this file, for a new table or for none. */
export function resetLobbySession(tableId: string | null): void {
  lobbyLive.end.abort();
  Object.assign(lobbyLive, initialLive(tableId ?? ''));
  useLobbySession.setState(emptySession(tableId), true);
}

/** Shows a dialog that closes when the lobby ends. Otherwise it could cover the match that follows. */
export function alertInLobby(title: string, message: string, buttons?: AlertButton[]): void {
  AppAlert.alert(title, message, buttons, { signal: lobbyLive.end.signal, replaces: true });
}

/**
 * Waits for the response to a change that the player has requested, and counts the request as in flight until then.
 * `noLobbyChangeSinceGuard` needs this count, because a poll sent before the response may still show the table without
 * the change.
 */
export async function trackLobbyRequest<Answer>(request: Promise<Answer>): Promise<Answer> {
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

/**
 * Timeout in milliseconds for `refetchTableAfterFailure`. After a failed request, the app calls that function before it
 * shows an error message. If the message came much later, it might be wrong, because the player might have succeeded
 * with another try by then.
 */
const TIMEOUT_MS = 2000;

/**
 * Loads the table after a failed request, because the change may have worked and only the response was lost. Returns an
 * empty record if the service refused the request, or if the table can't be loaded either.
 */
export async function refetchTableAfterFailure(error: unknown, tableId: string): Promise<UncheckedRecord> {
  const answer = refusalOf(error) ? null : await api.table(tableId, TIMEOUT_MS).catch(() => null);
  return answer?.table ?? {};
}

/**
 * Call this before sending a poll. The returned function returns false if a request tracked by `trackLobbyRequest` was
 * in flight at this call, or has been sent since. The poll's response may then lack the change that was requested.
 */
export function noLobbyChangeSinceGuard(): () => boolean {
  const { open, asked } = lobbyLive.requests;
  return () => open === 0 && lobbyLive.requests.asked === asked;
}

export const FEED_CAP = 30;

let lastFeedNumber = 0;

export function feedId(kind: string): string {
  lastFeedNumber += 1;
  return `${kind}-${Date.now().toString(36)}-${lastFeedNumber}`;
}

/**
 * Appends items to the feed, and drops the oldest ones if there are more than `cap`. Returns the same list if there is
 * nothing to append, to avoid a re-render.
 */
export const appendFeed = (feed: LobbyFeedItem[], items: LobbyFeedItem[], cap = FEED_CAP): LobbyFeedItem[] =>
  items.length === 0 ? feed : [...feed, ...items].slice(-cap);

/**
 * Merges the table's chat into the feed. A message that the player has just sent from this lobby keeps its place in the
 * feed and gets the service's id. Returns the same list if no message is new.
 */
export function mergeTableChat(feed: LobbyFeedItem[], messages: TableChatMessage[], cap = FEED_CAP): LobbyFeedItem[] {
  const knownIds = new Set(feed.map(({ id, serverId }) => serverId ?? (id.startsWith('tc-') ? id : '')));
  const newMessages = uniqueMessages(messages).filter(({ id }) => !knownIds.has(id));
  if (newMessages.length === 0) return feed;

  const itemOf = ({ id, name, text }: TableChatMessage) => ({ id, text: `${name}: ${text}` });
  const unconfirmed = feed.filter(({ serverId }) => !serverId);
  const serverIds = serviceIdsOfLocalMessages(unconfirmed, newMessages.filter(({ mine = true }) => mine).map(itemOf));
  const confirmedIds = new Set(serverIds.values());
  const others = newMessages.filter(({ id }) => !confirmedIds.has(id));
  return [
    ...feed.map((item) => (serverIds.has(item.id) ? { ...item, serverId: serverIds.get(item.id) } : item)),
    ...others.map((message) => ({
      ...itemOf(message),
      ...(message.avatarUrl && { avatarUrl: message.avatarUrl }),
      serverId: message.id,
      writer: { id: message.userId, name: message.name },
    })),
  ].slice(-cap);
}
