import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { isLocalMessage, localMessageId, serviceIdsOfLocalMessages, uniqueMessages } from '../../core/localMessages';
import { parseRecords } from '../../core/lookup';
import { api, type TableChatMessage } from '../../core/service/api';
import { pollAlways } from '../../core/service/polling';
import { refusalOf } from '../../core/service/refusal';
import { useAppStore } from '../../core/store';
import { hasTableChat } from '../../core/store/currentGame';
import { isBot } from '../../core/store/records';
import { isAppAway, onAppActive } from '../../platform/appState';
import { readOut } from '../../platform/readOut';
import { useWhileFocused } from '../../ui/screenFocus';
import { parseGiftLine } from '../gifts/gifts';
import { type GiftReceiver, recordSeatGift, scopeSeatGifts } from '../gifts/seatGifts';
import { TableChatOutbox } from '../tableChatOutbox';
import { briefName, firstName, SEAT_NAME_MAX } from './seatNames';

export const TABLE_CHAT_POLL_MS = 2000;
const MAX_SHOWN_LINES = 6;
const MAX_FLYING_GIFTS = 2;

export interface ChatLineData {
  id: string;
  text: string;
  /** The sender's id, from the service. The player's own messages have none until the service returns them. */
  userId?: string;
  /** Whether this is the service's copy of the player's own message. */
  mine?: boolean;
  /** Whether this is a notice without a sender. It is one whole sentence, even if a name in it contains a colon. */
  isNotice?: boolean;
}

/** A gift that another player gave. `from` and `to` are indexes in the list of seats. */
export interface GivenGift {
  from: number;
  to: number;
  giftId: string;
  caption: string;
}

let draft = { where: '', current: '' };

/**
 * Returns the player's unsent text for this table. The text survives minimizing the table, and the change from lobby to
 * match or back.
 */
export function tableChatDraft(tableId = ''): { current: string } {
  // A screen that is about to close no longer has a table.
  if (!tableId) return { current: '' };
  const where = `${useAppStore.getState().user.id}|${tableId}`;
  if (draft.where !== where) draft = { where, current: '' };
  return draft;
}

type Seats = readonly GiftReceiver[];

/**
 * Returns the messages to show after a response: those of the service, and this phone's messages and notices that the
 * service doesn't have. If nothing has changed, returns the same list, which avoids a render.
 */
export function mergeChat(
  lines: readonly ChatLineData[],
  messages: readonly Pick<TableChatMessage, 'id' | 'userId' | 'name' | 'text' | 'mine'>[],
): readonly ChatLineData[] {
  const lineOf = ({ id, userId, name, text, mine }: (typeof messages)[number]): ChatLineData => ({
    id,
    text: `${name}: ${text}`,
    // Nothing has checked the type of this id, so make sure that it is text.
    userId: String(userId),
    mine,
  });
  const knownIds = new Set(lines.map(({ id }) => id));
  const newMessages = messages.filter(({ id, mine = true }) => mine && !knownIds.has(id));
  const copyIds = serviceIdsOfLocalMessages(lines, newMessages.map(lineOf));
  const merged = messages.map(lineOf);
  // Keep this phone's messages and notices that the service doesn't have, such as the message about a gift to a bot.
  // Each stays right after the line before it, so new messages appear below. If that line has left the chat, remove
  // this one too, unless the chat is empty. If there was no line before it, move it to the end.
  let previousId: string | undefined;
  for (const line of lines) {
    const index = previousId === undefined ? merged.length : merged.findIndex(({ id }) => id === previousId) + 1;
    if (isLocalMessage(line) && !copyIds.has(line.id) && (index > 0 || merged.length === 0))
      merged.splice(index, 0, line);
    previousId = copyIds.get(line.id) ?? line.id;
  }
  const isSame =
    merged.length === lines.length && merged.every(({ id, text }, i) => id === lines[i].id && text === lines[i].text);
  return isSame ? lines : merged;
}

/**
 * Returns a function that finds the new gifts in each response of one table's chat. The first response counts as
 * history, so it yields none. Each message yields its gift at most once.
 */
export function newGiftTracker() {
  let seenIds: Set<string> | null = null;
  return (messages: readonly TableChatMessage[], seats: Seats): GivenGift[] => {
    const previousIds = seenIds;
    seenIds = new Set([...(previousIds ?? []), ...messages.map(({ id }) => id)]);
    if (!previousIds) return [];
    return messages.flatMap((message) => (message.mine || previousIds.has(message.id) ? [] : giftOf(message, seats)));
  };
}

function giftOf({ userId, name, text }: TableChatMessage, seats: Seats): GivenGift[] {
  const line = parseGiftLine(text);
  if (!line) return [];
  // Look for the giver's id first. Players may share a name, even the giver and the receiver.
  const giver = seats.find(({ id }) => id === String(userId)) ?? seats.find((seat) => seat.name === name);
  const to = seats.findIndex((seat) => seat !== giver && seat.name === line.target);
  if (!giver || to < 0) return [];
  const caption = `${firstName(name)} → ${firstName(line.target)}`;
  return [{ from: seats.indexOf(giver), to, giftId: line.gift.id, caption }];
}

/**
 * The match that the player last looked at, and who sat there then. The value outlives the screen, because a match
 * continues while its table is minimized.
 */
let lastSeen: { match: string; seats: Seats } = { match: '', seats: [] };

/** Returns a notice for each seat that a bot has taken over since the player last looked at this match. */
export function botTakeoverNotices(seats: Seats): string[] {
  const { user, game } = useAppStore.getState();
  // Wait for the next round. In 101 and Okey, the results between two rounds cover the chat.
  if (game?.phase !== 'playing' || seats.length === 0) return [];
  const match = [user.id, game.tableId, game.playId ?? game.startedAt].join('|');
  const previousSeats = lastSeen.match === match ? lastSeen.seats : seats;
  lastSeen = { match, seats };
  return seats.flatMap(({ id, name }, seat) => {
    const previousPlayer = previousSeats[seat];
    if (!previousPlayer?.id || !id || isBot({ id: previousPlayer.id }) || !isBot({ id })) return [];
    // Shorten the previous player's name. On a small phone in landscape, the text could otherwise be cut off before the
    // new player's name.
    return [`${briefName(previousPlayer.name || 'Oyuncu', SEAT_NAME_MAX)} masadan ayrıldı, yerine ${name} oynuyor`];
  });
}

/**
 * The chat of one table. `onGift` is called for gifts from other players that should be animated. Its `from` and `to`
 * are indexes in `seats`. `onGone` is called if the service no longer has the table.
 */
export function useTableChat(
  tableId: string | null | undefined,
  seats: Seats,
  onGift: (from: number, to: number, giftId: string, caption: string) => void,
  onGone?: () => void,
) {
  const [lines, setLines] = useState<readonly ChatLineData[]>([]);
  const [loaded, setLoaded] = useState(false);
  const latest = useRef({ seats, onGift, onGone });
  latest.current = { seats, onGift, onGone };
  const outbox = useMemo(() => (hasTableChat(tableId) ? new TableChatOutbox(tableId) : null), [tableId]);

  useWhileFocused(() => {
    const showNotices = () => {
      // Wait until the player is back in the app.
      if (isAppAway()) return;
      for (const text of botTakeoverNotices(seats)) {
        readOut(text);
        const line = { id: localMessageId(), text, isNotice: true };
        setLines((before) => [...before, line]);
      }
    };
    showNotices();
    return onAppActive(showNotices);
  }, [seats]);

  useEffect(() => {
    if (tableId) scopeSeatGifts(tableId);
    if (!hasTableChat(tableId) || !outbox) return;

    const newGifts = newGiftTracker();
    const polling = pollAlways(async (isWanted) => {
      const receiveMessages = outbox.messagesReceiver();
      const answer = await api.tableChat(tableId).catch((error) => {
        if (isWanted() && refusalOf(error)?.says('not_found')) {
          // Stop polling a table that no longer exists. The results of its last match may stay open for a long time.
          polling.stop();
          latest.current.onGone?.();
        }
        throw error;
      });
      const received = parseRecords(answer.messages);
      if (!isWanted() || !received) return;
      // Leave out messages from before this match, which would seem to be about it. The lobby shows them.
      const messages = uniqueMessages(received).filter(({ beforeMatch }) => !beforeMatch);
      for (const { name, text } of receiveMessages(messages)) readOut(`${name}: ${text}`);
      const { seats: currentSeats, onGift: animateGift } = latest.current;
      const { blockedUserIds } = useAppStore.getState();
      const gifts = newGifts(messages, currentSeats).filter(
        ({ from }) => !blockedUserIds.includes(String(currentSeats[from].id)),
      );
      // Animate only the last gifts, and add the others to their seats directly. After an absence, all missed gifts
      // would fly at once, perhaps over the player's own turn.
      for (const { to, giftId } of gifts.splice(0, gifts.length - MAX_FLYING_GIFTS)) {
        recordSeatGift(tableId, currentSeats[to], giftId, 0);
      }
      for (const { from, to, giftId, caption } of gifts) animateGift(from, to, giftId, caption);
      setLines((before) => mergeChat(before, messages));
      setLoaded(true);
    }, TABLE_CHAT_POLL_MS);
    return polling.stop;
  }, [tableId, outbox]);

  const addLine = useCallback((text: string) => {
    // Create the line outside the updater, which React may run more than once. A message with two ids would be shown
    // twice.
    const line = { id: localMessageId(), text };
    setLines((before) => [...before, line]);
  }, []);
  const send = useCallback(
    (name: string, text: string) => {
      const message = text.trim();
      if (!message) return;
      addLine(`${name}: ${message}`);
      outbox?.say(message);
    },
    [addLine, outbox],
  );

  const blockedIds = useAppStore((state) => state.blockedUserIds);
  const shownLines = useMemo(
    () => lines.filter(({ userId }) => !userId || !blockedIds.includes(userId)).slice(-MAX_SHOWN_LINES),
    [lines, blockedIds],
  );
  return { lines: shownLines, loaded, addLine, send };
}
