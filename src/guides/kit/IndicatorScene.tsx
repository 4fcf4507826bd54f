/*
 * Draws the step that explains the okey, in two parts that run at once. Above, the indicator turns
 * over, an arrow with "+1" follows, and the okey appears on the right, on the shared `LOOP_MS`
 * beats. Below, the okey and the tile it replaces alternate in the middle of a run, on a period of
 * 3000 ms of their own. Without animation the tile back and the okey in the run drop out, so the
 * indicator's face and the replaced tile with its meaning can be read.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { kfFloat } from '../frame/keyframes';
import { A } from '../frame/Layer';
import type { TileGameGuideColors } from './feltStage';
import { kfFlipA, kfFlipB, kfGlow, kfS4, kfS5, kfSwapA, kfSwapB, LOOP_MS } from './okeyBeats';
import { Label, OkeyGuideBottomPanel, Star } from './okeyKit';
import { type GuideTileData, Tile } from './okeyTiles';
import { at, bg, center, circle, getHeavyTextStyle } from './sceneStyles';

/**
 * Shared by the back and the face of the indicator, so the shadow stays the same when one gives
 * way to the other.
 */
const DEEP = '0 6px 6px rgba(0, 0, 0, 0.45)';
/**
 * Fades out just before the edge of the 128 circle: a CSS circle gradient reaches to the farthest
 * corner by default, 90.5 from the centre, and 70% of that is 63.4, within the radius of 64. A
 * larger last stop would show a hard rim.
 */
const HALO = bg(
  'radial-gradient(circle, rgba(245, 197, 66, 0.55) 0%, rgba(245, 197, 66, 0.12) 45%, rgba(245, 197, 66, 0) 70%)',
);

/**
 * The scene derives none of these values from another. The caller has to choose an okey that
 * follows the indicator, and a `meaning` that names the middle tile of `row`: with "= mavi 9",
 * that tile must be the blue 9.
 */
interface IndicatorSceneProps {
  /**
   * Colours the "+1" disc. Its `glow` goes into `rgba()` with an opacity added, so it must be just
   * red, green and blue.
   */
  tone: TileGameGuideColors;
  indicator: GuideTileData;
  /** The tile that follows the indicator. After the 13 comes the 1. */
  okey: GuideTileData;
  /** A run; the okey stands in for its middle tile. */
  row: readonly [GuideTileData, GuideTileData, GuideTileData];
  /** Names the tile that the okey replaces: "= mavi 9". */
  meaning: string;
}

/**
 * The bright form marks the okey in the upper part; the faint one repeats the word in the panel,
 * where it should not outshine the tiles.
 */
const OkeyTag = ({ faint = false }: { faint?: boolean }) => (
  <View style={[styles.okeyTag, faint ? styles.faint : styles.bright]}>
    <DecorativeText style={styles.okeyText}>OKEY</DecorativeText>
  </View>
);

/** The indicator is turned over, and the tile that follows it becomes the okey, which can replace any other. */
export const IndicatorScene = ({ tone, indicator, okey, row, meaning }: IndicatorSceneProps) => (
  <>
    <Label text="GÖSTERGE" x={40} y={56} w={88} />
    <View style={[at(52, 84, 64, 86), styles.well]} />
    <A kf={kfFlipA} dur={LOOP_MS} still={false} style={at(58, 91, 52, 72)}>
      <Tile t="back" w={52} h={72} shadow={DEEP} />
    </A>
    <A kf={kfFlipB} dur={LOOP_MS} style={at(58, 91, 52, 72)}>
      <Tile t={indicator} w={52} h={72} shadow={DEEP} />
    </A>

    <A kf={kfS4} dur={LOOP_MS} ease="ease-out" style={at(122, 92, 104, 64)}>
      <Svg width={104} height={64} fill="none" strokeLinecap="round" strokeLinejoin="round">
        <Path d="M8 40H88" stroke="rgba(255, 255, 255, 0.55)" strokeWidth={2.4} strokeDasharray="5 6" />
        <Path d="M82 32L92 40L82 48" stroke="#FFFFFF" strokeWidth={2.6} />
      </Svg>
      <View
        style={[
          at(36, 4),
          circle(30),
          center,
          bg(`linear-gradient(135deg, ${tone.light} 0%, ${tone.grad[0]} 55%, ${tone.grad[1]} 100%)`),
          { boxShadow: `0 4px 10px rgba(${tone.glow}, 0.5), inset 0 1px 0 rgba(255, 255, 255, 0.4)` },
        ]}
      >
        <DecorativeText style={getHeavyTextStyle(13, 16, '#FFFFFF')}>+1</DecorativeText>
      </View>
    </A>

    <A kf={kfS5} dur={LOOP_MS} ease="ease-out" style={at(226, 52, 100, 148)}>
      <A kf={kfGlow} dur={2200} style={[at(-14, 22), circle(128), HALO]} />
      <View style={[at(10, 4, 80), center]}>
        <OkeyTag />
      </View>
      <A kf={kfFloat()} dur={2600} style={at(21, 38, 58, 80)}>
        <Tile t={okey} okey glow="gold" w={58} h={80} shadow="0 8px 8px rgba(0, 0, 0, 0.45)" />
      </A>
      <Star x={2} y={40} size={13} color="#FDE68A" dur={2000} />
      <Star x={86} y={64} size={10} dur={2000} delay={-700} />
      <Star x={12} y={122} size={8} color="#FDE68A" dur={2000} delay={-1300} />
    </A>

    <OkeyGuideBottomPanel y={208} h={100} title="OKEY HER TAŞIN YERİNE GEÇER">
      <Tile t={row[0]} style={at(104, 34)} />
      <A kf={kfSwapA} dur={3000} still={false} style={at(141, 34)}>
        <Tile t={okey} okey glow="gold" />
      </A>
      <A kf={kfSwapB} dur={3000} style={[at(139, 32, 40, 54), center, styles.gap]}>
        <Tile t={row[1]} shadow={null} style={styles.replaced} />
      </A>
      <Tile t={row[2]} style={at(178, 34)} />
      <View style={at(30, 50)}>
        <OkeyTag faint />
      </View>
      <A kf={kfSwapB} dur={3000} style={[at(222, 50), styles.meaning]}>
        <DecorativeText style={getHeavyTextStyle(10, 13, '#FFFFFF')}>{meaning}</DecorativeText>
      </A>
    </OkeyGuideBottomPanel>
  </>
);

/**
 * The well has no position of its own here. In the scene it is 64 by 86 at 52, 84, and the tile 52
 * by 72 at 58, 91, so both centre on 84, 127 and a rim of 6 to 7 shows around the tile. The dashed
 * gap starts 2 above and left of the okey's slot in the run, so that it frames the tile; move the
 * two together.
 */
const styles = StyleSheet.create({
  well: {
    borderRadius: 12,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.4)',
    backgroundColor: 'rgba(5, 12, 28, 0.3)',
  },
  okeyTag: { height: 20, justifyContent: 'center', paddingHorizontal: 10, borderRadius: 10, borderWidth: 1 },
  bright: {
    borderColor: 'rgba(245, 197, 66, 0.65)',
    backgroundColor: 'rgba(245, 197, 66, 0.2)',
    boxShadow: '0 0 10px rgba(245, 197, 66, 0.4)',
  },
  faint: { borderColor: 'rgba(245, 197, 66, 0.55)', backgroundColor: 'rgba(245, 197, 66, 0.18)' },
  okeyText: getHeavyTextStyle(9.5, 12, '#FDE68A', 1.4),
  gap: { borderRadius: 8, borderWidth: 1.5, borderStyle: 'dashed', borderColor: 'rgba(245, 197, 66, 0.85)' },
  replaced: { opacity: 0.85 },
  meaning: {
    height: 20,
    justifyContent: 'center',
    paddingHorizontal: 9,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.18)',
    backgroundColor: 'rgba(255, 255, 255, 0.12)',
  },
});
