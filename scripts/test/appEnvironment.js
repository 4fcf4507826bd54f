const ReactNativeEnvironment = require('@react-native/jest-preset/jest/react-native-env');

module.exports = class AppEnvironment extends ReactNativeEnvironment {
  timers = [];

  constructor(config, context) {
    super(config, context);
    // Node's own `fetch`, which the React Native preset replaces, for tests that use the real service. Assigned here
    // because setup files need it, and they run before the environment's `setup()`.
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
