import { googleSignIn } from '../../platform/googleSignIn';
import {
  facebookAccessToken,
  googleIdToken,
  prepareGoogle,
  SocialCancelled,
  SocialNotConfigured,
} from './outsideSignIn';

jest.mock('../buildConfig', () => ({ GOOGLE_WEB_CLIENT_ID: 'web-client', FACEBOOK_APP_ID: '' }));
jest.mock('../../platform/googleSignIn', () => ({
  googleSignIn: {
    configure: jest.fn(),
    checkPlayServices: jest.fn(async () => undefined),
    signIn: jest.fn(),
    signOut: jest.fn(async () => undefined),
    troubleOf: (error: { code?: string }) => error.code ?? 'other',
  },
}));

const google = jest.mocked(googleSignIn);

/** What Google does with each attempt, and after how long. */
type Attempt = [afterMs: number, outcome: 'token' | 'no token' | 'closed' | 'in progress' | 'cancelled' | 'broken'];

function attempts(...list: Attempt[]) {
  google.signIn.mockReset();
  for (const [afterMs, outcome] of list) {
    google.signIn.mockImplementationOnce(async () => {
      await new Promise((resolve) => setTimeout(resolve, afterMs));
      if (outcome === 'token') return { success: true, idToken: 'kimlik' };
      if (outcome === 'no token') return { success: true, idToken: null };
      if (outcome === 'closed') return { success: false };
      throw Object.assign(new Error('google'), outcome !== 'broken' && { code: outcome });
    });
  }
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => undefined);
});
afterEach(() => jest.useRealTimers());

test.each<[string, Attempt[], string]>([
  ['gives the token', [[3000, 'token']], 'kimlik'],
  [
    'tries again when Google seems busy before it has opened',
    [
      [300, 'in progress'],
      [3000, 'token'],
    ],
    'kimlik',
  ],
  [
    'tries again when it is closed before it has opened',
    [
      [200, 'closed'],
      [3000, 'token'],
    ],
    'kimlik',
  ],
  [
    'makes three attempts at most',
    [
      [10, 'in progress'],
      [10, 'closed'],
      [10, 'closed'],
    ],
    'SocialCancelled google',
  ],
  ['takes a late "busy" for a cancel', [[2000, 'in progress']], 'SocialCancelled google'],
  ['leaves a player alone who closed the chooser', [[5000, 'closed']], 'SocialCancelled google'],
  ['takes a cancel that comes as an error', [[5000, 'cancelled']], 'SocialCancelled google'],
  ['reports an answer without a token', [[3000, 'no token']], 'Error google_no_id_token'],
  ["passes Google's other failures on", [[300, 'broken']], 'Error google'],
])('the Google sign-in %s', async (_what, list, expected) => {
  attempts(...list);
  const outcome = googleIdToken().catch((error: Error) => `${error.name} ${error.message}`);
  await jest.advanceTimersByTimeAsync(20_000);
  expect(await outcome).toBe(expected);
  expect(google.signIn).toHaveBeenCalledTimes(list.length);
});

test('Google asks for the account, though the phone still holds the one of before', async () => {
  let held = 'eski hesap';
  google.signOut.mockImplementationOnce(async () => {
    held = 'seçilen hesap';
  });
  google.signIn.mockReset().mockImplementation(async () => ({ success: true, idToken: held }));
  await expect(googleIdToken()).resolves.toBe('seçilen hesap');
});

test('Google is configured once', async () => {
  prepareGoogle();
  prepareGoogle();
  attempts([0, 'token']);
  const token = googleIdToken();
  await jest.advanceTimersByTimeAsync(0);
  await token;
  expect(google.configure).toHaveBeenCalledTimes(1);
});

test('a provider without an account in this build is told apart from a cancel', async () => {
  const failure = await facebookAccessToken().catch((error) => error);
  expect(failure).toBeInstanceOf(SocialNotConfigured);
  expect(failure).not.toBeInstanceOf(SocialCancelled);
  expect(failure.message).toBe('facebook');
});
