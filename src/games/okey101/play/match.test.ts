/*
 * Plays offline matches through the real app store and checks that they survive bots, timeouts,
 * kills, sign-outs and other windows. Fake timers drive the pauses and a seeded Math.random makes
 * each test repeatable. playUntil moves a match forward to a wanted state; many tests then wait a
 * few hundred milliseconds for the delayed save, call killApp and resume. Saves outlive killApp,
 * so the setup removes the one for ben. Messages between windows go through mocks: a test reads
 * what this window sent and feeds it back as if another window had sent it.
 */
import { AppAlert } from '../../../core/alert';
import { fakeSignIn } from '../../../core/service/fakePlayer';
import { installFakeService } from '../../../core/service/fakeService';
import { useAppStore } from '../../../core/store';
import { isTableOpenInOtherWindow, isTablePlayedInOtherWindow } from '../../../core/store/tables/openInOtherWindow';
import {
  isFlagSetInOtherWindow,
  onWindowMessage,
  showFlagToOtherWindows,
  tellWindows,
} from '../../../platform/browserWindows';
import { unencryptedStore } from '../../../platform/unencryptedStore';
import { seededRng } from '../../random';
import { formatTiles } from '../../tilekit/rules/testTiles';
import { secondsLeft, turnDeadline } from '../../tilekit/turnClock';
import { filledTiles } from '../rules/tiles';
import { type GameRecord, get101Game } from './record';
import { savedGameKey, tilesConserved } from './snapshot';
import { killApp, newTestMeld, parseNamedRack, sitInTestLobby, testGameOnMyTurn } from './testTable';

// Jest hoists this call above the imports, so the store already gets the mocks when it loads.
// showFlagToOtherWindows has to return a function, which takes the flag down again.
jest.mock('../../../platform/browserWindows', () => ({
  storageKeyFor: (key: string) => key,
  tellWindows: jest.fn(),
  onWindowMessage: jest.fn(),
  showFlagToOtherWindows: jest.fn(() => jest.fn()),
  isFlagSetInOtherWindow: jest.fn(async () => false),
}));
/**
 * At this point the recorded calls are those made while the modules loaded, so these are the
 * listeners that the app registers on import.
 */
const listeners = jest.mocked(onWindowMessage).mock.calls.map(([listener]) => listener);
const receiveMessage = (message: string) => {
  for (const listener of listeners) listener(message);
};

const app = () => useAppStore.getState();
const game = () => app().game as GameRecord;

beforeEach(async () => {
  jest.useFakeTimers();
  // Deals and bots that use Math.random repeat from run to run, because the generator restarts
  // from the same seed before each test.
  jest.spyOn(Math, 'random').mockImplementation(seededRng(11));
  await unencryptedStore.remove(savedGameKey('ben'));
});

afterEach(() => {
  killApp();
  jest.restoreAllMocks();
  jest.useRealTimers();
});

/**
 * Plays the player's turn: takes the pile's tile if possible, tries to lay tiles from the sorted rack, and ends the
 * turn with a timeout.
 */
function playMyTurn(): void {
  // The stock is used only if the pile's tile is refused. With a tile already drawn, as for the
  // player who starts a hand, neither draw is tried.
  if (!game().drawnThisTurn && !app().drawFromDiscard().ok) app().drawFromStock();
  app().sortMyRack('series');
  app().processPending();
  app().forceTimeoutTurn();
}

/**
 * Steps through the match until done returns true. done runs once before every step, so it may
 * also collect data. On a bot's turn the clock jumps to the next timer, and the step limit turns a
 * stuck match into an error instead of an endless loop.
 */
function playUntil(done: () => boolean): void {
  for (let step = 0; !done(); step++) {
    if (step > 5000) throw new Error('The match stands still');
    if (game().phase === 'finished') app().startNextRound();
    else if (game().turnIndex === 0) playMyTurn();
    else jest.advanceTimersToNextTimer();
  }
}

test('plays whole matches to the end without ever losing a tile', async () => {
  const finishKinds = new Set<string>();
  let opened = 0;
  // The subscriber sees every change of the store, so a tile lost in the middle of a turn is
  // noticed too, not just one missing at the end of a hand.
  const unsubscribe = useAppStore.subscribe((state, previous) => {
    const [now, before] = [get101Game(state), get101Game(previous)];
    if (!now || now === before) return;
    if (!tilesConserved(now)) throw new Error('A tile is lost');
    // A hand that ends without a finishKind is counted under 'stock'.
    if (now.phase === 'finished') finishKinds.add(now.finishKind ?? 'stock');
    if (now.players[0].opened && !before?.players[0].opened) opened++;
  });
  for (let match = 0; match < 15; match++) {
    sitInTestLobby({ rounds: 3 });
    expect(app().startGameFromLobby()).toBe(true);
    const deltas: number[][] = [];
    playUntil(() => {
      // Each finished hand is collected once: the next step either stops, because the match is
      // over, or starts a new hand. The scores must then equal the sum of the deltas for each
      // seat.
      if (game().phase === 'finished') deltas.push(game().roundDeltas!);
      return game().matchOver === true;
    });
    expect(game().round).toBe(3);
    expect(game().players.map((player) => player.score)).toEqual(
      [0, 1, 2, 3].map((seat) => deltas.reduce((sum, hand) => sum + hand[seat], 0)),
    );
    expect(app().startNextRound()).toBe(false);
  }
  unsubscribe();
  // These two limits make sure that the 15 matches really covered opened hands and more than one
  // kind of finish. Otherwise the tile check could pass on very dull games.
  expect(opened).toBeGreaterThan(5);
  expect(finishKinds.size).toBeGreaterThan(1);
  // The save of a finished match is deleted at once, without the usual delay.
  await jest.advanceTimersByTimeAsync(1);
  expect(await app().loadSavedGame()).toBeNull();
});

test('resumes a match that was interrupted during a turn, with every tile in its slot and the owed tile still owed', async () => {
  sitInTestLobby({ rounds: 2 });
  app().startGameFromLobby();
  playUntil(() => game().turnIndex === 0 && game().discard.length > 4 && !game().drawnThisTurn);
  // Moving a tile from slot 3 to slot 27 and drawing into slot 29 gives the rack an order that a
  // resume could not rebuild from the tiles alone.
  app().reorderMyRack(3, 27);
  expect(app().drawFromDiscard(29)).toEqual({ ok: true });
  await jest.advanceTimersByTimeAsync(300);
  const before = game();

  killApp();
  expect(await app().loadSavedGame()).toMatchObject({ tableName: 'Deneme', round: before.round, maxRounds: 2 });
  expect(await app().resumeSavedGame()).toBe(true);
  // The user object is the one exception: a resumed match takes the player's record from the
  // store, not from the save.
  expect(game()).toEqual({
    ...before,
    players: [{ ...before.players[0], user: app().user }, ...before.players.slice(1)],
  });
  expect(game().players[0].rack[29]?.id).toBe(game().discardDrawTileId);
  // The tile taken from the pile can't simply be thrown back, and this duty has to survive the
  // resume. Playing on to the end shows that the match isn't stuck because of it.
  expect(app().discardTile(game().discardDrawTileId!).ok).toBe(false);
  playUntil(() => game().matchOver === true);
});

test('gives a full turn to a player who signed out on their turn and comes back later', async () => {
  sitInTestLobby();
  app().startGameFromLobby();
  playUntil(() => game().turnIndex === 0);
  expect(secondsLeft(turnDeadline(game()))).toBe(60);
  app().endPlaySession();
  useAppStore.setState({ game: null });
  // Five minutes pass, far more than the 60 seconds of a turn. The time away must not count
  // against the player.
  await jest.advanceTimersByTimeAsync(300_000);
  expect(await app().resumeSavedGame()).toBe(true);
  expect(secondsLeft(turnDeadline(game()))).toBe(60);
});

test('ends the match in this window when another one resumes it, and lets the player take it back', async () => {
  const alert = jest.spyOn(AppAlert, 'alert').mockImplementation();
  fakeSignIn({ id: 'ben' });
  sitInTestLobby();
  app().startGameFromLobby();
  playUntil(() => game().turnIndex === 0);
  await jest.advanceTimersByTimeAsync(300);
  killApp();
  // Get the message that a window sends when it resumes the match.
  await app().resumeSavedGame();
  const message = jest.mocked(tellWindows).mock.lastCall![0];
  const { turnSeq } = game();
  // A longer message that merely starts with the same text concerns something else, so a
  // comparison by prefix would end the wrong match.
  receiveMessage(`${message}3`);
  expect(alert).not.toHaveBeenCalled();

  receiveMessage(message);
  expect(app()).toMatchObject({ game: null, online: { status: 'error' } });
  // The question stays open for 100 seconds. The turnSeq checked below shows that no turn was
  // played or timed out in the meantime.
  await jest.advanceTimersByTimeAsync(100_000);
  const [, , buttons] = alert.mock.calls[0];
  buttons?.find(({ text }) => text === 'Burada oyna')?.onPress?.();
  // Advancing by zero fires no later timer but lets the pending promises of the resume settle.
  await jest.advanceTimersByTimeAsync(0);
  expect(app()).toMatchObject({ game: { turnSeq }, online: null });

  // This time the match ends in the other window before the player takes it back.
  receiveMessage(message);
  // Deleting the save here has the same effect as the other window finishing the match: the button
  // finds nothing to resume and the player gets a message instead of a game.
  await app().discardSavedGame();
  alert.mock.lastCall?.[2]?.find(({ text }) => text === 'Burada oyna')?.onPress?.();
  await jest.advanceTimersByTimeAsync(0);
  expect(app()).toMatchObject({ game: null, online: { status: 'error', info: 'Bu maç bitti.' } });
});

test('tells other windows that this one plays a match, until the player gives up the match in one of them', async () => {
  const flags = new Set<string>();
  // Flags live in a set that both mocks share. The returned function removes the flag, just as the
  // app expects when it stops showing it.
  jest.mocked(showFlagToOtherWindows).mockImplementation((flag) => {
    flags.add(flag);
    return () => flags.delete(flag);
  });
  jest.mocked(isFlagSetInOtherWindow).mockImplementation(async (flag) => flags.has(flag));
  fakeSignIn({ id: 'ben' });
  sitInTestLobby();
  app().startGameFromLobby();
  await jest.advanceTimersByTimeAsync(300);
  // Run the checks as another window would.
  const checkElsewhere = () =>
    Promise.all([isTableOpenInOtherWindow, isTablePlayedInOtherWindow].map((check) => check('t-new-1')));
  expect(await checkElsewhere()).toEqual([true, true]);

  const { game: played } = app();
  await app().discardSavedGame();
  // Giving up happens in this same store, so the game is put back to play the part of the window
  // that still shows the match when the message arrives.
  useAppStore.setState({ game: played });
  receiveMessage(jest.mocked(tellWindows).mock.lastCall![0]);
  expect(app()).toMatchObject({ game: null, online: { status: 'error', info: 'Bu masadan ayrıldın.' } });
  expect(await checkElsewhere()).toEqual([false, false]);
});

test('finishes a bot turn only once if the phone killed the app during it', async () => {
  sitInTestLobby();
  app().startGameFromLobby();
  playUntil(() => game().turnIndex === 1 && game().drawnThisTurn);
  await jest.advanceTimersByTimeAsync(300);
  const { turnSeq, players } = game();
  killApp();
  await app().resumeSavedGame();
  expect(filledTiles(game().players[1].rack)).toEqual(filledTiles(players[1].rack));
  // The pauses after a resume add up to 4600 ms. At 4599 ms the turn is still open, and at 4600 ms
  // it ends. The rack compared above already holds the drawn tile, so the bot has not drawn again.
  jest.advanceTimersByTime(800 + 1600 + 2200 - 1);
  expect(game().turnSeq).toBe(turnSeq);
  jest.advanceTimersByTime(1);
  expect(game().turnSeq).toBe(turnSeq + 1);
});

test('counts turns from zero if the saved match has no turn count', async () => {
  sitInTestLobby();
  app().startGameFromLobby();
  playUntil(() => game().turnIndex === 0);
  // The save is written without turnSeq. A count that started from undefined would become NaN, so
  // the first finished turn has to give 1.
  const { turnSeq, ...uncounted } = game();
  useAppStore.setState({ game: uncounted });
  await jest.advanceTimersByTimeAsync(300);
  killApp();
  await app().resumeSavedGame();
  app().forceTimeoutTurn();
  expect(game().turnSeq).toBe(1);
});

test('a bot that starts a hand lays tiles without drawing, even if an older version has saved the match', () => {
  const saved = testGameOnMyTurn('y1', { turnIndex: 1, turnSeq: 0, drawnThisTurn: false });
  // The bot holds 22 tiles, so it must throw without drawing. The first nine form three runs worth
  // 33 + 36 + 36 = 105 points, enough to open with 101. The other 13 are spaced two apart within
  // each colour and form no run.
  saved.players[1].rack = parseNamedRack('r10 r11 r12 k11 k12 k13 b11 b12 b13 b1 b3 b5 b7 b9 k2 k4 k6 k8 y2 y4 y6 y8');
  useAppStore.setState({ game: saved });
  app().runBotTurnIfNeeded();
  jest.advanceTimersByTime(1600 + 2200);
  // An unchanged stock proves that the bot drew nothing, although drawnThisTurn was false in the
  // saved match.
  expect(game()).toMatchObject({ turnSeq: 1, stock: saved.stock });
  expect(game().tableMelds).toHaveLength(3);
});

test('a timeout puts pending melds back on the rack, except for the tile that it throws', () => {
  sitInTestLobby();
  app().startGameFromLobby();
  const hand = 'r5 r6 r7 b2 b9 k4 k13';
  useAppStore.setState({ game: testGameOnMyTurn(hand, { pendingMelds: [newTestMeld('laid', 'y1 y2 y3')] }) });
  app().forceTimeoutTurn();
  const { pendingMelds, players, discard } = game();
  expect(pendingMelds).toEqual([]);
  // One of the ten tiles has been thrown, and which one doesn't matter. Rack and discard pile
  // together must hold the seven tiles of the hand and the three of the meld, each exactly once.
  const all = [...filledTiles(players[0].rack), ...discard].map(({ id }) => id);
  expect(all.sort()).toEqual(`${hand} y1 y2 y3`.split(' ').sort());
});

test('marks the player as late after a timeout, until their next draw', () => {
  sitInTestLobby();
  app().startGameFromLobby();
  playUntil(() => game().turnIndex === 0);
  app().forceTimeoutTurn();
  // The three bots play their turns here. The mark has to last through them, since only the
  // player's own draw clears it.
  while (game().turnIndex !== 0) jest.advanceTimersToNextTimer();
  expect(game()).toMatchObject({ phase: 'playing', isLate: true });
  app().drawFromStock();
  expect(game()).toMatchObject({ drawnThisTurn: true, isLate: false });
});

test('a resume puts pending melds back on the rack, and deals the next hand after a finished one', async () => {
  sitInTestLobby({ rounds: 2 });
  app().startGameFromLobby();
  playUntil(() => game().turnIndex === 0 && game().drawnThisTurn === false);
  app().drawFromStock();
  const held = game().players[0].rack;
  const laid = filledTiles(held).slice(0, 3);
  // The first three tiles are moved from the rack to a pending meld by hand. They needn't form a
  // valid run, because the test only checks that a resume returns them.
  const withPending: GameRecord = {
    ...game(),
    players: game().players.map((player, seat) =>
      seat === 0 ? { ...player, rack: held.map((tile) => (tile && laid.includes(tile) ? null : tile)) } : player,
    ),
    pendingMelds: [{ id: 'meld-1', ownerIndex: 0, kind: 'seri', tiles: laid }],
  };
  useAppStore.setState({ game: withPending });
  await jest.advanceTimersByTimeAsync(300);
  killApp();
  await app().resumeSavedGame();
  expect(game().pendingMelds).toEqual([]);
  expect(filledTiles(game().players[0].rack)).toHaveLength(filledTiles(held).length);

  playUntil(() => game().phase === 'finished');
  const { starterIndex, players } = game();
  await jest.advanceTimersByTimeAsync(300);
  killApp();
  expect(await app().resumeSavedGame()).toBe(true);
  // The start passes to the next seat and wraps around: after starter 3 comes starter 0. The
  // scores carry over, so the finished hand is neither lost nor counted twice.
  expect(game()).toMatchObject({ phase: 'playing', round: 2, starterIndex: (starterIndex! + 1) % 4 });
  expect(game().players.map((player) => player.score)).toEqual(players.map((player) => player.score));
});

test('a sign-out keeps a paid match for its player, who gives up the seat by declining it', async () => {
  const sent = installFakeService({ 'POST /v1/tables/12/leave': { json: { chips: 900 } } });
  const signIn = () => fakeSignIn({ id: 'ben', chips: 1000 });
  signIn();
  sitInTestLobby({ id: '12', playId: 7 });
  app().startGameFromLobby();
  playUntil(() => game().turnIndex === 0);
  const { turnSeq } = game();
  app().logout();
  expect(app().game).toBeNull();
  // The app also signs out if the service rejects the session at the next start.
  app().logout();
  // The wait gives a wrongly sent leave request time to show up in sent. The save is still there,
  // but it isn't offered while ben is signed out.
  await jest.advanceTimersByTimeAsync(5000);
  expect(await app().loadSavedGame()).toBeNull();

  signIn();
  expect(await app().resumeSavedGame()).toBe(true);
  expect(game().turnSeq).toBe(turnSeq);
  // So far the service has heard only of the start. Signing out, even twice, must not give up the
  // seat.
  expect(sent.map(({ call }) => call)).toEqual(['POST /v1/tables/12/start']);
  app().logout();
  signIn();
  await app().discardSavedGame();
  await jest.advanceTimersByTimeAsync(0);
  const left = sent.filter(({ call }) => call.endsWith('/leave')).map(({ body }) => body);
  // Declining the match sends the one leave request. It names playId 7, the match that was
  // declined.
  expect(left).toMatchObject([{ abandon: false, playId: 7 }]);
  expect(await app().loadSavedGame()).toBeNull();
});

/**
 * Builds the service's answer for a table where ben still plays match 7. Each case below changes
 * one field of it.
 */
const runningTable = (changes: object = {}) => ({
  json: { table: { id: '12', status: 'playing', playId: 7, players: [{ user: { id: 'ben' } }], ...changes } },
});

// Without a clear answer the match is kept. Both 404 cases show the difference: an HTML page may
// come from a captive portal, while the JSON error not_found comes from the service itself.
test.each([
  ['the match is still running at the service', runningTable(), true],
  ['there is no network', 'offline', true],
  ['a captive portal responds', { status: 404, text: '<html>' }, true],
  ['the seat is gone', runningTable({ players: [] }), false],
  ['the table is gone', { status: 404, json: { error: 'not_found' } }, false],
  ['the match ended on another phone', runningTable({ status: 'full' }), false],
  ['the table already plays the next match', runningTable({ playId: 8 }), false],
] as const)(
  'keeps a saved match only if it may still pay, and never gives up the seat: %s',
  async (_why, now, isKept) => {
    const sent = installFakeService({
      'POST /v1/tables/12/start': { json: { chips: 900 } },
      'GET /v1/tables/12': now,
    });
    fakeSignIn({ id: 'ben', chips: 1000 });
    sitInTestLobby({ id: '12', playId: 7 });
    app().startGameFromLobby();
    await jest.advanceTimersByTimeAsync(400);
    killApp();
    // loadSavedGame gives null for a dropped match, which the optional chaining turns into
    // undefined.
    expect((await app().loadSavedGame())?.tableId).toBe(isKept ? '12' : undefined);
    expect(await app().resumeSavedGame()).toBe(isKept);
    expect(sent.some(({ call }) => call.endsWith('/leave'))).toBe(false);
  },
);

test('offers a match from the day before only once the service confirms that it is still running', async () => {
  installFakeService({ 'POST /v1/tables/12/start': 'offline', 'GET /v1/tables/12': ['offline', runningTable()] });
  fakeSignIn({ id: 'ben', chips: 1000 });
  sitInTestLobby({ id: '12' });
  app().startGameFromLobby();
  await jest.advanceTimersByTimeAsync(400);
  killApp();
  // The clock jumps ahead by 30 hours without firing timers. The fake service answers the first
  // check with 'offline' and the second with the running table, so the first refusal must not have
  // deleted the save.
  jest.setSystemTime(Date.now() + 30 * 3_600_000);
  expect(await app().loadSavedGame()).toBeNull();
  expect(await app().loadSavedGame()).toMatchObject({ tableId: '12' });
});

describe('the deal of a match', () => {
  // isUnderWay tells the start that the match has already begun. With the same playId, such a
  // start has to bring back the same match, from the save or by dealing it again.
  const startMatch = async (isUnderWay: boolean, playId?: number) => {
    sitInTestLobby({ id: '12', playId, rounds: 3 });
    app().startGameFromLobby({ isUnderWay });
    await jest.advanceTimersByTimeAsync(0);
  };
  /** Returns everything in the match that was decided at random. */
  const dealt = () => {
    // The tiles are turned into text, so two deals can be compared as plain strings.
    const { stock, indicator, players, starterIndex } = game();
    const seats = players.map(({ rack, botSkill }) => [formatTiles(rack), botSkill]);
    return JSON.stringify([formatTiles(stock), formatTiles([indicator]), starterIndex, seats]);
  };

  beforeEach(() => {
    installFakeService({ 'POST /v1/tables/12/start': { json: { chips: 900 } }, 'GET /v1/tables/12': 'offline' });
    fakeSignIn({ id: 'ben', chips: 1000 });
  });

  test("is repeated hand by hand on a phone that can't store anything", async () => {
    // Every write fails, so the second start can't find a save. Math.random has moved on by then
    // as well, and a deal based on it would differ.
    jest.spyOn(unencryptedStore, 'set').mockResolvedValue(false);
    const hands = [];
    for (let start = 0; start < 2; start += 1) {
      await startMatch(start > 0, 1_798_633_330_397);
      const first = dealt();
      playUntil(() => game().phase === 'finished');
      app().startNextRound();
      hands.push([first, dealt()]);
      killApp();
    }
    expect(hands[1]).toEqual(hands[0]);
    // Another match id has to give another deal; otherwise the equality above would prove nothing.
    await startMatch(true, 1_798_633_390_397);
    expect(hands[0]).not.toContain(dealt());
  });

  test('is random at a table without a match id', async () => {
    await startMatch(false);
    const first = dealt();
    await startMatch(false);
    expect(dealt()).not.toBe(first);
  });

  test('is saved right after a draw, however long the player keeps sorting the rack', async () => {
    await startMatch(false, 7);
    playUntil(() => game().turnIndex === 0 && !game().drawnThisTurn);
    app().drawFromStock();
    const { turnSeq, stock } = game();
    // The five sorts take 500 ms with never more than 100 ms between changes. If each change
    // restarted the delay of the save, the draw would still be unsaved when the app is killed.
    for (let sorts = 0; sorts < 5; sorts += 1) {
      app().sortMyRack(sorts % 2 === 0 ? 'series' : 'pairs');
      await jest.advanceTimersByTimeAsync(100);
    }
    killApp();
    await startMatch(true, 7);
    expect(game()).toMatchObject({ turnSeq, stock, drawnThisTurn: true });
  });
});

describe('during the pauses of a bot turn', () => {
  /** Starts games until the bot at seat 1 begins, and stops in the pause before its throw. */
  function startBeforeThrow(): void {
    // The starter is random, so new games are dealt until seat 1 begins.
    do {
      sitInTestLobby();
      app().startGameFromLobby();
    } while (game().starterIndex !== 1);
    // The bot waits 900 and 1600 ms, then 2200 ms before the throw. This stops 1000 ms into that
    // last pause, so 1200 ms remain.
    jest.advanceTimersByTime(900 + 1600 + 1000);
    expect(game().turnSeq).toBe(0);
  }

  test('leaving ends the turn', () => {
    startBeforeThrow();
    app().leaveGame();
    // This is well beyond the remaining 1200 ms, so a timer that outlived the game would have
    // fired.
    jest.advanceTimersByTime(20_000);
    expect(game()).toBeNull();
  });

  test('a new game at the same table has its own clock, although its turn has the same key', () => {
    startBeforeThrow();
    const readClock = () => secondsLeft(turnDeadline(game()));
    // The result isn't needed, but a clock that starts at its first reading now starts here. If
    // the new game took it over, it would show less than 60 seconds.
    readClock();
    jest.advanceTimersByTime(1000);
    app().leaveGame();
    startWithStarter(1);
    expect(readClock()).toBe(60);
    const dealt = game();
    // The old game's throw was due 200 ms after the new deal. The game object is still the same
    // after 2499 ms, so no timer of the old game has touched it.
    jest.advanceTimersByTime(900 + 1600 - 1);
    expect(game()).toBe(dealt);
    jest.advanceTimersByTime(1 + 2200 - 1);
    expect(game().turnSeq).toBe(0);
    jest.advanceTimersByTime(1);
    expect(game().turnSeq).toBe(1);
  });

  test('a resume restarts the turn and plays it once', async () => {
    startBeforeThrow();
    await app().saveGameSnapshot();
    await app().discardSavedGame();
    // A discarded save can't be resumed, although the game is still on the screen. The next line
    // saves it again, which shows that a discard doesn't block later saves.
    expect(await app().resumeSavedGame()).toBe(false);
    await app().saveGameSnapshot();
    useAppStore.setState({ game: null });
    await app().resumeSavedGame();
    // The old turn had 1200 ms left. The turn still being open at 4599 ms shows that only the
    // restarted one is running.
    jest.advanceTimersByTime(800 + 1600 + 2200 - 1);
    expect(game().turnSeq).toBe(0);
    jest.advanceTimersByTime(1);
    expect(game().turnSeq).toBe(1);
  });

  test("waking the bots again doesn't play the turn twice", () => {
    startBeforeThrow();
    app().runBotTurnIfNeeded();
    app().runBotTurnIfNeeded();
    // Exactly the rest of the pause passes. Extra wake-ups must neither restart the pause nor
    // start a second turn, so the count is 1 and seat 2 hasn't drawn yet.
    jest.advanceTimersByTime(1200);
    expect(game()).toMatchObject({ turnSeq: 1, turnIndex: 2, drawnThisTurn: false });
  });

  function startWithStarter(starter: number): void {
    sitInTestLobby();
    // Only the next random number is fixed; later ones come from the seeded generator again. For
    // starter 1 it is 1.5 / 4 = 0.375, the middle of the second quarter. The lobby is set up first
    // so that it can't use up this number, and the check below confirms that the starter got it.
    jest.spyOn(Math, 'random').mockReturnValueOnce((starter + 0.5) / 4);
    app().startGameFromLobby();
    expect(game().starterIndex).toBe(starter);
  }
});

test('turns the seat of a player who left into the bot that the service put there', () => {
  sitInTestLobby({ players: ['ben', 'ayse', 'bot-2', 'veli'] });
  app().startGameFromLobby();
  const { rack } = game().players[1];
  // The list is in a different order from the seats, so players are matched by id: veli stays at
  // seat 3 although he is second here. Only ayse is missing, and the one unknown entry, bot-9,
  // takes over her seat and rack.
  app().adoptAbandonedSeats([{ id: 'ben' }, { id: 'veli' }, { id: 'bot-2' }, { id: 'bot-9', name: 'Deniz', level: 7 }]);
  expect(game().players.map((player) => player.user.name)).toEqual(['ben', 'Deniz', 'bot-2', 'veli']);
  expect(game().players[1]).toMatchObject({ isBot: true, rack, user: { id: 'bot-9', level: 7 } });
});

test("doesn't show players as disconnected because they hide their online status", () => {
  sitInTestLobby({ players: ['ben', 'ayse', 'bot-2', 'veli'] });
  const table = app().lobbyTable!;
  useAppStore.setState({
    lobbyTable: { ...table, players: table.players.map((user) => ({ ...user, online: false })) },
  });
  app().startGameFromLobby();
  // In a game, online means connected to the table, so the lobby's value must not be copied.
  expect(game().players.map(({ user }) => user.online)).toEqual([true, true, true, true]);
});

test('seats the lobby in seat order from the player on, and starts only with four players', () => {
  sitInTestLobby({ players: ['zeki', 'bot-1', 'ben', 'bot-3'] });
  app().startGameFromLobby();
  // ben sits third in the lobby, so the order starts there and wraps around past the end of the
  // list.
  expect(game().players.map((player) => player.user.id)).toEqual(['ben', 'bot-3', 'zeki', 'bot-1']);

  sitInTestLobby({ players: ['ben', 'bot-1', 'bot-2'] });
  const { lobbyTable } = app();
  expect(app().startGameFromLobby()).toBe(false);
  // A refused start leaves the very same lobby object in place, so the second attempt with
  // fillBots can still use it.
  expect(app().lobbyTable).toBe(lobbyTable);
  expect(app().startGameFromLobby({ fillBots: true })).toBe(true);
});
