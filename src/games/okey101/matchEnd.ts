import { useCallback, useEffect, useState } from 'react';
import { create } from 'zustand';
import { api } from '../../core/api';
import { getAccessToken } from '../../core/http';
import type { ResultRecord } from '../../core/onlineConnection';
import { buzz } from '../../core/prefs';
import { type MatchProgress, userAfterMatch } from '../../core/progression';
import { useAppStore } from '../../core/store';
import { storeGuards } from '../../core/storeGuards';
import { useSystemReducedMotion } from '../../ui/perf';
import { playGameSfx } from '../../ui/sounds';
import type { MatchGains } from '../tilekit/MatchProgress';
import { type GameRecord, isServerTable } from './play/record';
import { handWinnerSeat, isMatchOver, resultOutcome } from './rules/results';
import type { TableStage } from './tableStage';

const CARD_MS = 3800;
/** A result that has not come by then won't come. */
const RESULT_WAIT_MS = 25_000;

type Outcome = ReturnType<typeof resultOutcome>;

const now = () => useAppStore.getState();

/** One match of one table. Its results can be opened again and again, but it is settled once. */
const matchKey = ({ tableId, startedAt = 0 }: Pick<GameRecord, 'tableId' | 'startedAt'>) => `${tableId}|${startedAt}`;

interface LastMatch {
  key: string;
  /** Reported, or booked with the service's result. */
  settled: boolean;
  gains: MatchGains | null;
}

/** What the last match brought; outlives the screen that showed it first. */
const useLastMatch = create<LastMatch>()(() => ({ key: '', settled: false, gains: null }));

const WAITING: MatchGains = { data: null };

function showGains(key: string, gains: MatchGains | null): void {
  if (useLastMatch.getState().key === key) useLastMatch.setState({ gains });
}

/** True for the first who asks: everybody else comes too late to report or to book. */
function beginSettling(key: string): boolean {
  const last = useLastMatch.getState();
  if (last.key === key && last.settled) return false;
  useLastMatch.setState({ key, settled: true, gains: WAITING });
  return true;
}

/** The hand-end card: only after a hand that the player watched end. */
export function useHandEnd(game: GameRecord | null, stage: TableStage) {
  const phase = game?.phase;
  const still = useSystemReducedMotion();
  const [before, setBefore] = useState(phase);
  const [shown, setShown] = useState(false);
  if (phase !== before) {
    setBefore(phase);
    setShown(before === 'playing' && phase === 'finished' && !still);
  }
  const skip = useCallback(() => setShown(false), []);

  useEffect(() => {
    if (!shown) return;
    const timer = setTimeout(skip, CARD_MS);
    const { game: ended } = now();
    const winner = ended ? handWinnerSeat(ended) : -1;
    if (winner >= 0) {
      void (winner === 0 ? stage.boardPoint() : stage.seatPoint(winner)).then((point) => {
        if (!point || !stage.isOpen()) return;
        stage.places.fx.current?.burst(point, 'gold', true);
        if (winner === 0) stage.places.fx.current?.confetti(point);
      });
    }
    return () => clearTimeout(timer);
  }, [shown, skip, stage]);

  useEffect(() => {
    if (phase !== 'finished') return;
    // What a notice said of the hand has passed with it. A question still waits for its answer.
    stage.tell((held) => (held?.buttons ? held : null));
    const { game: ended } = now();
    const outcome = ended ? resultOutcome(ended) : 'lose';
    playGameSfx(outcome === 'draw' ? 'ready' : outcome);
    buzz(outcome === 'win' ? 90 : 50);
  }, [phase, stage]);

  return { shown, skip };
}

/** Settles the match with the service, once, and gives what it brought. */
export function useMatchGains(game: GameRecord | null, result: ResultRecord | null | undefined): MatchGains | null {
  const over = game?.phase === 'finished' && isMatchOver(game);
  const key = game ? matchKey(game) : '';
  const isOnline = Boolean(game?.online);
  useEffect(() => noteMatchStart(game), [game]);

  useEffect(() => {
    if (over && !isOnline && getAccessToken() && beginSettling(key)) void reportMatch(key);
  }, [over, isOnline, key]);

  useEffect(() => {
    if (!over || !isOnline) return;
    if (result) {
      if (beginSettling(key)) bookOnlineResult(key, result);
      return;
    }
    if (useLastMatch.getState().key !== key) useLastMatch.setState({ key, settled: false, gains: WAITING });
    const timer = setTimeout(() => showGains(key, null), RESULT_WAIT_MS);
    return () => clearTimeout(timer);
  }, [over, isOnline, key, result]);

  const last = useLastMatch();
  return over && last.key === key ? last.gains : null;
}

/** Each hand has a start of its own; the match began with the first. A table left for a moment must not forget it. */
let matchStart = { tableId: '', at: 0 };

function noteMatchStart(game: GameRecord | null): void {
  if (!game?.startedAt) return;
  if (matchStart.tableId !== game.tableId || game.round === 1) {
    matchStart = { tableId: game.tableId, at: game.startedAt };
  }
}

async function reportMatch(key: string): Promise<void> {
  const { game, user } = now();
  if (!game) return;
  const result = resultOutcome(game);
  const { at } = matchStart;
  try {
    const answer = await api.reportGame({
      tableName: game.tableName || 'Masa',
      stake: game.stake || 0,
      result,
      durationSec: at ? Math.max(1, Math.round((Date.now() - at) / 1000)) : 0,
      rounds: game.maxRounds || 1,
      ...(isServerTable(game.tableId) && { tableId: game.tableId }),
    });
    if (now().user.id !== user.id) return;
    takeResult(key, answer.chips, answer.progress, answer.table, result);
  } catch {
    showGains(key, null);
  }
}

function bookOnlineResult(key: string, { ok, chips, progress, table }: ResultRecord): void {
  const { game, online } = now();
  const outcome = online?.end?.outcome ?? (game ? resultOutcome(game) : 'lose');
  takeResult(key, chips, ok ? progress : null, table, outcome as Outcome);
}

function takeResult(
  key: string,
  chips: number | null | undefined,
  progress: MatchProgress | null | undefined,
  table: MatchGains['table'] | object | undefined,
  outcome: Outcome,
): void {
  const isPaid = typeof chips === 'number' && Number.isFinite(chips);
  // An older answer about the balance must not take the prize away again.
  if (isPaid) storeGuards.balance += 1;
  useAppStore.setState(({ user }) => {
    const paid = isPaid ? { ...user, chips } : user;
    return { user: progress ? userAfterMatch(paid, progress, outcome) : paid };
  });
  showGains(key, progress ? { data: progress, table: (table ?? null) as MatchGains['table'] } : null);
}
