export interface PickedImage {
  uri: string;
  type?: string;
  fileName?: string;
}

/**
 * Opens the gallery or the camera. `circle` lets the player cut a round portrait. Gives nothing when the player goes back
 * or keeps the camera closed to the app, and fails when the phone has no such picker.
 */
export async function openImagePicker(source: 'gallery' | 'camera', circle: boolean): Promise<PickedImage | null> {
  const picker = await import('expo-image-picker');
  if (source === 'camera' && !(await picker.requestCameraPermissionsAsync()).granted) return null;
  const options = {
    mediaTypes: 'images' as const,
    quality: 0.78,
    exif: false,
    ...(circle && { allowsEditing: true, shape: 'oval' as const, aspect: [1, 1] as [number, number] }),
  };
  const answer = await (source === 'camera'
    ? picker.launchCameraAsync({ ...options, ...(circle && { cameraType: picker.CameraType.front }) })
    : picker.launchImageLibraryAsync(options));
  const [image] = answer.assets ?? [];
  if (answer.canceled || !image) return null;
  return { uri: image.uri, type: image.mimeType, fileName: image.fileName ?? undefined };
}
