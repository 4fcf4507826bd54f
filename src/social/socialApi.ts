import { apiRequest } from '../core/http';
import type { Gender } from '../core/records';

/** A follower of the player, who can be asked to the table. */
export interface InvitableUser {
  id: string;
  name: string;
  age?: number | null;
  avatarUrl: string;
  gender: Gender;
  online: boolean;
  city: string;
  invited: boolean;
}

export interface InvitableList {
  users?: InvitableUser[];
  seatsLeft?: number;
}

const table = (tableId: string) => `/v1/tables/${encodeURIComponent(tableId)}`;

/** Operations between players. A refusal fails with the service's own code as its message. */
export const socialApi = {
  invitable: (tableId: string) => apiRequest<InvitableList>(`${table(tableId)}/invitable`),
  invite: (tableId: string, userId: string) =>
    apiRequest(`${table(tableId)}/invite`, { method: 'POST', body: JSON.stringify({ userId }) }),
};
