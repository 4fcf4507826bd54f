/*
 * Checks how a sign-in with Google or Facebook ends, with Google's wrapper mocked. For the table
 * of cases, `mockAttempts` queues Google's answers, the fake clock plays them out, and the token
 * or error is reduced to one string. `googleIdToken` measures time with `Date.now`, which the fake
 * timers also control, so the delays decide whether it tries again.
 */
import { googleAuth } from '../../platform/googleAuth';
import {
  facebookAccessToken,
  googleIdToken,
  prepareGoogle,
  SocialCancelled,
  SocialNotConfigured,
} from './outsideSignIn';

jest.mock('../buildConfig', () => ({ GOOGLE_WEB_CLIENT_ID: 'web-client', FACEBOOK_APP_ID: '' }));
jest.mock('../../platform/googleAuth', () => ({
  googleAuth: {
    configure: jest.fn(),
    checkPlayServices: jest.fn(async () => undefined),
    signIn: jest.fn(),
    signOut: jest.fn(async () => undefined),
    // An error without a code counts as 'other', which `googleIdToken` passes on unchanged.
    troubleOf: (error: { code?: string }) => error.code ?? 'other',
  },
}));

const google = jest.mocked(googleAuth);

/** How Google responds to each attempt, and after how many milliseconds. */
type Attempt = [afterMs: number, outcome: 'token' | 'no token' | 'closed' | 'in progress' | 'cancelled' | 'broken'];

/**
 * The reset drops answers left over from an earlier test. Each call to `signIn` then uses up one
 * attempt, in order.
 */
function mockAttempts(...list: Attempt[]) {
  google.signIn.mockReset();
  for (const [afterMs, outcome] of list) {
    google.signIn.mockImplementationOnce(async () => {
      await new Promise((resolve) => setTimeout(resolve, afterMs));
      if (outcome === 'token') return { success: true, idToken: 'kimlik' };
      if (outcome === 'no token') return { success: true, idToken: null };
      if (outcome === 'closed') return { success: false };
      // For 'broken', `Object.assign` receives `false` and adds no code.
      throw Object.assign(new Error('google'), outcome !== 'broken' && { code: outcome });
    });
  }
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => undefined);
});
afterEach(() => jest.useRealTimers());

// With three attempts of 10 ms, "busy" comes at 10 ms and the app waits 400 ms. The second attempt
// closes at 420 ms, still under 1500, so a third follows at once. Its answer at 430 ms is final.
test.each<[string, Attempt[], string]>([
  ['returns the token', [[3000, 'token']], 'kimlik'],
  [
    'tries again if Google reports "busy" before the account chooser has opened',
    [
      [300, 'in progress'],
      [3000, 'token'],
    ],
    'kimlik',
  ],
  [
    'tries again if the account chooser closes before it has opened',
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
  ['treats a late "busy" as a cancellation', [[2000, 'in progress']], 'SocialCancelled google'],
  ["doesn't try again if the player closes the account chooser", [[5000, 'closed']], 'SocialCancelled google'],
  ['recognizes a cancellation reported as an error', [[5000, 'cancelled']], 'SocialCancelled google'],
  ['reports a response without a token', [[3000, 'no token']], 'Error google_no_id_token'],
  ["passes on Google's other errors", [[300, 'broken']], 'Error google'],
])('the Google sign-in %s', async (_what, list, expected) => {
  mockAttempts(...list);
  // Catches the error before the clock moves, so that the rejection never goes unhandled.
  const outcome = googleIdToken().catch((error: Error) => `${error.name} ${error.message}`);
  await jest.advanceTimersByTimeAsync(20_000);
  expect(await outcome).toBe(expected);
  // Also proves that no case tries again needlessly.
  expect(google.signIn).toHaveBeenCalledTimes(list.length);
});

// `signIn` returns whichever account is set when it is called, so the new one appears only if
// `signOut` ran first.
test('lets the player choose an account even if the phone remembers the last one', async () => {
  let account = 'eski hesap';
  google.signOut.mockImplementationOnce(async () => {
    account = 'seçilen hesap';
  });
  google.signIn.mockReset().mockImplementation(async () => ({ success: true, idToken: account }));
  await expect(googleIdToken()).resolves.toBe('seçilen hesap');
});

// The module remembers across tests that Google is configured, and the count isn't reset here, so
// the single call may come from an earlier test.
test('configures Google only once', async () => {
  prepareGoogle();
  prepareGoogle();
  mockAttempts([0, 'token']);
  const token = googleIdToken();
  await jest.advanceTimersByTimeAsync(0);
  await token;
  expect(google.configure).toHaveBeenCalledTimes(1);
});

test("distinguishes a provider that isn't configured from a cancellation", async () => {
  // Returns the error as a value to inspect. A token returned instead would fail the first
  // expectation.
  const failure = await facebookAccessToken().catch((error) => error);
  expect(failure).toBeInstanceOf(SocialNotConfigured);
  expect(failure).not.toBeInstanceOf(SocialCancelled);
  expect(failure.message).toBe('facebook');
});
