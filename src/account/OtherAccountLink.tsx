import { Pressable, Text } from 'react-native';
import { useAppStore } from '../core/store';
import { gateStyles } from './gateStyles';

/** The way out of a gate for a player who signed in with the wrong account. */
export function OtherAccountLink() {
  const logout = useAppStore((state) => state.logout);
  return (
    <Pressable accessibilityRole="button" hitSlop={8} style={gateStyles.otherAccount} onPress={() => void logout()}>
      <Text style={gateStyles.link}>Başka bir hesapla gir</Text>
    </Pressable>
  );
}
