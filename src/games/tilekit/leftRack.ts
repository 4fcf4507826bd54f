import { plainStore } from '../../platform/plainStore';

/** What lies in each slot. The service gives a tile of every deal an id of its own, so no other hand finds itself here. */
type Slots = readonly ({ id: string } | null)[];

const KEY = 'okey_rack_v1';
const WRITE_MS = 300;

let left: Slots = [];
let writing: ReturnType<typeof setTimeout> | undefined;

/** The rack as its player left it, when the app was closed or the match went on in another window. */
export const leftRack = (): Slots => left;

/** Call it as the way to the service opens: its first view brings the tiles, but not how they were laid. */
export async function recallRack(): Promise<void> {
  left = [];
  try {
    const stored: unknown = JSON.parse((await plainStore.get(KEY)) ?? '[]');
    if (Array.isArray(stored)) left = stored.map((id) => (typeof id === 'string' ? { id } : null));
  } catch {
    // The tiles lie as they were dealt.
  }
}

export function keepRack(rack: Slots): void {
  clearTimeout(writing);
  writing = setTimeout(() => {
    void plainStore.set(KEY, JSON.stringify(rack.map((tile) => tile?.id ?? null)));
  }, WRITE_MS);
}
