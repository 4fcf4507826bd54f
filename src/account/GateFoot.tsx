import { ActivityIndicator, Text } from 'react-native';
import { useAppStore } from '../core/store';
import { ScalePress } from '../ui/Buttons';
import { EARLY_TAP_MS } from '../ui/doubleTap';
import { Pressable } from '../ui/Pressable';
import { TapShield } from '../ui/TapShield';
import { useReadOut } from '../ui/useReadOut';
import { gateStyles } from './gateStyles';

interface GateFootProps {
  /** The error message; empty if there is none. */
  error: string;
  saving: boolean;
  /** Whether something still has to be filled in. The button stays enabled, and a press reports what is missing. */
  unready?: boolean;
  onContinue: () => void;
}

/** The end of a gate's form: the continue button, and a way out for a player who signed in with the wrong account. */
export function GateFoot({ error, saving, unready = false, onContinue }: GateFootProps) {
  useReadOut(error);
  const logout = useAppStore((state) => state.logout);
  return (
    <>
      {/* Takes up its space even without an error. Otherwise an error would move the button that was just pressed. */}
      <Text aria-hidden={!error} style={[gateStyles.error, gateStyles.errorLine]}>
        {error || ' '}
      </Text>
      <ScalePress
        accessibilityLabel="Devam"
        disabled={saving}
        style={[gateStyles.button, unready && gateStyles.unready, saving && gateStyles.saving]}
        onPress={onContinue}
      >
        {saving ? <ActivityIndicator color="#FFFFFF" /> : <Text style={gateStyles.buttonText}>Devam</Text>}
      </ScalePress>
      <Pressable accessibilityRole="button" hitSlop={8} style={gateStyles.otherAccount} onPress={() => void logout()}>
        <Text style={gateStyles.link}>Başka bir hesapla gir</Text>
      </Pressable>
      {/* The shield covers the whole form. On a slow connection the form appears late, when the player may still be
          tapping “Devam” on the previous gate, and “Başka bir hesapla gir” may be in the same place. */}
      <TapShield pauseMs={EARLY_TAP_MS} />
    </>
  );
}
