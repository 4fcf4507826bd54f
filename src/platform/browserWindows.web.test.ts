/** Opens two windows of a browser without the Web Locks API. `close` closes the first one. */
async function openWindows() {
  // Each window registers one `pagehide` listener when it loads, so index 0 belongs to the window
  // opened first.
  const pagehideListeners: (() => void)[] = [];
  const addEventListener = (type: string, listener: () => void) =>
    type === 'pagehide' && pagehideListeners.push(listener);
  // Without `navigator.locks`, the module falls back to announcing its flags by messages.
  Object.assign(globalThis, { location: { search: '' }, navigator: {}, addEventListener });
  // An empty object is truthy, so storage counts as available. It must be configurable because a
  // later test redefines it with a getter.
  Object.defineProperty(globalThis, 'localStorage', { value: {}, configurable: true });
  const open = async () => {
    // Without the reset, the second import would return the first window's module, with the same
    // id and flags.
    jest.resetModules();
    return import('./browserWindows.web');
  };
  return { first: await open(), second: await open(), close: () => pagehideListeners[0]() };
}

const settle = () => new Promise((resolve) => setTimeout(resolve, 100));

test("sees another window's flag until it is cleared or that window closes", async () => {
  const { first, second, close } = await openWindows();
  const clearFlag = first.showFlagToOtherWindows('at the table');
  // A channel doesn't deliver a message to its own sender, so a window never sees its own flag.
  expect(await first.isFlagSetInOtherWindow('at the table')).toBe(false);
  expect(await second.isFlagSetInOtherWindow('at the table')).toBe(true);
  clearFlag();
  // Messages arrive later, and the query waits only for the responses to the opening announcement.
  await settle();
  expect(await second.isFlagSetInOtherWindow('at the table')).toBe(false);
  expect(await second.isFlagSetInOtherWindow(first.windowId)).toBe(true);
  close();
  await settle();
  expect(await second.isFlagSetInOtherWindow(first.windowId)).toBe(false);
});

test('forgets the flags of a window that has stopped announcing them, because the browser may have killed it', async () => {
  // Must come before the windows open, because they start their timers while loading. With the
  // timers mocked, neither window repeats its flags.
  const setIntervalSpy = jest.spyOn(globalThis, 'setInterval').mockImplementation();
  const { first, second } = await openWindows();
  expect(await first.isFlagSetInOtherWindow(second.windowId)).toBe(true);
  // Flags last 90 seconds after a message, so a jump of 100 seconds expires them.
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 100_000);
  expect(await first.isFlagSetInOtherWindow(second.windowId)).toBe(false);
  // The second window loaded last, so the last recorded callback is its announcement.
  const announceSecondWindow = setIntervalSpy.mock.lastCall![0];
  announceSecondWindow();
  await settle();
  expect(await first.isFlagSetInOtherWindow(second.windowId)).toBe(true);
  jest.restoreAllMocks();
});

test('runs work one after the other if two windows start it at once, even if the first run fails', async () => {
  const { first, second } = await openWindows();
  const steps: string[] = [];
  const work = async () => {
    steps.push('begins');
    // Longer than the longest random wait of 500 ms, so the other window tries again during this
    // run. Overlapping runs would give "begins" twice in a row.
    await new Promise((resolve) => setTimeout(resolve, 600));
    steps.push('ends');
    throw new Error('no line');
  };
  await Promise.allSettled([first.withCrossWindowLock(work), second.withCrossWindowLock(work)]);
  expect(steps).toEqual(['begins', 'ends', 'begins', 'ends']);
});

test('treats a page without access to storage as the only window', async () => {
  const { first } = await openWindows();
  const refuse = () => {
    throw new Error('SecurityError');
  };
  const locks = { request: async () => refuse(), query: async () => refuse() };
  const { BroadcastChannel } = globalThis;
  jest.resetModules();
  Object.assign(globalThis, { navigator: { locks }, BroadcastChannel: refuse });
  // Reading the property throws, so the module must choose the channel without other windows
  // before it touches the locks or `BroadcastChannel`, which throw too.
  Object.defineProperty(globalThis, 'localStorage', { get: refuse, enumerable: false });
  const page = await import('./browserWindows.web');
  Object.assign(globalThis, { BroadcastChannel });
  page.showFlagToOtherWindows('at the table');
  expect(await page.isFlagSetInOtherWindow(first.windowId)).toBe(false);
  expect(await page.withCrossWindowLock(async () => 'done')).toBe('done');
});
