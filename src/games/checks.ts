/** Shared checks of the games' match records. Each problem is returned as a text. */

/** Returns the texts of the failed checks. In each check, true means failed. */
export const failedChecks = (checks: readonly [boolean, string][]) =>
  checks.filter(([wrong]) => wrong).map(([, text]) => text);

interface PieceCheck {
  piece: 'kart' | 'taş';
  /** Number of pieces in the game. */
  size: number;
  /** The named places, in the order in which they are searched. */
  places: readonly [name: string, pieces: readonly { id: string }[]][];
  isKnown?(id: string): boolean;
  /**
   * Describes a piece that doesn't exist in this game, for example "geçersiz". The text of the problem starts with this
   * word.
   */
  unknown?: string;
}

/**
 * Checks that every card or tile is in exactly one place. Reports duplicates, a wrong total, and pieces that `isKnown`
 * rejects.
 */
export function piecePlacementProblems({ piece, size, places, isKnown = () => true, unknown }: PieceCheck): string[] {
  const problems: string[] = [];
  const placeOf = new Map<string, string>();
  for (const [place, pieces] of places) {
    for (const { id } of pieces) {
      if (!isKnown(id)) problems.push(`${unknown} ${piece} ${id} (${place})`);
      const firstPlace = placeOf.get(id);
      if (firstPlace) problems.push(`${piece} ${id} iki yerde: ${firstPlace} ve ${place}`);
      else placeOf.set(id, place);
    }
  }
  if (placeOf.size !== size) problems.push(`${piece} sayısı ${placeOf.size}, olması gereken ${size}`);
  return problems;
}
