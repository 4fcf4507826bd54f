/*
 * Plays a call that the app did not survive and checks what the next start tells the service. The
 * remembered call belongs to one player, outlasts a start without a line and is dropped once it
 * has been ended.
 */
import { signedIn } from '../core/service/fakePlayer';
import { fakeService } from '../core/service/fakeService';
import { endLeftCall, rememberCall } from './leftCall';

jest.mock('../platform/secretStore');

const STATUS = 'GET /v1/calls/c1';

async function startAgain(answer: Parameters<typeof fakeService>[0][string]) {
  const sent = fakeService({ [STATUS]: answer, 'POST /v1/calls/c1/end': {}, 'POST /v1/calls/c1/decline': {} });
  await endLeftCall().catch(() => undefined);
  // Keeps what follows the call's id: the status request becomes '' and 'POST /v1/calls/c1/end'
  // becomes '/end'.
  return sent.map(({ call }) => call.split('/c1')[1]);
}

test.each([
  ['ends for both when this player has called', 'caller', 'accepted', ['', '/end']],
  ['ends for both when this phone has answered', 'callee', 'accepted', ['', '/decline']],
  ['rings on when nobody has answered yet', 'callee', 'ringing', ['']],
])('a call in which the phone ended the app %s', async (_fate, role, status, told) => {
  signedIn({ id: 'u1' });
  rememberCall('c1');
  signedIn({ id: 'u2' });
  const record = { json: { call: { id: 'c1', role, status } } };
  expect(await startAgain(record)).toEqual([]);

  signedIn({ id: 'u1' });
  expect(await startAgain('offline')).toEqual(['']);
  expect(await startAgain(record)).toEqual(told);
  // An ended call is forgotten, so nothing is sent. One that still rings stays remembered and is
  // asked about again.
  expect(await startAgain(record)).toEqual(told.length > 1 ? [] : ['']);
});
