import { useEffect, useRef, useState } from 'react';
import { AppAlert } from '../core/alert';
import { noOwnChangeSinceGuard } from '../core/service/http';
import { poll } from '../core/service/polling';
import { isRetryable, refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { PersistedList } from '../core/store/persistedList';
import { stillSignedInGuard } from '../core/store/staleResponses';
import { callsApi } from './voiceApi';

const POLL_MS = 30_000;

export type AllowedCallers = 'all' | 'following' | 'off';

const choiceOf = (answer: unknown): AllowedCallers => (answer === 'off' || answer === 'following' ? answer : 'all');

interface Choice {
  userId: string;
  accept: AllowedCallers;
}

/**
 * Choices that the service hasn't confirmed yet. They are stored in case the phone ends the app before the service has
 * been notified, because players who want no calls rely on their choice.
 */
const unconfirmedChoices = new PersistedList<Choice>('@pavra/call_accept_v1');
const myId = () => useAppStore.getState().user.id;
const removeChoice = (userId: string, accept: AllowedCallers) =>
  unconfirmedChoices.change((all) => all.filter((one) => one.userId !== userId || one.accept !== accept));

let lastSave: Promise<unknown> = Promise.resolve();

/**
 * Saves a choice once all earlier choices have been sent. Otherwise they could arrive in another order, and the service
 * would keep the wrong one.
 */
function save(accept: AllowedCallers): Promise<unknown> {
  const isStillSignedIn = stillSignedInGuard();
  const userId = myId();
  void unconfirmedChoices.change((all) => [...all.filter((one) => one.userId !== userId), { userId, accept }]);
  const thisSave = lastSave.then(async () => {
    if (!isStillSignedIn()) return;
    await callsApi.savePrefs(accept);
    void removeChoice(userId, accept);
  });
  lastSave = thisSave.catch(() => undefined);
  return thisSave;
}

/** Sends the player's choice if the service hasn't confirmed it. Rejects if another attempt may succeed later. */
export async function sendPendingCallPrefs(): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  for (const { userId, accept } of await unconfirmedChoices.of(myId())) {
    if (!isStillSignedIn()) return;
    await save(accept).catch((error) => {
      if (isRetryable(error)) throw error;
      void removeChoice(userId, accept);
    });
  }
}

/** Returns who may call the player, and a function to change that. */
export function useCallPrefs(enabled: boolean) {
  const [available, setAvailable] = useState(false);
  const [accept, show] = useState<AllowedCallers>('all');
  /** The setting that the service last reported or confirmed. */
  const savedAccept = useRef<AllowedCallers>('all');

  useEffect(() => {
    if (!enabled) return;
    let isLoaded = false;
    // Polls, because the player may change the setting on another phone.
    return poll(async (isWanted) => {
      const isUntouched = noOwnChangeSinceGuard();
      const answer = await callsApi.prefs();
      if (!isWanted() || (isLoaded && !isUntouched())) return;
      isLoaded = true;
      savedAccept.current = choiceOf(answer.accept);
      show(savedAccept.current);
      setAvailable(true);
    }, POLL_MS).stop;
  }, [enabled]);

  async function setAccept(value: AllowedCallers) {
    const isStillSignedIn = stillSignedInGuard();
    show(value);
    try {
      await save(value);
      savedAccept.current = value;
    } catch (error) {
      const currentPrefs = refusalOf(error) ? null : await callsApi.prefs().catch(() => null);
      if (!isStillSignedIn()) return;
      // Don't send this choice again at the next start. If the service hasn't saved it, the alert below tells the
      // player.
      void removeChoice(myId(), value);
      if (currentPrefs) savedAccept.current = choiceOf(currentPrefs.accept);
      // The choice applies all the same, for example because only the service's response was lost.
      if (savedAccept.current === value) return;
      // The player may have made another choice by now.
      show((shown) => (shown === value ? savedAccept.current : shown));
      AppAlert.alert('Aramalar', 'Ayar kaydedilemedi. Bağlantını kontrol edip tekrar dene.');
    }
  }

  return { available, accept, setAccept };
}

/** Whether another player accepts calls from this one. True until the service says otherwise. */
export function usePeerAcceptsCalls(peerId: string, enabled: boolean): { accepts: boolean; reason?: string } {
  const [status, setStatus] = useState<{ accepts: boolean; reason?: string }>({ accepts: true });
  useEffect(() => {
    if (!peerId || !enabled) return;
    let isWanted = true;
    callsApi.callStatus(peerId).then(
      ({ accepts, reason }) => isWanted && setStatus({ accepts: accepts !== false, reason }),
      () => undefined,
    );
    return () => {
      isWanted = false;
    };
  }, [peerId, enabled]);
  return status;
}

export function refuseText(reason: string | undefined, name: string): string | undefined {
  if (reason === 'calls_off') return `${name} arama kabul etmiyor.`;
  if (reason === 'calls_following_only') return `${name} yalnız takip ettiği kişilerden arama kabul ediyor.`;
  return undefined;
}
