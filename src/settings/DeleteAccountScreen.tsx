/*
 * Shows what a deletion costs, takes an optional reason and, once the player has confirmed, asks
 * the service to delete the account. The difficult part is a request that fails without an answer,
 * because the account may be gone anyway. In that case the profile is requested to find out. After
 * a deletion, local data of that account is removed first, then the player is signed out and told.
 * The player may change while requests are running, so the identity is captured at the start and
 * compared before anything is shown or signed out.
 */
import { useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { forgetGuestKey } from '../account/guestKey';
import { AppAlert } from '../core/alert';
import { LEGAL_URLS } from '../core/buildConfig';
import { dropDraftsOf } from '../core/drafts';
import { apiRequest, getAccessToken } from '../core/service/http';
import { ApiFailure, refusalOf } from '../core/service/refusal';
import { isSessionOver } from '../core/service/session';
import { useAppStore } from '../core/store';
import { dropUnsent } from '../core/store/chats/unsent';
import { sameSignInGuard } from '../core/store/internalStoreState';
import { openWebPage } from '../platform/links';
import { ScalePress } from '../ui/Buttons';
import { formatBalance } from '../ui/format';
import { PageHeader, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { Pressable } from '../ui/Pressable';
import { colors, radii, spacing } from '../ui/theme';
import { usePending } from '../ui/usePending';
import { DELETION_REASONS } from './deletionReasons';
import { formStyles } from './formStyles';
import { usePageColumnStyle } from './pageColumn';

type Reason = (typeof DELETION_REASONS)[number]['id'];

/** Lists what the player will lose, asks for confirmation and deletes the account. */
export function DeleteAccountScreen({ navigation }: { navigation: PageHeaderNavigationProp }) {
  // Null means that no reason is given. Pressing the chosen row again returns to null, although
  // the rows are presented as radio buttons.
  const [reason, setReason] = useState<Reason | null>(null);
  const { busy, ask } = useDeletion(reason);
  const column = usePageColumnStyle({ maxWidth: 560 });
  return (
    <View style={styles.screen}>
      <PageHeader title="Hesabımı sil" navigation={navigation} />
      <ScrollView contentContainerStyle={column}>
        <Losses />

        <View style={styles.reasons}>
          <Text style={formStyles.label}>Neden ayrılıyorsun? (isteğe bağlı)</Text>
          {DELETION_REASONS.map(({ id, label }) => (
            <ReasonRow
              key={id}
              label={label}
              chosen={reason === id}
              onPress={() => setReason(reason === id ? null : id)}
            />
          ))}
        </View>

        <ScalePress
          accessibilityLabel="Hesabımı kalıcı olarak sil"
          disabled={busy}
          onPress={ask}
          style={[styles.delete, busy && styles.busy]}
        >
          {busy ? (
            <ActivityIndicator color="#FFFFFF" />
          ) : (
            <Text style={styles.deleteText}>Hesabımı kalıcı olarak sil</Text>
          )}
        </ScalePress>
        <Pressable
          accessibilityRole="link"
          hitSlop={8}
          onPress={() => void openWebPage(LEGAL_URLS.dataDeletion).catch(() => undefined)}
        >
          <Text style={styles.link}>Hangi veriler ne zaman silinir?</Text>
        </Pressable>
      </ScrollView>
    </View>
  );
}

/** Asks the service whether the account of this token is gone. Resolves to false if there is no response. */
const isAccountGone = (token: string | null): Promise<boolean> =>
  apiRequest('/v1/me', { token }).then(
    () => false,
    (error) => refusalOf(error)?.status === 401 && isSessionOver(),
  );

/**
 * Provides the confirmation dialog and the deletion behind it. The deletion counts as done if the
 * service accepts it, or if a try went unanswered and the profile request then shows that the
 * account is gone. Both ways lead to the same cleanup, sign-out and message.
 */
function useDeletion(reason: Reason | null) {
  /**
   * Whether a deletion has failed without a refusal from the service, which may have deleted the account all the same.
   */
  const mayBeGone = useRef(false);
  const [busy, deleteAccount] = usePending(async () => {
    // This and the next two values must be read before the first await. Later the player may be
    // signed out or replaced, and the check and the cleanup would work with the wrong account.
    const isSameSignIn = sameSignInGuard();
    const token = getAccessToken();
    const { id, isGuest } = useAppStore.getState().user;
    try {
      // Spreading null adds nothing, so without a reason the body is just {"confirm":true}.
      await apiRequest('/v1/me/delete', {
        method: 'POST',
        body: JSON.stringify({ confirm: true, ...(reason && { reason }) }),
      });
    } catch (error) {
      // Once true, this stays true: a later refusal doesn't settle what happened to the earlier,
      // unanswered request.
      mayBeGone.current ||= refusalOf(error) === null;
      // If each try so far was refused, no second request is made. The check uses the token
      // captured above, since the store may no longer hold one. A 401 alone isn't enough for it,
      // because a token can also expire; the session must be over as well.
      const isGone = mayBeGone.current && (await isAccountGone(token));
      if (!isGone) {
        // A failure is of no interest to somebody who has signed in since, or after a sign-out.
        if (!isSameSignIn()) return;
        const text =
          error instanceof ApiFailure
            ? "Bir sorun oldu. Tekrar dene ya da Destek'e yaz."
            : 'İnternet bağlantısı yok. Tekrar dene.';
        AppAlert.alert('Hesap silinemedi', text);
        return;
      }
    }
    // Everything here goes by the captured id, so the data of a player who has signed in meanwhile
    // isn't selected. For players who aren't guests, the last entry is false, which Promise.all
    // passes through. The sign-out waits until all of it is done.
    await Promise.all([dropUnsent(({ userId }) => userId === id), dropDraftsOf(id), isGuest && forgetGuestKey(id)]);
    // Without the guard, a late response would sign out the next player.
    if (isSameSignIn()) useAppStore.getState().logout();
    // On a slow connection, the service may refuse another request before the response to the deletion arrives. The
    // refusal signs the player out. Report the deletion even then, unless another player has signed in.
    if (useAppStore.getState().isAuthenticated) return;
    AppAlert.alert('Hesabın silindi', 'Hesabın kapatıldı. Verilerin kısa süre içinde kalıcı olarak silinecek.');
  });

  // Nothing is sent until the player presses the second button of this dialog.
  const ask = () =>
    AppAlert.alert(
      'Hesabın kalıcı olarak silinsin mi?',
      'Bu işlem geri alınamaz. Çiplerin, VIP üyeliğin, seviyen ve ilerlemen kaybolur.',
      [
        { text: 'Vazgeç', style: 'cancel' },
        { text: 'Evet, sil', style: 'destructive', onPress: () => void deleteAccount() },
      ],
    );
  return { busy, ask };
}

function Losses() {
  const chips = useAppStore(({ user }) => user.chips);
  // A missing level and a level of 0 both appear as 1.
  const level = useAppStore(({ user }) => Math.max(1, user.level ?? 1));
  const isVip = useAppStore(({ user }) => user.isVip === true);
  // The texts also serve as React keys, so no two of them may be equal.
  const losses = [
    `${formatBalance(chips)} çip`,
    ...(isVip ? ['VIP üyeliğin (iade edilmez)'] : []),
    `Seviye ${level} ve lig ilerlemen`,
    'Takipçilerin, takip ettiklerin ve mesajların',
    'Profil fotoğrafın, galerin ve hediyelerin',
  ];
  return (
    <View style={styles.losses}>
      <Text accessibilityRole="header" style={styles.title}>
        Silince neler kaybolur?
      </Text>
      {losses.map((loss) => (
        <Text key={loss} style={styles.loss}>{`• ${loss}`}</Text>
      ))}
      <Text style={styles.note}>
        Hesabın hemen kapanır ve kimse seni göremez. Verilerin kısa süre içinde, en geç 30 gün içinde kalıcı olarak
        silinir. Satın alma kayıtları yasal süre boyunca kimliğinden ayrılarak saklanır.
      </Text>
    </View>
  );
}

interface ReasonRowProps {
  label: string;
  chosen: boolean;
  onPress: () => void;
}

const ReasonRow = ({ label, chosen, onPress }: ReasonRowProps) => (
  <Pressable
    accessibilityRole="radio"
    accessibilityLabel={label}
    aria-checked={chosen}
    onPress={onPress}
    style={[styles.reason, chosen && styles.chosen]}
  >
    <View style={[styles.ring, chosen && styles.ringOn]}>{chosen ? <View style={styles.dot} /> : null}</View>
    <Text style={styles.reasonText}>{label}</Text>
  </Pressable>
);

/**
 * The rows have a transparent border from the start, so choosing one changes a colour and doesn't
 * move the content. In the ring, 20 minus two borders of 2 leaves 16, so the dot of 10 sits with 3
 * free on each side.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  losses: { gap: spacing.sm, padding: spacing.lg, borderRadius: radii.xl, backgroundColor: '#FDECEC' },
  title: { marginBottom: 2, color: '#8F1D1D', fontSize: 17, fontWeight: '800' },
  loss: { color: colors.text, fontSize: 15, lineHeight: 21, fontWeight: '600' },
  note: { marginTop: 4, color: '#6B4A4A', fontSize: 13, lineHeight: 19 },
  reasons: { gap: spacing.sm },
  reason: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: radii.md,
    backgroundColor: colors.surface,
  },
  chosen: { borderColor: colors.danger },
  ring: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: '#CBD5E1',
    borderRadius: 10,
  },
  ringOn: { borderColor: colors.danger },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: colors.danger },
  reasonText: { flex: 1, color: colors.text, fontSize: 15, fontWeight: '600' },
  delete: {
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.lg,
    backgroundColor: '#DC2626',
  },
  busy: { opacity: 0.6 },
  deleteText: { color: '#FFFFFF', fontSize: 16, fontWeight: '800' },
  link: {
    color: colors.textMuted,
    fontSize: 14,
    fontWeight: '700',
    textAlign: 'center',
    textDecorationLine: 'underline',
  },
});
