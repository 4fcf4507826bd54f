/*
 * Checks that picked photos survive as long as an unsent message refers to one, and are deleted
 * once that message is dropped. `mockDrop` stands for the deletion on the phone.
 */
import { fakeSignIn } from '../service/fakePlayer';
import { useAppStore } from '../store';
import { dropUnsent, unsentMessages } from '../store/chats/unsent';
import { mapUser } from '../store/records';
import { clearPickedPhotos } from './pickedPhotos';

const mockDrop = jest.fn();
jest.mock('../../platform/photoPickers', () => ({ dropPickedFiles: () => mockDrop() }));

test('deletes picked photos once no unsent message of any player needs them', async () => {
  const photo = { uri: 'file:///a.jpg', type: 'image/jpeg', fileName: 'a.jpg' };
  const message = { id: 'm', senderId: 'me', text: '', createdAt: '', type: 'image' as const, read: false };
  void unsentMessages.change(() => [{ userId: 'ben', peer: mapUser({ id: 'o' }), message, photo }]);
  // Another player signs in, yet the photo of "ben" must stay: the check covers the unsent
  // messages of all players, not just the current one.
  fakeSignIn({ id: 'sen' });
  await clearPickedPhotos();
  expect(mockDrop).not.toHaveBeenCalled();

  void dropUnsent(({ userId }) => userId === 'ben');
  useAppStore.getState().logout();
  await clearPickedPhotos();
  expect(mockDrop).toHaveBeenCalledTimes(1);
});
