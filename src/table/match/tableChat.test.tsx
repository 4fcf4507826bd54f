/*
 * Checks how the table chat combines polled responses with the lines that exist on this phone
 * alone, and how it reports gifts and bot takeovers. The first two groups call `newGiftTracker`
 * and `mergeChat` directly. The others render a small `Table` component, which copies the hook's
 * result into module variables, and drive it with a fake service and fake timers. The app store
 * and the last seen seats outlive a page, so tests reset the state they change or start a match
 * with a new number.
 */
import { startTransition, useEffect } from 'react';
import { AccessibilityInfo, AppState } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { TableChatMessage } from '../../core/service/api';
import { installFakeService, type SentServiceRequest } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import { type CurrentGame, createLobbyGame } from '../../core/store/currentGame';
import type { Table as TableRecord } from '../../core/store/records';
import { useSeatGifts } from '../gifts/seatGifts';
import { mergeChat, newGiftTracker, TABLE_CHAT_POLL_MS, useTableChat } from './tableChat';

/**
 * The order matters: gifts are reported with indexes in this list, so 0 is the player, 1 is Ali
 * and 2 is Ayşe.
 */
const SEATS = [
  { id: 'me', name: 'Ben' },
  { id: 'u2', name: 'Ali' },
  { id: 'u3', name: 'Ayşe' },
];
/**
 * The empty `userId` matches no seat, so givers are looked up by name unless `more` contains an
 * id. `mine` is left out too, and `mergeChat` then treats the message as a possible copy of one of
 * the player's own.
 */
const messageFrom = (
  id: string,
  name: string,
  text: string,
  more: Partial<TableChatMessage> = {},
): TableChatMessage => ({
  id,
  userId: '',
  name,
  text,
  ...more,
});

describe('gifts in the chat', () => {
  const tea = messageFrom('m2', 'Ali', '🎁 Çay → Ayşe');

  // The third response is older than the second and lacks `m2`. The tracker adds ids to those it
  // has seen instead of replacing them, so `m2` isn't reported again by the fourth.
  test('are reported once, even if responses overlap, and not from the history', () => {
    const newGifts = newGiftTracker();
    const old = messageFrom('m1', 'Ayşe', '🎁 Çay → Ali');
    expect(newGifts([old], SEATS)).toEqual([]);
    expect(newGifts([old, tea], SEATS)).toEqual([{ from: 1, to: 2, giftId: 'tea', caption: 'Ali → Ayşe' }]);
    expect(newGifts([old], SEATS)).toEqual([]);
    expect(newGifts([old, tea], SEATS)).toEqual([]);
  });

  test.each([
    ['the message is the player’s own', messageFrom('m', 'Ben', '🎁 Çay → Ali', { mine: true })],
    ['nobody at the table has the receiver’s name', messageFrom('m', 'Ali', '🎁 Çay → Veli')],
    ['the giver isn’t at the table', messageFrom('m', 'Veli', '🎁 Çay → Ali')],
    ['the giver is also the receiver', messageFrom('m', 'Ali', '🎁 Çay → Ali')],
    ['the gift doesn’t exist', messageFrom('m', 'Ali', '🎁 Saray → Ayşe')],
    ['the message only mentions a gift', messageFrom('m', 'Ali', 'Çay isteyen?')],
  ])('aren’t reported if %s', (_reason, message) => {
    const newGifts = newGiftTracker();
    // The first response counts as history. Without this empty one, the message would be ignored
    // for that reason and each case would pass without testing its own.
    newGifts([], SEATS);
    expect(newGifts([message], SEATS)).toEqual([]);
  });

  // In the first case, no seat has the name in the message, so only the id finds the giver. In the
  // second, a search by name would take seat 0 as the giver and report 0 → 1 instead of 1 → 0.
  test.each([
    ['who has changed names', 'Ali', 'Ali Usta'],
    ['whose name is also the receiver’s', 'Ben', 'Ben'],
  ])('are assigned by id to a giver %s', (_who, nameAtSeat, name) => {
    const seats = [SEATS[0], { id: 'u2', name: nameAtSeat }];
    const newGifts = newGiftTracker();
    newGifts([], seats);
    expect(newGifts([messageFrom('m', name, '🎁 Çay → Ben', { userId: 'u2' })], seats)).toMatchObject([
      { from: 1, to: 0 },
    ]);
  });
});

describe('the messages after a response', () => {
  const own = (text: string) => ({ id: `msg-${text}`, text: `Ben: ${text}` });

  // The message `b` has the same text as the first local line, so it takes that line's place. The
  // second local line then follows `b`, at index 2.
  test('replace the phone’s copies of the player’s messages, and come before those that the service doesn’t have', () => {
    const messages = [messageFrom('a', 'Ali', 'selam'), messageFrom('b', 'Ben', 'merhaba')];
    expect(mergeChat([own('merhaba'), own('orada mısın')], messages)).toMatchObject([
      { id: 'a', text: 'Ali: selam' },
      { id: 'b', text: 'Ben: merhaba' },
      own('orada mısın'),
    ]);
  });

  // `toBe` compares identity, because React skips the render only if the updater returns the very
  // same list.
  test('are the same list if nothing is new', () => {
    const messages = [messageFrom('a', 'Ali', 'selam')];
    const lines = mergeChat([], messages);
    expect(mergeChat(lines, messages)).toBe(lines);
  });

  // The setup yields `a`, `msg-selam`, `b`. With the full history, the local line goes back to the
  // index after `a`, which is 1. Once `a` is gone, the search gives -1 + 1 = 0, and the line is
  // dropped because the chat isn't empty.
  test('keep a message that never reached the service after the one it followed, until that one is gone', () => {
    const history = ['a', 'b', 'c'].map((id) => messageFrom(id, 'Ali', id));
    const lines = mergeChat([...mergeChat([], history.slice(0, 1)), own('selam')], history.slice(0, 2));
    const idsAfter = (messages: typeof history) => mergeChat(lines, messages).map(({ id }) => id);
    expect(idsAfter(history)).toEqual(['a', 'msg-selam', 'b', 'c']);
    expect(idsAfter(history.slice(1))).toEqual(['b', 'c']);
  });

  // The known message `a` must not count as a copy of `msg-1`, so the first merge changes nothing.
  // The new message `b` then replaces `msg-1`, and `msg-2` stays after it.
  test('each replace only one of the phone’s copies if the player has sent the same text several times', () => {
    const first = mergeChat([], [messageFrom('a', 'Ben', 'selam')]);
    const both = [...first, { id: 'msg-1', text: 'Ben: selam' }, { id: 'msg-2', text: 'Ben: selam' }];
    expect(mergeChat(both, [messageFrom('a', 'Ben', 'selam')])).toBe(both);
    const ids = mergeChat(both, [messageFrom('a', 'Ben', 'selam'), messageFrom('b', 'Ben', 'selam')]).map(
      ({ id }) => id,
    );
    expect(ids).toEqual(['a', 'b', 'msg-2']);
  });
});

let chat: ReturnType<typeof useTableChat>;
/** The text of each rendered message by its id, even if the message has disappeared again. */
const shown = new Map<string, string>();
const onGift = jest.fn();
let seatGifts: readonly string[];
/**
 * The default `seats` is a constant, so rendering again doesn't look like a change of seats, which
 * would run the hook's check for takeovers again.
 */
function Table({ id, seats = SEATS }: { id: string; seats?: typeof SEATS }) {
  chat = useTableChat(id, seats, onGift);
  seatGifts = useSeatGifts(SEATS[2]);
  // Without a dependency list, this runs after each committed render, so it also records lines
  // that a later render removes.
  useEffect(() => {
    for (const { id: line, text } of chat.lines) shown.set(line, text);
  });
  return null;
}

describe('at a table', () => {
  let page: ReactTestRenderer | null = null;
  // A second call updates the same page instead of creating one. The hook then has to handle a
  // changed table id while it keeps its state.
  const openTable = (id: string) =>
    act(async () => {
      if (page) page.update(<Table id={id} />);
      else page = create(<Table id={id} />);
    });
  // The async variant lets promises settle between timers, so that responses are processed and the
  // next poll can be scheduled.
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
  const posts = (sent: SentServiceRequest[]) => sent.filter(({ call }) => call.startsWith('POST'));

  beforeEach(() => {
    jest.useFakeTimers();
    onGift.mockClear();
  });
  // Unmounting stops the polling before the next test installs its own service. The blocked ids
  // are in the app store, which the next test would otherwise inherit.
  afterEach(async () => {
    await act(async () => page?.unmount());
    page = null;
    useAppStore.setState({ blockedUserIds: [] });
  });

  // The blank message yields neither a line nor a request. The slash in the table id must be
  // escaped in the path.
  test('shows a message at once and posts it without the name', async () => {
    const sent = installFakeService({ 'GET /v1/tables/t%2F1/chat': { json: { messages: [] } } });
    await openTable('t/1');
    await act(async () => {
      chat.send('Ben', '   ');
      chat.send('Ben', ' selam ');
    });
    expect(chat.lines.map(({ text }) => text)).toEqual(['Ben: selam']);
    expect(posts(sent)).toMatchObject([{ call: 'POST /v1/tables/t%2F1/chat', body: { text: 'selam' } }]);
  });

  // Polls one and two fail or lack a list, so `loaded` stays false. The third is the history, and
  // the fourth brings the gift. At table `b`, a new tracker treats the same gift as history.
  test('continues after a failed poll, and starts the next table with its own history', async () => {
    const gift = messageFrom('g', 'Ali', '🎁 Çay → Ayşe');
    installFakeService({
      'GET /v1/tables/a/chat': ['offline', { json: {} }, { json: { messages: [] } }, { json: { messages: [gift] } }],
      'GET /v1/tables/b/chat': { json: { messages: [gift] } },
    });
    await openTable('a');
    await wait(TABLE_CHAT_POLL_MS);
    expect(chat.loaded).toBe(false);
    await wait(TABLE_CHAT_POLL_MS);
    expect(chat.loaded).toBe(true);
    await wait(TABLE_CHAT_POLL_MS);
    expect(onGift.mock.calls).toEqual([[1, 2, 'tea', 'Ali → Ayşe']]);
    await openTable('b');
    await wait(2 * TABLE_CHAT_POLL_MS);
    expect(onGift).toHaveBeenCalledTimes(1);
  });

  // Of four gifts, 4 - 2 = 2 are taken off the front and recorded at the seat: the rose and the
  // coffee. The two teas go to `onGift`, which is a mock here and adds nothing to the seat.
  test('after an absence, animates only the last two gifts and adds the others to their seats directly', async () => {
    const gifts = ['Gül', 'Kahve', 'Çay', 'Çay'].map((gift, i) => messageFrom(`${i}`, 'Ali', `🎁 ${gift} → Ayşe`));
    installFakeService({ 'GET /v1/tables/away/chat': [{ json: { messages: [] } }, { json: { messages: gifts } }] });
    await openTable('away');
    await wait(TABLE_CHAT_POLL_MS);
    expect(onGift.mock.calls.map(([, , gift]) => gift)).toEqual(['tea', 'tea']);
    expect(seatGifts).toEqual(['rose', 'coffee']);
  });

  // The first "hadi" gets no answer but appears in a later response, so it isn't posted again. The
  // second fails and is posted twice, then "son" follows: four posts. The equal texts check that
  // one arrival settles only one message.
  test('resends an unanswered message before it sends later ones, unless the message has arrived', async () => {
    const withFirst = { json: { messages: [messageFrom('1', 'Ben', 'hadi', { mine: true })] } };
    const sent = installFakeService({
      'GET /v1/tables/a/chat': [{ json: { messages: [] } }, 'offline', withFirst],
      'POST /v1/tables/a/chat': ['cut off', 'offline', { json: {} }],
    });
    await openTable('a');
    await act(async () => {
      for (const message of ['hadi', 'hadi', 'son']) chat.send('Ben', message);
    });
    await wait(5 * TABLE_CHAT_POLL_MS);
    const [arrived, ...others] = posts(sent).map(({ body }) => (body as { text: string }).text);
    expect([arrived, others]).toEqual(['hadi', ['hadi', 'hadi', 'son']]);
  });

  test('stops polling a table that is gone', async () => {
    const sent = installFakeService({ 'GET /v1/tables/a/chat': { status: 404, json: { error: 'not_found' } } });
    await openTable('a');
    await wait(3 * TABLE_CHAT_POLL_MS);
    expect(sent).toHaveLength(1);
  });

  // The first response takes 5000 ms, so the samples at 2000 and 4000 ms contain just the local
  // line. Later the service's copy `9` replaces it, and the last six of ten messages are 4 to 9.
  test('shows the six newest messages, and a late response removes none', async () => {
    const messages = Array.from({ length: 9 }, (_, i) => messageFrom(`${i}`, 'Ali', `${i}`));
    const mine = messageFrom('9', 'Ben', 'selam', { mine: true });
    installFakeService({
      'GET /v1/tables/a/chat': [
        { json: { messages }, afterMs: 2.5 * TABLE_CHAT_POLL_MS },
        { json: { messages: [...messages, mine] } },
      ],
    });
    await openTable('a');
    await act(async () => chat.send('Ben', 'selam'));
    const shownIds = [];
    for (let polls = 0; polls < 5; polls += 1) {
      await wait(TABLE_CHAT_POLL_MS);
      // Local ids vary, so they are cut to their prefix.
      shownIds.push(chat.lines.map(({ id }) => id.slice(0, 3)).join(' '));
    }
    expect(shownIds).toEqual(['msg', 'msg', '4 5 6 7 8 9', '4 5 6 7 8 9', '4 5 6 7 8 9']);
  });

  // Seven local lines exceed the limit of six. They stay right after message 1, so message 2 lands
  // below them. If the merge moved them to the end, they would push message 2 out of view.
  test('shows messages from others even after many gifts to bots, which the service never receives', async () => {
    const messages = [messageFrom('1', 'Ali', 'selam'), messageFrom('2', 'Ali', 'orada mısın')];
    installFakeService({
      'GET /v1/tables/a/chat': [{ json: { messages: messages.slice(0, 1) } }, { json: { messages } }],
    });
    await openTable('a');
    await act(async () => {
      for (let gift = 0; gift < 7; gift += 1) chat.addLine('Ben: 🎁 Çay → Bot');
    });
    await wait(2 * TABLE_CHAT_POLL_MS);
    expect(chat.lines.map(({ text }) => text)).toContain('Ali: orada mısın');
  });

  test('leaves out messages from before the match', async () => {
    const messages = [
      messageFrom('1', 'Ali', 'Vampir bendim', { beforeMatch: true }),
      messageFrom('2', 'Ali', 'Kim vampir?'),
    ];
    installFakeService({ 'GET /v1/tables/a/chat': { json: { messages } } });
    await openTable('a');
    expect(chat.lines.map(({ text }) => text)).toEqual(['Ali: Kim vampir?']);
  });

  test('doesn’t show, read out or animate anything from a blocked player', async () => {
    onGift.mockClear();
    jest.mocked(AccessibilityInfo.announceForAccessibility).mockClear();
    const messages = [
      messageFrom('1', 'Ali', 'selam', { userId: 'u2' }),
      messageFrom('2', 'Ali', '🎁 Çay → Ben', { userId: 'u2' }),
      messageFrom('3', 'Ayşe', 'merhaba', { userId: 'u3' }),
    ];
    // The empty first response makes the later messages new. Otherwise the gift would count as
    // history and be skipped even without the block.
    installFakeService({ 'GET /v1/tables/a/chat': [{ json: { messages: [] } }, { json: { messages } }] });
    useAppStore.setState({ blockedUserIds: ['u2'] });
    await openTable('a');
    await wait(TABLE_CHAT_POLL_MS);
    const lines = () => chat.lines.map(({ text }) => text);
    expect([lines(), onGift.mock.calls]).toEqual([['Ayşe: merhaba'], []]);
    expect(jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls).toEqual([['Ayşe: merhaba']]);
    // Blocking a player during the match hides their messages at once.
    await act(async () => useAppStore.setState({ blockedUserIds: ['u2', 'u3'] }));
    expect(lines()).toEqual([]);
  });

  // The urgent second update is rendered before the transition, and React then applies it again on
  // top of the first. The counting clock makes times differ between runs, so an id created inside
  // the updater could change, and `shown` would then hold a third entry.
  test('keeps a single copy of a message when React runs the updater again', async () => {
    let clock = 0;
    const dateNow = jest.spyOn(Date, 'now').mockImplementation(() => clock++);
    shown.clear();
    await openTable('dev-1');
    await act(async () => {
      startTransition(() => chat.send('Ben', 'ilk'));
      chat.send('Ben', 'selam');
    });
    dateNow.mockRestore();
    expect([...shown.values()].sort()).toEqual(['Ben: ilk', 'Ben: selam']);
  });

  // `hasTableChat` rejects these ids, so there is neither polling nor an outbox, but the player's
  // own line still appears.
  test.each(['t-new-1', 'dev-1', ''])('sends no request for table "%s"', async (id) => {
    const sent = installFakeService({});
    await openTable(id);
    await act(async () => chat.send('Ben', 'kimse var mı'));
    await wait(TABLE_CHAT_POLL_MS);
    expect(sent).toEqual([]);
    expect(chat.lines).toHaveLength(1);
  });
});

describe('the notice that a bot has taken over a seat', () => {
  const [me, , ayse] = SEATS;
  const [oguz, hulya] = ['Oğuz', 'Hülya'].map((name) => ({ id: `bot:${name}`, name }));
  const aliLeft = 'Ali masadan ayrıldı, yerine Oğuz oynuyor';
  const announced = () => jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.flat();
  // Never reset, because the last seen seats are kept in a module variable and are compared only
  // within the same match.
  let match = 0;
  // Changing the phase keeps `playId`, so it remains the same match.
  const setPhase = (phase: CurrentGame['phase'] = 'playing') =>
    useAppStore.setState({
      game: { ...createLobbyGame({ id: 't', gameType: 'pisti' } as TableRecord, 1), phase, playId: match },
    });
  const startMatch = () => {
    match += 1;
    setPhase();
  };
  let page: ReactTestRenderer;
  // Each call needs a new array. The hook checks for takeovers when the identity of `seats`
  // changes.
  const linesAt = async (seats: typeof SEATS) => {
    await act(async () => page.update(<Table id="t" seats={seats} />));
    return chat.lines.map(({ text }) => text);
  };

  // The match must be running before the page is created, so that the first render records `SEATS`
  // as the starting point. The mocks are cleared last, to forget anything read out while opening
  // the table.
  beforeEach(async () => {
    jest.useFakeTimers();
    installFakeService({ 'GET /v1/tables/t/chat': { json: { messages: [messageFrom('a', 'Ali', 'selam')] } } });
    startMatch();
    await act(async () => {
      page = create(<Table id="t" />);
    });
    jest.clearAllMocks();
  });
  afterEach(async () => {
    await act(async () => page.unmount());
    useAppStore.setState({ game: null });
  });

  test.each([
    [
      'each of two players who leave at once',
      [[...SEATS], [me, oguz, hulya]],
      [aliLeft, 'Ayşe masadan ayrıldı, yerine Hülya oynuyor'],
    ],
    [
      'a player with a long name, who is called by the first name',
      [
        [me, { id: 'u9', name: 'Ayşegül Karadeniz' }, ayse],
        [me, oguz, ayse],
      ],
      ['Ayşegül masadan ayrıldı, yerine Oğuz oynuyor'],
    ],
    ['nobody if everybody has stayed', [SEATS, [...SEATS]], []],
    ['nobody if a bot is followed by another bot or a person', [[me, oguz, ayse], [me, hulya, ayse], SEATS], []],
  ])('appears for %s', async (_who, steps, lines) => {
    // In a new match, the first changed list of seats is only recorded, and the next one is
    // compared with it. That is why the first case starts with a copy of `SEATS`: the same array
    // wouldn't run the check.
    startMatch();
    for (const seats of steps) await linesAt(seats);
    expect([announced(), chat.lines.slice(1).map(({ text }) => text)]).toEqual([lines, lines]);
  });

  test('stays in the chat and is read out once', async () => {
    await linesAt([me, oguz, ayse]);
    await act(async () => jest.advanceTimersByTimeAsync(3 * TABLE_CHAT_POLL_MS));
    expect(await linesAt([me, oguz, ayse])).toEqual(['Ali: selam', aliLeft]);
    expect(announced()).toEqual([aliLeft]);
  });

  // Both the match number and the user's id are part of the match's key. In the second step, seat
  // 2 changes from Ayşe to a bot, which would cause a notice if the key were the same.
  test('doesn’t appear in the next match, or for another player on this phone', async () => {
    startMatch();
    expect(await linesAt([me, oguz, ayse])).toEqual(['Ali: selam']);
    useAppStore.setState(({ user }) => ({ user: { ...user, id: 'another' } }));
    expect(await linesAt([ayse, me, hulya])).toEqual(['Ali: selam']);
  });

  test('waits until the player sees the table: after using another app, the results of a round, or minimizing the table', async () => {
    // While the app is away, the hook returns before it records the seats, so the change is still
    // found later.
    AppState.currentState = 'background';
    expect(await linesAt([me, oguz, ayse])).toEqual(['Ali: selam']);
    AppState.currentState = 'active';
    expect(await linesAt([me, oguz, ayse])).toEqual(['Ali: selam', aliLeft]);

    // Outside the playing phase, the seats aren't recorded either, so Ayşe remains the last player
    // seen at seat 2.
    setPhase('finished');
    await linesAt([me, oguz, hulya]);
    expect(announced()).toEqual([aliLeft]);
    await act(async () => page.unmount());
    setPhase();
    // A new page has no lines or state of its own. The notice appears because the last seen seats
    // outlived the old page.
    await act(async () => {
      page = create(<Table id="t" seats={[me, oguz, hulya]} />);
    });
    expect(announced()).toEqual([aliLeft, 'Ayşe masadan ayrıldı, yerine Hülya oynuyor']);
  });
});
