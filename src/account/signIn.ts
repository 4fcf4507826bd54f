import { api } from '../core/api';
import { bootstrapFromApi } from '../core/bootstrap';
import { getTokens, setTokens } from '../core/http';
import { facebookAccessToken, googleIdToken, SocialCancelled, SocialNotConfigured } from '../core/outsideSignIn';
import { initFcm } from '../core/push';
import { mapUser } from '../core/records';
import { loadSession, refreshIfNeeded, saveSession } from '../core/session';
import { useAppStore } from '../core/store';
import { plainStore } from '../platform/plainStore';
import { secretStore } from '../platform/secretStore';

export type OutsideProvider = 'google' | 'facebook';
export type SignInProvider = OutsideProvider | 'guest';

export interface SignInResult {
  /** The provider was attached to the account that was signed in. */
  linked: boolean;
  /** Another account took the place of the one that was signed in. */
  switched: boolean;
  created: boolean;
}

type SignInAnswer = Awaited<ReturnType<typeof api.guestLogin>>;

export const PROVIDER_LABEL: Record<OutsideProvider, string> = { google: 'Google', facebook: 'Facebook' };
export const GUEST_KEY_STORAGE = '@pavra/guest_key_v1';

const ignore = () => undefined;

/** Signs in with this phone's guest account, or with a new one on its first use. */
export async function loginAsGuest(): Promise<SignInResult> {
  const key = await readGuestKey().catch(() => null);
  const answer = await api.guestLogin(key ?? undefined);
  if (answer.guestKey && answer.guestKey !== key) {
    await secretStore.set(GUEST_KEY_STORAGE, answer.guestKey).catch(ignore);
  }
  return applyAuth(answer);
}

/** Signs in with Google or Facebook. For a signed-in player the service may link the provider to that account. */
export async function loginWithSocial(provider: OutsideProvider): Promise<SignInResult> {
  const credential = await (provider === 'google' ? googleIdToken() : facebookAccessToken());
  const { isAuthenticated, user } = useAppStore.getState();
  const wasGuest = isAuthenticated && Boolean(user.isGuest);
  if (isAuthenticated) {
    // An expired token would make the service sign in another account instead of linking this one.
    const session = await loadSession();
    if (session) await refreshIfNeeded(session);
  }
  const answer = await (provider === 'google' ? api.googleLogin(credential) : api.facebookLogin(credential));
  if (answer.linked && wasGuest) await secretStore.remove(GUEST_KEY_STORAGE).catch(ignore);
  return applyAuth(answer);
}

/** Keys once lay in the plain store; they move to the encrypted one when first read. */
async function readGuestKey(): Promise<string | null> {
  const held = await secretStore.get(GUEST_KEY_STORAGE);
  const plain = await plainStore.get(GUEST_KEY_STORAGE).catch(() => null);
  if (!plain) return held;
  if (!held) await secretStore.set(GUEST_KEY_STORAGE, plain);
  await plainStore.remove(GUEST_KEY_STORAGE);
  return held ?? plain;
}

async function applyAuth(answer: SignInAnswer): Promise<SignInResult> {
  const user = mapUser(answer.user);
  const held = useAppStore.getState();
  // An answer without a player is no sign-in, whoever sent it.
  if (!user.id) throw new Error('sign_in_answer');
  const switched = held.isAuthenticated && held.user.id !== '' && held.user.id !== user.id;

  // The old player's call, voice and table end with the old player's tokens.
  if (switched) held.endPlaySession();
  const formerTokens = getTokens();
  try {
    await saveSession({ tokens: answer.tokens, user: answer.user });
  } catch (error) {
    // Without this the app would go on as one player on screen and another one at the service.
    setTokens(formerTokens);
    throw error;
  }
  if (switched) {
    useAppStore.setState({ threads: [], notifications: [], blockedUserIds: [], lobbyTable: null, game: null });
  }
  useAppStore.getState().applyRemoteUser(user);
  if (switched) {
    void bootstrapFromApi(useAppStore);
    void initFcm();
  }
  return { linked: Boolean(answer.linked), switched, created: Boolean(answer.created) };
}

interface FailedRequest {
  status?: number;
  message?: string;
  payload?: { error?: unknown };
}

/** The line that the sign-in sheet shows for a failure; nothing for a chooser that the player closed. */
export function loginErrorText(error: unknown, provider: SignInProvider): string | null {
  const label = provider === 'guest' ? 'Misafir' : PROVIDER_LABEL[provider];
  if (error instanceof SocialCancelled) return null;
  if (error instanceof SocialNotConfigured) return `${label} girişi henüz hazır değil.`;
  if (isOfflineError(error)) return 'İnternet bağlantısı yok.';

  const { status, message, payload } = (error ?? {}) as FailedRequest;
  const text = String(payload?.error ?? message ?? '');
  if (text.includes('PLAY_SERVICES')) return 'Google ile giriş için Google Play Hizmetleri gerekli.';
  if (status === 403) return 'Hesabın engellenmiş.';
  if (status === 429) return 'Kısa sürede çok fazla misafir hesabı açıldı. Biraz sonra dene.';
  if (status === 503 && text.includes('not_configured')) return `${label} girişi sunucuda henüz açılmadı.`;
  if (status === 401) return `${label} doğrulaması başarısız. Tekrar dene.`;
  return 'Giriş yapılamadı. Tekrar dene.';
}

/** True when the phone can't reach the service at all. */
export function isOfflineError(error: unknown): boolean {
  const { status, message } = (error ?? {}) as FailedRequest;
  if (status !== undefined) return false;
  const text = String(message ?? '').toLowerCase();
  return ['network request failed', 'failed to fetch', 'network error'].some((sign) => text.includes(sign));
}
