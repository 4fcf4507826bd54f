/*
 * Sends one daily claim per row through `api` to a faked service and checks two results of its
 * failure: what `refusalOf` makes of it, and whether the balance counts as stale. The two must be
 * opposites, because a claim that wasn't clearly refused may have been carried out.
 */
import { api } from './api';
import { type FakeAnswer, installFakeService } from './fakeService';
import { getBalanceStaleCount } from './http';
import { refusalOf } from './refusal';

const PAGE = '<html><body>Bad Gateway</body></html>';

// The last value is the expected `text`: null if the request doesn't count as refused, and an
// empty string if it was refused without a reason, as with a bare 401.
test.each<[string, FakeAnswer, string | null]>([
  ['no connection', 'offline', null],
  ['a response that breaks off', 'cut off', null],
  ["a gateway's web page", { status: 502, text: PAGE }, null],
  ["a gateway's empty response", { status: 504 }, null],
  ["a gateway's JSON without a reason", { status: 503, json: { message: 'upstream' } }, null],
  ['a reason from the service', { status: 409, json: { error: 'already_claimed' } }, 'already_claimed'],
  ['a reason with a status that gateways use', { status: 503, json: { error: 'not_configured' } }, 'not_configured'],
  ["a framework's own 404", { status: 404, json: { status: 404, error: 'Not Found' } }, null],
  ["a gateway's own JSON", { status: 403, json: { error: { code: 403 } } }, null],
  ['a reason that is also the name of a status', { status: 403, json: { error: 'forbidden' } }, 'forbidden'],
  ["a firewall's bare 403", { status: 403 }, null],
  ["a gateway's bare 401", { status: 401 }, ''],
  ["a framework's own 401", { status: 401, json: { error: 'Unauthorized' } }, ''],
  ["a captive portal's 401", { status: 401, text: `\n${PAGE}` }, null],
  ['a web page with 404 during a deployment', { status: 404, text: PAGE }, null],
  [
    "a gateway's 413, which counts because the service never saw the upload",
    { status: 413, text: PAGE },
    'file_too_large',
  ],
  ['a success that was cut off', { text: '{"chips": 5, "str' }, null],
])('recognizes whether the service refused the request: %s', async (_what, answer, reason) => {
  installFakeService({ 'POST /v1/daily/claim': answer });
  // The count carries over from row to row, so only its change tells something about this claim.
  const countBefore = getBalanceStaleCount();
  const failure = await api.dailyClaim().catch((error) => error);
  expect(refusalOf(failure)?.text ?? null).toBe(reason);
  expect(getBalanceStaleCount() > countBefore).toBe(reason === null);
});
