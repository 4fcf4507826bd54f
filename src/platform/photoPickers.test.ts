import { photoPickers } from './photoPickers';

const mockAnswer = jest.fn();
jest.mock('react-native-image-picker', () => ({ launchCamera: mockAnswer, launchImageLibrary: mockAnswer }));
const [, plainPicker] = photoPickers;

// The library never fails: it answers with a reason.
test('a phone without a camera app has no picker, and who goes back has picked nothing', async () => {
  mockAnswer.mockResolvedValueOnce({ errorCode: 'camera_unavailable' });
  await expect(plainPicker('camera', false, 1600)).rejects.toThrow('camera_unavailable');
  mockAnswer.mockResolvedValueOnce({ didCancel: true });
  await expect(plainPicker('camera', false, 1600)).resolves.toBeNull();
});
