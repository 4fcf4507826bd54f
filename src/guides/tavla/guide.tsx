/*
 * Assembles everything the app shows to explain tavla into one GUIDE object: the illustrated
 * steps, the grouped rules, the common mistakes, the scoring page and the top of the intro sheet.
 * The icons and drawings above it are plain SVG, and GUIDE refers to them either as finished
 * elements or as components to be rendered later. The match targets come from the game catalogue
 * and are inserted into the texts, while the other figures are written out by hand. Since most of
 * these constants are evaluated while the module loads, their order in the file matters.
 */
import { type ReactNode, useId } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, {
  Circle,
  Defs,
  G,
  Path,
  RadialGradient,
  Rect,
  Stop,
  LinearGradient as SvgGradient,
  Text as SvgText,
} from 'react-native-svg';
import { gameOptionValues, gameOptionValuesText } from '../../core/catalog';
import { TAVLA_RULES } from '../../games/tavla/rules/rulesText';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { NextIcon, TrophyIcon } from '../frame/icons';
import { kfFloat, kfTwinkle } from '../frame/keyframes';
import { A } from '../frame/Layer';
import type { Guide } from '../guide';
import { Card, CardTitle, ChipAmount, Op, PointRow, PrizeCard, p } from '../kit/cards';
import { at, bg, center, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import { Scene4, Scene5, Scene6 } from './lastScenes';
import { CORAL_GRAD, Die, TavlaStage } from './parts';
import { Scene1, Scene2, Scene3 } from './scenes';

/**
 * Used by the theme and also drawn directly into the icons, so both change together. The
 * translucent backgrounds in GUIDE and the styles repeat it as rgba(217, 119, 6, …) and have to be
 * edited separately.
 */
const ACCENT = '#D97706';
const DARK = '#B45309';

/**
 * Worked out once, when the module loads, and inserted wherever a text mentions the length of a
 * match, so those sentences follow the catalogue.
 */
const TARGETS = gameOptionValuesText('tavla', 'target');

// ---- Icons

const Badge = () => (
  <LineIcon
    d="M8 3.5H16A4.5 4.5 0 0 1 20.5 8V16A4.5 4.5 0 0 1 16 20.5H8A4.5 4.5 0 0 1 3.5 16V8A4.5 4.5 0 0 1 8 3.5Z"
    size={26}
  >
    {[8, 12, 16].map((at16) => (
      <Circle key={at16} cx={at16} cy={at16} r={1.6} fill="#FFFFFF" stroke="none" />
    ))}
  </LineIcon>
);

/**
 * Places are in the units of the surrounding viewBox. A place also serves as the React key, so it
 * must not occur twice in one call. Setting stroke to none matters because SVG children inherit
 * the stroke of their parent, which would make the dots fatter.
 */
const dots = (places: readonly (readonly [number, number])[], r = 1.4) =>
  places.map(([cx, cy]) => <Circle key={`${cx} ${cy}`} cx={cx} cy={cy} r={r} fill={ACCENT} stroke="none" />);

/**
 * A square from 4 to 20 with corners of radius 3. Its middle is (12, 12), so the five dots placed
 * on it sit there and 3.5 units to either side.
 */
const DIE = 'M7 4H17A3 3 0 0 1 20 7V17A3 3 0 0 1 17 20H7A3 3 0 0 1 4 17V7A3 3 0 0 1 7 4Z';

/**
 * The box runs from 5 to 41 and from 12 to 34, so its middle is (23, 23), which is also the centre
 * of the rotation and of the viewBox. It therefore tilts in place. The y of the text is its
 * baseline, set 5.5 below the middle so that the figures look centred.
 */
const MarsBadge = ({ size = 40 }: { size?: number }) => (
  <Svg width={size} height={size} viewBox="0 0 46 46">
    <G transform="rotate(-8 23 23)">
      <Rect x={5} y={12} width={36} height={22} rx={8} fill="#E85D4C" />
      <SvgText
        x={23}
        y={28.5}
        fontSize={15}
        fontWeight="900"
        fontFamily="sans-serif"
        textAnchor="middle"
        fill="#FFFFFF"
      >
        ×2
      </SvgText>
    </G>
  </Svg>
);

/**
 * These are finished elements, not components, so they are created once at load and need ACCENT,
 * DIE and dots to be declared above. Order inside a drawing counts: in twoDice the second die has
 * a white fill to cover the corner of the first, and each die turns about its own middle. The
 * pictures follow the rules they stand beside: double shows a ×4 because the number is played four
 * times, and gate shows two stones together next to a struck-out one.
 */
const ICONS = {
  point: (
    <LineIcon d="M5 3.5H19L12 21Z" color={ACCENT}>
      {dots([[12, 7.5]], 2.8)}
    </LineIcon>
  ),
  five: (
    <LineIcon d={DIE} color={ACCENT}>
      {dots([
        [8.5, 8.5],
        [15.5, 8.5],
        [12, 12],
        [8.5, 15.5],
        [15.5, 15.5],
      ])}
    </LineIcon>
  ),
  twoDice: (
    <Svg width={20} height={20} viewBox="0 0 24 24" fill="none" stroke={ACCENT} strokeWidth={2}>
      <G transform="rotate(-10 7.5 9)">
        <Rect x={2} y={3.5} width={11} height={11} rx={2.6} />
        {dots([[7.5, 9]])}
      </G>
      <G transform="rotate(10 16 15)">
        <Rect x={10.5} y={9.5} width={11} height={11} rx={2.6} fill="#FFFFFF" />
        {dots([
          [13.8, 12.8],
          [18.2, 17.2],
        ])}
      </G>
    </Svg>
  ),
  double: (
    <Svg width={22} height={22} viewBox="0 0 24 24" fill="none">
      <Rect x={1.5} y={6} width={12} height={12} rx={2.8} stroke={ACCENT} strokeWidth={2} />
      {dots(
        [
          [5, 9.5],
          [10, 9.5],
          [5, 14.5],
          [10, 14.5],
        ],
        1.2,
      )}
      <SvgText
        x={19.2}
        y={15.5}
        fontSize={9}
        fontWeight="900"
        fontFamily="sans-serif"
        textAnchor="middle"
        fill={ACCENT}
      >
        ×4
      </SvgText>
    </Svg>
  ),
  gate: (
    <Svg width={20} height={20} viewBox="0 0 24 24" fill="none" stroke={ACCENT} strokeWidth={2} strokeLinecap="round">
      {[8, 16].map((cy) => (
        <G key={cy}>
          <Circle cx={7} cy={cy} r={4.2} fill={ACCENT} stroke="none" />
          <Circle cx={7} cy={cy} r={2.4} stroke="#FFFFFF" strokeWidth={0.9} />
        </G>
      ))}
      <Circle cx={17} cy={12} r={4.2} />
      <Path d="M13 18L21 6" />
    </Svg>
  ),
  hit: (
    <LineIcon
      d="M9 8.5A6 6 0 1 0 9 20.5A6 6 0 1 0 9 8.5M9 8.5L7.5 12.5L10.5 14.5L8.5 18M15 9L21 3M16.5 3H21V7.5"
      color={ACCENT}
    />
  ),
  entry: (
    <LineIcon d="M14 3.5H22L18 15ZM6 18C9 21 15 21 17.5 17M17.8 20.5V16.8H14" color={ACCENT}>
      <Rect x={2.5} y={4} width={3.6} height={16} rx={1.2} fill={ACCENT} stroke="none" />
    </LineIcon>
  ),
  must: <LineIcon d="M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3M8 12.5L11 15.5L16.5 9" color={ACCENT} />,
  bearOff: (
    <Svg width={20} height={20} viewBox="0 0 24 24" fill="none">
      <Rect x={2.5} y={17} width={12} height={4} rx={2} fill={ACCENT} />
      <Rect x={2.5} y={12} width={12} height={4} rx={2} fill={ACCENT} />
      <Rect x={2.5} y={7} width={12} height={4} rx={2} fill="#F59E0B" />
      <Path
        d="M19 20V5M16 8L19 4.8L22 8"
        stroke={ACCENT}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  ),
};

// ---- Points

const LIGHT_WOOD = 'linear-gradient(160deg, #FBF1DD 0%, #EBD5AC 100%)';
/**
 * The glow is listed first, so it lies over the wood. It is fully transparent from 70% of the
 * radius outwards, which leaves the plain wood visible at the rim.
 */
const HOT_WOOD =
  'radial-gradient(closest-side, rgba(217, 119, 6, 0.35) 0%, rgba(217, 119, 6, 0) 70%), linear-gradient(160deg, #FFF4DC 0%, #F6DDA8 100%)';

/**
 * When hot is false, the style list contains false, which React Native ignores. The hot style
 * comes after woodBox so that its border colour wins.
 */
const WoodBox = ({ children, hot = false }: { children: ReactNode; hot?: boolean }) => (
  <View style={[styles.woodBox, center, hot && styles.hot, bg(hot ? HOT_WOOD : LIGHT_WOOD)]}>{children}</View>
);

/**
 * Five stones seen from the side, stacked from the bottom up. They are 4 high and 5 apart, which
 * leaves a gap of 1; the lowest ends at 36, 2 units above the bottom of the tray.
 */
const Tray = () => (
  <Svg width={40} height={40} viewBox="0 0 44 44">
    <Rect x={10} y={6} width={24} height={32} rx={4} fill="#2A170A" />
    {[32, 27, 22, 17, 12].map((y) => (
      <Rect key={y} x={13} y={y} width={18} height={4} rx={2} fill="#F3E9D4" stroke="#A88C5A" strokeWidth={0.6} />
    ))}
  </Svg>
);

/**
 * Two stones of radius 8 around 13 and 30: the upper ends at 21 and the lower starts at 22, so
 * they don't overlap. The colours are those of the dark stones on the hero board.
 */
const TheirStones = () => (
  <Svg width={40} height={40} viewBox="0 0 44 44">
    {[13, 30].map((cy) => (
      <G key={cy}>
        <Circle cx={22} cy={cy} r={8} fill="#1B2A4A" stroke="#0A1222" />
        <Circle cx={22} cy={cy} r={5} fill="none" stroke="#E85D4C" strokeWidth={1.5} />
      </G>
    ))}
  </Svg>
);

/**
 * The limit of 1.2 on font scaling keeps the example in one row when the user has chosen very
 * large system text. The green of won is listed last to override the normal colours.
 */
const Score = ({ label, score, won = false }: { label: string; score: string; won?: boolean }) => (
  <View style={styles.score}>
    <Text maxFontSizeMultiplier={1.2} style={[styles.scoreLabel, won && styles.won]}>
      {label}
    </Text>
    <Text maxFontSizeMultiplier={1.2} style={[styles.scoreText, won && styles.won]}>
      {score}
    </Text>
  </View>
);

/**
 * The row for the match takes its values from the catalogue, but the example below is written out
 * for a match to 5: at 3–2 a mars adds 2, which gives 5–2 and ends it. Change the scores, the
 * sentence before them and the accessibility label together. The example is one accessible
 * element, so a screen reader speaks that label instead of the separate scores and arrows. The
 * prize follows the same pattern, with two fees of 10K making 20K.
 */
const Points = () => (
  <>
    <Card>
      <CardTitle kicker title="PUANLAMA" color={DARK} />
      <PointRow
        icon={
          <WoodBox>
            <Tray />
          </WoodBox>
        }
        title="Eli kazanmak"
        sub="15 taşını ilk sen topla"
        value="+1"
        tone="green"
      />
      <PointRow
        icon={
          <WoodBox hot>
            <MarsBadge />
          </WoodBox>
        }
        title="Mars"
        sub="Rakip hiç taş toplamadan bitir: 2 puan"
        value="×2"
        tone="gold"
      />
      <PointRow
        icon={
          <WoodBox>
            <TheirStones />
          </WoodBox>
        }
        title="Eli kaybetmek"
        sub="Rakip önce bitirirse puan yazılmaz"
        value="0"
      />
      <PointRow
        icon={
          <WoodBox>
            <TrophyIcon size={24} color={DARK} />
          </WoodBox>
        }
        title="Maç"
        sub={`Masada seçilen ${TARGETS} puana ilk ulaşan alır`}
        value={gameOptionValues('tavla', 'target').join(' / ')}
        tone="blue"
      />
    </Card>
    <Card>
      <CardTitle kicker title="KİM KAZANIR?" color={DARK} />
      <Text style={p.body}>
        {`Maç, masa kurulurken seçilen ${TARGETS} puana kadar sürer. Kazandığın her el 1, mars 2 puan getirir. Hedefe ilk ulaşan maçı alır. Örnek, 5 puanlık bir maç:`}
      </Text>
      <View accessible accessibilityLabel="Örnek: 3-2 öndeyken mars yaparsan maç 5-2 biter" style={styles.example}>
        <Score label="ŞİMDİ" score="3 – 2" />
        <NextIcon color="#94A3B8" />
        <View style={[styles.mars, center, bg(CORAL_GRAD)]}>
          <Text maxFontSizeMultiplier={1.2} style={styles.marsText}>
            MARS +2
          </Text>
        </View>
        <NextIcon color="#94A3B8" />
        <Score label="MAÇ SENİN" score="5 – 2" won />
      </View>
    </Card>
    <PrizeCard
      title="Masa ücreti × 2"
      tint="#FDEBD3"
      text="Maçı kazanan iki oyuncunun da masa ücretini alır. Katlama zarı yoktur."
      formula={
        <>
          <ChipAmount value="10K" />
          <Op>× 2 =</Op>
          <ChipAmount value="20K" big color="#8A6416" />
        </>
      }
    />
  </>
);

// ---- Top of the intro sheet

const COLUMNS = [10, 25.2, 40.3, 55.5, 70.7, 85.8, 109, 124.2, 139.3, 154.5, 169.7, 184.8];
/**
 * COLUMNS holds left edges, and a point is 15.2 wide, so adding 7.6 gives its middle. Stones have
 * a radius of 6.6 and are 14 apart, which leaves a gap of 0.8. onTop(0, 3) gives x 17.6 with y 17,
 * 31 and 45, growing downwards from the upper edge.
 */
const onTop = (column: number, count: number) =>
  Array.from({ length: count }, (_, k) => [COLUMNS[column] + 7.6, 17 + 14 * k]);
/**
 * The mirror image of onTop, growing upwards from the lower edge: below(4, 2) gives x 78.3 with y
 * 107 and 93.
 */
const below = (column: number, count: number) =>
  Array.from({ length: count }, (_, k) => [COLUMNS[column] + 7.6, 107 - 14 * k]);
/**
 * Eleven stones for each side, fewer than the 15 of a full set, as the board shows a game under
 * way. No point may appear in both lists, or the stones would be drawn over each other. Within a
 * list, each place must also be unique because it becomes the React key.
 */
const HERO_IVORY = [...onTop(0, 3), ...below(4, 2), ...below(6, 3), ...below(8, 1), ...onTop(11, 2)];
const HERO_NAVY = [...below(0, 3), ...onTop(4, 2), ...onTop(6, 3), ...onTop(9, 1), ...below(11, 2)];

/** A small open board in the middle of a game. */
function HeroBoard() {
  // SVG gradients are found by id, so each board needs its own prefix. useId can return characters
  // such as colons, which are removed here to keep the url(#…) references valid.
  const id = useId().replace(/\W/g, '');
  // Painted from the bottom up: frame, two fields, points, bar, stones and a thin highlight on the
  // rim. The bar fills the space between the fields, from 102 to 108, which is why COLUMNS jumps
  // from 85.8 to 109 there. Points are 44 long, so the upper tips at 54 and the lower ones at 70
  // stay 16 apart. The colour test is swapped for the lower row, so facing points differ in
  // colour. The size of 200 by 118 keeps the proportions of the viewBox.
  return (
    <Svg width={200} height={118} viewBox="0 0 210 124">
      <Defs>
        <SvgGradient id={`${id}wood`} x1="0" y1="0" x2="0" y2="1">
          <Stop offset={0} stopColor="#8B5A2B" />
          <Stop offset={1} stopColor="#4A2C14" />
        </SvgGradient>
        <SvgGradient id={`${id}field`} x1="0" y1="0" x2="1" y2="1">
          <Stop offset={0} stopColor="#F3E2C0" />
          <Stop offset={1} stopColor="#E0C48F" />
        </SvgGradient>
        <RadialGradient id={`${id}ivory`} cx="38%" cy="32%" r="75%">
          <Stop offset={0} stopColor="#FFFFFF" />
          <Stop offset={1} stopColor="#E3D4B2" />
        </RadialGradient>
        <RadialGradient id={`${id}navy`} cx="38%" cy="32%" r="75%">
          <Stop offset={0} stopColor="#546E9E" />
          <Stop offset={1} stopColor="#0E1830" />
        </RadialGradient>
      </Defs>
      <Rect x={1} y={1} width={208} height={122} rx={10} fill={`url(#${id}wood)`} stroke="#3B1A07" strokeWidth={2} />
      <Rect x={9} y={9} width={93} height={106} rx={4} fill={`url(#${id}field)`} />
      <Rect x={108} y={9} width={93} height={106} rx={4} fill={`url(#${id}field)`} />
      {COLUMNS.map((x, i) => (
        <G key={x}>
          <Path d={`M${x} 10h15.2L${x + 7.6} 54Z`} fill={i % 2 ? '#3E5682' : '#D4823A'} />
          <Path d={`M${x} 114h15.2L${x + 7.6} 70Z`} fill={i % 2 ? '#D4823A' : '#3E5682'} />
        </G>
      ))}
      <Rect x={102} y={4} width={6} height={116} fill="#3B2311" />
      {HERO_IVORY.map(([cx, cy]) => (
        <Circle
          key={`${cx} ${cy}`}
          cx={cx}
          cy={cy}
          r={6.6}
          fill={`url(#${id}ivory)`}
          stroke="#B8A47E"
          strokeWidth={0.8}
        />
      ))}
      {HERO_NAVY.map(([cx, cy]) => (
        <G key={`${cx} ${cy}`}>
          <Circle cx={cx} cy={cy} r={6.6} fill={`url(#${id}navy)`} stroke="#0A1222" strokeWidth={0.8} />
          <Circle cx={cx} cy={cy} r={3.8} fill="none" stroke="#E85D4C" strokeWidth={1.2} />
        </G>
      ))}
      <Rect x={1} y={1} width={208} height={122} rx={10} fill="none" stroke="#FFDCAA" strokeOpacity={0.35} />
    </Svg>
  );
}

/**
 * The star has its tips at the middle of each side of the 24-unit box. The control points of the
 * curves lie close to the centre, which pulls the sides inwards and makes the arms thin.
 */
const Twinkle = ({
  x,
  y,
  size,
  color,
  delay,
}: {
  x: number;
  y: number;
  size: number;
  color: string;
  delay: number;
}) => (
  <A kf={kfTwinkle} dur={2400} delay={delay} still={{ opacity: 0.7 }} style={at(x, y, size, size)}>
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Path d="M12 0Q13.5 10.5 24 12Q13.5 13.5 12 24Q10.5 13.5 0 12Q10.5 10.5 12 0Z" fill={color} />
    </Svg>
  </A>
);

/**
 * Laid out on the 390-wide box of styles.hero: the glow (45 + 150) and the board (95 + 100) are
 * both centred on 195. Only the board is inside the floating layer, so the dice and the label keep
 * their place while it moves. They come after it in order to lie on top.
 */
const Hero = () => (
  <View style={styles.hero}>
    <View
      style={[
        at(45, -12, 300, 180),
        bg('radial-gradient(closest-side, rgba(217, 119, 6, 0.5) 0%, rgba(217, 119, 6, 0) 100%)'),
      ]}
    />
    <A kf={kfFloat(6)} dur={4600} style={at(95, 2, 200, 118)}>
      <View style={styles.table}>
        <HeroBoard />
      </View>
    </A>
    <Die n={6} size={30} style={[at(138, 100), styles.heroDie, tiltStyle(-16)]} />
    <Die n={5} size={30} style={[at(222, 94), styles.heroDie, tiltStyle(14)]} />
    <View style={[at(252, 10), styles.fresh, tiltStyle(10), bg('linear-gradient(180deg, #F59E0B 0%, #D97706 100%)')]}>
      <DecorativeText style={[getHeavyTextStyle(10, 12, '#FFFFFF', 1), styles.freshText]}>YENİ</DecorativeText>
    </View>
    <Twinkle x={104} y={20} size={10} color="#FCD34D" delay={0} />
    {/* A delay of 1,100 ms would have the same phase, but show the sparkle at full strength until then. */}
    <Twinkle x={292} y={76} size={8} color="#FFFFFF" delay={-1300} />
  </View>
);

/**
 * In table, perspective has to stand before rotateX, because a transform only affects those listed
 * after it; the other way round, the board would be squashed without any depth. The origin at the
 * bottom edge keeps that edge in place while the far side tilts back. In hot and won only the
 * colours are set, so they must follow the base style in a list.
 */
const styles = StyleSheet.create({
  woodBox: {
    width: 44,
    height: 44,
    flexShrink: 0,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: '#E3CFA6',
  },
  hot: { borderColor: 'rgba(217, 119, 6, 0.4)' },
  example: {
    ...rowStyle,
    justifyContent: 'space-between',
    paddingVertical: 10,
    paddingHorizontal: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#E2E8F0',
    backgroundColor: '#F8FAFC',
  },
  score: { alignItems: 'center' },
  scoreLabel: { color: '#64748B', fontSize: 9.5, fontWeight: '900', letterSpacing: 0.6 },
  scoreText: { color: '#1B2A4A', fontSize: 18, fontWeight: '900' },
  won: { color: '#059669' },
  mars: { minHeight: 26, paddingHorizontal: 10, borderRadius: 13 },
  marsText: { color: '#FFFFFF', fontSize: 12, fontWeight: '900' },
  hero: { width: 390, height: 240 },
  table: { transform: [{ perspective: 560 }, { rotateX: '30deg' }], transformOrigin: '50% 100%' },
  heroDie: { borderRadius: 8, boxShadow: '0 7px 12px rgba(74, 44, 20, 0.5), inset -2px -3px 0 rgba(0, 0, 0, 0.1)' },
  fresh: {
    ...rowStyle,
    height: 20,
    paddingLeft: 6,
    paddingRight: 8,
    borderRadius: 10,
    boxShadow: '0 0 12px rgba(217, 119, 6, 0.6)',
  },
  freshText: {
    textShadowColor: 'rgba(120, 53, 15, 0.6)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 1,
  },
});

/**
 * Comes last because it reads ICONS, Points, Hero and the other constants while the module loads.
 * Scene, Badge, StageBg, Points and Hero are passed as components, to be rendered by whoever shows
 * the guide, whereas the icons are ready elements. The steps run in the order of Scene1 to Scene6,
 * and each text describes its own scene, so move them as pairs. Several rules are told more than
 * once: that a mars brings 2 points stands in the steps, the rules and the scoring page. A change
 * to a rule has to reach all of these places and agree with TAVLA_RULES.
 */
export const GUIDE: Guide = {
  howto: {
    key: 'tavla',
    name: 'Tavla',
    theme: {
      accent: ACCENT,
      dark: DARK,
      tipBg: 'rgba(217, 119, 6, 0.1)',
      iconBg: 'rgba(217, 119, 6, 0.12)',
      badge: 'linear-gradient(135deg, #F59E0B 0%, #D97706 55%, #B45309 100%)',
      badgeShadow: '0 6px 14px rgba(217, 119, 6, 0.35)',
    },
    Badge,
    StageBg: TavlaStage,
    steps: [
      {
        title: 'Amaç: taşlarını evine topla',
        body: 'İki oyuncunun da 15 taşı var. Taşlarını zarla evine getirir, sonra toplarsın. Bütün taşlarını ilk toplayan eli kazanır.',
        tip: 'Taşların hep aynı yöne, sağ alttaki evine gider.',
        Scene: Scene1,
      },
      {
        title: 'Kim başlar?',
        body: 'Elin başında ikiniz için de birer zar atılır. Büyük atan başlar ve ilk hamlesini bu iki zarla oynar.',
        tip: 'Zarlar eşitse yeniden atılır.',
        Scene: Scene2,
      },
      {
        title: 'Zar at, iki sayıyı oyna',
        body: 'Sıran gelince zarları at. İki sayıyı tek taşla ya da iki ayrı taşla oyna. Çift atarsan o sayıyı dört kez oynarsın.',
        tip: 'İki zarı da oynayabiliyorsan ikisini de oynamak zorundasın.',
        Scene: Scene3,
      },
      {
        title: 'Kapı ve kırma',
        body: 'Rakibin 2 ya da daha çok taşının durduğu hane kapıdır, oraya taş koyamazsın. Tek duran taş açıktır: üstüne gelirsen kırarsın.',
        tip: 'Taşlarını ikişer ikişer diz, açık taş bırakma.',
        Scene: Scene4,
      },
      {
        title: 'Kırık taş önce girer',
        body: 'Kırılan taş ortaya gider. Başka taş oynamadan önce onu zarla rakibin evine sokman gerekir. Giremiyorsa sıra rakibe geçer.',
        tip: 'Zarın sayısı, rakibin evinde gireceğin hanedir.',
        Scene: Scene5,
      },
      {
        title: 'Topla ve kazan',
        body: '15 taşın da evine girince zarla toplamaya başlarsın. Hepsini ilk toplayan 1 puan alır. Rakip hiç toplayamadıysa mars olur: 2 puan.',
        tip: `Maç ${TARGETS} puana oynanır. İlk ulaşan kazanır.`,
        Scene: Scene6,
      },
    ],
    rules: [
      {
        title: 'TEMEL',
        items: [
          {
            icon: ICONS.point,
            title: '15 taş, 24 hane',
            text: 'İki oyuncu da 15’er taşla başlar. Tahtada 24 hane var; son 6 hane senin evin.',
          },
          {
            icon: ICONS.five,
            title: 'Kim başlar?',
            text: 'Elin başında ikiniz için de birer zar atılır. Büyük atan başlar ve bu iki sayıyı oynar. Eşitlikte iki zar da yeniden atılır.',
          },
          {
            icon: ICONS.twoDice,
            title: 'İki zar, iki hamle',
            text: 'Zarlar ayrı ayrı oynanır: tek taşla ya da iki ayrı taşla.',
          },
          {
            icon: ICONS.double,
            title: 'Çift',
            text: 'İki zar aynı gelirse (örneğin 4-4) o sayıyı dört kez oynarsın.',
          },
        ],
      },
      {
        title: 'ÖZEL DURUMLAR',
        items: [
          {
            icon: ICONS.gate,
            title: 'Kapı',
            text: 'Rakibin 2 ya da daha çok taşının durduğu haneye taş koyamazsın.',
          },
          {
            icon: ICONS.hit,
            title: 'Açık taş ve kırma',
            text: 'Tek duran taşın üstüne gelirsen onu kırarsın, taş ortaya gider.',
          },
          {
            icon: ICONS.entry,
            title: 'Giriş',
            text: 'Kırık taşın varsa önce onu rakibin evine sokarsın. Sokamıyorsan sıra geçer.',
          },
          {
            icon: ICONS.must,
            title: 'Oynayabildiğini oyna',
            text: 'İki zar da oynanabiliyorsa ikisini de oynarsın. Birini oynayınca öbürü oynanamıyorsa büyük zarı oynarsın. Hiç hamlen yoksa sıra geçer.',
          },
        ],
      },
      {
        title: 'BİTİRME',
        items: [
          {
            icon: ICONS.bearOff,
            title: 'Taş toplama',
            text: '15 taşın da evine girince toplarsın: zar, gösterdiği hanedeki taşı alır. Üst hanelerde taşın kalmadıysa büyük zar en üstteki taşını alır.',
          },
          {
            icon: <TrophyIcon color={ACCENT} />,
            title: 'Eli kazanmak',
            text: 'Bütün taşlarını ilk toplayan eli kazanır: 1 puan. Rakip hiç toplayamadıysa mars: 2 puan.',
          },
          {
            icon: <MarsBadge size={26} />,
            title: 'Maç',
            text: `Masada seçilen ${TARGETS} puana ilk ulaşan kazanır. Katlama zarı yoktur.`,
          },
        ],
      },
    ],
    mistakes: [
      { bold: 'Kırık taşın varken başka taş oynamaya çalışmak:', text: 'önce kırık taş girer.' },
      { bold: 'Taşlarını tek tek açık bırakmak:', text: 'kırılırsan eve dönüş yolun uzar.' },
      { bold: 'Erkenden toplamaya çalışmak:', text: '15 taşın da evine girmeden taş toplayamazsın.' },
    ],
    Points,
    fullRules: TAVLA_RULES,
  },
  intro: {
    layout: 'card',
    kicker: 'TAHTA OYUNU',
    subtitle: 'Zar at, taşlarını topla, ilk bitiren kazanır.',
    duration: `${TARGETS} puan`,
    durationIcon: <TrophyIcon size={14} color="#64748B" />,
    Hero,
    glow: 'radial-gradient(60% 60% at 50% 0%, rgba(217, 119, 6, 0.18) 0%, rgba(217, 119, 6, 0) 100%)',
    border: 'rgba(217, 119, 6, 0.4)',
  },
};
