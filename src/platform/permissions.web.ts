import type { Permission, PermissionAnswer } from './permissions';

export type { Permission, PermissionAnswer };

/** A page records no sound or video and shows no system notifications, so there is no permission to request. */
export const permissions = {
  check: async (_permission: Permission): Promise<boolean> => true,
  request: async (_permission: Permission, _reason?: { title: string; message: string }): Promise<PermissionAnswer> =>
    'granted',
};
