/*
 * Shows a round avatar for a player in the guides: the user's own picture from the app store for
 * "Sen", otherwise a fixed picture for each sample name.
 */
import { Image, type ImageSourcePropType, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { avatarsByLook } from '../../assets/avatars';
import { useAppStore } from '../../core/store';
import { avatarSource } from '../../ui/avatarSource';

/** Names of the other players in all guides, short enough for small labels. */
export const SAMPLE_PLAYER_NAMES = ['Elif', 'Derya', 'Murat', 'Selin', 'Ceren', 'Kerem', 'Emre', 'Barış'] as const;

/**
 * Pairs looks and names by position: "man" at index 2 belongs to "Murat". Reordering either list
 * gives the players other faces.
 */
const FACES: Record<string, ImageSourcePropType> = Object.fromEntries(
  (['brunette', 'redhead', 'man', 'glasses', 'party', 'manV2', 'beanie', 'sunglasses'] as const).map((look, i) => [
    SAMPLE_PLAYER_NAMES[i],
    avatarsByLook[look],
  ]),
);

interface FaceProps {
  /** One of the sample names, or "Sen" for the player. */
  name: string;
  size?: number;
  ring?: string;
  style?: StyleProp<ViewStyle>;
}

export function Face({ name, size = 28, ring, style }: FaceProps) {
  const { avatarUrl, gender } = useAppStore((state) => state.user);
  // An unknown name gets the first sample player's face instead of an empty circle.
  const source = name === 'Sen' ? avatarSource(avatarUrl, gender) : (FACES[name] ?? FACES[SAMPLE_PLAYER_NAMES[0]]);
  // A ring's border lies inside this size, so at 28 the picture shrinks to 24.
  const shape = { width: size, height: size, borderRadius: size / 2 };
  return (
    <View style={[styles.face, shape, ring ? { borderWidth: 2, borderColor: ring } : null, style]}>
      <Image source={source} resizeMode="cover" style={styles.picture} />
    </View>
  );
}

const styles = StyleSheet.create({
  face: { overflow: 'hidden', borderWidth: 0, backgroundColor: '#E2E8F0' },
  picture: { width: '100%', height: '100%' },
});
