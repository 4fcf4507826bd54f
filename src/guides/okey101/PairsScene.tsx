/*
 * Shows five pairs landing on the table one after another while a row of numbered dots counts
 * them. Each entry of PAIRS drives both a slot and its dot with the same keyframes, which keeps
 * the tiles and the count in step. The dot number comes from the entry's position in the list, so
 * reordering the list changes which pair is counted first. The tile code is the React key in both
 * lists and has to stay unique.
 */
import { StyleSheet, View } from 'react-native';
import { DecorativeText } from '../../ui/FixedSizeText';
import { A } from '../frame/Layer';
import { kfS1, kfS2, kfS3, kfS4, kfS5, kfTapC, LOOP_MS } from '../kit/okeyBeats';
import { Tap } from '../kit/okeyKit';
import { s as shared } from '../kit/okeyTable';
import { T, Tile } from '../kit/okeyTiles';
import { at, bg, center, circle, getHeavyTextStyle } from '../kit/sceneStyles';
import { OpenButton } from './OpenButton';

/** Position on the table, tile, beat, and left edge of the dot that counts the pair. */
const PAIRS = [
  [53, 51, 'b4', kfS1, 103],
  [140, 51, 'r12', kfS2, 135],
  [227, 51, 'k2', kfS3, 167],
  [96, 113, 'y9', kfS4, 199],
  [183, 113, 'r1', kfS5, 231],
] as const;

/**
 * Fill of a counted dot, built once and shared by the five dots.
 */
const LIT = bg('linear-gradient(135deg, #FF8A7A 0%, #E85D4C 55%, #C8322A 100%)');

/** Five pairs open a hand, whatever their points. */
export const PairsScene = () => (
  <>
    {PAIRS.map(([x, y, code, kf]) => (
      <View key={code} style={[at(x, y, 79, 57), shared.slot, s.place]}>
        <A kf={kf} dur={LOOP_MS} ease="ease-out" style={s.pair}>
          <Tile t={T(code)} w={34} h={47} glow="coral" />
          <Tile t={T(code)} w={34} h={47} glow="coral" />
        </A>
      </View>
    ))}
    {PAIRS.map(([, , code, kf, x], i) => (
      <View key={code} style={[at(x, 184), circle(24), center, s.dot]}>
        <DecorativeText style={s.waiting}>{i + 1}</DecorativeText>
        <A kf={kf} dur={LOOP_MS} ease="ease-out" style={[at(-1, -1), circle(24), center, s.dotOn, LIT]}>
          <DecorativeText style={s.number}>{i + 1}</DecorativeText>
        </A>
      </View>
    ))}
    <OpenButton y={228} gold label="ÇİFT AÇ" tiles={['b7', 'b7']} />
    <Tap x={151} y={222} size={56} kf={kfTapC} />
  </>
);

/**
 * The lit dot sits at −1, −1 inside a dot with a border of 1, since absolute children are placed
 * from the inner edge of the border; the shift makes both circles of 24 coincide. It repeats the
 * number because it covers the waiting one. The place style follows the shared slot style, so its
 * radius of 10 wins.
 */
const s = StyleSheet.create({
  place: { ...center, borderRadius: 10 },
  pair: { flexDirection: 'row', gap: 1 },
  dot: { borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.28)', backgroundColor: 'rgba(5, 12, 28, 0.25)' },
  dotOn: { boxShadow: '0 0 10px rgba(232, 93, 76, 0.7)' },
  waiting: getHeavyTextStyle(11, 14, 'rgba(255, 255, 255, 0.5)'),
  number: getHeavyTextStyle(11, 14, '#FFFFFF'),
});
