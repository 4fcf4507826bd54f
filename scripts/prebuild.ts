import {
  cpSync,
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PROJECT_ROOT, runProgram } from './runProgram';

/** Fake settings in the right format. `app.config.ts` adds some plugins only if such settings exist. */
const FACEBOOK_SETTINGS = { EXPO_PUBLIC_FACEBOOK_APP_ID: '1', EXPO_PUBLIC_FACEBOOK_CLIENT_TOKEN: 'token' };
const GOOGLE_SERVICES = {
  project_info: { project_number: '1', project_id: 'test', storage_bucket: 'test' },
  client: [
    {
      client_info: { mobilesdk_app_id: '1:1:android:1', android_client_info: { package_name: 'com.dornexa.pavra' } },
      oauth_client: [],
      api_key: [{ current_key: 'test' }],
      services: {},
    },
  ],
  configuration_version: '1',
};

const PERMISSION_PREFIX = 'android.permission.';

/** Every `android.permission` that the app may request. */
const PERMISSIONS = [
  'ACCESS_NETWORK_STATE',
  'ACCESS_WIFI_STATE',
  'BLUETOOTH',
  'BLUETOOTH_CONNECT',
  'CAMERA',
  // For a native module that keeps calls alive in the background (see src/platform/nativeCall.ts). This repository
  // doesn't contain the module, but in a build with it, the first call would crash without this permission.
  'FOREGROUND_SERVICE',
  'INTERNET',
  'MODIFY_AUDIO_SETTINGS',
  'POST_NOTIFICATIONS',
  // Expo adds this one for phones before Android 13.
  'READ_EXTERNAL_STORAGE',
  'RECORD_AUDIO',
  'VIBRATE',
  'WAKE_LOCK',
  'WRITE_EXTERNAL_STORAGE',
].map((name) => PERMISSION_PREFIX + name);

/**
 * Permissions that the compiled libraries for voice and sign-in add. Only Gradle reads the manifests of these
 * libraries, so the permissions are listed here.
 */
const COMPILED_LIBRARY_PERMISSIONS = [
  'FOREGROUND_SERVICE',
  'FOREGROUND_SERVICE_MEDIA_PROJECTION',
  'ACCESS_ADSERVICES_AD_ID',
  'ACCESS_ADSERVICES_ATTRIBUTION',
  'ACCESS_ADSERVICES_CUSTOM_AUDIENCE',
  'ACCESS_ADSERVICES_TOPICS',
].map((name) => PERMISSION_PREFIX + name);

/**
 * Hardware that a device may lack. The app requests permissions for this hardware, so the store assumes that the app
 * needs it. Unless the manifest declares the hardware as optional, the store hides the app from devices without it.
 */
const OPTIONAL_HARDWARE = ['bluetooth', 'camera', 'camera.autofocus', 'microphone', 'wifi'];

const MANIFEST = 'src/main/AndroidManifest.xml';

/** Returns the manifests in the installed packages, which Gradle merges into the app's own. */
function libraryManifests(): string[] {
  const modules = join(PROJECT_ROOT, 'node_modules');
  const packages = readdirSync(modules).flatMap((name) =>
    name.startsWith('@') ? readdirSync(join(modules, name)).map((part) => join(name, part)) : [name],
  );
  const files = packages.map((name) => join(modules, name, 'android', MANIFEST));
  return files.filter((file) => existsSync(file)).map((file) => readFileSync(file, 'utf8'));
}

/**
 * Throws if the manifest's permissions, hardware features or settings are wrong. Libraries add permissions too, and the
 * store may reject an app that requests more than it uses.
 */
function checkManifest(ownManifest: string) {
  const manifests = libraryManifests();
  manifests.push(ownManifest);
  const merged = manifests.join('\n').replace(/<!--.*?-->/gs, '');
  const requested = new Set([...COMPILED_LIBRARY_PERMISSIONS, 'com.google.android.gms.permission.AD_ID']);
  const removed = new Set<string>();
  for (const [tag, name] of merged.matchAll(/<uses-permission[^>]*?android:name="([^"]+)"[^>]*>/g)) {
    (tag.includes('tools:node="remove"') ? removed : requested).add(name);
  }
  const overridden = /<application[^>]*tools:replace="([^"]+)"/.exec(ownManifest)?.[1].split(',') ?? [];
  const permissions = [...requested].filter((name) => !removed.has(name));
  const problems = [
    ...permissions.filter((name) => !PERMISSIONS.includes(name)).map((name) => `requests ${name}`),
    ...PERMISSIONS.filter((name) => !permissions.includes(name)).map((name) => `lacks ${name}`),
    ...OPTIONAL_HARDWARE.filter(
      (name) =>
        !ownManifest.includes(`"android.hardware.${name}" android:required="false" tools:replace="android:required"`),
    ).map((name) => `is hidden from devices without ${name}`),
    // If a compiled library sets another value, Gradle stops unless the app overrides it.
    ...['resizeableActivity', 'supportsRtl']
      .filter((name) => !ownManifest.includes(`android:${name}="false"`) || !overridden.includes(`android:${name}`))
      .map((name) => `doesn't override ${name}`),
    ...[...merged.matchAll(/foregroundServiceType="([\w|]+)"/g)].map(([, type]) => `runs in the background: ${type}`),
  ];
  if (problems.length > 0) throw new Error(`The Android app ${problems.join(', ')}`);
}

/** Generates the Android project in a temporary folder and checks it. No other check generates this project. */
export async function checkPrebuild({ withAccounts }: { withAccounts: boolean }) {
  const folder = mkdtempSync(join(tmpdir(), 'pavra-prebuild-'));
  try {
    for (const name of ['package.json', 'app.config.ts', 'src/assets/brand']) {
      cpSync(join(PROJECT_ROOT, name), join(folder, name), { recursive: true });
    }
    symlinkSync(join(PROJECT_ROOT, 'node_modules'), join(folder, 'node_modules'), 'junction');
    if (withAccounts) writeFileSync(join(folder, 'google-services.json'), JSON.stringify(GOOGLE_SERVICES));
    await runProgram('expo', ['prebuild', '--platform', 'android', '--no-install'], {
      folder,
      env: { CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', ...(withAccounts && FACEBOOK_SETTINGS) },
    });
    const project = join(folder, 'android/app');
    checkManifest(readFileSync(join(project, MANIFEST), 'utf8'));
    const activity = readFileSync(join(project, 'src/main/java/com/dornexa/pavra/MainActivity.kt'), 'utf8');
    if (!/registerOnActivity\([^}]+super\.onCreate\([^}]+31\.\.33\) splashScreen\.clearOnExit/.test(activity)) {
      throw new Error('On Android 12 and 13, the app could close if the player leaves it during the launch');
    }
    if (withAccounts && !existsSync(join(project, 'src/main/res/drawable/notification_icon.xml'))) {
      throw new Error('Notifications have no icon of their own');
    }
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
