import { randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { readFile, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { isResidentProfileVideo, residentProfileVideoPath } from './clips/residentProfileVideos';
import { readPictureFileHeader } from './pictureHeader';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account, PlayerReport, Thread } from './state';
import { mapReplacer } from './stateFile';

/**
 * Adds the service's address to the paths of pictures and videos. They're stored without it, because phones may reach
 * the service at different addresses.
 */
export const withMediaAddress = (json: string, address: string) => json.replaceAll('"/media/', `"${address}/media/`);

/**
 * Returns the path at the end of a picture's address, or an empty string if there is none. Accounts store only the
 * paths of their pictures.
 */
export const extractMediaPath = (address: unknown) =>
  typeof address === 'string' ? (/\/media\/[a-z0-9-]+\.[a-z]+$/.exec(address)?.[0] ?? '') : '';

const CONTENT_TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  webm: 'video/webm',
};

/**
 * Maximum width and height in pixels. Phones shrink their photos before they send them. A larger picture can be a small
 * file and still use up all the memory of each phone that shows it.
 */
const MAX_SIDE_PX = 4096;

/**
 * Returns the file extension for a JPEG, PNG, GIF or WebP. Refuses all other files, and pictures that are too wide or
 * too high.
 */
function endingOf(picture: Buffer): string {
  const { ending, width, height } = readPictureFileHeader(picture) ?? refuse(422, 'invalid_image');
  return Math.max(width, height) > MAX_SIDE_PX ? refuse(413, 'file_too_large') : ending;
}

/** Refuses an upload that broke off or wasn't a valid form. */
function refuseForm(error: Error & { statusCode?: number }): never {
  if (error.statusCode) throw error;
  return refuse(400, 'upload_failed');
}

/** Folder with the drawn faces, 24 per gender: "f0.webp" to "m23.webp". */
const FACES_FOLDER = join(__dirname, '../src/assets/avatars');
const FACE_NAME = /^[fm]\d{1,2}\.webp$/;

export const threadPictures = ({ messages }: Thread) =>
  messages.filter(({ type }) => type === 'image').map(({ text }) => text);

/** Returns all parts of a report that may name a picture. */
const reportedIn = ({ ref, avatarUrl, photos = [], said = [] }: PlayerReport) => [ref, avatarUrl, ...photos, ...said];

/** Stores the pictures that players upload, in a folder next to the state. Without a data file, they stay in memory. */
export class MediaStore {
  private readonly folder: string;
  private readonly held = new Map<string, Buffer>();

  constructor(private readonly service: Service) {
    const { settings } = service;
    this.folder = settings.dataFile ? join(dirname(settings.dataFile), 'media') : '';
  }

  /** Saves the one picture of a form under a name that can't be guessed. Deletes it again if `use` refuses it. */
  async take<Answer>(
    player: Account,
    request: FastifyRequest,
    field: string,
    use: (path: string) => Answer,
  ): Promise<Answer> {
    const path = await this.keep(request, field);
    let answer: Answer;
    try {
      // The account may have been deleted during the upload.
      if (player.deleted) refuse(401, 'unauthorized');
      answer = use(path);
    } catch (error) {
      await this.remove([path]);
      throw error;
    }
    player.uploads = [...player.uploads, path];
    await this.clean(player);
    return answer;
  }

  private async keep(request: FastifyRequest, field: string): Promise<string> {
    if (!request.isMultipart()) return refuse(422, `${field}_required`);
    const file = await request.file().catch(refuseForm);
    if (!file || file.fieldname !== field) return refuse(422, `${field}_required`);
    const picture = await file.toBuffer().catch(refuseForm);
    const name = `${randomBytes(16).toString('hex')}.${endingOf(picture)}`;
    const path = `/media/${name}`;
    if (!this.folder) this.held.set(name, picture);
    else {
      try {
        mkdirSync(this.folder, { recursive: true });
        await writeFile(join(this.folder, name), picture, { mode: 0o600 });
      } catch (error) {
        console.error('A picture could not be saved:', error);
        // Delete the part that was written. On a full disk, it would take up the last space, which the state needs.
        await this.remove([path]);
        return refuse(507, 'upload_failed');
      }
    }
    return path;
  }

  /** Deletes the player's uploads that nothing uses any more, such as a profile photo that was replaced. */
  async clean(player: Account): Promise<void> {
    const { threads, reports, ...rest } = this.service.state;
    // Search the messages one by one, because serializing years of them would take longer.
    const sentPaths = [...[...threads.values()].flatMap(threadPictures), ...reports.flatMap(reportedIn)];
    const stateText = JSON.stringify([sentPaths, rest], (key, value) =>
      key === 'uploads' ? [] : mapReplacer(key, value),
    );
    const shownPaths = new Set(stateText.match(/\/media\/[0-9a-f]{32}\.[a-z]+/g));
    const unusedPaths = player.uploads.filter((path) => !shownPaths.has(path));
    if (unusedPaths.length === 0) return;
    try {
      // Save before deleting anything. If the service were stopped in between, it would start again with a state that
      // still shows these pictures.
      await this.service.store.save();
    } catch {
      // The next call tries again.
      return;
    }
    player.uploads = player.uploads.filter((path) => !unusedPaths.includes(path));
    await this.remove(unusedPaths);
  }

  /** Deletes pictures permanently, except for reported ones. `clean` deletes those once the report is gone. */
  async remove(paths: readonly string[]): Promise<void> {
    const reported = this.service.state.reports.flatMap(reportedIn).join();
    for (const path of paths) {
      const name = /^\/media\/([0-9a-f]{32}\.[a-z]+)$/.exec(path)?.[1];
      if (!name || reported.includes(name)) continue;
      this.held.delete(name);
      if (!this.folder) continue;
      await rm(join(this.folder, name), { force: true }).catch((error: unknown) =>
        console.error('A picture could not be deleted:', error),
      );
    }
  }

  async read(name: string): Promise<Buffer> {
    if (FACE_NAME.test(name)) return readFile(join(FACES_FOLDER, name)).catch(() => refuse(404, 'not_found'));
    if (isResidentProfileVideo(name)) return readFile(residentProfileVideoPath(name));
    // Refuse names that the service hasn't created itself, because they could lead to other files.
    if (!/^[0-9a-f]{32}\.(jpg|png|webp|gif)$/.test(name)) return refuse(404, 'not_found');
    const picture = this.held.get(name);
    if (picture || !this.folder) return picture ?? refuse(404, 'not_found');
    return readFile(join(this.folder, name)).catch(() => refuse(404, 'not_found'));
  }
}

export function mediaRoutes(app: FastifyInstance, media: MediaStore) {
  app.get('/media/:name', async (request, reply) => {
    const { name } = request.params as { name: string };
    const picture = await media.read(name);
    return reply
      .type(CONTENT_TYPES[name.split('.')[1]])
      .header('cache-control', 'public, max-age=31536000, immutable')
      .header('x-content-type-options', 'nosniff')
      .send(picture);
  });
}
