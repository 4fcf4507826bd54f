import { memo, type ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { ownPropertyOf } from '../../core/lookup';
import { useGameSession } from '../../core/service/gameSession';
import { useSeatAnchor } from '../../table/gifts/seatAnchors';
import { nameThatFits, nameWidthInEms } from '../../table/match/seatNames';
import { MIN_FONT_SIZE, TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { toggleButtonProps } from '../../ui/aria';
import { animationDelayStyle, bakedAnimation, LOOP_FOREVER_STYLE } from '../../ui/bakedAnimation';
import { Spin, WaveBars } from '../../ui/loops';
import { IGNORE_LONG_PRESS_PROPS, MultiTouchButton } from '../../ui/MultiTouchButton';
import { useDecorReduced } from '../../ui/reducedMotion';
import { useTableVoice } from '../../voice/tableSession';
import { useSeatSpeaking } from '../../voice/tableVoice';
import { CheckIcon, MicIcon, TombIcon, VoteIcon } from './icons';
import { LineText } from './LineText';
import { CAPTION_H, SEAT_LABEL_LAYOUT, TIGHT_SEAT_LABEL_LAYOUT } from './ringLayout';
import { GOLD_FRAME, type SocialTone, VOICE_GREEN } from './tones';

/** What a game shows about one seat */
export interface SocialSeatData {
  seat: number;
  id: string;
  name: string;
  /** The picture from the match, used if the app has none for this player */
  avatarUrl?: string | null;
  me?: boolean;
  /** Whether the player is out of the game */
  dead?: boolean;
  tomb?: boolean;
  votes?: number;
  /** Whether this phone's player has chosen the seat */
  myPick?: boolean;
  /** Whether a tap on the seat does something now */
  selectable?: boolean;
  /** Whether the player leads the vote, alone or with others */
  lead?: boolean;
  /** Whether the player is being asked */
  target?: boolean;
  sub?: string | null;
  subColor?: string;
  /** Shown while the player speaks: a verb in the third person, such as "soruyor" */
  speakText?: string;
  mark?: ReactNode;
  aria?: string;
}

interface SocialSeatProps {
  data: SocialSeatData;
  tone: SocialTone;
  avatar: number;
  width: number;
  /** Maximum width of the name, which may be wider than the seat */
  nameW: number;
  /** How much further the name can extend to the right than to the left */
  nameOver: number;
  scale?: number;
  /** Whether the texts of all seats move up to the pictures, because there is little space */
  tight?: boolean;
  /**
   * Whether the line below the name moves onto the bottom of the picture, because the next seat or the content in the
   * middle needs its place
   */
  covered?: boolean;
  /**
   * How far the longest caption moves to the left, so that it stays on the table. Shorter ones move less. Negative: to
   * the right.
   */
  over?: number;
  onPress?: (seat: number) => void;
}

/** Free space above the picture. The seat's badges extend into it. */
export const SEAT_BADGE_SPACE = 14;

/** Width that the voice badge and the vote badge at the top of a picture need side by side */
const BADGES_WIDTH = 47;

/** How much wider than its seat a caption may be. For the player's own caption, it is twice as much. */
export const EXTRA_CAPTION_WIDTH = 20;

const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };
const disc = (size: number): ViewStyle => ({ width: size, height: size, borderRadius: size / 2 });
/** Returns the style of a circle centred on the picture. */
const centredCircle = (avatar: number, size: number): ViewStyle => ({
  position: 'absolute',
  left: (avatar - size) / 2,
  top: (avatar - size) / 2,
  ...disc(size),
});

/**
 * Compares the values of two sets of props. Every response from the service creates new objects, but a seat should
 * re-render only when one of its values changes.
 */
function isSeatAlike(before: SocialSeatProps, now: SocialSeatProps) {
  const isSame = <Fields extends object>(one: Fields, other: Fields) =>
    (Object.keys({ ...one, ...other }) as (keyof Fields)[]).every((key) => one[key] === other[key]);
  return isSame(before.data, now.data) && isSame({ ...before, data: null }, { ...now, data: null });
}

export const SocialSeat = memo(function SocialSeat(props: SocialSeatProps) {
  const { data, tone, width, nameW, nameOver, scale = 1, tight = false, covered = false, over = 0, onPress } = props;
  const { seat, id, me = false, dead = false } = data;
  const rosterEntry = useGameSession((session) => ownPropertyOf(session.roster, id));
  const speaking = useSeatSpeaking(id) === 'speaking' && !dead;
  const name = me ? 'Sen' : data.name;
  const column = { width, paddingTop: SEAT_BADGE_SPACE * scale };
  const label = tight ? TIGHT_SEAT_LABEL_LAYOUT : SEAT_LABEL_LAYOUT;
  // The player's own caption may be wider than the others, because its text can be longer ("konuşuyorsun"). No
  // neighbour is in the way: everybody else sits further up.
  const extra = EXTRA_CAPTION_WIDTH * (me ? 2 : 1) * scale;
  const captionPosition: ViewStyle = covered
    ? { position: 'absolute', left: -extra / 2 - over, top: props.avatar - (CAPTION_H - 2) * scale }
    : { left: -over, marginTop: label.captionTop * scale };
  const hasCaption = speaking || Boolean(data.sub);

  const content = (
    <>
      <Face
        {...props}
        scale={scale}
        speaking={speaking}
        uri={rosterEntry?.avatarUrl || data.avatarUrl}
        gender={rosterEntry?.gender}
      />
      <View style={[styles.plate, { width: nameW, left: nameOver / 2 }]}>
        {/* Keeps a short name centred below its picture, even if the plate extends further to one side. Only a long
            name uses this space. */}
        <View style={[styles.spare, { flexBasis: Math.max(0, -nameOver) }]} />
        <NamePill {...{ tone, scale, me, dead, name, tight, label }} maxWidth={nameW} />
        <View style={[styles.spare, { flexBasis: Math.max(0, nameOver) }]} />
      </View>
      <View style={[styles.caption, { width: width + extra, height: CAPTION_H * scale }, captionPosition]}>
        {/* Keeps a short caption centred on its seat. Only a long one uses this space. */}
        <View style={[styles.spare, { flexBasis: Math.max(0, 2 * over) }]} />
        {hasCaption ? (
          <View
            style={[
              styles.caption,
              styles.told,
              // On a phone, "100%" would limit the caption to the width of the seat, but it may be wider.
              { gap: 3 * scale, maxWidth: width + extra },
              covered && { paddingHorizontal: 2.5 * scale, borderRadius: 6 * scale, backgroundColor: tone.avatarBg },
            ]}
          >
            {speaking ? <WaveBars color={tone.dark ? VOICE_GREEN : '#22C55E'} count={4} height={10 * scale} /> : null}
            <LineText
              size={9.5 * scale}
              style={[styles.sub, { color: speaking ? tone.speakText : (data.subColor ?? tone.barSub) }]}
            >
              {speaking ? `${data.speakText ?? 'konuşuyor'}${me ? 'sun' : ''}` : data.sub}
            </LineText>
          </View>
        ) : null}
        <View style={[styles.spare, { flexBasis: Math.max(0, -2 * over) }]} />
      </View>
    </>
  );
  const spokenName = data.aria ?? name;
  const votes = data.votes && !dead ? `${data.votes} oy` : '';
  const sub = data.sub && !spokenName.endsWith(data.sub) ? data.sub : '';
  const accessibilityLabel = [spokenName, votes, sub].filter(Boolean).join(', ');
  return (
    <View style={[styles.through, column, dead && styles.dead]}>
      {onPress && data.selectable ? (
        <MultiTouchButton
          {...IGNORE_LONG_PRESS_PROPS}
          accessibilityRole="button"
          accessibilityLabel={accessibilityLabel}
          {...toggleButtonProps(data.myPick ?? false)}
          onPress={() => onPress(seat)}
          style={({ pressed }) => [styles.seat, pressed && styles.pressed]}
        >
          {content}
        </MultiTouchButton>
      ) : (
        <View accessible accessibilityLabel={accessibilityLabel} style={styles.seat}>
          {content}
        </View>
      )}
    </View>
  );
}, isSeatAlike);

interface FaceProps extends SocialSeatProps {
  scale: number;
  speaking: boolean;
  uri?: string | null;
  gender?: string | null;
}

function Face({ data, tone, avatar, scale, tight, speaking, uri, gender }: FaceProps) {
  const { id, me = false, dead = false, votes = 0, myPick = false, selectable = false, lead = false } = data;
  const anchor = useSeatAnchor(id);
  const isLeading = lead && !dead;
  // If space is tight, the badges extend past the picture only as far as they need to fit side by side. Any further,
  // and they could cover the texts of the next seat.
  const tightOverhang = tight ? Math.max(0, (BADGES_WIDTH * scale - avatar) / 2) : undefined;
  const glow = isLeading ? tone.lead : speaking ? 'rgba(61,220,132,0.55)' : tone.seatShadow;
  return (
    <View ref={anchor} collapsable={false} style={disc(avatar)}>
      {speaking ? <SpeakingRings size={avatar + 8 * scale} avatar={avatar} /> : null}
      {selectable && !myPick ? (
        <SelectRing size={avatar + (tight ? 9 : 16) * scale} avatar={avatar} color={tone.select} />
      ) : null}
      {data.target ? (
        <View
          style={[
            centredCircle(avatar, avatar + 10 * scale),
            styles.target,
            { borderColor: tone.target, boxShadow: `0 0 8px ${tone.target}80` },
          ]}
        />
      ) : null}
      <View style={[disc(avatar), { boxShadow: `0 2px ${isLeading || speaking ? 12 : 6}px ${glow}` }]}>
        <AppGradient
          colors={me ? GOLD_FRAME : dead ? tone.frameDead : tone.frame}
          {...DIAGONAL}
          style={[styles.centred, disc(avatar), isLeading && { borderWidth: 2, borderColor: tone.lead }]}
        >
          <View style={[styles.centred, disc(avatar - 5 * scale), { backgroundColor: tone.avatarBg }]}>
            <Avatar uri={uri} gender={gender} size={avatar - 7 * scale} />
            {dead ? <View style={[styles.shade, disc(avatar - 5 * scale)]} /> : null}
          </View>
        </AppGradient>
      </View>
      {dead ? null : (
        <VoiceBadge
          id={id}
          me={me}
          speaking={speaking}
          tone={tone}
          scale={scale}
          overhang={tightOverhang ?? 6 * scale}
        />
      )}
      {votes > 0 && !dead ? (
        <View style={{ position: 'absolute', right: -(tightOverhang ?? 9 * scale), top: -5 * scale }}>
          <VoteBadge votes={votes} tone={tone} scale={scale} />
        </View>
      ) : null}
      <CornerBadge tomb={data.tomb} myPick={myPick} tone={tone} scale={scale} />
      {data.mark ? (
        <View style={{ position: 'absolute', left: -5 * scale, bottom: -3 * scale }}>{data.mark}</View>
      ) : null}
    </View>
  );
}

interface VoiceBadgeProps {
  id: string;
  me: boolean;
  speaking: boolean;
  tone: SocialTone;
  scale: number;
  /** How far the badge extends past the picture's edge */
  overhang: number;
}

/**
 * While the player is in the voice chat, marks the others who are in it. If the player is there to talk and not only to
 * listen, their own picture shows whether the microphone is on.
 */
function VoiceBadge({ id, me, speaking, tone, scale, overhang }: VoiceBadgeProps) {
  const isInVoiceChat = useSeatSpeaking(id) !== 'off';
  const hasMic = useTableVoice(({ status, mode }) => status === 'on' && mode === 'talk');
  const micOn = useTableVoice((voice) => voice.micOn);
  if (me ? !hasMic : !isInVoiceChat) return null;
  const isMicOn = !me || micOn;
  const badgeColors = speaking
    ? { backgroundColor: VOICE_GREEN, borderColor: VOICE_GREEN }
    : { backgroundColor: tone.micBadgeBg, borderColor: tone.micBadgeBorder };
  const ink = speaking ? '#121C33' : isMicOn ? tone.micBadgeIcon : tone.sub;
  return (
    <View style={[styles.badge, disc(20 * scale), { left: -overhang, top: -4 * scale }, badgeColors]}>
      <MicIcon size={13 * scale} strokeWidth={2.6} color={ink} off={!isMicOn} />
    </View>
  );
}

interface CornerBadgeProps {
  tomb?: boolean;
  myPick: boolean;
  tone: SocialTone;
  scale: number;
}

function CornerBadge({ tomb, myPick, tone, scale }: CornerBadgeProps) {
  if (!tomb && !myPick) return null;
  const badgeStyle = [styles.badge, styles.corner, disc(22 * scale), { right: -4 * scale, bottom: -2 * scale }];
  if (tomb) {
    return (
      <View style={[badgeStyle, styles.tomb]}>
        <TombIcon size={13 * scale} />
      </View>
    );
  }
  return (
    <AppGradient
      colors={['#FFE08A', '#F5C542']}
      {...DIAGONAL}
      style={[badgeStyle, { borderColor: tone.dark ? '#2B1A00' : '#FFFFFF' }]}
    >
      <CheckIcon size={13 * scale} />
    </AppGradient>
  );
}

export function VoteBadge({ votes, tone, scale = 1 }: { votes: number; tone: SocialTone; scale?: number }) {
  const pill = {
    minWidth: 20 * scale,
    height: 20 * scale,
    borderRadius: 10 * scale,
    paddingHorizontal: 5 * scale,
    gap: 2 * scale,
    borderColor: tone.voteBadgeBorder,
  };
  return (
    <AppGradient colors={tone.voteBadge} style={[styles.votes, pill]}>
      <VoteIcon size={9 * scale} strokeWidth={3} check={false} />
      <TableText size={10.5 * scale} style={styles.heavy}>
        {votes}
      </TableText>
    </AppGradient>
  );
}

interface NamePillProps {
  tone: SocialTone;
  scale: number;
  me: boolean;
  dead: boolean;
  name: string;
  tight: boolean;
  label: typeof SEAT_LABEL_LAYOUT;
  maxWidth: number;
}

function NamePill({ tone, scale, me, dead, name, tight, label, maxWidth }: NamePillProps) {
  const size = 11 * scale;
  const minFontScale = Math.min(1, Math.max(0.8, MIN_FONT_SIZE / size));
  const usualPadding = (tight ? 3 : 7) * scale;
  const shownName = nameThatFits(name, maxWidth - 2 * usualPadding, size, minFontScale);
  // If the name doesn't fit even at the smallest font size, reduce the padding before the name is cut off.
  const padding = minFontScale * nameWidthInEms(shownName) * size > maxWidth - 2 * usualPadding ? scale : usualPadding;
  const pill = {
    maxWidth: maxWidth,
    height: label.nameH * scale,
    marginTop: label.nameTop * scale,
    borderRadius: 9 * scale,
    paddingHorizontal: padding,
    backgroundColor: me ? tone.meNamePill : tone.namePill,
    borderColor: me ? tone.meNamePillBorder : tone.namePillBorder,
  };
  const ink = me ? tone.meNameText : dead ? tone.deadName : tone.nameText;
  return (
    <View style={[styles.name, pill]}>
      <LineText
        size={size}
        adjustsFontSizeToFit
        minimumFontScale={minFontScale}
        style={[styles.heavy, styles.whole, { color: ink }, dead && styles.struck]}
      >
        {shownName}
      </LineText>
    </View>
  );
}

interface RingProps {
  size: number;
  avatar: number;
}

const RIPPLE_MS = 1400;
const RIPPLE = [
  bakedAnimation(RIPPLE_MS, (p) => ({ opacity: 0.6 * (1 - p), transform: [{ scale: 1 + 0.36 * p }] }), 1),
  LOOP_FOREVER_STYLE,
];

/** A ring around the picture of a player who is speaking, with ripples unless decoration is off */
function SpeakingRings({ size, avatar }: RingProps) {
  const reduced = useDecorReduced();
  const ringStyle = centredCircle(avatar, size);
  return (
    <>
      <View style={[ringStyle, styles.speaking]} />
      {reduced ? null : (
        <>
          <Animated.View style={[ringStyle, styles.ripple, RIPPLE]} />
          <Animated.View style={[ringStyle, styles.ripple, RIPPLE, animationDelayStyle(-RIPPLE_MS / 2)]} />
        </>
      )}
    </>
  );
}

const SelectRing = ({ size, avatar, color }: RingProps & { color: string }) => (
  <Spin duration={9000} style={centredCircle(avatar, size)}>
    <Svg width={size} height={size}>
      <Circle
        cx={size / 2}
        cy={size / 2}
        r={size / 2 - 1.5}
        fill="none"
        stroke={color}
        strokeWidth={2}
        strokeDasharray={[5, 5]}
      />
    </Svg>
  </Spin>
);

const styles = StyleSheet.create({
  through: { pointerEvents: 'box-none' },
  dead: { opacity: 0.72 },
  seat: { alignItems: 'center' },
  pressed: { opacity: 0.75 },
  centred: { alignItems: 'center', justifyContent: 'center' },
  shade: { position: 'absolute', backgroundColor: 'rgba(10,17,36,0.5)' },
  target: { borderWidth: 2.5 },
  badge: { position: 'absolute', alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  corner: { borderWidth: 1.5 },
  tomb: { backgroundColor: '#334155', borderColor: '#0A1124' },
  votes: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    boxShadow: '0 2px 6px rgba(159,18,57,0.55)',
  },
  heavy: { fontWeight: '900' },
  plate: { flexDirection: 'row', pointerEvents: 'none' },
  name: { alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  // If the text shrank to the height of the plate, a browser would cut off the cedillas of ç and ş.
  whole: { flexShrink: 0 },
  struck: { textDecorationLine: 'line-through' },
  // A caption may overlap a neighbour, who must stay tappable there.
  caption: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  spare: { flexGrow: 1, flexShrink: 1 },
  told: { flexShrink: 0 },
  sub: { fontWeight: '800' },
  speaking: { borderWidth: 2.5, borderColor: VOICE_GREEN, boxShadow: '0 0 8px rgba(34,197,94,0.45)' },
  ripple: { borderWidth: 2, borderColor: VOICE_GREEN },
});
