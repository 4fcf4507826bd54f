/**
 * Returns the number that is shown as a player's id: the first `digits` digits of the id. If the id has fewer, the
 * number is filled up with 1s at the start.
 */
export const shortPlayerId = (id: string, digits: number): string =>
  id.replace(/\D/g, '').padStart(digits, '1').slice(0, digits);
