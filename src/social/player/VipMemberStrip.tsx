/*
 * Shows a golden strip with a crown and a short text on a VIP member's profile. The link to become
 * a member appears only if the caller passes `onJoin`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ScalePress } from '../../ui/Buttons';
import { VipCrown } from '../../ui/Vip';

/** Marks a VIP member. With `onJoin`, it also invites the viewer to become one. */
export const VipMemberStrip = ({ onJoin }: { onJoin?: () => void }) => (
  <View style={styles.strip}>
    <VipCrown size={20} />
    <Text numberOfLines={2} style={styles.text}>
      <Text style={styles.bold}>VIP üye</Text>
      {' · masada altın çerçeveyle oynar'}
    </Text>
    {onJoin ? (
      <ScalePress activeScale={0.95} hitSlop={8} accessibilityLabel="VIP ol" onPress={onJoin}>
        <Text style={styles.join}>Sen de VIP ol ›</Text>
      </ScalePress>
    ) : null}
  </View>
);

/**
 * The text takes the remaining width, which keeps the link at the right edge. One line needs 17 +
 * 16 + 2 = 35 points and gets the minimum of 42, while two lines let the strip grow to 52.
 */
const styles = StyleSheet.create({
  strip: {
    minHeight: 42,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#F2DDA4',
    backgroundColor: '#FFF8E5',
  },
  text: { flex: 1, color: '#7A5A1C', fontSize: 12.5, lineHeight: 17 },
  bold: { fontWeight: '800' },
  join: { color: '#A8660D', fontSize: 12.5, lineHeight: 17, fontWeight: '800' },
});
