const trimmed = (value: number, decimals: number) => String(Number(value.toFixed(decimals)));

const CHIP_UNITS = [
  { from: 1e12, letter: 'T', decimals: 2, wholeFrom: Number.POSITIVE_INFINITY },
  { from: 1e9, letter: 'B', decimals: 2, wholeFrom: 100 },
  { from: 1e6, letter: 'M', decimals: 1, wholeFrom: 100 },
  { from: 1e3, letter: 'K', decimals: 1, wholeFrom: Number.POSITIVE_INFINITY },
];

/** An amount of chips as short as a badge needs it: 12.3K, 2.5M, 123M. */
export function formatChips(amount: number): string {
  const unit = CHIP_UNITS.find(({ from }) => Math.abs(amount) >= from);
  if (!unit) return String(amount);
  const units = amount / unit.from;
  return trimmed(units, units >= unit.wholeFrom ? 0 : unit.decimals) + unit.letter;
}

/** What a screen reader says of a button that shows how much is new behind it. */
export const withNews = (name: string, count: number): string => (count > 0 ? `${name}, ${count} yeni` : name);

/** A count of people, games or points: 1.3k. */
export const formatNumber = (count: number): string => (count >= 1000 ? `${trimmed(count / 1000, 1)}k` : String(count));
