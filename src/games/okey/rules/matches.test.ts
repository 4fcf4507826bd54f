import type { BotSkill, MatchSetup } from '../../engine';
import { seededRng } from '../../random';
import { ENGINE } from './engine';
import type { OkeyMatch } from './match';
import { createTestBotSeats } from './testTable';
import { projectOkeyView } from './view';

const SKILLS: BotSkill[] = ['easy', 'medium', 'hard'];

function expectValid(match: OkeyMatch, seat: number) {
  const problems = ENGINE.checkState(match);
  if (problems.length > 0) throw new Error(problems.join(', '));
  // Check the view only at every ninth step. Serialising one at every step would slow the test down a lot.
  if (match.seq % 9 !== 0) return;
  // Everybody may see the winner's hand.
  const isHidden = (_player: unknown, i: number) => i !== seat && i !== match.winnerSeat;
  const hiddenTiles = [...match.stock, ...match.players.filter(isHidden).flatMap((player) => player.hand)];
  const viewText = JSON.stringify(ENGINE.viewFor(match, seat));
  // Everybody knows the tile that was shown, even though it stays in the hand.
  const leakedTiles = hiddenTiles.filter(({ id }) => id !== match.shownTileId && viewText.includes(`"${id}"`));
  if (leakedTiles.length > 0 || viewText.includes('skill')) throw new Error(`seat ${seat} sees too much`);
}

function playMatch(seed: number, finishKinds: Set<string | null>): OkeyMatch {
  const rng = seededRng(seed);
  // Some tables have bots of a single skill, others a mix.
  const seats = createTestBotSeats((seat) => SKILLS[(seed + (seed % 4 === 0 ? seat : 0)) % 3]);
  const setup: MatchSetup = {
    seats,
    options: { rounds: ROUNDS[seed % 8] },
    tableId: `t${seed}`,
    tableName: '',
    stake: 0,
  };
  let match = ENGINE.newMatch(setup, rng);
  for (let steps = 0; steps < 20_000; steps++) {
    if (match.matchOver) return match;
    if (match.phase === 'finished') match = ENGINE.nextRound(match, rng);
    const { turn } = match;
    // At some tables, seats time out on some of their turns.
    const timesOut = seed % 5 === 0 && match.turnSeq % 7 === 3;
    const action = timesOut ? ENGINE.timeoutStep(match, turn) : ENGINE.botStep(match, turn, rng);
    if (!ENGINE.isAction(action)) throw new Error(`no action: ${JSON.stringify(action)}`);
    const step = ENGINE.applyAction(match, turn, action);
    if (!step.ok) throw new Error(`${step.reason} ${JSON.stringify(action)}`);
    if (match.seq % 9 === 0) expectPredictable(match, turn, action, step.state);
    match = step.state;
    if (match.phase === 'finished') finishKinds.add(match.finishKind);
    expectValid(match, match.seq % seats.length);
  }
  throw new Error('the match does not end');
}

/**
 * Values of the table's `rounds`. 1 stands for a single hand. The other numbers are the points that each player starts
 * with.
 */
const ROUNDS = [1, 3, 1, 3, 1, 3, 1, 10];

/**
 * Checks that a phone can compute the view after its player's own move from the view before it. Only a tile drawn from
 * the stock can't be known.
 */
function expectPredictable(
  match: OkeyMatch,
  seat: number,
  action: Parameters<typeof ENGINE.applyAction>[2],
  next: OkeyMatch,
) {
  const step = ENGINE.applyAction(projectOkeyView(ENGINE.viewFor(match, seat)), seat, action);
  if (action.type === 'draw' && action.from === 'stock') return expect(step.ok).toBe(true);
  expect(step.ok && ENGINE.viewFor(step.state, seat)).toEqual(ENGINE.viewFor(next, seat));
}

const MATCHES = 240;

test(`${MATCHES} matches between bots reach their end without a refused action or a lost tile`, () => {
  const finishKinds = new Set<string | null>();
  for (let seed = 1; seed <= MATCHES; seed++) {
    try {
      const outcome = ENGINE.matchOutcome(playMatch(seed, finishKinds))!;
      expect([0, 1]).toContain(outcome.filter((seat) => seat.share === 1).length);
    } catch (problem) {
      throw new Error(`match ${seed}: ${problem instanceof Error ? problem.message : problem}`);
    }
  }
  // `null` stands for hands that ended because the stock ran out.
  expect([...finishKinds]).toEqual(expect.arrayContaining([null, 'normal']));
}, 120_000);

test('the same seed deals the same match, and a duplicate tile is reported', () => {
  const setup = {
    seats: createTestBotSeats(() => 'hard'),
    options: { rounds: 10 },
    tableId: 't',
    tableName: '',
    stake: 50,
  };
  const match = ENGINE.newMatch(setup, seededRng(4));
  expect(ENGINE.newMatch(setup, seededRng(4))).toEqual(match);
  expect(ENGINE.checkState(match)).toEqual([]);
  const [copy] = match.stock;
  match.players[0].hand[0] = copy;
  expect(ENGINE.checkState(match)).toEqual([
    `taş ${copy.id} iki yerde: istif ve el0`,
    'taş sayısı 105, olması gereken 106',
  ]);
  expect(() => ENGINE.newMatch({ ...setup, seats: setup.seats.slice(1) }, seededRng(4))).toThrow(
    'Okey 4 koltukla oynanır',
  );
});
