import { unencryptedStore } from '../../platform/unencryptedStore';

/**
 * Reads the record that this phone stores for a player, under `name:player`. An earlier version of the app stored one
 * record for all players, under the name alone. That record goes to the player whose id it contains. Without an id, it
 * goes to the first player who reads it.
 */
export async function readPlayerStorage(name: string, player: string): Promise<string | null> {
  const key = `${name}:${player}`;
  const text = await unencryptedStore.get(key);
  if (text !== null) return text;
  const previous = await unencryptedStore.get(name);
  if (previous === null || (ownerOf(previous) ?? player) !== player) return null;
  if (await unencryptedStore.set(key, previous)) await unencryptedStore.remove(name);
  return previous;
}

function ownerOf(text: string): unknown {
  try {
    return JSON.parse(text)?.userId;
  } catch {
    return undefined;
  }
}
