import { useEffect, useState } from 'react';
import { ActivityIndicator, Image, StatusBar, StyleSheet, Text, View } from 'react-native';
import { AppModal } from '../../ui/AppModal';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';

interface ChatPhotoProps {
  /** Who sent the photo: the peer's name, or "Sen" (you). */
  from: string;
  uri: string;
  /** The same photo on this phone, shown until the uploaded one has loaded. */
  localUri?: string;
  uploading: boolean;
  onOpen: (address: string) => void;
  onLongPress?: () => void;
}

/** Milliseconds to hold a message before it can be reported. */
export const MESSAGE_LONG_PRESS_MS = 380;
const RETRY_MS = 3000;
/** Photos that have loaded before. They need no spinner when their row is scrolled back into view. */
const loadedBefore = new Set<string>();

/** A photo in a chat bubble. */
export function ChatPhoto({ from, uri, localUri, uploading, onOpen, onLongPress }: ChatPhotoProps) {
  const [loaded, setLoaded] = useState(loadedBefore.has(uri) ? uri : '');
  /** Number of failed attempts to load the photo. Becomes negative when another attempt starts. */
  const [failures, setFailures] = useState(0);
  const isLoaded = loaded === uri;
  useEffect(() => {
    if (failures <= 0) return;
    const timer = setTimeout(() => setFailures((count) => -Math.abs(count)), RETRY_MS);
    return () => clearTimeout(timer);
  }, [failures]);
  const markLoaded = () => {
    loadedBefore.add(uri);
    setLoaded(uri);
  };
  return (
    <Pressable
      accessibilityRole="imagebutton"
      accessibilityLabel={`Fotoğrafı aç, ${from}`}
      disabled={uploading}
      onPress={() => onOpen(uri)}
      delayLongPress={MESSAGE_LONG_PRESS_MS}
      onLongPress={onLongPress}
      style={styles.photo}
    >
      {localUri && !isLoaded ? <Image source={{ uri: localUri }} resizeMethod="resize" style={styles.picture} /> : null}
      {uploading || failures > 0 ? null : (
        <Image
          key={failures}
          source={{ uri }}
          resizeMethod="resize"
          fadeDuration={0}
          onLoad={markLoaded}
          onError={() => setFailures((count) => Math.abs(count) + 1)}
          style={styles.picture}
        />
      )}
      {uploading || (!isLoaded && !localUri) ? (
        <View style={styles.veil}>
          <ActivityIndicator color="#FFFFFF" />
          {uploading ? <Text style={styles.sending}>Gönderiliyor…</Text> : null}
        </View>
      ) : null}
    </Pressable>
  );
}

/** Shows one photo in full screen. */
export function PhotoViewer({ uri, onClose }: { uri: string | null; onClose: () => void }) {
  const { bottom } = useAppSafeArea();
  return (
    <AppModal visible={uri !== null} animationType="fade" onBack={onClose}>
      <StatusBar barStyle="light-content" />
      <Pressable accessibilityLabel="Fotoğrafı kapat" onPress={onClose} style={styles.viewer}>
        {uri ? <Image source={{ uri }} resizeMode="contain" style={styles.whole} /> : null}
        <Text style={[styles.hint, { bottom: bottom + 24 }]}>Kapatmak için dokun</Text>
      </Pressable>
    </AppModal>
  );
}

const styles = StyleSheet.create({
  photo: { width: 200, height: 200, overflow: 'hidden', borderWidth: 0, borderRadius: 12, backgroundColor: '#E8EDF5' },
  picture: { ...StyleSheet.absoluteFill, width: 200, height: 200 },
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    backgroundColor: 'rgba(18,28,51,0.35)',
  },
  sending: { color: '#FFFFFF', fontSize: 12, fontWeight: '700' },
  viewer: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0,0,0,0.94)' },
  whole: { width: '100%', height: '80%' },
  // The hint needs a background, because a tall photo can extend behind it.
  hint: {
    position: 'absolute',
    paddingVertical: 5,
    paddingHorizontal: 12,
    borderRadius: 14,
    overflow: 'hidden',
    color: 'rgba(255,255,255,0.85)',
    fontSize: 13,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
});
