import { useEffect } from 'react';
import { playGameSfx, setGameSfxMuted } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { isAppActive } from '../../platform/appState';
import { lobbyLive, resetLobbySession, useLobbySession } from '../lobbySession';
import { enterGame, lobbyOnScreen } from './lobbyExits';
import { announceComers, followLobby } from './lobbyPolling';

const BEAT_MS = 200;

/** Keeps the player's lobby going, whatever screen they look at. */
export function LobbyKeeper() {
  const tableId = useAppStore((state) => state.lobbyTable?.id);
  return tableId ? <LobbyController key={tableId} tableId={String(tableId)} /> : null;
}

/** One table's lobby, from sitting down to the first deal or to leaving. */
export function LobbyController({ tableId }: { tableId: string }) {
  const lobbyTable = useAppStore((state) => state.lobbyTable);
  const myId = useAppStore((state) => state.user.id);
  const countdown = useLobbySession((state) => state.countdown);

  useEffect(() => {
    resetLobbySession(tableId);
    return () => {
      resetLobbySession(null);
      // The next table may have no switch to bring its sounds back.
      setGameSfxMuted(false);
    };
  }, [tableId]);

  useEffect(() => {
    if (lobbyTable) announceComers(lobbyTable.players, myId);
  }, [lobbyTable, myId]);

  useEffect(() => followLobby(tableId, myId), [tableId, myId]);

  useCountdown();

  const isFull = lobbyTable !== null && lobbyTable.players.length >= Math.max(1, lobbyTable.maxPlayers || 4);
  const seated = lobbyTable?.players.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a start that was refused is tried again when somebody comes
  useEffect(() => {
    if (countdown === 0 && isFull) enterGame();
  }, [countdown, isFull, seated]);
  return null;
}

/** Counts down on the service's clock, so that all phones begin together. */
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
      // A clock that gets more exact must not give a second back.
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
