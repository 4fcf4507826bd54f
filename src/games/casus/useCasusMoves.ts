import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { isLocalMessage } from '../../core/localMessages';
import { sendGameAction } from '../../core/service/gameSession';
import type { ChatLineData } from '../../table/match/tableChat';
import { type CasusView, legalFromView } from './rules/view';
import { canGuess, seatAction } from './viewTexts';

/** Returns what the player may do, whom they have chosen, and what a tap on a seat does. */
export function useCasusMoves(view: CasusView) {
  const legal = useMemo(() => legalFromView(view), [view]);
  /** The player's vote, shown from the tap until it fails, or until the service accepts it and sends a newer view. */
  const [tapped, setTapped] = useState<{ seq: number; seat: number; isPending: boolean } | null>(null);
  // While the vote is in flight, show the tapped seat as chosen. In the meantime, another player's vote can bring a new
  // view that doesn't include this vote yet.
  const chosen = tapped && (tapped.isPending || tapped.seq === view.seq) ? tapped.seat : view.myVote;
  const pick = view.phase === 'vote' ? chosen : null;

  const latest = useRef({ seq: view.seq, legal, tapped });
  latest.current = { seq: view.seq, legal, tapped };
  const isAsking = useRef(false);
  const press = useCallback((seat: number) => {
    const { seq, legal: allowed, tapped: lastTap } = latest.current;
    const action = seatAction(allowed, seat);
    // Ignores a second tap while the first one is being sent, unless it changes a vote. A question can't be taken back,
    // and the service would refuse a repeated vote if the first one has ended the voting.
    if (!action || (action.type === 'ask' ? isAsking.current : lastTap?.isPending && lastTap.seat === seat)) return;
    isAsking.current = action.type === 'ask';
    const choice = { seq, seat, isPending: true };
    if (action.type === 'vote') setTapped(choice);
    void sendGameAction(action).then(({ ok }) => {
      isAsking.current = false;
      // A vote that the service hasn't accepted must not look as if it counted.
      const answered = ok ? { ...choice, isPending: false } : null;
      setTapped((now) => (now === choice ? answered : now));
    });
  }, []);

  return { legal, pick, press, mayGuess: canGuess(legal) };
}

/**
 * Controls the sheet in which a spy guesses the place. The sheet opens automatically for a caught spy, and closes when
 * the player can no longer guess.
 */
export function usePlaceGuessSheet({ phase, lastChanceSeat, mySeat }: CasusView, mayGuess: boolean) {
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

export interface CentreMessageContent {
  text: string;
  /** Written by the player who has to answer now */
  isAnswer?: boolean;
}

/**
 * Returns the written message to show in the middle of the table, or undefined if there is none:
 * - During a vote, the latest message that any player has written since it began, with their name.
 * - During the questions, the latest message that the asker has written for the current one. Until the asker has chosen
 *   a player, this may still be their answer to the previous question. During that time, the asker sees no message.
 * - If the asker has written nothing for the current question, what the player who was asked has last written in
 *   response. They may have written that they didn't hear the question.
 */
export function useCentreMessage(
  { phase, players, mySeat, asker, target }: CasusView,
  { lines, loaded }: { lines: readonly ChatLineData[]; loaded: boolean },
): CentreMessageContent | undefined {
  /**
   * `answered` is the seat that was asked in the previous step. `before` contains the older messages, which don't
   * belong to the current step.
   */
  const [step, setStep] = useState({ phase, target, answered: target, before: lines, loaded });
  // The player's own messages come back from the service under other ids.
  const isKnown = ({ id, text }: ChatLineData) =>
    step.before.some((line) => line.id === id || (isLocalMessage(line) && line.text === text));
  const newLines = lines.filter((line) => !isKnown(line));
  const linesOf = (seat: number | null) => {
    if (seat === null) return [];
    const { id, name } = players[seat];
    // Compares ids, because two players may have the same name.
    const isTheirs = ({ userId }: ChatLineData) => (userId === undefined ? seat === mySeat : userId === id);
    return newLines.filter((line) => isTheirs(line) && line.text.startsWith(`${name}: `));
  };
  const byAsker = linesOf(asker);
  if (step.loaded !== loaded) {
    // Messages from before the player opened the table are history.
    setStep({ ...step, before: lines, loaded });
  } else if (step.phase !== phase || step.target !== target) {
    // Some players write their question before they tap the player they ask, so keep the asker's questions. But if the
    // asker has just answered somebody, their first message was probably the answer and not a question.
    const questions = byAsker.slice(step.answered === asker ? 1 : 0).filter(({ text }) => text.includes('?'));
    const keptLines = target === null ? byAsker.slice(-1) : questions;
    const before = step.phase === phase ? lines.filter((line) => !keptLines.includes(line)) : lines;
    setStep({ phase, target, answered: step.target, before, loaded });
  }
  if (phase === 'vote') return newLines.at(-1);
  // A player whose turn it is to ask needs a suggestion more than their own words.
  if (phase !== 'questions' || asker === null || (asker === mySeat && target === null)) return undefined;
  const writer = byAsker.length > 0 || target === null ? asker : target;
  const line = linesOf(writer).at(-1);
  return line && { text: line.text.slice(`${players[writer].name}: `.length), isAnswer: writer === target };
}
