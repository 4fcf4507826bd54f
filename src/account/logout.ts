import { AppAlert } from '../core/alert';
import { useAppStore } from '../core/store';
import type { AppStore } from '../core/store/storeTypes';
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

interface LogoutOptions {
  after?: () => void;
  /** Asks also before leaving an account that needs no link. */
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
    if (mustLink(useAppStore.getState())) {
      AppAlert.alert(title, user.isGuest ? GUEST : EMAIL, [
        { text: 'Vazgeç', style: 'cancel' },
        { text: 'Hesabı bağla', onPress: () => openAccountLink(navigation) },
        { text: 'Yine de çık', style: 'destructive', onPress: leave },
      ]);
    } else if (ask) {
      AppAlert.alert(title, 'Hesabından çıkış yapılsın mı?', [
        { text: 'Vazgeç', style: 'cancel' },
        { text: title, style: 'destructive', onPress: leave },
      ]);
    } else leave();
  };
  return { needsLink, confirmLogout };
}
