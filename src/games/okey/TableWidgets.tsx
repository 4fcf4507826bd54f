/*
 * Small pieces of the table's interface: a pill with the number of the hand, score plates and a
 * sheet that lists a discard pile. They keep no state of their own; the parent passes in what to
 * show and reacts to the callbacks. Frames come from the table's layout, which can also hide a
 * score plate by giving it no width. Most visible texts have a fixed size, while the spoken labels
 * carry the details that don't fit.
 */
import { memo } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { AppModal } from '../../ui/AppModal';
import { WIDER_THAN_PARENT_STYLES } from '../../ui/canOverflow';
import { GameIcon } from '../../ui/GameIcon';
import { MultiTouchButton, SheetBackdrop } from '../../ui/MultiTouchButton';
import { T } from '../../ui/tableTokens';
import { type LayoutFrame, ROUND_PILL_W } from '../tilekit/layout';
import type { Tile } from '../tilekit/rules/tiles';
import { abs } from '../tilekit/TableControls';
import { TileView } from '../tilekit/TileView';
import { tileName } from '../tilekit/tileName';

interface OkeyRoundPillProps {
  /**
   * Neither shown nor spoken if `single` is set.
   */
  round: number;
  /** Whether the match is a single hand. */
  single: boolean;
  onPress: () => void;
}

/** Shows the number of the current hand, or that the match has only one. A tap opens the rules. */
export const OkeyRoundPill = ({ round, single, onPress }: OkeyRoundPillProps) => (
  <MultiTouchButton
    accessibilityRole="button"
    accessibilityLabel={single ? 'Tekli masa, tek el, kurallar' : `El ${round}, kurallar`}
    hitSlop={6}
    onPress={onPress}
    style={({ pressed }) => [styles.round, pressed && styles.pressed]}
  >
    <Text allowFontScaling={false} style={styles.rounds}>
      {single ? 'TEK EL' : `EL ${round}`}
    </Text>
    <GameIcon name="info" size={12} color={T.textMuted} strokeWidth={2.2} />
  </MultiTouchButton>
);

interface OkeyScoreProps {
  /**
   * Only spoken, for the plates of other players; the plate itself shows just the number.
   */
  name: string;
  score: number;
  /** The points that each player started with. */
  start: number;
  frame: LayoutFrame;
  /**
   * Makes the plate larger and, if there is room, adds a label. It also changes the spoken text to
   * 'Puanın'.
   */
  mine?: boolean;
  /**
   * Gives the plate a gold border. This style comes last in the list, so it replaces the coral
   * border of a low score, while the red background of the low score stays.
   */
  active: boolean;
}

/** The points that a seat has left. */
export const OkeyScore = memo(function OkeyScore({ name, score, start, frame, mine = false, active }: OkeyScoreProps) {
  // Warns at a fifth of the starting points, but never below 2: a start of 20 warns from 4 points
  // down, a start of 5 from 2 down, as a fifth of that would be only 1.
  const isLow = score <= Math.max(2, Math.round(start * 0.2));
  // In landscape, the layout shrinks the player's own plate down to a width of 0 if the piles
  // leave no space. Without this check, the content would still be drawn, because the plate may
  // grow wider than its frame.
  if (frame.w <= 0) return null;
  // On a small phone in landscape, only the number fits between the piles.
  const hasLabel = mine && frame.w >= 84;
  // `accessible` turns the plate into a single element for screen readers, which then read the
  // full sentence instead of a bare number.
  return (
    <View
      accessible
      accessibilityLabel={mine ? `Puanın ${score}` : `${name}: ${score} puan`}
      style={[abs(frame), styles.scorePlace]}
    >
      <View style={[styles.score, mine && styles.myScore, isLow && styles.lowScore, active && styles.activeScore]}>
        {hasLabel ? (
          <Text allowFontScaling={false} style={styles.scoreName}>
            PUANIN
          </Text>
        ) : null}
        <Text allowFontScaling={false} style={[styles.points, mine && styles.myPoints, isLow && styles.lowPoints]}>
          {score}
        </Text>
      </View>
    </View>
  );
});

/**
 * What to show of one pile. The parent holds this, or null while the sheet is closed.
 */
export interface PeekedPileData {
  title: string;
  pile: readonly Tile[];
}

/** Shows all tiles of a seat's discard pile, in order. */
export function PilePeek({ peek, onClose }: { peek: PeekedPileData | null; onClose: () => void }) {
  // Null unmounts the whole modal, so `onClose` has to clear `peek` in the parent; nothing here
  // closes the sheet by itself.
  if (!peek) return null;
  const { title, pile } = peek;
  // The backdrop is one large button, so its label has to name the tiles: screen readers treat a
  // button as a single element and don't step through its children. An empty pile gets a sentence
  // of its own.
  const spokenText = pile.length > 0 ? pile.map(tileName).join(', ') : 'Henüz taş atmadı';
  return (
    <AppModal animationType="fade" onBack={onClose}>
      <SheetBackdrop
        accessibilityRole="button"
        accessibilityLabel={`${title}: ${spokenText}. Kapat`}
        style={styles.backdrop}
        onPress={onClose}
      >
        <View style={styles.card}>
          <Text allowFontScaling={false} style={styles.title}>
            {title}
          </Text>
          {pile.length > 0 ? (
            <ScrollView
              horizontal
              showsHorizontalScrollIndicator={false}
              style={styles.pile}
              contentContainerStyle={styles.tiles}
            >
              {pile.map((tile) => (
                <TileView key={tile.id} tile={tile} width={30} height={40} />
              ))}
            </ScrollView>
          ) : (
            <Text allowFontScaling={false} style={styles.empty}>
              Henüz taş atmadı.
            </Text>
          )}
          <Text allowFontScaling={false} style={styles.hint}>
            Yalnız soldaki oyuncunun en son attığı taşı alabilirsin.
          </Text>
        </View>
      </SheetBackdrop>
    </AppModal>
  );
}

/**
 * The order of the styles in the components matters, since later ones override earlier ones:
 * `myScore` replaces the height, padding and radius of `score`, and `lowPoints` changes only the
 * colour, so a low score of one's own stays large. With 'box-none', `scorePlace` itself doesn't
 * catch touches around the plate.
 */
const styles = StyleSheet.create({
  pressed: { opacity: 0.75 },
  round: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    width: ROUND_PILL_W,
    height: 30,
    borderRadius: 15,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: T.panelBorder,
    backgroundColor: T.panel,
  },
  rounds: { color: T.text, fontSize: 11, fontWeight: '800', letterSpacing: -0.2 },
  scorePlace: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'box-none' },
  score: {
    ...WIDER_THAN_PARENT_STYLES.toBothSides,
    minWidth: 30,
    height: 20,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 7,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.32)',
    backgroundColor: T.panelStrong,
  },
  myScore: { height: 28, paddingHorizontal: 10, borderRadius: 14 },
  activeScore: { borderColor: T.gold },
  lowScore: { borderColor: T.coral, backgroundColor: 'rgba(96, 20, 16, 0.92)' },
  scoreName: { color: T.textMuted, fontSize: 9.5, fontWeight: '900', letterSpacing: 0.8 },
  points: { color: T.gold, fontSize: 12, fontWeight: '900', fontVariant: ['tabular-nums'] },
  myPoints: { fontSize: 16 },
  lowPoints: { color: '#FFB4A8' },
  backdrop: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 24,
    backgroundColor: 'rgba(8, 14, 28, 0.72)',
  },
  card: {
    alignItems: 'center',
    gap: 12,
    width: '100%',
    maxWidth: 420,
    padding: 18,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.35)',
    backgroundColor: T.navy,
  },
  title: { color: '#FFFFFF', fontSize: 16, fontWeight: '900', textAlign: 'center' },
  pile: { alignSelf: 'stretch', flexGrow: 0 },
  // A short row is centred, a long one starts at the edge.
  tiles: { flexGrow: 1, justifyContent: 'center', gap: 6 },
  empty: { color: T.textMuted, fontSize: 13, fontWeight: '600' },
  hint: { color: T.textMuted, fontSize: 11.5, fontWeight: '600', textAlign: 'center' },
});
