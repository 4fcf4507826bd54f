const ReactNativeEnvironment = require('@react-native/jest-preset/jest/react-native-env');

/** Keeps Node's own fetch, which the React Native preset replaces, for tests that talk to the real service. */
module.exports = class AppEnvironment extends ReactNativeEnvironment {
  constructor(config, context) {
    super(config, context);
    // Set-up files already need it, and they run before the environment's setup().
    this.global.nodeFetch = fetch;
  }
};
