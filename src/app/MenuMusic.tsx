import { useEffect, useState } from 'react';
import { setMenuMusic } from '../core/sounds';
import { useAppStore } from '../core/store';
import { whenIdle } from '../core/whenIdle';
import { isAppActive, onAppState } from '../platform/appState';
import { useCallStore } from '../voice/callStore';

const QUIET_ROUTES: readonly string[] = ['Game', 'Lobby', 'Welcome'];

/** Plays the menu music, except at a table, during a call and on the welcome screen. */
export function MenuMusic({ route }: { route: string | undefined }) {
  const wanted = useAppStore((state) => state.prefs.music !== false);
  const talking = useCallStore((state) => state.phase !== 'idle');
  const [inFront, setInFront] = useState(isAppActive);
  useEffect(() => onAppState(setInFront), []);

  const on = wanted && inFront && !talking && route !== undefined && !QUIET_ROUTES.includes(route);
  // Creating the audio player blocks the phone for a moment, so the first tap takes priority.
  useEffect(() => (on ? whenIdle(() => setMenuMusic(true)) : setMenuMusic(false)), [on]);
  useEffect(() => () => setMenuMusic(false), []);
  return null;
}
