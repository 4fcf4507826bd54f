/*
 * Checks how lists from the service are merged with what the phone already knows, for chats and
 * for notices. The first tests call `mergeThreads` directly, and the others go through the store.
 * A response receiver is created when the request starts and called when the response arrives.
 * Creating one, changing the store and only then calling it therefore imitates a late response
 * without any real delay.
 */
import { fakeSignIn } from '../../service/fakePlayer';
import { installFakeService } from '../../service/fakeService';
import { useAppStore } from '../../store';
import { clearNotices, markAllNoticesRead, markNoticeRead, noticesResponseReceiver } from '../noticeList';
import type { ChatThread } from '../records';
import { sameData } from '../sameData';
import { chatsResponseReceiver, deleteChat, mergeThreads, refreshChats } from './chatList';

jest.mock('../../../platform/secretStore');

/**
 * Lets `mergeThreads` build the chat from a listed one, so that it has the same fields as chats in
 * the app. `more` then overrides some of them.
 */
const thread = (id: string, peer: string, more: Partial<ChatThread> = {}): ChatThread => ({
  ...mergeThreads([{ id, user: { id: peer }, updatedAt: '2026-01-01' }], [])[0],
  ...more,
});

test('keeps loaded messages, and keeps local chats until the service lists one with the same player', () => {
  const messages = [{ id: '1', senderId: 'x', text: 'selam', createdAt: '', type: 'text' as const, read: true }];
  const current = [
    thread('th-new', 'new', { keepLocal: true }),
    thread('th-known', 'known', { keepLocal: true }),
    thread('th-blocked', 'blocked', { keepLocal: true }),
    thread('c:1', 'x', { messages }),
    thread('c:9', 'gone'),
  ];
  const listed = [
    { id: 'c:1', user: { id: 'x' }, updatedAt: '2026-01-01' },
    { id: 'c:2', user: { id: 'known' } },
    { id: 'c:3', user: { id: 'blocked' } },
  ];
  // `th-new` stays because the service lists no chat with that player. `th-known` gives way to
  // `c:2`. The blocked player loses both the local chat and the listed `c:3`. `c:9` goes because
  // it is neither listed nor marked with `keepLocal`.
  const merged = mergeThreads(listed, current, new Set(['blocked']));
  expect(merged.map(({ id }) => id)).toEqual(['th-new', 'c:1', 'c:2']);
  expect(merged[1].messages).toBe(messages);
});

test('returns an equal list if a poll brings nothing new', () => {
  const current = [thread('c:1', 'x')];
  const again = mergeThreads([{ id: 'c:1', user: { id: 'x' }, updatedAt: '2026-01-01' }], current);
  expect(sameData(again, current)).toBe(true);
});

const state = () => useAppStore.getState();
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const newChat = { id: 'c:1', user: { id: 'x' }, lastMessage: 'orada mısın?', unread: 1, updatedAt: '2026-01-02' };
const ownMessage = (id: string, text: string) =>
  ({ id, senderId: 'me', text, createdAt: '', type: 'text', read: false }) as const;

test('sets `hasChats` and `hasNotices` once the service has sent the lists, and resets them at sign-out', () => {
  fakeSignIn({ id: 'u1' });
  // An empty list counts as well: the flag tells that the list has arrived, not that it contains
  // anything.
  chatsResponseReceiver(useAppStore)([]);
  noticesResponseReceiver(useAppStore)([]);
  expect(state()).toMatchObject({ hasChats: true, hasNotices: true });
  state().logout();
  expect(state()).toMatchObject({ hasChats: false, hasNotices: false });
});

test('keeps all other chats the same objects when one gets a new message', () => {
  fakeSignIn({ id: 'u1' });
  const other = { id: 'c:2', user: { id: 'y' }, updatedAt: '2026-01-01' };
  const [, before] = chatsResponseReceiver(useAppStore)([{ ...newChat, lastMessage: 'selam' }, other])!;
  // Only `c:1` differs from the first response. `after === before` compares identity, not content,
  // so even an equal copy of the other chat would fail.
  const [changed, after] = chatsResponseReceiver(useAppStore)([newChat, other])!;
  expect([changed.lastMessage, after === before]).toEqual([newChat.lastMessage, true]);
});

describe('a late response', () => {
  beforeEach(() => {
    fakeSignIn({ id: 'u1' });
    useAppStore.setState({ threads: [thread('c:1', 'x', { lastMessage: 'selam', unread: 1 }), thread('c:2', 'y')] });
  });

  test('keeps what was read and written since the request, but updates other chats', () => {
    const receiveChats = chatsResponseReceiver(useAppStore);
    // This is the very message that the late response reports as unread. As the phone already has
    // it, followed by an answer, the response brings nothing new for this chat. `c:2` hasn't
    // changed since the request, so it takes the new text and count.
    const read = { ...ownMessage('1', newChat.lastMessage), senderId: 'x' };
    const messages = [read, ownMessage('msg-1', 'geldim')];
    const written = { messages, lastMessage: 'geldim', lastMine: true, unread: 0 };
    useAppStore.setState(({ threads }) => ({ threads: [{ ...threads[0], ...written }, threads[1]] }));
    receiveChats([newChat, { id: 'c:2', user: { id: 'y' }, lastMessage: 'hey', unread: 2 }]);
    expect(state().threads).toMatchObject([written, { lastMessage: 'hey', unread: 2 }]);
  });

  test("shows a reply as unread if the player has written since the request, but hasn't read the reply", () => {
    useAppStore.setState({ threads: [thread('c:1', 'x')] });
    const receiveChats = chatsResponseReceiver(useAppStore);
    // Unlike in the test above, the phone doesn't have the message from the response, so it must
    // be shown as unread even though the player has written meanwhile.
    const written = { messages: [ownMessage('msg-1', 'geldim')], lastMessage: 'geldim', lastMine: true };
    useAppStore.setState(({ threads }) => ({ threads: [{ ...threads[0], ...written }] }));
    receiveChats([newChat]);
    expect(state().threads).toMatchObject([{ lastMessage: 'orada mısın?', unread: 1, lastMine: false }]);
  });

  test("keeps a message that the service doesn't have yet, until somebody replies", () => {
    const written = { messages: [ownMessage('msg-1', 'geldim')], lastMessage: 'geldim', lastMine: true };
    useAppStore.setState({ threads: [thread('c:1', 'x', written)] });
    // This receiver is created after the message was written, so the response isn't late: the
    // service just doesn't know the message yet. The second response brings another text and an
    // unread count of 1, which means a reply.
    chatsResponseReceiver(useAppStore)([{ ...newChat, lastMessage: 'selam', unread: 0 }]);
    expect(state().threads).toMatchObject([written]);
    chatsResponseReceiver(useAppStore)([newChat]);
    expect(state().threads).toMatchObject([{ lastMessage: 'orada mısın?', unread: 1, lastMine: false }]);
  });

  test("doesn't restore a deleted chat, even if the service is slow to delete it", async () => {
    const listed = { json: { threads: [newChat] } };
    // The early refresh gets the first answer, which arrives after 30 ms, when the deletion has
    // already been confirmed at 15 ms. The second refresh is answered at once, while the deletion
    // is still under way. Both answers still list the chat, and neither may bring it back. The key
    // contains `c%3A1` because the id `c:1` is encoded in the path.
    installFakeService({
      'GET /v1/chats': [{ ...listed, afterMs: 30 }, listed, { json: { threads: [] } }],
      'POST /v1/chats/c%3A1/hide': { afterMs: 15 },
    });
    const earlyRefresh = refreshChats(useAppStore);
    const deleted = deleteChat(useAppStore, state().threads[0]);
    await refreshChats(useAppStore);
    expect(state().threads).toEqual([]);
    await Promise.all([earlyRefresh, deleted]);
    expect(state().threads).toEqual([]);
  });

  test("restores a chat that the service didn't delete", async () => {
    // No answer is set up for the request to hide the chat, so the deletion isn't confirmed and
    // the service goes on listing the chat.
    installFakeService({ 'GET /v1/chats': { json: { threads: [newChat] } } });
    await deleteChat(useAppStore, state().threads[0]);
    await refreshChats(useAppStore);
    expect(state().threads).toMatchObject([{ id: 'c:1' }]);
  });

  test("doesn't undo that notices were read or cleared", async () => {
    installFakeService({
      'POST /v1/notifications/read': { afterMs: 10 },
      'POST /v1/notifications/clear': { afterMs: 10 },
    });
    const served = [{ id: 1 }, { id: 2 }];
    const shown = () => state().notifications.map(({ id, read }) => `${id}${read ? ' read' : ''}`);
    noticesResponseReceiver(useAppStore)(served);
    const receiveEarly = noticesResponseReceiver(useAppStore);
    const marked = markNoticeRead(useAppStore, '1');
    // This response was requested before the notice was marked, so it is dropped as a whole. The
    // next one was requested afterwards and is applied, but notice 1 stays read although the
    // service still sends it as unread.
    expect(receiveEarly(served)).toBeNull();
    noticesResponseReceiver(useAppStore)(served);
    expect(shown()).toEqual(['1 read', '2']);
    const all = markAllNoticesRead(useAppStore);
    // Notice 3 arrives while all notices are being marked as read, and counts as read too.
    // Clearing works differently: notice 4, which arrives during it, stays, and only the notices
    // that were there before disappear.
    noticesResponseReceiver(useAppStore)([{ id: 3 }, ...served]);
    expect(shown()).toEqual(['3 read', '1 read', '2 read']);
    await Promise.all([marked, all]);

    const cleared = clearNotices(useAppStore);
    noticesResponseReceiver(useAppStore)([{ id: 4 }, { id: 3 }, ...served]);
    expect(shown()).toEqual(['4']);
    await cleared;
    // The service still lists two of the cleared notices, as if the request to clear them had never arrived.
    noticesResponseReceiver(useAppStore)(served);
    await pause(0);
    // Once the clearing is over, the service's list counts again. Both notices return as unread,
    // because `served` doesn't mark them as read.
    expect(shown()).toEqual(['1', '2']);
  });
});
