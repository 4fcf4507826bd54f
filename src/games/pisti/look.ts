/*
 * Holds the colours and text styles shared by the pişti views.
 */
import { StyleSheet, type ViewStyle } from 'react-native';

/** Marks piştis and the target, among other things. */
export const GOLD = '#F5C542';
export const GOLD_RAMP = ['#FFE08A', '#F5A524'] as const;
export const GREEN_RAMP = ['#34D399', '#059669'] as const;
export const MINT = '#6EE7B7';
export const DIM_TEXT = 'rgba(236, 253, 245, 0.72)';
export const CAPSULE_FILL = 'rgba(3, 36, 25, 0.78)';

export const centredContentStyle: ViewStyle = { alignItems: 'center', justifyContent: 'center' };

/**
 * `tabular-nums` gives all digits one width, so a changing number doesn't shift its neighbours.
 * `shrinks` is needed because React Native's default `flexShrink` is 0.
 */
export const pistiTextStyles = StyleSheet.create({
  digits: { fontWeight: '900', fontVariant: ['tabular-nums'] },
  shrinks: { flexShrink: 1 },
  spaced: { letterSpacing: 0.6 },
  dimText: { color: DIM_TEXT },
  goldText: { color: GOLD },
  mintText: { color: MINT },
  onGold: { color: '#4A2A05' },
});
