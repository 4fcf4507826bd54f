import { useEffect, useState } from 'react';
import { setMenuMusic } from '../core/sounds';
import { useAppStore } from '../core/store';
import { whenIdle } from '../core/whenIdle';
import { isAppActive, onAppState } from '../platform/appState';
import { useCallStore } from '../voice/callStore';

const QUIET_ROUTES: readonly string[] = ['Game', 'Lobby', 'Welcome'];

/**
 * Plays the menu music, unless the player has turned it off. It stops during a call, on the game, lobby and welcome
 * screens, and while the app is in the background.
 */
export function MenuMusic({ route }: { route: string | undefined }) {
  const isEnabled = useAppStore((state) => state.prefs.music !== false);
  const isInCall = useCallStore((state) => state.phase !== 'idle');
  const [isActive, setActive] = useState(isAppActive);
  useEffect(() => onAppState(setActive), []);

  const isPlaying = isEnabled && isActive && !isInCall && route !== undefined && !QUIET_ROUTES.includes(route);
  // Creating the audio player blocks the phone for a moment, so the first tap takes priority.
  useEffect(() => (isPlaying ? whenIdle(() => setMenuMusic(true)) : setMenuMusic(false)), [isPlaying]);
  useEffect(() => () => setMenuMusic(false), []);
  return null;
}
