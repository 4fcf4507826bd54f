globalThis.fetch = globalThis.nodeFetch;
globalThis.WebSocket = require('ws');
// React Native's setup makes this a mock, which would return undefined after a test has restored it.
performance.now = Date.now;

jest.mock('@react-native-async-storage/async-storage', () =>
  require('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);
