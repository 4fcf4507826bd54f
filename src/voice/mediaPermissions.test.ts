import { androidLevel } from '../platform/deviceProfile';
import { type Permission, type PermissionAnswer, permissions } from '../platform/permissions';
import { ensureCallPermissions } from './mediaPermissions';

jest.mock('../platform/deviceProfile', () => ({ androidLevel: jest.fn() }));
jest.mock('../platform/permissions', () => ({ permissions: {} }));

test.each<[string, number, Permission[], Partial<Record<Permission, PermissionAnswer>>, Permission[], boolean]>([
  ['with the microphone, the first time', 31, [], {}, ['microphone', 'headset'], true],
  ['and a "no" to it keeps nobody from talking', 31, [], { headset: 'denied' }, ['microphone', 'headset'], true],
  ['but never alone', 31, ['microphone'], {}, [], true],
  ['nor after a "no" to the microphone', 31, [], { microphone: 'denied' }, ['microphone'], false],
  ['nor where headsets need no question', 30, [], {}, ['microphone'], true],
])('the phone is asked for wireless headsets %s', async (_when, level, granted, answers, asked, mayTalk) => {
  jest.mocked(androidLevel).mockReturnValue(level);
  const request = jest.fn(async (permission: Permission) => answers[permission] ?? 'granted');
  Object.assign(permissions, { check: async (permission: Permission) => granted.includes(permission), request });
  expect(await ensureCallPermissions(false)).toEqual({ mic: mayTalk, camera: false });
  expect(request.mock.calls.map(([permission]) => permission)).toEqual(asked);
});
