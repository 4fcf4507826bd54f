import type { Permission, PermissionAnswer } from './permissions';

export type { Permission, PermissionAnswer };

/** In the browser no sound, picture or notice leaves the page, so there is nothing to ask for. */
export const permissions = {
  check: async (_permission: Permission): Promise<boolean> => true,
  request: async (_permission: Permission, _reason?: { title: string; message: string }): Promise<PermissionAnswer> =>
    'granted',
};
