import { appCallbacks } from '../appCallbacks';
import { navigationRef } from '../navigation';
import { ALLOWED_NOTICE_TARGET_SCREENS, noticeSubjectOf } from '../noticeKinds';
import { TAB_NAMES } from '../routes';
import { whenSessionReady } from '../service/session';

/** Determines what opens when the player taps a push message, an entry of the notification centre or a toast. */
export interface NoticeReference {
  screen?: string;
  /**
   * Id of a player, table or chat. Which of them depends on the kind of notice (see `noticeKinds.ts`), but an id with
   * the prefix of a chat always opens that chat.
   */
  refId?: string;
  kind?: string;
  userId?: string;
}

/** Other names for the first tab. */
const HOME_NAMES = ['Ana Menü', 'AnaMenu'];

const RETRY_MS = 400;
/** A player who signs in later than this no longer expects the notice to open. */
const TIMEOUT_MS = 60_000;

/** Opens what a notice refers to, now or once the app is ready. Returns false if there is nothing to open. */
export function openNotice(notice: NoticeReference): boolean {
  const open = openerOf(notice);
  if (!open) return false;
  open();
  return true;
}

function openerOf(notice: NoticeReference): (() => void) | null {
  const refId = trimmed(notice.refId);
  const userId = trimmed(notice.userId);
  const subject = noticeSubjectOf(String(notice.kind ?? ''));
  const givenName = trimmed(notice.screen);
  const screen = HOME_NAMES.includes(givenName) ? 'Oyna' : givenName;

  if (/^[ca]:/.test(refId)) return () => whenReady(() => navigationRef.navigate('Chat', { threadId: refId }));
  if (subject === 'caller') return refId ? () => openPlayer(refId) : () => appCallbacks.checkIncomingCall();
  if (subject === 'table' && refId) return () => whenReady(() => appCallbacks.acceptTableInvite(refId));
  if (subject === 'player' && (refId || userId)) return () => openPlayer(refId || userId);
  const tab = TAB_NAMES.find((name) => name === screen);
  if (tab) return () => whenReady(() => navigationRef.navigate(tab));
  const noticeScreen = ALLOWED_NOTICE_TARGET_SCREENS.find((name) => name === screen);
  return noticeScreen ? () => whenReady(() => navigationRef.navigate(noticeScreen)) : null;
}

const trimmed = (value: unknown) => String(value ?? '').trim();
const openPlayer = (userId: string) => whenReady(() => navigationRef.navigate('UserProfile', { userId }));

/** The notice waiting for the app to be ready. A newer one replaces it. */
let waitingNotice: (() => void) | null = null;

/** Runs `open` now, or later when the screens are ready: tapping a notice often starts the app. */
function whenReady(open: () => void): void {
  waitingNotice = null;
  if (navigationRef.isReady()) {
    open();
    return;
  }
  waitingNotice = open;
  const giveUpAt = Date.now() + TIMEOUT_MS;
  const tryAgain = () => {
    if (waitingNotice !== open) return;
    if (navigationRef.isReady()) {
      waitingNotice = null;
      open();
    } else if (Date.now() < giveUpAt) {
      setTimeout(tryAgain, RETRY_MS);
    } else {
      waitingNotice = null;
    }
  };
  void whenSessionReady().then(tryAgain);
}
