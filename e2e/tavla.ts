import assert from 'node:assert/strict';
import type { ServiceSettings } from '../service/settings';
import { seededRng } from '../src/games/random';
import { BAR, CHECKERS, finalsOf, OFF, type SeatCheckerCounts } from '../src/games/tavla/rules/board';
import { evaluatePosition } from '../src/games/tavla/rules/bots';
import { checkTavlaState } from '../src/games/tavla/rules/check';
import { type DiceSeed, newSeed, rollTwo } from '../src/games/tavla/rules/dice';
import type { TavlaState } from '../src/games/tavla/rules/match';
import type { Journeys } from './journey';
import { expectAboveKeyboard, KEYBOARD_HEIGHT, simulateKeyboard } from './keyboard';
import { makeBothReady } from './lobby';
import { startNetworkProxy } from './networkProxy';
import { openCallDialog } from './openCallDialog';
import type { Player } from './player';
import { startQuickPlay } from './stage';

/** `pauseMs: 0` keeps the game's own pauses, which leave time to read a result and to ask for the next round. */
export const settings: Partial<ServiceSettings> = { countdownMs: 3000, turnMs: 60_000, pauseMs: 0 };

/**
 * What the table shows. `me` and `op` are the checkers of the player and the opponent. Each side counts the points from
 * its own view.
 */
interface BoardView {
  text: string;
  me: SeatCheckerCounts;
  op: SeatCheckerCounts;
  /** Dice that are still to be played. */
  dice: number[];
  /** The points' test ids. The index is the point's number from the player's view. */
  points: string[];
  canRoll: boolean;
  canMove: boolean;
  isOver: boolean;
}

const BOARD_ELEMENTS = '[data-testid^=tavla-], [aria-label^="Zar "]';

async function lookAtBoard({ page }: Player): Promise<BoardView> {
  const labels = await page.locator(BOARD_ELEMENTS).evaluateAll((elements) =>
    elements
      // Leave out the dice on the card that announces who starts.
      .filter((element) => !element.closest('[aria-label*="İlk hamle"]'))
      .map((element) => [element.getAttribute('data-testid') ?? '', element.getAttribute('aria-label') ?? '']),
  );
  const me: SeatCheckerCounts = new Array<number>(BAR + 1).fill(0);
  const op = [...me];
  const points: string[] = [];
  const dice: number[] = [];
  for (const [id, label] of labels) {
    const [, point, count, whose] = /^Hane (\d+), (?:(\d+) (taşın|rakip taşı))?/.exec(label) ?? [];
    if (point) points[Number(point)] = id;
    if (whose === 'taşın') me[Number(point)] = Number(count);
    if (whose === 'rakip taşı') op[25 - Number(point)] = Number(count);
    if (id === 'tavla-bar') me[BAR] = Number(label.replace(/\D/g, ''));
    if (/^Zar \d$/.test(label)) dice.push(Number(label.slice(-1)));
  }
  for (const side of [me, op]) side[OFF] = CHECKERS - side.reduce((sum, checkers) => sum + checkers, 0);
  const has = (text: string) => labels.some((label) => label.includes(text));
  return {
    text: labels.join('\n'),
    me,
    op,
    dice: dice.sort((a, b) => b - a),
    points,
    canRoll: has('tavla-roll'),
    canMove: labels.some(([, label]) => label.endsWith(', oynatılabilir')) || (me[BAR] > 0 && dice.length > 0),
    isOver: (await page.getByText(/^EL SONU/).count()) > 0,
  };
}

/** Returns the first move of the best way to play the dice, or of the worst one for a bad player. */
function chooseMove({ me, op, dice }: BoardView, plays: 'well' | 'badly') {
  const scoreOf = (end: { me: SeatCheckerCounts; op: SeatCheckerCounts }) =>
    evaluatePosition(end.me, end.op) * (plays === 'well' ? 1 : -1);
  const outcomes = finalsOf(me, op, dice).filter((end) => end.first);
  return outcomes.sort((a, b) => scoreOf(b) - scoreOf(a))[0]?.first;
}

const testIdOf = ({ points }: BoardView, place: number) =>
  place === BAR ? 'tavla-bar' : place === OFF ? 'tavla-off' : points[place];

async function middleOf(player: Player, id: string) {
  const box = (await player.page.getByTestId(id).boundingBox())!;
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

async function tap(player: Player, id: string) {
  const { x, y } = await middleOf(player, id);
  await player.page.touchscreen.tap(x, y);
}

/** Drags a checker, which floats above the finger. The finger therefore stops a little below the target. */
async function dragChecker(player: Player, from: number, to: number, meanwhile?: () => Promise<unknown>) {
  const seen = await lookAtBoard(player);
  const floatingChecker = (await player.page.getByTestId('tavla-ghost').boundingBox())!;
  const target = await middleOf(player, testIdOf(seen, to));
  const end = { x: target.x, y: target.y + floatingChecker.height / 2 };
  await player.drag(await middleOf(player, testIdOf(seen, from)), end, {
    steps: 5,
    hold: async () => {
      await player.page.waitForTimeout(150);
      await meanwhile?.();
    },
  });
}

/** Taps these elements one after the other while the other thumb rests on the edge of the board. */
async function tapBesideThumb(player: Player, ...ids: string[]) {
  const board = (await player.page.getByTestId('tavla-drag').boundingBox())!;
  const edge = { x: board.x + 3, y: board.y + board.height / 2 };
  await player.drag(edge, edge, {
    steps: 0,
    hold: async (tapBeside) => {
      for (const id of ids) await tapBeside(player.page.getByTestId(id));
    },
  });
}

/**
 * Throws the dice with an upward flick. Retries, because on a busy machine the finger may rest before it lifts, which
 * isn't a flick.
 */
async function flingDice(player: Player) {
  const board = (await player.page.getByTestId('tavla-drag').boundingBox())!;
  const from = { x: board.x + board.width / 2, y: board.y + 0.9 * board.height };
  for (let tries = 0; tries < 10 && (await lookAtBoard(player)).canRoll; tries++) {
    await player.drag(from, { x: from.x, y: from.y - 200 }, { steps: 4 });
    await player.page.waitForTimeout(200);
  }
}

/** Waits until the table changes, or about two seconds at most. */
async function waitForChange(player: Player, { text }: BoardView) {
  for (let waits = 0; waits < 40 && (await lookAtBoard(player)).text === text; waits++)
    await player.page.waitForTimeout(50);
}

/** Plays to the end of the round. The good player drags the checkers, the bad one taps them. */
async function playRound(player: Player, plays: 'well' | 'badly') {
  for (;;) {
    const seen = await lookAtBoard(player);
    if (seen.isOver) return;
    const move = seen.canMove ? chooseMove(seen, plays) : undefined;
    if (seen.canRoll) {
      await tap(player, 'tavla-roll');
      // Wait before tapping a checker. The table would take an earlier tap as meant for the dice.
      await player.page.waitForTimeout(500);
    } else if (move && plays === 'well') await dragChecker(player, move.from, move.to);
    else if (move) {
      const places = move.from === BAR ? [move.to] : [move.from, move.to];
      await tapBesideThumb(player, ...places.map((place) => testIdOf(seen, place)));
    }
    await waitForChange(player, seen);
  }
}

/** Returns the checkers of one side. `places` says how many are at each place, and all others have been borne off. */
function checkersAt(places: Record<number, number>): SeatCheckerCounts {
  const counts = Array.from({ length: BAR + 1 }, (_, place) => places[place] ?? 0);
  counts[OFF] = CHECKERS - counts.reduce((sum, checkers) => sum + checkers, 0);
  return counts;
}

/** Returns a seed whose throws meet these conditions one after the other. */
function findSeed(conditions: ((dice: number[]) => boolean)[]) {
  for (let number = 0; ; number++) {
    const first = newSeed(seededRng(number));
    let seed = first;
    const fits = conditions.every((condition) => {
      const roll = rollTwo(seed);
      seed = roll.seed;
      return condition(roll.dice);
    });
    if (fits) return first;
  }
}

const double = (die: number) => (dice: number[]) => dice.every((value) => value === die);

export const journeys: Journeys = {
  'two players finish a match to three points by touch although one loses the connection during a move': async (
    world,
  ) => {
    const proxy = await startNetworkProxy(world.address);
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer(proxy.address)];
    await ayse.page.addInitScript(simulateKeyboard, KEYBOARD_HEIGHT);
    await ayse.reload();
    await ayse.tap('Masalar');
    await ayse.tap('Yeni Masa Aç');
    await ayse.tap('Tavla');
    await ayse.tap('3 puan');
    await ayse.tap('Masa Aç');
    await can.tap('Masalar');
    await can.choose(/masasına katıl \(Tavla\)/);
    await makeBothReady(ayse, can);
    for (const player of [ayse, can]) await player.see(/^(Sen başlıyorsun|.+ başlıyor)\. İlk hamle/);

    const breakConnection = async () => {
      can.expectError(/ERR_|WebSocket/);
      proxy.disconnect();
      await can.see('Bağlantı yeniden kuruluyor…');
      proxy.reconnect();
      await can.seeNo('Bağlantı yeniden kuruluyor…');
    };
    /**
     * Sets up the board so that it is Can's turn to throw the dice. Then breaks his connection, because both players
     * get the new view when he reconnects.
     */
    const setScene = async (mine: SeatCheckerCounts, hers: SeatCheckerCounts, seed: DiceSeed) => {
      const match = [...world.state.tables.values()].find((table) => table.match)!.match!;
      const turn = (await lookAtBoard(can)).points[1] === 'tavla-point-1' ? 0 : 1;
      const state = match.state as unknown as TavlaState;
      const pos: [SeatCheckerCounts, SeatCheckerCounts] = turn === 0 ? [mine, hers] : [hers, mine];
      const unplayed = { rolled: false, dice: [], remaining: [], turnMoves: [], openingTurn: false };
      Object.assign(state, { pos, turn, seed, ...unplayed, seq: state.seq + 1, turnSeq: state.turnSeq + 1 });
      const problems = checkTavlaState(state);
      if (problems.length > 0) throw new Error(problems.join(', '));
      await breakConnection();
      await can.see('SIRA SENDE');
    };

    // Ayşe's checker on her point 13 is hit at the end of a long move, and her next throw doesn't let it back in.
    const blocked = (dice: number[]) => dice.every((die) => die <= 2);
    const any = () => true;
    const dice = findSeed([double(3), blocked, double(1), any, double(6)]);
    await setScene(checkersAt({ 24: 1, 2: 2, 1: 2 }), checkersAt({ 13: 1, 8: 3, 6: 6, 5: 5 }), dice);
    await flingDice(can);
    await can.see('Çift geldi! 4 kez 3 oynarsın');
    await dragChecker(can, 24, 12);
    await ayse.see(/taşını kırdı!$/);
    await ayse.see('SIRA SENDE');
    await tap(ayse, 'tavla-roll');
    await ayse.see('Oynayacak hamlen yok, sıra geçti');

    await can.see('SIRA SENDE');
    await tap(can, 'tavla-roll');
    await can.see('Çift geldi! 4 kez 1 oynarsın');
    await dragChecker(can, 12, 8);
    // The phone sends the four steps of this move one by one. Break the connection before it has sent them all.
    await breakConnection();
    await Promise.all([playRound(can, 'well'), playRound(ayse, 'badly')]);
    // While a player is writing to the table, the button for the next round is visible above the keyboard.
    await ayse.tap('Masaya yaz');
    await expectAboveKeyboard(ayse, ayse.find('Sonraki el'), 'Sonraki el');
    // The app ignores a second tap in the same place that comes too soon.
    await ayse.page.waitForTimeout(400);
    await ayse.tap('Masa sohbetini kapat');
    for (const player of [ayse, can]) {
      await player.see('MARS · 2 PUAN');
      await player.tap('Sonraki el');
    }

    await can.see('El 2');
    // The board must survive the rotation, because a new one would show the last throw again.
    const board = await can.page.getByTestId('tavla-drag').elementHandle();
    await can.page.setViewportSize({ width: 844, height: 390 });
    await can.page.waitForFunction((element) => element!.clientWidth > element!.clientHeight, board);
    if (!(await board!.evaluate((element) => element.isConnected)))
      throw new Error('Rotating the phone created a new board');
    await setScene(checkersAt({ 2: 1, 1: 1 }), checkersAt({ 13: 7, 8: 3, 6: 5 }), findSeed([double(6)]));
    await Promise.all([playRound(can, 'well'), playRound(ayse, 'badly')]);
    await can.see('Kazandın!');
    await ayse.see('Kaybettin');
    for (const player of [ayse, can]) await player.see(/^Skor (4 – 0|0 – 4) · Maç 3 puana$/);
    proxy.close();
  },

  "a checker that is held while the connection returns or a call ends isn't played": async (world) => {
    const proxy = await startNetworkProxy(world.address);
    const mert = await world.newMember('Mert Kaya', proxy.address);
    const zeynep = await world.newMember('Zeynep Arslan');
    await startQuickPlay(mert, 'Tavla');
    await mert.tap('Hazırım');
    await mert.tap('Botlarla başla');
    await mert.see(/^(Sen başlıyorsun|.+ başlıyor)\. İlk hamle/);
    const state = [...world.state.tables.values()].find((table) => table.match)!.match!.state as unknown as TavlaState;
    const rolledDice = { turn: 0, rolled: true, dice: [6, 5], remaining: [6, 5], turnMoves: [], openingTurn: false };
    Object.assign(state, rolledDice, { seq: state.seq + 1, turnSeq: state.turnSeq + 1 });
    mert.expectError(/ERR_|WebSocket/);
    proxy.disconnect();
    await mert.see('Bağlantı yeniden kuruluyor…');

    /**
     * Holds a checker over point 9, where it can't be played, and then drops it. When a call ends, the table moves up,
     * and point 8 comes under the checker. The checker could be played there, but the player didn't choose that point.
     */
    const holdWhile = async (happens: () => Promise<unknown>) => {
      const { me } = await lookAtBoard(mert);
      await dragChecker(mert, 13, 9, async () => {
        await happens();
        await mert.page.waitForTimeout(500);
      });
      await mert.page.waitForTimeout(1000);
      assert.deepEqual((await lookAtBoard(mert)).me, me, 'A checker was played');
    };
    const board = mert.page.getByTestId('tavla-drag');
    const before = await board.boundingBox();
    await holdWhile(async () => {
      proxy.reconnect();
      await mert.seeNo('Bağlantı yeniden kuruluyor…', 20_000);
    });
    assert.deepEqual(await board.boundingBox(), before, 'The notice has moved the board');

    await openCallDialog(zeynep, 'Mert Kaya', 'Sesli ara');
    await zeynep.tap('Ara');
    await mert.see('Seni sesli arıyor', 15_000);
    await mert.tap('Aç');
    await mert.see(/^0:0\d$/, 15_000);
    await mert.tap('Görüşmeyi küçült');
    await mert.see('Görüşmeye dön');
    await holdWhile(async () => {
      await zeynep.tap('Kapat');
      await mert.seeNo('Görüşmeye dön');
    });
    proxy.close();
  },
};
