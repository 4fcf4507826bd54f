/*
 * Renders the sheet in which the player confirms one chip pack or membership. It holds no purchase
 * state of its own: it appears while the purchase state passed in has an item to confirm and
 * vanishes when that item is cleared. Confirming hands the item and the press event back to that
 * purchase state, while closing the sheet and pressing the cancel button both lead to the same
 * cancel function. Texts and prices are shown as the item supplies them, and membership switches
 * the wording and the colours.
 */
import { type GestureResponderEvent, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { AppGradient } from '../ui/AppGradient';
import { BottomSheet } from '../ui/BottomSheet';
import { ScalePress } from '../ui/Buttons';
import { ShopArt } from '../ui/Coin';
import { hasTwoColumns, isShortWindow } from '../ui/column';
import { FitText } from '../ui/FitText';
import { colors } from '../ui/theme';
import { VIP_INK, VipCrown } from '../ui/Vip';
import type { ChipPurchaseState, PurchaseItem } from './purchaseFlow';

/** Asks the player to confirm a purchase, and stays open until it has ended. */
export function PurchaseConfirm({ purchase: { confirm, buying, buy, cancel } }: { purchase: ChipPurchaseState }) {
  // `confirm` is both the open flag and the item to show, so null removes the sheet. `buying`
  // disables the two buttons inside, but the sheet's own `onClose` stays connected to `cancel`, so
  // the purchase state decides what closing means while a purchase runs.
  return confirm ? (
    <BottomSheet closeLabel="Vazgeç" onClose={cancel}>
      <Question
        item={confirm}
        busy={buying !== null}
        onConfirm={(press) => void buy(confirm, press)}
        onCancel={cancel}
      />
    </BottomSheet>
  ) : null;
}

interface QuestionProps {
  item: PurchaseItem;
  /**
   * True whenever `buying` is set, without a check that it belongs to this item. It dims and
   * disables both buttons and changes the text of the confirm button.
   */
  busy: boolean;
  /**
   * The event goes on to `buy`. It is optional, so a purchase can also be confirmed without one.
   */
  onConfirm: (press?: GestureResponderEvent) => void;
  onCancel: () => void;
}

function Question({ item, busy, onConfirm, onCancel }: QuestionProps) {
  // The hook renders again when the window changes, so turning the phone while the sheet is open
  // switches the layout.
  const window = useWindowDimensions();
  // A phone in landscape has no space for everything in one column.
  const hasTwoColumnLayout = hasTwoColumns(window) && isShortWindow(window);
  // The scroll view takes no more than its content needs and shrinks if there is less space, so a
  // long question scrolls instead of being cut off. In one column the layout styles are `false`,
  // which React Native ignores, and the two halves simply stack.
  return (
    <ScrollView bounces={false} showsVerticalScrollIndicator={false} style={styles.scroll}>
      <Text accessibilityRole="header" style={styles.heading}>
        {item.membership ? 'Üyeliği onayla' : 'Satın almayı onayla'}
      </Text>
      <View style={hasTwoColumnLayout && styles.beside}>
        <View style={hasTwoColumnLayout && styles.half}>
          <Product item={item} />
          <View style={styles.total}>
            <Text style={styles.totalText}>Ödenecek tutar</Text>
            <Text style={styles.price}>
              {item.price}
              {item.period ? <Text style={styles.period}>{` ${item.period}`}</Text> : null}
            </Text>
          </View>
        </View>
        <View style={hasTwoColumnLayout && styles.half}>
          <ScalePress
            accessibilityLabel="Satın almayı onayla"
            aria-busy={busy}
            disabled={busy}
            onPress={onConfirm}
            style={busy && styles.busy}
          >
            <AppGradient colors={item.membership ? GOLD : CORAL} style={styles.confirm}>
              <FitText style={[styles.confirmText, item.membership && styles.onGold]}>
                {busy ? 'Satın alınıyor…' : `${item.price}  ·  Satın Al`}
              </FitText>
            </AppGradient>
          </ScalePress>
          <ScalePress
            accessibilityLabel="Satın almaktan vazgeç"
            disabled={busy}
            onPress={onCancel}
            style={[styles.cancel, busy && styles.busy]}
          >
            <Text style={styles.cancelText}>Vazgeç</Text>
          </ScalePress>
          <Text style={styles.note}>
            {item.membership
              ? 'Kendiliğinden yenilenmez. Taahhüt yok, gizli ücret yok.'
              : 'Çipler onaydan sonra hemen bakiyene eklenir.'}
          </Text>
        </View>
      </View>
    </ScrollView>
  );
}

/**
 * Used for memberships. The text on it takes its colour from `onGold` instead of the white in
 * `confirmText`, so change them together.
 */
const GOLD = ['#FFE08A', '#F4B93E'];
const CORAL = ['#F47B66', '#DD4B39'];

/**
 * The art value `'vip'` selects the crown, and other values go to `ShopArt` as its kind. The dark
 * background depends on `membership` instead, so the crown gets it only if the item is a
 * membership too. A missing label or extra text takes no space.
 */
const Product = ({ item }: { item: PurchaseItem }) => (
  <View style={styles.product}>
    <View style={[styles.art, item.membership && styles.vipArt]}>
      {item.art === 'vip' ? <VipCrown size={46} /> : <ShopArt kind={item.art} size={70} />}
    </View>
    <View style={styles.about}>
      {item.label ? (
        <View style={styles.label}>
          <Text numberOfLines={1} style={styles.labelText}>
            {item.label}
          </Text>
        </View>
      ) : null}
      <Text numberOfLines={2} adjustsFontSizeToFit style={styles.title}>
        {item.title}
      </Text>
      {item.extra ? <Text style={styles.extra}>{item.extra}</Text> : null}
    </View>
  </View>
);

/**
 * `onGold` and `vipArt` only override a colour, so they must stay after `confirmText` and `art` in
 * the style arrays: the later style wins.
 */
const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 1 },
  heading: { color: colors.text, fontSize: 18, fontWeight: '800', textAlign: 'center' },
  beside: { flexDirection: 'row', alignItems: 'center', gap: 20 },
  half: { flex: 1 },
  product: { flexDirection: 'row', alignItems: 'center', gap: 14, marginTop: 14 },
  art: {
    width: 84,
    height: 84,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: '#FFF3D6',
  },
  vipArt: { backgroundColor: '#2B1B4D' },
  about: { flex: 1, alignItems: 'flex-start', gap: 4 },
  label: { paddingHorizontal: 9, paddingVertical: 3, borderRadius: 8, backgroundColor: '#FFE3DC' },
  labelText: { color: '#B93A2B', fontSize: 11, fontWeight: '800' },
  title: { color: colors.text, fontSize: 21, fontWeight: '900', fontVariant: ['tabular-nums'] },
  extra: { color: '#1C8A5C', fontSize: 14, fontWeight: '700' },
  total: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginVertical: 14,
    paddingVertical: 12,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: colors.border,
  },
  totalText: { color: colors.textMuted, fontSize: 14 },
  price: { color: colors.text, fontSize: 20, fontWeight: '900' },
  period: { color: colors.textMuted, fontSize: 13, fontWeight: '600' },
  confirm: { height: 54, justifyContent: 'center', paddingHorizontal: 16, borderRadius: 17 },
  confirmText: { color: '#FFFFFF', fontSize: 17, fontWeight: '800', textAlign: 'center' },
  onGold: { color: VIP_INK },
  busy: { opacity: 0.7 },
  cancel: { minHeight: 44, alignItems: 'center', justifyContent: 'center', marginTop: 2 },
  cancelText: { color: colors.textMuted, fontSize: 15, fontWeight: '700' },
  note: { color: colors.textMuted, fontSize: 11.5, lineHeight: 17, textAlign: 'center' },
});
