import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { Easing, SlideInDown } from 'react-native-reanimated';
import { AppModal } from './AppModal';
import { notTabbable } from './aria';
import { useAppSafeArea } from './insets';
import { KeyboardAvoider } from './keyboard';
import { SheetBackdrop } from './MultiTouchButton';
import { useDecorReduced } from './reducedMotion';
import { colors } from './theme';

interface BottomSheetProps {
  onClose: () => void;
  /** The accessibility label of the area outside the sheet. */
  closeLabel?: string;
  /** The colour that dims the screen behind the sheet. */
  scrim?: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const RISE = SlideInDown.duration(240).easing(Easing.out(Easing.cubic));

/**
 * A sheet at the bottom edge of the screen, above everything that is already open. A tap outside it or the back button
 * calls `onClose`.
 */
export function BottomSheet({
  onClose,
  closeLabel = 'Kapat',
  scrim = 'rgba(18,28,51,0.55)',
  style,
  children,
}: BottomSheetProps) {
  const { top } = useAppSafeArea();
  return (
    <AppModal animationType="fade" onBack={onClose}>
      <KeyboardAvoider style={[styles.layer, { paddingTop: top, backgroundColor: scrim }]}>
        <SheetBackdrop
          accessibilityLabel={closeLabel}
          {...notTabbable}
          onPress={onClose}
          style={StyleSheet.absoluteFill}
        />
        <Sheet style={style}>{children}</Sheet>
      </KeyboardAvoider>
    </AppModal>
  );
}

function Sheet({ style, children }: Pick<BottomSheetProps, 'style' | 'children'>) {
  const reduced = useDecorReduced();
  const { bottom } = useAppSafeArea();
  return (
    <Animated.View
      accessibilityViewIsModal
      entering={reduced ? undefined : RISE}
      style={[styles.sheet, { paddingBottom: bottom + 16 }, style]}
    >
      <View style={styles.handle} />
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end', alignItems: 'center' },
  sheet: {
    width: '100%',
    // Keeps lines readable in landscape, where a phone is much wider.
    maxWidth: 560,
    maxHeight: '88%',
    flexShrink: 1,
    paddingTop: 10,
    paddingHorizontal: 20,
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
    backgroundColor: '#FFFFFF',
  },
  handle: {
    alignSelf: 'center',
    width: 40,
    height: 5,
    marginBottom: 12,
    borderRadius: 3,
    backgroundColor: colors.border,
  },
});
