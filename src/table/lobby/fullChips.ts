import { groupDigits } from '../../core/turkish';
import { formatChips } from '../../ui/format';

/** Formats an amount with all its digits or, from a million up, in the compact form. */
export const fullChips = (amount: number): string => (amount >= 1_000_000 ? formatChips(amount) : groupDigits(amount));
