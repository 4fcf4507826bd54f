/** The number by which players find each other: the digits of the id, filled up in front to so many. */
export const playerNumber = (id: string, digits: number): string =>
  id.replace(/\D/g, '').padStart(digits, '1').slice(0, digits);
