import { memo, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSeatAnchor } from '../../table/gifts/seatAnchors';
import { TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { bakedAnimation, LOOP_FOREVER_STYLE } from '../../ui/bakedAnimation';
import { useDecorReduced } from '../../ui/reducedMotion';
import { useSeatSpeaking } from '../../voice/tableVoice';
import { LineText } from '../social/LineText';
import { GOLD_FRAME, VOICE_GREEN } from '../social/tones';
import { CizIcon, type CizIconName } from './CizIcon';
import { CIZ_TABLE_COLORS, cizTableStyles, TEAL_GRADIENT } from './look';
import { usePlayerNameAndPicture, wrapFirstName } from './names';
import type { CizViewPlayer } from './rules/view';

/** Height that the table reserves for the strip */
export const STRIP_H = 72;

/** With more players than this, only first names fit. */
const MAX_ROOMY_PLAYERS = 5;

/** Width assumed for the strip until it is measured */
const INITIAL_WIDTH = 312;
const NAME_PADDING = 1.5;

interface CizScoreStripProps {
  players: readonly CizViewPlayer[];
  me: number;
  /** The viewer is in the voice chat, if only to listen. */
  voiceOn: boolean;
  /** The viewer's microphone is open. */
  micOn: boolean;
}

export const CizScoreStrip = memo(function CizScoreStrip({ players, me, voiceOn, micOn }: CizScoreStripProps) {
  const order = useMemo(
    () => [...players].sort((a, b) => Number(a.left) - Number(b.left) || a.rank - b.rank || a.seat - b.seat),
    [players],
  );
  const [width, setWidth] = useState(INITIAL_WIDTH);
  return (
    <View
      accessibilityLabel="Puan durumu"
      onLayout={({ nativeEvent }) => setWidth(Math.round(nativeEvent.layout.width))}
      style={styles.strip}
    >
      {order.map((player) => (
        <StripCell
          key={player.seat}
          {...player}
          me={player.seat === me}
          voiceOn={voiceOn}
          micOn={player.seat === me && micOn}
          crowded={players.length > MAX_ROOMY_PLAYERS}
          // Subtracts the padding of only one side, because most letters are a little narrower than estimated.
          room={width / players.length - NAME_PADDING}
        />
      ))}
    </View>
  );
});

const FRAMES = { drawer: TEAL_GRADIENT, me: GOLD_FRAME, other: ['#F1F5F9', '#CBD5E1'] } as const;
const INKS = { drawer: CIZ_TABLE_COLORS.deep, me: CIZ_TABLE_COLORS.gold, other: CIZ_TABLE_COLORS.navy };

type StripCellProps = CizViewPlayer & { me: boolean; voiceOn: boolean; micOn: boolean; crowded: boolean; room: number };

/**
 * Receives each value of the player as a separate prop. With the player object as a prop, the cell would re-render with
 * every view, because each view contains new player objects.
 */
const StripCell = memo(function StripCell(props: StripCellProps) {
  const { id, score, rank, left, guessed, drawing, gain, me, voiceOn, micOn, crowded, room } = props;
  const face = usePlayerNameAndPicture(props);
  const anchor = useSeatAnchor(id);
  const voice = useSeatSpeaking(id);
  const speaking = voiceOn && voice === 'speaking';
  // The viewer's own `voice` is 'off' whenever they are silent, so their icon also depends on `micOn`.
  const isMuted = voice === 'off' && !micOn;
  const name = me ? 'Sen' : face.name;
  const shownName = crowded ? wrapFirstName(name, room) : name;
  const hasTwoLines = shownName.includes('\n');
  const role = drawing ? 'drawer' : me ? 'me' : 'other';
  // In a crowded strip, there is no space beside the score for the points from this drawing. Show them instead of the
  // rank, because the cells are sorted by rank anyway.
  const gainText = gain > 0 && !left ? `+${gain}` : '';
  const showsGain = crowded && gainText !== '';
  const badgeText = showsGain ? gainText : rank.toString();
  const state = left ? ', ayrıldı' : drawing ? ', çiziyor' : guessed ? ', bildi' : '';
  return (
    <View
      accessible
      accessibilityLabel={`${rank}. ${name}, ${score} puan${state}${speaking ? ', konuşuyor' : ''}`}
      style={[styles.cell, left && styles.left]}
    >
      <View ref={anchor} collapsable={false} style={styles.face}>
        {speaking ? <Speaking /> : null}
        <AppGradient colors={FRAMES[role]} style={[cizTableStyles.centred, styles.frame]}>
          <Avatar uri={face.uri} gender={face.gender} size={36} />
        </AppGradient>
        {voiceOn && !left ? (
          <Badge
            name={isMuted ? 'micOff' : 'mic'}
            place={styles.topLeft}
            background={speaking ? VOICE_GREEN : isMuted ? '#CBD5E1' : CIZ_TABLE_COLORS.white}
            ink={CIZ_TABLE_COLORS.navy}
          />
        ) : null}
        {drawing ? <Badge name="pencil" place={styles.topRight} background={CIZ_TABLE_COLORS.teal} /> : null}
        {guessed && !drawing ? (
          <Badge name="check" place={styles.topRight} background={CIZ_TABLE_COLORS.green} />
        ) : null}
        <View style={[styles.rank, showsGain && styles.won]}>
          <TableText
            size={9}
            style={[cizTableStyles.digits, { color: showsGain ? CIZ_TABLE_COLORS.white : CIZ_TABLE_COLORS.navy }]}
          >
            {badgeText}
          </TableText>
        </View>
      </View>
      <View style={[cizTableStyles.centred, styles.name, hasTwoLines && styles.highName]}>
        {hasTwoLines ? (
          <TableText size={8.5} numberOfLines={2} style={[styles.twoLines, { color: INKS[role] }]}>
            {shownName}
          </TableText>
        ) : (
          <LineText size={10} adjustsFontSizeToFit minimumFontScale={0.8} style={{ color: INKS[role] }}>
            {shownName}
          </LineText>
        )}
      </View>
      <View style={[cizTableStyles.row, styles.score]}>
        <LineText
          size={10.5}
          style={[cizTableStyles.digits, { color: left ? CIZ_TABLE_COLORS.grey : CIZ_TABLE_COLORS.navy }]}
        >
          {left ? 'ayrıldı' : `${score}`}
        </LineText>
        {gainText && !crowded ? (
          <TableText size={9} style={{ color: CIZ_TABLE_COLORS.green }}>
            {gainText}
          </TableText>
        ) : null}
      </View>
    </View>
  );
});

interface BadgeProps {
  name: CizIconName;
  place: object;
  background: string;
  ink?: string;
}

const Badge = ({ name, place, background, ink = CIZ_TABLE_COLORS.white }: BadgeProps) => (
  <View style={[cizTableStyles.centred, styles.badge, place, { backgroundColor: background }]}>
    <CizIcon name={name} size={10} color={ink} strokeWidth={3} />
  </View>
);

const WAVE = [
  bakedAnimation(1300, (p) => ({ opacity: 0.6 * (1 - p), transform: [{ scale: 1 + 0.35 * p }] }), 1),
  LOOP_FOREVER_STYLE,
];

function Speaking() {
  const reduced = useDecorReduced();
  return (
    <>
      {reduced ? null : <Animated.View style={[styles.around, styles.wave, WAVE]} />}
      <View style={[styles.around, styles.speaking]} />
    </>
  );
}

const styles = StyleSheet.create({
  strip: { height: STRIP_H, flexDirection: 'row' },
  cell: { flex: 1, alignItems: 'center' },
  left: { opacity: 0.42 },
  face: { width: 40, height: 40 },
  frame: { width: 40, height: 40, borderRadius: 20 },
  badge: {
    position: 'absolute',
    top: -3,
    width: 16,
    height: 16,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: CIZ_TABLE_COLORS.white,
  },
  topLeft: { left: -2 },
  topRight: { right: -2 },
  rank: {
    position: 'absolute',
    bottom: -4,
    alignSelf: 'center',
    minWidth: 16,
    alignItems: 'center',
    paddingHorizontal: 4,
    borderRadius: 7,
    borderWidth: 1,
    borderColor: CIZ_TABLE_COLORS.line,
    backgroundColor: CIZ_TABLE_COLORS.white,
  },
  won: { borderColor: CIZ_TABLE_COLORS.white, backgroundColor: CIZ_TABLE_COLORS.green },
  name: { width: '100%', height: 14, marginTop: 4, paddingHorizontal: NAME_PADDING },
  // A name with two lines needs more height. It overlaps the top of the score's line, which is empty.
  highName: { height: 18, marginTop: 3, marginBottom: -3 },
  twoLines: { lineHeight: 9, textAlign: 'center' },
  score: { gap: 2 },
  around: {
    position: 'absolute',
    left: -3,
    top: -3,
    width: 46,
    height: 46,
    borderRadius: 23,
    borderColor: VOICE_GREEN,
  },
  speaking: { borderWidth: 2.5 },
  wave: { borderWidth: 2 },
});
