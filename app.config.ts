import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  CodeGenerator,
  type ConfigPlugin,
  withAndroidManifest,
  withAndroidStyles,
  withAppBuildGradle,
  withDangerousMod,
  withMainActivity,
} from 'expo/config-plugins';

// The plugins of Firebase and Facebook are added only if their settings exist, because the Android build would fail
// without these.
const firebase = existsSync('google-services.json');
const facebookAppId = process.env.EXPO_PUBLIC_FACEBOOK_APP_ID;
const facebookToken = process.env.EXPO_PUBLIC_FACEBOOK_CLIENT_TOKEN;
if (facebookAppId && !facebookToken) {
  throw new Error(
    'EXPO_PUBLIC_FACEBOOK_APP_ID is set without EXPO_PUBLIC_FACEBOOK_CLIENT_TOKEN. Signing out would crash.',
  );
}

/**
 * The notification icon: a tile with a flower. Android shows only the silhouette of such an icon, and that of the app's
 * own icon would be a white blob.
 */
const NOTICE_ICON = `<vector xmlns:android="http://schemas.android.com/apk/res/android"
    android:width="24dp" android:height="24dp" android:viewportWidth="24" android:viewportHeight="24">
  <path android:fillColor="#FFFFFFFF" android:fillType="evenOdd"
      android:pathData="M7 2h10a2 2 0 0 1 2 2v16a2 2 0 0 1 -2 2h-10a2 2 0 0 1 -2 -2v-16a2 2 0 0 1 2 -2zM12 6.6a2.2 2.2 0 1 0 0 4.4a2.2 2.2 0 1 0 0 -4.4zM15.2 9.8a2.2 2.2 0 1 0 0 4.4a2.2 2.2 0 1 0 0 -4.4zM12 13a2.2 2.2 0 1 0 0 4.4a2.2 2.2 0 1 0 0 -4.4zM8.8 9.8a2.2 2.2 0 1 0 0 4.4a2.2 2.2 0 1 0 0 -4.4z"/>
</vector>
`;

const withNoticeIcon: ConfigPlugin = (config) =>
  withDangerousMod(config, [
    'android',
    (made) => {
      const folder = join(made.modRequest.platformProjectRoot, 'app/src/main/res/drawable');
      mkdirSync(folder, { recursive: true });
      writeFileSync(join(folder, 'notification_icon.xml'), NOTICE_ICON);
      return made;
    },
  ]);

/**
 * Turns off mirrored layouts, and split screen on phones. Tables need the whole screen, and their layout is measured
 * from its left edge, even if the phone's language is written from right to left.
 */
const withWholeScreen: ConfigPlugin = (config) =>
  withAndroidManifest(config, (made) => {
    const [application] = made.modResults.manifest.application ?? [];
    Object.assign(application.$, {
      'android:resizeableActivity': 'false',
      'android:supportsRtl': 'false',
      // Without this line, the build would stop if a compiled library sets other values for these two.
      'tools:replace': 'android:resizeableActivity,android:supportsRtl',
      // Since Android 16, tablets respect `resizeableActivity` and a portrait orientation only in games.
      'android:appCategory': 'game',
    });
    return made;
  });

/**
 * Marks hardware features as optional. Otherwise the store assumes that the app needs the hardware behind its
 * permissions, and hides it from tablets and laptops without a rear camera.
 */
const withModestNeeds: ConfigPlugin = (config) =>
  withAndroidManifest(config, (made) => {
    made.modResults.manifest['uses-feature'] = ['bluetooth', 'camera', 'camera.autofocus', 'microphone', 'wifi'].map(
      (name) => ({
        $: {
          'android:name': `android.hardware.${name}`,
          'android:required': 'false',
          // Otherwise a single compiled library that requires the feature would override this.
          'tools:replace': 'android:required',
        },
      }),
    );
    return made;
  });

/** Opts out of forced dark mode. On some phones it turns the app's light pages black, with invisible text. */
const withOwnColours: ConfigPlugin = (config) =>
  withAndroidStyles(config, (made) => {
    made.modResults = AndroidConfig.Styles.assignStylesValue(made.modResults, {
      add: true,
      parent: AndroidConfig.Styles.getAppThemeGroup(),
      name: 'android:forceDarkAllowed',
      value: 'false',
      targetApi: '29',
    });
    return made;
  });

/**
 * Lets Android 12 and 13 remove the launch screen. By default, expo-splash-screen listens for the end of that screen,
 * and an app with such a listener has to remove the screen itself. If the player left the app during the launch and
 * came back, the launch screen could then cover the app for good, or the app could be closed.
 */
const withPassingLaunchScreen: ConfigPlugin = (config) =>
  withMainActivity(config, (made) => {
    const { contents } = CodeGenerator.mergeContents({
      src: made.modResults.contents,
      tag: 'passing-launch-screen',
      comment: '    //',
      anchor: /super\.onCreate\(/,
      offset: 1,
      newSrc: '    if (android.os.Build.VERSION.SDK_INT in 31..33) splashScreen.clearOnExitAnimationListener()',
    });
    made.modResults.contents = contents;
    return made;
  });

/**
 * Bundles the JavaScript again in every build. Gradle would reuse the previous bundle if only the settings have
 * changed, and the store's app would keep using the test service.
 */
const withFreshScript: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (made) => {
    made.modResults.contents += `
tasks.withType(com.facebook.react.tasks.BundleHermesCTask).configureEach { outputs.upToDateWhen { false } }
`;
    return made;
  });

/**
 * Gives Gradle more memory for classes. With this many libraries, a release build can need more than the default of a
 * new project.
 */
const withRoomForClasses: ConfigPlugin = AndroidConfig.BuildProperties.createBuildGradlePropsConfigPlugin([
  { propName: 'org.gradle.jvmargs', propValueGetter: () => '-Xmx2048m -XX:MaxMetaspaceSize=1g' },
]);

const config: ExpoConfig = {
  name: 'Pavra Okey',
  slug: 'pavra-okey',
  scheme: 'pavraokey',
  version: '1.0.0',
  // Applies until the app shows one of its routes. Each route sets its own orientation.
  orientation: 'portrait',
  userInterfaceStyle: 'light',
  icon: './src/assets/brand/icon.png',
  platforms: ['android', 'web'],
  android: {
    package: 'com.dornexa.pavra',
    // Increase this for every build that you upload to the store.
    versionCode: 1,
    adaptiveIcon: { foregroundImage: './src/assets/brand/icon_foreground.png', backgroundColor: '#1B2A4A' },
    permissions: [
      'android.permission.INTERNET',
      'android.permission.VIBRATE',
      'android.permission.POST_NOTIFICATIONS',
      'android.permission.RECORD_AUDIO',
      'android.permission.CAMERA',
      'android.permission.MODIFY_AUDIO_SETTINGS',
      'android.permission.BLUETOOTH_CONNECT',
    ],
    // Libraries add these permissions for features that the app doesn't use. For some of them, the store would demand a
    // reason.
    blockedPermissions: [
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.FOREGROUND_SERVICE_MEDIA_PROJECTION',
      'com.google.android.gms.permission.AD_ID',
      'android.permission.ACCESS_ADSERVICES_AD_ID',
      'android.permission.ACCESS_ADSERVICES_ATTRIBUTION',
      'android.permission.ACCESS_ADSERVICES_CUSTOM_AUDIENCE',
      'android.permission.ACCESS_ADSERVICES_TOPICS',
    ],
    ...(firebase && { googleServicesFile: './google-services.json' }),
  },
  web: {
    bundler: 'metro',
    output: 'single',
    lang: 'tr',
    themeColor: '#1B2A4A',
    favicon: './src/assets/brand/favicon.png',
  },
  plugins: [
    [
      'expo-splash-screen',
      { image: './src/assets/brand/splash_logo.png', backgroundColor: '#1B2A4A', imageWidth: 288 },
    ],
    'expo-secure-store',
    ['expo-audio', { microphonePermission: false, enableBackgroundPlayback: false }],
    ...(firebase
      ? [
          '@react-native-firebase/app',
          // Any value turns the icon on. The plugin always uses the drawable named `notification_icon`.
          ['@react-native-firebase/messaging', { android: { notificationIcon: 'notification_icon' } }] as [
            string,
            unknown,
          ],
        ]
      : []),
    ...(facebookAppId
      ? [
          [
            'react-native-fbsdk-next',
            {
              appID: facebookAppId,
              clientToken: facebookToken,
              displayName: 'Pavra Okey',
              scheme: `fb${facebookAppId}`,
              advertiserIDCollectionEnabled: false,
              autoLogAppEventsEnabled: false,
            },
          ] as [string, unknown],
        ]
      : []),
  ],
};

const ownPlugins = [
  ...(firebase ? [withNoticeIcon] : []),
  withWholeScreen,
  withModestNeeds,
  withOwnColours,
  withPassingLaunchScreen,
  withFreshScript,
  withRoomForClasses,
];

export default ownPlugins.reduce((made, plugin) => plugin(made), config);
