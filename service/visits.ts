/*
 * Keeps a list of recent visitors on each visited account and serves it to the account's owner.
 * `recordProfileView` writes `viewers`, newest first, and may send a notice; the route reads the
 * same list and filters it. VIP status is checked separately at both points, so a notice keeps the
 * wording it was sent with, while the list follows the reader's present status.
 */
import type { FastifyInstance } from 'fastify';
import { requireSignIn } from './accounts';
import { dateInTurkey } from './calendar';
import { notifyPlayer } from './notices';
import { hasBlockBetween, isVip, shortUserRecord } from './players';
import type { Service } from './service';
import type { Account } from './state';

const DAY = 24 * 3_600_000;
/** How far back the list of visitors goes. */
const SHOWN_DAYS = 30;
const MAX_KEPT_VIEWERS = 60;

/** Records that `player` viewed the profile of `target`. */
export function recordProfileView(service: Service, player: Account, target: Account) {
  // Must be read before the list is replaced: its date decides below whether a notice is due.
  // Without an earlier visit, time 0 stands in for it, so a newcomer counts as not yet seen today.
  const previous = target.viewers.find((viewer) => viewer.id === player.id);
  const now = Date.now();
  // Moving the visitor to the front makes the cut at the end drop whoever has stayed away longest.
  // An earlier entry without `views` counts as one visit, so the next makes 2; a newcomer starts
  // at 0 + 1.
  target.viewers = [
    { id: player.id, at: now, views: (previous?.views ?? Number(previous !== undefined)) + 1 },
    ...target.viewers.filter((viewer) => viewer !== previous),
  ].slice(0, MAX_KEPT_VIEWERS);
  // Comes before the early return, because a repeated visit changes the list even when it causes
  // no notice.
  service.changed();
  // Notify `target` only of a visitor's first visit of the day.
  if (!target.profileViewNotif || dateInTurkey(previous?.at ?? 0) === dateInTurkey(now)) return;
  const title = 'Profiline bakıldı';
  const kind = 'profile_view';
  // Only VIP members learn who it was.
  if (isVip(target)) {
    notifyPlayer(service, target, {
      kind,
      title,
      body: `${player.name} profiline baktı`,
      refId: player.id,
      from: player,
    });
  } else notifyPlayer(service, target, { kind, title, body: 'Biri profiline baktı', screen: 'ProfileViewers' });
}

export function profileVisitRoutes(app: FastifyInstance, service: Service) {
  app.get(
    '/v1/me/viewers',
    requireSignIn(service, (player) => {
      const now = Date.now();
      const canSeeNames = isVip(player);
      // Hidden visitors are skipped here but stay stored, and `total` and `today` count what
      // remains.
      const visits = player.viewers.flatMap(({ id, at, views = 1 }) => {
        const one = service.state.accounts.get(id);
        const isShown = one && !one.deleted && !hasBlockBetween(player, one) && now - at < SHOWN_DAYS * DAY;
        return isShown ? [{ one, at, views }] : [];
      });
      return {
        isVip: canSeeNames,
        total: visits.length,
        days: SHOWN_DAYS,
        today: visits.filter(({ at }) => dateInTurkey(at) === dateInTurkey(now)).length,
        viewers: visits.map(({ one, at, views }) => {
          // This `isVip` is the visitor's own and hides the imported function; `canSeeNames` is
          // about the reader.
          const { id, name, age, city, avatarUrl, gender, online, isVip } = shortUserRecord(one);
          const ago = Math.max(0, Math.floor((now - at) / 1000));
          // For other readers the identifying fields are left out of the response itself, so the
          // app has nothing to hide.
          return { avatarUrl, gender, online, isVip, ago, views, ...(canSeeNames && { id, name, age, city }) };
        }),
      };
    }),
  );
}
