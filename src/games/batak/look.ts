/*
 * Defines colours and one style that centres children on both axes. The two ramps use `as const`,
 * so each is typed as a fixed, readonly pair of literal strings rather than an open-ended array.
 */
import type { ViewStyle } from 'react-native';

/** Marks, for example, the contract and the player's own turn. */
export const GOLD = '#F5C542';
export const PALE_GOLD = '#FDE68A';
export const GOLD_RAMP = ['#FDE68A', '#F5A524'] as const;
export const INK_ON_GOLD = '#3B2A06';
export const VIOLET = '#7C3AED';
export const VIOLET_RAMP = ['#8B5CF6', '#5B21B6'] as const;
export const LOSS_COLOR = '#FCA5A5';
export const DIM_TEXT = 'rgba(237, 233, 254, 0.72)';
export const CAPSULE_FILL = 'rgba(20, 9, 42, 0.78)';
export const BATAK_BORDER_COLOR = 'rgba(196, 181, 253, 0.28)';

export const centredContentStyle: ViewStyle = { alignItems: 'center', justifyContent: 'center' };
