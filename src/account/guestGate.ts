import { useCallback } from 'react';
import { GUEST_PURCHASE_TEXT } from '../core/guestTexts';
import { useAppStore } from '../core/store';

export interface LinkNavigation {
  navigate(route: 'LoginSheet', params: { reason: 'link'; message?: string }): void;
}

/** Opens the sign-in sheet over the current screen, so that the player can link Google or Facebook. */
export function openAccountLink(navigation: LinkNavigation, message?: string): void {
  navigation.navigate('LoginSheet', message ? { reason: 'link', message } : { reason: 'link' });
}

/** What a guest may not do goes through this gate: members pass, guests are shown what linking unlocks. */
export function useGuestGate(navigation: LinkNavigation) {
  return useCallback(
    (action?: () => void, message: string = GUEST_PURCHASE_TEXT): boolean => {
      if (useAppStore.getState().user.isGuest) {
        openAccountLink(navigation, message);
        return false;
      }
      action?.();
      return true;
    },
    [navigation],
  );
}
