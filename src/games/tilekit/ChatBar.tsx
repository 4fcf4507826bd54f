import { type RefObject, useEffect, useRef } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import Animated, {
  Easing,
  FadeIn,
  FadeOut,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { GiftWiggle } from '../../table/gifts/GiftSheet';
import { useRecentTableMessages } from '../../table/match/ChatTicker';
import { briefName, SEAT_NAME_MAX } from '../../table/match/seatNames';
import type { ChatLineData } from '../../table/match/tableChat';
import { GameIcon } from '../../ui/GameIcon';
import { IconButton, type IconButtonProps } from '../../ui/IconButton';
import { useKeyboardOverlap } from '../../ui/keyboard';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { T } from '../../ui/tableTokens';
import { useBackButton } from '../../ui/useBackButton';
import { useTextInput, useTextInRef } from '../../ui/useTextInput';
import { TableVoiceButton } from '../../voice/TableVoiceButton';
import type { LayoutFrame } from './layout';
import { abs } from './TableControls';

const SHOWN_MS = 7000;
/** Total of the spaces above and below the chat bar while it is raised over the keyboard. */
const RAISED_GAPS = 14;

interface ChatToastsProps {
  lines: readonly ChatLineData[];
  loaded: boolean;
  frame: LayoutFrame;
  max: number;
  /** Frame of the chat bar, if it rises with the keyboard. */
  bar?: LayoutFrame;
}

/** Shows the chat lines of the last few seconds. */
export function ChatToasts({ lines, loaded, frame, max, bar }: ChatToastsProps) {
  const visible = useRecentTableMessages(lines, loaded, { most: max, shownMs: SHOWN_MS });

  // In portrait, the chat bar rises with the keyboard, and the newest lines must stay above it.
  const { ref, onLayout, overlap } = useKeyboardOverlap();
  const measuredFrame = { ...frame, h: frame.h + (bar ? bar.h + RAISED_GAPS : 0) };
  return (
    <>
      <View ref={ref} collapsable={false} onLayout={onLayout} style={[styles.place, abs(measuredFrame)]} />
      <View style={[styles.toasts, abs({ ...frame, y: frame.y - overlap })]}>
        {visible.map(({ id, text, isNotice }) => {
          const colon = isNotice ? -1 : text.indexOf(': ', 1);
          const message = colon > 0 ? text.slice(colon + 2) : text;
          return (
            <Animated.View
              key={id}
              entering={FadeIn.duration(180)}
              exiting={FadeOut.duration(260)}
              style={styles.toast}
            >
              {/* Many long messages must not cover half the board. */}
              <Text
                allowFontScaling={false}
                numberOfLines={visible.length > 2 && !isNotice ? 1 : 2}
                style={styles.toastText}
              >
                {colon > 0 ? (
                  <Text style={styles.speaker}>{briefName(text.slice(0, colon), SEAT_NAME_MAX)} </Text>
                ) : null}
                {message}
              </Text>
            </Animated.View>
          );
        })}
      </View>
    </>
  );
}

interface GiftButtonProps {
  size: number;
  /** View that the player's gifts fly from. */
  anchor: RefObject<View | null>;
  onPress: () => void;
}

export const GiftButton = ({ size, anchor, onPress }: GiftButtonProps) => (
  <MultiTouchButton
    accessibilityRole="button"
    accessibilityLabel="Hediye gönder"
    hitSlop={6}
    style={({ pressed }) => [
      styles.gift,
      { width: size, height: size, borderRadius: size / 2 },
      pressed && styles.pressed,
    ]}
    onPress={onPress}
  >
    <View ref={anchor} collapsable={false}>
      <GiftWiggle>
        <GameIcon name="gift" size={Math.round(0.52 * size)} color={T.gold} />
      </GiftWiggle>
    </View>
  </MultiTouchButton>
);

interface ChatBarProps {
  frame: LayoutFrame;
  tableId: string;
  giftButton: RefObject<View | null>;
  draft: RefObject<string>;
  /** The one button that depends on the game. */
  ownKey: Pick<IconButtonProps, 'icon' | 'label' | 'onPress'>;
  onSay: (text: string) => void;
  onChat: () => void;
  onGift: () => void;
}

/** The lower edge of a portrait table, with voice, chat and gifts. It rises above the keyboard. */
export function ChatBar({ frame, tableId, giftButton, draft, ownKey, onSay, onChat, onGift }: ChatBarProps) {
  const { place, lift, raised } = useKeyboardLift();
  const style = useAnimatedStyle(() => ({ transform: [{ translateY: -lift.value }] }));
  return (
    <>
      <View {...place} collapsable={false} style={[abs(frame), styles.place]} />
      {/* The whole bar moves, because Android passes touches to the field only inside the bounds of all its
          parents. */}
      <Animated.View style={[styles.bar, abs(frame), raised && styles.raised, style]}>
        <TableVoiceButton tableId={tableId} size={32} />
        <IconButton {...ownKey} size={32} />
        <MessageField draft={draft} onSay={onSay} />
        <IconButton icon="chat" label="Sohbet" size={32} onPress={onChat} />
        <GiftButton size={32} anchor={giftButton} onPress={onGift} />
      </Animated.View>
    </>
  );
}

interface ChatPopoverProps {
  frame: LayoutFrame;
  draft: RefObject<string>;
  onSay: (text: string) => void;
  onClose: () => void;
}

/** The chat field for landscape, where there is no space for a bar. */
export function ChatPopover({ frame, draft, onSay, onClose }: ChatPopoverProps) {
  const submit = useRef<() => void>(() => undefined);
  useBackButton(true, onClose);
  const say = (text: string) => {
    onSay(text);
    onClose();
  };
  return (
    <View style={[styles.bar, styles.popover, abs(frame)]}>
      <MessageField autoFocus draft={draft} submit={submit} onSay={say} />
      <IconButton icon="send" label="Gönder" size={32} onPress={() => submit.current()} />
      <IconButton icon="close" label="Kapat" size={32} onPress={onClose} />
    </View>
  );
}

interface MessageFieldProps {
  autoFocus?: boolean;
  /**
   * The text typed so far. It outlives the field, which unmounts when the phone is rotated, the popover is closed or
   * the hand ends.
   */
  draft: RefObject<string>;
  /** Receives the function that sends the text, for a button beside the field. */
  submit?: RefObject<() => void>;
  onSay: (text: string) => void;
}

function MessageField({ autoFocus, draft, submit, onSay }: MessageFieldProps) {
  const { text, typed, type, clear } = useTextInput(useTextInRef(draft));
  const send = () => {
    const message = typed.current;
    clear();
    onSay(message);
  };
  if (submit) submit.current = send;
  return (
    <TextInput
      autoFocus={autoFocus}
      value={text}
      onChangeText={type}
      onSubmitEditing={send}
      maxLength={160}
      placeholder="Masaya yaz…"
      placeholderTextColor="rgba(226,244,234,0.55)"
      returnKeyType="send"
      disableFullscreenUI
      style={styles.field}
    />
  );
}

function useKeyboardLift() {
  const { ref, onLayout, overlap } = useKeyboardOverlap();
  const lift = useSharedValue(0);
  useEffect(() => {
    const to = overlap > 0 ? overlap + 8 : 0;
    lift.value = withTiming(to, { duration: to > 0 ? 160 : 140, easing: Easing.out(Easing.cubic) });
  }, [overlap, lift]);
  return { place: { ref, onLayout }, lift, raised: overlap > 0 };
}

const styles = StyleSheet.create({
  toasts: { justifyContent: 'flex-end', alignItems: 'flex-start', gap: 4, pointerEvents: 'none' },
  toast: {
    maxWidth: '100%',
    paddingHorizontal: 9,
    paddingVertical: 2,
    borderRadius: 10,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: T.panelBorder,
    backgroundColor: 'rgba(2,14,10,0.78)',
  },
  toastText: { color: '#FFFFFF', fontSize: 11.5, lineHeight: 14, fontWeight: '600' },
  speaker: { color: T.gold, fontWeight: '900' },
  gift: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: T.panelBorder,
    backgroundColor: T.panel,
  },
  pressed: { opacity: 0.75 },
  place: { pointerEvents: 'none' },
  raised: { zIndex: 90 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 6,
    borderRadius: 22,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: T.panelBorder,
    backgroundColor: T.panelStrong,
  },
  popover: { zIndex: 90, borderWidth: 1 },
  field: {
    flex: 1,
    minWidth: 0,
    height: 32,
    paddingVertical: 0,
    paddingHorizontal: 12,
    borderRadius: 16,
    // No outline, because the field's own background shows where the player types.
    outlineWidth: 0,
    backgroundColor: 'rgba(255,255,255,0.08)',
    color: '#FFFFFF',
    fontSize: 12.5,
    fontWeight: '600',
  },
});
