/*
 * Shows a logo and a spinner on a dark background until the effect, which runs after the first
 * render, has switched to the tabs.
 */
import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { AppLogo } from '../ui/Buttons';
import { colors, spacing } from '../ui/theme';

interface WelcomeScreenProps {
  navigation: { reset(state: { index: number; routes: { name: 'Main' }[] }): void };
}

/** Immediately opens the tabs. No other screen leads here. */
export function WelcomeScreen({ navigation }: WelcomeScreenProps) {
  // `reset` replaces the navigation history instead of adding to it, so going back from the tabs
  // can't lead here.
  useEffect(() => navigation.reset({ index: 0, routes: [{ name: 'Main' }] }), [navigation]);
  return (
    <View style={styles.screen}>
      <AppLogo />
      <ActivityIndicator color="#FFFFFF" />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xxl,
    backgroundColor: colors.primaryDark,
  },
});
