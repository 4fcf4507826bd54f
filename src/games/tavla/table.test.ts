/*
 * Checks the tavla table around its rules: which moves are offered and previewed, how accepted
 * moves become checker flights, which notices and sounds follow, and where things are drawn and
 * touched. The move tests build a position from short texts, run it through the real rules, and
 * hand the resulting view and events to the planning, replay or notice functions. Each side's text
 * counts points from its own end, so an opponent's point p is the player's point 25 − p. Replay
 * and notice states are passed on from call to call, and a new event list has a higher sequence
 * number.
 */
import {
  type BoardOrientation,
  barXY,
  checkerXY,
  hitCode,
  liteOf,
  makeGeom,
  offHit,
  type Point,
  pointHit,
  tavlaPointTapArea,
  trayXY,
} from './geometry';
import { tavlaLandscapeLayout } from './layout';
import { updateTavlaEventNotices } from './notices';
import {
  boardOf,
  diceFaces,
  diceText,
  drop,
  flightsFor,
  optimisticTavlaBoard,
  previewPath,
  targetsFrom,
} from './planning';
import { createCheckerReplay, finishCheckerFlight, moveKey, queueCheckerFlights } from './replay';
import { toPersp } from './rules/board';
import { applyTavlaAction, type TavlaEvent } from './rules/steps';
import { type TavlaStep, type TavlaView, tavlaViewFor } from './rules/view';
import { tavlaCues } from './sounds';
import { createStateWithDice, rolledView } from './testTable';

/**
 * Adds up to all 15 checkers, so none are borne off. Both sides can use this text, because each
 * counts from its own end.
 */
const START = '24:2 13:5 8:3 6:5';
const stepsText = (path: readonly TavlaStep[]) => path.map(({ from, to }) => `${from}>${to}`).join(' ');
const targetTexts = (view: TavlaView, from: number | 'bar') =>
  targetsFrom(view, from).map(({ to, path, sum }) => `${to}: ${stepsText(path)} (${sum})`);

// The expected ways are compared in order. In the first case nothing leads to 19: the opponent's
// five checkers on their point 6 stand on the player's 25 − 6 = 19, so the 5 can be played only
// after the 6. In the last case a checker enters at 25 minus the die, so the 2 leads to 23 and the
// 1 to 24.
test.each<[string, string, string, [number, number], number | 'bar', string[]]>([
  ['by one die, or by both in a row', START, START, [6, 5], 24, ['18: 24>18 (6)', '13: 24>18 18>13 (11)']],
  [
    'four times with a double',
    '24:1 6:2',
    '3:2',
    [3, 3],
    24,
    ['21: 24>21 (3)', '18: 24>21 21>18 (6)', '15: 24>21 21>18 18>15 (9)', '12: 24>21 21>18 18>15 15>12 (12)'],
  ],
  // Playing the larger die first would hit the opponent's lone checker on point 18.
  [
    'by the path that hits nobody',
    '24:1 6:2',
    '7:1 3:2',
    [6, 5],
    24,
    ['18: 24>18 (6)', '13: 24>19 19>13 (11)', '19: 24>19 (5)'],
  ],
  ['off the board with the smaller die too', '3:2', '1:2', [5, 3], 3, ['off: 3>off (3)']],
  [
    'on from the bar if no other checker waits there',
    'bar:1 6:2',
    '4:2',
    [2, 1],
    'bar',
    ['23: bar>23 (2)', '22: bar>23 23>22 (3)', '24: bar>24 (1)'],
  ],
])('a checker can move %s', (_why, me, op, dice, from, ways) => {
  expect(targetTexts(rolledView(me, op, dice), from)).toEqual(ways);
});

test('previews the result of a path, unless one of its steps is not allowed', () => {
  const view = rolledView('24:1 6:2', '3:2', [6, 5]);
  const [, far] = targetsFrom(view, 24);
  // The points are indexed from 0, so index 12 is point 13, reached by 24 − 6 − 5.
  expect(previewPath(view, far.path)?.points[12]).toBe(1);
  // The first step empties point 24, so it can't be played twice, and the result is null rather
  // than a half-played board.
  expect(previewPath(view, [far.path[0], far.path[0]])).toBeNull();
});

test('an entering checker is shown only once, and the one it hits appears on the bar after its flight', () => {
  const view = rolledView('bar:2 6:2', '2:1 1:2', [2, 1]);
  const [enter] = targetsFrom(view, 'bar');
  const preview = previewPath(view, enter.path)!;
  expect([enter.to, preview.bar]).toEqual([23, [1, 1]]);
  // The base is still the board before the move, with two of the player's checkers on the bar. One
  // must leave the bar as it appears on 23, or it would be seen twice, while the hit checker is
  // held back.
  const shown = optimisticTavlaBoard(preview, boardOf(view), null, 0);
  expect([shown.points[22], shown.bar]).toEqual([1, [1, 0]]);
  const accepted = boardOf(preview);
  const flight = { id: 1, seat: 1, from: 23, to: 'bar' as const, base: accepted, dur: 340, hit: true };
  expect(optimisticTavlaBoard(preview, accepted, flight, 0).bar).toEqual([1, 0]);
  expect(optimisticTavlaBoard(preview, accepted, null, 0).bar).toEqual([1, 1]);
});

test('describes dice and picks the faces to draw', () => {
  expect([[], [6, 5], [5, 5, 5, 5], [4]].map(diceText)).toEqual(['', '6 ve 5', '4 kez 5', '4']);
  // The second argument holds the dice still to play. A double has four faces, so with two 4s
  // left, the first two are drawn as used.
  expect(diceFaces([4, 4], [4, 4])).toEqual({ values: [4, 4, 4, 4], used: [true, true, false, false] });
  expect(diceFaces([6, 2], [2])).toEqual({ values: [6, 2], used: [true, false] });
});

/** Seat 0 moves from 8 to 5 with a 3 and hits. */
function playHit() {
  // The opponent's checker on their 20 stands alone on the player's 5, where 8 − 3 lands.
  const before = createStateWithDice('8:1 6:2', '20:1 1:2', [3, 2]);
  const step = applyTavlaAction(before, 0, { type: 'move', from: 8, to: 5, die: 3 });
  if (!step.ok) throw new Error(step.reason);
  return { before: tavlaViewFor(before, 0), after: tavlaViewFor(step.state, 0), events: step.events };
}

test('a move that hits is shown as two flights, starting from the board before the move', () => {
  const { before, after } = playHit();
  // The flights are derived from the board after the move, and undoing them must give the board
  // before it. Their ids count up from 7.
  const { flights, before: undone } = flightsFor(boardOf(after), after.moves, 1, 7);
  expect(undone).toEqual(boardOf(before));
  expect(flights.map(({ id, from, to, dur, hit }) => [id, from, to, dur, hit])).toEqual([
    [7, 8, 5, 440, false],
    [8, 5, 'bar', 340, true],
  ]);
  // The board under the second flight must not have the hit checker on the bar yet, or it would be
  // drawn twice.
  expect(flights[1].base.bar).toEqual([0, 0]);
});

test.each([
  ['tapped', false, ['8>5', '5>bar']],
  ['dragged', true, ['5>bar']],
])('a move that was %s animates only what the player has not seen yet', (_how, carried, flown) => {
  const { before, after, events } = playHit();
  // A dragged checker already lies where the player dropped it, so its key in the carried list
  // cancels that flight and leaves only the hit checker's.
  const open = { ...createCheckerReplay(3, before), carried: carried ? ['8>5'] : [] };
  let replay = queueCheckerFlights(open, { seq: 4, list: events }, after, false);
  const seen: string[] = [];
  while (replay.flights.length > 0) {
    seen.push(moveKey(replay.flights[0]));
    replay = finishCheckerFlight(replay, replay.flights[0].id);
  }
  expect(seen).toEqual(flown);
  expect([replay.hitAt?.abs, replay.carried]).toEqual([5, []]);
  // A repeated event list and a late landing change nothing.
  expect(queueCheckerFlights(replay, { seq: 4, list: events }, after, false).flights).toEqual([]);
  expect(finishCheckerFlight(replay, 1)).toBe(replay);
});

test.each([
  ['is animated step by step for the other player', 1, [], ['8>5', '5>bar', '5>3']],
  ['animates only the hit checker for the player who dragged the other one', 0, ['8>5', '5>3'], ['5>bar']],
])('a long move that hits on the way %s', (_how, seat, carried, flown) => {
  let match = createStateWithDice('8:1 6:2', '20:1 1:2', [3, 2]);
  let replay = createCheckerReplay(3, tavlaViewFor(match, seat));
  replay = { ...replay, carried };
  // One checker plays both dice: 8 − 3 = 5, where it hits, then 5 − 2 = 3. No flight is finished
  // in between, so the second list queues behind the first.
  for (const [seq, from, to] of [
    [4, 8, 5],
    [5, 5, 3],
  ]) {
    const step = applyTavlaAction(match, 0, { type: 'move', from, to });
    if (!step.ok) throw new Error(step.reason);
    match = step.state;
    replay = queueCheckerFlights(replay, { seq, list: step.events }, tavlaViewFor(match, seat), false);
  }
  expect(replay.flights.map(moveKey)).toEqual(flown);
  // Dropping the last flying checker onto its base must give the final board. For the player who
  // dragged, that flight is 5>bar, so its base must already show the dragged checker on 3.
  const { seat: flying, to, base } = replay.flights.at(-1)!;
  expect(drop(base, flying, to)).toEqual(boardOf(replay.view));
});

test('with reduced motion, a move that hits plays a single sound', () => {
  const { before, after, events } = playHit();
  const replay = queueCheckerFlights(createCheckerReplay(3, before), { seq: 4, list: events }, after, true);
  expect([replay.flights, replay.sound?.name, replay.hitAt]).toEqual([[], 'hit', { key: 4, abs: 5 }]);
});

test('dice that cannot be played stay visible, with the reason', () => {
  const view = { ...rolledView('6:2', 'bar:1 1:2', [3, 2]), turn: 0 };
  const shown = { seq: 1, view, falling: null, toast: null, lostThrow: null, opening: null };
  // A 6 would enter on the opponent's 25 − 6 = 19, which is the player's point 6, held by two
  // checkers. A double 6 offers no other number.
  const events: TavlaEvent[] = [
    { kind: 'roll', seat: 1, dice: [6, 6] },
    { kind: 'noMove', seat: 1, dice: [6, 6, 6, 6] },
    { kind: 'turn', seat: 0 },
  ];
  const { toast, lostThrow } = updateTavlaEventNotices(shown, { seq: 2, list: events }, view, 'Ali');
  expect([toast?.text, lostThrow]).toEqual(['Ali kırık taşını sokamadı', { dice: [6, 6], seat: 1, key: 2 }]);
  expect(tavlaCues(null, view, events)).toEqual([{ name: 'dice' }, { name: 'knock', volume: 0.4, at: 700 }]);
});

test('the first move of a round closes the card that shows who starts', () => {
  const { before, after, events } = playHit();
  const list: TavlaEvent[] = [{ kind: 'opening', round: 1, dice: [3, 2], ties: 0, starter: 0 }];
  const open = { seq: 1, view: before, falling: null, toast: null, lostThrow: null, opening: null };
  const opened = updateTavlaEventNotices(open, { seq: 2, list }, before, 'Ali');
  expect(opened.opening?.dice).toEqual([3, 2]);
  expect(updateTavlaEventNotices(opened, { seq: 3, list: events }, after, 'Ali').opening).toBeNull();
});

const BOARDS: [BoardOrientation, number, number][] = [
  ['h', 596, 336],
  ['h', 700, 300],
  ['v', 344, 396],
  ['v', 374, 620],
];

test.each(BOARDS)('a touch finds the place that is drawn there: %s, %i × %i', (o, width, height) => {
  const g = makeGeom(o, width, height);
  for (const seat of [0, 1]) {
    const { o, ua, ub, me } = liteOf(g, seat);
    // The code is the point's number in the rules, 25 for the bar, 0 for the player's own tray and
    // −1 for the other tray.
    const codeAt = ({ x, y }: Point) => hitCode(o, ua, ub, me, x, y);
    for (let point = 1; point <= 24; point++) {
      const abs = toPersp(seat, point);
      const { x, y, w, h } = pointHit(g, point);
      expect(codeAt({ x: x + w / 2, y: y + h / 2 })).toBe(abs);
      const stack = Array.from({ length: 15 }, (_, i) => checkerXY(g, point, i, 15));
      expect(stack.map(codeAt)).toEqual(stack.map(() => abs));
    }
    expect([barXY(g, true, 0, 1), trayXY(g, true, 14), trayXY(g, false, 0)].map(codeAt)).toEqual([25, 0, -1]);
  }
  expect(offHit(g).x + offHit(g).w).toBeCloseTo(g.w);
});

test('a board as large as the design has the measurements of the design', () => {
  const g = makeGeom('h', 1192, 336);
  expect([g.ua, g.ub, g.d, g.die]).toEqual([1, 1, 34, 30]);
  // The second checker's centre lies half a diameter (17) and one step (29) above 322. As the
  // diameter is 34, neighbours in this stack overlap by 5.
  expect(checkerXY(g, 1, 1, 5)).toEqual({ x: 514, y: 322 - 17 - 29 });
  expect(makeGeom('v', 336, 400)).toMatchObject({ ub: 1, ua: 400 / 596, h: 400 });
});

test.each([
  [844, 340, { left: 0, right: 0, bottom: 0 }],
  [800, 314, { left: 44, right: 44, bottom: 21 }],
  [640, 310, { left: 0, right: 0, bottom: 0 }],
])('in landscape, the board and the columns beside it do not overlap: %i × %i', (width, height, insets) => {
  // In the second case, the columns must stay between 44 + 8 = 52 and 800 − 44 − 8 = 748, and the
  // roll area must end by 314 − 21 = 293. The odd hundredths allow for rounding.
  const { left, board, right, roll } = tavlaLandscapeLayout(width, height, insets);
  expect(left.x).toBeGreaterThanOrEqual(insets.left + 8);
  expect(board.x).toBeCloseTo(left.x + left.w + 10);
  expect(right.x).toBeCloseTo(board.x + board.w + 10);
  expect(right.x + right.w).toBeLessThanOrEqual(width - insets.right - 7.99);
  expect(roll.y + roll.h).toBeLessThanOrEqual(height - Math.max(6, insets.bottom) + 0.01);
});

test('on a small phone, playable points get larger tap areas that never cover the middle of another point', () => {
  const g = makeGeom('v', 344, 396);
  // Place 0 comes last so that the slice drops it: it gets no box here, but the callback still
  // reports it as playable.
  const useful = new Set([24, 20, 13, 8, 7, 1, 0]);
  const boxes = [...useful]
    .slice(0, -1)
    .map((point) => [point, tavlaPointTapArea(g, point, (place) => useful.has(place))] as const);
  expect(boxes.filter(([, { h }]) => h < 43.9).map(([point]) => point)).toEqual([8, 7, 1]);
  // All 24 points are compared, playable or not, but only those with the same x can lie under the
  // box.
  const covering = boxes.filter(([point, { y, h }]) =>
    Array.from({ length: 24 }, (_, i) => i + 1).some((other) => {
      const middle = pointHit(g, other).y + pointHit(g, other).h / 2;
      return pointHit(g, other).x === pointHit(g, point).x && other !== point && middle > y && middle < y + h;
    }),
  );
  expect(covering).toEqual([]);
});
