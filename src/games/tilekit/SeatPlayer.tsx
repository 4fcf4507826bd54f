/*
 * Draws the seat of another player at a tile table, and the small VIP badge that stands in for the
 * player's own seat. `SeatPlayer` first reduces its props to a few flags, such as disconnected,
 * VIP or laid out in a row, and these then pick the frame, the badges, the name plate and the
 * status line. The whole seat is one button, announced as a way to send a gift. A bot gets a level
 * from `seatLevel`, and neither a VIP frame nor a voice indicator. Positions come ready-made from
 * the layout's frames; only sizes inside the seat are worked out here.
 */
import { StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import type { User } from '../../core/store/records';
import { SeatGiftBadge } from '../../table/gifts/SeatGiftBadge';
import { DisconnectedLabel } from '../../table/match/DisconnectedLabel';
import { SeatVoice } from '../../table/match/SeatVoice';
import { nameThatFits } from '../../table/match/seatNames';
import { TurnRing } from '../../table/match/TurnRing';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { WIDER_THAN_PARENT_STYLES } from '../../ui/canOverflow';
import { FitText } from '../../ui/FitText';
import { IGNORE_LONG_PRESS_PROPS, MultiTouchButton } from '../../ui/MultiTouchButton';
import { useDecorReduced } from '../../ui/reducedMotion';
import { T } from '../../ui/tableTokens';
import { VipBadge, VipFrame } from '../../ui/Vip';
import type { LayoutFrame } from './layout';
import { TURN_SECONDS } from './rules/turn';

/**
 * Returns the level shown at a seat. A bot at level 1 or without a level gets a plausible one, derived from its id so
 * that it never changes.
 */
export function seatLevel(id: string, level: unknown, isBot: boolean): number {
  // A missing level becomes NaN here and null becomes 0. For a person, `|| 1` turns both into 1,
  // and `Math.max` lifts negative levels. For a bot, neither passes the `> 1` test, so the id
  // decides.
  const ownLevel = Number(level);
  if (!isBot) return Math.max(1, ownLevel || 1);
  if (ownLevel > 1) return ownLevel;
  let hash = 0;
  // The modulo in each step keeps the hash below 2^31, so that multiplying by 33 stays within the
  // integers a number can hold exactly. An empty id leaves the hash at 0, which gives level 4.
  for (let i = 0; i < id.length; i += 1) hash = (hash * 33 + id.charCodeAt(i)) % 2 ** 31;
  // The last decimal digit picks a band: 0 to 3 gives levels 4 to 15, 4 to 7 gives 12 to 27, and 8
  // or 9 gives 22 to 45. The id "a" hashes to 97, so its group is 7 and its level 12 + 97 % 16 =
  // 13. Changing any of these numbers changes the levels of existing bots.
  const group = hash % 10;
  if (group < 4) return 4 + (hash % 12);
  return group < 8 ? 12 + (hash % 16) : 22 + (hash % 24);
}

/**
 * Used both to draw the name and to work out how much of it fits, so the two can't drift apart.
 */
const NAME_SIZE = 10.5;
/** Smallest text size, as a share of `NAME_SIZE`. */
const MIN_NAME_SCALE = 0.75;
/**
 * Counted twice when the room for the name is worked out, once for each side of the plate.
 */
const PLATE_PADDING = 3;
/**
 * Part of both the row's style and the width left for the name plate, which would otherwise be too
 * wide in a row.
 */
const ROW_GAP = 8;

interface SeatPlayerProps {
  /**
   * Only the id, name and avatar are sure to be there. Other fields, such as `online`, `level` or
   * `isVip`, may be missing.
   */
  player: { isBot: boolean; user: Pick<User, 'id' | 'name' | 'avatarUrl'> & Partial<User> };
  frame: LayoutFrame;
  /** "row" places the name beside the avatar; anything else, below it. */
  mode?: string;
  /** Diameter of the avatar. */
  avatar: number;
  active: boolean;
  /** Whether to show the player on turn as discarding instead of drawing. */
  hasDrawn: boolean;
  /** End of the turn on the phone's monotonic clock. */
  deadline?: number | null;
  /** Receives the view around the avatar, where gifts land. */
  anchorRef?: (view: View | null) => void;
  /**
   * Without it, the seat is disabled and shows no gift badge, whatever `giftHint` says.
   */
  onPress?: () => void;
  giftHint?: boolean;
  /** Hides the line that says what the player is doing. */
  hidesStatus?: boolean;
}

/** Another player at a tile table. */
export function SeatPlayer(props: SeatPlayerProps) {
  const {
    player,
    frame,
    mode,
    avatar,
    active,
    hasDrawn,
    deadline,
    anchorRef,
    onPress,
    giftHint = true,
    hidesStatus = false,
  } = props;
  const { user, isBot } = player;
  // Only an explicit `false` counts, so a player whose `online` is missing appears connected. A
  // bot never appears disconnected.
  const isDisconnected = !isBot && user.online === false;
  const inRow = mode === 'row';
  const isVip = Boolean(user.isVip) && !isBot;
  // Leaves 3 on each side of the avatar, the same as the VIP frame's `ring`. The turn ring is 10
  // wider than this, so it stands out by 5 all around, which is its `inset`. An avatar of 40 gives
  // a frame of 46 and a turn ring of 56.
  const frameSize = avatar + 6;
  // The hook comes first in the condition so that it runs on every render. Behind `isBot &&
  // active`, the number of hooks would change with the turn, which React doesn't allow.
  const nods = !useDecorReduced() && isBot && active;
  const position = { left: frame.x, top: frame.y, width: frame.w, height: frame.h };
  const status = hasDrawn ? 'atıyor…' : 'çekiyor…';
  // Below the avatar, the name plate may be slightly wider than the seat.
  const plateW = inRow ? frame.w - frameSize - ROW_GAP : frame.w + 10;

  // With the name below the avatar, the status line holds a single space between turns, so the
  // content keeps its height. In a row, the line is there only during the player's turn.
  return (
    <MultiTouchButton
      {...IGNORE_LONG_PRESS_PROPS}
      accessibilityRole="button"
      accessibilityLabel={`${user.name}, ${isDisconnected ? 'bağlantısı koptu, ' : ''}hediye gönder`}
      disabled={!onPress}
      hitSlop={6}
      onPress={onPress}
      style={({ pressed }) => [styles.seat, position, inRow && styles.row, pressed && styles.pressed]}
    >
      <Animated.View style={[{ width: frameSize, height: frameSize }, !inRow && styles.lower, nods && NOD]}>
        <TurnRing active={active} size={avatar + 16} inset={5} duration={TURN_SECONDS * 1000} deadline={deadline} />
        <View ref={anchorRef} collapsable={false} style={[styles.fill, isDisconnected && styles.pale]}>
          {isVip ? (
            <VipFrame size={avatar} ring={3} crownSize={inRow ? 16 : 19} crownLift={inRow ? 0 : 0.3}>
              <Avatar uri={user.avatarUrl} gender={user.gender} size={avatar} />
            </VipFrame>
          ) : (
            <PlainFrame size={frameSize} active={active}>
              <Avatar uri={user.avatarUrl} gender={user.gender} size={avatar} />
            </PlainFrame>
          )}
        </View>
        {isVip && !isDisconnected ? <VipBadge size="xs" style={styles.vipBadge} /> : null}
        {isBot ? null : <SeatVoice playerId={user.id} ringSize={frameSize} badge={inRow ? 15 : 17} />}
        {giftHint && onPress ? (
          <SeatGiftBadge who={user} size={inRow ? 16 : 18} style={[styles.gift, { top: Math.max(-7, -frame.y) }]} />
        ) : null}
        {isDisconnected ? (
          <DisconnectedLabel />
        ) : (
          <View style={[styles.level, active && styles.activeLevel]}>
            <Text allowFontScaling={false} style={styles.levelText}>
              {seatLevel(user.id || user.name, user.level, isBot)}
            </Text>
          </View>
        )}
      </Animated.View>
      <View style={inRow ? styles.beside : styles.below}>
        <View
          style={[
            styles.plate,
            isVip && styles.vipPlate,
            active && styles.activePlate,
            !inRow && [WIDER_THAN_PARENT_STYLES.toBothSides, { maxWidth: plateW }],
          ]}
        >
          <FitText
            allowFontScaling={false}
            minimumFontScale={MIN_NAME_SCALE}
            style={[styles.name, isVip && styles.vipName, active && styles.activeName]}
          >
            {nameThatFits(user.name, plateW - 2 * PLATE_PADDING, NAME_SIZE, MIN_NAME_SCALE)}
          </FitText>
        </View>
        {!hidesStatus && (active || !inRow) ? (
          <Text allowFontScaling={false} numberOfLines={1} style={styles.status}>
            {active ? status : ' '}
          </Text>
        ) : null}
      </View>
    </MultiTouchButton>
  );
}

/**
 * Each list runs from light to dark, and `DIAGONAL` lays it from the upper left corner to the
 * lower right one.
 */
const RING_COLORS = {
  plain: ['#9DB8DD', '#3E5C8A', '#121C33'],
  active: ['#FFE9A8', '#F5B93E', '#A85E12'],
} as const;
const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };

/**
 * The ring is what the smaller ground leaves uncovered. With a size of 46, the ground is 42 wide
 * with a radius of 21, so the ring is 2 wide, and an avatar of 40 leaves 1 more of ground around
 * it. The outer view repeats the radius because its shadow follows its own corners.
 */
const PlainFrame = ({ size, active, children }: { size: number; active: boolean; children: React.ReactNode }) => (
  <View style={[{ borderRadius: size / 2 }, active && styles.glow]}>
    <AppGradient
      {...DIAGONAL}
      colors={RING_COLORS[active ? 'active' : 'plain']}
      style={[styles.ring, { width: size, height: size, borderRadius: size / 2 }]}
    >
      <View style={[styles.ground, { width: size - 4, height: size - 4, borderRadius: size / 2 - 2 }]}>{children}</View>
    </AppGradient>
  </View>
);

/** Gentle pulse for a bot's avatar. Without it, the table could look frozen while the bot thinks. */
const NOD = backAndForthAnimation({ transform: [{ scale: 1 }] }, { transform: [{ scale: 0.97 }] }, 260);

/**
 * Nothing here tells whether the player is a VIP, so whoever renders the badge has to decide that.
 */
interface MySeatVipProps {
  uri?: string | null;
  gender?: string | null;
  frame: LayoutFrame;
}

/** The player's own VIP badge. It has its own place on the table, because their seat isn't drawn. */
export const MySeatVip = ({ uri, gender, frame }: MySeatVipProps) => (
  <View
    accessible
    accessibilityLabel="VIP üyesin"
    style={[styles.myVip, { left: frame.x, top: frame.y, width: frame.w, height: frame.h }]}
  >
    <VipFrame size={22} ring={2} crownSize={13} crownLift={0.3}>
      <Avatar uri={uri} gender={gender} size={22} />
    </VipFrame>
    <VipBadge size="xs" />
  </View>
);

/**
 * Later entries of a style array win. The active styles come after the VIP ones for both the plate
 * and the name, so a VIP on turn gets dark text on gold. Reordering only one of the two arrays
 * would mix the pairs.
 */
const styles = StyleSheet.create({
  seat: { position: 'absolute', alignItems: 'center' },
  row: { flexDirection: 'row', justifyContent: 'center', gap: ROW_GAP },
  pressed: { opacity: 0.75 },
  lower: { marginTop: 5 },
  fill: { ...StyleSheet.absoluteFill },
  pale: { opacity: 0.6 },
  ring: { alignItems: 'center', justifyContent: 'center' },
  ground: { alignItems: 'center', justifyContent: 'center', backgroundColor: T.navyDeep },
  glow: { boxShadow: '0 0 10px rgba(245,185,62,0.75)' },
  vipBadge: { position: 'absolute', left: -3, bottom: -3 },
  // The badge also gets a `top` that lets it stick out above the avatar, but never beyond the top of the screen.
  gift: { position: 'absolute', right: -5 },
  level: {
    position: 'absolute',
    right: -5,
    bottom: -3,
    minWidth: 18,
    height: 15,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 3,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: 'rgba(220,232,255,0.35)',
    backgroundColor: T.navyDeep,
  },
  activeLevel: { borderColor: T.gold },
  levelText: { color: '#FFFFFF', fontSize: 9, lineHeight: 12, fontWeight: '800' },
  beside: { flexShrink: 1, alignItems: 'flex-start', justifyContent: 'center' },
  below: { alignItems: 'center', marginTop: 2 },
  plate: { paddingHorizontal: PLATE_PADDING, borderRadius: 8, backgroundColor: 'rgba(9,18,36,0.62)' },
  vipPlate: { backgroundColor: '#3B2466' },
  activePlate: { backgroundColor: T.gold },
  name: { color: T.text, fontSize: NAME_SIZE, lineHeight: 16, fontWeight: '700' },
  vipName: { color: '#FFE9A8' },
  activeName: { color: T.navyDeep },
  status: { color: T.gold, fontSize: 9.5, lineHeight: 12, fontWeight: '700' },
  myVip: { position: 'absolute', flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 4 },
});
