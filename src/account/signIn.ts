import { api } from '../core/service/api';
import {
  facebookAccessToken,
  googleIdToken,
  SocialCancelled,
  SocialNotConfigured,
} from '../core/service/outsideSignIn';
import { refusalOf } from '../core/service/refusal';
import { loadSession, PHONE_ID_KEY, refreshIfNeeded, saveSession } from '../core/service/session';
import { bootstrapFromApi } from '../core/start/bootstrap';
import { initFcm } from '../core/start/push';
import { useAppStore } from '../core/store';
import { internalStoreState, sameSignInGuard } from '../core/store/internalStoreState';
import { mapUser } from '../core/store/records';
import { broadcastSignedInPlayer, emptyPlayerData } from '../core/store/signInSync';
import { secretStore } from '../platform/secretStore';
import { forgetGuestKey, keepOldGuestKey, readGuestKey, saveGuestKeyOwner } from './guestKey';

export type SocialSignInProvider = 'google' | 'facebook';
export type SignInProvider = SocialSignInProvider | 'guest';

export interface SignInResult {
  /** Whether the provider was linked to the account that was signed in. */
  linked: boolean;
  /** Whether another account replaced the one that was signed in. */
  switched: boolean;
  created: boolean;
}

type SignInResponse = Awaited<ReturnType<typeof api.guestLogin>>;

export const PROVIDER_LABEL: Record<SocialSignInProvider, string> = { google: 'Google', facebook: 'Facebook' };

/**
 * Returns the id by which the service knows this phone. Backups don't contain it, so the player's next phone gets an id
 * of its own.
 */
async function readPhoneId(): Promise<string> {
  const storedId = await secretStore.get(PHONE_ID_KEY).catch(() => null);
  if (storedId) return storedId;
  const newId = `${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`;
  await secretStore.set(PHONE_ID_KEY, newId);
  return newId;
}

/** Signs in with this phone's guest account if possible, and otherwise with a new one. */
export async function loginAsGuest(): Promise<SignInResult> {
  const isWanted = sameSignInGuard();
  const key = await readGuestKey().catch(() => undefined);
  const answer = await api.guestLogin(await readPhoneId(), key ?? undefined);
  if (key === undefined) await keepOldGuestKey();
  else await saveGuestKeyOwner(mapUser(answer.user).id, answer.guestKey === key ? undefined : answer.guestKey);
  return applyAuth(answer, isWanted);
}

/**
 * Signs in with Google or Facebook. If a player is signed in, the service may link the provider to their account. If it
 * returns another account instead, `mayChange` decides whether to switch, because the player may have returned to a
 * table by now.
 */
export async function loginWithSocial(provider: SocialSignInProvider, mayChange = () => true): Promise<SignInResult> {
  const isWanted = sameSignInGuard();
  const phoneId = await readPhoneId();
  const credential = await (provider === 'google' ? googleIdToken() : facebookAccessToken());
  const { isAuthenticated, user } = useAppStore.getState();
  const wasGuest = isAuthenticated && Boolean(user.isGuest);
  if (isAuthenticated) {
    // An expired token would make the service sign in another account instead of linking this one.
    const session = await loadSession();
    if (session) await refreshIfNeeded(session);
  }
  if (!isWanted()) throw new SocialCancelled(provider);
  const login = provider === 'google' ? api.googleLogin : api.facebookLogin;
  const answer = await login(phoneId, credential);
  if (answer.linked && wasGuest) await forgetGuestKey(user.id);
  return applyAuth(answer, isWanted, mayChange);
}

/**
 * Signs in the player that the service's response contains. `isWanted` returns whether nobody has signed in or out
 * since the player started this sign-in.
 */
async function applyAuth(
  answer: SignInResponse,
  isWanted: () => boolean,
  mayChange = () => true,
): Promise<SignInResult> {
  const user = mapUser(answer.user);
  const current = useAppStore.getState();
  // A response without a player isn't a sign-in. It may come from a captive portal.
  if (!user.id) throw new Error('sign_in_answer');
  const switched = current.isAuthenticated && current.user.id !== '' && current.user.id !== user.id;
  if (!isWanted() || (switched && !mayChange())) throw new SocialCancelled('late');

  // End the old player's call, voice and table while the app still uses their tokens.
  if (switched) current.endPlaySession();
  if (!current.isAuthenticated || switched) internalStoreState.signIns += 1;
  const isSameSignIn = sameSignInGuard();
  try {
    await saveSession({ tokens: answer.tokens, user: answer.user });
  } catch (error) {
    if (switched) useAppStore.setState({ game: null });
    throw error;
  }
  // Somebody signed in or out while the session was being saved.
  if (!isSameSignIn()) throw new SocialCancelled('late');
  broadcastSignedInPlayer(user.id);
  // Clear the old player's data and set the new player in one update. With two updates, the old player would have no
  // table for a moment. The app would save that, and couldn't return them to their match later.
  if (switched) useAppStore.setState({ ...emptyPlayerData(), user });
  useAppStore.getState().applyRemoteUser(user);
  if (switched) {
    void bootstrapFromApi(useAppStore);
    void initFcm();
  }
  return { linked: Boolean(answer.linked), switched, created: Boolean(answer.created) };
}

const messageOf = (error: unknown) => String((error as Error | null)?.message ?? '');

/** Returns the message that the sign-in sheet shows for a failure, or null if the sign-in was cancelled. */
export function loginErrorText(error: unknown, provider: SignInProvider): string | null {
  const label = provider === 'guest' ? 'Misafir' : PROVIDER_LABEL[provider];
  if (error instanceof SocialCancelled) return null;
  if (error instanceof SocialNotConfigured) return `${label} girişi henüz hazır değil.`;
  if (isOfflineError(error)) return 'İnternet bağlantısı yok.';

  if (messageOf(error).includes('PLAY_SERVICES')) return 'Google ile giriş için Google Play Hizmetleri gerekli.';
  const refusal = refusalOf(error);
  if (refusal?.status === 403) return 'Hesabın engellenmiş.';
  if (refusal?.status === 429) return 'Kısa sürede çok fazla misafir hesabı açıldı. Biraz sonra dene.';
  if (refusal?.status === 503 && refusal.says('not_configured')) return `${label} girişi sunucuda henüz açılmadı.`;
  if (refusal?.status === 401) return `${label} doğrulaması başarısız. Tekrar dene.`;
  return 'Giriş yapılamadı. Tekrar dene.';
}

/** Whether this is a network error. Refusals of the service and timeouts don't count. */
export function isOfflineError(error: unknown): boolean {
  return !refusalOf(error) && /network request failed|failed to fetch|network[ _]error/i.test(messageOf(error));
}
