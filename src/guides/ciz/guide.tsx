/*
 * Assembles everything the guide for the 'ciz' game shows: the step-by-step how-to with its
 * scenes, the rule lists, the scoring page and the intro card. Most of it is static data and small
 * icons gathered in the exported GUIDE object. Round and drawing-time texts are read from the game
 * catalog once, when the module loads, and reused in several sentences. The other figures, such as
 * points, the 10 seconds to choose and the 3 words offered, are typed into the text and have to be
 * kept in step by hand.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { G, Path, Rect } from 'react-native-svg';
import { gameOptionValues, gameOptionValuesText } from '../../core/catalog';
import { RULES } from '../../games/ciz/rules/rulesText';
import { peopleText } from '../../table/gameLooks';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon, type LineIconProps } from '../../ui/LineIcon';
import { BulbIcon, ClockIcon, MicIcon, PeopleIcon, TrophyIcon } from '../frame/icons';
import type { Guide } from '../guide';
import { Card, CardTitle, ChipAmount, IconBox, InfoCard, Op, PointRow, PrizeCard, RankList } from '../kit/cards';
import { SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { bg, center, circle, getHeavyTextStyle } from '../kit/sceneStyles';
import { KeyboardIcon, PenIcon } from '../kit/socialMotion';
import { CizHero } from './Hero';
import { Scene4, Scene5, Scene6 } from './lastScenes';
import { CizStage, DEEP_TEAL, TEAL } from './parts';
import { Scene1, Scene2, Scene3 } from './scenes';

/**
 * Shared defaults for the rule icons. Props written after the spread win, which is how some icons
 * set their own strokeWidth while keeping this size and colour.
 */
const icon = { size: 18, color: TEAL };

/**
 * Used in step 6, in the first rule and on the scoring page, so a change to the catalog's round
 * options reaches all three. The example caption that mentions 3 rounds is fixed text and does not
 * follow.
 */
const ROUNDS = gameOptionValuesText('ciz', 'rounds');
/**
 * Serves both as a rule title and inside the body of step 3, so it has to read well alone and in
 * the middle of a sentence.
 */
const SECONDS = `${gameOptionValuesText('ciz', 'draw')} saniye`;
/**
 * Takes the first and last round options as the ends of a range, which relies on the catalog
 * listing them in ascending order. Options 2, 3 and 5 would give "2–5 tur"; a single option 3
 * would give "3–3 tur", and an empty list would print "undefined". The minutes are a literal, so
 * they need editing by hand when the round options change. The result appears in a rule chip and
 * on the intro card.
 */
const DURATION = `${gameOptionValues('ciz', 'rounds')[0]}–${gameOptionValues('ciz', 'rounds').at(-1)} tur · 10–35 dk`;

// ---- Icons

const NO = 'M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3M5.8 5.8L18.2 18.2';
/**
 * `props` is spread last, so a caller can override the defaults: the scoring page asks for size 20
 * in grey, while the rule list passes nothing and gets 18 in teal.
 */
const NoLettersIcon = (props: LineIconProps) => <LineIcon d={NO} {...icon} strokeWidth={2.2} {...props} />;

/**
 * Three rounded bars stacked in a 24-unit box, spanning x from 4 to 20 and starting at y 4, 10 and
 * 16.
 */
const WORDS =
  'M5 4H19A1 1 0 0 1 20 5V7A1 1 0 0 1 19 8H5A1 1 0 0 1 4 7V5A1 1 0 0 1 5 4ZM5 10H19A1 1 0 0 1 20 11V13A1 1 0 0 1 19 14H5A1 1 0 0 1 4 13V11A1 1 0 0 1 5 10ZM5 16H19A1 1 0 0 1 20 17V19A1 1 0 0 1 19 20H5A1 1 0 0 1 4 19V17A1 1 0 0 1 5 16Z';
/**
 * Two rings around 12,12 with radii 8.5 and 3.5. Each is built from two half arcs, because an SVG
 * arc that ends where it starts draws nothing.
 */
const TARGET = 'M12 3.5A8.5 8.5 0 1 0 12 20.5A8.5 8.5 0 1 0 12 3.5M12 8.5A3.5 3.5 0 1 0 12 15.5A3.5 3.5 0 1 0 12 8.5';
/**
 * A microphone outline, its cradle and its stand, crossed by a slash from the top left to the
 * bottom right. Everything is one path, so a single stroke colour and width apply to all of it.
 */
const NO_MIC = 'M12 3A3 3 0 0 1 15 6V11A3 3 0 0 1 9 11V6A3 3 0 0 1 12 3ZM19 11A7 7 0 0 1 5 11M12 18V21M4 3.5L20 20.5';

const Badge = () => <PenIcon size={22} color="#FFFFFF" />;

/**
 * A speech bubble with a scribble in it and a pencil below. The pencil is modelled lying along the
 * x axis with its tip at 0,0. SVG applies the rightmost transform first, so it is rotated about
 * the tip and then moved, and the tip lands on 20.5,34.5 whatever the angle. Coordinates use a
 * 40-unit box scaled down to 38.
 */
const IntroIcon = () => (
  <Svg width={38} height={38} viewBox="0 0 40 40">
    <Path
      d="M10 5H30A6 6 0 0 1 36 11V22A6 6 0 0 1 30 28H15L7 35V27.2A6 6 0 0 1 4 22V11A6 6 0 0 1 10 5Z"
      fill="#F0FDFA"
      fillOpacity={0.95}
    />
    <Path
      d="M10 18Q13 10 16 16T22 16T28 14"
      fill="none"
      stroke={TEAL}
      strokeWidth={2.4}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
    <G transform="translate(20.5 34.5) rotate(-42)">
      <Path d="M0 0L4.6 -2.7V2.7Z" fill="#1B2A4A" />
      <Rect x={4.6} y={-2.7} width={15} height={5.4} rx={1} fill="#F5C542" />
    </G>
  </Svg>
);

// ---- Points

interface MedalProps {
  /**
   * Its length picks the font size: "1" is set at 11.5, while the two-character "4+" drops to 10
   * to fit the 24-wide disc.
   */
  n: string;
  /**
   * Bare colour stops separated by commas, such as "#FFE08A, #F0A92A". Medal wraps them in the
   * gradient function, so passing a complete gradient here would produce an invalid one.
   */
  grad: string;
  /**
   * Text colour, set for each medal so that the number stays readable on its gradient.
   */
  ink: string;
}
/**
 * Sits inside an IconBox so that place rows line up with the rows below them, which use the same
 * box around ordinary icons.
 */
const Medal = ({ n, grad, ink }: MedalProps) => (
  <IconBox>
    <View style={[circle(24), center, bg(`linear-gradient(180deg, ${grad})`)]}>
      <DecorativeText style={getHeavyTextStyle(n.length > 1 ? 10 : 11.5, 14, ink)}>{n}</DecorativeText>
    </View>
  </IconBox>
);

/**
 * One entry for each scoring place. `title` doubles as the React key, so titles must differ. The
 * values 100, 80, 60 and 40 are repeated in the text of step 5, and the first three also appear on
 * the marks in Scene5; change them together.
 */
const PLACES = [
  { n: '1', grad: '#FFE08A, #F0A92A', ink: '#2B1A00', title: 'İlk bilen', sub: 'Kelimeyi ilk yazan', value: '+100' },
  {
    n: '2',
    grad: '#F1F5F9, #94A3B8',
    ink: '#1E293B',
    title: 'İkinci bilen',
    sub: 'Biraz geç kalan da kazanır',
    value: '+80',
  },
  {
    n: '3',
    grad: '#E7A36B, #B87333',
    ink: '#2B1300',
    title: 'Üçüncü bilen',
    sub: 'Üçüncü doğru tahmin',
    value: '+60',
  },
  {
    n: '4+',
    grad: '#5EEAD4, #0D9488',
    ink: '#042F2E',
    title: 'Sonra bilenler',
    sub: 'Dördüncü ve sonraki her bilen',
    value: '+40',
  },
];

/**
 * Destructuring takes title, sub and value out of each place and hands the remaining n, grad and
 * ink to Medal, so a new field in PLACES would also reach Medal as a prop. Tones separate gains
 * (green), the halved score (red) and the neutral zero. The ranking example repeats the 420, 365
 * and 280 of Scene6's podium with the same players, and 2K × 6 = 12K is the prize shown there, so
 * the two screens tell one story.
 */
const Points = () => (
  <>
    <Card>
      <CardTitle title="PUANLAMA" kicker color={DEEP_TEAL} />
      {PLACES.map(({ title, sub, value, ...medal }) => (
        <PointRow key={title} icon={<Medal {...medal} />} title={title} sub={sub} value={value} tone="green" />
      ))}
      <PointRow
        icon={
          <IconBox tint={{ bg: '#F0FDFA', border: '#CCFBF1' }}>
            <PenIcon size={20} color={TEAL} />
          </IconBox>
        }
        title="Çizen"
        sub="Kelimeyi bilen her kişi için"
        value="+25"
        tone="green"
      />
      <PointRow
        icon={
          <IconBox tint={{ bg: '#FFFBEB', border: '#FDE68A' }}>
            <BulbIcon size={20} color="#B45309" />
          </IconBox>
        }
        title="Kendine İpucu açarsan"
        sub="O çizimdeki puanın yarıya iner"
        value="Yarı"
        tone="red"
      />
      <PointRow
        icon={
          <IconBox>
            <NoLettersIcon size={20} color="#94A3B8" />
          </IconBox>
        }
        title="Kimse bilemezse"
        sub="O çizimde çizen puan alamaz"
        value="0"
      />
    </Card>
    <InfoCard
      icon={
        <View style={[styles.cup, center]}>
          <TrophyIcon color={TEAL} />
        </View>
      }
      title="Kim kazanır?"
      text={`Masanın turları (${ROUNDS}) bitince puanı en yüksek olan kazanır. Puanlar turlar boyunca toplanır. Eşitlikte ödül paylaşılır.`}
    >
      <RankList
        rows={[
          { name: SAMPLE_PLAYER_NAMES[0], value: '420', win: true },
          { name: 'Sen', value: '365' },
          { name: SAMPLE_PLAYER_NAMES[2], value: '280' },
        ]}
        caption="Örnek: 3 tur sonunda toplam puanlar"
      />
    </InfoCard>
    <PrizeCard
      title="Masa ücreti × oyuncu"
      tint="#E6FAF6"
      text="Oyuna başlayan herkesin masa ücreti ödül olur ve hepsini birinci alır. Ücreti 2K olan 6 kişilik masada ödül 12K olur. Eşitlikte ödül paylaşılır."
      formula={
        <>
          <ChipAmount value="2K" />
          <Op>× 6 kişi =</Op>
          <ChipAmount value="12K" big color="#8A6416" />
        </>
      }
    />
  </>
);

/**
 * The same 12% teal as the theme's iconBg, written out a second time.
 */
const styles = StyleSheet.create({
  cup: { width: 36, height: 36, borderRadius: 12, backgroundColor: 'rgba(13, 148, 136, 0.12)' },
});

/**
 * Badge, StageBg, Scene, Points, Hero and Icon are passed as components for the consumer to
 * render, whereas the icons in chips and rules are elements already built here; mixing up the two
 * forms breaks rendering. Array order is reading order, and Scene1 to Scene6 are tied to their
 * texts by position, so moving a step means moving the whole entry. Several facts appear in a
 * step, in a rule and again in `mistakes` or Points, for example that a spoken guess does not
 * count, so a rule change has to be searched for in all of them.
 */
export const GUIDE: Guide = {
  howto: {
    key: 'ciz',
    name: 'Çiz Bil',
    theme: {
      accent: TEAL,
      dark: DEEP_TEAL,
      tipBg: 'rgba(13, 148, 136, 0.10)',
      iconBg: 'rgba(13, 148, 136, 0.12)',
      badge: 'linear-gradient(145deg, #2DD4BF 0%, #0D9488 55%, #134E4A 100%)',
      badgeShadow: '0 6px 14px rgba(13, 148, 136, 0.30)',
      badgeBorder: true,
      pill: {
        bg: 'rgba(255, 255, 255, 0.9)',
        border: '#99F6E4',
        color: '#115E59',
        shadow: '0 2px 8px rgba(27, 42, 74, 0.08)',
      },
    },
    Badge,
    StageBg: CizStage,
    steps: [
      {
        title: 'Çiz, tahmin et, kazan',
        body: 'Her turda herkes sırayla gizli kelimeyi çizer, ötekiler yazarak tahmin eder. En çok puan toplayan kazanır.',
        tip: 'Masada ses var: rahatça konuş ama tahminini yaz.',
        Scene: Scene1,
      },
      {
        title: 'Kelimeni gizlice seç',
        body: 'Sıran gelince 10 saniye içinde 3 kelimeden birini seç. Seçmezsen ilk kelime gelir. Kelimeyi yalnız sen görürsün, ötekiler harf sayısını görür.',
        tip: 'Çizmesi kolay bir kelime seç.',
        Scene: Scene2,
      },
      {
        title: 'Süre bitmeden çiz',
        body: `Rengini ve kalınlığını seç, çiz. Süre masaya göre ${SECONDS}. Konuşabilirsin ama kelimeyi söylemek, harf ve rakam çizmek yasak.`,
        tip: 'Önce büyük şekli çiz, ayrıntıyı sonra ekle.',
        Scene: Scene3,
      },
      {
        title: 'Tahminini yaz',
        body: 'Tahminini yaz, söylemek sayılmaz. Yanlış tahminler sohbette görünür. Tek harf yanlışsa “Çok yakın!” çıkar; onu yalnız sen görürsün.',
        tip: 'Doğru tahmini kimse göremez, sohbette yalnız “bildi!” yazar.',
        Scene: Scene4,
      },
      {
        title: 'Hızlı bilen önde',
        body: 'İlk bilen 100, ikinci 80, üçüncü 60, sonrakiler 40 puan alır. Çizen, kelimeyi bilen her oyuncu için 25 puan kazanır.',
        tip: 'Kendine İpucu açarsan o çizimdeki puanın yarıya iner.',
        Scene: Scene5,
      },
      {
        title: 'Turlar biter, birinci kazanır',
        body: `Herkes sırayla çizer. Masanın turları (${ROUNDS}) bitince puanı en yüksek olan masayı kazanır ve ödülü alır.`,
        tip: 'Eşitlikte ödül paylaşılır.',
        Scene: Scene6,
      },
    ],
    ruleChips: [
      { icon: <PeopleIcon size={12} color={TEAL} />, label: peopleText('ciz') },
      { icon: <ClockIcon size={12} color={TEAL} />, label: DURATION },
      { icon: <MicIcon size={12} />, label: 'Sesli masa', tone: 'green' },
    ],
    rules: [
      {
        title: 'TEMEL',
        items: [
          {
            icon: <PeopleIcon {...icon} />,
            title: 'Sırayla çizilir',
            text: `Her turda herkes bir kez çizer, ötekiler tahmin eder. Masa ${ROUNDS} tur sürer.`,
          },
          {
            icon: <LineIcon d={WORDS} {...icon} />,
            title: 'Kelime gizli kalır',
            text: 'Çizen 10 saniye içinde 3 kelimeden birini seçer, seçmezse ilki gelir. Ötekiler yalnız harf sayısını görür.',
          },
          {
            icon: <ClockIcon {...icon} />,
            title: SECONDS,
            text: 'Çizim süresi masaya göre değişir, kalan süre üstte görünür. Herkes bilince çizim erken biter.',
          },
          {
            icon: <KeyboardIcon {...icon} strokeWidth={2.2} />,
            title: 'Yazarak tahmin',
            text: 'Tahminini yaz; masa sesli olsa da söylenen tahmin sayılmaz. Doğru tahmin gizli kalır, yanlışlar sohbette görünür.',
          },
        ],
      },
      {
        title: 'ÇİZERKEN',
        items: [
          {
            icon: <LineIcon d={NO_MIC} {...icon} strokeWidth={2.2} />,
            title: 'Kelimeyi söylemek yok',
            text: 'Çizen konuşabilir ama kelimeyi söyleyemez. Yazdığı mesajda da kelime geçemez.',
          },
          {
            icon: <NoLettersIcon />,
            title: 'Harf ve rakam yok',
            text: 'Çizime harf ya da rakam yazmak yasak. Şekillerle anlat.',
          },
          {
            icon: <PenIcon {...icon} />,
            title: 'Çizim araçları',
            text: '8 renk ve 3 kalınlık var. Silgiyle düzelt, geri al ya da hepsini temizle.',
          },
        ],
      },
      {
        title: 'TAHMİN EDERKEN',
        items: [
          {
            icon: <LineIcon d={TARGET} {...icon} strokeWidth={2.2} />,
            title: '“Çok yakın!” uyarısı',
            text: 'Tahminin kelimeden bir harf farklıysa bu uyarı yalnız sana çıkar. Denemeye devam et.',
          },
          {
            icon: <BulbIcon {...icon} />,
            title: 'İpucu',
            text: 'Sürenin yarısında ve dörtte üçünde herkese bir harf açılır. Takılırsan İpucu ile kendine bir harf açabilirsin; o çizimdeki puanın yarıya iner.',
          },
          {
            icon: <MicIcon {...icon} />,
            title: 'Mikrofon',
            text: 'Masada konuşmak serbest. Mikrofonunu istediğin an açıp kapatabilirsin. Misafirler konuşamaz ve duyamaz, sohbete yazar.',
          },
        ],
      },
    ],
    mistakes: [
      { bold: 'Kelimeyi ağzından kaçırmak.', text: 'Tarif etmek serbest, söylemek yasak.' },
      { bold: 'Harflerle anlatmak.', text: 'Harf ya da rakam çizme, şekiller yeter.' },
      { bold: 'Tahmini geciktirmek.', text: 'Önce bilen daha çok puan alır; aklına geleni hemen yaz.' },
      { bold: 'Tahmini sesli söylemek.', text: 'Söylenen tahmin sayılmaz, yazman gerekir.' },
    ],
    Points,
    fullRules: RULES,
  },
  intro: {
    layout: 'voice',
    kicker: 'ÇİZ VE TAHMİN ET',
    kickerIcon: <PenIcon size={13} color={TEAL} />,
    subtitle: 'Sen çiz, masa yazarak tahmin etsin',
    duration: DURATION,
    Hero: CizHero,
    Icon: IntroIcon,
    border: '#99F6E4',
  },
};
