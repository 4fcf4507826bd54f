/*
 * Shows the signed-in user's picture, name, rank and chips, offers account linking and logout, and
 * lets the user switch sounds, music and vibration. The user and the preferences are read from the
 * app store, so the screen follows changes made there. A switch first updates the preferences in
 * the store and then has them saved, whereas logout waits for a confirmation.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { type LinkNavigation, openAccountLink } from '../account/guestGate';
import { type AppPrefs, saveAppPrefs } from '../core/prefs';
import { useAppStore } from '../core/store';
import { groupDigits } from '../core/turkish';
import { Avatar } from '../ui/Avatar';
import { AppAlert } from '../ui/alert';
import { PrimaryButton } from '../ui/Buttons';
import { AnimatedCoin } from '../ui/Coin';
import type { HeaderNavigation } from '../ui/HeaderActions';
import { TAB_BAR_CONTENT_INSET } from '../ui/insets';
import { AnimatedBalance } from '../ui/motion';
import { RankBadge } from '../ui/Rank';
import { TabHeader } from '../ui/TabHeader';
import { Toggle } from '../ui/Toggle';
import { colors, radii, spacing } from '../ui/theme';
import { VipBadge, VipFrame } from '../ui/Vip';

/**
 * Restricts the switches to these preference keys, so a mistyped key in the table below fails type
 * checking.
 */
type SoundPref = 'sound' | 'gameSound' | 'music' | 'vibrate';

/**
 * The order here is the order on screen. A new switch needs its key in SoundPref and a row in this
 * table.
 */
const SWITCHES: [pref: SoundPref, label: string][] = [
  ['sound', 'Düğme sesleri'],
  ['gameSound', 'Oyun sesleri'],
  ['music', 'Müzik'],
  ['vibrate', 'Titreşim'],
];

/** Who plays on this phone, and what they hear. */
export function ProfileTab({ navigation }: { navigation: HeaderNavigation & LinkNavigation }) {
  const user = useAppStore((state) => state.user);
  const logout = useAppStore((state) => state.logout);
  // Both accounts must be linked before the link button disappears. With just one of them linked
  // it stays, titled "Hesap bağla" unless the user is a guest.
  const linked = user.linkedGoogle && user.linkedFacebook;
  const avatar = <Avatar uri={user.avatarUrl} gender={user.gender} size={88} />;
  // The same avatar element is used either way; VIP status just decides whether a frame is put
  // around it.
  const picture = user.isVip ? <VipFrame size={88}>{avatar}</VipFrame> : avatar;

  // Pressing the button merely opens the dialog. The store's logout is attached to the destructive
  // choice, so cancelling leaves the session as it is.
  const confirmLogout = () =>
    AppAlert.alert('Çıkış yap', 'Hesabından çıkılsın mı?', [
      { text: 'Vazgeç', style: 'cancel' },
      { text: 'Çıkış yap', style: 'destructive', onPress: logout },
    ]);

  return (
    <View style={styles.screen}>
      <TabHeader title="Profil" navigation={navigation} />
      <ScrollView contentContainerStyle={styles.content} showsVerticalScrollIndicator={false}>
        <View style={styles.card}>
          {picture}
          <View style={styles.nameRow}>
            <Text numberOfLines={1} style={styles.name}>
              {user.name}
            </Text>
            {user.isVip ? <VipBadge /> : null}
          </View>
          <RankBadge rank={user.rank} />
          <View style={styles.chips}>
            <AnimatedCoin size={26} />
            <AnimatedBalance value={user.chips} format={groupDigits} style={styles.chipsText} />
          </View>
        </View>
        {linked ? null : (
          <PrimaryButton
            title={user.isGuest ? 'Hesabını kaydet' : 'Hesap bağla'}
            variant="dark"
            onPress={() => openAccountLink(navigation)}
          />
        )}
        <View style={[styles.card, styles.switches]}>
          {SWITCHES.map(([pref, label]) => (
            <PrefSwitch key={pref} pref={pref} label={label} />
          ))}
        </View>
        <PrimaryButton title="Çıkış yap" variant="ghost" onPress={confirmLogout} />
      </ScrollView>
    </View>
  );
}

/**
 * Each switch subscribes to its own preference, which keeps the reading and writing of a key in
 * one place.
 */
function PrefSwitch({ pref, label }: { pref: SoundPref; label: string }) {
  // Anything but an explicit false counts as on, so a preference that was never set shows as
  // enabled.
  const on = useAppStore((state) => state.prefs[pref] !== false);
  const change = (value: boolean) => {
    // Holds just the changed key. Merging it into the latest prefs inside the updater keeps the
    // other preferences, even when two switches are flipped in quick succession.
    const changes: Partial<AppPrefs> = { [pref]: value };
    // The switch answers at once; the phone's store follows.
    useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, ...changes } }));
    // A failed save is swallowed to avoid an unhandled rejection; the store keeps the new value,
    // and the user gets no message.
    saveAppPrefs(changes).catch(() => undefined);
  };
  return (
    <View style={styles.switchRow}>
      <Text style={styles.switchLabel}>{label}</Text>
      <Toggle accessibilityLabel={label} value={on} onChange={change} />
    </View>
  );
}

/**
 * The switches style is applied after card in the same array, so its stretch alignment, zero gap
 * and smaller vertical padding win over the card's values.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: {
    gap: spacing.md,
    paddingHorizontal: spacing.lg,
    paddingTop: spacing.xs,
    paddingBottom: TAB_BAR_CONTENT_INSET,
  },
  card: {
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.xl,
    borderRadius: radii.xl,
    backgroundColor: colors.surface,
  },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  name: { flexShrink: 1, color: colors.text, fontSize: 20, fontWeight: '800' },
  chips: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  chipsText: { color: colors.primaryDark, fontSize: 18, fontWeight: '800', fontVariant: ['tabular-nums'] },
  switches: { alignItems: 'stretch', gap: 0, paddingVertical: spacing.sm },
  switchRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', minHeight: 48 },
  switchLabel: { color: colors.text, fontSize: 15, fontWeight: '600' },
});
