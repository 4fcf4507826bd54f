export type PhotoSource = 'gallery' | 'camera';

/** What a picker tells of a file. Each names it in its own way. */
export interface PickedFile {
  path?: string;
  uri?: string;
  mime?: string;
  type?: string;
  fileName?: string | null;
}

/**
 * Opens the gallery, or the camera that the player has allowed. `circle` lets the player cut a round portrait; no side of
 * the photo is longer than `maxSize` pixels. Gives nothing when the player goes back, or fails with a word of a cancel, and
 * fails when the phone has no such picker.
 */
export type PhotoPicker = (source: PhotoSource, circle: boolean, maxSize: number) => Promise<PickedFile | null>;

const cropPicker: PhotoPicker = async (source, circle, maxSize) => {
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

const plainPicker: PhotoPicker = async (source, _circle, maxSize) => {
  const picker = await import('react-native-image-picker');
  const options = { mediaType: 'photo' as const, quality: 0.8 as const, maxWidth: maxSize, maxHeight: maxSize };
  const { assets, errorCode } = await (source === 'camera'
    ? picker.launchCamera({ ...options, cameraType: 'front', saveToPhotos: false })
    : picker.launchImageLibrary({ ...options, selectionLimit: 1, includeBase64: false }));
  if (errorCode) throw new Error(errorCode);
  return assets?.[0] ?? null;
};

/** In the order in which they are tried. */
export const photoPickers: readonly PhotoPicker[] = [cropPicker, plainPicker];
