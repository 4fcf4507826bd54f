import { Image, StyleSheet, View } from 'react-native';
import { AppAlert } from '../../core/alert';
import { useAppStore } from '../../core/store';
import { upperTr } from '../../core/turkish';
import { avatarSource } from '../../ui/avatarSource';

interface Lockable {
  id?: string;
  isVip?: boolean;
  isMe?: boolean;
}

/**
 * Whether “Keşfet” hides who this player is. It hides the identity of VIP members from other players who aren't VIP
 * members.
 */
export function isVipLocked(user: Lockable | null | undefined, viewerIsVip: boolean, viewerId?: string): boolean {
  if (!user?.isVip || viewerIsVip) return false;
  return !user.isMe && !(viewerId && viewerId === user.id);
}

/** Returns the first character of a hidden player's name, in upper case and followed by asterisks. */
export function maskName(name: string | null | undefined): string {
  const [first = ''] = (name ?? '').trim();
  return `${upperTr(first)}***`;
}

export const useViewerVip = (): boolean => useAppStore((state) => state.isAuthenticated && Boolean(state.user.isVip));

export interface VipShopNavigation {
  navigate(route: 'Shop', params: { section: 'subs' }): void;
}

export function promptVipLocked(navigation: VipShopNavigation): void {
  AppAlert.alert('VIP üye', "VIP'leri görmek için VIP ol.", [
    { text: 'Vazgeç', style: 'cancel' },
    { text: 'VIP ol', onPress: () => navigation.navigate('Shop', { section: 'subs' }) },
  ]);
}

interface BlurredPhotoProps {
  uri: string;
  gender?: string;
  width: number;
  height: number;
  /** Factor by which the photo is shrunk before it is blurred. The larger, the less is visible. */
  scaleDown: number;
  frost: string;
}

/** Shows a blurred photo. Blurring it at a tiny size and then stretching it costs next to nothing. */
export function BlurredPhoto({ uri, gender, width, height, scaleDown, frost }: BlurredPhotoProps) {
  const small = {
    width: Math.max(3, Math.round(width / scaleDown)),
    height: Math.max(3, Math.round(height / scaleDown)),
  };
  const stretch = [{ scaleX: width / small.width }, { scaleY: height / small.height }];
  return (
    <View style={[styles.photo, { width, height }]}>
      <Image
        source={avatarSource(uri, gender)}
        resizeMode="cover"
        resizeMethod="resize"
        blurRadius={2}
        style={[small, { transform: stretch }]}
      />
      <View style={[StyleSheet.absoluteFill, { backgroundColor: frost }]} />
    </View>
  );
}

/** The strongly blurred photo of a VIP member whose identity “Keşfet” hides from the player. */
export const VipBlurPhoto = (props: Omit<BlurredPhotoProps, 'scaleDown' | 'frost'>) => (
  <BlurredPhoto {...props} scaleDown={18} frost="rgba(20,16,44,0.42)" />
);

const styles = StyleSheet.create({
  photo: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderWidth: 0,
    backgroundColor: '#3B3355',
    pointerEvents: 'none',
  },
});
