/*
 * Tests how the service hosts games that run in timed phases: views, payouts, lost connections and
 * restarts. Most tests replace the entry for `ciz` in the shared game definitions with `ENGINE`, a
 * tiny game whose result is easy to control; the others use the real games. `play` installs that
 * engine and calls `playTogether`, which opens a service, fills a table and connects a phone for
 * every player. Tests then act through the phones and compare the chips at the end. Everyone
 * starts with 9000 chips and stakes 1000.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { GameKey } from '../src/core/catalog';
import type { CasusMatch } from '../src/games/casus/rules/match';
import { accept, type MatchState, type PhaseEngine, refuse, winnersPayout } from '../src/games/engine';
import { HOSTED_GAME_DEFINITIONS } from '../src/games/hosts';
import type { ServiceSettings } from './settings';
import { openTestService, type TestPlayer, type TestService } from './testing';

/**
 * A game for these tests. Players win if their hand is raised when the time runs out, and if they haven't left. If
 * nobody has raised a hand, all players who haven't left draw.
 */
interface Hands extends MatchState {
  /**
   * A time in milliseconds on the same clock as the `now` that the engine is given.
   */
  deadline: number;
  /**
   * Indexed by seat, like `left`. A raised hand never goes down again, not even when its player
   * leaves.
   */
  up: boolean[];
  left: boolean[];
}
type Gesture = { type: 'raise' | 'wave' };

/**
 * Read whenever a match starts, so a test has to change it before calling `play`. A new value
 * stays in force for the tests that follow.
 */
let phaseMs = 800;

const ENGINE: PhaseEngine<Hands, Gesture> = {
  kind: 'phase',
  gameType: 'ciz',
  newMatch: ({ seats }, _rng, now) => ({
    seq: 0,
    phase: 'hands',
    matchOver: false,
    deadline: now + phaseMs,
    up: seats.map(() => false),
    left: seats.map(() => false),
  }),
  applyAction(state, seat, { type }) {
    // A wave changes nothing in the state and only produces an event, so it tests how events are
    // delivered.
    if (type === 'wave') return { ...accept(state, {}, [{ kind: 'wave' }]), light: true };
    return accept(state, { up: state.up.map((up, index) => up || index === seat) }, []);
  },
  // The phase ends exactly at the deadline or at the first tick after it. Earlier ticks are
  // refused, which leaves the state as it is.
  tick: (state, now) =>
    now < state.deadline ? refuse('Süre dolmadı.') : accept(state, { matchOver: true, phase: 'over' }, []),
  leave: (state, seat) => accept(state, { left: state.left.map((left, index) => left || index === seat) }, []),
  checkState: () => [],
  // Takes `up` out of the state so that players can't see each other's hands, only their own as
  // `mine`. Who has left stays visible to everybody.
  viewFor: ({ up, ...state }, mySeat, clock) => ({ ...state, gameType: 'ciz', mySeat, mine: up[mySeat], ...clock }),
  // Null means that the match goes on. Seat -1 doesn't exist, so naming it as the winner makes
  // everyone lose. With hands [false, true, true] and seat 2 gone, only seat 1 wins. If seat 2 had
  // the only raised hand, there would be no winner left and all would lose. Without any raised
  // hand, seats 0 and 1 draw and seat 2 loses.
  matchOutcome({ matchOver, up, left }) {
    if (!matchOver) return null;
    const [drawn] = winnersPayout(1, []);
    const [lost] = winnersPayout(1, [-1]);
    if (!up.includes(true)) return left.map((hasLeft) => (hasLeft ? lost : drawn));
    const winners = up.flatMap((isUp, seat) => (isUp && !left[seat] ? [seat] : []));
    return winnersPayout(up.length, winners.length > 0 ? winners : [-1]);
  },
  isAction: (value): value is Gesture => ['raise', 'wave'].includes((value as Gesture)?.type),
};

/**
 * The definitions are shared, so the real game is kept here to be put back after the tests.
 */
const realGame = HOSTED_GAME_DEFINITIONS.ciz;
afterAll(() => {
  HOSTED_GAME_DEFINITIONS.ciz = realGame;
});

let server: TestService;
afterEach(() => server.close());

/**
 * Starts the test game with three players. `keepsAbsent` goes into the game's definition, and
 * `connectAfter` delays the phones by that many milliseconds.
 */
async function play(settings: Partial<ServiceSettings> = {}, keepsAbsent?: true, connectAfter = 0) {
  HOSTED_GAME_DEFINITIONS.ciz = {
    engine: ENGINE,
    matchOptions: () => ({}),
    nextRoundMs: 0,
    endPauseMs: 10,
    keepsAbsent,
  };
  return playTogether('ciz', 3, settings, connectAfter);
}

/**
 * The players join one after another, so a player's index is also their seat; `leave` and many
 * tests rely on that. It returns only after every phone has received its first view, so the match
 * is running by then.
 */
async function playTogether(gameType: GameKey, count: number, settings: Partial<ServiceSettings>, connectAfter = 0) {
  server = await openTestService({ countdownMs: 20, ...settings });
  const players: TestPlayer[] = [];
  for (let i = 0; i < count; i++) players.push(await server.guest(9000));
  const { table } = await players[0].post('/tables', { stake: 1000, name: 'Eller', gameType });
  for (const player of players.slice(1)) await player.post(`/tables/${table.id}/join`, { games: [gameType] });
  for (const player of players) await player.post(`/tables/${table.id}/ready`, { ready: true });
  await players[0].post(`/tables/${table.id}/bots`);
  await new Promise((done) => setTimeout(done, connectAfter));
  const phones = [];
  for (const player of players) phones.push(await server.connect(player, table.id));
  for (const phone of phones) await phone.hear('og_view');
  const leave = (seat: number) => players[seat].post(`/tables/${table.id}/leave`, { abandon: true });
  return { players, phones, leave, id: table.id as string };
}

const gesture = (type: Gesture['type']) => ({ type: 'og_action', rid: type, action: { type } });
const chipsOf = (players: TestPlayer[]) => players.map(({ account }) => account.chips);

test('every move reaches every seat, the clock ends the phase, and the winner gets the pot', async () => {
  const { players, phones } = await play();
  phones[1].say(gesture('wave'));
  for (const phone of phones) expect(await phone.hear('og_events')).toMatchObject({ events: [{ kind: 'wave' }] });
  phones[1].say(gesture('raise'));
  const views = await Promise.all(phones.map((phone) => phone.hear('og_view')));
  // Only the player who raised a hand sees it; the other two views must not reveal it.
  expect(views.map(({ view }) => view.mine)).toEqual([false, true, false]);
  expect(views[0].view).toMatchObject({ deadline: expect.any(Number), connected: [true, true, true] });
  expect(await phones[1].hear('og_end')).toMatchObject({ outcome: 'win' });
  expect(await phones[1].hear('og_result')).toMatchObject({ table: { pot: 3000, payout: 3000 } });
  // Each player paid 1000, which leaves 8000. The winner gets the pot of 3000 on top of that,
  // which makes 11,000.
  expect(chipsOf(players)).toEqual([8000, 11_000, 8000]);
});

test.each([
  ['in a draw, those who stayed get their stake back', false, [9000, 9000, 6000]],
  ['if every seat has lost, nobody gets anything back', true, [8000, 8000, 6000]],
])('a seat that was given up stays empty: %s', async (_how, raised, chips) => {
  const { players, phones, leave } = await play();
  // It's the leaving player who raises a hand, so the only raised hand belongs to a seat that
  // can't win. Waiting for the acknowledgement makes sure that it counts before the player leaves.
  if (raised) phones[2].say(gesture('raise'));
  if (raised) await phones[2].hear('og_ack');
  await leave(2);
  expect(await phones[0].hear('og_view', ({ view }) => view.left[2])).toMatchObject({
    view: { connected: [true, true, false] },
  });
  await phones[0].hear('og_result');
  // In a draw, those who stayed are back at 9000. The player who left loses the stake and 2000
  // more, which makes 6000.
  expect(chipsOf(players)).toEqual(chips);
});

test.each([
  ['keeps the seat in a game where nobody has to wait', true, [8000, 8000, 11_000]],
  ['loses the seat after a while in other games', undefined, [8000, 8000, 6000]],
] as const)('a disconnected player %s', async (_how, keepsAbsent, chips) => {
  const { players, phones } = await play({}, keepsAbsent);
  // Shorter than the 800 ms phase, so a player who can lose the seat does so before the time runs
  // out.
  server.service.settings.awayMs = 100;
  phones[2].say(gesture('raise'));
  await phones[2].hear('og_ack');
  phones[2].drop();
  await phones[0].hear('og_result');
  // The absent player has the only raised hand. If the seat is kept, they win the pot: 8000 + 3000
  // = 11,000. If it's lost, they end at 6000 and nobody wins.
  expect(chipsOf(players)).toEqual(chips);
});

test('a match whose final views fail is called off before anybody is paid', async () => {
  const { players, phones } = await play();
  phones[0].say(gesture('raise'));
  await phones[0].hear('og_ack');
  phones[2].drop();
  // Taken before the spy is installed, so that the replacement can call the real method and not
  // itself.
  const { viewFor } = ENGINE;
  // Installed only after the match has started and the hand is up, so that the views up to then
  // work. From here on, the view for seat 2 fails even though nobody is connected there.
  const breaking = jest.spyOn(ENGINE, 'viewFor').mockImplementation((state, seat, clock) => {
    if (seat === 2) throw new Error('No such hand');
    return viewFor(state, seat, clock);
  });
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  expect(await phones[0].hear('og_error')).toMatchObject({ calledOff: true });
  for (const mock of [breaking, consoleError]) mock.mockRestore();
  // Seat 0 would have won. Since the match was called off, everyone has their stake back instead.
  expect(chipsOf(players)).toEqual([9000, 9000, 9000]);
});

/**
 * Starts Casus Kim? with four friends. The first of the returned players has this role and stays at the match. `goAway`
 * cuts the connection of one of the others. If the spy is among those, the spy comes last.
 */
async function playCasus(role: 'spy' | 'agent') {
  // The views don't tell the test who the spy is, so it reads the roles from the service's state.
  const { players, phones, id } = await playTogether('casus', 4, {});
  const roles = (server.service.state.tables.get(id)!.match!.state as unknown as CasusMatch).players;
  const stayingSeat = roles.findIndex((player) => player.role === role);
  // Real seat numbers, with the spy sorted to the end. If seat 0 stays and seat 1 is the spy, this
  // is [2, 3, 1].
  const away = [0, 1, 2, 3]
    .filter((seat) => seat !== stayingSeat)
    .sort((a, b) => Number(roles[a].role === 'spy') - Number(roles[b].role === 'spy'));
  // Waits until the player who stayed sees the lost connection, so that several calls in a row
  // take effect in that order.
  const goAway = async (seat: number) => {
    phones[seat].drop();
    await phones[stayingSeat].hear('og_view', ({ view }) => !view.connected[seat]);
  };
  // These players are reordered: the one who stays is at index 0 and the rest follow the order of
  // `away`. Expected chips are listed in this order, not by seat.
  return { players: [stayingSeat, ...away].map((seat) => players[seat]), away, goAway, phone: phones[stayingSeat], id };
}

// A player who is removed pays the stake and a penalty.
test.each([
  ['nobody pays if the spy is away too', 'agent', [9000, 9000, 9000, 9000]],
  ['the spy wins if they are the one who stayed', 'spy', [12_000, 6000, 6000, 8000]],
] as const)("when friends don't return to Casus Kim?, %s", async (_who, role, chips) => {
  const { players, away, goAway, id } = await playCasus(role);
  server.service.settings.awayMs = 1000;
  for (const seat of away) await goAway(seat);
  while (server.service.state.tables.get(id)?.play) await new Promise((done) => setTimeout(done, 20));
  // When the spy stays, two absent agents are removed and pay 3000 each, and the third loses just
  // the stake. The spy gets the pot of four stakes: 8000 + 4000 = 12,000.
  expect(chipsOf(players)).toEqual(chips);
});

test('Casus Kim? continues without an absent friend while the others have only briefly lost the connection', async () => {
  const { players, away, goAway, phone } = await playCasus('agent');
  const [first, ...others] = away;
  server.service.settings.awayMs = 1000;
  await goAway(first);
  // Raised before the others disconnect, so only the first absent player runs out of time. This
  // relies on the first player keeping the limit that applied when their connection was lost.
  server.service.settings.awayMs = 60_000;
  for (const seat of others) await goAway(seat);
  await phone.hear('og_view', ({ view }) => view.players[first].left);
  // Index 1 is the removed friend, who paid the stake and the penalty. The others have only paid
  // their stake, as the match is still going on.
  expect(chipsOf(players)).toEqual([8000, 6000, 8000, 8000]);
});

describe('after the service was stopped during a match that the first player is about to win', () => {
  const folder = mkdtempSync(join(tmpdir(), 'phases-'));
  beforeAll(() => {
    // Longer than in the tests above, so that the service can be stopped while the phase is still
    // running.
    phaseMs = 1500;
  });
  afterAll(() => rmSync(folder, { recursive: true }));

  // No bots take over in this game, so nobody wins more than the others have staked.
  test.each<[string, back: number[], awayMs: number, chips: number[]]>([
    ['one player never returns', [0, 1], 120_000, [10_000, 8000, 9000]],
    ["one player doesn't return in time", [0, 1], 1000, [10_000, 8000, 9000]],
    ['only the winner returns', [0], 1000, [9000, 9000, 9000]],
    ['the winner never returns', [1], 120_000, [10_000, 8000, 9000]],
  ])('the payout is right if %s', async (_who, back, awayMs, chips) => {
    // Every case gets its own folder, so that no saved state carries over from one to the next.
    const dataFile = join(mkdtempSync(join(folder, 'match-')), 'state.json');
    const { players, phones, id } = await play({ dataFile });
    phones[0].say(gesture('raise'));
    await phones[0].hear('og_ack');
    await server.close();
    // Opening a service with the same data file restores the table, the match and the accounts.
    server = await openTestService({ dataFile, turnMs: 1500 });
    // Set the limit only now, so that it can't run out before the first player returns.
    server.service.settings.awayMs = awayMs;
    const returned = [];
    for (const seat of back) returned.push(await server.connect(players[seat], id));
    await returned[0].hear('og_result');
    // Chips are read from the new service, because `player.account` belongs to the closed one. If
    // two play on, the winner gets two stakes: 8000 + 2000 = 10,000. The one who isn't part of
    // that gets the stake back and has 9000. If the winner is alone, there is nobody to win from,
    // so all have 9000.
    expect(players.map((player) => server.service.state.accounts.get(player.id)!.chips)).toEqual(chips);
  });

  test('the prize consists of the stakes of those who play on', async () => {
    const dataFile = join(mkdtempSync(join(folder, 'match-')), 'state.json');
    const { players, phones, id } = await play({ dataFile });
    phones[0].say(gesture('raise'));
    expect((await phones[0].hear('og_view')).view.pot).toBe(3000);
    await server.close();
    server = await openTestService({ dataFile, turnMs: 1500 });
    server.service.settings.awayMs = 1000;
    const [first] = [await server.connect(players[0], id), await server.connect(players[1], id)];
    // Once the absent player's seat is given up, their stake leaves the pot: 3000 - 1000 = 2000.
    expect((await first.hear('og_view', ({ view }) => view.left[2])).view.pot).toBe(2000);
    expect(await first.hear('og_result')).toMatchObject({ table: { payout: 2000 } });
  });

  test('the match continues even if nobody had done anything in it yet', async () => {
    const dataFile = join(mkdtempSync(join(folder, 'match-')), 'state.json');
    // The players connect only after 400 ms. By then, the table has been saved without a match.
    const { players, id } = await play({ dataFile }, undefined, 400);
    await server.close();
    server = await openTestService({ dataFile });
    const back = await server.connect(players[0], id);
    expect(await back.hear('og_view')).toMatchObject({ view: { phase: 'hands' } });
  });

  test("the time until somebody returns doesn't count, and a player who returns second can still win", async () => {
    const dataFile = join(mkdtempSync(join(folder, 'match-')), 'state.json');
    phaseMs = 300;
    const { players, id } = await play({ dataFile });
    await server.close();
    // As long as the whole phase, so the original deadline has passed by the time the service
    // starts again.
    await new Promise((done) => setTimeout(done, 300));
    server = await openTestService({ dataFile, turnMs: 1500 });
    const first = await server.connect(players[0], id);
    const { view } = await first.hear('og_view');
    // More than the full 300 ms of the phase, so the returning player gets a new deadline and not
    // just what was left of the old one.
    expect(view.deadline - view.serverNow).toBeGreaterThan(400);
    await new Promise((done) => setTimeout(done, 100));
    const second = await server.connect(players[1], id);
    second.say(gesture('raise'));
    expect(await second.hear('og_end')).toMatchObject({ outcome: 'win' });
  });
});

test.each([
  [1, 0],
  [2, 30],
])(
  'a player who is left alone in round %s of the drawing game gets the pot and %s league points',
  async (round, points) => {
    // Earlier tests have left the test game in the definitions, and `afterAll` hasn't run yet.
    HOSTED_GAME_DEFINITIONS.ciz = realGame;
    const { players, phones, leave, id } = await playTogether('ciz', 3, {});
    const [winner] = players;
    // Sets the round in the live state, which saves playing through the first round.
    Object.assign(server.service.state.tables.get(id)!.match!.state, { round });
    await leave(1);
    await leave(2);
    expect(await phones[0].hear('og_result')).toMatchObject({ progress: { league: { gain: points } } });
    // The two who leave don't reduce the pot: 8000 + 3000 = 11,000 in both rounds. Only the league
    // points depend on the round.
    expect([winner.account.chips, winner.account.leaguePoints]).toEqual([11_000, points]);
  },
);
