import { useEffect, useState } from 'react';
import { AppAlert } from '../../core/alert';
import { useAppStore } from '../../core/store';
import { isMatchRunning, type SavedGameInfo } from '../../core/store/currentGame';
import { isTableOpenInOtherWindow } from '../../core/store/tables/openInOtherWindow';
import { lazyOverlay } from '../../ui/lazyScreen';

const ResumeGameSheet = lazyOverlay(() => import('./ResumeGameSheet').then((file) => file.ResumeGameSheet));

async function findSavedMatch(): Promise<SavedGameInfo | null> {
  const { game, loadSavedGame } = useAppStore.getState();
  const saved = game ? null : await loadSavedGame();
  // A match that is open in another window wasn't interrupted.
  return saved && (await isTableOpenInOtherWindow(saved.tableId)) ? null : saved;
}

/**
 * Offers to resume a 101 match that was played on this phone and interrupted when the app closed or the player signed
 * out.
 */
export function ResumePrompt({ navigation }: { navigation: { navigate(route: 'Game'): void } }) {
  const playerId = useAppStore((state) => (state.isAuthenticated ? state.user.id : null));
  const isPlaying = useAppStore(({ game }) => isMatchRunning(game));
  const [saved, setSaved] = useState<SavedGameInfo | null>(null);

  useEffect(() => {
    if (!playerId) return;
    let isCancelled = false;
    findSavedMatch().then(
      (found) => {
        if (!isCancelled && !useAppStore.getState().game) setSaved(found);
      },
      () => undefined,
    );
    return () => {
      isCancelled = true;
      setSaved(null);
    };
  }, [playerId]);
  // Close the sheet if a match is running by now, for example because the player has returned to it another way.
  useEffect(() => {
    if (isPlaying) setSaved(null);
  }, [isPlaying]);
  if (!saved) return null;

  const resumeMatch = async () => {
    const isResumed = await useAppStore
      .getState()
      .resumeSavedGame()
      .catch(() => false);
    // After two quick presses of the back button, the second attempt fails because the match is already running. That
    // isn't an error.
    return isResumed || isMatchRunning(useAppStore.getState().game);
  };
  const showFailure = () =>
    AppAlert.alert('Devam edilemedi', 'Kayıtlı oyun açılamadı. Yeni bir oyuna başlayabilirsin.');
  const resume = async () => {
    const resumed = await resumeMatch();
    setSaved(null);
    if (resumed) navigation.navigate('Game');
    else showFailure();
  };
  const discard = () => {
    setSaved(null);
    useAppStore
      .getState()
      .discardSavedGame()
      .catch(() => undefined);
  };
  // Resumes the match without opening its screen, as if the player had minimized it. `ActiveGamePill` then leads back
  // to it.
  const resumeMinimized = async () => {
    setSaved(null);
    if (!(await resumeMatch())) showFailure();
  };
  return <ResumeGameSheet meta={saved} onResume={resume} onDiscard={discard} onLater={resumeMinimized} />;
}
