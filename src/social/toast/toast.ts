import { create } from 'zustand';
import { isSupportPeer } from '../../core/guestTexts';
import { navigationRef } from '../../core/navigation';
import type { NoticeReference } from '../../core/start/openNotice';

export interface Toast {
  id: number;
  /** A picture's address, or nothing. */
  avatar: string;
  title: string;
  body: string;
  /** Picks the look. */
  kind: string;
  /** Where a tap leads. */
  to: NoticeReference;
  /** The notice that it tells of. */
  noticeId?: string;
  /** The player whose message it tells of. */
  peerId?: string;
}

/** The one toast that lies over the screens. */
export const useToast = create<{ toast: Toast | null }>(() => ({ toast: null }));

let raised = 0;

/** A newer toast takes the place of the one that is there. None comes down over what the player has to pass first. */
export function raiseToast(toast: Omit<Toast, 'id'>): void {
  if (!navigationRef.isReady()) return;
  raised += 1;
  useToast.setState({ toast: { ...toast, id: raised } });
}

/** Takes the toast away, unless a newer one is there already. */
export const endToast = (toast: Toast): void =>
  useToast.setState((state) => (state.toast?.id === toast.id ? { toast: null } : state));

/** Whether the player looks at this very chat. */
export function isChatInFront(threadId?: string, peerId?: string): boolean {
  const route = navigationRef.isReady() ? navigationRef.getCurrentRoute() : undefined;
  // The talk with the support desk has a page of its own.
  if (route?.name === 'Support') {
    return !route.params?.isWriting && (isSupportPeer(threadId ?? '') || isSupportPeer(peerId ?? ''));
  }
  if (route?.name !== 'Chat') return false;
  // A chat is opened by its name or by its player, and learns the other a little later.
  const shown: { threadId?: string; userId?: string } = route.params ?? {};
  return Boolean((threadId && shown.threadId === threadId) || (peerId && shown.userId === peerId));
}
