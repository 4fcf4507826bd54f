/*
 * Draws three cards for the profile page: one for guests, one for the VIP membership and one for
 * the chip shop. None of them navigates; the parent passes a press handler to each. The guest card
 * is fixed text, and the VIP card gets its state and saving as props. The chip card works out its
 * best discount itself, from the packages, the store offers and the state of the first offer.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppContent } from '../../core/content';
import { useAppStore } from '../../core/store';
import { chipDeals } from '../../economy/deals';
import { useFirstOffer } from '../../economy/firstOffer';
import { OfferClock } from '../../economy/OfferClock';
import { useStoreCatalog } from '../../economy/storeCatalog';
import { AppGradient } from '../../ui/AppGradient';
import { ScalePress } from '../../ui/Buttons';
import { Text } from '../../ui/boxedText';
import { COIN_IMAGE } from '../../ui/Coin';
import { FitText } from '../../ui/FitText';
import { LineIcon } from '../../ui/LineIcon';
import { Picture } from '../../ui/Picture';
import { colors, shadows, spacing } from '../../ui/theme';
import { PIcon } from './profileArt';

/**
 * Start and end of a gradient as fractions of its box, here from the top left to the bottom right
 * corner. Both gradients in these cards share it.
 */
const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };
const ARROW = 'M5 12 H19 M13 6 L19 12 L13 18';

/** Asks a guest to link the account, which would otherwise be lost with the phone. */
export const GuestUpgradeCard = ({ onPress }: { onPress: () => void }) => (
  <View style={[styles.card, styles.guest]}>
    <View style={styles.flexible}>
      <Text style={styles.kicker}>MİSAFİR HESABI</Text>
      <Text style={styles.title}>Hesabını kaydet</Text>
      <Text style={styles.text}>
        Bu hesap yeni telefonuna taşınmaz. Google ya da Facebook ile giriş yap: çip ve seviyen korunur, satın alma ve
        hediye açılır.
      </Text>
    </View>
    <ScalePress accessibilityLabel="Hesabını kaydet" onPress={onPress} style={styles.signIn}>
      <Text style={styles.signInText}>Giriş yap</Text>
    </ScalePress>
  </View>
);

interface VipUpsellCardProps {
  vip: boolean;
  /** The highest saving among the plans, in percent. */
  savePct: number;
  onPress: () => void;
}

/**
 * Members and others get the same layout with different texts. The red badge appears only for a
 * non-member with a saving above 0: 40 gives `%40 tasarruf`, with the sign in front as Turkish
 * writes it. The box around the badge stays even when empty, because its `flex: 1` pushes the
 * button to the right edge.
 */
export function VipUpsellCard({ vip, savePct, onPress }: VipUpsellCardProps) {
  const tagline = useAppContent((content) => content.vipPerks.tagline);
  return (
    <AppGradient {...DIAGONAL} colors={['#FCEBB0', '#F6D274', '#EDB948']} style={[styles.card, styles.column]}>
      <View style={styles.line}>
        <View style={styles.crown}>
          <LineIcon size={20} color="#F6D274" d="M4 8 L8.5 12 L12 5.5 L15.5 12 L20 8 L18.3 17 H5.7 Z M6 20 H18" />
        </View>
        <View style={styles.flexible}>
          <FitText minimumFontScale={0.8} style={[styles.title, styles.onGold]}>
            {vip ? 'Altın VIP üyeliğin aktif' : "Altın VIP'e geç"}
          </FitText>
          <FitText minimumFontScale={0.75} style={[styles.text, styles.softOnGold]}>
            {tagline}
          </FitText>
        </View>
      </View>
      <View style={styles.line}>
        <View style={[styles.flexible, styles.start]}>
          {!vip && savePct > 0 ? <Text style={styles.red}>{`%${savePct} tasarruf`}</Text> : null}
        </View>
        <ScalePress
          accessibilityLabel={vip ? 'VIP üyeliğimi yönet' : "VIP'i incele"}
          onPress={onPress}
          style={styles.vipButton}
        >
          <Text style={styles.vipButtonText}>{vip ? 'Üyeliğimi yönet' : "VIP'i incele"}</Text>
          <LineIcon size={14} color="#FCEBB0" d={ARROW} />
        </ScalePress>
      </View>
    </AppGradient>
  );
}

export function ChipStoreCard({ onPress }: { onPress: () => void }) {
  const packages = useAppStore((state) => state.packages);
  const offers = useStoreCatalog((state) => state.offers);
  // While the first offer is active, it changes the discount, the first words of the text and the
  // clock.
  const { active } = useFirstOffer();
  const best = useMemo(() => {
    // The store offers count only while the first offer is active; otherwise the advertised
    // maximum could come from an offer outside the normal packages.
    const { deals } = chipDeals(active ? [...offers, ...packages] : packages);
    // A package without a deal counts as 0. The leading 0 covers an empty list, for which
    // `Math.max()` would give `-Infinity`. Discounts of 10, none and 35 give 35.
    return Math.max(0, ...deals.map((deal) => deal?.pct ?? 0));
  }, [active, offers, packages]);
  // With `best` at 35 the text reads `Fırsat paketleri · en çok %35 avantaj`; with 0 the separator
  // goes too, leaving `Fırsat paketleri`.
  const advantage = best > 0 ? ` · en çok %${best} avantaj` : '';
  return (
    <ScalePress
      activeScale={0.98}
      accessibilityLabel="Çip mağazasını aç"
      onPress={onPress}
      style={[styles.card, styles.white]}
    >
      <AppGradient {...DIAGONAL} colors={['#FF9A3D', '#F0612E']} style={styles.coin}>
        <Picture whole source={COIN_IMAGE} style={{ width: 28, height: 28 }} />
      </AppGradient>
      <View style={styles.flexible}>
        <Text style={styles.title}>Çip Mağazası</Text>
        <Text numberOfLines={2} style={styles.text}>
          {`${active ? 'İlk alıma özel' : 'Fırsat paketleri'}${advantage}`}
        </Text>
      </View>
      {active ? <OfferClock style={[styles.red, styles.clock]} /> : null}
      <PIcon name="chevron" color={colors.textLight} />
    </ScalePress>
  );
}

/**
 * Later styles override earlier ones in the arrays above, so `column` must follow `card` to turn
 * its row into a column. `red` needs `overflow: 'hidden'` for its background to follow the rounded
 * corners on iOS, and `tabular-nums` gives the clock digits equal widths, so it doesn't shift as
 * it counts.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  start: { alignItems: 'flex-start' },
  card: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, padding: spacing.lg, borderRadius: 22 },
  column: { flexDirection: 'column', alignItems: 'stretch', gap: 14 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  white: { backgroundColor: colors.surface, ...shadows.soft },
  guest: { borderWidth: 1, borderColor: '#CFE0FA', backgroundColor: '#EAF2FF' },
  kicker: { color: '#3B6DB5', fontSize: 10, lineHeight: 14, fontWeight: '800', letterSpacing: 0.8 },
  title: { color: colors.text, fontSize: 15.5, lineHeight: 21, fontWeight: '800' },
  text: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17 },
  signIn: {
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 14,
    backgroundColor: colors.primary,
  },
  signInText: { color: '#FFFFFF', fontSize: 13, fontWeight: '800' },
  crown: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    backgroundColor: '#3A2808',
  },
  onGold: { color: '#3A2808' },
  softOnGold: { color: '#74531A' },
  red: {
    paddingHorizontal: 10,
    borderRadius: 12,
    overflow: 'hidden',
    color: '#FFFFFF',
    fontSize: 11.5,
    lineHeight: 24,
    fontWeight: '800',
    backgroundColor: '#D9382B',
  },
  clock: { fontVariant: ['tabular-nums'] },
  vipButton: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 14,
    borderRadius: 14,
    backgroundColor: '#3A2808',
  },
  vipButtonText: { color: '#FCEBB0', fontSize: 13, fontWeight: '800' },
  coin: { width: 46, height: 46, alignItems: 'center', justifyContent: 'center', borderRadius: 15 },
});
