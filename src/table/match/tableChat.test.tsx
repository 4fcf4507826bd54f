import { startTransition, useEffect } from 'react';
import { AccessibilityInfo, AppState } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { TableChatMessage } from '../../core/service/api';
import { fakeService, type SentRequest } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import type { Table as TableRecord } from '../../core/store/records';
import { gameInLobby, type TableGame } from '../../core/store/tableGame';
import { useSeatGifts } from '../gifts/seatGifts';
import { CHAT_POLL_MS, giftWatch, mergeChat, useTableChat } from './tableChat';

const SEATS = [
  { id: 'me', name: 'Ben' },
  { id: 'u2', name: 'Ali' },
  { id: 'u3', name: 'Ayşe' },
];
const says = (id: string, name: string, text: string, more: Partial<TableChatMessage> = {}): TableChatMessage => ({
  id,
  userId: '',
  name,
  text,
  ...more,
});

describe('gifts in the talk', () => {
  const tea = says('m2', 'Ali', '🎁 Çay → Ayşe');

  test('each new one is told once, however the answers overlap, and history is not told', () => {
    const newGifts = giftWatch();
    const old = says('m1', 'Ayşe', '🎁 Çay → Ali');
    expect(newGifts([old], SEATS)).toEqual([]);
    expect(newGifts([old, tea], SEATS)).toEqual([{ from: 1, to: 2, giftId: 'tea', caption: 'Ali → Ayşe' }]);
    expect(newGifts([old], SEATS)).toEqual([]);
    expect(newGifts([old, tea], SEATS)).toEqual([]);
  });

  test.each([
    ['it is the player’s own', says('m', 'Ben', '🎁 Çay → Ali', { mine: true })],
    ['nobody here has the receiver’s name', says('m', 'Ali', '🎁 Çay → Veli')],
    ['the giver is not at the table', says('m', 'Veli', '🎁 Çay → Ali')],
    ['it is for the giver', says('m', 'Ali', '🎁 Çay → Ali')],
    ['there is no such gift', says('m', 'Ali', '🎁 Saray → Ayşe')],
    ['it is talk', says('m', 'Ali', 'Çay isteyen?')],
  ])('none flies when %s', (_reason, message) => {
    const newGifts = giftWatch();
    newGifts([], SEATS);
    expect(newGifts([message], SEATS)).toEqual([]);
  });

  test('a giver who took another name is known by id', () => {
    const newGifts = giftWatch();
    newGifts([], SEATS);
    expect(newGifts([says('m', 'Ali Usta', '🎁 Çay → Ben', { userId: 'u2' })], SEATS)).toMatchObject([
      { from: 1, to: 0 },
    ]);
  });
});

describe('lines of an answer', () => {
  const own = (text: string) => ({ id: `msg-${text}`, text: `Ben: ${text}` });

  test('replace the player’s own copies, and stand before what the service does not have', () => {
    const told = [says('a', 'Ali', 'selam'), says('b', 'Ben', 'merhaba')];
    expect(mergeChat([own('merhaba'), own('orada mısın')], told)).toMatchObject([
      { id: 'a', text: 'Ali: selam' },
      { id: 'b', text: 'Ben: merhaba' },
      own('orada mısın'),
    ]);
  });

  test('are the very same list while nothing is new', () => {
    const told = [says('a', 'Ali', 'selam')];
    const lines = mergeChat([], told);
    expect(mergeChat(lines, told)).toBe(lines);
  });

  test('leave a line that never reached the service where it was said, until what it followed is gone', () => {
    const told = ['a', 'b', 'c'].map((id) => says(id, 'Ali', id));
    const lines = mergeChat([...mergeChat([], told.slice(0, 1)), own('selam')], told.slice(0, 2));
    const idsAfter = (messages: typeof told) => mergeChat(lines, messages).map(({ id }) => id);
    expect(idsAfter(told)).toEqual(['a', 'msg-selam', 'b', 'c']);
    expect(idsAfter(told.slice(1))).toEqual(['b', 'c']);
  });

  test('take away one own line for each copy, and none for what was said before', () => {
    const first = mergeChat([], [says('a', 'Ben', 'selam')]);
    const both = [...first, { id: 'msg-1', text: 'Ben: selam' }, { id: 'msg-2', text: 'Ben: selam' }];
    expect(mergeChat(both, [says('a', 'Ben', 'selam')])).toBe(both);
    const ids = mergeChat(both, [says('a', 'Ben', 'selam'), says('b', 'Ben', 'selam')]).map(({ id }) => id);
    expect(ids).toEqual(['a', 'b', 'msg-2']);
  });
});

let chat: ReturnType<typeof useTableChat>;
/** Every line that was ever on the screen, by its id. */
const shown = new Map<string, string>();
const flown = jest.fn();
let atSeat: readonly string[];
function Table({ id, seats = SEATS }: { id: string; seats?: typeof SEATS }) {
  chat = useTableChat(id, seats, flown);
  atSeat = useSeatGifts(SEATS[2]);
  useEffect(() => {
    for (const { id: line, text } of chat.lines) shown.set(line, text);
  });
  return null;
}

describe('at a table', () => {
  let page: ReactTestRenderer | null = null;
  const sit = (id: string) =>
    act(async () => {
      if (page) page.update(<Table id={id} />);
      else page = create(<Table id={id} />);
    });
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
  const posts = (sent: SentRequest[]) => sent.filter(({ call }) => call.startsWith('POST'));

  beforeEach(() => jest.useFakeTimers());
  afterEach(async () => {
    await act(async () => page?.unmount());
    page = null;
    useAppStore.setState({ blockedUserIds: [] });
  });

  test('a line shows at once and is posted without the name', async () => {
    const sent = fakeService({ 'GET /v1/tables/t%2F1/chat': { json: { messages: [] } } });
    await sit('t/1');
    await act(async () => {
      chat.send('Ben', '   ');
      chat.send('Ben', ' selam ');
    });
    expect(chat.lines.map(({ text }) => text)).toEqual(['Ben: selam']);
    expect(posts(sent)).toMatchObject([{ call: 'POST /v1/tables/t%2F1/chat', body: { text: 'selam' } }]);
  });

  test('a lost answer costs one poll, and the next table begins with its own history', async () => {
    const gift = says('g', 'Ali', '🎁 Çay → Ayşe');
    fakeService({
      'GET /v1/tables/a/chat': ['offline', { json: {} }, { json: { messages: [] } }, { json: { messages: [gift] } }],
      'GET /v1/tables/b/chat': { json: { messages: [gift] } },
    });
    await sit('a');
    await wait(CHAT_POLL_MS);
    expect(chat.loaded).toBe(false);
    await wait(CHAT_POLL_MS);
    expect(chat.loaded).toBe(true);
    await wait(CHAT_POLL_MS);
    expect(flown.mock.calls).toEqual([[1, 2, 'tea', 'Ali → Ayşe']]);
    await sit('b');
    await wait(2 * CHAT_POLL_MS);
    expect(flown).toHaveBeenCalledTimes(1);
  });

  test('of the gifts of an absence the last two fly, and the others lie at their seats', async () => {
    flown.mockClear();
    const gifts = ['Gül', 'Kahve', 'Çay', 'Çay'].map((gift, i) => says(`${i}`, 'Ali', `🎁 ${gift} → Ayşe`));
    fakeService({ 'GET /v1/tables/away/chat': [{ json: { messages: [] } }, { json: { messages: gifts } }] });
    await sit('away');
    await wait(CHAT_POLL_MS);
    expect(flown.mock.calls.map(([, , gift]) => gift)).toEqual(['tea', 'tea']);
    expect(atSeat).toEqual(['rose', 'coffee']);
  });

  test('what got no answer is said again once the table can be reached, unless it has arrived; the rest waits for it', async () => {
    const heard = { json: { messages: [says('1', 'Ben', 'hadi', { mine: true })] } };
    const sent = fakeService({
      'GET /v1/tables/a/chat': [{ json: { messages: [] } }, 'offline', heard],
      'POST /v1/tables/a/chat': ['cut off', 'offline', { json: {} }],
    });
    await sit('a');
    await act(async () => {
      for (const words of ['hadi', 'hadi', 'son']) chat.send('Ben', words);
    });
    await wait(5 * CHAT_POLL_MS);
    const [arrived, ...others] = posts(sent).map(({ body }) => (body as { text: string }).text);
    expect([arrived, others]).toEqual(['hadi', ['hadi', 'hadi', 'son']]);
  });

  test('a table that is gone is not asked again', async () => {
    const sent = fakeService({ 'GET /v1/tables/a/chat': { status: 404, json: { error: 'not_found' } } });
    await sit('a');
    await wait(3 * CHAT_POLL_MS);
    expect(sent).toHaveLength(1);
  });

  test('the six newest lines show, and an answer that comes late takes none away', async () => {
    const told = Array.from({ length: 9 }, (_, i) => says(`${i}`, 'Ali', `${i}`));
    const mine = says('9', 'Ben', 'selam', { mine: true });
    fakeService({
      'GET /v1/tables/a/chat': [
        { json: { messages: told }, afterMs: 2.5 * CHAT_POLL_MS },
        { json: { messages: [...told, mine] } },
      ],
    });
    await sit('a');
    await act(async () => chat.send('Ben', 'selam'));
    const shownIds = [];
    for (let polls = 0; polls < 5; polls += 1) {
      await wait(CHAT_POLL_MS);
      shownIds.push(chat.lines.map(({ id }) => id.slice(0, 3)).join(' '));
    }
    expect(shownIds).toEqual(['msg', 'msg', '4 5 6 7 8 9', '4 5 6 7 8 9', '4 5 6 7 8 9']);
  });

  test('others are heard however many gifts the player has given to bots, of which the service knows nothing', async () => {
    const told = [says('1', 'Ali', 'selam'), says('2', 'Ali', 'orada mısın')];
    fakeService({
      'GET /v1/tables/a/chat': [{ json: { messages: told.slice(0, 1) } }, { json: { messages: told } }],
    });
    await sit('a');
    await act(async () => {
      for (let gift = 0; gift < 7; gift += 1) chat.addLine('Ben: 🎁 Çay → Bot');
    });
    await wait(2 * CHAT_POLL_MS);
    expect(chat.lines.map(({ text }) => text)).toContain('Ali: orada mısın');
  });

  test('what was said before the match is left out', async () => {
    const told = [says('1', 'Ali', 'Vampir bendim', { beforeMatch: true }), says('2', 'Ali', 'Kim vampir?')];
    fakeService({ 'GET /v1/tables/a/chat': { json: { messages: told } } });
    await sit('a');
    expect(chat.lines.map(({ text }) => text)).toEqual(['Ali: Kim vampir?']);
  });

  test('nothing that a blocked player says or gives is shown, read out or flown', async () => {
    flown.mockClear();
    jest.mocked(AccessibilityInfo.announceForAccessibility).mockClear();
    const told = [
      says('1', 'Ali', 'selam', { userId: 'u2' }),
      says('2', 'Ali', '🎁 Çay → Ben', { userId: 'u2' }),
      says('3', 'Ayşe', 'merhaba', { userId: 'u3' }),
    ];
    fakeService({ 'GET /v1/tables/a/chat': [{ json: { messages: [] } }, { json: { messages: told } }] });
    useAppStore.setState({ blockedUserIds: ['u2'] });
    await sit('a');
    await wait(CHAT_POLL_MS);
    const lines = () => chat.lines.map(({ text }) => text);
    expect([lines(), flown.mock.calls]).toEqual([['Ayşe: merhaba'], []]);
    expect(jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls).toEqual([['Ayşe: merhaba']]);
    // Somebody who is blocked during the match falls silent at once.
    await act(async () => useAppStore.setState({ blockedUserIds: ['u2', 'u3'] }));
    expect(lines()).toEqual([]);
  });

  test('a line stays one and the same when React works the list out again', async () => {
    let clock = 0;
    const watch = jest.spyOn(Date, 'now').mockImplementation(() => clock++);
    shown.clear();
    await sit('dev-1');
    await act(async () => {
      startTransition(() => chat.send('Ben', 'ilk'));
      chat.send('Ben', 'selam');
    });
    watch.mockRestore();
    expect([...shown.values()].sort()).toEqual(['Ben: ilk', 'Ben: selam']);
  });

  test.each(['t-new-1', 'dev-1', ''])('nobody is asked about table "%s"', async (id) => {
    const sent = fakeService({});
    await sit(id);
    await act(async () => chat.send('Ben', 'kimse var mı'));
    await wait(CHAT_POLL_MS);
    expect(sent).toEqual([]);
    expect(chat.lines).toHaveLength(1);
  });
});

describe('a bot in somebody’s place', () => {
  const [me, , ayse] = SEATS;
  const [oguz, hulya] = ['Oğuz', 'Hülya'].map((name) => ({ id: `bot:${name}`, name }));
  const aliLeft = 'Ali masadan ayrıldı, yerine Oğuz oynuyor';
  const told = () => jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.flat();
  let match = 0;
  const goOn = (phase: TableGame['phase'] = 'playing') =>
    useAppStore.setState({
      game: { ...gameInLobby({ id: 't', gameType: 'pisti' } as TableRecord, 1), phase, playId: match },
    });
  const beginAnew = () => {
    match += 1;
    goOn();
  };
  let page: ReactTestRenderer;
  const look = async (seats: typeof SEATS) => {
    await act(async () => page.update(<Table id="t" seats={seats} />));
    return chat.lines.map(({ text }) => text);
  };

  beforeEach(async () => {
    jest.useFakeTimers();
    fakeService({ 'GET /v1/tables/t/chat': { json: { messages: [says('a', 'Ali', 'selam')] } } });
    beginAnew();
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
      'each of two who leave at once',
      [[...SEATS], [me, oguz, hulya]],
      [aliLeft, 'Ayşe masadan ayrıldı, yerine Hülya oynuyor'],
    ],
    [
      'somebody with a long name, by the first one',
      [
        [me, { id: 'u9', name: 'Ayşegül Karadeniz' }, ayse],
        [me, oguz, ayse],
      ],
      ['Ayşegül masadan ayrıldı, yerine Oğuz oynuyor'],
    ],
    ['nobody who sits there as before', [SEATS, [...SEATS]], []],
    ['no bot that follows on a bot, nor a person', [[me, oguz, ayse], [me, hulya, ayse], SEATS], []],
  ])('is told of %s', async (_who, steps, lines) => {
    beginAnew();
    for (const seats of steps) await look(seats);
    expect([told(), chat.lines.slice(1).map(({ text }) => text)]).toEqual([lines, lines]);
  });

  test('stands in the talk from then on, and is read out once', async () => {
    await look([me, oguz, ayse]);
    await act(async () => jest.advanceTimersByTimeAsync(3 * CHAT_POLL_MS));
    expect(await look([me, oguz, ayse])).toEqual(['Ali: selam', aliLeft]);
    expect(told()).toEqual([aliLeft]);
  });

  test('is no news in the next match, nor for another player of this phone', async () => {
    beginAnew();
    expect(await look([me, oguz, ayse])).toEqual(['Ali: selam']);
    useAppStore.setState(({ user }) => ({ user: { ...user, id: 'another' } }));
    expect(await look([ayse, me, hulya])).toEqual(['Ali: selam']);
  });

  test('is told when the player sees the table: after another app, the results of a hand, or with the table made small', async () => {
    AppState.currentState = 'background';
    expect(await look([me, oguz, ayse])).toEqual(['Ali: selam']);
    AppState.currentState = 'active';
    expect(await look([me, oguz, ayse])).toEqual(['Ali: selam', aliLeft]);

    goOn('finished');
    await look([me, oguz, hulya]);
    expect(told()).toEqual([aliLeft]);
    await act(async () => page.unmount());
    goOn();
    await act(async () => {
      page = create(<Table id="t" seats={[me, oguz, hulya]} />);
    });
    expect(told()).toEqual([aliLeft, 'Ayşe masadan ayrıldı, yerine Hülya oynuyor']);
  });
});
