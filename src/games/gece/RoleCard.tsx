/*
 * Draws the role card with its two sides: a face with badge, name and task, and a striped back
 * that names no role. `GeceRoleCard` gives both sides the same size and puts them into a flip card
 * inside one button. It keeps no state, since the caller owns `hidden` and changes it in
 * `onToggle`.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { FlipCard } from '../social/FlipCard';
import { EyeIcon, MoonIcon } from '../social/icons';
import { RoleBadge } from './RoleArt';
import { GECE_ROLE_NAMES, type GeceRole } from './rules/roles';
import { ROLE_CARD, ROLE_SHORT } from './viewTexts';

/**
 * Size at scale 1. The landscape table also uses it to fit and centre the card, before the card
 * itself is drawn.
 */
export const ROLE_CARD_W = 106;
export const ROLE_CARD_H = 152;
const SLANT = { start: { x: 0.2, y: 0 }, end: { x: 0.8, y: 1 } };

interface RoleFaceProps {
  role: GeceRole;
  width: number;
  height: number;
  scale: number;
  dead?: boolean;
  /** Whether the edge of the screen may cut off the lower part of the card */
  isPartlyHidden?: boolean;
}

/**
 * Two scales meet here: the contents follow `height`, and the corner radius follows `scale`. At a
 * height of 152 times `scale` they are equal. A dead player's card shows 'Elendin' in place of the
 * task.
 */
export function RoleFace({ role, width, height, scale, dead = false, isPartlyHidden = false }: RoleFaceProps) {
  const { bg, border, soft, glow } = ROLE_CARD[role];
  // The contents scale with the height of the card.
  const s = height / ROLE_CARD_H;
  const card = {
    width,
    height,
    gap: 5 * s,
    paddingHorizontal: 6 * s,
    borderRadius: 16 * scale,
    borderColor: border,
    boxShadow: `0 8px 20px ${glow}`,
  };
  // A card that may be cut off starts its contents at the top with tighter gaps, instead of
  // centring them, so what falls below the edge is the end of the card and not the role.
  return (
    <AppGradient
      colors={bg}
      locations={[0, 0.62, 1]}
      {...SLANT}
      style={[styles.card, card, isPartlyHidden && { justifyContent: 'flex-start', paddingTop: 7 * s, gap: 3 * s }]}
    >
      <View style={[styles.row, { gap: 4 * s }]}>
        <TableText size={8.5 * s} style={[styles.kicker, { color: soft }]}>
          ROLÜN
        </TableText>
        <EyeIcon off size={11 * s} color={soft} />
      </View>
      <View style={{ borderRadius: 30 * s, boxShadow: `0 0 0 ${4 * s}px ${glow}` }}>
        <RoleBadge role={role} size={44 * s} />
      </View>
      <TableText size={17 * s} style={styles.heavy}>
        {GECE_ROLE_NAMES[role]}
      </TableText>
      <TableText size={10 * s} numberOfLines={2} style={[styles.task, { color: soft }]}>
        {dead ? 'Elendin' : ROLE_SHORT[role]}
      </TableText>
    </AppGradient>
  );
}

interface HiddenBackProps {
  width: number;
  height: number;
  radius: number;
  label: string;
  scale: number;
}

export function HiddenBack({ width, height, radius, label, scale }: HiddenBackProps) {
  // The limit separates tall cards from low ones. A role card is 152 times the scale and so counts
  // as tall; a low one gets a much smaller moon but a slightly larger label.
  const isTall = height > 90 * scale;
  const gap = 17 * scale;
  // Each stripe starts at the top edge and runs down to the left by the full height, so the starts
  // must go on past the right edge to fill the lower right corner. At 106 by 152 and scale 1, 258
  // / 17 rounds up to 16 stripes; the last starts at 255 and ends at 103 on the bottom edge.
  const stripes = Array.from(
    { length: Math.ceil((width + height) / gap) },
    (_, i) => `M${i * gap} 0l${-height} ${height}`,
  );
  return (
    <View style={[styles.card, styles.back, { width, height, borderRadius: radius, gap: (isTall ? 6 : 5) * scale }]}>
      <Svg width={width} height={height} style={StyleSheet.absoluteFill}>
        <Path d={stripes.join('')} stroke="#FDA4AF" strokeOpacity={0.07} strokeWidth={6 * scale} />
      </Svg>
      <View
        style={[
          styles.frame,
          { top: 5 * scale, bottom: 5 * scale, left: 5 * scale, right: 5 * scale, borderRadius: radius - 5 * scale },
        ]}
      />
      <MoonIcon size={(isTall ? 34 : 16) * scale} />
      <TableText size={(isTall ? 10 : 11) * scale} style={styles.kicker}>
        {label}
      </TableText>
    </View>
  );
}

interface GeceRoleCardProps {
  role: GeceRole;
  hidden: boolean;
  onToggle: () => void;
  scale: number;
  dead: boolean;
  isPartlyHidden: boolean;
}

/** The player's own card. A tap turns it over, to hide the role from others who look at the phone. */
export function GeceRoleCard({ role, hidden, onToggle, scale, dead, isPartlyHidden }: GeceRoleCardProps) {
  const size = { width: ROLE_CARD_W * scale, height: ROLE_CARD_H * scale };
  // While the card is hidden, the spoken label leaves the role out, so a screen reader does not
  // say it aloud. The tilt is on the button, so both sides and the touch area turn together.
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={hidden ? 'Rolünü göster' : `Rolün: ${GECE_ROLE_NAMES[role]}. Gizlemek için dokun`}
      onPress={onToggle}
      style={({ pressed }) => [size, styles.tilted, pressed && styles.pressed]}
    >
      <FlipCard
        {...size}
        shown={!hidden}
        front={<RoleFace {...size} role={role} scale={scale} dead={dead} isPartlyHidden={isPartlyHidden} />}
        back={<HiddenBack {...size} radius={16 * scale} label="ROLÜ GÖSTER" scale={scale} />}
      />
    </MultiTouchButton>
  );
}

/**
 * `back` clips its contents, so the stripes end at the rounded corners. `tilted` turns around the
 * lower left corner, which therefore stays where the layout placed it.
 */
const styles = StyleSheet.create({
  card: { alignItems: 'center', justifyContent: 'center', borderWidth: 1.5 },
  row: { flexDirection: 'row', alignItems: 'center' },
  kicker: { fontWeight: '900', letterSpacing: 1.2 },
  heavy: { fontWeight: '900' },
  task: { fontWeight: '700', textAlign: 'center' },
  back: { overflow: 'hidden', borderColor: 'rgba(253,164,175,0.45)', backgroundColor: '#4A0A1E' },
  frame: { position: 'absolute', borderWidth: 1, borderColor: 'rgba(253,164,175,0.3)' },
  tilted: { transformOrigin: 'left bottom', transform: [{ rotate: '-6deg' }] },
  pressed: { opacity: 0.85 },
});
