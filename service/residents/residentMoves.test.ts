/*
 * Tests how residents behave in matches, in three ways. Most tests open a real service, seat
 * people beside residents, write the situation they need straight into the live match state and
 * then wait for messages or for a change in the state. Others skip the service and sample or
 * simulate moves with the rules alone, which allows a hundred matches per test. One runs the
 * residents' loop on fake timers against a stubbed host. Tests about restarts close the service
 * and open another on the same data file. Errors logged on the way fail the test afterwards.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { lowerTr } from '../../src/core/turkish';
import type { CasusMatch } from '../../src/games/casus/rules/match';
import { type CasusView, legalFromView as casusLegal } from '../../src/games/casus/rules/view';
import { type CizMatch, isStroke } from '../../src/games/ciz/rules/match';
import { newMatch } from '../../src/games/ciz/rules/steps';
import { EASY_WORDS, HARD_WORDS } from '../../src/games/ciz/rules/words';
import { type GeceState, newGeceMatch } from '../../src/games/gece/rules/match';
import type { GeceRole } from '../../src/games/gece/rules/roles';
import { seededRng } from '../../src/games/random';
import type { GameHost } from '../gameHost';
import { freshState, type Table } from '../state';
import { StateFile } from '../stateFile';
import { TableChats } from '../tableChat';
import { installFakeIntervals, openTestService, type TestService } from '../testing';
import { RESIDENT_DRAWABLE_WORDS, residentStrokes } from './ciz/drawings';
import { RecentLines } from './recentLines';
import { startResidentMoves } from './residentMoves';
import { type ScriptedPlayer, sampleResidentMoves, simulateMatch } from './simulateMatch';
import { CONFESSIONS } from './simulation/lines';

/**
 * Shared by the helpers and tests, and replaced when a test opens a second service. Code that has
 * to work before and after a restart therefore reads this variable anew instead of keeping the
 * service it first saw.
 */
let server: TestService;
/** The service logs errors in the residents' code and goes on, so each test checks that nothing was logged. */
const consoleError = jest.spyOn(console, 'error');
// Closing comes first, so that errors logged while the service shuts down count too. `splice(0)`
// empties the recorded calls as it reads them; otherwise one logged error would also fail the
// tests that follow. The service may already have been closed by withDataFile, so closing it again
// has to be harmless.
afterEach(async () => {
  await server?.close();
  expect(consoleError.mock.calls.splice(0)).toEqual([]);
});

const EVENING = { residents: 40, pace: 60, countdownMs: 20, pauseMs: 20 };

/** Seats two people at a new table, and waits until residents have taken the other seats and the match has begun. */
async function startMatch(gameType: string, players: number, dataFile = '') {
  server = await openTestService({ ...EVENING, dataFile });
  const [ada, can] = [await server.member('ada'), await server.member('can')];
  const tableSettings = { stake: 1000, name: 'Köy', gameType, options: { players } };
  const { table } = await ada.post('/tables', tableSettings);
  await can.post(`/tables/${table.id}/join`, { games: [gameType] });
  for (const player of [ada, can]) await player.post(`/tables/${table.id}/ready`, { ready: true });
  // This is the service's own table object, not a copy from a response. That is why tests can set
  // up a situation by assigning to `here.match!.state`, and why they see residents' chat lines
  // appear in `here.chat`. After a restart it still belongs to the old service, and the table has
  // to be looked up again by its id.
  const here = server.service.state.tables.get(table.id)!;
  for (let waits = 0; !here.play && waits < 400; waits++) await new Promise((done) => setTimeout(done, 25));
  const [phone, other] = [await server.connect(ada, table.id), await server.connect(can, table.id)];
  await phone.hear('og_view');
  await other.hear('og_view');
  return { ada, can, table, here, phone };
}

/**
 * Starts a match of Casus Kim in which a resident is the spy. The players are voting, and everybody else has already
 * voted for the spy.
 */
async function startVote(dataFile = '') {
  const started = await startMatch('casus', 4, dataFile);
  const { ada, can, here } = started;
  const { state: record, playerIds } = here.match!;
  const state = record as unknown as CasusMatch;
  // Two of the four seats belong to Ada and Can, so the first seat that is neither of theirs is a
  // resident's. Seats are indexes into both `playerIds` and `state.players`.
  const spy = playerIds.findIndex((id) => id !== ada.id && id !== can.id);
  const players = state.players.map((player, seat) => ({
    ...player,
    role: seat === spy ? 'spy' : 'agent',
    vote: seat === spy ? null : spy,
  }));
  // The vote runs for another 30 seconds, while the test waits no more than 10 for the match to
  // end. An end within that time therefore comes from the spy's own vote, the only one left open,
  // and not from the clock.
  Object.assign(state, { players, phase: 'vote', questionsEnd: Date.now() + 60_000, deadline: Date.now() + 30_000 });
  return { ...started, spy };
}

test('a resident who is the spy votes, guesses a place when they are caught, and talks about it after the match', async () => {
  const { phone, spy, here } = await startVote();
  const { view } = await phone.hear('og_view', (message) => message.view.matchOver, 10_000);
  expect(view.result.guesses).toMatchObject([{ seat: spy }]);
  const lines = Object.values(CONFESSIONS.spy!).flatMap((some) => some!.map(lowerTr));
  const confesses = () => here.chat.some(({ text }) => lines.includes(lowerTr(text)));
  for (let waits = 0; !confesses() && waits < 200; waits++) await new Promise((done) => setTimeout(done, 25));
  expect(confesses()).toBe(true);
});

/**
 * The index is the seat: vampires in 0 and 1, the seer in 2, the doctor in 3 and villagers in 4 to
 * 6. The cases below expect seats from this list.
 */
const VILLAGE: GeceRole[] = ['vampire', 'vampire', 'seer', 'doctor', 'villager', 'villager', 'villager'];
const checkedCard = (seat: number) => ({ round: 1, seat, role: VILLAGE[seat] });

// A case holds its name, the resident's seat, what differs from a new match, and the exact set of
// seats they may choose. With cards 4 and 1 checked, the seer in seat 2 votes for 1 alone, as that
// is a vampire; with only 4 checked, 4 and their own seat drop out, which leaves 0, 1, 3, 5 and 6.
// The doctor loses just seat 6, whom they protected last, and keeps their own seat 3.
test.each<[string, number, Partial<GeceState>, number[]]>([
  ['a vampire never votes for a fellow vampire', 0, { phase: 'vote' }, [2, 3, 4, 5, 6]],
  [
    'a seer votes for the vampire they have found',
    2,
    { phase: 'vote', seerLog: [checkedCard(4), checkedCard(1)] },
    [1],
  ],
  [
    'a seer who has found no vampire spares the players they have checked',
    2,
    { phase: 'vote', seerLog: [checkedCard(4)] },
    [0, 1, 3, 5, 6],
  ],
  ['a seer checks nobody twice', 2, { phase: 'night', seerLog: [checkedCard(4), checkedCard(1)] }, [0, 3, 5, 6]],
  [
    'a doctor may protect themselves, but nobody twice in a row',
    3,
    { phase: 'night', lastProtect: 6 },
    [0, 1, 2, 3, 4, 5],
  ],
])('in Gece Köyü, %s', (_what, seat, changes, likely) => {
  const seats = VILLAGE.map((_, i) => ({
    id: `p${i}`,
    name: '',
    avatarUrl: null,
    isBot: false,
    level: 1,
    isVip: false,
  }));
  const match = newGeceMatch({ seats, options: {}, tableId: 't', tableName: '', stake: 0 }, Math.random, 0);
  const players = match.players.map((player, i) => ({ ...player, role: VILLAGE[i] }));
  // `changes` is spread last so that it wins over the new match. A move without an action would
  // add undefined to the set and fail the comparison, as would a permitted seat that never comes
  // up in the sample. The plain sort compares as text, which is right for seats of one digit.
  const chosen = sampleResidentMoves('gece', { ...match, players, ...changes }, seat).map(({ action }) => action?.seat);
  expect([...new Set(chosen)].sort()).toEqual(likely);
});

/** Runs `act` with a data file that a second service can continue from. */
async function withDataFile(act: (dataFile: string) => Promise<void>) {
  const folder = mkdtempSync(join(tmpdir(), 'residents-'));
  // `server` is read only when `act` has ended, so this closes the service opened last. It has to
  // be closed before its folder is removed, since it still uses the data file there.
  await act(join(folder, 'state.json')).finally(() => server.close());
  rmSync(folder, { recursive: true });
}

/**
 * Polls for up to 400 times 25 ms, about ten seconds, and then fails through the assertion rather
 * than leaving the test hanging.
 */
async function until(condition: () => boolean) {
  for (let waits = 0; !condition() && waits < 400; waits++) await new Promise((done) => setTimeout(done, 25));
  expect(condition()).toBe(true);
}

test('residents join a table that has changed its game, even if an older service has saved a match of the last game', () =>
  withDataFile(async (dataFile) => {
    const { ada, here, phone } = await startVote(dataFile);
    await phone.hear('og_result', () => true, 10_000);
    const { match } = here;
    here.seats = here.seats.filter(({ playerId }) => playerId === ada.id);
    const wishes = { stake: 1000, name: 'Köy', gameType: 'ciz', options: {} };
    expect(await ada.post(`/tables/${here.id}/settings`, wishes)).toMatchObject({ changed: true });
    await ada.get(`/tables/${here.id}`);
    // Looks the table up through `server` each time, so the same function counts seats in the
    // second service too.
    const countPlayers = () => server.service.state.tables.get(here.id)!.seats.length;
    await until(() => countPlayers() > 1);
    // Joining alone proves little: this gives the residents time to act at the table, and an error
    // of theirs would be logged and caught after the test.
    await new Promise((done) => setTimeout(done, 500));
    await server.close();
    // The first service is closed by now, so nothing else writes the file. The finished Casus Kim
    // match goes back onto a table that already plays another game, and Ada is left alone at it,
    // so that a second seat taken later can only be a new arrival. The store has to be closed
    // before the next service opens the file.
    const store = new StateFile(dataFile, freshState);
    const seats = here.seats.filter(({ playerId }) => playerId === ada.id);
    Object.assign(store.state.tables.get(here.id)!, { match, seats });
    store.changed();
    await store.close();
    server = await openTestService({ ...EVENING, dataFile });
    await until(() => countPlayers() > 1);
    await new Promise((done) => setTimeout(done, 500));
  }));

test('residents stop talking when the last person leaves in mid-match, and a person who joins then can chat and play', async () => {
  const { ada, can, here } = await startMatch('casus', 6);
  const asker = here.match!.playerIds.findIndex((id) => server.service.state.accounts.get(id)!.resident);
  const deadline = Date.now() + 60_000;
  // Makes it a resident's turn to ask, with a minute left. They would have every reason to speak,
  // so the silence measured below comes from the people having left.
  Object.assign(here.match!.state, { phase: 'questions', asker, target: null, questionsEnd: deadline, deadline });
  for (const player of [can, ada]) await player.post(`/tables/${here.id}/leave`, { abandon: true });
  // Leaves time for what residents already wanted to say.
  await new Promise((done) => setTimeout(done, 200));
  const { length } = here.chat;
  await new Promise((done) => setTimeout(done, 500));
  expect(here.chat.slice(length)).toEqual([]);

  const ece = await server.member('ece');
  expect(await ece.post(`/tables/${here.id}/join`, { games: ['casus'] })).toMatchObject({ status: 200 });
  expect(await ece.post(`/tables/${here.id}/chat`, { text: 'Selam' })).toMatchObject({ status: 200 });
  await ece.post(`/tables/${here.id}/ready`, { ready: true });
  await until(() => here.play !== null);
  await (await server.connect(ece, here.id)).hear('og_view');
});

test('residents fill a voice table and play with two people, and dead players can neither speak nor write until the end', async () => {
  const { ada, can, table, here, phone } = await startMatch('gece', 6);

  const write = async () => (await ada.post(`/tables/${table.id}/chat`, { text: 'Vampir Mert!' })).status;
  const voice = await ada.post(`/tables/${table.id}/voice`);
  const sendHeartbeat = () => ada.post(`/tables/${table.id}/voice/beat`, { session: voice.session.id, mic: true });
  const speakers = async () => (await can.get(`/tables/${table.id}/voice/status`)).speakers;
  const speakingState = { type: 'state', state: { talks: true } };
  const microphone = await server.talk(voice.agora.token);
  const listener = await server.talk((await can.post(`/tables/${table.id}/voice`, { listen: true })).agora.token);
  // Waits until the listener has entered, because those who enter later get the state in another way.
  await listener.hear('entered');
  microphone.say(speakingState);
  await listener.hear('state', ({ state }) => state?.talks);
  expect([await write(), (await sendHeartbeat()).session.canSpeak, await speakers()]).toEqual([200, true, 1]);

  // Only the seer still has to choose in this night. Then Ada dies.
  const match = here.match!;
  const state = match.state as unknown as GeceState;
  const [adaSeat, canSeat] = [ada, can].map(({ id }) => match.playerIds.indexOf(id));
  const residents = state.players.flatMap((_, seat) => (seat === adaSeat || seat === canSeat ? [] : [seat]));
  const [vampire, doctor, seer] = residents;
  const roles = new Map<number, GeceRole>([
    [vampire, 'vampire'],
    [doctor, 'doctor'],
    [seer, 'seer'],
  ]);
  // The doctor protects themselves, so nothing stands between the vampire and Ada. The seer's
  // choice is left open, and as the deadline is 30 seconds away but the test waits only 10, the
  // morning has to come from the seer choosing.
  const picks = state.players.map((_, seat) => (seat === vampire ? adaSeat : seat === doctor ? doctor : null));
  const players = state.players.map((player, seat) => ({ ...player, role: roles.get(seat) ?? 'villager' }));
  Object.assign(state, { players, picks, phase: 'night', round: 1, deadline: Date.now() + 30_000 });
  await phone.hear('og_view', ({ view }) => view.phase === 'morning' && !view.myAlive, 10_000);

  // Ada's phone is notified at once. If it keeps sending, nobody hears it.
  await microphone.hear('renew');
  await listener.hear('state', ({ state }) => state === null);
  microphone.say(speakingState);
  expect(await listener.hear('state')).toMatchObject({ state: null });
  expect([await write(), (await sendHeartbeat()).session.canSpeak, await speakers()]).toEqual([403, false, 0]);

  // After the match, everybody can talk again.
  Object.assign(match.state, { phase: 'day', players: players.map((player) => ({ ...player, role: 'villager' })) });
  await can.post(`/tables/${table.id}/leave`, { abandon: true });
  await microphone.hear('renew');
  expect([await write(), (await sendHeartbeat()).session.canSpeak]).toEqual([200, true]);
});

test('residents draw words they know how to draw, and guess what people draw, but not from the first stroke', async () => {
  const { ada, here, phone } = await startMatch('ciz', 4);
  const match = () => here.match!.state as unknown as CizMatch;
  const adaSeat = here.match!.playerIds.indexOf(ada.id);
  const residentSeat = here.match!.playerIds.findIndex((id) => server.service.state.accounts.get(id)!.resident);

  Object.assign(match(), { drawer: residentSeat, queue: [] });
  await phone.hear('og_view', ({ view }) => view.phase === 'draw');
  const { word } = match();
  expect(RESIDENT_DRAWABLE_WORDS).toContain(word);
  await phone.hear('og_events', () => match().strokes.length > 20);
  phone.say({ type: 'og_action', rid: 1, action: { type: 'guess', text: word } });
  expect(await phone.hear('og_ack')).toMatchObject({ ok: true });

  Object.assign(match(), { drawer: adaSeat, word: 'kedi', strokes: [], guessed: [], gains: [0, 0, 0, 0] });
  // The points are a flat list of x and y in turn. They also serve as the request's id, which
  // stays unique because no two strokes here have the same points.
  const draw = (p: number[]) =>
    phone.say({ type: 'og_action', rid: p.join(), action: { type: 'stroke', s: { c: 0, w: 1, e: false, p } } });
  // One short line must not be enough for a right guess, even after half a second. The loop
  // further down adds six lines, at y = 100 to 600, and only then is somebody expected to find the
  // word.
  draw([0, 0, 200, 0]);
  await new Promise((done) => setTimeout(done, 500));
  expect(match().guessed).toEqual([]);
  for (let y = 100; y < 700; y += 100) draw([0, y, 1000, y]);
  await phone.hear('og_view', ({ view }) => view.guessed.length > 0, 10_000);

  // Players still remember the words that were drawn, so residents avoid them even in the next match.
  Object.assign(match(), {
    phase: 'choose',
    drawer: residentSeat,
    word: null,
    used: [],
    choices: ['kedi', 'elma', 'ev'],
  });
  // `used` has just been emptied and 'kedi' offered again, so the match state itself no longer
  // says that it was drawn. What keeps residents from it has to be remembered elsewhere.
  await phone.hear('og_view', ({ view }) => view.phase === 'draw' && view.drawer === residentSeat, 10_000);
  expect(match().word).not.toBe('kedi');
});

test('residents who know the drawing are about equally often the first to write', async () => {
  server = await openTestService({ residents: 5, seed: 3 });
  const { settings, state } = server.service;
  const playerIds = [...state.accounts.keys()];
  const seats = playerIds.map((id) => ({ id, name: id, avatarUrl: null, isBot: false, level: 1, isVip: false }));
  const offer = newMatch({ seats, options: {}, starter: 0, tableId: 't', tableName: '', stake: 0 }, seededRng(3), 0);
  const match = { playerIds, state: { ...offer, phase: 'draw', word: 'kemik', strokes: residentStrokes('kemik', 3) } };
  const [table] = state.tables.values();
  table.gameType = 'ciz';
  let writers: string[] = [];
  // The stub returns the same match every time and only notes who wanted to act. Since no guess
  // ever reaches the state, all 400 seconds start from the same finished drawing, and each is a
  // fresh draw of who writes first.
  const host = { matchAt: () => match, actFor: (_table: Table, id: string) => writers.push(id) };

  // Has to come before startResidentMoves, so that the interval it starts is one that the test can
  // advance.
  installFakeIntervals();
  const service = { ...server.service, settings: { ...settings, pace: 1 } };
  const stop = startResidentMoves(service, host as unknown as GameHost, new TableChats(service), new RecentLines());
  const firstWriters = Array.from({ length: 400 }, () => {
    writers = [];
    jest.advanceTimersByTime(1000);
    return writers[0];
  });
  stop();
  jest.useRealTimers();
  const timesOf = (id: string) => firstWriters.filter((first) => first === id).length;
  // Four of the five residents guess, so an even split would give each about 100 of the 400
  // seconds; the limit of 60 leaves room for chance.
  const guessers = playerIds.filter((_, seat) => seat !== offer.drawer);
  // If the residents always acted in the order of their seats, the last one would write first in only about 40 of the
  // 400 seconds.
  expect(Math.min(...guessers.map(timesOf))).toBeGreaterThan(60);
});

test('after a restart, residents continue a drawing only when somebody is back to see it', () =>
  withDataFile(async (dataFile) => {
    const { ada, here } = await startMatch('ciz', 4, dataFile);
    const drawer = here.match!.playerIds.findIndex((id) => server.service.state.accounts.get(id)!.resident);
    Object.assign(here.match!.state, { drawer, queue: [] });
    // The assignment above bypasses the service, so it has to be told that there is something to
    // save before it closes.
    server.service.changed();
    await server.close();
    // Read after closing, when no more moves can raise it; an equal number later means that nobody
    // has drawn on.
    const { seq } = here.match!.state;
    server = await openTestService({ ...EVENING, dataFile });
    await new Promise((done) => setTimeout(done, 500));
    expect(server.service.state.tables.get(here.id)!.match!.state.seq).toBe(seq);
    const phone = await server.connect(ada, here.id);
    await phone.hear('og_events');
  }));

test('after a restart, residents say nothing in a match until somebody is back', () =>
  withDataFile(async (dataFile) => {
    const { ada, here } = await startMatch('gece', 6, dataFile);
    Object.assign(here.match!.state, { phase: 'day', deadline: Date.now() + 60_000 });
    server.service.changed();
    await server.close();
    server = await openTestService({ ...EVENING, dataFile });
    const { chat } = here;
    const table = server.service.state.tables.get(here.id)!;
    const said = () => table.chat.slice(chat.length);
    await new Promise((done) => setTimeout(done, 2000));
    expect(said()).toEqual([]);
    await server.connect(ada, here.id);
    await until(() => said().length > 0);
  }));

test("after a restart, residents don't answer the same message again", () =>
  withDataFile(async (dataFile) => {
    const { ada, here } = await startMatch('batak', 4, dataFile);
    await ada.post(`/tables/${here.id}/chat`, { text: 'Nerelisin?' });
    // The answer has to be in the chat before the first service closes, or the second one would
    // still have a message to react to.
    await until(() => here.chat.at(-1)?.userId !== ada.id);
    await server.close();
    server = await openTestService({ ...EVENING, dataFile });
    await new Promise((done) => setTimeout(done, 500));
    expect(server.service.state.tables.get(here.id)!.chat).toEqual(here.chat);
  }));

test('every word that residents can draw is in the game and has at least eight valid strokes', () => {
  const unknown = RESIDENT_DRAWABLE_WORDS.filter((word) => ![...EASY_WORDS, ...HARD_WORDS].includes(word));
  const undrawable = RESIDENT_DRAWABLE_WORDS.filter(
    (word) => residentStrokes(word, 3).length < 8 || !residentStrokes(word, 3).every(isStroke),
  );
  expect([unknown, undrawable]).toEqual([[], []]);
});

/** Plays a hundred matches among residents. */
function playMatches(game: 'casus' | 'gece', players: number) {
  // One generator runs through all hundred matches, so they differ from each other while its
  // sequence is the same in every run.
  const rng = seededRng(5);
  return Array.from({ length: 100 }, () => simulateMatch(game, players, rng));
}
const hasNoRepeats = ({ said }: ReturnType<typeof simulateMatch>) =>
  new Set(said.map(({ text }) => text)).size === said.length;

test('residents find the spy more often than by chance, but not always, and never repeat a line', () => {
  const matches = playMatches('casus', 6);
  expect(matches.every(hasNoRepeats)).toBe(true);
  // With a hundred matches the limits below allow 36 to 74 in which the spy is revealed.
  const found = matches.filter(({ state }) => (state as CasusMatch).revealed?.role === 'spy').length;
  // Random votes would find the spy in no more than one match of six.
  expect(found / matches.length).toBeGreaterThan(0.35);
  expect(found / matches.length).toBeLessThan(0.75);
});

test('a village that talks wins more often than one that guesses', () => {
  const matches = playMatches('gece', 8);
  expect(matches.every(hasNoRepeats)).toBe(true);
  const won = matches.filter(({ state }) => (state as GeceState).winner === 'village').length;
  // Without talking, the village would win about one match in six.
  expect(won / matches.length).toBeGreaterThan(0.35);
  expect(won / matches.length).toBeLessThan(0.7);
});

test.each(['Bir dakika', 'Kaan sen casussun'])('a player who keeps writing "%s" holds nobody up', (message) => {
  const chatter: ScriptedPlayer = {
    role: 'agent',
    moveOf: (view, talk) => {
      // Takes the first legal step that moves the match on, so the player is talkative but never
      // slow themselves. The count of lines said so far makes the messages differ, for example
      // "Bir dakika 3" and then "Bir dakika 5".
      const action = casusLegal(view as CasusView).find(({ type }) => ['ask', 'answered', 'vote'].includes(type));
      return { action, say: `${message} ${talk.said.length}` };
    },
  };
  const { state } = simulateMatch('casus', 6, seededRng(5), chatter);
  // The log names every player who didn't ask, answer or guess in time.
  expect((state as CasusMatch).log.filter(({ text }) => text.includes('süresinde'))).toEqual([]);
});
