/*
 * Chooses the picture and the name that stand for a notice, each with a fallback, so that a notice
 * with neither still has something to show.
 */
import { StyleSheet, View } from 'react-native';
import type { Notice } from '../../core/store/records';
import { Avatar } from '../../ui/Avatar';
import { AppLogo } from '../../ui/Buttons';
import { colors } from '../../ui/theme';

/** The picture of a notice, or the app's logo if it has none. */
export function NoticePicture({ notice, size, logo }: { notice: Notice; size: number; logo: number }) {
  // An empty address counts as missing, like undefined, and the sender's avatar comes before the
  // notice's own image.
  const picture = notice.actorAvatar || notice.imageUrl;
  if (picture) return <Avatar uri={picture} size={size} />;
  return (
    <View style={[styles.circle, { width: size, height: size, borderRadius: size / 2 }]}>
      <AppLogo width={logo} />
    </View>
  );
}

/**
 * An empty actorName falls through to the title as well.
 */
export const noticeName = ({ actorName, title }: Notice): string => actorName || title || 'Bildirim';

const styles = StyleSheet.create({
  circle: { alignItems: 'center', justifyContent: 'center', backgroundColor: colors.primaryDark },
});
