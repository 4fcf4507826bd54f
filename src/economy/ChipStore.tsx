/*
 * Renders the shop's list of chip packages, with a banner for the offer and a teaser for the
 * memberships when the parent passes their handlers. The deals are worked out for the whole list
 * at once and matched to the rows by index. Pressing a row doesn't buy anything here: the row
 * describes its package as a purchase item and hands that to `onPick`, and the parent takes it
 * from there. The one piece of state is the banner's place, which is fixed at the first render.
 */
import { memo, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useAppContent } from '../core/content';
import type { ChipPackage } from '../core/store/records';
import { groupDigits, upperTr } from '../core/turkish';
import { AppGradient } from '../ui/AppGradient';
import { ScalePress } from '../ui/Buttons';
import { ShopArt, type ShopArtKind } from '../ui/Coin';
import { FitText } from '../ui/FitText';
import { formatChips } from '../ui/format';
import { LineIcon } from '../ui/LineIcon';
import { colors, shadows } from '../ui/theme';
import { VIP_PLUM, VipCrown } from '../ui/Vip';
import { chipDeals, type Deal, isPopularBadge, spokenBuyLabel } from './deals';
import { OfferClock } from './OfferClock';
import type { PurchaseItem } from './purchaseFlow';

interface ChipStoreProps {
  /**
   * Shown in this order. The position also decides which picture a package gets.
   */
  packages: readonly ChipPackage[];
  /** Whether to show the first-purchase offer, which also needs `onOpenOffer`. */
  offerActive: boolean;
  /**
   * Changes only the title of the membership teaser. Members still see the teaser and can press
   * it.
   */
  isVip: boolean;
  onPick: (item: PurchaseItem) => void;
  onOpenOffer?: () => void;
  /**
   * Without this handler, the membership teaser is left out.
   */
  onOpenVip?: () => void;
}

/** The chip packages, with links to the offer and the memberships if they are available. */
export function ChipStore({ packages, offerActive, isVip, onPick, onOpenOffer, onOpenVip }: ChipStoreProps) {
  // `deals` runs parallel to `packages`, with null for a package without a deal. The result is
  // kept until the array itself is replaced, so a package changed in place would keep its old
  // deal.
  const { deals } = useMemo(() => chipDeals(packages), [packages]);
  // An offer that loads late goes to the end of the list. Above the packages, it would push another price under the
  // player's finger.
  const [isOfferFirst] = useState(offerActive);
  // Joins both conditions in one value, so the two places for the banner need to check only this.
  // If the offer ends while the shop is open, the banner disappears from either place.
  const openOffer = offerActive ? onOpenOffer : undefined;
  return (
    <View style={styles.list}>
      {openOffer && isOfferFirst ? <OfferBanner onPress={openOffer} /> : null}
      <View style={styles.head}>
        <Text accessibilityRole="header" style={styles.headTitle}>
          Çip paketleri
        </Text>
        <Text style={styles.headNote}>Anında bakiyene eklenir</Text>
      </View>
      {packages.map((pkg, index) => (
        <PackageRow
          key={pkg.id}
          pkg={pkg}
          index={index}
          deal={deals[index]}
          popular={isPopularBadge(pkg.badge)}
          onPick={onPick}
        />
      ))}
      {onOpenVip ? <VipTeaser isVip={isVip} onPress={onOpenVip} /> : null}
      {openOffer && !isOfferFirst ? <OfferBanner onPress={openOffer} /> : null}
    </View>
  );
}

/**
 * The text comes from the app content, while the clock gets nothing but a style from here and has
 * to know the remaining time itself.
 */
function OfferBanner({ onPress }: { onPress: () => void }) {
  const { banner } = useAppContent(({ marketing }) => marketing.offer);
  return (
    <ScalePress activeScale={0.97} accessibilityLabel="İlk alım teklifini aç" onPress={onPress}>
      <AppGradient colors={['#F0603F', '#F3943A']} end={{ x: 1, y: 0 }} style={styles.banner}>
        <LineIcon size={18} d="M12 21 A7.5 7.5 0 1 0 12 6 A7.5 7.5 0 0 0 12 21 M12 13.5 L15 10.5 M9.5 3 H14.5" />
        <FitText style={styles.bannerText}>{banner}</FitText>
        <View style={styles.clock}>
          <OfferClock style={styles.clockText} />
        </View>
      </AppGradient>
    </ScalePress>
  );
}

/**
 * The tagline is the same for members and others, as it comes from the app content and doesn't
 * depend on `isVip`.
 */
function VipTeaser({ isVip, onPress }: { isVip: boolean; onPress: () => void }) {
  const { tagline } = useAppContent(({ vipPerks }) => vipPerks);
  return (
    <ScalePress activeScale={0.97} accessibilityLabel="VIP üyelik sayfasını aç" onPress={onPress}>
      <AppGradient colors={VIP_PLUM} end={{ x: 1, y: 1 }} style={styles.vip}>
        <VipCrown size={26} />
        <View style={styles.grow}>
          <Text style={styles.vipTitle}>{isVip ? 'VIP üyeliğin aktif' : 'VIP ol, farkını göster'}</Text>
          <FitText style={styles.vipText}>{tagline}</FitText>
        </View>
        <Text style={styles.vipArrow}>›</Text>
      </AppGradient>
    </ScalePress>
  );
}

/**
 * Pictures by position in the list, not by amount or price, so reordering the packages also
 * changes their pictures. Each has its own size, and the largest, 64, still fits the 70-point box
 * in `styles.art`.
 */
const ART: [kind: ShopArtKind, size: number][] = [
  ['stack', 42],
  ['stackLarge', 52],
  ['chest', 58],
  ['bag', 58],
  ['safe', 62],
  ['vault', 64],
];

interface PackageRowProps extends Pick<ChipStoreProps, 'onPick'> {
  pkg: ChipPackage;
  index: number;
  deal: Deal | null;
  popular: boolean;
}

/**
 * With `memo`, a row renders again only when one of its props changes. That saves work only while
 * the parent passes the same `onPick` function and keeps the package and deal objects.
 */
const PackageRow = memo(function PackageRow({ pkg, index, deal, popular, onPick }: PackageRowProps) {
  // Starts over after the last picture: with six of them, the package at index 7 gets number 7 % 6
  // = 1, "stackLarge".
  const [art, artSize] = ART[index % ART.length];
  const { amount, bonus, priceLabel, badge } = pkg;
  // Builds the item at the moment of the press. For 1500000 chips the title is "1.500.000 çip".
  // Without a bonus, the spread of `false` adds nothing, so `extra` is absent rather than empty. A
  // popular package gets the fixed label in place of its own badge, and a package without a badge
  // has no label. `upperTr` keeps the dot on a capital "İ" in badges.
  const pick = () =>
    onPick({
      id: pkg.id,
      membership: false,
      title: `${groupDigits(amount)} çip`,
      ...(bonus > 0 && { extra: `+${formatChips(bonus)} bonus` }),
      label: popular ? 'POPÜLER' : badge && upperTr(badge),
      price: priceLabel,
      art,
    });
  // The whole row is one button, with one spoken label for everything in it. A deal of 20 percent
  // reads "%20 indirim" if its tag is "İNDİRİM" and "%20 avantaj" otherwise. The struck-out price
  // appears only for a deal that has an old price.
  return (
    <ScalePress
      activeScale={0.97}
      accessibilityLabel={spokenBuyLabel(pkg)}
      onPress={pick}
      style={[styles.row, popular && styles.popular]}
    >
      <View style={[styles.art, popular && styles.popularArt]}>
        <ShopArt kind={art} size={artSize} />
      </View>
      <View style={styles.grow}>
        {popular || deal ? (
          <View style={styles.tags}>
            {popular ? <Text style={[styles.tag, styles.popularTag]}>POPÜLER</Text> : null}
            {deal ? (
              <Text style={[styles.tag, styles.dealTag]}>
                {`%${deal.pct} ${deal.tag === 'İNDİRİM' ? 'indirim' : 'avantaj'}`}
              </Text>
            ) : null}
          </View>
        ) : null}
        <FitText style={styles.amount}>{groupDigits(amount)}</FitText>
        <FitText style={styles.unit}>
          ÇİP
          {bonus > 0 ? <Text style={styles.bonus}>{` · +${formatChips(bonus)} BONUS`}</Text> : null}
        </FitText>
      </View>
      <View style={styles.price}>
        {deal?.oldPrice ? <Text style={styles.oldPrice}>{deal.oldPrice}</Text> : null}
        <FitText style={styles.priceText}>{priceLabel}</FitText>
      </View>
    </ScalePress>
  );
});

/**
 * In a row, the picture has a fixed width and the price a minimum width, and `grow` gives the rest
 * to the amount between them.
 */
const styles = StyleSheet.create({
  list: { gap: 10 },
  grow: { flex: 1 },
  banner: { height: 48, flexDirection: 'row', alignItems: 'center', gap: 9, paddingHorizontal: 12, borderRadius: 15 },
  bannerText: { flex: 1, color: '#FFFFFF', fontSize: 14, fontWeight: '800' },
  clock: { paddingHorizontal: 9, paddingVertical: 5, borderRadius: 10, backgroundColor: 'rgba(58,12,4,0.62)' },
  clockText: { color: '#FFFFFF', fontSize: 13, fontWeight: '800', fontVariant: ['tabular-nums'] },
  head: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', marginTop: 2 },
  headTitle: { color: colors.text, fontSize: 16, fontWeight: '800' },
  headNote: { color: colors.textMuted, fontSize: 12 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 9,
    padding: 8,
    borderWidth: 1.5,
    borderColor: colors.border,
    borderRadius: 20,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  popular: { borderColor: '#EE7A4C' },
  art: {
    width: 70,
    height: 70,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: '#F1F4FA',
  },
  popularArt: { backgroundColor: '#FFEEDF' },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 4, marginBottom: 3 },
  tag: {
    overflow: 'hidden',
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 7,
    fontSize: 10,
    fontWeight: '800',
  },
  popularTag: { color: '#FFFFFF', backgroundColor: '#D8412F' },
  dealTag: { color: '#0F6B43', backgroundColor: '#D8F5E5' },
  amount: { color: colors.text, fontSize: 20, fontWeight: '900', fontVariant: ['tabular-nums'] },
  unit: { color: colors.textMuted, fontSize: 11.5, fontWeight: '800' },
  bonus: { color: '#178054' },
  price: {
    minWidth: 84,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 14,
    backgroundColor: colors.primaryDark,
  },
  oldPrice: { color: '#B4BFD3', fontSize: 11, textDecorationLine: 'line-through' },
  priceText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
  vip: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 13, borderRadius: 18 },
  vipTitle: { color: '#FFE9A8', fontSize: 15, fontWeight: '800' },
  vipText: { marginTop: 2, color: '#CFC6E6', fontSize: 12 },
  vipArrow: { color: '#FFE9A8', fontSize: 24, lineHeight: 26 },
});
