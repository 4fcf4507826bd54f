/*
 * Tests what players see, hear and can do at a table of five, from texts and sounds to the hooks
 * for moves, guesses and chat messages. see builds a real match and passes it through
 * casusViewFor, so the expectations also cover what each seat is allowed to know. The hooks run
 * inside small components that store their latest result in variables, where the tests read it
 * after each act.
 */
import { act, create } from 'react-test-renderer';
import type { ActionResult } from '../../core/store/storeTypes';
import type { ChatLineData } from '../../table/match/tableChat';
import { seededRng } from '../random';
import { type CasusMatch, newCasusMatch } from './rules/match';
import type { CasusEvent } from './rules/steps';
import { type CasusView, casusViewFor } from './rules/view';
import { CASUS_SOUNDS, casusClock, casusCues } from './sounds';
import { useCasusMoves, useCentreMessage, usePlaceGuessSheet } from './useCasusMoves';
import { getActionBarTexts, phaseTag, phaseTitle, QUESTION_TIPS, seatSub } from './viewTexts';

/**
 * Holds each action together with the function that settles its promise, so a test decides when,
 * and with what result, the service answers.
 */
const sent: { action: object; answer: (result: ActionResult) => void }[] = [];
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  // The promise stays pending until a test calls answer.
  sendGameAction: (action: object) => new Promise((answer) => sent.push({ action, answer })),
}));

beforeEach(() => {
  // Empties the same array instead of replacing it, because sendGameAction above keeps pushing to
  // it.
  sent.length = 0;
});

const NAMES = ['Ali', 'Ayşe', 'Can', 'Ece', 'Mert'];

/** Returns what one seat sees, by default during the questions. Ali is the spy. */
function see(seat: number, changes: Partial<CasusMatch> = {}, player: Partial<CasusMatch['players'][number]> = {}) {
  const seats = NAMES.map((name) => ({ id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false }));
  // With starter 1, seat 1 is the asker unless a test says otherwise. The roles that were dealt
  // are overwritten below, so they don't depend on the seed.
  const match = newCasusMatch(
    { seats, options: {}, starter: 1, tableId: 't', tableName: 'Masa', stake: 0 },
    seededRng(1),
    0,
  );
  const players = match.players.map((dealt, index) => ({
    ...dealt,
    role: index === 0 ? ('spy' as const) : ('agent' as const),
    ...(index === 0 && player),
  }));
  const asking = { phase: 'questions' as const, questionsEnd: 300_000, stepEnd: 45_000, deadline: 45_000 };
  return casusViewFor({ ...match, players, ...asking, ...changes }, seat, { deadline: 45_000, serverNow: 1 });
}

/**
 * Clears stepEnd as enterVote does, so the clock has to use the deadline of the phase.
 */
const vote = { phase: 'vote' as const, stepEnd: null };
const over = { phase: 'over', matchOver: true, winner: 'agents', endReason: 'allCaught', place: 'vapur' } as const;
const caught = { phase: 'lastChance' as const, lastChanceSeat: 0 };

// Columns: who is looking, their view, the header, the title of the bar and its button. Rows with
// an undefined button check the title alone.
test.each<[string, CasusView, string, string, string | undefined]>([
  ['the asker', see(1), 'Sıra sende: birine sor', 'Sıra sende: birine dokun, sor', 'call'],
  ['a player who waits', see(2), 'Ayşe soru seçiyor', 'Şüphelin var mı?', 'call'],
  [
    'the player who was asked',
    see(2, { target: 2 }),
    'Ayşe soruyor · sen cevaplıyorsun',
    'Sana soru soruldu',
    'answered',
  ],
  ['a voter', see(2, vote), 'Casusu seç', 'Casusu seç, birine dokun', undefined],
  ['a caught spy', see(0, caught), 'Casusun son şansı', 'Son şansın!', 'guess'],
  ['a player who watches the last chance', see(2, caught), 'Casusun son şansı', 'Ali yakalandı', undefined],
  ['a spy who is out', see(0, {}, { out: true, shown: true }), 'Ayşe soru seçiyor', 'Oyundan çıktın', undefined],
  ['a spy who asked for a vote', see(0, {}, { voteReq: true }), 'Ayşe soru seçiyor', 'Oylama isteğin açık', 'takeBack'],
])('the header and the bar tell %s what to do', (_who, view, header, title, button) => {
  expect(phaseTitle(view)).toBe(header);
  expect(getActionBarTexts(view, null)).toMatchObject(button ? { title, button } : { title });
});

// The last column is the text for a screen reader; undefined means that the bar stays silent.
test.each<[string, CasusView, string | undefined]>([
  ['the call to vote, but not how many have voted', see(2, vote), 'Casusu seç, birine dokun'],
  ["nothing that sounds like an answer to the player's own question", see(1, { target: 2 }), undefined],
  ['who has the last chance', see(2, caught), 'Ali yakalandı. Yeri tahmin ediyor…'],
  ['who the spies were, at the end', see(0, over), 'Oyuncular kazandı. Casus: Sen. Yer: Vapur'],
  [
    'whom the vote wrongly accused, at the end',
    see(2, { ...over, winner: 'spies', endReason: 'wrongReveal', revealed: { seat: 3, role: 'agent' } }),
    'Casus kazandı. Seçilen: Ece. Casus: Ali. Yer: Vapur',
  ],
])('the bar reads out %s', (_what, view, expected) => {
  expect(getActionBarTexts(view, null).spokenText).toBe(expected);
});

test('a seat shows what matters most about it', () => {
  // Returns the line under each seat, in seat order. pick is the viewer's choice that may not have
  // reached the match yet.
  const subs = (view: CasusView, pick: number | null = null) =>
    view.players.map((_, seat) => seatSub(view, seat, pick).sub);
  // Seat 1 is choosing whom to ask, and seat 3 asked last, so seat 3 is marked as barred.
  expect(subs(see(1, { lastAsker: 3 }))).toEqual([null, 'soru sırası', null, 'geri soramazsın', null]);
  expect(subs(see(2, { target: 4 }, { out: true, shown: true }))).toEqual([
    'yakalandı',
    'soru sırası',
    null,
    null,
    'cevap sırası',
  ]);
  // During the vote, the spy's own role is shown only on the card.
  expect(subs(see(0, vote, { vote: 2 }), 3)).toEqual([null, null, 'en çok oy', 'senin oyun', null]);
  expect(subs(see(1, caught, { shown: true }))).toEqual(['Casus!', null, null, null, null]);
  // Three questions are finished, so the fourth is in progress.
  expect(phaseTag(see(0, { questions: 3 }))).toBe('SORU TURU · SORU 4/12');
  // A Set drops duplicates, so this also shows that no tip is repeated.
  expect(new Set(QUESTION_TIPS).size).toBe(12);
});

test('a question alerts the player who was asked, and the clock ticks for players the table is waiting for', () => {
  const ask: CasusEvent = { kind: 'ask', asker: 1, target: 2 };
  // Seat 0 watches, seat 1 asks and seat 2 is asked. The earlier view isn't null, so no sounds for
  // the deal are mixed in.
  const played = [0, 1, 2].map((seat) => casusCues(see(seat), see(seat), [ask]).map(({ name }) => name));
  expect(played).toEqual([['pop'], [], ['notify']]);
  const spoken = (event: CasusEvent, target: number | null = null) =>
    [0, 1, 2].map((seat) => CASUS_SOUNDS.words!(event, '', see(seat, { target })));
  expect(spoken(ask, 2)).toEqual(['Can cevaplıyor', 'Can cevaplıyor', undefined]);
  // Seat 1 is the asker and hears nothing about their own turn.
  const asks = ['Ayşe soru seçiyor', undefined, 'Ayşe soru seçiyor'];
  expect(spoken({ kind: 'phase', phase: 'questions', deadline: 45_000, finalVote: false })).toEqual(asks);
  expect(spoken({ kind: 'stepTimeout', seat: 0, next: 1 })).toEqual(asks);
  expect(spoken({ kind: 'left', seat: 3 })).toEqual(asks);
  // While seat 2 still has to answer, nobody is choosing a question, so the departure leads to no
  // sentence.
  expect(spoken({ kind: 'left', seat: 3 }, 2)).toEqual([undefined, undefined, undefined]);
  expect(spoken({ kind: 'answered', seat: 1, questions: 1 })).toEqual([undefined, undefined, undefined]);
  // Reduces the clock to its deadline, or null if it doesn't tick. The list below goes through the
  // asker before and after choosing, the asked player, a voter before and after voting, and then
  // the last chance for the spy and for somebody else.
  const ticks = (view: CasusView) => casusClock(view)?.deadline ?? null;
  expect([
    ticks(see(1)),
    ticks(see(1, { target: 2 })),
    ticks(see(2, { target: 2 })),
    ticks(see(0, vote)),
    ticks(see(0, vote, { vote: 2 })),
    ticks(see(0, caught)),
    ticks(see(1, caught)),
  ]).toEqual([45_000, null, 45_000, 45_000, null, 45_000, null]);
});

/**
 * Assigned on each render of Table, so they have to be read again after an act to see the new
 * state.
 */
let moves!: ReturnType<typeof useCasusMoves>;
let sheet!: ReturnType<typeof usePlaceGuessSheet>;
function Table({ view }: { view: CasusView }) {
  moves = useCasusMoves(view);
  sheet = usePlaceGuessSheet(view, moves.mayGuess);
  return null;
}

test('a quick second tap asks nobody else', async () => {
  await act(async () => void create(<Table view={see(1)} />));
  // Both taps come in one callback with no await between them, so the second can't count on an
  // answer to the first.
  await act(async () => {
    moves.press(2);
    moves.press(3);
  });
  expect(sent.map(({ action }) => action)).toEqual([{ type: 'ask', seat: 2 }]);
});

test('a vote is shown immediately and undone if it never arrived, and a caught spy is asked for the place', async () => {
  const voting = see(0, vote);
  let table!: ReturnType<typeof create>;
  await act(async () => {
    table = create(<Table view={voting} />);
  });
  // The first tap is on the voter's own seat and sends nothing. It mustn't block the valid tap
  // after it.
  await act(async () => {
    moves.press(0);
    moves.press(3);
  });
  // A double tap sends the vote only once.
  await act(async () => moves.press(3));
  expect(sent.map(({ action }) => action)).toEqual([{ type: 'vote', seat: 3 }]);
  // The pick is visible although the service hasn't answered yet.
  expect([moves.pick, sheet.isOpen]).toEqual([3, false]);
  // This newer view doesn't tell whether the vote has arrived. Another player's vote may have caused it.
  await act(async () => table.update(<Table view={see(0, { ...vote, seq: 1 })} />));
  expect(moves.pick).toBe(3);
  // Only the failed answer takes the pick back, which lets the player vote again.
  await act(async () => sent[0].answer({ ok: false, reason: 'Sunucu cevap vermedi' }));
  expect(moves.pick).toBeNull();

  // The sheet opens without a tap as soon as the view says that this player has the last chance.
  await act(async () => table.update(<Table view={see(0, caught)} />));
  expect(sheet.isOpen).toBe(true);
  // The sheet closes at once; the second promise is still pending here.
  await act(async () => sheet.guess('vapur'));
  expect([sheet.isOpen, sent[1].action]).toEqual([false, { type: 'guess', place: 'vapur' }]);
});

/**
 * An answer is put in parentheses, so one string shows both the text and whether the hook took it
 * for a question or an answer.
 */
let words: string | undefined;
function Words({ view, lines, loaded = true }: { view: CasusView; lines: ChatLineData[]; loaded?: boolean }) {
  const written = useCentreMessage(view, { lines, loaded });
  words = written?.isAnswer ? `(${written.text})` : written?.text;
  return null;
}

test('shows the written question, or else what the player who was asked writes, and any message during a vote', async () => {
  const written: ChatLineData[] = [{ id: '0', text: 'Ayşe: selam' }];
  let table!: ReturnType<typeof create>;
  await act(async () => {
    // Starts before the chat has loaded. The lines that arrive with loading are history and
    // mustn't appear as a new message.
    table = create(<Words view={see(2)} lines={[]} loaded={false} />);
  });
  await act(async () => table.update(<Words view={see(2)} lines={written} />));
  // Earlier messages aren't the question.
  expect(words).toBeUndefined();
  // Adds messages to the same chat and renders again, so the steps below build on each other and
  // their order matters. The sender's id is the name before the colon, which works because see
  // uses names as ids.
  const after = async (view: CasusView, ...messages: string[]) => {
    written.push(
      ...messages.map((text, index) => ({ id: `${written.length + index}`, userId: text.split(':')[0], text })),
    );
    await act(async () => table.update(<Words view={view} lines={[...written]} />));
    return words;
  };
  // A question is open, but nothing has been written since, so there is nothing to show.
  expect(await after(see(2, { target: 3 }))).toBeUndefined();
  // Without a written question, the text of the asked player is shown, marked as an answer.
  expect(await after(see(2, { target: 3 }), 'Ece: Duymuyorum, yazar mısın?')).toBe('(Duymuyorum, yazar mısın?)');
  // The asker's question takes the place of the answer shown before, and a remark by a third
  // player is ignored.
  expect(await after(see(2, { target: 3 }), 'Ayşe: Ece, kaç saat?', 'Can: hmm')).toBe('Ece, kaç saat?');
  expect(await after(see(2, { asker: 3 }), 'Ece: Bir iki')).toBe('Bir iki');
  // A player whose turn it is to ask gets a suggestion instead.
  expect(await after(see(3, { asker: 3 }))).toBeUndefined();
  expect(await after(see(2, vote))).toBeUndefined();
  // Anybody may speak during a vote, so here the name stays in front of the text.
  expect(await after(see(2, vote), 'Can: Bence Ece')).toBe('Can: Bence Ece');
  expect(await after(see(2, { asker: 2, target: 4 }))).toBeUndefined();
  // Some players write the question before they tap the player they ask. Mert's question is shown although Ayşe has
  // asked the same before.
  expect(await after(see(2, { asker: 4 }), 'Mert: Bir iki')).toBe('Bir iki');
  expect(await after(see(2, { asker: 4 }), 'Mert: Ece, kaç saat?')).toBe('Ece, kaç saat?');
  // A question written before the tap stays visible once the asker has chosen seat 1.
  expect(await after(see(2, { asker: 4, target: 1 }))).toBe('Ece, kaç saat?');
  expect(await after(see(2, { asker: 1 }))).toBeUndefined();
  // Seat 1 asked something earlier in this chat, but that belongs to a finished question and isn't
  // shown again.
  expect(await after(see(2, { asker: 1, target: 3 }))).toBeUndefined();
  expect(await after(see(2, { asker: 1, target: 3 }), 'Ayşe: Ece, kaç saat?')).toBe('Ece, kaç saat?');
  // Ece answers with a question mark. When she asks the next player, her answer must not be shown as her question.
  expect(await after(see(2, { asker: 1, target: 3 }), 'Ece: Hmm', 'Ece: Ben mi?')).toBe('Ece, kaç saat?');
  expect(await after(see(2, { asker: 3 }))).toBe('Ben mi?');
  // The message was shown while seat 3 was choosing, but it disappears once seat 4 is asked, since
  // it may have been the answer.
  expect(await after(see(2, { asker: 3, target: 4 }))).toBeUndefined();
  // The text of an answer can also arrive when it is already that player's turn to ask.
  expect(await after(see(2, { asker: 4 }))).toBeUndefined();
  expect(await after(see(2, { asker: 4 }), 'Mert: Hiç olur mu?')).toBe('Hiç olur mu?');
  expect(await after(see(2, { asker: 4, target: 1 }))).toBeUndefined();
  // The service returns the player's own message under another id. That doesn't make it a new message.
  written.push({ id: 'msg-1', text: 'Can: Bence Ece' });
  await after(see(2, { asker: 1, target: 3 }));
  expect(await after(see(2, vote))).toBeUndefined();
  written.pop();
  // The same text now arrives with a numeric id and a sender. It was already there before the
  // vote, so it still isn't new.
  expect(await after(see(2, vote), 'Can: Bence Ece')).toBeUndefined();
  // After a vote, the asker hasn't just answered somebody, so their first message can be the question.
  await after(see(2, { asker: 4 }));
  expect(await after(see(2, { asker: 4 }), 'Mert: Orada mısın?')).toBe('Orada mısın?');
  expect(await after(see(2, { asker: 4, target: 3 }))).toBe('Orada mısın?');
});

test("an answer isn't shown as a question, even if both players share a name and the service hasn't echoed it yet", async () => {
  const view = see(2, { target: 2 });
  // All players get the same name, so the text before the colon can't tell them apart. Their ids
  // remain different.
  const players = view.players.map((player) => ({ ...player, name: 'Can' }));
  let table!: ReturnType<typeof create>;
  const show = (...lines: ChatLineData[]) =>
    act(async () => table.update(<Words view={{ ...view, players }} lines={lines} />));
  await act(async () => {
    table = create(<Words view={{ ...view, players }} lines={[]} />);
  });
  // The player's own line has no userId yet. The viewer is the one who was asked, so it has to
  // count as their answer.
  await show({ id: 'msg-1', text: 'Can: Beşte' });
  expect(words).toBe('(Beşte)');
  // The line returns with a new id and a sender, and must stay an answer.
  await show({ id: '1', userId: 'Can', text: 'Can: Beşte' });
  expect(words).toBe('(Beşte)');
  // The second line has the same name in its text, but its userId belongs to the asker, so it is
  // the question and replaces the answer.
  await show({ id: '1', userId: 'Can', text: 'Can: Beşte' }, { id: '2', userId: 'Ayşe', text: 'Can: Kaçta gelirsin?' });
  expect(words).toBe('Kaçta gelirsin?');
});
