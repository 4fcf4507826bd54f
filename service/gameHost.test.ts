/*
 * Plays matches of a tiny digit game on a test service that runs in the same process, and checks
 * what the phones hear, who holds a seat and where the chips go. The digit game replaces two real
 * games in the shared table of definitions while these tests run. A test starts the service, seats
 * players who report ready over HTTP, connects phones and then waits for particular `og_`
 * messages. The variable `server`, its settings and the engine object are shared state: tests
 * change settings or spy on engine functions in mid-match, so a spy has to be restored before the
 * next test.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import {
  accept,
  type GameEvent,
  refuse,
  type SetupSeat,
  type TurnBasedMatchState,
  type TurnEngine,
  winnersPayout,
} from '../src/games/engine';
import { HOSTED_GAME_DEFINITIONS, type HostedGameDefinition } from '../src/games/hosts';
import type { ServiceSettings } from './settings';
import { openTestService, type TestPlayer, type TestService } from './testing';

/**
 * A game for these tests. Players take turns naming a digit. The first one whose digits add up to at least nine wins
 * the round, and two rounds win the match. If the first of four players wins, the third one wins, too.
 */
interface Count extends TurnBasedMatchState {
  /**
   * `secret` exists to show that a view hides other players' data. `wins` lasts for the match,
   * while `sum` starts again at zero in each round.
   */
  players: (SetupSeat & { sum: number; secret: number; wins: number })[];
}
type Say = { type: 'say'; digit: number };

/**
 * Tests spy on the functions of this very object, and the service picks up the replacements
 * because `GAME.engine` refers to it. Passing a copy to the service would leave those spies
 * without effect.
 */
const ENGINE: TurnEngine<Count, Say> = {
  kind: 'turn',
  gameType: 'pisti',
  // Seat 0 has the first turn, so a test knows without asking which phone can move.
  newMatch: (setup, rng) => ({
    gameType: 'pisti',
    seq: 0,
    phase: 'playing',
    matchOver: false,
    round: 1,
    starter: 0,
    turn: 0,
    turnSeq: 1,
    players: setup.seats.map((seat) => ({ ...seat, sum: 0, wins: 0, secret: rng() })),
  }),
  // Wins and secrets carry over through the spread, and seat 0 begins again. `turnSeq` returns to
  // 1, so it tells turns apart only within a round, while `seq` keeps rising through the match.
  nextRound: (state) => ({
    ...state,
    phase: 'playing',
    round: state.round + 1,
    turn: 0,
    turnSeq: 1,
    seq: state.seq + 1,
    players: state.players.map((player) => ({ ...player, sum: 0 })),
  }),
  applyAction(state, seat, { digit }) {
    // The phase check matters after a won round, when `turn` still points to the winner. Without
    // it, the winner could name another digit and collect a second win in the same round.
    if (state.turn !== seat || state.phase !== 'playing') return refuse('Sıra sende değil.');
    // The round is won on the sum including the new digit: 4 and then 9 make 13, which adds a win,
    // whereas 4 and then 3 make 7 and add none.
    const players = state.players.map((player, index) =>
      index === seat
        ? { ...player, sum: player.sum + digit, wins: player.wins + Number(player.sum + digit >= 9) }
        : player,
    );
    const event = { kind: 'say', seat, digit } as GameEvent;
    if (players[seat].sum < 9) {
      // The turn passes to the next seat and wraps around: with two players, seat 1 is followed by
      // (1 + 1) % 2 = 0.
      return accept(state, { players, turn: (seat + 1) % players.length, turnSeq: state.turnSeq + 1 }, [event]);
    }
    // The turn stays with the winner here. The first win only finishes the round, and the second
    // one also ends the match.
    return accept(state, { players, phase: 'finished', matchOver: players[seat].wins === 2 }, [event]);
  },
  // A bot needs nine turns to win a round, so a player who names a 9 straight away wins long
  // before it.
  botStep: () => ({ type: 'say', digit: 1 }),
  // A zero leaves the sum as it is, so the clock passes the turn on but can't win a round. It also
  // lets a test recognise a move made by the clock.
  timeoutStep: () => ({ type: 'say', digit: 0 }),
  checkState: () => [],
  // The secret is taken out of every player and put back only for the viewer's own seat. Spreading
  // `false` for the others adds no key at all, which is what the test with `'secret' in player`
  // relies on.
  viewFor: (state, mySeat, clock) => ({
    ...state,
    players: state.players.map(({ secret, ...player }, seat) => ({ ...player, ...(seat === mySeat && { secret }) })),
    gameType: 'pisti',
    mySeat,
    ...clock,
  }),
  matchOutcome({ matchOver, players }) {
    // During a match this is -1, which does no harm because the result is used only once
    // `matchOver` is true.
    const winner = players.findIndex(({ wins }) => wins === 2);
    // If seat 0 wins among four, seats 0 and 2 are the winners. With two players, the second index
    // is 2 or 3, where nobody sits, so the winner stands alone.
    return matchOver ? winnersPayout(players.length, [winner, winner + 2]) : null;
  },
  // The optional chaining makes `null` and `undefined` fail the check instead of throwing. A digit
  // sent as a string fails too, since `includes` doesn't convert types.
  isAction: (value): value is Say => [0, 1, 2, 3, 4, 5, 6, 7, 8, 9].includes((value as Say)?.digit),
  // A minute is far longer than these tests wait, so the clock doesn't interfere unless a test
  // passes a shorter `turnMs` to the service.
  turnMs: () => 60_000,
  botDelayMs: () => 20,
};
/**
 * With a minute between rounds, the next round has to be requested with `og_next`, unless a test
 * sets `pauseMs` to make it begin by itself.
 */
const GAME: HostedGameDefinition = {
  engine: ENGINE,
  matchOptions: ({ options }) => options,
  nextRoundMs: 60_000,
  endPauseMs: 30,
};

/**
 * The real definitions are kept before the table is changed, so that they can be put back at the
 * end.
 */
const { pisti, batak } = HOSTED_GAME_DEFINITIONS;
// This changes the shared object in place, so the service sees the test game under both names.
// Other games keep their real engines, which the test of 101 depends on.
beforeAll(() => Object.assign(HOSTED_GAME_DEFINITIONS, { pisti: GAME, batak: GAME }));
afterAll(() => Object.assign(HOSTED_GAME_DEFINITIONS, { pisti, batak }));

/**
 * `start` has to run before anything uses this. A test that restarts the service replaces it, so
 * code that runs later must read the variable again and not hold on to the old service.
 */
let server: TestService;
const start = async (settings: Partial<ServiceSettings> = {}) => {
  // The spread comes last, so a test can override the short countdown and bot delay.
  server = await openTestService({ countdownMs: 20, botMs: 10, ...settings });
};
afterEach(() => server.close());

async function sitDown(...players: TestPlayer[]) {
  // Four players get the name "batak", and any other number gets "pisti". Both names lead to the
  // same test game.
  const gameType = players.length === 4 ? 'batak' : 'pisti';
  const { table } = await players[0].post('/tables', { stake: 1000, name: 'Deneme', gameType });
  for (const [seat, player] of players.entries()) {
    await player.post(`/tables/${table.id}/join`, { games: [gameType] });
    // The seat number is the player's position in the argument list, so `players[0]` has the first
    // turn.
    await player.post(`/tables/${table.id}/seat`, { seat });
  }
  // Readiness comes after everybody is seated, because it sets off the countdown to the match. The
  // stake of 1000 is why a player with 5000 chips has 4000 during a match.
  for (const player of players) await player.post(`/tables/${table.id}/ready`, { ready: true });
  return table.id as string;
}

/**
 * `rid` numbers a phone's requests, and the answering `og_ack` carries the same number. A new move
 * needs a new one, because a repeated number counts as the same request sent again.
 */
const move = (rid: number, digit: number) => ({ type: 'og_action', rid, action: { type: 'say', digit } });

test("a player who keeps reconnecting doesn't flood the others with updates", async () => {
  await start();
  const players = [await server.guest(5000), await server.guest(5000)];
  const id = await sitDown(...players);
  const [one, two] = await Promise.all(players.map((player) => server.connect(player, id)));
  await Promise.all([one, two].map((phone) => phone.hear('og_view')));
  const startedAt = Date.now();
  // Each of these messages gets an answer on the first phone, so the loop below can wait for a
  // hundred messages. What the second phone hears meanwhile is the actual subject.
  for (let time = 0; time < 100; time += 1) one.say({ type: 'og_join', tableId: id });
  while (one.heard.length < 100) await new Promise((done) => setTimeout(done, 20));
  // The limit grows with the time taken, so a slow machine doesn't fail the test. After 200 ms,
  // for example, fewer than 5 + 4 = 9 messages are allowed, although a hundred joins were sent.
  expect(two.heard.length).toBeLessThan(5 + (Date.now() - startedAt) / 50);
  one.drop();
  // Holding back updates must not swallow the last one: the other player still has to learn that
  // the connection is gone.
  await two.hear('og_view', ({ view }) => !view.connected[0]);
});

test('two players play a whole match, and the winner gets the pot', async () => {
  await start();
  const players = [await server.guest(5000), await server.guest(5000)];
  const id = await sitDown(...players);
  const one = await server.connect(players[0], id);
  // The first phone connects alone and is told that two are expected. The match begins only after
  // the second one has connected.
  expect(await one.hear('og_wait')).toMatchObject({ expect: 2 });
  const two = await server.connect(players[1], id);

  const first = await one.hear('og_view');
  expect(first).toMatchObject({ view: { mySeat: 0, connected: [true, true], afk: [false, false] } });
  // The test engine doesn't produce this event, so it comes from the service.
  expect(first.events).toEqual([{ kind: 'round_start', round: 1, starter: 0 }]);
  expect(first.view.players.map((player: object) => 'secret' in player)).toEqual([true, false]);

  // The refusal and its reason come from the engine. Both phones can use request number 1 because
  // the numbers belong to the player who sends them.
  two.say(move(1, 9));
  expect(await two.hear('og_ack')).toMatchObject({ rid: 1, ok: false, reason: 'Sıra sende değil.' });
  one.say(move(1, 9));
  expect(await two.hear('og_view', ({ view }) => view.phase === 'finished')).toMatchObject({ events: [{ digit: 9 }] });
  // Both players ask for the next round here, since the pause of a minute would outlast the test.
  one.say({ type: 'og_next' });
  two.say({ type: 'og_next' });
  await one.hear('og_view', ({ view }) => view.round === 2);
  one.say(move(2, 9));

  expect(await one.hear('og_end')).toMatchObject({
    outcome: 'win',
    summary: { players: [{ outcome: 'win' }, { outcome: 'lose' }] },
  });
  // The winner had 5000, paid 1000 and receives the pot of 2000, which makes 6000. The loser is
  // left with 4000.
  expect(await one.hear('og_result')).toMatchObject({ ok: true, chips: 6000, table: { pot: 2000, payout: 2000 } });
  expect(await two.hear('og_result')).toMatchObject({ chips: 4000, progress: { xp: { gain: 20 } } });
  expect(await players[0].get(`/tables/${id}`)).toMatchObject({ table: { status: 'full' } });

  // The same players start another match at the same table.
  for (const player of players) await player.post(`/tables/${id}/ready`, { ready: true });
  const again = await server.connect(players[0], id);
  await server.connect(players[1], id);
  // Zero sums in round 1 show that this is a new match and not the finished one sent again.
  expect(await again.hear('og_view')).toMatchObject({ view: { round: 1, players: [{ sum: 0 }, { sum: 0 }] } });
});

/**
 * Shortens the time after which a player who has left the match loses the seat, from ten seconds to `leaveMs`. Returns
 * a function that restores the timers.
 */
function hurryLeaves(leaveMs = 10) {
  // The original is kept before the spy is installed. Calling `setTimeout` inside the replacement
  // would call the replacement again without end.
  const originalSetTimeout = setTimeout;
  // The leaving timer is recognised only by its delay of exactly 10,000 ms, and other timers keep
  // theirs. If the service used a different delay, the tests would wait for the full time.
  const hurried = (then: () => void, ms?: number) => originalSetTimeout(then, ms === 10_000 ? leaveMs : ms);
  const clock = jest.spyOn(globalThis, 'setTimeout').mockImplementation(hurried as typeof setTimeout);
  return () => clock.mockRestore();
}

/**
 * Lets the second player leave the match, but sends no request to leave the table, as if their phone had gone offline.
 * Waits until a bot has taken the seat.
 */
async function leaveCutOff(phone: Phone, other: Phone) {
  // The clock must be replaced before `og_leave` arrives, as a timer that is already running isn't
  // shortened. The wait below looks at seat 1, so `phone` has to belong to the second player.
  const restoreClock = hurryLeaves();
  phone.say({ type: 'og_leave' });
  await other.hear('og_view', ({ view }) => view.players[1].isBot);
  restoreClock();
}

test.each([
  ['gives up the seat', true, 2000],
  ['signs out', false, 4000],
])(
  'if the connection drops while a player %s, the cost is settled once, when the phone is back',
  async (_way, abandon, chips) => {
    await start();
    const players = [await server.guest(5000), await server.guest(5000)];
    const id = await sitDown(...players);
    const [one, two] = [await server.connect(players[0], id), await server.connect(players[1], id)];
    await two.hear('og_view');
    await leaveCutOff(two, one);
    // While the phone is out of reach, only the stake is gone. Whether there is a penalty depends
    // on the request that arrives later.
    expect(players[1].account.chips).toBe(4000);
    // Giving up the seat costs twice the stake: 4000 - 2000 = 2000. Signing out costs nothing
    // more. The second, identical request must not charge the player again.
    for (let time = 0; time < 2; time += 1) await players[1].post(`/tables/${id}/leave`, { abandon });
    expect(players[1].account.chips).toBe(chips);
  },
);

test.each([
  ['before the match begins', 10],
  ['during the match', 300],
])(
  'a player whose connection drops while leaving before the first turn pays nothing if a bot takes over %s',
  async (_when, ms) => {
    await start();
    const players = [await server.guest(5000), await server.guest(5000)];
    const id = await sitDown(...players);
    const phone = await server.connect(players[0], id);
    await phone.hear('og_wait', ({ have }) => have === 1);
    const restoreClock = hurryLeaves(ms);
    phone.say({ type: 'og_leave' });
    // The other phone connects after 100 ms. With a limit of 10 ms the bot has the seat before
    // that, and with 300 ms it takes over when the match is already running.
    await new Promise((done) => setTimeout(done, 100));
    const other = await server.connect(players[1], id);
    await other.hear('og_view', ({ view }) => view.players[0].isBot);
    restoreClock();
    await players[0].post(`/tables/${id}/leave`, { abandon: true });
    // The player who left has the stake back and pays no penalty even for `abandon`. The
    // opponent's stake stays in the pot.
    expect(players.map(({ account }) => account.chips)).toEqual([5000, 4000]);
  },
);

test('a player whose connection drops while leaving, and who joins again, pays a penalty only for leaving the next match', async () => {
  await start({ pauseMs: 30 });
  const { players, id, phones } = await playTogether(9000, 9000);
  await leaveCutOff(phones[1], phones[0]);
  // The bot now in the second seat can't stop this: the winner needs one move per round and has
  // the first turn in both.
  await winMatch(phones[0]);
  // The winner returns to the lobby, so others can join the table again.
  await players[0].get(`/tables/${id}`);
  await players[1].post(`/tables/${id}/join`, { games: ['pisti'] });
  for (const player of players) await player.post(`/tables/${id}/ready`, { ready: true });
  await server.connect(players[0], id);
  // The player has to see the second match, because somebody who never saw it wouldn't pay for
  // leaving.
  await (await server.connect(players[1], id)).hear('og_view');
  // The first response was lost, and the phone sends the request again.
  for (let time = 0; time < 2; time += 1) await players[1].post(`/tables/${id}/leave`, { abandon: true });
  // Two stakes of 1000 and a single penalty of 2000 leave 5000. A penalty for the first match, or
  // for the repeated request, would make it less.
  expect(players[1].account.chips).toBe(9000 - 1000 - 1000 - 2000);
});

test("a repeated request gets a response again, but its move isn't made twice", async () => {
  await start();
  const players = [await server.guest(), await server.guest()];
  const id = await sitDown(...players);
  const [one, two] = [await server.connect(players[0], id), await server.connect(players[1], id)];
  await one.hear('og_view');
  // If the second copy were treated as a new move, it would be refused, because the turn has
  // passed on. The test therefore expects `ok: true` in both answers.
  one.say(move(1, 2));
  one.say(move(1, 2));
  await one.hear('og_ack');
  expect(await one.hear('og_ack')).toMatchObject({ rid: 1, ok: true });
  two.say(move(1, 1));
  // Two moves take `turnSeq` from 1 to 3, and the sum of 2 shows that the first one was counted
  // once.
  expect(await one.hear('og_view', ({ view }) => view.turnSeq === 3)).toMatchObject({
    view: { players: [{ sum: 2 }, { sum: 1 }] },
  });
});

test("a player who reconnects gets the same seat, and the old connection can't make moves any more", async () => {
  await start();
  const players = [await server.guest(), await server.guest()];
  const id = await sitDown(...players);
  const [one, two] = [await server.connect(players[0], id), await server.connect(players[1], id)];
  await two.hear('og_view');
  one.drop();
  expect(await two.hear('og_view', ({ view }) => !view.connected[0])).toMatchObject({
    view: { players: [{ connected: false }, {}] },
  });

  const back = await server.connect(players[0], id);
  expect(await back.hear('og_view')).toMatchObject({ view: { mySeat: 0, turn: 0 } });
  const newer = await server.connect(players[0], id);
  await newer.hear('og_view');
  // The replaced connection tries to win the round with a 9. Had that counted, the turn would have
  // stayed with seat 0 and the sum of 3 would never appear.
  back.say(move(1, 9));
  newer.say(move(1, 3));
  expect(await two.hear('og_view', ({ view }) => view.turn === 1)).toMatchObject({
    view: { players: [{ sum: 3 }, {}] },
  });
});

test("the clock plays for an idle player, and marks the seat until they're back", async () => {
  await start({ turnMs: 50 });
  const player = await server.guest();
  const id = await sitDown(player);
  await player.post(`/tables/${id}/bots`);
  const phone = await server.connect(player, id);
  // The digit 0 shows that the move came from `timeoutStep` and not from a bot, which would say 1.
  expect(await phone.hear('og_view', ({ view }) => view.afk[0])).toMatchObject({ events: [{ digit: 0 }] });
  phone.say({ type: 'og_back' });
  await phone.hear('og_view', ({ view }) => !view.afk[0]);
});

test('a move that was made in time counts even if it arrives slightly late', async () => {
  await start({ turnMs: 3000 });
  const { phones } = await playTogether();
  // `playTogether` has already taken the first view, so the phone asks for a fresh one to learn
  // the deadline.
  phones[0].say({ type: 'og_sync' });
  const { view } = await phones[0].hear('og_view');
  // The remaining time is the difference between two times of the service, so the phone's own
  // clock doesn't matter. The extra 100 ms make the move arrive just after the deadline.
  await new Promise((later) => setTimeout(later, view.deadline - view.serverNow + 100));
  phones[0].say(move(1, 5));
  expect(await phones[0].hear('og_ack')).toMatchObject({ ok: true });
});

test('a turn of several moves is finished automatically once its time has run out', async () => {
  await start({ turnMs: 1000, botMs: 10 });
  // The real function is taken out before the spy replaces it, because the replacement calls it.
  const { applyAction } = ENGINE;
  // In this variant, only every second move ends the turn.
  const slow = jest.spyOn(ENGINE, 'applyAction').mockImplementation((state, seat, action) => {
    const step = applyAction(state, seat, action);
    // At an even `seq`, the old state comes back with only `seq` raised, so the turn stays where
    // it is. Beginning at 0, the first move gives 1 and keeps the turn, and the second one goes
    // through normally.
    return step.ok && state.seq % 2 === 0 ? { ...step, state: { ...state, seq: state.seq + 1 } } : step;
  });
  const { phones } = await playTogether();
  // The first view with events shows the clock's first move. The turn is still with seat 0, which
  // is now marked as idle.
  const { view } = await phones[0].hear('og_view', (message) => message.events.length > 0);
  const first = Date.now();
  expect(view).toMatchObject({ turn: 0, turnSeq: 1, afk: [true, false] });
  await phones[0].hear('og_view', (message) => message.view.turnSeq === 2);
  // The turn time is 1000 ms. A second move within 500 ms shows that the idle player wasn't given
  // another full turn to finish.
  expect(Date.now() - first).toBeLessThan(500);
  slow.mockRestore();
});

test.each([
  ['putting it back', true],
  ['letting the clock put it back', false],
])("101: a player can't keep the turn by taking the discarded tile and %s, again and again", async (_how, returns) => {
  // This test runs the real engine of 101, as the test game has no tiles to take and put back.
  await start({ turnMs: 400, onlineEngine: 2 });
  const player = await server.guest();
  const { table } = await player.post('/tables', { stake: 1000, name: 'Bitmez', gameType: 'okey101' });
  await player.post(`/tables/${table.id}/ready`, { ready: true });
  await player.post(`/tables/${table.id}/bots`);
  const phone = await server.connect(player, table.id);
  // The trick needs the player's own turn and a tile on the discard pile, so the bots play on
  // until both are there.
  const { view: mine } = await phone.hear(
    'og_view',
    ({ view }) => view.turn === view.mySeat && view.discard.length > 0,
  );
  // The bots were quick up to here. From now on, their delay is as long as the player's turn.
  server.service.settings.botMs = 400;

  let rid = 0;
  // The number rises with each request, so the service can't dismiss the moves as repetitions.
  const act = (action: object) => phone.say({ type: 'og_action', rid: rid++, action });
  const again = setInterval(() => {
    act({ type: 'draw', from: 'discard' });
    if (returns) act({ type: 'return' });
  }, 20);
  // The turn has to pass within 3000 ms although it lasts only 400 ms, which leaves room for slow
  // machines. `finally` stops the interval even if the wait fails, or it would go on sending
  // during later tests.
  await phone.hear('og_view', ({ view }) => view.turnSeq > mine.turnSeq, 3000).finally(() => clearInterval(again));
});

test("a player can't keep the turn by leaving and returning again and again", async () => {
  await start({ turnMs: 400 });
  const { id, phones } = await playTogether();
  server.service.settings.botMs = 400;
  // At this pace, about eight departures and returns fit into one turn of 400 ms. If each return
  // restarted the clock, the turn would never reach seat 1.
  const again = setInterval(() => {
    phones[0].say({ type: 'og_leave' });
    phones[0].say({ type: 'og_join', tableId: id });
  }, 50);
  await phones[1].hear('og_view', ({ view }) => view.turn === 1, 3000).finally(() => clearInterval(again));
});

test('a player who stays away too long loses the seat, the stake and a penalty, and is told on return', async () => {
  await start({ turnMs: 1000 });
  const { players, id, phones } = await playTogether(5000, 5000);
  const [one, two] = phones;
  // Shorten the limit only once both are connected, or a slow machine could make a player seem absent.
  server.service.settings.awayMs = 150;
  one.drop();
  const view = await two.hear('og_view', (message) => message.view.players[0].isBot);
  expect(view.view.players[0].id).toMatch(/^bot/);
  // The stake of 1000 and a penalty of twice the stake leave 2000 chips.
  expect(players[0].account.chips).toBe(5000 - 1000 - 2000);
  const late = await server.connect(players[0], id);
  expect(await late.hear('og_removed')).toMatchObject({ why: 'away' });
});

describe('a player whose phone never learns that the match has begun', () => {
  /** Starts a match with only the second player's phone connected. */
  const beginWithout = async (settings: Partial<ServiceSettings>) => {
    // The short `gatherMs` makes the match begin without the missing phone instead of waiting for
    // it.
    await start({ gatherMs: 30, pauseMs: 30, ...settings });
    const players = [await server.guest(5000), await server.guest(5000)];
    const id = await sitDown(...players);
    const phone = await server.connect(players[1], id);
    await phone.hear('og_view');
    return { missing: players[0], id, phone, chips: () => players.map(({ account }) => account.chips) };
  };

  test('gets the stake back once a bot takes over, and is told so', async () => {
    const { missing, id, phone, chips } = await beginWithout({ awayMs: 300 });
    const { view } = await phone.hear('og_view', (message) => message.view.players[0].isBot);
    // The missing player has all 5000 chips again, yet the pot still holds 2000. The opponent
    // therefore plays for the full amount against the bot.
    expect([...chips(), view.pot]).toEqual([5000, 4000, 2000]);
    const late = await server.connect(missing, id);
    expect(await late.hear('og_error')).toMatchObject({ calledOff: true });
  });

  test('pays like everybody else after seeing the match on any phone', async () => {
    const { missing, id, phone, chips } = await beginWithout({});
    // No other phone of this player is connected, so even a background phone is let into the
    // match. Seeing one view there is enough to make the player liable for the stake and the
    // penalty.
    const other = await server.connect(missing, id, { aside: true });
    await other.hear('og_view');
    server.service.settings.awayMs = 100;
    other.drop();
    await phone.hear('og_view', ({ view }) => view.players[0].isBot);
    expect(chips()).toEqual([2000, 4000]);
  });

  test('wins nothing if only the clock has played for them', async () => {
    // A 9 lets the clock win both rounds for seat 0, whose player has never seen the match. It
    // ends as a draw, and both players have their stakes back.
    const wins = jest.spyOn(ENGINE, 'timeoutStep').mockReturnValue({ type: 'say', digit: 9 });
    const { phone, chips } = await beginWithout({ turnMs: 50 });
    await phone.hear('og_end', ({ outcome }) => outcome === 'draw');
    wins.mockRestore();
    expect(chips()).toEqual([5000, 5000]);
  });

  test.each([0, 300])(
    'gives up the seat at no cost if only bots are waiting, %d ms after the match began',
    async (ms) => {
      await start({ gatherMs: 100 });
      const player = await server.guest(5000);
      const id = await sitDown(player);
      await player.post(`/tables/${id}/bots`);
      // `play` is set when the countdown ends, and the service then waits up to 100 ms for phones.
      // A delay of 0 ms falls into that wait, and one of 300 ms comes after it.
      while (!server.service.state.tables.get(id)!.play) await new Promise((done) => setTimeout(done, 5));
      await new Promise((done) => setTimeout(done, ms));
      expect(await player.post(`/tables/${id}/leave`, { abandon: true })).toMatchObject({ chips: 5000 });
    },
  );

  test('finds the match at its beginning if nobody else plays', async () => {
    await start({ gatherMs: 10, turnMs: 20 });
    const player = await server.guest(5000);
    const id = await sitDown(player);
    await player.post(`/tables/${id}/bots`);
    // This is time for fifteen turns of 20 ms. The match must still be at its first turn, with
    // nobody marked as idle.
    await new Promise((done) => setTimeout(done, 300));
    const phone = await server.connect(player, id);
    expect(await phone.hear('og_view')).toMatchObject({ view: { round: 1, turnSeq: 1, afk: [false, false] } });
  });
});

test('an absent player loses the seat only if somebody has waited for them, or if nobody returns for a long time', async () => {
  await start({ turnMs: 1000 });
  const { players, id, phones } = await playTogether(5000, 5000);
  const chips = () => players.map(({ account }) => account.chips);
  // `Object.assign` returns the service's own settings object, so the later change to
  // `settings.awayMs` takes effect there as well.
  const settings = Object.assign(server.service.settings, { awayMs: 300 });
  // Both lose their connection, as friends with the same router do.
  for (const phone of phones) phone.drop();
  // Both have been away for more than twice the limit, but nobody was waiting, so they have paid
  // only their stakes.
  await new Promise((done) => setTimeout(done, 750));
  expect(chips()).toEqual([4000, 4000]);

  const returned = Date.now();
  const phone = await server.connect(players[0], id);
  await phone.hear('og_view', ({ view }) => view.players[1].isBot);
  // The absent player's time counts from the other player's return. If it counted from the lost
  // connection, the bot would be there at once.
  expect(Date.now() - returned).toBeGreaterThanOrEqual(settings.awayMs);
  expect(chips()).toEqual([4000, 2000]);

  settings.awayMs = 20;
  phone.drop();
  // This is five times the normal limit. With nobody left but a bot, a longer limit applies, and
  // the seat is safe for now.
  await new Promise((done) => setTimeout(done, 100));
  expect(chips()).toEqual([4000, 2000]);
  // Once the longer limit has passed, the table disappears, and the last player pays the penalty
  // too: 4000 - 2000 = 2000.
  while (server.service.state.tables.has(id)) await new Promise((done) => setTimeout(done, 20));
  expect(chips()).toEqual([2000, 2000]);
});

test("an absent player loses the seat even if the waiting player's connection keeps dropping", async () => {
  await start();
  const { players, id, phones } = await playTogether();
  server.service.settings.awayMs = 2000;
  phones[1].drop();
  const isBotThere = () => server.service.state.tables.get(id)!.seats.some(({ bot }) => bot);
  let [phone] = phones;
  // Twelve breaks of 500 ms make at least six seconds, three times the limit of two seconds. If
  // each reconnection restarted the absent player's time, the bot would never come.
  for (let breaks = 0; breaks < 12 && !isBotThere(); breaks += 1) {
    await new Promise((done) => setTimeout(done, 500));
    phone.drop();
    phone = await server.connect(players[0], id);
    await phone.hear('og_view');
  }
  expect(isBotThere()).toBe(true);
});

/** Starts a match between players with these numbers of chips. Without arguments, two players have the usual number. */
async function playTogether(...chips: number[]) {
  const players = await Promise.all((chips.length > 0 ? chips : [undefined, undefined]).map(server.guest));
  const id = await sitDown(...players);
  const phones = [];
  // All phones connect before any of them waits for a view. Waiting inside this loop would hold up
  // the first phone, since the match waits for the others.
  for (const player of players) phones.push(await server.connect(player, id));
  for (const phone of phones) await phone.hear('og_view');
  return { players, id, phones };
}

type Phone = Awaited<ReturnType<typeof playTogether>>['phones'][0];

/** Lets the first player win both rounds. The second round begins automatically. */
async function winMatch(winner: Phone) {
  // This needs a new match in which the winner sits in seat 0, and a short `pauseMs`, because
  // nobody sends `og_next`.
  winner.say(move(1, 9));
  await winner.hear('og_view', ({ view }) => view.round === 2);
  winner.say(move(2, 9));
  await winner.hear('og_result');
}

test.each([
  ['in full', 5000, [6500, 3500]],
  ['as far as their chips go', 1200, [6200, 0]],
])('the loser pays what a game owes the winner beyond the pot, %s', async (_how, loser, chips) => {
  await start({ pauseMs: 30 });
  const { players, phones } = await playTogether(5000, loser);
  const { matchOutcome } = ENGINE;
  const owing = jest.spyOn(ENGINE, 'matchOutcome').mockImplementation((state) => {
    // An unfinished match has no outcome, and that `null` has to be passed on. At the end, the
    // winner is owed 500 beyond the pot.
    return matchOutcome(state)?.map((one) => ({ ...one, extra: one.outcome === 'win' ? 500 : -500 })) ?? null;
  });
  await winMatch(phones[0]);
  owing.mockRestore();
  // In full, the winner gets 4000 + 2000 + 500 = 6500. A loser with 1200 chips has 200 left after
  // the stake, so only 200 change hands: 6200 and 0.
  expect(players.map(({ account }) => account.chips)).toEqual(chips);
});

test('a player who missed the end gets the result later, even if they no longer have the seat', async () => {
  await start({ pauseMs: 30 });
  const { players, id, phones } = await playTogether(5000, 5000);
  phones[1].drop();
  await winMatch(phones[0]);
  for (const isSeated of [true, false]) {
    // In the second pass, both players give up their seats first. The match is over, so leaving
    // costs nothing, and the result still names seat 1 and 4000 chips.
    if (!isSeated) for (const player of players) await player.post(`/tables/${id}/leave`, { abandon: false });
    const late = await server.connect(players[1], id);
    expect(await late.hear('og_view')).toMatchObject({ view: { mySeat: 1, matchOver: true } });
    expect(await late.hear('og_end')).toMatchObject({ outcome: 'lose' });
    expect(await late.hear('og_result')).toMatchObject({ chips: 4000, table: { payout: 0 } });
  }
});

test.each([
  ["doesn't get the end of a match after the player has closed the table on another phone", 'close', 'og_error'],
  ['gets the end of a match if the app was killed on the phone that showed it', 'drop', 'og_end'],
] as const)('a background phone %s', async (_what, end, heard) => {
  await start({ pauseMs: 30 });
  const { players, id, phones } = await playTogether(5000, 5000);
  await winMatch(phones[0]);
  // `close` stands for a player who closes the table, and `drop` for a connection that breaks off.
  // Only after the first does the service consider the end as seen.
  phones[0][end]();
  await new Promise((resolve) => setTimeout(resolve, 100));
  const other = await server.connect(players[0], id, { aside: true });
  await other.hear(heard);
  // In both cases, a phone that opens the table in the foreground gets the end of the match.
  const back = await server.connect(players[0], id);
  await back.hear('og_end');
});

test("cancelling a rematch doesn't send the end of the last match again", async () => {
  await start({ pauseMs: 30 });
  const { players, id, phones } = await playTogether(5000, 5000);
  await winMatch(phones[0]);
  // The countdown is made so long that the rematch can't begin before it's cancelled.
  server.service.settings.countdownMs = 60_000;
  for (const player of players) await player.post(`/tables/${id}/ready`, { ready: true });
  const early = await server.connect(players[0], id);
  await early.hear('og_wait');
  await players[1].post(`/tables/${id}/ready`, { ready: false });
  expect(await early.hear('og_error')).toMatchObject({ reason: expect.stringContaining('başlamadı') });
  // This phone connects after the cancellation, whereas the other one was already waiting. Neither
  // may get the old result in place of the message that the match didn't begin.
  const late = await server.connect(players[0], id);
  await late.hear('og_error');
  // Both phones have heard their `og_error` by now, so the complete lists of what they heard can
  // be searched.
  expect([early, late].flatMap(({ heard }) => heard.filter(({ type }) => type === 'og_end'))).toEqual([]);
});

test('a player who lost the seat and joins again plays in the next match', async () => {
  await start({ pauseMs: 30 });
  const { players, id, phones } = await playTogether(9000, 9000);
  server.service.settings.awayMs = 200;
  phones[1].drop();
  await phones[0].hear('og_view', ({ view }) => view.players[1].isBot);
  await winMatch(phones[0]);
  expect(players[1].account.chips).toBe(9000 - 1000 - 2000);
  // The limit goes back up, so that the player can't lose the seat again while the next match is
  // being set up.
  server.service.settings.awayMs = 120_000;
  // The winner returns to the lobby, so others can join the table again.
  await players[0].get(`/tables/${id}`);
  await players[1].post(`/tables/${id}/join`, { games: ['pisti'] });
  for (const player of players) await player.post(`/tables/${id}/ready`, { ready: true });
  await server.connect(players[0], id);
  const back = await server.connect(players[1], id);
  expect(await back.hear('og_view')).toMatchObject({ view: { round: 1, mySeat: 1 } });
  // The notice about the lost seat belongs to the previous match and mustn't reach a player who
  // has joined again.
  expect(back.heard.some(({ type }) => type === 'og_removed')).toBe(false);
});

test('a match that is open in two windows continues in the newer one, and the other is told', async () => {
  await start();
  const { players, id, phones } = await playTogether();
  const newer = await server.connect(players[0], id);
  expect(await phones[0].hear('og_removed')).toMatchObject({ why: 'elsewhere' });
  await newer.hear('og_view');
  newer.say(move(1, 1));
  expect(await newer.hear('og_ack')).toMatchObject({ ok: true });
});

test('a background window leaves the match to the visible one, and joins it if there is no other', async () => {
  await start();
  const { players, id, phones } = await playTogether();
  const hidden = await server.connect(players[0], id, { aside: true });
  // The visible window was there first and keeps the match. Without `aside`, the newer window
  // would have taken over.
  expect(await hidden.hear('og_removed')).toMatchObject({ why: 'elsewhere' });
  phones[0].say(move(1, 1));
  expect(await phones[0].hear('og_ack')).toMatchObject({ ok: true });
  // With the visible window closed, the same player's background window is let in.
  phones[1].close();
  await phones[0].hear('og_view', ({ view }) => !view.connected[1]);
  await (await server.connect(players[1], id, { aside: true })).hear('og_view');
});

test("a player's other phones are told when the seat is given up, even if they were offline", async () => {
  await start();
  const { players, id, phones } = await playTogether();
  await players[0].post(`/tables/${id}/leave`, { abandon: true });
  const late = await server.connect(players[0], id);
  // One phone was connected when the seat was given up, and the other connects afterwards. Both
  // have to hear the same reason.
  for (const phone of [phones[0], late]) expect(await phone.hear('og_removed')).toMatchObject({ why: 'left' });
});

test('a player who left on an offline phone and continued on another one stays when the old request arrives', async () => {
  await start();
  // Two devices are signed in to the same account, so chips and seat are shared between them.
  const [tablet, phone, friend] = [
    await server.member('elif', 5000),
    await server.member('elif'),
    await server.guest(5000),
  ];
  const id = await sitDown(tablet, friend);
  // The late request names the match it was meant for by this number.
  const { playId } = (await phone.get(`/tables/${id}`)).table;
  const [connection] = [await server.connect(phone, id), await server.connect(friend, id)];
  await connection.hear('og_view');
  const leftAt = Date.now();
  await new Promise((done) => setTimeout(done, 50));
  // This move is made after `leftAt`, and it's what shows that the player went on playing after
  // leaving on the tablet.
  connection.say(move(1, 1));
  await connection.hear('og_ack');
  // The phone's connection drops briefly. When it's back, the phone reports that it opened the table a minute ago.
  connection.drop();
  // Going by its report, this phone opened the table before the player left. The service must not
  // let that outweigh the later move.
  await (await server.connect(phone, id, { agoMs: 60_000 })).hear('og_view');
  // The request says how long ago the player left. It's older than the move on the other phone, so
  // it's ignored and only the stake of 1000 is gone.
  await tablet.post(`/tables/${id}/leave`, { abandon: true, playId, agoMs: Date.now() - leftAt });
  expect(tablet.account.chips).toBe(4000);
});

test('a connection that joins another table leaves the previous one', async () => {
  await start();
  const { phones } = await playTogether();
  // There's no table with this id. The connection has to leave its old table even so.
  phones[0].say({ type: 'og_join', tableId: 'elsewhere' });
  await phones[1].hear('og_view', ({ view }) => !view.connected[0]);
});

test('a match that the game refuses to begin costs nobody anything', async () => {
  await start();
  const refusing = jest.spyOn(ENGINE, 'newMatch').mockImplementation(() => {
    throw new Error('İki kişiyle oynanmaz');
  });
  const player = await server.guest(5000);
  const id = await sitDown(player);
  await player.post(`/tables/${id}/bots`);
  const phone = await server.connect(player, id);
  // The message of the engine's exception reaches the phone as the reason.
  expect(await phone.hear('og_error')).toMatchObject({ reason: 'İki kişiyle oynanmaz' });
  refusing.mockRestore();
  expect(player.account.chips).toBe(5000);
  // The player is no longer marked as ready, so the table doesn't run into the same failure again
  // by itself.
  expect((await player.get(`/tables/${id}`)).table).toMatchObject({ status: 'waiting', players: [{ ready: false }] });
});

/** Makes an engine's function throw, but only in this player's match. Returns a function that restores it. */
function breakMatchOf({ id }: TestPlayer, method: 'botStep' | 'viewFor' | 'matchOutcome') {
  const original = ENGINE[method] as (state: Count, ...rest: unknown[]) => never;
  // Failures are expected here, so they are kept out of the test output. The spy also records that
  // the service reported them.
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const breaking = jest.spyOn(ENGINE, method).mockImplementation((state: Count, ...rest: unknown[]) => {
    // Both matches use the same engine object, so the broken one is picked out by the id of a
    // player in it.
    if (state.players.some((player) => player.id === id)) throw new Error('No such tile');
    return original(state, ...rest);
  });
  // Call this only after the match has failed, because it also checks that an error was logged.
  return () => {
    expect(consoleError).toHaveBeenCalled();
    for (const mock of [breaking, consoleError]) mock.mockRestore();
  };
}

test.each([
  ['when a bot moves', 'botStep'],
  ['at the first deal', 'viewFor'],
] as const)('a match that fails %s is called off without a charge, and other matches continue', async (_when, part) => {
  await start({ turnMs: 500 });
  // This match runs alongside the broken one, and nobody makes a move in it. The clock has to keep
  // it going.
  const { phones: others } = await playTogether();
  const player = await server.guest(5000);
  const repair = breakMatchOf(player, part);
  const id = await sitDown(player);
  await player.post(`/tables/${id}/bots`);
  const phone = await server.connect(player, id);
  expect(await phone.hear('og_error')).toMatchObject({ calledOff: true });
  repair();
  expect(player.account.chips).toBe(5000);
  expect((await player.get(`/tables/${id}`)).table).toMatchObject({ status: 'waiting' });
  // `turnSeq` above 2 takes at least two moves by the clock, so the other match is still alive.
  await others[0].hear('og_view', ({ view }) => view.turnSeq > 2);
});

test.each<[string, 'viewFor' | 'matchOutcome', (phone: Phone) => void, chips: number[]]>([
  ['a connection drops', 'viewFor', (phone) => phone.drop(), [5000, 5000]],
  ['an absent player loses the seat', 'matchOutcome', (phone) => phone.drop(), [5000, 2000]],
  ['a player has left', 'matchOutcome', (phone) => phone.say({ type: 'og_leave' }), [5000, 4000]],
])('a match that fails when %s is called off for the players who stay', async (_when, part, goAway, chips) => {
  await start();
  const { players, phones } = await playTogether(5000, 5000);
  // The short limit serves the case of the absent player, and the hurried clock below serves the
  // one who leaves.
  server.service.settings.awayMs = 150;
  const repair = breakMatchOf(players[0], part);
  const restoreClock = hurryLeaves();
  goAway(phones[1]);
  expect(await phones[0].hear('og_error')).toMatchObject({ calledOff: true });
  restoreClock();
  repair();
  // The player who stays gets the stake back. The other one gets it too after a mere
  // disconnection, but pays 3000 for a lost seat and 1000 after leaving without a later request.
  expect(players.map(({ account }) => account.chips)).toEqual(chips);
});

describe('a service that was stopped during a match', () => {
  // Each match gets its own folder in here, so no service loads the state of another test.
  const folder = mkdtempSync(join(tmpdir(), 'host-'));
  afterAll(() => rmSync(folder, { recursive: true }));

  async function stopInMatch(settingsAfterwards: Partial<ServiceSettings>, seats = 2) {
    const dataFile = join(mkdtempSync(join(folder, 'match-')), 'state.json');
    await start({ dataFile });
    const match = await playTogether(...Array<number>(seats).fill(5000));
    match.phones[0].say(move(1, 4));
    // The move must be confirmed before the service stops. The tests afterwards count on seat 0
    // having 4 and on seat 1 having the turn.
    await match.phones[0].hear('og_ack');
    const stopAgain = async (settings: Partial<ServiceSettings>) => {
      // The old service is closed first, so that two of them don't work on the same file.
      await server.close();
      await start({ dataFile, ...settings });
    };
    await stopAgain(settingsAfterwards);
    // The accounts are looked up in the current service by id. The objects that the players were
    // created with belong to the stopped one.
    const chips = () => match.players.map(({ id }) => server.service.state.accounts.get(id)!.chips);
    const calledOff = async () => {
      while (server.service.state.tables.get(match.id)?.play) await new Promise((done) => setTimeout(done, 20));
    };
    return { ...match, stopAgain, chips, calledOff };
  }

  /** Waits for the player's turn in both rounds and wins them. */
  async function winOnReturn(phone: Phone) {
    for (const round of [1, 2]) {
      // After the restart it's seat 1's turn, so the player has to wait for a bot or the clock to
      // pass it on. With the 4 from before the stop, a 9 makes 13 and wins.
      await phone.hear('og_view', ({ view }) => view.round === round && view.turn === 0 && view.phase === 'playing');
      phone.say(move(round, 9));
    }
    return phone.hear('og_result');
  }

  test.each<[string, Partial<ServiceSettings>]>([
    ['during the countdown', { countdownMs: 200 }],
    ['while the phones connect', { gatherMs: 200 }],
  ])('begins no match without its players, and charges nothing, if it was stopped %s', async (_when, settings) => {
    const dataFile = join(mkdtempSync(join(folder, 'match-')), 'state.json');
    await start({ dataFile, ...settings });
    const players = [await server.guest(5000), await server.guest(5000)];
    await sitDown(...players);
    // After 50 ms, the first case is still in its countdown of 200 ms. In the second, the
    // countdown of 20 ms is over and the service is waiting for phones.
    await new Promise((done) => setTimeout(done, 50));
    await server.close();
    // The time that was left runs out while the service is down, so a match would be due at once
    // on restart.
    await new Promise((done) => setTimeout(done, 200));
    await start({ dataFile, gatherMs: 10, awayMs: 100 });
    await new Promise((done) => setTimeout(done, 400));
    expect(players.map((player) => server.service.state.accounts.get(player.id)!.chips)).toEqual([5000, 5000]);
  });

  test('continues the match where it stopped, however long nobody was there', async () => {
    const { players, id } = await stopInMatch({ turnMs: 60 });
    // More than three turns of 60 ms pass with nobody there. The clock must not have used them, so
    // the state is the same as before the stop.
    await new Promise((done) => setTimeout(done, 200));
    const phone = await server.connect(players[1], id);
    expect(await phone.hear('og_view')).toMatchObject({
      view: { turn: 1, turnSeq: 2, players: [{ sum: 4 }, { sum: 0 }] },
    });
  });

  test('returns the stakes if nobody comes back', async () => {
    const { players, id, chips, calledOff } = await stopInMatch({ awayMs: 10 });
    await calledOff();
    expect(chips()).toEqual([5000, 5000]);
    const late = await server.connect(players[1], id);
    expect(await late.hear('og_error')).toMatchObject({ calledOff: true });
  });

  test.each([
    ['keeps the table if one of its players was there in the last two days', [49, 47], true],
    ['closes the table and returns the stakes if nobody was there for two days', [49, 49], false],
  ])('%s', async (_how, hours, waits) => {
    const { players, id, chips, stopAgain } = await stopInMatch({});
    for (const [seat, player] of players.entries()) {
      // Two days are 48 hours, so 49 lies just beyond the limit and 47 just within it. One recent
      // player is enough to keep the table.
      server.service.state.accounts.get(player.id)!.seenAt -= hours[seat] * 3_600_000;
    }
    // The accounts were edited behind the service's back, so it has to be told that there is
    // something to save before it stops.
    server.service.changed();
    await stopAgain({});
    expect(server.service.state.tables.has(id)).toBe(waits);
    // A table that is kept still holds the stakes, which is why both players are at 4000.
    expect(chips()).toEqual(waits ? [4000, 4000] : [5000, 5000]);
  });

  // The house pays the stakes for bots and gets what they win. Without bots, the total number of chips stays the same.
  test.each<[string, awayMs: number, back: number[], chips: number[]]>([
    ['an opponent, for whom a bot takes over', 1000, [0], [6000, 5000]],
    ['an opponent, if the match ends before a bot takes over', 120_000, [0], [5000, 5000]],
    ['a partner and an opponent, for whom bots take over', 1000, [0, 3], [6000, 5000, 5000, 4000]],
    ['one of two opponents, if the match ends before a bot takes over', 120_000, [0, 2, 3], [5500, 5000, 5500, 4000]],
    ['both opponents, if the match ends before bots take over', 120_000, [0, 2], [5000, 5000, 5000, 5000]],
  ])("charges nothing to players who don't return: %s", async (_how, awayMs, back, chipsAfter) => {
    const match = await stopInMatch({ turnMs: 300, pauseMs: 30 }, chipsAfter.length);
    // Set the limit only now, so that it can't run out before the first player returns.
    server.service.settings.awayMs = awayMs;
    const phones = [];
    for (const seat of back) phones.push(await server.connect(match.players[seat], match.id));
    const missing = match.players.findIndex((_, seat) => !back.includes(seat));
    // With the high limit no bot comes during the match, so waiting for one would never end.
    if (awayMs < 120_000) await phones[0].hear('og_view', ({ view }) => view.players[missing].isBot);
    await winOnReturn(phones[0]);
    // With a bot in the seat, the pot stays whole: 4000 + 2000 = 6000. Without one, the missing
    // stake leaves the pot: one of four missing leaves 3000, so the two winners get 1500 each and
    // have 5500.
    expect(match.chips()).toEqual(chipsAfter);
    const late = await server.connect(match.players[missing], match.id);
    expect(await late.hear('og_error')).toMatchObject({ reason: expect.stringContaining('iade edildi') });
  });

  test("charges nothing for giving up a seat to which the player hasn't returned since", async () => {
    const { players, id, chips } = await stopInMatch({});
    const phone = await server.connect(players[0], id);
    await phone.hear('og_view');
    // The request goes to the current service with the player's token, since the players were
    // created on the one that has stopped.
    const leave = ({ token }: TestPlayer) => server.send('POST', `/tables/${id}/leave`, { abandon: true }, token);
    await leave(players[1]);
    // The second player hasn't returned since the stop, so giving up the seat brings the stake
    // back. The first one has seen the match again and pays the usual 2000 below.
    expect(chips()).toEqual([4000, 5000]);
    await leave(players[0]);
    expect(chips()).toEqual([2000, 5000]);
  });

  test("returns each stake once, however often it's stopped", async () => {
    const { players, id, chips, stopAgain, calledOff } = await stopInMatch({}, 4);
    server.service.settings.awayMs = 100;
    const phone = await server.connect(players[0], id);
    // Three seats go to bots, and their players are refunded while the match goes on for the first
    // player.
    await phone.hear('og_view', ({ view }) => [1, 2, 3].every((seat) => view.players[seat].isBot));
    expect(chips()).toEqual([4000, 5000, 5000, 5000]);
    await stopAgain({ awayMs: 10 });
    await calledOff();
    // Only the first player's stake was still open at the second stop. If the others were refunded
    // again, they would have 6000.
    expect(chips()).toEqual([5000, 5000, 5000, 5000]);
  });
});
