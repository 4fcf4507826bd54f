import { useCallback, useEffect, useRef, useState } from 'react';
import { api, type TableChatMessage } from '../core/api';
import { isServerTable } from '../games/okey101/play/record';
import { parseGiftLine } from './gifts';
import { type GiftReceiver, recordSeatGift, scopeSeatGifts } from './seatGifts';

export const CHAT_POLL_MS = 2000;
const KEPT_LINES = 6;
const OWN_LINE = 'msg-';

export interface ChatLine {
  id: string;
  text: string;
}

/** A gift that another player gave, between two places of the seat list. */
export interface SeenGift {
  from: number;
  to: number;
  giftId: string;
  caption: string;
}

type Seats = readonly GiftReceiver[];

/** A line that is shown before the service has it. */
export const ownLine = (text: string): ChatLine => ({ id: `${OWN_LINE}${Date.now()}`, text });

export const isOwnLine = ({ id }: ChatLine): boolean => id.startsWith(OWN_LINE);

export const withLine = (lines: readonly ChatLine[], line: ChatLine): readonly ChatLine[] =>
  [...lines, line].slice(-KEPT_LINES);

/**
 * The lines after the service's latest answer. A line of this phone gives way to the service's copy of the same words.
 * An answer without news gives the very same list, so that nothing is drawn again.
 */
export function mergeChat(
  lines: readonly ChatLine[],
  messages: readonly Pick<TableChatMessage, 'id' | 'name' | 'text'>[],
): readonly ChatLine[] {
  const told = messages.slice(-KEPT_LINES).map(({ id, name, text }) => ({ id: String(id), text: `${name}: ${text}` }));
  const waiting = lines.filter((line) => isOwnLine(line) && !told.some(({ text }) => text === line.text));
  const merged = [...told, ...waiting].slice(-KEPT_LINES);
  const isSame =
    merged.length === lines.length && merged.every(({ id, text }, i) => id === lines[i].id && text === lines[i].text);
  return isSame ? lines : merged;
}

/**
 * Finds the gifts among the messages of one table after another answer. What was said before the player came is history:
 * the first answer tells of none, and no line tells of its gift twice.
 */
export function giftWatch() {
  let seen: Set<string> | null = null;
  return (messages: readonly TableChatMessage[], seats: Seats): SeenGift[] => {
    const known = seen;
    seen = new Set([...(known ?? []), ...messages.map(({ id }) => String(id))]);
    if (!known) return [];
    return messages.flatMap((message) => (message.mine || known.has(String(message.id)) ? [] : giftOf(message, seats)));
  };
}

function giftOf({ userId, name, text }: TableChatMessage, seats: Seats): SeenGift[] {
  const line = parseGiftLine(text);
  if (!line) return [];
  const from = seats.findIndex((seat) => seat.id === userId || seat.name === name);
  const to = seats.findIndex((seat) => seat.name === line.target);
  if (from < 0 || to < 0 || from === to) return [];
  return [{ from, to, giftId: line.gift.id, caption: `${name} → ${line.target}` }];
}

/** The gift that a line of this phone tells of, behind the sender's name. */
function ownGift(text: string, seats: Seats): { giftId: string; receiver: GiftReceiver } | null {
  const line = parseGiftLine(text.slice(text.indexOf(':') + 1));
  const receiver = line && seats.find((seat) => seat.name === line.target);
  return receiver ? { giftId: line.gift.id, receiver } : null;
}

const hasChat = (tableId: string | null | undefined): tableId is string =>
  isServerTable(tableId ?? undefined) && !tableId?.startsWith('dev-');

/**
 * The talk of one table. `onGift` hears of each gift that somebody else at the table gives, with places of `seats`,
 * whose first one is the player.
 */
export function useTableChat(
  tableId: string | null | undefined,
  seats: Seats,
  onGift: (from: number, to: number, giftId: string, caption: string) => void,
) {
  const [lines, setLines] = useState<readonly ChatLine[]>([]);
  const [loaded, setLoaded] = useState(false);
  const now = useRef({ seats, onGift });
  now.current = { seats, onGift };

  useEffect(() => {
    if (tableId) scopeSeatGifts(tableId);
    if (!hasChat(tableId)) return;

    let stopped = false;
    const newGifts = giftWatch();
    const poll = async () => {
      const { messages } = await api.tableChat(tableId);
      if (stopped || !Array.isArray(messages)) return;
      const { seats: present, onGift: tell } = now.current;
      for (const { from, to, giftId, caption } of newGifts(messages, present)) {
        tell(from, to, giftId, caption);
        recordSeatGift(tableId, present[to], giftId);
      }
      setLines((before) => mergeChat(before, messages));
      setLoaded(true);
    };
    // The next poll tries again.
    const tick = () => void poll().catch(() => undefined);
    tick();
    const timer = setInterval(tick, CHAT_POLL_MS);
    return () => {
      stopped = true;
      clearInterval(timer);
    };
  }, [tableId]);

  const addLine = useCallback(
    (text: string) => {
      // Made once: React may work the list out more than once, and a line with two ids would be shown twice.
      const line = ownLine(text);
      setLines((before) => withLine(before, line));
      const gift = ownGift(text, now.current.seats);
      if (gift) recordSeatGift(tableId, gift.receiver, gift.giftId);
    },
    [tableId],
  );
  const send = useCallback(
    (name: string, text: string) => {
      const words = text.trim();
      if (!words) return;
      addLine(`${name}: ${words}`);
      if (hasChat(tableId)) api.sendTableChat(tableId, words).catch(() => undefined);
    },
    [addLine, tableId],
  );

  return { lines, loaded, addLine, send };
}
