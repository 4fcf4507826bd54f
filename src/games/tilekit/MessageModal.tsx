/*
 * Shows one notice at a time in a modal and reads it out. The parent owns the notice: the modal is
 * visible as long as `notice` is set, and it can only ask to be closed through `onClose`. Pressing
 * a button first closes the notice and then runs the button's action in a later task.
 */
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { readOut } from '../../platform/readOut';
import { AppModal } from '../../ui/AppModal';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { T } from '../../ui/tableTokens';

export interface ModalButton {
  /** Unique within its notice. */
  label: string;
  kind?: 'primary' | 'ghost' | 'danger';
  /**
   * Doesn't need to close the notice, because each button does that itself.
   */
  onPress?: () => void;
}

export interface ModalNotice {
  title: string;
  message: string;
  buttons?: ModalButton[];
}

interface MessageModalProps {
  notice?: ModalNotice | null;
  /** Name of the game, shown above the title. */
  kicker?: string;
  onClose: () => void;
}

/**
 * Has no action, so it only closes the notice.
 */
const CONFIRM: ModalButton[] = [{ label: 'Tamam' }];

/** Shows a notice that the player has to close, or a question with buttons for the answers. */
export function MessageModal({ notice, kicker = '101 OKEY', onClose }: MessageModalProps) {
  // Reads out the notice. By itself, a screen reader would start at the button or at the game's name.
  useEffect(() => {
    // Runs again for each new notice object, even with the same text. A parent that builds the
    // object anew on each render would have it read out each time.
    if (notice) readOut(`${notice.title}. ${notice.message}`);
  }, [notice]);
  // Has to stay below the effect, since hooks must run in every render.
  if (!notice) return null;
  // An empty list counts as missing, so there is at least one button to close the notice with.
  const buttons = notice.buttons?.length ? notice.buttons : CONFIRM;
  const press = ({ onPress }: ModalButton) => {
    onClose();
    // Run the action after closing. Otherwise, `onClose` would remove a notice that the action shows.
    if (onPress) setTimeout(onPress, 0);
  };
  // Going back closes the notice without running an action, so a caller can't count on one of the
  // answers being chosen.
  return (
    <AppModal animationType="fade" onBack={onClose}>
      <View style={styles.backdrop}>
        <View style={styles.card}>
          <Text style={styles.kicker}>{kicker}</Text>
          <Text style={styles.title}>{notice.title}</Text>
          <Text style={styles.message}>{notice.message}</Text>
          <View style={styles.buttons}>
            {buttons.map((button) => {
              // Also the key of the button's style, so each kind needs a style of the same name
              // below.
              const kind = button.kind ?? 'primary';
              return (
                <MultiTouchButton
                  key={button.label}
                  accessibilityRole="button"
                  onPress={() => press(button)}
                  style={({ pressed }) => [styles.button, styles[kind], pressed && styles.pressed]}
                >
                  <Text numberOfLines={1} adjustsFontSizeToFit style={[styles.label, kind === 'ghost' && styles.plain]}>
                    {button.label}
                  </Text>
                </MultiTouchButton>
              );
            })}
          </View>
        </View>
      </View>
    </AppModal>
  );
}

/**
 * Buttons share the row equally (`flex: 1`), and a long label shrinks to fit its button.
 */
const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 28,
    backgroundColor: 'rgba(8, 14, 28, 0.72)',
  },
  card: {
    alignItems: 'center',
    width: '100%',
    maxWidth: 340,
    paddingVertical: 22,
    paddingHorizontal: 18,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.35)',
    backgroundColor: T.navy,
  },
  kicker: { color: T.gold, fontSize: 10.5, fontWeight: '900', letterSpacing: 1.6 },
  title: { marginTop: 6, color: '#FFFFFF', fontSize: 18, fontWeight: '900', textAlign: 'center' },
  message: {
    marginTop: 12,
    color: 'rgba(244, 247, 252, 0.85)',
    fontSize: 14,
    lineHeight: 20,
    fontWeight: '600',
    textAlign: 'center',
  },
  buttons: { flexDirection: 'row', alignSelf: 'stretch', gap: 10, marginTop: 18 },
  button: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    height: 46,
    paddingHorizontal: 4,
    borderRadius: 14,
  },
  pressed: { opacity: 0.8 },
  primary: { backgroundColor: T.coral },
  danger: { backgroundColor: T.coralDeep },
  ghost: { borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.24)', backgroundColor: 'rgba(255, 255, 255, 0.08)' },
  label: { color: '#FFFFFF', fontSize: 15, fontWeight: '900' },
  plain: { color: T.text },
});
