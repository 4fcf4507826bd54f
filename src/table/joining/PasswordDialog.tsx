/*
 * Shows a small modal form that collects a password and hands it to the caller. Both the
 * keyboard's submit key and the join button go through join, which tidies the text and either
 * calls onJoin or shows an alert.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { AppAlert } from '../../core/alert';
import { toLatinDigits } from '../../core/turkish';
import { AppModal } from '../../ui/AppModal';
import { PrimaryButton } from '../../ui/Buttons';
import { KeyboardAvoider } from '../../ui/keyboard';
import { colors, radii, spacing } from '../../ui/theme';
import { useTextInput } from '../../ui/useTextInput';

/**
 * The dialog never closes itself; the caller has to unmount it after either callback.
 */
interface PasswordDialogProps {
  onCancel: () => void;
  /**
   * Receives the text after digit conversion and trimming, and never an empty string.
   */
  onJoin: (password: string) => void;
}

/**
 * Delay before focusing the field. Phones open the keyboard only for a focused window, and the dialog's window gets the
 * focus a moment after it shows.
 */
const FOCUS_DELAY_MS = 150;

/**
 * Asks for the password of a private table. Mount it only while it is open, so that closing it discards the typed text.
 */
export function PasswordDialog({ onCancel, onJoin }: PasswordDialogProps) {
  // text is what the field displays, while typed.current is what join reads at the moment of
  // submitting.
  const { text, typed, type } = useTextInput(useState(''));
  // Lets onShow focus the field once the delay has passed. The optional call does nothing if the
  // dialog has been closed by then.
  const field = useRef<TextInput>(null);
  const join = () => {
    // Spaces around the password are dropped, so ' 12 ' is sent as '12', and input of spaces alone
    // counts as empty.
    const password = toLatinDigits(typed.current).trim();
    // An empty password leaves the dialog open behind the alert, so the player can go on typing.
    if (password) onJoin(password);
    else AppAlert.alert('Şifre', 'Şifre gerekli.');
  };
  return (
    <AppModal
      animationType="fade"
      onShow={() => setTimeout(() => field.current?.focus(), FOCUS_DELAY_MS)}
      onBack={onCancel}
    >
      <KeyboardAvoider style={styles.backdrop}>
        <View accessibilityViewIsModal style={styles.card}>
          <Text accessibilityRole="header" style={styles.title}>
            Özel oda şifresi
          </Text>
          <TextInput
            ref={field}
            secureTextEntry
            autoCapitalize="none"
            autoComplete="off"
            autoCorrect={false}
            maxLength={64}
            placeholder="Şifre"
            placeholderTextColor={colors.textLight}
            value={text}
            onChangeText={type}
            onSubmitEditing={join}
            style={styles.field}
          />
          <View style={styles.buttons}>
            <PrimaryButton title="İptal" variant="muted" onPress={onCancel} style={styles.button} />
            <PrimaryButton title="Katıl" variant="dark" onPress={join} style={styles.button} />
          </View>
        </View>
      </KeyboardAvoider>
    </AppModal>
  );
}

/**
 * The card fills the width up to 360 and is centred on the backdrop, which fills the window.
 */
const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.xxl,
    backgroundColor: colors.overlay,
  },
  card: { width: '100%', maxWidth: 360, padding: spacing.xl, borderRadius: radii.xxl, backgroundColor: colors.surface },
  title: { color: colors.text, fontSize: 18, fontWeight: '800' },
  field: {
    height: 50,
    marginVertical: spacing.lg,
    paddingHorizontal: spacing.lg,
    borderRadius: radii.lg,
    borderWidth: 1,
    borderColor: colors.border,
    color: colors.text,
    fontSize: 16,
    backgroundColor: colors.bg,
  },
  buttons: { flexDirection: 'row', gap: spacing.md },
  button: { flex: 1 },
});
