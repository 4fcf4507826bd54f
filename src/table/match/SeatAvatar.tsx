/*
 * Draws one player's seat: the avatar with its turn ring, voice mark and badge, and the name below
 * it. The outer component takes `progress` out of the props and hands it down through a context.
 * The memoized seat therefore gets equal props while the time runs, and just the ring, which reads
 * the context, renders again. Name, picture and gender come from the session's roster, with the
 * props as a fallback for name and picture.
 */
import { createContext, memo, useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { ownPropertyOf } from '../../core/lookup';
import { useGameSession } from '../../core/service/gameSession';
import { Avatar } from '../../ui/Avatar';
import { WIDER_THAN_PARENT_STYLES } from '../../ui/canOverflow';
import { clamp01 } from '../../ui/easing';
import { FitText } from '../../ui/FitText';
import { colors } from '../../ui/theme';
import { useSeatAnchor } from '../gifts/seatAnchors';
import { DisconnectedLabel } from './DisconnectedLabel';
import { SeatVoice } from './SeatVoice';
import { firstName, SEAT_NAME_MAX } from './seatNames';

interface SeatAvatarProps {
  id: string;
  /** `name` and `avatarUrl` are for a player whom the app doesn't know. */
  name?: string;
  avatarUrl?: string | null;
  size?: number;
  /** Whether it is this player's turn. */
  active?: boolean;
  /** The share of the turn that is left. Without it, the ring is full. */
  progress?: number;
  connected?: boolean;
  /** Whether the player is out of the game. */
  dim?: boolean;
  /**
   * The number 0 is shown. Only undefined and an empty string hide the badge.
   */
  badge?: string | number;
  badgeColor?: string;
  /** The badge's meaning, for a screen reader. */
  spokenText?: string;
  label?: string;
  dark?: boolean;
  /**
   * Shows "Sen" instead of the player's name.
   */
  isMe?: boolean;
}

/** Seat avatars on phones are no larger than this. Around a larger one, such as on a tablet, the text grows too. */
const MAX_SIZE_ON_PHONES = 60;

/**
 * Undefined is a meaningful value here: the turn has no time limit to show, so the ring stays
 * full.
 */
const Progress = createContext<number | undefined>(undefined);

/** A player at the table of a game that runs only on the service. As time passes, only the ring re-renders. */
export const SeatAvatar = ({ progress, ...seat }: SeatAvatarProps) => (
  <Progress value={progress}>
    <Seat {...seat} />
  </Progress>
);

/**
 * The props are all strings, numbers, booleans or null, so the shallow comparison of `memo` is
 * enough. An object or an inline function among them would make the seat re-render with every
 * tick.
 */
const Seat = memo(function Seat(props: Omit<SeatAvatarProps, 'progress'>) {
  const { id, size = 52, active = false, connected = true, dim = false } = props;
  const { badge, badgeColor = colors.primary, spokenText, label, dark = true, isMe = false } = props;
  const rosterEntry = useGameSession((state) => ownPropertyOf(state.roster, id));
  const anchor = useSeatAnchor(id);

  // `||` instead of `??`, so that an empty name in the roster also falls back to the prop.
  const name = isMe ? 'Sen' : rosterEntry?.name || props.name || '';
  // Leaves 5 points on each side of the avatar for the ring: a size of 52 gives a box of 62.
  const boxSize = size + 10;
  const ink = { color: dark ? '#FFFFFF' : colors.primaryDark };
  // Conditions that don't apply leave false, undefined or an empty string, which the filter drops.
  // A disconnected Ali on turn is read as "Ali, sırası, bağlantısı koptu".
  const accessibilityLabel = [name, active && 'sırası', spokenText, !connected && 'bağlantısı koptu']
    .filter(Boolean)
    .join(', ');
  // Only the visible name is shortened. The screen reader gets the full one.
  const shownName = name.length > SEAT_NAME_MAX ? firstName(name) : name;
  // Never below 1, so small avatars keep readable text. A size of 90 gives 1.5: the badge is 33
  // points high and the name's font size is 18.
  const growth = Math.max(1, size / MAX_SIZE_ON_PHONES);
  const scaledText = (fontSize: number, lineHeight: number) => ({
    fontSize: growth * fontSize,
    lineHeight: growth * lineHeight,
  });
  // `dim` takes precedence over a lost connection: such a seat has an opacity of 0.42 and no label
  // about the connection.
  return (
    <View
      accessible
      accessibilityLabel={accessibilityLabel}
      style={[styles.seat, { opacity: dim ? 0.42 : connected ? 1 : 0.6 }]}
    >
      <View style={[styles.box, { width: boxSize, height: boxSize }]}>
        {active ? <SeatRing box={boxSize} /> : null}
        <View ref={anchor} collapsable={false} style={{ width: size, height: size }}>
          <Avatar uri={rosterEntry?.avatarUrl || props.avatarUrl} gender={rosterEntry?.gender} size={size} />
          <SeatVoice playerId={id} ringSize={size} badge={Math.round(0.36 * size)} />
        </View>
        {badge === undefined || badge === '' ? null : (
          <View
            style={[
              styles.badge,
              { minWidth: 22 * growth, height: 22 * growth, borderRadius: 11 * growth, backgroundColor: badgeColor },
            ]}
          >
            <Text allowFontScaling={false} style={[styles.badgeText, scaledText(11, 14)]}>
              {badge}
            </Text>
          </View>
        )}
        {connected || dim ? null : <DisconnectedLabel />}
      </View>
      <View style={[styles.plate, { height: 16 * growth, maxWidth: Math.max(70, size + 34) }]}>
        <FitText allowFontScaling={false} minimumFontScale={0.7} style={[styles.name, scaledText(12, 16), ink]}>
          {shownName}
        </FitText>
      </View>
      {label ? (
        <Text allowFontScaling={false} numberOfLines={1} style={[styles.label, scaledText(11, 14), ink]}>
          {label}
        </Text>
      ) : null}
    </View>
  );
});

const RING_WIDTH = 4;

function SeatRing({ box }: { box: number }) {
  const progress = useContext(Progress);
  // The stroke is centred on the radius. In a box of 62, the radius of 28.5 makes the ring reach
  // from 26.5 to 30.5, between the avatar's edge at 26 and the box's edge at 31.
  const r = box / 2 - 2.5;
  const circumference = 2 * Math.PI * r;
  const left = progress === undefined ? 1 : clamp01(progress);
  // Compares the unclamped value, and a ring without a time limit doesn't turn red.
  const isLate = progress !== undefined && progress < 0.3;
  const circle = { cx: box / 2, cy: box / 2, r, strokeWidth: RING_WIDTH, fill: 'none' };
  // The dash is as long as the whole circle, and the offset hides the part that has passed: with
  // 0.25 left, three quarters are hidden. With nothing left, the arc is omitted, since its round
  // cap could still show as a dot.
  return (
    <Svg width={box} height={box} style={styles.ring}>
      <Circle {...circle} stroke="rgba(255,255,255,0.18)" />
      {left > 0 ? (
        <Circle
          {...circle}
          stroke={isLate ? '#EF4444' : '#F5B93E'}
          strokeLinecap="round"
          strokeDasharray={[circumference, circumference]}
          strokeDashoffset={circumference * (1 - left)}
        />
      ) : null}
    </Svg>
  );
}

const styles = StyleSheet.create({
  seat: { alignItems: 'center' },
  box: { alignItems: 'center', justifyContent: 'center' },
  // SVG arcs start at three o'clock, but the turn starts at twelve.
  ring: { position: 'absolute', top: 0, left: 0, transform: [{ rotate: '-90deg' }], pointerEvents: 'none' },
  badge: {
    position: 'absolute',
    top: -2,
    right: -2,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderWidth: 2,
    borderColor: '#FFFFFF',
  },
  badgeText: { color: '#FFFFFF', fontWeight: '800' },
  plate: { ...WIDER_THAN_PARENT_STYLES.toBothSides, marginTop: 1, justifyContent: 'center' },
  name: { fontWeight: '700', textAlign: 'center' },
  label: { fontWeight: '600', opacity: 0.75 },
});
