/*
 * Shows the lobby's feed and the controls for taking part in it by text or by voice. The feed, the
 * blocked players and the voice connection live in shared stores: `ChatCard` reads the lines,
 * while `QuickLine` and `InputBar` send through `sendLobbyMessage` and never add a line
 * themselves. Tapping another player's line leads to a report, unless the keyboard is open or the
 * list has just moved. `MicButton` holds the table's voice while it is mounted, and `toggleMic`
 * decides whether a tap joins, switches the microphone or explains why it can't.
 */
import { memo, useCallback, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Image, Keyboard, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useCallConfig } from '../../core/callConfig';
import { isLocalMessage } from '../../core/localMessages';
import { useAppStore } from '../../core/store';
import { sameData } from '../../core/store/sameData';
import { AppGradient } from '../../ui/AppGradient';
import { avatarSource } from '../../ui/avatarSource';
import { ScalePress } from '../../ui/Buttons';
import { MAX_BOXED_TEXT_FONT_SCALE } from '../../ui/boxedText';
import { EARLY_TAP_MS, useEarlyTapCheck } from '../../ui/doubleTap';
import { KEEP_FIELD_FOCUS, KEEP_KEYBOARD_ON_SUBMIT } from '../../ui/keyboard';
import { IGNORE_LONG_PRESS_PROPS, MultiTouchButton } from '../../ui/MultiTouchButton';
import { NO_SCROLL_ANCHOR } from '../../ui/noScrollAnchor';
import { TapShield } from '../../ui/TapShield';
import { useLatest } from '../../ui/useLatest';
import { useTextInput, useTextInRef } from '../../ui/useTextInput';
import { TableVoiceButton } from '../../voice/TableVoiceButton';
import { setTableMic, type TableVoiceState, useTableVoice } from '../../voice/tableSession';
import { joinTableVoice } from '../../voice/tableVoice';
import { holdTableVoice } from '../../voice/tableVoiceHolds';
import { alertInLobby, type LobbyFeedItem, useLobbySession } from '../lobbySession';
import { tableChatDraft } from '../match/tableChat';
import { reportFromLobby, sendLobbyMessage } from './lobbyActions';
import type { LobbyControls } from './lobbyControls';
import { MicIcon, SendIcon, SpeakerIcon } from './lobbyIcons';
import { abs, angle, BORDER, type LobbyLook, MUTED, NAVY, round, TALK_GREEN } from './lobbyLooks';
import { ExpandRing } from './lobbyMotion';
import { type LobbyPartProps, RoundButton } from './lobbyParts';

const MAX_SHOWN_LINES = 20;
const MAX_MESSAGE_LENGTH = 200;

/**
 * Builds a selector for one table. The voice store holds a single session, which may belong to
 * another table, so the ids must match. Without the `Boolean` test, an undefined `tableId` would
 * match a session that has no table. Listening isn't enough: the mode must be 'talk' and the
 * microphone on.
 */
const isMicOnAt = (tableId: string | undefined) => (voice: TableVoiceState) =>
  Boolean(tableId) && voice.tableId === tableId && voice.status === 'on' && voice.mode === 'talk' && voice.micOn;

/** Whether the player's microphone is on at this table. */
export const useMicOn = (tableId: string | undefined): boolean => useTableVoice(isMicOnAt(tableId));

interface ChatCardProps extends LobbyPartProps {
  /** Shows whether the room can hear the player, instead of the ready-made messages. */
  mic?: { on: boolean };
  /**
   * Lets a voice room's card shrink until only the newest message fits, and leaves out the note about the microphone.
   */
  low?: boolean;
}

/** The lobby's feed: chat messages, and notices such as who joins or leaves. */
export function ChatCard({ c, look, mic, low = false }: ChatCardProps) {
  // Used by `scrollToEnd`, which runs when the content grows and when the list's own size changes.
  const list = useRef<ScrollView>(null);
  const feed = useLobbySession((state) => state.feed);
  const blockedIds = useAppStore((state) => state.blockedUserIds);
  // Blocked writers are removed before the cut, so they don't use up places. With 25 lines, 3 of
  // them blocked, 22 remain and the newest 20 are shown. Lines without a writer can't be blocked
  // and stay.
  const lines = feed.filter(({ writer }) => !writer || !blockedIds.includes(writer.id)).slice(-MAX_SHOWN_LINES);
  const scrollToEnd = () => list.current?.scrollToEnd({ animated: true });
  // A new message moves the others up, so a tap just afterwards may hit the wrong one.
  const isEarlyTap = useEarlyTapCheck(lines.at(-1)?.id);
  // Kept in a ref, so that opening or closing the keyboard doesn't change `report`. A new `report`
  // would re-render the memoized rows.
  const isTyping = useLatest(c.keyboardH > 0);
  // Handles a tap on somebody else's line. An open keyboard takes priority: the tap closes it and
  // reports nobody. Otherwise the report needs a writer and a list that hasn't just moved, and it
  // passes the line's `serverId` along to identify the message.
  const report = useCallback(
    ({ writer, avatarUrl, serverId }: LobbyFeedItem) => {
      // While the keyboard is open, “Hazırım” is hidden. Players then tap the page to close the keyboard, not to report
      // somebody.
      if (isTyping.current) Keyboard.dismiss();
      else if (writer && !isEarlyTap()) reportFromLobby({ ...writer, avatarUrl }, 'message', serverId);
    },
    [isTyping, isEarlyTap],
  );
  // The presence of `mic` chooses what goes under the list: the note about the microphone if it is
  // given, the ready-made messages if not. `low` has an effect only together with `mic`. Rows get
  // `onTap` only if they have a writer other than the player, so notices and the player's own
  // lines can't be reported.
  return (
    <View style={[styles.card, mic && low && styles.oneLine]}>
      <ScrollView
        ref={list}
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        onContentSizeChange={scrollToEnd}
        // The list gets shorter when the keyboard closes, because the seats and buttons come back. Without this, the
        // newest message would then be out of sight.
        onLayout={scrollToEnd}
        style={[NO_SCROLL_ANCHOR, styles.list]}
        contentContainerStyle={styles.lines}
      >
        {lines.map((item) => (
          <FeedRow
            key={item.id}
            item={item}
            look={look}
            voice={look.voice}
            onTap={item.writer && item.writer.id !== c.user.id ? report : undefined}
          />
        ))}
        {lines.length === 0 ? (
          <Text style={styles.welcome}>{look.voice ? 'Odaya' : 'Masaya'} hoş geldin! Bir selam ver 👋</Text>
        ) : null}
      </ScrollView>
      {mic && !low ? <MicNote on={mic.on} /> : null}
      {mic ? null : <QuickLines lines={quickLines(look, c)} look={look} />}
    </View>
  );
}

interface FeedRowProps {
  item: LobbyFeedItem;
  look: LobbyLook;
  /**
   * Passed separately from `look`; it affects the size of the picture and the text style.
   */
  voice: boolean;
  /** Opens the report sheet for the author, or closes the keyboard if it is open. */
  onTap?: (item: LobbyFeedItem) => void;
}

/**
 * Memoized, so a new message doesn't render the older rows again. This works as long as `item`,
 * `look` and `onTap` stay the same objects between renders.
 */
const FeedRow = memo(function FeedRow({ item, look, voice, onTap }: FeedRowProps) {
  // `said` separates chat from notices: a notice is dimmed, italic and has no coloured sender.
  const { sender, message, said } = splitSenderAndMessage(item);
  const faceStyle = voice ? styles.roomFace : styles.tableFace;
  const line = (
    <View style={[styles.line, !said && styles.noticeLine]}>
      {item.avatarUrl ? (
        <Image source={avatarSource(item.avatarUrl)} resizeMethod="resize" style={faceStyle} />
      ) : (
        <View style={[faceStyle, styles.noFace]} />
      )}
      <Text
        numberOfLines={2}
        style={[styles.text, said ? (voice ? styles.roomText : styles.tableText) : styles.notice]}
      >
        {sender ? <Text style={[styles.sender, { color: look.accent }]}>{sender}</Text> : null}
        {message}
      </Text>
    </View>
  );
  // Without a handler the row is plain content, so a screen reader doesn't offer it as a button.
  if (!onTap) return line;
  return (
    <MultiTouchButton
      {...IGNORE_LONG_PRESS_PROPS}
      touchAction="manipulation"
      accessibilityRole="button"
      accessibilityLabel={`${item.text}, şikayet et`}
      hitSlop={{ top: 3, bottom: 3 }}
      onPress={() => onTap(item)}
      style={({ pressed }) => pressed && styles.pressed}
    >
      {line}
    </MultiTouchButton>
  );
});

/** Splits a chat message into sender and text, at the first ": ". A notice stays whole, even if it contains a colon. */
export function splitSenderAndMessage(item: LobbyFeedItem) {
  // The colon stays with the sender and the space with the message. For “Ali: hadi”, the colon is
  // at 3 and `end` is 4, which gives “Ali:” and “ hadi”. Joined again, the two parts are always
  // the full text.
  const { id, serverId, text } = item;
  // Any one of three signs marks a line as chat: an id from the server, a message recognised as
  // local, or an id that starts with 'tc-'. Anything else counts as a notice.
  const said = Boolean(serverId) || isLocalMessage(item) || id.startsWith('tc-');
  const colon = said ? text.indexOf(': ') : -1;
  // If there is no colon, or it is the first character, `end` is 0: the sender is empty and the
  // whole text becomes the message.
  const end = colon > 0 ? colon + 1 : 0;
  return { said, sender: text.slice(0, end), message: text.slice(end) };
}

const MicNote = ({ on }: { on: boolean }) => (
  <View style={styles.foot}>
    <MicIcon size={12} color={on ? '#16A34A' : '#5B6A82'} />
    <Text
      numberOfLines={1}
      maxFontSizeMultiplier={MAX_BOXED_TEXT_FONT_SCALE}
      style={[styles.micText, on && styles.micOn]}
    >
      {on ? 'Mikrofonun açık, odadaki herkes seni duyuyor' : 'Mikrofonun kapalıyken de yazarak katılabilirsin'}
    </Text>
  </View>
);

/**
 * For 'renk' with `canak` at 0, the line after the first three is replaced by “Son kart benden!”.
 * The strict comparison leaves the list alone if `canak` isn't set. That case builds a new array
 * on each call, so `QuickLines` can't rely on comparing references.
 */
const quickLines = (look: LobbyLook, { game, options }: Pick<LobbyControls, 'game' | 'options'>) =>
  game === 'renk' && options.canak === 0 ? [...look.quick.slice(0, 3), 'Son kart benden!'] : look.quick;

interface QuickLinesProps {
  lines: readonly string[];
  look: LobbyLook;
}

/**
 * Compares its props with `sameData` instead of by reference, because `quickLines` may return a
 * new array with the same content. Inside, `keyboardShouldPersistTaps="always"` lets a message be
 * sent with one tap while the keyboard is open. The lines are React keys, so they must differ from
 * each other.
 */
const QuickLines = memo(function QuickLines({ lines, look }: QuickLinesProps) {
  // Returning nothing also removes the strip's bottom padding, which an empty `ScrollView` would
  // keep.
  if (lines.length === 0) return null;
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="always"
      showsHorizontalScrollIndicator={false}
      style={styles.quick}
      contentContainerStyle={styles.quickLines}
    >
      {lines.map((line) => (
        <QuickLine key={line} line={line} look={look} />
      ))}
    </ScrollView>
  );
}, sameData);

function QuickLine({ line, look }: { line: string; look: LobbyLook }) {
  // Counts the sends, and is also the shield's `key`. A new key mounts a fresh `TapShield`, so its
  // pause starts again after each message. At 0 there is no shield, so the first tap isn't held
  // up.
  const [taps, setTaps] = useState(0);
  // The result of `sendLobbyMessage` isn't used here, so the shield appears even if the message
  // was refused.
  const send = () => {
    sendLobbyMessage(line);
    setTaps(taps + 1);
  };
  return (
    <View>
      <MultiTouchButton
        touchAction="manipulation"
        accessibilityRole="button"
        accessibilityLabel={`Gönder: ${line}`}
        hitSlop={{ top: 6, bottom: 6 }}
        onPress={send}
        style={({ pressed }) => [
          styles.quickLine,
          { backgroundColor: look.light, borderColor: look.lightEdge },
          pressed && styles.pressed,
        ]}
      >
        <Text maxFontSizeMultiplier={MAX_BOXED_TEXT_FONT_SCALE} style={[styles.quickText, { color: look.accent }]}>
          {line}
        </Text>
      </MultiTouchButton>
      {/* The button looks the same after a tap, so players may tap it several times. The shield keeps those taps from
          sending the message again. */}
      {taps > 0 ? <TapShield key={taps} pauseMs={EARLY_TAP_MS} /> : null}
    </View>
  );
}

const GRADIENT_ANGLE = angle(145);

/** The text field for the chat, and the buttons beside it. */
export function InputBar({ c, look, bottom }: LobbyPartProps & { bottom: number }) {
  const { voice } = look;
  // The initializer runs once per mount, so the field keeps the draft of the table it was opened
  // with, even if `c.tableId` changes later.
  const [draft] = useState(() => tableChatDraft(c.tableId));
  const { text, typed, type, clear } = useTextInput(useTextInRef(draft));
  // Reads the text from the ref `typed` at the moment of sending. The field is cleared only if the
  // message was accepted, so a refused one stays there for another try.
  const send = () => {
    if (sendLobbyMessage(typed.current)) clear();
  };
  const hasVoice = useCallConfig((config) => config.table.ready);
  // With the keyboard open, the bar is lifted by its height and needs little padding: 300 gives a
  // margin of 300 and a padding of 8. When it is closed, the padding includes the inset below the
  // page, so a `bottom` of 34 gives 44.
  const spacing = c.keyboardH > 0 ? { marginBottom: c.keyboardH, paddingBottom: 8 } : { paddingBottom: bottom + 10 };
  // Affects the look and what screen readers hear, but doesn't disable the button. A press still
  // reaches `send`, and `sendLobbyMessage` decides. In a voice room the button isn't dimmed
  // either.
  const canSend = text.trim() !== '';
  // The label is both the spoken name and, with dots added, the placeholder. Half the height is
  // the corner radius, which makes the ends round: 48 gives 24.
  const [label, height] = voice ? ['Odaya yaz', 48] : ['Masaya yaz', 44];
  return (
    <View style={[styles.bar, voice && styles.voiceBar, spacing]}>
      {voice ? (
        <MicButton tableId={c.tableId} look={look} />
      ) : (
        <>
          <RoundButton label={c.muted ? 'Sesi aç' : 'Sesi kapat'} size={40} onPress={c.toggleMuted}>
            <SpeakerIcon color={NAVY} off={c.muted} />
          </RoundButton>
          {hasVoice && c.tableId ? (
            <View style={styles.tableVoice}>
              <TableVoiceButton tableId={c.tableId} size={40} />
            </View>
          ) : null}
        </>
      )}
      <View style={[styles.pill, { height, borderRadius: height / 2, borderColor: look.inputEdge }]}>
        <TextInput
          accessibilityLabel={label}
          value={text}
          onChangeText={type}
          onSubmitEditing={send}
          {...KEEP_KEYBOARD_ON_SUBMIT}
          maxLength={MAX_MESSAGE_LENGTH}
          placeholder={`${label}...`}
          placeholderTextColor="#94A3B8"
          returnKeyType="send"
          disableFullscreenUI
          style={styles.field}
        />
        <ScalePress
          {...KEEP_FIELD_FOCUS}
          accessibilityLabel="Gönder"
          aria-disabled={!canSend}
          hitSlop={4}
          quick
          onPress={send}
          style={!voice && !canSend && styles.idle}
        >
          {voice ? (
            <AppGradient colors={[look.lead[0], look.main]} {...GRADIENT_ANGLE} style={[styles.send, round(38)]}>
              <SendIcon size={18} />
            </AppGradient>
          ) : (
            <View style={[styles.send, round(34), { backgroundColor: look.main }]}>
              <SendIcon size={16} />
            </View>
          )}
        </ScalePress>
      </View>
    </View>
  );
}

const MIC_SIZE = 52;
const LIVE_COLORS = ['#7EF5B4', '#3DDC84', '#1E9E5A'] as const;

interface MicButtonProps {
  tableId: string | undefined;
  look: LobbyLook;
}

/**
 * The microphone button has three states: a spinner while busy, a green gradient with rings while
 * the microphone is on, and a white disc otherwise. It keeps no state of its own and follows the
 * voice store, so it also changes when the connection changes elsewhere.
 */
export function MicButton({ tableId, look }: MicButtonProps) {
  const hasVoice = useCallConfig((config) => config.table.ready);
  const live = useMicOn(tableId);
  // True while joining this table's voice or while the session reports itself busy. The button is
  // disabled meanwhile, so a second tap can't start another join.
  const busy = useTableVoice(
    (voice) => Boolean(tableId) && voice.tableId === tableId && (voice.status === 'joining' || voice.busy),
  );
  // Holds the table's voice as long as this button is mounted. The effect returns what
  // `holdTableVoice` returns, and React calls that as the cleanup on unmount, or before holding
  // another table. Dropping the `return` would leave the hold in place.
  useEffect(() => (hasVoice && tableId ? holdTableVoice(tableId) : undefined), [hasVoice, tableId]);

  const color = look.room?.talk ?? TALK_GREEN;
  // Shared by both rings. The second starts 800 ms later, half of the 1600 ms duration, so one is
  // still spreading when the other begins.
  const ring = { size: MIC_SIZE, color, duration: 1600, grow: 1.5, style: abs(0, 0) };
  const icon = busy ? (
    <ActivityIndicator color={look.main} />
  ) : (
    <MicIcon size={23} width={2.2} color={live ? '#0B2A18' : MUTED} off={!live} />
  );
  return (
    <View style={round(MIC_SIZE)}>
      {live ? (
        <>
          <ExpandRing {...ring} />
          <ExpandRing {...ring} delay={800} />
        </>
      ) : null}
      <ScalePress
        {...IGNORE_LONG_PRESS_PROPS}
        accessibilityLabel={live ? 'Mikrofonu kapat' : 'Mikrofonu aç'}
        aria-busy={busy}
        disabled={busy}
        onPress={() => toggleMic(tableId)}
        style={[round(MIC_SIZE), live && { boxShadow: `0 0 12px ${color}` }]}
      >
        {live ? (
          <AppGradient colors={LIVE_COLORS} {...GRADIENT_ANGLE} style={[styles.send, round(MIC_SIZE)]}>
            {icon}
          </AppGradient>
        ) : (
          <View style={[styles.send, styles.micOff, round(MIC_SIZE)]}>{icon}</View>
        )}
      </ScalePress>
    </View>
  );
}

/**
 * Checks the conditions from the outside in: a table, voice chat being available, a talking
 * connection, and finally the right to speak. The button is shown even where voice is unavailable,
 * so the player gets an explanation instead of a tap without effect.
 */
function toggleMic(tableId: string | undefined): void {
  if (!tableId) return;
  if (!useCallConfig.getState().table.ready) {
    alertInLobby('Sesli sohbet', 'Masada sesli sohbet şu an kapalı. Yazarak katılabilirsin.');
    return;
  }
  // Reads the store at the moment of the tap, so the decision doesn't depend on values from the
  // last render.
  const voice = useTableVoice.getState();
  // Unlike `isMicOnAt`, this ignores `micOn`. A muted player is still connected for talking, so a
  // tap should unmute and not join again.
  const isTalking = voice.tableId === tableId && voice.status === 'on' && voice.mode === 'talk';
  // Someone who is only listening, or connected to another table, also takes this path. The empty
  // `catch` keeps a failed join from becoming an unhandled rejection; nothing is shown to the
  // player from here.
  if (!isTalking) joinTableVoice(tableId).catch(() => undefined);
  else if (voice.canSpeak) setTableMic(!voice.micOn);
  else alertInLobby('Sesli sohbet', 'Bu masada yalnız VIP üyeler konuşabilir. Dinlemeye devam edebilirsin.');
}

/**
 * The list's `flex: 1` takes the height that the foot or the ready-made messages leave in the
 * card. `quick` sets `flexGrow: 0` because a `ScrollView` grows by default and would take part of
 * that height. `field` is 42 high, which just fits the lower pill: 44 minus a border of 1 at the
 * top and bottom.
 */
const styles = StyleSheet.create({
  card: {
    flexGrow: 1,
    flexShrink: 0,
    // Don't use `flexBasis` instead. Phones ignore it inside a `ScrollView`, so the card would grow with each message.
    height: 80,
    overflow: 'hidden',
    borderRadius: 16,
    borderWidth: 1,
    borderColor: BORDER,
    backgroundColor: '#FFFFFF',
  },
  oneLine: { height: 38 },
  list: { flex: 1 },
  // A short list sits at the bottom, where the next message appears.
  lines: { flexGrow: 1, justifyContent: 'flex-end', gap: 6, paddingVertical: 8, paddingHorizontal: 10 },
  welcome: { flexGrow: 1, color: MUTED, fontSize: 12.5, fontWeight: '600', textAlign: 'center', paddingVertical: 8 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  noticeLine: { opacity: 0.85 },
  roomFace: { width: 24, height: 24, borderRadius: 12 },
  tableFace: { width: 26, height: 26, borderRadius: 13 },
  noFace: { backgroundColor: BORDER },
  text: { flex: 1, fontSize: 13, lineHeight: 17 },
  tableText: { color: '#121826', fontWeight: '700' },
  roomText: { color: NAVY, fontWeight: '500' },
  notice: { color: MUTED, fontSize: 12, fontStyle: 'italic', fontWeight: '500' },
  sender: { fontWeight: '900' },
  foot: {
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 10,
    borderTopWidth: 1,
    borderTopColor: BORDER,
    backgroundColor: '#F8FAFC',
  },
  micText: { flexShrink: 1, color: '#5B6A82', fontSize: 10.5, fontWeight: '600' },
  micOn: { color: '#15803D' },
  quick: { flexGrow: 0, flexShrink: 0 },
  quickLines: { gap: 6, paddingHorizontal: 8, paddingBottom: 7 },
  quickLine: { height: 28, justifyContent: 'center', paddingHorizontal: 11, borderRadius: 14, borderWidth: 1 },
  quickText: { fontSize: 11.5, fontWeight: '800' },
  pressed: { opacity: 0.6 },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingTop: 8, paddingHorizontal: 12 },
  voiceBar: { minHeight: 72 },
  // `TableVoiceButton` is designed for the dark background of a table.
  tableVoice: { borderRadius: 20, backgroundColor: NAVY },
  pill: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 16,
    paddingRight: 5,
    borderWidth: 1,
    backgroundColor: '#FFFFFF',
  },
  // The pill is the field's frame, so the field has no outline of its own.
  field: { flex: 1, minWidth: 0, height: 42, padding: 0, outlineWidth: 0, color: NAVY, fontSize: 14 },
  send: { alignItems: 'center', justifyContent: 'center' },
  idle: { opacity: 0.4 },
  micOff: { borderWidth: 2, borderColor: '#CBD5E1', backgroundColor: '#FFFFFF' },
});
