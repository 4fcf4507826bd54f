/*
 * Tests the rules of the game through scripted matches and through random ones. `table` builds a
 * match with known roles and a known place, and `play` runs a line of short steps on it, checks
 * the state after each step and returns the events as text. The scripted tests compare those
 * events, the resulting state or the reason for a refusal. The random matches choose moves from
 * what a player's view allows, and they check after the steps that the state is consistent and
 * that no view gives a secret away.
 */
import type { MatchSetup } from '../../engine';
import { type Rng, seededRng } from '../../random';
import { ENGINE } from './engine';
import { activeSeats, type CasusMatch, casusQuestionsMs, casusSpyCount, newCasusMatch } from './match';
import { casusPlaceName, ISTANBUL_PLACES, placesFor, WORLD_PLACES } from './places';
import { CASUS_RULES } from './rulesText';
import { applyCasusAction, type CasusAction, casusLeave, casusTick } from './steps';
import { casusResultText, casusViewFor, legalFromView } from './view';

/**
 * The ids and names contain the seat number, so seat 1 appears as "P1" in the log texts that a
 * test expects.
 */
function setup(players: number, options: Record<string, number> = {}, starter?: number): MatchSetup {
  const seats = Array.from({ length: players }, (_, seat) => ({
    id: `p${seat}`,
    name: `P${seat}`,
    avatarUrl: null,
    isBot: false,
    level: 1,
    isVip: false,
  }));
  return { seats, options, starter, tableId: 't', tableName: 'Masa', stake: 100 };
}

/**
 * Returns a match whose secret place is Kapalıçarşı. `roles` has one letter per seat: S for a spy, A for an agent. Seat
 * 0 asks first, 10 seconds after the start.
 */
function table(roles: string, changes: Partial<CasusMatch> = {}): CasusMatch {
  // The number of spies also goes into the options, so that the match's own count agrees with the
  // roles set below. Two spies need a string of at least six letters, because five players get
  // only one spy whatever the option says.
  const spies = [...roles].filter((role) => role === 'S').length;
  const match = newCasusMatch(setup(roles.length, { spies, time: 5 }, 0), seededRng(1), 0);
  // Replaces the roles that the match has dealt, before the questions start. The seed therefore
  // has no influence on who is a spy.
  const players = match.players.map((player, seat) => ({
    ...player,
    role: roles[seat] === 'S' ? ('spy' as const) : ('agent' as const),
  }));
  // This tick ends the card phase at 10 seconds. With five minutes of questions, the question time
  // then ends at 310,000, which the tests below rely on.
  const started = casusTick({ ...match, players, place: 'kapalicarsi' }, 10_000);
  if (!started.ok) throw new Error(started.reason);
  return { ...started.state, ...changes };
}

/**
 * The keys are the words used in the steps of `play`. A missing argument arrives as undefined, so
 * "0 call" asks for a vote and only "0 call off" withdraws the request.
 */
const ACTIONS: Record<string, (argument: string) => CasusAction> = {
  ask: (seat) => ({ type: 'ask', seat: Number(seat) }),
  answered: () => ({ type: 'answered' }),
  call: (on) => ({ type: 'callVote', on: on !== 'off' }),
  vote: (seat) => ({ type: 'vote', seat: Number(seat) }),
  guess: (place) => ({ type: 'guess', place }),
};

/** Plays steps such as "0 ask 1", "tick" and "leave 2"; "at" sets the time. Returns the last state and all events. */
function play(state: CasusMatch, steps: string) {
  const told: string[] = [];
  // Each call of `play` starts at 20 seconds again, even when it continues a state from an earlier
  // call. Use "at" where the later time matters.
  let now = 20_000;
  for (const step of steps.split(', ')) {
    // The first word is a seat or a command. "0 ask 1" gives who 0, what "ask" and argument 1, but
    // in "leave 2" and "at 309000" the number is in `what`.
    const [who, what, argument] = step.split(' ');
    if (who === 'at') {
      now = Number(what);
      continue;
    }
    // Jumps to the deadline, but never back in time: after "at 309000, 0 ask 1", a tick happens at
    // 310,000.
    if (who === 'tick') now = Math.max(now, state.deadline ?? 0);
    const result =
      who === 'tick'
        ? casusTick(state, now)
        : who === 'leave'
          ? casusLeave(state, Number(what), now)
          : applyCasusAction(state, Number(who), ACTIONS[what](argument), now);
    // A refused step fails the test at once and names the step. Tests for refusals therefore call
    // the rules directly.
    if (!result.ok) throw new Error(`${step}: ${result.reason}`);
    state = result.state;
    for (const event of result.events) {
      if (event.kind === 'phase') told.push(`> ${event.finalVote ? 'final ' : ''}${event.phase}`);
      else told.push(event.kind === 'over' ? `${event.winner} ${event.reason}` : event.kind);
    }
    // Checked after every step, so each scripted test also proves that the states on its way are
    // consistent.
    expect(ENGINE.checkState(state)).toEqual([]);
  }
  return { state, told: told.join(', ') };
}

/**
 * Three requests open a vote among five players and also among six. Among four, two are enough,
 * which is why a player who leaves can open a vote.
 */
const CALL = '0 call, 1 call, 2 call';
/**
 * Everybody votes here, so the vote closes by itself without a tick. Seat 0 has to choose somebody
 * else, because nobody may vote for themselves.
 */
const CATCH_0 = '0 vote 1, 1 vote 0, 2 vote 0, 3 vote 0, 4 vote 0';

// Each row has a title, the roles, the steps and the expected events. Where a player hasn't voted,
// a "tick" is needed to close the vote. Steps at 309,000 leave one second of question time, so the
// next tick ends the questions and not just the current turn.
test.each([
  ['a spy guesses the place', 'SAAAA', '0 guess kapalicarsi', 'guess, spies guessRight'],
  ['a spy guesses wrong during the questions', 'SAAAA', '0 guess vapur', 'guess, agents guessWrong'],
  [
    'three of five players call a vote, and it hits an agent',
    'SAAAA',
    `0 ask 1, ${CALL}, 0 vote 1, 1 vote 0, 2 vote 1, 3 vote 1, tick`,
    'ask, voteRequest, voteRequest, voteRequest, > vote, vote, vote, vote, vote, voteResult, reveal, spies wrongReveal',
  ],
  [
    'a caught spy guesses the place',
    'SAAAA',
    `${CALL}, ${CATCH_0}, 0 guess kapalicarsi`,
    'voteRequest, voteRequest, voteRequest, > vote, vote, vote, vote, vote, vote, voteResult, reveal, > lastChance, guess, spies lastGuessRight',
  ],
  [
    'a caught spy lets the time run out',
    'SAAAA',
    `${CALL}, 1 vote 0, tick, tick`,
    'voteRequest, voteRequest, voteRequest, > vote, vote, voteResult, reveal, > lastChance, out, agents allCaught',
  ],
  [
    'the second spy plays on after the first one is caught',
    'SSAAAA',
    `${CALL}, 1 vote 0, tick, 0 guess vapur`,
    'voteRequest, voteRequest, voteRequest, > vote, vote, voteResult, reveal, > lastChance, guess, out, > questions',
  ],
  [
    'the question time ends before an answer, and nobody votes',
    'SAAAA',
    'at 309000, 0 ask 1, tick, tick',
    'ask, > final vote, voteResult, spies finalTie',
  ],
  [
    'a tie after the question time leads to the final vote',
    'SAAAA',
    `at 309000, ${CALL}, tick`,
    'voteRequest, voteRequest, voteRequest, > vote, voteResult, > final vote',
  ],
  ['the spy leaves', 'SAAAA', 'leave 0', 'left, agents allCaught'],
  ['three of four agents leave', 'SAAAA', 'leave 1, leave 2, leave 3', 'left, left, left, spies fewAgents'],
  [
    'the last player to vote leaves',
    'SAAAA',
    `${CALL}, 0 vote 1, 1 vote 0, 2 vote 0, 3 vote 0, leave 4`,
    'voteRequest, voteRequest, voteRequest, > vote, vote, vote, vote, vote, left, voteResult, reveal, > lastChance',
  ],
  [
    'a player who leaves lowers the number of requests that a vote needs',
    'SAAAA',
    '0 call, 1 call, leave 4',
    'voteRequest, voteRequest, left, > vote',
  ],
  ['a request for a vote is withdrawn', 'SAAAA', '0 call, 0 call, 0 call off', 'voteRequest, voteRequest'],
  [
    'a caught spy leaves during the last chance',
    'SSAAAA',
    `${CALL}, 1 vote 0, tick, leave 0`,
    'voteRequest, voteRequest, voteRequest, > vote, vote, voteResult, reveal, > lastChance, left, > questions',
  ],
])('%s', (_situation, roles, steps, expected) => {
  expect(play(table(roles), steps).told).toBe(expected);
});

// `questions` counts an answered question and one that ran out of time, but not one dropped
// because a player left or a vote began. `lastAsker` is the player who may not be asked straight
// back. It is null when the turn came in another way than through a question.
test.each([
  ['before the first question', '', { asker: 0, target: null, lastAsker: null, questions: 0 }],
  ['after an answer', '0 ask 3, 3 answered', { asker: 3, target: null, lastAsker: 0, questions: 1 }],
  [
    'after a question without an answer in time, which also counts',
    '0 ask 3, tick',
    { asker: 3, target: null, lastAsker: 0, questions: 1 },
  ],
  [
    'after the asker has chosen nobody in time',
    '0 ask 4, 4 answered, tick',
    { asker: 0, target: null, lastAsker: null, questions: 1 },
  ],
  [
    'after the asker leaves with a question open',
    '0 ask 3, leave 0',
    { asker: 3, target: null, lastAsker: null, questions: 0 },
  ],
  ['after the asker leaves', '0 ask 4, 4 answered, leave 4', { asker: 0, target: null, lastAsker: null, questions: 1 }],
  [
    'after the player who was asked leaves',
    '0 ask 3, leave 3',
    { asker: 0, target: null, lastAsker: null, questions: 0 },
  ],
  [
    'after a tied vote, which drops the open question',
    `0 ask 3, 3 answered, 3 ask 1, ${CALL}, tick`,
    { asker: 3, target: null, lastAsker: 0, questions: 1 },
  ],
])('knows whose turn it is %s', (_situation, steps, expected) => {
  // The spy sits in seat 1, so seats 0, 3 and 4 can leave without ending the match.
  const state = table('ASAAA');
  expect(steps ? play(state, steps).state : state).toMatchObject(expected);
});

test('each step lasts 45 seconds, or until the question time ends', () => {
  const { state } = play(table('SAAAA'), 'at 50000, 0 ask 1');
  expect(state).toMatchObject({ stepEnd: 95_000, deadline: 95_000, questionsEnd: 310_000 });
  // The answer comes long after the deadline of 95,000 and still counts, because no tick has ended
  // the step. The new step would last until 335,000, but the deadline stops at the end of the
  // question time.
  expect(play(state, 'at 290000, 1 answered').state).toMatchObject({ stepEnd: 335_000, deadline: 310_000 });
  // A tick may come slightly less than a second early: 1,001 ms before the deadline is refused,
  // 999 ms is accepted.
  expect(casusTick(state, 93_999)).toEqual({ ok: false, reason: 'Süre dolmadı.' });
  const early = casusTick(state, 94_001);
  // The next step is counted from the old deadline and not from the early tick: 95,000 + 45,000 =
  // 140,000.
  expect(early.ok && early.state.stepEnd).toBe(140_000);
});

test('the twelfth question starts the final vote', () => {
  const { state, told } = play(table('SAAAA', { questions: 11 }), '0 ask 1, 1 answered');
  expect(told).toBe('ask, answered, > final vote');
  expect(state.log.slice(-3).map(({ text }) => text)).toEqual([
    'P1 cevapladı; şimdi o soruyor.',
    '12 soru bitti.',
    'Son oylama başladı: casus kim?',
  ]);
});

/**
 * Several tests start from these states, and some states are built from others. This works only as
 * long as a step returns a new state and leaves its input unchanged.
 */
const questions = table('SAAAA');
const asked = play(questions, '0 ask 1').state;
const answered = play(asked, '1 answered').state;
const voting = play(questions, CALL).state;
const caught = play(voting, CATCH_0).state;
/**
 * Seat 2 casts the only vote and catches seat 0, whose last chance then runs out. After seat 5
 * leaves, seat 0 is out, seat 1 is the remaining spy and seats 2 to 4 are agents.
 */
const afterCatch = play(table('SSAAAA'), `${CALL}, 2 vote 0, tick, tick, leave 5`).state;
const over = play(questions, '0 guess vapur').state;

// Each row has a state, a seat, a move and the expected reason. Where a move breaks two rules, the
// row also fixes which reason is given: seat 1 can't answer during the vote because of the phase,
// although nobody has asked it anything either.
test.each<[CasusMatch, number, string, string]>([
  [over, 0, 'answered', 'Oyun bitti.'],
  [questions, 5, 'answered', 'Geçersiz koltuk.'],
  [afterCatch, 5, 'call', 'Masadan ayrıldın.'],
  [afterCatch, 0, 'call', 'Oyundan çıktın; yalnız izleyebilirsin.'],
  [voting, 0, 'ask 1', 'Şu an soru sorulmuyor.'],
  [questions, 1, 'ask 2', 'Soru sırası sende değil.'],
  [asked, 0, 'ask 2', 'Sorunun cevabı bekleniyor.'],
  [questions, 0, 'ask 0', 'Kendine soru soramazsın.'],
  [questions, 0, 'ask 9', 'Bu oyuncu oyunda değil.'],
  [answered, 1, 'ask 0', 'Sana soru sorana hemen geri soramazsın.'],
  [voting, 1, 'answered', 'Şu an soru sorulmuyor.'],
  [asked, 2, 'answered', 'Sana soru sorulmadı.'],
  [voting, 1, 'call', 'Oylama isteği yalnız sorular sırasında açılır.'],
  [questions, 1, 'vote 0', 'Şu an oylama yok.'],
  [voting, 1, 'vote 1', 'Kendine oy veremezsin.'],
  [voting, 1, 'vote 7', 'Bu oyuncu oyunda değil.'],
  [questions, 0, 'guess hastane', 'Bu yer listede yok.'],
  [questions, 1, 'guess vapur', 'Yalnız casus yeri tahmin edebilir.'],
  [caught, 1, 'guess vapur', 'Şu an tahmin sırası sende değil.'],
  [voting, 0, 'guess vapur', 'Yer şu an tahmin edilemez.'],
])('refuses illegal actions: case %#', (state, seat, move, reason) => {
  const [what, argument] = move.split(' ');
  expect(applyCasusAction(state, seat, ACTIONS[what](argument), 20_000)).toEqual({ ok: false, reason });
});

test('refuses leaving without a seat, leaving twice and leaving after the end', () => {
  const reasonOf = (state: CasusMatch, seat: number) => {
    const result = casusLeave(state, seat, 0);
    return result.ok ? '' : result.reason;
  };
  expect([reasonOf(questions, 9), reasonOf(afterCatch, 5), reasonOf(over, 1)]).toEqual([
    'Geçersiz koltuk.',
    'Zaten ayrıldı.',
    'Oyun bitti.',
  ]);
});

test('validates table options and actions from outside', () => {
  const options: Record<string, number>[] = [{ spies: 2 }, { spies: 1 }, { spies: 3 }, {}];
  const counts = options.map((chosen) => casusSpyCount(6, chosen));
  // Two spies are accepted for six players but not for five, and an unknown or missing number
  // falls back to one.
  expect([...counts, casusSpyCount(5, { spies: 2 })]).toEqual([2, 1, 1, 1, 1]);
  // Only 5 is taken over from these values apart from 8 itself; 10 and 0 fall back to eight
  // minutes.
  expect([5, 8, 10, 0].map((time) => casusQuestionsMs({ time }))).toEqual([300_000, 480_000, 480_000, 480_000]);
  // `isAction` sees no match, so it checks only the form. Seat 15 passes here even if the table is
  // smaller, and the rules refuse it later. "toString" is a name that plain objects inherit, so a
  // lookup by type must not accept it.
  const actions: [unknown, boolean][] = [
    [{ type: 'answered', seat: 'x' }, true],
    [{ type: 'ask', seat: 15 }, true],
    [{ type: 'vote', seat: 16 }, false],
    [{ type: 'ask', seat: 2.5 }, false],
    [{ type: 'callVote' }, false],
    [{ type: 'guess', place: '' }, false],
    [{ type: 'guess', place: 'x'.repeat(41) }, false],
    [{ type: 'toString' }, false],
    [null, false],
  ];
  expect(actions.map(([action]) => ENGINE.isAction(action))).toEqual(actions.map(([, valid]) => valid));
});

test('the places have unique ids and names, and no name is too long', () => {
  // Option 2 joins both lists, 28 + 30 = 58, and the unknown option 3 gives as many places as the
  // Istanbul list.
  expect([ISTANBUL_PLACES, WORLD_PLACES, placesFor(2), placesFor(3)].map(({ length }) => length)).toEqual([
    28, 30, 58, 28,
  ]);
  const all = placesFor(2);
  expect(new Set(all.map(({ id }) => id)).size).toBe(58);
  expect(new Set(all.map(({ name }) => name)).size).toBe(58);
  expect(all.filter(({ id, name }) => !/^[a-z]{4,13}$/.test(id) || name.length > 19)).toEqual([]);
  // An unknown id comes back unchanged, including one that is the name of an inherited property.
  expect(['vapur', 'yok', '', 'toString'].map(casusPlaceName)).toEqual(['Vapur', 'yok', '', 'toString']);
  expect(CASUS_RULES.map(({ items }) => items.length)).toEqual([3, 4, 5, 3, 3, 1]);
});

test('a view lists what its player may do', () => {
  // Leaves out the guesses, because a spy has one for each place in the list, and writes the rest
  // as short texts such as "ask 2".
  const legal = (state: CasusMatch, seat: number) =>
    legalFromView(casusViewFor(state, seat))
      .filter(({ type }) => type !== 'guess')
      .map((action) => [action.type, ...('seat' in action ? [action.seat] : [])].join(' '));
  // Seat 1 can choose neither itself nor seat 0, who has just asked it.
  expect(legal(answered, 1)).toEqual(['ask 2', 'ask 3', 'ask 4', 'callVote']);
  expect(legal(asked, 1)).toEqual(['answered', 'callVote']);
  expect(legal(afterCatch, 0)).toEqual([]);
  expect(legal(voting, 2)).toEqual(['vote 0', 'vote 1', 'vote 3', 'vote 4']);
  expect(legalFromView(casusViewFor(caught, 0))).toHaveLength(28);
  expect(legalFromView(casusViewFor(caught, 1))).toEqual([]);
});

test('the prize goes to the winning side, including caught spies but not players who left', () => {
  const outcomes = (state: CasusMatch) => ENGINE.matchOutcome(state)?.map(({ share }) => share);
  // The first tick starts the final vote and the second ends it without any votes, which counts as
  // a tie and lets the spies win. Seat 0 was caught but still gets half of the prize.
  const tied = play(afterCatch, 'at 310000, tick, tick').state;
  expect(outcomes(tied)).toEqual([1 / 2, 1 / 2, 0, 0, 0, 0]);
  // The last spy leaves, so the agents win. Seat 5 was an agent too, but it left earlier and gets
  // nothing, so three players share the prize.
  expect(outcomes(play(afterCatch, 'leave 1').state)).toEqual([0, 0, 1 / 3, 1 / 3, 1 / 3, 0]);
  expect(outcomes(questions)).toBeUndefined();
  expect(casusResultText(casusViewFor(tied, 2))).toBe('Casuslar kazandı: son oylama berabere bitti. Yer: Kapalıçarşı.');
});

test('reports what is wrong with a broken match', () => {
  // Gives every player a vote for seat 2. That is wrong outside a vote, and during a vote it is
  // still wrong for seat 2 itself.
  const withVotes = { ...questions, players: questions.players.map((player) => ({ ...player, vote: 2 })) };
  expect(ENGINE.checkState({ ...questions, deadline: 1, place: 'okul', spyCount: 3 })).toEqual([
    'gizli yer listede yok',
    'casus sayısı 3',
    'casus 1, olması gereken 3',
    'soru evresi deadline yanlış',
  ]);
  expect(ENGINE.checkState(withVotes)).toContain('koltuk 2 oylama dışında oy');
  expect(ENGINE.checkState({ ...withVotes, phase: 'vote' })).toContain('koltuk 2 geçersiz oy 2');
});

test('plays 2,000 matches of all sizes and options, some with players who leave, to the end without revealing a secret', () => {
  const ends = new Set<string | null>();
  for (let seed = 0; seed < 2000; seed++) ends.add(playThrough(seed));
  // Lists every end that has to occur at least once. If a change makes one of them unreachable,
  // this fails although each single match still ends correctly.
  expect([...ends].sort()).toEqual([
    'allCaught',
    'fewAgents',
    'finalTie',
    'guessRight',
    'guessWrong',
    'lastGuessRight',
    'wrongReveal',
  ]);
});

/**
 * Plays one match. Its players choose at random from what their views allow, or let time pass. In every third match,
 * they may also leave.
 */
function playThrough(seed: number) {
  // The deal, the moves and the choice of viewers all draw from this one generator, so a seed from
  // an error message replays the same match.
  const rng = seededRng(seed);
  const chance = (fraction: number) => rng() < fraction;
  const oneOf = <T>(list: readonly T[]) => list[Math.floor(rng() * list.length)];
  let now = 0;
  // The remainders vary the options from seed to seed. Seed 7 gives two spies, five minutes,
  // places option 3 and 4 + 2 = 6 players.
  const options = { spies: 1 + (seed % 2), time: seed % 3 ? 5 : 8, places: seed % 4 };
  let state = ENGINE.newMatch(setup(4 + (seed % 5), options), rng, now);
  const applyStep = (result: ReturnType<typeof casusTick>) => {
    if (!result.ok) throw new Error(`match ${seed}: ${result.reason}`);
    if (result.state.seq !== state.seq + 1) throw new Error(`match ${seed}: a step was not counted`);
    state = result.state;
    const problems = ENGINE.checkState(state);
    if (problems.length > 0) throw new Error(`match ${seed}: ${problems.join(', ')}`);
    // Once the match is over, the views may show the roles and the place.
    if (!state.matchOver) checkSecrets(state, rng);
  };
  for (let steps = 0; !state.matchOver; steps++) {
    if (steps > 3000) throw new Error(`match ${seed} does not end`);
    // Time moves on by less than four seconds and stops at the deadline, so no step happens after
    // it.
    now = Math.min(now + Math.floor(rng() * 4000), state.deadline!);
    if (seed % 3 === 0 && chance(0.01)) {
      // Only seats that haven't left are candidates, because leaving twice is refused and would
      // fail the match.
      applyStep(ENGINE.leave(state, oneOf(state.players.flatMap(({ left }, seat) => (left ? [] : [seat]))), now, rng));
      continue;
    }
    const seat = Math.floor(rng() * state.players.length);
    // Taken from the view and not from the state, so the match fails if a view offers a move that
    // the rules refuse.
    const legal = legalFromView(ENGINE.viewFor(state, seat));
    const guesses = legal.filter(({ type }) => type === 'guess');
    // Keeps a vote request in only one of five cases, so that many matches get past the first few
    // questions.
    const others = legal.filter(({ type }) => type !== 'guess' && (type !== 'callVote' || chance(0.2)));
    // A guess outside the last chance is rare because it ends the match. During the last chance it
    // is a coin toss, so that some spies also run out of time.
    if (guesses.length > 0 && chance(state.phase === 'lastChance' ? 0.5 : 0.01)) {
      const place = chance(0.3) ? state.place : oneOf(state.placeIds);
      applyStep(ENGINE.applyAction(state, seat, { type: 'guess', place }, now));
    } else if (others.length > 0 && chance(0.9)) applyStep(ENGINE.applyAction(state, seat, oneOf(others), now));
    else if (now >= state.deadline! || chance(0.1)) {
      // Lets the time run out, either because the deadline is reached or in one of ten remaining
      // cases. Otherwise the loop just goes round again at a later time.
      now = state.deadline!;
      applyStep(ENGINE.tick(state, now, rng));
    }
  }
  if (ENGINE.matchOutcome(state)?.length !== state.players.length) throw new Error(`match ${seed}: no outcome`);
  return state.endReason;
}

/**
 * Checks that a view reveals nothing that its viewer may not know. Swaps the roles, votes and vote requests of two
 * players whose roles the viewer doesn't know, and changes the place if the viewer doesn't know it. The view must stay
 * the same.
 */
function checkSecrets(state: CasusMatch, rng: Rng) {
  // Can be one more than the last seat, which stands for a viewer without a seat.
  const viewer = Math.floor(rng() * (state.players.length + 1));
  const view = ENGINE.viewFor(state, viewer);
  const hiddenSeats = activeSeats(state).filter((seat) => view.players[seat].role === null);
  if (hiddenSeats.length < 2) return;
  const [one, other] = [hiddenSeats[0], hiddenSeats.at(-1)!];
  const secretsOf = (seat: number) => {
    // The two chosen seats get each other's secrets, and the others keep their own. If seats 1 and
    // 4 are chosen, seat 1 gets those of seat 4 and the reverse.
    const { role, vote, voteReq } = state.players[seat === one ? other : seat === other ? one : seat];
    return { role, vote, voteReq };
  };
  // False for a spy and for a viewer without a seat, so for them the place changes as well.
  const knowsPlace = state.players[viewer]?.role === 'agent';
  const swapped = {
    ...state,
    place: knowsPlace ? state.place : state.placeIds.find((id) => id !== state.place)!,
    players: state.players.map((player, seat) => ({ ...player, ...secretsOf(seat) })),
  };
  if (JSON.stringify(ENGINE.viewFor(swapped, viewer)) !== JSON.stringify(view)) {
    throw new Error(`seat ${viewer} learns a secret during ${state.phase}`);
  }
}
