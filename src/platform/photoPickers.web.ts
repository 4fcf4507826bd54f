import type { PhotoSource, PickPhoto } from './photoPickers';

export type { PhotoSource, PickPhoto };

const PORTRAIT_SIZE = 900;

/** Picks an image file. A round portrait is cropped to the centre of the photo. */
const filePicker: PickPhoto = async (source, circle, maxSize) => {
  const file = await chooseFile(source, circle);
  if (!file) return null;
  const redrawn = await redraw(file, circle, maxSize).catch(() => null);
  // A file that the browser can't decode is sent unchanged. If its type is wrong, the service refuses it with a reason.
  return { uri: URL.createObjectURL(redrawn ?? file), type: (redrawn ?? file).type, fileName: file.name };
};

function chooseFile(source: PhotoSource, circle: boolean): Promise<File | null> {
  return new Promise((resolve) => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = 'image/*';
    if (source === 'camera') input.setAttribute('capture', circle ? 'user' : 'environment');
    input.onchange = () => resolve(input.files?.[0] ?? null);
    input.oncancel = () => resolve(null);
    input.click();
  });
}

async function redraw(file: File, circle: boolean, maxSize: number): Promise<Blob | null> {
  const picture = await createImageBitmap(file);
  const { width, height } = picture;
  const shorter = Math.min(width, height);
  const crop = circle ? { width: shorter, height: shorter } : { width, height };
  const scale = circle ? Math.min(PORTRAIT_SIZE, maxSize) / shorter : Math.min(1, maxSize / Math.max(width, height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(crop.width * scale);
  canvas.height = Math.round(crop.height * scale);
  canvas
    .getContext('2d')!
    .drawImage(
      picture,
      (width - crop.width) / 2,
      (height - crop.height) / 2,
      crop.width,
      crop.height,
      0,
      0,
      canvas.width,
      canvas.height,
    );
  picture.close();
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.78));
}

/** Does nothing, because the browser keeps picked files only until the page closes. */
export const dropPickedFiles = (): void => undefined;

export const photoPickers: readonly PickPhoto[] = [filePicker];
