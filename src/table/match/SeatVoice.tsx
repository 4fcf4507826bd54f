import { StyleSheet, View } from 'react-native';
import { GameIcon } from '../../ui/GameIcon';
import { useSeatSpeaking } from '../../voice/tableVoice';

interface SeatVoiceProps {
  playerId: string;
  /** Diameter of what the ring surrounds: the avatar, or its frame if it has one. */
  ringSize: number;
  badge: number;
}

/**
 * Marks a player who is in the table's voice chat, with a ring while they speak. Players who only listen are marked
 * only in the browser version. This phone's own player is marked only while speaking. Shows nothing unless this phone
 * has joined the chat. Fills the view around the avatar.
 */
export function SeatVoice({ playerId, ringSize, badge }: SeatVoiceProps) {
  const voice = useSeatSpeaking(playerId);
  if (voice === 'off') return null;

  const isSpeaking = voice === 'speaking';
  const ring = ringSize + 6;
  const badgeStyle = { width: badge, height: badge, borderRadius: badge / 2 };
  return (
    <View style={styles.layer}>
      {isSpeaking ? <View style={[styles.ring, { width: ring, height: ring, borderRadius: ring / 2 }]} /> : null}
      <View
        accessible
        accessibilityLabel={isSpeaking ? 'Konuşuyor' : 'Sesli sohbette'}
        style={[styles.badge, badgeStyle, isSpeaking && styles.talking]}
      >
        <GameIcon name="mic" size={Math.round(0.66 * badge)} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  ring: { position: 'absolute', borderWidth: 2.5, borderColor: '#3DDC84' },
  badge: {
    position: 'absolute',
    top: -2,
    left: -2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#121C33',
  },
  talking: { backgroundColor: '#1F9D5B' },
});
