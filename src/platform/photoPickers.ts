export type PhotoSource = 'gallery' | 'camera';

/** A picker's description of a file. Which fields it has depends on the picker. */
export interface PickedFile {
  path?: string;
  uri?: string;
  mime?: string;
  type?: string;
  fileName?: string | null;
}

/**
 * Opens the gallery or the camera. For the camera, the app needs the player's permission first. `circle` asks for a
 * round portrait, which not every picker lets the player crop. `maxSize` is the limit for each side of the photo, in
 * pixels. If the player goes back, the picker resolves to null or rejects with a message about the cancellation. It
 * also rejects if the phone has no such picker.
 */
export type PickPhoto = (source: PhotoSource, circle: boolean, maxSize: number) => Promise<PickedFile | null>;

const cropPicker: PickPhoto = async (source, circle, maxSize) => {
  const picker = await import('react-native-image-crop-picker');
  const options = {
    mediaType: 'photo' as const,
    multiple: false,
    includeExif: false,
    forceJpg: true,
    compressImageQuality: 0.78,
    compressImageMaxWidth: maxSize,
    compressImageMaxHeight: maxSize,
    ...(circle && {
      cropping: true,
      width: 900,
      height: 900,
      cropperCircleOverlay: true,
      freeStyleCropEnabled: false,
      enableRotationGesture: true,
      useFrontCamera: true,
      cropperToolbarTitle: 'Daire içini ayarla',
      cropperChooseText: 'Tamam',
      cropperCancelText: 'İptal',
      loadingLabelText: 'Hazırlanıyor…',
    }),
  };
  const { path, mime, filename } = await (source === 'camera'
    ? picker.openCamera(options)
    : picker.openPicker(options));
  return { path, mime, fileName: filename };
};

const plainPicker: PickPhoto = async (source, _circle, maxSize) => {
  const picker = await import('react-native-image-picker');
  const options = { mediaType: 'photo' as const, quality: 0.8 as const, maxWidth: maxSize, maxHeight: maxSize };
  const { assets, errorCode } = await (source === 'camera'
    ? picker.launchCamera({ ...options, cameraType: 'front', saveToPhotos: false })
    : picker.launchImageLibrary({ ...options, selectionLimit: 1, includeBase64: false }));
  if (errorCode) throw new Error(errorCode);
  return assets?.[0] ?? null;
};

/**
 * Deletes the files that the pickers left in the app's own folders, such as the photos that were sent and the camera's
 * full-size originals.
 */
export function dropPickedFiles(): void {
  const { Directory, Paths } = require('expo-file-system') as typeof import('expo-file-system');
  // On every Android phone, /sdcard leads to the external storage, where each app has a folder of its own.
  const externalFolder = `file:///sdcard/Android/data/${Paths.cache.parentDirectory.name}`;
  for (const fileOrFolder of [
    new Directory(externalFolder, 'files/Pictures'),
    new Directory(externalFolder, 'cache/temp'),
    new Directory(Paths.cache, 'react-native-image-crop-picker'),
    // The plain picker has no folder of its own.
    ...Paths.cache.list().filter(({ name }) => name.startsWith('rn_image_picker_lib_temp_')),
  ]) {
    if (fileOrFolder.exists) fileOrFolder.delete();
  }
}

/** All pickers, in the order in which they are tried. */
export const photoPickers: readonly PickPhoto[] = [cropPicker, plainPicker];
