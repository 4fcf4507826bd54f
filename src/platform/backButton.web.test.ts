/** @jest-environment jsdom */

test('on a page loaded anew under an open window, the way back from the next screen leads to the first one', async () => {
  const { history } = window;
  history.replaceState({ id: 'old', over: 0, visit: 1 }, '');
  history.pushState({ id: 'old', over: 1, visit: 1 }, '');
  const moved = new Promise((resolve) => window.addEventListener('popstate', resolve, { capture: true }));
  await import('./backButton.web');
  // What the navigator writes.
  history.replaceState({ id: 'home' }, '');
  history.pushState({ id: 'profile' }, '');
  history.back();
  await moved;
  expect(history.state.id).toBe('home');
});
