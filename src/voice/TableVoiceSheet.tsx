/*
 * Shows a modal sheet whose rows depend on whether the player is talking, listening or not in this
 * table's voice chat. It reads the shared voice state on each render and keeps no copy, so a
 * switch moves only once that state has changed. Rows that join or leave close the sheet first,
 * whereas the switches leave it open. All rows are drawn by one helper, which acts as a switch or
 * as a plain button.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useCallConfig } from '../core/callConfig';
import { groupDigits } from '../core/turkish';
import { AppModal } from '../ui/AppModal';
import { formatChips } from '../ui/format';
import { GameIcon, type GameIconName } from '../ui/GameIcon';
import { MultiTouchButton, SheetBackdrop } from '../ui/MultiTouchButton';
import { T } from '../ui/tableTokens';
import { leaveTableVoice, setTableListen, setTableMic, useTableVoice } from './tableSession';
import { joinTableVoice } from './tableVoice';
import { setTableAutoListen } from './tableVoiceHolds';

interface TableVoiceSheetProps {
  tableId: string;
  onClose: () => void;
}

const VIP_ONLY = 'Yalnız VIP';

/** The settings of a table's voice chat. They stay up to date while the sheet is open. */
export function TableVoiceSheet({ tableId, onClose }: TableVoiceSheetProps) {
  // Called without a selector, unlike in the button, because the sheet needs most of the state.
  const voice = useTableVoice();
  const canAutoListen = useCallConfig((config) => config.table.autoListen);
  // `autoOff` is the opposite of what its switch shows. With `autoOff` true the switch reads
  // “Kapalı”, and a tap passes true to `setTableAutoListen`, which is the new value of the switch.
  const { mode, micOn, canSpeak, mayTalk, listenOn, autoOff, perMin, minutesLeft } = voice;
  // The state may belong to another table, so the status alone isn't enough. While this is false,
  // both `listening` and `talking` are false, and the sheet offers “Konuş” without the rows for
  // sound and leaving.
  const isOn = voice.status === 'on' && voice.tableId === tableId;
  const listening = isOn && mode === 'listen';
  const talking = isOn && mode === 'talk';
  // `mayTalk` counts only for a listener. Someone who isn't in the chat yet can press “Konuş”
  // whatever its value.
  const needsVip = listening && !mayTalk;
  // Null means that there is no estimate, so nothing is added, while 0 is still shown. With 45
  // minutes left, the price is followed by “ · çipin ~45 dk daha yeter”. The whole line is missing
  // if `perMin` is 0.
  const balanceText = minutesLeft === null ? '' : ` · çipin ~${groupDigits(minutesLeft)} dk daha yeter`;
  // Returns a press handler that closes the sheet without waiting for the action, so a slow join
  // or leave doesn't keep it on the screen.
  const closeAnd = (action: () => Promise<void>) => () => {
    onClose();
    void action();
  };
  return (
    <AppModal animationType="fade" onBack={onClose}>
      <View style={styles.room}>
        <SheetBackdrop onPress={onClose} style={styles.backdrop} />
        <View style={styles.card}>
          <Text accessibilityRole="header" style={styles.title}>
            Masada sesli sohbet
          </Text>
          {listening ? <Text style={styles.note}>Masada konuşulanları dinliyorsun (ücretsiz).</Text> : null}
          {talking && perMin > 0 ? (
            <Text style={styles.note}>{`Dakikası ${formatChips(perMin)} çip${balanceText}`}</Text>
          ) : null}
          <View style={styles.rows}>
            {talking ? (
              <Row
                icon={micOn ? 'mic' : 'micOff'}
                label="Mikrofon"
                on={micOn}
                state={canSpeak ? undefined : VIP_ONLY}
                disabled={!canSpeak}
                onPress={() => setTableMic(!micOn)}
              />
            ) : (
              <Row
                icon="mic"
                label="Konuş"
                state={needsVip ? VIP_ONLY : undefined}
                disabled={needsVip}
                onPress={closeAnd(() => joinTableVoice(tableId))}
              />
            )}
            {isOn ? (
              <Row
                icon={listenOn ? 'sound' : 'soundOff'}
                label="Masanın sesi"
                on={listenOn}
                onPress={() => setTableListen(!listenOn)}
              />
            ) : null}
            {canAutoListen ? (
              <Row
                icon={autoOff ? 'soundOff' : 'sound'}
                label="Konuşulunca kendiliğinden dinle"
                on={!autoOff}
                onPress={() => void setTableAutoListen(autoOff)}
              />
            ) : null}
            {isOn ? (
              <Row
                icon="close"
                label={listening ? 'Dinlemeyi bırak' : 'Sesli sohbetten çık'}
                warning
                onPress={closeAnd(() => leaveTableVoice('user'))}
              />
            ) : null}
          </View>
        </View>
      </View>
    </AppModal>
  );
}

interface RowProps {
  icon: GameIconName;
  label: string;
  /** The state of a switch. Without it, the row is a plain button. */
  on?: boolean;
  /** Text at the end of the row. Without it, a switch shows “Açık” or “Kapalı” there. */
  state?: string;
  /**
   * A disabled row stays visible but dimmed, and its `state` text can say why, as “Yalnız VIP”
   * does.
   */
  disabled?: boolean;
  warning?: boolean;
  onPress: () => void;
}

/**
 * Draws one row, with its role, its text and its colours derived from the optional props.
 */
function Row({ icon, label, on, state, disabled = false, warning = false, onPress }: RowProps) {
  // Compares with undefined because false is a valid position: `on={false}` is a switch that is
  // off, not a button.
  const isSwitch = on !== undefined;
  // A given `state` wins over the position of the switch. A microphone that is on but reserved for
  // VIPs reads “Yalnız VIP” instead of “Açık”, and it stays grey because the green style requires
  // that `state` is missing. A plain button without `state` gets an empty string, so no text is
  // drawn.
  const stateText = state ?? (isSwitch ? (on ? 'Açık' : 'Kapalı') : '');
  return (
    <MultiTouchButton
      accessibilityRole={isSwitch ? 'switch' : 'button'}
      accessibilityLabel={label}
      aria-checked={isSwitch ? on : undefined}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        warning && styles.warningRow,
        disabled && styles.disabled,
        pressed && styles.pressed,
      ]}
    >
      <GameIcon name={icon} size={20} color={warning ? WARNING : T.text} />
      <Text style={[styles.label, warning && styles.warning]}>{label}</Text>
      {stateText ? <Text style={[styles.state, on && !state && styles.stateOn]}>{stateText}</Text> : null}
    </MultiTouchButton>
  );
}

/**
 * Must stay above `styles`, which reads it while the module loads. `Row` reads it only when it
 * renders.
 */
const WARNING = '#FFB4A8';

/**
 * Conditional styles come after the basic ones in each array, so `warningRow` replaces the
 * background of `row`, and `warning` the colour of `label`.
 */
const styles = StyleSheet.create({
  room: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 20 },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(8, 14, 28, 0.72)' },
  card: {
    width: '100%',
    maxWidth: 320,
    padding: 16,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: T.panelBorder,
    backgroundColor: T.navyDeep,
  },
  title: { color: T.text, fontSize: 17, lineHeight: 22, fontWeight: '800' },
  note: { marginTop: 2, color: T.textMuted, fontSize: 13, lineHeight: 18 },
  rows: { gap: 8, marginTop: 12 },
  row: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderRadius: 14,
    backgroundColor: 'rgba(220, 232, 255, 0.07)',
  },
  warningRow: { backgroundColor: T.coralSoft },
  disabled: { opacity: 0.55 },
  pressed: { opacity: 0.75 },
  label: { flex: 1, color: T.text, fontSize: 14.5, lineHeight: 19, fontWeight: '600' },
  warning: { color: WARNING },
  state: { color: T.textMuted, fontSize: 13, fontWeight: '700' },
  stateOn: { color: '#3DDC84' },
});
