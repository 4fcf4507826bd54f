import { ActivityIndicator, Text } from 'react-native';
import { useAppStore } from '../core/store';
import { ScalePress } from '../ui/Buttons';
import { Pressable } from '../ui/Pressable';
import { Shield } from '../ui/Shield';
import { useReadOut } from '../ui/useReadOut';
import { gateStyles } from './gateStyles';

interface GateFootProps {
  /** What went wrong; empty when nothing did. */
  error: string;
  saving: boolean;
  /** Something is still to be filled in. A press says what. */
  unready?: boolean;
  onContinue: () => void;
}

/** The end of a gate's form: the way on, and the way out for a player who signed in with the wrong account. */
export function GateFoot({ error, saving, unready = false, onContinue }: GateFootProps) {
  useReadOut(error);
  const logout = useAppStore((state) => state.logout);
  return (
    <>
      {/* Its line is there before it is: the button stays where it was pressed. */}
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
      {/* Over the whole form: an answer has put it under a finger that may still tap on the gate before. */}
      <Shield />
    </>
  );
}
