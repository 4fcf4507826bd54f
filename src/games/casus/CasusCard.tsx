/*
 * Draws a player's secret card in one of two forms, covered or open, and adapts the open one to
 * the player's role. The component keeps no state: `hidden` comes from the caller, and both the
 * cover and the small eye button report a tap through `onToggle`. Sizes come from `scale`, while
 * the ratio of the real height to the designed height shrinks or enlarges the art. `ArtBox`,
 * `GuessButton` and `Stripes` draw the parts and get their measurements from `CasusCard`.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { EyeIcon, PinIcon } from '../social/icons';
import { LineText } from '../social/LineText';
import { BazaarIcon, SpyIcon } from './art';

/**
 * Shared by the card and the art box, so that both gradients run in the same direction.
 */
const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };
const INDIGO = '#4F46E5';

/** Height that the card's contents are designed for, at scale 1 */
const FULL_H = 104;
/** On a narrower card, the art shrinks to leave space for the texts. */
const MIN_WIDE_W = 300;

interface CasusCardProps {
  spy: boolean;
  /**
   * Not used for a spy. If it is missing for another player, the large line stays empty.
   */
  place?: string;
  hidden: boolean;
  onToggle: () => void;
  /** Absent if the card has no button for guessing the place. */
  onGuess?: () => void;
  /**
   * Factor for the designed sizes. `width` and `height` are final sizes and must not be multiplied
   * by it again.
   */
  scale: number;
  width: number;
  height: number;
}

/**
 * Also a height at scale 1: with a scale of 1.5, the label goes when the card is lower than 120
 * and has a guess button.
 */
const MIN_HEIGHT_WITH_TAG = 80;

/** The player's secret card. It can be covered, to hide it from others who look at the phone. */
export function CasusCard(props: CasusCardProps) {
  const { spy, place, hidden, onToggle, onGuess, scale: s, width, height } = props;
  // Ratio of the real height to the designed one: a height of 78 at scale 1 gives 0.75. Since `s *
  // fit` equals `height / FULL_H`, whatever is sized with both follows the height alone. The eye
  // on the cover, for example, is a quarter of the card's height.
  const fit = height / (FULL_H * s);
  const box = { width, height, borderRadius: 20 * s };
  // Returning here keeps the role and the place out of the rendered tree altogether, including the
  // accessibility labels, so a screen reader can't read them out while the card is covered.
  if (hidden) {
    return (
      <MultiTouchButton
        accessibilityRole="button"
        accessibilityLabel="Kartını göster"
        onPress={onToggle}
        style={({ pressed }) => [styles.cover, box, pressed && styles.pressed]}
      >
        <Stripes width={width} height={height} />
        <EyeIcon size={26 * s * fit} color={INDIGO} />
        <LineText size={14 * s} style={styles.coverTitle}>
          Kartın gizli
        </LineText>
        <LineText size={11 * s} style={styles.coverNote}>
          Göstermek için dokun
        </LineText>
      </MultiTouchButton>
    );
  }

  const ink = spy ? '#FFFFFF' : '#1B2A4A';
  // The threshold grows with the scale: at 1.2, a card below 360 counts as narrow. The art box
  // then gets 0.66 of its size, about 50 instead of 76 wide at scale 1 and full height, and the
  // texts gain the difference.
  const narrow = width < MIN_WIDE_W * s;
  // On a card with little height, the guess button needs the space of the label above the role. The role is clear
  // without that label.
  const hidesTag = onGuess !== undefined && height < MIN_HEIGHT_WITH_TAG * s;
  // `Math.min` lets the text shrink on a low card but not grow on a tall one. At scale 1 and a
  // height of 78, the spy's text has size 22 × 0.75 = 16.5, and at a height of 130 it stays at 22.
  const bigSize = (spy ? 22 : 23) * s * Math.min(1, fit);
  return (
    <AppGradient
      colors={spy ? ['#DB2777', '#7C3AED', '#4F46E5'] : ['#FFFFFF', '#E0E7FF']}
      {...DIAGONAL}
      style={[styles.card, box, { gap: 10 * s, paddingHorizontal: 10 * s }, !spy && styles.paper]}
    >
      <ArtBox spy={spy} scale={s * fit * (narrow ? 0.66 : 1)} />
      <View style={styles.middle}>
        <View style={[styles.beside, { marginRight: 38 * s }]}>
          {hidesTag ? null : (
            <LineText size={9.5 * s} style={[styles.tag, { color: spy ? '#FBCFE8' : INDIGO }]}>
              {spy ? 'ROLÜN' : 'GİZLİ YER'}
            </LineText>
          )}
          <LineText
            size={bigSize}
            adjustsFontSizeToFit
            minimumFontScale={0.6}
            // “Sen CASUSSUN” has no dots above its capitals, so it needs less line height. That leaves space for the
            // button below.
            style={[styles.big, { color: ink }, spy && { lineHeight: 1.12 * bigSize }]}
          >
            {spy ? 'Sen CASUSSUN' : (place ?? '')}
          </LineText>
        </View>
        <TableText
          size={11 * s}
          // The guess button needs the space of the second line.
          numberOfLines={onGuess ? 1 : 2}
          adjustsFontSizeToFit={Boolean(onGuess)}
          style={[styles.hint, { color: spy ? 'rgba(255,255,255,0.9)' : '#475569', lineHeight: 14 * s }]}
        >
          {spy ? 'Yeri bilmiyorsun. Dinle, belli etme.' : 'Casus bu yeri bilmiyor. Belli etmeden cevap ver!'}
        </TableText>
        {onGuess ? <GuessButton scale={s} onPress={onGuess} /> : null}
      </View>
      <MultiTouchButton
        accessibilityRole="button"
        accessibilityLabel="Kartı gizle"
        hitSlop={8}
        onPress={onToggle}
        style={({ pressed }) => [
          styles.hide,
          { top: 8 * s, right: 8 * s, width: 34 * s, height: 34 * s, borderRadius: 17 * s },
          { backgroundColor: spy ? 'rgba(255,255,255,0.2)' : '#EEF2FF' },
          pressed && styles.pressed,
        ]}
      >
        <EyeIcon off size={17 * s} color={spy ? '#FFFFFF' : INDIGO} />
      </MultiTouchButton>
    </AppGradient>
  );
}

/**
 * At scale 1, the button is 26 high, and `hitSlop` adds 9 above and below, which makes 44 to
 * touch. The slop doesn't grow with the scale.
 */
const GuessButton = ({ scale: s, onPress }: { scale: number; onPress: () => void }) => (
  <MultiTouchButton
    accessibilityRole="button"
    accessibilityLabel="Yeri tahmin et"
    hitSlop={9}
    onPress={onPress}
    style={({ pressed }) => [
      styles.guess,
      { height: 26 * s, borderRadius: 13 * s, paddingHorizontal: 11 * s, gap: 5 * s, marginTop: 2 * s },
      pressed && styles.pressed,
    ]}
  >
    <PinIcon size={13 * s} color="#DB2777" />
    <TableText size={12 * s} numberOfLines={1} style={styles.guessText}>
      Yeri tahmin et
    </TableText>
  </MultiTouchButton>
);

/**
 * `scale` already includes the fit to the card's height and the reduction for a narrow card. Every
 * size here is multiplied by it, so the picture keeps its proportions.
 */
function ArtBox({ spy, scale }: { spy: boolean; scale: number }) {
  const box = { width: 76 * scale, height: 82 * scale, borderRadius: 16 * scale };
  if (!spy) {
    return (
      <AppGradient colors={['#818CF8', '#4338CA']} {...DIAGONAL} style={[styles.centred, box]}>
        <BazaarIcon width={60 * scale} />
      </AppGradient>
    );
  }
  // The spy's box is translucent, so the gradient of the card shows through it.
  return (
    <View style={[styles.centred, styles.spyBox, box]}>
      <SpyIcon size={40 * scale} />
      <TableText size={22 * scale} style={[styles.big, { lineHeight: 25 * scale }]}>
        ?
      </TableText>
    </View>
  );
}

function Stripes({ width, height }: { width: number; height: number }) {
  // Each stripe runs down at 45°, so it ends `height` further right than it starts. The starts
  // therefore begin at `-height`, or the lower left corner would stay empty. For 300 × 104 there
  // are 27 starts, from -104 to 312, and the last one lies beyond the right edge, so the upper
  // right corner is covered too.
  const starts = Array.from({ length: Math.ceil((width + height + 16) / 16) }, (_, i) => i * 16 - height);
  return (
    <Svg width={width} height={height} style={styles.stripes}>
      <Rect width={width} height={height} fill="#EEF2FF" />
      <Path d={starts.map((x) => `M${x} 0l${height} ${height}`).join('')} stroke="#E0E7FF" strokeWidth={5.6} />
    </Svg>
  );
}

/**
 * Holds only what doesn't depend on the scale. Sizes that do are set inline, after these styles.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center' },
  paper: { borderWidth: 1, borderColor: '#C7D2FE' },
  cover: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: '#A5B4FC',
    backgroundColor: '#EEF2FF',
  },
  // In a browser, the stripes would otherwise cover the icon, which isn't positioned.
  stripes: { ...StyleSheet.absoluteFill, zIndex: -1, pointerEvents: 'none' },
  coverTitle: { color: '#312E81', fontWeight: '900' },
  coverNote: { color: '#64748B', fontWeight: '700' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  spyBox: { borderWidth: 1, borderColor: 'rgba(255,255,255,0.4)', backgroundColor: 'rgba(255,255,255,0.16)' },
  middle: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
  /** The texts to the left of the button “Kartı gizle” */
  beside: { alignSelf: 'stretch' },
  tag: { fontWeight: '900', letterSpacing: 1.2 },
  big: { fontWeight: '900' },
  hint: { fontWeight: '700' },
  guess: { flexDirection: 'row', alignItems: 'center', backgroundColor: '#FFFFFF' },
  guessText: { color: '#831843', fontWeight: '900' },
  hide: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.75 },
});
