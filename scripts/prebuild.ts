import { cpSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { root, run } from './run';

/** Stand-ins with the shape of the real ones: they bring in the plugins that only join when these exist. */
const OUTSIDE_SIGN_IN = { EXPO_PUBLIC_FACEBOOK_APP_ID: '1', EXPO_PUBLIC_FACEBOOK_CLIENT_TOKEN: 'token' };
const GOOGLE_SERVICES = {
  project_info: { project_number: '1', project_id: 'test', storage_bucket: 'test' },
  client: [
    {
      client_info: { mobilesdk_app_id: '1:1:android:1', android_client_info: { package_name: 'com.pavra.okey' } },
      oauth_client: [],
      api_key: [{ current_key: 'test' }],
      services: {},
    },
  ],
  configuration_version: '1',
};

/** Makes the Android project from the settings in a folder of its own: a plugin that fails would only show there. */
export async function checkPrebuild({ withAccounts }: { withAccounts: boolean }) {
  const folder = mkdtempSync(join(tmpdir(), 'pavra-prebuild-'));
  try {
    for (const name of ['package.json', 'app.config.ts', 'src/assets/brand']) {
      cpSync(join(root, name), join(folder, name), { recursive: true });
    }
    symlinkSync(join(root, 'node_modules'), join(folder, 'node_modules'), 'junction');
    if (withAccounts) writeFileSync(join(folder, 'google-services.json'), JSON.stringify(GOOGLE_SERVICES));
    await run('expo', ['prebuild', '--platform', 'android', '--no-install'], {
      folder,
      env: { CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', ...(withAccounts && OUTSIDE_SIGN_IN) },
    });
    const manifest = readFileSync(join(folder, 'android/app/src/main/AndroidManifest.xml'), 'utf8');
    if (!manifest.includes('android.permission.RECORD_AUDIO')) throw new Error('The Android project lacks permissions');
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
