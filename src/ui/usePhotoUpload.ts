import { useRef, useState } from 'react';
import { type PickOptions, pickProfilePhoto, uploadPhoto } from '../core/photos';
import type { PhotoAnswer, PickedPhoto } from '../core/service/http';

/** Lets the player choose a photo and sends it, one at a time. `busy` while it is on its way. */
export function usePhotoUpload(send: (photo: PickedPhoto) => Promise<PhotoAnswer>, options: PickOptions) {
  const [busy, setBusy] = useState(false);
  const running = useRef(false);
  const add = async (): Promise<PhotoAnswer | null> => {
    if (running.current) return null;
    running.current = true;
    const photo = await pickProfilePhoto(options);
    if (photo) setBusy(true);
    const answer = photo && (await uploadPhoto(send, photo));
    running.current = false;
    setBusy(false);
    return answer;
  };
  return { busy, add };
}
