import { type ReactElement, useCallback, useEffect } from 'react';
import { loadAgeLock, refreshCompliance, useCompliance } from '../account/compliance';
import { appCallbacks } from '../core/appCallbacks';
import { isScreenFocused } from '../core/navigation';
import { poll } from '../core/service/polling';
import { serviceTime } from '../core/service/serviceTime';
import { useAppStore } from '../core/store';
import { saveAppPrefs } from '../core/store/prefs';
import type { StoreState } from '../core/store/storeTypes';
import { Loading, lazyScreen, lazySheet } from '../ui/lazyScreen';

const OnboardingScreen = lazyScreen(() => import('../account/OnboardingScreen').then((file) => file.OnboardingScreen));
const UnderageScreen = lazyScreen(() => import('../account/UnderAgeScreen').then((file) => file.UnderageScreen));
export const LoginSheet = lazySheet(() => import('../account/SignInSheet').then((file) => file.LoginSheet));
const AgeConsentScreen = lazyScreen(() => import('../account/AgeConsentScreen').then((file) => file.AgeConsentScreen));
const ProfileSetupScreen = lazyScreen(() =>
  import('../account/ProfileSetupScreen').then((file) => file.ProfileSetupScreen),
);

/**
 * Whether the player is at a table. A gate would replace the table, so the intro and the compliance check wait until
 * the player leaves. Between two matches the store may have neither a game nor a lobby, but the screen "Game" still
 * shows the last match.
 */
const isAtTable = ({ game, lobbyTable }: StoreState) => Boolean(game || lobbyTable) || isScreenFocused('Game');

/** The gates to load in advance, in the order in which a new player sees them. */
export const gateScreensToPreload = [LoginSheet, AgeConsentScreen, ProfileSetupScreen];

const FIRST_VERSION = '1';
/** The player's id if the service's record had none. The app makes no compliance check for such a player. */
const NO_ID = 'me';

/** Returns the gate that the player has to pass before the app is shown, or null. The order of the checks matters. */
export function useGateScreen(): ReactElement | null {
  const signedIn = useAppStore((state) => state.isAuthenticated);
  const playerId = useAppStore((state) => (state.isAuthenticated ? state.user.id : ''));
  const incomplete = useAppStore((state) => state.isAuthenticated && Boolean(state.user.profileIncomplete));
  const { wanted, onDone } = useOnboarding();
  // Wait for the age check. If its screen appeared later, it would replace a half-filled profile.
  const isChecked = useCompliance((state) => state.checkedFor === playerId) || playerId === NO_ID;
  const lockedUntil = useCompliance((state) => state.lockedUntil);
  const mustConsent = useCompliance(
    (state) => playerId !== '' && state.checkedFor === playerId && (state.ageRequired || state.consentRequired),
  );

  if (wanted) return <OnboardingScreen authed={signedIn} onDone={onDone} />;
  if (!signedIn) return lockedUntil > serviceTime() ? <UnderageScreen /> : <LoginSheet required />;
  if (mustConsent) return <AgeConsentScreen />;
  if (!incomplete) return null;
  return isChecked ? <ProfileSetupScreen /> : <Loading />;
}

function useOnboarding() {
  const isEnabled = useAppStore((state) => state.isFeatureEnabled('app.onboarding', true));
  const version = useAppStore((state) => String(state.appSettings.onboarding_version ?? '').trim());
  const seenVersion = useAppStore((state) => state.prefs.onboardingSeen ?? '');
  const isPlaying = useAppStore(isAtTable);
  // Without the setting, the latest version of the intro is unknown. Any version that the player has seen is enough
  // then.
  const isDone = version ? seenVersion === version : seenVersion !== '';

  const onDone = useCallback(() => {
    const onboardingSeen = version || FIRST_VERSION;
    useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, onboardingSeen } }));
    void saveAppPrefs({ onboardingSeen });
  }, [version]);
  return { wanted: isEnabled && !isDone && !isPlaying, onDone };
}

const RETRY_MS = 5000;

/**
 * Asks the service whether the player still has to enter their age or give consent. If so, `useGateScreen` returns the
 * screen for that. The request is repeated until it succeeds. As long as the answer is unknown, that screen isn't
 * shown, but the service may not let the player write or call.
 */
export function useComplianceUpkeep(): void {
  const playerId = useAppStore((state) => (state.isAuthenticated ? state.user.id : ''));
  useEffect(() => void loadAgeLock(), []);
  useEffect(() => {
    if (!playerId || playerId === NO_ID) return;
    const startPolling = () =>
      poll(async () => {
        if (!isAtTable(useAppStore.getState()) && (await refreshCompliance(playerId))) polling.stop();
      }, RETRY_MS);
    let polling = startPolling();
    const restartPolling = () => {
      polling.stop();
      polling = startPolling();
    };
    appCallbacks.consentMissing = restartPolling;
    return () => {
      polling.stop();
      appCallbacks.consentMissing = () => {};
    };
  }, [playerId]);
}
