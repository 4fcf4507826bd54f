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
import { Store } from '../store';
import { TableChat } from '../tableChat';
import { holdIntervals, openTestService, type TestService } from '../testing';
import { DRAWABLE, piecesOf } from './ciz/drawings';
import { CONFESSIONS } from './evening/lines';
import { Heard } from './heard';
import { type Guest, movesOf, rehearse } from './rehearsal';
import { residentMoves } from './residentMoves';

let hall: TestService;
/** An error of theirs is only logged, for the evening's sake. */
const complaint = jest.spyOn(console, 'error');
afterEach(async () => {
  await hall?.close();
  expect(complaint.mock.calls.splice(0)).toEqual([]);
});

const EVENING = { residents: 40, pace: 60, countdownMs: 20, pauseMs: 20 };

/** Two people open a table, and residents take its other seats. */
async function begin(gameType: string, players: number, dataFile = '') {
  hall = await openTestService({ ...EVENING, dataFile });
  const [ada, can] = [await hall.member('ada'), await hall.member('can')];
  const wishes = { stake: 1000, name: 'Köy', gameType, options: { players } };
  const { table } = await ada.post('/tables', wishes);
  await can.post(`/tables/${table.id}/join`, { games: [gameType] });
  for (const player of [ada, can]) await player.post(`/tables/${table.id}/ready`, { ready: true });
  const here = hall.service.state.tables.get(table.id)!;
  for (let waits = 0; !here.play && waits < 400; waits++) await new Promise((done) => setTimeout(done, 25));
  const [phone, other] = [await hall.connect(ada, table.id), await hall.connect(can, table.id)];
  await phone.hear('og_view');
  await other.hear('og_view');
  return { ada, can, table, here, phone };
}

/** A match of spies whose people have already voted for a resident. */
async function beginVote(dataFile = '') {
  const begun = await begin('casus', 4, dataFile);
  const { ada, can, here } = begun;
  const { state: record, playerIds } = here.match!;
  const state = record as unknown as CasusMatch;
  const spy = playerIds.findIndex((id) => id !== ada.id && id !== can.id);
  const players = state.players.map((player, seat) => ({
    ...player,
    role: seat === spy ? 'spy' : 'agent',
    vote: seat === spy ? null : spy,
  }));
  Object.assign(state, { players, phase: 'vote', questionsEnd: Date.now() + 60_000, deadline: Date.now() + 30_000 });
  return { ...begun, spy };
}

test('residents vote with the people; a caught spy among them names a place, and talks of it when it is over', async () => {
  const { phone, spy, here } = await beginVote();
  const { view } = await phone.hear('og_view', (told) => told.view.matchOver, 10_000);
  expect(view.result.guesses).toMatchObject([{ seat: spy }]);
  const lines = Object.values(CONFESSIONS.spy!).flatMap((some) => some!.map(lowerTr));
  const confesses = () => here.chat.some(({ text }) => lines.includes(lowerTr(text)));
  for (let waits = 0; !confesses() && waits < 200; waits++) await new Promise((done) => setTimeout(done, 25));
  expect(confesses()).toBe(true);
});

const VILLAGE: GeceRole[] = ['vampire', 'vampire', 'seer', 'doctor', 'villager', 'villager', 'villager'];
const learned = (seat: number) => ({ round: 1, seat, role: VILLAGE[seat] });

test.each<[string, number, Partial<GeceState>, number[]]>([
  ['a vampire never votes for a friend', 0, { phase: 'vote' }, [2, 3, 4, 5, 6]],
  ['a seer votes for the vampire that was found', 2, { phase: 'vote', seerLog: [learned(4), learned(1)] }, [1]],
  ['a seer who has found none spares those who are none', 2, { phase: 'vote', seerLog: [learned(4)] }, [0, 1, 3, 5, 6]],
  ['a seer looks at nobody twice', 2, { phase: 'night', seerLog: [learned(4), learned(1)] }, [0, 3, 5, 6]],
  ['a doctor also thinks of himself', 3, { phase: 'night', lastProtect: 6 }, [0, 1, 2, 3, 4, 5]],
])('in Gece Köyü %s', (_what, seat, changes, likely) => {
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
  const chosen = movesOf('gece', { ...match, players, ...changes }, seat).map(({ action }) => action?.seat);
  expect([...new Set(chosen)].sort()).toEqual(likely);
});

/** In the folder of a test, so that a second service can go on with it. */
async function withDataFile(act: (dataFile: string) => Promise<void>) {
  const folder = mkdtempSync(join(tmpdir(), 'residents-'));
  await act(join(folder, 'state.json')).finally(() => hall.close());
  rmSync(folder, { recursive: true });
}

async function until(isSo: () => boolean) {
  for (let waits = 0; !isSo() && waits < 400; waits++) await new Promise((done) => setTimeout(done, 25));
  expect(isSo()).toBe(true);
}

test('residents sit down where friends have played another game, also when an older service has kept its match', () =>
  withDataFile(async (dataFile) => {
    const { ada, here, phone } = await beginVote(dataFile);
    await phone.hear('og_result', () => true, 10_000);
    const { match } = here;
    here.seats = here.seats.filter(({ playerId }) => playerId === ada.id);
    const wishes = { stake: 1000, name: 'Köy', gameType: 'ciz', options: {} };
    expect(await ada.post(`/tables/${here.id}/settings`, wishes)).toMatchObject({ changed: true });
    await ada.get(`/tables/${here.id}`);
    const company = () => hall.service.state.tables.get(here.id)!.seats.length;
    await until(() => company() > 1);
    await new Promise((done) => setTimeout(done, 500));
    await hall.close();
    const store = new Store(dataFile, freshState);
    const seats = here.seats.filter(({ playerId }) => playerId === ada.id);
    Object.assign(store.state.tables.get(here.id)!, { match, seats });
    store.changed();
    await store.close();
    hall = await openTestService({ ...EVENING, dataFile });
    await until(() => company() > 1);
    await new Promise((done) => setTimeout(done, 500));
  }));

test('whoever sits down where the last person has left in mid-match is heard and plays, and nobody talks on', async () => {
  const { ada, can, here } = await begin('casus', 6);
  const asker = here.match!.playerIds.findIndex((id) => hall.service.state.accounts.get(id)!.resident);
  const deadline = Date.now() + 60_000;
  Object.assign(here.match!.state, { phase: 'questions', asker, target: null, questionsEnd: deadline, deadline });
  for (const player of [can, ada]) await player.post(`/tables/${here.id}/leave`, { abandon: true });
  // By then whoever wanted to greet somebody has done so.
  await new Promise((done) => setTimeout(done, 200));
  const { length } = here.chat;
  await new Promise((done) => setTimeout(done, 500));
  expect(here.chat.slice(length)).toEqual([]);

  const ece = await hall.member('ece');
  expect(await ece.post(`/tables/${here.id}/join`, { games: ['casus'] })).toMatchObject({ status: 200 });
  expect(await ece.post(`/tables/${here.id}/chat`, { text: 'Selam' })).toMatchObject({ status: 200 });
  await ece.post(`/tables/${here.id}/ready`, { ready: true });
  await until(() => here.play !== null);
  await (await hall.connect(ece, here.id)).hear('og_view');
});

test('residents fill a table of voices that two people have opened, and play; the dead are neither heard nor read', async () => {
  const { ada, can, table, here, phone } = await begin('gece', 6);

  const write = async () => (await ada.post(`/tables/${table.id}/chat`, { text: 'Vampir Mert!' })).status;
  const voice = await ada.post(`/tables/${table.id}/voice`);
  const beat = () => ada.post(`/tables/${table.id}/voice/beat`, { session: voice.session.id, mic: true });
  const speakers = async () => (await can.get(`/tables/${table.id}/voice/status`)).speakers;
  const speaks = { type: 'state', state: { talks: true } };
  const microphone = await hall.talk(voice.agora.token);
  const ear = await hall.talk((await can.post(`/tables/${table.id}/voice`, { listen: true })).agora.token);
  // Whoever comes later is told of it in another way.
  await ear.hear('entered');
  microphone.say(speaks);
  await ear.hear('state', ({ state }) => state?.talks);
  expect([await write(), (await beat()).session.canSpeak, await speakers()]).toEqual([200, true, 1]);

  // The seer alone has still to choose in this night, and then Ada dies.
  const match = here.match!;
  const state = match.state as unknown as GeceState;
  const [mine, his] = [ada, can].map(({ id }) => match.playerIds.indexOf(id));
  const residents = state.players.flatMap((_, seat) => (seat === mine || seat === his ? [] : [seat]));
  const [vampire, doctor, seer] = residents;
  const roles = new Map<number, GeceRole>([
    [vampire, 'vampire'],
    [doctor, 'doctor'],
    [seer, 'seer'],
  ]);
  const picks = state.players.map((_, seat) => (seat === vampire ? mine : seat === doctor ? doctor : null));
  const players = state.players.map((player, seat) => ({ ...player, role: roles.get(seat) ?? 'villager' }));
  Object.assign(state, { players, picks, phase: 'night', round: 1, deadline: Date.now() + 30_000 });
  await phone.hear('og_view', ({ view }) => view.phase === 'morning' && !view.myAlive, 10_000);

  // The phone hears of it at once, and one that goes on sending is not heard.
  await microphone.hear('renew');
  await ear.hear('state', ({ state }) => state === null);
  microphone.say(speaks);
  expect(await ear.hear('state')).toMatchObject({ state: null });
  expect([await write(), (await beat()).session.canSpeak, await speakers()]).toEqual([403, false, 0]);

  // At the end everybody talks again.
  Object.assign(match.state, { phase: 'day', players: players.map((player) => ({ ...player, role: 'villager' })) });
  await can.post(`/tables/${table.id}/leave`, { abandon: true });
  await microphone.hear('renew');
  expect([await write(), (await beat()).session.canSpeak]).toEqual([200, true]);
});

test('residents draw a word that can be guessed, and find what people draw, though not from its first line', async () => {
  const { ada, here, phone } = await begin('ciz', 4);
  const match = () => here.match!.state as unknown as CizMatch;
  const mine = here.match!.playerIds.indexOf(ada.id);
  const theirs = here.match!.playerIds.findIndex((id) => hall.service.state.accounts.get(id)!.resident);

  Object.assign(match(), { drawer: theirs, queue: [] });
  await phone.hear('og_view', ({ view }) => view.phase === 'draw');
  const { word } = match();
  expect(DRAWABLE).toContain(word);
  await phone.hear('og_events', () => match().strokes.length > 20);
  phone.say({ type: 'og_action', rid: 1, action: { type: 'guess', text: word } });
  expect(await phone.hear('og_ack')).toMatchObject({ ok: true });

  Object.assign(match(), { drawer: mine, word: 'kedi', strokes: [], guessed: [], gains: [0, 0, 0, 0] });
  const draw = (p: number[]) =>
    phone.say({ type: 'og_action', rid: p.join(), action: { type: 'stroke', s: { c: 0, w: 1, e: false, p } } });
  draw([0, 0, 200, 0]);
  await new Promise((done) => setTimeout(done, 500));
  expect(match().guessed).toEqual([]);
  for (let y = 100; y < 700; y += 100) draw([0, y, 1000, y]);
  await phone.hear('og_view', ({ view }) => view.guessed.length > 0, 10_000);

  // Everybody would know it again, also when the next match offers it.
  Object.assign(match(), { phase: 'choose', drawer: theirs, word: null, used: [], choices: ['kedi', 'elma', 'ev'] });
  await phone.hear('og_view', ({ view }) => view.phase === 'draw' && view.drawer === theirs, 10_000);
  expect(match().word).not.toBe('kedi');
});

test('of several who know what is drawn, each is the first to write as often as the others', async () => {
  hall = await openTestService({ residents: 5, seed: 3 });
  const { settings, state } = hall.service;
  const playerIds = [...state.accounts.keys()];
  const seats = playerIds.map((id) => ({ id, name: id, avatarUrl: null, isBot: false, level: 1, isVip: false }));
  const offer = newMatch({ seats, options: {}, starter: 0, tableId: 't', tableName: '', stake: 0 }, seededRng(3), 0);
  const match = { playerIds, state: { ...offer, phase: 'draw', word: 'kemik', strokes: piecesOf('kemik', 3) } };
  const [table] = state.tables.values();
  table.gameType = 'ciz';
  let writers: string[] = [];
  const host = { matchAt: () => match, actFor: (_table: Table, id: string) => writers.push(id) };

  holdIntervals();
  const service = { ...hall.service, settings: { ...settings, pace: 1 } };
  const stop = residentMoves(service, host as unknown as GameHost, new TableChat(service), new Heard());
  const firsts = Array.from({ length: 400 }, () => {
    writers = [];
    jest.advanceTimersByTime(1000);
    return writers[0];
  });
  stop();
  jest.useRealTimers();
  const timesOf = (id: string) => firsts.filter((first) => first === id).length;
  const guessers = playerIds.filter((_, seat) => seat !== offer.drawer);
  // In the order of their seats the last one would be the first in every tenth second.
  expect(Math.min(...guessers.map(timesOf))).toBeGreaterThan(60);
});

test('after a stop of the service residents draw no further before somebody is back to see it', () =>
  withDataFile(async (dataFile) => {
    const { ada, here } = await begin('ciz', 4, dataFile);
    const drawer = here.match!.playerIds.findIndex((id) => hall.service.state.accounts.get(id)!.resident);
    Object.assign(here.match!.state, { drawer, queue: [] });
    hall.service.changed();
    await hall.close();
    const { seq } = here.match!.state;
    hall = await openTestService({ ...EVENING, dataFile });
    await new Promise((done) => setTimeout(done, 500));
    expect(hall.service.state.tables.get(here.id)!.match!.state.seq).toBe(seq);
    const phone = await hall.connect(ada, here.id);
    await phone.hear('og_events');
  }));

test('nor do they talk of the match before that', () =>
  withDataFile(async (dataFile) => {
    const { ada, here } = await begin('gece', 6, dataFile);
    Object.assign(here.match!.state, { phase: 'day', deadline: Date.now() + 60_000 });
    hall.service.changed();
    await hall.close();
    hall = await openTestService({ ...EVENING, dataFile });
    const { chat } = here;
    const table = hall.service.state.tables.get(here.id)!;
    const said = () => table.chat.slice(chat.length);
    await new Promise((done) => setTimeout(done, 2000));
    expect(said()).toEqual([]);
    await hall.connect(ada, here.id);
    await until(() => said().length > 0);
  }));

test('what they have answered before a stop of the service they do not answer again', () =>
  withDataFile(async (dataFile) => {
    const { ada, here } = await begin('batak', 4, dataFile);
    await ada.post(`/tables/${here.id}/chat`, { text: 'Nerelisin?' });
    await until(() => here.chat.at(-1)?.userId !== ada.id);
    await hall.close();
    hall = await openTestService({ ...EVENING, dataFile });
    await new Promise((done) => setTimeout(done, 500));
    expect(hall.service.state.tables.get(here.id)!.chat).toEqual(here.chat);
  }));

test('every word that residents draw is one of the game, and their hand stays on the canvas', () => {
  const unknown = DRAWABLE.filter((word) => ![...EASY_WORDS, ...HARD_WORDS].includes(word));
  const unfit = DRAWABLE.filter((word) => piecesOf(word, 3).length < 8 || !piecesOf(word, 3).every(isStroke));
  expect([unknown, unfit]).toEqual([[], []]);
});

/** A hundred matches among residents. */
function evenings(game: 'casus' | 'gece', players: number) {
  const rng = seededRng(5);
  return Array.from({ length: 100 }, () => rehearse(game, players, rng));
}
const allNew = ({ said }: ReturnType<typeof rehearse>) => new Set(said.map(({ text }) => text)).size === said.length;

test('who listens can find the spy, but is never sure of it; and nobody repeats what was said', () => {
  const matches = evenings('casus', 6);
  expect(matches.every(allNew)).toBe(true);
  const found = matches.filter(({ state }) => (state as CasusMatch).revealed?.role === 'spy').length;
  // By chance it would be a sixth of them.
  expect(found / matches.length).toBeGreaterThan(0.35);
  expect(found / matches.length).toBeLessThan(0.75);
});

test('a village that talks finds more vampires than one that guesses', () => {
  const matches = evenings('gece', 8);
  expect(matches.every(allNew)).toBe(true);
  const won = matches.filter(({ state }) => (state as GeceState).winner === 'village').length;
  // Without a word it is every seventh.
  expect(won / matches.length).toBeGreaterThan(0.35);
  expect(won / matches.length).toBeLessThan(0.7);
});

test.each(['Bir dakika', 'Kaan sen casussun'])('somebody who never stops writing "%s" holds nobody up', (words) => {
  const chatter: Guest = {
    role: 'agent',
    moveOf: (view, talk) => {
      const action = casusLegal(view as CasusView).find(({ type }) => ['ask', 'answered', 'vote'].includes(type));
      return { action, say: `${words} ${talk.said.length}` };
    },
  };
  const { state } = rehearse('casus', 6, seededRng(5), chatter);
  // Whoever lets their time run out is named there.
  expect((state as CasusMatch).log.filter(({ text }) => text.includes('süresinde'))).toEqual([]);
});
