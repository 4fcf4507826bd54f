/*
 * Queues players' new pictures until a timer shows them, and serves the routes that upload, reset
 * and remove pictures. An uploaded path goes to `offer`, which shows it at once or adds it to the
 * player's `pending` list, and `approve` later moves it from there to `avatarUrl` or `photos`. The
 * queue lives in the accounts, and the store itself only holds one timer for the earliest entry.
 * Code that adds an entry has to call `waitForNext` afterwards, or nothing wakes up for it.
 */
import type { FastifyInstance } from 'fastify';
import { requireSignIn } from './accounts';
import { bodyFields } from './input';
import { extractMediaPath, type MediaStore } from './media';
import { notifyPlayer } from './notices';
import { ownUserRecord } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account } from './state';

const MAX_PHOTOS = 24;

type Use = Account['pending'][number]['use'];

const APPROVED_TEXTS: Record<Use, string> = {
  avatar: 'Yeni profil fotoğrafın artık herkese görünüyor.',
  photo: 'Galerindeki yeni fotoğraf artık herkese görünüyor.',
};

/**
 * Manages players' profile photos and galleries. Somebody should review each new picture. This service has no
 * reviewers, so it approves all pictures after `approvalMs`.
 */
export class PlayerPhotoStore {
  private timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly service: Service,
    private readonly media: MediaStore,
  ) {
    // The accounts may already contain waiting pictures. Those whose time has passed get a delay
    // of 0.
    this.waitForNext();
  }

  stop() {
    clearTimeout(this.timer);
  }

  /** Shows a new picture, or queues it for approval. */
  offer(player: Account, path: string, use: Use) {
    const { approvalMs } = this.service.settings;
    // A new profile photo replaces the one that was waiting.
    player.pending = player.pending.filter((one) => use === 'photo' || one.use === 'photo');
    // `until` is a point in time and not a duration, so the timer can be set anew without making a
    // picture wait longer.
    if (approvalMs > 0) player.pending.push({ path, use, until: Date.now() + approvalMs });
    else show(player, path, use);
    this.service.changed();
    this.waitForNext();
  }

  /**
   * Offers one of the player's own pictures as their profile photo. Refuses all others, such as another player's
   * picture or one that has just been deleted.
   */
  choose(player: Account, path: string) {
    // Choosing the current photo again leaves a waiting one in the queue.
    if (path === player.avatarUrl) return;
    // A picture that still waits for the gallery can be chosen, too. Its path is then queued once
    // for each use.
    const isOwn = player.photos.includes(path) || player.pending.some((one) => one.path === path);
    if (!isOwn) refuse(422, 'photo_unknown');
    this.offer(player, path, 'avatar');
  }

  reset(player: Account) {
    player.avatarUrl = '';
    // A profile photo that still waits has to go as well, or it would appear after the reset.
    player.pending = player.pending.filter(({ use }) => use === 'photo');
    this.service.changed();
  }

  /**
   * Waiting gallery pictures take up room, too: with 20 shown and 4 waiting, the next one is
   * refused. A waiting profile photo doesn't count.
   */
  mustHaveRoom({ photos, pending }: Account) {
    if (photos.length + pending.filter(({ use }) => use === 'photo').length >= MAX_PHOTOS) refuse(409, 'gallery_full');
  }

  /**
   * Replaces the timer with one for the earliest `until` of all accounts. If pictures are due in 5
   * and 9 seconds, it waits 5, and `approve` then calls this again for the other.
   */
  private waitForNext() {
    clearTimeout(this.timer);
    const times = [...this.service.state.accounts.values()].flatMap(({ pending }) => pending.map(({ until }) => until));
    if (times.length > 0) this.timer = setTimeout(() => this.approve(), Math.max(0, Math.min(...times) - Date.now()));
  }

  private approve() {
    const now = Date.now();
    for (const player of this.service.state.accounts.values()) {
      const due = player.pending.filter(({ until }) => until <= now);
      if (due.length === 0) continue;
      // Compares the entries themselves and not their paths, so the same picture stays queued for
      // its other use if that isn't due yet.
      player.pending = player.pending.filter((one) => !due.includes(one));
      for (const { path, use } of due) {
        show(player, path, use);
        const body = APPROVED_TEXTS[use];
        notifyPlayer(this.service, player, { kind: 'photo', title: 'Fotoğrafın onaylandı', body, screen: 'Profil' });
      }
      // The other players' pictures don't wait for this promise.
      void this.media.clean(player);
    }
    this.service.changed();
    this.waitForNext();
  }
}

function show(player: Account, path: string, use: Use) {
  if (use === 'avatar') player.avatarUrl = path;
  else player.photos.push(path);
}

export function playerPhotoRoutes(
  app: FastifyInstance,
  service: Service,
  media: MediaStore,
  pictures: PlayerPhotoStore,
) {
  const ownUser = (player: Account) => ({ user: ownUserRecord(service, player) });

  app.post(
    '/v1/me/avatar',
    requireSignIn(service, (player, request) =>
      media.take(player, request, 'avatar', (path) => {
        pictures.offer(player, path, 'avatar');
        // If `offer` showed the picture at once, `avatarUrl` is already its path. Otherwise the
        // answer names it as pending.
        return { ...(player.avatarUrl === path ? { avatarUrl: path } : { pendingAvatar: path }), ...ownUser(player) };
      }),
    ),
  );
  app.post(
    '/v1/me/avatar/reset',
    requireSignIn(service, async (player) => {
      pictures.reset(player);
      await media.clean(player);
      return ownUser(player);
    }),
  );
  app.post(
    '/v1/me/gallery',
    requireSignIn(service, async (player, request) => {
      // Refuses a full gallery before the upload is taken.
      pictures.mustHaveRoom(player);
      return media.take(player, request, 'photo', (photo) => {
        // Another picture may have arrived during the upload.
        pictures.mustHaveRoom(player);
        pictures.offer(player, photo, 'photo');
        return ownUser(player);
      });
    }),
  );
  app.post(
    '/v1/me/gallery/remove',
    requireSignIn(service, async (player, request) => {
      const photo = extractMediaPath(bodyFields(request.body).url);
      const isOther = (path: string) => path !== photo;
      // This has to be known before the next lines remove the photo from both lists.
      const isMine = player.photos.includes(photo) || player.pending.some(({ path }) => path === photo);
      player.photos = player.photos.filter(isOther);
      player.pending = player.pending.filter(({ path, use }) => use === 'avatar' || isOther(path));
      service.changed();
      // The same file can also be the current or the waiting profile photo. It's deleted only if
      // it was the player's own and neither of these needs it.
      const isInUse = player.avatarUrl === photo || player.pending.some(({ path }) => path === photo);
      if (isMine && !isInUse) await media.remove([photo]);
      return ownUser(player);
    }),
  );
}
