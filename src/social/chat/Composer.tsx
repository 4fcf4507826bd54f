/*
 * Renders the row in which a message is typed and sent, with buttons for photos and gifts and with
 * badges for their fees. The text lives in the draft and input hooks; the send button and the
 * keyboard's send key both go through submit, which leaves it to the parent whether the text is
 * accepted. While the chat is untouched, an invisible copy of the longer placeholder is measured
 * against the field, and the longer one is shown once both widths are known and it fits.
 */
import { useState } from 'react';
import { StyleSheet, Text, TextInput, useWindowDimensions, View } from 'react-native';
import Svg, { Circle, Path, Rect } from 'react-native-svg';
import { ScalePress } from '../../ui/Buttons';
import { formatChips } from '../../ui/format';
import { KEEP_KEYBOARD_ON_SUBMIT } from '../../ui/keyboard';
import { colors } from '../../ui/theme';
import { useDraft } from '../../ui/useDraft';
import { useTextInput } from '../../ui/useTextInput';
import { SendButton } from './SendButton';

interface ComposerProps {
  playerId: string;
  peerId: string;
  /** Initial text, if there is no saved draft. */
  draft?: string;
  /** Whether the chat seems to be empty after the first request for its messages, even if that has failed. */
  isUntouched: boolean;
  /**
   * Zero hides the badge and also drops the price from the button's accessibility label.
   */
  photoFee: number;
  messageFee: number;
  hasGifts: boolean;
  onPhoto: () => void;
  onGifts: () => void;
  /** Returns whether the text is being sent. */
  onSend: (text: string) => boolean;
}

const PLACEHOLDER = 'Mesaj yaz…';
const FIRST_PLACEHOLDER = 'Ya da kendi mesajını yaz…';
const MAX_TEXT_LENGTH = 1000;
/**
 * Shared by the field, the measured placeholder and the compact check. If the field and the probe
 * had different limits, the measured width would be wrong for large system fonts.
 */
const MAX_FONT_SCALE = 1.3;
/**
 * Compared with the window width after division by the font scale. A window 412 wide counts as 412
 * at scale 1, but as about 317 at scale 1.3, which makes the send button compact.
 */
const NARROW_WIDTH = 380;
/** The field's own padding, plus space for the cursor. */
const FIELD_PADDING = 28 + 4;

export function Composer(props: ComposerProps) {
  const { playerId, peerId, draft, isUntouched, photoFee, messageFee, hasGifts, onPhoto, onGifts, onSend } = props;
  // The rendering uses text, while submit looks up typed.current at the moment of the call, so it
  // doesn't depend on the value captured by the last render.
  const { text, typed, type, clear } = useTextInput(useDraft(playerId, peerId, draft));
  // Counts the attempts to send text that isn't blank, including those that onSend turns down.
  // SendButton receives the count.
  const [shot, setShot] = useState(0);
  // Zero means not measured yet, which keeps the short placeholder in place.
  const [widths, setWidths] = useState({ field: 0, placeholder: 0 });
  const { width, fontScale } = useWindowDimensions();
  // A placeholder 180 wide needs 180 + 32 = 212, so it fits a field of 215 but not one of 205.
  const fitsFirstPlaceholder =
    widths.field > 0 && widths.placeholder > 0 && widths.placeholder + FIELD_PADDING <= widths.field;

  // The keyboard's send key gets here even when the button is disabled, so the text may be blank.
  // Then the count stays as it is, but onSend is still asked. The field is cleared only if onSend
  // returns true, so a refused text stays available for another try.
  const submit = () => {
    if (typed.current.trim()) setShot(shot + 1);
    if (onSend(typed.current)) clear();
  };
  return (
    <View style={styles.row}>
      <ScalePress
        accessibilityLabel={photoFee > 0 ? `Resim gönder, ${formatChips(photoFee)} çip` : 'Resim gönder'}
        onPress={onPhoto}
        style={styles.round}
      >
        <PhotoIcon color={colors.primaryDark} />
        <Fee chips={photoFee} />
      </ScalePress>
      {hasGifts ? (
        <ScalePress accessibilityLabel="Hediye gönder" onPress={onGifts} style={styles.round}>
          <GiftBoxIcon />
        </ScalePress>
      ) : null}
      <TextInput
        {...KEEP_KEYBOARD_ON_SUBMIT}
        accessibilityLabel="Mesaj"
        value={text}
        onChangeText={type}
        onSubmitEditing={submit}
        onLayout={({ nativeEvent }) => {
          // Rounded down, while the placeholder's width is rounded up, so that fractions of a
          // pixel can't make a tight fit look sufficient.
          const field = Math.floor(nativeEvent.layout.width);
          // The two layout events can come in either order. Updating from the previous state keeps
          // the width that the other one has stored.
          setWidths((before) => ({ ...before, field }));
        }}
        maxLength={MAX_TEXT_LENGTH}
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        placeholder={isUntouched && fitsFirstPlaceholder ? FIRST_PLACEHOLDER : PLACEHOLDER}
        placeholderTextColor={colors.textLight}
        returnKeyType="send"
        disableFullscreenUI
        style={styles.field}
      />
      <View style={styles.send}>
        <SendButton
          disabled={!text.trim()}
          shot={shot}
          compact={width / Math.min(fontScale, MAX_FONT_SCALE) < NARROW_WIDTH}
          onPress={submit}
        />
        <Fee chips={messageFee} label={`Mesaj başına ${formatChips(messageFee)} çip`} />
      </View>
      {isUntouched ? (
        <View style={styles.probe}>
          <Text
            aria-hidden
            numberOfLines={1}
            maxFontSizeMultiplier={MAX_FONT_SCALE}
            onLayout={({ nativeEvent }) => {
              const placeholder = Math.ceil(nativeEvent.layout.width);
              setWidths((before) => ({ ...before, placeholder }));
            }}
            style={styles.probeText}
          >
            {FIRST_PLACEHOLDER}
          </Text>
        </View>
      ) : null}
    </View>
  );
}

/** Shows in the corner of a button how many chips its action costs. */
const Fee = ({ chips, label }: { chips: number; label?: string }) =>
  chips > 0 ? (
    <View style={styles.fee}>
      <Text accessibilityLabel={label} maxFontSizeMultiplier={1.2} style={styles.feeText}>
        {formatChips(chips)}
      </Text>
    </View>
  ) : null;

const PhotoIcon = ({ color }: { color: string }) => (
  <Svg width={22} height={22} viewBox="0 0 24 24" fill="none">
    <Rect x={3} y={4.5} width={18} height={15} rx={3.5} stroke={color} strokeWidth={1.9} />
    <Circle cx={8.4} cy={9.6} r={1.7} fill={colors.primary} />
    <Path
      d="m3.8 17.2 4.6-4.4 3 2.8 4.4-4.8 4.8 5"
      stroke={color}
      strokeWidth={1.9}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

/**
 * The box starts at y = 12 and the lid ends at 12.5, so they overlap without a gap. The white
 * ribbon has to come after both to be visible.
 */
const GiftBoxIcon = () => (
  <Svg width={22} height={22} viewBox="0 0 24 24" fill="none">
    <Path d="M4.5 12h15v7a2 2 0 0 1-2 2h-11a2 2 0 0 1-2-2Z" fill={colors.primary} />
    <Rect x={3} y={7.5} width={18} height={5} rx={1.4} fill={colors.primary} />
    <Path d="M12 7.5V21M3 12.4h18" stroke="#FFFFFF" strokeWidth={1.7} />
    <Path
      d="M12 7.3C9 7.3 6.9 6.3 7.4 4.5c.6-1.9 3.6-1 4.6 2.8 1-3.8 4-4.7 4.6-2.8.5 1.8-1.6 2.8-4.6 2.8Z"
      stroke={colors.primary}
      strokeWidth={1.8}
      strokeLinejoin="round"
    />
  </Svg>
);

/**
 * The horizontal padding of field, 14 on both sides, is the 28 in FIELD_PADDING, and its font size
 * must stay equal to that of probeText. Otherwise the fit check would compare the wrong widths.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  round: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: colors.bg,
  },
  fee: {
    position: 'absolute',
    top: -5,
    right: -5,
    paddingHorizontal: 4,
    paddingVertical: 1,
    borderRadius: 8,
    backgroundColor: colors.accent,
    pointerEvents: 'none',
  },
  send: { flexShrink: 0 },
  feeText: { color: '#3A1F00', fontSize: 9, fontWeight: '900' },
  field: {
    flex: 1,
    minWidth: 0,
    height: 40,
    paddingVertical: 0,
    paddingHorizontal: 14,
    borderRadius: 20,
    borderWidth: 0,
    outlineWidth: 0,
    color: colors.text,
    fontSize: 15,
    backgroundColor: colors.bg,
  },
  /** An invisible box in which the placeholder is measured. It is wide enough not to cut off the text. */
  probe: { position: 'absolute', width: 1000, opacity: 0, alignItems: 'flex-start', pointerEvents: 'none' },
  probeText: { fontSize: 15 },
});
