import { groupDigits } from '../../core/turkish';
import { formatChips } from '../../ui/format';

/** Formats an amount in full digits, or from a million up in the compact form, which fits a button. */
export const fullChips = (amount: number): string => (amount >= 1_000_000 ? formatChips(amount) : groupDigits(amount));
