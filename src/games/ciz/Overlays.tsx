/*
 * Draws what lies over the canvas during a drawing: the choice of a word, the wait for it, the
 * small labels, the banner for a found word and the final reveal. Only `ChooseCards` sends
 * something back, through `onPick`; the others just display their props. Where a `size` is passed,
 * it is the side of the canvas, and card widths, type sizes or the number of columns are derived
 * from it. Entrance and dot animations are left out when `useDecorReduced` says so. The banner and
 * the reveal also pass their content to `useReadOut`, in addition to showing it.
 */
import { memo, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, ZoomIn } from 'react-native-reanimated';
import { upperTr } from '../../core/turkish';
import { MEDAL_COLORS } from '../../table/match/MatchEndCard';
import { nameThatFits } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { toggleButtonProps } from '../../ui/aria';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { useDecorReduced } from '../../ui/reducedMotion';
import { useReadOut } from '../../ui/useReadOut';
import { LineText } from '../social/LineText';
import { CizIcon } from './CizIcon';
import { CIZ_TABLE_COLORS, cizTableStyles, GOLD_GRADIENT, TEAL_GRADIENT } from './look';
import { shortName } from './names';
import { letterCount } from './rules/guess';
import type { CizView } from './rules/view';

// Overlays on the canvas. Touches pass through all of them except the word cards, so that none blocks the drawer's
// finger.

interface ChooseCardsProps {
  /**
   * The words serve as React keys, so they must differ from each other. The width calculation
   * below divides the canvas among three cards.
   */
  words: readonly string[];
  /** Side length of the canvas */
  size: number;
  /** Resolves to whether the service has confirmed the choice. */
  onPick: (index: number) => Promise<boolean>;
}

/**
 * Offers the words of one drawing. The next drawing needs a new instance, because this one keeps the player's choice.
 */
export function ChooseCards({ words, size, onPick }: ChooseCardsProps) {
  const reduced = useDecorReduced();
  // Index of the tapped word, or null while the choice is open. Any index, including 0, disables
  // all the cards, so the checks compare with null instead of testing for a truthy value.
  const [chosen, setChosen] = useState<number | null>(null);
  // Grows with the canvas up to 108, which is reached at size 368. At size 300, each card gets
  // floor(256 / 3) = 85.
  const width = Math.min(108, Math.floor((size - 44) / 3));
  // One size for all cards, taken from the word that needs the smallest type. Otherwise a short
  // word would stand out next to a long one.
  const fontSize = Math.min(...words.map((word) => cardFontSize(word, width)));
  // True for canvases below 254, for example at size 240, where the width is floor(196 / 3) = 65.
  // Small cards get tighter padding and smaller captions, which leaves more of their height to the
  // word.
  const small = width < 70;
  // The height follows from the width: 85 gives 114, and 108 gives 145.
  const card = { width, height: Math.round(1.34 * width) };
  // Ignore a tap right after the cards have appeared. The finger may have been busy with something else, and the player
  // hasn't read the words yet.
  const isEarlyTap = useEarlyTapCheck();
  // Marks the word first and asks for confirmation afterwards. After a confirmed choice, `chosen`
  // stays set and the cards remain locked until this instance is removed.
  const pick = async (index: number) => {
    if (isEarlyTap()) return;
    // Has to come before the wait. It locks the other cards and shows the check mark at once, so
    // the player can't pick a second word while the first is being confirmed.
    setChosen(index);
    // A refused word must not look chosen.
    if (!(await onPick(index))) setChosen(null);
  };
  return (
    <View style={[cizTableStyles.centred, styles.wash]}>
      <View style={[cizTableStyles.row, styles.secret]}>
        <CizIcon name="eye" size={13} color={CIZ_TABLE_COLORS.deep} />
        <TableText size={10.5} style={styles.teal}>
          Yalnız sen görürsün
        </TableText>
      </View>
      <LineText size={15} style={[cizTableStyles.heavy, styles.navy]}>
        Çizeceğin kelimeyi seç
      </LineText>
      <View style={styles.cards}>
        {words.map((word, index) => (
          <Animated.View key={word} entering={reduced ? undefined : ZoomIn.duration(260).delay(70 * index)}>
            <MultiTouchButton
              accessibilityRole="button"
              accessibilityLabel={`${word} kelimesini seç, ${letterCount(word)} harf`}
              {...toggleButtonProps(chosen === index)}
              aria-disabled={chosen !== null}
              disabled={chosen !== null}
              onPress={() => void pick(index)}
              style={({ pressed }) => [
                styles.card,
                card,
                chosen === index && styles.chosen,
                chosen !== null && chosen !== index && styles.other,
                pressed && cizTableStyles.pressed,
              ]}
            >
              <AppGradient colors={TEAL_GRADIENT} style={[cizTableStyles.centred, { paddingVertical: small ? 1 : 4 }]}>
                <TableText size={small ? 8 : 10} style={styles.spaced}>
                  KELİME
                </TableText>
              </AppGradient>
              <View style={[cizTableStyles.centred, styles.cardBody, { gap: small ? 1 : 4 }]}>
                <TableText
                  size={fontSize}
                  // Allows at least one line per word, because a small card may be too narrow for two in a line
                  numberOfLines={Math.max(2, word.split(' ').length)}
                  style={[cizTableStyles.heavy, styles.cardWord]}
                >
                  {upperTr(word[0]) + word.slice(1)}
                </TableText>
                <LineText size={small ? 9 : 10.5} style={styles.grey}>
                  {letterCount(word)} harf
                </LineText>
              </View>
              {chosen === index ? <CheckBadge size={22} place={styles.cardCheck} /> : null}
            </MultiTouchButton>
          </Animated.View>
        ))}
      </View>
      <LineText size={11} style={styles.grey}>
        Seçmezsen ilk kelime seçilir
      </LineText>
    </View>
  );
}

/** Returns the font size at which the longest part of the word fits the card. */
function cardFontSize(word: string, width: number) {
  // Text can wrap at a space, so only the longest part limits the size. For "diş fırçası", that is
  // 7 letters, not 11 characters.
  const longest = Math.max(...word.split(' ').map((part) => part.length));
  // Estimates a letter as 0.64 of the font size wide and keeps 12 of the card's width free. On a
  // card of 85, "dondurma" with 8 letters gets 73 / 5.12 ≈ 14.3, while a longest part of 7 letters
  // would allow 16.3 and is limited to 14.5.
  return Math.min(14.5, (width - 12) / (0.64 * longest));
}

/**
 * Circle and check mark scale together with `size`. `place` comes last in the style list, so it
 * can position the badge absolutely, as on a chosen card. Without it, the badge takes its normal
 * place in a row.
 */
const CheckBadge = ({ size, place }: { size: number; place?: object }) => (
  <View
    style={[
      cizTableStyles.centred,
      { width: size, height: size, borderRadius: size / 2, backgroundColor: CIZ_TABLE_COLORS.green },
      place,
    ]}
  >
    <CizIcon name="check" size={0.62 * size} color={CIZ_TABLE_COLORS.white} strokeWidth={3.4} />
  </View>
);

/** Tells the others who is picking a word. `upcoming` contains the names of the next drawers. */
export const ChoosingWait = ({ name, upcoming }: { name: string; upcoming: readonly string[] }) => (
  <View style={[cizTableStyles.centred, cizTableStyles.through, styles.wash]}>
    <View style={[cizTableStyles.card, styles.wait]}>
      <View style={[cizTableStyles.row, styles.waitHead]}>
        <CizIcon name="users" size={14} color={CIZ_TABLE_COLORS.teal} />
        <TableText size={10.5} style={[styles.teal, styles.spaced]}>
          SIRADAKİ ÇİZİM
        </TableText>
      </View>
      <View style={[cizTableStyles.row, styles.waitLine]}>
        <LineText
          size={15}
          adjustsFontSizeToFit
          minimumFontScale={0.75}
          style={[cizTableStyles.heavy, styles.navy, styles.shrinks]}
        >
          {`${shortName(name)} kelime seçiyor`}
        </LineText>
        <Dots />
      </View>
      {upcoming.length > 0 ? (
        <LineText size={11.5} adjustsFontSizeToFit minimumFontScale={0.75} style={styles.grey}>
          {`Sonra: ${upcoming.join(', ')}`}
        </LineText>
      ) : null}
    </View>
  </View>
);

/**
 * Created once when the module loads, so all instances of `Dots` share the same three animations.
 * The different delays make the dots rise one after another instead of together. Each rises by 4
 * and gains full opacity at the top.
 */
const HOPS = [0, 300, 600].map((delay) =>
  backAndForthAnimation(
    { opacity: 0.5, transform: [{ translateY: 0 }] },
    { opacity: 1, transform: [{ translateY: -4 }] },
    450,
    delay,
  ),
);

/**
 * The index is good enough as a key here, because the list is constant and never reordered.
 */
function Dots() {
  // With reduced decoration, the dots stay in place at half opacity, the same opacity at which the
  // hops begin.
  const reduced = useDecorReduced();
  return (
    <View style={[cizTableStyles.row, styles.dots]}>
      {HOPS.map((hop, i) => (
        <Animated.View key={i} style={[styles.dot, reduced ? styles.stillDot : hop]} />
      ))}
    </View>
  );
}

/**
 * The name and the picture arrive as plain values, which `memo` can compare. The pill therefore
 * isn't redrawn when the parent renders with the same values.
 */
interface DrawerPillProps {
  name: string;
  avatarUrl?: string | null;
  gender?: string | null;
  mine: boolean;
  /** On a small canvas, the player's own avatar is left out: the text needs the whole width. */
  small: boolean;
}

/**
 * Shows who is drawing. The same text serves as the accessibility label, so the picture and the
 * pencil need no description of their own.
 */
export const DrawerPill = memo(function DrawerPill({ name, avatarUrl, gender, mine, small }: DrawerPillProps) {
  const text = mine ? 'Sen çiziyorsun' : `${shortName(name)} çiziyor`;
  // Only the viewer's own picture can be left out. Another player's picture stays even on a small
  // canvas, since it helps to recognise who draws. Without the picture, the left padding rises
  // from 4 to 10 to match the right side.
  const faceless = mine && small;
  return (
    <View
      accessible
      accessibilityLabel={text}
      style={[cizTableStyles.row, cizTableStyles.through, styles.pill, styles.drawer, faceless && { paddingLeft: 10 }]}
    >
      {faceless ? null : (
        <View>
          <Avatar uri={avatarUrl} gender={gender} size={22} />
          <View style={[cizTableStyles.centred, styles.pencil]}>
            <CizIcon name="pencil" size={8} color={CIZ_TABLE_COLORS.white} strokeWidth={3} />
          </View>
        </View>
      )}
      <LineText size={11.5} adjustsFontSizeToFit minimumFontScale={0.8} style={[styles.navy, styles.shrinks]}>
        {text}
      </LineText>
    </View>
  );
});

/**
 * Shows how many players have found the word. With `count` 3 and `total` 5, the pill says "3/5
 * bildi", but the label spells it out as "5 kişiden 3 kişi bildi", because a fraction is hard to
 * follow when read aloud.
 */
export const GuessedPill = memo(function GuessedPill({ count, total }: { count: number; total: number }) {
  return (
    <View
      accessible
      accessibilityLabel={`${total} kişiden ${count} kişi bildi`}
      style={[cizTableStyles.row, cizTableStyles.through, styles.pill, styles.guessed]}
    >
      <CheckBadge size={16} />
      <TableText size={11.5} style={[styles.navy, cizTableStyles.digits]}>
        {count}/{total} bildi
      </TableText>
    </View>
  );
});

/**
 * Reminds the drawer that letters and digits aren't allowed. It has no props, so `memo` keeps it
 * from being redrawn together with its parent.
 */
export const NoLettersChip = memo(function NoLettersChip() {
  return (
    <View style={[cizTableStyles.row, cizTableStyles.through, styles.noLetters]}>
      <CizIcon name="noSign" size={12} color={CIZ_TABLE_COLORS.red} strokeWidth={2.6} />
      <TableText size={10} style={styles.grey}>
        Harf, rakam yok
      </TableText>
    </View>
  );
});

/**
 * Tells the player that they have found the word. `high` moves the banner up, to leave space for the reveal card below.
 */
export function GuessedBanner({ points, high }: { points: number; high: boolean }) {
  const reduced = useDecorReduced();
  // With 0 points, both the spoken text and the banner leave the number out, so the player never
  // sees or hears "+0".
  useReadOut(points > 0 ? `Bildin! ${points} puan` : 'Bildin!');
  return (
    <View style={[cizTableStyles.through, styles.bannerPlace, high && { top: 10 }]}>
      <Animated.View entering={reduced ? undefined : ZoomIn.duration(240)} style={[cizTableStyles.row, styles.banner]}>
        <CheckBadge size={20} />
        <TableText size={15} style={cizTableStyles.heavy}>
          Bildin!
        </TableText>
        {points > 0 ? (
          <AppGradient colors={GOLD_GRADIENT} style={styles.points}>
            <TableText size={13} style={[cizTableStyles.heavy, cizTableStyles.digits, styles.navy]}>
              +{points}
            </TableText>
          </AppGradient>
        ) : null}
      </Animated.View>
    </View>
  );
}

/**
 * The length of this list also limits how many finders `RevealCard` lists. Another colour here
 * means another row on the card, which then covers more of the drawing.
 */
const DISC_COLORS = [...MEDAL_COLORS, '#99F6E4'];

/** Smallest canvas that shows two players side by side; on a smaller one, many first names would be cut off. */
const MIN_SIZE_FOR_TWO = 270;
/**
 * Used both to work out which form of a name fits and to draw it in `GainRow`. If the two sizes
 * differed, a name chosen as fitting could still be cut off.
 */
const GAINER_SIZE = 12.5;
/** How far a name may shrink, as a fraction of `GAINER_SIZE` */
const MIN_NAME_SCALE = 0.75;

/**
 * `view` supplies the word, the seats of the finders and the gains, while names come from
 * `nameOf`, which is called with a seat and not with a position in the list.
 */
interface RevealCardProps {
  view: CizView;
  nameOf: (seat: number) => string;
  /** Side length of the canvas */
  size: number;
}

/** Shows the word, and the points of the drawer and of the first four players who found it. */
export const RevealCard = memo(function RevealCard({ view, nameOf, size }: RevealCardProps) {
  const reduced = useDecorReduced();
  // `word` may be empty, and the joined `mask` then stands in for it, both on the card and in the
  // spoken text. `guessed` holds seats, which are indexes into `players`, and so does `drawer`.
  // The drawer's row appears only if somebody found the word and that seat has a player.
  const { word, mask, players, drawer, guessed } = view;
  // The number of rows also affects the layout. At size 300, several finders stand in two columns,
  // each with 300 / 2 − 92 = 58 for the name. A single finder gets a whole row with 300 − 108 =
  // 192, and so does each finder on a canvas below 270.
  const rows = guessed.slice(0, DISC_COLORS.length);
  // Finders beyond the listed ones are only counted. With six finders and four rows, the card adds
  // "+2 kişi daha bildi".
  const more = guessed.length - rows.length;
  // Counts a seat without a player as 0 points, so that a finder who is missing from `players`
  // doesn't break the card.
  const gainOf = (seat: number) => players[seat]?.gain ?? 0;
  // Two columns cover less of the drawing.
  const inTwoColumns = rows.length > 1 && size >= MIN_SIZE_FOR_TWO;
  /** Width that the card's edges, the medal and the points leave for a name */
  const nameW = inTwoColumns ? size / 2 - 92 : size - 108;
  // Joins the listed finders into text such as "Ali +80, Ece +60". Without finders, the joined
  // text is empty, which is falsy, so "Kimse bilemedi" takes over. The drawer's points and the
  // count of further finders appear only on the card.
  const gainsText = rows.map((seat) => `${nameOf(seat)} +${gainOf(seat)}`).join(', ') || 'Kimse bilemedi';
  useReadOut(`Kelime: ${word || mask.join('')}. ${gainsText}`);
  return (
    <Animated.View
      entering={reduced ? undefined : FadeIn.duration(220)}
      style={[cizTableStyles.card, cizTableStyles.through, styles.reveal]}
    >
      <View style={[cizTableStyles.row, styles.revealHead]}>
        <TableText size={9.5} style={[styles.teal, styles.spaced]}>
          KELİME
        </TableText>
        <TableText
          size={22}
          adjustsFontSizeToFit
          minimumFontScale={0.6}
          style={[cizTableStyles.heavy, styles.revealWord]}
        >
          {upperTr(word || mask.join(''))}
        </TableText>
      </View>
      {rows.length === 0 ? (
        <TableText size={13} style={styles.grey}>
          Kimse bilemedi
        </TableText>
      ) : null}
      <View style={[cizTableStyles.row, styles.gains]}>
        {rows.map((seat, index) => (
          <GainRow
            key={seat}
            color={DISC_COLORS[index]}
            name={nameThatFits(nameOf(seat), nameW, GAINER_SIZE, MIN_NAME_SCALE)}
            gain={gainOf(seat)}
            alone={!inTwoColumns}
          >
            <TableText size={10.5} style={[cizTableStyles.heavy, styles.navy]}>
              {index + 1}
            </TableText>
          </GainRow>
        ))}
        {more > 0 ? (
          <TableText size={11} style={styles.grey}>
            +{more} kişi daha bildi
          </TableText>
        ) : null}
        {rows.length > 0 && players[drawer] ? (
          <GainRow
            color={CIZ_TABLE_COLORS.teal}
            name={`${shortName(nameOf(drawer))} (çizen)`}
            gain={gainOf(drawer)}
            alone
          >
            <CizIcon name="pencil" size={10} color={CIZ_TABLE_COLORS.white} strokeWidth={2.6} />
          </GainRow>
        ) : null}
      </View>
    </Animated.View>
  );
});

/**
 * `gain` is drawn with a plus sign in front, whether the row belongs to a finder or to the drawer.
 */
interface GainRowProps {
  color: string;
  name: string;
  gain: number;
  /** The player takes a whole row. */
  alone: boolean;
  /**
   * Content of the coloured disc: the position for a finder, a pencil for the drawer.
   */
  children: ReactNode;
}

/**
 * Rows have a basis of 45%, so two fit next to each other and a third wraps. They also grow, so a
 * last row without a neighbour fills the line. `ownLine` has to follow `gainRow` in the style
 * list, because its basis of 100% replaces the 45%. The name takes the space that the disc and the
 * points leave, and shrinks before it is cut off.
 */
const GainRow = ({ color, name, gain, alone, children }: GainRowProps) => (
  <View style={[cizTableStyles.row, styles.gainRow, alone && styles.ownLine]}>
    <View style={[cizTableStyles.centred, styles.medal, { backgroundColor: color }]}>{children}</View>
    <LineText
      size={GAINER_SIZE}
      adjustsFontSizeToFit
      minimumFontScale={MIN_NAME_SCALE}
      style={[styles.navy, styles.grows]}
    >
      {name}
    </LineText>
    <TableText size={GAINER_SIZE} style={[cizTableStyles.heavy, cizTableStyles.digits, styles.gain]}>
      +{gain}
    </TableText>
  </View>
);

/**
 * `wash` covers the whole canvas and doesn't let touches through by itself. `ChoosingWait` adds
 * `cizTableStyles.through` for that, while `ChooseCards` leaves it out because its cards must
 * react to taps. `pill` holds what the two pills share, and `drawer` and `guessed` add only the
 * paddings and the width limit. The reveal is anchored to the bottom and grows upwards with its
 * rows, which is why the banner can move from 48 to 10 at the top.
 */
const styles = StyleSheet.create({
  wash: { ...StyleSheet.absoluteFill, gap: 10, backgroundColor: 'rgba(240,253,250,0.94)' },
  secret: {
    position: 'absolute',
    top: 8,
    right: 8,
    height: 22,
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 11,
    backgroundColor: CIZ_TABLE_COLORS.pale,
  },
  teal: { color: CIZ_TABLE_COLORS.deep },
  navy: { color: CIZ_TABLE_COLORS.navy },
  grey: { color: CIZ_TABLE_COLORS.grey },
  spaced: { letterSpacing: 0.8 },
  shrinks: { flexShrink: 1 },
  grows: { flex: 1 },
  cards: { flexDirection: 'row', gap: 10 },
  card: {
    overflow: 'hidden',
    borderRadius: 14,
    borderWidth: 2,
    borderColor: CIZ_TABLE_COLORS.white,
    backgroundColor: CIZ_TABLE_COLORS.white,
    boxShadow: '0 4px 12px rgba(15,118,110,0.2)',
  },
  chosen: { borderColor: CIZ_TABLE_COLORS.teal, transform: [{ scale: 1.05 }] },
  other: { opacity: 0.45 },
  cardBody: { flex: 1, paddingHorizontal: 4 },
  cardWord: { maxWidth: '100%', textAlign: 'center', color: CIZ_TABLE_COLORS.navy },
  cardCheck: { position: 'absolute', right: 5, bottom: 5 },
  wait: { width: '78%', maxWidth: 280, alignItems: 'center', gap: 6, padding: 14 },
  waitHead: { gap: 6 },
  waitLine: { maxWidth: '100%', gap: 6 },
  dots: { gap: 4 },
  dot: { width: 5, height: 5, borderRadius: 2.5, backgroundColor: CIZ_TABLE_COLORS.teal },
  stillDot: { opacity: 0.5 },
  pill: {
    height: 30,
    gap: 6,
    borderRadius: 15,
    borderWidth: 1,
    borderColor: CIZ_TABLE_COLORS.line,
    backgroundColor: 'rgba(255,255,255,0.92)',
  },
  drawer: { flexShrink: 1, maxWidth: '62%', paddingLeft: 4, paddingRight: 10 },
  guessed: { paddingLeft: 7, paddingRight: 10 },
  pencil: {
    position: 'absolute',
    right: -3,
    bottom: -2,
    width: 13,
    height: 13,
    borderRadius: 6.5,
    backgroundColor: CIZ_TABLE_COLORS.teal,
  },
  noLetters: {
    position: 'absolute',
    right: 8,
    bottom: 8,
    height: 22,
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 11,
    backgroundColor: 'rgba(243,245,249,0.92)',
  },
  bannerPlace: { position: 'absolute', top: 48, left: 0, right: 0, alignItems: 'center' },
  banner: {
    height: 36,
    gap: 8,
    paddingHorizontal: 12,
    borderRadius: 18,
    backgroundColor: CIZ_TABLE_COLORS.deep,
    boxShadow: '0 6px 16px rgba(15,118,110,0.35)',
  },
  points: { paddingHorizontal: 8, paddingVertical: 2, borderRadius: 9 },
  reveal: {
    position: 'absolute',
    left: 10,
    right: 10,
    bottom: 10,
    alignItems: 'center',
    gap: 3,
    paddingHorizontal: 12,
    paddingVertical: 6,
    backgroundColor: 'rgba(255,255,255,0.96)',
  },
  revealHead: { maxWidth: '100%', gap: 8 },
  revealWord: { flexShrink: 1, lineHeight: 30, color: CIZ_TABLE_COLORS.navy, letterSpacing: 1 },
  gains: { alignSelf: 'stretch', flexWrap: 'wrap', columnGap: 14, rowGap: 3 },
  gainRow: { flexBasis: '45%', flexGrow: 1, height: 21, gap: 6 },
  ownLine: { flexBasis: '100%' },
  medal: { width: 18, height: 18, borderRadius: 9 },
  gain: { color: CIZ_TABLE_COLORS.green },
});
