/*
 * Defines the tabs of the discover list, each with its own filter and order, and applies one of
 * them together with the search.
 */
import type { User } from '../../core/store/records';
import { foldSearch } from '../../core/turkish';

export type DiscoverTabId = 'NORMAL' | 'YENI' | 'SECKIN' | 'VIP';

const byFollowers = (a: User, b: User) => b.followers - a.followers;
/**
 * A difference of 0 is falsy, so each `||` moves on to the next criterion: popular, then with a
 * photo, then more followers.
 */
const byPopularity = (a: User, b: User) =>
  Number(b.popular ?? false) - Number(a.popular ?? false) ||
  Number(b.avatarUrl !== '') - Number(a.avatarUrl !== '') ||
  byFollowers(a, b);

const MAX_YOUNG_AGE = 24;
const FEW_FOLLOWERS = 20;

export const DISCOVER_TABS: {
  id: DiscoverTabId;
  label: string;
  keeps: (user: User) => boolean;
  order: (a: User, b: User) => number;
}[] = [
  { id: 'NORMAL', label: 'Normal', keeps: ({ popular }) => !popular, order: byPopularity },
  {
    id: 'YENI',
    label: 'Yeni',
    // An age of 0 doesn't count as young. Age 24 or 19 followers is enough, but 20 followers is
    // not.
    keeps: ({ age, followers }) => (age > 0 && age <= MAX_YOUNG_AGE) || followers < FEW_FOLLOWERS,
    order: byFollowers,
  },
  { id: 'SECKIN', label: 'Seçkin', keeps: ({ popular, isVip }) => Boolean(popular || isVip), order: byPopularity },
  { id: 'VIP', label: 'VIP', keeps: ({ isVip }) => Boolean(isVip), order: byPopularity },
];

/** Returns the players of one tab who match the search. */
export function findDiscoverPlayers(users: readonly User[], tabId: DiscoverTabId, search: string): User[] {
  const { keeps, order } = DISCOVER_TABS.find(({ id }) => id === tabId)!;
  const foldedQuery = foldSearch(search);
  // `filter` returns a new array, so `sort` doesn't reorder the caller's list.
  return users
    .filter(keeps)
    .filter(({ name, city, id }) => foldedQuery === '' || foldSearch(`${name}\n${city}\n${id}`).includes(foldedQuery))
    .sort(order);
}
