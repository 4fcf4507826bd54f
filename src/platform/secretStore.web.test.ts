/** @jest-environment jsdom */

const openPage = async () => {
  jest.resetModules();
  sessionStorage.clear();
  return (await import('./secretStore.web')).secretStore;
};

test('finds secrets again in a new window of a page without https', async () => {
  await (await openPage()).set('key', 'gizli');
  // When the app moves a secret from the plain store to this one, it deletes the plain store's entry of the same name.
  localStorage.removeItem('key');
  expect(await (await openPage()).get('key')).toBe('gizli');
  await (await openPage()).remove('key');
  expect(await (await openPage()).get('key')).toBeNull();
});
