/**
 * Returns the number by which players find each other: the first `digits` digits of the id, padded with leading ones if
 * there are fewer.
 */
export const playerNumber = (id: string, digits: number): string =>
  id.replace(/\D/g, '').padStart(digits, '1').slice(0, digits);
