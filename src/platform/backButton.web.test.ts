/** @jest-environment jsdom */

test('leads back from the next screen to the first one after a reload under an open overlay', async () => {
  const { history } = window;
  history.replaceState({ id: 'old', over: 0, visit: 1 }, '');
  history.pushState({ id: 'old', over: 1, visit: 1 }, '');
  const moved = new Promise((resolve) => window.addEventListener('popstate', resolve, { capture: true }));
  await import('./backButton.web');
  // The entries that the navigator writes.
  history.replaceState({ id: 'home' }, '');
  history.pushState({ id: 'profile' }, '');
  history.back();
  await moved;
  expect(history.state.id).toBe('home');
});
