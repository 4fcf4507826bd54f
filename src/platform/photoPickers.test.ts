/*
 * Tests the plain picker's answers against a mocked library, and the clean-up against real file
 * entries in the cache folder.
 */
import { File, Paths } from 'expo-file-system';
import { dropPickedFiles, photoPickers } from './photoPickers';

const mockLaunch = jest.fn();
// The factory runs only when the picker imports the library, so `mockLaunch` is set by then.
// Camera and gallery share it.
jest.mock('react-native-image-picker', () => ({ launchCamera: mockLaunch, launchImageLibrary: mockLaunch }));
/**
 * Skips the crop picker, which comes first in the list.
 */
const [, plainPicker] = photoPickers;

// The library resolves with an error code instead of rejecting.
test('rejects on a phone without a camera app, and picks nothing if the player goes back', async () => {
  mockLaunch.mockResolvedValueOnce({ errorCode: 'camera_unavailable' });
  await expect(plainPicker('camera', false, 1600)).rejects.toThrow('camera_unavailable');
  mockLaunch.mockResolvedValueOnce({ didCancel: true });
  await expect(plainPicker('camera', false, 1600)).resolves.toBeNull();
});

test("deletes what the pickers left in the app's cache, and nothing else", () => {
  for (const path of ['react-native-image-crop-picker/a.jpg', 'rn_image_picker_lib_temp_b.jpg', 'other.jpg']) {
    // `intermediates` also creates the crop picker's folder.
    new File(Paths.cache, path).create({ intermediates: true });
  }
  dropPickedFiles();
  expect(Paths.cache.list().map(({ name }) => name)).toEqual(['other.jpg']);
});
