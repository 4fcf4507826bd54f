/** Opens two windows of a browser without the Web Locks API. `close` closes the first one. */
async function openWindows() {
  const pagehideListeners: (() => void)[] = [];
  const addEventListener = (type: string, listener: () => void) =>
    type === 'pagehide' && pagehideListeners.push(listener);
  Object.assign(globalThis, { location: { search: '' }, navigator: {}, addEventListener });
  Object.defineProperty(globalThis, 'localStorage', { value: {}, configurable: true });
  const open = async () => {
    jest.resetModules();
    return import('./browserWindows.web');
  };
  return { first: await open(), second: await open(), close: () => pagehideListeners[0]() };
}

const settle = () => new Promise((resolve) => setTimeout(resolve, 100));

test('sees what another window shows until that is taken down or the other window closes', async () => {
  const { first, second, close } = await openWindows();
  const clearFlag = first.setWindowFlag('at the table');
  expect(await first.isFlagSetElsewhere('at the table')).toBe(false);
  expect(await second.isFlagSetElsewhere('at the table')).toBe(true);
  clearFlag();
  await settle();
  expect(await second.isFlagSetElsewhere('at the table')).toBe(false);
  expect(await second.isFlagSetElsewhere(first.windowId)).toBe(true);
  close();
  await settle();
  expect(await second.isFlagSetElsewhere(first.windowId)).toBe(false);
});

test('forgets what a window shows once the browser has killed it, but not while the window is alive', async () => {
  const setIntervalSpy = jest.spyOn(globalThis, 'setInterval').mockImplementation();
  const { first, second } = await openWindows();
  expect(await first.isFlagSetElsewhere(second.windowId)).toBe(true);
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 100_000);
  expect(await first.isFlagSetElsewhere(second.windowId)).toBe(false);
  const announceSecondWindow = setIntervalSpy.mock.lastCall![0];
  announceSecondWindow();
  await settle();
  expect(await first.isFlagSetElsewhere(second.windowId)).toBe(true);
  jest.restoreAllMocks();
});

test('runs work that two windows start at once one after the other, even if the first one fails', async () => {
  const { first, second } = await openWindows();
  const steps: string[] = [];
  const work = async () => {
    steps.push('begins');
    await new Promise((resolve) => setTimeout(resolve, 600));
    steps.push('ends');
    throw new Error('no line');
  };
  await Promise.allSettled([first.inOneWindow(work), second.inOneWindow(work)]);
  expect(steps).toEqual(['begins', 'ends', 'begins', 'ends']);
});

test('lets a page without access to storage work as the only window', async () => {
  const { first } = await openWindows();
  const refuse = () => {
    throw new Error('SecurityError');
  };
  const locks = { request: async () => refuse(), query: async () => refuse() };
  const { BroadcastChannel } = globalThis;
  jest.resetModules();
  Object.assign(globalThis, { navigator: { locks }, BroadcastChannel: refuse });
  Object.defineProperty(globalThis, 'localStorage', { get: refuse, enumerable: false });
  const page = await import('./browserWindows.web');
  Object.assign(globalThis, { BroadcastChannel });
  page.setWindowFlag('at the table');
  expect(await page.isFlagSetElsewhere(first.windowId)).toBe(false);
  expect(await page.inOneWindow(async () => 'done')).toBe('done');
});
