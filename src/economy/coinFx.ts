import { useRef } from 'react';
import type { View } from 'react-native';

/** The balance to show: while coins fly to it, the one from before. */
export const useDisplayChips = (balance: number): number => balance;

/** Marks a view as the place where flying coins land. */
export const useCoinTargetRef = () => useRef<View>(null);
