/*
 * Puts together the Pişti guide: the how-to part with its theme, steps, rules, mistakes and
 * scoring page, and the intro part with an animated group of cards. Small drawing helpers come
 * first, because ICONS and GUIDE use them while the module loads. Components such as Points and
 * Hero read the styles further down only when they render. The target scores come from the game
 * catalog, but the other numbers in the texts are written by hand and recur in the steps, the
 * rules and the scoring page.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { gameOptionValuesText } from '../../core/catalog';
import { SuitGlyph, suitColor } from '../../games/cards/suits';
import { RULES } from '../../games/pisti/rules/rulesText';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { keyframes, kfFloat } from '../frame/keyframes';
import { A } from '../frame/Layer';
import type { Guide } from '../guide';
import { Card, CardTitle, Coin, IconBox, PointRow, p } from '../kit/cards';
import { Face } from '../kit/Face';
import { CardBack, type CardCode, cardOf, PlayingCard } from '../kit/playingCards';
import { at, bg, center, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import { MiniPair, PAPER_GRAD, PistiStage, RIVAL_NAME, Twinkle } from './parts';
import { Scene1, Scene2, Scene3, Scene4, Scene5, Scene6 } from './scenes';

/**
 * Written out again as rgba(16, 185, 129) wherever transparency is needed: in the theme, the
 * tinted card of an icon, the glow behind the hero and the intro's glow and border. The badge
 * gradient repeats it in hex. A new accent has to reach all of these.
 */
const ACCENT = '#10B981';
/**
 * Used for the heart on the badge and for the headings of the scoring page. The badge gradient
 * ends in the same colour but spells it out.
 */
const DARK = '#047857';

/**
 * Text of the target scores the catalog offers for this game, read once at load. It is inserted in
 * the first step, in the scoring page and in the last rule, so those follow the catalog. The last
 * rule appends the fixed Turkish suffix ’dir, which has to suit the sound of the final number, and
 * the example with target 101 is fixed as well.
 */
const TARGETS = gameOptionValuesText('pisti', 'target');

// ---- Icons

const Badge = () => (
  <Svg width={26} height={26} viewBox="0 0 24 24" fill="none">
    <Rect
      x={3.5}
      y={4.5}
      width={9.5}
      height={13.5}
      rx={2}
      stroke="#FFFFFF"
      strokeWidth={1.8}
      transform="rotate(-14 8.2 11.2)"
    />
    <Rect x={10.4} y={5} width={9.6} height={14} rx={2} fill="#FFFFFF" transform="rotate(12 15.2 12)" />
    <Path
      d="M15.2 15.2C12.8 13.3 12.3 12.2 12.7 11.1C13.1 10 14.6 9.9 15.3 11.1C16.2 10 17.7 10.4 17.8 11.5C17.9 12.7 17 13.7 15.2 15.2Z"
      fill={DARK}
    />
  </Svg>
);

/**
 * Line icon in the accent colour. The optional second path is painted solid and without a stroke
 * on top of the outline, for details that would look hollow as lines.
 */
const icon = (d: string, filled?: string) => (
  <LineIcon d={d} color={ACCENT}>
    {filled ? <Path d={filled} fill={ACCENT} stroke="none" /> : null}
  </LineIcon>
);

const CROWN = 'M4 16L5.5 7L9.8 11L12 5.5L14.2 11L18.5 7L20 16ZM5 20H19';
/**
 * Elements made once at load, so icon and CROWN must be defined above. The middle entry is built
 * by hand because its card needs a transparent tint, while icon can fill a path only with the
 * solid accent. The doubleJack entry uses both arguments: an outlined crown with a solid star at
 * its upper right.
 */
const ICONS = {
  deck: icon(
    'M6 3H15A1.5 1.5 0 0 1 16.5 4.5V17A1.5 1.5 0 0 1 15 18.5H6A1.5 1.5 0 0 1 4.5 17V4.5A1.5 1.5 0 0 1 6 3ZM19.5 6.5V20A1.5 1.5 0 0 1 18 21.5H8',
  ),
  middle: (
    <LineIcon d="M4 8H10V20H4Z" color={ACCENT}>
      <Rect x={13} y={4} width={7} height={12} rx={1} fill="rgba(16, 185, 129, 0.18)" />
      <Path d="M16.5 8V12" />
    </LineIcon>
  ),
  turn: icon('M7.5 10H16.5V21.5H7.5ZM12 7V2.5M9.5 4.5L12 2.2L14.5 4.5'),
  deal: icon('M19.5 12A7.5 7.5 0 1 1 16.8 6.2M17.5 2.5V7H13'),
  same: icon('M3 5H8.5V16H3ZM15.5 5H21V16H15.5ZM10.8 9H13.2M10.8 12H13.2M4 20H20'),
  jack: icon(CROWN),
  star: icon('M12 2.5Q13 11 21.5 12Q13 13 12 21.5Q11 13 2.5 12Q11 11 12 2.5Z'),
  doubleJack: icon(
    'M3.5 17L4.8 10L8.2 13L10 8.5L11.8 13L15.2 10L16.5 17ZM4.5 20.5H15.5',
    'M19 2Q19.5 6 23 6.5Q19.5 7 19 11Q18.5 7 15 6.5Q18.5 6 19 2Z',
  ),
  take: icon('M4 14V19.5H20V14M12 3V13M8 9.5L12 13.5L16 9.5'),
  flag: icon('M5.5 21.5V3H18.5L15.5 7.5L18.5 12H5.5'),
};

// ---- Points

const TINT = { bg: '#F1F5F9', border: '#F1F5F9' };

/**
 * Miniature of a single card for a scoring row, with the rank above the suit. It draws its own
 * face at 26 by 36 instead of using PlayingCard.
 */
function OneCard({ card }: { card: CardCode }) {
  const { rank, suit } = cardOf(card);
  // The rank 10 is the one with two digits, so it gets −0.8 as the last text argument where the
  // other ranks get 0. Of the cards shown on the scoring page, 10D takes this branch, while 2C, AS
  // and JC don't.
  return (
    <IconBox tint={TINT}>
      <View style={[styles.oneCard, center, bg(PAPER_GRAD)]}>
        <DecorativeText style={getHeavyTextStyle(11, 11, suitColor(suit), rank === '10' ? -0.8 : 0)}>
          {rank}
        </DecorativeText>
        <SuitGlyph suit={suit} size={12} />
      </View>
    </IconBox>
  );
}

/**
 * Paper shade of the two lower cards in DeckBox, darker towards the bottom so that they stand
 * apart from the card back on top.
 */
const EDGE = 'linear-gradient(180deg, #FFFDF7 0%, #E6D5B3 100%)';

/**
 * Suggests a stack with three cards, painted from the lowest up. Each one lies 3 further left and
 * 2 higher than the one before, from 13, 8 through 10, 6 to 7, 4. The lowest reaches 13 + 20 = 33
 * across and 8 + 27 = 35 down, which stays inside the box of 40.
 */
const DeckBox = () => (
  <IconBox tint={TINT}>
    <View style={styles.deckBox}>
      <View style={[at(13, 8, 20, 27), styles.deckEdge, bg(EDGE)]} />
      <View style={[at(10, 6, 20, 27), styles.deckEdge, bg(EDGE)]} />
      <CardBack w={20} shadow="0 1px 3px rgba(27, 42, 74, 0.25)" style={at(7, 4)} />
    </View>
  </IconBox>
);

interface BarProps {
  name: string;
  /**
   * Filled part of the track in percent, from 0 to 100. It is passed apart from the value and
   * nothing compares the two: 87 of 101 is about 86, and 64 of 101 about 63.
   */
  pct: number;
  /**
   * Score as shown at the end of the row; it has no effect on the length of the bar.
   */
  value: string;
  /**
   * Marks the reader's own row, which gets the green bar and number; false when left out.
   */
  mine?: boolean;
}

/**
 * Name and value have fixed widths and the track takes the rest, so the tracks of rows below each
 * other start and end at the same place and their lengths can be compared. A long name is cut to
 * one line instead of making its row taller. For the reader's own row, the gradient is laid over
 * the grey background colour of the bar.
 */
const Bar = ({ name, pct, value, mine = false }: BarProps) => (
  <View style={styles.barRow}>
    <Face name={name} size={26} />
    <Text numberOfLines={1} style={styles.barName}>
      {name}
    </Text>
    <View style={styles.track}>
      <View
        style={[styles.bar, { width: `${pct}%` }, mine && bg('linear-gradient(90deg, #059669 0%, #34D399 100%)')]}
      />
    </View>
    <Text style={[styles.barValue, mine && styles.myValue]}>{value}</Text>
  </View>
);

/**
 * Section heading of the scoring page, with the kicker look and the dark colour fixed in one place
 * for its three cards.
 */
const Kicker = ({ title }: { title: string }) => <CardTitle kicker title={title} color={DARK} />;

/**
 * The note's total of 16 is the sum of the rows other than pişti: 3 for most cards, 3 for the ten
 * of diamonds, 2 for the two of clubs, 4 for the aces and 4 for the jacks. Changing one of those
 * values means changing the note. The example is one accessible element with a spoken sentence in
 * place of its bars, so 87, 64 and 101 in that label must match what is drawn. The string
 * expressions around TARGETS keep the spaces that JSX would trim at line ends.
 */
const Points = () => (
  <>
    <Card>
      <Kicker title="PUANLAMA" />
      <PointRow
        icon={
          <IconBox tint={TINT}>
            <MiniPair a="7H" b="7C" />
          </IconBox>
        }
        title="Pişti"
        sub="Tek kartı aynı değerle almak"
        value="+10"
        tone="green"
      />
      <PointRow
        icon={
          <IconBox tint={TINT}>
            <MiniPair a="JS" b="JH" />
          </IconBox>
        }
        title="Valeye Vale piştisi"
        sub="Tek Valeyi Vale ile almak"
        value="+20"
        tone="green"
      />
      <PointRow
        icon={<DeckBox />}
        title="En çok kart"
        sub="Elde en çok kartı toplayan (eşitse kimse almaz)"
        value="+3"
        tone="green"
      />
      <PointRow
        icon={<OneCard card="10D" />}
        title="Karo onlusu (10♦)"
        sub="Tek kart, büyük puan"
        value="+3"
        tone="green"
      />
      <PointRow
        icon={<OneCard card="2C" />}
        title="Sinek ikilisi (2♣)"
        sub="Küçük ama değerli"
        value="+2"
        tone="green"
      />
      <PointRow icon={<OneCard card="AS" />} title="Her As" sub="Dört As var, her biri" value="+1" tone="green" />
      <PointRow icon={<OneCard card="JC" />} title="Her Vale" sub="Dört Vale var, her biri" value="+1" tone="green" />
      <View style={styles.note}>
        <LineIcon d="M12 11V16.5M12 7.5V7.6M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3" size={16} color="#64748B" />
        <Text style={styles.noteText}>
          Bir elde piştiler dışında toplam 16 puan vardır. Tek kartı Vale ile almak pişti sayılmaz.
        </Text>
      </View>
    </Card>
    <Card>
      <Kicker title="KİM KAZANIR?" />
      <Text style={p.body}>
        {'Her elin puanı toplamına eklenir. Masanın bitiş puanı '}
        <Text style={styles.strong}>{TARGETS}</Text>
        {
          ' olabilir. El sonunda bu puana ulaşan varsa puanı yüksek olan maçı kazanır. İkisi de eşit puanla ulaştıysa bir el daha oynanır.'
        }
      </Text>
      <View accessible accessibilityLabel={`Örnek: Sen 87, ${RIVAL_NAME} 64; hedef 101`} style={styles.example}>
        <Bar name="Sen" pct={86} value="87" mine />
        <Bar name={RIVAL_NAME} pct={63} value="64" />
        <View style={styles.goal}>
          <LineIcon d="M5 22V3H19L16 8L19 13H5" size={12} color="#D97706" strokeWidth={2.4} />
          <Text style={styles.goalText}>HEDEF 101</Text>
        </View>
      </View>
    </Card>
    <Card>
      <Kicker title="ÖDÜL" />
      <PointRow
        icon={
          <View style={[styles.prize, center]}>
            <Coin size={30} />
          </View>
        }
        title="Ödül = masa ücreti × 2"
        sub="İki kişilik masada kazanan ikisinin ücretini alır. Örnek: 1K masada 2K."
        value="×2"
        tone="gold"
      />
    </Card>
  </>
);

// ---- Top of the intro sheet

const kfGlint = keyframes({
  '0%': { transform: [{ translateX: -24 }, { rotate: '20deg' }] },
  '55%, 100%': { transform: [{ translateX: 90 }, { rotate: '20deg' }] },
});
/**
 * Shared by the two tilted side cards. The front card has a deeper shadow of its own plus a green
 * glow.
 */
const HERO_SHADOW = '0 14px 22px rgba(18, 28, 51, 0.35)';
/**
 * Motion shared by the three hero cards. They differ in their delay, which is absent, −1400 or
 * −2600 within a cycle of 3800, so they don't rise and fall in unison.
 */
const BOB = { kf: kfFloat(6), dur: 3800 };
/**
 * White that is fully transparent at both ends, so the moving strip has soft edges instead of
 * looking like a solid block.
 */
const GLINT =
  'linear-gradient(90deg, rgba(255, 255, 255, 0) 0%, rgba(255, 255, 255, 0.75) 50%, rgba(255, 255, 255, 0) 100%)';

/**
 * Paint order matters: the glow lies at the back, then the side cards, then the front card that
 * overlaps both, and finally the label. The layout is centred on 195, half of the hero's width of
 * 390: the glow spans 45 to 345, the front card 158 to 232, and the side cards have their middles
 * at 135 and 255. The label is split in two views, with the shadow on the outer one and the
 * clipping of the glint on the inner one.
 */
const Hero = () => (
  <View style={styles.hero}>
    <View
      style={[
        at(45, 0, 300, 170),
        bg('radial-gradient(closest-side, rgba(16, 185, 129, 0.45) 0%, rgba(16, 185, 129, 0) 100%)'),
      ]}
    />
    <A {...BOB} delay={-1400} style={at(104, 40, 62, 89)}>
      <CardBack w={62} shadow={HERO_SHADOW} style={tiltStyle(-16)} />
    </A>
    <A {...BOB} delay={-2600} style={at(224, 40, 62, 89)}>
      <PlayingCard card="7C" w={62} shadow={HERO_SHADOW} style={tiltStyle(16)} />
    </A>
    <A {...BOB} style={at(158, 12, 74, 107)}>
      <PlayingCard card="7H" w={74} shadow="0 16px 24px rgba(18, 28, 51, 0.38), 0 0 30px rgba(110, 231, 183, 0.55)" />
    </A>
    <View style={[at(222, 6), styles.pistiShadow, tiltStyle(10)]}>
      <View style={[styles.pisti, center, bg('linear-gradient(135deg, #F5C542 0%, #F5A524 100%)')]}>
        <DecorativeText style={getHeavyTextStyle(12, 14, '#3B2A06', 0.6)}>PİŞTİ!</DecorativeText>
        <A kf={kfGlint} dur={3000} delay={600} still={false} style={[at(0, -8, 10, 38), styles.glint, bg(GLINT)]} />
      </View>
    </View>
    <Twinkle x={146} y={8} size={12} color="#FFFFFF" dur={2400} />
  </View>
);

/**
 * The glint's own transform parks its strip of width 10 at −24, left of the label, where overflow
 * hidden cuts it off. It matches the first translateX of kfGlint, so the strip stays out of sight
 * during the delay of 600 before the sweep. The track clips as well, which keeps the bar inside
 * its rounded ends. The deck edge's shadow has no blur and an offset of 1.5, so it draws a thin
 * line along the bottom of the card.
 */
const styles = StyleSheet.create({
  oneCard: {
    width: 26,
    height: 36,
    borderRadius: 5,
    boxShadow: '0 2px 4px rgba(27, 42, 74, 0.2), inset 0 0 0 1px rgba(31, 41, 55, 0.16)',
  },
  deckBox: { width: 40, height: 40 },
  deckEdge: { borderRadius: 4, boxShadow: '0 1.5px 0 #A3845A' },
  barRow: { ...rowStyle, gap: 10 },
  barName: { width: 38, color: '#121826', fontSize: 12.5, lineHeight: 16, fontWeight: '900' },
  track: { flex: 1, height: 10, overflow: 'hidden', borderRadius: 5, backgroundColor: '#E8EDF5' },
  bar: { height: 10, borderRadius: 5, backgroundColor: '#94A3B8' },
  barValue: { width: 30, color: '#64748B', fontSize: 13, lineHeight: 16, fontWeight: '900', textAlign: 'right' },
  myValue: { color: '#059669' },
  note: { flexDirection: 'row', gap: 8, padding: 10, borderRadius: 12, backgroundColor: '#F8FAFC' },
  noteText: { flex: 1, color: '#64748B', fontSize: 12.5, lineHeight: 17, fontWeight: '700' },
  strong: { color: '#121826', fontWeight: '900' },
  example: { gap: 8 },
  goal: { ...rowStyle, justifyContent: 'flex-end', gap: 4 },
  goalText: { color: '#B45309', fontSize: 11, lineHeight: 14, fontWeight: '900', letterSpacing: 0.6 },
  prize: {
    width: 44,
    height: 44,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#F3DE9E',
    backgroundColor: '#FFF7E0',
  },
  hero: { width: 390, height: 240 },
  pistiShadow: {
    borderRadius: 8,
    boxShadow: '0 6px 12px rgba(18, 28, 51, 0.3), 0 0 14px rgba(245, 197, 66, 0.55)',
  },
  pisti: { height: 22, overflow: 'hidden', paddingHorizontal: 8, borderRadius: 8 },
  glint: { transform: [{ translateX: -24 }] },
});

/**
 * The texts describe one consistent deal: the first round uses 4 + 4 + 4 = 12 of the 52 cards, and
 * the remaining 40 last for five more rounds of 8. Scores in the steps and rules must agree with
 * Points, such as 10 for a pişti and 20 for a jack taken with a jack. Texts that contain TARGETS
 * need backticks, since it would appear literally in ordinary quotes. RULES is passed on as it is,
 * without a conversion step. Hero is handed over as a component, while each rule's icon is a
 * finished element from ICONS.
 */
export const GUIDE: Guide = {
  howto: {
    key: 'pisti',
    name: 'Pişti',
    theme: {
      accent: ACCENT,
      dark: DARK,
      tipBg: 'rgba(16, 185, 129, 0.1)',
      iconBg: 'rgba(16, 185, 129, 0.12)',
      badge: 'linear-gradient(135deg, #10B981 0%, #047857 100%)',
      badgeShadow: '0 6px 14px rgba(16, 185, 129, 0.35)',
    },
    Badge,
    StageBg: PistiStage,
    steps: [
      {
        title: 'Amaç: bitiş puanına ilk sen ulaş',
        body: `İki kişilik bir kart oyunu. Ortadaki kartları toplar, puan kazanırsın. Masanın bitiş puanına (${TARGETS}) ilk ulaşan maçı alır.`,
        tip: 'Her elin puanı toplamına eklenir.',
        Scene: Scene1,
      },
      {
        title: 'Dağıtım: 4 sana, 4 ortaya',
        body: '52’lik desteden 4’er kart alırsınız. Başta ortaya da 4 kart konur: 3’ü kapalı, üstteki açık. Elleriniz bitince 4’er kart daha gelir.',
        tip: 'Dağıtan her el değişir. Dağıtmayan başlar.',
        Scene: Scene2,
      },
      {
        title: 'Aynı kartı at, yığını al',
        body: 'Sıran gelince bir kart at. En üstteki kartla aynı değerdeyse bütün yığın senin olur. Değilse kartın yığının üstünde kalır.',
        tip: 'Yer boşsa attığın kart orada kalır.',
        Scene: Scene3,
      },
      {
        title: 'Vale hepsini süpürür',
        body: 'Yer boş değilse Vale (J), hangi kartın üstüne atılırsa atılsın ortadakilerin hepsini alır. Yığın ne kadar büyükse Vale o kadar değerlidir.',
        tip: 'Valeni kalabalık bir yığına sakla.',
        Scene: Scene4,
      },
      {
        title: 'Pişti: tek karta +10',
        body: 'Yerdeki tek kartı aynı değerde bir kartla alırsan pişti yaparsın: 10 puan. Tek kartı Vale ile almak pişti değildir.',
        tip: 'Tek Valeyi Vale ile alırsan 20 puan kazanırsın.',
        Scene: Scene5,
      },
      {
        title: 'El sonu: kartlar sayılır',
        body: 'Deste bitince yerde kalanlar yığını son alanın olur. En çok kart +3 (eşitlikte kimse almaz), 2♣ +2, 10♦ +3, her As ve her Vale +1.',
        tip: 'Bitiş puanına ulaşan varsa puanı yüksek olan kazanır. Eşitlikte bir el daha oynanır.',
        Scene: Scene6,
      },
    ],
    rules: [
      {
        title: 'TEMEL',
        items: [
          {
            icon: ICONS.deck,
            title: 'Deste ve oyuncular',
            text: 'İki kişi 52’lik desteyle oynar. Herkese 4 kart dağıtılır.',
          },
          {
            icon: ICONS.middle,
            title: 'Ortaya 4 kart',
            text: 'İlk dağıtımda ortaya 4 kart konur: 3’ü kapalı, en üstteki açık. Yığının üstü hep açıktır.',
          },
          {
            icon: ICONS.turn,
            title: 'Sırayla bir kart',
            text: 'Sıran gelince elinden bir kart atarsın, sonra sıra rakibe geçer. Dağıtan her el değişir, dağıtmayan başlar.',
          },
          {
            icon: ICONS.deal,
            title: 'Yeni dağıtım',
            text: 'İkinizin de kartı bitince desteden 4’er kart daha gelir. Bu, deste bitene kadar sürer.',
          },
        ],
      },
      {
        title: 'YIĞINI ALMAK',
        items: [
          {
            icon: ICONS.same,
            title: 'Aynı değer',
            text: 'En üstteki kartla aynı değerde bir kart bütün yığını alır. Yer boşsa kartın orada kalır.',
          },
          {
            icon: ICONS.jack,
            title: 'Vale (J)',
            text: 'Yer boş değilse Vale, en üstte ne olursa olsun bütün yığını alır.',
          },
          {
            icon: ICONS.star,
            title: 'Pişti',
            text: 'Yerdeki tek kartı aynı değerle almak piştidir: 10 puan. Tek kartı Vale ile almak pişti sayılmaz.',
          },
          {
            icon: ICONS.doubleJack,
            title: 'Valeye Vale',
            text: 'Yerdeki tek Valenin üstüne Vale atıp alırsan 20 puan kazanırsın.',
          },
        ],
      },
      {
        title: 'EL SONU',
        items: [
          {
            icon: ICONS.take,
            title: 'Son alan alır',
            text: 'Deste ve eller bitince yerde kalan kartlar yığını son alan oyuncunun olur.',
          },
          {
            icon: ICONS.flag,
            title: 'Bitiş puanına kadar',
            text: `El puanları toplanır. Masanın bitiş puanı ${TARGETS}’dir. El sonunda ulaşan varsa puanı yüksek olan kazanır. İkisi de eşit puanla ulaştıysa bir el daha oynanır.`,
          },
        ],
      },
    ],
    mistakes: [
      { bold: '', text: 'Valeyi bir iki kartlık yığına harcamak.' },
      { bold: '', text: 'Yer boşken rakibin eşleyebileceği bir kart atıp ona pişti şansı vermek.' },
      { bold: '', text: 'Hangi As ve Valelerin çıktığını aklında tutmamak.' },
    ],
    Points,
    fullRules: RULES,
  },
  intro: {
    layout: 'card',
    kicker: 'KART OYUNU',
    subtitle: 'Aynı kartı at, yığını topla, pişti yap.',
    duration: '10–15 dk',
    Hero,
    glow: 'radial-gradient(60% 60% at 50% 0%, rgba(16, 185, 129, 0.16) 0%, rgba(16, 185, 129, 0) 100%)',
    border: 'rgba(16, 185, 129, 0.45)',
  },
};
