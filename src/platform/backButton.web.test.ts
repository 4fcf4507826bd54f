/** @jest-environment jsdom */

test('after a reload with an open overlay, the back button leads from the second screen to the first', async () => {
  const { history } = window;
  history.replaceState({ id: 'old', over: 0, visit: 1 }, '');
  history.pushState({ id: 'old', over: 1, visit: 1 }, '');
  // This listener is added before the import, so the module's own listener can't keep the event
  // from it with `stopImmediatePropagation`.
  const moved = new Promise((resolve) => window.addEventListener('popstate', resolve, { capture: true }));
  // Loading runs `resetBrowserHistory`, which rewrites the overlay's entry with `over: 0`.
  await import('./backButton.web');
  // The navigator writes these entries.
  history.replaceState({ id: 'home' }, '');
  history.pushState({ id: 'profile' }, '');
  history.back();
  await moved;
  expect(history.state.id).toBe('home');
});
