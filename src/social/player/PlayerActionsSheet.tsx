/*
 * Shows a bottom sheet whose content follows the current step of the shared player actions: the
 * menu, the question before blocking, or a success message. The sheet holds no state of its own.
 * Its rows and buttons call functions from those actions, and a change of step then swaps the
 * content or, with no step, removes the sheet. The block row only leads to the question, and the
 * block itself starts from the confirm button there.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { Avatar } from '../../ui/Avatar';
import { BottomSheet } from '../../ui/BottomSheet';
import { ScalePress } from '../../ui/Buttons';
import { FitText } from '../../ui/FitText';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';
import { useRankMeta } from '../../ui/rankList';
import { colors } from '../../ui/theme';
import { useReadOut } from '../../ui/useReadOut';
import { PlayerPageIcon } from './PlayerPageIcon';
import type { PlayerActionsState } from './usePlayerActions';

interface PlayerActionsSheetProps {
  player: User;
  isBlocked: boolean;
  /**
   * State and functions shared by the parts of the sheet. They must come from one call of the
   * hook, because a row in the menu changes the step that the sheet reads.
   */
  actions: PlayerActionsState;
}

const RED = '#DC2626';
const GREEN = '#16A34A';

/** The sheet with further actions for a player, such as reporting and blocking them. */
export function PlayerActionsSheet({ player, isBlocked, actions }: PlayerActionsSheetProps) {
  // step is the sheet's only switch: empty means closed, and its name selects one of three
  // contents. The success step also carries the title and text to show.
  const { step, close } = actions;
  const { bottom } = useAppSafeArea();
  // Passes the success message as one text, and false for the other steps. As a hook, it must stay
  // above the early return below, or the number of hooks would change when the sheet opens or
  // closes.
  useReadOut(step?.name === 'success' && `${step.title}. ${step.text}`);
  if (!step) return null;
  // Keeps at least 16 free below the content, plus 8. With a bottom inset of 34 this gives 42;
  // with no inset it gives 24.
  const padding = { paddingBottom: Math.max(bottom, 16) + 8 };
  return (
    <BottomSheet onClose={close} scrim="rgba(15,23,42,0.45)" style={[styles.sheet, padding]}>
      {step.name === 'menu' ? <Menu player={player} isBlocked={isBlocked} actions={actions} /> : null}
      {step.name === 'block' ? <BlockQuestion player={player} actions={actions} /> : null}
      {step.name === 'success' ? (
        <View style={styles.success}>
          <View style={styles.disc}>
            <GameIcon name="check" size={32} color="#FFFFFF" strokeWidth={2.6} />
          </View>
          <Text style={styles.title}>{step.title}</Text>
          <Text style={[styles.text, styles.centred]}>{step.text}</Text>
        </View>
      ) : null}
    </BottomSheet>
  );
}

/**
 * Which rows appear depends on two flags. A blocked player gets sharing and unblocking. Another
 * player who isn't blocked gets message, share, report and block. With isOwn set, reporting and
 * blocking are left out, since both make sense only for someone else.
 */
function Menu({ player, isBlocked, actions }: PlayerActionsSheetProps) {
  // A missing level counts as 1, but a level of 0 is kept, and the line below the name then leaves
  // it out.
  const { id, name, avatarUrl, gender, city, rank, level = 1 } = player;
  // Called even without a rank, because hooks can't be conditional. The label is used only if
  // there is a rank, so the line for a player with a city, level 5 and no rank has just the city
  // and "Sv.5".
  const { label } = useRankMeta(rank);
  // Changes only the hint of the report row. The row stays enabled, so a player who was reported
  // before can still be passed to report.
  const isReported = useAppStore(({ reportedUserIds }) => reportedUserIds.includes(id));
  // One busy flag covers the asynchronous actions. It disables sharing and unblocking while one of
  // them runs, so that a second tap can't start another, while closing stays possible.
  const { isOwn, busy, openChat, share, report, unblock, askBlock, close } = actions;
  return (
    <>
      <ScrollView alwaysBounceVertical={false} style={styles.scroll} contentContainerStyle={styles.inScroll}>
        <View style={styles.who}>
          <Avatar uri={avatarUrl} gender={gender} size={40} />
          <View style={styles.grow}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <Text numberOfLines={1} style={styles.hint}>
              {[city, level > 0 ? `Sv.${level}` : '', rank ? label : ''].filter(Boolean).join(' · ')}
            </Text>
          </View>
        </View>
        {isBlocked ? null : (
          <Row title="Mesaj Gönder" hint="Özel sohbet başlat" onPress={openChat}>
            <GameIcon name="chat" size={18} color={INK} />
          </Row>
        )}
        <Row title="Profili Paylaş" hint="Sistem paylaşım menüsünü aç" disabled={busy} onPress={() => void share()}>
          {busy ? (
            <ActivityIndicator size="small" color={INK} />
          ) : (
            <PlayerPageIcon name="share" size={18} color={INK} />
          )}
        </Row>
        {isBlocked || isOwn ? null : (
          <Row
            title="Şikayet Et"
            hint={isReported ? 'Daha önce şikayet ettin' : 'Sebep seçerek bildir'}
            onPress={report}
          >
            <PlayerPageIcon name="flag" size={18} color={INK} />
          </Row>
        )}
        {isBlocked ? (
          <Row
            title="Engeli Kaldır"
            hint="Yeniden etkileşime izin ver"
            background="#DCFCE7"
            disabled={busy}
            onPress={unblock}
          >
            <PlayerPageIcon name="unlock" size={18} color={GREEN} />
          </Row>
        ) : null}
        {isBlocked || isOwn ? null : (
          <Row title="Engelle" hint="Mesaj ve etkileşimi kapat" ink={RED} background="#FEE2E2" onPress={askBlock}>
            <PlayerPageIcon name="block" size={18} color={RED} />
          </Row>
        )}
      </ScrollView>
      <ScalePress onPress={close} style={[styles.cancel, styles.below]}>
        <Text style={styles.cancelText}>Vazgeç</Text>
      </ScalePress>
    </>
  );
}

/**
 * Declared below Menu, which is fine because Menu reads it only when it renders. Row's default and
 * the styles use it too, and the styles are built while the module loads, so it must stay above
 * them.
 */
const INK = '#10254B';

interface RowProps {
  title: string;
  hint: string;
  /**
   * Colour of the title only. The icon comes in as a child with its own colour, so a red row has
   * to set both.
   */
  ink?: string;
  /** Background colour of the circle around the icon. */
  background?: string;
  disabled?: boolean;
  onPress: () => void;
  children: ReactNode;
}

/**
 * The circle, the title and the hint make up one button. Screen readers get the title as its
 * label, so the title must make sense without the hint. The background of a pressed row reaches 8
 * beyond the text on each side, through a negative margin and an equal padding.
 */
const Row = ({ title, hint, ink = INK, background = '#E9EFF9', disabled = false, onPress, children }: RowProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={title}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.row, pressed && styles.held]}
  >
    <View style={[styles.well, { backgroundColor: background }]}>{children}</View>
    <View style={styles.grow}>
      <Text style={[styles.rowTitle, { color: ink }]}>{title}</Text>
      <Text numberOfLines={1} style={styles.hint}>
        {hint}
      </Text>
    </View>
  </Pressable>
);

/**
 * Second step of blocking, which explains the consequences before anything happens. "Vazgeç"
 * returns to the menu instead of closing the sheet.
 */
function BlockQuestion({ player, actions }: Omit<PlayerActionsSheetProps, 'isBlocked'>) {
  const { name, avatarUrl, gender } = player;
  // While busy, the confirm button is disabled, paler and shows a spinner, which prevents a second
  // block request. The button that leads back stays enabled.
  const { busy, block, openMenu } = actions;
  return (
    <>
      <ScrollView alwaysBounceVertical={false} style={styles.scroll} contentContainerStyle={styles.inScroll}>
        <Text accessibilityRole="header" style={styles.title}>
          Engellemek istiyor musun?
        </Text>
        <Text style={styles.text}>
          {`${name} sana artık mesajla veya aramayla ulaşamayacak, seni Keşfet'te görmeyecek ve aynı masaya oturamayacaksınız. Takipleşmeniz de kalkar. İstediğin zaman Ayarlar > Engellenenler'den engeli kaldırabilirsin.`}
        </Text>
        <View style={[styles.who, styles.preview]}>
          <Avatar uri={avatarUrl} gender={gender} size={48} />
          <View style={styles.grow}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <Text numberOfLines={1} style={styles.hint}>
              Engellendiğinde sohbetler gizlenir
            </Text>
          </View>
        </View>
      </ScrollView>
      <View style={styles.buttons}>
        <ScalePress onPress={openMenu} style={[styles.button, styles.cancel]}>
          <Text style={styles.cancelText}>Vazgeç</Text>
        </ScalePress>
        <ScalePress
          accessibilityLabel="Evet, Engelle"
          disabled={busy}
          onPress={block}
          style={[styles.button, styles.confirm, busy && styles.off]}
        >
          {busy ? <ActivityIndicator color="#FFFFFF" /> : <FitText style={styles.confirmText}>Evet, Engelle</FitText>}
        </ScalePress>
      </View>
    </>
  );
}

/**
 * The scrolling part may shrink but doesn't grow. A short menu therefore keeps the sheet low, and
 * on a small screen the rows scroll while the buttons below them stay in view.
 */
const styles = StyleSheet.create({
  sheet: { borderTopLeftRadius: 28, borderTopRightRadius: 28, backgroundColor: '#F8FAFF' },
  // Extends beyond the other content on both sides, as the background of a pressed row does. Otherwise, the list would
  // cut off that background.
  scroll: { flexGrow: 0, flexShrink: 1, marginHorizontal: -8 },
  inScroll: { paddingHorizontal: 8 },
  grow: { flex: 1 },
  centred: { textAlign: 'center' },
  who: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 8 },
  preview: { marginTop: 16, padding: 12, borderRadius: 18, backgroundColor: '#FFFFFF' },
  name: { color: INK, fontSize: 16, lineHeight: 21, fontWeight: '800' },
  hint: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17 },
  row: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: -8,
    paddingHorizontal: 8,
    borderRadius: 16,
  },
  held: { backgroundColor: '#E9EFF9' },
  well: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 20 },
  rowTitle: { fontSize: 15, lineHeight: 20, fontWeight: '700' },
  title: { color: INK, fontSize: 19, lineHeight: 25, fontWeight: '800' },
  text: { marginTop: 6, color: colors.textMuted, fontSize: 14, lineHeight: 20 },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 12 },
  below: { height: 48, alignItems: 'center', justifyContent: 'center', marginTop: 10, borderRadius: 16 },
  button: { flex: 1, height: 48, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  cancel: { backgroundColor: '#E9EFF9' },
  cancelText: { color: INK, fontSize: 15, fontWeight: '700' },
  confirm: { backgroundColor: RED },
  confirmText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
  off: { opacity: 0.55 },
  success: { alignItems: 'center', paddingVertical: 20 },
  disc: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 14,
    borderRadius: 32,
    backgroundColor: GREEN,
  },
});
