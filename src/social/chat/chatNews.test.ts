/*
 * Plays short chats step by step through `mergeMessages` and `newsOf`, and checks which texts come
 * in at each step. The shown list and the known keys pass from one step to the next, so a case
 * tests a whole sequence and the order of its steps matters. Each row of the table holds the steps
 * and one list of expected texts per step.
 */
import { mergeMessages } from '../../core/store/chats/servedMessages';
import type { ChatMessage } from '../../core/store/records';
import { keyOf, newsOf } from './chatNews';

type Line = Partial<ChatMessage> & { id: string };

/**
 * The text defaults to the id, so the expected lists can name such messages by their ids.
 */
const message = ({ id, ...more }: Line): ChatMessage => ({
  id,
  senderId: 'u2',
  text: id,
  createdAt: '2026',
  type: 'text',
  read: false,
  ...more,
});
const mine = (id: string, text: string, more: Partial<ChatMessage> = {}) =>
  message({ id, text, senderId: 'me', ...more });
const theirs = (...ids: string[]) => ids.map((id) => message({ id }));

/** Shows one list after the other, each as the service sends it, and tells what slides in at each step. */
function watch(...lists: { served?: ChatMessage[]; written?: ChatMessage[] }[]) {
  // Null makes the first step the first list, from which nothing comes in, so each case expects
  // `[]` there.
  let known: ReadonlySet<string> | null = null;
  let shown: ChatMessage[] = [];
  return lists.map(({ served, written = [] }) => {
    // A step without `served` keeps the list as it is, whereas `served: []` still runs the merge
    // with an empty answer.
    if (served) shown = mergeMessages(served, shown);
    shown = [...shown, ...written];
    const news = newsOf(known, shown);
    known = news.known;
    // If a written message and its copy both stayed in the list under one key, the set would be
    // smaller than the list.
    expect(new Set(shown.map(keyOf)).size).toBe(shown.length);
    return news.entering.map(({ text }) => text);
  });
}

// In the late-message case, 'a' is unknown but stands at index 0, before the known 'b' at index 1,
// so it doesn't come in. Five new messages exceed the limit of four, so none of them do.
test.each<[string, Parameters<typeof watch>, string[][]]>([
  [
    'history stands still, and the next message comes in',
    [{ served: theirs('a', 'b') }, { served: theirs('a', 'b', 'c') }],
    [[], ['c']],
  ],
  [
    'the first message of an empty chat comes in',
    [{ served: [] }, { written: [mine('msg-1', 'selam')] }],
    [[], ['selam']],
  ],
  [
    'the copies of two equal texts are not new',
    [
      { served: [] },
      { written: [mine('msg-1', 'hey'), mine('msg-2', 'hey')] },
      { served: [mine('7', 'hey')] },
      { served: [mine('7', 'hey'), mine('8', 'hey')] },
    ],
    [[], ['hey', 'hey'], [], []],
  ],
  [
    'a photo comes in once, though the service gives it another address',
    [
      { served: [] },
      { written: [mine('msg-img-1', 'file:///a.jpg', { type: 'image' })] },
      { served: [mine('7', 'https://a/b.jpg', { type: 'image' })] },
    ],
    [[], ['file:///a.jpg'], []],
  ],
  ['what was written on another phone comes in', [{ served: [] }, { served: [mine('7', 'hey')] }], [[], ['hey']]],
  [
    'an older message that arrives late stands still',
    [{ served: theirs('b') }, { served: theirs('a', 'b') }],
    [[], []],
  ],
  [
    'an answer that comes before the own text has arrived is new',
    [{ served: theirs('a') }, { written: [mine('msg-1', 'hey')] }, { served: theirs('a', 'b') }],
    [[], ['hey'], ['b']],
  ],
  ['five at once are history', [{ served: [] }, { served: theirs('a', 'b', 'c', 'd', 'e') }], [[], []]],
])('%s', (_situation, lists, entering) => {
  expect(watch(...lists)).toEqual(entering);
});
