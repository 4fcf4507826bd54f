import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode } from 'react';
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type CardFaceFields, RenkCardBackDrawing, RenkCardFaceDrawing } from './cardDrawing';
import { CARD_RATIO, NAVY } from './palette';
import type { RenkCardData } from './rules/cards';

const LOGO = require('../../assets/brand/logo.webp');

const DEFAULT_DIM = 0.46;

interface Look {
  width: number;
  shadow?: boolean;
  /** Omits fine lines and stars. */
  lite?: boolean;
  style?: StyleProp<ViewStyle>;
}

interface FaceLook extends Look {
  playable?: boolean;
  /** Darkens the card. A number sets the strength from 0 to 1. */
  dim?: boolean | number;
  /** Adds the second corner mark. */
  full?: boolean;
}

// Every view of a match has new records of the same cards. So the memoised component gets the card's values, not its
// record.
export const RenkCardFace = ({ card, ...look }: FaceLook & { card: RenkCardData }) => (
  <FaceCard kind={card.kind} color={card.color} value={card.value} {...look} />
);

const FaceCard = memo(function FaceCard({
  kind,
  color,
  value,
  playable = false,
  dim,
  full = false,
  ...look
}: FaceLook & CardFaceFields) {
  const veil = dim === true ? DEFAULT_DIM : Number(dim) || 0;
  return (
    <CardBox {...look} playable={playable} veil={veil}>
      <RenkCardFaceDrawing {...{ kind, color, value, full }} width={look.width} lite={look.lite ?? false} />
    </CardBox>
  );
});

export const RenkCardBack = memo(function RenkCardBack(look: Look) {
  const unit = look.width / 100;
  return (
    <CardBox {...look}>
      <RenkCardBackDrawing width={look.width} lite={look.lite ?? false} />
      <Image
        source={LOGO}
        resizeMode="contain"
        style={[styles.place, { left: 15 * unit, top: 20 * unit, width: 70 * unit, height: 69 * unit }]}
      />
    </CardBox>
  );
});

interface CardBoxProps extends Look {
  playable?: boolean;
  veil?: number;
  children: ReactNode;
}

/**
 * Shadow, glow and veil are plain views outside the drawing, so that the drawing itself doesn't re-render with each
 * turn.
 */
function CardBox({ width, shadow = true, playable = false, veil = 0, style, children }: CardBoxProps) {
  const unit = width / 100;
  const box = (x: number, y: number, w: number, h: number, r: number, backgroundColor: string) => (
    <View
      style={[
        styles.place,
        { left: x * unit, top: y * unit, width: w * unit, height: h * unit, borderRadius: r * unit, backgroundColor },
      ]}
    />
  );
  return (
    <View style={[{ width, height: width * CARD_RATIO }, styles.still, style]}>
      {shadow ? box(3, 11, 94, 142, 14, 'rgba(3,8,20,0.16)') : null}
      {shadow ? box(1, 8, 98, 144, 14, 'rgba(3,8,20,0.2)') : null}
      {playable ? box(-7, -7, 114, 158, 20, 'rgba(245,197,66,0.3)') : null}
      {playable ? box(-3, -3, 106, 150, 17, 'rgba(255,226,140,0.95)') : null}
      {children}
      {veil > 0 ? box(-0.5, -0.5, 101, 150, 14, `rgba(6,10,22,${veil})`) : null}
    </View>
  );
}

interface MiniBackProps {
  width?: number;
  /** Whether this is a player's last card, which they have called. */
  glow?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A small card back, for the fan of cards at another player's seat. */
export const MiniBack = memo(function MiniBack({ width = 14, glow = false, style }: MiniBackProps) {
  const unit = width / 14;
  return (
    <View
      style={[
        styles.mini,
        { width, height: 20 * unit, borderRadius: 3 * unit, borderWidth: 1.5 * unit },
        glow ? styles.miniGlow : styles.miniShadow,
        style,
      ]}
    >
      <LinearGradient
        colors={['#2A4170', '#121C33']}
        start={{ x: 0.37, y: 0 }}
        end={{ x: 0.63, y: 1 }}
        style={[StyleSheet.absoluteFill, { borderRadius: 2 * unit }]}
      />
      {/* Positioned inside the border, which takes up 1.5 units at each edge. */}
      <View
        style={[
          styles.miniBar,
          { left: 0.5 * unit, right: 0.5 * unit, top: 2.5 * unit, height: 8 * unit, borderRadius: 6 * unit },
        ]}
      />
      <View style={[styles.miniFrame, { borderRadius: 2 * unit }]} />
    </View>
  );
});

const styles = StyleSheet.create({
  still: { pointerEvents: 'none' },
  place: { position: 'absolute', left: 0, top: 0 },
  mini: { borderColor: '#F3EAD6', backgroundColor: NAVY, pointerEvents: 'none' },
  miniShadow: { boxShadow: '0px 1px 2px rgba(0, 0, 0, 0.45)' },
  miniGlow: { boxShadow: '0px 0px 6px rgba(240, 171, 252, 0.8)' },
  miniBar: { position: 'absolute', backgroundColor: 'rgba(192, 38, 211, 0.35)' },
  miniFrame: { ...StyleSheet.absoluteFill, borderWidth: 1, borderColor: 'rgba(245, 197, 66, 0.45)' },
});
