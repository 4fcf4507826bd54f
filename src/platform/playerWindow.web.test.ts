/** Two windows of one browser, where it has no locks; `close` lets the first one go. */
async function openWindows() {
  const closing: (() => void)[] = [];
  // Keeps only the `pagehide` listeners, in the order they are added, so that `close` can call the
  // first one by hand.
  const addEventListener = (type: string, listener: () => void) => type === 'pagehide' && closing.push(listener);
  Object.assign(globalThis, { location: { search: '' }, navigator: {}, localStorage: {}, addEventListener });
  const open = async () => {
    // Without the reset, the second import would return the same module, and both windows would
    // share one state and one `windowSign`.
    jest.resetModules();
    return import('./playerWindow.web');
  };
  return { first: await open(), second: await open(), close: () => closing[0]() };
}

/**
 * Messages between windows arrive later, not during the call that sends them.
 */
const heard = () => new Promise((resolve) => setTimeout(resolve, 100));

test('a window sees what another one shows, until that is taken down or the other one is gone', async () => {
  const { first, second, close } = await openWindows();
  const takeDown = first.showSign('at the table');
  // A window's own sign doesn't count as shown elsewhere.
  expect(await first.isShownElsewhere('at the table')).toBe(false);
  expect(await second.isShownElsewhere('at the table')).toBe(true);
  takeDown();
  await heard();
  expect(await second.isShownElsewhere('at the table')).toBe(false);
  expect(await second.isShownElsewhere(first.windowSign)).toBe(true);
  close();
  await heard();
  expect(await second.isShownElsewhere(first.windowSign)).toBe(false);
});

test('what a window shows lapses when the browser has killed it, and goes on while it lives', async () => {
  // The mocked timers never fire by themselves, so time passes for a window only when the test
  // calls its callback.
  const beats = jest.spyOn(globalThis, 'setInterval').mockImplementation();
  const { first, second } = await openWindows();
  expect(await first.isShownElsewhere(second.windowSign)).toBe(true);
  // The argument is computed before the mock is in place: the clock then stands still 100 seconds
  // ahead.
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 100_000);
  expect(await first.isShownElsewhere(second.windowSign)).toBe(false);
  // The second window is opened last, so the latest interval is taken as its own.
  const beatOfSecond = beats.mock.lastCall![0];
  beatOfSecond();
  await heard();
  expect(await first.isShownElsewhere(second.windowSign)).toBe(true);
  jest.restoreAllMocks();
});

test('two windows that begin a work at once do it one after the other, also when the first one fails', async () => {
  const { first, second } = await openWindows();
  const steps: string[] = [];
  const work = async () => {
    steps.push('begins');
    // Long enough for the two works to overlap if nothing held the second one back; the steps
    // would then start with two `begins`.
    await new Promise((resolve) => setTimeout(resolve, 600));
    steps.push('ends');
    throw new Error('no line');
  };
  // Both works reject, and `Promise.all` would give up at the first error, before the second work
  // has ended.
  await Promise.allSettled([first.inOneWindow(work), second.inOneWindow(work)]);
  expect(steps).toEqual(['begins', 'ends', 'begins', 'ends']);
});

test('a page that may store nothing works as the only window', async () => {
  const { first } = await openWindows();
  const refuse = () => {
    throw new Error('SecurityError');
  };
  // These reject instead of throwing at once, because they are async.
  const locks = { request: async () => refuse(), query: async () => refuse() };
  // Kept so that the real class can be put back after the import.
  const { BroadcastChannel } = globalThis;
  jest.resetModules();
  Object.assign(globalThis, { navigator: { locks }, BroadcastChannel: refuse });
  // A getter makes even reading `localStorage` fail; `Object.assign` could only set a value.
  Object.defineProperty(globalThis, 'localStorage', { get: refuse, enumerable: false });
  const page = await import('./playerWindow.web');
  Object.assign(globalThis, { BroadcastChannel });
  page.showSign('at the table');
  expect(await page.isShownElsewhere(first.windowSign)).toBe(false);
  expect(await page.inOneWindow(async () => 'done')).toBe('done');
});
