/*
 * Draws one chat message as a bubble with text, a photo or a gift, and puts read ticks under the
 * player's own messages. `MessageRow` works out the side, the style and whether a long press can
 * report the message, while `Content` chooses what goes inside. The row reports its entrance and
 * the layout of a gift under the message's key, so that the parent can tell which message they
 * belong to.
 */
import { memo, useState } from 'react';
import { Image, type LayoutRectangle, StyleSheet, Text, View } from 'react-native';
import { isLocalMessage } from '../../core/localMessages';
import { isChatImageUrl, isLocalImageUri, messagePreview } from '../../core/messageText';
import type { ChatMessage } from '../../core/store/records';
import { GiftMark } from '../../table/gifts/GiftArt';
import { GIFT_ORB, giftFromText } from '../../table/gifts/gifts';
import { COIN_IMAGE } from '../../ui/Coin';
import { formatChips } from '../../ui/format';
import { Pressable } from '../../ui/Pressable';
import { colors, spacing } from '../../ui/theme';
import { useReadOut } from '../../ui/useReadOut';
import { ReadTicks } from '../kit/ReadTicks';
import { ChatBubble } from './ChatBubble';
import { ChatPhoto, MESSAGE_LONG_PRESS_MS } from './ChatPhoto';
import { messageKey } from './newMessages';
import type { BubbleEntranceKind, BubbleGeometry } from './useChatFx';

/** Distances in and around the bubbles. They determine where a gift lands when it flies to its bubble. */
export const BUBBLE_GEOMETRY: BubbleGeometry = { listPad: spacing.lg, padX: 14, padY: 10, below: spacing.lg };
export const BUBBLE_GAP = 8;

interface MessageRowProps {
  message: ChatMessage;
  peerName: string;
  /**
   * Only the value at the first render decides whether the message is read out. Later values still
   * reach the bubble.
   */
  enter: BubbleEntranceKind;
  held: boolean;
  onEntered: (key: string) => void;
  /**
   * Called only for gifts, again whenever the layout of the bubble changes.
   */
  onGiftLayout: (key: string, layout: LayoutRectangle) => void;
  onPhoto: (address: string) => void;
  /** Called on a long press on the peer's message. Missing if messages can't be reported. */
  onReport?: (message: ChatMessage) => void;
}

/**
 * Memoized with a shallow comparison. Callbacks should keep their identity between renders, and a
 * changed message must be a new object, or the row would keep showing the old one.
 */
export const MessageRow = memo(function MessageRow(props: MessageRowProps) {
  const { message, peerName, enter, held, onEntered, onGiftLayout, onPhoto, onReport } = props;
  const mine = message.senderId === 'me';
  // Fixed at the first render, so that a later change of `enter` neither starts nor withdraws the
  // announcement.
  const [isNew] = useState(enter === 'receive');
  useReadOut(isNew && `${peerName}: ${messagePreview(message.text, message.type)}`);
  const isGift = message.type === 'gift';
  // Only gives the bubble a minimum width. A video counts here too, although `Content` shows its
  // text.
  const isMedia = isGift || message.type === 'image' || message.type === 'video';
  const key = messageKey(message);
  // Draw the first tick with an animation only if the player sees the message being sent.
  const [isJustSent] = useState(message.waits === true);
  // Undefined for the player's own messages and if reporting isn't possible. The bubble then gets
  // no `Pressable` around its content.
  const report = onReport && !mine ? () => onReport(message) : undefined;
  const content = (
    <>
      <Content message={message} peerName={peerName} onPhoto={onPhoto} onLongPress={report} />
      {mine ? (
        // Keeps the space for the tick until the service has the message.
        <View style={styles.ticks}>
          {message.waits ? null : <ReadTicks seen={message.read} size={13} animate={isJustSent} />}
        </View>
      ) : null}
    </>
  );
  return (
    <ChatBubble
      enter={enter}
      mine={mine}
      inverted
      held={held}
      onEntered={() => onEntered(key)}
      onLayout={isGift ? ({ nativeEvent }) => onGiftLayout(key, nativeEvent.layout) : undefined}
      style={[styles.bubble, mine ? styles.mine : styles.theirs, isMedia && styles.media, isGift && styles.gift]}
    >
      {report ? (
        <Pressable delayLongPress={MESSAGE_LONG_PRESS_MS} onLongPress={report}>
          {content}
        </Pressable>
      ) : (
        content
      )}
    </ChatBubble>
  );
});

interface ContentProps {
  message: ChatMessage;
  peerName: string;
  onPhoto: (address: string) => void;
  /** Used only for photos, which handle touches themselves. */
  onLongPress?: () => void;
}

/**
 * Anything that isn't a gift or a displayable photo ends up as plain text. This includes videos,
 * and images whose address passes neither check below.
 */
function Content({ message, peerName, onPhoto, onLongPress }: ContentProps) {
  const { type, text, senderId, localUri } = message;
  const writer = senderId === 'me' ? 'Sen' : peerName;
  if (type === 'gift')
    return <Gift text={text} about={senderId === 'me' ? 'Hediye gönderdin' : `${peerName} sana gönderdi`} />;
  if (type === 'image') {
    // A photo's local address works only on the phone that sends the photo.
    const isLocal = isLocalMessage(message) && (text === localUri || isLocalImageUri(text));
    // A local photo is shown as uploading. Once the message's text is a chat image address and no
    // longer local, the same branch shows it as a finished photo.
    if (isLocal || isChatImageUrl(text)) {
      return <ChatPhoto from={writer} {...{ localUri, onLongPress }} uri={text} uploading={isLocal} onOpen={onPhoto} />;
    }
  }
  return (
    <Text accessibilityLabel={`${writer}: ${text}`} style={styles.text}>
      {text}
    </Text>
  );
}

/**
 * The name, colors and price all come from the gift that `giftFromText` finds for the text. The
 * message itself carries no separate price.
 */
function Gift({ text, about }: { text: string; about: string }) {
  const gift = giftFromText(text);
  return (
    <View style={styles.giftRow}>
      <View style={[styles.orb, { backgroundColor: gift.soft, borderColor: gift.tone }]}>
        <GiftMark id={gift.id} color={gift.tone} size={0.7 * GIFT_ORB} />
      </View>
      <View style={styles.giftText}>
        <Text numberOfLines={1} style={[styles.giftName, { color: gift.tone }]}>
          {gift.label}
        </Text>
        <Text style={styles.giftAbout}>{about}</Text>
        <View style={styles.cost}>
          <Image source={COIN_IMAGE} style={styles.coin} />
          <Text style={styles.costText}>{formatChips(gift.cost)}</Text>
        </View>
      </View>
    </View>
  );
}

/**
 * The order in which `MessageRow` combines these matters: `gift` comes after `mine` and `theirs`,
 * so its background and border color replace theirs. The bubble takes its padding from
 * `BUBBLE_GEOMETRY`, so that a flying gift lands where the bubble really draws it. The height of
 * `ticks` equals the size passed to `ReadTicks`, so the bubble doesn't grow when the tick appears.
 */
const styles = StyleSheet.create({
  bubble: {
    maxWidth: '78%',
    marginBottom: BUBBLE_GAP,
    paddingVertical: BUBBLE_GEOMETRY.padY,
    paddingHorizontal: BUBBLE_GEOMETRY.padX,
    borderRadius: 16,
  },
  mine: { alignSelf: 'flex-end', backgroundColor: colors.primarySoft },
  theirs: {
    alignSelf: 'flex-start',
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  media: { minWidth: 140 },
  gift: { borderWidth: 1, borderColor: '#FED7AA', backgroundColor: '#FFF7ED' },
  text: { color: colors.text, fontSize: 15, lineHeight: 20 },
  ticks: { height: 13, alignItems: 'flex-end', marginTop: 2 },
  giftRow: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  orb: {
    width: GIFT_ORB,
    height: GIFT_ORB,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: GIFT_ORB / 2,
    borderWidth: 2,
  },
  giftText: { flexShrink: 1 },
  giftName: { fontSize: 15, fontWeight: '800' },
  giftAbout: { marginTop: 1, color: colors.textMuted, fontSize: 12 },
  cost: { flexDirection: 'row', alignItems: 'center', gap: 4, marginTop: 3 },
  coin: { width: 13, height: 13 },
  costText: { color: '#8A5A00', fontSize: 12, fontWeight: '800' },
});
