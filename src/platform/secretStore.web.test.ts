/** @jest-environment jsdom */

const openPage = async () => {
  jest.resetModules();
  return (await import('./secretStore.web')).secretStore;
};

test('a page without https still knows its secrets when it is loaded anew', async () => {
  await (await openPage()).set('key', 'gizli');
  expect(await (await openPage()).get('key')).toBe('gizli');
  await (await openPage()).remove('key');
  expect(await (await openPage()).get('key')).toBeNull();
});
