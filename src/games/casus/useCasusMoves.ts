import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { isOwnLine } from '../../core/ownLines';
import { sendGameAction } from '../../core/service/gameSession';
import type { ChatLine } from '../../table/match/tableChat';
import { type CasusView, legalFromView } from './rules/view';
import { canGuess, seatAction } from './viewTexts';

/** What the player may do, has chosen, and does by touching a seat. */
export function useCasusMoves(view: CasusView) {
  const legal = useMemo(() => legalFromView(view), [view]);
  /** Shown at once, until a newer view says what the service has taken. */
  const [tapped, setTapped] = useState<{ seq: number; seat: number; underway: boolean } | null>(null);
  // Others vote at the same moment, and their views know nothing yet of what is still on its way.
  const chosen = tapped && (tapped.underway || tapped.seq === view.seq) ? tapped.seat : view.myVote;
  const pick = view.phase === 'vote' ? chosen : null;

  const now = useRef({ seq: view.seq, legal, tapped });
  now.current = { seq: view.seq, legal, tapped };
  const asking = useRef(false);
  const press = useCallback((seat: number) => {
    const { seq, legal: allowed, tapped: latest } = now.current;
    const action = seatAction(allowed, seat);
    // A question can't be taken back, and the last vote ends the voting: a hasty second tap would only be refused.
    if (!action || (action.type === 'ask' ? asking.current : latest?.underway && latest.seat === seat)) return;
    asking.current = action.type === 'ask';
    const choice = { seq, seat, underway: true };
    if (action.type === 'vote') setTapped(choice);
    void sendGameAction(action).then(({ ok }) => {
      asking.current = false;
      // A vote that never arrived must not look as if it counted.
      const answered = ok ? { ...choice, underway: false } : null;
      setTapped((latest) => (latest === choice ? answered : latest));
    });
  }, []);

  return { legal, pick, press, mayGuess: canGuess(legal) };
}

/** The sheet in which a spy names the place. It opens by itself for one who was caught, and closes with the chance. */
export function useGuessSheet({ phase, lastChanceSeat, mySeat }: CasusView, mayGuess: boolean) {
  const [open, setOpen] = useState(false);
  const caught = phase === 'lastChance' && lastChanceSeat === mySeat;
  useEffect(() => {
    if (caught) setOpen(true);
  }, [caught]);
  useEffect(() => {
    if (!mayGuess) setOpen(false);
  }, [mayGuess]);
  const guess = (place: string) => {
    setOpen(false);
    void sendGameAction({ type: 'guess', place });
  };
  return { isOpen: open && mayGuess, caught, open: () => setOpen(true), close: () => setOpen(false), guess };
}

export interface WrittenWords {
  text: string;
  /** Written by the one who was asked. */
  isAnswer?: boolean;
}

/**
 * What was written last about what goes on: in a vote by anybody, with their name, and in a question by whoever asks. Until
 * that is put, it is what they have answered themselves. When the question was spoken, it is what the one who was asked
 * writes, who may not have heard it. Nothing when people speak.
 */
export function useWrittenWords(
  { phase, players, mySeat, asker, target }: CasusView,
  { lines, loaded }: { lines: readonly ChatLine[]; loaded: boolean },
): WrittenWords | undefined {
  /** `answered` is whoever was asked in the step before. */
  const [step, setStep] = useState({ phase, target, answered: target, before: lines, loaded });
  // The player's own lines come back from the service under other ids.
  const isKnown = ({ id, text }: ChatLine) =>
    step.before.some((line) => line.id === id || (isOwnLine(line) && line.text === text));
  const fresh = lines.filter((line) => !isKnown(line));
  const linesOf = (seat: number | null) => {
    if (seat === null) return [];
    const { id, name } = players[seat];
    // Two may have the same name.
    const isTheirs = ({ userId }: ChatLine) => (userId === undefined ? seat === mySeat : userId === id);
    return fresh.filter((line) => isTheirs(line) && line.text.startsWith(`${name}: `));
  };
  const byAsker = linesOf(asker);
  if (step.loaded !== loaded) {
    // What was said before the player came, or came back, is history.
    setStep({ ...step, before: lines, loaded });
  } else if (step.phase !== phase || step.target !== target) {
    // Some write their question first, and then touch whom they ask. But the first thing they wrote was their answer.
    const questions = byAsker.slice(step.answered === asker ? 1 : 0).filter(({ text }) => text.includes('?'));
    const stay = target === null ? byAsker.slice(-1) : questions;
    const before = step.phase === phase ? lines.filter((line) => !stay.includes(line)) : lines;
    setStep({ phase, target, answered: step.target, before, loaded });
  }
  if (phase === 'vote') return fresh.at(-1);
  // Whoever is to ask needs an idea more than their own words.
  if (phase !== 'questions' || asker === null || (asker === mySeat && target === null)) return undefined;
  const writer = byAsker.length > 0 || target === null ? asker : target;
  const line = linesOf(writer).at(-1);
  return line && { text: line.text.slice(`${players[writer].name}: `.length), isAnswer: writer === target };
}
