/*
 * Mounts the 101 Okey screen against a fake service, mocked navigation and fake timers, then plays
 * the part of the user. A test usually puts a prepared match into the app store with `show`, calls
 * handlers it finds through their props, lets time pass, and checks the store, the notice, the
 * announcements or the sound mock. The page and the store are shared state: `beforeEach` sets the
 * match before it mounts the page, and `afterEach` unmounts it. Tests that swap a store action or
 * the call configuration put it back themselves, because the set-up resets only the match and the
 * connection there.
 */
import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../../core/alert';
import { applyCallConfig } from '../../core/callConfig';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { installFakeService } from '../../core/service/fakeService';
import { TURN_TIMED_OUT_TEXT } from '../../core/service/onlineConnection';
import { useReportSheet } from '../../core/service/report';
import { playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { GameSfx } from '../../platform/sfx';
import { GiftSheet } from '../../table/gifts/GiftSheet';
import { simulateTap } from '../../ui/simulateTap';
import { HOLD_GRACE_MS, isTableVoiceNeeded } from '../../voice/tableVoiceHolds';
import { MessageModal } from '../tilekit/MessageModal';
import { Okey101Screen } from './Okey101Screen';
import { get101Game } from './play/record';
import { newTestMeld, parseNamedTiles, sitInTestLobby, testGameOnMyTurn } from './play/testTable';
import { RoundResults } from './Results';
import { okey101TurnFacts, okey101TurnLabel } from './tableFacts';

/**
 * One object serves every render, so a test can look up the listeners that the screen registered
 * and call them itself. The `mock` prefix is what lets Jest's hoisted factory below refer to it.
 */
const mockNavigation = {
  addListener: jest.fn((_event: string, _listener: (event: object) => void) => () => {}),
  popTo: jest.fn(),
  navigate: jest.fn(),
  dispatch: jest.fn(),
};
// The page is rendered without a navigation container, where the real versions of these two hooks
// would fail. The rest of the module stays real.
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  // Jest moves the mock above the imports, so the object may be read only when the hook runs.
  // Reading it directly in the factory could happen before it is initialised.
  useNavigation: () => mockNavigation,
  useIsFocused: () => true,
}));
// Only the lowest layer is replaced. `playGameSfx` stays real, so its handling of muted sound is
// still under test.
jest.mock('../../platform/sfx', () => ({ GameSfx: { playFx: jest.fn() } }));

const RACK = 'r5 r6 r7 k1 k9 b2 b4 b10';
let page: ReactTestRenderer;
/**
 * The async `act` lets effects and resolved promises finish before the test goes on.
 */
const show = (game: ReturnType<typeof testGameOnMyTurn>) => act(async () => useAppStore.setState({ game }));
/**
 * Takes the first match in tree order, which is the outermost element with this prop, and throws
 * if there is none. Call it again after each change, as the props returned are those of one
 * render.
 */
const findProps = (name: string) => page.root.findAll(({ props }) => props[name] !== undefined)[0].props;
/**
 * Returns the props of the innermost element with this label. Its `onPress` is the one that filters out accidental
 * taps.
 */
const button = (label: string) =>
  page.root.findAll(({ props }) => props.accessibilityLabel === label && props.onPress).at(-1)!.props;

beforeEach(async () => {
  // This has to come before the render, or timers started by the screen would run in real time.
  jest.useFakeTimers();
  installFakeService({});
  fakeSignIn({ id: 'ben' });
  // Clears the recorded calls but keeps the implementations, so `addListener` still returns an
  // unsubscribe function and its calls belong to the new page alone.
  jest.clearAllMocks();
  useAppStore.setState({ game: testGameOnMyTurn(RACK), online: null });
  await act(async () => {
    page = create(<Okey101Screen />);
  });
});
afterEach(() => act(async () => page.unmount()));

test('keeps the sound muted in the next hand but clears the selection, and delays the results while the gift sheet is open', async () => {
  await act(async () => button('Ses').onPress());
  await act(async () => button('Hediye gönder').onPress());
  expect(page.root.findByType(GiftSheet).props.visible).toBe(true);
  await act(async () => findProps('onDoubleSelect').onSelect('r5'));
  expect(findProps('onDoubleSelect').selected).toEqual(['r5']);

  await show(testGameOnMyTurn(RACK, { phase: 'finished' }));
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
  // The hand is over, but the open sheet keeps the table on screen however long the player takes.
  await wait(10_000);
  expect(page.root.findByType(GiftSheet).props.visible).toBe(true);
  await act(async () => page.root.findByType(GiftSheet).props.onClose());
  // React applies updates when `act` ends, so a timer started by an effect of the first wait
  // exists only in the second. One wait of 5000 ms wouldn't be the same.
  await wait(1000);
  await wait(4000);
  expect(page.root.findAllByType(GiftSheet)).toEqual([]);
  await show(testGameOnMyTurn(RACK, { round: 2 }));
  expect(findProps('onDoubleSelect').selected).toEqual([]);
  expect(page.root.findByType(GiftSheet).props.visible).toBe(false);
  // Called directly, because the mute must hold for any sound of the game and not just for those
  // of the screen.
  playGameSfx('draw');
  expect(GameSfx.playFx).not.toHaveBeenCalled();
  await act(async () => button('Ses').onPress());
  playGameSfx('open');
  expect(GameSfx.playFx).toHaveBeenCalledTimes(1);
});

test('deselects a tile that the timeout has thrown', async () => {
  await act(async () => findProps('onDoubleSelect').onSelect('k9'));
  await act(async () => findProps('onDoubleSelect').onSelect('r5'));
  // The new rack lacks k9 while r5 is still there, so only k9 may leave the selection.
  await show(testGameOnMyTurn(RACK.replace('k9 ', ''), { turnSeq: 9 }));
  expect(findProps('onDoubleSelect').selected).toEqual(['r5']);
});

test('shows for some seconds that the player was too late, and again after the next timeout', async () => {
  const isTooLateShown = () => page.root.findAll(({ props }) => props.children === TURN_TIMED_OUT_TEXT).length > 0;
  // Seat 1 being on turn means that the player's turn has passed, while 0 means it is still
  // theirs. The last 1 checks that a notice that has run out can appear again.
  for (const turnIndex of [1, 0, 1]) {
    await show(testGameOnMyTurn(RACK, { turnIndex, isLate: true }));
    // Then the service notices that the player is back.
    await show(testGameOnMyTurn(RACK, { turnIndex, isLate: false }));
    // `isLate` is already false here, so the notice has to outlast the flag that caused it.
    expect(isTooLateShown()).toBe(turnIndex === 1);
    await act(async () => jest.advanceTimersByTimeAsync(6000));
    expect(isTooLateShown()).toBe(false);
  }
});

/**
 * The three runs are worth 33 + 36 + 36 = 105 points, which is enough to open. y2 and y5 stay
 * behind and form nothing, so a second attempt to open must fail.
 */
const MELDS_ON_RACK = 'r10 r11 r12 - k11 k12 k13 - b11 b12 b13 - y2 y5';
/**
 * The label lists the tiles of the meld, so it changes once r9 is added. The second tap therefore
 * looks for the longer label.
 */
const MELD = 'Bu pere taş işle: Kırmızı 6, Kırmızı 7, Kırmızı 8';

// The columns are the label to tap, the milliseconds between the two taps, a tile selected in
// between, and the title of the expected notice. A second tap after 300 ms passes silently as part
// of a double tap, but after 600 ms it counts as a new attempt. Selecting y2 in between also makes
// it a new attempt, even at 300 ms.
test.each([
  ['a quick double tap opens the hand', 'SERİ AÇ', 120, '', undefined],
  ['a slow double tap opens the hand', 'SERİ AÇ', 300, '', undefined],
  ['a slow double tap adds a tile to a meld', MELD, 300, '', undefined],
  ['the player soon tries to add a wrong tile', MELD, 300, 'y2', 'İşlenemedi'],
  ['the player later tries to open more', 'SERİ AÇ', 600, '', 'Seri açılamadı'],
])('shows the right notice, if any, when %s', async (_when, label, wait, nextTile, title) => {
  // The meld cases start with an opened hand and r9, which continues r6 r7 r8. The others start
  // unopened with the runs still on the rack.
  const isMeld = label === MELD;
  const tableMelds = isMeld ? [newTestMeld('m1', 'r6 r7 r8')] : [];
  await show(testGameOnMyTurn(isMeld ? 'r9 y2 y5' : MELDS_ON_RACK, { tableMelds }, { opened: isMeld }));
  if (isMeld) await act(async () => findProps('onDoubleSelect').onSelect('r9'));
  await act(async () => simulateTap(button(label).onPress));
  await act(async () => jest.advanceTimersByTimeAsync(wait));
  if (nextTile) await act(async () => findProps('onDoubleSelect').onSelect(nextTile));
  await act(async () => simulateTap(button(isMeld ? `${MELD}, Kırmızı 9` : label).onPress));
  expect(get101Game(useAppStore.getState())?.players[0].opened).toBe(true);
  expect(page.root.findByType(MessageModal).props.notice?.title).toBe(title);
});

test('a bot that starts a hand throws a tile without seeming to draw one', async () => {
  await act(async () => {
    // Deals again until somebody other than seat 0 starts, since otherwise no bot would make the
    // first throw.
    do {
      sitInTestLobby();
      useAppStore.getState().startGameFromLobby();
    } while (get101Game(useAppStore.getState())?.starterIndex === 0);
  });
  await act(async () => jest.advanceTimersByTimeAsync(10_000));
  // A thrown tile knocks on the table. A drawn one would have clicked first.
  expect(jest.mocked(GameSfx.playFx).mock.calls[0][0]).toMatch(/^table/);
});

test("doesn't ask the player to draw while the service has yet to send the drawn tile", async () => {
  // The silent case runs first, because a notice left from the other one could still be open.
  for (const drawing of [true, false]) {
    await show(testGameOnMyTurn(RACK, { drawnThisTurn: false, drawing }));
    await act(async () => findProps('onDoubleSelect').onDoubleSelect('r5'));
    expect(page.root.findByType(MessageModal).props.notice?.title).toBe(drawing ? undefined : 'Önce çek');
  }
});

test.each([
  ['the last tile, which ends the hand', 'r5', undefined],
  ['another tile that fits a meld', 'r5 k9', 'Uyarı'],
])('shows the right notice after throwing %s', async (_which, rack, title) => {
  // The store outlives the test, so the real action is kept here and put back at the end.
  const { discardTile } = useAppStore.getState();
  // Accept the throw without ending the hand, as if the service hadn't reported the result yet.
  useAppStore.setState({ discardTile: () => ({ ok: true }) });
  // r5 fits in front of r6 r7 r8 in both cases. What differs is whether a tile is left on the rack
  // after the throw.
  await show(testGameOnMyTurn(rack, { tableMelds: [newTestMeld('m1', 'r6 r7 r8')] }, { opened: true }));
  await act(async () => findProps('onDoubleSelect').onDoubleSelect('r5'));
  expect(page.root.findByType(MessageModal).props.notice?.title).toBe(title);
  useAppStore.setState({ discardTile });
});

test.each([
  ['the player has thrown their last tile', '', {}, ''],
  ['the player has thrown a tile and the stock is empty', 'r5 r6', { stockCount: 0 }, ''],
  ["the player's discard from the previous round is on top again", 'r5 r6', {}, 'TAŞ AT'],
])('shows the right prompt when %s', async (_when, rack, changes, prompt) => {
  const [mine] = parseNamedTiles('k9');
  // The same tile is on top of the pile and is also seat 0's last discard in all three cases. That
  // alone therefore can't show that the player has thrown in this turn, as the last case still
  // expects a prompt to throw.
  const discard = { discard: [mine], lastDiscardBySeat: [mine, null, null, null] };
  const game = testGameOnMyTurn(rack, { online: true, ...discard, ...changes }, { opened: true });
  expect(okey101TurnLabel(game, okey101TurnFacts(game))).toBe(prompt);
});

test.each([
  ["before the player's turn", { turnIndex: 3 }, 'stock'],
  ['on the other, empty pile', {}, 'incoming'],
] as const)('a draw works right after repeated taps %s', async (_when, before, first) => {
  // These handlers come from the first render and are used after the match has changed, so they
  // must read the current state when called.
  const { stock, incoming } = findProps('draws').draws;
  await show(testGameOnMyTurn(RACK, { ...before, drawnThisTurn: false }));
  // Three refused taps, 200 ms apart. They must not make the valid tap that follows look like
  // another accidental one.
  for (let time = 0; time < 3; time += 1) {
    await act(async () => (first === 'stock' ? stock : incoming).onTap());
    await act(async () => jest.advanceTimersByTimeAsync(200));
  }
  await show(testGameOnMyTurn(RACK, { drawnThisTurn: false }));
  await act(async () => stock.onTap());
  expect(get101Game(useAppStore.getState())?.drawnThisTurn).toBe(true);
});

// Both players hold a full turn's tiles, and `turnSeq` tells them apart. At 0 nobody has drawn
// yet, so the banner asks for a throw instead of claiming a draw.
test.each([
  ['has taken the only discard', 1, 'ZATEN ÇEKTİN'],
  ['starts the hand with an extra tile', 0, 'TAŞ AT'],
])('refuses a draw with the right banner if the player %s', async (_who, turnSeq, banner) => {
  await show(testGameOnMyTurn(RACK, { turnSeq }));
  await act(async () => findProps('draws').draws.stock.onTap());
  expect(AccessibilityInfo.announceForAccessibility).toHaveBeenLastCalledWith(banner);
});

test("going back leaves the table's screen but not the running match", async () => {
  // Calls the screen's own listener with a stand-alone event, as the navigator would before it
  // removes the screen.
  const [, listener] = mockNavigation.addListener.mock.calls.find(([event]) => event === 'beforeRemove')!;
  const event = { preventDefault: jest.fn() };
  listener(event);
  expect(event.preventDefault).toHaveBeenCalled();
  expect(mockNavigation.popTo).toHaveBeenCalledWith('Main');
  expect(useAppStore.getState().game?.phase).toBe('playing');
});

// Both responses have status 404. Only the one whose JSON names the error ends the match, so the
// status alone must not be enough.
test.each([
  ['ends if its table is gone because another window gave it up', { status: 404, json: { error: 'not_found' } }, null],
  ['continues if a captive portal responds', { status: 404, text: 'a network’s own page' }, 'playing'],
])('a match on this phone %s', async (_why, response, phase) => {
  const alert = jest.spyOn(AppAlert, 'alert').mockImplementation();
  installFakeService({ 'GET /v1/tables/t1/chat': response });
  await show(testGameOnMyTurn(RACK, { tableId: 't1' }));
  await act(async () => jest.advanceTimersByTimeAsync(5000));
  // A match that has ended is gone from the store, and `?? null` makes that comparable with the
  // table's null.
  expect(useAppStore.getState().game?.phase ?? null).toBe(phase);
  expect(alert).toHaveBeenCalledTimes(phase ? 0 : 1);
});

test('lets a guest report people, but not bots, from the gift button, although gifts need an account', async () => {
  await act(async () => useAppStore.setState(({ user }) => ({ user: { ...user, isGuest: true } })));
  const openReportButton = async () => {
    await act(async () => button('Hediye gönder').onPress());
    return page.root
      .findByType(MessageModal)
      .props.notice.buttons.find(({ label }: { label: string }) => label === 'Şikayet et');
  };
  expect(await openReportButton()).toBeUndefined();
  const { players, ...game } = testGameOnMyTurn(RACK, { tableId: 't1' });
  // Only `isBot` changes for seats 2 and 3, so these people keep the ids bot-2 and bot-3 that are
  // expected below.
  const withPeople = players.map((player, seat) => (seat > 1 ? { ...player, isBot: false } : player));
  await show({ ...game, players: withPeople });
  const { onPress } = await openReportButton();
  await act(async () => onPress());
  await act(async () => jest.advanceTimersByTime(250));
  expect(useReportSheet.getState()).toMatchObject({ people: [{ id: 'bot-2' }, { id: 'bot-3' }], refId: 't1' });
});

test('people at the table can keep talking during the results of a hand', async () => {
  await act(async () => applyCallConfig({ ready: true, table: { ready: true } }));
  await show(testGameOnMyTurn(RACK, { tableId: 't1' }));
  await show(testGameOnMyTurn(RACK, { tableId: 't1', phase: 'finished' }));
  await act(async () => jest.advanceTimersByTimeAsync(10_000));
  expect(page.root.findAllByType(RoundResults)).toHaveLength(1);
  // The results replace the voice button, so the button no longer keeps the voice chat open. The screen still does.
  await act(async () => jest.advanceTimersByTimeAsync(HOLD_GRACE_MS));
  expect(isTableVoiceNeeded('t1')).toBe(true);
  await act(async () => page.unmount());
  // The hold outlives the screen by the grace time, so it is checked only after that has passed.
  await jest.advanceTimersByTimeAsync(HOLD_GRACE_MS);
  expect(isTableVoiceNeeded('t1')).toBe(false);
  // The configuration isn't part of the page and would carry over into later tests.
  applyCallConfig(null);
});

test('plays the sound for the end of a hand only the first time its results are opened', async () => {
  // The page from the set-up is removed first, so that the finished hand is there from the first
  // render of the new one.
  await act(async () => page.unmount());
  await show(testGameOnMyTurn(RACK, { phase: 'finished', round: 7 }));
  for (let time = 0; time < 2; time += 1) {
    await act(async () => {
      page = create(<Okey101Screen />);
    });
    // The calls aren't cleared between the rounds of the loop, so a count of 1 after the second
    // mount means that it stayed silent.
    expect(GameSfx.playFx).toHaveBeenCalledTimes(1);
    if (time === 0) await act(async () => page.unmount());
  }
});
