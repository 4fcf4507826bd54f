import { create } from 'zustand';
import { isSupportPeer } from '../../core/guestTexts';
import { navigationRef } from '../../core/navigation';
import type { NoticeReference } from '../../core/start/openNotice';

export interface ToastData {
  id: number;
  /** Address of a picture; empty if there is none. */
  avatar: string;
  title: string;
  body: string;
  /** Selects the icon and colours. */
  kind: string;
  /** What a tap opens. */
  to: NoticeReference;
  /** Id of the notice that the toast is about. */
  noticeId?: string;
  /** Id of whoever sent the message that the toast is about. */
  peerId?: string;
}

/** The current toast. There is never more than one. */
export const useCurrentToast = create<{ toast: ToastData | null }>(() => ({ toast: null }));

let lastId = 0;

/**
 * Shows a toast in place of the current one. Does nothing while a gate, such as new terms to accept, replaces the app's
 * screens.
 */
export function replaceCurrentToast(toast: Omit<ToastData, 'id'>): void {
  if (!navigationRef.isReady()) return;
  lastId += 1;
  useCurrentToast.setState({ toast: { ...toast, id: lastId } });
}

/** Removes the toast, unless a newer one has replaced it. */
export const removeToast = (toast: ToastData): void =>
  useCurrentToast.setState((state) => (state.toast?.id === toast.id ? { toast: null } : state));

/** Whether this chat is open on the focused screen. */
export function isChatInFront(threadId?: string, peerId?: string): boolean {
  const route = navigationRef.isReady() ? navigationRef.getCurrentRoute() : undefined;
  // The support page opens the chat with the support desk when a reply arrives, unless the player is writing a ticket.
  if (route?.name === 'Support') {
    return !route.params?.isWriting && (isSupportPeer(threadId ?? '') || isSupportPeer(peerId ?? ''));
  }
  if (route?.name !== 'Chat') return false;
  // Compare both ids. A notice opens a chat without its player's id, and a chat that started on this phone has a
  // temporary id at first. `ChatScreen` updates the route a little later.
  const shown: { threadId?: string; userId?: string } = route.params ?? {};
  return Boolean((threadId && shown.threadId === threadId) || (peerId && shown.userId === peerId));
}
