/*
 * Builds the store's actions for the signed-in player, from the profile and the balance to the
 * daily reward, blocks and signing out. A claim or a profile change shows in the store first, and
 * the service's answer confirms or corrects it later. `internalStoreState` holds what such
 * requests share, such as the number of sign-ins and the version of the balance. Guards and
 * receivers have to be created before their request goes out, because they compare that moment
 * with the one at which the answer arrives. The player's own records pass through `toOwnUser`,
 * which decides what outlives an incomplete record.
 */
import { LEAGUES } from '../contentDefaults';
import { dateKey, resolveDailyStatus } from '../dailyStreak';
import {
  isNonNullish,
  isTrueOrOne,
  ownPropertyOf,
  parseNumber,
  toStringOrDefault,
  type UncheckedRecord,
} from '../lookup';
import { api } from '../service/api';
import { signOutSocial } from '../service/outsideSignIn';
import { clearSession } from '../service/session';
import { setBlocked } from './blocking';
import { serviceToday } from './dailyStatus';
import { internalStoreState } from './internalStoreState';
import type { Gender, SignInMethod, User } from './records';
import { sameData } from './sameData';
import { shop } from './shop';
import { broadcastSignedInPlayer, signOutThisWindow } from './signInSync';
import { balanceResponseReceiver, ownUserResponseReceiver, refreshOwnUser, stillSignedInGuard } from './staleResponses';
import type { GeneralStoreActions, Store } from './storeTypes';

const ignore = () => undefined;

/**
 * Asks the service to credit today's reward. Resolves to the new streak, or to NaN if the service doesn't send the
 * streak. Resolves to null if nothing seems to have been credited.
 */
async function creditDailyReward(store: Store): Promise<number | null> {
  // Both are created before the request, because they remember who is signed in and which balance
  // is current. A purchase or a sign-out during the wait is then noticed.
  const applyBalance = balanceResponseReceiver(store);
  const isStillSignedIn = stillSignedInGuard();
  const answer = await api.dailyClaim().catch(() => null);
  if (answer && !Number.isNaN(parseNumber(answer.chips))) {
    await applyBalance(answer.chips);
    return parseNumber(answer.streak);
  }
  // The service may have credited the chips and only its response was lost.
  const status = isStillSignedIn() ? await api.dailyStatus().catch(() => null) : null;
  // The status doesn't tell which phone made the claim. One made on another phone counts too, as
  // today's reward is used up either way.
  if (!status || !isTrueOrOne(status.claimedToday)) return null;
  await refreshOwnUser(store);
  return parseNumber(status.streak);
}

export function createGeneralActions(store: Store): GeneralStoreActions {
  const { getState: get, setState: set } = store;
  const updateUser = (change: (user: User) => Partial<User>) =>
    set(({ user }) => ({ user: { ...user, ...change(user) } }));

  return {
    applyRemoteUser(record) {
      const currentUser = get().user;
      const receivedUser = toOwnUser(record as UncheckedRecord, currentUser);
      // Keeping the same object for an unchanged record avoids a re-render.
      const user = sameData(receivedUser, currentUser) ? currentUser : receivedUser;
      // This marks the player as signed in, whatever the state was before. Code that applies a
      // late response must first check that nobody has signed out since, or it would bring the
      // player back.
      set({ isAuthenticated: true, guestMode: Boolean(user.isGuest), user });
    },

    logout() {
      signOutThisWindow(store);
      clearSession().catch(ignore);
      signOutSocial().catch(ignore);
      broadcastSignedInPlayer();
    },

    isFeatureEnabled(code, standard = true) {
      const { featureFlags, featureRules, ranks, user } = get();
      const isOn = ownPropertyOf(featureFlags, code);
      if (isOn === undefined) return standard;
      const rule = ownPropertyOf(featureRules, code);
      if (!isOn || !rule) return isOn;
      if (rule.minLevel > 0 && (user.level || 1) < rule.minLevel) return false;
      const leagueCodes: readonly string[] = ranks.length > 0 ? ranks.map((rank) => rank.code) : LEAGUES;
      // An empty or unknown minimum gives -1, which means no limit. If the list is BRONZ, GUMUS,
      // ALTIN, a minimum of ALTIN gives 2 and a GUMUS player has 1, so the feature is off. A
      // player whose rank isn't in the list has -1 and fails any known minimum.
      const minIndex = rule.minRank ? leagueCodes.indexOf(rule.minRank) : -1;
      return minIndex < 0 || leagueCodes.indexOf(user.rank) >= minIndex;
    },

    claimDailyBonus() {
      const { dailyStreak, lastClaimDate } = get();
      const today = serviceToday();
      const { claimedToday, activeDay, reward } = resolveDailyStatus(dailyStreak, lastClaimDate, today);
      if (claimedToday) return 0;
      // Storing the claim before the service answers makes a second tap return 0. The chips aren't
      // added here, because the balance comes from the service.
      set({ dailyStreak: activeDay, lastClaimDate: dateKey(today) });

      const signIn = internalStoreState.signIns;
      // This is the number of the sign-in, not just a flag, so that a claim the last player left
      // open doesn't block the next player's status.
      internalStoreState.claimingIn = signIn;
      const isStillSignedIn = stillSignedInGuard();
      void creditDailyReward(store).then((streak) => {
        // The next player may have started a claim meanwhile, and that mark has to stay.
        if (internalStoreState.claimingIn === signIn) internalStoreState.claimingIn = null;
        // Status answers that were requested before or during the claim may still contain the old
        // streak, so they count as outdated from here on.
        internalStoreState.daily.changedHere();
        if (!isStillSignedIn()) return;
        // If nothing seems to have been credited, restore the old streak, so the player can claim the reward again.
        set(
          streak === null ? { dailyStreak, lastClaimDate } : { dailyStreak: Number.isNaN(streak) ? activeDay : streak },
        );
      });
      return reward.chips;
    },

    addChips: (amount) => updateUser(({ chips }) => ({ chips: chips + amount })),

    async purchasePackage(productId) {
      if (get().user.isGuest) return 'failed';
      return shop.buyStoreProduct(productId).catch(() => 'failed');
    },

    applyPurchaseBalance(chips, isVip) {
      // Lets a balance that was requested before the purchase be recognised as outdated.
      internalStoreState.balanceVersion += 1;
      updateUser(() => ({ chips, ...(isVip && { isVip: true }) }));
    },

    // A block ends any follows between the two players, which changes the player's own counts too.
    blockUser: (userId) => setBlocked(store, userId, true, () => void refreshOwnUser(store)),
    unblockUser: (userId) => setBlocked(store, userId, false, ignore),

    reportUser(userId) {
      const { reportedUserIds } = get();
      if (!reportedUserIds.includes(userId)) set({ reportedUserIds: [...reportedUserIds, userId] });
    },

    updateProfile(changes) {
      updateUser(() => changes);
      // This has to come before the receiver is created. It makes records requested before the
      // change outdated; in the reverse order, it would do the same to the answer to this request.
      internalStoreState.me.changedHere();
      const receiveRecord = ownUserResponseReceiver(store);
      const { name, city, bio, avatarUrl, age, gender } = changes;
      api.updateMe({ name, city, bio, avatarUrl, age, gender }).then(({ user }) => void receiveRecord(user), ignore);
    },
  };
}

const list = (value: unknown): string[] => (Array.isArray(value) ? value : []);

/**
 * Converts the record of the player who is signed in or signing in. If the store already holds this player, some fields
 * that the record lacks keep their stored values, such as the match statistics. A missing balance always keeps the
 * stored one.
 */
function toOwnUser(from: UncheckedRecord, currentUser: User): User {
  // A record without an id is treated like another player's, so points that it lacks become 0.
  const before: Partial<User> = isNonNullish(from.id) && from.id === currentUser.id ? currentUser : {};
  const count = (field: 'gamesPlayed' | 'wins' | 'xp' | 'leaguePoints'): number =>
    isNonNullish(from[field]) ? Number(from[field]) || 0 : (before[field] ?? 0);
  const flag = (field: 'isGuest' | 'linkedGoogle' | 'linkedFacebook' | 'profileIncomplete'): boolean =>
    isNonNullish(from[field]) ? Boolean(from[field]) : (before[field] ?? false);
  // `Number('')` is 0 and would wipe out the balance, so an empty text counts as missing. The text
  // `1200` gives 1200, while `çok` gives NaN and leaves the stored balance in place.
  const chips = isNonNullish(from.chips) && from.chips !== '' ? Number(from.chips) : Number.NaN;
  const authProvider = (from.authProvider as SignInMethod | undefined) ?? before.authProvider;
  return {
    id: toStringOrDefault(from.id, 'me'),
    name: toStringOrDefault(from.name, 'Oyuncu'),
    age: isNonNullish(from.age) ? Number(from.age) : 25,
    city: toStringOrDefault(from.city),
    gender: toStringOrDefault(from.gender, 'M') as Gender,
    avatarUrl: toStringOrDefault(from.avatarUrl),
    rank: toStringOrDefault(from.rank, 'BRONZ'),
    level: Math.max(1, Number(from.level) || 1),
    chips: Number.isFinite(chips) ? chips : currentUser.chips,
    followers: Number(from.followers) || 0,
    following: Number(from.following) || 0,
    earned: Number(from.earned) || 0,
    online: true,
    bio: toStringOrDefault(from.bio),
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
