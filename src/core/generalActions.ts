/*
 * Builds the store actions around the signed-in player: the account record, logout, feature
 * checks, the daily bonus, chips, blocking and the profile. Blocks, profile edits and the daily
 * claim change the store first and then tell the service, so the screen doesn't wait for an
 * answer. An answer to a claim or an edit is checked with `stillPlaying` before it is used, since
 * another player may have signed in by then. Full records from the service go through `ownUser`,
 * which fills gaps from the record held so far.
 */
import { dateKey, resolveDailyStatus } from '../economy/dailyStreak';
import { api } from './api';
import { currentUserSeed } from './builtIns';
import { getAccessToken } from './http';
import { given, type Loose, own, textOf } from './lookup';
import { signOutSocial } from './outsideSignIn';
import { LEAGUES } from './progression';
import type { AuthProvider, Gender, User } from './records';
import { clearSession } from './session';
import { shop } from './shop';
import { storeGuards } from './storeGuards';
import type { AppGet, AppSet, GeneralActions } from './storeTypes';

const ignore = () => undefined;
const isBot = (userId: string) => userId.startsWith('bot:');

/**
 * Remembers who plays now. Asked after a wait, the answer tells whether that player is still signed in: an answer for
 * someone who has left must not bring them back.
 */
export function stillPlaying(get: AppGet): () => boolean {
  // The id is read right here, so call this before the request goes out. Called after the wait, it
  // would compare the new player with themselves.
  const { id } = get().user;
  return () => getAccessToken() !== null && get().user.id === id;
}

export function createGeneralActions(set: AppSet, get: AppGet): GeneralActions {
  // The change gets the user held at the moment of the update, so additions build on the latest
  // balance.
  const credit = (change: (user: User) => Partial<User>) => set(({ user }) => ({ user: { ...user, ...change(user) } }));

  return {
    applyRemoteUser(record) {
      const user = ownUser(record as Loose, get().user);
      set({ isAuthenticated: true, guestMode: Boolean(user.isGuest), user });
    },

    logout() {
      // Leaving goes out with the token that clearing takes away.
      get().endPlaySession();
      // Neither call is awaited and failures are ignored, so the store is reset below even without
      // a connection.
      clearSession().catch(ignore);
      signOutSocial().catch(ignore);
      set({
        isAuthenticated: false,
        guestMode: false,
        user: { ...currentUserSeed },
        threads: [],
        notifications: [],
        blockedUserIds: [],
        lobbyTable: null,
        game: null,
      });
    },

    isFeatureEnabled(code, standard = true) {
      const { featureFlags, featureRules, ranks, user } = get();
      const on = own(featureFlags, code);
      // `standard` counts only if the service has sent no flag for this code. A flag that is off
      // stays off, whatever its rule says.
      if (on === undefined) return standard;
      const rule = own(featureRules, code);
      if (!on || !rule) return on;
      if (rule.minLevel > 0 && (user.level || 1) < rule.minLevel) return false;
      // The position in this list is the rank's height, so it has to run from lowest to highest.
      const order: readonly string[] = ranks.length > 0 ? ranks.map((rank) => rank.code) : LEAGUES;
      const least = rule.minRank ? order.indexOf(rule.minRank) : -1;
      // A missing or unknown minimum gives -1 and lets everyone pass. If the minimum is at index
      // 2, a player at index 1 is refused, as is one whose rank isn't in the list (-1).
      return least < 0 || order.indexOf(user.rank) >= least;
    },

    claimDailyBonus() {
      const { dailyStreak, lastClaimDate } = get();
      const { claimedToday, activeDay, reward } = resolveDailyStatus(dailyStreak, lastClaimDate);
      if (claimedToday) return 0;
      const claim = { dailyStreak: activeDay, lastClaimDate: dateKey() };
      // Booked before the request, so that a second call during the wait already finds today's
      // claim.
      set(claim);

      const here = stillPlaying(get);
      // The claim may be undone only while it is still the newest state. A streak that something
      // else has set meanwhile must stay.
      const untouched = () =>
        get().dailyStreak === claim.dailyStreak && get().lastClaimDate === claim.lastClaimDate && here();
      // Without a finite number of chips, the claim counts as failed. 0 is a valid balance.
      const settle = (chips?: number, streak?: number) => {
        if (!Number.isFinite(chips)) {
          // Nothing was credited: the day can be claimed again.
          if (untouched()) set({ dailyStreak, lastClaimDate });
        } else if (here()) {
          // The service sends the whole balance, not the prize, so it replaces the old one. Adding
          // `reward.chips` as well would count the prize twice.
          credit(() => ({ chips: Number(chips) }));
          set((state) => ({ dailyStreak: Number.isFinite(streak) ? Number(streak) : state.dailyStreak }));
        }
      };
      api.dailyClaim().then(
        ({ chips, streak }) => settle(chips, streak),
        () => settle(),
      );
      // Returned before the service has answered: this is the amount to show, not a confirmation.
      return reward.chips;
    },

    addChips: (amount) => credit(({ chips }) => ({ chips: chips + amount })),

    // Resolves to 'failed' for guests and for a rejected purchase, so callers need no `catch` for
    // these.
    async purchasePackage(productId) {
      if (get().user.isGuest) return 'failed';
      return shop.buyStoreProduct(productId).catch(() => 'failed');
    },

    applyPurchaseBalance(chips, isVip) {
      // Marks a newer balance, as `bookServiceMatches` does after a match.
      storeGuards.balance += 1;
      // `isVip` can only be switched on here. False adds no field, so an existing VIP status
      // stays.
      credit(() => ({ chips, ...(isVip && { isVip: true }) }));
    },

    blockUser(userId) {
      const { blockedUserIds } = get();
      if (!blockedUserIds.includes(userId)) set({ blockedUserIds: [...blockedUserIds, userId] });
      // Bots are blocked in the store only. For others, the request goes out even if the id was
      // already listed.
      if (!isBot(userId)) api.block(userId).catch(ignore);
    },

    unblockUser(userId) {
      set(({ blockedUserIds }) => ({ blockedUserIds: blockedUserIds.filter((id) => id !== userId) }));
      if (!isBot(userId)) api.unblock(userId).catch(ignore);
    },

    reportUser(userId) {
      const { reportedUserIds } = get();
      if (!reportedUserIds.includes(userId)) set({ reportedUserIds: [...reportedUserIds, userId] });
    },

    // Shows the changes at once, but sends only the six fields named below. If the service answers
    // with a user, that record then takes over.
    updateProfile(changes) {
      credit(() => changes);
      const here = stillPlaying(get);
      const { name, city, bio, avatarUrl, age, gender } = changes;
      api.updateMe({ name, city, bio, avatarUrl, age, gender }).then(({ user }) => {
        if (user && here()) get().applyRemoteUser(user);
      }, ignore);
    },
  };
}

const list = (value: unknown): string[] => (Array.isArray(value) ? value : []);

/**
 * The player's own record. The service doesn't repeat everything in every answer: what it leaves out stays as it was,
 * as long as it is the same player.
 */
function ownUser(from: Loose, held: User): User {
  // For another player or a missing id this is empty, so counts start at 0 and flags at false
  // instead of being inherited.
  const before: Partial<User> = given(from.id) && from.id === held.id ? held : {};
  // A missing count keeps the held one, but an unreadable one becomes 0: with 120 held, undefined
  // gives 120 and "abc" gives 0.
  const count = (field: 'gamesPlayed' | 'wins' | 'xp' | 'leaguePoints'): number =>
    given(from[field]) ? Number(from[field]) || 0 : (before[field] ?? 0);
  const flag = (field: 'isGuest' | 'linkedGoogle' | 'linkedFacebook' | 'profileIncomplete'): boolean =>
    given(from[field]) ? Boolean(from[field]) : (before[field] ?? false);
  // `Number('')` is 0 and would wipe out the balance, so an empty string counts as missing. NaN
  // makes the record below keep the held chips.
  const chips = given(from.chips) && from.chips !== '' ? Number(from.chips) : Number.NaN;
  const authProvider = (from.authProvider as AuthProvider | undefined) ?? before.authProvider;
  return {
    id: textOf(from.id, 'me'),
    name: textOf(from.name, 'Oyuncu'),
    age: given(from.age) ? Number(from.age) : 25,
    city: textOf(from.city),
    gender: textOf(from.gender, 'M') as Gender,
    avatarUrl: textOf(from.avatarUrl),
    rank: textOf(from.rank, 'BRONZ'),
    level: Math.max(1, Number(from.level) || 1),
    chips: Number.isFinite(chips) ? chips : held.chips,
    followers: Number(from.followers) || 0,
    following: Number(from.following) || 0,
    earned: Number(from.earned) || 0,
    online: true,
    bio: textOf(from.bio),
    photos: list(from.photos),
    pendingPhotos: list(from.pendingPhotos),
    pendingAvatar: typeof from.pendingAvatar === 'string' ? from.pendingAvatar : '',
    isVip: Boolean(from.isVip),
    gamesPlayed: count('gamesPlayed'),
    wins: count('wins'),
    xp: count('xp'),
    leaguePoints: count('leaguePoints'),
    isGuest: flag('isGuest'),
    ...(authProvider && { authProvider }),
    linkedGoogle: flag('linkedGoogle'),
    linkedFacebook: flag('linkedFacebook'),
    profileIncomplete: flag('profileIncomplete'),
  };
}
