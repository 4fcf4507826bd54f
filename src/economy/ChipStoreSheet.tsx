import { useCallback, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { FadeIn, FadeOut, SlideInDown } from 'react-native-reanimated';
import { api } from '../core/api';
import type { Loose } from '../core/lookup';
import { useAppStore } from '../core/store';
import type { PurchaseResult } from '../core/storeTypes';
import { groupDigits } from '../core/turkish';
import { OverWindow } from '../platform/window';
import { AppAlert } from '../ui/alert';
import { PrimaryButton, ScalePress } from '../ui/Buttons';
import { AnimatedCoin, ShopArt, type ShopArtKind } from '../ui/Coin';
import { formatChips } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { colors, radii, spacing } from '../ui/theme';
import { buyStoreProduct } from './purchases';

interface ChipStoreSheetProps {
  visible: boolean;
  /** Lies over the current view; otherwise it opens a window of its own. */
  inline: boolean;
  title: string;
  subtitle: string;
  doneBody?: string;
  doneAction?: { label: string; onPress: () => void };
  onClose: () => void;
  onBought: () => void;
}

/** Sells chips without taking the player away from what is going on. */
export function ChipStoreSheet({ visible, inline, ...props }: ChipStoreSheetProps) {
  const busy = useRef(false);
  // A purchase that is running must be seen to its end.
  const close = useCallback(() => {
    if (!busy.current) props.onClose();
  }, [props.onClose]);
  const sheet = visible ? <Sheet {...props} busy={busy} onClose={close} /> : null;
  if (inline) return sheet && <View style={StyleSheet.absoluteFill}>{sheet}</View>;
  return (
    <OverWindow visible={visible} onBack={close}>
      {sheet}
    </OverWindow>
  );
}

interface Pack {
  productId: string;
  title: string;
  chips: number;
  price: string;
  badge: string;
}

const toPack = (product: Loose): Pack => ({
  productId: String(product.playProductId ?? product.id),
  title: String(product.title ?? ''),
  chips: Number(product.chips ?? 0) + Number(product.bonus ?? 0),
  price: String(product.priceLabel ?? ''),
  badge: String(product.badge ?? ''),
});

/** Nothing while the list is on its way, an empty list when it can't be had. */
function usePacks(): Pack[] | null {
  const [packs, setPacks] = useState<Pack[] | null>(null);
  useEffect(() => {
    let current = true;
    api.shopPackages().then(
      ({ products = [] }) => current && setPacks(products.filter(({ kind }) => kind === 'chips').map(toPack)),
      () => current && setPacks([]),
    );
    return () => {
      current = false;
    };
  }, []);
  return packs;
}

const FAILURES: Partial<Record<PurchaseResult, string>> = {
  pending: 'Ödemen onay bekliyor. Onaylanınca çiplerin hesabına eklenir.',
  queued: 'Ödemen alındı. Bağlantı gelince çiplerin hesabına eklenir.',
  offline: 'İnternet bağlantısı yok.',
  unavailable: 'Satın alma şu an kullanılamıyor.',
  failed: 'Satın alma tamamlanamadı. Tekrar dene.',
};

const ART: ShopArtKind[] = ['stack', 'bag', 'chest', 'vault'];

type SheetProps = Omit<ChipStoreSheetProps, 'visible' | 'inline'> & { busy: { current: boolean } };

function Sheet({ title, subtitle, doneBody, doneAction, onClose, onBought, busy }: SheetProps) {
  const { height } = useWindowDimensions();
  const insets = useAppSafeArea();
  const chips = useAppStore((state) => state.user.chips);
  const packs = usePacks();
  const [buying, setBuying] = useState<string | null>(null);
  const [done, setDone] = useState(false);

  useEffect(() => {
    if (!done || doneAction) return;
    const timer = setTimeout(onClose, 1800);
    return () => clearTimeout(timer);
  }, [done, doneAction, onClose]);

  async function buy({ productId }: Pack) {
    if (busy.current) return;
    if (useAppStore.getState().user.isGuest) {
      AppAlert.alert('Misafir hesabı', 'Misafir hesapla satın alma yapılamaz. Google ya da Facebook ile giriş yap.');
      return;
    }
    busy.current = true;
    setBuying(productId);
    const result = await buyStoreProduct(productId).catch((): PurchaseResult => 'failed');
    busy.current = false;
    setBuying(null);
    if (result === 'ok') {
      setDone(true);
      onBought();
    } else if (FAILURES[result]) AppAlert.alert('Çip Mağazası', FAILURES[result]);
  }

  return (
    <Animated.View entering={FadeIn.duration(180)} exiting={FadeOut.duration(180)} style={styles.window}>
      <Pressable accessibilityLabel="Kapat" style={[StyleSheet.absoluteFill, styles.backdrop]} onPress={onClose} />
      <Animated.View
        entering={SlideInDown.duration(240)}
        style={[styles.sheet, { maxHeight: 0.86 * height, paddingBottom: Math.max(16, insets.bottom) }]}
      >
        <View style={styles.header}>
          <View style={styles.titles}>
            <Text style={styles.title}>{title}</Text>
            {subtitle === '' ? null : (
              <Text numberOfLines={2} style={styles.subtitle}>
                {subtitle}
              </Text>
            )}
          </View>
          <View style={styles.balance}>
            <AnimatedCoin size={18} />
            <Text style={styles.balanceText}>{formatChips(chips)}</Text>
          </View>
          <Pressable accessibilityRole="button" accessibilityLabel="Kapat" hitSlop={8} onPress={onClose}>
            <Text style={styles.close}>✕</Text>
          </Pressable>
        </View>
        {done ? (
          <View style={styles.done}>
            <ShopArt kind="chest" size={110} />
            <Text style={styles.title}>Çiplerin hesabına eklendi</Text>
            <Text style={styles.balanceText}>{groupDigits(chips)} çip</Text>
            {doneBody ? <Text style={styles.subtitle}>{doneBody}</Text> : null}
            {doneAction ? (
              <View style={styles.doneButtons}>
                <PrimaryButton
                  title={doneAction.label}
                  onPress={() => {
                    onClose();
                    doneAction.onPress();
                  }}
                />
                <PrimaryButton title="Kapat" variant="ghost" onPress={onClose} />
              </View>
            ) : null}
          </View>
        ) : (
          <ScrollView style={styles.list} contentContainerStyle={styles.packs} showsVerticalScrollIndicator={false}>
            {packs === null ? <ActivityIndicator color={colors.accent} style={styles.wait} /> : null}
            {packs?.length === 0 ? (
              <Text style={styles.subtitle}>Paketler şu an gelmiyor. Birazdan yine dene.</Text>
            ) : null}
            {packs?.map((pack, place) => (
              <ScalePress
                key={pack.productId}
                activeScale={0.97}
                accessibilityLabel={`${groupDigits(pack.chips)} çip, ${pack.price}`}
                disabled={buying !== null}
                style={[styles.pack, buying !== null && buying !== pack.productId && styles.dimmed]}
                onPress={() => void buy(pack)}
              >
                <ShopArt kind={ART[Math.min(place, ART.length - 1)]} size={52} />
                <View style={styles.titles}>
                  <Text style={styles.packChips}>{groupDigits(pack.chips)}</Text>
                  <Text style={styles.subtitle}>{pack.badge || pack.title}</Text>
                </View>
                <View style={styles.price}>
                  {buying === pack.productId ? (
                    <ActivityIndicator color="#FFFFFF" />
                  ) : (
                    <Text style={styles.priceText}>{pack.price}</Text>
                  )}
                </View>
              </ScalePress>
            ))}
          </ScrollView>
        )}
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, justifyContent: 'flex-end' },
  backdrop: { backgroundColor: colors.overlay },
  sheet: {
    width: '100%',
    maxWidth: 520,
    alignSelf: 'center',
    gap: spacing.md,
    padding: spacing.lg,
    borderTopLeftRadius: radii.xxl,
    borderTopRightRadius: radii.xxl,
    backgroundColor: colors.surface,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  titles: { flex: 1, gap: 2 },
  title: { color: colors.text, fontSize: 18, fontWeight: '800' },
  subtitle: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  balance: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: radii.pill,
    backgroundColor: colors.accentSoft,
  },
  balanceText: { color: colors.text, fontSize: 14, fontWeight: '800' },
  close: { color: colors.textMuted, fontSize: 18, fontWeight: '800', padding: 4 },
  list: { flexGrow: 0, flexShrink: 1 },
  packs: { gap: spacing.sm },
  wait: { padding: spacing.xxxl },
  pack: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.sm,
    borderRadius: radii.lg,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: '#FFFDF7',
  },
  dimmed: { opacity: 0.5 },
  packChips: { color: colors.text, fontSize: 17, fontWeight: '900' },
  price: {
    minWidth: 92,
    minHeight: 40,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    borderRadius: radii.md,
    backgroundColor: colors.primary,
  },
  priceText: { color: '#FFFFFF', fontSize: 14, fontWeight: '800' },
  done: { alignItems: 'center', gap: spacing.sm, padding: spacing.lg },
  doneButtons: { alignSelf: 'stretch', gap: spacing.sm, marginTop: spacing.sm },
});
