/*
 * Builds the guide for okey as one object: theme colours, six illustrated steps, grouped rules,
 * common mistakes, a points panel and the full rules. Scenes, the badge and the points panel are
 * handed over as components, to be rendered by whoever shows the guide, while rule icons and
 * examples are elements created once when the module loads. The same facts, such as the 20
 * starting points or the 13-to-1 step, are written out as text in several sections. A change to a
 * rule therefore has to be carried through steps, rules, mistakes and the points panel together.
 */
import { Text } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { OKEY_RULES } from '../../games/okey/rules/rulesText';
import type { Guide } from '../guide';
import { Card, PrizeCard, p, RankList } from '../kit/cards';
import { SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { makeFeltStage, TONE_OKEY } from '../kit/feltStage';
import { IndicatorScene } from '../kit/IndicatorScene';
import { OkeyExample, TileIcon, TwoTilesIcon } from '../kit/okeyExamples';
import { pts, ScoreRow, toFullRules } from '../kit/okeyKit';
import { RuleIcon } from '../kit/okeyRuleIcons';
import { T, Tile, TileRow } from '../kit/okeyTiles';
import { FinishScene } from './FinishScene';
import { GoalScene } from './GoalScene';
import { GroupsScene } from './GroupsScene';
import { PointsScene } from './PointsScene';
import { TurnScene } from './TurnScene';

/**
 * Colours the rule icons and starts the badge gradient. The theme's tipBg and iconBg spell out the
 * same colour as 59, 130, 246 with an alpha, so they don't follow a change made here.
 */
const ACCENT = '#3B82F6';
/**
 * Ends the badge gradient and fills the star and the heading of the points panel. The badgeShadow
 * repeats it as 29, 78, 216 and has to be changed along with it.
 */
const DARK = '#1D4ED8';

/**
 * Ten corners of a five-pointed star in the 26 by 26 space of the badge. Its middle is x = 16.5,
 * which is also the middle of the front tile (10 + 13 / 2), so moving that tile means shifting
 * these coordinates too.
 */
const STAR = 'M16.5 9.6L17.9 12.7L21.3 13.1L18.8 15.4L19.5 18.7L16.5 17L13.5 18.7L14.2 15.4L11.7 13.1L15.1 12.7Z';

/**
 * SVG paints in document order, so the translucent tile has to come first, then the white tile
 * that partly covers it, then the star. The back tile turns by -10 degrees around 8.5, 11, which
 * is its own centre (2.5 + 12 / 2 and 3 + 16 / 2), so it tilts without drifting.
 */
const Badge = () => (
  <Svg width={26} height={26}>
    <Rect
      x={2.5}
      y={3}
      width={12}
      height={16}
      rx={3}
      fill="rgba(255, 255, 255, 0.18)"
      stroke="#FFFFFF"
      strokeWidth={1.6}
      transform="rotate(-10 8.5 11)"
    />
    <Rect x={10} y={5.5} width={13} height={18} rx={3} fill="#FFFFFF" />
    <Path d={STAR} fill={DARK} />
  </Svg>
);

/**
 * Binds the shared scene to one example, because a step takes a component and passes it no tiles.
 * The indicator is a 13 on purpose: the tile above it wraps round to 1, the case that the step's
 * text puts in brackets. The meaning names the red 6, the middle tile of the row, so row and
 * caption must change together.
 */
const OkeyScene = () => (
  <IndicatorScene
    tone={TONE_OKEY}
    indicator={T('k13')}
    okey={T('k1')}
    row={[T('r5'), T('r6'), T('r7')]}
    meaning="= kırmızı 6"
  />
);

/**
 * Takes the type of the name from RuleIcon's own props, so a name that RuleIcon doesn't accept
 * fails to compile here. The star in the points panel bypasses this helper because it needs amber
 * instead of the accent colour.
 */
const icon = (name: Parameters<typeof RuleIcon>[0]['name']) => <RuleIcon name={name} color={ACCENT} tint="#E7F0FE" />;

/**
 * An element, not a component, since a rule's example field is given ready-made content. The tiles
 * 11-12-13-1 show the 1 closing a run after 13. Note that map also passes the index to T, so an
 * optional second parameter on T would receive it here.
 */
const RunExample = (
  <>
    <TileRow tiles={['b11', 'b12', 'b13', 'b1'].map(T)} />
    <Text style={pts.caption}>13’ten sonra 1 gelebilir</Text>
  </>
);

/**
 * The amounts are text, not values read from the game's rules, so a scoring change must be copied
 * here by hand. They follow one pattern: a normal finish takes 2 from the others, throwing the
 * okey or finishing in pairs doubles that to 4, and doing both doubles it again to 8. At a
 * 20-point table a normal finish leaves the others with 18. In the ranking example the caption and
 * the row marked bad must name the same player, whose 0 ends the match while 12, the highest
 * score, wins.
 */
const Points = () => (
  <>
    <Card style={pts.scoreCard}>
      <Text accessibilityRole="header" style={[p.kicker, pts.kicker, { color: DARK }]}>
        PUANLAMA · PUANLI MASA
      </Text>
      <Text style={[p.body, pts.intro]}>
        Herkes 20 puanla başlar (10 puanlık masalar da vardır). Eli bitiren puan kaybetmez, diğer herkesin puanı düşer.
      </Text>
      <ScoreRow icon={<TileIcon code="y2" />} title="Normal bitiş" sub="Eli bitirdi" value="−2" tone="red" />
      <ScoreRow
        icon={<TileIcon code="k1" okey />}
        title="Okey atarak bitiş"
        sub="Son taş olarak okeyi atmak"
        value="−4"
        tone="red"
      />
      <ScoreRow
        icon={<TwoTilesIcon codes={['r3', 'r3']} />}
        title="Çifte bitiş"
        sub="7 çiftle bitirmek"
        value="−4"
        tone="red"
      />
      <ScoreRow
        icon={<TwoTilesIcon codes={['r3', 'k1']} okeyAt={[1]} />}
        title="Çifte okeyle bitiş"
        sub="Çifte bitip okeyi atarak"
        value="−8"
        tone="red"
      />
      <ScoreRow
        icon={<TileIcon code="k13" />}
        title="GÖSTER"
        sub="İlk sırada göstergenin aynısını göster"
        value="−1"
        tone="red"
      />
      <ScoreRow
        icon={<TileIcon code="back" />}
        title="İstif biterse"
        sub="El berabere biter, yeni el dağıtılır"
        value="0"
        tone="plain"
      />
      <ScoreRow
        icon={<RuleIcon name="star" color="#B45309" />}
        iconBg="#FFFBEB"
        title="Okey ya da çifte bitiş"
        sub="Normal bitişin iki katı düşer"
        value="×2"
        tone="gold"
      />
    </Card>
    <Card style={pts.winCard}>
      <Text accessibilityRole="header" style={[p.h3, pts.winTitle]}>
        Kim kazanır?
      </Text>
      <Text style={p.body}>
        Tekli masada eli bitiren kazanır. Puanlı masada, bir elin sonunda birinin puanı 0’a düşmüşse maç biter ve puanı
        en yüksek olan kazanır.
      </Text>
      <RankList
        rows={[
          { name: 'Sen', value: '12', win: true },
          { name: SAMPLE_PLAYER_NAMES[0], value: '6' },
          { name: SAMPLE_PLAYER_NAMES[1], value: '2' },
          { name: SAMPLE_PLAYER_NAMES[2], value: '0', bad: true },
        ]}
        caption={`Örnek: ${SAMPLE_PLAYER_NAMES[2]} 0 puana düştü, maç bitti. Eşitlikte masa ücreti iade edilir.`}
      />
    </Card>
    <PrizeCard
      title="Masa ücreti × 4"
      tint="#EEF4FF"
      text={
        'Kazanan masanın ödülünü alır: 1.000 çiplik masada 4.000 çip.\nTekli masada istif biterse kimse kazanmaz, masa ücretleri iade edilir.'
      }
    />
  </>
);

/**
 * The numbers in the texts depend on each other. Of 106 tiles, three players take 14 and the
 * starter 15, which is 57; one more becomes the indicator, and 48 stay in the stock. A finish lays
 * down one of 15 tiles, and the 14 left form valid groups or 7 pairs. A 1 may follow 13 but must
 * then end the run, so 12-13-1 is valid and 13-1-2 is not. The felt background and the converted
 * full rules are computed once, at module load, so later renders reuse the same values.
 */
export const GUIDE: Guide = {
  howto: {
    key: 'okey',
    name: 'Okey',
    theme: {
      accent: ACCENT,
      dark: DARK,
      tipBg: 'rgba(59, 130, 246, 0.1)',
      iconBg: 'rgba(59, 130, 246, 0.12)',
      badge: `linear-gradient(135deg, ${ACCENT} 0%, ${DARK} 100%)`,
      badgeShadow: '0 6px 14px rgba(29, 78, 216, 0.3)',
      pill: { bg: 'rgba(255, 255, 255, 0.16)', color: '#FFFFFF' },
    },
    Badge,
    StageBg: makeFeltStage(TONE_OKEY, 0.48),
    steps: [
      {
        title: 'Amaç: eli ilk sen bitir',
        body: 'Oyun 106 taşla, 4 kişiyle oynanır. Herkes 14 taş alır; ele başlayan 15 taş alır ve çekmeden atar. Taşlarını seri ve perlere diz, eli herkesten önce bitir.',
        tip: 'Masayı açan “Tekli” ya da “Puanlı” seçer.',
        Scene: GoalScene,
      },
      {
        title: 'Gösterge ve okey',
        body: 'Bir taş gösterge olarak açılır. Okey, göstergenin bir üstündeki taştır (13’ten sonra 1 gelir) ve her taşın yerine geçer.',
        tip: 'Sahte okey, okey taşının kendisi olarak oynanır.',
        Scene: OkeyScene,
      },
      {
        title: 'Taş al, taş at',
        body: 'Sıra sağa doğru ilerler. Sıran gelince bir taş al: ya istiften ya da solundakinin son attığı taşı. Sonra sağındakine bir taş at.',
        tip: 'Attığın taşlar yanında birikir.',
        Scene: TurnScene,
      },
      {
        title: 'Seri ve per',
        body: 'Seri, aynı renkten en az 3 ardışık taştır: 12-13-1 olur, 13-1-2 olmaz. Per, aynı sayının farklı renklerde 3 ya da 4 taşıdır.',
        tip: 'Okey, eksik taşın yerine geçer ve grubu tamamlar.',
        Scene: GroupsScene,
      },
      {
        title: '15. taşı at, bitir',
        body: 'Elinde 15 taş varken birini ortadaki “BİTİR” alanına bırak. Kalan 14 taşın hepsi geçerli gruplarda olmalı.',
        tip: '7 çiftle de bitirebilirsin: buna çifte bitmek denir.',
        Scene: FinishScene,
      },
      {
        title: 'Puanlı masa',
        body: 'Herkes 20 puanla başlar (10 puanlık masalar da vardır). Biri eli bitirince diğerlerinin her birinden 2 puan düşer; okey atarak ya da çifte bitirirse 4.',
        tip: 'Birinin puanı 0’a düşünce puanı en yüksek olan kazanır.',
        Scene: PointsScene,
      },
    ],
    rules: [
      {
        title: 'TEMEL',
        items: [
          {
            icon: icon('tiles'),
            title: 'Taşlar ve dağıtım',
            text: 'Oyun 106 taşla, 4 kişiyle oynanır. Herkes 14 taş alır; ele başlayan 15 taş alır ve çekmeden atar. Bir taş gösterge olarak açılır, istifte 48 taş kalır.',
          },
          {
            icon: icon('star'),
            title: 'Okey',
            text: 'Göstergenin bir üstündeki taş okeydir (13’ten sonra 1 gelir). Her taşın yerine geçer.',
            example: <OkeyExample indicator="k13" okey="k1" text="Gösterge siyah 13 ise okey siyah 1’dir." />,
          },
          {
            icon: <Tile t="joker" w={18} h={25} shadow={null} />,
            title: 'Sahte okey',
            text: 'Sahte okey, okey taşının kendisi olarak oynanır.',
          },
          {
            icon: icon('turn'),
            title: 'Sıra',
            text: 'Sıra sağa doğru ilerler. İstiften ya da solundakinin son attığından bir taş al, sonra sağındakine bir taş at. Attığın taşlar yanında birikir.',
          },
        ],
      },
      {
        title: 'BİTİRMEK',
        items: [
          {
            icon: icon('run'),
            title: 'Seri',
            text: 'Aynı renkten en az 3 ardışık taş. 12-13-1 olur, 13-1-2 olmaz.',
            example: RunExample,
          },
          { icon: icon('group'), title: 'Per', text: 'Aynı sayının farklı renklerde 3 ya da 4 taşı.' },
          {
            icon: icon('flag'),
            title: 'Eli bitirmek',
            text: 'Elinde 15 taş varken birini ortadaki “BİTİR” alanına bırak. Kalan 14 taşın hepsi geçerli gruplarda olmalı.',
          },
          {
            icon: icon('pairs'),
            title: 'Çifte bitmek',
            text: '7 çiftle de bitirebilirsin. Çift, aynı renk ve aynı sayıdan iki taştır.',
          },
        ],
      },
      {
        title: 'MASA BİÇİMİ',
        items: [
          {
            icon: icon('person'),
            title: 'Tekli',
            text: 'Tek el oynanır. Eli bitiren masayı kazanır ve ödülü alır (masa ücreti × 4). İstif biterse masa ücretleri iade edilir.',
          },
          {
            icon: icon('chart'),
            title: 'Puanlı',
            text: 'Art arda eller oynanır. Herkes 20 puanla başlar (10 puanlık masalar da vardır). Birinin puanı 0’a düşünce puanı en yüksek olan kazanır.',
          },
          {
            icon: icon('eye'),
            title: 'Göstergeyi göster',
            text: 'Puanlı masada, ilk sıranda elinde göstergenin aynısı varsa “GÖSTER” ile gösterirsin: diğer herkesten 1 puan düşer.',
          },
        ],
      },
    ],
    mistakes: [
      { bold: '13-1-2 seri değildir.', text: '1 ya en başta durur (1-2-3) ya da en sonda (12-13-1).' },
      { bold: 'Soldan her taşı alamazsın.', text: 'Yalnız solundaki oyuncunun son attığı taş alınır.' },
      {
        bold: '“GÖSTER” her zaman olmaz.',
        text: 'Yalnız puanlı masada ve ilk sıranda gösterebilirsin; bir elde tek kişi gösterir.',
      },
    ],
    Points,
    fullRules: toFullRules(OKEY_RULES),
  },
};
