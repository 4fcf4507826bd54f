import { useEffect } from 'react';
import { isScreenFocused, navigationRef } from '../../core/navigation';
import { openNotice } from '../../core/start/openNotice';
import { useAppStore } from '../../core/store';
import { markNoticeRead } from '../../core/store/noticeList';
import { BelowCallBar } from '../../voice/BelowCallBar';
import { ToastCard } from './ToastCard';
import { isChatInFront, removeToast, type ToastData, useCurrentToast } from './toast';

/** Shows the current toast over every screen. */
export function ToastHost() {
  const toast = useCurrentToast((state) => state.toast);
  useEffect(() => {
    if (!toast) return;
    // If the toast is about a chat, remove it when the player opens that chat without tapping the toast.
    return navigationRef.addListener('state', () => {
      if (isChatInFront(toast.to.refId, toast.peerId)) removeToast(toast);
    });
  }, [toast]);
  if (!toast) return null;
  const atTable = isScreenFocused('Game');
  return (
    <BelowCallBar>
      <ToastCard key={toast.id} toast={toast} low={atTable} onClose={(isTapped) => close(toast, isTapped)} />
    </BelowCallBar>
  );
}

function close(toast: ToastData, isTapped: boolean) {
  removeToast(toast);
  if (!isTapped) return;
  if (toast.noticeId) void markNoticeRead(useAppStore, toast.noticeId);
  openNotice(toast.to);
}
