import { type Loose, textOf } from '../../core/lookup';
import { mapUser, type User } from '../../core/store/records';

let last: User | undefined;

/** To be called with what a list knows of a player as it opens the profile: that much shows at once. */
export function glimpse(record: object): void {
  const from = record as Loose;
  // What a list doesn't tell is not made up.
  last = {
    ...mapUser(from),
    age: Number(from.age) || 0,
    online: from.online === true,
    rank: textOf(from.rank),
    level: Number(from.level) || 0,
  };
}

export const glimpsed = (userId: string): User | undefined => (last?.id === userId ? last : undefined);
