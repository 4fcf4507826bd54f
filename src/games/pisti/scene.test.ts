/*
 * Plays matches through the real engine and checks the table state that the player at seat 0 sees.
 * `watch` holds the match and the shown state side by side: a play goes to the engine first, then
 * its events and the new view are applied to the shown state. The match is therefore already ahead
 * while a scene runs. No timers are involved, since `finish` advances the stages by hand.
 */
import type { GameEvent } from '../engine';
import { seededRng } from '../random';
import { dropTarget, pistiGeo } from './geometry';
import { ENGINE } from './rules/engine';
import type { PistiState } from './rules/match';
import { type PistiView, pistiViewFor } from './rules/view';
import {
  advancePlayAnimation,
  applyViewToDisplay,
  buildPlayAnimation,
  createTableDisplayState,
  getCardPlayStageMs,
  shownPile,
  type TableDisplayState,
} from './scene';
import { matchWithHands, newTestMatch } from './testTable';

const g = pistiGeo(390, 708);

/** Plays a match and shows it to seat 0. */
function watch(state: PistiState) {
  // `match` must be replaced before `applyEvents` runs, because that reads it to build the new
  // view.
  let match = state;
  let shown = createTableDisplayState(3, pistiViewFor(state, 0));
  const applyEvents = (events: readonly GameEvent[], droppedId: string | null = null) => {
    // A list whose `seq` equals the shown one would be ignored, so each list gets the next number.
    const list = { seq: shown.seq + 1, list: events };
    shown = applyViewToDisplay(shown, list, pistiViewFor(match, 0), (...all) =>
      buildPlayAnimation(...all, g, droppedId),
    );
  };
  return {
    // Getters, because both variables are reassigned. A plain property would keep the first value.
    get shown() {
      return shown;
    },
    get match() {
      return match;
    },
    // The card is played for the seat whose turn it is. A refused play throws, so a wrong setup
    // can't pass unnoticed.
    play(cardId: string, droppedId?: string) {
      const step = ENGINE.applyAction(match, match.turn, { type: 'play', cardId });
      if (!step.ok) throw new Error(step.reason);
      match = step.state;
      applyEvents(step.events, droppedId);
    },
    nextRound() {
      match = ENGINE.nextRound(match, seededRng(9));
      applyEvents([{ kind: 'round_start' }, { kind: 'deal' }]);
    },
    /** Runs the current scene to its end, and returns its stages with their durations. */
    finish() {
      const stages: string[] = [];
      // The duration is read before advancing, as the last step sets the scene to null.
      while (shown.scene) {
        stages.push(`${shown.scene.stage} ${getCardPlayStageMs(shown.scene)}`);
        shown = advancePlayAnimation(shown, shown.scene);
      }
      return stages;
    },
  };
}

/**
 * During a scene these are the counts from before the play, afterwards those of the view.
 */
const takenOf = ({ scene, view }: TableDisplayState) => scene?.taken ?? view.players.map((player) => player.taken);

test('a pişti flies, rests, is celebrated and is swept to its taker', () => {
  const table = watch(matchWithHands('S7', ['H7 S3', 'S4 S5']));
  table.play('H7');
  // The sweep takes two cards: the S7 on the floor and the H7 played on it.
  expect(table.shown.scene).toMatchObject({ stage: 'fly', sweepTo: 0, sweepCount: 2, lift: 18 });
  // The view already has an empty floor, but the flying card mustn't change the pile or the counts
  // yet.
  expect([shownPile(table.shown).count, takenOf(table.shown)]).toEqual([1, [0, 0]]);
  expect(table.shown.pistiCards[0]?.id).toBe('H7');
  // The sweep lasts 380 + 2 * 40 = 460 ms.
  expect(table.finish()).toEqual(['fly 300', 'hold 1100', 'sweep 460']);
  expect(table.shown.celebration).toMatchObject({ points: 10, mine: true });
  expect([shownPile(table.shown).count, takenOf(table.shown)]).toEqual([0, [2, 0]]);
});

test('a card dropped on the pile stays there without a hop', () => {
  const table = watch(matchWithHands('S7', ['H9 S3', 'S4 S5']));
  table.play('H9', 'H9');
  const { x, y, rotate } = dropTarget(g.mid);
  expect(table.shown.scene).toMatchObject({ from: { x, y, rotate }, lift: 0 });
  expect(table.finish()).toEqual(['fly 300']);
});

test('if the next play cuts a scene short, its celebration does not start', () => {
  const table = watch(matchWithHands('S7', ['H7 S3', 'S4 S5']));
  table.play('H7');
  const cut = table.shown.scene!;
  table.play('S4');
  expect(table.shown.scene).toMatchObject({ seat: 1, stage: 'fly', sweepTo: null });
  // `toBe` checks that advancing a replaced scene returns the very same state.
  expect(advancePlayAnimation(table.shown, cut)).toBe(table.shown);
  table.finish();
  expect(table.shown.celebration).toBeNull();
});

test('the last cards of a round go to the dealer if nobody took any', () => {
  // With no deck and no other hand cards, the H9 ends the round. The floor then holds S2, S3 and
  // H9, hence the count of 3.
  const ending = { deck: [], dealNo: 6, turn: 1, lastTaker: null, dealer: 1 };
  const table = watch(matchWithHands('S2 S3', ['', 'H9'], ending));
  table.play('H9');
  expect(table.shown.scene).toMatchObject({ sweepTo: 1, sweepCount: 3 });
  expect(table.finish()).toEqual(['fly 300', 'hold 450', 'sweep 460']);
});

test('a repeated view without new events starts no scene', () => {
  const state = matchWithHands('S7', ['H7 S3', 'S4 S5']);
  const shown = createTableDisplayState(3, pistiViewFor(state, 0));
  const fail = () => {
    throw new Error('no scene was asked for');
  };
  const resent: PistiView = pistiViewFor(state, 0);
  // `seq` 3 is the one the table was created with, so the play in the list must not reach `fail`.
  expect(applyViewToDisplay(shown, { seq: 3, list: [{ kind: 'play' }] }, resent, fail)).toEqual({
    ...shown,
    view: resent,
  });
});

test('in whole matches, each deal has a key of its own, and the floor ends up empty', () => {
  for (let seed = 0; seed < 20; seed++) {
    const table = watch(newTestMatch(seed, 51));
    const deals = new Set<number>([table.shown.dealKey]);
    const rng = seededRng(seed);
    // Counts the opening deal, whose key is 0.
    let dealt = 1;
    while (!table.match.matchOver) {
      if (table.match.phase === 'finished') {
        table.nextRound();
        dealt += 1;
        if (table.shown.pistiCards[0] || table.shown.pistiCards[1])
          throw new Error('a pişti of the last round is left');
      }
      const { dealNo, turn } = table.match;
      table.play(ENGINE.botStep(table.match, turn, rng)!.cardId);
      if (table.match.dealNo !== dealNo) dealt += 1;
      deals.add(table.shown.dealKey);
      // Scenes left running are cut short by the next play, so both paths are covered. The seeded
      // source makes each run repeatable.
      if (rng() < 0.5) table.finish();
    }
    // A running scene would still show the floor from before the last play.
    table.finish();
    expect(shownPile(table.shown).count).toBe(0);
    expect(deals.size).toBe(dealt);
  }
});
