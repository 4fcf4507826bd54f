import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { AppAlert } from '../../core/alert';
import { sendGameAction } from '../../core/service/gameSession';
import { type GeceView, legalFromView, seatAction } from './rules/view';
import { nameOf, viewPick } from './viewTexts';

/** A tapped seat. It shows at once, until a newer view says what the service has taken. */
interface Choice extends Pick<GeceView, 'phase' | 'seq'> {
  seat: number;
  /** The service has not answered yet. */
  underway: boolean;
}

/** What the player may do, has chosen, and does by touching a seat. */
export function useGeceMoves(view: GeceView) {
  const legal = useMemo(() => legalFromView(view), [view]);
  const [tapped, setTapped] = useState<Choice | null>(null);
  // Others choose at the same moment, and their views know nothing yet of what is still on its way.
  const isNews = tapped?.phase === view.phase && (tapped.underway || tapped.seq === view.seq);
  const pick = isNews ? tapped.seat : viewPick(view);

  const now = useRef({ view, legal, tapped });
  now.current = { view, legal, tapped };
  const question = useRef<AbortController | null>(null);
  // Nobody can be taken along any more once the time is up.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the question belongs to one phase
  useEffect(() => () => question.current?.abort(), [view.phase]);

  const press = useCallback((seat: number) => {
    const { view: seen, legal: allowed, tapped: latest } = now.current;
    const action = seatAction(allowed, seat);
    // With the last choice the phase ends, and the same one once more would only be refused.
    if (!action || (latest?.underway && latest.seat === seat)) return;
    if (action.type === 'hunt') {
      question.current?.abort();
      question.current = new AbortController();
      const buttons = [
        { text: 'Vazgeç', style: 'cancel' as const },
        { text: 'Yanıma al', style: 'destructive' as const, onPress: () => void sendGameAction(action) },
      ];
      const { signal } = question.current;
      AppAlert.alert('Avcı', `${nameOf(seen, seat)} yanına alınsın mı?`, buttons, { signal });
      return;
    }
    const choice = { phase: seen.phase, seq: seen.seq, seat, underway: true };
    setTapped(choice);
    void sendGameAction(action).then(({ ok }) => {
      // A choice that never arrived must not look as if it counted.
      const answered = ok ? { ...choice, underway: false } : null;
      setTapped((latest) => (latest === choice ? answered : latest));
    });
  }, []);

  return { legal, pick, press };
}
