import { appCallbacks } from '../appCallbacks';
import { navigationRef } from '../navigation';
import { NOTICE_SCREENS, subjectOf } from '../noticeKinds';
import { TAB_NAMES } from '../routes';
import { whenSessionReady } from '../service/session';

/** The fields of a push message, a notification centre entry or a toast that determine what it opens. */
export interface NoticeReference {
  screen?: string;
  /**
   * Id of a player, table or chat. `noticeKinds.ts` lists which kind has which; a chat is recognized by its id's
   * prefix.
   */
  refId?: string;
  kind?: string;
  userId?: string;
}

/** Other names for the first tab. */
const HOME_NAMES = ['Ana Menü', 'AnaMenu'];

const RETRY_MS = 400;
/** A player who signs in later than this no longer expects the notice to open. */
const PATIENCE_MS = 60_000;

/**
 * Opens what a notice refers to. Returns false if there is nothing to open, and true even if the app isn't ready for it
 * yet.
 */
export function openNotice(notice: NoticeReference): boolean {
  const goal = goalOf(notice);
  if (!goal) return false;
  goal();
  return true;
}

function goalOf(notice: NoticeReference): (() => void) | null {
  const refId = trimmed(notice.refId);
  const userId = trimmed(notice.userId);
  const subject = subjectOf(String(notice.kind ?? ''));
  const named = trimmed(notice.screen);
  const screen = HOME_NAMES.includes(named) ? 'Oyna' : named;

  if (/^[ca]:/.test(refId)) return () => whenOpen(() => navigationRef.navigate('Chat', { threadId: refId }));
  if (subject === 'caller') return refId ? () => openPlayer(refId) : () => appCallbacks.checkIncomingCall();
  if (subject === 'table' && refId) return () => whenOpen(() => appCallbacks.acceptTableInvite(refId));
  if (subject === 'player' && (refId || userId)) return () => openPlayer(refId || userId);
  const tab = TAB_NAMES.find((name) => name === screen);
  if (tab) return () => whenOpen(() => navigationRef.navigate(tab));
  const listed = NOTICE_SCREENS.find((name) => name === screen);
  return listed ? () => whenOpen(() => navigationRef.navigate(listed)) : null;
}

const trimmed = (value: unknown) => String(value ?? '').trim();
const openPlayer = (userId: string) => whenOpen(() => navigationRef.navigate('UserProfile', { userId }));

/** The notice waiting for the app to be ready. A newer one replaces it. */
let waiting: (() => void) | null = null;

/** Runs `go` at once, or as soon as the screens are ready: tapping a notice often starts the app. */
function whenOpen(go: () => void): void {
  waiting = null;
  if (navigationRef.isReady()) {
    go();
    return;
  }
  waiting = go;
  const giveUpAt = Date.now() + PATIENCE_MS;
  const tryAgain = () => {
    if (waiting !== go) return;
    if (navigationRef.isReady()) {
      waiting = null;
      go();
    } else if (Date.now() < giveUpAt) {
      setTimeout(tryAgain, RETRY_MS);
    } else {
      waiting = null;
    }
  };
  void whenSessionReady().then(tryAgain);
}
