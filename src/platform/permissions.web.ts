import type { Permission, PermissionAnswer } from './permissions';

export type { Permission, PermissionAnswer };

/** No sound, video or notification leaves the page in the browser, so there is no permission to request. */
export const permissions = {
  check: async (_permission: Permission): Promise<boolean> => true,
  request: async (_permission: Permission, _reason?: { title: string; message: string }): Promise<PermissionAnswer> =>
    'granted',
};
