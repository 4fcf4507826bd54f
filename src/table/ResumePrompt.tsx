import { Suspense, useEffect, useState } from 'react';
import { useAppStore } from '../core/store';
import type { SavedGameInfo } from '../games/okey101/play/snapshot';
import { AppAlert } from '../ui/alert';
import { lazyScreen } from '../ui/lazyScreen';

const ResumeGameSheet = lazyScreen(() => import('./ResumeGameSheet').then((file) => file.ResumeGameSheet));

/** The player is asked once in a run of the app, whoever signs in later. */
let isAsked = false;

/** Offers to go on with a match against bots that the end of the app cut off. */
export function ResumePrompt({ navigation }: { navigation: { navigate(route: 'Game'): void } }) {
  const signedIn = useAppStore((state) => state.isAuthenticated);
  const [saved, setSaved] = useState<SavedGameInfo | null>(null);

  useEffect(() => {
    if (!signedIn || isAsked) return;
    isAsked = true;
    const { game, loadSavedGame } = useAppStore.getState();
    if (game) return;
    loadSavedGame().then(
      (found) => {
        if (found && !useAppStore.getState().game) setSaved(found);
      },
      () => undefined,
    );
  }, [signedIn]);
  if (!saved) return null;

  const resume = async () => {
    const resumed = await useAppStore
      .getState()
      .resumeSavedGame()
      .catch(() => false);
    setSaved(null);
    if (resumed) navigation.navigate('Game');
    else AppAlert.alert('Devam edilemedi', 'Kayıtlı oyun açılamadı.');
  };
  const discard = () => {
    setSaved(null);
    useAppStore
      .getState()
      .discardSavedGame()
      .catch(() => undefined);
  };
  return (
    <Suspense>
      <ResumeGameSheet meta={saved} onResume={resume} onDiscard={discard} />
    </Suspense>
  );
}
