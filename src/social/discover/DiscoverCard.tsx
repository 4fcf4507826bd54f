/*
 * Draws one player of the discover list as a tappable card, and works out the card size that the
 * loading placeholder shares. One flag, `locked`, is derived from the player, the viewer's id and
 * the viewer's VIP state. It decides the picture, the name, the texts read aloud and where taps
 * go, so a change to one of these must respect it in the others. The card doesn't navigate or
 * write to the store. It passes taps to the callbacks it was given.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { AppGradient } from '../../ui/AppGradient';
import { LockGlyph } from '../../ui/Avatar';
import { avatarSource } from '../../ui/avatarSource';
import { useColumnWidth } from '../../ui/column';
import { FitText } from '../../ui/FitText';
import { LineIcon } from '../../ui/LineIcon';
import { MotionPressable } from '../../ui/motion';
import { Picture } from '../../ui/Picture';
import { colors } from '../../ui/theme';
import { VipBadge, VipCrown } from '../../ui/Vip';
import { BlurredPhoto, isVipLocked, maskName, useViewerVip, VipBlurPhoto } from './vipLock';

/**
 * The margin and the gap repeat the 20 and 12 in the row styles of the list and of the placeholder
 * grid. Change them together, or two cards no longer fill a row exactly.
 */
const PAGE_MARGIN = 20;
const GAP = 12;
const CROWN_SIZE = 44;
/**
 * Must stay a six-digit hex colour, because the fade below appends two alpha digits to it: `00` is
 * transparent and `33` is 20% opaque.
 */
const BACKGROUND = '#121B2E';

/** Returns the size of a card. Two fit side by side. */
export function useDiscoverCardSize() {
  // A column 390 wide gives (390 - 40 - 12) / 2 = 169. The height would be about 242, so the
  // minimum of 244 applies. A column 452 wide gives cards of 200 by 286.
  const width = (useColumnWidth() - 2 * PAGE_MARGIN - GAP) / 2;
  return { width, height: Math.max(244, width * 1.43) };
}

interface DiscoverCardProps {
  user: User;
  /** Blurs the photo. The photo of a hidden VIP member is always blurred, and more strongly. */
  blur?: boolean;
  /**
   * The callbacks receive the player, so the list can give the same functions to all cards. With a
   * new closure per card, `memo` would not save any rendering.
   */
  onPress: (user: User) => void;
  onMessage: (user: User) => void;
  onLocked: () => void;
}

/** Shows a player to meet. Hides who a VIP member is from players who aren't VIP members. */
export const DiscoverCard = memo(function DiscoverCard({
  user,
  blur = false,
  onPress,
  onMessage,
  onLocked,
}: DiscoverCardProps) {
  const viewerIsVip = useViewerVip();
  const viewerId = useAppStore((state) => state.user.id);
  const size = useDiscoverCardSize();
  // A VIP member's own card isn't locked, which is why the viewer's id is needed here.
  const locked = isVipLocked(user, viewerIsVip, viewerId);
  const { name, age, city, avatarUrl, gender, online, isVip, popular } = user;
  // Shorter than the card, to show the name below the face rather than on it.
  const photo = { width: size.width, height: Math.round(1.12 * size.width) };
  const shownName = locked ? maskName(name) : name;
  // Later siblings are drawn over earlier ones, so the order is picture, fade, crown, shade, gold
  // frame, marks and foot. With a width of 169 the photo is 189 high. The fade then starts at 95.5
  // and ends at 190, one point below the photo, so it covers the photo's lower edge. A locked
  // picture fills the whole card and needs no fade. The empty view for an offline player keeps the
  // badge on the right. An age of 0 counts as unknown and is left out.
  return (
    <MotionPressable
      // Not a button, because a button must not contain another one.
      accessibilityRole="link"
      accessibilityLabel={locked ? 'VIP üye, gizli profil' : [name, age || '', city].filter(Boolean).join(', ')}
      activeOpacity={0.9}
      onPress={() => (locked ? onLocked() : onPress(user))}
      style={[styles.card, size]}
    >
      <View style={styles.layer}>
        {locked ? (
          <VipBlurPhoto uri={avatarUrl} gender={gender} {...size} />
        ) : blur ? (
          <BlurredPhoto uri={avatarUrl} gender={gender} {...photo} scaleDown={8} frost="rgba(15,23,42,0.18)" />
        ) : (
          <Picture source={avatarSource(avatarUrl, gender)} style={[photo, styles.photo]} />
        )}
        {locked ? null : (
          <AppGradient
            // The fade starts slowly. If it were even, its upper edge would be visible.
            colors={[`${BACKGROUND}00`, `${BACKGROUND}33`, BACKGROUND]}
            locations={[0, 0.4, 1]}
            style={[styles.fade, { height: photo.height / 2, top: photo.height / 2 + 1 }]}
          />
        )}
      </View>
      {locked ? (
        <View style={[styles.crown, { height: 0.62 * size.height }]}>
          <VipCrown size={CROWN_SIZE} />
        </View>
      ) : null}
      <AppGradient
        colors={['rgba(9,18,34,0)', 'rgba(0,0,0,0.15)', 'rgba(9,18,34,0.96)']}
        locations={[0.35, 0.6, 1]}
        style={styles.layer}
      />
      {isVip ? <View style={[styles.layer, styles.gold]} /> : null}
      <View style={styles.marks}>
        {online ? (
          <View style={styles.online}>
            <View style={styles.dot} />
            <Text numberOfLines={1} style={styles.markText}>
              Çevrimiçi
            </Text>
          </View>
        ) : (
          <View />
        )}
        {isVip ? <VipBadge /> : popular ? <PopularMark /> : null}
      </View>
      <View style={styles.foot}>
        <View style={styles.nameLine}>
          <Text numberOfLines={1} style={styles.name}>
            {shownName}
          </Text>
          {age && !locked ? <Text style={[styles.name, styles.age]}>{age}</Text> : null}
        </View>
        <Text numberOfLines={1} style={styles.city}>
          {locked ? 'VIP üye · gizli profil' : `📍 ${city}`}
        </Text>
        <MotionPressable
          accessibilityLabel={locked ? "VIP'leri görmek için VIP ol" : `${name} kişisine mesaj gönder`}
          activeOpacity={0.9}
          onPress={() => (locked ? onLocked() : onMessage(user))}
          style={styles.button}
        >
          {locked ? <LockGlyph size={14} color={colors.primaryDark} /> : <PlaneIcon />}
          <FitText minimumFontScale={0.8} style={styles.buttonText}>
            {locked ? 'VIP ile gör' : 'Mesaj Gönder'}
          </FitText>
        </MotionPressable>
      </View>
    </MotionPressable>
  );
});

/**
 * `popular` must come after `markText`, because it replaces the colour and the line height. The
 * line height of 20 equals the height, which centres the text.
 */
const PopularMark = () => (
  <FitText minimumFontScale={0.8} style={[styles.markText, styles.popular]}>
    🔥 Popüler
  </FitText>
);

/**
 * The path has two parts: the closed outline of the plane, and the fold from its tip to the inner
 * corner.
 */
const PlaneIcon = () => (
  <LineIcon size={15} color={colors.primaryDark} d="M21 3 L3 10.5 L10 13.5 L13.5 21 Z M21 3 L10 13.5" />
);

/**
 * `layer` lets touches through. Without that, the shade and the gold frame would lie over the card
 * and could take its taps.
 */
const styles = StyleSheet.create({
  card: { overflow: 'hidden', borderWidth: 0, borderRadius: 24, backgroundColor: BACKGROUND },
  // Shown until the photo has loaded.
  photo: { backgroundColor: '#3A4B7A' },
  fade: { position: 'absolute', left: 0, right: 0 },
  gold: { borderRadius: 24, borderWidth: 2, borderColor: '#E9B949' },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  crown: { position: 'absolute', left: 0, right: 0, alignItems: 'center', justifyContent: 'center' },
  marks: {
    position: 'absolute',
    top: 12,
    left: 12,
    right: 12,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 4,
  },
  online: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    height: 20,
    paddingHorizontal: 6,
    borderRadius: 10,
    backgroundColor: '#FFFFFF',
  },
  dot: { width: 7, height: 7, borderRadius: 4, backgroundColor: '#22A565' },
  markText: { color: colors.text, fontSize: 9.5, lineHeight: 13, fontWeight: '700' },
  popular: {
    flexShrink: 1,
    height: 20,
    paddingHorizontal: 6,
    borderRadius: 10,
    overflow: 'hidden',
    color: '#FFFFFF',
    lineHeight: 20,
    backgroundColor: 'rgba(232,93,76,0.94)',
  },
  foot: { position: 'absolute', left: 10, right: 10, bottom: 10 },
  nameLine: { flexDirection: 'row', gap: 5, paddingHorizontal: 2 },
  name: { flexShrink: 1, color: '#FFFFFF', fontSize: 16, lineHeight: 21, fontWeight: '800' },
  age: { flexShrink: 0, fontWeight: '500' },
  city: { marginTop: 1, paddingHorizontal: 2, color: 'rgba(255,255,255,0.84)', fontSize: 12, lineHeight: 17 },
  button: {
    minHeight: 42,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    marginTop: 8,
    paddingHorizontal: 8,
    borderRadius: 15,
    backgroundColor: '#FFFFFF',
  },
  buttonText: { flexShrink: 1, color: colors.primaryDark, fontSize: 13, lineHeight: 18, fontWeight: '800' },
});
