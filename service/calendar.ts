/** Milliseconds by which Turkey's clocks are ahead of UTC: three hours, all year. */
export const TURKEY_OFFSET_MS = 3 * 3_600_000;

/** Returns the date in Turkey, as YYYY-MM-DD. */
export const dateInTurkey = (ms: number) => new Date(ms + TURKEY_OFFSET_MS).toISOString().slice(0, 10);

/** Returns today's age in whole years, or null if this can't be the birth date of a living person. */
export function ageToday(birthDate: unknown): number | null {
  if (typeof birthDate !== 'string' || !/^\d{4}-\d\d-\d\d$/.test(birthDate)) return null;
  const born = new Date(`${birthDate}T00:00:00Z`);
  if (Number.isNaN(born.getTime()) || born.toISOString().slice(0, 10) !== birthDate) return null;
  const today = dateInTurkey(Date.now());
  const years = Number.parseInt(today, 10) - born.getUTCFullYear();
  const age = today.slice(4) >= birthDate.slice(4) ? years : years - 1;
  return age < 0 || age > 120 ? null : age;
}
