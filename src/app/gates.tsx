import { type ReactElement, useCallback, useEffect } from 'react';
import { loadAgeLock, refreshCompliance, useCompliance } from '../account/compliance';
import { isAt } from '../core/navigation';
import { reactions } from '../core/reactions';
import { poll } from '../core/service/polling';
import { serviceTime } from '../core/service/serviceTime';
import { useAppStore } from '../core/store';
import { saveAppPrefs } from '../core/store/prefs';
import type { AppState } from '../core/store/storeTypes';
import { Loading, lazyScreen, lazySheet } from '../ui/lazyScreen';

const OnboardingScreen = lazyScreen(() => import('../account/OnboardingScreen').then((file) => file.OnboardingScreen));
const UnderageScreen = lazyScreen(() => import('../account/UnderAgeScreen').then((file) => file.UnderageScreen));
export const LoginSheet = lazySheet(() => import('../account/SignInSheet').then((file) => file.LoginSheet));
const AgeConsentScreen = lazyScreen(() => import('../account/AgeConsentScreen').then((file) => file.AgeConsentScreen));
const ProfileSetupScreen = lazyScreen(() =>
  import('../account/ProfileSetupScreen').then((file) => file.ProfileSetupScreen),
);

/**
 * A gate takes the place of every screen, and nobody should lose a match to it. Whoever goes on to the next one looks at the
 * last while a new table is opened.
 */
const isAtTable = ({ game, lobbyTable }: AppState) => Boolean(game || lobbyTable) || isAt('Game');

/** In the order in which a new player meets them. */
export const gateScreens = [LoginSheet, AgeConsentScreen, ProfileSetupScreen];

const FIRST_VERSION = '1';
/** Stands for a player whose record came without an id; nothing can be asked about them. */
const NO_ID = 'me';

/** What the player has to pass before the app shows; the order matters. Null once nothing is left. */
export function useGate(): ReactElement | null {
  const signedIn = useAppStore((state) => state.isAuthenticated);
  const playerId = useAppStore((state) => (state.isAuthenticated ? state.user.id : ''));
  const incomplete = useAppStore((state) => state.isAuthenticated && Boolean(state.user.profileIncomplete));
  const { wanted, onDone } = useOnboarding();
  // The question for the age comes first, and would take a half-filled profile away.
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
  const on = useAppStore((state) => state.isFeatureEnabled('app.onboarding', true));
  const version = useAppStore((state) => String(state.appSettings.onboarding_version ?? '').trim());
  const seen = useAppStore((state) => state.prefs.onboardingSeen ?? '');
  const isBusy = useAppStore(isAtTable);
  // Without the setting nobody knows which version is the newest: a player who has seen one is let through.
  const done = version ? seen === version : seen !== '';

  const onDone = useCallback(() => {
    const onboardingSeen = version || FIRST_VERSION;
    useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, onboardingSeen } }));
    void saveAppPrefs({ onboardingSeen });
  }, [version]);
  return { wanted: on && !done && !isBusy, onDone };
}

const ASK_AGAIN_MS = 5000;

/**
 * Asks the service about every player who signs in; its answer opens or closes the gates above. Without one the player
 * goes on, but can neither write nor call until they have passed the gate, so the question is asked again.
 */
export function useComplianceUpkeep(): void {
  const playerId = useAppStore((state) => (state.isAuthenticated ? state.user.id : ''));
  useEffect(() => void loadAgeLock(), []);
  useEffect(() => {
    if (!playerId || playerId === NO_ID) return;
    const ask = () =>
      poll(async () => {
        if (!isAtTable(useAppStore.getState()) && (await refreshCompliance(playerId))) asking.stop();
      }, ASK_AGAIN_MS);
    let asking = ask();
    const askAnew = () => {
      asking.stop();
      asking = ask();
    };
    reactions.consentMissing = askAnew;
    return () => {
      asking.stop();
      reactions.consentMissing = () => {};
    };
  }, [playerId]);
}
