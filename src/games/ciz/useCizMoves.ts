import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { sendGameAction, useGameSession } from '../../core/service/gameSession';
import { serviceNow } from '../../table/match/serviceClock';
import type { CizCanvasStore } from './canvasStore';
import { DrawingSender } from './drawingSender';
import type { GuessBarMode, GuessFeedback } from './GuessBar';
import { cleanText, containsWord, isCorrectGuess, isNearGuess, normalizeGuess } from './rules/guess';
import { type CizView, legalFromView } from './rules/view';

const WARNING_MS = 2600;
const BANNER_MS = 2400;
/** The pen stops this many milliseconds before the time is up, because later strokes could arrive too late. */
const SEND_MARGIN_MS = 100;

/** A state that resets to null after `ms`. A newer value restarts the timer. */
function useFleeting<Value>(ms: number) {
  const [value, show] = useState<Value | null>(null);
  useEffect(() => {
    if (value === null) return;
    const timer = setTimeout(() => show(null), ms);
    return () => clearTimeout(timer);
  }, [value, ms]);
  return [value, show] as const;
}

/** Returns what the player may do at the table, the functions that do it, and the feedback on what they write. */
export function useCizMoves(view: CizView, store: CizCanvasStore) {
  const legal = useMemo(() => legalFromView(view), [view]);
  const latest = useRef(view);
  latest.current = view;
  const [hintBusy, setHintBusy] = useState(false);
  const [warning, warn] = useFleeting<{ text: string }>(WARNING_MS);

  const pick = useCallback(async (index: number) => (await sendGameAction({ type: 'pick', index })).ok, []);
  const hint = useCallback(async () => {
    setHintBusy(true);
    await sendGameAction({ type: 'hint' });
    setHintBusy(false);
  }, []);
  const write = useCallback(
    async (typed: string) => {
      const { isDrawer, word } = latest.current;
      const text = cleanText(typed);
      if (normalizeGuess(text) === '') return false;
      if (isDrawer && word && (containsWord(text, word) || isCorrectGuess(text, word) || isNearGuess(text, word))) {
        warn({ text: 'Kelimeyi yazamazsın' });
        return false;
      }
      return (await sendGameAction({ type: 'guess', text })).ok;
    },
    [warn],
  );

  const near = legal.guess ? view.myFeedback : null;
  const notice = useMemo((): GuessFeedback | null => {
    if (warning) return { tone: 'warn', text: warning.text };
    return near ? { tone: 'near', text: `“${near.text}” çok yakın!` } : null;
  }, [warning, near]);
  const mode = useMemo(() => guessBarMode(view), [view]);
  return { legal, pick, hint, hintBusy, write, notice, mode, drawing: useDrawing(view, store), found: useFound(view) };
}

// Constants, because a new object would re-render the guess bar with every guess.
const GUESS: GuessBarMode = { kind: 'guess' };
const CHAT: GuessBarMode = { kind: 'chat' };

/** Returns what the player may write now, or the reason why they may not write. */
export function guessBarMode(view: CizView): GuessBarMode {
  const { guess, write } = legalFromView(view);
  if (guess) return GUESS;
  if (write) return CHAT;
  const me = view.players[view.me];
  const off = (reason: string): GuessBarMode => ({ kind: 'off', reason });
  if (!me || me.left) return off('İzliyorsun');
  switch (view.phase) {
    case 'draw':
      return off('Bildin! Diğerlerini bekle');
    case 'choose':
      return off(view.isDrawer ? 'Önce kelimeni seç' : 'Çizim başlayınca yazabilirsin');
    case 'reveal':
      return off('Sıradaki çizim birazdan');
    case 'over':
      return off('Oyun bitti');
  }
}

/**
 * Whether the drawing has ended. The last correct guess can end it while a piece of a line is still in flight. The
 * service then refuses that piece, and the drawer doesn't need an error message.
 */
const isDrawingOver = () => (useGameSession.getState().view as CizView | null)?.phase !== 'draw';

/** Returns the functions that send what the player draws, and `timeOk`, which tells whether enough time is left. */
function useDrawing({ drawNo, phase, serverNow, phaseEnd }: CizView, store: CizCanvasStore) {
  const [sender] = useState(() => new DrawingSender(store, (action) => sendGameAction(action, isDrawingOver)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each drawing starts with an empty queue
  useEffect(() => () => sender.forget(), [sender, drawNo]);
  useEffect(() => {
    if (phase !== 'draw') sender.stop();
  }, [sender, phase]);

  const timeOk = useCallback(
    () => !serverNow || !phaseEnd || serviceNow(serverNow) < phaseEnd - SEND_MARGIN_MS,
    [serverNow, phaseEnd],
  );
  const calls = useMemo(
    () => ({
      onPiece: sender.draw.bind(sender),
      undo: () => sender.undo(),
      clear: () => sender.clear(),
    }),
    [sender],
  );
  return { timeOk, ...calls };
}

/** Returns the points for a word that the player has just found, and null again after a moment. */
function useFound({ drawNo, players, me }: CizView) {
  const [found, show] = useFleeting<{ drawNo: number; points: number }>(BANNER_MS);
  const { guessed = false, gain = 0 } = players[me] ?? {};
  const before = useRef({ drawNo, guessed });
  useEffect(() => {
    const wasGuessing = before.current.drawNo === drawNo && !before.current.guessed;
    before.current = { drawNo, guessed };
    if (wasGuessing && guessed) show({ drawNo, points: gain });
  }, [drawNo, guessed, gain, show]);
  return found;
}
