import { photoPickers } from './photoPickers';

const mockLaunch = jest.fn();
jest.mock('react-native-image-picker', () => ({ launchCamera: mockLaunch, launchImageLibrary: mockLaunch }));
const [, plainPicker] = photoPickers;

// The library resolves with an error code instead of rejecting.
test('rejects on a phone without a camera app, and picks nothing if the player goes back', async () => {
  mockLaunch.mockResolvedValueOnce({ errorCode: 'camera_unavailable' });
  await expect(plainPicker('camera', false, 1600)).rejects.toThrow('camera_unavailable');
  mockLaunch.mockResolvedValueOnce({ didCancel: true });
  await expect(plainPicker('camera', false, 1600)).resolves.toBeNull();
});
