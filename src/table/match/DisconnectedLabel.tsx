import { StyleSheet, Text, View } from 'react-native';

/**
 * Label at the bottom of a player's avatar while their phone is disconnected. The avatar is also paler than the others.
 */
export const DisconnectedLabel = () => (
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
