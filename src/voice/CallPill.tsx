import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useAppSafeArea } from '../ui/insets';
import { MultiTouchButton } from '../ui/MultiTouchButton';
import { CALL_BAR_H } from './BelowCallBar';
import { callActions } from './callActions';
import { CallIcon } from './callIcons';
import { formatCallTime } from './callPhase';
import { useCallStore } from './callStore';
import { useServiceSeconds } from './useServiceSeconds';

interface CallPillProps {
  /**
   * Set this inside a screen. In portrait, its top inset already includes the bar's height, which has to be subtracted
   * again.
   */
  inScreen?: boolean;
}

/**
 * The bar of a minimized call. `CallOverlay` shows it above the screens, but below other windows. The window with the
 * results of a match therefore contains another `CallPill`.
 */
export function CallPill({ inScreen = false }: CallPillProps) {
  const insets = useAppSafeArea();
  const { width, height } = useWindowDimensions();
  // In landscape, the bar can cover part of a table's own bar, so it shows only the time.
  const landscape = width > height;
  const barInset = inScreen && !landscape ? CALL_BAR_H : 0;
  const name = useCallStore((state) => state.peer?.name);
  const answeredAt = useCallStore((state) => state.call?.answeredAt);
  const now = useServiceSeconds(true);
  const time = answeredAt ? formatCallTime(now - Number(answeredAt)) : 'Bağlanıyor…';
  return (
    <View pointerEvents="box-none" style={[styles.pillPlace, { top: insets.top + 2 - barInset }]}>
      <View style={styles.pill}>
        <MultiTouchButton
          accessibilityRole="button"
          accessibilityLabel="Görüşmeye dön"
          style={styles.pillBody}
          onPress={() => callActions.minimize(false)}
        >
          <View style={styles.dot} />
          <Text numberOfLines={1} style={styles.pillText}>
            {landscape ? time : `${name || 'Görüşme'} · ${time}`}
          </Text>
        </MultiTouchButton>
        <MultiTouchButton
          accessibilityRole="button"
          accessibilityLabel="Görüşmeyi kapat"
          hitSlop={6}
          style={styles.pillEnd}
          onPress={() => void callActions.hangup()}
        >
          <CallIcon name="hangup" size={16} />
        </MultiTouchButton>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  pillPlace: { position: 'absolute', left: 0, right: 0, alignItems: 'center', zIndex: 50 },
  pill: {
    height: 40,
    maxWidth: '86%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 14,
    paddingRight: 6,
    borderRadius: 20,
    backgroundColor: '#14223F',
    boxShadow: '0 4px 14px rgba(10,17,34,0.35)',
  },
  pillBody: { flexShrink: 1, height: 40, flexDirection: 'row', alignItems: 'center', gap: 8 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: '#3DDC84' },
  pillText: { flexShrink: 1, color: '#FFFFFF', fontSize: 13, fontWeight: '700', fontVariant: ['tabular-nums'] },
  pillEnd: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: '#E5484D',
  },
});
