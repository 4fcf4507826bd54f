import { useCallback } from 'react';
import { GUEST_PURCHASE_TEXT } from '../core/guestTexts';
import { useAppStore } from '../core/store';

export interface AccountLinkNavigation {
  navigate(route: 'LoginSheet', params: { reason: 'link'; message?: string }): void;
}

/** Opens the sign-in sheet over the current screen to link Google or Facebook. */
export function openAccountLink(navigation: AccountLinkNavigation, message?: string): void {
  navigation.navigate('LoginSheet', message ? { reason: 'link', message } : { reason: 'link' });
}

/** Returns a function that runs an action for members only. Guests see the sign-in sheet and what linking unlocks. */
export function useGuestGate(navigation: AccountLinkNavigation) {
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
