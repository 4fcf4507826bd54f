/*
 * Lets the player write a guess or a message, and switch their microphone. The parent decides
 * through `mode` what may be written and through `notice` what is reported back; the bar itself
 * keeps only the text, the width of the field and whether a text is on its way. Both the
 * keyboard's send key and the send button end in `submit`, which empties the field at once, waits
 * for `onSend`, and puts a refused text back. The microphone button is independent of this and
 * only reports presses through `onMic`.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, TextInput, View } from 'react-native';
import { AppGradient } from '../../ui/AppGradient';
import { toggleButtonProps } from '../../ui/aria';
import { KEEP_FIELD_FOCUS, KEEP_KEYBOARD_ON_SUBMIT } from '../../ui/keyboard';
import { IGNORE_LONG_PRESS_PROPS, MultiTouchButton } from '../../ui/MultiTouchButton';
import { useReadOut } from '../../ui/useReadOut';
import { useTextInput } from '../../ui/useTextInput';
import { LineText } from '../social/LineText';
import { VOICE_GREEN } from '../social/tones';
import { CizIcon } from './CizIcon';
import type { CizVoiceState } from './cizVoice';
import { CIZ_TABLE_COLORS, cizTableStyles, TEAL_GRADIENT } from './look';
import { CIZ_GUESS_MAX } from './rules/match';

/** Height that the table reserves for the bar */
export const GUESS_BAR_H = 52;

/** The kind of text the player may write now, or the reason why they may not write */
export type GuessBarMode = { kind: 'guess' | 'chat' } | { kind: 'off'; reason: string };

/**
 * `tone` selects the colours of the bubble over the field. `text` is both shown there and passed
 * to `useReadOut`.
 */
export interface GuessFeedback {
  tone: 'near' | 'warn';
  text: string;
}

interface CizGuessBarProps {
  mode: GuessBarMode;
  voice: CizVoiceState;
  onMic: () => void;
  /** Resolves to whether the service has confirmed the text. */
  onSend: (text: string) => Promise<boolean>;
  /**
   * Null removes the bubble.
   */
  notice: GuessFeedback | null;
}

export const CizGuessBar = memo(function CizGuessBar({ mode, voice, onMic, onSend, notice }: CizGuessBarProps) {
  // `text` is the value of this render, while `typed.current` can be read later. `submit` needs
  // the latter, because its own `text` would be out of date after the wait.
  const { text, typed, type, clear } = useTextInput(useState(''));
  // Only one text can be on its way at a time. The field stays editable meanwhile, so the player
  // can already type the next guess.
  const [sending, setSending] = useState(false);
  const field = useRef<TextInput>(null);
  // Stays 0 until the first layout, and `placeholderSize` then uses 13.5. Afterwards the width
  // decides: the chat placeholder has 31 characters, so at width 200 it gets 200 / (31 × 0.54) ≈
  // 11.9, and at width 150 the lower limit of 9 applies.
  const [fieldWidth, setFieldWidth] = useState(0);
  const isOff = mode.kind === 'off';
  const placeholder = placeholderOf(mode);
  useReadOut(notice?.text);
  const isOpen = !isOff && !sending;
  // Controls only the look of the button and its `aria-disabled` state. The button still receives
  // presses, so `submit` makes its own checks.
  const canSend = isOpen && text.trim() !== '';

  // Closes the keyboard when the player can't write any more. If they draw next, they need the space it covers.
  useEffect(() => {
    if (isOff) field.current?.blur();
  }, [isOff]);

  // Sends the trimmed text. It does nothing while the bar is off, while another text is on its
  // way, or when the field holds only spaces. In those cases the field keeps its content.
  const submit = async () => {
    const message = typed.current.trim();
    if (!isOpen || !message) return;
    setSending(true);
    // Comes before the wait, so that the field is free for the next guess while this one is being
    // confirmed.
    clear();
    const isAccepted = await onSend(message);
    setSending(false);
    // Gives a refused text back, but only into an empty field. If "kedi" is refused after the
    // player has begun to type "kö", then "kö" stays and "kedi" is dropped.
    if (!isAccepted && !typed.current) type(message);
  };

  return (
    <View style={[cizTableStyles.row, styles.bar]}>
      <MicButton state={voice} onPress={onMic} />
      <View style={[cizTableStyles.row, styles.box, isOff && styles.off]}>
        <TextInput
          ref={field}
          accessibilityLabel={mode.kind === 'chat' ? 'Mesaj yaz' : 'Tahminini yaz'}
          value={text}
          onChangeText={type}
          onSubmitEditing={() => void submit()}
          // Sending doesn't close the keyboard, because players often send one guess right after another.
          {...KEEP_KEYBOARD_ON_SUBMIT}
          editable={!isOff}
          maxLength={CIZ_GUESS_MAX}
          placeholder={placeholder}
          placeholderTextColor={CIZ_TABLE_COLORS.grey}
          autoCorrect={false}
          autoCapitalize="none"
          autoComplete="off"
          returnKeyType="send"
          disableFullscreenUI
          // The placeholder is sized to fit, but typed text follows the system's font size.
          allowFontScaling={text !== ''}
          onLayout={({ nativeEvent }) => setFieldWidth(nativeEvent.layout.width)}
          style={[styles.field, text === '' && { fontSize: placeholderSize(placeholder, fieldWidth) }]}
        />
        <MultiTouchButton
          {...KEEP_FIELD_FOCUS}
          accessibilityRole="button"
          accessibilityLabel={mode.kind === 'chat' ? 'Mesajı gönder' : 'Tahmini gönder'}
          aria-disabled={!canSend}
          hitSlop={5}
          quick
          onPress={() => void submit()}
          style={({ pressed }) => (canSend ? pressed && cizTableStyles.pressed : styles.dim)}
        >
          <AppGradient colors={TEAL_GRADIENT} style={[cizTableStyles.centred, styles.send]}>
            {sending ? (
              <ActivityIndicator size="small" color={CIZ_TABLE_COLORS.white} />
            ) : (
              <CizIcon name="send" size={18} color={CIZ_TABLE_COLORS.white} strokeWidth={2.2} />
            )}
          </AppGradient>
        </MultiTouchButton>
        {notice ? (
          <View style={[cizTableStyles.centred, styles.notice, NOTICES[notice.tone]]}>
            <LineText size={12} style={{ color: notice.tone === 'near' ? CIZ_TABLE_COLORS.gold : '#B91C1C' }}>
              {notice.text}
            </LineText>
          </View>
        ) : null}
      </View>
    </View>
  );
});

/**
 * While the bar is off, the reason takes the place of the placeholder. It goes through the same
 * size calculation, so a long reason is shown in smaller type.
 */
function placeholderOf(mode: GuessBarMode): string {
  if (mode.kind === 'off') return mode.reason;
  return mode.kind === 'guess' ? 'Tahminini yaz…' : 'Mesaj yaz (kelimeyi yazamazsın)';
}

/** Returns a font size from 9 to 13.5, at which the placeholder fits if possible. */
const placeholderSize = (placeholder: string, fieldWidth: number) =>
  fieldWidth > 0 ? Math.max(9, Math.min(13.5, fieldWidth / (placeholder.length * 0.54))) : 13.5;

/**
 * `none` has no label because `MicButton` draws nothing in that state. The `Record` type makes the
 * compiler ask for a label whenever another state is added.
 */
const MIC_LABELS: Record<Exclude<CizVoiceState, 'none'>, string> = {
  joining: 'Sesli sohbete bağlanıyor',
  on: 'Mikrofonu kapat',
  muted: 'Mikrofonu aç',
  listen: 'Sesli sohbete katıl',
  off: 'Sesli sohbete katıl',
};

/**
 * Only `on` counts as a pressed toggle and gets the green look. `muted`, `listen` and `off` look
 * the same, with a crossed-out microphone; the label tells a muted player from one who hasn't
 * joined.
 */
function MicButton({ state, onPress }: { state: CizVoiceState; onPress: () => void }) {
  if (state === 'none') return null;
  const live = state === 'on';
  // While the voice chat is connecting, a spinner replaces the icon and the button is disabled, so
  // a second press can't call `onMic`.
  const joining = state === 'joining';
  return (
    <MultiTouchButton
      {...IGNORE_LONG_PRESS_PROPS}
      accessibilityRole="button"
      accessibilityLabel={MIC_LABELS[state]}
      {...toggleButtonProps(live)}
      aria-busy={joining}
      aria-disabled={joining}
      disabled={joining}
      onPress={onPress}
      style={({ pressed }) => [
        cizTableStyles.centred,
        styles.mic,
        live && styles.live,
        pressed && cizTableStyles.pressed,
      ]}
    >
      {joining ? (
        <ActivityIndicator color={CIZ_TABLE_COLORS.teal} />
      ) : (
        <CizIcon
          name={live ? 'mic' : 'micOff'}
          size={22}
          color={live ? '#0B2A18' : CIZ_TABLE_COLORS.grey}
          strokeWidth={2.2}
        />
      )}
    </MultiTouchButton>
  );
}

/**
 * The keys have to match the values of `GuessFeedback.tone`, which is used directly as the index.
 */
const NOTICES = StyleSheet.create({
  near: { backgroundColor: '#FEF3C7', borderColor: '#FCD34D' },
  warn: { backgroundColor: '#FEE2E2', borderColor: '#FCA5A5' },
});

/**
 * The send button is 38 high and its `hitSlop` adds 5 on each side, which makes 48, the height of
 * the box. The bubble ignores touches, so a tap on it reaches the field below.
 */
const styles = StyleSheet.create({
  // Overlaps the field's edge, because a row of its own would take space from the canvas or the guesses.
  notice: {
    position: 'absolute',
    top: -11,
    left: 14,
    height: 20,
    maxWidth: '85%',
    paddingHorizontal: 10,
    borderRadius: 10,
    borderWidth: 1,
    pointerEvents: 'none',
  },
  bar: { height: GUESS_BAR_H, gap: 8 },
  mic: {
    width: 52,
    height: 52,
    borderRadius: 26,
    borderWidth: 2,
    borderColor: '#CBD5E1',
    backgroundColor: CIZ_TABLE_COLORS.white,
  },
  live: {
    borderColor: '#7EF5B4',
    backgroundColor: VOICE_GREEN,
    boxShadow: '0 0 14px rgba(61,220,132,0.6)',
  },
  box: {
    flex: 1,
    height: 48,
    paddingLeft: 14,
    paddingRight: 5,
    borderRadius: 24,
    borderWidth: 1.5,
    borderColor: CIZ_TABLE_COLORS.teal,
    backgroundColor: CIZ_TABLE_COLORS.white,
  },
  off: { borderColor: CIZ_TABLE_COLORS.line, backgroundColor: CIZ_TABLE_COLORS.ground },
  field: {
    flex: 1,
    minWidth: 0,
    height: 44,
    padding: 0,
    borderWidth: 0,
    fontSize: 15,
    fontWeight: '600',
    color: CIZ_TABLE_COLORS.navy,
  },
  send: { width: 38, height: 38, borderRadius: 19 },
  dim: { opacity: 0.45 },
});
