import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { endInterruptedCall, rememberCurrentCall } from './interruptedCall';

jest.mock('../platform/secretStore');

const STATUS = 'GET /v1/calls/c1';

async function restartApp(answer: Parameters<typeof installFakeService>[0][string]) {
  const sent = installFakeService({ [STATUS]: answer, 'POST /v1/calls/c1/end': {}, 'POST /v1/calls/c1/decline': {} });
  await endInterruptedCall().catch(() => undefined);
  return sent.map(({ call }) => call.split('/c1')[1]);
}

test.each([
  ['ends a call that this player has started', 'caller', 'accepted', ['', '/end']],
  ['ends a call that this phone has answered', 'callee', 'accepted', ['', '/decline']],
  ['lets a call ring on if nobody has answered it yet', 'callee', 'ringing', ['']],
])('after the phone has ended the app, the next start %s', async (_fate, role, status, expected) => {
  fakeSignIn({ id: 'u1' });
  rememberCurrentCall('c1');
  fakeSignIn({ id: 'u2' });
  const record = { json: { call: { id: 'c1', role, status } } };
  expect(await restartApp(record)).toEqual([]);

  fakeSignIn({ id: 'u1' });
  expect(await restartApp('offline')).toEqual(['']);
  expect(await restartApp(record)).toEqual(expected);
  expect(await restartApp(record)).toEqual(expected.length > 1 ? [] : ['']);
});
