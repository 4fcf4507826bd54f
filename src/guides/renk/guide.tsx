/*
 * Builds the static data object that describes one card game's how-to guide and its intro sheet.
 * GUIDE at the bottom ties the code together: it takes the badge, points page, hero picture and
 * six step scenes as component references to be rendered later, while the small rule icons are
 * created as elements as soon as the module loads. There is no state and no logic beyond one
 * fallback in the miniature card, so a change here is a change of wording, colour or layout. The
 * amounts in the texts follow one shared example, a table for four with a 1K fee, and have to stay
 * in step with the scenes.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Rect } from 'react-native-svg';
import { CanakPot } from '../../games/renk/CanakPot';
import { RULES } from '../../games/renk/rules/rulesText';
import { DecorativeText } from '../../ui/FixedSizeText';
import { LineIcon } from '../../ui/LineIcon';
import { TrophyIcon } from '../frame/icons';
import type { Guide } from '../guide';
import { Card, CardTitle, ChipAmount, Coin, IconBox, InfoCard, Op, PointRow, PrizeCard } from '../kit/cards';
import { BowlIcon, RenkCard, RevIcon, SkipIcon } from '../kit/playingCards';
import { at, bg, center, getHeavyTextStyle, tiltStyle } from '../kit/sceneStyles';
import { Scene4, Scene5, Scene6 } from './lastScenes';
import { RenkStage } from './parts';
import { Scene1, Scene2, Scene3 } from './scenes';

/**
 * Default stroke colour of the icons below and the accent of the theme. The gradients, shadows and
 * translucent tints don't read this constant: they spell the same colour out as #C026D3 or
 * rgba(192, 38, 211, …), so a new accent has to be changed in those strings too.
 */
const ACCENT = '#C026D3';
/**
 * Darker partner of ACCENT, used for the theme and for the word "çanak" in the prize formula. The
 * badge gradient and the ribbon in Hero repeat the value as a literal.
 */
const DARK = '#A21CAF';

// ---- Icons

const CardsIcon = ({ c = ACCENT, size = 20, fillC = '#FBEAFD' }: { c?: string; size?: number; fillC?: string }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none" stroke={c} strokeWidth={2}>
    <Rect x={3.5} y={5} width={10} height={14} rx={2.4} transform="rotate(-10 8.5 12)" />
    <Rect x={10} y={5} width={10} height={14} rx={2.4} fill={fillC} transform="rotate(8 15 12)" />
    <Circle cx={15} cy={12} r={1.7} fill={c} stroke="none" />
  </Svg>
);

/**
 * One path holds two drawings: a rounded card outline from x 6 to 18 and y 3 to 21, then a
 * downward arrow inside it whose shaft ends at 12,16, where the two head strokes meet.
 */
const DrawIcon = () => (
  <LineIcon
    d="M7 3H17A1 1 0 0 1 18 4V20A1 1 0 0 1 17 21H7A1 1 0 0 1 6 20V4A1 1 0 0 1 7 3ZM12 8V16M9 13L12 16L15 13"
    color={ACCENT}
  />
);
/**
 * The arc has a radius of 7.5 around 12,12 and runs clockwise the long way round, from the right
 * side through the bottom to the upper right, where the arrowhead sits. The direction matters,
 * because this icon stands beside the rule that play goes clockwise.
 */
const TurnIcon = () => <LineIcon d="M19.5 12A7.5 7.5 0 1 1 16.8 6.2M17.5 2.5V7H13" color={ACCENT} strokeWidth={2.2} />;
/**
 * The path draws a card with a 1 on it and the stem of an exclamation mark at x 19. The dot of the
 * mark is a separate filled circle passed as a child, with its stroke switched off so that it
 * keeps its radius of 1.2.
 */
const LastIcon = () => (
  <LineIcon
    d="M5 4H13A1 1 0 0 1 14 5V19A1 1 0 0 1 13 20H5A1 1 0 0 1 4 19V5A1 1 0 0 1 5 4ZM7.8 10.2L9.5 9V15M19 6V13"
    color={ACCENT}
  >
    <Circle cx={19} cy={17.5} r={1.2} fill={ACCENT} stroke="none" />
  </LineIcon>
);

/**
 * Four squares of 7 units with a gap of 2, so the block spans 4 to 20 and stays centred in the
 * 24-unit view box. Filling just one diagonal keeps the squares distinct while using a single
 * colour.
 */
const WildIcon = () => (
  <Svg width={20} height={20} viewBox="0 0 24 24" fill="none" stroke={ACCENT} strokeWidth={2}>
    <Rect x={4} y={4} width={7} height={7} rx={2} />
    <Rect x={13} y={4} width={7} height={7} rx={2} fill={ACCENT} />
    <Rect x={4} y={13} width={7} height={7} rx={2} fill={ACCENT} />
    <Rect x={13} y={13} width={7} height={7} rx={2} />
  </Svg>
);

/**
 * White version of the cards icon for the coloured badge. The front card is filled at only 28%
 * opacity, so the outline of the card behind it shows through, unlike with the opaque default
 * fill.
 */
const Badge = () => <CardsIcon c="#FFFFFF" size={24} fillC="rgba(255, 255, 255, 0.28)" />;

// ---- Points

interface MiniCardProps {
  /**
   * Text on the card face. When it is missing or empty, the bowl icon is drawn instead, which is
   * how the Çanak row gets its picture.
   */
  label?: string;
  /**
   * CSS gradient string for the card face, handed to bg() as it is.
   */
  fill: string;
}

/**
 * Two nested views make the card: the outer one is the cream rim and the inner one the coloured
 * face. The 2-point padding of the 26 × 36 rim leaves 22 × 32 for the face, so a longer label than
 * "+2" or "+4" needs a smaller font.
 */
const MiniCard = ({ label, fill }: MiniCardProps) => (
  <IconBox>
    <View style={[styles.mini, bg('linear-gradient(180deg, #FFFDF7 0%, #E6D5B3 100%)')]}>
      <View style={[styles.miniFace, center, bg(fill)]}>
        {label ? (
          <DecorativeText style={getHeavyTextStyle(10.5, 12, '#FFF8EA')}>{label}</DecorativeText>
        ) : (
          <BowlIcon size={16} />
        )}
      </View>
    </View>
  </IconBox>
);

/**
 * The rows go from penalties (red) to pot and prize (gold) to the pot winnings (green). The sums
 * can be checked against each other: with a 1K fee and four players the prize is 4 × 1K = 4K, and
 * each Çanak card adds 4 × 10% of 1K = 400, so the example of two such cards gives +800. If the
 * fee, the percentage or the number of players in the example changes, the formula card and these
 * rows must change together.
 */
const Points = () => (
  <>
    <Card>
      <CardTitle title="Puanlama" sub="Ceza kartları ve ödüller" />
      <PointRow
        icon={<MiniCard label="+2" fill="linear-gradient(160deg, #FF7B6C 0%, #E2463A 48%, #B12A20 100%)" />}
        title="+2 kartı"
        sub="Sıradaki oyuncu çeker"
        value="+2 kart"
        tone="red"
      />
      <PointRow
        icon={
          <MiniCard label="+4" fill="linear-gradient(135deg, #19A34E 0%, #E2463A 33%, #2563EB 66%, #F2A900 100%)" />
        }
        title="+4 Renk"
        sub="Sıradaki oyuncu çeker, sırası geçer"
        value="+4 kart"
        tone="red"
      />
      <PointRow
        icon={
          <IconBox>
            <View style={[styles.button, center, bg('linear-gradient(180deg, #FF8A6E 0%, #E0452F 100%)')]}>
              <View style={[styles.buttonCard, center, tiltStyle(-8)]}>
                <DecorativeText style={getHeavyTextStyle(8.5, 10, '#E0452F')}>1</DecorativeText>
              </View>
            </View>
          </IconBox>
        }
        title="SON KART! unutulursa"
        sub="Ceza olarak sen çekersin"
        value="+2 kart"
        tone="red"
      />
      <PointRow
        icon={<MiniCard fill="linear-gradient(160deg, #F07CFF 0%, #C026D3 46%, #6B1585 100%)" />}
        title="Çanak kartı"
        sub="Herkes çanağa masa ücretinin %10'unu koyar"
        value="Çanak büyür"
        tone="gold"
      />
      <PointRow
        icon={
          <IconBox tint={{ bg: '#FFF7E0', border: '#F3DE9E' }}>
            <Coin size={28} />
          </IconBox>
        }
        title="Eli ilk bitiren"
        sub="4 kişilik masada ödülün hepsi"
        value="×4"
        tone="gold"
      />
      <PointRow
        icon={
          <IconBox tint={{ bg: '#FBEAFD', border: '#F5D0FE' }}>
            <CanakPot width={30} stands={false} />
          </IconBox>
        }
        title="Çanaktaki çipler"
        sub="Onlar da kazananın (örnek: 2 çanak)"
        value="+800"
        tone="green"
      />
    </Card>
    <InfoCard
      icon={
        <View style={[styles.trophy, center]}>
          <TrophyIcon color={ACCENT} />
        </View>
      }
      title="Kim kazanır?"
      text="Elindeki bütün kartları ilk bitiren kazanır: masa ödülünün tamamını ve çanaktaki çipleri alır. Diğerleri masa ücretini kaybeder."
    />
    <PrizeCard
      title="Masa ücreti × oyuncu"
      tint="#FBEAFD"
      text="4 kişilik masada ödül, masa ücretinin 4 katıdır. Çanaktaki çipler de kazananın olur."
      formula={
        <>
          <ChipAmount value="1K" />
          <Op>× 4 =</Op>
          <ChipAmount value="4K" big color="#8A6416" />
          <Op>+</Op>
          <Op style={styles.pot}>çanak</Op>
        </>
      }
    />
  </>
);

// ---- Top of the intro sheet

const Hero = () => (
  <View style={styles.hero}>
    <View
      style={[
        at(45, 0, 300, 170),
        bg('radial-gradient(closest-side, rgba(192, 38, 211, 0.45) 0%, rgba(192, 38, 211, 0) 100%)'),
      ]}
    />
    <RenkCard face="plus2B" w={62} shadow={HERO_SHADOW} style={[at(104, 40), tiltStyle(-16)]} />
    <RenkCard face="wild" w={62} shadow={HERO_SHADOW} style={[at(224, 40), tiltStyle(16)]} />
    <RenkCard
      face="R7"
      w={74}
      shadow="0 16px 24px rgba(18, 28, 51, 0.38), 0 0 30px rgba(240, 171, 252, 0.45)"
      style={at(158, 12)}
    />
    <View style={[at(228, 10), styles.fresh, tiltStyle(10), bg('linear-gradient(180deg, #C026D3 0%, #A21CAF 100%)')]}>
      <DecorativeText style={getHeavyTextStyle(10, 12, '#FFFFFF', 1)}>YENİ</DecorativeText>
    </View>
  </View>
);
/**
 * Shared by the two outer cards of Hero; the middle card has its own deeper shadow with a glow.
 * Hero can refer to this constant although it is declared further down, because the value is read
 * when Hero renders, after the module has finished loading. Calling Hero during module loading,
 * above this point, would break that.
 */
const HERO_SHADOW = '0 14px 22px rgba(18, 28, 51, 0.35)';

/**
 * Fixed sizes that the pictures above rely on. The hero is 390 wide, and its glow (45 + 300 / 2),
 * its middle card (158 + 74 / 2) and the midpoint between the outer cards all fall on x 195, so
 * changing the width means moving those offsets as well.
 */
const styles = StyleSheet.create({
  mini: {
    width: 26,
    height: 36,
    padding: 2,
    borderRadius: 6,
    boxShadow: '0 1.5px 0 #A3845A',
  },
  miniFace: { flex: 1, borderRadius: 4 },
  button: { width: 30, height: 20, borderRadius: 7, boxShadow: '0 2px 0 #8F2418' },
  buttonCard: { width: 10, height: 13, borderRadius: 2.5, backgroundColor: '#FFF8EA' },
  trophy: { width: 36, height: 36, borderRadius: 12, backgroundColor: 'rgba(192, 38, 211, 0.12)' },
  pot: { color: DARK },
  hero: { width: 390, height: 240 },
  fresh: {
    height: 20,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 10,
    boxShadow: '0 0 12px rgba(192, 38, 211, 0.45), inset 0 1px 0 rgba(255, 255, 255, 0.4)',
  },
});

/**
 * Must stay below the components and constants it uses, since it reads them while the module
 * loads. Each step pairs its text with the scene that acts it out, so reordering steps means
 * moving text and Scene together. Several facts are stated more than once: the two-card penalty
 * for a forgotten call is in Points, in step five, in the rules, in the mistakes and in Scene5,
 * and the 10% share is in Points, step four and the pot rule. A rule icon may be an element or a
 * short string such as '+2'. RULES is passed through untouched as the full rule text.
 */
export const GUIDE: Guide = {
  howto: {
    key: 'renk',
    name: 'Renk Atak',
    theme: {
      accent: ACCENT,
      dark: DARK,
      tipBg: 'rgba(192, 38, 211, 0.1)',
      iconBg: 'rgba(192, 38, 211, 0.12)',
      badge: 'linear-gradient(145deg, #E879F9 0%, #C026D3 45%, #A21CAF 100%)',
      badgeShadow: '0 6px 14px rgba(192, 38, 211, 0.35)',
    },
    Badge,
    StageBg: RenkStage,
    steps: [
      {
        title: 'Renk ya da sayı eşleştir',
        body: 'Ortadaki kartla aynı renkte ya da aynı sayıda bir kart at. Kartlarını ilk bitiren eli kazanır.',
        tip: 'Atacak kartın yoksa desteden 1 kart çek. Uyuyorsa hemen atabilirsin.',
        Scene: Scene1,
      },
      {
        title: 'Atla, Ters ve +2',
        body: 'Atla, sıradaki oyuncuya sırasını kaybettirir. Ters, oyunun yönünü çevirir. +2, sıradaki oyuncuya 2 kart çektirir.',
        tip: '“Üst üste +2” açıksa +2’ye +2 ile karşılık verebilirsin; ceza büyür.',
        Scene: Scene2,
      },
      {
        title: 'Renk Seç ve +4 Renk',
        body: 'Bu iki kartı her kartın üstüne atabilir, yeni rengi kendin seçersin. +4 Renk atarsan sıradaki oyuncu ayrıca 4 kart çeker.',
        tip: '4 kartı çeken oyuncu sırasını da kaybeder.',
        Scene: Scene3,
      },
      {
        title: 'Çanak: çipleri topla',
        body: 'Çanak açıksa, Çanak kartı atılınca her oyuncu masa ücretinin %10’unu çanağa koyar. Eli bitiren çanağı da alır.',
        tip: 'Çanak her kartın üstüne atılır; ortadaki renk değişmez.',
        Scene: Scene4,
      },
      {
        title: 'Son karta inerken: SON KART!',
        body: 'Elinde 2 kart kalınca önce “SON KART!” düğmesine bas, sonra kartını at. Masadaki herkes görür.',
        tip: 'Basmadan atarsan ceza olarak 2 kart çekersin.',
        Scene: Scene5,
      },
      {
        title: 'Eli bitir, hepsini al',
        body: 'Son kartını atınca el biter. Masa ödülünün tamamı ve çanaktaki çipler senin olur.',
        tip: '1K ücretli 4 kişilik masada kazanan 4K ile çanağı alır.',
        Scene: Scene6,
      },
    ],
    rules: [
      {
        title: 'TEMEL',
        items: [
          {
            icon: <CardsIcon />,
            title: 'Rengi ya da sayıyı eşleştir',
            text: 'Ortadaki kartla rengi, sayısı ya da işareti (Atla, Ters, +2) aynı olan bir kart at.',
          },
          {
            icon: <DrawIcon />,
            title: 'Atamıyorsan çek',
            text: 'Atacak kartın yoksa desteden 1 kart çek. Çektiğin kart uyuyorsa hemen atabilir ya da geçebilirsin.',
          },
          {
            icon: <TurnIcon />,
            title: 'Sıra saat yönünde döner',
            text: 'Ters atılınca oyun öbür yöne döner.',
          },
          {
            icon: <LastIcon />,
            title: 'Son karta inerken: SON KART!',
            text: '2 karttan 1 karta inerken önce düğmeye bas, sonra kartını at. Unutursan 2 kart çekersin.',
          },
        ],
      },
      {
        title: 'ÖZEL KARTLAR',
        items: [
          { icon: <SkipIcon color={ACCENT} />, title: 'Atla', text: 'Sıradaki oyuncunun sırası geçer.' },
          {
            icon: <RevIcon color={ACCENT} />,
            title: 'Ters',
            text: 'Oyunun yönü değişir. İki kişilik masada Atla gibi çalışır.',
          },
          {
            icon: '+2',
            title: '+2',
            text: 'Sıradaki oyuncu 2 kart çeker ve sırasını kaybeder. “Üst üste +2” açıksa elinde +2 olan onu üstüne atabilir, ceza büyür.',
          },
          { icon: <WildIcon />, title: 'Renk Seç', text: 'Her kartın üstüne atılır. Yeni rengi sen seçersin.' },
          {
            icon: '+4',
            title: '+4 Renk',
            text: 'Rengi sen seçersin. Sıradaki oyuncu 4 kart çeker ve sırasını kaybeder.',
          },
          {
            icon: <BowlIcon size={22} gold={ACCENT} stroke={ACCENT} />,
            title: 'Çanak',
            badge: 'ÖZEL',
            text: 'Çanak açıksa oynanır. Her kartın üstüne atılır, renk değişmez. Her oyuncu masa ücretinin %10’unu çanağa koyar. Eli bitiren çanağı alır.',
          },
        ],
      },
    ],
    mistakes: [
      { bold: '“SON KART!” düğmesine basmayı unutmak:', text: 'ceza olarak 2 kart çekersin.' },
      { bold: '6 ile 9’u karıştırmak:', text: 'sayının altındaki noktaya bak.' },
      {
        bold: '+2 gelince hemen çekmek:',
        text: '“Üst üste +2” açıksa elindeki +2’yi üstüne atabilirsin.',
      },
    ],
    Points,
    fullRules: RULES,
  },
  intro: {
    layout: 'card',
    kicker: 'KART OYUNU',
    subtitle: 'Rengi ya da sayıyı eşle, ilk bitiren kazanır.',
    duration: '5–8 dk',
    Hero,
    glow: 'radial-gradient(60% 60% at 50% 0%, rgba(192, 38, 211, 0.16) 0%, rgba(192, 38, 211, 0) 100%)',
  },
};
