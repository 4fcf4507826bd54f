import { existsSync } from 'node:fs';
import type { ExpoConfig } from 'expo/config';

// Firebase and Facebook stop the Android build when their settings are missing, so they join only when these exist.
const firebase = existsSync('google-services.json');
const facebookAppId = process.env.EXPO_PUBLIC_FACEBOOK_APP_ID;

const config: ExpoConfig = {
  name: 'Pavra Okey',
  slug: 'pavra-okey',
  scheme: 'pavraokey',
  version: '1.0.0',
  orientation: 'default',
  userInterfaceStyle: 'light',
  icon: './src/assets/brand/icon.png',
  platforms: ['android', 'web'],
  android: {
    package: 'com.dornexa.pavra',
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
    ['expo-audio', { microphonePermission: false }],
    ['expo-image-picker', { photosPermission: false }],
    ...(firebase ? ['@react-native-firebase/app', '@react-native-firebase/messaging'] : []),
    ...(facebookAppId
      ? [
          [
            'react-native-fbsdk-next',
            {
              appID: facebookAppId,
              clientToken: process.env.EXPO_PUBLIC_FACEBOOK_CLIENT_TOKEN,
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

export default config;
