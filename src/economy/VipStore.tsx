/*
 * Sells VIP memberships by length: the player picks a tab, reads the card for that plan and
 * presses the button. The plans from the props are merged with a fixed set of lengths into a
 * sorted list of tabs, and the one that saves most is selected until the player chooses another.
 * The selected tab feeds both the card and the button, so they describe the same plan. A length
 * without a plan stays visible as coming soon and can't be bought. The button doesn't charge
 * anything itself but hands a description of the purchase to `onPick`.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { VipPlan } from '../core/store/records';
import { upperTr } from '../core/turkish';
import { AppGradient } from '../ui/AppGradient';
import { ScalePress } from '../ui/Buttons';
import { FitText } from '../ui/FitText';
import { formatChips } from '../ui/format';
import { LineIcon } from '../ui/LineIcon';
import { colors, shadows } from '../ui/theme';
import { VIP_INK } from '../ui/Vip';
import { type Deal, formatPriceLikePlan, parseTry, periodSuffix, planDeals, planPriceLabel } from './deals';
import type { PurchaseItem } from './purchaseFlow';

/** Lengths that always have a tab, even if no such membership is sold: a week, a month and a year. */
const PLAN_BASE_MONTHS = [0.25, 1, 12];
/**
 * About 4.33. It is derived from the year, so that 12 months come to 52 weeks and not to the 48
 * that four weeks a month would give.
 */
const WEEKS_PER_MONTH = 52 / 12;
/** With more tabs than this, there is no space for their savings. */
const MAX_TABS_WITH_SAVINGS = 3;

/**
 * A tab exists even if nothing of its length is sold. A missing `plan` is what the card and the
 * button check to show the "coming soon" version.
 */
interface PlanTab {
  /**
   * A week counts as 0.25, which makes the lengths sortable and comparable as numbers.
   */
  months: number;
  name: string;
  plan?: VipPlan;
  /**
   * Null or undefined if the plan saves nothing, so test it for truth and not against one of the
   * two.
   */
  deal?: Deal | null;
}

/**
 * For example, 3 gives "3 Aylık", 18 also stays in months as "18 Aylık", and 24 gives "2 Yıllık".
 */
function tabName(months: number): string {
  if (months === 0.25) return 'Haftalık';
  if (months === 1) return 'Aylık';
  // Must come before the check for whole years, which 12 also passes and which would name it "1
  // Yıllık".
  if (months === 12) return 'Yıllık';
  return months % 12 === 0 ? `${months / 12} Yıllık` : `${months} Aylık`;
}

/**
 * Builds the tabs from the shortest length to the longest. `bestTab` relies on this order to
 * settle a tie.
 */
function planTabs(subscriptions: readonly VipPlan[]): PlanTab[] {
  // The deals are matched to the subscriptions by position below, so `planDeals` has to keep the
  // order and number of its input.
  const { plans } = planDeals(subscriptions);
  // The set drops lengths that are both fixed and sold: plans for 1, 3 and 12 months give 0.25, 1,
  // 3 and 12. The comparison function is needed because the default sort compares text and would
  // put 12 before 3.
  const lengths = [...new Set([...PLAN_BASE_MONTHS, ...plans.map(({ months }) => months)])].sort((a, b) => a - b);
  return lengths.map((months) => {
    // For a length that isn't sold this is -1, and reading position -1 gives undefined, so both
    // `plan` and `deal` stay empty. If two plans have the same length, the first one gets the tab.
    const index = plans.findIndex((plan) => plan.months === months);
    return { months, name: tabName(months), plan: subscriptions[index], deal: plans[index]?.deal };
  });
}

/**
 * Returns the index of the tab whose plan saves most, or -1 if nothing is sold. If several save the same, the shortest
 * plan wins.
 */
function bestTab(tabs: readonly PlanTab[]): number {
  // The -1 ranks an unsold length below a plan that is sold without a saving, which counts as 0.
  // Otherwise an unsold week could win over a sold month.
  const saving = ({ plan, deal }: PlanTab) => (plan ? (deal?.pct ?? 0) : -1);
  const max = Math.max(...tabs.map(saving));
  // `findIndex` stops at the first match. With savings of -1, 0, 20 and 20, the maximum is 20 and
  // the result is 2, the shorter of the two.
  return max < 0 ? -1 : tabs.findIndex((tab) => saving(tab) === max);
}

interface VipStoreProps {
  subscriptions: readonly VipPlan[];
  /**
   * Changes the wording of the button. A member can still buy, as an extension.
   */
  isVip: boolean;
  onPick: (item: PurchaseItem) => void;
}

/** The memberships, with a tab for each length. */
export function VipStore({ subscriptions, isVip, onPick }: VipStoreProps) {
  // Null until the player presses a tab. Until then the selection follows the best plan, even if
  // the subscriptions change after the first render.
  const [chosen, setChosen] = useState<number | null>(null);
  const tabs = planTabs(subscriptions);
  const best = bestTab(tabs);
  // If nothing is sold, `best` is -1 and the first tab is selected. The upper limit matters when
  // the list gets shorter: with index 4 chosen and three tabs left, it selects 2. Without it,
  // `tab` would be undefined and the card would fail to render.
  const selected = Math.min(chosen ?? Math.max(0, best), tabs.length - 1);
  const tab = tabs[selected];
  // Savings on the tabs disappear together once there is a fourth tab, but the card still shows
  // the saving of the selected plan. If `best` is -1, no tab equals it, so the card isn't marked
  // as best.
  return (
    <View style={styles.store}>
      <View role="tablist" style={styles.tabs}>
        {tabs.map(({ months, name, deal }, index) => (
          <ScalePress
            key={months}
            role="tab"
            accessibilityLabel={`${name} plan`}
            aria-selected={index === selected}
            onPress={() => setChosen(index)}
            style={[styles.tab, index === selected && styles.tabChosen]}
          >
            <FitText style={[styles.tabText, index === selected && styles.tabTextChosen]}>{name}</FitText>
            {deal && tabs.length <= MAX_TABS_WITH_SAVINGS ? (
              <Text style={styles.tabSaving}>{`%${deal.pct}`}</Text>
            ) : null}
          </ScalePress>
        ))}
      </View>
      <PlanCard tab={tab} isBest={selected === best} />
      <BuyButton tab={tab} isVip={isVip} onPick={onPick} />
      <Text style={styles.note}>Kendiliğinden yenilenmez. Taahhüt yok, gizli ücret yok.</Text>
    </View>
  );
}

/**
 * Returns the green line below the price, or null if there is no plan or its price label can't be
 * read as a number. For 12 months at 520, it divides by 52 and shows 10 a week.
 */
function weekLine({ months, plan, deal }: PlanTab): string | null {
  const price = parseTry(plan?.priceLabel);
  if (!plan || price === null) return null;
  // A weekly plan gets a fixed text, since its price is already for one week. Dividing would even
  // be wrong: 0.25 months come to about 1.08 weeks, so a price of 100 would appear as roughly 92.
  const week =
    months > 0.25 ? `Haftası ${formatPriceLikePlan(plan, price / (months * WEEKS_PER_MONTH))}` : 'Bir hafta geçerli';
  return deal ? `${week} · %${deal.pct} tasarruf` : week;
}

/**
 * Shows the price and the gift of chips for a sold plan, or a notice that the plan is coming. The
 * line about the included perks appears in both cases. The "best" tag also needs a deal, because a
 * plan can be the best one with a saving of 0 when no plan saves anything.
 */
const PlanCard = ({ tab, isBest }: { tab: PlanTab; isBest: boolean }) => {
  const { months, name, plan, deal } = tab;
  const week = weekLine(tab);
  return (
    <View style={styles.card}>
      <View style={styles.cardHead}>
        <Text style={styles.cardName}>{`${upperTr(name)} PLAN`}</Text>
        {plan && deal && isBest ? <Text style={styles.bestTag}>En avantajlı</Text> : null}
      </View>
      {plan ? (
        <>
          <View style={styles.priceRow}>
            <Text style={styles.price}>{planPriceLabel(plan)}</Text>
            <Text style={styles.period}>{periodSuffix(months)}</Text>
            {deal?.oldPrice ? <Text style={styles.oldPrice}>{deal.oldPrice}</Text> : null}
          </View>
          {week ? <Text style={styles.week}>{week}</Text> : null}
        </>
      ) : (
        <>
          <Text style={styles.price}>Yakında</Text>
          <Text
            style={styles.soon}
          >{`${name} plan henüz satışta değil. Şimdilik diğer planlardan birini seçebilirsin.`}</Text>
        </>
      )}
      <View style={styles.rule} />
      {plan ? (
        <View style={styles.gift}>
          <View style={styles.coin}>
            <Text style={styles.coinSign}>$</Text>
          </View>
          <View style={styles.grow}>
            <Text style={styles.giftText}>{`+${formatChips(plan.chipsPerMonth)} çip hediye`}</Text>
            <Text style={styles.giftNote}>Üyelik başlar başlamaz hesabına eklenir</Text>
          </View>
        </View>
      ) : null}
      <View style={styles.gift}>
        <View style={styles.tick}>
          <LineIcon size={16} color="#178054" strokeWidth={3} d="M5 12.5 L10 17.5 L19 7" />
        </View>
        <Text style={styles.giftText}>Tüm VIP ayrıcalıkları dahil</Text>
      </View>
    </View>
  );
};

const CROWN = 'M4 18 H20 M4.5 15 L3 7.5 L8 11 L12 5 L16 11 L21 7.5 L19.5 15 Z';

/**
 * Draws the button for the selected tab. `isVip` affects the visible text but not the item, so a
 * first purchase and an extension send the same data to `onPick`.
 */
function BuyButton({
  tab: { months, name, plan, deal },
  isVip,
  onPick,
}: { tab: PlanTab } & Omit<VipStoreProps, 'subscriptions'>) {
  if (!plan) {
    // A plain view without a press handler, so a tap does nothing. The role and the disabled state
    // let a screen reader announce it as a button that can't be used.
    return (
      <View role="button" aria-disabled style={[styles.buy, styles.buySoon]}>
        <LineIcon size={20} color="#8A96A8" d={CROWN} />
        <FitText style={styles.buySoonText}>{`${name} plan yakında`}</FitText>
      </View>
    );
  }
  // Computed once, so the button, its accessibility label and the item passed on show the same
  // price.
  const price = planPriceLabel(plan);
  // Spreading a null or undefined `deal` adds nothing, so without a saving the item has no `label`
  // key at all. With a saving of 20 percent, the label is "%20 tasarruf".
  const pick = () =>
    onPick({
      id: plan.id,
      membership: true,
      title: `VIP · ${name}`,
      extra: `+${formatChips(plan.chipsPerMonth)} çip hediye`,
      ...(deal && { label: `%${deal.pct} tasarruf` }),
      price,
      period: periodSuffix(months),
      art: 'vip',
    });
  return (
    <ScalePress
      activeScale={0.97}
      accessibilityLabel={`${plan.name} satın al, ${price}, ${formatChips(plan.chipsPerMonth)} çip hediye`}
      onPress={pick}
    >
      <AppGradient colors={['#FFE08A', '#F4B93E']} style={styles.buy}>
        <LineIcon size={20} color={colors.primaryDark} d={CROWN} />
        <FitText style={styles.buyText}>{`${isVip ? 'Üyeliğini uzat' : 'Hemen VIP ol'} · ${price}`}</FitText>
      </AppGradient>
    </ScalePress>
  );
}

/**
 * `tabSaving` starts 9 points above its tab, and the tab lies 4 points inside the bar, so it
 * sticks out by 5. The bar's top margin of 6 leaves room for that. `buy` is shared by both
 * versions of the button, so its height stays the same when the player switches between sold and
 * unsold plans.
 */
const styles = StyleSheet.create({
  store: { gap: 12 },
  grow: { flex: 1 },
  tabs: { flexDirection: 'row', gap: 4, marginTop: 6, padding: 4, borderRadius: 17, backgroundColor: '#E4E9F2' },
  tab: {
    flex: 1,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 13,
  },
  tabChosen: { backgroundColor: colors.primaryDark },
  tabText: { color: colors.textMuted, fontSize: 14, fontWeight: '700' },
  tabTextChosen: { color: '#FFFFFF', fontWeight: '800' },
  tabSaving: {
    position: 'absolute',
    top: -9,
    right: 4,
    overflow: 'hidden',
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 8,
    color: '#FFFFFF',
    backgroundColor: '#D8412F',
    fontSize: 10.5,
    fontWeight: '800',
  },
  card: {
    padding: 16,
    borderWidth: 1.5,
    borderColor: '#EFC766',
    borderRadius: 22,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  cardHead: { minHeight: 22, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  cardName: { color: '#8A5A12', fontSize: 12, fontWeight: '800', letterSpacing: 0.6 },
  bestTag: {
    overflow: 'hidden',
    paddingHorizontal: 9,
    paddingVertical: 4,
    borderRadius: 9,
    color: '#8A5A12',
    backgroundColor: '#FFF0C9',
    fontSize: 11.5,
    fontWeight: '800',
  },
  priceRow: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 6 },
  price: { marginTop: 4, color: colors.text, fontSize: 32, fontWeight: '900' },
  period: { color: colors.textMuted, fontSize: 15, fontWeight: '700' },
  oldPrice: { color: colors.textMuted, fontSize: 14, textDecorationLine: 'line-through' },
  week: { marginTop: 2, color: '#178054', fontSize: 13.5, fontWeight: '700' },
  soon: { marginTop: 4, color: colors.textMuted, fontSize: 13.5, lineHeight: 19 },
  rule: { height: 1, marginVertical: 12, backgroundColor: colors.border },
  gift: { flexDirection: 'row', alignItems: 'center', gap: 11, minHeight: 34, marginBottom: 4 },
  coin: {
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: '#E2A22B',
    borderRadius: 15,
    backgroundColor: '#FFD873',
  },
  coinSign: { color: '#8A5A12', fontSize: 15, fontWeight: '900' },
  tick: {
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: '#D8F5E5',
  },
  giftText: { color: colors.text, fontSize: 14.5, fontWeight: '800' },
  giftNote: { color: colors.textMuted, fontSize: 12 },
  buy: {
    height: 54,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 9,
    paddingHorizontal: 16,
    borderRadius: 18,
  },
  buyText: { flexShrink: 1, color: VIP_INK, fontSize: 17, fontWeight: '800' },
  buySoon: { backgroundColor: '#E4E9F2' },
  buySoonText: { flexShrink: 1, color: '#5F6C80', fontSize: 16, fontWeight: '700' },
  note: { color: colors.textMuted, fontSize: 12, lineHeight: 17, textAlign: 'center' },
});
