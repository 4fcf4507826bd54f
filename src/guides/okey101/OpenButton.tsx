/*
 * Draws a motionless picture of a button from two stacked layers, a face over a darker lip, with
 * small tiles and a label on top. One flag switches the whole look between gold and red.
 */
import { StyleSheet, View } from 'react-native';
import { DecorativeText } from '../../ui/FixedSizeText';
import { T, Tile } from '../kit/okeyTiles';
import { at, bg, center, getHeavyTextStyle } from '../kit/sceneStyles';

/**
 * The lip colour shows as a 4-pixel edge: both layers are 44 high, but the lip starts 4 lower,
 * which gives the total height of 48.
 */
const GOLD = { lip: '#946108', face: bg('linear-gradient(180deg, #FFE9A0 0%, #F8C64A 50%, #E3A11B 100%)') };
const RED = { lip: '#962A1C', face: bg('linear-gradient(180deg, #FF9A86 0%, #F2634F 50%, #D8432F 100%)') };
const SHINE = bg('linear-gradient(180deg, rgba(255, 255, 255, 0.42) 0%, rgba(255, 255, 255, 0.06) 100%)');

interface OpenButtonProps {
  y: number;
  label: string;
  /**
   * Keys come from the index, so a code may occur twice, as in a pair.
   */
  tiles: readonly string[];
  /**
   * Also changes the spacing: gold tiles stand 2 apart, red ones overlap by 1.
   */
  gold?: boolean;
}

/** A copy of the table's buttons for opening a hand, as they look during the player's turn. */
export function OpenButton({ y, label, tiles, gold = false }: OpenButtonProps) {
  const { lip, face } = gold ? GOLD : RED;
  return (
    <View style={at(123, y, 112, 48)}>
      <View style={[at(0, 4, 112, 44), styles.lip, { backgroundColor: lip }]} />
      <View style={[at(0, 0, 112, 44), styles.openBtn, face]}>
        <View style={[styles.shine, SHINE]} />
        <View style={[styles.openTiles, gold ? styles.goldPlate : styles.redPlate]}>
          {tiles.map((code, i) => (
            <Tile key={i} t={T(code)} w={13} h={18} shadow={null} style={!gold && i > 0 ? styles.overlap : null} />
          ))}
        </View>
        <DecorativeText style={[styles.openText, gold ? styles.goldInk : styles.engraved]}>{label}</DecorativeText>
      </View>
    </View>
  );
}

/**
 * The face clips its content, so the square-cornered shine follows the rounded edge. The ink
 * colour must come after the text style to override its white.
 */
const styles = StyleSheet.create({
  openBtn: {
    ...center,
    gap: 1,
    overflow: 'hidden',
    borderRadius: 16,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.3)',
  },
  openTiles: { flexDirection: 'row', paddingVertical: 1, paddingHorizontal: 4, borderRadius: 5 },
  openText: getHeavyTextStyle(11, 14, '#FFFFFF', 0.5),
  goldInk: { color: '#3A2300' },
  engraved: {
    textShadowColor: 'rgba(0, 0, 0, 0.45)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 2,
  },
  lip: { borderRadius: 16 },
  shine: { position: 'absolute', left: 0, right: 0, top: 0, height: 21 },
  redPlate: { backgroundColor: 'rgba(90, 16, 8, 0.35)' },
  goldPlate: { gap: 2, backgroundColor: 'rgba(94, 58, 4, 0.35)' },
  overlap: { marginLeft: -1 },
});
