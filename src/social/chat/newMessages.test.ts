/*
 * Feeds the successive lists of a simulated chat to `findNewMessages` and checks which messages it
 * lets slide in. Served lists first pass through `reconcileMessages`, so the cases also depend on
 * how that function pairs a served copy with a message written here. The result becomes the
 * starting point of the next step, which is why a case can't be split into separate calls.
 */
import { reconcileMessages } from '../../core/store/chats/toChatMessages';
import type { ChatMessage } from '../../core/store/records';
import { findNewMessages, messageKey } from './newMessages';

type Line = Partial<ChatMessage> & { id: string };

const message = ({ id, ...more }: Line): ChatMessage => ({
  id,
  senderId: 'u2',
  text: id,
  createdAt: '2026',
  type: 'text',
  read: false,
  ...more,
});
/**
 * Takes the text apart from the id, because a message and its served copy share the text but not
 * the id.
 */
const mine = (id: string, text: string, more: Partial<ChatMessage> = {}) =>
  message({ id, text, senderId: 'me', ...more });
const theirs = (...ids: string[]) => ids.map((id) => message({ id }));

/**
 * Simulates an open chat. In each step, the service sends all the messages it has (`served`), or the player writes new
 * ones on this phone (`written`). Returns the texts that slide in at each step.
 */
function collectEntering(...lists: { served?: ChatMessage[]; written?: ChatMessage[] }[]) {
  // Must start as null: an empty set would make the history in the first step count as new.
  let known: ReadonlySet<string> | null = null;
  let shown: ChatMessage[] = [];
  return lists.map(({ served, written = [] }) => {
    if (served) shown = reconcileMessages(served, shown);
    // Written messages are added after the merge, so within one step they stand below everything
    // served.
    shown = [...shown, ...written];
    const news = findNewMessages(known, shown);
    // The keys are replaced, not added up, so only messages in the previous list count as known.
    known = news.known;
    // Guards against duplicates: if 'msg-1' stood beside a copy whose `shownAs` is 'msg-1', two
    // messages would share one key.
    expect(new Set(shown.map(messageKey)).size).toBe(shown.length);
    return news.entering.map(({ text }) => text);
  });
}

// In the reply case, the known keys before the last step are 'a' and 'msg-1'. Local messages are
// skipped in the search for the newest known one, so 'a' is the mark, and 'b' after it slides in
// even if 'msg-1' is still at the end.
test.each<[string, Parameters<typeof collectEntering>, string[][]]>([
  [
    "history doesn't slide in, but the next message does",
    [{ served: theirs('a', 'b') }, { served: theirs('a', 'b', 'c') }],
    [[], ['c']],
  ],
  [
    'the first message of an empty chat slides in',
    [{ served: [] }, { written: [mine('msg-1', 'selam')] }],
    [[], ['selam']],
  ],
  [
    "the service's copies of two equal texts don't slide in again",
    [
      { served: [] },
      { written: [mine('msg-1', 'hey'), mine('msg-2', 'hey')] },
      { served: [mine('7', 'hey')] },
      { served: [mine('7', 'hey'), mine('8', 'hey')] },
    ],
    [[], ['hey', 'hey'], [], []],
  ],
  [
    'a photo slides in once, even though the service gives it another address',
    [
      { served: [] },
      { written: [mine('msg-img-1', 'file:///a.jpg', { type: 'image' })] },
      { served: [mine('7', 'https://a/b.jpg', { type: 'image' })] },
    ],
    [[], ['file:///a.jpg'], []],
  ],
  ['a message written on another phone slides in', [{ served: [] }, { served: [mine('7', 'hey')] }], [[], ['hey']]],
  [
    "an older message that arrives late doesn't slide in",
    [{ served: theirs('b') }, { served: theirs('a', 'b') }],
    [[], []],
  ],
  [
    "a reply slides in even if the player's own message hasn't reached the service",
    [{ served: theirs('a') }, { written: [mine('msg-1', 'hey')] }, { served: theirs('a', 'b') }],
    [[], ['hey'], ['b']],
  ],
  [
    "five messages at once are history and don't slide in",
    [{ served: [] }, { served: theirs('a', 'b', 'c', 'd', 'e') }],
    [[], []],
  ],
])('%s', (_situation, lists, entering) => {
  expect(collectEntering(...lists)).toEqual(entering);
});
