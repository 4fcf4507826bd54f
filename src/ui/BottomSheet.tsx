import type { ReactNode } from 'react';
import { Modal, Pressable, type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import Animated, { Easing, SlideInDown } from 'react-native-reanimated';
import { useReducedMotion } from './motion';

interface BottomSheetProps {
  onClose: () => void;
  /** The colour that the screen behind fades to. */
  scrim?: string;
  style?: StyleProp<ViewStyle>;
  /** For the layer that holds the sheet, such as a watch over the keyboard. */
  layer?: Pick<ViewProps, 'onLayout' | 'style'> & { ref?: React.Ref<View> };
  children: ReactNode;
}

const RISE = SlideInDown.duration(240).easing(Easing.out(Easing.cubic));

/** A white sheet that rises from the lower edge over everything else. A tap beside it and the back button close it. */
export function BottomSheet({ onClose, scrim = 'rgba(18,28,51,0.55)', style, layer, children }: BottomSheetProps) {
  const reduced = useReducedMotion();
  return (
    <Modal
      visible
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType="fade"
      supportedOrientations={['portrait', 'landscape']}
      onRequestClose={onClose}
    >
      <View {...layer} collapsable={false} style={[styles.layer, { backgroundColor: scrim }, layer?.style]}>
        <Pressable accessibilityLabel="Kapat" tabIndex={-1} onPress={onClose} style={StyleSheet.absoluteFill} />
        <Animated.View accessibilityViewIsModal entering={reduced ? undefined : RISE} style={[styles.sheet, style]}>
          <View style={styles.handle} />
          {children}
        </Animated.View>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end', alignItems: 'center' },
  sheet: {
    width: '100%',
    // On its side, a phone is much wider than a text that can be read.
    maxWidth: 560,
    maxHeight: '88%',
    paddingTop: 10,
    paddingHorizontal: 20,
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
    backgroundColor: '#FFFFFF',
  },
  handle: { alignSelf: 'center', width: 40, height: 5, marginBottom: 12, borderRadius: 3, backgroundColor: '#E2E8F0' },
});
