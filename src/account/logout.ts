import { useRef } from 'react';
import { AppAlert } from '../core/alert';
import { GAMES, normalizeGameKey } from '../core/catalog';
import { api } from '../core/service/api';
import { useAppStore } from '../core/store';
import { activeMatchOf, type CurrentGame, isServerTable } from '../core/store/currentGame';
import { sameSignInGuard } from '../core/store/internalStoreState';
import { mapTable } from '../core/store/records';
import type { AppStore } from '../core/store/storeTypes';
import { leaveWarning } from '../core/store/tables/leaveWarning';
import { isTablePlayedInOtherWindow } from '../core/store/tables/openInOtherWindow';
import { readTableResumeRecord } from '../core/store/tables/resumeRecord';
import { t } from '../core/texts';
import { type AccountLinkNavigation, openAccountLink } from './guestGate';

const GUEST_WARNING =
  'Misafir hesabına yalnızca bu telefonda "Misafir olarak devam et" ile dönebilirsin. Yeni telefona taşınmaz, ' +
  "uygulamayı silersen kaybolur. Hesap seninse önce Google ya da Facebook'a bağla.";
const EMAIL_WARNING =
  "E-posta ile giriş kaldırıldı. Çıkmadan önce hesabını Google ya da Facebook'a bağla, yoksa bu hesaba geri dönemezsin.";

const LOST_STAKE_WARNING = 'Oyun bitmeden ayrılırsan masaya koyduğun çip geri verilmez.';
/** Maximum milliseconds to wait for the service before the app warns the player. */
const TIMEOUT_MS = 2000;

/** Whether the player might not get back into the account after signing out. */
const mustLink = ({ isAuthenticated, user }: AppStore): boolean =>
  isAuthenticated &&
  (user.isGuest === true || (user.authProvider === 'email' && !user.linkedGoogle && !user.linkedFacebook));

/**
 * Returns a warning if signing out would cost the player their place in a match, and with it any stake. Signing out of
 * a match that is played only on this phone costs nothing, because the match is saved.
 */
async function matchWarning(): Promise<string | null> {
  const game = activeMatchOf(useAppStore.getState());
  if (!game) return warningFromElsewhere();
  return game.online && !game.isKept ? costWarning(game, isServerTable(game.tableId)) : null;
}

function costWarning({ gameType, stake }: Pick<CurrentGame, 'gameType' | 'stake'>, isPaid = true): string {
  // The warning must not mention the penalty for leaving, because players don't pay it when they sign out.
  const settings = { ...useAppStore.getState().appSettings, leave_penalty_mode: 'none' };
  return leaveWarning(settings, stake, isPaid, GAMES[normalizeGameKey(gameType)].voice);
}

/** Returns the warning for the player's match in another window, or null. Signing out affects that window, too. */
async function warningFromElsewhere(): Promise<string | null> {
  const { tableId, plays } = (await readTableResumeRecord().catch(() => null)) ?? {};
  if (!tableId || !plays || !(await isTablePlayedInOtherWindow(tableId))) return null;
  const answer = await api.table(tableId, TIMEOUT_MS).catch(() => null);
  return `Maçın başka bir pencerede sürüyor.\n${answer?.table ? costWarning(mapTable(answer.table)) : LOST_STAKE_WARNING}`;
}

interface LogoutOptions {
  after?: () => void;
  /** Whether to ask for confirmation even if signing out costs nothing. */
  ask?: boolean;
}

/**
 * Returns `confirmLogout`, which signs the player out. It first warns players who could lose their account or stake.
 */
export function useLogout(navigation: AccountLinkNavigation) {
  const needsLink = useAppStore(mustLink);
  const isAsking = useRef(false);
  const confirmLogout = async ({ after, ask = false }: LogoutOptions = {}) => {
    if (isAsking.current) return;
    isAsking.current = true;
    const isSameSignIn = sameSignInGuard();
    const cost = await matchWarning();
    isAsking.current = false;
    if (!isSameSignIn()) return;
    const { prefs, user, logout } = useAppStore.getState();
    const title = t('logout', prefs.locale || 'tr');
    const signOut = () => {
      logout();
      after?.();
    };
    const withCost = (text: string) => (cost ? `${cost}\n\n${text}` : text);
    if (mustLink(useAppStore.getState())) {
      AppAlert.alert(title, withCost(user.isGuest ? GUEST_WARNING : EMAIL_WARNING), [
        { text: 'Vazgeç', style: 'cancel' },
        { text: 'Hesabı bağla', onPress: () => openAccountLink(navigation) },
        { text: 'Yine de çık', style: 'destructive', onPress: signOut },
      ]);
    } else if (ask || cost) {
      AppAlert.alert(title, withCost('Hesabından çıkış yapılsın mı?'), [
        { text: 'Vazgeç', style: 'cancel' },
        { text: title, style: 'destructive', onPress: signOut },
      ]);
    } else signOut();
  };
  return { needsLink, confirmLogout };
}
