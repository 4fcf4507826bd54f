/*
 * Shows a full-page offer of chip packages with a countdown, and reports which one the player
 * picks. The packages come from the store catalog, or from a built-in list if the catalog has no
 * offers, and are rated against the regular packages. The one with the highest saving gets the
 * large card and the others get small ones. A tap turns the package into a purchase item and
 * passes it to `onPick`; the buying itself happens outside the page. The same heading and cards
 * are placed in one column or two, depending on the window.
 */
import { ScrollView, StatusBar, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useAppContent } from '../core/content';
import type { ChipPackage } from '../core/store/records';
import { groupDigits, upperTr } from '../core/turkish';
import { AppGradient } from '../ui/AppGradient';
import { ScalePress } from '../ui/Buttons';
import { ShopArt } from '../ui/Coin';
import { column, hasTwoColumns, isShortWindow } from '../ui/column';
import { FitText } from '../ui/FitText';
import { formatSpokenTimeLeft } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { LineIcon } from '../ui/LineIcon';
import { useBottomInset } from '../ui/pillInset';
import { useOverflowScrollProps } from '../ui/useOverflowScrollProps';
import { chipDeals, countdownParts, type Deal, spokenBuyLabel } from './deals';
import { useFirstOffer } from './firstOffer';
import type { PurchaseItem } from './purchaseFlow';
import { DEAL_PACKAGES, useStoreCatalog } from './storeCatalog';

interface FirstOfferPageProps {
  /** The regular packages, to compare the offers with. */
  packages: readonly ChipPackage[];
  /**
   * Receives the item with the tag and the picture kind that its card showed.
   */
  onPick: (item: PurchaseItem) => void;
  /**
   * Called by the cross at the top and by the link at the bottom. Picking an offer doesn't call
   * it.
   */
  onClose: () => void;
}

/**
 * A package with its saving. If `deal` is null, the card leaves out the percentage and the ranking
 * counts it as 0.
 */
interface Offer {
  pkg: ChipPackage;
  deal: Deal | null;
}

/** Returns the offers with what they save, the best one first. */
function rankOffers(offers: readonly ChipPackage[], packages: readonly ChipPackage[]): [Offer, ...Offer[]] {
  // The offers must come first in the joined list, because the next step reads each offer's deal
  // by its own index. With 3 offers and 6 packages, `deals[0]` to `deals[2]` belong to the offers,
  // and the remaining entries are ignored.
  const { deals } = chipDeals([...offers, ...packages]);
  const rated = offers.map((pkg, index) => ({ pkg, deal: deals[index] }));
  // The strict comparison keeps the earlier offer on a tie: of 20, 35 and 35 percent, the second
  // wins. There is no initial value, so `reduce` throws on an empty list; the caller switches to
  // the built-in packages when the catalog is empty.
  const best = rated.reduce((one, other) => ((other.deal?.pct ?? 0) > (one.deal?.pct ?? 0) ? other : one));
  // Only the best offer moves. The others keep their order and aren't sorted by saving: 10, 40, 25
  // becomes 40, 10, 25. Comparing by object works because `best` is one of the objects in `rated`.
  return [best, ...rated.filter((offer) => offer !== best)];
}

/** If the page has less usable height than this, its gaps and the picture of the best offer are smaller. */
const SHORT_WINDOW_HEIGHT = 640;

/** The offer for players who have never bought anything, with the time left for it. */
export function FirstOfferPage({ packages, onPick, onClose }: FirstOfferPageProps) {
  const { top, left, right } = useAppSafeArea();
  const end = useBottomInset();
  const window = useWindowDimensions();
  const { height } = window;
  const texts = useAppContent(({ marketing }) => marketing.offer);
  const catalogOffers = useStoreCatalog(({ offers }) => offers);
  // The fallback keeps the page filled while the catalog holds no offers. The regular packages
  // take part in the comparison only and never become cards here.
  const [best, ...others] = rankOffers(catalogOffers.length > 0 ? catalogOffers : DEAL_PACKAGES, packages);
  const scroll = useOverflowScrollProps();

  // The height left between the insets, which decides how compact the page is. A window 700 high
  // with insets of 47 and 34 leaves 619, which is below 640, so the picture shrinks to 74 and the
  // gaps to 7.
  const usableHeight = height - top - end;
  const artSize = usableHeight < SHORT_WINDOW_HEIGHT ? 74 : 96;
  // This is `false` on a taller page, which a style array ignores, so the normal gap of `middle`
  // stays.
  const tight = usableHeight < SHORT_WINDOW_HEIGHT && styles.tight;
  // The insets are padding inside the scrolled content and not around it, so the gradient still
  // reaches the window's edges and the content can scroll beneath the bars.
  const padding = { paddingTop: top + 8, paddingBottom: end + 4, paddingLeft: left + 16, paddingRight: right + 16 };

  // Built once for both layouts. The first `{pct}` in the subtitle becomes the best offer's
  // saving, or 0 if it has none; a text without that placeholder is shown unchanged.
  const heading = (
    <View>
      <Text accessibilityRole="header" style={styles.title}>
        {texts.title}
      </Text>
      <Text style={styles.subtitle}>{texts.subtitle.replace('{pct}', String(best.deal?.pct ?? 0))}</Text>
    </View>
  );
  // A fragment, so the best card and the row of others become direct children of whichever
  // container holds them. That container's `gap` then applies between the two.
  const cards = (
    <>
      <BestOffer {...best} artSize={artSize} onPick={onPick} />
      <View style={styles.others}>
        {others.map((offer) => (
          <SmallOffer key={offer.pkg.id} {...offer} onPick={onPick} />
        ))}
      </View>
    </>
  );
  // In one column, the content grows to at least the height of the scroll view, so `space-between`
  // holds the head at the top and the foot at the bottom. If everything needs more height than
  // that, the page scrolls.
  return (
    <AppGradient colors={['#4A1410', '#2A0B14', '#170A1C']} style={styles.page}>
      <StatusBar barStyle="light-content" />
      <ScrollView {...scroll} contentContainerStyle={[styles.content, padding]}>
        {hasTwoColumns(window) && isShortWindow(window) ? (
          // A phone in landscape has no space for everything in one column.
          <View style={styles.beside}>
            <View style={styles.words}>
              <Head onClose={onClose} />
              {heading}
              <ClockCard />
              <Foot note={texts.note} onClose={onClose} />
            </View>
            <View style={[styles.cards, styles.tight]}>{cards}</View>
          </View>
        ) : (
          <>
            <Head onClose={onClose} />
            <View style={[styles.middle, tight]}>
              {heading}
              <ClockCard />
              {cards}
            </View>
            <Foot note={texts.note} onClose={onClose} />
          </>
        )}
      </ScrollView>
    </AppGradient>
  );
}

/**
 * `hitSlop` adds 8 on each side of the 40-wide cross, which makes a touch area of 56 without a
 * bigger circle.
 */
const Head = ({ onClose }: { onClose: () => void }) => (
  <View style={styles.head}>
    <Text style={styles.limited}>SINIRLI SÜRE</Text>
    <ScalePress accessibilityLabel="Teklifi kapat" hitSlop={8} onPress={onClose} style={styles.close}>
      <LineIcon size={18} strokeWidth={2.4} d="M6 6 L18 18 M18 6 L6 18" />
    </ScalePress>
  </View>
);

/**
 * Gives a second way out in words, with the same effect as the cross.
 */
const Foot = ({ note, onClose }: { note: string; onClose: () => void }) => (
  <View style={styles.foot}>
    <Text style={styles.note}>{note}</Text>
    <ScalePress accessibilityLabel="Şimdilik geç" onPress={onClose} style={styles.skip}>
      <Text style={styles.skipText}>Şimdilik geç</Text>
    </ScalePress>
  </View>
);

/** A component of its own, so that only the clock re-renders each second. */
function ClockCard() {
  const { remaining } = useFirstOffer({ tick: true });
  const [hours, minutes, seconds] = countdownParts(remaining);
  // `accessible` joins the boxes into one element, so a screen reader speaks the remaining time as
  // one sentence and not as separate numbers and units.
  return (
    <View accessible accessibilityLabel={`Teklifin bitmesine ${formatSpokenTimeLeft(remaining)}`} style={styles.clock}>
      <Text style={styles.clockText}>{'Teklifin bitmesine\nkalan süre'}</Text>
      <View style={styles.boxes}>
        <ClockBox part={hours} unit="SA" />
        <Text style={styles.colon}>:</Text>
        <ClockBox part={minutes} unit="DK" />
        <Text style={styles.colon}>:</Text>
        <ClockBox part={seconds} unit="SN" />
      </View>
    </View>
  );
}

/**
 * The minimum width and the equal-width digits keep the box from changing size as the numbers
 * change.
 */
const ClockBox = ({ part, unit }: { part: string; unit: string }) => (
  <View style={styles.box}>
    <Text style={styles.boxPart}>{part}</Text>
    <Text style={styles.boxUnit}>{unit}</Text>
  </View>
);

/**
 * Has the fields of `Offer` at the top level, so that a ranked offer can be spread straight into a
 * card.
 */
type OfferCardProps = Offer & Pick<FirstOfferPageProps, 'onPick'>;

/**
 * Converts a package into what `onPick` expects. The card passes the label and the picture so that
 * the purchase item matches what was tapped. The price is the display text of the package, not a
 * number to calculate with.
 */
const itemOf = ({ id, amount, priceLabel }: ChipPackage, label: string, art: PurchaseItem['art']): PurchaseItem => ({
  id,
  membership: false,
  title: `${groupDigits(amount)} çip`,
  label,
  price: priceLabel,
  art,
});

/**
 * The whole card is a single button, and the red price bar is only a view inside it. The spoken
 * label names the purchase in place of the separate texts. The picture kind appears twice, in the
 * drawing and in the item, and both should stay the same.
 */
const BestOffer = ({ pkg, deal, artSize, onPick }: OfferCardProps & { artSize: number }) => (
  <ScalePress
    activeScale={0.98}
    accessibilityLabel={spokenBuyLabel(pkg)}
    onPress={() => onPick(itemOf(pkg, 'EN AVANTAJLI', 'stackLarge'))}
  >
    <AppGradient colors={['#FFF6DC', '#FFDB8A']} style={styles.best}>
      <Text style={styles.bestTag}>EN AVANTAJLI</Text>
      <View style={styles.bestBody}>
        <ShopArt kind="stackLarge" size={artSize} />
        <View style={styles.grow}>
          {deal ? <Text style={styles.saving}>{`%${deal.pct} avantaj`}</Text> : null}
          <FitText style={styles.bestAmount}>{groupDigits(pkg.amount)}</FitText>
          <Text style={styles.unit}>ÇİP</Text>
        </View>
      </View>
      <View style={styles.bestPrice}>
        <FitText style={styles.bestPriceText}>{pkg.priceLabel}</FitText>
      </View>
    </AppGradient>
  </ScalePress>
);

/**
 * Works like the large card, but with a fixed picture size, so a short window changes only the
 * gaps around it.
 */
function SmallOffer({ pkg, deal, onPick }: OfferCardProps) {
  // A missing or empty badge gives the general tag. The result is used both on the card and as the
  // label of the purchase item.
  const tag = pkg.badge ? upperTr(pkg.badge) : 'FIRSAT';
  return (
    <ScalePress
      activeScale={0.97}
      accessibilityLabel={spokenBuyLabel(pkg)}
      onPress={() => onPick(itemOf(pkg, tag, 'stack'))}
      style={styles.small}
    >
      <View style={styles.smallHead}>
        <FitText style={styles.smallTag}>{tag}</FitText>
        {deal ? <Text style={styles.smallSaving}>{`%${deal.pct}`}</Text> : null}
      </View>
      <View style={styles.smallBody}>
        <ShopArt kind="stack" size={56} />
        <View style={styles.grow}>
          <FitText style={styles.smallAmount}>{groupDigits(pkg.amount)}</FitText>
          <Text style={styles.unit}>ÇİP</Text>
        </View>
      </View>
      <View style={styles.smallPrice}>
        <FitText style={styles.smallPriceText}>{pkg.priceLabel}</FitText>
      </View>
    </ScalePress>
  );
}

/**
 * Shared by the head and the middle part so that their edges line up. `maxWidth` comes after the
 * spread because it has to win over any value in `column`.
 */
const narrow = { ...column, maxWidth: 488 } as const;

/**
 * `tight` is listed after `middle` or `cards` where it is used, so its gap of 7 wins. In `others`,
 * a basis of 45% puts two small cards in a row, and `flexGrow` stretches them to fill it; with
 * three cards, the last one takes a full row.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  grow: { flex: 1 },
  content: { flexGrow: 1, width: '100%', maxWidth: 820, alignSelf: 'center', justifyContent: 'space-between', gap: 6 },
  middle: { ...narrow, gap: 13 },
  tight: { gap: 7 },
  beside: { flexGrow: 1, flexDirection: 'row', gap: 18 },
  words: { flex: 4, justifyContent: 'space-between', gap: 6 },
  cards: { flex: 5, justifyContent: 'center' },
  head: { ...narrow, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  limited: {
    overflow: 'hidden',
    paddingHorizontal: 11,
    paddingVertical: 6,
    borderRadius: 12,
    color: '#FFFFFF',
    backgroundColor: '#D8412F',
    fontSize: 12,
    fontWeight: '800',
    letterSpacing: 0.5,
  },
  close: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: 'rgba(255,255,255,0.14)',
  },
  title: { color: '#FFFFFF', fontSize: 27, fontWeight: '900' },
  subtitle: { marginTop: 3, color: '#FFD9B0', fontSize: 14.5, lineHeight: 20 },
  clock: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 10,
    paddingHorizontal: 13,
    paddingVertical: 7,
    borderRadius: 18,
    backgroundColor: 'rgba(255,255,255,0.09)',
  },
  clockText: { flexShrink: 1, color: '#FFD9B0', fontSize: 13, lineHeight: 18 },
  boxes: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  box: { minWidth: 44, alignItems: 'center', paddingVertical: 5, borderRadius: 11, backgroundColor: '#FFF1D6' },
  boxPart: { color: '#5B150C', fontSize: 19, lineHeight: 23, fontWeight: '900', fontVariant: ['tabular-nums'] },
  boxUnit: { color: '#94523C', fontSize: 9, lineHeight: 12, fontWeight: '800' },
  colon: { color: '#FFD9B0', fontSize: 18, fontWeight: '900' },
  best: { padding: 12, borderRadius: 24 },
  bestTag: {
    position: 'absolute',
    top: 0,
    right: 0,
    overflow: 'hidden',
    paddingHorizontal: 13,
    paddingVertical: 6,
    borderBottomLeftRadius: 16,
    color: '#FFFFFF',
    backgroundColor: '#D8412F',
    fontSize: 11,
    fontWeight: '800',
  },
  bestBody: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingTop: 8 },
  saving: {
    alignSelf: 'flex-start',
    overflow: 'hidden',
    marginBottom: 3,
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 8,
    color: '#0F6B43',
    backgroundColor: '#D8F5E5',
    fontSize: 12,
    fontWeight: '800',
  },
  bestAmount: { color: '#3A1208', fontSize: 31, fontWeight: '900', fontVariant: ['tabular-nums'] },
  unit: { color: '#8E5A34', fontSize: 12, fontWeight: '800' },
  bestPrice: {
    height: 46,
    justifyContent: 'center',
    marginTop: 6,
    paddingHorizontal: 14,
    borderRadius: 16,
    backgroundColor: '#D8412F',
  },
  bestPriceText: { color: '#FFFFFF', fontSize: 19, fontWeight: '900', textAlign: 'center' },
  others: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  small: { flexGrow: 1, flexBasis: '45%', padding: 10, borderRadius: 20, backgroundColor: '#FFF8EC' },
  smallHead: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 6 },
  smallTag: { flexShrink: 1, color: '#B93A2B', fontSize: 11, fontWeight: '800' },
  smallSaving: { color: '#0F6B43', fontSize: 12, fontWeight: '800' },
  smallBody: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  smallAmount: { color: '#3A1208', fontSize: 18, fontWeight: '900', fontVariant: ['tabular-nums'] },
  smallPrice: {
    height: 38,
    justifyContent: 'center',
    marginTop: 4,
    paddingHorizontal: 10,
    borderRadius: 13,
    backgroundColor: '#3A1208',
  },
  smallPriceText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800', textAlign: 'center' },
  foot: { alignItems: 'center' },
  note: { color: '#D9B8A5', fontSize: 12, textAlign: 'center' },
  skip: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 16 },
  skipText: { color: '#FFFFFF', fontSize: 14, fontWeight: '700', textDecorationLine: 'underline' },
});
