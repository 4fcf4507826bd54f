/*
 * Shows a player's page, a spinner or a "not found" text, depending on what `usePlayer` knows
 * about the id in the route. The page reads from the store whether the player is blocked and then
 * shows either the full profile or a card for unblocking. One `actions` object from
 * `usePlayerActions` serves the header, the content, the card and the menu sheet, so they share
 * its state. The content also owns the avatar preview and the full-screen viewer, which works on
 * its own copy of the gallery.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { api } from '../../core/service/api';
import { openReport } from '../../core/service/report';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { AppGradient } from '../../ui/AppGradient';
import { AvatarPreviewModal } from '../../ui/AvatarPreviewModal';
import { ScalePress } from '../../ui/Buttons';
import { column } from '../../ui/column';
import { GameIcon } from '../../ui/GameIcon';
import { HeaderRoundButton } from '../../ui/HeaderActions';
import { useAppSafeArea } from '../../ui/insets';
import { goBackOrToMain } from '../../ui/PageHeader';
import { useBottomInset } from '../../ui/pillInset';
import { colors } from '../../ui/theme';
import { CentredHeader } from '../kit/CentredHeader';
import { CallPlayerButtons, FollowButton } from './ActionButtons';
import { PlayerActionsSheet } from './PlayerActionsSheet';
import { galleryOf, PlayerGallery } from './PlayerGallery';
import { PlayerHeading, ProfileCountsRow } from './PlayerHeading';
import { PlayerPageIcon } from './PlayerPageIcon';
import { ProfileMediaViewer } from './ProfileMediaViewer';
import type { PlayerNavigation } from './playerNavigation';
import { usePlayer } from './usePlayer';
import { type PlayerActionsState, usePlayerActions } from './usePlayerActions';
import { VipMemberStrip } from './VipMemberStrip';

interface UserProfileScreenProps {
  navigation: PlayerNavigation;
  route: { params?: { userId?: string } };
}

/** Shows a player's profile. If the route changes to the next player, the profile is mounted again. */
export function UserProfileScreen({ navigation, route }: UserProfileScreenProps) {
  // A route without a player gives an empty id, which ends in the "not found" text.
  const userId = route.params?.userId ?? '';
  // The key discards all state of the previous player, such as an open preview or photo, when the
  // id changes.
  return <Profile key={userId} userId={userId} navigation={navigation} />;
}

/**
 * Whatever is known about the player comes first: the spinner and the "not found" text appear only
 * without a `player`.
 */
function Profile({ userId, navigation }: { userId: string; navigation: PlayerNavigation }) {
  const { player, isFullyLoaded, isMissing } = usePlayer(userId);
  if (player) return <Page player={player} isFullyLoaded={isFullyLoaded} navigation={navigation} />;
  return <NoPlayer isMissing={isMissing} onBack={() => goBackOrToMain(navigation)} />;
}

/**
 * Has its own back button, because the header with the player's name belongs to `Page`. The
 * spinner turns until `isMissing` is set. A later answer can still replace the text with the page,
 * since `Profile` decides anew on each render.
 */
function NoPlayer({ isMissing, onBack }: { isMissing: boolean; onBack: () => void }) {
  const { top, left } = useAppSafeArea();
  return (
    <View style={[styles.screen, { paddingTop: top + 6 }]}>
      <ScalePress accessibilityLabel="Geri" onPress={onBack} style={[styles.back, { marginLeft: left + 8 }]}>
        <Text style={styles.backText}>Geri</Text>
      </ScalePress>
      {isMissing ? (
        <Text style={styles.nobody}>Profil bulunamadı</Text>
      ) : (
        <ActivityIndicator color={colors.primary} size="large" style={styles.spinner} />
      )}
    </View>
  );
}

interface PageProps {
  player: User;
  /**
   * Goes to the heading, the counts and the gallery. `player` may so far hold just a name and a
   * photo from a list, and unknown values must not appear as real ones.
   */
  isFullyLoaded: boolean;
  navigation: PlayerNavigation;
}

/**
 * Background colours from top to bottom. Both lists end in the colour of the screen, so the wash
 * has no visible lower edge.
 */
const VIP_WASH = ['#F6DFA8', '#E9DAF7', '#F7F9FD'];
const WASH = ['#FFF4F0', '#F7F9FD'];

function Page({ player, isFullyLoaded, navigation }: PageProps) {
  const { id, name, isVip } = player;
  const { left, right } = useAppSafeArea();
  const end = useBottomInset();
  // Comes from the store and not from the player's record, so a block made elsewhere, for example
  // in a chat, swaps the content at once.
  const isBlocked = useAppStore(({ blockedUserIds }) => blockedUserIds.includes(id));
  // Called once here and passed down. If the menu and the blocked card each called it, they would
  // not share one `busy` state.
  const actions = usePlayerActions(player, navigation);
  // Runs in `Page` and not in `Profile`, so no visit is reported until there is a player to show.
  useVisit(id, actions.isOwn);
  // A blocked VIP member gets the plain background, in keeping with the card that hides the rest
  // of the profile.
  const isGolden = Boolean(isVip) && !isBlocked;
  return (
    <View style={styles.screen}>
      <AppGradient colors={isGolden ? VIP_WASH : WASH} style={styles.wash} />
      <CentredHeader title={name} onBack={() => goBackOrToMain(navigation)}>
        <HeaderRoundButton accessibilityLabel="Diğer seçenekler" onPress={actions.openMenu}>
          <PlayerPageIcon name="more" size={20} color={colors.primaryDark} strokeWidth={3.4} />
        </HeaderRoundButton>
      </CentredHeader>
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[
          styles.content,
          { paddingLeft: left + 20, paddingRight: right + 20, paddingBottom: end + 28 },
        ]}
      >
        {isBlocked ? (
          <BlockedCard name={name} actions={actions} />
        ) : (
          <Content player={player} isFullyLoaded={isFullyLoaded} navigation={navigation} actions={actions} />
        )}
      </ScrollView>
      <PlayerActionsSheet player={player} isBlocked={isBlocked} actions={actions} />
    </View>
  );
}

/** Reports a visit to the service each time a signed-in player opens somebody else's profile. */
function useVisit(playerId: string, isOwn: boolean) {
  // Only serves as a dependency of the effect below. The request itself doesn't contain it.
  const me = useAppStore(({ user }) => user.id);
  // biome-ignore lint/correctness/useExhaustiveDependencies(me): a player who signs in while the profile is open is another visitor
  useEffect(() => {
    // Reads the sign-in state when the effect runs, without subscribing to it. New data for the
    // same player doesn't count as another visit, because the effect depends on ids alone. A
    // failed report is dropped, since the page doesn't need its result.
    if (!isOwn && useAppStore.getState().isAuthenticated) api.profileView(playerId).catch(() => undefined);
  }, [playerId, isOwn, me]);
}

/** Milliseconds until the photo viewer has faded out and the report sheet opens. */
const VIEWER_OUT_MS = 250;

/**
 * Unmounts when the player is blocked, which also closes an open preview or photo.
 */
function Content({ player, isFullyLoaded, navigation, actions }: PageProps & { actions: PlayerActionsState }) {
  const { id, name, avatarUrl, isVip } = player;
  const { isOwn } = actions;
  // A viewer who is already a VIP member, or who looks at their own profile, sees the strip
  // without the invitation.
  const viewerIsVip = useAppStore(({ user }) => Boolean(user.isVip));
  const [isPreviewOpen, setPreviewOpen] = useState(false);
  // Counts within `viewerItems`, not within the live `items`. Null means that the viewer is
  // closed.
  const [openIndex, setOpenIndex] = useState<number | null>(null);
  const { photos, videos } = galleryOf(player);
  // Photos come first, then videos. With three photos, the first video has index 3, and the
  // gallery has to pass indexes in this same order to `open`.
  const items = [
    ...photos.map((uri) => ({ type: 'photo' as const, uri })),
    ...videos.map((uri) => ({ type: 'video' as const, uri })),
  ];
  // The viewer keeps the items from when it was opened. Otherwise, it could jump to another photo when the owner
  // deletes one.
  const [viewerItems, setViewerItems] = useState(items);
  // Copies the list and sets the index together, so the index fits the list that the viewer gets.
  const open = (index: number) => {
    setViewerItems(items);
    setOpenIndex(index);
  };
  // Passes the photo's address as the reference, because an index could mean another photo once
  // the gallery changes.
  const reportPhoto = (uri: string) => {
    // Closes the viewer first, so that its modal is gone by the time the report sheet opens.
    setOpenIndex(null);
    setTimeout(() => openReport({ id, name, avatarUrl }, 'gallery', { refId: uri, suggested: 'photo' }), VIEWER_OUT_MS);
  };
  return (
    <>
      <PlayerHeading player={player} isFullyLoaded={isFullyLoaded} onPreview={() => setPreviewOpen(true)} />
      {isVip ? (
        <VipMemberStrip
          onJoin={isOwn || viewerIsVip ? undefined : () => navigation.navigate('Shop', { section: 'subs' })}
        />
      ) : null}
      <ProfileCountsRow player={player} isFullyLoaded={isFullyLoaded} />
      <View style={styles.row}>
        <FollowButton player={player} navigation={navigation} />
        <ScalePress onPress={actions.openChat} style={styles.message}>
          <GameIcon name="chat" size={18} color={colors.primaryDark} />
          <Text style={styles.messageText}>Mesaj</Text>
        </ScalePress>
      </View>
      <CallPlayerButtons playerId={id} actions={actions} />
      <PlayerGallery player={player} isFullyLoaded={isFullyLoaded} onOpen={open} />
      <AvatarPreviewModal visible={isPreviewOpen} uri={avatarUrl} onClose={() => setPreviewOpen(false)} />
      <ProfileMediaViewer
        items={viewerItems}
        index={openIndex}
        onIndex={setOpenIndex}
        onClose={() => setOpenIndex(null)}
        onReportPhoto={isOwn ? undefined : reportPhoto}
      />
    </>
  );
}

/**
 * Replaces the whole content, including the follow, message and call buttons. The menu in the
 * header stays available.
 */
function BlockedCard({ name, actions }: { name: string; actions: PlayerActionsState }) {
  // While a request is running, the button is disabled and shows a spinner, so a second tap
  // doesn't call `unblock` again.
  const { busy, unblock } = actions;
  return (
    <View style={styles.blocked}>
      <View style={styles.mark}>
        <PlayerPageIcon name="block" size={26} color="#DC2626" />
      </View>
      <Text style={styles.blockedTitle}>Bu kişiyi engelledin</Text>
      <Text style={styles.blockedText}>{`${name} ile mesajlaşamazsın; profil etkileşimleri de kapalı.`}</Text>
      <ScalePress accessibilityLabel="Engeli Kaldır" disabled={busy} onPress={unblock} style={styles.free}>
        {busy ? <ActivityIndicator color="#FFFFFF" /> : <Text style={styles.freeText}>Engeli Kaldır</Text>}
      </ScalePress>
    </View>
  );
}

/**
 * `wash` is positioned absolutely and comes first in the page, so the header and the content are
 * drawn over it and it takes up no space in the layout.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#F7F9FD' },
  back: { alignSelf: 'flex-start', minHeight: 44, justifyContent: 'center', paddingHorizontal: 12 },
  backText: { color: colors.primary, fontSize: 16, fontWeight: '700' },
  spinner: { marginTop: 40 },
  nobody: { marginTop: 40, color: colors.textMuted, fontSize: 15, textAlign: 'center' },
  wash: { position: 'absolute', top: 0, left: 0, right: 0, height: 280 },
  // Leaves space for a VIP member's crown, which extends above the photo.
  content: { ...column, gap: 16, paddingTop: 26 },
  row: { flexDirection: 'row', gap: 10 },
  message: {
    flex: 1,
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 16,
    borderWidth: 1.5,
    borderColor: '#D5DDEB',
    backgroundColor: '#FFFFFF',
  },
  messageText: { color: colors.primaryDark, fontSize: 15, fontWeight: '800' },
  blocked: {
    alignItems: 'center',
    gap: 8,
    marginTop: 24,
    padding: 24,
    borderRadius: 24,
    backgroundColor: '#FFFFFF',
  },
  mark: {
    width: 56,
    height: 56,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 4,
    borderRadius: 18,
    backgroundColor: '#FEE2E2',
  },
  blockedTitle: { color: colors.text, fontSize: 18, lineHeight: 24, fontWeight: '800' },
  blockedText: { color: colors.textMuted, fontSize: 14, lineHeight: 20, textAlign: 'center' },
  free: {
    minWidth: 180,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 10,
    paddingHorizontal: 24,
    borderRadius: 16,
    backgroundColor: colors.primaryDark,
  },
  freeText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
});
