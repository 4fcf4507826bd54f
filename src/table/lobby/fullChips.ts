import { groupDigits } from '../../core/turkish';
import { formatChips } from '../../ui/format';

/** An amount in full digits; from a million on its compact form, which fits a button. */
export const fullChips = (amount: number): string => (amount >= 1_000_000 ? formatChips(amount) : groupDigits(amount));
