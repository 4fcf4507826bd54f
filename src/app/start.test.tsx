/*
 * Checks that loading the entry module only registers the root component, and that the start-up
 * work begins with the first render and isn't repeated by a second one. The mocks replace
 * everything that would really start.
 */
import { type ComponentType, createElement } from 'react';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { beginBoot } from '../core/start/boot';
import { installResume } from '../core/start/resume';

/**
 * Jest moves `jest.mock` calls above the imports and lets their factories use outer variables only
 * if the names begin with `mock`.
 */
let mockRoot: ComponentType;
jest.mock('expo', () => ({
  registerRootComponent: (root: ComponentType) => {
    mockRoot = root;
  },
}));
jest.mock('./App', () => ({ App: () => null }));
jest.mock('../core/start/boot', () => ({ beginBoot: jest.fn() }));
jest.mock('../core/start/resume', () => ({ installResume: jest.fn() }));

test('starts the app once, with the first screen, and not when a push message runs the code of the closed app', async () => {
  require('../../index');
  // Gives work that was deferred during loading time to show up.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect([beginBoot, installResume].map((begin) => jest.mocked(begin).mock.calls.length)).toEqual([0, 0]);

  // Android may close the app's window while its code keeps running. Opening the app again then only renders the root
  // again.
  for (let opening = 0; opening < 2; opening += 1) {
    let screen!: ReactTestRenderer;
    await act(async () => {
      screen = create(createElement(mockRoot));
    });
    await act(async () => screen.unmount());
  }
  expect([beginBoot, installResume].map((begin) => jest.mocked(begin).mock.calls.length)).toEqual([1, 1]);
});
