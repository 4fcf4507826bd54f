import { type ComponentProps, type ReactNode, useEffect, useRef } from 'react';
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { playGameSfx } from '../../core/sounds';
import { AppGradient } from '../../ui/AppGradient';
import { avatarSource } from '../../ui/avatarSource';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { IGNORE_LONG_PRESS_PROPS, MultiTouchButton } from '../../ui/MultiTouchButton';
import { reportFromLobby } from './lobbyActions';
import type { LobbyControls } from './lobbyControls';
import type { LobbySeat } from './lobbyFacts';
import { CheckIcon, CrownIcon } from './lobbyIcons';
import { angle, type ColorTriple, READY_GREEN, round, TALK_GREEN } from './lobbyLooks';
import { Radial } from './sceneParts';

interface GlowProps {
  size: number;
  color: string;
  style?: StyleProp<ViewStyle>;
}

/** A soft disc of light. */
export const Glow = ({ size, color, style }: GlowProps) => (
  <View style={[styles.through, round(size), style]}>
    <Radial
      stops={[
        [0, color],
        [1, color, 0],
      ]}
    />
  </View>
);

interface RingAvatarProps {
  size: number;
  ring: ColorTriple;
  inner: string;
  photo?: string | null;
  shadow?: string | null;
}

const RING_ANGLE = angle(141);

/** An avatar in a ring with a gradient of three colours. */
export function RingAvatar({ size, ring, inner, photo, shadow }: RingAvatarProps) {
  const disc = round(Math.round(0.915 * size));
  const photoSize = Math.round(0.915 * size) - 2;
  const picture = { width: photoSize, height: photoSize, borderRadius: photoSize / 2, backgroundColor: '#E2E8F0' };
  return (
    <View style={[round(size), shadow ? { boxShadow: `0 2px 8px ${shadow}99` } : null]}>
      <AppGradient colors={ring} {...RING_ANGLE} style={[styles.centred, round(size)]}>
        <View style={[styles.centred, styles.clip, disc, { backgroundColor: inner }]}>
          {photo ? <Image source={avatarSource(photo)} resizeMethod="resize" style={picture} /> : null}
        </View>
      </AppGradient>
    </View>
  );
}

interface BadgeProps {
  size: number;
  style?: StyleProp<ViewStyle>;
}

const OWNER_ANGLE = angle(160);

export const OwnerBadge = ({ size, style }: BadgeProps) => (
  <AppGradient
    colors={['#FDE68A', '#F5A524']}
    {...OWNER_ANGLE}
    style={[styles.centred, styles.owner, round(size), style]}
  >
    <CrownIcon width={0.6 * size} color="#7A4A06" />
  </AppGradient>
);

export const ReadyBadge = ({ size, edge, style }: BadgeProps & { edge: string }) => (
  <View style={[styles.centred, styles.ready, round(size), { borderColor: edge }, style]}>
    <CheckIcon size={Math.round(0.55 * size)} color="#FFFFFF" />
  </View>
);

/** The ring around a speaking player's avatar. Its outer edge is 4 units outside the avatar. */
export const SpeakingRing = ({ size }: { size: number }) => <View style={[styles.speaking, round(size + 8)]} />;

/**
 * Returns what a tap on a seat does. At an empty seat, it lets the player invite somebody or move there. At a taken
 * seat, it opens the sheet for reporting or blocking that player. Undefined if a tap does nothing.
 */
export function seatTapAction(
  c: LobbyControls,
  { seat, player, avatarUrl, me, bot }: LobbySeat,
): (() => void) | undefined {
  if (!player) return c.canInvite || c.canPickSeat ? () => c.onEmptySeat(seat) : undefined;
  if (me || bot) return undefined;
  return () => reportFromLobby({ id: player.id, name: player.name, avatarUrl }, 'table', c.tableId);
}

interface AccessibleSeatProps {
  /** What a screen reader says about the seat. */
  says: string;
  /** Position and size. The seat's button fills this area. */
  style: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Describes a seat to screen readers. They read `says` for the whole seat, and then its button if it has one. */
export const AccessibleSeat = ({ says, style, children }: AccessibleSeatProps) => (
  // Browsers ignore a label without a role, and phones don't announce the role "group".
  <View accessible role="group" accessibilityLabel={says} style={[styles.letsThrough, style]}>
    {children}
  </View>
);

interface SeatButtonProps extends ComponentProps<typeof MultiTouchButton> {
  says: string;
}

export const SeatButton = ({ says, ...props }: SeatButtonProps) => (
  <MultiTouchButton
    {...IGNORE_LONG_PRESS_PROPS}
    touchAction="manipulation"
    accessibilityRole="button"
    accessibilityLabel={says}
    {...props}
  />
);

/**
 * Wraps `onTap` so that it ignores taps just after somebody has sat down in this seat or got up from it. Such a tap was
 * probably meant for the seat as it was before.
 */
export function useGuardedSeatTap(playerId: string | undefined, onTap?: () => void): (() => void) | undefined {
  const isEarlyTap = useEarlyTapCheck(playerId);
  return onTap && (() => isEarlyTap() || onTap());
}

/**
 * Plays a sound when another player sits down here, and when this seat changes from not ready to ready. The first
 * render plays none.
 */
export function useSeatSounds(playerId: string | undefined, ready: boolean | undefined, me: boolean) {
  const shown = useRef({ playerId, ready });
  useEffect(() => {
    const before = shown.current;
    shown.current = { playerId, ready };
    if (playerId && playerId !== before.playerId && !me) playGameSfx('join', { volume: 0.6 });
    if (ready && before.ready === false) playGameSfx('ready', { volume: 0.6 });
  }, [playerId, ready, me]);
}

const styles = StyleSheet.create({
  through: { pointerEvents: 'none' },
  letsThrough: { pointerEvents: 'box-none' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  clip: { overflow: 'hidden' },
  owner: { borderWidth: 1, borderColor: '#FFF7D6', boxShadow: '0 2px 4px rgba(0,0,0,0.35)' },
  ready: { borderWidth: 2, backgroundColor: READY_GREEN },
  speaking: { position: 'absolute', left: -4, top: -4, borderWidth: 2.5, borderColor: TALK_GREEN },
});
