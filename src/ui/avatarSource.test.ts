/*
 * Checks which picture a player gets, from the stored address to the image that is drawn. The
 * tables cover single addresses; the last two tests send records through `mapUser` first, which
 * gives players without a photo their face.
 */
import { DEFAULT_AVATAR_URL_F, DEFAULT_AVATAR_URL_M, resolveAvatarUrl } from '../core/avatarAddress';
import { mapUser } from '../core/store/records';
import { avatarSource, DEFAULT_AVATAR_F, DEFAULT_AVATAR_M } from './avatarSource';

test.each([
  ['no address', undefined, 'M', DEFAULT_AVATAR_M],
  ['a blank address', '   ', undefined, DEFAULT_AVATAR_F],
  ["a man with the women's default picture", DEFAULT_AVATAR_URL_F, 'M', DEFAULT_AVATAR_F],
  ['the old default picture', 'https://x.example/uploads/avatars/default.png', 'M', DEFAULT_AVATAR_M],
  ['an address with spaces around it', ' https://x.example/a.jpg ', 'M', { uri: 'https://x.example/a.jpg' }],
  [
    'a photo whose name resembles a default',
    'https://x.example/default-map.jpg',
    'F',
    { uri: 'https://x.example/default-map.jpg' },
  ],
])('picks the right picture for %s', (_situation, address, gender, picture) => {
  expect(avatarSource(address, gender)).toEqual(picture);
});

test.each([
  [undefined, DEFAULT_AVATAR_URL_F],
  ['/uploads/avatars/default-m.png', DEFAULT_AVATAR_URL_M],
  [{ avatarUrl: '', gender: 'M' }, DEFAULT_AVATAR_URL_M],
  [{ avatarUrl: ' https://x.example/a.jpg', gender: 'M' }, 'https://x.example/a.jpg'],
])('resolves the avatar address of %p', (record, address) => {
  expect(resolveAvatarUrl(record)).toBe(address);
});

// Mapping a record that was already mapped must keep its face. `toBe` can check this because the
// bundled pictures are shared objects, while a photo's `uri` object is new on each call.
test('gives players without a photo varied faces that never change', () => {
  const faces = ['ali', 'veli', 'can', 'mert', 'ece'].map((id) => avatarSource(mapUser({ id, gender: 'M' }).avatarUrl));
  expect(new Set(faces).size).toBeGreaterThan(2);
  expect(avatarSource(mapUser(mapUser({ id: 'ali', gender: 'M' })).avatarUrl)).toBe(faces[0]);
});

test("never gives a player without a photo the face on another player's photo", () => {
  // The photos of the service's simulated players are from the same set of drawings.
  const { getFacePhotoNumbers, facePhotoPath } = require('../../service/faces');
  const photos = [true, false].flatMap((woman) =>
    getFacePhotoNumbers(woman).map((face: number) => facePhotoPath(woman, face)),
  );
  const drawn = [...'abcdefghij'].flatMap((id) =>
    ['F', 'M'].map((gender) => avatarSource(mapUser({ id, gender }).avatarUrl)),
  );
  // Reduces each picture to its bare file name. One without a `.webp` path makes the match null,
  // and the test fails here.
  const files = drawn.map((picture) => JSON.stringify(picture).match(/\/(\w[\w-]*\.webp)/)![1]);
  // All 16 pictures, eight per gender, must turn up among the 20 draws. Otherwise the comparison
  // below could miss a shared face.
  expect(new Set(files).size).toBe(16);
  // Comparing with an empty list makes a failure name the photos that clash.
  expect(photos.filter((photo) => files.includes(photo.replace('/media/', '')))).toEqual([]);
});
