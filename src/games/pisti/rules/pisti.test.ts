/*
 * Tests the pişti rules from single functions up to whole matches. The small cases build a
 * position from card ids, with the pile written bottom first, and then check captures, refusals,
 * scoring, views or bot choices. The long test at the end plays seeded matches between bots
 * through ENGINE and checks the state after each card, using the helpers below it. Random numbers
 * come from a seeded or constant source, so a failure can be repeated.
 */
import type { BotSkill, MatchSetup } from '../../engine';
import { seededRng } from '../../random';
import { parseCards, matchWithHands as table } from '../testTable';
import { holdChance, pistiBotStep, pistiTimeoutStep } from './bots';
import { captureOf, cardFromId, matchWinner, type PistiCard, tallyRound, targetOf } from './cards';
import { checkPistiState, ENGINE } from './engine';
import type { PistiState } from './match';
import { applyPistiAction, isPistiAction, pistiTurnMs } from './steps';
import { captureFromView, capturingFromView, legalFromView, pistiViewFor } from './view';

/**
 * The cast hides the null that an unknown id gives, so a mistyped id shows up only later, inside
 * the function under test.
 */
const card = (id: string) => cardFromId(id) as PistiCard;

/**
 * Without `starter`, newPistiMatch draws the first seat from the random source. Tests that depend
 * on who begins must pass it.
 */
function setup(skills: [BotSkill, BotSkill] = ['medium', 'medium'], starter?: number): MatchSetup {
  const seats = skills.map((skill, seat) => ({
    id: `p${seat}`,
    name: `Oyuncu ${seat}`,
    avatarUrl: null,
    isBot: true,
    level: 1,
    isVip: false,
    skill,
  }));
  return { seats, options: { target: 101 }, starter, tableId: 't', tableName: 'Masa', stake: 100 };
}

test.each([
  ['a seven on a lone seven', 'S7', 'H7', { captures: true, pisti: 10, count: 2 }],
  ['a jack on a lone jack', 'SJ', 'HJ', { captures: true, pisti: 20, count: 2 }],
  ['a jack on a lone seven', 'S7', 'HJ', { captures: true, pisti: 0, count: 2 }],
  ['a seven on three cards', 'S2 S3 S7', 'H7', { captures: true, pisti: 0, count: 4 }],
  ['a jack on an empty floor', '', 'HJ', { captures: false, pisti: 0, count: 0 }],
  ['an eight on a lone seven', 'S7', 'H8', { captures: false, pisti: 0, count: 0 }],
])('works out what %s takes', (_situation, pile, played, capture) => {
  // An empty floor has no last card, so `at(-1)` gives undefined, which becomes the null that
  // captureOf expects.
  const floor = parseCards(pile);
  expect(captureOf(floor.at(-1) ?? null, floor.length, card(played))).toEqual(capture);
});

// Each row passes the checks that come before its own in applyPistiAction, so the reason shows
// which check refused the card. Seat 1.5, for example, must fail as a seat before its turn is
// compared.
test.each([
  ['the round is over', { phase: 'finished' as const }, 0, 'S7', 'El bitti.'],
  ["the seat doesn't exist", {}, 1.5, 'S7', 'Geçersiz koltuk.'],
  ["it is the other seat's turn", {}, 1, 'H7', 'Sıra sende değil.'],
  ['the other seat holds the card', {}, 0, 'H7', 'Bu kart elinde yok.'],
])('refuses a card when %s', (_situation, changes, seat, cardId, reason) => {
  const state = table('D3', ['S7', 'H7'], changes);
  expect(applyPistiAction(state, seat, { type: 'play', cardId })).toEqual({ ok: false, reason });
});

test("the first capture also takes the face-down cards and isn't a pişti", () => {
  const fresh = ENGINE.newMatch(setup(['medium', 'medium'], 0), seededRng(7));
  // Index 3 is the open card, above the three face-down ones.
  const top = fresh.pile[3];
  // The twin stays in the deck or in the other hand as well, so this state holds it twice. That
  // does no harm here, because applyPistiAction doesn't run the state check.
  const twin = fresh.deck.concat(fresh.players[1].hand).find((other) => other.rank === top.rank) as PistiCard;
  const players = fresh.players.map((player, seat) => (seat === 0 ? { ...player, hand: [twin] } : player));
  const step = applyPistiAction({ ...fresh, players }, 0, { type: 'play', cardId: twin.id });
  // The pile had four cards, and a pişti needs a pile of exactly one. If the play were refused,
  // `step.ok` would be false and the match would fail.
  expect(step.ok && step.state.players[0]).toMatchObject({ taken: [...fresh.pile, twin], pistiCount: 0 });
});

test('cards left on the floor go to the last taker, or to the dealer if nobody took any', () => {
  // With the deck empty, the H9 of seat 1 is the last card of the round. It doesn't match the S3,
  // so three cards stay on the floor: S2, S3 and H9.
  const ending = { deck: [], dealNo: 6, turn: 1 };
  const taken = applyPistiAction(table('S2 S3', ['', 'H9'], { ...ending, lastTaker: 0 }), 1, {
    type: 'play',
    cardId: 'H9',
  });
  expect(taken.ok && taken.state.leftover).toEqual({ seat: 0, count: 3 });
  const untouched = applyPistiAction(table('S2 S3', ['', 'H9'], ending), 1, { type: 'play', cardId: 'H9' });
  expect(untouched.ok && untouched.state.leftover).toEqual({ seat: 1, count: 3 });
});

// In the first three rows both seats have the same number of cards, so neither gets the 3 points
// for most cards. S2 and H10 show that the suit matters for the two and the ten.
test.each([
  ['the two of clubs', 'C2', 'S2', { club2: 2, total: 2 }],
  ['the ten of diamonds', 'D10', 'H10', { diamond10: 3, total: 3 }],
  ['aces and jacks', 'SA HA CJ', 'S3 H4 C5', { aces: 2, jacks: 1, total: 3 }],
  ['taking the most cards', 'S3 H4', 'S5', { most: 3, total: 3 }],
])('a round scores points for %s', (_what, mine, theirs, points) => {
  const [tally, other] = tallyRound([mine, theirs].map((ids) => ({ taken: parseCards(ids), pistiPoints: 0 })));
  const none = { most: 0, club2: 0, diamond10: 0, aces: 0, jacks: 0, pisti: 0 };
  expect([tally, other.total]).toEqual([{ ...none, cards: parseCards(mine).length, ...points }, 0]);
});

// Reaching the target isn't enough: 101 to 101 is a tie and gives null, while at 130 to 102 both
// are past it and the higher score wins.
test.each([
  [[100, 99], null],
  [[101, 101], null],
  [[130, 102], 0],
  [[90, 101], 1],
])('with scores %j and a target of 101, the winning seat is %j', (scores, winner) => {
  expect(matchWinner(scores, 101)).toBe(winner);
});

test('replaces invalid table options with defaults, and rejects malformed cards and actions', () => {
  // Numeric text is accepted and fractions are rounded down, so 151.7 becomes 151. A missing or
  // negative target gives the default of 101.
  expect([undefined, { target: '51' }, { target: -5 }, { target: 151.7 }].map(targetOf)).toEqual([101, 51, 101, 151]);
  expect([{ turn: 20 }, { turn: 0 }, {}].map(pistiTurnMs)).toEqual([20000, 15000, 15000]);
  expect(['S1', 'SA7', 's7', '', 7].map(cardFromId)).toEqual([null, null, null, null, null]);
  // isPistiAction checks only the shape of the action. An id must have two or three characters, so
  // "D" fails.
  expect([{ type: 'play', cardId: 'D10' }, { type: 'play', cardId: 'D' }, null].map(isPistiAction)).toEqual([
    true,
    false,
    false,
  ]);
});

test('a seat sees only its own hand and knows what its cards would take', () => {
  const state = table('S7', ['H7 HJ C4', 'D7 D8 D9']);
  const view = pistiViewFor(state, 0);
  expect(legalFromView(view)).toEqual(['H7', 'HJ', 'C4']);
  expect(capturingFromView(view)).toEqual(['H7', 'HJ']);
  expect(captureFromView(view, 'H7')).toEqual({ captures: true, pisti: 10, count: 2 });
  // D7 is in the other hand. The answer is null, not a capture of nothing, because the view can
  // only judge the seat's own cards.
  expect(captureFromView(view, 'D7')).toBeNull();
  expect(legalFromView(pistiViewFor(state, 1))).toEqual([]);
  expect(pistiViewFor(state, 5).myHand).toEqual([]);
});

test.each<[string, BotSkill, string, string, string]>([
  ['a medium bot matches the top card', 'medium', 'S2 S9', 'C4 H9 D9', 'H9'],
  ['a medium bot spends a jack on four cards', 'medium', 'S2 S3 S5 S6', 'C4 HJ', 'HJ'],
  ['a medium bot keeps its jack and its ace if the pile is poor', 'medium', 'S2 S3', 'HJ HA C4', 'C4'],
  ["a hard bot doesn't play a jack on an empty floor", 'hard', '', 'HJ C5', 'C5'],
])('%s', (_habit, skill, pile, hand, cardId) => {
  const state = table(pile, [hand, 'D3 D4 D6 D8']);
  state.players[0].skill = skill;
  // The constant random source makes the bot's choice repeatable. Seat 1 gets null because it
  // isn't its turn.
  expect(pistiBotStep(state, 0, () => 0)).toEqual({ type: 'play', cardId });
  expect(pistiBotStep(state, 1, () => 0)).toBeNull();
});

test('a timeout plays the first card that matches the top one', () => {
  // D9 matches as well, but H9 comes first in the hand.
  expect(pistiTimeoutStep(table('S2 S9', ['C4 H9 D9', 'D3']), 0)).toEqual({ type: 'play', cardId: 'H9' });
});

test('the chance of holding a card is calculated as for drawing without replacement', () => {
  // Three wanted cards among 40, with four drawn: 1 - (37·36·35·34) / (40·39·38·37) = 0.2773. In
  // the last case only three of the five cards are unwanted, so four draws must include a wanted
  // one.
  expect([holdChance(3, 40, 4), holdChance(1, 5, 4), holdChance(2, 5, 4)].map((chance) => chance.toFixed(4))).toEqual([
    '0.2773',
    '0.8000',
    '1.0000',
  ]);
});

test('the state check names a card that is in two places', () => {
  const state = ENGINE.newMatch(setup(), seededRng(3));
  // This overwrites one card of the hand, so one id appears twice and another is gone. That leaves
  // 51 different cards and explains the second message.
  state.players[1].hand[0] = state.deck[0];
  expect(checkPistiState(state)).toEqual([
    `kart ${state.deck[0].id} iki yerde: deste ve el1`,
    'kart sayısı 51, olması gereken 52',
  ]);
});

test('2,000 matches between bots of all levels end without losing a card', () => {
  const skills: BotSkill[] = ['easy', 'medium', 'hard'];
  for (let seed = 0; seed < 2000; seed++) {
    const rng = seededRng(seed);
    // The two indexes run through all nine pairs of levels every nine seeds. Seed 5, for example,
    // pairs hard with medium.
    let state = ENGINE.newMatch(setup([skills[seed % 3], skills[Math.floor(seed / 3) % 3]]), rng);
    for (let steps = 0; !state.matchOver; steps++) {
      if (steps > 5000) throw new Error(`match ${seed} does not end`);
      // The new round replaces `state` before the bot plays, so the same pass goes on with its
      // first card.
      if (state.phase === 'finished') state = ENGINE.nextRound(state, rng);
      const action = ENGINE.botStep(state, state.turn, rng);
      const step = action && ENGINE.applyAction(state, state.turn, action);
      if (!step?.ok) throw new Error(`match ${seed}: a bot's card was refused`);
      if (countCards(step.state) !== 52) throw new Error(`match ${seed}: a card is lost`);
      // To save time, most matches run the full check only at the end of a round.
      const problems = seed % 10 === 0 || step.state.roundTally ? ENGINE.checkState(step.state) : [];
      if (problems.length > 0) throw new Error(`match ${seed}: ${problems.join(', ')}`);
      if (seed % 100 === 0 && !areSecretsKept(step.state)) throw new Error(`match ${seed}: a secret is in a view`);
      // `state` is still the position before the card, so its scores are those from before the
      // round was counted.
      if (step.state.roundTally && !pointsAddUp(state, step.state)) throw new Error(`match ${seed}: wrong points`);
      state = step.state;
    }
    // One seat must get the whole share and the other nothing.
    const shares = ENGINE.matchOutcome(state)?.map((seat) => seat.share);
    if (shares?.sort().join() !== '0,1') throw new Error(`match ${seed}: nobody won`);
  }
});

/**
 * This only adds up lengths, which is cheap enough for each step. It can't notice one card
 * replaced by another; checkState compares the ids.
 */
function countCards({ deck, pile, players }: PistiState) {
  return players.reduce((sum, player) => sum + player.hand.length + player.taken.length, deck.length + pile.length);
}

/** Whether no view contains the other hand, the deck or the face-down cards. */
function areSecretsKept(state: PistiState) {
  return [0, 1].every((seat) => {
    const seen = JSON.stringify(pistiViewFor(state, seat));
    const onFloor = state.pile.filter(({ id }) => state.hidden.includes(id));
    // The quotes make the search match a whole JSON string, so an id inside a longer text doesn't
    // count.
    return [...state.players[1 - seat].hand, ...state.deck, ...onFloor].every(({ id }) => !seen.includes(`"${id}"`));
  });
}

/** Whether the tallies contain all 13 card points of the deck, and each score grew by the total of its seat. */
function pointsAddUp(before: PistiState, after: PistiState) {
  const tally = after.roundTally ?? [];
  // The 13 points are 2 for C2, 3 for D10, 4 for the aces and 4 for the jacks. Pişti points and
  // the points for most cards are left out because they vary: at 26 cards each, nobody gets the
  // latter.
  const cardTotal = tally.reduce((sum, seat) => sum + seat.total - seat.pisti - seat.most, 0);
  const grown = after.players.every((player, seat) => player.score === before.players[seat].score + tally[seat].total);
  return cardTotal === 13 && grown;
}
