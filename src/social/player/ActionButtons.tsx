/*
 * Draws the follow button and the two call buttons for another player. Neither component decides
 * what a tap does: following comes from useFollow, and calls go to the shared player actions,
 * whose gate also sets how the call buttons look. Each button shows the current state through its
 * colours and, for following, its icon and text.
 */
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import type { User } from '../../core/store/records';
import { ScalePress } from '../../ui/Buttons';
import { FitText } from '../../ui/FitText';
import { GameIcon } from '../../ui/GameIcon';
import { colors } from '../../ui/theme';
import { CallIcon } from '../../voice/callIcons';
import { usePeerAcceptsCalls } from '../../voice/callPrefs';
import type { PlayerNavigation } from './playerNavigation';
import { useFollow } from './useFollow';
import type { PlayerActionsState } from './usePlayerActions';

/**
 * Plays when the follow button's content mounts. That content is keyed by the follow state, so
 * each change between "Takip Et" and "Takip" mounts it anew and fades it in.
 */
const FACE_IN = FadeIn.duration(160);

export function FollowButton({ player, navigation }: { player: User; navigation: PlayerNavigation }) {
  // isFollowing has three states. While it is undefined, the answer isn't known yet: the button
  // shows a spinner and is disabled, so a tap can't toggle an unknown state.
  const { isFollowing, toggle } = useFollow(player, navigation);
  // Compares with false instead of using "!", because undefined must not get the strong colour
  // that invites the player to follow.
  const style = isFollowing === false ? styles.coral : styles.pale;
  return (
    <ScalePress
      accessibilityLabel={isFollowing ? 'Takibi bırak' : 'Takip Et'}
      aria-busy={isFollowing === undefined}
      disabled={isFollowing === undefined}
      onPress={toggle}
      style={[styles.follow, style]}
    >
      {isFollowing === undefined ? (
        <ActivityIndicator size="small" color={colors.primary} />
      ) : (
        <Animated.View key={String(isFollowing)} entering={FACE_IN} style={styles.face}>
          <GameIcon
            name={isFollowing ? 'check' : 'plus'}
            size={16}
            color={isFollowing ? colors.primary : '#FFFFFF'}
            strokeWidth={2.6}
          />
          <Text style={[styles.followText, isFollowing && styles.following]}>{isFollowing ? 'Takip' : 'Takip Et'}</Text>
        </Animated.View>
      )}
    </ScalePress>
  );
}

const OFF_COLOR = '#9CA3AF';

export function CallPlayerButtons({ playerId, actions }: { playerId: string; actions: PlayerActionsState }) {
  const { gate, isOwn, call } = actions;
  // The second argument is false for the player's own profile and while voice calls are marked
  // 'soon'. The one answer in accepts serves both buttons.
  const { accepts } = usePeerAcceptsCalls(playerId, !isOwn && gate('voice') !== 'soon');
  const button = (kind: 'voice' | 'video', label: string) => {
    // Affects only the colours. If the peer accepts calls, the voice gate is open and the video
    // gate is 'off', the voice button looks active and the video button grey, yet both pass their
    // kind to call.
    const isOn = accepts && gate(kind) !== 'soon' && gate(kind) !== 'off';
    return (
      <ScalePress accessibilityLabel={label} onPress={() => call(kind)} style={[styles.call, !isOn && styles.callOff]}>
        {/* The button stays enabled, because a tap explains why the call isn't possible. */}
        <CallIcon name={kind === 'voice' ? 'mic' : 'cam'} size={18} color={isOn ? colors.primaryDark : OFF_COLOR} />
        <FitText minimumFontScale={0.8} style={[styles.callText, !isOn && styles.callTextOff]}>
          {label}
        </FitText>
      </ScalePress>
    );
  };
  return (
    <View style={styles.row}>
      {button('voice', 'Sesli ara')}
      {button('video', 'Görüntülü ara')}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10, marginTop: -6 },
  follow: { flex: 1, height: 48, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  coral: { backgroundColor: colors.primary },
  pale: { backgroundColor: colors.chipFree },
  face: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  followText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
  following: { color: colors.primary },
  call: {
    flex: 1,
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 10,
    borderRadius: 16,
    backgroundColor: '#E6ECF7',
  },
  callOff: { backgroundColor: '#F0F3F8' },
  callText: { flexShrink: 1, color: colors.primaryDark, fontSize: 14, fontWeight: '700' },
  callTextOff: { color: colors.textMuted },
});
