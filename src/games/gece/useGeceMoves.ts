import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { AppAlert } from '../../core/alert';
import { sendGameAction } from '../../core/service/gameSession';
import { type GeceView, legalFromView, seatAction } from './rules/view';
import { chosenTargetSeat, nameOf } from './viewTexts';

/** A seat that the player has tapped. The table shows it as chosen at once, without waiting for the service. */
interface Choice extends Pick<GeceView, 'phase' | 'seq'> {
  seat: number;
  /** Whether the service hasn't responded yet */
  isPending: boolean;
}

/** Returns what the player may do, whom they have chosen, and the function to call when they tap a seat. */
export function useGeceMoves(view: GeceView) {
  const legal = useMemo(() => legalFromView(view), [view]);
  const [tapped, setTapped] = useState<Choice | null>(null);
  // Show the tapped seat as chosen at least until the service has responded, even if a newer view of the same phase
  // arrives. The service may have sent that view because of another player's choice, before it received this one.
  const isTapCurrent = tapped?.phase === view.phase && (tapped.isPending || tapped.seq === view.seq);
  const pick = isTapCurrent ? tapped.seat : chosenTargetSeat(view);

  const latest = useRef({ view, legal, tapped });
  latest.current = { view, legal, tapped };
  const hunterDialog = useRef<AbortController | null>(null);
  // Closes the hunter's dialog when the phase ends.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the dialog belongs to one phase
  useEffect(() => () => hunterDialog.current?.abort(), [view.phase]);

  const press = useCallback((seat: number) => {
    const { view: currentView, legal: currentLegal, tapped: lastTap } = latest.current;
    const action = seatAction(currentLegal, seat);
    // Ignore the second tap of a double tap. The service would refuse it if the first tap has ended the phase.
    if (!action || (lastTap?.isPending && lastTap.seat === seat)) return;
    if (action.type === 'hunt') {
      hunterDialog.current?.abort();
      hunterDialog.current = new AbortController();
      const buttons = [
        { text: 'Vazgeç', style: 'cancel' as const },
        { text: 'Yanıma al', style: 'destructive' as const, onPress: () => void sendGameAction(action) },
      ];
      const { signal } = hunterDialog.current;
      AppAlert.alert('Avcı', `${nameOf(currentView, seat)} yanına alınsın mı?`, buttons, { signal });
      return;
    }
    const choice = { phase: currentView.phase, seq: currentView.seq, seat, isPending: true };
    setTapped(choice);
    void sendGameAction(action).then(({ ok }) => {
      // A choice that the service hasn't accepted must not look as if it counted.
      const nextChoice = ok ? { ...choice, isPending: false } : null;
      setTapped((now) => (now === choice ? nextChoice : now));
    });
  }, []);

  return { legal, pick, press };
}
