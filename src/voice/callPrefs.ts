import { useEffect, useRef, useState } from 'react';
import { AppAlert } from '../core/alert';
import { noChangeSince } from '../core/service/http';
import { poll } from '../core/service/polling';
import { refusalOf } from '../core/service/refusal';
import { stillPlaying } from '../core/store/lateAnswers';
import { callsApi } from './voiceApi';

const ASK_MS = 30_000;

export type CallAccept = 'all' | 'following' | 'off';

const choiceOf = (answer: unknown): CallAccept => (answer === 'off' || answer === 'following' ? answer : 'all');

let sent: Promise<unknown> = Promise.resolve();

/** Of two quick choices, the last one has to reach the service last. */
function save(value: CallAccept): Promise<unknown> {
  const isHere = stillPlaying();
  const saved = sent.then(() => (isHere() ? callsApi.savePrefs(value) : undefined));
  sent = saved.catch(() => undefined);
  return saved;
}

/** Who may call the player, as the service keeps it. */
export function useCallPrefs(enabled: boolean) {
  const [available, setAvailable] = useState(false);
  const [accept, show] = useState<CallAccept>('all');
  /** What the service has. */
  const served = useRef<CallAccept>('all');

  useEffect(() => {
    if (!enabled) return;
    let isKnown = false;
    // The player has other phones too.
    return poll(async (isWanted) => {
      const isUntouched = noChangeSince();
      const answer = await callsApi.prefs();
      if (!isWanted() || (isKnown && !isUntouched())) return;
      isKnown = true;
      served.current = choiceOf(answer.accept);
      show(served.current);
      setAvailable(true);
    }, ASK_MS).stop;
  }, [enabled]);

  async function setAccept(value: CallAccept) {
    const isHere = stillPlaying();
    show(value);
    try {
      await save(value);
      served.current = value;
    } catch (error) {
      const held = refusalOf(error) ? null : await callsApi.prefs().catch(() => null);
      if (!isHere()) return;
      if (held) served.current = choiceOf(held.accept);
      // The answer alone got lost.
      if (served.current === value) return;
      // A later choice may have been saved in the meantime.
      show((shown) => (shown === value ? served.current : shown));
      AppAlert.alert('Aramalar', 'Ayar kaydedilemedi. Bağlantını kontrol edip tekrar dene.');
    }
  }

  return { available, accept, setAccept };
}

/** Whether another player takes calls from this one. Until the service says no, it counts as yes. */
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
