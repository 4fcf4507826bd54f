/*
 * Provides the rows of the gift sheet: the choice of receiver, the tabs, the gift cards, the gifts
 * already received and the footer with the send button. The parts hold no state of their own;
 * selection and affordability come in as props, and presses go back out through onSelect and
 * onSend. Only the receiver's chip looks something up itself, namely the gifts at that seat. Rows
 * of fixed height take it from ROW, the same table that giftSheetLayout adds up, so the drawn
 * sheet and the calculated one agree.
 */
import { memo } from 'react';
import { Image, ScrollView, StyleSheet, View } from 'react-native';
import { groupDigits } from '../../core/turkish';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { ScalePress } from '../../ui/Buttons';
import { Text } from '../../ui/boxedText';
import { COIN_IMAGE } from '../../ui/Coin';
import { FitText } from '../../ui/FitText';
import { formatChips } from '../../ui/format';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { GiftIcon } from './GiftArt';
import type { GiftTier } from './giftArt/looks';
import { GAP, ROW, TOUCH } from './giftSheetLayout';
import { GIFT_TABS, type GiftDef } from './gifts';
import { SeatGiftBadge } from './SeatGiftBadge';
import { summarizeGifts, useSeatGifts } from './seatGifts';

export interface GiftTarget {
  seat: number;
  id: string;
  name: string;
  avatarUrl: string;
  /** Gifts to bots are free and stay on this phone. */
  bot: boolean;
}

interface TargetChipProps {
  target: GiftTarget;
  selected: boolean;
  /**
   * Height and avatar size come from the layout: 56 and 36 in portrait, 44 and 30 in landscape.
   */
  height: number;
  avatar: number;
  /**
   * Receives the seat, not the id. The chip is memoized, so a function created anew on each render
   * of the parent would make every chip render again.
   */
  onSelect: (seat: number) => void;
}

/**
 * Skips rendering while its props are identical, so target should keep its identity between
 * renders of the parent. Changes in the seat's gifts arrive through the hook and don't depend on
 * the props.
 */
export const TargetChip = memo(function TargetChip(props: TargetChipProps) {
  const { target, selected, height, avatar, onSelect } = props;
  const { seat, name, avatarUrl, bot } = target;
  // Decides only whether the badge is mounted; the badge receives the target and finds out for
  // itself what to show.
  const hasGifts = useSeatGifts(target).length > 0;
  // A radius of half the height gives round ends at either chip size. The selected style comes
  // last in the list, so its gold border and background win over the plain ones.
  return (
    <ScalePress
      activeScale={0.95}
      onPress={() => onSelect(seat)}
      accessibilityRole="radio"
      accessibilityLabel={`${name} seç`}
      aria-checked={selected}
      style={[styles.chip, { height, borderRadius: height / 2 }, selected && styles.chosen]}
    >
      <View>
        <Avatar uri={avatarUrl} size={avatar} />
        {hasGifts ? <SeatGiftBadge who={target} size={12} style={styles.chipBadge} /> : null}
      </View>
      <View style={styles.chipText}>
        <Text numberOfLines={1} style={[styles.chipName, selected && styles.lightGold]}>
          {name}
        </Text>
        {bot ? <Text style={styles.bot}>BOT</Text> : null}
      </View>
    </ScalePress>
  );
});

interface GiftCardProps {
  gift: GiftDef;
  selected: boolean;
  /** Whether the player can't afford the gift. */
  dimmed: boolean;
  width: number;
  height: number;
  art: number;
  /**
   * Receives the gift's id. Like the chip's callback, it should be a stable function, or memo has
   * no effect.
   */
  onSelect: (id: string) => void;
}

export const GiftCard = memo(function GiftCard(props: GiftCardProps) {
  const { gift, selected, dimmed, width, height, art, onSelect } = props;
  // Falls back to the label when the name is missing or an empty string; a nullish check would let
  // the empty string through.
  const name = gift.name || gift.label;
  const luxury = gift.tier === 'luxury';
  // A dimmed card can still be pressed, so an unaffordable gift can be chosen and the footer can
  // then offer chips for sale. The dimming is dropped once the card is selected. The order of the
  // styles matters: the selected border has to follow the luxury one to replace it. Screen readers
  // hear the price formatted by groupDigits, while the card itself shows the form from
  // formatChips.
  return (
    <ScalePress
      activeScale={0.95}
      onPress={() => onSelect(gift.id)}
      accessibilityRole="radio"
      accessibilityLabel={`${name}, ${groupDigits(gift.cost)} çip`}
      aria-checked={selected}
      style={[
        styles.card,
        { width, height },
        luxury && styles.luxuryCard,
        selected && styles.chosenCard,
        dimmed && !selected && styles.dimmed,
      ]}
    >
      <GiftIcon id={gift.id} size={art} />
      <View style={styles.cardLine}>
        <FitText minimumFontScale={0.7} style={styles.cardName}>
          {name}
        </FitText>
      </View>
      <View style={styles.price}>
        <Image source={COIN_IMAGE} style={styles.coin} />
        <Text style={[styles.priceText, luxury && styles.gold]}>{formatChips(gift.cost)}</Text>
      </View>
    </ScalePress>
  );
});

export const Tabs = ({ tab, onSelect }: { tab: GiftTier; onSelect: (tab: GiftTier) => void }) => (
  <View accessibilityRole="tablist" style={styles.tabs}>
    {GIFT_TABS.map(({ id, label }) => {
      const selected = id === tab;
      // The open luxury tab matches both selected styles. Its own comes last, so the background
      // alpha of 0.34 replaces 0.18.
      return (
        <MultiTouchButton
          key={id}
          accessibilityRole="tab"
          aria-selected={selected}
          onPress={() => onSelect(id)}
          style={[styles.tab, selected && styles.openTab, selected && id === 'luxury' && styles.openLuxuryTab]}
        >
          <Text style={[styles.tabText, selected && styles.lightGold]}>{label}</Text>
        </MultiTouchButton>
      );
    })}
  </View>
);

/** Shows the gifts that this phone has seen the receiver get at this table. */
export function ReceivedStrip({ gifts, inline = false }: { gifts: readonly string[]; inline?: boolean }) {
  // With nothing to show there is no row at all. The caller has to tell giftSheetLayout the same
  // thing through received, because in portrait that adds 34 + 8 = 42 units for this strip.
  if (gifts.length === 0) return null;
  // The inline form shares a row with other content: it stretches over the free width and is 36
  // high instead of ROW.received. Repeated gifts are merged by summarizeGifts, so a count of 3
  // shows one icon with ×3, and a count of 1 shows the icon alone. The id serves as the key, which
  // needs one entry per gift.
  return (
    <View style={[styles.received, inline && styles.receivedInline]}>
      <Text numberOfLines={1} style={styles.receivedTitle}>
        Bu masada aldığı
      </Text>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.receivedGifts}>
        {summarizeGifts(gifts).map(({ id, count }) => (
          <View key={id} style={styles.receivedGift}>
            <GiftIcon id={id} size={22} />
            {count > 1 ? <Text style={styles.receivedCount}>×{count}</Text> : null}
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

interface FooterProps {
  gift: GiftDef | null;
  target: GiftTarget | undefined;
  /** Whether the balance is too low for the gift. */
  isTooExpensive: boolean;
  /**
   * Called for both labels of the button, so the caller has to decide between sending the gift and
   * offering chips.
   */
  onSend: () => void;
}

export function Footer({ gift, target, isTooExpensive, onSend }: FooterProps) {
  // Both a gift and a receiver are needed. Keeping the test in a constant also lets TypeScript
  // treat gift and target as present in the branch below, provided neither is reassigned.
  const ready = gift !== null && target !== undefined;
  // Without a receiver the hint says that nobody is at the table, even if a gift is chosen; with a
  // receiver it asks for a gift. A low balance doesn't disable the button, it only changes its
  // label and colours. The hit slop of 6 on each side extends the 48 high button to the 60 of the
  // footer.
  return (
    <View style={styles.footer}>
      {ready ? (
        <>
          <GiftIcon id={gift.id} size={36} />
          <View style={styles.footerText}>
            <FitText minimumFontScale={0.7} style={styles.footerTitle}>
              {`${gift.name || gift.label} → ${target.name}`}
            </FitText>
            <FooterPrice gift={gift} bot={target.bot} short={isTooExpensive} />
          </View>
        </>
      ) : (
        <Text numberOfLines={2} style={[styles.footerText, styles.hint]}>
          {target ? 'Bir hediye seç, sonra Gönder’e dokun' : 'Masada hediye gönderilecek kimse yok'}
        </Text>
      )}
      <ScalePress
        activeScale={0.95}
        disabled={!ready}
        onPress={onSend}
        hitSlop={6}
        accessibilityLabel={isTooExpensive ? 'Çip al' : 'Hediyeyi gönder'}
        style={!ready && styles.sendOff}
      >
        <AppGradient
          colors={isTooExpensive ? ['#3B4A6B', '#2A3756'] : ['#FFE9A6', '#F5B93E', '#C8841C']}
          style={styles.send}
        >
          <Text style={[styles.sendText, isTooExpensive && styles.buyText]}>
            {isTooExpensive ? 'Çip Al' : 'Gönder'}
          </Text>
        </AppGradient>
      </ScalePress>
    </View>
  );
}

function FooterPrice({ gift, bot, short }: { gift: GiftDef; bot: boolean; short: boolean }) {
  let text = `${groupDigits(gift.cost)} çip`;
  if (short) text = `Bakiyen yetmiyor · ${formatChips(gift.cost)} çip`;
  // Comes last so that it replaces the warning about the balance, since a gift to a bot costs
  // nothing. The style list follows the same order, and the muted colour wins over the warning
  // colour.
  if (bot) text = 'Bota ücretsiz, yalnızca masada görünür';
  return (
    <Text numberOfLines={2} style={[styles.cost, short && styles.warning, bot && styles.free]}>
      {text}
    </Text>
  );
}

const MUTED = 'rgba(222,232,250,0.66)';
/**
 * Translucent, so it lightens whatever background the sheet has instead of covering it.
 */
const PANEL = 'rgba(220,232,255,0.07)';
const LIGHT_GOLD = '#FFE9A8';
const GOLD = '#F5C542';

/**
 * Chips and cards carry a transparent border from the start, so selecting one only changes its
 * colour and never shifts the content. When a row's height has to change, change ROW rather than
 * the style here, or the layout's sum no longer matches. The footer's top margin of GAP comes on
 * top of its height.
 */
const styles = StyleSheet.create({
  chip: {
    minWidth: TOUCH,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 11,
    paddingLeft: 6,
    paddingRight: 14,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: PANEL,
  },
  chosen: { borderColor: GOLD, backgroundColor: 'rgba(245,197,66,0.16)' },
  chipBadge: { position: 'absolute', top: -5, right: -3 },
  chipText: { maxWidth: 110 },
  chipName: { color: '#F4F7FC', fontSize: 13, fontWeight: '700' },
  bot: { color: MUTED, fontSize: 9, fontWeight: '800', letterSpacing: 0.8 },
  card: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    paddingHorizontal: 3,
    borderRadius: 16,
    borderWidth: 2,
    borderColor: 'transparent',
    backgroundColor: PANEL,
  },
  luxuryCard: { borderColor: 'rgba(245,197,66,0.28)', backgroundColor: 'rgba(245,197,66,0.09)' },
  chosenCard: { borderColor: GOLD, backgroundColor: 'rgba(245,197,66,0.2)' },
  dimmed: { opacity: 0.5 },
  cardLine: { maxWidth: '100%', minHeight: 16, justifyContent: 'center' },
  cardName: { color: '#F4F7FC', fontSize: 11, fontWeight: '700' },
  price: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  coin: { width: 11, height: 11 },
  priceText: { color: MUTED, fontSize: 11, fontWeight: '700' },
  gold: { color: GOLD },
  lightGold: { color: LIGHT_GOLD },
  tabs: { height: ROW.tabs, flexDirection: 'row', padding: 3, borderRadius: ROW.tabs / 2, backgroundColor: PANEL },
  tab: { flex: 1, alignItems: 'center', justifyContent: 'center', borderRadius: 999 },
  openTab: { backgroundColor: 'rgba(245,197,66,0.18)' },
  openLuxuryTab: { backgroundColor: 'rgba(245,197,66,0.34)' },
  tabText: { color: MUTED, fontSize: 13, fontWeight: '800' },
  received: {
    height: ROW.received,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 12,
    overflow: 'hidden',
    borderRadius: ROW.received / 2,
    backgroundColor: PANEL,
  },
  receivedInline: { flex: 1, height: 36 },
  receivedTitle: { flexShrink: 0, color: MUTED, fontSize: 11, fontWeight: '700' },
  receivedGifts: { alignItems: 'center', gap: 10, paddingRight: 12 },
  receivedGift: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  receivedCount: { color: GOLD, fontSize: 11, fontWeight: '800' },
  footer: {
    height: ROW.footer,
    marginTop: GAP,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(220,232,255,0.2)',
  },
  footerText: { flex: 1 },
  footerTitle: { color: '#F4F7FC', fontSize: 14, fontWeight: '800' },
  cost: { marginTop: 1, color: GOLD, fontSize: 12, fontWeight: '700' },
  warning: { color: '#FF9384' },
  free: { color: MUTED, fontSize: 11, fontWeight: '400' },
  hint: { color: MUTED, fontSize: 13 },
  send: {
    height: 48,
    minWidth: 108,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 20,
    borderRadius: 14,
  },
  sendOff: { opacity: 0.4 },
  sendText: { color: '#3A1F00', fontSize: 16, fontWeight: '900' },
  buyText: { color: '#F4F7FC' },
});
