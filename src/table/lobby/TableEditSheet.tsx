/*
 * Shows a bottom sheet in which the owner changes a waiting table's fee and game options, then
 * saves them to the service. `EditSheet` owns the state through `useTableEdit` and hands it to
 * `EditForm`, which draws a `Choice` for each fee and option. The hook holds just the owner's
 * changes and lays them over the table in the store, so untouched settings keep following the live
 * table. Saving sends the full set of settings; success closes the sheet, and closing drops the
 * held changes.
 */
import { useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { GAMES, type GameKey, normalizeOptions, seatCount, type TableOptions } from '../../core/catalog';
import { useAppContent } from '../../core/content';
import { NEW_GAME_STAKES } from '../../core/contentDefaults';
import { useAppStore } from '../../core/store';
import { AppModal } from '../../ui/AppModal';
import { useAppSafeArea } from '../../ui/insets';
import { MultiTouchButton, SheetBackdrop } from '../../ui/MultiTouchButton';
import { colors, radii, spacing } from '../../ui/theme';
import { prizeLine } from '../joining/newTable';
import {
  choiceMinPlayersText,
  saveTableSettings,
  showTableSettingsError,
  withTableOption,
} from '../joining/tableSettings';
import { alertInLobby } from '../lobbySession';
import { fullChips } from './fullChips';

interface EditSheetProps {
  visible: boolean;
  game: GameKey;
  /**
   * `main` fills the selected choices and the save button, while `accent` colours the game's name.
   */
  look: { main: string; accent: string };
  /** Seated players who aren't bots. */
  humans: number;
  onClose: () => void;
}

/**
 * Lets the owner of a waiting table edit it without leaving the lobby. Only for games that the service always hosts.
 */
export function EditSheet({ visible, game, look, humans, onClose }: EditSheetProps) {
  // The sheet may take up to 82% of the window, for example 656 of 800 points. Its bottom padding
  // is the larger of 12 and the safe area: an inset of 34 gives 34, and none gives 12.
  const { height } = useWindowDimensions();
  const insets = useAppSafeArea();
  // The owner's changes are kept outside `AppModal`, because its content unmounts while another screen, such as the
  // daily reward, is focused.
  const edit = useTableEdit(game, humans, visible, onClose);
  return (
    <AppModal visible={visible} animationType="slide" onBack={onClose}>
      <View style={styles.window}>
        <SheetBackdrop style={[StyleSheet.absoluteFill, styles.backdrop]} onPress={onClose} />
        <View style={[styles.sheet, { maxHeight: 0.82 * height, paddingBottom: Math.max(12, insets.bottom) }]}>
          <EditForm game={game} look={look} humans={humans} edit={edit} onClose={onClose} />
        </View>
      </View>
    </AppModal>
  );
}

/**
 * The list of fees opens at the selected fee. This many points to the left of it stay visible, to show that there are
 * smaller fees.
 */
const VISIBLE_FEE_W = 90;

/**
 * Derived from the hook, so that a value added to its result reaches the form without a second
 * type to maintain.
 */
interface EditFormProps extends Omit<EditSheetProps, 'visible'> {
  edit: ReturnType<typeof useTableEdit>;
}

function EditForm({ game, look, humans, edit, onClose }: EditFormProps) {
  const { busy, options, setOption, stake, setStake, stakes, canChoose, save } = edit;
  const { name, options: groups } = GAMES[game];
  const chosenStyle = { borderColor: look.main, backgroundColor: look.main };
  const fees = useRef<ScrollView>(null);
  // Keeps the fee that was selected when the form mounted. Only that fee's button gets a layout
  // handler, so the list scrolls to it at the start and doesn't jump when the owner picks another.
  // If the form mounts again, it starts from the fee held at that time.
  const [initialStake] = useState(stake);
  // A button at x 200 scrolls the list to 110, which leaves 90 points of smaller fees in view. One
  // at x 60 would give -30, so the result is held at 0.
  const scrollToFee = (x: number) => fees.current?.scrollTo({ x: Math.max(0, x - VISIBLE_FEE_W), animated: false });

  return (
    <>
      <View style={styles.grab} />
      <Text style={styles.title}>Masayı düzenle</Text>
      <Text style={[styles.game, { color: look.accent }]}>{name}</Text>
      <ScrollView style={styles.body} contentContainerStyle={styles.groups} showsVerticalScrollIndicator={false}>
        <View style={styles.group}>
          <Text style={styles.label}>Masa ücreti</Text>
          <ScrollView
            ref={fees}
            horizontal
            showsHorizontalScrollIndicator={false}
            contentContainerStyle={styles.stakes}
          >
            {stakes.map((fee) => (
              <Choice
                key={fee}
                label={fullChips(fee)}
                spokenText={`Masa ücreti ${fullChips(fee)} çip`}
                selected={fee === stake}
                disabled={!canChoose(fee)}
                chosen={chosenStyle}
                onPress={() => setStake(fee)}
                onLayout={fee === initialStake ? ({ nativeEvent }) => scrollToFee(nativeEvent.layout.x) : undefined}
              />
            ))}
          </ScrollView>
          <Text style={styles.note}>{prizeLine(game, stake, options)}. Masadaki herkesin çipi ücrete yetmeli.</Text>
        </View>
        {groups.map((group) => (
          <View key={group.key} style={styles.group}>
            <Text style={styles.label}>{group.label}</Text>
            <View style={styles.choices}>
              {group.choices.map((choice) => {
                const { value } = choice;
                // A defined text means that the choice needs more players than the current options
                // give. It disables the choice and is added to both the visible and the spoken
                // label, so the reason is heard too. In a group that sets the seats, a value below
                // `humans` is disabled as well: with 3 people seated, 2 is blocked and 3 is
                // allowed.
                const tooFewText = choiceMinPlayersText(choice, options);
                const label = tooFewText ? `${choice.label} · ${tooFewText}` : choice.label;
                return (
                  <Choice
                    key={value}
                    label={label}
                    spokenText={`${group.label}: ${label}`}
                    selected={options[group.key] === value}
                    disabled={tooFewText !== undefined || (Boolean(group.seats) && value < humans)}
                    chosen={chosenStyle}
                    onPress={() => setOption(group.key, value)}
                  />
                );
              })}
            </View>
          </View>
        ))}
      </ScrollView>
      <View style={styles.footer}>
        <MultiTouchButton accessibilityRole="button" style={[styles.button, styles.cancel]} onPress={onClose}>
          <Text style={styles.cancelText}>Vazgeç</Text>
        </MultiTouchButton>
        <MultiTouchButton
          accessibilityRole="button"
          disabled={busy}
          style={[styles.button, styles.save, { backgroundColor: look.main }, busy && styles.dimmed]}
          onPress={save}
        >
          <Text style={styles.saveText}>{busy ? 'Kaydediliyor…' : 'Kaydet'}</Text>
        </MultiTouchButton>
      </View>
    </>
  );
}

/**
 * Must be called outside the modal's content, so that the changes and `busy` survive when that
 * content unmounts.
 */
function useTableEdit(game: GameKey, humans: number, isOpen: boolean, onClose: () => void) {
  const table = useAppStore((state) => state.lobbyTable);
  const chips = useAppStore((state) => state.user.chips);
  const stakesByGame = useAppContent((state) => state.stakes);
  // Whether the settings are being saved. Stays set while the sheet is closed, so that a reopened sheet still waits for
  // the save.
  const [busy, setBusy] = useState(false);
  const [changes, setChanges] = useState<{ options?: TableOptions; stake?: number }>({});
  // The first option change stores a complete options object, and from then on later option
  // updates from the table aren't shown until the changes are cleared. The fee is held separately,
  // so changing just the fee leaves the options live.
  const options = changes.options ?? normalizeOptions(game, table?.options);
  // The fallback keeps the form renderable while there is no table; `save` does nothing in that
  // case.
  const currentStake = table?.stake ?? NEW_GAME_STAKES[0];
  const stake = changes.stake ?? currentStake;
  // Clears on closing, however the sheet was closed, so the next opening starts from the table's
  // own settings.
  useEffect(() => {
    if (!isOpen) setChanges({});
  }, [isOpen]);

  // The current and the selected fee are added because the offered list may lack them: 3000 and
  // 5000 with a current 7000 give three choices. The set removes duplicates. The comparison
  // function is needed, since the default sort compares text and would put 10000 before 3000.
  // `stakes[0]` is therefore the lowest fee, which `canChoose` and the error message rely on.
  const stakes = [...new Set([...stakesByGame[game].stakes, currentStake, stake])].sort((a, b) => a - b);

  // The lobby may close while the sheet is open.
  const isTableClosed = table === null;
  // Runs whether or not the sheet is open, and again if `onClose` changes while there is no table,
  // so `onClose` must tolerate repeated calls.
  useEffect(() => {
    if (isTableClosed) onClose();
  }, [isTableClosed, onClose]);

  async function save() {
    if (busy || !table) return;
    // The form disables choices with too few seats, but one that was already selected can become
    // too small when someone sits down. With 2 seats selected and a third person seated, this
    // stops the save before anything is sent and keeps the sheet open with its changes.
    if (seatCount(game, options) < humans) {
      const people = `${humans} kişi`;
      alertInLobby('Koltuk yetmiyor', `Masada ${people} oturuyor. Oyuncu sayısını ${people}den aza indiremezsin.`);
      return;
    }
    setBusy(true);
    // Rounds, name and privacy can't be edited here, so they're copied from the table to be sent
    // unchanged, with 1 round and a public table when unset.
    const result = await saveTableSettings({
      gameType: game,
      options,
      stake,
      rounds: table.rounds ?? 1,
      mode: 'TEK',
      name: table.name,
      isPrivate: table.isPrivate ?? false,
    });
    // After a failure the sheet stays open with the owner's changes, ready for another try. `busy`
    // is cleared only once the error has been dealt with.
    if (result.ok) onClose();
    else await showTableSettingsError(result, stake, stakes[0]);
    setBusy(false);
  }

  // `canChoose` by example: with 4000 chips, a lowest fee of 3000 and a current fee of 10000, the
  // limit is 4000. So 5000 is refused, while 10000 passes as the current fee.
  return {
    busy,
    options,
    // Starts from the displayed `options`, because the held ones are undefined until the first
    // change. Spreading `held` keeps a fee that was already picked.
    setOption: (key: string, value: number) =>
      setChanges((held) => ({ ...held, options: withTableOption(game, options, key, value) })),
    stake,
    setStake: (fee: number) => setChanges((held) => ({ ...held, stake: fee })),
    stakes,
    /** Whether the owner can select this fee. They don't have to afford the current fee or the lowest one. */
    canChoose: (fee: number) => fee === currentStake || fee <= Math.max(chips, stakes[0]),
    save: () => void save(),
  };
}

interface ChoiceProps {
  label: string;
  spokenText: string;
  selected: boolean;
  disabled: boolean;
  /**
   * Style laid over the base style while the choice is selected.
   */
  chosen: object;
  onPress: () => void;
  onLayout?: (event: LayoutChangeEvent) => void;
}

/**
 * The styles apply in order, so `chosen` replaces the base border and background, and `closed`
 * then dims the result. A choice can be selected and disabled at once, for example a seat count
 * that has become too small.
 */
function Choice({ label, spokenText, selected, disabled, chosen, onPress, onLayout }: ChoiceProps) {
  return (
    <MultiTouchButton
      touchAction="manipulation"
      accessibilityRole="radio"
      accessibilityLabel={spokenText}
      aria-checked={selected}
      disabled={disabled}
      onLayout={onLayout}
      style={[styles.choice, selected && chosen, disabled && styles.closed]}
      onPress={onPress}
    >
      <Text style={[styles.choiceText, selected && styles.choiceTextOn]}>{label}</Text>
    </MultiTouchButton>
  );
}

/**
 * `body` may shrink but not grow, so a short form keeps the sheet low and a long one scrolls,
 * while the title and the footer stay in view. The footer's buttons share the width 1 to 1.7: with
 * 270 points left after the gap, they get 100 and 170.
 */
const styles = StyleSheet.create({
  window: { flex: 1, justifyContent: 'flex-end' },
  backdrop: { backgroundColor: colors.overlay },
  sheet: {
    alignSelf: 'center',
    width: '100%',
    maxWidth: 560,
    paddingTop: 10,
    paddingHorizontal: spacing.lg,
    borderTopLeftRadius: radii.xxl,
    borderTopRightRadius: radii.xxl,
    backgroundColor: colors.surface,
  },
  grab: {
    alignSelf: 'center',
    width: 44,
    height: 5,
    marginBottom: 10,
    borderRadius: 3,
    backgroundColor: colors.border,
  },
  title: { color: colors.text, fontSize: 19, fontWeight: '800' },
  game: { fontSize: 13, fontWeight: '800' },
  // Leaves a small gap under the game's name.
  body: { flexShrink: 1, flexGrow: 0, marginTop: spacing.sm },
  groups: { gap: spacing.lg, paddingTop: spacing.sm, paddingBottom: spacing.lg },
  group: { gap: spacing.sm },
  label: { color: colors.textMuted, fontSize: 12, fontWeight: '700' },
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  stakes: { gap: spacing.sm },
  choice: {
    minWidth: 64,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: '#F6F8FB',
  },
  choiceText: { color: colors.text, fontSize: 14, fontWeight: '700' },
  choiceTextOn: { color: '#FFFFFF' },
  closed: { opacity: 0.4 },
  note: { color: colors.textMuted, fontSize: 12, lineHeight: 17 },
  footer: { flexDirection: 'row', gap: spacing.md, paddingTop: spacing.sm },
  button: { minHeight: 50, alignItems: 'center', justifyContent: 'center', borderRadius: radii.lg },
  cancel: { flex: 1, backgroundColor: colors.bg },
  cancelText: { color: colors.text, fontSize: 15, fontWeight: '700' },
  save: { flex: 1.7 },
  saveText: { color: '#FFFFFF', fontSize: 16, fontWeight: '800' },
  dimmed: { opacity: 0.6 },
});
