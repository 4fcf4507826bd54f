import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { markBack } from '../../core/service/gameSession';
import { TURN_TIMED_OUT_TEXT } from '../../core/service/onlineConnection';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { TapShield } from '../../ui/TapShield';
import { colors } from '../../ui/theme';
import { useIsScreenVisible } from '../../ui/useIsScreenVisible';
import { useReadOut } from '../../ui/useReadOut';

export const TABLE_BAR_NOTICE_HEIGHT = 36;

interface TableBarNoticeProps {
  place: object;
  children: ReactNode;
}

/**
 * Covers part of a table's bar with a notice about a lost connection or missed turns. Pushing the table down instead
 * would move it under the player's finger.
 */
export const TableBarNotice = ({ place, children }: TableBarNoticeProps) => (
  <View style={[styles.place, place]}>{children}</View>
);

export function ConnectionLostNotice({ text }: { text: string }) {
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

const AWAY_TEXT = 'Sen yokken sıran otomatik oynandı.';

export function YouWereAwayNotice() {
  useReadOut(AWAY_TEXT);
  return (
    <View style={[styles.notice, styles.away]}>
      <Text allowFontScaling={false} numberOfLines={2} style={[styles.text, styles.awayText]}>
        {AWAY_TEXT}
      </Text>
      <MultiTouchButton
        accessibilityRole="button"
        accessibilityLabel="Buradayım"
        hitSlop={7}
        onPress={markBack}
        style={({ pressed }) => [styles.back, pressed && styles.pressed]}
      >
        <Text allowFontScaling={false} style={styles.backText}>
          Buradayım
        </Text>
      </MultiTouchButton>
    </View>
  );
}

const READ_MS = 6000;

/**
 * Tells the player that their time ran out and their turn was played automatically. At a tile table, notices cover
 * buttons, so this one disappears after `READ_MS`. It reappears if the player's time runs out again.
 */
export function MissedTurnNotice({ isOnTurn }: { isOnTurn: boolean }) {
  const [isRead, setRead] = useState(false);
  const isScreenVisible = useIsScreenVisible();
  useEffect(() => {
    if (!isOnTurn) setRead(false);
  }, [isOnTurn]);
  useEffect(() => {
    if (isRead || !isScreenVisible) return;
    const timer = setTimeout(setRead, READ_MS, true);
    return () => clearTimeout(timer);
  }, [isRead, isScreenVisible]);
  useReadOut(!isRead && TURN_TIMED_OUT_TEXT);
  // Block a tap that was aimed at the notice and would now hit one of the buttons below it.
  if (isRead) return <TapShield />;
  return (
    <View style={[styles.notice, styles.away]}>
      <Text allowFontScaling={false} numberOfLines={2} style={[styles.text, styles.awayText]}>
        {TURN_TIMED_OUT_TEXT}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', height: TABLE_BAR_NOTICE_HEIGHT, pointerEvents: 'box-none' },
  notice: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingLeft: 10,
    paddingRight: 3,
    // With a larger radius, the start of the game's name, which the notice covers, would show at a corner.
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
    backgroundColor: colors.primary,
  },
  pressed: { opacity: 0.75 },
  backText: { color: '#FFFFFF', fontSize: 12, fontWeight: '800' },
});
