/*
 * Draws a round photo frame in the middle of a nearly black layer, with a close button at the top
 * right. It keeps no state: the button and the back button both just call `onClose`, so the window
 * stays open until the caller changes `visible`.
 */
import { Image, StatusBar, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { AppModal } from './AppModal';
import { avatarSource } from './avatarSource';
import { Pressable } from './Pressable';

interface AvatarPreviewModalProps {
  visible: boolean;
  /**
   * If this is missing, null, empty or only spaces, a short text appears in the circle instead of
   * a photo.
   */
  uri?: string | null;
  onClose: () => void;
}

/** Shows a profile photo enlarged. */
export function AvatarPreviewModal({ visible, uri, onClose }: AvatarPreviewModalProps) {
  const { width, height } = useWindowDimensions();
  // Keeps at least 24 points free on each side and stops growing at 340. A 360 × 800 window gives
  // min(312, 752, 340) = 312, and so does the same window in landscape.
  const size = Math.min(width - 48, height - 48, 340);
  return (
    <AppModal visible={visible} animationType="fade" onBack={onClose}>
      <StatusBar barStyle="light-content" />
      <View accessibilityViewIsModal style={styles.layer}>
        <View style={[styles.circle, { width: size, height: size, borderRadius: size / 2 }]}>
          {uri?.trim() ? (
            <Image source={avatarSource(uri)} resizeMode="cover" style={styles.photo} />
          ) : (
            <Text style={styles.none}>Fotoğraf yok</Text>
          )}
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Kapat"
          hitSlop={12}
          onPress={onClose}
          style={styles.close}
        >
          <Text style={styles.cross}>✕</Text>
        </Pressable>
      </View>
    </AppModal>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0,0,0,0.92)' },
  circle: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderWidth: 3,
    borderColor: 'rgba(255,255,255,0.85)',
  },
  photo: { width: '100%', height: '100%' },
  none: { color: '#FFFFFF', fontSize: 16, fontWeight: '600' },
  close: {
    position: 'absolute',
    top: 56,
    right: 20,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: 'rgba(255,255,255,0.16)',
  },
  cross: { color: '#FFFFFF', fontSize: 18, lineHeight: 22, fontWeight: '700' },
});
