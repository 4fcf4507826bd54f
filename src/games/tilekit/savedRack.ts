import { unencryptedStore } from '../../platform/unencryptedStore';

/** The tile in each slot. The tiles of each hand have random ids, so a stored rack never matches another hand. */
type Slots = readonly ({ id: string } | null)[];

const KEY = 'okey_rack_v1';
const WRITE_DELAY_MS = 300;

let storedSlots: Slots = [];
let writeTimer: ReturnType<typeof setTimeout> | undefined;

/** Returns the rack that `loadSavedRack` has loaded, in the player's own order. */
export const getSavedRack = (): Slots => storedSlots;

/**
 * Loads the saved rack. Call this before a view of the match fills an empty rack, because views have the tiles but not
 * their order.
 */
export async function loadSavedRack(): Promise<void> {
  storedSlots = [];
  try {
    const stored: unknown = JSON.parse((await unencryptedStore.get(KEY)) ?? '[]');
    if (Array.isArray(stored)) storedSlots = stored.map((id) => (typeof id === 'string' ? { id } : null));
  } catch {
    // Without a stored rack, the tiles are in the order in which the player received them.
  }
}

export function saveRack(rack: Slots): void {
  clearTimeout(writeTimer);
  writeTimer = setTimeout(() => {
    void unencryptedStore.set(KEY, JSON.stringify(rack.map((tile) => tile?.id ?? null)));
  }, WRITE_DELAY_MS);
}
