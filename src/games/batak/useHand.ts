import { useCallback, useMemo, useState } from 'react';
import { useSharedValue } from 'react-native-reanimated';
import { useShownItemTimeout } from '../../table/match/tableEvents';
import { useSystemReducedMotion } from '../../ui/reducedMotion';
import { useLatest } from '../../ui/useLatest';
import { useCardPlayHandlers } from '../cards/cardPlays';
import { shake } from '../cards/layers';
import type { BatakCard } from './rules/cards';
import { type BatakView, legalFromView, whyNotFromView } from './rules/view';

const WRONG_MARK_MS = 900;

const playableIds = (view: BatakView) => legalFromView(view).cards;
const isPlaying = ({ phase, stage }: BatakView) => phase === 'playing' && stage === 'play';
const hasToPlay = (view: BatakView) => isPlaying(view) && view.turn === view.mySeat;

/**
 * Returns the state of the player's hand and the functions to play from it. Playing a card takes two taps or a drag.
 * The first tap selects the card, which is possible even before the player's turn, and the second tap plays it. `warn`
 * shows why a card may not be played, and `shakeBy` is how far a refused card shakes.
 */
export function useHand(view: BatakView, warn: (text: string) => void, shakeBy: number) {
  const latest = useLatest(view);
  const plays = useCardPlayHandlers(view, playableIds);
  const reduced = useSystemReducedMotion();
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [wrong, setWrong] = useState<{ id: string } | null>(null);
  const shaking = useSharedValue(0);
  useShownItemTimeout(wrong, WRONG_MARK_MS, (done) => setWrong((now) => (now === done ? null : now)));

  const isStillSelected =
    isPlaying(view) &&
    view.myHand.some((card) => card.id === chosenId) &&
    (!hasToPlay(view) || playableIds(view).includes(chosenId!));
  // Forget a selected card that has left the hand or can't be played on this turn. Otherwise it could be selected again
  // later.
  if (chosenId && !isStillSelected) setChosenId(null);
  const selectedId = isStillSelected ? chosenId : null;

  const refuse = useCallback(
    (cardId: string) => {
      warn(whyNotFromView(latest.current, cardId) ?? 'Bu kart şu an atılamaz.');
      setWrong({ id: cardId });
      if (!reduced) shake(shaking, shakeBy);
    },
    [latest, warn, reduced, shaking, shakeBy],
  );

  const throwCard = useCallback(
    (card: BatakCard) => {
      const currentView = latest.current;
      if (!hasToPlay(currentView)) return warn(whyNotFromView(currentView, card.id) ?? 'Sıra sende değil.');
      if (!playableIds(currentView).includes(card.id)) return refuse(card.id);
      setChosenId(null);
      plays.tap(card);
    },
    [latest, warn, refuse, plays],
  );

  const tap = useCallback(
    (card: BatakCard | undefined) => {
      const currentView = latest.current;
      // Until the view shows the play that is being sent, it can't tell which card may be played next.
      if (plays.sending || !isPlaying(currentView)) return;
      if (!card) setChosenId(null);
      else if (card.id === selectedId) throwCard(card);
      else if (!hasToPlay(currentView) || playableIds(currentView).includes(card.id)) setChosenId(card.id);
      else refuse(card.id);
    },
    [latest, plays.sending, selectedId, throwCard, refuse],
  );

  const take = useCallback(
    (card: BatakCard | undefined) => {
      setChosenId(null);
      plays.take(card);
    },
    [plays],
  );

  const drop = useCallback(() => {
    const currentView = latest.current;
    const { dragId } = plays;
    if (
      dragId &&
      hasToPlay(currentView) &&
      currentView.myHand.some((card) => card.id === dragId) &&
      !playableIds(currentView).includes(dragId)
    ) {
      refuse(dragId);
      return false;
    }
    return plays.drop();
  }, [latest, plays, refuse]);

  const wrongId = wrong?.id ?? null;
  const clear = useCallback(() => setChosenId(null), []);
  return useMemo(
    () => ({ ...plays, selectedId, wrongId, shaking, tap, throwCard, take, drop, clear }),
    [plays, selectedId, wrongId, shaking, tap, throwCard, take, drop, clear],
  );
}

export type HandInteraction = ReturnType<typeof useHand>;
