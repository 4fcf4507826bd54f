/*
 * Draws a player as a fixed-size photo card that can be pressed, with the name and age over a
 * darkened lower edge and a badge for popular players.
 */
import { memo } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import type { User } from '../core/store/records';
import { AppGradient } from '../ui/AppGradient';
import { avatarSource } from '../ui/avatarSource';
import { ScalePress } from '../ui/Buttons';
import { colors } from '../ui/theme';

interface PopularUserCardProps {
  user: User;
  /**
   * Receives no arguments, so the caller must bind the user itself. A function created anew on
   * each render makes the memo below render the card again.
   */
  onPress: () => void;
}

/** A card with a player's photo, name and age, for a row of players. */
export const PopularUserCard = memo(function PopularUserCard({ user, onPress }: PopularUserCardProps) {
  const { name, age, avatarUrl, gender, popular } = user;
  // The age is 0 if the player doesn't show it.
  const title = age > 0 ? `${name}, ${age}` : name;
  // Later siblings are painted over earlier ones, so the photo has to come first, with the badge
  // and the gradient after it.
  return (
    <ScalePress accessibilityLabel={title} onPress={onPress} style={styles.card}>
      <Image source={avatarSource(avatarUrl, gender)} resizeMode="cover" style={styles.photo} />
      {popular ? (
        <View style={styles.badge}>
          <Text style={styles.badgeText}>Popüler</Text>
        </View>
      ) : null}
      <AppGradient colors={['rgba(0,0,0,0)', 'rgba(0,0,0,0.7)']} style={styles.foot}>
        <Text numberOfLines={1} style={styles.name}>
          {title}
        </Text>
      </AppGradient>
    </ScalePress>
  );
});

/**
 * The photo repeats the card's 120 by 160 because it is positioned absolutely and gets no size
 * from the layout; change both together. The card's hidden overflow clips the photo to the rounded
 * corners.
 */
const styles = StyleSheet.create({
  card: { width: 120, height: 160, overflow: 'hidden', borderRadius: 18, backgroundColor: colors.border },
  photo: { position: 'absolute', width: 120, height: 160 },
  badge: {
    position: 'absolute',
    left: 8,
    top: 8,
    paddingVertical: 3,
    paddingHorizontal: 8,
    borderRadius: 999,
    backgroundColor: colors.primary,
  },
  badgeText: { color: '#FFFFFF', fontSize: 10, fontWeight: '800' },
  foot: { position: 'absolute', left: 0, right: 0, bottom: 0, paddingTop: 26, paddingBottom: 9, paddingHorizontal: 10 },
  name: { color: '#FFFFFF', fontSize: 13, fontWeight: '700' },
});
