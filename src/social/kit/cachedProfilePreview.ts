import { toStringOrDefault, type UncheckedRecord } from '../../core/lookup';
import { mapUser, type User } from '../../core/store/records';

let preview: User | undefined;

/** Stores what is already known about a player, for the profile to show at once. Call it when opening the profile. */
export function cacheProfilePreview(record: object): void {
  const from = record as UncheckedRecord;
  // Leave these values empty if they are unknown, instead of using the defaults of `mapUser`.
  preview = {
    ...mapUser(from),
    age: Number(from.age) || 0,
    online: from.online === true,
    rank: toStringOrDefault(from.rank),
    level: Number(from.level) || 0,
  };
}

export const cachedProfilePreview = (userId: string): User | undefined =>
  preview?.id === userId ? preview : undefined;
