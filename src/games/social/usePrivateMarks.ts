import { useCallback } from 'react';
import { readDrafts } from '../../core/drafts';
import { useAppStore } from '../../core/store';
import { useDraft } from '../../ui/useDraft';
import { useLatest } from '../../ui/useLatest';

/** The mark of a role card that its player has covered, to hide it from others who look at the phone */
const COVER = 'KART';

// Loaded when the app starts: otherwise, a covered role card would be visible for a moment.
void readDrafts();

/**
 * Returns what the player has marked at the table for themselves, and functions to change it. The marks last for the
 * match, because its table can be minimized and phones kill apps in the background.
 */
export function usePrivateMarks() {
  const me = useAppStore(({ user }) => user.id);
  const match = useAppStore(({ game }) => String(game?.playId ?? game?.startedAt));
  const [text, write] = useDraft(me, 'table-marks');
  const [of, ...held] = text.split(' ');
  const marks = of === match ? held : [];
  const mark = (now: readonly string[]) => write([match, ...now].join(' '));
  const latest = useLatest({ marks, mark });

  /** Stable across renders. */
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
