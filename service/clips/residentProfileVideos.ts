import { join } from 'node:path';

/** Names of the videos that make.ts draws. */
const CLIPS = ['cay', 'taslar', 'bogaz'];

export const isResidentProfileVideo = (file: string) => CLIPS.some((name) => file === `${name}.webm`);
export const residentProfileVideoPath = (file: string) => join(__dirname, file);

/** Returns the videos in a resident's profile. Some residents have one, and a few have all of them. */
export function residentProfileVideos(playerId: string): string[] {
  const lot = Number(playerId.slice(0, 7)) % 12;
  const shown = lot === 3 ? CLIPS : CLIPS.slice(lot, lot + 1);
  return shown.map((name) => `/media/${name}.webm`);
}
