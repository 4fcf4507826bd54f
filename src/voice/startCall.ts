/*
 * Decides whether the player may call somebody, and leads them through the dialogs up to dialing.
 * `gate` is computed during rendering from subscribed state, whereas `start` reads the stores
 * afresh, because configuration and balance can change while it waits. After each wait, `start`
 * ends silently if the player has signed out or the screen has lost focus. Only the button of the
 * last dialog dials.
 */
import { useCallback } from 'react';
import { type AccountLinkNavigation, useGuestGate } from '../account/guestGate';
import { AppAlert } from '../core/alert';
import { type CallGateResult, type CallKind, callGate, pricePerMin, useCallConfig } from '../core/callConfig';
import { GUEST_CALL_TEXT } from '../core/guestTexts';
import { ownPropertyOf } from '../core/lookup';
import { refreshServerConfig } from '../core/start/bootstrap';
import { useAppStore } from '../core/store';
import { stillSignedInGuard } from '../core/store/staleResponses';
import { formatChips } from '../ui/format';
import { usePending } from '../ui/usePending';
import { callActions } from './callActions';
import { refuseText } from './callPrefs';
import type { CallPeer } from './callStore';
import { callsApi } from './voiceApi';

const FEATURE: Record<CallKind, string> = { voice: 'calls.voice', video: 'calls.video' };
const LABEL: Record<CallKind, string> = { voice: 'Sesli arama', video: 'Görüntülü arama' };

/** Bots and the support account can't answer calls. */
export const isCallablePeer = (id: string): boolean =>
  id !== '' && id !== 'a:staff' && !id.startsWith('bot:') && !id.startsWith('staff:');

/**
 * Reads the stores when called instead of using values from a render, so `freshCallGate` sees the
 * reloaded configuration when it calls this a second time.
 */
function readGate(kind: CallKind): CallGateResult {
  const { user, isFeatureEnabled } = useAppStore.getState();
  const enabled = isFeatureEnabled(FEATURE[kind], true);
  return callGate(useCallConfig.getState(), kind, Boolean(user.isGuest), Boolean(user.isVip), user.chips, enabled);
}

/**
 * Returns whether the player may call, or why not. If calls seem to be unavailable, it first reloads the configuration,
 * which may be outdated.
 */
export async function freshCallGate(kind: CallKind): Promise<CallGateResult> {
  const gate = readGate(kind);
  // Other results, such as 'guest', 'vip' or 'chips', return without a request, so a reload delays
  // only players who would otherwise be told that calls are unavailable.
  if (gate !== 'soon' && gate !== 'off') return gate;
  await refreshServerConfig(useAppStore, { force: true });
  return readGate(kind);
}

export interface CallNavigation extends AccountLinkNavigation {
  isFocused(): boolean;
  navigate(route: 'LoginSheet', params: { reason: 'link'; message?: string }): void;
  navigate(route: 'Shop', params?: { section: 'subs' }): void;
}

/**
 * Returns what screens need to call another player. `start` checks whether the player may call and whether the other
 * player accepts calls, then shows the price and asks for confirmation.
 */
export function useStartCall(navigation: CallNavigation) {
  const config = useCallConfig();
  const isGuest = useAppStore((state) => Boolean(state.user.isGuest));
  const isVip = useAppStore((state) => Boolean(state.user.isVip));
  const chips = useAppStore((state) => state.user.chips);
  // The selector calls `isFeatureEnabled` itself and returns a boolean, so the screen renders
  // again when the answer changes, and `gate` is rebuilt with it.
  const voiceOn = useAppStore((state) => state.isFeatureEnabled(FEATURE.voice, true));
  const videoOn = useAppStore((state) => state.isFeatureEnabled(FEATURE.video, true));
  const guestGate = useGuestGate(navigation);

  const gate = useCallback(
    (kind: CallKind) => callGate(config, kind, isGuest, isVip, chips, kind === 'video' ? videoOn : voiceOn),
    [config, isGuest, isVip, chips, voiceOn, videoOn],
  );

  const confirmCall = useCallback(
    async (peer: CallPeer, kind: CallKind) => {
      const label = LABEL[kind];
      if (!isCallablePeer(peer.id)) return AppAlert.alert('Arama', `${peer.name} şu an arama kabul etmiyor.`);
      // Create the guard before the first wait. Created later, it couldn't notice a sign-out that
      // happened during the wait.
      const isStillSignedIn = stillSignedInGuard();
      // The player may be in a match by now, which a dialog would cover.
      const isStillHere = () => isStillSignedIn() && navigation.isFocused();
      const freshGate = await freshCallGate(kind);
      if (!isStillHere()) return;
      if (freshGate === 'soon') return AppAlert.alert('Yakında', 'Sesli ve görüntülü arama çok yakında.');
      if (freshGate === 'off') {
        // 'off' has two causes. A flag that is exactly false means that the feature is turned off
        // for now. If the flag is absent or has another value, the text blames the player's level
        // instead.
        const isTurnedOff = ownPropertyOf(useAppStore.getState().featureFlags, FEATURE[kind]) === false;
        return AppAlert.alert(label, isTurnedOff ? `${label} şu an kapalı.` : `${label} için seviyen henüz yetmiyor.`);
      }
      if (freshGate === 'guest') return void guestGate(undefined, GUEST_CALL_TEXT);
      if (freshGate === 'vip') {
        return AppAlert.alert('VIP gerekli', 'Sesli ve görüntülü arama başlatmak için VIP olman gerekir.', [
          { text: 'Vazgeç', style: 'cancel' },
          { text: 'VIP ol', onPress: () => navigation.navigate('Shop', { section: 'subs' }) },
        ]);
      }

      // A failed request becomes null, which doesn't stop the call: only an explicit `accepts:
      // false` for which `refuseText` returns a text does.
      const status = await callsApi.callStatus(peer.id).catch(() => null);
      if (!isStillHere()) return;
      const refusal = status?.accepts === false ? refuseText(status.reason, peer.name) : undefined;
      if (refusal) return AppAlert.alert(label, refusal);

      const price = pricePerMin(useCallConfig.getState(), kind);
      // Handled only after the other player's status, so nobody is sent to buy chips for a call
      // that would be refused anyway.
      if (freshGate === 'chips') {
        const text = `${label} dakikası ${formatChips(price)} çip. Bakiyen ilk dakikaya yetmiyor.`;
        return AppAlert.alert('Çip yetmiyor', text, [
          { text: 'Tamam', style: 'cancel' },
          { text: 'Çip al', onPress: () => navigation.navigate('Shop') },
        ]);
      }
      const note =
        price > 0
          ? `Dakikası ${formatChips(price)} çip. Ücret o açınca başlar; açmazsa ya da reddederse ücret yok.`
          : 'Görüşme ücretsiz.';
      AppAlert.alert(label, `${peer.name} aranacak. ${note}`, [
        { text: 'Vazgeç', style: 'cancel' },
        { text: 'Ara', onPress: () => void callActions.dial(peer, kind) },
      ]);
    },
    [navigation, guestGate],
  );

  // On a slow connection the dialog appears late. Further taps until then must not open a second one.
  const [, start] = usePending(confirmCall);
  return { gate, start, ready: config.ready };
}
