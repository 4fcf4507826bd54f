/*
 * Draws the bar at the top of a chat, with the other player's name and status, buttons for calls
 * and gifts, and a small menu for reporting and blocking. Whether the menu is open is the only
 * state kept here. The rest comes in as props, and each tap is handed to the parent through a
 * callback. A block turns off calls and gifts, but the way back, the profile and the menu keep
 * working, so the block can be lifted from here.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import type { User } from '../../core/store/records';
import { AppModal } from '../../ui/AppModal';
import { Avatar } from '../../ui/Avatar';
import { ScalePress } from '../../ui/Buttons';
import { useColumnWidth } from '../../ui/column';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';
import { colors, shadows, spacing } from '../../ui/theme';
import { CallIcon } from '../../voice/callIcons';

/**
 * `hasGifts` and `hasMenu` remove their buttons altogether, while `isBlocked` leaves the call and
 * gift buttons in place, greyed out and disabled. `onBlock` serves both directions, as the menu
 * row only changes its title.
 */
interface ChatHeaderProps {
  peer: User;
  isBlocked: boolean;
  hasGifts: boolean;
  hasMenu: boolean;
  onBack: () => void;
  onProfile: () => void;
  onCall: (kind: 'voice' | 'video') => void;
  onGifts: () => void;
  onReport: () => void;
  onBlock: () => void;
}

/**
 * Icon colour for the actions that a block disables. The back and menu icons don't use it.
 */
const OFF_COLOR = '#C5CEDB';

export function ChatHeader(props: ChatHeaderProps) {
  const { peer, isBlocked, hasGifts, hasMenu, onBack, onProfile, onCall, onGifts, onReport, onBlock } = props;
  const insets = useAppSafeArea();
  /** Space on each side of the page's column in a wide window. */
  const sideSpace = (useWindowDimensions().width - useColumnWidth()) / 2;
  // Lines the content up with the page's column while the background fills the whole width. In a
  // window of 1000 points with a column of 600, each side gets 200 plus its safe-area inset. When
  // the column is as wide as the window, only the insets remain.
  const [left, right] = [sideSpace + insets.left, sideSpace + insets.right];
  const [isMenuOpen, setMenuOpen] = useState(false);
  const color = isBlocked ? OFF_COLOR : colors.primaryDark;
  // Returns a handler and doesn't run the action itself, so it can be called during rendering. The
  // handler asks for the menu to close before it starts the action, so the menu doesn't stay open
  // over whatever the parent shows next.
  const choose = (action: () => void) => () => {
    setMenuOpen(false);
    action();
  };
  // The menu is placed from the same insets as the header. With a top inset of 47, the row starts
  // at 53 and its buttons, 44 high, end at 97, so the menu at 99 opens just below them. The
  // backdrop is rendered before the menu, so the menu lies on top and its rows receive their own
  // taps, while a tap elsewhere closes it.
  return (
    <View style={[styles.header, { paddingTop: insets.top + 6, paddingLeft: left + 4, paddingRight: right + 8 }]}>
      <ChatBackButton onPress={onBack} />
      <ScalePress
        accessibilityLabel={`${peer.name}, profili aç`}
        activeScale={0.97}
        onPress={onProfile}
        style={styles.peer}
      >
        <Avatar uri={peer.avatarUrl} gender={peer.gender} size={36} online={peer.online} />
        <View style={styles.names}>
          <Text numberOfLines={1} style={styles.name}>
            {peer.name}
          </Text>
          <Text numberOfLines={1} style={styles.about}>
            {[peer.online ? 'Çevrimiçi' : 'Çevrimdışı', peer.city].filter(Boolean).join(' · ')}
          </Text>
        </View>
      </ScalePress>
      <HeaderButton label="Sesli ara" disabled={isBlocked} onPress={() => onCall('voice')}>
        <CallIcon name="phone" size={21} color={color} />
      </HeaderButton>
      <HeaderButton label="Görüntülü ara" disabled={isBlocked} onPress={() => onCall('video')}>
        <CallIcon name="cam" size={23} color={color} />
      </HeaderButton>
      {hasGifts ? (
        <HeaderButton label="Hediye gönder" disabled={isBlocked} onPress={onGifts}>
          <Svg width={21} height={21} viewBox="0 0 24 24">
            <Path
              d="M12 20.3 4.4 12.8a4.9 4.9 0 0 1 0-6.9 4.8 4.8 0 0 1 6.9 0l.7.8.7-.8a4.8 4.8 0 0 1 6.9 0 4.9 4.9 0 0 1 0 6.9Z"
              fill={isBlocked ? OFF_COLOR : colors.primary}
            />
          </Svg>
        </HeaderButton>
      ) : null}
      {hasMenu ? (
        <HeaderButton label="Sohbet menüsü" onPress={() => setMenuOpen(true)}>
          <Svg width={20} height={20} viewBox="0 0 24 24" fill={colors.primaryDark}>
            {[5, 12, 19].map((cy) => (
              <Circle key={cy} cx={12} cy={cy} r={2.1} />
            ))}
          </Svg>
        </HeaderButton>
      ) : null}
      <AppModal visible={isMenuOpen} animationType="fade" onBack={() => setMenuOpen(false)}>
        <Pressable accessibilityLabel="Kapat" onPress={() => setMenuOpen(false)} style={styles.backdrop} />
        <View style={[styles.menu, { top: insets.top + 52, right: right + 16 }]}>
          <MenuRow title="Şikayet Et" onPress={choose(onReport)} />
          <MenuRow title={isBlocked ? 'Engeli kaldır' : 'Engelle'} isStrong={isBlocked} onPress={choose(onBlock)} />
        </View>
      </AppModal>
    </View>
  );
}

/**
 * Needs nothing but `onPress`, so it can be shown without a `peer`, and it keeps the size and
 * touch area of the other header buttons.
 */
export const ChatBackButton = ({ onPress }: { onPress: () => void }) => (
  <HeaderButton label="Geri" onPress={onPress}>
    <GameIcon name="back" size={24} color={colors.primaryDark} strokeWidth={2.4} />
  </HeaderButton>
);

/**
 * The children are icons without text, so `label` is what names the button for a screen reader.
 */
interface HeaderButtonProps {
  label: string;
  disabled?: boolean;
  onPress: () => void;
  children: ReactNode;
}

/**
 * `hitSlop` adds 4 points on each side, so a button drawn at 36 by 44 reacts to touches in an area
 * of 44 by 52.
 */
const HeaderButton = ({ label, disabled, onPress, children }: HeaderButtonProps) => (
  <ScalePress accessibilityLabel={label} disabled={disabled} hitSlop={4} onPress={onPress} style={styles.button}>
    {children}
  </ScalePress>
);

/**
 * `isStrong` colours the title. The menu sets it on the block row while the player is blocked,
 * which makes lifting the block stand out.
 */
const MenuRow = ({ title, isStrong, onPress }: { title: string; isStrong?: boolean; onPress: () => void }) => (
  <Pressable
    accessibilityRole="menuitem"
    onPress={onPress}
    style={({ pressed }) => [styles.row, pressed && styles.pressed]}
  >
    <Text style={[styles.rowText, isStrong && styles.strong]}>{title}</Text>
  </Pressable>
);

/**
 * `peer` takes the width that the fixed buttons leave over, which pushes them to the right edge.
 * Together with the flex on `names`, this makes a long name end in an ellipsis and not push the
 * buttons out of the bar.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingBottom: 6,
    borderBottomWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  peer: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 9, minHeight: 44 },
  names: { flex: 1 },
  name: { color: colors.text, fontSize: 15, fontWeight: '800' },
  about: { marginTop: 1, color: colors.textMuted, fontSize: 12 },
  button: { width: 36, height: 44, alignItems: 'center', justifyContent: 'center' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(18,28,51,0.28)' },
  menu: {
    position: 'absolute',
    minWidth: 180,
    paddingVertical: 6,
    borderRadius: 14,
    backgroundColor: colors.surface,
    ...shadows.card,
  },
  row: { minHeight: 44, justifyContent: 'center', paddingHorizontal: spacing.lg },
  pressed: { backgroundColor: colors.bg },
  rowText: { color: colors.text, fontSize: 15, fontWeight: '600' },
  strong: { color: colors.primary },
});
