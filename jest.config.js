const { watchPlugins, snapshotResolver, ...app } = require('jest-expo/android/jest-preset');

const SCRIPTS = '\\.[jt]sx?$';
const [babel, options] = app.transform[SCRIPTS];

// If the shell sets NODE_ENV to production, the libraries would otherwise load in production mode.
process.env.NODE_ENV = 'test';

module.exports = {
  // Long enough for tests on a busy machine; tests that hang still end.
  testTimeout: 30_000,
  // A test that fails halfway leaves its service running, which would keep Jest from exiting.
  forceExit: true,
  projects: [
    {
      ...app,
      displayName: 'app',
      rootDir: __dirname,
      testEnvironment: '<rootDir>/scripts/test/appEnvironment.js',
      setupFiles: [...app.setupFiles, 'react-native-gesture-handler/jestSetup', '<rootDir>/scripts/test/appSetup.js'],
      resolver: 'react-native-worklets/jest/resolver',
      transform: {
        ...app.transform,
        [SCRIPTS]: [babel, { ...options, plugins: ['./scripts/test/importByRequire'] }],
        '\\.ogg$': 'jest-expo/src/preset/assetFileTransformer.js',
      },
      testMatch: ['<rootDir>/src/**/*.test.{ts,tsx}'],
      testPathIgnorePatterns: ['/node_modules/', '<rootDir>/src/games/.*/rules/'],
    },
    {
      displayName: 'node',
      rootDir: __dirname,
      testEnvironment: 'node',
      transform: { '^.+\\.[jt]sx?$': '<rootDir>/scripts/test/nodeTransform.js' },
      testMatch: ['<rootDir>/src/games/**/rules/**/*.test.ts', '<rootDir>/{service,scripts}/**/*.test.ts'],
    },
  ],
};
