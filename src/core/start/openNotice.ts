import { navigationRef } from '../navigation';
import { NOTICE_SCREENS, subjectOf } from '../noticeKinds';
import { reactions } from '../reactions';
import { TAB_NAMES } from '../routes';
import { whenSessionReady } from '../service/session';

/** What a push message, an entry of the notification centre or a toast says about where it leads. */
export interface NoticeReference {
  screen?: string;
  /** A player or a table, as `noticeKinds.ts` says. A chat is known by the first letter of its id. */
  refId?: string;
  kind?: string;
  userId?: string;
}

/** The first tab goes by these names too. */
const HOME_NAMES = ['Ana Menü', 'AnaMenu'];

const RETRY_MS = 400;
/** Someone who signs in later than this no longer expects the notice to open. */
const PATIENCE_MS = 60_000;

/** Goes where the notice leads. False when it leads nowhere; true also while the app is still on its way there. */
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
  if (subject === 'caller') return refId ? () => openPlayer(refId) : () => reactions.checkIncomingCall();
  if (subject === 'table' && refId) return () => whenOpen(() => reactions.acceptTableInvite(refId));
  if (subject === 'player' && (refId || userId)) return () => openPlayer(refId || userId);
  const tab = TAB_NAMES.find((name) => name === screen);
  if (tab) return () => whenOpen(() => navigationRef.navigate(tab));
  const listed = NOTICE_SCREENS.find((name) => name === screen);
  return listed ? () => whenOpen(() => navigationRef.navigate(listed)) : null;
}

const trimmed = (value: unknown) => String(value ?? '').trim();
const openPlayer = (userId: string) => whenOpen(() => navigationRef.navigate('UserProfile', { userId }));

/** The notice that waits for the app to open; a newer one takes its place. */
let waiting: (() => void) | null = null;

/** Goes at once, or as soon as the screens are there: a tapped notice often starts the app. */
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
