/*
 * Shows the rules of a game in a modal sheet, as numbered sections of text with small tiles as
 * examples. The caller supplies the sections and builds their tiles with `ruleTile`, which gives
 * each tile its own id. `RulesSheet` lays the sections out in one or two columns, depending on the
 * window, and `Section` draws the contents of each. The texts and tile ids double as React keys,
 * so they have to be unique among their neighbours.
 */
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { AppModal } from '../../ui/AppModal';
import { hasTwoColumns } from '../../ui/column';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { MultiTouchButton, SheetBackdrop } from '../../ui/MultiTouchButton';
import { T } from '../../ui/tableTokens';
import type { Tile, TileColor } from './rules/tiles';
import { TileView } from './TileView';

export interface RuleExample {
  /** Unique within its section. */
  caption: string;
  /**
   * Tiles within a group stand close together, with a wider gap between groups. A group can't be
   * empty, because the id of its first tile is its React key.
   */
  groups: readonly (readonly Tile[])[];
}

/**
 * `title` must be unique within the sheet and each line unique within its section, since both are
 * used as React keys. The number in front of the title comes from the section's position.
 */
export interface RulesSection {
  title: string;
  lines: readonly string[];
  examples?: readonly RuleExample[];
}

/**
 * Shared by all callers and never reset, so two equal tiles get ids ending in, say, 0 and 1. Build
 * example tiles once and keep them: tiles built during a render would get new ids, and so be
 * remounted, each time.
 */
let tileCount = 0;

/** Returns a tile for an example. Its id is unique, so an example can show the same tile twice. */
export const ruleTile = (color: TileColor, value: number, extra: Partial<Tile> = {}): Tile => ({
  id: `kural-${color}-${value}-${tileCount++}`,
  color,
  value,
  ...extra,
});

/**
 * The sheet doesn't hide itself. The back action, a press on the backdrop and the close button all
 * call `onClose`, and the owner then has to set `visible` to false.
 */
export interface RulesSheetProps {
  visible: boolean;
  title: string;
  sections: readonly RulesSection[];
  onClose: () => void;
}

/** Shows the rules of a game, with tiles as examples. */
export function RulesSheet({ visible, title, sections, onClose }: RulesSheetProps) {
  const window = useWindowDimensions();
  const landscape = hasTwoColumns(window);
  const { left, right } = useAppSafeArea();
  // The backdrop comes before the card, so the card lies over it and only presses beside the card
  // reach it. The card takes its content's height up to a limit: 0.82 * 800 = 656 in one column,
  // or 0.9 * 400 = 360 in two. Beyond that the body shrinks and scrolls.
  return (
    <AppModal visible={visible} animationType="fade" onBack={onClose}>
      <View style={[styles.screen, { paddingLeft: left + EDGE, paddingRight: right + EDGE }]}>
        <SheetBackdrop onPress={onClose} style={styles.backdrop} />
        <View
          style={[
            styles.card,
            { maxWidth: landscape ? 820 : 480, maxHeight: (landscape ? 0.9 : 0.82) * window.height },
          ]}
        >
          <View style={styles.head}>
            <Text accessibilityRole="header" style={styles.title}>
              {title}
            </Text>
            <MultiTouchButton
              accessibilityRole="button"
              accessibilityLabel="Kapat"
              hitSlop={10}
              onPress={onClose}
              style={styles.close}
            >
              <GameIcon name="close" size={16} color={T.text} />
            </MultiTouchButton>
          </View>
          <ScrollView
            persistentScrollbar
            style={styles.body}
            contentContainerStyle={[styles.sections, landscape && styles.columns]}
          >
            {sections.map((section, index) => (
              <View key={section.title} style={[styles.section, landscape && styles.column]}>
                <Section section={section} number={index + 1} />
              </View>
            ))}
          </ScrollView>
        </View>
      </View>
    </AppModal>
  );
}

/**
 * Returns a fragment because the caller's view supplies the frame, the gap and the column width.
 */
function Section({ section, number }: { section: RulesSection; number: number }) {
  return (
    <>
      <View style={styles.sectionHead}>
        <View style={styles.disc}>
          <Text style={styles.number}>{number}</Text>
        </View>
        <Text style={styles.sectionTitle}>{section.title}</Text>
      </View>
      {section.lines.map((line) => (
        <Text key={line} style={styles.line}>
          {line}
        </Text>
      ))}
      {section.examples?.map(({ caption, groups }) => (
        <View key={caption} style={styles.example}>
          <View style={styles.groups}>
            {groups.map((tiles) => (
              <View key={tiles[0].id} style={styles.group}>
                {tiles.map((tile) => (
                  <TileView key={tile.id} tile={tile} width={22} height={30} />
                ))}
              </View>
            ))}
          </View>
          <Text style={styles.caption}>{caption}</Text>
        </View>
      ))}
    </>
  );
}

const EDGE = 16;
/**
 * Must be defined above `styles`, which reads it as soon as the module loads.
 */
const PALE = 'rgba(220, 232, 255, 0.14)';

/**
 * `flexShrink` on `body` lets the list give way to the card's height limit; without it, the card
 * would cut off the end. Two columns of 49% leave 2% for the gap of 10, so they stay side by side
 * only if the content is at least 500 wide.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(6, 12, 28, 0.62)' },
  card: {
    width: '100%',
    overflow: 'hidden',
    borderRadius: 20,
    borderWidth: 1,
    borderColor: PALE,
    backgroundColor: '#14223F',
  },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    paddingVertical: 12,
    paddingLeft: 18,
    paddingRight: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: PALE,
  },
  title: { flexShrink: 1, color: '#FFFFFF', fontSize: 17, fontWeight: '900' },
  close: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 32,
    height: 32,
    borderRadius: 16,
    backgroundColor: 'rgba(255, 255, 255, 0.10)',
  },
  body: { flexShrink: 1 },
  sections: { gap: 10, padding: 14 },
  columns: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  section: {
    gap: 6,
    padding: 12,
    borderRadius: 16,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: PALE,
    backgroundColor: 'rgba(255, 255, 255, 0.05)',
  },
  column: { width: '49%' },
  sectionHead: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  disc: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 20,
    height: 20,
    borderRadius: 10,
    backgroundColor: T.gold,
  },
  number: { color: T.navyDeep, fontSize: 11, fontWeight: '900' },
  sectionTitle: { flexShrink: 1, color: T.gold, fontSize: 13, fontWeight: '900', letterSpacing: 0.6 },
  line: { color: '#DCE4F1', fontSize: 13.5, lineHeight: 20 },
  example: { gap: 6, padding: 10, borderRadius: 12, backgroundColor: 'rgba(4, 10, 24, 0.45)' },
  groups: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  group: { flexDirection: 'row', gap: 1 },
  caption: { color: T.textMuted, fontSize: 11.5 },
});
