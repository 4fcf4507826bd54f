/*
 * Checks the game's bars, cards, sounds and spoken lines against match states that come from the
 * real rules. `offer`, `drawing` and `found` are built once, each from the one before, and the
 * tests look at them through the view of a seat. Component tests mount into the shared `page` with
 * `show` and find controls by their accessibility label. The app, call and voice stores and the
 * `joined` list are shared as well, so a test can see what an earlier one left in them.
 */
import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestInstance, type ReactTestRenderer } from 'react-test-renderer';
import { useCallConfig } from '../../core/callConfig';
import { useAppStore } from '../../core/store';
import { useTableVoice } from '../../voice/tableSession';
import { seededRng } from '../random';
import { getEndCardContent } from './CizBilScreen';
import { type CizVoiceState, useCizVoice } from './cizVoice';
import { CizFeed } from './Feed';
import { CizGuessBar, type GuessBarMode } from './GuessBar';
import { wrapFirstName } from './names';
import { ChooseCards, RevealCard } from './Overlays';
import type { CizMatch } from './rules/match';
import { applyAction, leave, newMatch } from './rules/steps';
import { type CizView, viewFor } from './rules/view';
import { CizScoreStrip } from './ScoreStrip';
import { CIZ_SOUNDS, cizClock, cizCues } from './sounds';
import { guessBarMode } from './useCizMoves';
import { CizWordBar, useWordReadOut } from './WordBar';

/**
 * Ids of the tables whose voice chat was joined. The voice test reads it with `splice(0)`, which
 * returns the entries and empties the list for the next check.
 */
const joined: string[] = [];
jest.mock('../../voice/tableVoice', () => ({
  ...jest.requireActual('../../voice/tableVoice'),
  // `void` drops the new length that `push` returns, so the promise resolves to undefined.
  joinTableVoice: async (tableId: string) => void joined.push(tableId),
  resumeTableVoice: async (tableId: string) => void joined.push(`${tableId} as left`),
}));

const NAMES = ['Ali', 'Ece', 'Can', 'Oya'];

/**
 * A match in which seat 0 is choosing a word. The fixed seed and the start time 0 make it the same
 * on every run. The names double as user ids, which the tests with blocked players rely on.
 */
const offer = newMatch(
  {
    seats: NAMES.map((name) => ({ id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false })),
    options: {},
    starter: 0,
    tableId: 't',
    tableName: 'Masa',
    stake: 0,
  },
  seededRng(1),
  0,
);

/**
 * Plays the moves in order, each on the state that the previous one returned, all at time 1000. A
 * refused move throws its reason, so a broken setup can't pass for a valid state.
 */
function after(state: CizMatch, ...moves: [seat: number, action: Parameters<typeof applyAction>[2]][]): CizMatch {
  return moves.reduce((match, [seat, action]) => {
    const step = applyAction(match, seat, action, 1000);
    if (!step.ok) throw new Error(step.reason);
    return step.state;
  }, state);
}

/**
 * Replaces the words that were dealt, so that the tests know what each index picks: 0 is `elma`, 1
 * is `kardan adam`, the one with a space.
 */
const words = ['elma', 'kardan adam', 'ev'];
const drawing = after({ ...offer, choices: words, used: words }, [0, { type: 'pick', index: 0 }]);
/**
 * Seat 1 has found the word while seats 2 and 3 are still guessing, so the drawing goes on.
 */
const found = after(drawing, [1, { type: 'guess', text: 'elma' }]);
const leaveStep = leave(drawing, 2, 1000);
// Besides stopping on a refusal, this check narrows the type, so that `leaveStep.state` can be
// used below.
if (!leaveStep.ok) throw new Error(leaveStep.reason);

test.each<[string, CizView, string]>([
  ['a drawer who is picking a word', viewFor(offer, 0), 'Önce kelimeni seç'],
  ['a player who waits for the word', viewFor(offer, 1), 'Çizim başlayınca yazabilirsin'],
  ['a drawer', viewFor(drawing, 0), 'chat'],
  ['a guesser', viewFor(drawing, 1), 'guess'],
  ['a player who has found the word', viewFor(found, 1), 'Bildin! Diğerlerini bekle'],
  ['a player who has left', viewFor(leaveStep.state, 2), 'İzliyorsun'],
  ['an onlooker', viewFor(drawing, 9), 'İzliyorsun'],
  ['everybody between two drawings', viewFor({ ...found, phase: 'reveal' }, 1), 'Sıradaki çizim birazdan'],
  ['everybody at the end', viewFor({ ...found, phase: 'over', matchOver: true }, 1), 'Oyun bitti'],
])('the guess bar tells %s what they may write', (_who, view, expected) => {
  // The last column holds the reason if the bar is off, and otherwise the kind of the mode. The
  // rows for `reveal` and `over` set the phase by hand and don't play up to it.
  const mode = guessBarMode(view);
  expect(mode.kind === 'off' ? mode.reason : mode.kind).toBe(expected);
});

test('a correct guess is loudest for the player who made it, and the clock ticks for players the table is waiting for', () => {
  // Passes the same view as the earlier and the current one, so the cues come from the events
  // alone.
  const played = (seat: number, ...events: { kind: string }[]) =>
    cizCues(viewFor(found, seat), viewFor(found, seat), events).map(({ name, volume }) => `${name} ${volume}`);
  const correct = { kind: 'correct', seat: 1, order: 1 };
  expect([0, 1, 2].map((seat) => played(seat, correct))).toEqual([['ding 0.5'], ['ding 0.85'], ['ding 0.32']]);
  // A stroke makes no sound, so only the hint is heard.
  expect(played(1, { kind: 'stroke' }, { kind: 'hint' })).toEqual(['cardFlip 0.35']);
  expect(cizCues(null, viewFor(offer, 0), []).map(({ name }) => name)).toEqual(['notify']);
  // Lists the seats whose clock ticks. Seat 9 doesn't exist at this table of four and stands for
  // an onlooker.
  const ticks = (state: CizMatch) => [0, 1, 2, 9].filter((seat) => cizClock(viewFor(state, seat)));
  expect([ticks(offer), ticks(found), ticks({ ...found, phase: 'reveal' })]).toEqual([[0], [0, 2], []]);
});

test('reads out what others write, and of a blocked player only that they found the word', () => {
  useAppStore.setState({ blockedUserIds: ['Oya'] });
  // Gives every kind of event a text, even `correct`, to show that this text isn't read out when
  // the word is found.
  const spokenText = (kind: string, seat: number) =>
    CIZ_SOUNDS.words!({ kind, seat, text: 'lolipop' } as { kind: string }, NAMES[seat], viewFor(found, 0));
  const announced = ['guess', 'chat', 'correct', 'left'].map((kind) => [0, 1, 3].map((seat) => spokenText(kind, seat)));
  // Unblocks before the check, because a failed `expect` throws and would leave the player blocked
  // for the tests that follow.
  useAppStore.setState({ blockedUserIds: [] });
  expect(announced).toEqual([
    [undefined, 'Ece: lolipop', undefined],
    [undefined, 'Ece: lolipop', undefined],
    [undefined, 'Ece bildi', 'Oya bildi'],
    [undefined, undefined, undefined],
  ]);
});

test('the end card names the winners and the players who left', () => {
  // Seat 3 wins with 0 points here, so the winners must come from this list and not from the
  // scores.
  const over = { ...found, phase: 'over', matchOver: true, winners: [1, 3] } as CizMatch;
  // Seat 0 has left, so it is expected in the last row, with `ayrıldı` in place of its points.
  const players = over.players.map((player, seat) => ({ ...player, left: seat === 0 }));
  const { rows, subtitle } = getEndCardContent(viewFor({ ...over, players }, 1), (seat) => NAMES[seat]);
  expect(subtitle).toBe('Kazananlar: Ece, Oya');
  expect(rows.map(({ name, value, win }) => `${name} ${value} ${win}`)).toEqual([
    'Ece 100 puan true',
    'Can 0 puan false',
    'Oya 0 puan true',
    'Ali ayrıldı false',
  ]);
});

let page: ReactTestRenderer;
/**
 * Unmounts the previous page before it mounts the next one. The asynchronous `act` lets effects
 * and settled promises finish before the test goes on.
 */
const show = (element: React.ReactElement) =>
  act(async () => {
    page?.unmount();
    page = create(element);
  });
/**
 * Several nested elements can carry the same label, so this takes the outermost one that has a
 * handler. It searches again on each call, because props read before a render would hold old
 * handlers and values.
 */
const labelled = (label: string): ReactTestInstance =>
  page.root.findAll(({ props }) => props.accessibilityLabel === label && (props.onPress || props.onChangeText))[0];
afterEach(() => act(async () => page?.unmount()));

test('word cards ignore taps before the player has had time to read them, and allow another choice after a refusal', async () => {
  // Collects the resolvers of the pending promises, so that the test decides when a choice is
  // accepted or refused, and in which order.
  const answers: ((isAccepted: boolean) => void)[] = [];
  const onPick = jest.fn((_index: number) => new Promise<boolean>((answer) => answers.push(answer)));
  await show(<ChooseCards words={words} size={300} onPick={onPick} />);
  // This tap comes right after the cards appear and must have no effect. That is why `onPick` is
  // expected to get only 0 and 2, with a single 2 from the last tap.
  await act(async () => labelled('ev kelimesini seç, 2 harf').props.onPress());
  // Waits in real time, since this test has no fake timers. The wait has to be longer than the
  // time for which the cards ignore taps.
  await act(() => new Promise((resolve) => setTimeout(resolve, 550)));
  await act(async () => labelled('elma kelimesini seç, 4 harf').props.onPress());
  // While the choice of `elma` is unanswered, the other cards are disabled too. The refusal below
  // has to enable them again.
  expect(labelled('ev kelimesini seç, 2 harf').props.disabled).toBe(true);
  await act(async () => answers[0](false));
  await act(async () => labelled('ev kelimesini seç, 2 harf').props.onPress());
  expect(onPick.mock.calls).toEqual([[0], [2]]);
});

// Each name is shortened on its own: at 383 the long one loses its surname while `Elif Yıldız`
// stays whole. A single name has more room, so even the long one fits at 292.
test.each([
  ['two names on a small phone', 292, [1, 2], ['Muhammed', 'Elif']],
  ['two names on a larger phone', 383, [1, 2], ['Muhammed', 'Elif Yıldız']],
  ['a single name', 292, [1], ['Muhammed Şükrüoğlu']],
])('the card after a drawing fits %s', async (_who, size, guessed, expected) => {
  const names = ['Ali', 'Muhammed Şükrüoğlu', 'Elif Yıldız', 'Oya'];
  await show(<RevealCard view={{ ...viewFor(found, 3), guessed }} nameOf={(seat) => names[seat]} size={size} />);
  const texts = page.root.findAll(({ type }) => (type as unknown) === 'Text').map(({ props }) => props.children);
  expect(texts.filter((text) => /^(Muhammed|Elif)/.test(text))).toEqual(expected);
});

test('the feed hides the guesses of a blocked player, but not that they found the word', async () => {
  const { chat, players } = viewFor(
    after(
      drawing,
      [1, { type: 'guess', text: 'armut' }],
      [2, { type: 'guess', text: 'erik' }],
      [1, { type: 'guess', text: 'elma' }],
    ),
    3,
  );
  useAppStore.setState({ blockedUserIds: ['Ece'] });
  await show(<CizFeed chat={chat} players={players} me={3} upcoming={[]} emptyText="" />);
  // Host elements have a string as their type. Without that condition, a component and the host
  // element it renders could both count as a line.
  const lines = page.root.findAll(({ type, props }) => typeof type === 'string' && props.accessible === true);
  // The newest line comes first. Ece's `armut` is gone, but her later find stays.
  expect(lines.map(({ props }) => props.accessibilityLabel)).toEqual(['Ece bildi! 100 puan', 'Can: erik']);
});

test('a refused guess returns to the field, unless the player has typed something new', async () => {
  const answers: ((isAccepted: boolean) => void)[] = [];
  const onSend = jest.fn((_text: string) => new Promise<boolean>((answer) => answers.push(answer)));
  const bar = (mode: GuessBarMode) => (
    <CizGuessBar mode={mode} voice="none" onMic={() => {}} onSend={onSend} notice={null} />
  );
  await show(bar({ kind: 'guess' }));
  // A function, so that each check reads the field as it is after the latest render.
  const field = () => labelled('Tahminini yaz').props;
  const write = (text: string) => act(async () => field().onChangeText(text));
  const send = () => act(async () => labelled('Tahmini gönder').props.onPress());
  await write('  elma ');
  await send();
  // The text is sent without its outer spaces, and the field empties before the answer arrives.
  expect([onSend.mock.calls, field().value]).toEqual([[['elma']], '']);
  await act(async () => answers[0](false));
  expect(field().value).toBe('elma');
  await send();
  await write('armut');
  // The second `elma` is refused after `armut` was typed, so the refusal must not overwrite the
  // new text.
  await act(async () => answers[1](false));
  expect(field().value).toBe('armut');
});

test('the word bar shows the length of the word, and offers a hint only to guessers', async () => {
  const texts = async (seat: number, width: number) => {
    const view = viewFor(drawing, seat);
    // `canHint` is set for the drawer as well, so the bar itself has to leave out the button for
    // them.
    await show(<CizWordBar view={view} width={width} drawerName="Ali" canHint hintBusy={false} onHint={() => {}} />);
    const lines = page.root
      .findAll(({ type }) => (type as unknown) === 'Text')
      .map(({ props }) => [props.children].flat(9).join(''));
    return lines.filter((line) => /[A-ZÇĞİÖŞÜ]{3}|harf|İpucu/.test(line));
  };
  expect(await texts(0, 336)).toEqual(['KELİMEN', '(4 harf)']);
  expect(await texts(1, 336)).toEqual(['GİZLİ KELİME', '(4 harf)', 'İpucu']);
  // At 300 the length moves into the heading, where it takes no line of its own.
  expect(await texts(1, 300)).toEqual(['GİZLİ KELİME · 4 HARF', 'İpucu']);
});

/**
 * Runs the hook inside a component, since hooks can't be called directly from a test.
 */
function Word({ match, seat }: { match: CizMatch; seat: number }) {
  useWordReadOut(viewFor(match, seat), 'Ali');
  return null;
}

test("reads out the word's shape and each opening letter to a guesser, and only the word to the drawer", async () => {
  jest.useFakeTimers();
  const hidden = after({ ...offer, choices: words, used: words }, [0, { type: 'pick', index: 1 }]);
  // Hints are indexes that count the space, but the spoken positions count letters only. In
  // `kardan adam`, index 2 is the 3rd letter, R, and index 7 is the 7th letter, A. Seat 1 also
  // holds 2 as its own hint, and it must still be read once.
  const opens = [
    hidden,
    { ...hidden, publicHints: [2] },
    { ...hidden, publicHints: [2, 7], selfHints: [-1, 2, -1, -1] },
  ];
  const announced = async (seat: number) => {
    // `mockClear` returns the mock itself, emptied of the calls made for the previous seat.
    const announce = jest.mocked(AccessibilityInfo.announceForAccessibility).mockClear();
    await show(<Word match={offer} seat={seat} />);
    for (const match of opens) {
      // Updates the mounted component, because `show` would mount a new one and lose what the hook
      // remembers of the earlier match.
      await act(async () => page.update(<Word match={match} seat={seat} />));
      // Moves the fake clock on after each match, so that a delayed announcement comes before the
      // next change and isn't merged with it.
      await act(async () => jest.advanceTimersByTime(400));
    }
    return announce.mock.calls.flat();
  };
  expect(await announced(1)).toEqual(['Ali çiziyor, 10 harfli kelime, 6 + 4', '3. harf R', '3. harf R, 7. harf A']);
  expect(await announced(0)).toEqual(['Kelime: kardan adam']);
  jest.useRealTimers();
});

test("the letter tiles keep their size when the word is found, so the canvas doesn't move", async () => {
  const hidden = after({ ...offer, choices: words, used: words }, [0, { type: 'pick', index: 1 }]);
  const boxes = async (match: CizMatch) => {
    const view = viewFor(match, 1);
    await show(<CizWordBar view={view} width={336} drawerName="Ali" canHint hintBusy={false} onHint={() => {}} />);
    // `deep: false` stops at the first match on each branch, so a tile that passes `char` on to a
    // child counts once.
    return page.root.findAll(({ props }) => props.char, { deep: false }).map(({ props }) => props.size);
  };
  expect(await boxes(after(hidden, [1, { type: 'guess', text: 'kardan adam' }]))).toEqual(await boxes(hidden));
});

test("the player's own seat shows an open microphone even while they are silent", async () => {
  const { players } = viewFor(drawing, 1);
  const crossedOut = async (micOn: boolean) => {
    await show(<CizScoreStrip players={players} me={1} voiceOn micOn={micOn} />);
    return page.root.findAll(({ props }) => props.name === 'micOff', { deep: false }).length;
  };
  // The three other players are crossed out in both cases. The fourth icon is the player's own and
  // appears only when their microphone is off.
  expect([await crossedOut(true), await crossedOut(false)]).toEqual([3, 4]);
});

/**
 * What the hook returned in the latest render of `Probe`. Read it again after each change, as an
 * older value keeps its old state.
 */
let voice: ReturnType<typeof useCizVoice>;
function Probe({ tableId }: { tableId: string }) {
  voice = useCizVoice(tableId);
  return null;
}

test('joins the voice chat of a free table automatically once, and later only on a press', async () => {
  const table = { ready: true, speakers: 'all', perMin: 0, autoListen: false } as const;
  act(() => {
    useCallConfig.setState({ table });
    useAppStore.setState(({ user }) => ({ user: { ...user, isGuest: false } }));
  });
  const setVoice = (state: Partial<ReturnType<typeof useTableVoice.getState>>) =>
    act(async () => useTableVoice.setState({ tableId: 't1', status: 'on', mode: 'talk', ...state }));
  const states: CizVoiceState[] = [];
  await show(<Probe tableId="t1" />);
  // The automatic join goes through `resumeTableVoice`, and a press goes through `joinTableVoice`.
  // The suffix from the mock tells them apart.
  expect(joined.splice(0)).toEqual(['t1 as left']);
  // The store merges each change, so `micOn` is still false in the last two steps. In the last
  // one, the voice chat is on at another table, which counts as off here.
  for (const state of [{ micOn: true }, { micOn: false }, { mode: 'listen' as const }, { tableId: 't2' }]) {
    await setVoice(state);
    states.push(voice.state);
  }
  expect(states).toEqual(['on', 'muted', 'listen', 'off']);
  await setVoice({ status: 'off' });
  // Turning the voice chat off must not set off the automatic join again for the same table.
  expect(joined).toEqual([]);
  voice.press();
  expect(joined.splice(0)).toEqual(['t1']);

  // With a price per minute, moving to another table must not join its voice chat automatically.
  act(() => useCallConfig.setState({ table: { ...table, perMin: 5 } }));
  await act(async () => page.update(<Probe tableId="t3" />));
  expect(joined).toEqual([]);
  await act(async () => page.update(<Probe tableId="t-new-1" />));
  expect(voice.state).toBe('none');
});

// `%j` prints the line break as `\n`, which keeps each test title on one line. The row with the
// emoji checks that the break falls before it and doesn't cut it in two.
test.each([
  ['Elif Yıldız', 'Elif'],
  ['Misafir 4419', 'Misafir\n4419'],
  ['Şehrazat Gül', 'Şehrazat'],
  ['Fatmanur Değirmencioğlu', 'Fat-\nmanur'],
  ['Abdurrahman Gül', 'Abdur-\nrahman'],
  ['ABDÜLKADİR', 'ABDÜL-\nKADİR'],
  ['Canan🌸Umut', 'Canan-\n🌸Umut'],
])('a strip of eight players shows %s as %j', (name, expected) => {
  expect(wrapFirstName(name, 37.8)).toBe(expected);
});

// At 43.6, `Fatmanur` no longer needs the break that it has at 37.8, but `Hüsamettin` is still too
// long.
test('a wider strip fits longer first names on one line', () =>
  expect(['Fatmanur', 'Hüsamettin'].map((name) => wrapFirstName(name, 43.6))).toEqual(['Fatmanur', 'Hüsa-\nmettin']));
