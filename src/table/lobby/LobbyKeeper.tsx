import { useEffect } from 'react';
import { playGameSfx, setGameSfxMuted } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { isAppActive } from '../../platform/appState';
import { lobbyLive, resetLobbySession, useLobbySession } from '../lobbySession';
import { enterGame, lobbyOnScreen } from './lobbyExits';
import { addJoinNotices, startLobbyPolling } from './lobbyPolling';

const TICK_MS = 200;

/** Keeps the player's lobby running, whichever screen is focused. */
export function LobbyKeeper() {
  const tableId = useAppStore((state) => state.lobbyTable?.id);
  return tableId ? <LobbyController key={tableId} tableId={String(tableId)} /> : null;
}

/** Runs one table's lobby until the match begins or the lobby closes. */
export function LobbyController({ tableId }: { tableId: string }) {
  const lobbyTable = useAppStore((state) => state.lobbyTable);
  const myId = useAppStore((state) => state.user.id);
  const countdown = useLobbySession((state) => state.countdown);

  useEffect(() => {
    resetLobbySession(tableId);
    return () => {
      resetLobbySession(null);
      // Turn the sounds back on, because the next table may have no button for that.
      setGameSfxMuted(false);
    };
  }, [tableId]);

  useEffect(() => {
    if (lobbyTable) addJoinNotices(lobbyTable.players, myId);
  }, [lobbyTable, myId]);

  useEffect(() => startLobbyPolling(tableId, myId), [tableId, myId]);

  useCountdown();

  const isFull = lobbyTable !== null && lobbyTable.players.length >= Math.max(1, lobbyTable.maxPlayers || 4);
  const playerCount = lobbyTable?.players.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: retries a failed start when another player joins
  useEffect(() => {
    if (countdown === 0 && isFull) enterGame();
  }, [countdown, isFull, playerCount]);
  return null;
}

/** Counts down on the service's clock, so all phones start together. */
function useCountdown(): void {
  const startAtMs = useLobbySession((state) => state.startAtMs);
  const muted = useLobbySession((state) => state.muted);

  useEffect(() => {
    if (startAtMs === null) {
      if (useLobbySession.getState().countdown !== null) useLobbySession.setState({ countdown: null });
      return;
    }
    let shownSeconds = Number.POSITIVE_INFINITY;
    const tick = () => {
      const left = Math.ceil((startAtMs - Date.now() - lobbyLive.skew) / 1000);
      // The countdown must not go back up when the clock estimate improves.
      shownSeconds = Math.min(shownSeconds, Math.max(0, left));
      if (useLobbySession.getState().countdown !== shownSeconds) useLobbySession.setState({ countdown: shownSeconds });
      if (!muted) playCountdownSound(startAtMs, shownSeconds);
    };
    tick();
    const timer = setInterval(tick, TICK_MS);
    return () => clearInterval(timer);
  }, [startAtMs, muted]);
}

function playCountdownSound(startAtMs: number, left: number): void {
  const soundId = `${startAtMs}:${left}`;
  if (left < 1 || left > 3 || lobbyLive.lastCountdownSound === soundId || !isAppActive() || !lobbyOnScreen()) return;
  lobbyLive.lastCountdownSound = soundId;
  playGameSfx(left === 1 ? 'countdownFinal' : 'countdown');
}
