import { AppAlert } from '../core/alert';
import { GAMES, normalizeGameKey } from '../core/catalog';
import { useAppStore } from '../core/store';
import type { AppStore } from '../core/store/storeTypes';
import { isMatchRunning, isServerTable } from '../core/store/tableGame';
import { leaveWarning } from '../core/store/tables/leaveWarning';
import { t } from '../core/texts';
import { type LinkNavigation, openAccountLink } from './guestGate';

const GUEST =
  'Misafir hesabına bu telefonda "Misafir olarak devam et" ile dönebilirsin. Uygulamayı silersen ilerlemen kaybolur; ' +
  'önce Google ya da Facebook ile giriş yapıp hesabını kaydet.';
const EMAIL =
  "E-posta ile giriş kaldırıldı. Çıkmadan önce hesabını Google ya da Facebook'a bağla, yoksa bu hesaba geri dönemezsin.";

/** Whoever leaves such an account may not find back into it. */
const mustLink = ({ isAuthenticated, user }: AppStore): boolean =>
  isAuthenticated &&
  (user.isGuest === true || (user.authProvider === 'email' && !user.linkedGoogle && !user.linkedFacebook));

/** What it costs to sign out of a running match. One that this phone alone holds waits for its player, and costs nothing. */
function matchWarning({ game, appSettings }: AppStore): string | null {
  if (!isMatchRunning(game) || !game.online) return null;
  const { voice } = GAMES[normalizeGameKey(game.gameType)];
  // Only whoever gets up from the table pays a fee besides.
  return leaveWarning({ ...appSettings, leave_penalty_mode: 'none' }, game.stake, isServerTable(game.tableId), voice);
}

interface LogoutOptions {
  after?: () => void;
  /** Asks also where signing out costs nothing. */
  ask?: boolean;
}

/** Signs the player out, after a word to those who would lose their account with it. */
export function useLogout(navigation: LinkNavigation) {
  const needsLink = useAppStore(mustLink);
  const confirmLogout = ({ after, ask = false }: LogoutOptions = {}) => {
    const { prefs, user, logout } = useAppStore.getState();
    const title = t('logout', prefs.locale || 'tr');
    const leave = () => {
      logout();
      after?.();
    };
    const cost = matchWarning(useAppStore.getState());
    const explain = (text: string) => (cost ? `${cost}\n\n${text}` : text);
    if (mustLink(useAppStore.getState())) {
      AppAlert.alert(title, explain(user.isGuest ? GUEST : EMAIL), [
        { text: 'Vazgeç', style: 'cancel' },
        { text: 'Hesabı bağla', onPress: () => openAccountLink(navigation) },
        { text: 'Yine de çık', style: 'destructive', onPress: leave },
      ]);
    } else if (ask || cost) {
      AppAlert.alert(title, explain('Hesabından çıkış yapılsın mı?'), [
        { text: 'Vazgeç', style: 'cancel' },
        { text: title, style: 'destructive', onPress: leave },
      ]);
    } else leave();
  };
  return { needsLink, confirmLogout };
}
