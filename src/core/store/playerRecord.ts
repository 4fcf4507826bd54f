import { plainStore } from '../../platform/plainStore';

/**
 * Reads what each player of this phone has under `name:player`. An earlier version of the app kept one record for all of them,
 * under the name alone: it falls to the player whom it names, else to the first one who asks.
 */
export async function readPlayerRecord(name: string, player: string): Promise<string | null> {
  const key = `${name}:${player}`;
  const text = await plainStore.get(key);
  if (text !== null) return text;
  const former = await plainStore.get(name);
  if (former === null || (ownerOf(former) ?? player) !== player) return null;
  if (await plainStore.set(key, former)) await plainStore.remove(name);
  return former;
}

function ownerOf(text: string): unknown {
  try {
    return JSON.parse(text)?.userId;
  } catch {
    return undefined;
  }
}
