import { useCallback, useEffect, useRef, useState } from 'react';
import { useGuestGate } from '../../account/guestGate';
import { AppAlert } from '../../core/alert';
import { PROFILE_PAGE_URL } from '../../core/buildConfig';
import { GUEST_CALL_TEXT, GUEST_MESSAGE_TEXT } from '../../core/guestTexts';
import { isRecord } from '../../core/lookup';
import { openReport } from '../../core/service/report';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { stillSignedInGuard } from '../../core/store/staleResponses';
import { shareText } from '../../platform/share';
import { goBackOrToMain } from '../../ui/PageHeader';
import { useRequireAuth } from '../../ui/requireAuth';
import { useStartCall } from '../../voice/startCall';
import { shortPlayerId } from '../kit/shortPlayerId';
import type { PlayerNavigation } from './playerNavigation';

/** Milliseconds until the sheet with the player's actions has faded out and the report sheet opens. */
const SHEET_OUT_MS = 260;
/** Milliseconds of visible progress before a block or its removal takes effect. */
const BLOCK_MS = 650;
const UNBLOCK_MS = 500;
/** Milliseconds that the success message stays on the screen. */
const DONE_MS = 1400;

export type PlayerSheetStep = { name: 'menu' } | { name: 'block' } | { name: 'success'; title: string; text: string };

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Returns most of the actions that a player's profile offers, and what its sheet shows. */
export function usePlayerActions(player: User, navigation: PlayerNavigation) {
  const { id, name, avatarUrl } = player;
  const isOwn = useAppStore(({ user }) => user.id === id);
  const [step, setStep] = useState<PlayerSheetStep | null>(null);
  const [busy, setBusy] = useState(false);
  const isBusy = useRef(false);
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  const requireAuth = useRequireAuth(navigation);
  const guestGate = useGuestGate(navigation);
  const { start, gate } = useStartCall(navigation);

  const close = useCallback(() => setStep(null), []);

  /** Runs an action, or ignores it if another one is still running. */
  const runAlone = async (work: () => Promise<void>) => {
    if (isBusy.current) return;
    isBusy.current = true;
    setBusy(true);
    await work();
    isBusy.current = false;
    setBusy(false);
  };
  const succeed = (title: string, text: string) => setStep((shown) => shown && { name: 'success', title, text });
  const closeSuccess = () => setStep((shown) => (shown?.name === 'success' ? null : shown));

  const openChat = () =>
    requireAuth(() => {
      if (isOwn) return AppAlert.alert('Kendine mesaj', 'Kendine mesaj gönderemezsin.');
      if (!guestGate(undefined, GUEST_MESSAGE_TEXT)) return;
      close();
      const threadId = useAppStore.getState().ensureThread(id, player);
      if (!threadId) AppAlert.alert('Sohbet açılamadı', 'Bu kullanıcıyla sohbet başlatılamadı. Tekrar dene.');
      else if (isChatBelow(navigation, id)) navigation.goBack();
      else navigation.navigate('Chat', { threadId, userId: id });
    });

  const call = (kind: 'voice' | 'video') =>
    requireAuth(() => {
      if (isOwn) AppAlert.alert('Arama', 'Kendini arayamazsın.');
      else guestGate(() => void start({ id, name, avatarUrl }, kind), GUEST_CALL_TEXT);
    });

  const report = () =>
    requireAuth(() => {
      close();
      setTimeout(() => openReport({ id, name, avatarUrl }, 'profile'), SHEET_OUT_MS);
    });

  const share = () =>
    runAlone(async () => {
      const page = `${PROFILE_PAGE_URL}?u=${id}`;
      await shareText(`${name} — Pavra Okey`, `${name} · Pavra Okey profili\nID: ${shortPlayerId(id, 7)}\n${page}`);
      close();
    });

  const block = () =>
    requireAuth(() => {
      const isStillSignedIn = stillSignedInGuard();
      void runAlone(async () => {
        await pause(BLOCK_MS);
        if (!isStillSignedIn()) return;
        useAppStore.getState().blockUser(id);
        succeed('Kullanıcı engellendi', `${name} artık seni göremez. Mesajlar ve bildirimler kapatıldı.`);
        setTimeout(() => {
          closeSuccess();
          // The player may be on another screen or profile by now.
          if (isOpen.current && navigation.isFocused()) goBackOrToMain(navigation);
        }, DONE_MS);
      });
    });

  const unblock = () =>
    requireAuth(() => {
      const isStillSignedIn = stillSignedInGuard();
      void runAlone(async () => {
        await pause(UNBLOCK_MS);
        if (!isStillSignedIn()) return;
        useAppStore.getState().unblockUser(id);
        succeed('Engel kaldırıldı', `${name} ile yeniden etkileşime geçebilirsin.`);
        setTimeout(closeSuccess, DONE_MS);
      });
    });

  const askBlock = () => requireAuth(() => setStep({ name: 'block' }));
  const openMenu = useCallback(() => setStep({ name: 'menu' }), []);
  return { isOwn, step, busy, gate, openMenu, askBlock, close, openChat, call, report, share, block, unblock };
}

export type PlayerActionsState = ReturnType<typeof usePlayerActions>;

/**
 * Whether the screen below this profile is the chat with the same player. If so, the message button goes back to that
 * chat, because opening it again would pile up chats and profiles.
 */
function isChatBelow(navigation: PlayerNavigation, userId: string): boolean {
  const { index, routes } = navigation.getState();
  const below = routes[index - 1];
  return below?.name === 'Chat' && isRecord(below.params) && below.params.userId === userId;
}
