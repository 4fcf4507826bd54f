import { StyleSheet, Text, View } from 'react-native';

/** Lies at the foot of a player's picture, which is paler than the others, while their phone has no line. */
export const SeatLost = () => (
  <View style={styles.lost}>
    <Text allowFontScaling={false} style={styles.text}>
      kopuk
    </Text>
  </View>
);

const styles = StyleSheet.create({
  lost: {
    position: 'absolute',
    bottom: 0,
    alignSelf: 'center',
    paddingHorizontal: 6,
    borderRadius: 7,
    backgroundColor: '#475569',
  },
  text: { color: '#FFFFFF', fontSize: 9, lineHeight: 14, fontWeight: '700' },
});
