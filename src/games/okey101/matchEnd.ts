import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { create } from 'zustand';
import { api } from '../../core/api';
import { getAccessToken } from '../../core/http';
import type { ResultRecord } from '../../core/onlineConnection';
import { buzz } from '../../core/prefs';
import { type MatchProgress, userAfterMatch } from '../../core/progression';
import { useAppStore } from '../../core/store';
import { useSystemReducedMotion } from '../../ui/perf';
import { playGameSfx } from '../../ui/sounds';
import type { MatchGains } from '../tilekit/MatchProgress';
import { type GameRecord, isServerTable } from './play/record';
import { handWinnerSeat, isMatchOver, resultOutcome } from './rules/results';
import type { TableStage } from './tableStage';

const CARD_MS = 3800;
/** A result that has not come by then won't come. */
const RESULT_WAIT_MS = 25_000;

const now = () => useAppStore.getState();

/** One match of one table. Its results can be opened again and again, but it is settled once. */
const matchKey = ({ tableId, startedAt = 0 }: Pick<GameRecord, 'tableId' | 'startedAt'>) => `${tableId}|${startedAt}`;

/** What the last match brought; outlives the screen that showed it first. */
const useLastMatch = create<{ key: string; gains: MatchGains | null }>()(() => ({ key: '', gains: null }));

function showGains(key: string, gains: MatchGains | null): void {
  if (useLastMatch.getState().key === key) useLastMatch.setState({ gains });
}

/** True for the first who asks: everybody else comes too late to report or to count. */
function beginSettling(key: string): boolean {
  if (useLastMatch.getState().key === key) return false;
  useLastMatch.setState({ key, gains: { data: null } });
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
    const { game: ended } = now();
    const outcome = ended ? resultOutcome(ended) : 'lose';
    playGameSfx(outcome === 'draw' ? 'ready' : outcome);
    buzz(outcome === 'win' ? 90 : 50);
  }, [phase]);

  return { shown, skip };
}

/** Settles the match with the service, once, and gives what it brought. */
export function useMatchGains(game: GameRecord | null, online: ResultRecord | null | undefined): MatchGains | null {
  const over = game?.phase === 'finished' && isMatchOver(game);
  const key = game ? matchKey(game) : '';
  const isOnline = Boolean(game?.online);
  const matchStart = useMatchStart(game);

  useEffect(() => {
    if (over && !isOnline && getAccessToken() && beginSettling(key)) void reportMatch(key, matchStart.current);
  }, [over, isOnline, key, matchStart]);

  useEffect(() => {
    if (!over || !isOnline) return;
    if (online) {
      const { key: held, gains } = useLastMatch.getState();
      const settled = held === key && (gains === null || gains.data !== null);
      if (!settled) applyOnlineResult(key, online);
      return;
    }
    beginSettling(key);
    const timer = setTimeout(() => {
      if (useLastMatch.getState().gains?.data === null) showGains(key, null);
    }, RESULT_WAIT_MS);
    return () => clearTimeout(timer);
  }, [over, isOnline, key, online]);

  const last = useLastMatch();
  return over && last.key === key ? last.gains : null;
}

/** Each hand has a start of its own; the match began with the first. */
function useMatchStart(game: GameRecord | null) {
  const start = useRef<{ tableId: string; at: number } | null>(null);
  useEffect(() => {
    if (!game?.startedAt) return;
    if (start.current?.tableId !== game.tableId || game.round === 1) {
      start.current = { tableId: game.tableId, at: game.startedAt };
    }
  }, [game?.tableId, game?.startedAt, game?.round, game]);
  return start;
}

async function reportMatch(key: string, start: { tableId: string; at: number } | null): Promise<void> {
  const { game, user } = now();
  if (!game) return;
  const result = resultOutcome(game);
  const from = start?.tableId === game.tableId ? start.at : game.startedAt;
  try {
    const answer = await api.reportGame({
      tableName: game.tableName || 'Masa',
      stake: game.stake || 0,
      result,
      durationSec: from ? Math.max(1, Math.round((Date.now() - from) / 1000)) : 0,
      rounds: game.maxRounds || 1,
      ...(isServerTable(game.tableId) && { tableId: game.tableId }),
    });
    if (now().user.id !== user.id) return;
    takeResult(key, answer.chips, answer.progress, answer.table, result);
  } catch {
    showGains(key, null);
  }
}

function applyOnlineResult(key: string, { ok, chips, progress, table }: ResultRecord): void {
  const { game, online } = now();
  const outcome = online?.end?.outcome ?? (game ? resultOutcome(game) : 'lose');
  useLastMatch.setState({ key, gains: null });
  takeResult(key, chips, ok ? progress : null, table, outcome as 'win' | 'lose' | 'draw');
}

function takeResult(
  key: string,
  chips: number | null | undefined,
  progress: MatchProgress | null | undefined,
  table: MatchGains['table'] | object | undefined,
  outcome: 'win' | 'lose' | 'draw',
): void {
  useAppStore.setState(({ user }) => {
    const paid = typeof chips === 'number' && Number.isFinite(chips) ? { ...user, chips } : user;
    return { user: progress ? userAfterMatch(paid, progress, outcome) : paid };
  });
  showGains(key, progress ? { data: progress, table: (table ?? null) as MatchGains['table'] } : null);
}

/** Whether the match on the table has been played to its end. */
export const useMatchOver = (game: GameRecord | null): boolean =>
  useMemo(() => game !== null && isMatchOver(game), [game]);
