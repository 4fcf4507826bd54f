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

const said = (id: string, text: string, more: Partial<TableChatMessage> = {}): TableChatMessage => ({
  id,
  userId: 'u1',
  name: 'Ayşe',
  text,
  ...more,
});
const mine = (id: string, text = 'Ayşe: selam'): LobbyFeedItem => ({ id, text });

describe('the chat of the table joins the feed', () => {
  test('an own line is confirmed where it stands, each copy by one message', () => {
    const feed = [mine('msg-1'), mine('join-2', 'Can oyuna katıldı'), mine('msg-3')];
    const first = mergeTableChat(feed, [said('m7', 'selam', { mine: true })]);
    expect(first).toEqual([{ ...feed[0], serverId: 'm7' }, feed[1], feed[2]]);
    expect(mergeTableChat(first, [said('m7', 'selam')])).toBe(first);
    expect(mergeTableChat(first, [said('m8', 'selam')])[2].serverId).toBe('m8');
  });

  test('the same words of somebody with the same name are a line of their own', () => {
    const merged = mergeTableChat([mine('msg-1')], [said('m7', 'selam', { mine: false, avatarUrl: 'a.png' })]);
    const writer = { id: 'u1', name: 'Ayşe' };
    expect(merged).toEqual([
      mine('msg-1'),
      { id: 'm7', serverId: 'm7', avatarUrl: 'a.png', text: 'Ayşe: selam', writer },
    ]);
  });

  test('a message that one answer lists twice is one line', () => {
    const twice = [said('m7', 'selam', { mine: false }), said('m7', 'selam', { mine: false })];
    expect(mergeTableChat([], twice)).toHaveLength(1);
    const own = [said('m8', 'selam', { mine: true }), said('m8', 'selam', { mine: true })];
    expect(mergeTableChat([mine('msg-1'), mine('msg-2')], own)).toEqual([
      { ...mine('msg-1'), serverId: 'm8' },
      mine('msg-2'),
    ]);
  });

  test('a line that the service has named is known by its id', () => {
    const feed = [mine('tc-9')];
    expect(mergeTableChat(feed, [said('tc-9', 'selam')])).toBe(feed);
  });
});

test('the feed keeps its last lines and stays the same list without news', () => {
  const feed = Array.from({ length: 30 }, (_, place) => mine(`join-${place}`));
  expect(appendFeed(feed, [])).toBe(feed);
  expect(appendFeed(feed, [mine('leave-1')]).map(({ id }) => id)).toEqual([
    ...feed.slice(1).map(({ id }) => id),
    'leave-1',
  ]);
  expect(feedId('msg')).not.toBe(feedId('msg'));
});

test('a table is waited for until the very last moment', () => {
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

test('a new lobby knows nothing of the last one', () => {
  const told = () => structuredClone({ ...lobbyLive, speech: null, sinceReturn: lobbyLive.sinceReturn() });
  resetLobbySession('t1');
  const fresh = told();
  Object.assign(lobbyLive, { pendingReady: true, pendingSeat: 2, skew: 9, entered: true, settingsSig: 'x' });
  lobbyLive.seen.add('u1');
  lobbyLive.merged.add('m1');
  useLobbySession.setState({ muted: true, botsMode: true, countdown: 3, feed: [mine('msg-1')] });
  resetLobbySession('t2');
  expect(told()).toEqual(fresh);
  expect(useLobbySession.getState()).toEqual({
    tableId: 't2',
    feed: [],
    startAtMs: null,
    countdown: null,
    botsMode: false,
    muted: false,
  });
});
