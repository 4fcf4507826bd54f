/*
 * Checks the path of a drawing from finger to canvas and back: points become pieces, pieces are
 * joined into shapes, and the sender and the store keep the phone and the service in step. The
 * sender tests run real match rules behind a simulated connection and compare the service's
 * strokes with those shown. Each line there is drawn on its own row, so a result such as "1 1 2"
 * lists the owning line of each piece, oldest first. Time moves only when a test advances it.
 */
import type { ActionResult } from '../../core/store/storeTypes';
import type { GameEvent } from '../engine';
import { seededRng } from '../random';
import { CizCanvasStore } from './canvasStore';
import { DrawingSender } from './drawingSender';
import type { DrawingAction } from './drawQueue';
import { PenTracker, type PenTrackerSettings } from './penTracker';
import { CIZ_MAX_POINTS, type CizStroke } from './rules/match';
import { applyAction, newMatch } from './rules/steps';
import { type CizView, viewFor } from './rules/view';
import {
  polylinePath,
  STROKES_PER_BLOCK,
  StrokeRecorder,
  splitStrokesIntoBlocks,
  strokeShapes,
  toUnit,
} from './strokes';

/**
 * Unless a test overrides them, pieces share colour 0 and width 1 and don't erase, so position
 * alone decides whether they join.
 */
const piece = (p: number[], more: Partial<CizStroke> = {}): CizStroke => ({ c: 0, w: 1, e: false, p, ...more });

// The fake clock also drives `Date.now()`, which the queue compares with its last send. Timers and
// gaps therefore advance together.
beforeEach(() => jest.useFakeTimers());

// Inner points are control points, and each curve ends halfway to the next point. For 0,0 10,10
// 20,0 the curve bends at 10,10 and ends at 15,5, then a straight segment reaches 20,0.
test.each([
  [[10, 20], 'M10 20'],
  [[10, 20, 30, 40], 'M10 20L30 40'],
  [[0, 0, 10, 10, 20, 0], 'M0 0Q10 10 15 5L20 0'],
  [[0, 0, 1, 1, 2, 2, 3, 4], 'M0 0Q1 1 1.5 1.5Q2 2 2.5 3L3 4'],
  [[], ''],
])('builds a path through the points %j', (points, d) => {
  expect(polylinePath(points)).toBe(d);
});

test('joins the pieces of a line into one path, unless there is a dot between them', () => {
  // The second piece repeats the first one's end point, 10,10. The joined path must use it once,
  // giving the same path as three plain points.
  const line = [piece([0, 0, 10, 10]), piece([10, 10, 20, 0])];
  expect(strokeShapes(line)).toMatchObject([{ key: 'p0', d: 'M0 0Q10 10 15 5L20 0', width: 14 }]);
  // A key holds the index of the shape's first stroke, so the dot at index 1 makes the rest of the
  // line start a new path, `p2`.
  const shapes = strokeShapes([line[0], piece([5, 5]), line[1], piece([1, 1, 9, 9], { w: 2, e: true })]);
  expect(shapes.map(({ key, color, width }) => `${key} ${color} ${width}`)).toEqual([
    'p0 #1B1B1B 14',
    'd1 #1B1B1B 14',
    'p2 #1B1B1B 14',
    'p3 #FFFFFF 60',
  ]);
});

test('keeps the finished blocks when a stroke is added', () => {
  // Two full blocks and one stroke in a third, so adding a stroke may replace only the third
  // block.
  const strokes = Array.from({ length: 2 * STROKES_PER_BLOCK + 1 }, (_, i) => piece([i, i, i + 10, i]));
  const before = splitStrokesIntoBlocks(strokes);
  const after = splitStrokesIntoBlocks([...strokes, piece([5, 5])], before);
  // Compares by identity, since an equal but new block would count as changed.
  expect(after.map((block, i) => block === before[i])).toEqual([true, true, false]);
  expect(splitStrokesIntoBlocks(strokes.slice(0, -1), after).map((block, i) => block === before[i])).toEqual([
    true,
    true,
  ]);
  expect(splitStrokesIntoBlocks([], after)).toEqual([]);
});

test('continues a line in the next block without a seam', () => {
  const at = (i: number) => [10 * i, i % 2 ? 90 : 0];
  // Every piece starts where the previous one ended, and the last three fall into the second
  // block.
  const strokes = Array.from({ length: STROKES_PER_BLOCK + 3 }, (_, i) => piece([...at(i), ...at(i + 1)]));
  const [whole] = strokeShapes(strokes);
  const [next] = splitStrokesIntoBlocks(strokes)[1].shapes;
  if (whole.kind !== 'path' || next.kind !== 'path') throw new Error('A line is no dot');
  // The second block has to start at a midpoint where two curves of the whole path meet. Starting
  // at the corner itself would bend the line differently at the block's edge.
  expect(whole.d.endsWith(next.d.slice('M'.length))).toBe(true);
});

test("splits a finger's path into pieces that join", () => {
  const finger = new StrokeRecorder(piece([]));
  // 101,102 is too close to the last recorded point and is skipped. 103,102 is far enough from
  // 100,100, and the point outside the canvas is clamped to 0,1000.
  expect([finger.add(100, 100), finger.add(101, 102), finger.add(103, 102), finger.add(-5, 2000)]).toEqual([
    true,
    false,
    true,
    true,
  ]);
  expect(finger.take(false)?.p).toEqual([100, 100, 103, 102, 0, 1000]);
  expect([finger.tail(), finger.take(true)]).toEqual([null, null]);
  finger.add(50, 50);
  // The next piece repeats the last point already taken, which is what lets the pieces join.
  expect(finger.tail()?.p).toEqual([0, 1000, 50, 50]);

  const tap = new StrokeRecorder(piece([]));
  tap.add(7, 8);
  // A single point may still grow into a line, so it is released as a dot only by the final
  // `take`.
  expect([tap.take(false), tap.take(true)?.p]).toEqual([null, [7, 8]]);

  const long = new StrokeRecorder(piece([]));
  // Neighbouring points are at least 10 units apart, so none is skipped as too close.
  for (let i = 0; !long.full(); i++) long.add((i * 10) % 1000, 10 * Math.floor(i / 100));
  expect(long.take(false)?.p.length).toBe(2 * (CIZ_MAX_POINTS - 1));
  expect([toUnit(180, 360), toUnit(-3, 360), toUnit(5, 0)]).toEqual([500, 0, 0]);
});

/**
 * A phone on which seat 0 draws, and its service. The connection between them is a little slow, and can drop or lose
 * echoes.
 */
function table() {
  let match = newMatch(
    {
      seats: ['a', 'b', 'c'].map((id) => ({ id, name: id, avatarUrl: null, isBot: false, level: 1, isVip: false })),
      options: {},
      starter: 0,
      tableId: 't',
      tableName: 'Masa',
      stake: 0,
    },
    seededRng(1),
    0,
  );
  // Plays an action directly on the service's match. The store doesn't learn of it, so tests can
  // also use this for changes the phone hasn't seen.
  const take = (seat: number, action: Parameters<typeof applyAction>[2]) => {
    const step = applyAction(match, seat, action, 1000);
    if (step.ok) match = step.state;
    return step;
  };
  // A word must be picked before the store takes its first view, so that seat 0 can draw from the
  // start.
  take(0, { type: 'pick', index: 0 });
  const store = new CizCanvasStore(viewFor(match, 0));
  // Tests change these while actions are waiting; `send` reads `cut` when an action leaves and
  // `echoes` when it has been applied.
  const line = { cut: false, echoes: true, lagMs: 40 };
  // A cut connection fails at once without touching the match. Otherwise the action is applied
  // after the lag, and its echo reaches the store before the response does.
  const send = async (action: DrawingAction): Promise<ActionResult> => {
    if (line.cut) return { ok: false, reason: 'Sunucuya bağlı değil' };
    await new Promise((done) => setTimeout(done, line.lagMs));
    const step = take(0, action);
    if (step.ok && line.echoes) store.applyEvents(step.events);
    return step.ok ? { ok: true } : step;
  };
  const sender = new DrawingSender(store, send);
  return {
    store,
    sender,
    line,
    take,
    view: () => viewFor(match, 0),
    /** Draws a line in the given number of pieces, no two of which are the same. */
    draw(row: number, pieces: number) {
      // Consecutive pieces touch, while different rows don't. Undo can therefore recognize a line
      // by its geometry too.
      for (let i = 0; i < pieces; i++) sender.draw(piece([10 * i, row, 10 * i + 10, row]), i === 0);
    },
    // Long enough for about 40 actions at one per 70 ms, plus the lag.
    settle: () => jest.advanceTimersByTimeAsync(3000),
    rows: () => match.strokes.map(({ p }) => p[1]).join(' '),
    shown: () => [...store.strokes, ...store.pending].map(({ p }) => p[1]).join(' '),
  };
}

test('keeps strokes visible without a gap, sends them in order and shows each once', async () => {
  const { store, sender, draw, settle, rows, shown } = table();
  let minTotal = 0;
  // Runs at every change, so it would catch even a brief moment in which a piece is neither
  // pending nor confirmed.
  store.subscribe(() => {
    expect(store.total()).toBeGreaterThanOrEqual(minTotal);
    minTotal = store.total();
  });
  draw(1, 3);
  // Two identical dots: one echo may confirm only one of them, or the other would vanish.
  sender.draw(piece([5, 2]), true);
  sender.draw(piece([5, 2]), true);
  expect([rows(), shown()]).toEqual(['', '1 1 1 2 2']);
  // Pieces leave at 0, 70 and 140 ms and arrive 40 ms later, so two have arrived by now.
  await jest.advanceTimersByTimeAsync(130);
  expect([rows(), shown()]).toEqual(['1 1', '1 1 1 2 2']);
  await settle();
  expect([rows(), shown(), store.pending.length]).toEqual(['1 1 1 2 2', '1 1 1 2 2', 0]);
});

test('undo removes one whole line, even twice in quick succession', async () => {
  const { sender, draw, settle, rows, shown } = table();
  draw(1, 2);
  draw(2, 3);
  draw(3, 4);
  await settle();
  sender.undo();
  sender.undo();
  expect([rows(), shown()]).toEqual(['1 1 2 2 2 3 3 3 3', '1 1']);
  // The service confirms the pieces of this line only after they were undone. They must not appear again.
  draw(4, 2);
  sender.undo();
  // Eleven actions are queued: seven undos, two strokes and two more undos. The last leaves at 700
  // ms and is applied at 740 ms, within the 900 ms watched here.
  for (let i = 0; i < 30; i++) {
    await jest.advanceTimersByTimeAsync(30);
    expect(shown()).toBe('1 1');
  }
  expect(rows()).toBe('1 1');
  // One line is left, so the later undos find an empty canvas and must do nothing.
  for (let i = 0; i < 3; i++) {
    sender.undo();
    await settle();
  }
  expect(rows()).toBe('');
});

test('undo removes a whole line that was drawn before the table was minimized', async () => {
  const { sender, draw, settle, rows } = table();
  draw(1, 2);
  draw(2, 9);
  await settle();
  sender.forget();
  draw(3, 2);
  for (const left of ['1 1 2 2 2 2 2 2 2 2 2', '1 1', '']) {
    sender.undo();
    await settle();
    expect(rows()).toBe(left);
  }
});

test('undo removes the newest line even while an older one is still being undone', async () => {
  const { sender, draw, settle, rows, shown } = table();
  draw(1, 2);
  draw(2, 9);
  await settle();
  sender.undo();
  draw(3, 2);
  draw(4, 2);
  await jest.advanceTimersByTimeAsync(200);
  sender.undo();
  await settle();
  expect([rows(), shown()]).toEqual(['1 1 3 3', '1 1 3 3']);
});

test('undo spares older lines after a line was lost with the connection', async () => {
  const { sender, line, draw, settle, rows, shown } = table();
  draw(1, 12);
  await settle();
  line.cut = true;
  draw(2, 10);
  sender.undo();
  sender.clear();
  await settle();
  expect(shown()).toBe(rows());
  line.cut = false;
  draw(3, 2);
  await settle();
  sender.undo();
  await settle();
  expect(rows()).toBe(new Array(12).fill(1).join(' '));
  sender.undo();
  await settle();
  expect([rows(), shown()]).toEqual(['', '']);
});

test('a complete view confirms pieces whose echo was lost, and keeps existing strokes', async () => {
  const { store, line, draw, settle, take, view } = table();
  draw(1, 3);
  await settle();
  const { strokes } = store.view;
  take(1, { type: 'guess', text: 'bilmem' });
  store.setView(view());
  // A guess doesn't change the drawing, so the array must stay the same object.
  expect(store.view.strokes).toBe(strokes);

  line.echoes = false;
  draw(2, 2);
  await settle();
  // The responses were positive, but only an echo or a complete view turns a pending piece into a
  // stroke.
  expect(store.pending.length).toBe(2);
  store.setView(view());
  expect([store.pending.length, store.view.strokes.length, store.view.strokes[0] === strokes[0]]).toEqual([0, 5, true]);
});

test('a stroke without points leaves the rest of the drawing unchanged, and can be undone like any other', () => {
  const { view } = table();
  // One stroke has an empty point list, the other has none at all.
  const broken = [piece([]), { c: 0, w: 1, e: false }] as CizStroke[];
  const line = piece([0, 0, 10, 10]);
  const store = new CizCanvasStore({
    ...view(),
    strokes: [...new Array(STROKES_PER_BLOCK - 1).fill(line), broken[0], line],
  });
  const drawn = () =>
    splitStrokesIntoBlocks(store.view.strokes).map(({ shapes }) => shapes.map((shape) => Object.values(shape).join()));
  const before = drawn();
  expect(before.join()).not.toMatch(/NaN|undefined/);
  for (const s of broken) store.applyEvents([{ kind: 'stroke', s } as GameEvent]);
  expect(drawn()).toEqual(before);
  store.setView({ ...view(), strokes: store.view.strokes.concat(broken) });
  expect(drawn()).toEqual(before);
  // Four pointless strokes were added, and each takes one undo. Had they been discarded on
  // arrival, these undos would remove visible lines.
  for (const _ of [1, 2, 3, 4]) store.applyEvents([{ kind: 'undo' } as GameEvent]);
  expect(drawn()).toEqual(before);
});

test('drops unsent pieces when the drawing ends', async () => {
  const { store, sender, draw, settle, rows, view } = table();
  draw(1, 5);
  sender.forget();
  // The first piece left immediately and can't be recalled; the four waiting ones are dropped.
  await settle();
  expect([rows(), store.pending.length]).toEqual(['1', 0]);
  draw(2, 5);
  // Here the sender isn't told. The store must drop pending pieces by itself when the phase
  // changes.
  store.setView({ ...view(), phase: 'reveal' } as CizView);
  expect(store.pending.length).toBe(0);
});

test('a finger draws only while the drawing has time left', async () => {
  const sent: string[] = [];
  const pen: PenTrackerSettings = {
    canDraw: true,
    timeOk: () => true,
    tool: piece([]),
    size: 300,
    // Records the number of points in each piece, marked "new" if it begins a line.
    onPiece: ({ p }, begins) => sent.push(`${begins ? 'new ' : ''}${p.length / 2}`),
  };
  const line = new PenTracker({ current: pen });
  line.begin(150, 75);
  expect(line.tail?.p).toEqual([500, 250]);
  // A second touch during a line is ignored, so the piece sent still has one point.
  line.begin(10, 10);
  line.end();
  expect([sent.splice(0), line.tail]).toEqual([['new 1'], null]);

  line.begin(0, 0);
  line.move(10, 10);
  line.move(20, 20);
  await jest.advanceTimersByTimeAsync(160);
  line.move(30, 30);
  line.end();
  // The second piece has two points because it repeats the last point of the first.
  expect(sent.splice(0)).toEqual(['new 3', '2']);

  line.begin(0, 0);
  line.move(10, 10);
  // The tracker must ask again during the line, since time can run out while the finger is down.
  pen.timeOk = () => false;
  await jest.advanceTimersByTimeAsync(160);
  line.move(20, 20);
  line.end();
  line.begin(0, 0);
  expect([sent, line.tail]).toEqual([[], null]);
});

test('when the canvas resizes under a finger, its line continues at the new place, and a mere touch leaves no dot', () => {
  const sent: string[] = [];
  const pen = {
    canDraw: true,
    timeOk: () => true,
    tool: piece([]),
    size: 200,
    onPiece: ({ p }: CizStroke, begins: boolean) => void sent.push(`${begins ? 'new ' : ''}${p.join()}`),
  };
  const line = new PenTracker({ current: pen });
  line.begin(20, 100);
  line.move(40, 100);
  pen.size = 250;
  line.move(60, 150);
  line.move(80, 150);
  line.end();
  // At 200 points wide, x = 20 is 100 units; at 250, x = 60 is 240. The second piece isn't marked
  // "new", so undo treats both as one line.
  expect(sent.splice(0)).toEqual(['new 100,500,200,500', '240,600,320,600']);

  line.begin(100, 100);
  pen.size = 200;
  line.move(100, 60);
  line.move(100, 80);
  line.end();
  // The touch had sent nothing when the size changed, so it is discarded and the line begins at
  // the first move.
  expect(sent).toEqual(['new 500,300,500,400']);
});
