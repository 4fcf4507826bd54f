/*
 * Moves the match from one state to the next without changing the state it was given: a step
 * returns either the new state with its events or a refusal. Players' actions come in through
 * `applyAction`, departures through `leave`, and the passing of time through `tick`, which has to
 * be called once `deadline` is reached. A drawing runs from `startDrawing` (choose) through
 * `startDraw` (draw) to `reveal`, and `advance` then starts the next one or ends the match. These
 * helpers pass a `Progress` along, so one step can go through several of them and collect their
 * events in order. The time is an argument, and random choices after the setup come from the seed
 * in the state.
 */
import { accept, type MatchSetup, refuse, replaceAt, type StepResult } from '../../engine';
import type { Rng } from '../../random';
import { cleanText, containsWord, isCorrectGuess, isNearGuess, letterCount, normalizeGuess } from './guess';
import {
  activeSeats,
  allGuessed,
  CIZ_CHAT_MAX,
  CIZ_CHOOSE_MS,
  CIZ_GUESS_MAX,
  CIZ_MAX_GUESS_BACKLOG_MS,
  CIZ_MAX_STROKES,
  CIZ_REVEAL_MS,
  type CizChatEntry,
  type CizMatch,
  type CizStroke,
  createUnstartedMatch,
  drawerPoints,
  freshDrawingFields,
  guessPoints,
  isInt,
  isStroke,
  maxPublicHints,
  openFor,
  pickChoices,
  pickHidden,
  roundOrder,
} from './match';
import { topSeats } from './ranking';

/**
 * A request from one seat. It carries neither the seat nor the time; `applyAction` takes both as
 * separate arguments.
 */
export type CizAction =
  | { type: 'pick'; index: number }
  | { type: 'stroke'; s: CizStroke }
  | { type: 'undo' }
  | { type: 'clear' }
  | { type: 'hint' }
  | { type: 'guess'; text: string };

/** Events go to every phone, so none may reveal a word or a letter that isn't open to everybody. */
export type CizEvent =
  | { kind: 'choose'; drawer: number; round: number; drawNo: number }
  | { kind: 'draw'; drawer: number; letters: number }
  | { kind: 'stroke'; s: CizStroke }
  | { kind: 'undo' | 'clear' }
  | { kind: 'chat' | 'guess'; seat: number; text: string }
  | { kind: 'correct'; seat: number; order: number }
  | { kind: 'reveal'; word: string; gains: number[] }
  | { kind: 'hint'; count: number }
  | { kind: 'self_hint' | 'left'; seat: number }
  | { kind: 'over'; winners: number[] };

type Step = StepResult<CizMatch, CizEvent>;

/** A step in progress: the match so far, and all events up to now */
interface Progress {
  state: CizMatch;
  /**
   * In the order in which things happened. Helpers that receive the list return a copy with their
   * own event at the end, so 'left' comes before the 'reveal' or 'over' that it causes.
   */
  events: CizEvent[];
}

/** Rejects longer requests, which no phone sends. `write` checks the real limit after it has cleaned the text. */
const MAX_RAW_GUESS_LENGTH = 200;

/**
 * Checks only the shape of a request. Whether the action fits the phase, the seat and the time is
 * decided in `applyAction` and its handlers.
 */
export function isAction(value: unknown): value is CizAction {
  if (typeof value !== 'object' || value === null) return false;
  const { type, index, s, text } = value as Record<string, unknown>;
  switch (type) {
    case 'pick':
      return isInt(index, 0, 2);
    case 'stroke':
      return isStroke(s);
    case 'guess':
      // `length` counts UTF-16 units while `write` counts code points, so 40 emoji of two units
      // each have length 80 here and still pass both checks.
      return typeof text === 'string' && isInt(text.length, 1, MAX_RAW_GUESS_LENGTH);
    default:
      return type === 'undo' || type === 'clear' || type === 'hint';
  }
}

/** Starts a match by offering the first drawer three words. A match with fewer than two players is over immediately. */
export function newMatch(setup: MatchSetup, rng: Rng, now: number): CizMatch {
  const state = createUnstartedMatch(setup, rng);
  // Has to come before `roundOrder`, which returns an empty list for an empty table and would
  // leave no drawer.
  if (state.players.length < 2) return endMatch(state, []).state;
  // Nobody has left yet, so the order holds every seat. With four players and starter 2 it is 2,
  // 3, 0, 1: seat 2 draws and the queue is 3, 0, 1.
  const [drawer, ...queue] = roundOrder(state);
  return startDrawing({ ...state, drawer, queue }, now, []).state;
}

/**
 * Refuses whatever no phase allows: a finished match, an unknown seat, a player who left. The
 * handlers check the phase, the role and, except for `pick`, the time.
 */
export function applyAction(state: CizMatch, seat: number, action: CizAction, now: number): Step {
  const reason = whyNoPlayer(state, seat);
  if (reason) return refuse(reason);
  if (state.players[seat].left) return refuse('Masadan ayrıldın.');
  switch (action.type) {
    case 'pick':
      return pick(state, seat, action.index, now);
    case 'stroke':
    case 'undo':
    case 'clear':
      return draw(state, seat, action, now);
    case 'guess':
      return write(state, seat, action.text, now);
    case 'hint':
      return takeHint(state, seat, now);
    default:
      return refuse('Geçersiz hamle.');
  }
}

/** Performs the step that is due at the match's deadline. */
export function tick(state: CizMatch, now: number): Step {
  const { phase, deadline } = state;
  if (phase === 'over' || deadline === null) return refuse('Oyun bitti.');
  if (now < deadline) return refuse('Süre dolmadı.');
  // Nobody picked in time, so the first word is taken. The drawing is timed from `now`, so a late
  // tick doesn't shorten it.
  if (phase === 'choose') return acceptProgress(state, startDraw(state, 0, now, []));
  if (phase === 'reveal') return acceptProgress(state, advance(state, now, []));
  // In the draw phase the deadline is the next hint or the end. With `drawStart` 0, `drawMs`
  // 80,000 and a word of four letters, hints are due at 40,000 and 60,000. A tick at 65,000 opens
  // both and moves the deadline to 80,000.
  const afterHints = openDueHints(state, now);
  if (now >= state.drawEnd) return acceptProgress(state, reveal(afterHints.state, now, afterHints.events));
  return acceptProgress(state, {
    state: { ...afterHints.state, deadline: afterHints.state.hintTimes[0] ?? state.drawEnd },
    events: afterHints.events,
  });
}

export function leave(before: CizMatch, seat: number, now: number): Step {
  const reason = whyNoPlayer(before, seat);
  if (reason) return refuse(reason);
  if (before.players[seat].left) return refuse('Zaten ayrıldın.');

  const { phase, drawer } = before;
  // The player is marked, not removed, because seats are indexes into `players`, `gains`, `near`
  // and `selfHints`.
  const state: CizMatch = {
    ...before,
    players: replaceAt(before.players, seat, { ...before.players[seat], left: true }),
    near: replaceAt(before.near, seat, null),
    queue: before.queue.filter((other) => other !== seat),
  };
  const events: CizEvent[] = [{ kind: 'left', seat }];
  if (activeSeats(state).length < 2) return acceptProgress(before, endMatch(state, events));
  // No word has been chosen yet, so there is nothing to reveal and the next drawer's turn starts
  // at once.
  if (phase === 'choose' && seat === drawer) return acceptProgress(before, advance(state, now, events));
  // The drawing ends early if its drawer leaves, or if nobody who stays is still guessing.
  const isPointless = seat === drawer || allGuessed(state);
  // In the other cases the phase and its deadline stay as they are, and `tick` carries on from
  // there.
  return acceptProgress(before, phase === 'draw' && isPointless ? reveal(state, now, events) : { state, events });
}

const acceptProgress = (before: CizMatch, { state, events }: Progress): Step => accept(before, state, events);

function whyNoPlayer({ phase, players }: CizMatch, seat: number): string | null {
  // Comes first, so after the end everybody gets this answer, even somebody without a seat.
  if (phase === 'over') return 'Oyun bitti.';
  return players[seat] ? null : 'Bu masada oyuncu değilsin.';
}

function endMatch(state: CizMatch, events: CizEvent[]): Progress {
  // Several seats win if they share the highest score. Players who left are not counted.
  const winners = topSeats(state.players);
  return {
    state: {
      ...state,
      phase: 'over',
      deadline: null,
      matchOver: true,
      choices: [],
      hintTimes: [],
      queue: [],
      winners,
    },
    events: [...events, { kind: 'over', winners }],
  };
}

function reveal(state: CizMatch, now: number, events: CizEvent[]): Progress {
  // The word and the strokes stay in the state until `startDrawing` resets them, so they can still
  // be shown during the reveal.
  return {
    state: { ...state, phase: 'reveal', deadline: now + CIZ_REVEAL_MS, hintTimes: [] },
    events: [...events, { kind: 'reveal', word: state.word ?? '', gains: [...state.gains] }],
  };
}

/** Starts the next drawing by offering its drawer three words. */
function startDrawing(state: CizMatch, now: number, events: CizEvent[]): Progress {
  const { players, wordLevel, used, drawer, round } = state;
  // The returned seed has to be stored with the words. Otherwise the next random choice would
  // repeat the same number.
  const { words, seed } = pickChoices(wordLevel, used, state.seed);
  const drawNo = state.drawNo + 1;
  return {
    state: {
      ...state,
      ...freshDrawingFields(players),
      phase: 'choose',
      deadline: now + CIZ_CHOOSE_MS,
      drawNo,
      choices: words,
      word: null,
      used: [...used, ...words.filter((word) => !used.includes(word))],
      seed,
    },
    events: [...events, { kind: 'choose', drawer, round, drawNo }],
  };
}

/**
 * `index` must be valid: `pick` checks it, and `tick` passes 0.
 */
function startDraw(state: CizMatch, index: number, drawStart: number, events: CizEvent[]): Progress {
  const { choices, drawMs, drawer } = state;
  const word = choices[index];
  const drawEnd = drawStart + drawMs;
  // A word of three letters keeps only the hint at half time. A shorter one keeps none, and the
  // deadline is then the end of the drawing.
  const hintTimes = [drawStart + drawMs / 2, drawStart + (drawMs * 3) / 4].slice(0, maxPublicHints(word));
  return {
    state: {
      ...state,
      phase: 'draw',
      deadline: hintTimes[0] ?? drawEnd,
      choices: [],
      word,
      drawStart,
      drawEnd,
      hintTimes,
    },
    events: [...events, { kind: 'draw', drawer, letters: letterCount(word) }],
  };
}

/** Moves on to the next drawer, the next round or the end of the match. */
function advance(state: CizMatch, now: number, events: CizEvent[]): Progress {
  // With at least two active seats `roundOrder` can't be empty, so `drawer` below is a real seat.
  if (activeSeats(state).length < 2) return endMatch(state, events);
  let { round } = state;
  let order = state.queue.filter((seat) => !state.players[seat].left);
  // Everybody in this round has drawn. After round 3 of 3, `round` becomes 4 and the match ends;
  // otherwise the order is built anew without those who left.
  if (order.length === 0) {
    round++;
    if (round > state.totalRounds) return endMatch(state, events);
    order = roundOrder(state);
  }
  const [drawer, ...queue] = order;
  return startDrawing({ ...state, round, drawer, queue }, now, events);
}

/** Opens every letter whose time has come. If the tick is late, that can be more than one. */
function openDueHints(before: CizMatch, now: number): Progress {
  const word = before.word ?? '';
  // A shallow copy, so the fields may be reassigned below. Arrays are replaced rather than pushed
  // to, because `before` still shares them.
  const state = { ...before, hintTimes: before.hintTimes.filter((time) => time > now) };
  const events: CizEvent[] = [];
  for (let due = before.hintTimes.length - state.hintTimes.length; due > 0; due--) {
    if (state.publicHints.length >= maxPublicHints(word)) break;
    // Letters that seats opened for themselves are ignored here. One of them may open to
    // everybody, and `openFor` then counts it once.
    const letter = pickHidden(word, state.publicHints, state.seed);
    if (!letter) break;
    state.publicHints = [...state.publicHints, letter.index];
    state.seed = letter.seed;
    events.push({ kind: 'hint', count: state.publicHints.length });
  }
  return { state, events };
}

function pick(state: CizMatch, seat: number, index: number, now: number): Step {
  if (state.phase !== 'choose') return refuse('Şu an kelime seçilmiyor.');
  if (seat !== state.drawer) return refuse('Kelimeyi yalnız çizen seçer.');
  if (!isInt(index, 0, state.choices.length - 1)) return refuse('Bu kelime seçilemez.');
  return acceptProgress(state, startDraw(state, index, now, []));
}

type DrawAction = Extract<CizAction, { type: 'stroke' | 'undo' | 'clear' }>;

/** Changes the drawing. Strokes arrive many times a second, so the phones receive only the event, not a new view. */
function draw(state: CizMatch, seat: number, action: DrawAction, now: number): Step {
  const { phase, drawer, drawEnd, strokes } = state;
  if (phase !== 'draw') return refuse('Şu an çizim yapılmıyor.');
  if (seat !== drawer) return refuse('Yalnız çizen çizebilir.');
  // The phase stays 'draw' until a tick arrives, so the time has to be checked here too.
  if (now >= drawEnd) return refuse('Süre doldu.');
  const acceptStrokes = (next: CizStroke[], event: CizEvent): Step => ({
    ...accept(state, { strokes: next }, [event]),
    light: true,
  });

  if (action.type === 'clear') {
    return strokes.length > 0 ? acceptStrokes([], { kind: 'clear' }) : refuse('Tuval zaten boş.');
  }
  if (action.type === 'undo') {
    return strokes.length > 0
      ? acceptStrokes(strokes.slice(0, -1), { kind: 'undo' })
      : refuse('Geri alınacak çizgi yok.');
  }
  if (!isStroke(action.s)) return refuse('Çizgi geçersiz.');
  if (strokes.length >= CIZ_MAX_STROKES) return refuse('Bu çizimde daha fazla çizgi çizemezsin.');
  const { c, w, e, p } = action.s;
  // Copies just the known fields, because `isStroke` accepts objects with additional ones, and
  // these would otherwise reach the state and every phone.
  const stroke = { c, w, e, p: [...p] };
  return acceptStrokes([...strokes, stroke], { kind: 'stroke', s: stroke });
}

/** Adds a line to the chat, and drops the oldest line if the chat is full. */
function addChatLine(state: CizMatch, line: Omit<CizChatEntry, 'id'>): Pick<CizMatch, 'chat' | 'chatId'> {
  // Ids keep counting when old lines are dropped and when a new drawing starts, so no two lines of
  // a match share one.
  const chatId = state.chatId + 1;
  return { chat: [...state.chat, { id: chatId, ...line }].slice(-CIZ_CHAT_MAX), chatId };
}

/** Handles a guess, or a message from the drawer. */
function write(before: CizMatch, seat: number, typed: string, now: number): Step {
  const { phase, word, drawEnd, drawer, guessed, players } = before;
  if (phase !== 'draw' || !word) return refuse('Şu an tahmin yazılamaz.');
  if (now >= drawEnd) return refuse('Süre doldu.');
  const text = cleanText(typed);
  // Refuses texts of nothing but punctuation, such as “!!!”. It also guarantees at least one word
  // for the count below.
  if (normalizeGuess(text) === '') return refuse('Boş mesaj gönderilemez.');
  if ([...text].length > CIZ_GUESS_MAX) return refuse(`En çok ${CIZ_GUESS_MAX} harf yazabilirsin.`);
  if (guessed.includes(seat)) return refuse('Kelimeyi bildin; diğerlerini bekle.');
  const startsAt = Math.max(now, players[seat].writesUntil ?? 0);
  if (startsAt - now >= CIZ_MAX_GUESS_BACKLOG_MS) return refuse('Çok hızlı yazıyorsun. Biraz bekle.');
  // Separators become spaces, so “a-b-c” costs three seconds. Sent at 5000 without a backlog, it
  // sets `writesUntil` to 8000; a one-word text at 6000 then makes it 9000. A refused text costs
  // nothing, because this state is dropped.
  const writesUntil = startsAt + 1000 * normalizeGuess(text).split(' ').length;
  const state = { ...before, players: replaceAt(players, seat, { ...players[seat], writesUntil }) };

  const correct = isCorrectGuess(text, word);
  const near = isNearGuess(text, word);
  const hasWord = containsWord(text, word);
  if (seat === drawer) {
    // `near` compares the whole message. If the word is “kalem”, the drawer can't send “kale”
    // either.
    if (hasWord || correct || near) return refuse('Kelimeyi yazamazsın.');
    return accept(state, addChatLine(state, { seat, kind: 'chat', text }), [{ kind: 'chat', seat, text }]);
  }
  // Must come before the next check, because a correct guess contains the word too.
  if (correct) return findWord(state, seat, now);
  // The guess contains the word and something else. In the chat, it would give the word away to everybody.
  if (hasWord) return refuse('Tahminini yalnız kelime olarak yaz.');
  // `near` is left out of the event, which goes to every phone. `viewFor` shows the mark to the
  // writer alone.
  const line = addChatLine(state, { seat, kind: 'guess', text, ...(near && { near }) });
  return accept(state, { ...line, near: replaceAt(state.near, seat, near ? text : null) }, [
    { kind: 'guess', seat, text },
  ]);
}

function findWord(before: CizMatch, seat: number, now: number): Step {
  const { drawer, selfHints } = before;
  // Players who found the word and then left still count, so later ones don't move up.
  const order = before.guessed.length + 1;
  const points = guessPoints(order, selfHints[seat] >= 0);
  // The drawer's gain is replaced, not added to, since `drawerPoints` returns the total. For the
  // second finder without a hint, the gains become 80 and, for the drawer, 50 instead of 25.
  // Scores grow by the difference from the old gains: 80 and 25.
  const gains = replaceAt(replaceAt(before.gains, seat, points), drawer, drawerPoints(order));
  const state: CizMatch = {
    ...before,
    ...addChatLine(before, { seat, kind: 'correct', text: '', points }),
    gains,
    players: before.players.map((player, index) => ({
      ...player,
      score: player.score + gains[index] - before.gains[index],
    })),
    near: replaceAt(before.near, seat, null),
    guessed: [...before.guessed, seat],
  };
  const events: CizEvent[] = [{ kind: 'correct', seat, order }];
  // Needs the new state, in which this seat is already in `guessed`.
  return acceptProgress(before, allGuessed(state) ? reveal(state, now, events) : { state, events });
}

/** Opens a letter for this seat only. */
function takeHint(state: CizMatch, seat: number, now: number): Step {
  const { phase, word, drawEnd, drawer, guessed, selfHints, seed } = state;
  if (phase !== 'draw' || !word) return refuse('Şu an ipucu alınamaz.');
  if (now >= drawEnd) return refuse('Süre doldu.');
  if (seat === drawer) return refuse('Çizen ipucu alamaz.');
  if (guessed.includes(seat)) return refuse('Kelimeyi zaten bildin.');
  if (selfHints[seat] >= 0) return refuse('Bu çizimde ipucunu kullandın.');
  const open = openFor(state, seat);
  // At least two letters must be hidden, so that one stays hidden afterwards. That also holds once
  // all public hints are open: they leave two letters, and this hint takes at most one of them.
  const letter = letterCount(word) - open.length < 2 ? null : pickHidden(word, open, seed);
  if (!letter) return refuse('Açılacak harf kalmadı.');
  // The event tells that a hint was taken but not which letter. The position is only in
  // `selfHints`, from which `openFor` builds this seat's mask.
  return accept(state, { selfHints: replaceAt(selfHints, seat, letter.index), seed: letter.seed }, [
    { kind: 'self_hint', seat },
  ]);
}
