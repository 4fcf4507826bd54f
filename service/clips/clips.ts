import { join } from 'node:path';

/** The videos that make.ts has drawn. */
const CLIPS = ['cay', 'taslar', 'bogaz'];

export const isClip = (file: string) => CLIPS.some((name) => file === `${name}.webm`);
export const clipFile = (file: string) => join(__dirname, file);

/** Some of the town's people show a video in their profile, and a few show all of them. */
export function clipsOf(playerId: string): string[] {
  const lot = Number(playerId.slice(0, 7)) % 12;
  const shown = lot === 3 ? CLIPS : CLIPS.slice(lot, lot + 1);
  return shown.map((name) => `/media/${name}.webm`);
}
