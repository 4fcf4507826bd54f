/*
 * Tests the social layer around a table, which covers gifts, reports and the chat, against a fake
 * service that records requests. Each test seats the player with `sitDown`, acts through button
 * labels or the gift sheet's callbacks, and then compares the requests, the alerts, the chip
 * balance and the calls of the mocked animation. Timers run in real time, so tests wait with
 * `settle` before they check anything delayed.
 */
import { Text, TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../../core/alert';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { installFakeService, type SentServiceRequest } from '../../core/service/fakeService';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { useReportSheet } from '../../core/service/report';
import { useAppStore } from '../../core/store';
import { mapUser } from '../../core/store/records';
import { GiftSheet } from '../gifts/GiftSheet';
import { scopeSeatGifts, useSeatGifts } from '../gifts/seatGifts';
import { TableFxLayer } from '../gifts/TableEffects';
import { TableSocial, tablePlayers } from './TableSocial';
import { TABLE_CHAT_POLL_MS } from './tableChat';

jest.mock('../../platform/secretStore');
/**
 * Jest moves `jest.mock` above the imports and lets its factory refer only to outer variables
 * whose names start with "mock".
 */
const mockGift = jest.fn();
// Fills the ref as it renders, so the table has a `gift` function to call, and the tests can count
// the animations.
jest.mock('../gifts/TableEffects', () => ({
  TableFxLayer: ({ ref }: { ref: { current: unknown } }) => {
    ref.current = { gift: mockGift };
    return null;
  },
}));

/**
 * The index is the seat in the view, and the player sits at 1. The gift sheet counts from the
 * player's own seat instead: 1 is Ali, 2 is Ayşe and 3 is the bot Zeki.
 */
const PLAYERS = [
  { id: 'u3', name: 'Zeki', isBot: true },
  { id: 'u1', name: 'Ben' },
  { id: 'u2', name: 'Ali' },
  { id: 'u4', name: 'Ayşe' },
];
/**
 * Keeps dialogs from opening and records their arguments. The tests read the title from the first
 * and the buttons from the third.
 */
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
const CHAT_REQUEST = 'POST /v1/tables/t1/chat';
/**
 * Contains the encoded id of the thread "c:7", which the fake service returns for `POST
 * /v1/chats`.
 */
const GIFT_REQUEST = 'POST /v1/chats/c%3A7/messages';

let table: ReactTestRenderer;
let sent: SentServiceRequest[];
/**
 * Returns the bodies of the matching requests in the order they were sent. The method and path
 * have to match exactly.
 */
const calls = (call: string) => sent.filter((request) => request.call === call).map(({ body }) => body);
const chips = () => useAppStore.getState().user.chips;
/**
 * Waits inside `act`, so that state updates from timers and responses are applied before the test
 * goes on.
 */
const settle = (ms = 20) => act(() => new Promise((resolve) => setTimeout(resolve, ms)));

/**
 * Returns the buttons unchanged, so that they are in the tree and `press` can find them.
 */
const Social = ({ game = 'pisti', isOut }: { game?: 'pisti' | 'ciz'; isOut?: boolean }) => (
  <TableSocial game={game} dark isOut={isOut} topOffset={50} renderButtons={(buttons) => buttons}>
    <Text>masa</Text>
  </TableSocial>
);
/**
 * Sets the session before the table mounts, so the first render already has a seat. Ali is the
 * only one with a roster entry, which the test of an unreachable player relies on.
 */
async function sitDown(game: 'pisti' | 'ciz' = 'pisti') {
  useGameSession.setState({
    ...initialGameSession(),
    tableId: 't1',
    view: { gameType: game, players: PLAYERS, mySeat: 1 } as never,
    roster: { u2: mapUser({ id: 'u2', name: 'Ali', gender: 'M' }) },
  });
  await act(async () => {
    table = create(<Social game={game} />);
  });
}
/** Milliseconds between two deliberate taps. */
const TAP_PAUSE_MS = 350;
/**
 * Several elements can carry the same label, so this takes the first that also has a handler. It
 * throws if there is none.
 */
const press = (label: string) =>
  act(() => table.root.findAll(({ props }) => props.accessibilityLabel === label && props.onPress)[0].props.onPress());
/**
 * Looks the sheet up at each call, because its props change with every render.
 */
const sheet = () => table.root.findByType(GiftSheet).props;
/**
 * Calls the same `onSend` twice, as a double tap would. Tests that expect one request or one
 * animation thus also check that the second tap has no effect.
 */
async function give(gift: string, seat: number) {
  press('Hediye gönder');
  const { onSend } = sheet();
  act(() => onSend(gift, seat));
  // The sheet is still closing and can be tapped.
  act(() => onSend(gift, seat));
  // Wait for the animation of the gift. It starts only after 300 ms, because views in a test never report their
  // position.
  await settle(700);
}

beforeEach(() => {
  // `mockClear` forgets the recorded calls but keeps the replacement, so dialogs still don't open.
  alerts.mockClear();
  mockGift.mockClear();
  // Tests tell from the balance whether a gift was paid for: 1000 means that nothing was charged,
  // and 749 is the balance in the fake service's answer.
  fakeSignIn({ id: 'u1', name: 'Ben', chips: 1000 });
  sent = installFakeService({
    'GET /v1/tables/t1/chat': { json: { messages: [] } },
    [CHAT_REQUEST]: { json: {} },
    'POST /v1/chats': { json: { thread: { id: 'c:7' } } },
    'GET /v1/chats/c%3A7/messages': { json: { messages: [] } },
    [GIFT_REQUEST]: { json: { chips: 749 } },
  });
});
// Unmounts the table so that its polling doesn't run on into the next test.
afterEach(() => act(() => table.unmount()));

test('charges for a gift, announces it and animates it once', async () => {
  await sitDown();
  await give('tea', 1);
  expect(calls(GIFT_REQUEST)).toMatchObject([{ text: 'Çay hediyesi gönderildi', type: 'gift', giftId: 'tea' }]);
  expect(calls(CHAT_REQUEST)).toEqual([{ text: '🎁 Çay → Ali' }]);
  expect(mockGift).toHaveBeenCalledTimes(1);
  // The fourth argument is the animation's caption.
  expect(mockGift.mock.calls[0][3]).toBe('Çay → Ali');
  expect(chips()).toBe(749);
});

test('neither charges for nor animates a gift for a player who can’t be reached', async () => {
  await sitDown();
  // Seat 2 is Ayşe, who has no roster entry.
  await give('tea', 2);
  expect([calls(GIFT_REQUEST), calls(CHAT_REQUEST), mockGift.mock.calls, chips()]).toEqual([[], [], [], 1000]);
  expect(alerts).toHaveBeenCalledTimes(1);
});

test('refuses a gift that the player can’t afford, even for somebody they know', async () => {
  await sitDown();
  // Seat 1 is Ali, who can be reached, so the balance is the reason for the refusal, as the
  // alert's title confirms.
  await give('rose', 1);
  expect([calls(GIFT_REQUEST), calls(CHAT_REQUEST), mockGift.mock.calls, chips()]).toEqual([[], [], [], 1000]);
  expect(alerts.mock.calls[0][0]).toBe('Yetersiz çip');
});

let seatGifts: (readonly string[])[];
function Seats() {
  // Both calls pass the same name and differ only in the id, so a count by name would show the
  // gift at both seats.
  seatGifts = [useSeatGifts({ id: 'u3', name: 'Zeki: 2' }), useSeatGifts({ id: 'u4', name: 'Zeki: 2' })];
  return null;
}

test('a gift to a bot is free, stays on this phone and counts at its seat, even if all players share a name', async () => {
  scopeSeatGifts(null);
  await sitDown();
  const players = PLAYERS.map((player) => ({ ...player, name: 'Zeki: 2' }));
  act(() => useGameSession.setState({ view: { players, mySeat: 1 } as never }));
  let seats!: ReactTestRenderer;
  act(() => {
    seats = create(<Seats />);
  });
  await give('yacht', 3);
  expect(mockGift).toHaveBeenCalledTimes(1);
  expect([calls(GIFT_REQUEST), calls(CHAT_REQUEST), chips()]).toEqual([[], [], 1000]);
  await settle(700);
  expect(seatGifts).toEqual([['yacht'], []]);
  act(() => seats.unmount());
});

test('explains that gifts are switched off or that guests can’t give any', async () => {
  await sitDown();
  act(() => useAppStore.setState({ featureFlags: { 'chat.gifts': false } }));
  press('Hediye gönder');
  // The empty flags show that gifts are not off when the flag is absent: the alert is now the one
  // for guests.
  act(() => useAppStore.setState(({ user }) => ({ featureFlags: {}, user: { ...user, isGuest: true } })));
  press('Hediye gönder');
  expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Hediyeler kapalı', 'Misafir hesabı']);
  expect(sheet().visible).toBe(false);
});

test('lets guests report people, but not bots, from the dialog that asks for an account', async () => {
  await sitDown();
  act(() => useAppStore.setState(({ user }) => ({ user: { ...user, isGuest: true } })));
  // Presses the gift button and looks for the report button in the dialog that this opens.
  const findReportButton = () => {
    press('Hediye gönder');
    return alerts.mock.lastCall![2]!.find(({ text }) => text === 'Şikayet et');
  };
  act(() => findReportButton()!.onPress!());
  expect(useReportSheet.getState()).toMatchObject({ people: [{ name: 'Ali' }, { name: 'Ayşe' }], refId: 't1' });
  await settle(TAP_PAUSE_MS);
  const seatPlayers = (players: typeof PLAYERS) =>
    act(() => useGameSession.setState({ view: { players, mySeat: 1 } as never }));
  // Leaves Zeki, Ben and Ali, so there is one person to report.
  seatPlayers(PLAYERS.slice(0, 3));
  act(() => findReportButton()!.onPress!());
  expect(useReportSheet.getState()).toMatchObject({ people: [{ id: 'u2', name: 'Ali' }], refId: 't1' });
  await settle(TAP_PAUSE_MS);
  // Leaves the player alone with the bot, so the dialog has no report button.
  seatPlayers(PLAYERS.slice(0, 2));
  expect(findReportButton()).toBeUndefined();
});

test('a player who is out of the game can’t give gifts until the match ends, but can report people', async () => {
  await sitDown();
  const setOut = (isOut: boolean) => act(async () => table.update(<Social isOut={isOut} />));
  await setOut(true);
  await give('tea', 1);
  expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Oyun dışındasın']);
  // Counts only POST requests, since the chat is still polled with GET.
  expect([sheet().visible, sent.filter(({ call }) => call.startsWith('POST')), chips()]).toEqual([false, [], 1000]);
  // The sheet still opens for a player who is out, because it is also the way to report somebody.
  press('Hediye gönder');
  expect(sheet().visible).toBe(true);
  act(() => sheet().onReport(1));
  await settle(300);
  expect(useReportSheet.getState().people).toMatchObject([{ id: 'u2' }]);
  await setOut(false);
  await give('tea', 1);
  expect(chips()).toBe(749);
});

test('reports people, but not bots, with the same avatar as in the gift sheet', async () => {
  await sitDown();
  const { avatarUrl } = useGameSession.getState().roster.u2;
  press('Hediye gönder');
  expect(sheet().targets[0]).toMatchObject({ id: 'u2', avatarUrl });
  // Seat 3 is the bot, so only the report of seat 1 may show up in the list.
  act(() => sheet().onReport(3));
  act(() => sheet().onReport(1));
  await settle(300);
  const target = { id: 'u2', name: 'Ali', avatarUrl };
  expect(useReportSheet.getState()).toMatchObject({ people: [target], context: 'table', refId: 't1' });
});

test('sends a message once, and only closes the field if it is empty', async () => {
  await sitDown();
  press('Masaya yaz');
  act(() => table.root.findByType(TextInput).props.onChangeText('  selam '));
  press('Gönder');
  await settle(TAP_PAUSE_MS);
  // The field is empty now, so sending closes it without a second request.
  press('Masaya yaz');
  press('Gönder');
  await settle();
  expect(calls(CHAT_REQUEST)).toEqual([{ text: 'selam' }]);
  expect(table.root.findAllByType(TextInput)).toEqual([]);
  // The fake chat returns no messages, so the text on the screen comes from this phone itself.
  expect(JSON.stringify(table.toJSON())).toContain(': selam');
});

test('keeps an unsent message while the table is minimized', async () => {
  await sitDown();
  press('Masaya yaz');
  act(() => table.root.findByType(TextInput).props.onChangeText('Bu el'));
  // Minimizing unmounts the table, so the draft has to be kept outside it.
  act(() => table.unmount());
  await sitDown();
  press('Masaya yaz');
  expect(table.root.findByType(TextInput).props.value).toBe('Bu el');
  press('Gönder');
  await settle(TAP_PAUSE_MS);
  press('Masaya yaz');
  expect(table.root.findByType(TextInput).props.value).toBe('');
});

test('polls the chat only while the player has the seat', async () => {
  await sitDown();
  const countPolls = () => calls('GET /v1/tables/t1/chat').length;
  // Waits slightly longer than one interval, so that at least two polls are counted.
  await settle(TABLE_CHAT_POLL_MS + 100);
  const before = countPolls();
  expect(before).toBeGreaterThan(1);
  // The table stays mounted here, so it is the lost seat that has to stop the polling.
  act(() => useGameSession.setState({ removed: 'away' }));
  await settle(TABLE_CHAT_POLL_MS + 100);
  expect(countPolls()).toBe(before);
});

test('has no separate chat in a game whose chat consists of guesses', async () => {
  await sitDown('ciz');
  expect(table.root.findAll(({ props }) => props.accessibilityLabel === 'Masaya yaz')).toEqual([]);
  await give('tea', 1);
  // The gift is still paid for, but it isn't announced in the chat, and the chat isn't polled.
  expect([calls(GIFT_REQUEST).length, calls(CHAT_REQUEST).length, calls('GET /v1/tables/t1/chat').length]).toEqual([
    1, 0, 0,
  ]);
  expect(mockGift).toHaveBeenCalledTimes(1);
  expect(table.root.findAllByType(TableFxLayer)).toHaveLength(1);
});

// With `mySeat` 2, the order is 2, 3, 0, 1. The seat 7 doesn't exist among two, so the given order
// stays, and an empty seat keeps its place with an empty name.
test.each([
  ['starting with the player’s own', { players: PLAYERS, mySeat: 2 }, ['Ali', 'Ayşe', 'Zeki', 'Ben']],
  ['starting with the player, who is found by id', { seats: PLAYERS }, ['Ben', 'Ali', 'Ayşe', 'Zeki']],
  ['in the given order for an onlooker', { players: PLAYERS.slice(2) }, ['Ali', 'Ayşe']],
  ['including an empty one', { players: [null, PLAYERS[1]], mySeat: 7 }, ['', 'Ben']],
  ['as an empty list without a table', null, []],
])('returns the seats %s', (_order, view, names) => {
  expect(tablePlayers(view, {}, 'u1').map(({ name }) => name)).toEqual(names);
});
