import { useEffect, useState } from 'react';
import { setMenuMusic } from '../core/sounds';
import { useAppStore } from '../core/store';
import { whenIdle } from '../core/whenIdle';
import { isAppActive, onAppState } from '../platform/appState';
import { useCallStore } from '../voice/callStore';

const QUIET_ROUTES: readonly string[] = ['Game', 'Lobby', 'Welcome'];

/** Plays the menu music wherever the player isn't at a table or talking to someone. */
export function MenuMusic({ route }: { route: string | undefined }) {
  const wanted = useAppStore((state) => state.prefs.music !== false);
  const talking = useCallStore((state) => state.phase !== 'idle');
  const [inFront, setInFront] = useState(isAppActive);
  useEffect(() => onAppState(setInFront), []);

  const on = wanted && inFront && !talking && route !== undefined && !QUIET_ROUTES.includes(route);
  // To make its player holds a phone up, and the first tap comes before the music.
  useEffect(() => (on ? whenIdle(() => setMenuMusic(true)) : setMenuMusic(false)), [on]);
  useEffect(() => () => setMenuMusic(false), []);
  return null;
}
