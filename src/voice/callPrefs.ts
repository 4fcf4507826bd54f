import { useEffect, useRef, useState } from 'react';
import { AppAlert } from '../core/alert';
import { changeGuard } from '../core/service/http';
import { poll } from '../core/service/polling';
import { isRetryable, refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { PersistedList } from '../core/store/persistedList';
import { sessionGuard } from '../core/store/staleResponses';
import { callsApi } from './voiceApi';

const ASK_MS = 30_000;

export type CallAccept = 'all' | 'following' | 'off';

const choiceOf = (answer: unknown): CallAccept => (answer === 'off' || answer === 'following' ? answer : 'all');

interface Choice {
  userId: string;
  accept: CallAccept;
}

/**
 * Choices that the service hasn't confirmed yet. They are stored because players who want no calls rely on it, even if
 * the phone ends the app before the service has been notified.
 */
const untold = new PersistedList<Choice>('@pavra/call_accept_v1');
const myId = () => useAppStore.getState().user.id;
const settle = (userId: string, accept: CallAccept) =>
  untold.change((all) => all.filter((one) => one.userId !== userId || one.accept !== accept));

let sent: Promise<unknown> = Promise.resolve();

/** Saves choices one after the other, so that the last of two quick ones also reaches the service last. */
function save(accept: CallAccept): Promise<unknown> {
  const isStillSignedIn = sessionGuard();
  const userId = myId();
  void untold.change((all) => [...all.filter((one) => one.userId !== userId), { userId, accept }]);
  const saved = sent.then(async () => {
    if (!isStillSignedIn()) return;
    await callsApi.savePrefs(accept);
    void settle(userId, accept);
  });
  sent = saved.catch(() => undefined);
  return saved;
}

/** Sends the choice that an earlier run of the app couldn't. Rejects if the service can't be reached for now. */
export async function sendPendingCallPrefs(): Promise<void> {
  const isStillSignedIn = sessionGuard();
  for (const { userId, accept } of await untold.of(myId())) {
    if (!isStillSignedIn()) return;
    await save(accept).catch((error) => {
      if (isRetryable(error)) throw error;
      void settle(userId, accept);
    });
  }
}

/** Returns who may call the player, and a function to change that. */
export function useCallPrefs(enabled: boolean) {
  const [available, setAvailable] = useState(false);
  const [accept, show] = useState<CallAccept>('all');
  /** The setting that the service has stored. */
  const served = useRef<CallAccept>('all');

  useEffect(() => {
    if (!enabled) return;
    let isKnown = false;
    // Polls, because the player may change the setting on another phone.
    return poll(async (isWanted) => {
      const isUntouched = changeGuard();
      const answer = await callsApi.prefs();
      if (!isWanted() || (isKnown && !isUntouched())) return;
      isKnown = true;
      served.current = choiceOf(answer.accept);
      show(served.current);
      setAvailable(true);
    }, ASK_MS).stop;
  }, [enabled]);

  async function setAccept(value: CallAccept) {
    const isStillSignedIn = sessionGuard();
    show(value);
    try {
      await save(value);
      served.current = value;
    } catch (error) {
      const held = refusalOf(error) ? null : await callsApi.prefs().catch(() => null);
      if (!isStillSignedIn()) return;
      // The player sees which setting applies, so the choice isn't sent again at the next start.
      void settle(myId(), value);
      if (held) served.current = choiceOf(held.accept);
      // Only the response was lost.
      if (served.current === value) return;
      // The player may have made another choice by now.
      show((shown) => (shown === value ? served.current : shown));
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
    let current = true;
    callsApi.callStatus(peerId).then(
      ({ accepts, reason }) => current && setStatus({ accepts: accepts !== false, reason }),
      () => undefined,
    );
    return () => {
      current = false;
    };
  }, [peerId, enabled]);
  return status;
}

export function refuseText(reason: string | undefined, name: string): string | undefined {
  if (reason === 'calls_off') return `${name} arama kabul etmiyor.`;
  if (reason === 'calls_following_only') return `${name} yalnız takip ettiği kişilerden arama kabul ediyor.`;
  return undefined;
}
