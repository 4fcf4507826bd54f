// The phone's script engine carries little locale data, so Turkish letter case and digit groups are spelled out here.

/** Capitals as Turkish writes them: "i" becomes "İ", "ı" becomes "I". */
export const upperTr = (text: string): string => text.replace(/i/g, 'İ').toUpperCase();

/** Small letters as Turkish writes them: "I" becomes "ı", "İ" becomes "i". */
export const lowerTr = (text: string): string => text.replace(/İ/g, 'i').replace(/I/g, 'ı').toLowerCase();

/** The rounded amount without its sign, a dot between groups of three digits: 1.500.000 */
export const groupDigits = (amount: number): string =>
  String(Math.round(Math.abs(amount))).replace(/\B(?=(\d{3})+$)/g, '.');
