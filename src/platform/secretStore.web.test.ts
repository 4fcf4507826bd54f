/** @jest-environment jsdom */

const openPage = async () => {
  jest.resetModules();
  sessionStorage.clear();
  return (await import('./secretStore.web')).secretStore;
};

test('a page without https still knows its secrets in a new window', async () => {
  await (await openPage()).set('key', 'gizli');
  // The plain store may have held a secret of that name once, which goes when it has moved.
  localStorage.removeItem('key');
  expect(await (await openPage()).get('key')).toBe('gizli');
  await (await openPage()).remove('key');
  expect(await (await openPage()).get('key')).toBeNull();
});
