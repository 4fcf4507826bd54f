import { useEffect } from 'react';
import { playGameSfx, setGameSfxMuted } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { isAppActive } from '../../platform/appState';
import { lobbyLive, resetLobbySession, useLobbySession } from '../lobbySession';
import { enterGame, lobbyOnScreen } from './lobbyExits';
import { announceNewPlayers, pollLobby } from './lobbyPolling';

const BEAT_MS = 200;

/** Keeps the player's lobby running, whichever screen is focused. */
export function LobbyKeeper() {
  const tableId = useAppStore((state) => state.lobbyTable?.id);
  return tableId ? <LobbyController key={tableId} tableId={String(tableId)} /> : null;
}

/** Runs one table's lobby until the match begins or the player leaves. */
export function LobbyController({ tableId }: { tableId: string }) {
  const lobbyTable = useAppStore((state) => state.lobbyTable);
  const myId = useAppStore((state) => state.user.id);
  const countdown = useLobbySession((state) => state.countdown);

  useEffect(() => {
    resetLobbySession(tableId);
    return () => {
      resetLobbySession(null);
      // The next table may have no button to unmute its sounds.
      setGameSfxMuted(false);
    };
  }, [tableId]);

  useEffect(() => {
    if (lobbyTable) announceNewPlayers(lobbyTable.players, myId);
  }, [lobbyTable, myId]);

  useEffect(() => pollLobby(tableId, myId), [tableId, myId]);

  useCountdown();

  const isFull = lobbyTable !== null && lobbyTable.players.length >= Math.max(1, lobbyTable.maxPlayers || 4);
  const seated = lobbyTable?.players.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a start that failed is retried when the number of players changes
  useEffect(() => {
    if (countdown === 0 && isFull) enterGame();
  }, [countdown, isFull, seated]);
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
    let shown = Number.POSITIVE_INFINITY;
    const beat = () => {
      const left = Math.ceil((startAtMs - Date.now() - lobbyLive.skew) / 1000);
      // The countdown must not go back up when the clock estimate improves.
      shown = Math.min(shown, Math.max(0, left));
      if (useLobbySession.getState().countdown !== shown) useLobbySession.setState({ countdown: shown });
      if (!muted) playSecond(startAtMs, shown);
    };
    beat();
    const timer = setInterval(beat, BEAT_MS);
    return () => clearInterval(timer);
  }, [startAtMs, muted]);
}

function playSecond(startAtMs: number, left: number): void {
  const second = `${startAtMs}:${left}`;
  if (left < 1 || left > 3 || lobbyLive.lastCountdownSound === second || !isAppActive() || !lobbyOnScreen()) return;
  lobbyLive.lastCountdownSound = second;
  playGameSfx(left === 1 ? 'countdownFinal' : 'countdown');
}
