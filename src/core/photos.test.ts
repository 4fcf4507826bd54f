/*
 * Tests picking and uploading photos, and the notice about uploads that were lost. The pickers,
 * the permission request and the service are replaced, while the store and the alerts are the
 * app's own. A test that has to answer a dialog starts the action without awaiting it, calls
 * `press` and only then awaits the result. The open alert is shared by all tests, so a test has to
 * close what it opens: others expect that there is none.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { Linking } from 'react-native';
import { closeAlert, getCurrentAlert, registerAlertHost } from './alert';
import { normalizePicked, pickProfilePhoto, uploadErrorMessage, uploadPhoto } from './photos';
import { api } from './service/api';
import { fakeSignIn } from './service/fakePlayer';
import { installFakeService } from './service/fakeService';
import { useAppStore } from './store';
import { profileResponseReceiver } from './store/ownProfile';
import { mapUser } from './store/records';
import { explainLostUploads } from './store/uploads';

/**
 * Jest moves `jest.mock` calls above the imports and lets their factories use outer variables only
 * if the names begin with "mock".
 */
const mockCrop = jest.fn();
const mockPlain = jest.fn();
// The wrappers look up the mocks only when they are called. The factory can run during the
// imports, before the constants above have their values. The crop picker comes first, as the code
// under test tries the pickers in order.
jest.mock('../platform/photoPickers', () => ({
  photoPickers: [(...args: unknown[]) => mockCrop(...args), (...args: unknown[]) => mockPlain(...args)],
}));
/**
 * Grants every permission unless a test queues another answer.
 */
const mockRequestPermission = jest.fn(async (_permission: string) => 'granted');
jest.mock('../platform/permissions', () => ({
  permissions: { request: (permission: string) => mockRequestPermission(permission) },
}));

registerAlertHost();
beforeEach(() => {
  // A reset also drops queued results that a test didn't use. The permission mock is only cleared,
  // which keeps its default answer.
  mockCrop.mockReset();
  mockPlain.mockReset();
  mockRequestPermission.mockClear();
});
/**
 * Needs an open alert and the exact label of a button. With any other text, `closeAlert` gets
 * undefined instead of a button.
 */
const press = (text: string) => {
  const alert = getCurrentAlert()!;
  closeAlert(
    alert,
    alert.buttons.find((button) => button.text === text),
  );
};
const photo = { uri: 'file:///a.jpg', type: 'image/jpeg', fileName: 'a.jpg' };

// The first file has a bare path, which gets a scheme, and a HEIC name although its data is JPEG,
// so the extension follows the type. The second shows that the type is lower-cased and that only
// the last extension matters. The third has no type and falls back to JPEG.
test.each([
  [
    { path: '/storage/x.jpg', mime: 'image/jpeg', fileName: 'IMG_1.HEIC' },
    'file:///storage/x.jpg',
    'jpeg',
    'IMG_1.jpg',
  ],
  [{ uri: 'content://1', type: 'image/PNG', fileName: 'a.b.png' }, 'content://1', 'png', 'a.b.png'],
  [{ uri: 'blob:1', fileName: 'photo' }, 'blob:1', 'jpeg', 'photo.jpg'],
])('gives a picked file a type and a name that match: %j', (file, uri, type, fileName) => {
  expect(normalizePicked(file)).toEqual({ uri, type: `image/${type}`, fileName });
});

// Each row holds the crop picker's error, the plain picker's result, how often the plain picker
// opens, and the resulting address. After a cancellation it must stay closed, or the player would
// have to cancel twice.
test.each([
  [
    'returns nothing if the player closes the crop picker',
    [Object.assign(new Error('x'), { code: 'E_PICKER_CANCELLED' })],
    null,
    0,
    null,
  ],
  [
    'returns nothing if only the error message says that the picker was closed',
    [new Error('User cancelled image selection')],
    null,
    0,
    null,
  ],
  [
    'opens the plain picker if there is no crop picker',
    [new Error('no module')],
    { uri: 'content://2', fileName: 'b.jpg' },
    1,
    'content://2',
  ],
])('picking a photo %s', async (_situation, [failure], plain, opened, uri) => {
  mockCrop.mockRejectedValueOnce(failure);
  mockPlain.mockResolvedValueOnce(plain);
  const picked = pickProfilePhoto();
  // Works without a wait because the choice of a source opens synchronously, before
  // `pickProfilePhoto` first pauses.
  press('Galeri');
  expect((await picked)?.uri ?? null).toBe(uri);
  expect(mockPlain).toHaveBeenCalledTimes(opened);
  expect(mockCrop).toHaveBeenLastCalledWith('gallery', false, 1600);
  expect(getCurrentAlert()).toBeUndefined();
});

test.each([
  ['denied', undefined],
  ['never', 'Kamera izni kapalı'],
])('asks for camera access once, and opens no picker if the answer is "%s"', async (answer, hint) => {
  mockRequestPermission.mockResolvedValueOnce(answer);
  // If a picker were opened after the refusal, it would fail for lack of permission too. The
  // counts below prove that it doesn't get that far.
  mockCrop.mockRejectedValue(Object.assign(new Error('no'), { code: 'E_NO_CAMERA_PERMISSION' }));
  const picked = pickProfilePhoto();
  press('Kamera');
  expect(await picked).toBeNull();
  expect(mockRequestPermission.mock.calls).toEqual([['camera']]);
  expect([mockCrop, mockPlain].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  // If the phone no longer asks for the permission, the app has to show a hint. Otherwise, the button would seem to do
  // nothing.
  expect(getCurrentAlert()?.title).toBe(hint);
  // After a simple "denied", the phone can ask again next time, so there is no hint and nothing
  // left to press.
  if (!hint) return;
  const openSettings = jest.spyOn(Linking, 'openSettings').mockResolvedValue();
  press('Ayarları aç');
  expect(openSettings).toHaveBeenCalledTimes(1);
});

test('tells the player if no picker can be opened', async () => {
  mockCrop.mockRejectedValueOnce(new Error('no module'));
  mockPlain.mockRejectedValueOnce(new Error('no module either'));
  const picked = pickProfilePhoto({ circle: true, title: 'Profil fotoğrafı' });
  expect(getCurrentAlert()!.title).toBe('Profil fotoğrafı');
  press('Kamera');
  expect(await picked).toBeNull();
  // The message names the chosen source, even though two different pickers have failed.
  expect(getCurrentAlert()!.message).toBe('Kamera açılamadı. Tekrar dene.');
  press('Tamam');
});

test('picks nothing if the player cancels the choice of a source', async () => {
  const picked = pickProfilePhoto();
  press('İptal');
  expect(await picked).toBeNull();
});

// A known code outranks the status: "gallery_full" with 401 is explained as a full gallery, not as
// an expired session.
test.each([
  ['gallery_full', 401, 'Galeri dolu (en fazla 24 fotoğraf).'],
  [undefined, 401, 'Oturum süresi dolmuş. Yeniden giriş yap.'],
  ['http_413', 413, 'Fotoğraf yüklenemedi. Tekrar dene.'],
])('explains the error %s with status %s as: %s', (code, status, text) => {
  expect(uploadErrorMessage(code, status)).toBe(text);
});

test('adds an uploaded photo to the profile, and explains a refused one', async () => {
  fakeSignIn({ id: '7', name: 'Ada' });
  // The fake service gives these answers one after another, one for each upload below.
  installFakeService({
    'POST /v1/me/gallery': [
      { json: { photos: ['/a.jpg'] } },
      { status: 409, json: { error: 'gallery_full' } },
      { status: 413, text: '<html>Request Entity Too Large</html>' },
      'offline',
    ],
  });
  await uploadPhoto(api.uploadGallery, photo);
  expect(useAppStore.getState().user).toMatchObject({ name: 'Ada', photos: ['/a.jpg'] });
  // Uses up the three remaining answers, so the patterns have to stay in the same order as those.
  for (const text of [/Galeri dolu/, /çok büyük/, /Tekrar dene/]) {
    expect(await uploadPhoto(api.uploadGallery, photo)).toBeNull();
    expect(getCurrentAlert()).toMatchObject({ title: 'Yüklenemedi', message: expect.stringMatching(text) });
    press('Tamam');
  }
});

test('removing the last photo leaves the gallery empty, even if the service sends null for it', () => {
  // Starts with one photo, so that a null that was ignored would show up as a leftover.
  fakeSignIn({ id: '7', photos: ['/a.jpg'] });
  // biome-ignore lint/suspicious/noExplicitAny: a service may send null here
  profileResponseReceiver().applyResponse({ photos: null } as any);
  expect(useAppStore.getState().user.photos).toEqual([]);
});

test.each([
  ['finds the photo in the gallery', { pendingPhotos: ['/a.jpg'] }, true],
  ['finds the photo on the profile', { avatarUrl: '/a.jpg' }, true],
  ["reports a photo that didn't arrive", {}, false],
])('after an upload without a response, %s', async (_what, more, hasArrived) => {
  fakeSignIn(mapUser({ id: '7', name: 'Ada' }));
  // The upload's own answer is lost, so only the profile fetched afterwards can tell whether the
  // photo arrived.
  installFakeService({
    'POST /v1/me/gallery': 'cut off',
    'GET /v1/me': { json: { user: { id: '7', name: 'Ada', ...more } } },
  });
  expect((await uploadPhoto(api.uploadGallery, photo)) !== null).toBe(hasArrived);
  expect(useAppStore.getState().user).toMatchObject(more);
  expect(getCurrentAlert()?.title).toBe(hasArrived ? undefined : 'Yüklenemedi');
  if (!hasArrived) press('Tamam');
});

test('tells the player at the next start that a photo was lost when they closed the app', async () => {
  // Leaves behind in storage what an app leaves that ends in the middle of an upload.
  const closeAppDuringUpload = async (player: string) => {
    fakeSignIn({ id: player, photos: ['/a.jpg'] });
    installFakeService({ 'POST /v1/me/gallery': 'silent' });
    // The earlier run of the app has its own memory, but the same storage.
    const store = AsyncStorage;
    // Loads a second copy of the module with its own variables, but gives it the outer storage.
    // With separate storage, the next run would find no trace of the upload.
    jest.isolateModules(() => {
      jest.doMock('@react-native-async-storage/async-storage', () => store);
      require('./store/uploads').trackPhotoUpload(useAppStore);
    });
    // Nothing here can be awaited, so this leaves time for the write to storage.
    await new Promise((resolve) => setTimeout(resolve, 5));
  };
  await closeAppDuringUpload('7');
  // Neither of the next two checks may raise an alert: the first player isn't the one who
  // uploaded, and the second has one photo more than before, so the upload did arrive.
  fakeSignIn({ id: '8' });
  await explainLostUploads(useAppStore);
  fakeSignIn({ id: '7', photos: ['/a.jpg', '/b.jpg'] });
  await explainLostUploads(useAppStore);
  expect(getCurrentAlert()).toBeUndefined();

  // This time the gallery is still the same at the next start, so the photo counts as lost.
  await closeAppDuringUpload('7');
  await explainLostUploads(useAppStore);
  expect(getCurrentAlert()?.title).toBe('Yüklenemedi');
  press('Tamam');
  // Not awaited, because it has to be still running during the check. An upload of the current run
  // isn't a lost one.
  void uploadPhoto(api.uploadGallery, photo);
  await explainLostUploads(useAppStore);
  expect(getCurrentAlert()).toBeUndefined();
});

test('tells the player at the next start that a photo was lost when the phone ended the app behind the camera', async () => {
  fakeSignIn({ id: '7' });
  const store = AsyncStorage;
  jest.isolateModules(() => {
    jest.doMock('@react-native-async-storage/async-storage', () => store);
    // The isolated modules have their own store and alerts, so the player and the alert host have
    // to be set up there again.
    require('./service/fakePlayer').fakeSignIn({ id: '7' });
    const alerts = require('./alert');
    alerts.registerAlertHost();
    // A picker that never answers stands for the app being ended while the camera is open.
    mockCrop.mockReturnValueOnce(new Promise(() => {}));
    void require('./photos').pickProfilePhoto();
    // `press` would look at the outer alerts, so the first source is chosen through the isolated
    // copy.
    alerts.closeAlert(alerts.getCurrentAlert(), alerts.getCurrentAlert().buttons[0]);
  });
  await new Promise((resolve) => setTimeout(resolve, 5));
  await explainLostUploads(useAppStore);
  expect(getCurrentAlert()?.title).toBe('Yüklenemedi');
  press('Tamam');
});

test.each([
  ['succeeds', { json: { user: { id: '7', name: 'Ada' } } }],
  ['fails', { status: 500, json: {} }],
])('an upload that %s after its player has signed out changes nothing for the next one', async (_how, answer) => {
  fakeSignIn({ id: '7', name: 'Ada' });
  let arrive = () => {};
  // Holds back the service's answer until `arrive` is called, so that the players can change in
  // between.
  const after = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  installFakeService({ 'POST /v1/me/gallery': { ...answer, after } });
  const upload = uploadPhoto(api.uploadGallery, photo);
  // The order matters: the upload starts as player 7, and its answer comes only when player 8 is
  // signed in.
  useAppStore.getState().logout();
  fakeSignIn({ id: '8', name: 'Can' });
  arrive();
  // Null even for the upload that succeeded, and no alert even for the one that failed: neither
  // concerns player 8.
  expect(await upload).toBeNull();
  expect(useAppStore.getState().user).toMatchObject({ id: '8', name: 'Can' });
  expect(getCurrentAlert()).toBeUndefined();
});
