/*
 * Shows a player's followers in a bottom sheet and sends them invitations to the table.
 * `useInvitations` owns the requests and their state, and `InviteSheet` combines that with the
 * free seats from the store and the search text. Opening the sheet loads the list; a tap on a row
 * calls `invite` with that follower's id, and the resulting flags come back as the state of the
 * row's button. Loading and sending share one error text, which is both displayed and passed to
 * `useReadOut`.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, Text, TextInput, useWindowDimensions, View } from 'react-native';
import { ownPropertyOf } from '../../core/lookup';
import { refusalOf } from '../../core/service/refusal';
import { type InvitableUser, socialApi } from '../../core/service/socialApi';
import { useAppStore } from '../../core/store';
import { foldSearch } from '../../core/turkish';
import { AppModal } from '../../ui/AppModal';
import { BlurredAvatar } from '../../ui/Avatar';
import { notTabbable } from '../../ui/aria';
import { ScalePress } from '../../ui/Buttons';
import { useAppSafeArea } from '../../ui/insets';
import { KeyboardAvoider } from '../../ui/keyboard';
import { MultiTouchButton, SheetBackdrop } from '../../ui/MultiTouchButton';
import { useReadOut } from '../../ui/useReadOut';

/** Minimum number of followers for which there is a search field. Fewer are quicker to find by eye. */
const MIN_SEARCHABLE = 7;

/**
 * The keys are the codes with which the service refuses a request, so they have to match its
 * spelling exactly.
 */
const ERROR_TEXTS: Record<string, string> = {
  not_follower: 'Yalnız seni takip edenleri davet edebilirsin.',
  table_full: 'Masa doldu.',
  table_locked: 'Oyun başlamak üzere, artık davet gönderilemez.',
  blocked: 'Bu kişiye davet gönderilemiyor.',
  not_seated: 'Davet için masada oturuyor olmalısın.',
};

/**
 * A refusal with the code `table_full` gives "Masa doldu.". A code that is not in the table, or an
 * error that is no refusal, gives the caller's fallback.
 */
const errorText = (error: unknown, fallback: string): string =>
  ownPropertyOf(ERROR_TEXTS, refusalOf(error)?.text ?? '') ?? fallback;

interface InviteSheetProps {
  visible: boolean;
  /**
   * Used for the requests. The number of free seats comes from `lobbyTable` in the store, so both
   * have to mean the same table.
   */
  tableId: string;
  onClose: () => void;
}

/** Lets a seated player invite followers to the table. */
export function InviteSheet({ visible, tableId, onClose }: InviteSheetProps) {
  const { users, error, sending, invited, invite } = useInvitations(visible, tableId);
  useReadOut(error);
  // With 4 places and 2 players this is 2. Without a table it is 0, which disables the invite
  // buttons. The selector returns a plain number, so other changes to the table do not render the
  // sheet again.
  const seatsLeft = useAppStore(({ lobbyTable: table }) => (table ? table.maxPlayers - table.players.length : 0));
  const [query, setQuery] = useState('');
  const { top } = useAppSafeArea();
  // The text is state of this component and outlives a closed sheet while the component stays
  // mounted. Without the reset, an old search would still filter the list at the next opening.
  useEffect(() => {
    if (visible) setQuery('');
  }, [visible]);

  // The query and the names go through the same folding, which is why " isik" finds "Işık".
  // Comparing a folded text with a raw one would miss such names.
  const foldedQuery = foldSearch(query);
  // Stays undefined until the list has arrived, and that selects the spinner below. An empty array
  // selects the list with its empty message instead.
  const shown = users?.filter(({ name }) => foldSearch(name).includes(foldedQuery));
  const onlineText = users && `${users.filter((user) => user.online).length} çevrimiçi`;
  // Parts that do not apply are falsy and are filtered out before joining. While loading just the
  // first part is left, and a full table drops the seat count instead of showing 0.
  const subtitle = ['Seni takip edenler', onlineText, users && seatsLeft > 0 && `${seatsLeft} boş koltuk`];
  return (
    <AppModal visible={visible} animationType="slide" onBack={onClose}>
      <KeyboardAvoider style={[styles.window, { paddingTop: top }]}>
        <SheetBackdrop {...notTabbable} onPress={onClose} style={styles.backdrop} />
        <Sheet>
          <View style={styles.handle} />
          <View style={styles.head}>
            <View style={styles.flexible}>
              <Text accessibilityRole="header" style={styles.title}>
                Masaya davet et
              </Text>
              <Text style={styles.line}>{subtitle.filter(Boolean).join(' · ')}</Text>
            </View>
            <MultiTouchButton
              accessibilityRole="button"
              accessibilityLabel="Kapat"
              hitSlop={8}
              onPress={onClose}
              style={styles.close}
            >
              <Text style={styles.closeText}>✕</Text>
            </MultiTouchButton>
          </View>
          {users && users.length >= MIN_SEARCHABLE ? (
            <TextInput
              placeholder="İsimle ara"
              placeholderTextColor="#7F90B2"
              autoCorrect={false}
              value={query}
              onChangeText={setQuery}
              style={styles.search}
            />
          ) : null}
          {error ? <Text style={styles.error}>{error}</Text> : null}
          {shown ? (
            <FlatList
              data={shown}
              keyExtractor={({ id }) => id}
              keyboardShouldPersistTaps="handled"
              style={styles.list}
              renderItem={({ item }) => (
                <Follower
                  user={item}
                  state={sending[item.id] ? 'sending' : invited[item.id] ? 'invited' : 'free'}
                  hasSeat={seatsLeft > 0}
                  onInvite={() => void invite(item.id)}
                />
              )}
              ListEmptyComponent={error ? null : <Nobody searched={foldedQuery !== ''} />}
            />
          ) : (
            <ActivityIndicator color="#F5C542" size="large" style={styles.loading} />
          )}
        </Sheet>
      </KeyboardAvoider>
    </AppModal>
  );
}

function Sheet({ children }: { children: ReactNode }) {
  const { height } = useWindowDimensions();
  const { bottom } = useAppSafeArea();
  // The sheet grows with its content up to 78% of the window, so 624 in a window 800 high. The
  // bottom padding is the larger of 14 and the inset: an inset of 34 gives 34, and none gives 14.
  return (
    <View
      accessibilityViewIsModal
      style={[styles.sheet, { maxHeight: 0.78 * height, paddingBottom: Math.max(14, bottom) }]}
    >
      {children}
    </View>
  );
}

/**
 * Keyed by user id. A missing id counts as false, so followers need no entry until something
 * happens to them.
 */
type Flags = Readonly<Record<string, boolean>>;

function useInvitations(visible: boolean, tableId: string) {
  // Null means that the list is still loading. An empty array means that loading has ended, either
  // without followers or with an error.
  const [users, setUsers] = useState<InvitableUser[] | null>(null);
  const [error, setError] = useState('');
  const [sending, setSending] = useState<Flags>({});
  const [invited, setInvited] = useState<Flags>({});
  /**
   * Ids of players whose invitation is in flight. Unlike state, a ref is up to date before the next render, so a double
   * tap sends only one invitation.
   */
  const sendingIds = useRef(new Set<string>());

  // Runs at each opening and for each new table id. Clearing the users first brings back the
  // spinner, so the previous list is not shown as if it were current.
  useEffect(() => {
    if (!visible) return;
    // Belongs to this one run of the effect. The cleanup turns it off, so a late answer for a
    // closed sheet or an earlier table is ignored.
    let isHere = true;
    setUsers(null);
    setError('');
    socialApi.invitable(tableId).then(
      (answer) => {
        if (!isHere) return;
        const followers = answer.users ?? [];
        setUsers(followers);
        // Replaces the flags with what the service reports, so players invited before the sheet
        // was opened start with a disabled button.
        setInvited(Object.fromEntries(followers.filter((user) => user.invited).map((user) => [user.id, true])));
      },
      (failure) => {
        if (!isHere) return;
        // The empty array ends the spinner, and the error text keeps the "no followers" message
        // away. Leaving the users at null would show the spinner for good.
        setUsers([]);
        setError(errorText(failure, 'Liste yüklenemedi. Tekrar dene.'));
      },
    );
    return () => {
      isHere = false;
    };
  }, [visible, tableId]);

  // Marks the player as in flight, sends the request and records the outcome. Failures end up in
  // `error` and are not thrown, which is why the caller can discard the promise.
  async function invite(userId: string) {
    if (sendingIds.current.has(userId) || invited[userId]) return;
    sendingIds.current.add(userId);
    // Several invitations may be in flight at once. Building on the held flags, not on those of
    // the render, keeps one from overwriting another.
    setSending((held) => ({ ...held, [userId]: true }));
    try {
      await socialApi.invite(tableId, userId);
      setInvited((held) => ({ ...held, [userId]: true }));
      // A success also removes the message of an earlier failure, even one about another player.
      setError('');
    } catch (failure) {
      setError(errorText(failure, 'Davet gönderilemedi. Tekrar dene.'));
    }
    // Reached after success and failure alike, because the `catch` does not rethrow. After a
    // failure the player is free for another try; after a success the `invited` flag keeps the
    // button disabled.
    sendingIds.current.delete(userId);
    setSending((held) => ({ ...held, [userId]: false }));
  }
  return { users, error, sending, invited, invite };
}

interface FollowerProps {
  user: InvitableUser;
  /**
   * Derived by the sheet, where `sending` takes precedence over `invited`.
   */
  state: 'free' | 'sending' | 'invited';
  hasSeat: boolean;
  onInvite: () => void;
}

function Follower({ user, state, hasSeat, onInvite }: FollowerProps) {
  const { name, age, city, gender, avatarUrl, online } = user;
  // A full table also blocks followers who are still free. Just those buttons are dimmed, since
  // the other two states have a look of their own.
  const isDisabled = state !== 'free' || !hasSeat;
  return (
    <View style={styles.row}>
      <BlurredAvatar uri={avatarUrl} gender={gender} size={44} online={online} />
      <View style={styles.flexible}>
        <Text numberOfLines={1} style={styles.name}>
          {[name, age].filter(Boolean).join(', ')}
        </Text>
        <Text numberOfLines={1} style={[styles.place, online && styles.online]}>
          {online ? 'Çevrimiçi' : city || 'Çevrimdışı'}
        </Text>
      </View>
      <ScalePress
        accessibilityLabel={state === 'invited' ? `${name} davet edildi` : `${name} oyuncusunu davet et`}
        aria-busy={state === 'sending'}
        disabled={isDisabled}
        hitSlop={4}
        onPress={onInvite}
        style={[styles.invite, state === 'invited' && styles.invited, state === 'free' && !hasSeat && styles.dimmed]}
      >
        {state === 'sending' ? (
          <ActivityIndicator size="small" color="#14223F" />
        ) : (
          <Text style={[styles.inviteText, state === 'invited' && styles.invitedText]}>
            {state === 'invited' ? 'Gönderildi ✓' : 'Davet et'}
          </Text>
        )}
      </ScalePress>
    </View>
  );
}

/**
 * Distinguishes a search without a match from a player without followers. The sheet leaves it out
 * when there is an error, because an empty list then proves nothing.
 */
const Nobody = ({ searched }: { searched: boolean }) => (
  <View style={styles.nobody}>
    <Text style={styles.letter}>💌</Text>
    <Text style={styles.nobodyTitle}>{searched ? 'Bu isimde takipçin yok' : 'Henüz takipçin yok'}</Text>
    <Text style={styles.nobodyText}>
      Seni takip edenler burada görünür, onları tek dokunuşla masana çağırabilirsin.
    </Text>
  </View>
);

/**
 * The sheet has a maximum height, so something has to give way when space is short. The list may
 * shrink and then scrolls, while the search field and the error keep their height through
 * `flexShrink: 0`. `flexGrow: 0` keeps a short list from stretching the sheet.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  window: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(4,10,24,0.6)' },
  sheet: {
    width: '100%',
    maxWidth: 560,
    flexShrink: 1,
    paddingTop: 10,
    paddingHorizontal: 18,
    borderTopLeftRadius: 26,
    borderTopRightRadius: 26,
    backgroundColor: '#14223F',
  },
  handle: { alignSelf: 'center', width: 42, height: 5, borderRadius: 3, backgroundColor: 'rgba(255,255,255,0.22)' },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 12, marginBottom: 10 },
  title: { color: '#FFFFFF', fontSize: 19, fontWeight: '800' },
  line: { marginTop: 2, color: '#A9B8D4', fontSize: 12.5, lineHeight: 17 },
  close: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 19,
    backgroundColor: 'rgba(255,255,255,0.1)',
  },
  closeText: { color: '#FFFFFF', fontSize: 15, fontWeight: '700' },
  search: {
    flexShrink: 0,
    height: 44,
    marginBottom: 8,
    paddingHorizontal: 15,
    borderRadius: 15,
    color: '#FFFFFF',
    fontSize: 15,
    backgroundColor: 'rgba(255,255,255,0.08)',
  },
  error: {
    flexShrink: 0,
    marginBottom: 8,
    padding: 11,
    borderRadius: 13,
    overflow: 'hidden',
    color: '#FFD2CE',
    fontSize: 13,
    lineHeight: 18,
    fontWeight: '600',
    backgroundColor: 'rgba(239,68,68,0.22)',
  },
  list: { flexGrow: 0, flexShrink: 1 },
  loading: { paddingVertical: 44 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 11, paddingVertical: 8 },
  name: { color: '#FFFFFF', fontSize: 15, fontWeight: '700' },
  place: { marginTop: 1, color: '#8FA1C2', fontSize: 12.5 },
  online: { color: '#4ADE80' },
  invite: {
    minWidth: 92,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 19,
    backgroundColor: '#F5C542',
  },
  inviteText: { color: '#14223F', fontSize: 13, fontWeight: '800' },
  invited: { backgroundColor: 'rgba(34,197,94,0.18)' },
  invitedText: { color: '#4ADE80' },
  dimmed: { opacity: 0.45 },
  nobody: { alignItems: 'center', paddingVertical: 30, paddingHorizontal: 16 },
  letter: { fontSize: 38, lineHeight: 48 },
  nobodyTitle: { marginTop: 6, color: '#FFFFFF', fontSize: 16, fontWeight: '800' },
  nobodyText: { marginTop: 5, color: '#A9B8D4', fontSize: 13.5, lineHeight: 19, textAlign: 'center' },
});
