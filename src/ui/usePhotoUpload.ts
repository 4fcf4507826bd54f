import { useRef } from 'react';
import { create } from 'zustand';
import { type PhotoPickerOptions, pickProfilePhoto, uploadPhoto } from '../core/photos';
import type { PhotoUploadResponse, PickedPhoto } from '../core/service/http';
import { useAppStore } from '../core/store';

type Send = (photo: PickedPhoto) => Promise<PhotoUploadResponse>;

interface Upload {
  playerId: string;
  send: Send;
}

/**
 * The uploads in progress. They are stored outside of the page, because a photo takes time on a slow connection.
 * Meanwhile, the player may close the page and open it again, or open another one that uploads to the same place.
 */
const useUploads = create<{ uploads: readonly Upload[] }>()(() => ({ uploads: [] }));

/** Lets the player choose a photo and uploads it, one at a time. `busy` is true during the upload. */
export function usePhotoUpload(send: Send, options: PhotoPickerOptions) {
  const playerId = useAppStore(({ user }) => user.id);
  const isUploading = ({ uploads }: { uploads: readonly Upload[] }) =>
    uploads.some((upload) => upload.playerId === playerId && upload.send === send);
  const busy = useUploads(isUploading);
  const isChoosing = useRef(false);
  const add = async (): Promise<PhotoUploadResponse | null> => {
    if (isChoosing.current || isUploading(useUploads.getState())) return null;
    isChoosing.current = true;
    const photo = await pickProfilePhoto(options);
    isChoosing.current = false;
    if (!photo) return null;
    const upload = { playerId, send };
    useUploads.setState(({ uploads }) => ({ uploads: [...uploads, upload] }));
    const answer = await uploadPhoto(send, photo);
    useUploads.setState(({ uploads }) => ({ uploads: uploads.filter((one) => one !== upload) }));
    return answer;
  };
  return { busy, add };
}
