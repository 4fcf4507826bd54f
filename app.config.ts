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

// Firebase and Facebook stop the Android build when their settings are missing, so they join only when these exist.
const firebase = existsSync('google-services.json');
const facebookAppId = process.env.EXPO_PUBLIC_FACEBOOK_APP_ID;
const facebookToken = process.env.EXPO_PUBLIC_FACEBOOK_CLIENT_TOKEN;
if (facebookAppId && !facebookToken) {
  throw new Error(
    'EXPO_PUBLIC_FACEBOOK_APP_ID is set without EXPO_PUBLIC_FACEBOOK_CLIENT_TOKEN: sign-outs would crash.',
  );
}

/** The tile with the flower. Android shows only the shape of a notice's icon, so the app's own would be a white blot. */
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

/** Tables need the whole screen, and their places are reckoned from its left, whatever language the phone speaks. */
const withWholeScreen: ConfigPlugin = (config) =>
  withAndroidManifest(config, (made) => {
    const [application] = made.modResults.manifest.application ?? [];
    Object.assign(application.$, {
      'android:resizeableActivity': 'false',
      'android:supportsRtl': 'false',
      // Compiled libraries say otherwise, which would stop the build.
      'tools:replace': 'android:resizeableActivity,android:supportsRtl',
      // Tablets heed the first, and upright screens, in games only.
      'android:appCategory': 'game',
    });
    return made;
  });

/**
 * A permission counts as a need: the store would hide the app from tablets without a camera at their back, and from most
 * laptops.
 */
const withModestNeeds: ConfigPlugin = (config) =>
  withAndroidManifest(config, (made) => {
    made.modResults.manifest['uses-feature'] = ['bluetooth', 'camera', 'camera.autofocus', 'microphone', 'wifi'].map(
      (name) => ({
        $: {
          'android:name': `android.hardware.${name}`,
          'android:required': 'false',
          // One compiled library that needs it would be enough.
          'tools:replace': 'android:required',
        },
      }),
    );
    return made;
  });

/** Some phones repaint light apps in their dark look: pages turn black, and the words on them vanish. */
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
 * On Android 12 and 13 the phone hands its launch screen over to an app that has set a listener for its end, as
 * expo-splash-screen does. Whoever leaves the app meanwhile and comes back could find that screen lying over it for good, or the
 * app ended. Without the listener the phone removes the screen itself.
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
 * Gradle takes the script of the build before as long as no source has changed, and settings are none for it: the store's app
 * would go on talking to the service of a test.
 */
const withFreshScript: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (made) => {
    made.modResults.contents += `
tasks.withType(com.facebook.react.tasks.BundleHermesCTask).configureEach { outputs.upToDateWhen { false } }
`;
    return made;
  });

/** A release build of this many libraries can need more room for classes than a new project gives it. */
const withRoomForClasses: ConfigPlugin = AndroidConfig.BuildProperties.createBuildGradlePropsConfigPlugin([
  { propName: 'org.gradle.jvmargs', propValueGetter: () => '-Xmx2048m -XX:MaxMetaspaceSize=1g' },
]);

const config: ExpoConfig = {
  name: 'Pavra Okey',
  slug: 'pavra-okey',
  scheme: 'pavraokey',
  version: '1.0.0',
  // The gates before the tabs; each route says its own.
  orientation: 'portrait',
  userInterfaceStyle: 'light',
  icon: './src/assets/brand/icon.png',
  platforms: ['android', 'web'],
  android: {
    package: 'com.dornexa.pavra',
    // Grows with every build that goes to the store.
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
    // Libraries bring these in for what the app doesn't do, and the store asks for a reason or refuses them.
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
          // The icon's own name is fixed.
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
