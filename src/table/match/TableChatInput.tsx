/*
 * Shows a bar over the table in which the player types one message. The unsent text is kept in a
 * ref that the parent owns, so it outlives this component. Submitting passes the trimmed text to
 * the parent, which also decides when the bar closes.
 */
import type { RefObject } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { useBackButton } from '../../ui/useBackButton';
import { useTextInput, useTextInRef } from '../../ui/useTextInput';

interface TableChatInputProps {
  /**
   * While false, the component renders nothing, but its hooks keep running.
   */
  open: boolean;
  top: number;
  /** Stores the unsent text while the field is closed. */
  draft: RefObject<string>;
  /** Called with the trimmed text, which may be empty. */
  onSend: (text: string) => void;
  onClose: () => void;
}

/** A field for one message to the table. When the field reopens, unsent text is still there. */
export function TableChatInput({ open, top, draft, onSend, onClose }: TableChatInputProps) {
  const insets = useAppSafeArea();
  const { text, typed, type, clear } = useTextInput(useTextInRef(draft));
  // Has to stay above the early return, because React needs the same hooks in every render.
  useBackButton(open, onClose);
  if (!open) return null;

  // Shared by the keyboard's send key and the button.
  const submit = () => {
    const message = typed.current.trim();
    // Text that consists only of spaces counts as empty and isn't cleared.
    if (message) clear();
    // Also called for an empty message, so that the parent can respond to it, for example by
    // closing the bar.
    onSend(message);
  };
  return (
    <View style={[styles.bar, { top, left: 12 + insets.left, right: 12 + insets.right }]}>
      <TextInput
        autoFocus
        value={text}
        onChangeText={type}
        onSubmitEditing={submit}
        maxLength={160}
        placeholder="Masaya yaz…"
        placeholderTextColor="rgba(222,232,250,0.6)"
        returnKeyType="send"
        disableFullscreenUI
        style={styles.field}
      />
      <MultiTouchButton accessibilityRole="button" accessibilityLabel="Gönder" onPress={submit} style={styles.send}>
        <GameIcon name="send" size={18} color="#3A1F00" />
      </MultiTouchButton>
      <MultiTouchButton accessibilityRole="button" accessibilityLabel="Kapat" onPress={onClose} style={styles.close}>
        <GameIcon name="close" size={16} />
      </MultiTouchButton>
    </View>
  );
}

/**
 * Half the width as the radius makes a circle. `as const` keeps the literal types, which the style
 * types require for values such as 'center'.
 */
const round = { width: 38, height: 38, alignItems: 'center', justifyContent: 'center', borderRadius: 19 } as const;

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    zIndex: 60,
    elevation: 16,
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingLeft: 16,
    paddingRight: 5,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: 'rgba(220,232,255,0.16)',
    backgroundColor: '#0A1326',
  },
  // The bar already marks the field, so hide the browser's outline inside it.
  field: { flex: 1, minWidth: 0, height: 46, padding: 0, outlineWidth: 0, color: '#F4F7FC', fontSize: 15 },
  send: { ...round, backgroundColor: '#F5B93E' },
  close: round,
});
