/*
 * Plays matches through `ENGINE` and checks what the table shows to seat 0 while cards are still
 * moving. `watch` holds the match and the display state side by side: `act` and `nextDeal` change
 * the match and pass the events on to the display, and `finish` runs the current scene to its end.
 * The match is thus ahead of the display until a scene is over, and many of the checks look at
 * that gap.
 */
import type { GameEvent } from '../engine';
import { seededRng } from '../random';
import { batakGeo } from './geometry';
import { ENGINE } from './rules/engine';
import type { BatakState } from './rules/match';
import type { BatakAction } from './rules/steps';
import { batakViewFor } from './rules/view';
import {
  advancePlayAnimation,
  applyViewToDisplay,
  buildPlayAnimation,
  createTableDisplayState,
  getCardPlayStageMs,
  shownTrick,
  shownTrickCounts,
  sweptCardFlights,
} from './scene';
import { matchWithHands, newTestMatch } from './testTable';

const geo = batakGeo(390, 708);
const NAMES = ['Sen', 'Burak', 'Cem', 'Derya'];

/** Lets a test play a match, and tracks what seat 0 is shown. */
function watch(state: BatakState) {
  let match = state;
  // The display opens at `seq` 3, and each update adds one. The number has to change, because
  // `applyViewToDisplay` skips a list whose `seq` it already has.
  let shown = createTableDisplayState(3, batakViewFor(state, 0));
  const update = (list: readonly GameEvent[], own = { droppedId: null as string | null, still: false }) => {
    shown = applyViewToDisplay(shown, { seq: shown.seq + 1, list }, batakViewFor(match, 0), {
      nameOf: (seat) => NAMES[seat],
      sceneOf: (events, before) => buildPlayAnimation(events, before, geo, { raisedId: null, ...own }),
    });
  };
  return {
    get shown() {
      return shown;
    },
    get match() {
      return match;
    },
    warn() {
      shown = { ...shown, notice: { id: -1, kind: 'warn', text: 'Sıra sende değil' } };
    },
    // Acts for whichever seat has the turn, and throws on a refusal so that a wrong move in a test
    // can't go unnoticed.
    act(action: BatakAction, own?: { droppedId: string | null; still: boolean }) {
      const step = ENGINE.applyAction(match, match.turn, action);
      if (!step.ok) throw new Error(step.reason);
      match = step.state;
      update(step.events, own);
    },
    nextDeal() {
      match = ENGINE.nextRound(match, seededRng(9));
      update([{ kind: 'round_start' }]);
    },
    /** Runs the scene to its end. Returns each stage with its duration and the number of cards on the table. */
    finish() {
      const stages: string[] = [];
      while (shown.scene) {
        stages.push(`${shown.scene.stage} ${getCardPlayStageMs(shown.scene)} ${shownTrick(shown).length}`);
        shown = advancePlayAnimation(shown, shown.scene);
      }
      return stages;
    },
  };
}

const play = (cardId: string): BatakAction => ({ type: 'play', cardId });
/**
 * Spades were led and seat 3 is the last to play. Its ace beats the king, so `SA` completes the
 * trick and wins it.
 */
const lastCard = () => matchWithHands(['S9 C2', 'C3', 'C4', 'SA C5'], 'SK S3 S4', { turn: 3 });

test('a full trick counts only after it has been shown and swept up', () => {
  const table = watch(lastCard());
  table.act(play('SA'));
  expect(shownTrickCounts(table.shown)).toEqual([0, 0, 0, 0]);
  // The table keeps the three earlier cards while the ace flies, then shows all four, and none
  // once the sweep begins.
  expect(table.finish()).toEqual(['fly 260 3', 'hold 950 4', 'sweep 440 0']);
  expect([shownTrickCounts(table.shown), shownTrick(table.shown)]).toEqual([[0, 0, 0, 1], []]);
});

test('with reduced motion, no card flies, but a full trick stays for a while', () => {
  const still = { droppedId: null, still: true };
  const table = watch(lastCard());
  table.act(play('SA'), still);
  expect(table.finish()).toEqual(['hold 950 4', 'sweep 440 0']);
  // This card leads a new trick. With reduced motion, a play that completes no trick gets no
  // scene.
  table.act(play('C5'), still);
  expect(table.finish()).toEqual([]);
});

test('a dragged card is already in place, and a tapped one hops out of the hand', () => {
  const state = matchWithHands(['S9 S2 C2', 'S3', 'S4', 'S5']);
  const [dragged, tapped] = [watch(state), watch(state)];
  dragged.act(play('S2'), { droppedId: 'S2', still: false });
  tapped.act(play('S2'));
  expect(dragged.shown.scene?.fly).toMatchObject({ from: geo.trick(0), hops: false });
  // `S2` is the second of the three cards held before the play, hence index 1 of 3.
  expect(tapped.shown.scene?.fly).toMatchObject({ from: geo.handFlight(1, 3), hops: true });
});

test('the next play replaces a running scene', () => {
  const table = watch(lastCard());
  table.act(play('SA'));
  const replacedScene = table.shown.scene!;
  table.act(play('C5'));
  expect(table.shown.scene).toMatchObject({ stage: 'fly', trickBefore: [], fly: { seat: 3 } });
  // Advancing a replaced scene must return the very same state, so that a late call can't cut the
  // new scene short.
  expect(advancePlayAnimation(table.shown, replacedScene)).toBe(table.shown);
});

test('the cards of a trick fly one after another to the seat that won it', () => {
  const full = lastCard().trick;
  const flights = sweptCardFlights(geo, full, 1, 0);
  expect(flights.map(({ delay }) => delay)).toEqual([0, 30, 60]);
  // A set with a single value shows that the flights end at the same place. 31 is half of
  // `geo.trickW`, which centres the card on the seat.
  expect(new Set(flights.map(({ to }) => to.x))).toEqual(new Set([geo.seatCenter(1).x - 31]));
});

test('announces the contract and the trump, both at once if spades are always trump', () => {
  const chosen = watch(newTestMatch({}, 0));
  chosen.act({ type: 'bid', value: 13 });
  expect(chosen.shown.notice?.text).toBe('İhale sende · 13 el');
  chosen.act({ type: 'trump', suit: 'H' });
  // The bid was list 4 and the trump list 5, hence the key.
  expect([chosen.shown.notice?.text, chosen.shown.trumpKey]).toEqual(['Koz: Kupa', 5]);

  const fixed = watch(newTestMatch({ kozMaca: 1 }, 1));
  fixed.act({ type: 'bid', value: 13 });
  expect(fixed.shown.notice?.text).toBe('İhaleyi Burak aldı · 13 el · Koz: Maça');
});

test('the next event clears a warning, but not an announcement', () => {
  const table = watch(newTestMatch({}, 0));
  table.warn();
  table.act({ type: 'bid', value: 13 });
  table.act({ type: 'trump', suit: 'S' });
  const announced = table.shown.notice;
  // A played card announces nothing, so the notice must stay the same object.
  table.act(ENGINE.timeoutStep(table.match, 0)!);
  expect(table.shown.notice).toBe(announced);
  table.warn();
  table.act(ENGINE.timeoutStep(table.match, table.match.turn)!);
  expect(table.shown.notice).toBeNull();
});

test('after its animations, the table shows the same tricks as the match, and it deals each hand only once', () => {
  for (let seed = 0; seed < 12; seed++) {
    const table = watch(newTestMatch({ deals: 5, pairs: seed % 2 }, seed % 4, seed));
    // The bots and the coin flip below share one seeded generator, so a failing seed can be run
    // again with the same moves.
    const rng = seededRng(seed);
    const deals = new Set([table.shown.dealKey]);
    while (!table.match.matchOver) {
      if (table.match.phase === 'finished') table.nextDeal();
      table.act(ENGINE.botStep(table.match, table.match.turn, rng)!);
      deals.add(table.shown.dealKey);
      // Finishing about half of the time covers both cases: scenes that run to their end and
      // scenes that the next play replaces.
      if (rng() < 0.5) {
        table.finish();
        expect(shownTrick(table.shown)).toEqual(table.match.trick);
      }
    }
    table.finish();
    expect(shownTrickCounts(table.shown)).toEqual(table.match.players.map((player) => player.tricks));
    // The opening hand has key 0, and the four later deals get a new key each.
    expect(deals.size).toBe(5);
  }
});
