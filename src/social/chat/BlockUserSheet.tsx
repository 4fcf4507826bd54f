/*
 * Asks the player to confirm a block or an unblock, carries it out in the app store and shows the
 * result briefly before closing. The direction comes from the store's list of blocked ids, so the
 * same sheet serves both cases. Confirming changes the store first, then swaps the question for
 * the outcome and starts a timer. When the timer ends, the parent is told to close the sheet and
 * then receives the new state.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { BottomSheet } from '../../ui/BottomSheet';
import { ScalePress } from '../../ui/Buttons';
import { colors } from '../../ui/theme';
import { useReadOut } from '../../ui/useReadOut';

/**
 * The parent owns `visible`, and the sheet only asks to be closed through `onClose`. Without a
 * `user` nothing is shown, even when `visible` is true.
 */
interface BlockUserSheetProps {
  visible: boolean;
  user: User | undefined;
  onClose: () => void;
  /** Called after the player has seen the outcome. */
  onDone?: (isBlocked: boolean) => void;
}

/** Milliseconds that the outcome stays on the screen. */
const OUTCOME_MS = 700;

/** Asks for confirmation before blocking or unblocking a player. */
export function BlockUserSheet({ visible, user, onClose, onDone }: BlockUserSheetProps) {
  // Null means that the question is showing. Any other value shows the outcome and makes `confirm`
  // do nothing.
  const [outcome, setOutcome] = useState<'blocked' | 'free' | null>(null);
  // Runs before the early return below, so it has to cope with a missing user, who counts as not
  // blocked.
  const isBlocked = useAppStore(({ blockedUserIds }) => user !== undefined && blockedUserIds.includes(user.id));
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Holds the callbacks of the latest render. The timer starts in an earlier render and would
  // otherwise call the functions that the parent passed back then.
  const calls = useRef({ onClose, onDone });
  calls.current = { onClose, onDone };
  // The effect below depends on the id, not on the user object, so a refreshed record of the same
  // player doesn't wipe the outcome.
  const id = user?.id;

  // Forget the outcome when the sheet closes or the player changes, so that the sheet asks again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (!visible) setOutcome(null);
    // The cleanup runs before the effect does when `id` changes, which covers a switch to another
    // player while the sheet stays visible.
    return () => setOutcome(null);
  }, [visible, id]);
  // Only unmounting cancels the timer, so that no callback runs for a screen that is gone. Hiding
  // the sheet through `visible` leaves it running.
  useEffect(() => () => clearTimeout(timer.current), []);

  // Must stay below the hooks, because React needs the same hooks in the same order on each
  // render.
  if (!visible || !user) return null;
  const confirm = () => {
    // Once there is an outcome, `isBlocked` is the new state, and running this again would undo the change.
    if (outcome) return;
    const { blockUser, unblockUser } = useAppStore.getState();
    if (isBlocked) unblockUser(user.id);
    else blockUser(user.id);
    // `isBlocked` is still the value from before the change, here and inside the timer. For a
    // blocked player it is true: `unblockUser` runs, the outcome is `free`, and `onDone` later
    // gets false.
    setOutcome(isBlocked ? 'free' : 'blocked');
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      // `onClose` comes first, so the parent has already been asked to hide the sheet when
      // `onDone` acts on the result.
      calls.current.onClose();
      calls.current.onDone?.(!isBlocked);
    }, OUTCOME_MS);
  };
  return (
    <BottomSheet onClose={onClose} scrim={colors.overlay} style={styles.sheet}>
      {outcome ? (
        <Outcome isFree={outcome === 'free'} name={user.name} />
      ) : (
        <Question user={user} isBlocked={isBlocked} onCancel={onClose} onConfirm={confirm} />
      )}
    </BottomSheet>
  );
}

/**
 * `isBlocked` is the present state, so true means that confirming lifts the block.
 */
interface QuestionProps {
  user: User;
  isBlocked: boolean;
  onCancel: () => void;
  onConfirm: () => void;
}

/**
 * The text scrolls and the buttons stay outside the scroll view, so both remain reachable on a low
 * screen. An empty or missing city falls back to “Sohbet”.
 */
const Question = ({ user, isBlocked, onCancel, onConfirm }: QuestionProps) => (
  <>
    <ScrollView alwaysBounceVertical={false} style={styles.scroll}>
      <View style={styles.card}>
        <Avatar uri={user.avatarUrl} gender={user.gender} size={52} />
        <View style={styles.grow}>
          <Text numberOfLines={1} style={styles.name}>
            {user.name}
          </Text>
          <Text numberOfLines={1} style={styles.about}>
            {isBlocked ? 'Bu sohbet engellendi' : user.city || 'Sohbet'}
          </Text>
        </View>
      </View>
      <Text accessibilityRole="header" style={styles.title}>
        {isBlocked ? 'Engeli kaldırmak ister misin?' : 'Bu kişiyi engelle'}
      </Text>
      <Text style={styles.text}>
        {isBlocked
          ? 'Engel kalkınca sohbet listene geri döner ve mesajlaşabilirsiniz.'
          : `${user.name} sana artık mesajla veya aramayla ulaşamayacak ve seni Keşfet'te görmeyecek. Aynı masaya oturamazsınız, takipleşmeniz kalkar. İstediğin zaman Ayarlar > Engellenenler'den kaldırabilirsin.`}
      </Text>
    </ScrollView>
    <View style={styles.buttons}>
      <ScalePress onPress={onCancel} style={[styles.button, styles.cancel]}>
        <Text style={styles.cancelText}>Vazgeç</Text>
      </ScalePress>
      <ScalePress onPress={onConfirm} style={styles.confirm}>
        {isBlocked ? (
          <AppGradient colors={[colors.primaryDark, colors.primaryDarker]} style={styles.button}>
            <Text style={styles.confirmText}>Engeli kaldır</Text>
          </AppGradient>
        ) : (
          <View style={[styles.button, styles.block]}>
            <Text style={styles.confirmText}>Engelle</Text>
          </View>
        )}
      </ScalePress>
    </View>
  </>
);

/**
 * Gets its direction from the saved outcome and not from the store, whose value has already
 * flipped by now. Title and text are read out together, since the question disappears without the
 * player moving to anything new.
 */
function Outcome({ isFree, name }: { isFree: boolean; name: string }) {
  const [title, text] = isFree
    ? ['Engel kalktı', `${name} ile yeniden yazışabilirsin.`]
    : ['Engellendi', `${name} artık mesajlaşmanda görünmez.`];
  useReadOut(`${title}. ${text}`);
  return (
    <View style={styles.outcome}>
      <View style={[styles.badge, isFree && styles.freeBadge]}>
        <Text style={styles.sign}>{isFree ? '✓' : '—'}</Text>
      </View>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

/**
 * The confirming button is slightly wider than “Vazgeç”, with a flex of 1.2 against 1. In a row
 * 340 points wide, the gap of 10 leaves 330, which is split into 180 and 150.
 */
const styles = StyleSheet.create({
  sheet: { borderTopLeftRadius: 28, borderTopRightRadius: 28 },
  scroll: { flexGrow: 0, flexShrink: 1 },
  grow: { flex: 1 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: 18,
    backgroundColor: colors.bg,
  },
  name: { color: colors.text, fontSize: 16, fontWeight: '800' },
  about: { marginTop: 2, color: colors.textMuted, fontSize: 13 },
  title: { marginTop: 16, color: colors.text, fontSize: 19, fontWeight: '800' },
  text: { marginTop: 6, color: colors.textMuted, fontSize: 14, lineHeight: 20 },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 20 },
  button: { height: 48, alignItems: 'center', justifyContent: 'center', borderRadius: 14 },
  cancel: { flex: 1, backgroundColor: '#F1F5F9' },
  cancelText: { color: colors.primaryDark, fontSize: 15, fontWeight: '700' },
  confirm: { flex: 1.2 },
  block: { backgroundColor: colors.primary },
  confirmText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
  outcome: { alignItems: 'center', paddingVertical: 16 },
  badge: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: colors.primary,
  },
  freeBadge: { backgroundColor: '#16A34A' },
  sign: { color: '#FFFFFF', fontSize: 22, fontWeight: '800' },
});
