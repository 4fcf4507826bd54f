/*
 * Assembles the guide of the game Casus as one GUIDE object, with a how-to part (steps, rules,
 * mistakes, points) and an intro part. Scenes, banner and icons are passed as components or
 * elements, and the texts are plain data. Time and question limits are read from the game's own
 * constants and catalog, so those numbers in the prose follow the rules when they change. The
 * points panel is a component built from a table of outcomes, each of which says which side wins.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Path, Rect } from 'react-native-svg';
import { gameOptionValuesText } from '../../core/catalog';
import { SpyIcon } from '../../games/casus/art';
import {
  CASUS_CARD_MS,
  CASUS_LAST_CHANCE_MS,
  CASUS_MAX_QUESTIONS,
  CASUS_VOTE_MS,
} from '../../games/casus/rules/limits';
import { CASUS_RULES } from '../../games/casus/rules/rulesText';
import { EyeIcon, PinIcon, SearchIcon, VoteIcon } from '../../games/social/icons';
import { peopleText } from '../../table/gameLooks';
import { LineIcon } from '../../ui/LineIcon';
import { ClockIcon, MicIcon, PeopleIcon, TrophyIcon } from '../frame/icons';
import type { Guide } from '../guide';
import { Card, CardTitle, ChipAmount, IconBox, InfoCard, Op, PointRow, PrizeCard } from '../kit/cards';
import { bg, center, circle, rowStyle } from '../kit/sceneStyles';
import { CasusHero } from './Hero';
import { HOURGLASS_PATH, Scene4, Scene5, Scene6 } from './lastScenes';
import { CasusStage, DARK_INDIGO, INDIGO, NAVY, PALE_INDIGO, PINK, SPY_DISC_GRAD } from './parts';
import { Scene1, Scene2, Scene3 } from './scenes';

/**
 * Shared look of the icons in the rules list. Props written after the spread win, which is how
 * some icons change the strokeWidth.
 */
const icon = { size: 18, color: INDIGO };

/**
 * Read once when the module loads and then used in the rule chip, the rules text and the intro, so
 * all three show the same durations.
 */
const MINUTES = gameOptionValuesText('casus', 'time');

// ---- Icons

interface SignProps {
  size?: number;
  color?: string;
  /**
   * Colour of the magnifier's handle. When left out it takes the colour of the rest.
   */
  handle?: string;
}

/**
 * A magnifier with a question mark in its lens. The default of handle refers to color, so color
 * has to stay before it in the parameter list. The handle starts at (25, 25), about 11.3 from the
 * centre of a lens of radius 11, so it meets the rim, and the ring is drawn over the joint. The
 * dot switches the inherited stroke off, which would otherwise make it larger.
 */
const Badge = ({ size = 26, color = '#FFFFFF', handle = color }: SignProps) => (
  <Svg width={size} height={size} viewBox="0 0 40 40" fill="none" stroke={color} strokeLinecap="round">
    <Path d="M25 25L34 34" stroke={handle} strokeWidth={5} />
    <Circle cx={17} cy={17} r={11} strokeWidth={3.4} />
    <Path d="M13.8 14.4A3.3 3.3 0 1 1 18.6 17.2C17.5 17.8 17 18.4 17 19.4" strokeWidth={2.6} />
    <Circle cx={17} cy={23} r={1.6} fill={color} stroke="none" />
  </Svg>
);
const IntroIcon = () => <Badge size={38} color="#EEF2FF" handle="#F5C542" />;

/**
 * Shoulders and a head on a 24 grid, kept left of x 15 so that callers can append a second shape
 * on the right: a cross for a wrong vote, another person for the majority. An appended piece must
 * start with an absolute M. The head is made of two half circles because an SVG arc that ends
 * where it starts draws nothing.
 */
const PERSON = 'M3 19A6 5 0 0 1 15 19M9 4.8A3.2 3.2 0 1 0 9 11.2A3.2 3.2 0 1 0 9 4.8';
const BUBBLE = 'M20 11.5A7.5 7.5 0 0 1 12.5 19H9L4.5 21.5L5.5 16.9A7.5 7.5 0 0 1 12.5 4A7.5 7.5 0 0 1 20 11.5Z';
/**
 * A door frame open to the left, and an arrow that points out through it. The frame, the shaft and
 * the arrowhead are separate strokes in one path.
 */
const EXIT = 'M13 4H19V20H13M15 12H4M7.5 8.5L4 12L7.5 15.5';
/**
 * The pin outline is closed with Z, and then a tick is drawn inside it. It marks the place guessed
 * correctly, unlike the plain PinIcon used for a caught spy's last chance.
 */
const PIN = 'M12 21.5S19 15.3 19 9.9A7 7 0 0 0 5 9.9C5 15.3 12 21.5 12 21.5ZM9 10L11.3 12.3L15.3 7.8';

/**
 * The place marker is a child of LineIcon so that it can have its own thinner stroke, 1.8, inside
 * the card outline.
 */
const CardIcon = () => (
  <LineIcon
    d="M7 3H17A1.5 1.5 0 0 1 18.5 4.5V19.5A1.5 1.5 0 0 1 17 21H7A1.5 1.5 0 0 1 5.5 19.5V4.5A1.5 1.5 0 0 1 7 3Z"
    {...icon}
  >
    <Path d="M12 16.2S15.2 13.2 15.2 10.6A3.2 3.2 0 0 0 8.8 10.6C8.8 13.2 12 16.2 12 16.2Z" strokeWidth={1.8} />
  </LineIcon>
);
/**
 * The knob sits at x 17, right of the middle of a track that runs from 2 to 22, so the switch
 * reads as on. That suits the rule beside it, which tells the player to turn the setting on.
 */
const ToggleIcon = () => (
  <LineIcon {...icon}>
    <Rect x={2} y={7} width={20} height={10} rx={5} />
    <Circle cx={17} cy={12} r={2.6} fill={INDIGO} stroke="none" />
  </LineIcon>
);

// ---- Points

const ROSE_BOX = { bg: '#FDF2F8', border: '#FBCFE8' };
/**
 * One row for each way a game can end, in display order. spy marks a win for the spy's side; a row
 * without it counts for the players, so a new row that forgets the flag shows up as their win.
 * Here four rows go to the spy and two to the players. The title is the React key and must be
 * unique. Limits in milliseconds are divided by 1000 for the text, so a value that isn't whole
 * seconds would print with a decimal point.
 */
const OUTCOMES: { title: string; sub: string; spy?: boolean; tint?: typeof ROSE_BOX; icon: ReactNode }[] = [
  {
    title: 'Casus yakalandı, yeri bilemedi',
    sub: 'Oylama doğru kişiyi buldu',
    tint: { bg: '#EEF2FF', border: PALE_INDIGO },
    icon: <SearchIcon size={20} color={INDIGO} handle="#F5A524" strokeWidth={2.2} />,
  },
  {
    title: 'Casus yakalandı ama yeri bildi',
    sub: `Son şansını (${CASUS_LAST_CHANCE_MS / 1000} sn) iyi kullandı`,
    spy: true,
    tint: ROSE_BOX,
    icon: <PinIcon size={20} color={PINK} strokeWidth={2.2} />,
  },
  {
    title: 'Yanlış kişi oylandı',
    sub: 'Casus gizli kalmayı başardı',
    spy: true,
    icon: <LineIcon d={`${PERSON}M16.5 9L21.5 14M21.5 9L16.5 14`} size={20} color="#64748B" strokeWidth={2.2} />,
  },
  {
    title: 'Casus yeri erkenden bildi',
    sub: '“Yeri tahmin et” ile doğru yer',
    spy: true,
    tint: ROSE_BOX,
    icon: <LineIcon d={PIN} size={20} color={PINK} strokeWidth={2.2} />,
  },
  {
    title: 'Casus yanlış yer söyledi',
    sub: 'Tahmini boşa gitti',
    tint: { bg: '#FEF2F2', border: '#FECACA' },
    icon: <LineIcon d="M6 6L18 18M18 6L6 18" size={18} color="#DC2626" strokeWidth={2.6} />,
  },
  {
    title: 'Son oylamada eşitlik',
    sub: `Süre ya da ${CASUS_MAX_QUESTIONS} soru bittiyse`,
    spy: true,
    tint: ROSE_BOX,
    icon: <VoteIcon size={20} color={PINK} />,
  },
];

interface SideCardProps {
  title: string;
  text: string;
  icon: ReactNode;
  grad: string;
  border: string;
  /**
   * Applies to the body text only; the title is navy on both cards.
   */
  color: string;
}
/**
 * The icon prop is renamed to sign because icon is already the shared icon look in this module.
 * The border colour and gradient come from the caller, while the size and padding come from the
 * side style.
 */
const SideCard = ({ title, text, icon: sign, grad, border, color }: SideCardProps) => (
  <View style={[styles.side, { borderColor: border }, bg(grad)]}>
    <View style={styles.sideHead}>
      {sign}
      <Text style={styles.sideTitle}>{title}</Text>
    </View>
    <Text style={[styles.sideText, { color }]}>{text}</Text>
  </View>
);

/**
 * The two cards sit in one row and each takes half of it through flex: 1. Indigo stands for the
 * players and pink for the spy, the same pink family the outcome rows use for the spy's wins.
 */
const Sides = () => (
  <View style={styles.sides}>
    <SideCard
      title="Oyuncuysan"
      text="Yeri ele vermeden cevap ver, casusu yakala."
      color="#3730A3"
      grad="linear-gradient(160deg, rgba(99, 102, 241, 0.14) 0%, rgba(99, 102, 241, 0.03) 100%)"
      border="rgba(79, 70, 229, 0.28)"
      icon={
        <View style={[circle(28), center, bg('linear-gradient(145deg, #818CF8 0%, #4338CA 100%)')]}>
          <PinIcon size={15} color="#EEF2FF" strokeWidth={2.2} />
        </View>
      }
    />
    <SideCard
      title="Casussan"
      text="Belli etme, dinle. Yakalanma ya da yeri doğru tahmin et."
      color="#9D174D"
      grad="linear-gradient(160deg, rgba(244, 114, 182, 0.14) 0%, rgba(244, 114, 182, 0.03) 100%)"
      border="rgba(219, 39, 119, 0.28)"
      icon={
        <View style={[circle(28), center, bg(SPY_DISC_GRAD)]}>
          <SpyIcon size={16} color="#FDF2F8" strokeWidth={3.2} />
        </View>
      }
    />
  </View>
);

/**
 * Turns each outcome into a row: the spy flag, false by default, picks both the winner's name and
 * the tone, so the two can't disagree. A missing tint is passed on as undefined. In the prize card
 * the example is written out by hand, 3K × 8 = 24K, and its sentence repeats the 3K and the 8, so
 * change the text and the formula together.
 */
const Points = () => (
  <>
    <Card>
      <CardTitle title="SONUÇLAR" kicker color={DARK_INDIGO} />
      {OUTCOMES.map(({ title, sub, spy = false, tint, icon: sign }) => (
        <PointRow
          key={title}
          icon={<IconBox tint={tint}>{sign}</IconBox>}
          title={title}
          sub={sub}
          value={spy ? 'Casus' : 'Oyuncular'}
          tone={spy ? 'pink' : 'green'}
        />
      ))}
    </Card>
    <InfoCard
      icon={
        <View style={[styles.cup, center]}>
          <TrophyIcon color={INDIGO} />
        </View>
      }
      title="Kim kazanır?"
      text="Casus yakalanır ve son şansında yeri bilemezse oyuncular kazanır. Yanlış kişi oylanırsa ya da casus yeri bilirse casus kazanır."
    >
      <Sides />
    </InfoCard>
    <PrizeCard
      title="Masa ücreti × oyuncu"
      tint="#EEF2FF"
      text="Oyuna başlayan herkesin masa ücreti ödül olur, kazanan taraf eşit paylaşır. İki casuslu masada casuslar kazanırsa ikisi de pay alır, yakalanan da. Örnek: ücreti 3K olan 8 kişilik masa."
      formula={
        <>
          <ChipAmount value="3K" />
          <Op>× 8 kişi =</Op>
          <ChipAmount value="24K" big color="#8A6416" />
        </>
      }
    />
  </>
);

/**
 * The side style sets a border width but no colour, so SideCard must supply one. The minHeight of
 * 88 keeps the cards from collapsing when their text is short, and flexShrink lets a long title
 * wrap beside its icon.
 */
const styles = StyleSheet.create({
  cup: { width: 36, height: 36, borderRadius: 12, backgroundColor: 'rgba(79, 70, 229, 0.12)' },
  sides: { flexDirection: 'row', gap: 8 },
  side: { flex: 1, minHeight: 88, gap: 6, padding: 10, borderRadius: 16, borderWidth: 1 },
  sideHead: { ...rowStyle, gap: 7 },
  sideTitle: { flexShrink: 1, color: NAVY, fontSize: 13, lineHeight: 17, fontWeight: '900' },
  sideText: { fontSize: 11, lineHeight: 15, fontWeight: '500' },
});

/**
 * Badge, StageBg, Scene, Points, Hero and Icon are given as components, not elements, so the code
 * that shows the guide decides when to render them. Each step pairs its text with its own scene,
 * so reordering steps means moving the Scene with the words. Some rules are stated twice, briefly
 * in steps and in detail in rules. Numbers such as the 6 people needed for two spies, the half
 * that must ask for a vote and the minimum of 2 non-spies are plain text, and must be edited by
 * hand in each place if the game changes.
 */
export const GUIDE: Guide = {
  howto: {
    key: 'casus',
    name: 'Casus Kim?',
    theme: {
      accent: INDIGO,
      dark: DARK_INDIGO,
      tipBg: 'rgba(79, 70, 229, 0.10)',
      iconBg: 'rgba(79, 70, 229, 0.12)',
      badge: 'linear-gradient(145deg, #818CF8 0%, #4338CA 55%, #1E1B4B 100%)',
      badgeShadow: '0 6px 14px rgba(67, 56, 202, 0.30)',
      badgeBorder: true,
      pill: {
        bg: 'rgba(255, 255, 255, 0.9)',
        border: PALE_INDIGO,
        color: '#3730A3',
        shadow: '0 2px 8px rgba(27, 42, 74, 0.08)',
      },
    },
    Badge,
    StageBg: CasusStage,
    steps: [
      {
        title: 'Casusu bul',
        body: 'Herkes aynı gizli yeri bilir, yalnız casus bilmez. Oyuncular casusu yakalamaya, casus da yeri bulmaya çalışır.',
        tip: 'Her cevabı dikkatle dinle.',
        Scene: Scene1,
      },
      {
        title: 'Kartına gizlice bak',
        body: `Oyun başlarken herkes ${CASUS_CARD_MS / 1000} saniye kartına bakar: ya gizli yeri görür ya da casus olduğunu öğrenir. İki casuslu masada casuslar birbirini tanımaz.`,
        tip: 'Göz simgesine dokununca kartın kapanır.',
        Scene: Scene2,
      },
      {
        title: 'Sırayla sesli sor',
        body: 'Sıra sendeyken birini seç ve yer hakkında sesli sor. Cevap veren “Cevapladım” der, sıra ona geçer. Sana soru sorana hemen geri soramazsın.',
        tip: 'Aklına soru gelmezse soru önerisini kullan.',
        Scene: Scene3,
      },
      {
        title: 'Casus dinler, tahmin eder',
        body: 'Casus dinler, uymayan yerleri eler. Sorular sürerken istediği an “Yeri tahmin et” diyebilir: bilirse casus, bilemezse oyuncular kazanır.',
        tip: 'Casussan genel cevaplar ver.',
        Scene: Scene4,
      },
      {
        title: 'Şüphelini oyla',
        body: `Şüphelenince “Casusu oyla”ya bas; yarınız isteyince oylanır. Süre ya da ${CASUS_MAX_QUESTIONS} soru bitince son oylama yapılır. En çok oy alanın kartı açılır.`,
        tip: 'Eşitlikte sorulara dönülür; son oylamada eşitlik casusa yarar.',
        Scene: Scene5,
      },
      {
        title: 'Kim kazanır?',
        body: 'Yakalanan casus yeri bir kez tahmin eder; bilemezse oyuncular kazanır. Yanlış kişi oylanırsa ya da casus yeri bilirse casus kazanır.',
        tip: 'İki casuslu masada biri yakalanınca oyun öteki casusla sürer.',
        Scene: Scene6,
      },
    ],
    ruleChips: [
      { icon: <PeopleIcon size={12} color={INDIGO} />, label: peopleText('casus') },
      { icon: <ClockIcon size={12} color={INDIGO} />, label: `${MINUTES} dk` },
      { icon: <MicIcon size={12} />, label: 'Sesli masa', tone: 'green' },
    ],
    rules: [
      {
        title: 'TEMEL',
        items: [
          {
            icon: <CardIcon />,
            title: 'Gizli kart',
            text: 'Herkes aynı gizli yeri görür, casusun kartında yer yazmaz. İki casus ancak 6 ya da daha çok kişiyle olur; birbirlerini tanımazlar.',
          },
          {
            icon: <MicIcon {...icon} />,
            title: 'Sırayla sesli soru',
            text: 'Sıra sendeyken birini seç, yer hakkında sesli sor ya da masa sohbetine yaz. Misafirler konuşamaz ve duyamaz, sohbete yazar. Sana sorana hemen geri soramazsın. Takılırsan soru önerisi al.',
          },
          {
            icon: <LineIcon d={BUBBLE} {...icon} />,
            title: 'Belli etmeden cevap ver',
            text: 'Cevabını ver, “Cevapladım”a bas; sıra sana geçer. Çok açık konuşursan casus yeri bulur.',
          },
          {
            icon: <ClockIcon {...icon} />,
            title: 'Süre ve soru sayısı',
            text: `Oyun ${MINUTES} dakika sürer, en çok ${CASUS_MAX_QUESTIONS} soru sorulur. İkisi de üstte görünür.`,
          },
        ],
      },
      {
        title: 'OYLAMA VE CASUS',
        items: [
          {
            icon: <VoteIcon {...icon} />,
            title: 'Casusu oyla',
            text: `Şüphelenince “Casusu oyla”ya bas. Oyundakilerin yarısı isteyince oylama başlar. Süre ya da ${CASUS_MAX_QUESTIONS} soru bitince son oylama yapılır.`,
          },
          {
            icon: (
              <LineIcon
                d={`${PERSON}M16 5.2A3 3 0 0 1 16 10.8M18 14.4C19.8 15.2 20.9 16.8 21 19`}
                {...icon}
                strokeWidth={2.2}
              />
            ),
            title: 'Çoğunluk karar verir',
            text: `Herkes ${CASUS_VOTE_MS / 1000} saniye içinde bir kişiye oy verir, kendine veremez. En çok oy alanın kartı açılır. Eşitlikte sorulara dönülür, son oylamada eşitlikte casus kazanır.`,
          },
          {
            icon: <PinIcon {...icon} strokeWidth={2.2} />,
            title: 'Casusun tahmini',
            text: 'Casus uymayan yerlerin üstünü çizer ve sorular sürerken “Yeri tahmin et” diyebilir. Bilirse casus, bilemezse oyuncular kazanır.',
          },
          {
            icon: <LineIcon d={HOURGLASS_PATH} {...icon} />,
            title: 'Son şans',
            text: `Yakalanan casus ${CASUS_LAST_CHANCE_MS / 1000} saniye içinde yeri bir kez tahmin eder; bilirse yine kazanır. Bilemezse oyundan çıkar, başka casus varsa oyun kalan süreyle sürer.`,
          },
        ],
      },
      {
        title: 'MASADA',
        items: [
          {
            icon: <EyeIcon off {...icon} />,
            title: 'Kartı gizle',
            text: 'Yanında biri varsa kartını gizle, yeniden dokununca görürsün.',
          },
          {
            icon: <ToggleIcon />,
            title: 'Bas-konuş',
            text: 'Gürültülü yerde aç: sesin yalnız düğmeyi basılı tutarken gider. Konuşmak serbest.',
          },
          {
            icon: <LineIcon d={EXIT} {...icon} />,
            title: 'Masadan ayrılmak',
            text: 'Ayrılan masa ücretini kaybeder, ayrıca ceza öder. Ayrılan casus yakalanmış sayılır. Casus olmayanlar 2 kişiden az kalırsa casus kazanır.',
          },
        ],
      },
    ],
    mistakes: [
      { bold: 'Yeri ele vermek.', text: 'Çok açık cevaplar casusa yeri hemen söyler.' },
      { bold: 'Hiç konuşmamak.', text: 'Susan oyuncu şüphe çeker; kısa da olsa cevap ver.' },
      { bold: 'Acele oylamak.', text: 'Birkaç cevap duymadan oy verme: yanlış kişi giderse casus kazanır.' },
    ],
    Points,
    fullRules: CASUS_RULES,
  },
  intro: {
    layout: 'voice',
    kicker: 'SESLİ SORU-CEVAP',
    kickerIcon: <SearchIcon size={13} color={INDIGO} />,
    subtitle: 'Herkes yeri biliyor, biri hariç',
    duration: `${MINUTES} dk`,
    Hero: CasusHero,
    Icon: IntroIcon,
    border: PALE_INDIGO,
  },
};
