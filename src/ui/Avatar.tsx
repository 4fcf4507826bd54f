import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { avatarSource } from './avatarSource';
import { colors } from './theme';

const ONLINE_COLOR = '#22C55E';
const OFFLINE_COLOR = '#9CA3AF';

interface AvatarProps {
  uri?: string | null;
  gender?: string | null;
  size?: number;
  /** Shows a green dot if true and a grey one if false. If omitted, there is no dot. */
  online?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function Avatar({ uri, gender, size = 40, online, style }: AvatarProps) {
  return (
    <View style={[{ width: size, height: size }, style]}>
      <View style={[styles.round, { width: size, height: size, borderRadius: size / 2 }]}>
        <Image
          source={avatarSource(uri, gender)}
          // Decodes the photo at the size of the avatar. In long lists, full-size photos would fill the memory.
          resizeMethod="resize"
          style={{ width: size, height: size }}
        />
      </View>
      {online === undefined ? null : <OnlineDot online={online} of={size} />}
    </View>
  );
}

/**
 * A dot that shows whether a player is online, for the edge of an avatar `of` points wide. Don't put it inside the
 * avatar's round frame, which would clip it.
 */
export function OnlineDot({ online, of }: { online: boolean; of: number }) {
  const size = 0.28 * of;
  const dotStyle = {
    width: size,
    height: size,
    borderRadius: size / 2,
    backgroundColor: online ? ONLINE_COLOR : OFFLINE_COLOR,
  };
  return <View style={[styles.dot, dotStyle]} />;
}

interface BlurredAvatarProps {
  uri?: string | null;
  gender?: string | null;
  size: number;
  radius?: number;
  blur?: boolean;
  lock?: boolean;
  online?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** An avatar that may have to stay hidden: with `blur`, only soft shapes and colours remain. */
export function BlurredAvatar({
  uri,
  gender,
  size,
  radius = size / 2,
  blur = false,
  lock = false,
  online = false,
  style,
}: BlurredAvatarProps) {
  const source = avatarSource(uri, gender);
  const dotSize = Math.max(9, 0.22 * size);
  return (
    <View style={[{ width: size, height: size }, style]}>
      <View style={[styles.square, { width: size, height: size, borderRadius: radius }]}>
        {blur ? (
          <Blurred source={source} size={size} />
        ) : (
          <Image source={source} style={{ width: size, height: size }} />
        )}
        {blur && lock ? (
          <View style={[styles.lock, { padding: Math.max(4, 0.09 * size) }]}>
            <LockGlyph size={Math.max(11, Math.round(0.24 * size))} />
          </View>
        ) : null}
      </View>
      {online && !blur ? (
        <View style={[styles.dot, styles.inset, { width: dotSize, height: dotSize, borderRadius: dotSize / 2 }]} />
      ) : null}
    </View>
  );
}

/** Blurs a photo cheaply: gives it a sixth of the shown size and a slight blur, and then scales it up. */
function Blurred({ source, size }: { source: ReturnType<typeof avatarSource>; size: number }) {
  const decodedSize = Math.max(4, Math.round(size / 6));
  return (
    <>
      <Image
        source={source}
        resizeMethod="resize"
        blurRadius={1}
        style={{ width: decodedSize, height: decodedSize, transform: [{ scale: size / decodedSize }] }}
      />
      <View style={styles.frost} />
    </>
  );
}

export const LockGlyph = ({ size = 14, color = '#FFFFFF' }: { size?: number; color?: string }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Rect x={5} y={10.5} width={14} height={10} rx={2.6} fill={color} />
    <Path d="M8 10.5 V8 A4 4 0 0 1 16 8 V10.5" fill="none" stroke={color} strokeWidth={2.2} strokeLinecap="round" />
  </Svg>
);

const styles = StyleSheet.create({
  round: { overflow: 'hidden', borderWidth: 0, backgroundColor: colors.border },
  square: {
    overflow: 'hidden',
    borderWidth: 0,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#CBD5E1',
    pointerEvents: 'none',
  },
  frost: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(30,20,60,0.18)' },
  lock: { position: 'absolute', borderRadius: 999, backgroundColor: 'rgba(15,23,42,0.45)' },
  dot: { position: 'absolute', right: 0, bottom: 0, borderWidth: 2, borderColor: '#FFFFFF' },
  inset: { right: 1, bottom: 1, backgroundColor: ONLINE_COLOR },
});
