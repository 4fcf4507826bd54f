import { createHash } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import type { ServiceSettings } from './settings';

/** Stands in for the app's package in tests, which check only its digest and size. */
const PACKAGE = Buffer.from('Pavra Okey: a package for tests of the updater, not an app.\n');

/** Serves the update manifest and package to builds that no app store updates. */
export function releaseRoutes(app: FastifyInstance, { releaseCode }: ServiceSettings) {
  if (releaseCode === 0) return;
  app.get('/app/android/latest.json', () => ({
    versionCode: releaseCode,
    versionName: `1.0.${releaseCode}`,
    url: 'pavra.apk',
    sha256: createHash('sha256').update(PACKAGE).digest('hex'),
    size: PACKAGE.length,
    notes: ['Masalar daha hızlı açılıyor.', 'Küçük hatalar giderildi.'],
  }));
  app.get('/app/android/pavra.apk', (_request, reply) =>
    reply.type('application/vnd.android.package-archive').send(PACKAGE),
  );
}
