/** What the checks of the games' records share. Every problem is a text. */

/** The texts of the checks that failed. */
export const failed = (checks: readonly [boolean, string][]) =>
  checks.filter(([wrong]) => wrong).map(([, text]) => text);

interface Count {
  piece: 'kart' | 'taş';
  /** How many there are in all. */
  size: number;
  /** By name, in the order in which they are gone through. */
  places: readonly [name: string, pieces: readonly { id: string }[]][];
  isKnown?(id: string): boolean;
  /** What a piece is called that this game doesn't have. */
  unknown?: string;
}

/** Every card or tile lies in one place: the problems name those that are unknown, doubled or missing. */
export function countPieces({ piece, size, places, isKnown = () => true, unknown }: Count): string[] {
  const problems: string[] = [];
  const placeOf = new Map<string, string>();
  for (const [place, pieces] of places) {
    for (const { id } of pieces) {
      if (!isKnown(id)) problems.push(`${unknown} ${piece} ${id} (${place})`);
      const first = placeOf.get(id);
      if (first) problems.push(`${piece} ${id} iki yerde: ${first} ve ${place}`);
      else placeOf.set(id, place);
    }
  }
  if (placeOf.size !== size) problems.push(`${piece} sayısı ${placeOf.size}, olması gereken ${size}`);
  return problems;
}
