/*
 * Builds the player's own profile tab, or a page that asks for a login if nobody is signed in. The
 * signed-in page reads the user once and passes that record down to the header block, the league
 * card and the rank sheet, so they agree with each other. It also holds the state for the two
 * overlays, the photo preview and the rank sheet, which the blocks open through callbacks. Other
 * cards and rows lead to further screens or start an account link, a logout or a first photo
 * upload.
 */
import { useMemo, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { type AccountLinkNavigation, openAccountLink } from '../../account/guestGate';
import { useLogout } from '../../account/logout';
import { resolveAvatarUrl } from '../../core/avatarAddress';
import { matchStats } from '../../core/progression';
import { api } from '../../core/service/api';
import { useAppStore } from '../../core/store';
import { planDeals } from '../../economy/deals';
import { ApprovalNotice } from '../../ui/ApprovalNotice';
import { Avatar } from '../../ui/Avatar';
import { AvatarPreviewModal } from '../../ui/AvatarPreviewModal';
import { PrimaryButton, ScalePress } from '../../ui/Buttons';
import { column } from '../../ui/column';
import { FitText } from '../../ui/FitText';
import { formatNumber } from '../../ui/format';
import { HeaderGearIcon, type HeaderNavigationProp, ScreenHeaderRight } from '../../ui/HeaderActions';
import { useAppSafeArea } from '../../ui/insets';
import { RankEmblem } from '../../ui/Rank';
import { ScreenStatusBar } from '../../ui/ScreenStatusBar';
import { TabBottomSpacer } from '../../ui/TabBottomSpacer';
import { aboveShadowsStyle, colors, shadows, spacing } from '../../ui/theme';
import { useOwnUser } from '../../ui/useOwnUser';
import { usePhotoUpload } from '../../ui/usePhotoUpload';
import { VipBadge } from '../../ui/Vip';
import { shortPlayerId } from '../kit/shortPlayerId';
import { ChipStoreCard, GuestUpgradeCard, VipUpsellCard } from './ProfileCards';
import { PIcon, type ProfileIconName } from './profileArt';
import { RankSheet, type UserWithoutChips, useRankProgress } from './RankSheet';
import { ProfileViewersCard } from './viewers';

interface ProfileScreenProps {
  /**
   * Joins what the header, the account link and this page each need, so the one `navigation`
   * object can be passed on to all of them without a cast. The overloads tie the parameters to the
   * route: `FollowList` can't be opened without a `kind`, while `Shop` works with or without a
   * section.
   */
  navigation: HeaderNavigationProp &
    AccountLinkNavigation & {
      navigate(route: 'ProfileEdit' | 'Settings' | 'Gallery' | 'ProfileViewers' | 'VipMembership' | 'LoginSheet'): void;
      navigate(route: 'FollowList', params: { kind: 'followers' | 'following' }): void;
      navigate(route: 'Shop', params?: { section: 'subs' }): void;
    };
}

/** The “Profil” tab, with the player's own profile. */
export function ProfileScreen({ navigation }: ProfileScreenProps) {
  // Picks a whole component instead of branching inside one, so the user data, logout and overlay
  // hooks of `Member` run only for a signed-in player, and its state goes away at logout.
  const signedIn = useAppStore((state) => state.isAuthenticated);
  return (
    <>
      {/* The status bar needs dark text, because the page is light up to its top edge. */}
      <ScreenStatusBar barStyle="dark-content" />
      {signedIn ? <Member navigation={navigation} /> : <SignedOut navigation={navigation} />}
    </>
  );
}

function Head({ navigation, masked }: { navigation: HeaderNavigationProp; masked?: boolean }) {
  return (
    <View style={styles.head}>
      <Text accessibilityRole="header" style={styles.pageTitle}>
        Profil
      </Text>
      <ScreenHeaderRight navigation={navigation} masked={masked} />
    </View>
  );
}

/**
 * Reads no user data. Its top padding, inset plus 8, is the same as in `Member`, so the title
 * stays in place when the player signs in.
 */
function SignedOut({ navigation }: ProfileScreenProps) {
  const { top } = useAppSafeArea();
  return (
    <View style={[styles.content, { paddingTop: top + 8 }]}>
      <Head navigation={navigation} masked />
      <View style={styles.nobody}>
        <Text style={styles.nobodySign}>?</Text>
      </View>
      <Text style={[styles.name, styles.centred]}>Misafir</Text>
      <Text style={[styles.muted, styles.centred]}>Profil fotoğrafı, galeri ve istatistiklerin için giriş yap.</Text>
      <PrimaryButton title="Giriş Yap" onPress={() => navigation.navigate('LoginSheet')} />
    </View>
  );
}

/** Returns the approved photos in the player's gallery, which leaves out the profile photo. */
const galleryOf = ({ photos, avatarUrl }: UserWithoutChips): string[] =>
  photos.filter((photo) => photo.trim() !== '' && photo !== avatarUrl.trim());

/**
 * Some parts depend on more than one condition. The card for the first photo needs both an empty
 * gallery and no pending photos, so it goes away once an upload waits for approval. The menu row
 * for linking leaves guests out, because the guest card already offers them the same action. The
 * viewers card has the user id as its `key`, so a change of account mounts a new one instead of
 * keeping the old account's state.
 */
function Member({ navigation }: ProfileScreenProps) {
  const { top } = useAppSafeArea();
  // Leaves the chip balance out of the record, so nothing that gets `user` from here can depend on
  // it. The type `UserWithoutChips` makes the compiler enforce this.
  const user = useOwnUser<UserWithoutChips>(({ chips, ...profile }) => profile);
  const subscriptions = useAppStore((state) => state.subscriptions);
  // The best saving among the plans, in percent. Plans with 20, no deal and 45 give 45. Without
  // plans the leading 0 remains, and the VIP card then shows no badge.
  const savePct = useMemo(
    () => Math.max(0, ...planDeals(subscriptions).plans.map(({ deal }) => deal?.pct ?? 0)),
    [subscriptions],
  );
  const { needsLink, confirmLogout } = useLogout(navigation);
  // One value for both overlays, so they can't be open together; undefined means that both are
  // closed.
  const [openOverlay, setOpenOverlay] = useState<'photo' | 'ranks'>();
  const close = () => setOpenOverlay(undefined);
  // The defaults cover fields missing from the record. `pendingPhotos` needs one because its
  // length is read below.
  const { isGuest = false, isVip = false, pendingAvatar, pendingPhotos = [] } = user;
  const gallery = galleryOf(user);
  const linkAccount = () => openAccountLink(navigation);
  // A photo that awaits approval comes first, so the player sees the new picture right away. `||`
  // also skips an empty string, which `??` would keep. The header block and the preview get the
  // same address.
  const photo = pendingAvatar || resolveAvatarUrl(user);
  return (
    <>
      <ScrollView
        bounces={false}
        overScrollMode="never"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingTop: top + 8, paddingBottom: 4 }]}
      >
        <Head navigation={navigation} />
        <Hero
          user={user}
          photo={photo}
          photos={gallery.length}
          navigation={navigation}
          onPreview={() => setOpenOverlay('photo')}
        />
        {isGuest ? <GuestUpgradeCard onPress={linkAccount} /> : null}
        {pendingAvatar ? (
          <ApprovalNotice body="Profil fotoğrafın admin onayına sunuldu. Onaylanınca bildirim alacaksın." />
        ) : null}
        <ProfileViewersCard key={user.id} onOpen={() => navigation.navigate('ProfileViewers')} />
        <VipUpsellCard
          vip={isVip}
          savePct={savePct}
          onPress={() =>
            isVip ? navigation.navigate('VipMembership') : navigation.navigate('Shop', { section: 'subs' })
          }
        />
        <ChipStoreCard onPress={() => navigation.navigate('Shop')} />
        {gallery.length === 0 && pendingPhotos.length === 0 ? <FirstPhotoCard /> : null}
        <LeagueProgressCard user={user} onPress={() => setOpenOverlay('ranks')} />
        <View style={styles.menu}>
          {needsLink && !isGuest ? (
            <MenuRow icon="link" label="Hesabını bağla" hint="Google ya da Facebook ekle" onPress={linkAccount} />
          ) : null}
          <MenuRow icon="edit" label="Profili düzenle" onPress={() => navigation.navigate('ProfileEdit')} />
          <MenuRow icon="gear" label="Ayarlar" onPress={() => navigation.navigate('Settings')} />
          <MenuRow icon="logout" label="Çıkış yap" danger last onPress={() => confirmLogout({ ask: true })} />
        </View>
        <Text selectable style={[styles.muted, styles.centred]}>{`Kullanıcı ID · ${shortPlayerId(user.id, 10)}`}</Text>
        <TabBottomSpacer />
      </ScrollView>
      <AvatarPreviewModal visible={openOverlay === 'photo'} uri={photo} onClose={close} />
      <RankSheet visible={openOverlay === 'ranks'} user={user} onClose={close} />
    </>
  );
}

interface HeroProps extends ProfileScreenProps {
  user: UserWithoutChips;
  /**
   * Already resolved by `Member`, and possibly still awaiting approval.
   */
  photo: string;
  /**
   * The number of approved gallery photos; the profile photo and pending photos don't count.
   */
  photos: number;
  onPreview: () => void;
}

/**
 * The avatar has two press targets: the ring opens the preview and the small camera button opens
 * the edit screen. The button comes after the ring and is positioned absolutely, so it lies on top
 * where they overlap. The age sits inside the name's text, so both shrink together on a narrow
 * screen; a name with age 24 ends in `, 24`, and age 0 or less adds nothing.
 */
function Hero({ user, photo, photos, navigation, onPreview }: HeroProps) {
  // The default of 1 covers a missing level; `Math.max` below also lifts a stored 0 or a negative
  // number to 1.
  const { name, age, gender, rank, level = 1, city, isVip, followers, following } = user;
  const { label } = useRankProgress(user);
  return (
    <View style={styles.hero}>
      <View>
        <ScalePress
          accessibilityLabel="Profil fotoğrafını büyüt"
          onPress={onPreview}
          style={[styles.ring, isVip && styles.gold]}
        >
          <Avatar uri={photo} gender={gender} size={92} />
        </ScalePress>
        <ScalePress
          accessibilityLabel="Profil fotoğrafını değiştir"
          hitSlop={8}
          onPress={() => navigation.navigate('ProfileEdit')}
          style={styles.camera}
        >
          <PIcon name="camera" size={16} color="#FFFFFF" />
        </ScalePress>
      </View>
      <View style={styles.nameLine}>
        <FitText minimumFontScale={0.75} style={styles.name}>
          {name}
          {age > 0 ? <Text style={styles.age}>{`, ${age}`}</Text> : null}
        </FitText>
        {isVip ? <VipBadge /> : null}
      </View>
      <View style={styles.tags}>
        <View style={styles.tag}>
          <RankEmblem rank={rank} size={17} />
          <Text style={styles.tagText}>{label}</Text>
        </View>
        <View style={styles.tag}>
          <PIcon name="star" size={13} color="#E9A820" />
          <Text style={styles.tagText}>{`Seviye ${Math.max(1, level)}`}</Text>
        </View>
        {city ? (
          <View style={styles.tag}>
            <PIcon name="pin" size={14} color={colors.textMuted} />
            <Text numberOfLines={1} style={styles.tagText}>
              {city}
            </Text>
          </View>
        ) : null}
      </View>
      <View style={styles.counts}>
        <CountCell value={photos} label="Fotoğraf" onPress={() => navigation.navigate('Gallery')} />
        <CountCell
          value={followers}
          label="Takipçi"
          onPress={() => navigation.navigate('FollowList', { kind: 'followers' })}
        />
        <CountCell
          value={following}
          label="Takip"
          onPress={() => navigation.navigate('FollowList', { kind: 'following' })}
        />
      </View>
    </View>
  );
}

/**
 * The visible number goes through `formatNumber`, but the accessibility label carries the plain
 * one, as in `Takipçi: 1250`.
 */
const CountCell = ({ value, label, onPress }: { value: number; label: string; onPress: () => void }) => (
  <ScalePress accessibilityLabel={`${label}: ${value}`} onPress={onPress} style={styles.cell}>
    <Text style={styles.cellValue}>{formatNumber(value)}</Text>
    <FitText style={styles.muted}>{label}</FitText>
  </ScalePress>
);

/**
 * Being its own component, it runs the upload hook only while the card is on the page. While
 * `busy` is true, the card takes no presses, so a second upload can't start from it, and the
 * spinner replaces the plus sign inside a box of fixed size, so nothing moves.
 */
function FirstPhotoCard() {
  const { busy, add } = usePhotoUpload(api.uploadGallery, { title: 'Galeriye fotoğraf ekle' });
  return (
    <ScalePress
      accessibilityLabel="İlk fotoğrafını ekle"
      aria-busy={busy}
      disabled={busy}
      onPress={() => void add()}
      style={styles.firstPhoto}
    >
      <View style={styles.plus}>
        {busy ? <ActivityIndicator color={colors.primary} /> : <PIcon name="plus" size={22} color={colors.primary} />}
      </View>
      <View style={styles.flexible}>
        <Text style={styles.cardTitle}>İlk fotoğrafını ekle</Text>
        <Text style={styles.muted}>Fotoğrafı olan profillere çok daha fazla bakılıyor.</Text>
      </View>
      <PIcon name="chevron" color={colors.textLight} />
    </ScalePress>
  );
}

/**
 * Shows the way to the next league as text, number and bar. In the highest league `next` is empty,
 * so the text says so instead of naming a league and the missing LP. `winRate` is printed directly
 * behind a percent sign, so `matchStats` must deliver it as a percentage, unlike `progress`, which
 * is a fraction.
 */
function LeagueProgressCard({ user, onPress }: { user: UserWithoutChips; onPress: () => void }) {
  const { label, next, lp, left, progress } = useRankProgress(user);
  const { games, wins, winRate } = matchStats(user);
  // A `progress` of 0.426 gives 43. The bar is never narrower than 3%, so it stays visible at the
  // start: at 0.01 the number reads `%1` but the bar fills 3%. Rounding also means that 0.996
  // already reads `%100`.
  const percent = Math.round(progress * 100);
  return (
    <ScalePress activeScale={0.98} accessibilityLabel="Lig yolculuğunu aç" onPress={onPress} style={styles.card}>
      <View style={styles.line}>
        <View style={styles.emblem}>
          <RankEmblem rank={user.rank} size={34} />
        </View>
        <View style={styles.flexible}>
          <View style={styles.titleLine}>
            <Text numberOfLines={1} style={styles.cardTitle}>{`${label} Lig`}</Text>
            <Text style={styles.lp}>{`${formatNumber(lp)} LP`}</Text>
          </View>
          <FitText minimumFontScale={0.8} style={styles.muted}>
            {next ? `${next.label} ligine ${formatNumber(left)} LP kaldı` : 'En yüksek ligdesin'}
          </FitText>
        </View>
        <Text style={styles.percent}>{`%${percent}`}</Text>
      </View>
      <View style={styles.track}>
        <View style={[styles.fill, { width: `${Math.max(3, percent)}%` }]} />
      </View>
      <FitText minimumFontScale={0.8} style={styles.muted}>
        {`${formatNumber(games)} oyun · ${formatNumber(wins)} galibiyet · %${winRate} kazanma`}
      </FitText>
    </ScalePress>
  );
}

interface MenuRowProps {
  /**
   * `gear` is listed apart because the row draws it with `HeaderGearIcon` instead of `PIcon`.
   */
  icon: ProfileIconName | 'gear';
  label: string;
  hint?: string;
  onPress: () => void;
  /**
   * Marks an action instead of a way to another screen: the row turns red and loses its chevron.
   */
  danger?: boolean;
  /**
   * Drops the divider. The caller must set it, since a row doesn't know its position.
   */
  last?: boolean;
}

function MenuRow({ icon, label, hint, onPress, danger = false, last = false }: MenuRowProps) {
  const color = danger ? '#DC2626' : colors.primaryDark;
  return (
    <ScalePress
      activeScale={0.98}
      accessibilityLabel={label}
      onPress={onPress}
      style={[styles.row, !last && styles.divided]}
    >
      <View style={[styles.well, danger && styles.dangerWell]}>
        {icon === 'gear' ? <HeaderGearIcon size={17} color={color} /> : <PIcon name={icon} color={color} />}
      </View>
      <View style={styles.flexible}>
        <Text style={[styles.rowText, { color }]}>{label}</Text>
        {hint ? (
          <Text numberOfLines={1} style={styles.muted}>
            {hint}
          </Text>
        ) : null}
      </View>
      {danger ? null : <PIcon name="chevron" color={colors.textLight} />}
    </ScalePress>
  );
}

/**
 * Some sizes depend on each other. The 102 ring around the 92 avatar leaves a rim of 5 on each
 * side, which is white or, for VIP members, gold; a different avatar size needs a new ring size
 * and a radius of half of it. The signed-out circle has the avatar's 92 too. `fill` has the height
 * of `track`, whose `overflow: 'hidden'` clips the bar at the rounded ends.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  content: { ...column, gap: 12, paddingHorizontal: spacing.lg },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: spacing.md },
  pageTitle: { flexShrink: 1, color: colors.text, fontSize: 26, lineHeight: 36, fontWeight: '800' },
  centred: { textAlign: 'center' },
  muted: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17 },
  nobody: {
    width: 92,
    height: 92,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: spacing.xxxl,
    borderRadius: 46,
    borderWidth: 2,
    borderStyle: 'dashed',
    borderColor: colors.textLight,
  },
  nobodySign: { color: colors.textLight, fontSize: 40, lineHeight: 50, fontWeight: '800' },
  hero: { alignItems: 'center', gap: 8, paddingTop: 4, paddingBottom: 4 },
  ring: {
    width: 102,
    height: 102,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 51,
    backgroundColor: '#FFFFFF',
    ...shadows.card,
  },
  gold: { backgroundColor: '#F4C95D' },
  camera: {
    position: 'absolute',
    right: 0,
    bottom: 2,
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    borderWidth: 2,
    borderColor: '#FFFFFF',
    backgroundColor: colors.primary,
    ...aboveShadowsStyle,
  },
  nameLine: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, color: colors.text, fontSize: 21, lineHeight: 27, fontWeight: '800' },
  age: { fontWeight: '500' },
  tags: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 6 },
  tag: {
    maxWidth: '100%',
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    borderRadius: 14,
    backgroundColor: '#E6EAF2',
  },
  tagText: { flexShrink: 1, color: colors.text, fontSize: 12, lineHeight: 16, fontWeight: '700' },
  counts: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    marginTop: 6,
    borderRadius: 20,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  cell: { flex: 1, alignItems: 'center', paddingVertical: 12, paddingHorizontal: 4 },
  cellValue: { color: colors.text, fontSize: 18, lineHeight: 24, fontWeight: '800', fontVariant: ['tabular-nums'] },
  firstPhoto: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: 22,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: '#F0AFA4',
    backgroundColor: '#FFF9F7',
  },
  plus: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: '#FFE7E2',
  },
  card: { gap: 10, padding: spacing.lg, borderRadius: 22, backgroundColor: colors.surface, ...shadows.soft },
  cardTitle: { flexShrink: 1, color: colors.text, fontSize: 15.5, lineHeight: 21, fontWeight: '800' },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  emblem: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: colors.bgMint,
  },
  lp: {
    flexShrink: 0,
    paddingHorizontal: 7,
    borderRadius: 10,
    overflow: 'hidden',
    color: '#A35A10',
    fontSize: 11,
    lineHeight: 19,
    fontWeight: '800',
    backgroundColor: '#FDEBD5',
  },
  percent: { color: colors.text, fontSize: 21, fontWeight: '900', fontVariant: ['tabular-nums'] },
  track: { height: 7, overflow: 'hidden', borderWidth: 0, borderRadius: 4, backgroundColor: '#E9EDF4' },
  fill: { height: 7, borderRadius: 4, backgroundColor: '#F08A2E' },
  menu: { paddingHorizontal: spacing.lg, borderRadius: 22, backgroundColor: colors.surface, ...shadows.soft },
  row: { minHeight: 58, flexDirection: 'row', alignItems: 'center', gap: spacing.md, paddingVertical: 9 },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.border },
  well: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: colors.bgMint,
  },
  dangerWell: { backgroundColor: '#FDECEC' },
  rowText: { fontSize: 15, lineHeight: 20, fontWeight: '700' },
});
