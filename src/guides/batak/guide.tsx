/*
 * Supplies everything the guide screens show for this game: texts, colours, icons, scenes, the
 * points page and the drawing for the intro. The exported object at the end ties the parts
 * together, and the screens read from it without knowing the game. Bid limits and deal counts come
 * from the rules and the catalog, so most texts follow a change there; the worked scores and
 * prizes are written by hand. Icons, styles and texts are built once, when the module loads.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Path, Rect } from 'react-native-svg';
import { gameOptionValues, gameOptionValuesText } from '../../core/catalog';
import { MAX_BID, MIN_BID } from '../../games/batak/rules/cards';
import { RULES } from '../../games/batak/rules/rulesText';
import { PlayingCard as TableCard } from '../../games/cards/CardFace';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { keyframesFromRows, kfFloat } from '../frame/keyframes';
import { A } from '../frame/Layer';
import type { Guide } from '../guide';
import { Card, CardTitle, Coin, PointRow, PrizeCard, p, RankList } from '../kit/cards';
import { PlayingCard } from '../kit/playingCards';
import { at, bg, center, circle, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';
import { Scene4, Scene5, Scene6 } from './lastScenes';
import {
  BatakStage,
  GavelIcon,
  LEFT_OPPONENT_NAME,
  RIGHT_OPPONENT_NAME,
  SPADE,
  TOP_OPPONENT_NAME,
  VIOLET_GRAD,
} from './parts';
import { Scene1, Scene2, Scene3 } from './scenes';

/**
 * The same colour is written as `rgba(124, 58, 237, …)` in the gradients, shadows and borders
 * below, since a transparent shade cannot be made from this string. A new accent has to be changed
 * there as well.
 */
const ACCENT = '#7C3AED';
/**
 * Used for text and headings on light backgrounds, and as the theme's `dark`, which both guide
 * screens use for their coloured texts.
 */
const DARK = '#5B21B6';
/**
 * Fills areas inside the line icons, so the accent outline stays visible on top of it.
 */
const PALE = '#EDE9FE';

/**
 * The points page relies on the order: the first value is labelled as the short match and the last
 * as the long one, so the values must rise. With 5, 7 and 11, for example, the sentence reads "5,
 * 7 ya da 11 el". It needs at least two values to read properly.
 */
const DEALS = gameOptionValues('batak', 'deals');
/**
 * Serves as the title of a rule and as the duration on the intro sheet, so the two cannot differ.
 */
const DEALS_TEXT = `${gameOptionValuesText('batak', 'deals')} el`;

// ---- Icons

const SpadeIcon = ({ c = ACCENT, size = 20 }: { c?: string; size?: number }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path d={SPADE} fill={c} />
  </Svg>
);
/**
 * White, because it is drawn on the violet gradient of `theme.badge`.
 */
const Badge = () => <SpadeIcon c="#FFFFFF" size={22} />;

/**
 * The second card has a fill and is drawn later, so it hides the lines of the first one where they
 * overlap. Each card turns around its own centre: the first spans 3.5 to 13.5 across and 5 to 19
 * down, which gives the point 8.5, 12. If a card is moved, its centre in `rotate` must move with
 * it. The arrow turns the same drawing into the icon for the length of a match.
 */
const TwoCardsIcon = ({ arrow = false }: { arrow?: boolean }) => (
  <Svg width={20} height={20} viewBox="0 0 24 24" fill="none" stroke={ACCENT} strokeWidth={2} strokeLinecap="round">
    <Rect x={3.5} y={5} width={10} height={14} rx={2} transform="rotate(-8 8.5 12)" />
    <Rect x={10} y={5} width={10} height={14} rx={2} fill={PALE} transform="rotate(8 15 12)" />
    {arrow ? <Path d="M15 15.5V9.5M12.8 11.5L15 9.2L17.2 11.5" strokeLinejoin="round" /> : null}
  </Svg>
);

/**
 * `d` is the outline in the accent colour and `shape` an optional second path filled with the pale
 * one. Icons that need a solid accent part without a stroke do not fit this and are written out in
 * `ICONS`.
 */
const icon = (d: string, shape?: string) => (
  <LineIcon d={d} color={ACCENT}>
    {shape ? <Path d={shape} fill={PALE} /> : null}
  </LineIcon>
);

/**
 * These are finished elements and not components, so they take no props; the rules below place
 * them as they are. An icon that needs a size or colour per use has to be a component, like
 * `SpadeIcon`.
 */
const ICONS = {
  people: icon(
    'M9 4.5A3.3 3.3 0 1 0 9 11.1A3.3 3.3 0 1 0 9 4.5M2.8 19.5A6.2 6.2 0 0 1 15.2 19.5M16 5A3.1 3.1 0 0 1 16 11M18 14.2C20 15.1 21.2 17 21.2 19.5',
  ),
  follow: (
    <LineIcon
      d="M7 3H17A1.5 1.5 0 0 1 18.5 4.5V19.5A1.5 1.5 0 0 1 17 21H7A1.5 1.5 0 0 1 5.5 19.5V4.5A1.5 1.5 0 0 1 7 3Z"
      color={ACCENT}
    >
      <Path
        d="M12 15.8C9.3 13.7 8.5 12.4 8.9 11C9.3 9.6 11.2 9.4 12 10.9C12.8 9.4 14.7 9.6 15.1 11C15.5 12.4 14.7 13.7 12 15.8Z"
        fill={ACCENT}
        stroke="none"
      />
    </LineIcon>
  ),
  raise: icon('M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3M12 16.5V8M8.5 11L12 7.5L15.5 11'),
  bolt: icon('', 'M13 2.5L5 13.5H11L10.5 21.5L19 10H12.8Z'),
  padlock: (
    <LineIcon d="M6 10.5H18V20.5H6ZM8.5 10.5V8A3.5 3.5 0 0 1 15.5 8V10.5" color={ACCENT}>
      <Circle cx={12} cy={15.5} r={1.5} fill={ACCENT} stroke="none" />
    </LineIcon>
  ),
  crown: icon('M5 20.5H19', 'M4 16.5L5 7L9.5 11L12 5L14.5 11L19 7L20 16.5Z'),
  score: icon('M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3M12 8V16M8 12H16'),
};

// ---- Points

interface CardsBoxProps {
  /**
   * Left out, the box is violet. Red marks a lost bid.
   */
  tone?: 'red';
  /**
   * The number on the front card: the tricks taken in the example, not the points, which
   * `PointRow` shows beside it.
   */
  n: string;
  /**
   * Picks an entry of `BOX_CARDS`, so a further count needs an entry there too.
   */
  cards?: 1 | 2 | 3;
  mark?: 'ok' | 'no';
}

/**
 * Each card is x, y and tilt inside a box of 44 by 44, listed from back to front. A single card of
 * 18 starts at 13, which leaves 13 on either side. In the fan of three, cards of 16 start at 8, 14
 * and 20, so the last ends at 36 and 8 remain on both edges. The x values within one entry must
 * differ, because `CardsBox` uses them as keys.
 */
const BOX_CARDS = {
  1: [[13, 8, 0]],
  2: [
    [9, 9, -10],
    [16, 7, 0],
  ],
  3: [
    [8, 10, -12],
    [14, 8, 0],
    [20, 10, 12],
  ],
};

/**
 * Draws a small picture of tricks taken: one to three cards, a number and an optional tick or
 * cross. The mark comes after the cards and so covers their lower right corner.
 */
const CardsBox = ({ tone, n, cards = 1, mark }: CardsBoxProps) => (
  <View style={[styles.cardsBox, tone === 'red' && styles.redBox]}>
    {BOX_CARDS[cards].map(([x, y, turn], i) => {
      // The last card is painted over the others, so only this one carries the number and the
      // shadow; a number on a card behind would be partly covered.
      const isFront = i === cards - 1;
      // Three cards are slightly smaller, so that the fan keeps its distance from the edges of the
      // box. The positions in `BOX_CARDS` are chosen for these sizes.
      const [w, h] = cards === 3 ? [16, 23] : [18, 25];
      // The number turns red only in a red box with fewer than three cards; all other cases use
      // the dark violet. The text also shrinks from 12 to 11 on the smaller cards.
      return (
        <View key={x} style={[at(x, y, w, h), center, styles.boxCard, isFront && styles.frontCard, tiltStyle(turn)]}>
          {isFront ? (
            <DecorativeText
              style={getHeavyTextStyle(cards === 3 ? 11 : 12, 14, tone === 'red' && cards !== 3 ? '#B91C1C' : DARK)}
            >
              {n}
            </DecorativeText>
          ) : null}
        </View>
      );
    })}
    {mark ? (
      <View style={[at(25, 25), circle(15), center, styles.boxMark, mark === 'ok' && styles.okMark]}>
        <LineIcon d={mark === 'ok' ? 'M5 12.5L10 17.5L19 7' : 'M6 6L18 18M18 6L6 18'} size={9} strokeWidth={4.5} />
      </View>
    ) : null}
  </View>
);

/**
 * The rows show the three ways to score a deal. After a bid of 7, taking 8 tricks gives +8, while
 * taking 5 gives −7: a failed bid costs what was said, not what is missing. A player who did not
 * win the bid gets a point per trick, so 3 tricks give +3. The ranking is sorted by hand from 24
 * down to −3, and the prize example is 4 × 5K = 20K. If the scoring or the prize changes, these
 * examples and the texts around them must be changed too.
 */
const Points = () => (
  <>
    <Card style={styles.scores}>
      <CardTitle kicker title="PUANLAMA" color={DARK} />
      <PointRow
        icon={<CardsBox n="8" cards={2} mark="ok" />}
        title="İhaleyi tutturdun"
        sub="7 söyledin, 8 el aldın: aldığın kadar yazarsın."
        value="+8"
        tone="green"
      />
      <PointRow
        icon={<CardsBox tone="red" n="5" mark="no" />}
        title="Batak oldun"
        sub="7 söyledin, 5 el aldın: söylediğin kadar eksi."
        value="−7"
        tone="red"
      />
      <PointRow
        icon={<CardsBox n="3" cards={3} mark="ok" />}
        title="İhale başkasındaysa"
        sub="Aldığın her el 1 puan: 3 el aldıysan 3 yazarsın."
        value="+3"
        tone="green"
      />
      <View style={styles.note}>
        <Text style={p.body}>
          <Text style={styles.lead}>Eşli masada:</Text>
          {
            ' ihale, söyleyenin takımınındır. İki eşin elleri toplanır. Söylenene ulaşırlarsa takım aldığı kadar artı, ulaşamazlarsa söylediği kadar eksi yazar. Öbür takım aldığı kadar yazar. Takımın puanı iki oyuncusunun da puanıdır.'
          }
        </Text>
      </View>
    </Card>
    <Card>
      <CardTitle kicker title="KİM KAZANIR?" color={DARK} />
      <Text style={p.body}>
        {'Masa kurulurken '}
        <Text style={styles.strong}>{DEALS.slice(0, -1).join(', ')}</Text>
        {' ya da '}
        <Text style={styles.strong}>{`${DEALS.at(-1)} el`}</Text>
        {
          ' seçilir. Son dağıtım bitince toplamı en yüksek olan kazanır. Birinciler eşitse ödülü paylaşır. Eşli masada kazanan takımın iki oyuncusu ödülü yarı yarıya alır; takımlar eşitse masa ücretleri geri verilir.'
        }
      </Text>
      <View style={styles.lengths}>
        <View style={[styles.length, styles.short]}>
          <Text style={[styles.lengthText, styles.shortText]}>{`${DEALS[0]} el · kısa maç`}</Text>
        </View>
        <View style={styles.length}>
          <Text style={styles.lengthText}>{`${DEALS.at(-1)} el · uzun maç`}</Text>
        </View>
      </View>
      <RankList
        caption="Örnek: tekli masada son el sonunda toplam puanlar"
        rows={[
          { name: RIGHT_OPPONENT_NAME, value: '24', win: true },
          { name: 'Sen', value: '19' },
          { name: LEFT_OPPONENT_NAME, value: '12' },
          { name: TOP_OPPONENT_NAME, value: '−3', bad: true },
        ]}
      />
    </Card>
    <PrizeCard
      title="Masa ücreti × 4"
      tint="#F1EAFE"
      text="Dört kişilik masada ödül, masa ücretinin 4 katıdır. Puanı en yüksek olan alır."
      formula={
        <>
          <Coin size={18} />
          <Text style={styles.term}>Masa</Text>
          <Text style={styles.amount}>5K</Text>
          <LineIcon d="M4 12H20M14 6L20 12L14 18" size={14} color="#A0782A" strokeWidth={2.4} />
          <Coin size={18} />
          <Text style={styles.term}>Ödül</Text>
          <Text style={[styles.amount, styles.prize]}>20K</Text>
        </>
      }
    />
  </>
);

// ---- Top of the intro sheet

const kfGlow = keyframesFromRows({ '0%, 100%': [0.55], '50%': [1, 0, 0, 0, 1.06] });
/**
 * Belongs to the wrapper around the queen and the king, whose own shadow is switched off with
 * `shadow="none"`, so that they do not get two.
 */
const HERO_SHADOW = '0 14px 22px rgba(18, 28, 51, 0.35)';
/**
 * The light spot lies up and to the left of the centre, which makes the flat disc look round.
 */
const DISC = 'radial-gradient(circle at 34% 28%, #A78BFA 0%, #7C3AED 55%, #4C1D95 100%)';

/**
 * Everything is arranged around x = 195, the middle of the 390 units: the ace at 158 + 37, the
 * queen and the king 60 to either side at 135 and 255. The ace comes after them and so lies in
 * front. Cards and trump disc share one floating layer and move as a group, while the glow pulses
 * in its own time and the "YENİ" tag stands still.
 */
const Hero = () => (
  <View style={styles.hero}>
    <A
      kf={kfGlow}
      dur={3200}
      style={[
        at(45, -4, 300, 176),
        bg('radial-gradient(closest-side, rgba(124, 58, 237, 0.45) 0%, rgba(124, 58, 237, 0) 100%)'),
      ]}
    />
    <A kf={kfFloat(6)} dur={4400} style={at(0, -20, 390, 200)}>
      <View style={[at(104, 62), styles.court, tiltStyle(-16)]}>
        <TableCard card={{ suit: 'S', rank: 'Q' }} variant="batak" width={62} shadow="none" />
      </View>
      <View style={[at(224, 62), styles.court, tiltStyle(16)]}>
        <TableCard card={{ suit: 'S', rank: 'K' }} variant="batak" width={62} shadow="none" />
      </View>
      <PlayingCard
        card="AS"
        w={74}
        shadow="0 16px 26px rgba(18, 28, 51, 0.42), 0 0 30px rgba(167, 139, 250, 0.6)"
        style={at(158, 32)}
      />
      <View style={[at(262, 26), circle(48), center, styles.trump, tiltStyle(10), bg(DISC)]}>
        <SpadeIcon c="#FFFFFF" size={17} />
        <DecorativeText style={getHeavyTextStyle(8.5, 11, '#FDE68A', 1)}>KOZ</DecorativeText>
      </View>
    </A>
    <View style={[at(84, 26), styles.fresh, tiltStyle(-12), bg(VIOLET_GRAD)]}>
      <DecorativeText style={getHeavyTextStyle(10, 12, '#FFFFFF', 1)}>YENİ</DecorativeText>
    </View>
  </View>
);

/**
 * `hero` has the same 390 by 240 as `cardHero` in the intro sheet, so the two must change
 * together. `court` turns around the middle of its bottom edge, which spreads the two cards like a
 * hand held from below. `boxMark` is red by default, and `okMark` comes after it in the style
 * array to turn it green.
 */
const styles = StyleSheet.create({
  scores: { gap: 14 },
  cardsBox: { width: 44, height: 44, flexShrink: 0, borderRadius: 12, backgroundColor: '#F5F3FF' },
  redBox: { backgroundColor: '#FEF2F2' },
  boxCard: {
    borderRadius: 4,
    borderWidth: 1,
    borderColor: 'rgba(124, 58, 237, 0.18)',
    backgroundColor: '#FFFDF7',
  },
  frontCard: { boxShadow: '0 2px 4px rgba(27, 42, 74, 0.2)' },
  boxMark: { borderWidth: 1.5, borderColor: '#FFFFFF', backgroundColor: '#EF4444' },
  okMark: { backgroundColor: '#10B981' },
  note: {
    padding: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#DDD6FE',
    backgroundColor: '#F5F3FF',
  },
  lead: { color: DARK, fontWeight: '900' },
  strong: { color: '#121826', fontWeight: '900' },
  lengths: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  length: {
    minHeight: 28,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#E2E8F0',
    backgroundColor: '#F1F5F9',
  },
  short: { borderColor: 'rgba(124, 58, 237, 0.35)', backgroundColor: 'rgba(124, 58, 237, 0.12)' },
  lengthText: { color: '#334155', fontSize: 12.5, fontWeight: '900' },
  shortText: { color: DARK },
  term: { color: '#475569', fontSize: 13, fontWeight: '700' },
  amount: { color: '#121826', fontSize: 15, fontWeight: '900' },
  prize: { color: '#8A6416', fontSize: 17 },
  hero: { width: 390, height: 240 },
  court: { borderRadius: 8, boxShadow: HERO_SHADOW, transformOrigin: '50% 100%' },
  trump: {
    borderWidth: 2,
    borderColor: '#F5C542',
    boxShadow: '0 8px 14px rgba(18, 28, 51, 0.4), 0 0 18px rgba(139, 92, 246, 0.8)',
  },
  fresh: {
    ...rowStyle,
    height: 20,
    paddingHorizontal: 8,
    borderRadius: 10,
    boxShadow: '0 0 12px rgba(124, 58, 237, 0.6)',
  },
});

/**
 * The order of `steps` is the order in which the player goes through them, and each text belongs
 * to the scene beside it. `MIN_BID` and `MAX_BID` are inserted into the bidding texts, but the
 * rule title with the starting bid of 5 and the 13 cards each (52 / 4) are plain text and need
 * changing by hand. The 'card' layout selects `CardLayout`, which uses `glow` and `border`; as no
 * duration icon is given, the clock appears.
 */
export const GUIDE: Guide = {
  howto: {
    key: 'batak',
    name: 'Batak',
    theme: {
      accent: ACCENT,
      dark: DARK,
      tipBg: 'rgba(124, 58, 237, 0.1)',
      iconBg: 'rgba(124, 58, 237, 0.12)',
      badge: 'linear-gradient(140deg, #8B5CF6 0%, #7C3AED 45%, #5B21B6 100%)',
      badgeShadow: '0 6px 14px rgba(124, 58, 237, 0.35)',
    },
    Badge,
    StageBg: BatakStage,
    steps: [
      {
        title: 'Dört kişi: tekli ya da eşli',
        body: '52’lik deste dört oyuncuya dağıtılır, herkes 13 kart alır. Tekli masada herkes kendi adına oynar, eşli masada karşılıklı oturanlar eştir.',
        tip: 'Amaç, ihalede söylediğin kadar el almak.',
        Scene: Scene1,
      },
      {
        title: 'İhale: kaç el alırsın?',
        body: `Sırayla ${MIN_BID}–${MAX_BID} arası, öncekinden büyük bir sayı söyle ya da pas de. Pas diyen o ihaleye dönemez. En yükseği söyleyen ihaleyi alır.`,
        tip: 'Elin zayıfsa pas de, batmaktan iyidir.',
        Scene: Scene2,
      },
      {
        title: 'Kozu ihaleyi alan seçer',
        body: 'İhaleyi alan kozu seçer ve ilk eli açar. Koz, bütün öbür renkleri geçer. “Koz hep maça” masasında koz her zaman maçadır.',
        tip: 'Kozu, elinde en çok kart olan renkten seç.',
        Scene: Scene3,
      },
      {
        title: 'Eli en büyük kart alır',
        body: 'Herkes sırayla bir kart atar. Açılan renkten kartı olmayan koz çakar. Koz atıldıysa eli en büyük koz, atılmadıysa açılan rengin en büyüğü alır.',
        tip: 'Eli alan, sonraki eli açar.',
        Scene: Scene4,
      },
      {
        title: 'Renge uy, büyüğünü at',
        body: 'Açılan renge uymak, büyüğün varsa büyüğünü atmak zorunlu. Ele koz çakıldıysa renge uyman yeter. O renkten kartın yoksa koz çakarsın.',
        tip: 'Koz açılmadan kozla el açılmaz; elinde yalnız koz kaldıysa açabilirsin.',
        Scene: Scene5,
      },
      {
        title: 'Batak olma!',
        body: 'İhaleyi tutturan aldığı el kadar artı, tutturamayan söylediği kadar eksi yazar. Diğerleri aldıkları kadar yazar.',
        tip: 'Maçın sonunda puanı en yüksek olan kazanır.',
        Scene: Scene6,
      },
    ],
    rules: [
      {
        title: 'TEMEL',
        items: [
          {
            icon: ICONS.people,
            title: '4 kişi, tekli ya da eşli',
            text: '52’lik deste, herkese 13 kart. Tekli masada herkes kendi adına oynar. Eşli masada karşılıklı oturanlar eştir; ihale ve puan takımındır.',
          },
          {
            icon: <GavelIcon size={20} color={ACCENT} fillC={PALE} />,
            title: 'İhale 5’ten başlar',
            text: `Dağıtanın sağındaki başlar. Sırası gelen ${MIN_BID} ile ${MAX_BID} arasında, öncekinden büyük bir sayı söyler ya da pas der. Pas diyen o dağıtımda ihaleye dönemez. İlk üçü pas derse dağıtan en az ${MIN_BID} söyler.`,
          },
          {
            icon: <SpadeIcon />,
            title: 'Kozu ihaleyi alan seçer',
            text: 'Her masada ihale yapılır. İhaleli masada kozu ihaleyi alan seçer, “Koz hep maça” masasında koz her zaman maçadır. İlk eli ihaleyi alan açar.',
          },
          {
            icon: <TwoCardsIcon />,
            title: 'Dört kart bir el eder',
            text: 'Herkes ortaya sırayla bir kart atar. Eli alan sonrakini açar. Dağıtan, her dağıtımda bir sağa geçer.',
          },
        ],
      },
      {
        title: 'OYNARKEN',
        items: [
          {
            icon: ICONS.follow,
            title: 'Renge uymak zorunlu',
            text: 'Açılan renkten kartın varsa o renkten atarsın.',
          },
          {
            icon: ICONS.raise,
            title: 'Yükseltmek zorunlu',
            text: 'Açılan renkte ortadakinden büyük kartın varsa büyük bir kart atarsın; en büyüğün olması gerekmez. Ele koz çakıldıysa renge uyman yeter.',
          },
          {
            icon: ICONS.bolt,
            title: 'Rengin yoksa koz çak',
            text: 'Açılan renkten kartın yoksa koz atarsın. Ortada koz varsa ve seninki daha büyükse büyüğünü atarsın. Kozun da yoksa istediğin kartı at.',
          },
          {
            icon: ICONS.padlock,
            title: 'Koz açılmadan kozla başlanmaz',
            text: 'Biri koz çakana kadar el kozla açılmaz. Elinde yalnız koz kaldıysa açabilirsin.',
          },
          {
            icon: ICONS.crown,
            title: 'Eli kim alır?',
            text: 'Koz atıldıysa en büyük koz, atılmadıysa açılan rengin en büyüğü. Sıralama A K Q J 10 … 2.',
          },
        ],
      },
      {
        title: 'PUAN VE MAÇ',
        items: [
          {
            icon: ICONS.score,
            title: 'Batak olma',
            text: 'İhaleyi tutturan aldığı el kadar artı, tutturamayan söylediği kadar eksi yazar. Diğerleri aldıkları kadar artı yazar.',
          },
          {
            icon: <TwoCardsIcon arrow />,
            title: DEALS_TEXT,
            text: 'Seçilen dağıtım sayısı dolunca puanı en yüksek olan kazanır ve ödülü alır (masa ücreti × 4). Eşitlikte ödül paylaşılır.',
          },
        ],
      },
    ],
    mistakes: [
      { bold: '', text: 'Büyük kartın varken küçüğünü atmaya çalışmak: yükseltmek zorunlu.' },
      { bold: '', text: 'Koz açılmadan eli kozla başlatmaya çalışmak.' },
      { bold: '', text: 'Elinin alabileceğinden çok söylemek: tutturamazsan söylediğin kadar eksi yazarsın.' },
    ],
    Points,
    fullRules: RULES,
  },
  intro: {
    layout: 'card',
    kicker: 'KART OYUNU',
    subtitle: 'İhaleye gir, söylediğin kadar eli al.',
    duration: DEALS_TEXT,
    Hero,
    glow: 'radial-gradient(60% 60% at 50% 0%, rgba(124, 58, 237, 0.16) 0%, rgba(124, 58, 237, 0) 100%)',
    border: '#DDD6FE',
  },
};
