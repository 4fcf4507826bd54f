import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { markBack } from '../../core/service/gameSession';
import { TOO_LATE } from '../../core/service/onlineConnection';
import { OtherThumbButton } from '../../ui/OtherThumb';
import { Shield } from '../../ui/Shield';
import { useIsWatched } from '../../ui/useIsWatched';
import { useReadOut } from '../../ui/useReadOut';

export const NOTICE_HEIGHT = 36;

interface BarNoticeProps {
  place: object;
  children: ReactNode;
}

/** What a table has to say about its player's line or seat lies over its bar: nothing may move a table under the finger. */
export const BarNotice = ({ place, children }: BarNoticeProps) => <View style={[styles.place, place]}>{children}</View>;

export function LostNotice({ text }: { text: string }) {
  useReadOut(text);
  return (
    <View style={[styles.notice, styles.lost]}>
      <ActivityIndicator color="#92400E" size="small" />
      <Text allowFontScaling={false} numberOfLines={2} style={[styles.text, styles.lostText]}>
        {text}
      </Text>
    </View>
  );
}

const AWAY = 'Sen yokken sıran otomatik oynandı.';

export function AwayNotice() {
  useReadOut(AWAY);
  return (
    <View style={[styles.notice, styles.away]}>
      <Text allowFontScaling={false} numberOfLines={2} style={[styles.text, styles.awayText]}>
        {AWAY}
      </Text>
      <OtherThumbButton
        accessibilityRole="button"
        accessibilityLabel="Buradayım"
        hitSlop={7}
        onPress={markBack}
        style={({ pressed }) => [styles.back, pressed && styles.pressed]}
      >
        <Text allowFontScaling={false} style={styles.backText}>
          Buradayım
        </Text>
      </OtherThumbButton>
    </View>
  );
}

const READ_MS = 6000;

/** For a table whose notices lie over buttons: it goes when there was time to read it, and comes anew when the clock plays again. */
export function LateNotice({ onTurn }: { onTurn: boolean }) {
  const [isRead, setRead] = useState(false);
  const isWatched = useIsWatched();
  useEffect(() => {
    if (!onTurn) setRead(false);
  }, [onTurn]);
  useEffect(() => {
    if (isRead || !isWatched) return;
    const timer = setTimeout(setRead, READ_MS, true);
    return () => clearTimeout(timer);
  }, [isRead, isWatched]);
  useReadOut(!isRead && TOO_LATE);
  // A finger that was on its way to it has chosen none of the buttons that come to light.
  if (isRead) return <Shield />;
  return (
    <View style={[styles.notice, styles.away]}>
      <Text allowFontScaling={false} numberOfLines={2} style={[styles.text, styles.awayText]}>
        {TOO_LATE}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', height: NOTICE_HEIGHT, pointerEvents: 'box-none' },
  notice: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingLeft: 10,
    paddingRight: 3,
    // What lies below shows through no corner.
    borderRadius: 11,
  },
  text: { flex: 1, fontSize: 12, lineHeight: 15, fontWeight: '700' },
  lost: { backgroundColor: '#FEF3C7' },
  lostText: { color: '#92400E' },
  away: { backgroundColor: '#FFE4E0' },
  awayText: { color: '#7F2318' },
  back: {
    height: 30,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 9,
    backgroundColor: '#E85D4C',
  },
  pressed: { opacity: 0.75 },
  backText: { color: '#FFFFFF', fontSize: 12, fontWeight: '800' },
});
