import { useCallback } from 'react';
import { loadDrafts } from '../../core/drafts';
import { useAppStore } from '../../core/store';
import { useDraft } from '../../ui/useDraft';
import { useLatest } from '../../ui/useLatest';

/** The mark for a covered role card. Players cover the card to hide it from others who look at the phone. */
const COVER = 'KART';

// Load the stored marks together with the table's code. Otherwise, a covered role card would be visible for a moment.
void loadDrafts();

/**
 * Returns the marks that only this player sees, such as crossed-out places, and functions to change them. The marks
 * last for the match. They are stored, because the table can be minimized and phones kill apps in the background.
 */
export function usePrivateMarks() {
  const me = useAppStore(({ user }) => user.id);
  const match = useAppStore(({ game }) => String(game?.playId ?? game?.startedAt));
  const [text, write] = useDraft(me, 'table-marks');
  const [markedMatch, ...storedMarks] = text.split(' ');
  const marks = markedMatch === match ? storedMarks : [];
  const mark = (newMarks: readonly string[]) => write([match, ...newMarks].join(' '));
  const latest = useLatest({ marks, mark });

  /** Stable across renders. */
  const toggle = useCallback(
    (name: string) => {
      const { marks: before, mark: save } = latest.current;
      save(before.includes(name) ? before.filter((one) => one !== name) : [...before, name]);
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
