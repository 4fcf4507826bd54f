import { useCallback } from 'react';
import { readDrafts } from '../../core/drafts';
import { useAppStore } from '../../core/store';
import { useDraft } from '../../ui/useDraft';
import { useLatest } from '../../ui/useLatest';

/** On the role card, which nobody else at the phone is to see. */
const COVER = 'KART';

// Read as the app starts, or a role card that its player has covered would lie open for a moment.
void readDrafts();

/**
 * What the player has marked at the table for nobody but themselves. It holds for this match: its table can be made small and
 * opened again, and phones end sleeping apps.
 */
export function useOwnMarks() {
  const me = useAppStore(({ user }) => user.id);
  const match = useAppStore(({ game }) => String(game?.playId ?? game?.startedAt));
  const [text, write] = useDraft(me, 'table-marks');
  const [of, ...held] = text.split(' ');
  const marks = of === match ? held : [];
  const mark = (now: readonly string[]) => write([match, ...now].join(' '));
  const latest = useLatest({ marks, mark });

  /** Always the same function. */
  const toggle = useCallback(
    (name: string) => {
      const { marks: before, mark: keep } = latest.current;
      keep(before.includes(name) ? before.filter((one) => one !== name) : [...before, name]);
    },
    [latest],
  );
  return {
    crossed: marks.filter((name) => name !== COVER),
    toggle,
    isCovered: marks.includes(COVER),
    toggleCover: () => toggle(COVER),
  };
}
