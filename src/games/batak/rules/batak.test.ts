/*
 * Checks a four-seat trick-taking card game with bidding, from single rules up to whole matches
 * played by bots. The small tests pass short card strings such as `SK H3` to the rule functions,
 * or build a state with the test-table helpers and move it on through `run`. Bot tests fix the
 * random source, so the expected choice can be stated exactly. At the end, `playMatch` drives
 * seeded matches through `ENGINE` and throws as soon as a check fails. Messages to the player are
 * compared word for word, so rewording one breaks its row.
 */
import type { BotSkill } from '../../engine';
import { seededRng, shuffleWith } from '../../random';
import { matchWithHands, newTestMatch, parseCards, parseTrick, testMatchSetup } from '../testTable';
import { batakBotDelayMs, batakBotStep, batakTimeoutStep, bestTrump, estimateTricks } from './bots';
import { bidOptions, cardOf, legalCards, partnerOf, playError, playHint, trickWinner } from './cards';
import { batakMatchOutcome, ENGINE } from './engine';
import { type BatakState, batakOptions } from './match';
import { applyBatakAction, type BatakAction, type BatakEvent, batakTurnMs, isBatakAction, scoreDeal } from './steps';
import { hintFromView, leadingSeat, legalFromView, whyNotFromView } from './view';

/**
 * The joined string also fixes the order: `H5 S2` and `S2 H5` count as different results.
 */
const ids = (list: readonly { id: string }[]) => list.map((card) => card.id).join(' ');

// Cards stand in the order played, and the last column is the winner's place counted from 0. In
// the third row SA is the highest spade, but H3 and HQ are trumps and HQ is the higher, so place 2
// wins.
test.each([
  ['the highest card of the led suit', 'SK SA CA SQ', 1],
  ['the lowest trump, even against an ace', 'SK SA H2 SQ', 2],
  ['the higher of two trumps', 'SK H3 HQ SA', 2],
])('a trick is won by %s', (_what, trick, winner) => {
  expect(trickWinner(parseTrick(trick), 'H')).toBe(winner);
});

// Hearts are trump.
test.each([
  ['leading before trumps are broken', 'H5 S2', '', false, 'S2', 'Eli sen açıyorsun. Koz çıkmadı: kozla açamazsın.'],
  ['leading with nothing but trumps', 'H5 H2', '', false, 'H5 H2', 'Eli sen açıyorsun.'],
  ['leading once trumps are broken', 'H5 S2', '', true, 'H5 S2', 'Eli sen açıyorsun.'],
  ['holding a higher card of the led suit', 'SA S5 H2', 'SK', false, 'SA', 'Maça açıldı: Papazdan büyüğünü at.'],
  ['holding only lower cards of the led suit', 'SQ S5 H2', 'SK', false, 'SQ S5', 'Maça açıldı: renge uy.'],
  ['following suit after a ruff', 'SA S5 H9', 'SK H3', true, 'SA S5', 'Maça açıldı: renge uy.'],
  ['following a trump lead', 'HJ H5 S2', 'H10 H4', true, 'HJ', "Kupa açıldı: 10'dan büyüğünü at."],
  ['without the led suit', 'H9 H4 C2', 'SK', false, 'H9 H4', 'Maça yok: koz çak.'],
  ['holding a higher trump than a ruff', 'H9 H4 C2', 'SK H7', true, 'H9', 'Maça yok: ortadaki kozdan büyük koz at.'],
  ['holding only lower trumps than a ruff', 'H9 H4 C2', 'SK HQ', true, 'H9 H4', 'Maça yok: koz çak.'],
  ['with neither the led suit nor a trump', 'C2 DA', 'SK HQ', true, 'C2 DA', 'Maça ve koz yok: istediğin kartı at.'],
])('%s, a player may play %s', (_situation, hand, trick, broken, legal, hint) => {
  // An empty trick string means that the player leads. With SA S5 H9 against SK H3 both spades are
  // legal, because a trump already lies in the trick and no spade can win it.
  expect(ids(legalCards(parseCards(hand), parseTrick(trick), 'H', broken))).toBe(legal);
  expect(playHint(parseCards(hand), parseTrick(trick), 'H', broken)).toBe(hint);
});

// Each hand also contains a card that may be played, and that is what makes the other one illegal.
// H4 under H7, for example, is refused because H9 is in the hand.
test.each([
  ['H5 S2', '', 'H5', 'Koz çıkmadan kozla el açamazsın.'],
  ['SA H2', 'SK', 'H2', 'Renge uymalısın: elinde Maça var.'],
  ['SA S5', 'SK', 'S5', 'Büyüğünü atmalısın: ortadakinden büyük Maça kartın var.'],
  ['H9 C2', 'SK', 'C2', 'Maça yok: koz atmak zorundasın.'],
  ['H9 H4', 'SK H7', 'H4', 'Ortadaki kozdan büyük kozun var: onu atmalısın.'],
])('with %s in hand and "%s" on the table, %s is refused', (hand, trick, cardId, reason) => {
  const card = parseCards(cardId)[0];
  expect(playError(parseCards(hand), parseTrick(trick), 'H', false, card)).toBe(reason);
});

test('rejects malformed cards and actions, and replaces invalid options with defaults', () => {
  // The seven nulls match the seven inputs one to one, so adding an input means raising the count
  // too.
  expect(['S1', 's10', 'SJJ', 'S010', '', 7, null].map(cardOf)).toEqual(Array(7).fill(null));
  expect(cardOf('D10')).toEqual({ id: 'D10', suit: 'D', rank: '10' });
  expect(batakOptions({ pairs: '1', deals: 5, kozMaca: 1 })).toEqual({ pairs: true, deals: 5, kozMaca: true });
  expect([batakOptions({ deals: 0 }), batakOptions(null)]).toEqual(
    Array(2).fill({ pairs: false, deals: 11, kozMaca: false }),
  );
  // The option is in seconds and the result in milliseconds: 20 gives 20000, while zero, text or
  // no options at all give the default of 25000.
  expect([{ turn: 20 }, { turn: 0 }, { turn: 'x' }, undefined].map(batakTurnMs)).toEqual([20000, 25000, 25000, 25000]);
  const valid = [
    { type: 'bid', value: 5 },
    { type: 'pass' },
    { type: 'trump', suit: 'D' },
    { type: 'play', cardId: 'SA' },
  ];
  // `SHCD` would slip through a check that merely searches for the suit in a string of suit
  // letters.
  const invalid = [
    { type: 'bid', value: 5.5 },
    { type: 'bid', value: 14 },
    { type: 'trump', suit: 'SHCD' },
    {},
    [],
    null,
    'pass',
  ];
  // `some` must be false here: a single malformed action that is accepted turns it to true and
  // fails the test.
  expect([valid.every(isBatakAction), invalid.some(isBatakAction)]).toEqual([true, false]);
});

/** Applies the actions in order, each for the seat on turn. */
function run(state: BatakState, ...actions: BatakAction[]) {
  let current = state;
  let events: BatakEvent[] = [];
  for (const action of actions) {
    // The seat comes from the state, so a list of actions follows whatever turn order the rules
    // produce, including skipped seats.
    const step = applyBatakAction(current, current.turn, action);
    // A refused action throws, so a mistake in preparing a state can't pass unnoticed.
    if (!step.ok) throw new Error(step.reason);
    current = step.state;
    // Events are replaced, not collected: the result describes the last action alone.
    events = step.events;
  }
  return { state: current, kinds: events.map((event) => event.kind).join(' '), events };
}

/**
 * `pass` and `bid` have to stand above the tables below, which use them while the module is
 * loading.
 */
const pass: BatakAction = { type: 'pass' };
/**
 * The value isn't checked, so that a test can also build an illegal bid such as 5.5.
 */
const bid = (value: number): BatakAction => ({ type: 'bid', value });

// The columns are the name, the options, the seat that bids first, the actions, the event kinds of
// the last action and the expected fields. With starter 1 the seats 1, 2 and 3 pass, which leaves
// the decision to the dealer in seat 0.
test.each<[string, object, number, BatakAction[], string, Partial<BatakState>]>([
  [
    'ends after a bid and three passes',
    {},
    0,
    [bid(5), pass, pass, pass],
    'pass contract turn',
    { bidder: 0, stage: 'trump' },
  ],
  [
    'ends when the dealer bids after three passes',
    {},
    1,
    [pass, pass, pass, bid(5)],
    'bid contract turn',
    { bidder: 0 },
  ],
  ['ends at once with a bid of 13', {}, 2, [bid(13)], 'bid contract turn', { bidder: 2, turn: 2 }],
  [
    'leads straight into play if the trump is fixed',
    { kozMaca: 1 },
    2,
    [bid(13)],
    'bid contract trump turn',
    { stage: 'play', trump: 'S', leader: 2 },
  ],
  [
    'returns to a player who was outbid and has not passed',
    {},
    0,
    [bid(5), bid(6), pass, pass],
    'pass turn',
    { turn: 0, stage: 'bid' },
  ],
  [
    'goes to the highest bidder',
    {},
    0,
    [bid(5), bid(6), pass, pass, pass],
    'pass contract turn',
    { bidder: 1, bid: 6 },
  ],
])('the bidding %s', (_how, options, starter, actions, kinds, expected) => {
  const { state, ...last } = run(newTestMatch({ ...options }, starter), ...actions);
  expect(last.kinds).toBe(kinds);
  expect(state).toMatchObject(expected);
});

// Each state is arranged so that seat 0 gets the stated refusal. In the row with the low bid, seat
// 3 opens with 7, and seat 0 may not repeat 7 because a new bid has to be higher.
test.each<[string, BatakState, BatakAction, string]>([
  ['a pass after the deal', newTableWith({ phase: 'finished' }), pass, 'Bu dağıtım bitti.'],
  ['a pass out of turn', newTableWith({ turn: 1 }), pass, 'Sıra sende değil.'],
  [
    'a bid that is too low',
    run(newTestMatch({}, 3), bid(7)).state,
    bid(7),
    'Şu anki ihale 7: daha büyük bir sayı söylemelisin.',
  ],
  ['a bid that is not a whole number', newTestMatch(), bid(5.5), 'İhale 5 ile 13 arası bir sayı olmalı.'],
  [
    "the dealer's pass after three others",
    run(newTestMatch({}, 1), pass, pass, pass).state,
    pass,
    'Herkes pas dedi: dağıtan olarak en az 5 söylemelisin.',
  ],
  ['a card during the bidding', newTestMatch(), { type: 'play', cardId: 'SA' }, 'Önce ihale bitmeli.'],
  ['choosing a fixed trump', newTestMatch({ kozMaca: 1 }), { type: 'trump', suit: 'H' }, 'Bu masada koz hep maça.'],
  ['choosing a trump during the bidding', newTestMatch(), { type: 'trump', suit: 'H' }, 'Şu an koz seçilmez.'],
  [
    'a card before there is a trump',
    run(newTestMatch(), bid(13)).state,
    { type: 'play', cardId: 'SA' },
    'Önce koz seçilmeli.',
  ],
  ['a bid during play', matchWithHands(['SA']), bid(9), 'İhale bitti.'],
  ['a card from another hand', matchWithHands(['SA', 'S5']), { type: 'play', cardId: 'S5' }, 'Bu kart elinde yok.'],
  ['a missing action', newTestMatch(), null as unknown as BatakAction, 'Bilinmeyen hamle'],
])('refuses %s', (_what, state, action, reason) => {
  // The exact comparison also shows that a refusal carries no state, so the caller keeps the old
  // one.
  expect(applyBatakAction(state, 0, action)).toEqual({ ok: false, reason });
});

/**
 * As a function declaration this is hoisted, so the table above can already call it. Only
 * top-level fields are replaced, and the combination isn't checked for consistency.
 */
function newTableWith(changes: Partial<BatakState>): BatakState {
  return { ...newTestMatch(), ...changes };
}

test('the fourth card ends the trick, and the winner leads the next one', () => {
  // Seats 0 to 2 have already played, so seat 3 completes the trick. It keeps H5 and C5, and so
  // has something to lead next.
  const { state, kinds } = run(matchWithHands(['S9 C2', 'C3', 'C4', 'SA H5 C5'], 'SK S3 S4', { turn: 3 }), {
    type: 'play',
    cardId: 'SA',
  });
  expect(kinds).toBe('play trick turn');
  expect(state).toMatchObject({ trick: [], leader: 3, turn: 3, lastTrick: { winner: 3 } });
  expect(state.players.map((player) => player.tricks)).toEqual([0, 0, 0, 1]);
});

// The tricks are listed by seat. A contract that is made scores the tricks taken, not the bid: 9
// tricks on a bid of 7 give 9. A failed one costs the bid. In pairs both partners get the result
// of their sum, so 4 + 4 meets 8, while 3 + 3 loses 8 for each.
test.each([
  ['made by a single player', [2, 1, 9, 1], 2, 7, false, [2, 1, 9, 1]],
  ['failed by a single player', [3, 2, 6, 2], 2, 7, false, [3, 2, -7, 2]],
  ['made by a pair', [3, 4, 2, 4], 1, 8, true, [5, 8, 5, 8]],
  ['failed by a pair', [4, 3, 3, 3], 1, 8, true, [7, -8, 7, -8]],
])('scores a contract %s', (_how, tricks, bidder, value, pairs, deltas) => {
  expect(scoreDeal(tricks, bidder, value, pairs).deltas).toEqual(deltas);
});

test.each([
  ['two players share the lead', {}, [10, 10, 3, -5], [0.5, 0.5, 0, 0]],
  ['one player leads', {}, [1, -3, 0, -8], [1, 0, 0, 0]],
  ['all players are level', {}, [4, 4, 4, 4], [0, 0, 0, 0]],
  ['a pair leads', { pairs: 1 }, [9, 12, 9, 12], [0, 0.5, 0, 0.5]],
  ['the pairs are level', { pairs: 1 }, [7, 7, 7, 7], [0, 0, 0, 0]],
])("computes each seat's share of the prize when %s", (_how, options, scores, shares) => {
  const state = newTestMatch({ ...options });
  const players = state.players.map((player, seat) => ({ ...player, score: scores[seat] }));
  // There is no outcome until the match is over, whatever the scores are.
  expect(batakMatchOutcome({ ...state, players })).toBeNull();
  const outcome = batakMatchOutcome({ ...state, players, phase: 'finished', matchOver: true });
  expect(outcome?.map((seat) => seat.share)).toEqual(shares);
  // Sharing the lead isn't a draw: with 10, 10, 3 and -5 two seats get half each. A draw is
  // expected just where all shares are 0.
  expect(outcome?.some((seat) => seat.outcome === 'draw')).toBe(shares.every((share) => share === 0));
});

test('legal moves and the reasons for refusals can be derived from a view', () => {
  const state = matchWithHands(['S9 H2', 'SA S5 H3'], 'SK');
  const [mine, other] = [ENGINE.viewFor(state, 1), ENGINE.viewFor(state, 0)];
  // SA is the one legal card because the led suit must be followed and SK can be beaten.
  expect(legalFromView(mine)).toMatchObject({ myTurn: true, stage: 'play', cards: ['SA'] });
  expect([whyNotFromView(mine, 'SA'), whyNotFromView(mine, 'S9')]).toEqual([null, 'Bu kart elinde yok.']);
  expect(whyNotFromView(mine, 'H3')).toBe('Renge uymalısın: elinde Maça var.');
  expect([whyNotFromView(other, 'S9'), hintFromView(other)]).toEqual(['Sıra sende değil.', null]);
  expect([leadingSeat(mine), leadingSeat({ trick: [], trump: 'H' })]).toEqual([0, null]);
  // A seat number outside the table gets a view with an empty hand instead of an error.
  expect(ENGINE.viewFor(state, 7).myHand).toEqual([]);

  const dealer = ENGINE.viewFor(run(newTestMatch({}, 1), pass, pass, pass).state, 0);
  expect(legalFromView(dealer)).toMatchObject({ stage: 'bid', bids: [5, 6, 7, 8, 9, 10, 11, 12, 13], canPass: false });
  // No bid can exceed 13, so nothing is left to offer once it has been made.
  expect(bidOptions({ bid: 13, bidder: 2, passed: [false, true, false, true] }, 0).values).toEqual([]);
});

test('the state check reports a card that is in two places', () => {
  const state = newTestMatch();
  // Overwriting a card creates two faults at once: one card exists twice and another is gone. That
  // is why 51 different cards are counted although the hands still have 52 places.
  state.players[1].hand[0] = state.players[0].hand[0];
  const duplicateId = state.players[0].hand[0].id;
  expect(ENGINE.checkState(state)).toEqual([
    `kart ${duplicateId} iki yerde: el0 ve el1`,
    'kart sayısı 51, olması gereken 52',
  ]);
});

// --- bots

test.each([
  ['SA SK SQ SJ S10 HA CK C2 D6 D5 D4 D3 D2', [6.87, 3.45, 3.7, 5.57], 'S'],
  ['SA S7 S3 HK HQ H9 H4 CA CK C5 D8 D6 D2', [3.4, 4.75, 3.65, 3.35], 'H'],
])('estimates the tricks of the hand %s', (hand, estimates, trump) => {
  // For the first hand with spades as trump, the trumps count 4.85, HA 0.95 and CK 0.5. The short
  // suits add 0.45 + 0.12 for ruffs, which makes 6.87. With hearts as trump the single heart
  // allows no ruffs, so that part is 0.
  const estimated = (['S', 'H', 'C', 'D'] as const).map((suit) => estimateTricks(parseCards(hand), suit));
  // The estimates are sums of decimal fractions, which floating point can't represent exactly,
  // hence the tolerance.
  expect(estimated).toEqual(estimates.map((tricks) => expect.closeTo(tricks, 6)));
  expect(bestTrump(parseCards(hand))).toBe(trump);
});

/**
 * The winner is taken as given and not worked out, so it has to agree with the cards. In `SK H2 S3
 * S5` led by seat 0, H2 is seat 1's ruff.
 */
const wonBy = (winner: number, trick: string, leader: number) => ({ winner, cards: parseTrick(trick, leader) });

// Hearts are trump, all bots play at the `hard` level, and seat 0 has the contract.
test.each<[string, string, string, Partial<BatakState>, string]>([
  ['cashes an ace that nobody can ruff yet', 'SA S4 C3', '', {}, 'SA'],
  ['does not lead an ace into a ruff', 'SA C3', '', { tricks: [wonBy(1, 'SK H2 S3 S5', 0)], trumpBroken: true }, 'C3'],
  ['leads a king once the ace is gone', 'CK C3 D9', '', { tricks: [wonBy(1, 'C4 CA C5 C6', 0)] }, 'CK'],
  ['draws trumps for its contract', 'HA H3 D4', '', { trumpBroken: true }, 'HA'],
  ['wins as cheaply as it can when it plays last', 'SA SQ D2', 'S3 S10 S4', { turn: 3 }, 'SQ'],
  ['plays its highest card in third place', 'SK SQ D2', 'S3 S10', { turn: 2 }, 'SK'],
  ['discards its lowest card if it has to discard', 'C9 C4 D2', 'S3 SA S4', { turn: 3, pairs: true }, 'D2'],
  ['ruffs a trick that an opponent is winning', 'H9 H4 D2', 'S3 SA S4', { turn: 3 }, 'H4'],
])('a bot %s', (_habit, hand, trick, changes, cardId) => {
  // All seats get the same hand, so a row can put any seat on turn. In the row with SA and C3, the
  // earlier trick shows that seat 1 has no spades. SA might be ruffed and is rated riskier than
  // C3.
  const state = matchWithHands(
    [0, 1, 2, 3].map(() => hand),
    trick,
    changes,
  );
  expect(batakBotStep(state, state.turn, () => 0.5)).toEqual({ type: 'play', cardId });
  // The partner holds the same cards but isn't on turn, so it must not act.
  expect(batakBotStep(state, partnerOf(state.turn), () => 0.5)).toBeNull();
});

test('only an easy bot outbids its partner', () => {
  // Seat 0 holds the contract with 5 and seat 1 has passed, so seat 2 has to decide whether to bid
  // against its own partner.
  const state = run(newTestMatch({ pairs: 1 }), bid(5), pass).state;
  const strong = parseCards('SA SK SQ SJ S10 S9 S8 HA HK CA CK DA DK');
  const withSkill = (skill: BotSkill) => ({
    ...state,
    players: state.players.map((player) => ({ ...player, skill, hand: strong })),
  });
  // A constant 0.5 makes the random error of the estimate zero: (2 * 0.5 - 1) * noise. The
  // different results therefore come from the settings of each level.
  const actionTypes = (['easy', 'medium', 'hard'] as const).map(
    (skill) => batakBotStep(withSkill(skill), 2, () => 0.5)?.type,
  );
  expect(actionTypes).toEqual(['bid', 'pass', 'pass']);
});

test('a seat that runs out of time passes if it may, and bot delays follow from the match state', () => {
  expect(batakTimeoutStep(newTestMatch(), 0)).toEqual(pass);
  // After three passes the dealer may not pass, so the timeout makes the lowest bid.
  expect(batakTimeoutStep(run(newTestMatch({}, 1), pass, pass, pass).state, 0)).toEqual(bid(5));
  expect(batakTimeoutStep(matchWithHands(['SA S5'], 'SK', { turn: 0 }), 0)).toEqual({ type: 'play', cardId: 'SA' });
  const early = { ...newTestMatch(), seq: 10 };
  const later = { stage: 'play' as const, tricks: [wonBy(1, 'SK H2 S3 S5', 0)] };
  const delays = [early, { ...early, stage: 'trump' as const }, { ...early, ...later }];
  // The varying part is (10 * 7919 + 1 * 131) % 600 = 121. It is added to 1000 for a bid, to 1500
  // for the trump, and to 800 + 1200 for a lead after a finished trick.
  expect(delays.map((state) => batakBotDelayMs(state, 1))).toEqual([1121, 1621, 2121]);
});

/** With this number, each of the eight combinations of options is played thirty times. */
const MATCH_COUNT = 240;

test('bots of all levels finish their matches, no card gets lost, and no view reveals a secret', () => {
  for (let seed = 0; seed < MATCH_COUNT; seed++) playMatch(seed);
});

test('the same seed plays the same match', () => {
  expect(playMatch(5)).toEqual(playMatch(5));
});

function playMatch(seed: number): BatakState {
  const skills: BotSkill[] = ['easy', 'medium', 'hard'];
  // The three lowest bits of the seed choose the options. Seed 5 is binary 101, which gives pairs,
  // a free choice of trump and 5 deals.
  const options = { pairs: seed & 1, kozMaca: (seed >> 1) & 1, deals: seed & 4 ? 5 : 11 };
  const table = testMatchSetup(options);
  // The levels rotate with the seed. Four seats share three levels, so seats 0 and 3 have the same
  // one.
  const seats = table.seats.map((seat, index) => ({ ...seat, skill: skills[(seed + index) % 3] }));
  // Dealing and bot decisions draw from this one generator, so an additional draw anywhere changes
  // the rest of the match.
  const rng = seededRng(seed);
  let state = ENGINE.newMatch({ ...table, seats }, rng);
  const fail = (what: string) => {
    throw new Error(`match ${seed}, deal ${state.round}, step ${state.seq}: ${what}`);
  };

  while (!state.matchOver) {
    // A finished deal is followed by a new one only while the match goes on, since the loop ends
    // first after the last deal.
    if (state.phase === 'finished') state = ENGINE.nextRound(state, rng);
    const seat = state.turn;
    const action = ENGINE.botStep(state, seat, rng);
    const step = ENGINE.isAction(action) ? ENGINE.applyAction(state, seat, action) : null;
    // A bot that returns null also ends here, because null isn't a valid action. Returning the
    // call, which never completes, lets TypeScript treat `step` as successful below.
    if (!step?.ok) return fail(`${JSON.stringify(action)} was refused`);
    state = step.state;
    // The check is slower than the step itself, so most matches run it only at the end of a deal.
    const problems = seed % 10 === 0 || state.phase === 'finished' ? ENGINE.checkState(state) : [];
    if (problems.length > 0) fail(problems.join(', '));
    if (seed % 50 === 0 && !hidesSecrets(state)) fail('a secret is in a view');
    if (seed % 10 === 0 && !usesOwnHandOnly(state, seed)) fail('a bot knows more than its seat');
  }
  if (state.results.length !== options.deals) fail(`${state.results.length} deals`);
  // A missing outcome becomes -1, which the next check rejects. Valid sums are 1, or 0 if the
  // match is a draw.
  const shares = ENGINE.matchOutcome(state)?.reduce((sum, seat) => sum + seat.share, 0) ?? -1;
  if (Math.abs(shares - 1) > 1e-9 && shares !== 0) fail(`the shares make ${shares}`);
  return state;
}

function hidesSecrets(state: BatakState): boolean {
  return state.players.every((_, seat) => {
    const viewJson = JSON.stringify(ENGINE.viewFor(state, seat));
    const others = state.players.flatMap((player, other) => (other === seat ? [] : player.hand));
    // The quotes make an id match only as a complete JSON string. Cards already played are no
    // longer in a hand, so seeing them in the view is no fault.
    return others.every(({ id }) => !viewJson.includes(`"${id}"`)) && !viewJson.includes('skill');
  });
}

/** Whether the bot makes the same choice after the cards of the other hands have been mixed. */
function usesOwnHandOnly(state: BatakState, seed: number): boolean {
  if (state.phase !== 'playing') return true;
  const { turn, players } = state;
  const others = players.flatMap((player, seat) => (seat === turn ? [] : player.hand));
  // The separate generator leaves the one of the match untouched, so this check doesn't alter the
  // game that it observes.
  const mixed = shuffleWith(others, seededRng(state.seq));
  // `splice` removes the cards it deals out, so no card is given twice and each hand keeps its
  // size.
  const swapped = players.map((player, seat) =>
    seat === turn ? player : { ...player, hand: mixed.splice(0, player.hand.length) },
  );
  // Both decisions start from a fresh generator with the same seed. Otherwise a difference could
  // come from chance and not from the hidden cards.
  const decide = (record: BatakState) => JSON.stringify(ENGINE.botStep(record, turn, seededRng(seed)));
  return decide(state) === decide({ ...state, players: swapped });
}
