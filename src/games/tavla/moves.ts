/*
 * Turns taps and drops on the board into actions for the game service, and provides the selection,
 * targets and preview to draw. Taps and drops both look up a target among the planned ones and
 * hand its path to `sendPath`, which sends it step by step. Until the last step is done, `locked`
 * refuses further sends and `busy` tells the rendered table. Point and tray taps use the rendered
 * view, while rolling and dragging read the latest one, which may have changed since the handler
 * was created.
 */
import { useCallback, useMemo, useRef, useState } from 'react';
import { playGameSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { sendMoveAndWaitForView } from '../../table/match/sendMoveAndWaitForView';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { useLatest } from '../../ui/useLatest';
import { makeTextToastData, type ToastData } from './notices';
import { type MoveTarget, previewPath, type TavlaBoard, targetsFrom } from './planning';
import { CHECKERS } from './rules/board';
import type { CheckerSource, CheckerTarget } from './rules/match';
import type { TavlaAction } from './rules/steps';
import { canRoll, countAt, homeCount, legalFromView, type TavlaStep, type TavlaView } from './rules/view';

/**
 * One shared list, so `targets` keeps its identity across new views while no checker is chosen.
 */
const NO_TARGETS: MoveTarget[] = [];

interface TableCallbacks {
  say(said: ToastData): void;
  closeOpening(): void;
  /** Skips the animation of steps that the player has already seen. */
  suppress(path: readonly TavlaStep[]): void;
}

/** Handles the player's actions at the board. A move that uses several dice is sent as single steps, one at a time. */
export function useTavlaMoves(view: TavlaView, { say, closeOpening, suppress }: TableCallbacks) {
  const latest = useLatest(view);
  // A ref takes effect at once, whereas `busy` changes only with the next render. Two calls before
  // that render would otherwise both send.
  const locked = useRef(false);
  const [busy, setBusy] = useState(false);
  const [preview, setPreview] = useState<TavlaBoard | null>(null);
  // Stores the turn it was made in, so a selection from an earlier turn lapses without having to
  // be cleared.
  const [selection, setSelection] = useState<{ from: CheckerSource; turn: string } | null>(null);
  const [dragged, setDragged] = useState<CheckerSource | null>(null);

  const { mySeat } = view;
  const turn = `${view.round}:${view.turnSeq}`;
  const myTurn = view.phase === 'playing' && view.turn === mySeat;
  // A checker that can use several dice appears in several legal steps, so duplicates are removed.
  const sources = useMemo(() => [...new Set(legalFromView(view).map((step) => step.from))], [view]);
  const chosen = selection?.turn === turn && sources.includes(selection.from) ? selection.from : null;
  // Ignores taps on points right after a throw, because a target may have appeared where the player tapped the dice.
  const isEarlyTap = useEarlyTapCheck(String(view.rolled));
  // If only a hit checker can move, it needs no tap to be selected.
  const active = busy ? null : (chosen ?? (sources.length === 1 && sources[0] === 'bar' ? 'bar' : null));
  // A checker being dragged takes precedence over a selected one.
  const from = dragged ?? active;
  const targets = useMemo(() => (from === null ? NO_TARGETS : targetsFrom(view, from)), [view, from]);

  const send = useCallback(async (actions: readonly TavlaAction[]) => {
    locked.current = true;
    setBusy(true);
    setSelection(null);
    try {
      // Stops at the first failure, because each later step starts where the failed one would have
      // ended.
      for (const action of actions) if (!(await sendMoveAndWaitForView(action))) break;
    } finally {
      // Also runs after a refusal or an exception, so the board never stays locked and the preview
      // gives way to the real view.
      locked.current = false;
      setBusy(false);
      setPreview(null);
    }
  }, []);
  // With a double 3, a path from 24 to 15 becomes three moves: 24 to 21, 21 to 18 and 18 to 15.
  const sendPath = (path: readonly TavlaStep[]) => {
    if (!locked.current) void send(path.map((step) => ({ type: 'move', ...step })));
  };

  const refuse = (text: string, buzzMs?: number) => {
    if (buzzMs) buzz(buzzMs);
    say(makeTextToastData(text, 'warn'));
  };
  const miss = () => {
    // If time ran out during the drag, the turn may have been played automatically. Then the target isn't the problem,
    // so don't warn about it.
    if (legalFromView(latest.current).length > 0) refuse('Taş oraya gidemez', 28);
  };

  return {
    busy,
    preview,
    myTurn,
    sources,
    active,
    dragged,
    targets,
    roll() {
      if (!locked.current && canRoll(latest.current)) void send([{ type: 'roll' }]);
    },
    tapPoint(point: number) {
      if (busy || !myTurn || isEarlyTap()) return;
      closeOpening();
      const isMine = countAt(view, mySeat, point) > 0;
      if (!view.rolled) {
        if (isMine) say(makeTextToastData('Önce zarını at'));
        return;
      }
      // Targets are checked before sources, so tapping a point that is both plays the selected
      // checker there instead of selecting the one on it.
      const target = targets.find(({ to }) => to === point);
      if (target) return sendPath(target.path);
      if (sources.includes(point)) {
        setSelection(active === point ? null : { from: point, turn });
        return;
      }
      setSelection(null);
      if (isMine) refuse(view.bar[mySeat] > 0 ? 'Önce kırık taşını içeri sokmalısın' : 'Bu taş şu an oynayamaz', 18);
    },
    tapBar() {
      if (!busy && myTurn && view.rolled && sources.includes('bar')) setSelection({ from: 'bar', turn });
    },
    tapOff() {
      if (busy || !myTurn || !view.rolled || active === null) return;
      const target = targets.find(({ to }) => to === 'off');
      if (target) return sendPath(target.path);
      // Checkers already borne off count as home, otherwise the sum would fall short after the
      // first one had left.
      const isHome = homeCount(view, mySeat) + view.off[mySeat] === CHECKERS;
      refuse(isHome ? 'Bu taş bu zarla toplanamaz' : 'Toplamak için bütün taşların evde olmalı');
    },
    drag: {
      targetsFor: (source: CheckerSource) => targetsFrom(latest.current, source),
      onDragState(source: CheckerSource | null) {
        setDragged(source);
        if (source === null) return;
        closeOpening();
        setSelection(null);
        playGameSfx('pick');
      },
      onDrop(source: CheckerSource, to: CheckerTarget) {
        const current = latest.current;
        // While a move is being sent, no target is offered, so the drop is handled as a miss.
        const target = locked.current ? undefined : targetsFrom(current, source).find((offered) => offered.to === to);
        if (!target) return miss();
        // Shows the checker at its destination right away. The lock was checked above, so
        // `sendPath` does send, and `send` removes this preview at the end.
        setPreview(previewPath(current, target.path));
        suppress(target.path);
        playGameSfx(to === 'off' ? 'bearOff' : 'place');
        sendPath(target.path);
      },
      onMiss: miss,
    },
  };
}
