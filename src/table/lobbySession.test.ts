/*
 * Pins down how chat and notices enter the lobby's feed, how long the app waits for a table to
 * reopen, and what a new lobby starts with. The merge tests chain their results, so the output of
 * one merge is the input of the next. Assertions with `toBe` check identity, because handing back
 * the very same list is what spares a re-render. The last two tests work on module-level state,
 * which outlives a single test.
 */
import type { TableChatMessage } from '../core/service/api';
import { expectReopen, reopenDone, reopenState } from '../core/store/tables/reopenWait';
import {
  appendFeed,
  feedId,
  type LobbyFeedItem,
  lobbyLive,
  mergeTableChat,
  resetLobbySession,
  useLobbySession,
} from './lobbySession';

/**
 * `mine` is absent unless a test passes it, and the merge then treats the message as possibly the
 * player's own.
 */
const messageOf = (id: string, text: string, more: Partial<TableChatMessage> = {}): TableChatMessage => ({
  id,
  userId: 'u1',
  name: 'Ayşe',
  text,
  ...more,
});
/**
 * The default text equals what the merge builds from `messageOf(id, 'selam')`, name and colon
 * included, so the two can match.
 */
const itemOf = (id: string, text = 'Ayşe: selam'): LobbyFeedItem => ({ id, text });

describe("merging the table's chat into the feed", () => {
  test("gives the player's messages their service ids in place, and each id to only one of two identical messages", () => {
    const feed = [itemOf('msg-1'), itemOf('join-2', 'Can oyuna katıldı'), itemOf('msg-3')];
    const first = mergeTableChat(feed, [messageOf('m7', 'selam', { mine: true })]);
    expect(first).toEqual([{ ...feed[0], serverId: 'm7' }, feed[1], feed[2]]);
    expect(mergeTableChat(first, [messageOf('m7', 'selam')])).toBe(first);
    // `msg-1` already has a service id and no longer takes part in the matching, so `m8` goes to
    // `msg-3`, at index 2.
    expect(mergeTableChat(first, [messageOf('m8', 'selam')])[2].serverId).toBe('m8');
  });

  test('adds the same text from another player with the same name as a separate message', () => {
    const merged = mergeTableChat([itemOf('msg-1')], [messageOf('m7', 'selam', { mine: false, avatarUrl: 'a.png' })]);
    const writer = { id: 'u1', name: 'Ayşe' };
    expect(merged).toEqual([
      itemOf('msg-1'),
      { id: 'm7', serverId: 'm7', avatarUrl: 'a.png', text: 'Ayşe: selam', writer },
    ]);
  });

  test('adds a message once even if a response lists it twice', () => {
    const twice = [messageOf('m7', 'selam', { mine: false }), messageOf('m7', 'selam', { mine: false })];
    expect(mergeTableChat([], twice)).toHaveLength(1);
    const own = [messageOf('m8', 'selam', { mine: true }), messageOf('m8', 'selam', { mine: true })];
    expect(mergeTableChat([itemOf('msg-1'), itemOf('msg-2')], own)).toEqual([
      { ...itemOf('msg-1'), serverId: 'm8' },
      itemOf('msg-2'),
    ]);
  });

  test('does not add a message whose service id is already the id of a feed item', () => {
    // This item has no `serverId`. Its `tc-` prefix alone makes the merge count its id as known.
    const feed = [itemOf('tc-9')];
    expect(mergeTableChat(feed, [messageOf('tc-9', 'selam')])).toBe(feed);
  });
});

test('keeps the last 30 items of the feed, and returns the same list if nothing is added', () => {
  const feed = Array.from({ length: 30 }, (_, index) => itemOf(`join-${index}`));
  expect(appendFeed(feed, [])).toBe(feed);
  // 31 items exceed the cap of 30, so `join-0` drops out.
  expect(appendFeed(feed, [itemOf('leave-1')]).map(({ id }) => id)).toEqual([
    ...feed.slice(1).map(({ id }) => id),
    'leave-1',
  ]);
  expect(feedId('msg')).not.toBe(feedId('msg'));
});

test('waits for a table to reopen until the deadline', () => {
  jest.useFakeTimers();
  expect(reopenState('t1')).toBeNull();
  expectReopen('t1', 100);
  jest.advanceTimersByTime(99);
  expect(reopenState('t1')).toBe('wait');
  jest.advanceTimersByTime(1);
  expect(reopenState('t1')).toBe('late');
  reopenDone('t1');
  expect(reopenState('t1')).toBeNull();
  jest.useRealTimers();
});

test('resets all state for a new lobby', () => {
  // Functions can't be cloned, so the stopwatch is replaced by its reading. The outbox is left out
  // because it is built for one table id. The copy must be deep: `seen` and `merged` are changed
  // in place below, which would alter a shallow snapshot too.
  const currentState = () => structuredClone({ ...lobbyLive, speech: null, sinceReturn: lobbyLive.sinceReturn() });
  resetLobbySession('t1');
  const initialState = currentState();
  Object.assign(lobbyLive, { pendingReady: true, pendingSeat: 2, skew: 9, entered: true, settingsSig: 'x' });
  lobbyLive.seen.add('u1');
  lobbyLive.merged.add('m1');
  useLobbySession.setState({ muted: true, botsMode: true, countdown: 3, feed: [itemOf('msg-1')] });
  resetLobbySession('t2');
  expect(currentState()).toEqual(initialState);
  expect(useLobbySession.getState()).toEqual({
    tableId: 't2',
    feed: [],
    startAtMs: null,
    countdown: null,
    botsMode: false,
    muted: false,
  });
});
