import type { BotSkill } from '../../engine';
import { seededRng } from '../../random';
import { SEATS } from '../../tilekit/rules/deal';
import { botStep, timeoutStep } from './autoplay';
import { checkState, matchOutcome, newMatch, nextRound, type Okey101Match } from './match';
import { applyAction } from './steps';
import { viewFor } from './view';

const SKILLS: BotSkill[] = ['easy', 'medium', 'hard'];

/**
 * Returns the ids of the tiles that a seat must not know: those in the stock and in the other hands, except the owed
 * tile. Everyone has seen a seat take that one from the open pile.
 */
function hiddenFrom(match: Okey101Match, seat: number): string[] {
  const hands = match.players.flatMap((player, i) => (i === seat ? [] : player.hand));
  return [...match.stock, ...hands].map((tile) => tile.id).filter((id) => id !== match.owedTileId);
}

function expectValid(match: Okey101Match, seat: number) {
  const problems = checkState(match);
  if (problems.length > 0) throw new Error(problems.join(', '));
  // Check the view only after every ninth step, which still covers all seats. Serialising the view after every step
  // would take much of the test's time.
  if (match.seq % 9 !== 0) return;
  const visibleIds = new Set(JSON.stringify(viewFor(match, seat)).match(/k[0-9a-z]{2,12}/g));
  const leaked = hiddenFrom(match, seat).filter((id) => visibleIds.has(id));
  if (leaked.length > 0) throw new Error(`seat ${seat} sees ${leaked.join(', ')}`);
}

function playMatch(seed: number): Okey101Match {
  const rng = seededRng(seed);
  const seats = Array.from({ length: SEATS }, (_, i) => ({
    id: `bot${i}`,
    name: `Bot ${i}`,
    avatarUrl: null,
    isBot: true,
    level: 1,
    isVip: false,
    // In some matches all bots have the same skill, in others their skills differ.
    skill: SKILLS[(seed + (seed % 4 === 0 ? i : 0)) % 3],
  }));
  let match = newMatch({ seats, tableId: `t${seed}`, maxRounds: seed % 10 === 0 ? 3 : 1 }, rng);
  // None of these matches needs this many steps. The stock of each hand has only 20 tiles.
  for (let steps = 0; steps < 2000; steps++) {
    if (match.matchOver) return match;
    if (match.phase === 'finished') match = nextRound(match, rng);
    const { turn } = match;
    // In some matches, seats time out in some of their turns.
    const isTimeout = seed % 5 === 0 && match.turnSeq % 7 === 3;
    const action = isTimeout ? timeoutStep(match, turn) : botStep(match, turn);
    const step = applyAction(match, turn, action!);
    if (!step.ok) throw new Error(`${step.reason} ${JSON.stringify(action)}`);
    match = step.state;
    expectValid(match, match.seq % SEATS);
  }
  throw new Error('the match does not end');
}

test('bots finish 2,000 matches without a refused step or a lost tile', () => {
  const ends = new Set<string | null>();
  for (let seed = 1; seed <= 2000; seed++) {
    try {
      const match = playMatch(seed);
      expect(matchOutcome(match)).toHaveLength(SEATS);
      ends.add(match.finishKind);
    } catch (problem) {
      throw new Error(`match ${seed}: ${problem instanceof Error ? problem.message : problem}`);
    }
  }
  // The bots manage several kinds of finish, and some hands end because the stock runs out.
  expect([...ends]).toEqual(expect.arrayContaining([null, 'normal', 'kafa', 'pairs']));
}, 120_000);
