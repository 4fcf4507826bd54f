import { groupDigits } from '../../core/turkish';
import { formatChips } from '../../ui/format';

/** Formats an amount with all its digits. From a million up, uses the compact form, which fits a button. */
export const fullChips = (amount: number): string => (amount >= 1_000_000 ? formatChips(amount) : groupDigits(amount));
