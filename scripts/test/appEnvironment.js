const ReactNativeEnvironment = require('@react-native/jest-preset/jest/react-native-env');

module.exports = class AppEnvironment extends ReactNativeEnvironment {
  timers = [];

  constructor(config, context) {
    super(config, context);
    // Node's own, which the React Native preset replaces, for tests that talk to the real service. Set-up files already need
    // it, and they run before the environment's setup().
    this.global.nodeFetch = fetch;
    const { setInterval } = this.global;
    this.global.setInterval = (...call) => {
      const timer = setInterval(...call);
      this.timers.push(timer);
      return timer;
    };
  }

  /** What a file leaves running would fail the next one in the same process. */
  async teardown() {
    this.timers.forEach(clearInterval);
    await super.teardown();
  }
};
