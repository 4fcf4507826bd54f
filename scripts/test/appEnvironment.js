const ReactNativeEnvironment = require('@react-native/jest-preset/jest/react-native-env');

module.exports = class AppEnvironment extends ReactNativeEnvironment {
  timers = [];

  constructor(config, context) {
    super(config, context);
    // Node's own `fetch`, for tests that use the real service. The React Native preset replaces it, and `appSetup.js`
    // restores it from here. Assigned in the constructor because setup files run before the environment's `setup()`.
    this.global.nodeFetch = fetch;
    const { setInterval } = this.global;
    this.global.setInterval = (...call) => {
      const timer = setInterval(...call);
      this.timers.push(timer);
      return timer;
    };
  }

  /** Stops the intervals that a test file leaves running. They would fail the next file in the same process. */
  async teardown() {
    this.timers.forEach(clearInterval);
    await super.teardown();
  }
};
