import { type ReactNode, type RefObject, useRef, useState } from 'react';
import { ScrollView, StyleSheet, TextInput, View, type ViewStyle } from 'react-native';
import { briefName, SEAT_NAME_MAX } from '../../table/match/seatNames';
import type { ChatLineData } from '../../table/match/tableChat';
import { TableText } from '../../table/match/tableText';
import { labelWithNewCount } from '../../ui/format';
import { KEEP_FIELD_FOCUS, KEEP_KEYBOARD_ON_SUBMIT } from '../../ui/keyboard';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { NO_SCROLL_ANCHOR } from '../../ui/noScrollAnchor';
import { ScreenReaderFocusedHeading } from '../../ui/ScreenReaderFocusedHeading';
import { TapShield } from '../../ui/TapShield';
import { useBackButton } from '../../ui/useBackButton';
import { useTextInput, useTextInRef } from '../../ui/useTextInput';
import { ChatIcon, CloseIcon, SendIcon } from './icons';
import type { SocialTone } from './tones';
import { RoundButton } from './VoiceControls';

const MAX_MESSAGE_LENGTH = 200;
/**
 * A panel with `fill` shows its title only from this height, at scale 1. In a lower one, as above a high keyboard, the
 * messages need the title's space.
 */
const MIN_TITLED_HEIGHT = 136;

export interface ChatPanelProps {
  tone: SocialTone;
  scale?: number;
  lines: readonly ChatLineData[];
  onSend: (text: string) => void;
  /** The text being typed, which survives closing the panel */
  draft: RefObject<string>;
  /** Without it, the panel can't be closed. */
  onClose?: () => void;
  /** Whether the player opened the panel themselves. A screen reader then continues here. */
  wasOpened?: boolean;
  canWrite?: boolean;
  /** Replaces the field if the player can't write */
  lockedText?: string;
  /** Height of the space for the panel, if the panel fills all of it */
  fill?: number;
}

export function ChatPanel(props: ChatPanelProps) {
  const { tone, scale = 1, lines, onSend, draft, onClose, canWrite = true, fill } = props;
  const { lockedText = 'Elendin; yalnız okuyabilirsin', wasOpened = false } = props;
  const list = useRef<ScrollView>(null);
  const scrollToEnd = () => list.current?.scrollToEnd({ animated: false });
  useBackButton(onClose !== undefined, () => onClose?.());
  const panel = {
    padding: 10 * scale,
    gap: 8 * scale,
    borderRadius: 18 * scale,
    backgroundColor: tone.panel,
    borderColor: tone.panelBorder,
    boxShadow: `0 12px 28px rgba(0,0,0,${tone.dark ? 0.55 : 0.22})`,
  };
  const Heading = wasOpened ? ScreenReaderFocusedHeading : View;
  return (
    // Keep Android from collapsing this view. Otherwise, a screen reader would alternate between the messages and the
    // players behind the panel.
    <View collapsable={false} style={[styles.panel, panel, fill !== undefined && styles.fill]}>
      {fill !== undefined && fill < MIN_TITLED_HEIGHT * scale ? null : (
        <View style={styles.head}>
          <Heading>
            <TableText size={13 * scale} style={[styles.heavy, { color: tone.text }]}>
              Masa sohbeti
            </TableText>
          </Heading>
          {onClose ? (
            <MultiTouchButton
              accessibilityRole="button"
              accessibilityLabel="Sohbeti kapat"
              hitSlop={8}
              onPress={onClose}
              style={({ pressed }) => [styles.close, tone.dark ? styles.dark : styles.light, pressed && styles.pressed]}
            >
              <CloseIcon color={tone.icon} />
            </MultiTouchButton>
          ) : null}
        </View>
      )}
      <ScrollView
        ref={list}
        keyboardShouldPersistTaps="handled"
        onContentSizeChange={scrollToEnd}
        // When the keyboard opens, the list may get shorter and has to scroll to the end again.
        onLayout={scrollToEnd}
        style={[NO_SCROLL_ANCHOR, fill !== undefined ? styles.list : { flexGrow: 0, maxHeight: 118 * scale }]}
      >
        {lines.length === 0 ? (
          <TableText size={12 * scale} style={[styles.note, { color: tone.sub }]}>
            Henüz kimse yazmadı. İlk sen yaz!
          </TableText>
        ) : null}
        {lines.map((line) => (
          <Line key={line.id} text={line.text} tone={tone} scale={scale} />
        ))}
      </ScrollView>
      {canWrite ? (
        <Field tone={tone} scale={scale} draft={draft} onSend={onSend} />
      ) : (
        <TableText size={11.5 * scale} style={[styles.note, { color: tone.sub }]}>
          {lockedText}
        </TableText>
      )}
      {/* The panel may appear under a finger that has just picked a player. A second tap isn't meant for the panel. */}
      {onClose ? <TapShield /> : null}
    </View>
  );
}

interface ChatOverlayProps {
  open: boolean;
  /** The chat was hidden automatically, because the player has to see or choose something below it. */
  gaveWay: boolean;
  style: ViewStyle;
  children: ReactNode;
}

/** Place of the chat over a portrait table */
export function ChatOverlay({ open, gaveWay, style, children }: ChatOverlayProps) {
  const [height, setHeight] = useState(0);
  if (!open && !gaveWay) return null;
  return (
    <View
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.place, style, !open && { height }]}
    >
      {/* For a moment, absorbs taps that were still meant for the chat. Otherwise, they could pick a player who has
          just been uncovered. */}
      {open ? children : <TapShield />}
    </View>
  );
}

/** Size at scale 1. Fits two messages of two rows each, or a single long one. */
export const TABLE_CHAT_PREVIEW_DIMENSIONS = { width: 200, height: 66 };
const MAX_ROWS = 4;

type TableChatPreviewProps = Pick<ChatPanelProps, 'tone' | 'lines'> & { scale: number };

/** The last message or two, for the small space between the players. The whole chat would cover their seats. */
export const TableChatPreview = ({ tone, scale, lines }: TableChatPreviewProps) => (
  <View style={[styles.words, { rowGap: 2 * scale }]}>
    {lines
      .slice(-2)
      .reverse()
      .map((line) => (
        <View key={line.id} style={styles.bubbleRow}>
          <View
            style={[
              styles.bubble,
              { paddingHorizontal: 7 * scale, paddingVertical: 2 * scale, borderRadius: 10 * scale },
              { backgroundColor: tone.panel },
            ]}
          >
            <Line text={line.text} tone={tone} scale={scale} low />
          </View>
        </View>
      ))}
  </View>
);

interface LineProps {
  text: string;
  tone: SocialTone;
  scale: number;
  /** Whether there is little space */
  low?: boolean;
}

function Line({ text, tone, scale, low = false }: LineProps) {
  const nameEnd = text.indexOf(': ');
  const writer = text.slice(0, nameEnd);
  const name = low ? briefName(writer, SEAT_NAME_MAX) : writer;
  return (
    <TableText
      size={(low ? 11.5 : 12.5) * scale}
      numberOfLines={low ? MAX_ROWS : undefined}
      style={[styles.line, { color: tone.text, lineHeight: (low ? 13.5 : 17) * scale }]}
    >
      {nameEnd > 0 ? (
        <>
          <TableText style={[styles.heavy, { color: tone.barSub }]}>{name}</TableText>
          {text.slice(nameEnd)}
        </>
      ) : (
        text
      )}
    </TableText>
  );
}

interface FieldProps extends Pick<ChatPanelProps, 'tone' | 'draft' | 'onSend'> {
  scale: number;
}

function Field({ tone, scale, draft, onSend }: FieldProps) {
  const { text, typed, type, clear } = useTextInput(useTextInRef(draft));
  const isEmpty = !text.trim();
  const submit = () => {
    const message = typed.current.trim();
    if (!message) return;
    clear();
    onSend(message.slice(0, MAX_MESSAGE_LENGTH));
  };
  const field = {
    height: Math.max(44, 40 * scale),
    borderRadius: 14 * scale,
    paddingHorizontal: 12 * scale,
    fontSize: 13 * scale,
    color: tone.text,
    backgroundColor: tone.input,
  };
  return (
    <View style={styles.writing}>
      <TextInput
        accessibilityLabel="Masaya yaz"
        value={text}
        onChangeText={type}
        onSubmitEditing={submit}
        // Keep the keyboard open, because a player who has sent a message often writes another one.
        {...KEEP_KEYBOARD_ON_SUBMIT}
        maxLength={MAX_MESSAGE_LENGTH}
        placeholder="Masaya yaz…"
        placeholderTextColor={tone.placeholder}
        returnKeyType="send"
        disableFullscreenUI
        style={[styles.field, field]}
      />
      <MultiTouchButton
        {...KEEP_FIELD_FOCUS}
        accessibilityRole="button"
        accessibilityLabel="Gönder"
        aria-disabled={isEmpty}
        quick
        onPress={submit}
        style={({ pressed }) => ({ opacity: isEmpty ? 0.5 : pressed ? 0.8 : 1 })}
      >
        <View style={[styles.send, { backgroundColor: tone.primary[1] }]}>
          <SendIcon />
        </View>
      </MultiTouchButton>
    </View>
  );
}

interface ChatButtonProps {
  tone: SocialTone;
  scale?: number;
  open: boolean;
  unread?: number;
  onPress: () => void;
}

/** Opens and closes the chat on a table that has no place for it beside the players. */
export const ChatButton = ({ tone, scale = 1, open, unread = 0, onPress }: ChatButtonProps) => (
  <RoundButton
    size={40 * scale}
    tone={tone}
    label={open ? 'Masa sohbetini kapat' : labelWithNewCount('Masa sohbeti', unread)}
    active={open}
    badge={open ? 0 : unread}
    onPress={onPress}
  >
    <ChatIcon size={18 * scale} color={tone.icon} />
  </RoundButton>
);

const styles = StyleSheet.create({
  place: { position: 'absolute', pointerEvents: 'box-none' },
  panel: { borderWidth: 1 },
  fill: { flex: 1 },
  head: { minHeight: 20, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  heavy: { fontWeight: '900' },
  close: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  dark: { backgroundColor: 'rgba(255,255,255,0.08)' },
  light: { backgroundColor: '#F3F5F9' },
  pressed: { opacity: 0.75 },
  list: { flex: 1 },
  note: { fontWeight: '600' },
  line: { fontWeight: '600' },
  // Messages that don't fit above the newest one wrap into another column, which is clipped.
  words: { flex: 1, flexDirection: 'column-reverse', flexWrap: 'wrap', justifyContent: 'center', overflow: 'hidden' },
  bubbleRow: { width: '100%', alignItems: 'center' },
  bubble: { maxWidth: '100%' },
  writing: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  field: { flex: 1, minWidth: 0, borderWidth: 0, fontWeight: '600' },
  send: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', borderRadius: 22 },
});
