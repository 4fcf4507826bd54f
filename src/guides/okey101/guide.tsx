/*
 * Puts together the 101 Okey guide as one GUIDE object: theme, badge, background, steps, short
 * rules, common mistakes, the scoring page and the full rules. Each step pairs its text with a
 * scene component, while rule icons and examples are ready-made elements created when the module
 * loads. The texts and scores are written by hand and several rules appear in a step, in the short
 * rules and on the scoring page, so a change to one rule has to be carried through all of them.
 */
import { Text, View } from 'react-native';
import Svg, { Rect } from 'react-native-svg';
import { RULES_101 } from '../../games/okey101/rulesText';
import { DecorativeText } from '../../ui/FixedSizeText';
import type { Guide } from '../guide';
import { Card, PrizeCard, p, RankList } from '../kit/cards';
import { SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { makeFeltStage, TONE_101 } from '../kit/feltStage';
import { IndicatorScene } from '../kit/IndicatorScene';
import { OkeyExample, TileIcon, TwoTilesIcon } from '../kit/okeyExamples';
import { pts, ScoreRow, toFullRules } from '../kit/okeyKit';
import { RuleIcon } from '../kit/okeyRuleIcons';
import { T, TileRow } from '../kit/okeyTiles';
import { center, getHeavyTextStyle } from '../kit/sceneStyles';
import { AddToMeldScene } from './AddToMeldScene';
import { FinishScene } from './FinishScene';
import { GoalScene } from './GoalScene';
import { OpenHandScene } from './OpenHandScene';
import { PairsScene } from './PairsScene';
import { TurnScene } from './TurnScene';

/**
 * The theme's tipBg and iconBg repeat this colour as rgba(232, 93, 76), because an alpha value
 * can't be added to the constant there. A new accent therefore needs those two changed as well.
 */
const ACCENT = '#E85D4C';
/**
 * Lower end of the badge gradient and colour of the scoring heading. The badge shadow spells it
 * out again as rgba(200, 50, 42).
 */
const DARK = '#C8322A';

/**
 * The tile outline is absolutely positioned so that it takes no room in the layout and the number
 * can be centred over it. Its rectangle is centred at 13, 13 in the box of 26: 4.5 + 17 / 2 and
 * 2.5 + 21 / 2.
 */
const Badge = () => (
  <View style={[{ width: 26, height: 26 }, center]}>
    <Svg width={26} height={26} style={{ position: 'absolute' }}>
      <Rect
        x={4.5}
        y={2.5}
        width={17}
        height={21}
        rx={3.5}
        fill="rgba(255, 255, 255, 0.18)"
        stroke="#FFFFFF"
        strokeWidth={1.8}
      />
    </Svg>
    <DecorativeText style={getHeavyTextStyle(7.6, 10, '#FFFFFF')}>101</DecorativeText>
  </View>
);

/**
 * Binds the shared indicator scene to this game's tiles, because a step's Scene is rendered
 * without props. With yellow 5 as the indicator, the okey is yellow 6. The caption says it stands
 * for blue 9, the middle tile of the row 8, 9, 10, so row and caption must change together.
 */
const OkeyScene = () => (
  <IndicatorScene
    tone={TONE_101}
    indicator={T('y5')}
    okey={T('y6')}
    row={[T('b8'), T('b9'), T('b10')]}
    meaning="= mavi 9"
  />
);

/**
 * Rule icon in the colours of this guide. The type of the name is taken from RuleIcon's own props,
 * so an unknown name fails the type check without a second list of names to maintain here.
 */
const icon = (name: Parameters<typeof RuleIcon>[0]['name']) => <RuleIcon name={name} color={ACCENT} tint="#FDEDEA" />;

/**
 * The caption adds up the rows above it: 9 + 10 + 11 = 30 for the run and 7 + 7 + 7 = 21 for the
 * group. Since map also passes the index and the array, T must keep using just its first argument;
 * an optional second number would silently receive the index.
 */
const GroupsExample = (
  <>
    <TileRow tiles={['r9', 'r10', 'r11'].map(T)} />
    <TileRow tiles={['k7', 'b7', 'y7'].map(T)} />
    <Text style={pts.caption}>Seri 30, per 21 puan</Text>
  </>
);

/**
 * The same five pairs as in PairsScene, drawn smaller. Each code is written once and doubled here,
 * so a row can't become an unequal pair. The code is also the key and must not repeat.
 */
const PairsExample = (
  <View style={pts.pairs}>
    {['b4', 'r12', 'k2', 'y9', 'r1'].map((code) => (
      <TileRow key={code} tiles={[T(code), T(code)]} w={20} h={28} />
    ))}
  </View>
);

/**
 * Scores follow a doubling pattern: a normal finish is −101, the next kind −202 and the biggest
 * −404, while an unopened hand pays 202, or 404 and 808 when the finish is multiplied by 2 or 4.
 * Green marks scores that help the player, red marks penalties and gold the multiplier. The
 * example ranking is listed from the lowest total to the highest, since the lowest wins. The prize
 * text is a string expression because its \n would not be a line break in plain JSX text.
 */
const Points = () => (
  <>
    <Card style={pts.scoreCard}>
      <Text accessibilityRole="header" style={[p.kicker, pts.kicker, { color: DARK }]}>
        PUANLAMA
      </Text>
      <Text style={[p.body, pts.intro]}>
        Her elin sonunda ceza yazılır. Eksi puan iyidir: toplamı en düşük olan kazanır.
      </Text>
      <ScoreRow
        icon={<TileIcon code="r5" />}
        title="Normal bitiş"
        sub="Son taşı atıp bitiren"
        value="−101"
        tone="green"
      />
      <ScoreRow
        icon={<TileIcon code="y6" okey />}
        title="Okey atarak, çiftten ya da kafa"
        sub="Kafa: aynı turda açıp bitirmek"
        value="−202"
        tone="green"
      />
      <ScoreRow
        icon={<TwoTilesIcon codes={['y6', 'y6']} okeyAt={[0, 1]} />}
        title="Okey kafa ya da çiftten okey"
        sub="En büyük bitiş"
        value="−404"
        tone="green"
      />
      <ScoreRow
        icon={<TileIcon code="back" />}
        title="Hiç açmamış oyuncu"
        sub="Bitiş katlanırsa 404 ya da 808"
        value="202"
        tone="red"
      />
      <ScoreRow
        icon={<TwoTilesIcon codes={['r8', 'k5']} />}
        title="Açmış oyuncu"
        sub="Kalan taşların toplamı; okeyle ya da çiftten bitişte 2–4 katı"
        value="+ kalan"
        tone="red"
      />
      <ScoreRow
        icon={<TwoTilesIcon codes={['b4', 'b4']} />}
        title="Çiftten açan oyuncu"
        sub="Kalan taşların en az iki katını yazar"
        value="×2"
        tone="gold"
      />
      <ScoreRow
        icon={<TileIcon code="y6" okey />}
        title="Okey elde kalırsa"
        sub="Okey elde 25 sayılır"
        value="25"
        tone="red"
      />
    </Card>
    <Card style={pts.winCard}>
      <Text accessibilityRole="header" style={[p.h3, pts.winTitle]}>
        Kim kazanır?
      </Text>
      <Text style={p.body}>
        Seçilen el sayısı bitince toplam cezası en az olan kazanır. Beraberlikte masa ücretleri geri verilir. “Eşli”
        masada eşin karşında oturur ama herkes kendi puanını yazar.
      </Text>
      <RankList
        rows={[
          { name: 'Sen', value: '−202', win: true },
          { name: SAMPLE_PLAYER_NAMES[0], value: '46' },
          { name: SAMPLE_PLAYER_NAMES[2], value: '135' },
          { name: SAMPLE_PLAYER_NAMES[3], value: '404', bad: true },
        ]}
        caption="Örnek: 3 el sonunda toplam cezalar"
      />
    </Card>
    <PrizeCard
      title="Masa ücreti × 4"
      text={
        'Kazanan masanın ödülünü alır: 1.000 çiplik masada 4.000 çip.\nOyun bitmeden kalkan masa ücretini kaybeder, ayrıca ceza öder.'
      }
    />
  </>
);

/**
 * The numbers in the texts depend on each other: three players with 21 tiles and one with 22 hold
 * 85, the indicator makes 86, and 106 − 86 leaves the 20 in the stock that TurnScene also shows.
 * The step about opening with 101 relies on OpenHandScene, whose rim lights up as the count
 * reaches 103. Badge, StageBg, Points and each Scene are components, handed over uncalled, while
 * icon and example are finished elements. No intro is given, so code that reads a guide must cope
 * without one.
 */
export const GUIDE: Guide = {
  howto: {
    key: 'okey101',
    name: '101 Okey',
    theme: {
      accent: ACCENT,
      dark: DARK,
      tipBg: 'rgba(232, 93, 76, 0.1)',
      iconBg: 'rgba(232, 93, 76, 0.12)',
      badge: `linear-gradient(135deg, ${ACCENT} 0%, ${DARK} 100%)`,
      badgeShadow: '0 6px 14px rgba(200, 50, 42, 0.3)',
      pill: { bg: 'rgba(255, 255, 255, 0.16)', color: '#FFFFFF' },
    },
    Badge,
    StageBg: makeFeltStage(TONE_101, 0.46),
    steps: [
      {
        title: 'Amaç: aç ve bitir',
        body: 'Taşlarını seri ve per yapıp masaya aç, sonra eli bitir. Her elin sonunda ceza yazılır; cezası en az olan kazanır.',
        tip: 'Seri: aynı renk, ardışık sayılar. Per: aynı sayı, farklı renkler.',
        Scene: GoalScene,
      },
      {
        title: 'Gösterge ve okey',
        body: 'Herkes 21 taş alır; ele başlayan 22 alır, çekmeden atar. Okey, göstergenin bir üstündeki taştır ve her taşın yerine geçer.',
        tip: 'Sahte okey, okey taşının kendisi olarak oynanır.',
        Scene: OkeyScene,
      },
      {
        title: 'Taş al, taş at',
        body: 'Sıra sağa doğru ilerler. Sıran gelince bir taş al: ya istiften ya da solundakinin attığı taşı. Sonra bir taş at.',
        tip: 'Atmak için taşı seç, “AT” yazan yere dokun ya da taşı oraya sürükle.',
        Scene: TurnScene,
      },
      {
        title: 'En az 101 ile aç',
        body: 'Takozda aralarında boşluk bırakarak dizdiğin seri ve perlerin toplamı en az 101 olunca “SERİ AÇ” ile elini aç.',
        tip: 'Toplam 101’i bulunca “SERİ AÇ” düğmesinin çevresi parlar.',
        Scene: OpenHandScene,
      },
      {
        title: 'Ya da 5 çiftle aç',
        body: 'En az 5 çiftin varsa (aynı renk, aynı sayı) “ÇİFT AÇ” ile de açabilirsin. Seriyle açan sonradan çift açamaz; çiftle açan çift eklemeyi sürdürür.',
        tip: 'Çiftle açanın elinde kalan ceza iki katı yazılır.',
        Scene: PairsScene,
      },
      {
        title: 'Masadaki serilere işle',
        body: 'Elini açınca masadaki seri ve perlere taş ekle (“İŞLE”). Yeni seri ve perler için artık 101 gerekmez.',
        tip: 'Yerden aldığın taşı o turda açamıyorsan “İADE” ile geri bırak.',
        Scene: AddToMeldScene,
      },
      {
        title: 'Bitir, en az ceza kazanır',
        body: 'Son taşını atıp eli bitiren −101 yazar. Elini hiç açmayan 202, açanlar ellerinde kalan taşların toplamını yazar.',
        tip: 'Okey atarak, çiftten ya da kafa bitiren −202 yazar.',
        Scene: FinishScene,
      },
    ],
    rules: [
      {
        title: 'TEMEL',
        items: [
          {
            icon: icon('tiles'),
            title: 'Taşlar ve dağıtım',
            text: 'Oyun 106 taşla, 4 kişiyle oynanır. Herkes 21 taş alır; ele başlayan 22 taş alır ve çekmeden atar. Bir taş gösterge olarak açılır, istifte 20 taş kalır.',
          },
          {
            icon: icon('star'),
            title: 'Okey',
            text: 'Göstergenin bir üstündeki taş okeydir (13’ten sonra 1 gelir). Joker gibi her taşın yerine geçer. Sahte okey, okey taşının kendisi olarak oynanır.',
            example: <OkeyExample indicator="y5" okey="y6" text="Gösterge sarı 5 ise okey sarı 6’dır." />,
          },
          {
            icon: icon('run'),
            title: 'Seri ve per',
            text: 'Seri, aynı renkten en az 3 ardışık taştır; 101’de 13’ten sonra 1 gelmez. Per, aynı sayının farklı renklerde 3 ya da 4 taşıdır.',
            example: GroupsExample,
          },
          {
            icon: icon('turn'),
            title: 'Sıra',
            text: 'Sıra sağa doğru ilerler. İstiften ya da solundakinin attığından bir taş al, sonra bir taş at.',
          },
        ],
      },
      {
        title: 'AÇMAK VE İŞLEMEK',
        items: [
          {
            icon: icon('open'),
            title: 'Seriden açmak (101)',
            text: 'Takozda aralarında boşluk bırakarak dizdiğin seri ve perler en az 101 puan ederse “SERİ AÇ” ile elini açarsın.',
          },
          {
            icon: icon('pairs'),
            title: 'Çiftten açmak',
            text: 'En az 5 çiftin varsa (aynı renk, aynı sayı) “ÇİFT AÇ” ile açarsın. Seriyle açan sonradan çift açamaz; çiftle açan çift eklemeyi sürdürür.',
            example: PairsExample,
          },
          {
            icon: icon('add'),
            title: 'İşlemek',
            text: 'Elini açtıktan sonra masadaki seri ve perlere taş ekleyebilirsin (“İŞLE”). Yeni seri ve perler için artık 101 gerekmez. Seri taşı, çiftlerin yanına işlenmez.',
          },
          {
            icon: icon('giveBack'),
            title: 'Yerden alınan taş',
            text: 'Yerden aldığın taşı o turda masaya açman gerekir. Açamıyorsan “İADE” ile geri bırakırsın.',
          },
        ],
      },
      {
        title: 'BİTİŞ',
        items: [
          {
            icon: icon('flag'),
            title: 'Eli bitirmek',
            text: 'Son taşını atan eli bitirir ve −101 yazar. Okey atarak, çiftten ya da aynı turda açıp bitirmek (kafa) −202; okey kafa ya da çiftten okeyle bitirmek −404 yazar.',
          },
          {
            icon: icon('hourglass'),
            title: 'İstif biterse',
            text: 'Eli kimse bitirmiş sayılmaz: elini açan elindekini, açmayan 202 yazar.',
          },
        ],
      },
    ],
    mistakes: [
      { bold: 'Yerden aldığın taşı atamazsın.', text: 'O turda masaya aç ya da “İADE” ile geri bırak.' },
      { bold: '12-13-1 seri değildir.', text: '101’de 13’ten sonra 1 gelmez.' },
      { bold: 'Oyun bitmeden masadan kalkma.', text: 'Masa ücretini kaybeder, ayrıca ceza ödersin.' },
    ],
    Points,
    fullRules: toFullRules(RULES_101),
  },
};
