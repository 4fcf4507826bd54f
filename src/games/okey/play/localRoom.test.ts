/*
 * Tests the room that hosts a match on the phone. Fake timers let the bots' pace, the deadlines
 * and the pauses be checked to the millisecond. openRoom records each view with its events and
 * each reported end, and the tests drive the room by calling its methods or by advancing the clock
 * to its next timer.
 */
import type { GameEvent } from '../../engine';
import { handRng } from '../../random';
import { createTestBotSeats } from '../rules/testTable';
import type { OkeySeatView } from '../rules/view';
import { type LocalOkeyEnd, LocalOkeyRoom, type LocalOkeyRoomOptions } from './localRoom';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function openRoom(options: Partial<LocalOkeyRoomOptions> = {}) {
  const views: { view: OkeySeatView; events: GameEvent[] }[] = [];
  const ends: LocalOkeyEnd[] = [];
  const room = new LocalOkeyRoom({
    tableId: 't1',
    tableName: 'Masa',
    stake: 100,
    startScore: 10,
    format: 'puan',
    seats: createTestBotSeats(() => 'hard').map((seat, i) => ({ ...seat, isBot: i > 0 })),
    mySeat: 0,
    onView: (view, events) => views.push({ view, events }),
    onEnd: (end) => ends.push(end),
    playId: 1,
    ...options,
  });
  room.start();
  return { room, views, ends, last: () => views[views.length - 1].view };
}

/** Returns the first `playId` whose match begins with this seat. */
function playIdOf(starter: number): number {
  // Repeats how the deal picks its starter: the first number of round 1's generator, scaled to a
  // seat. For example, 0.8 * 4 = 3.2 gives seat 3. `starter` must be 0 to 3, because the loop has
  // no other end.
  for (let playId = 1; ; playId++) if (Math.floor(handRng(playId, 1)() * 4) === starter) return playId;
}

const discardFirst = ({ myHand }: OkeySeatView) => ({ type: 'discard' as const, tileId: myHand[0].id });

test('bots pause before each move, and the player has a minute for the whole turn', () => {
  const { room, views, last } = openRoom({ playId: playIdOf(3) });
  expect(views[0].events).toEqual([{ kind: 'round_start', round: 1, starter: 3 }]);
  expect(last()).not.toHaveProperty('deadline');
  // The starter already holds its extra tile, so the bot pauses once, before its discard. The turn
  // passes to seat 0 at 2200 ms, not a millisecond earlier.
  jest.advanceTimersByTime(2199);
  expect(views).toHaveLength(1);
  jest.advanceTimersByTime(1);
  const deadline = performance.now() + 60_000;
  expect(last()).toMatchObject({ turn: 0, deadline, serverNow: performance.now() });

  jest.advanceTimersByTime(50_000);
  // Change the phone's date, which must not affect the deadline.
  jest.setSystemTime(Date.now() + 3_600_000);
  expect(room.act({ type: 'draw', from: 'stock' })).toEqual({ ok: true });
  expect(last()).toMatchObject({ drawn: true, deadline });
  expect(room.act({ type: 'draw', from: 'stock' })).toEqual({ ok: false, reason: 'Bu tur zaten çektin.' });
  // 50 of the 60 seconds had passed before the draw, so 10 more end the turn. If drawing had
  // extended the deadline, it would still be seat 0's turn.
  jest.advanceTimersByTime(10_000);
  expect(last()).toMatchObject({ turn: 1, firstTurnDone: [true, false, false, true] });
});

test('a turn that times out draws and discards at once, and marks the player as away until their next move', () => {
  const { room, views, last } = openRoom({ playId: playIdOf(3) });
  jest.advanceTimersByTime(2200 + 60_000);
  // One timer call publishes both steps, so the draw and the discard are two separate views with
  // no time between them.
  expect(views.slice(-2).map(({ events }) => events.map((event) => event.kind))).toEqual([
    ['draw'],
    ['discard', 'turn'],
  ]);
  expect(last().afk).toEqual([true, false, false, false]);
  while (last().turn !== 0) jest.advanceTimersToNextTimer();
  room.act({ type: 'draw', from: 'stock' });
  expect(last()).toMatchObject({ drawn: true, afk: [false, false, false, false] });
  const { length } = views;
  room.stop();
  expect(jest.getTimerCount()).toBe(0);
  expect(room.act({ type: 'show' })).toEqual({ ok: false, reason: 'Masa kapalı' });
  expect(views).toHaveLength(length);
});

test('a match continues from hand to hand and ends once, after its last view', () => {
  const { room, views, ends, last } = openRoom();
  const playUntilHandEnds = () => {
    while (last().phase === 'playing') jest.advanceTimersToNextTimer();
  };
  playUntilHandEnds();
  expect(last()).toMatchObject({ matchOver: false, deadline: performance.now() + 12_000 });
  const { starter } = last();
  room.keepResults(true);
  // This is 25 times the pause of 12 seconds. Hand 1 stays because keepResults(true) has removed
  // the timer.
  jest.advanceTimersByTime(300_000);
  expect(last()).toMatchObject({ phase: 'finished', round: 1 });
  expect(last()).not.toHaveProperty('deadline');
  room.keepResults(false);
  expect(last()).toMatchObject({ phase: 'finished', deadline: performance.now() + 12_000 });
  room.readyNext();
  expect(last()).toMatchObject({ round: 2, phase: 'playing', starter: (starter + 1) % 4 });
  // A hand is being played now, so a second call must not deal another.
  room.readyNext();
  expect(last().round).toBe(2);

  while (ends.length === 0) jest.advanceTimersToNextTimer();
  const { view } = views[views.length - 1];
  expect(view.matchOver).toBe(true);
  expect(view).not.toHaveProperty('deadline');
  expect(jest.getTimerCount()).toBe(0);
  expect(ends).toHaveLength(1);
  expect(ends[0].summary).toMatchObject({ tableId: 't1', stake: 100, maxRounds: view.round, durationSec: 0 });
  expect(ends[0].summary.players.map((player) => player.score)).toEqual(view.players.map((player) => player.score));
  expect(ends[0].outcome).toBe(ends[0].summary.players[0].outcome);
});

test('the player can play a whole hand', () => {
  const { room, last } = openRoom({ playId: playIdOf(0), format: 'tek' });
  expect(last()).toMatchObject({ turn: 0, drawn: true, deadline: performance.now() + 60_000 });
  // As the starter, the player begins with a discard. In later turns, the tile that the previous
  // seat has just discarded can be taken, so each of these moves has to be accepted.
  while (last().phase === 'playing') {
    if (last().turn !== 0) jest.advanceTimersToNextTimer();
    else
      expect(room.act(last().drawn ? discardFirst(last()) : { type: 'draw', from: 'discard' })).toEqual({ ok: true });
  }
  expect(last().matchOver).toBe(true);
});
