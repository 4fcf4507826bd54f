/*
 * Tests the rules in three ways. Tables of short scripts play chosen situations from a prepared
 * village and compare the events and the final state, while other tables list illegal actions with
 * the reason for refusing them. Single tests cover options, role lists, views and prizes. Finally,
 * random matches are played through the engine using only what the views allow, with the state and
 * its secrets checked after each step. Random numbers come from a fixed function or a seed, so a
 * failure can be repeated.
 */
import type { MatchSetup } from '../../engine';
import { type Rng, seededRng } from '../../random';
import { ENGINE } from './engine';
import { type GeceState, geceDaySec, geceLivingSeats, newGeceMatch } from './match';
import { type GeceRole, geceRoleList } from './roles';
import { GECE_RULES } from './rulesText';
import { applyGeceAction, type GeceAction, geceLeave, geceTick, isGeceAction } from './steps';
import { geceVampiresLeft, geceViewFor, legalFromView } from './view';

function setup(players: number, options: Record<string, number> = {}): MatchSetup {
  const seats = Array.from({ length: players }, (_, seat) => ({
    id: `p${seat}`,
    name: `Oyuncu ${seat}`,
    avatarUrl: null,
    isBot: false,
    level: 1,
    isVip: false,
  }));
  return { seats, options, tableId: 't', tableName: 'Masa', stake: 100 };
}

const ROLE_BY_LETTER: Record<string, GeceRole> = { V: 'vampire', D: 'doctor', G: 'seer', K: 'villager', A: 'hunter' };

/** Returns a match in its first night, with the given `changes`. Each letter is the role of one seat. */
function village(letters: string, changes: Partial<GeceState> = {}): GeceState {
  // The hunter's letter switches the extended roles on, because `checkState` compares the roles
  // with the list for the table's size and options. The letters must therefore form a valid deal:
  // "VVDGAKK" works, but a third V among seven seats would be reported.
  const match = newGeceMatch(setup(letters.length, { extended: letters.includes('A') ? 1 : 0 }), seededRng(1), 0);
  const players = match.players.map((player, seat) => ({ ...player, role: ROLE_BY_LETTER[letters[seat]] }));
  return { ...match, phase: 'night', round: 1, deadline: 1000, players, ...changes };
}

/**
 * Adds a death record along with `dead`, since `checkState` refuses one without the other. Nothing
 * else happens: no event is told and no winner is looked for.
 */
const dead = (state: GeceState, ...seats: number[]): GeceState => ({
  ...state,
  players: state.players.map((player, seat) =>
    seats.includes(seat) ? { ...player, dead: true, death: { cause: 'night', round: 1 } } : player,
  ),
});

/** Plays steps such as "0 target 4", "tick" and "leave 2". Returns the last state and the kinds of all events. */
function play(state: GeceState, steps: string, rng: Rng = () => 0) {
  const eventKinds: string[] = [];
  for (const step of steps.split(', ')) {
    // In "leave 2" the seat is the second word, while in "0 target 4" the second word is the
    // action and the third its target.
    const [who, what, argument] = step.split(' ');
    // Ticks come exactly at the deadline, the earliest moment at which they are accepted.
    const now = state.deadline ?? 0;
    let result: ReturnType<typeof geceTick>;
    if (who === 'tick') result = geceTick(state, now, rng);
    else if (who === 'leave') result = geceLeave(state, Number(what), 500, rng);
    else {
      // `ready` takes "on" or "off"; the other actions take a seat.
      const action = what === 'ready' ? { type: what, on: argument !== 'off' } : { type: what, seat: Number(argument) };
      result = applyGeceAction(state, Number(who), action as GeceAction, 500);
    }
    if (!result.ok) throw new Error(`${step}: ${result.reason}`);
    state = result.state;
    // Phase changes are written as "> morning", so the text also shows which events came before a
    // new phase.
    eventKinds.push(...result.events.map((event) => (event.kind === 'phase' ? `> ${event.phase}` : event.kind)));
    // Checking after each step makes every script a test of the state between the steps too, not
    // only at its end.
    expect(ENGINE.checkState(state)).toEqual([]);
  }
  return { state, told: eventKinds.join(' ') };
}

/**
 * The scripts rely on these positions: seats 0 and 1 are vampires, 2 is the doctor and 3 the seer.
 * Seat 4 is a villager here and the hunter in the next list.
 */
const SEVEN_ROLES = 'VVDGKKK';
const HUNTER_ROLES = 'VVDGAKK';

// Each row has a name, a start, the steps, the expected events and some fields of the last state.
// With seven living players a vote needs floor(7 / 2) + 1 = 4 requests, so the one that seat 1
// withdraws has to be replaced by seat 4's. With six it still needs 4, but once seat 5 leaves, the
// three existing requests are enough. In the row about deciding after the shot, the hunter's death
// leaves two vampires against two others, which would be a win; shooting seat 0 makes it one
// against two, and the match goes on.
test.each<[string, GeceState, string, string, Partial<GeceState>]>([
  [
    'the night ends when the vampires agree and everybody with a task has chosen',
    village(SEVEN_ROLES),
    '0 target 4, 1 target 4, 2 target 2, 3 target 0',
    'death > morning',
    { lastNight: { round: 1, victim: 4 }, lastProtect: 2, seerLog: [{ round: 1, seat: 0, role: 'vampire' }] },
  ],
  ['the night waits for the seer', village(SEVEN_ROLES), '0 target 4, 1 target 4, 2 target 2', '', { phase: 'night' }],
  [
    'chance decides if the vampires disagree',
    village(SEVEN_ROLES),
    '0 target 6, 1 target 4, 2 target 2, 3 target 0, tick',
    'death > morning',
    { lastNight: { round: 1, victim: 4 } },
  ],
  [
    'a night without any choice still costs a life',
    village(SEVEN_ROLES),
    'tick',
    'death > morning',
    { lastNight: { round: 1, victim: 2 } },
  ],
  [
    'the doctor saves the victim',
    village(SEVEN_ROLES),
    '0 target 4, 1 target 4, 3 target 4, 2 target 4',
    'calm > morning',
    { lastNight: { round: 1, victim: null }, lastProtect: 4 },
  ],
  [
    'a doctor who protected nobody may protect anybody the next night',
    village(SEVEN_ROLES, { lastProtect: 4 }),
    'tick',
    'death > morning',
    { lastProtect: null },
  ],
  [
    'the vote begins when more than half of the living players ask for it',
    village(SEVEN_ROLES, { phase: 'day' }),
    '0 ready on, 1 ready on, 1 ready off, 2 ready on, 3 ready on, 4 ready on',
    'ready ready ready ready ready ready > vote',
    { ready: new Array(7).fill(false) },
  ],
  [
    'a player who leaves lowers the number of requests that a vote needs',
    dead(village(SEVEN_ROLES, { phase: 'day' }), 6),
    '0 ready on, 1 ready on, 2 ready on, leave 5',
    'ready ready ready left > vote',
    {},
  ],
  [
    'a tie eliminates nobody',
    dead(village(SEVEN_ROLES, { phase: 'vote' }), 4),
    '0 vote 2, 1 vote 2, 2 vote 0, 3 vote 0, tick',
    'vote vote vote vote novote > reveal',
    { reveal: { round: 1, cause: 'vote', seat: null, tally: [2, 0, 2, 0, 0, 0, 0] } },
  ],
  [
    'a player may vote again if the player they voted for leaves',
    dead(village(SEVEN_ROLES, { phase: 'vote' }), 4),
    '0 vote 6, 1 vote 6, 2 vote 0, 3 vote 0, 5 vote 0, leave 6, 0 vote 2, 1 vote 2',
    'vote vote vote vote vote left vote vote death > reveal',
    { reveal: { round: 1, cause: 'vote', seat: 0, tally: [3, 0, 2, 0, 0, 0, 0] } },
  ],
  [
    'a hunter who is voted out shoots before the next night',
    village(HUNTER_ROLES, { phase: 'vote' }),
    '0 vote 4, tick, tick, 4 hunt 0, tick',
    'vote death > reveal > hunter death > reveal > night',
    { round: 2, reveal: { round: 1, cause: 'hunter', seat: 0, tally: null } },
  ],
  [
    'a hunter killed at night shoots before the day',
    village(HUNTER_ROLES),
    '0 target 4, 1 target 4, tick, tick, 4 hunt 0, tick',
    'death > morning > hunter death > reveal > day',
    { round: 1 },
  ],
  [
    'the winner is decided only after the hunter has shot',
    dead(village(HUNTER_ROLES), 5, 6),
    '0 target 4, tick, tick, 4 hunt 0, tick',
    'death > morning > hunter death > reveal > day',
    { winner: null },
  ],
  [
    'a hunter who lets the time run out takes nobody along',
    dead(village(HUNTER_ROLES), 5, 6),
    '0 target 4, tick, tick, tick',
    'death > morning > hunter > over over',
    { winner: 'vampires' },
  ],
  [
    'a hunter who leaves takes nobody along',
    village(HUNTER_ROLES),
    '0 target 4, tick, tick, leave 4',
    'death > morning > hunter left > day',
    { hunterPending: false },
  ],
  [
    "a dead hunter doesn't shoot if no vampire is left",
    dead(village(HUNTER_ROLES), 0),
    '1 target 4, tick, leave 1, tick',
    'death > morning left > over over',
    { winner: 'village' },
  ],
  [
    'if a death at night decides the match, the winner is announced after the morning',
    dead(village(SEVEN_ROLES), 4, 5),
    '0 target 6, tick, tick',
    'death > morning > over over',
    { winner: 'vampires' },
  ],
  [
    'the village wins when the last vampire leaves',
    dead(village(SEVEN_ROLES), 0),
    'leave 1',
    'left > over over',
    { winner: 'village' },
  ],
  [
    'the match ends in a draw after twenty nights',
    village(SEVEN_ROLES, { phase: 'reveal', round: 20, resume: 'night' }),
    'tick',
    '> over over',
    { winner: 'draw' },
  ],
])('%s', (_situation, state, steps, expected, changes) => {
  const end = play(state, steps);
  expect(end.told).toBe(expected);
  // Fields that a row doesn't name are ignored, so each row lists only what its situation is
  // about.
  expect(end.state).toMatchObject(changes);
});

const day = village(SEVEN_ROLES, { phase: 'day' });
const vote = dead(village(SEVEN_ROLES, { phase: 'vote' }), 6);
/**
 * The hunter in seat 4 is dead because the shot follows their death. Seat 6 is dead to serve as a
 * forbidden target.
 */
const hunt = dead(village(HUNTER_ROLES, { phase: 'hunter' }), 4, 6);
const dayAfterLeaving = { ...day, players: day.players.map((player, seat) => ({ ...player, left: seat === 5 })) };

// Some actions are wrong in two ways, which fixes the order of the checks: a vote for seat 10 by
// day is refused as malformed, not as outside the vote. Seat 8 is well formed, but nobody sits
// there at a table of seven, so it's refused as not living.
test.each<[GeceState, number, GeceAction, string]>([
  [day, 0, { type: 'vote', seat: 10 }, 'Geçersiz hamle.'],
  [{ ...day, phase: 'over' }, 0, { type: 'vote', seat: 1 }, 'Oyun bitti.'],
  [day, 7, { type: 'vote', seat: 1 }, 'Bu masada oyuncu değilsin.'],
  [dayAfterLeaving, 5, { type: 'ready', on: true }, 'Masadan ayrıldın.'],
  [day, 0, { type: 'hunt', seat: 1 }, 'Şu an avcı sırası değil.'],
  [hunt, 0, { type: 'hunt', seat: 1 }, 'Yalnız Avcı birini yanına alabilir.'],
  [hunt, 4, { type: 'hunt', seat: 6 }, 'Yalnız yaşayan birini seçebilirsin.'],
  [vote, 6, { type: 'vote', seat: 1 }, 'Elendin; artık yalnız izleyebilirsin.'],
  [day, 0, { type: 'target', seat: 4 }, 'Seçim yalnız gece yapılır.'],
  [village(SEVEN_ROLES), 0, { type: 'target', seat: 8 }, 'Yalnız yaşayan birini seçebilirsin.'],
  [village(SEVEN_ROLES), 0, { type: 'target', seat: 0 }, 'Kendini seçemezsin.'],
  [village(SEVEN_ROLES), 0, { type: 'target', seat: 1 }, 'Vampir arkadaşını seçemezsin.'],
  [
    village(SEVEN_ROLES, { lastProtect: 2 }),
    2,
    { type: 'target', seat: 2 },
    'Aynı kişiyi iki gece üst üste koruyamazsın.',
  ],
  [village(SEVEN_ROLES), 3, { type: 'target', seat: 3 }, 'Kendine bakamazsın; başka birini seç.'],
  [village(SEVEN_ROLES), 4, { type: 'target', seat: 0 }, 'Gece senin bir görevin yok; uyu.'],
  [day, 0, { type: 'vote', seat: 1 }, 'Şu an oylama yok.'],
  [vote, 0, { type: 'vote', seat: 0 }, 'Kendine oy veremezsin.'],
  [vote, 0, { type: 'vote', seat: 6 }, 'Yalnız yaşayan birine oy verebilirsin.'],
  [vote, 0, { type: 'ready', on: true }, 'Şu an tartışma evresi değil.'],
])('refuses illegal actions: case %#', (state, seat, action, reason) => {
  expect(applyGeceAction(state, seat, action, 0)).toEqual({ ok: false, reason });
});

test('refuses an early tick, leaving without a seat and leaving twice', () => {
  // An accepted step gives an empty text, which matches none of the expected reasons.
  const reasonOf = (result: ReturnType<typeof geceTick>) => (result.ok ? '' : result.reason);
  const rng = seededRng(1);
  // One millisecond before the deadline of 1000 is still too early.
  expect(reasonOf(geceTick(day, 999, rng))).toBe('Süre dolmadı.');
  expect(reasonOf(geceLeave(day, 9, 0, rng))).toBe('Bu masada oyuncu değilsin.');
  expect(reasonOf(geceLeave(dayAfterLeaving, 5, 0, rng))).toBe('Zaten masadan ayrıldın.');
});

test('validates table options and actions from outside', () => {
  // The range is checked before rounding: 10.4 is inside and becomes 10, while 9.6 is outside and
  // gives the default of 90, although it would round to 10. Undefined and NaN fail both
  // comparisons.
  expect([60, '120', 10.4, 9.6, 601, undefined, Number.NaN].map(geceDaySec)).toEqual([60, 120, 10, 90, 90, 90, 90]);
  // Only the shape is validated here, so seat 9 passes without any table to compare it with. A
  // seat given as text is refused, not converted.
  const actions = [{ type: 'vote', seat: 9 }, { type: 'vote', seat: '1' }, { type: 'ready' }, { type: 'x' }, null, []];
  expect(actions.map(isGeceAction)).toEqual([true, false, false, false, false, false]);
});

// Extended roles change nothing at tables of five and six. With seven players, the hunter takes
// the place of a villager. The order counts too, because this list isn't shuffled yet.
test.each([
  [5, true, 'VDGKK'],
  [6, true, 'VDGKKK'],
  [7, false, 'VVDGKKK'],
  [7, true, 'VVDGAKK'],
  [10, true, 'VVVDGAKKKK'],
])('%d players (extended roles: %s) get the roles %s', (players, extended, roles) => {
  expect(geceRoleList(players, extended)).toEqual([...roles].map((letter) => ROLE_BY_LETTER[letter]));
});

test('each role sees only what it may know', () => {
  // Seat 1 never chooses, so the first tick has to end the night. The other four pass the morning,
  // the day, a vote without votes and its reveal, which leads to the second night.
  const { state } = play(village(SEVEN_ROLES), '0 target 4, 3 target 0, 2 target 5, tick, tick, tick, tick, tick');
  // Shows each role by its first letter, so "v" stands for both vampires and villagers, and "-"
  // for an unknown role.
  const rolesSeen = (seat: number) => geceViewFor(state, seat).seats.map(({ role }) => role?.[0] ?? '-');
  // Seat 4 is dead, so everybody knows its role.
  expect([0, 2, 3, 5, 9].map((seat) => rolesSeen(seat).join(''))).toEqual([
    'vv--v--',
    '--d-v--',
    'v--sv--',
    '----vv-',
    '----v--',
  ]);
  const legal = (seat: number) => legalFromView(geceViewFor(state, seat))?.seats ?? null;
  // A vampire may choose any living player except the two vampires. The doctor may choose
  // themselves but not seat 5, protected the night before. The seer may choose anybody living but
  // themselves, even seat 0 again. The dead, villagers and spectators have nothing to choose.
  expect([0, 2, 3, 4, 5, 9].map(legal)).toEqual([[2, 3, 5, 6], [0, 1, 2, 3, 6], [0, 1, 2, 5, 6], null, null, null]);
  const left = play(state, 'leave 0').state;
  // The vampire who left was alive, so their role stays hidden and the villager still counts two
  // vampires.
  expect(geceVampiresLeft(geceViewFor(left, 5))).toBe(2);
});

test('the prize goes to the winning team, including its dead but not players who left', () => {
  // Seats 2, 3, 4 and 6 win: seat 4 died but stayed, whereas seat 5 left. The prize is thus
  // divided by four.
  const ended = play(dead(village(SEVEN_ROLES), 0, 4), 'leave 5, leave 1').state;
  const won = { outcome: 'win', share: 1 / 4, extra: 0 };
  const lost = { outcome: 'lose', share: 0, extra: 0 };
  expect(ENGINE.matchOutcome(ended)).toEqual([lost, lost, won, won, won, lost, won]);
  const drawn = play(village(SEVEN_ROLES, { phase: 'reveal', round: 20, resume: 'night' }), 'leave 5, tick').state;
  // The first letters stand for "draw" and "lose"; only seat 5, who left, loses the stake.
  expect(
    ENGINE.matchOutcome(drawn)
      ?.map(({ outcome }) => outcome[0])
      .join(''),
  ).toBe('dddddld');
  const morning = village(SEVEN_ROLES, { phase: 'morning' });
  // In the morning the match goes on until the tick, even with nobody left. An outcome must still
  // exist then, but without a winner.
  const deserted = play(morning, 'leave 0, leave 1, leave 2, leave 3, leave 4, leave 5, leave 6, tick').state;
  expect(ENGINE.matchOutcome(deserted)?.filter(({ outcome }) => outcome === 'win')).toEqual([]);
});

test('the rules text has all its sections', () => {
  // Compares the number of items in each section, not their wording, so adding or removing an item
  // means changing this list.
  expect(GECE_RULES.map(({ items }) => items.length)).toEqual([4, 4, 3, 3, 2, 4, 2, 2]);
});

test('400 random matches of all sizes end without revealing a secret, even if players leave', () => {
  const ends = new Set<string | null>();
  for (let seed = 0; seed < 400; seed++) ends.add(playThrough(seed));
  // Both teams have to win at least once; draws are possible but not required.
  expect([...ends]).toEqual(expect.arrayContaining(['vampires', 'village']));
});

/**
 * Plays one match. Its players choose at random from what their views allow. Sometimes they change their minds, let the
 * time of a phase run out, or leave.
 */
function playThrough(seed: number) {
  // The players and the engine share this generator, so one additional call anywhere changes the
  // rest of the match.
  const rng = seededRng(seed);
  const chance = (fraction: number) => rng() < fraction;
  const oneOf = <T>(list: readonly T[]) => list[Math.floor(rng() * list.length)];
  let now = 0;
  // Gives 5 to 10 seats, with extended roles for odd seeds. Seed 13, for example, has 5 + 1 = 6
  // seats and extended roles.
  let state = ENGINE.newMatch(setup(5 + (seed % 6), { extended: seed % 2, day: 60 }), rng, now);
  const applyStep = (result: ReturnType<typeof geceTick>) => {
    if (!result.ok) throw new Error(`match ${seed}: ${result.reason}`);
    // Every accepted step must raise `seq` by exactly one, including ticks and departures.
    if (result.state.seq !== state.seq + 1) throw new Error(`match ${seed}: a step was not counted`);
    state = result.state;
    const problems = ENGINE.checkState(state);
    if (problems.length > 0) throw new Error(`match ${seed}: ${problems.join(', ')}`);
    // Roles are revealed once the match is over, so there are no secrets left to check.
    if (!state.matchOver) checkSecrets(state, rng);
  };
  for (let steps = 0; !state.matchOver; steps++) {
    // Turns a match that is stuck into a failure instead of an endless loop. Rounds in which
    // nobody acts count as well.
    if (steps > 3000) throw new Error(`match ${seed} does not end`);
    if (seed % 3 === 0 && chance(0.01)) {
      // The dead may leave too, but somebody who has left can't leave again.
      const seat = oneOf(state.players.flatMap(({ left }, index) => (left ? [] : [index])));
      applyStep(ENGINE.leave(state, seat, now, rng));
      continue;
    }
    const seat = Math.floor(rng() * state.players.length);
    // The choice comes from the view alone. Since a refused action throws, this also proves that
    // views offer only legal moves.
    const legal = legalFromView(ENGINE.viewFor(state, seat));
    if (!legal || chance(0.1)) {
      // Time runs out in a fifth of these rounds. A seat that could act therefore causes a tick in
      // about 2% of its turns, which leaves the others time to choose.
      if (!chance(0.2)) continue;
      now = state.deadline ?? now;
      applyStep(ENGINE.tick(state, now, rng));
    } else if (legal.type === 'ready') applyStep(ENGINE.applyAction(state, seat, { type: 'ready', on: legal.on }, now));
    else applyStep(ENGINE.applyAction(state, seat, { type: legal.type, seat: oneOf(legal.seats) }, now));
  }
  if (ENGINE.matchOutcome(state)?.length !== state.players.length) throw new Error(`match ${seed}: no outcome`);
  return state.winner;
}

/**
 * Checks that a random viewer's view reveals no secrets of two living players whose roles the viewer doesn't know.
 * Swapping the roles, choices, votes and vote requests of the two must not change that view.
 */
function checkSecrets(state: GeceState, rng: Rng) {
  // The highest possible number is one past the last seat and stands for a spectator: with five
  // players, 0 to 4 are seats and 5 is a spectator.
  const viewer = Math.floor(rng() * (state.players.length + 1));
  const seen = ENGINE.viewFor(state, viewer);
  // Players who left are excluded, because totals count only the living and a swap with one of
  // them could change a total that everybody may see.
  const strangers = geceLivingSeats(state).filter((seat) => seen.seats[seat].role === null);
  if (strangers.length < 2) return;
  const [one, other] = [strangers[0], strangers.at(-1)!];
  const swap = <T>(list: T[]) =>
    list.map((entry, seat) => (seat === one ? list[other] : seat === other ? list[one] : entry));
  const roles = swap(state.players.map(({ role }) => role));
  // Only the secret parts change places; names and other public details stay with their seats.
  // Both players are alive, so the number of vote requests, for example, remains the same.
  const swapped = {
    ...state,
    players: state.players.map((player, seat) => ({ ...player, role: roles[seat] })),
    picks: swap(state.picks),
    votes: swap(state.votes),
    ready: swap(state.ready),
  };
  // Any difference in the text means that the view depends on something the viewer shouldn't be
  // able to tell.
  if (JSON.stringify(ENGINE.viewFor(swapped, viewer)) !== JSON.stringify(seen)) {
    throw new Error(`seat ${viewer} can tell ${roles[one]} from ${roles[other]} during ${state.phase}`);
  }
}
