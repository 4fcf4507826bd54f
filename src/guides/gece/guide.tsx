/*
 * Assembles the complete guide for one game as a single GUIDE object: theme, six illustrated
 * steps, rule sections, common mistakes, the points page and the intro card. Drawings and the
 * points page are passed as components, while the rule icons are ready-made elements built when
 * the module loads. The colour and line constants at the top are shared by both kinds. Nearly all
 * text is fixed here; the hunter's time limit and the full rule list come from the game's own
 * rules, so these two follow the game when it changes.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { BatIcon, RoleIcon } from '../../games/gece/RoleArt';
import { GECE_PHASE_MS } from '../../games/gece/rules/roles';
import { GECE_RULES } from '../../games/gece/rules/rulesText';
import { EyeIcon, MicIcon, MoonIcon, PeopleIcon, TombIcon, VoteIcon } from '../../games/social/icons';
import { LineIcon } from '../../ui/LineIcon';
import { TrophyIcon } from '../frame/icons';
import type { Guide } from '../guide';
import { Card, CardTitle, ChipAmount, Coin, IconBox, Op, PointRow, PrizeCard, p } from '../kit/cards';
import { center } from '../kit/sceneStyles';
import { GeceHero } from './Hero';
import { Scene4, Scene5, Scene6 } from './lastScenes';
import { GeceStage, type GuideRole, RoleDot } from './parts';
import { Scene1, Scene2, Scene3 } from './scenes';

/**
 * The same red is written out by hand as rgba(225, 29, 72, ...) in tipBg, iconBg and redCup, and
 * as hex in the badge gradient, because those need transparency or a CSS string. A new accent has
 * to be changed in those places too.
 */
const ACCENT = '#E11D48';
/**
 * Used for text on pale tints, such as the tip text and section headings, where it stands out more
 * than the accent.
 */
const DARK = '#BE123C';
/**
 * Marks losses in the points table. It is kept apart from ACCENT, which there stands for the
 * vampires' side.
 */
const RED = '#DC2626';

// ---- Icons

const Badge = ({ size = 28 }: { size?: number }) => (
  <Svg width={size} height={size} viewBox="0 0 40 40">
    <Path d="M33.5 17.5A9.5 9.5 0 1 1 22.5 5.5A7.8 7.8 0 0 0 33.5 17.5Z" fill="#FFE4E6" />
    <Path d="M4 25L14 15.5L24 25H21.5V35H6.5V25Z" fill="#FFE4E6" fillOpacity={0.95} />
    <Path d="M11.8 35V28H16.2V35Z" fill="#9F1239" />
    <Circle cx={9} cy={9} r={1.5} fill="#FFE4E6" />
    <Circle cx={33} cy={27} r={1.1} fill="#FFE4E6" fillOpacity={0.7} />
  </Svg>
);
/**
 * The intro slot takes a component, so this wrapper fixes the larger size, while howto.Badge is
 * handed over bare and falls back to 28. The 40 by 40 viewBox scales the same drawing to either.
 */
const IntroIcon = () => <Badge size={38} />;

/**
 * Spread into most of the rule icons so they share size, colour and stroke. It must stay above
 * GUIDE, whose icons are created while the module loads; a const read before its line throws. The
 * same holds for the three paths below and for role.
 */
const line = { size: 20, color: ACCENT, strokeWidth: 2.2 };
/**
 * The fingers are open strokes that share their edges. With so many lines close together it is
 * drawn at stroke 1.9 instead of the shared 2.2.
 */
const HAND =
  'M8 12V5.5A1.5 1.5 0 0 1 11 5.5V11M11 11V4A1.5 1.5 0 0 1 14 4V11M14 11V5.5A1.5 1.5 0 0 1 17 5.5V12M17 12V8.5A1.5 1.5 0 0 1 20 8.5V14.5A7 7 0 0 1 13 21.5C9.5 21.5 8 19.5 6.5 17L4.2 13.2A1.6 1.6 0 0 1 7 11.7L8 13.2';
/**
 * The disc is made of two half arcs, from 12, 8 down to 12, 16 and back, because an SVG arc that
 * ends where it starts draws nothing. The eight short lines after it are the rays.
 */
const SUN =
  'M12 8A4 4 0 1 0 12 16A4 4 0 1 0 12 8M12 2V4.4M12 19.6V22M2 12H4.4M19.6 12H22M4.9 4.9L6.6 6.6M17.4 17.4L19.1 19.1M4.9 19.1L6.6 17.4M17.4 6.6L19.1 4.9';
/**
 * One long arc runs round the outside and a second returns to the starting point inside it, which
 * leaves the crescent.
 */
const MOON = 'M20.5 14.6A8.8 8.8 0 1 1 9.4 3.5A7.2 7.2 0 0 0 20.5 14.6Z';

// ---- Points

const RoleBox = ({ role, tint }: { role: GuideRole; tint: { bg: string; border: string } }) => (
  <IconBox tint={tint}>
    <RoleDot role={role} size={28} sign={role === 'vampire' ? 18 : 16} />
  </IconBox>
);
/**
 * Shared by the two rows in which a player loses money, so they read as a pair.
 */
const RED_BOX = { bg: '#FEF2F2', border: '#FECACA' };

/**
 * The tint behind the cup is picked by comparing color with ACCENT. Any other colour gets the
 * amber tint, which is the 12% form of the #D97706 used for the village, so a third colour would
 * need a tint of its own.
 */
const WinRow = ({ color, title, text }: { color: string; title: string; text: string }) => (
  <View style={styles.winRow}>
    <View style={[styles.cup, center, color === ACCENT && styles.redCup]}>
      <TrophyIcon color={color} />
    </View>
    <View style={styles.grow}>
      <Text style={p.h3}>{title}</Text>
      <Text style={p.body}>{text}</Text>
    </View>
  </View>
);

/**
 * All amounts are typed in by hand from one example and must change together. Eight players at 5K
 * make a pool of 40K. With 2 vampires there are 6 villagers, so a village win pays 40 / 6, about
 * 6.7K each, and a vampire win 40 / 2 = 20K each. These are shares of the pool, with the 5K
 * already paid not taken off. Leaving costs the 5K fee plus a penalty of twice that, 10K, hence
 * −15K.
 */
const Points = () => (
  <>
    <Card>
      <CardTitle title="Puanlama" sub="Örnek: 8 kişilik masa, 2 vampir, masa ücreti 5K" />
      <PointRow
        icon={
          <IconBox tint={{ bg: '#FFF7E0', border: '#F3DE9E' }}>
            <Coin size={26} />
          </IconBox>
        }
        title="Masa ücreti"
        sub="Oyun başlarken herkesten alınır"
        value="5K"
        tone="gold"
      />
      <PointRow
        icon={<RoleBox role="villager" tint={{ bg: '#FFFBEB', border: '#FDE68A' }} />}
        title="Köy kazanırsa"
        sub="6 köy oyuncusu havuzu eşit paylaşır"
        value="+6.7K"
        tone="green"
      />
      <PointRow
        icon={<RoleBox role="vampire" tint={{ bg: '#FFF1F2', border: '#FECDD3' }} />}
        title="Vampirler kazanırsa"
        sub="2 vampir havuzu eşit paylaşır"
        value="+20K"
        tone="green"
      />
      <PointRow
        icon={
          <IconBox>
            <TombIcon size={20} color="#64748B" strokeWidth={2} />
          </IconBox>
        }
        title="Öldün, takımın kazandı"
        sub="Sen de payını alırsın"
        value="+Pay"
        tone="green"
      />
      <PointRow
        icon={
          <IconBox tint={RED_BOX}>
            <LineIcon d="M6 6L18 18M18 6L6 18" size={16} color={RED} strokeWidth={3} />
          </IconBox>
        }
        title="Kaybeden takım"
        sub="Masa ücreti geri gelmez"
        value="−5K"
        tone="red"
      />
      <PointRow
        icon={
          <IconBox tint={RED_BOX}>
            <LineIcon d="M13 4H19V20H13M15 12H4M7.5 8.5L4 12L7.5 15.5" size={18} color={RED} strokeWidth={2.2} />
          </IconBox>
        }
        title="Masadan ayrılan"
        sub="Masa ücreti ve iki katı ceza"
        value="−15K"
        tone="red"
      />
    </Card>
    <Card>
      <CardTitle title="Kim kazanır?" />
      <WinRow color="#D97706" title="Köy kazanır" text="Bütün vampirler ölünce." />
      <WinRow
        color={ACCENT}
        title="Vampirler kazanır"
        text="Yaşayan vampirler, yaşayan öteki oyuncular kadar ya da onlardan çok olunca."
      />
    </Card>
    <PrizeCard
      title="Masa ücreti × oyuncu"
      tint="#FFE4E6"
      text="Oyuna başlayan herkesin masa ücreti havuzda toplanır. Kazanan taraftaki herkes, ölenler de, eşit pay alır."
      formula={
        <>
          <ChipAmount value="5K" />
          <Op>× 8 =</Op>
          <ChipAmount value="40K" big color="#8A6416" />
          <Op style={styles.pool}>havuz</Op>
        </>
      }
    />
  </>
);

/**
 * Gives a role icon the shared line look. It returns an element, not a component, so it is called
 * as a plain function inside the icon fields. The type adds 'hunter' by hand because the rules
 * list also needs an icon for that role.
 */
const role = (name: GuideRole | 'hunter'): ReactNode => <RoleIcon role={name} {...line} />;

/**
 * cup and redCup are layered: redCup replaces the background alone and leaves size and corners to
 * cup.
 */
const styles = StyleSheet.create({
  grow: { flex: 1 },
  winRow: { flexDirection: 'row', gap: 12 },
  cup: { width: 36, height: 36, borderRadius: 12, backgroundColor: 'rgba(217, 119, 6, 0.12)' },
  redCup: { backgroundColor: 'rgba(225, 29, 72, 0.12)' },
  pool: { color: DARK, fontSize: 13 },
});

/**
 * The steps are shown by index, so their order is the order of play, and each Scene must match the
 * text beside it. Section titles are typed in capitals, with the Turkish dotted İ, since RulesTab
 * prints them unchanged. The hunter's limit is held in milliseconds and divided by 1000 for the
 * sentence; a value of 15000 would read as 15, and one that isn't a whole number of seconds would
 * show decimals. No ruleChips are given, so the rules tab opens straight with the first card.
 */
export const GUIDE: Guide = {
  howto: {
    key: 'gece',
    name: 'Gece Köyü',
    theme: {
      accent: ACCENT,
      dark: DARK,
      tipBg: 'rgba(225, 29, 72, 0.1)',
      iconBg: 'rgba(225, 29, 72, 0.12)',
      badge: 'linear-gradient(145deg, #E11D48 0%, #9F1239 55%, #4C0519 100%)',
      badgeShadow: '0 6px 14px rgba(159, 18, 57, 0.32)',
    },
    Badge,
    StageBg: GeceStage,
    steps: [
      {
        title: 'Rolün gizlice gelir',
        body: 'Oyun başlayınca herkese gizlice bir rol verilir: Vampir, Köylü, Doktor ya da Gözcü. Rolünü kimseye söyleme. Vampirler birbirini tanır.',
        tip: 'Rol kartına dokununca kart gizlenir.',
        Scene: Scene1,
      },
      {
        title: 'Gece: köy uyur',
        body: 'Gece vampirler kurbanını birlikte seçer, Doktor bir kişiyi korur. Gözcü bir oyuncunun rolünü öğrenir; bunu yalnız o görür.',
        tip: 'Doktor kurbanı koruduysa o gece kimse ölmez.',
        Scene: Scene2,
      },
      {
        title: 'Gündüz: sesli tartışın',
        body: 'Sabah, gece ölen oyuncu duyurulur. Mikrofonunu aç ve konuş. Kim konuşuyorsa çevresinde yeşil halka yanar.',
        tip: 'Yaşayanların yarısından çoğu “Oylamaya geç”e basarsa oylama erken başlar.',
        Scene: Scene3,
      },
      {
        title: 'Oyla: vampir kim?',
        body: 'Oylamada şüphelendiğin oyuncuya dokun. En çok oy alan köyden çıkar. Eşitlikte kimse çıkmaz.',
        tip: 'Verdiğin oyu değiştirmek için başka birine dokun.',
        Scene: Scene4,
      },
      {
        title: 'Rol açılır, oyun sürer',
        body: 'Köyden çıkan oyuncunun rolü herkese gösterilir. Gece, gündüz ve oylama, bir taraf kazanana kadar birbirini izler.',
        tip: 'Ölenler konuşamaz ama oyunu izleyebilir.',
        Scene: Scene5,
      },
      {
        title: 'Kim kazanır?',
        body: 'Bütün vampirler ölünce köy kazanır. Yaşayan vampirler, yaşayan öteki oyuncular kadar ya da onlardan çok olunca vampirler kazanır.',
        tip: 'Ölsen de tarafın kazanırsa sen de kazanırsın.',
        Scene: Scene6,
      },
    ],
    rules: [
      {
        title: 'ROLLER',
        items: [
          {
            icon: <BatIcon width={22} color={ACCENT} />,
            title: 'Vampir',
            text: 'Gece öteki vampirlerle birlikte kurban seçer. Vampirler birbirini tanır. Gündüz köylü gibi davranır.',
          },
          { icon: <>{role('villager')}</>, title: 'Köylü', text: 'Gece uyur. Gündüz konuşur ve oy verir.' },
          {
            icon: <>{role('doctor')}</>,
            title: 'Doktor',
            text: 'Her gece bir kişiyi korur; kendini de koruyabilir. Aynı kişiyi iki gece üst üste koruyamaz.',
          },
          {
            icon: <EyeIcon {...line} />,
            title: 'Gözcü',
            text: 'Her gece bir oyuncunun rolünü öğrenir. Bunu yalnız o görür.',
          },
          {
            icon: <>{role('hunter')}</>,
            title: 'Avcı',
            badge: 'GENİŞLETİLMİŞ',
            text: `Genişletilmiş masada (7 kişi ve üstü) bir köylünün yerini alır. Ölünce ${GECE_PHASE_MS.hunter / 1000} saniye içinde yaşayan birini yanına alır.`,
          },
          {
            icon: <PeopleIcon size={20} color={ACCENT} strokeWidth={2} />,
            title: 'Kaç vampir?',
            text: '5–6 kişide 1, 7–9 kişide 2, 10 kişide 3 vampir. Oyun en az 5 kişiyle başlar.',
          },
        ],
      },
      {
        title: 'BİR TUR',
        items: [
          {
            icon: <LineIcon d={MOON} {...line} />,
            title: 'Gece',
            text: 'Vampirler gizlice avlanır, Doktor ve Gözcü görevini yapar. Herkes seçip vampirler anlaşınca gece erken biter.',
          },
          {
            icon: <LineIcon d={SUN} {...line} />,
            title: 'Gündüz',
            text: 'Gece olanlar duyurulur, herkes sesli tartışır. Yarıdan çoğunuz “Oylamaya geç”e basarsa oylama erken başlar.',
          },
          {
            icon: <VoteIcon {...line} />,
            title: 'Oylama',
            text: 'En çok oy alan köyden çıkar ve rolü açılır. Eşitlikte kimse çıkmaz.',
          },
        ],
      },
      {
        title: 'SESLİ MASA',
        items: [
          {
            icon: <MicIcon {...line} />,
            title: 'Mikrofon',
            text: 'Mikrofonun kapalıyken de masayı duyar, masa sohbetine yazabilirsin. Misafirler konuşamaz ve duyamaz, sohbete yazar.',
          },
          {
            icon: <LineIcon d={HAND} size={20} color={ACCENT} strokeWidth={1.9} />,
            title: 'Bas-konuş',
            text: 'Bas-konuş açıkken yalnız düğmeyi basılı tuttuğun sürece konuşursun.',
          },
          {
            icon: <TombIcon size={20} color={ACCENT} strokeWidth={2} />,
            title: 'Ölenler',
            text: 'Ölen ya da köyden çıkan oyuncunun mikrofonu kapanır. Dinler ve izler.',
          },
        ],
      },
    ],
    mistakes: [
      { bold: 'Rolünü açıkça söylemek:', text: 'vampirler önce seni hedef alır.' },
      { bold: 'Oy vermeyi unutmak:', text: 'oylama sensiz biter.' },
      {
        bold: 'Ölünce masadan ayrılmak:',
        text: 'ayrılan masa ücretini kaybeder, ayrıca ceza öder. Tarafın kazanırsa sen de kazanırsın, izlemeye devam et.',
      },
    ],
    Points,
    fullRules: GECE_RULES,
  },
  intro: {
    layout: 'voice',
    kicker: 'SESLİ GİZLİ ROL OYUNU',
    kickerIcon: <MoonIcon size={13} color={ACCENT} />,
    subtitle: 'Gizli roller, sesli tartışma',
    duration: '~12 dk',
    Hero: GeceHero,
    Icon: IntroIcon,
    border: '#FECDD3',
  },
};
