/*
 * Lets the first two reads fail and the third succeed, which is the highest number of failures
 * that `get` survives.
 */
import { getItemAsync } from 'expo-secure-store';
import { secretStore } from './secretStore';

jest.mock('expo-secure-store', () => ({ getItemAsync: jest.fn(async () => 'gizli') }));

test('finds a secret even if the phone briefly can’t access its encryption keys', async () => {
  const refused = new Error('Could not decrypt the value');
  jest.mocked(getItemAsync).mockRejectedValueOnce(refused).mockRejectedValueOnce(refused);
  await expect(secretStore.get('@pavra/guest_key_v1')).resolves.toBe('gizli');
});
