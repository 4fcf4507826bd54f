/*
 * Lays out one sheet for each background colour, with a cell for each entry of `TABLE_GIFTS`. A
 * gift added to that list appears here by itself.
 */
import { StyleSheet, Text, View } from 'react-native';
import { GiftIcon } from '../../table/GiftArt';
import { TABLE_GIFTS } from '../../table/gifts';

/**
 * Each size is also the React key of its icon, so none may occur twice.
 */
const SIZES = [28, 48, 96, 200];

/** All gifts in the sizes they are seen in, on the grounds they are seen on. */
export const GiftGallery = () => (
  <View>
    {['#FFFFFF', '#111C34'].map((ground) => (
      <View key={ground} style={[styles.sheet, { backgroundColor: ground }]}>
        {TABLE_GIFTS.map(({ id, label }) => (
          <View key={id} style={styles.gift}>
            <View style={styles.sizes}>
              {SIZES.map((size) => (
                <GiftIcon key={size} id={id} size={size} />
              ))}
            </View>
            <Text style={styles.label}>{label}</Text>
          </View>
        ))}
      </View>
    ))}
  </View>
);

/**
 * `flex-end` puts the icons of a gift on a common bottom edge, from 28 to 200.
 */
const styles = StyleSheet.create({
  sheet: { flexDirection: 'row', flexWrap: 'wrap', gap: 16, padding: 16 },
  gift: { alignItems: 'center' },
  sizes: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  label: { color: '#7F8BA3', fontSize: 11 },
});
