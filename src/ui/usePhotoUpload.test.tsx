/*
 * Checks that an upload outlives the page that started it. The picker and the upload are faked,
 * and the test itself decides when the answer arrives, so the page can close and open again in
 * between.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { usePhotoUpload } from './usePhotoUpload';

jest.mock('../platform/secretStore');
const mockPick = jest.fn(async () => ({ uri: 'file:///a.jpg' }));
jest.mock('../core/photos', () => ({
  pickProfilePhoto: () => mockPick(),
  uploadPhoto: (send: (photo: object) => Promise<object>, photo: object) => send(photo),
}));

let upload: ReturnType<typeof usePhotoUpload>;
let arrive: (answer: object) => void;
/**
 * Declared outside of `Page`, because the hook recognizes a running upload by the identity of
 * `send`. The promise stays open until `arrive` is called.
 */
const send = () => new Promise<object>((resolve) => (arrive = resolve));
function Page() {
  upload = usePhotoUpload(send, {});
  return null;
}

test("an upload is still in progress when its page is opened again, and can't be started twice", async () => {
  fakeSignIn({ id: 'u1' });
  let page!: ReactTestRenderer;
  const open = () =>
    act(async () => {
      page = create(<Page />);
    });
  await open();
  // Not awaited, since `add` can't finish before `arrive` is called.
  await act(async () => void upload.add());
  await act(async () => page.unmount());
  await open();
  expect(upload.busy).toBe(true);
  await act(async () => void upload.add());
  expect(mockPick).toHaveBeenCalledTimes(1);
  await act(async () => arrive({}));
  expect(upload.busy).toBe(false);
  await act(async () => page.unmount());
});
