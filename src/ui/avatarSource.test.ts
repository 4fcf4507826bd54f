import { DEFAULT_AVATAR_URL_F, DEFAULT_AVATAR_URL_M, resolveAvatarUrl } from '../core/avatarAddress';
import { mapUser } from '../core/store/records';
import { avatarSource, DEFAULT_AVATAR_F, DEFAULT_AVATAR_M } from './avatarSource';

test.each([
  ['nothing', undefined, 'M', DEFAULT_AVATAR_M],
  ['spaces only', '   ', undefined, DEFAULT_AVATAR_F],
  ['the woman’s default of a man', DEFAULT_AVATAR_URL_F, 'M', DEFAULT_AVATAR_F],
  ['an old default', 'https://x.example/uploads/avatars/default.png', 'M', DEFAULT_AVATAR_M],
  ['a photo with spaces around it', ' https://x.example/a.jpg ', 'M', { uri: 'https://x.example/a.jpg' }],
  [
    'a photo named like a default',
    'https://x.example/default-map.jpg',
    'F',
    { uri: 'https://x.example/default-map.jpg' },
  ],
])('draws the right picture for %s', (_situation, address, gender, picture) => {
  expect(avatarSource(address, gender)).toEqual(picture);
});

test.each([
  [undefined, DEFAULT_AVATAR_URL_F],
  ['/uploads/avatars/default-m.png', DEFAULT_AVATAR_URL_M],
  [{ avatarUrl: '', gender: 'M' }, DEFAULT_AVATAR_URL_M],
  [{ avatarUrl: ' https://x.example/a.jpg', gender: 'M' }, 'https://x.example/a.jpg'],
])('keeps the right address of %p', (record, address) => {
  expect(resolveAvatarUrl(record)).toBe(address);
});

test('players without a photo have faces of their own, always the same', () => {
  const faces = ['ali', 'veli', 'can', 'mert', 'ece'].map((id) => avatarSource(mapUser({ id, gender: 'M' }).avatarUrl));
  expect(new Set(faces).size).toBeGreaterThan(2);
  expect(avatarSource(mapUser(mapUser({ id: 'ali', gender: 'M' })).avatarUrl)).toBe(faces[0]);
});

test('nobody without a photo is the twin of somebody who has one', () => {
  // The service's people wear the same drawings.
  const { facesOf, portraitOf } = require('../../service/faces');
  const photos = [true, false].flatMap((woman) => facesOf(woman).map((face: number) => portraitOf(woman, face)));
  const drawn = [...'abcdefghij'].flatMap((id) =>
    ['F', 'M'].map((gender) => avatarSource(mapUser({ id, gender }).avatarUrl)),
  );
  const files = drawn.map((picture) => JSON.stringify(picture).match(/\/(\w[\w-]*\.webp)/)![1]);
  expect(new Set(files).size).toBe(16);
  expect(photos.filter((photo) => files.includes(photo.replace('/media/', '')))).toEqual([]);
});
