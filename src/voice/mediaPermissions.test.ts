/*
 * Runs the permission requests of a voice call against a fake phone and checks both which
 * questions reach the player and whether the player may talk. The API levels 30 and 31 lie on
 * either side of the limit for the headset question.
 */
import { getAndroidApiLevel } from '../platform/deviceProfile';
import { type Permission, type PermissionAnswer, permissions } from '../platform/permissions';
import { ensureCallPermissions } from './mediaPermissions';

jest.mock('../platform/deviceProfile', () => ({ getAndroidApiLevel: jest.fn() }));
jest.mock('../platform/permissions', () => ({ permissions: {} }));

test.each<[string, number, Permission[], Partial<Record<Permission, PermissionAnswer>>, Permission[], boolean]>([
  [
    'is requested after the microphone has been allowed for the first time',
    31,
    [],
    {},
    ['microphone', 'headset'],
    true,
  ],
  [
    'can be refused without keeping the player from talking',
    31,
    [],
    { headset: 'denied' },
    ['microphone', 'headset'],
    true,
  ],
  ["isn't requested if the microphone was already allowed", 31, ['microphone'], {}, [], true],
  ["isn't requested if the player refuses the microphone", 31, [], { microphone: 'denied' }, ['microphone'], false],
  ["isn't requested on Android versions that don't need it", 30, [], {}, ['microphone'], true],
])('the permission for wireless headsets %s', async (_when, level, granted, answers, asked, mayTalk) => {
  jest.mocked(getAndroidApiLevel).mockReturnValue(level);
  // A permission without an entry in `answers` is granted, so the rows list only refusals.
  const request = jest.fn(async (permission: Permission) => answers[permission] ?? 'granted');
  // The mocked object starts empty and is filled anew for each row, so no row sees the grants or
  // requests of another.
  Object.assign(permissions, { check: async (permission: Permission) => granted.includes(permission), request });
  expect(await ensureCallPermissions(false)).toEqual({ mic: mayTalk, camera: false });
  expect(request.mock.calls.map(([permission]) => permission)).toEqual(asked);
});
