/*
 * Checks the filter, the unread count and the time text of the chat list on one shared set of
 * threads. Each filter case passes u3 as blocked and compares the ids that remain, in their order.
 */
import { mergeThreads } from '../../core/store/chats/chatList';
import { countUnread, shownChats, timeOfDayText } from './chatFilter';

jest.mock('../../platform/secretStore');

/**
 * Can has unread messages but is blocked in the tests, and both staff chats have some too, so a
 * missing exclusion would show up in the lists and in the sum.
 */
const threads = mergeThreads(
  [
    { id: 'c:1', user: { id: 'u1', name: 'Işıl' }, lastMessage: 'selam', unread: 1 },
    { id: 'c:2', user: { id: 'u2', name: 'Mert' }, lastMessage: 'İyi oyundu', unread: 0 },
    { id: 'c:3', user: { id: 'u3', name: 'Can' }, lastMessage: '', unread: 4 },
    { id: 'a:staff', user: { id: 'staff:support', name: 'Pavra Destek' }, unread: 1 },
    { id: 'a:7', user: { id: 'staff:7', name: 'Duyuru' }, unread: 1 },
  ],
  [],
);

test.each<[string, Parameters<typeof shownChats>[2], string, string[]]>([
  ['all chats except those with blocked players and staff', 'all', '', ['c:1', 'c:2']],
  ['chats with unread messages', 'unread', '', ['c:1']],
  ["a chat whose player's name was typed without diacritics", 'all', ' ISIL ', ['c:1']],
  ['a chat whose last message contains the search text', 'all', 'iyi oy', ['c:2']],
  ['nothing if the matching chat has no unread messages', 'unread', 'mert', []],
])('shows %s', (_what, tab, search, ids) => {
  expect(shownChats(threads, ['u3'], tab, search).map(({ id }) => id)).toEqual(ids);
});

// Of 1 + 0 + 4 + 1 + 1 unread messages, the blocked player's 4 and the staff's 2 drop out.
test('counts only the unread messages of chats that the list shows', () => {
  expect(countUnread({ threads, blockedUserIds: ['u3'] })).toBe(1);
});

// A date and time without a zone is read as local time, so "09:05" holds wherever the test runs.
test.each([
  ['2026-03-07T09:05:00', '09:05'],
  ['', ''],
  ['dün', ''],
])('shows the time "%s" as "%s"', (time, text) => {
  expect(timeOfDayText(time)).toBe(text);
});
