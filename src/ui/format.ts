const trimmed = (value: number, decimals: number) => String(Number(value.toFixed(decimals)));

/** Amounts of at least `wholeFrom` units are written without decimals. */
const CHIP_UNITS = [
  { from: 1e12, letter: 'T', decimals: 2, wholeFrom: Number.POSITIVE_INFINITY },
  { from: 1e9, letter: 'B', decimals: 2, wholeFrom: 100 },
  { from: 1e6, letter: 'M', decimals: 1, wholeFrom: 100 },
  { from: 1e3, letter: 'K', decimals: 1, wholeFrom: Number.POSITIVE_INFINITY },
];

function unitFor(amount: number) {
  const unit = CHIP_UNITS.find(({ from }) => Math.abs(amount) >= from);
  return unit && { ...unit, decimals: amount / unit.from >= unit.wholeFrom ? 0 : unit.decimals };
}

/** Shortens an amount, usually of chips: 12.3K, 2.5M, 123M. */
export function formatChips(amount: number): string {
  const unit = unitFor(amount);
  return unit ? trimmed(amount / unit.from, unit.decimals) + unit.letter : String(amount);
}

/** Formats a balance like `formatChips`, but rounds down: 24,960 chips don't pay for a table that costs 25K. */
export function formatBalance(chips: number): string {
  const unit = unitFor(chips);
  return formatChips(unit ? chips - (chips % (unit.from / 10 ** unit.decimals)) : chips);
}

/** Returns the accessibility label of a button that shows a number of new items. */
export const labelWithNewCount = (name: string, count: number): string => (count > 0 ? `${name}, ${count} yeni` : name);

/** Formats a number of people, games, points or received chips: 1.3k. */
export const formatNumber = (count: number): string => (count >= 1000 ? `${trimmed(count / 1000, 1)}k` : String(count));

/**
 * Returns the remaining time for a screen reader, which reads a focused text again whenever it changes. So the text
 * changes only every ten seconds until ten seconds are left.
 */
export function formatSpokenTimeLeft(ms: number): string {
  const exact = Math.max(0, Math.ceil(ms / 1000));
  const left = exact > 10 ? 10 * Math.ceil(exact / 10) : exact;
  const parts = [
    [Math.floor(left / 3600), 'saat'],
    [Math.floor(left / 60) % 60, 'dakika'],
    [left % 60, 'saniye'],
  ];
  const spokenParts = parts.flatMap(([count, unit]) => (count ? `${count} ${unit}` : []));
  return `${spokenParts.join(' ') || '0 saniye'} kaldı`;
}
