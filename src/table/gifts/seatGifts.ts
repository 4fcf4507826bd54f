import { create } from 'zustand';
import { findGift } from './gifts';

/** The player at a seat, identified by the id or, without one, by the name. */
export interface GiftReceiver {
  id?: string | null;
  name?: string | null;
}

interface SeatGifts {
  /** The table that the gifts were given at. */
  scope: string | null;
  /** Gift ids in the order of arrival, stored both by the receiver's id and by name. */
  giftsByReceiver: Record<string, readonly string[]>;
}

const useSeatGiftStore = create<SeatGifts>()(() => ({ scope: null, giftsByReceiver: {} }));

type Scope = string | number | null | undefined;
const scopeText = (scope: Scope) => (scope === null || scope === undefined || scope === '' ? null : String(scope));

/** Milliseconds after which the badge at the receiver's seat changes. The gift has usually landed by then. */
const FLIGHT_MS = 1300;

export function recordSeatGift(scope: Scope, { id, name }: GiftReceiver, giftId: string, delay = FLIGHT_MS): void {
  const keys = [id && `i:${id}`, name && `n:${name}`].filter((key): key is string => Boolean(key));
  if (keys.length === 0 || !findGift(giftId)) return;

  const record = () => {
    scopeSeatGifts(scope);
    useSeatGiftStore.setState(({ giftsByReceiver }) => ({
      giftsByReceiver: {
        ...giftsByReceiver,
        ...Object.fromEntries(keys.map((key) => [key, [...(giftsByReceiver[key] ?? []), giftId]])),
      },
    }));
  };
  if (delay > 0) setTimeout(record, delay);
  else record();
}

/** Sets the table whose gifts are recorded. If it is another one than before, deletes the gifts recorded so far. */
export function scopeSeatGifts(scope: Scope): void {
  const newScope = scopeText(scope);
  if (useSeatGiftStore.getState().scope !== newScope)
    useSeatGiftStore.setState({ scope: newScope, giftsByReceiver: {} });
}

/** Always the same list, so a seat without gifts doesn't re-render when another seat gets one. */
const NONE: readonly string[] = [];

/**
 * Returns the ids of the gifts that this phone has seen a player receive at this table. Looks them up by the player's
 * id if it is known, because two players may have the same name.
 */
export const useSeatGifts = ({ id, name }: GiftReceiver): readonly string[] =>
  useSeatGiftStore(({ giftsByReceiver }) => giftsByReceiver[id ? `i:${id}` : `n:${name}`] ?? NONE);

/** Counts the gifts. The most expensive comes first; equally expensive ones are in order of arrival. */
export function summarizeGifts(giftIds: readonly string[]): { id: string; count: number }[] {
  const counts = new Map<string, number>();
  for (const id of giftIds) counts.set(id, (counts.get(id) ?? 0) + 1);
  return [...counts]
    .map(([id, count]) => ({ id, count, cost: findGift(id)?.cost ?? 0 }))
    .sort((a, b) => b.cost - a.cost)
    .map(({ id, count }) => ({ id, count }));
}
