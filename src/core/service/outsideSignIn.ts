import { facebookAuth } from '../../platform/facebookAuth';
import { type GoogleSignInAnswer, googleAuth } from '../../platform/googleAuth';
import { FACEBOOK_APP_ID, GOOGLE_WEB_CLIENT_ID } from '../buildConfig';

/** Thrown if the sign-in is cancelled, usually by the player. */
export class SocialCancelled extends Error {
  override name = 'SocialCancelled';
}

/** Thrown if this build isn't configured for the provider. */
export class SocialNotConfigured extends Error {
  override name = 'SocialNotConfigured';
}

/**
 * Some phones report a cancellation or "busy" before Google's account chooser has opened. If the first such report
 * comes sooner than this, the app tries again.
 */
const MIN_SEEN_MS = 1500;
const RETRY_MS = 400;

let isGoogleReady = false;
let isFacebookReady = false;

function setUpGoogle() {
  if (isGoogleReady) return;
  googleAuth.configure(GOOGLE_WEB_CLIENT_ID);
  isGoogleReady = true;
}

function setUpFacebook() {
  if (isFacebookReady) return;
  facebookAuth.initialise(FACEBOOK_APP_ID);
  isFacebookReady = true;
}

/** Configures Google when the sign-in sheet opens, so the first tap doesn't have to wait for it. */
export function prepareGoogle(): void {
  if (!GOOGLE_WEB_CLIENT_ID) return;
  try {
    setUpGoogle();
  } catch {
    // The sign-in itself tries again and reports the error.
  }
}

export async function googleIdToken(): Promise<string> {
  if (!GOOGLE_WEB_CLIENT_ID) throw new SocialNotConfigured('google');
  setUpGoogle();
  try {
    await googleAuth.checkPlayServices();
    // Otherwise Google continues with its last account, and the player can't choose another. Signing out of the app
    // clears that account only if Google was configured in the same run of the app.
    await googleAuth.signOut().catch(() => undefined);
    const answer = await chooseGoogleAccount();
    if (!answer.success) throw new SocialCancelled('google');
    if (!answer.idToken) throw new Error('google_no_id_token');
    return answer.idToken;
  } catch (error) {
    throw googleAuth.troubleOf(error) === 'other' ? error : new SocialCancelled('google');
  }
}

async function chooseGoogleAccount(): Promise<GoogleSignInAnswer> {
  const startedAt = Date.now();
  const isUnseen = () => Date.now() - startedAt < MIN_SEEN_MS;
  const answer = await googleAuth.signIn().catch(async (error) => {
    if (googleAuth.troubleOf(error) !== 'in progress' || !isUnseen()) {
      console.warn('[google] giriş hatası', error?.code ?? String(error));
      throw error;
    }
    console.warn('[google] giriş sürüyor görünüyordu, yeniden deneniyor');
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    return googleAuth.signIn();
  });
  if (answer.success || !isUnseen()) return answer;
  console.warn('[google] seçici açılmadan vazgeçildi döndü, yeniden deneniyor');
  return googleAuth.signIn();
}

export async function facebookAccessToken(): Promise<string> {
  if (!FACEBOOK_APP_ID) throw new SocialNotConfigured('facebook');
  setUpFacebook();
  // Otherwise the player could sign in only with the Facebook account that was used last.
  facebookAuth.logOut();
  if (!(await facebookAuth.logIn(['public_profile', 'email']))) throw new SocialCancelled('facebook');
  const token = await facebookAuth.accessToken();
  if (!token) throw new Error('facebook_no_token');
  return token;
}

/** Signs out of both providers. Ignores their errors, which must not keep the player signed in here. */
export async function signOutSocial(): Promise<void> {
  try {
    if (GOOGLE_WEB_CLIENT_ID) await googleAuth.signOut();
  } catch {}
  try {
    if (FACEBOOK_APP_ID) facebookAuth.logOut();
  } catch {}
}
