/*
 * Handles requests that read or change player accounts: editing one's own profile and preferences,
 * listing and opening other players, and following or blocking them. Handlers wrapped in
 * `requireSignIn` receive the account behind the request, while the other player is named by the
 * id in the path. Changes are made to the account objects in place, followed by
 * `service.changed()`. Follows and blocks are lists of ids on the account that follows or blocks,
 * so blocking has to edit both accounts. Refusals are thrown, so a check placed before an edit
 * prevents that edit.
 */
import type { FastifyInstance } from 'fastify';
import { canPassForSupportName, isGuestName } from '../src/core/guestTexts';
import { NOTIFY_PREFS, PRIVACY_PREFS } from '../src/core/store/prefsRecord';
import { requireSignIn } from './accounts';
import type { PrivateCalls } from './calls';
import { bodyFields, isOneOf, limitedText, singleLine } from './input';
import { extractMediaPath } from './media';
import { notifyPlayer } from './notices';
import type { PlayerPhotoStore } from './playerPhotos';
import {
  findAllPlayers,
  findPlayerOrRefuse,
  followersOf,
  hasBlockBetween,
  isOnline,
  isProfileIncomplete,
  leagueAt,
  nameOnlyRecord,
  ownUserRecord,
  prefsOf,
  seemsOnline,
  userRecord,
} from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account } from './state';
import type { Tables } from './tables';
import { recordProfileView } from './visits';

/**
 * Maximum number of players in the list for the app's Discover tab. Players whom the requesting player follows are
 * listed even beyond this limit, because the search in that tab covers only this list.
 */
const MAX_LISTED = 300;
const DAY = 24 * 3_600_000;

/**
 * Returns the name to store, or throws through `refuse`, so callers can assign the result
 * directly.
 */
function checkName(player: Account, name: string): string {
  if (name === '') refuse(422, 'name_required');
  // Names that resemble support are reserved for everybody. Names that look like a guest's are
  // reserved only for players who aren't guests.
  const isReserved = canPassForSupportName(name) || (player.provider !== 'guest' && isGuestName(name));
  // A player who already has a reserved name can send it again unchanged, for example along with a
  // new city. Without the comparison, that whole request would be refused.
  return isReserved && name !== player.name ? refuse(422, 'name_reserved') : name;
}

/**
 * Makes `player` follow `target`. Doesn't notify `target` if they still have a notice about this from the last 24
 * hours.
 */
export function follow(service: Service, player: Account, target: Account) {
  // Keeps ids in `following` unique. The count in `followState` is the length of this list, so a
  // duplicate would inflate it.
  if (player.following.includes(target.id)) return;
  player.following.push(target.id);
  service.changed();
  const wasNotified = service.state.notices
    .get(target.id)
    ?.some(
      ({ kind, refId, createdAt }) =>
        kind === 'follow' && refId === player.id && Date.parse(createdAt) > Date.now() - DAY,
    );
  // By now the follow itself is stored. Only the notice is skipped, for instance when somebody
  // unfollows and follows again within a day.
  if (!target.followNotif || wasNotified) return;
  const body = `${player.name} seni takip etmeye başladı`;
  notifyPlayer(service, target, { kind: 'follow', title: 'Yeni takipçi', body, refId: player.id, from: player });
}

/** Routes for the player's own profile and settings, for other players, and for following and blocking them. */
export function profileRoutes(
  app: FastifyInstance,
  service: Service,
  pictures: PlayerPhotoStore,
  calls: PrivateCalls,
  tables: Tables,
) {
  const ownUser = (player: Account) => ({ user: ownUserRecord(service, player) });
  // Throws if there is no such player, so handlers use the result without checking it.
  const targetOf = (request: { params: unknown }) => findPlayerOrRefuse(service, (request.params as { id: string }).id);

  app.patch(
    '/v1/me',
    requireSignIn(service, (player, request) => {
      const input = bodyFields(request.body);
      // The name comes first because it can be refused. At this point no other field has been
      // changed, so a refused name leaves the profile as it was.
      if ('name' in input) player.name = checkName(player, singleLine(input.name, 24));
      if ('city' in input) player.city = singleLine(input.city, 40);
      if ('bio' in input) player.bio = limitedText(input.bio, 2000);
      // Any other value, including a missing one, leaves the stored gender alone instead of
      // causing an error.
      if (isOneOf(input.gender, ['F', 'M'])) player.gender = input.gender;
      // Goes through the known keys rather than the keys of the request, so a request can't set
      // arbitrary account fields here. Values that aren't booleans are skipped.
      for (const key of PRIVACY_PREFS) {
        const value = input[key];
        if (typeof value === 'boolean') player[key] = value;
      }
      if ('avatarUrl' in input) pictures.choose(player, extractMediaPath(input.avatarUrl));
      service.changed();
      return ownUser(player);
    }),
  );

  app.get(
    '/v1/me/notify-prefs',
    requireSignIn(service, (player) => prefsOf(player, NOTIFY_PREFS)),
  );
  app.post(
    '/v1/me/notify-prefs',
    requireSignIn(service, (player, request) => {
      const input = bodyFields(request.body);
      for (const key of NOTIFY_PREFS) {
        const value = input[key];
        if (typeof value === 'boolean') player[key] = value;
      }
      service.changed();
      return {};
    }),
  );
  // Ignores the token, because push messages would need a Firebase project. Phones poll for their notices instead.
  app.post(
    '/v1/me/push-token',
    requireSignIn(service, () => ({})),
  );

  app.get('/v1/online', () => ({ online: findAllPlayers(service).filter(isOnline).length }));

  app.get(
    '/v1/discover',
    requireSignIn(service, (player) => {
      // Leave out guests, and players who haven't entered their birth date or completed their profile yet.
      const isListable = (one: Account) =>
        one.provider !== 'guest' && one.birthDate !== '' && !isProfileIncomplete(one);
      const shown = findAllPlayers(service).filter(
        (one) => one.id !== player.id && isListable(one) && !hasBlockBetween(player, one),
      );
      // Being online counts 2 and being popular counts 1, so an online player who isn't popular
      // (2) comes before a popular one who is offline (1). League points decide between equal
      // weights.
      const weight = (one: Account) => Number(seemsOnline(one)) * 2 + Number(one.popular);
      // Sorts in place, which is fine because `filter` above has created a new array.
      shown.sort((a, b) => weight(b) - weight(a) || b.leaguePoints - a.leaguePoints);
      // `index` is the position after sorting, so the cut keeps the highest-ranked players. A
      // followed player at index 450 still stays, which means the result can be longer than
      // `MAX_LISTED`.
      const listed = shown.filter(({ id }, index) => index < MAX_LISTED || player.following.includes(id));
      return { users: listed.map((one) => userRecord(service, one)) };
    }),
  );
  app.get(
    '/v1/users/:id',
    requireSignIn(service, (player, request) => {
      const target = targetOf(request);
      // Players can open the profile of somebody they have blocked, to unblock them, but see hardly anything there.
      // Anybody else whom the profile's owner has blocked gets an error.
      if (player.blocked.includes(target.id)) {
        return {
          user: { ...nameOnlyRecord(target), avatarUrl: target.avatarUrl, rank: leagueAt(target.leaguePoints) },
        };
      }
      // If both players have blocked each other, the branch above has already returned, so the
      // requesting player can still get there to unblock.
      if (target.blocked.includes(player.id)) refuse(404, 'not_found');
      return { user: userRecord(service, target) };
    }),
  );

  // `fans` is a number stored on the account, added to the players who really follow it: 120 fans
  // and 3 followers give 123.
  const followState = (player: Account, target: Account) => ({
    followed: player.following.includes(target.id),
    following: player.following.length,
    followers: target.fans + followersOf(service, target.id).length,
  });
  app.get(
    '/v1/users/:id/follow',
    requireSignIn(service, (player, request) => ({ followed: player.following.includes(targetOf(request).id) })),
  );
  app.post(
    '/v1/users/:id/follow',
    requireSignIn(service, (player, request) => {
      const target = targetOf(request);
      // `follow` checks neither of these two conditions itself, so they have to be ruled out
      // before calling it.
      if (target.id === player.id) refuse(422, 'self');
      if (hasBlockBetween(player, target)) refuse(403, 'blocked');
      follow(service, player, target);
      return followState(player, target);
    }),
  );
  app.post(
    '/v1/users/:id/unfollow',
    requireSignIn(service, (player, request) => {
      const target = targetOf(request);
      player.following = player.following.filter((id) => id !== target.id);
      service.changed();
      return followState(player, target);
    }),
  );
  app.get(
    '/v1/me/follows',
    requireSignIn(service, (player, request) => {
      const { kind } = request.query as { kind?: string };
      // Any other `kind`, or none, lists the players whom this player follows. They come in the
      // order of `findAllPlayers`, not in the order in which they were followed.
      const listed =
        kind === 'followers'
          ? followersOf(service, player.id)
          : findAllPlayers(service).filter((one) => player.following.includes(one.id));
      return { users: listed.map((one) => userRecord(service, one)) };
    }),
  );

  app.post(
    '/v1/users/:id/view',
    requireSignIn(service, (player, request) => {
      const target = targetOf(request);
      // Gives the same empty answer as a recorded view, so the app can report every visit without
      // handling errors for these cases.
      if (target.id === player.id || hasBlockBetween(player, target)) return {};
      recordProfileView(service, player, target);
      return {};
    }),
  );

  app.post(
    '/v1/users/:id/block',
    requireSignIn(service, (player, request) => {
      const target = targetOf(request);
      // Blocking twice adds no second entry, and players can't add themselves.
      if (target.id !== player.id && !player.blocked.includes(target.id)) player.blocked.push(target.id);
      // Removes the follow in both directions, because either player may follow the other.
      // Unblocking doesn't bring these follows back.
      for (const [follower, followed] of [
        [player, target],
        [target, player],
      ]) {
        follower.following = follower.following.filter((id) => id !== followed.id);
      }
      calls.part(player, target);
      // `partBlocked` receives the table but not the two players, so the new block must already be
      // in `player.blocked` when it runs.
      const table = tables.of(player.id);
      if (table) tables.partBlocked(table);
      service.changed();
      return {};
    }),
  );
  app.post(
    '/v1/users/:id/unblock',
    requireSignIn(service, (player, request) => {
      // Uses the id as sent instead of looking up the player, so an entry can be removed even if
      // its account can no longer be found.
      const { id } = request.params as { id: string };
      player.blocked = player.blocked.filter((one) => one !== id);
      service.changed();
      return {};
    }),
  );
  app.get(
    '/v1/me/blocks',
    requireSignIn(service, ({ blocked }) => ({ ids: blocked })),
  );
}
