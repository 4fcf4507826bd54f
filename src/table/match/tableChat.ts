import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { recordsOf } from '../../core/lookup';
import { arrivedLines, eachOnce, isOwnLine, ownLineId } from '../../core/ownLines';
import { api, type TableChatMessage } from '../../core/service/api';
import { pollAlways } from '../../core/service/polling';
import { refusalOf } from '../../core/service/refusal';
import { useAppStore } from '../../core/store';
import { isBot } from '../../core/store/records';
import { hasTalk } from '../../core/store/tableGame';
import { isAppAway, onAppActive } from '../../platform/appState';
import { readOut } from '../../platform/readOut';
import { useWhileInFront } from '../../ui/useScreenFocus';
import { parseGiftLine } from '../gifts/gifts';
import { type GiftReceiver, recordSeatGift, scopeSeatGifts } from '../gifts/seatGifts';
import { Speech } from '../speech';
import { briefName, callName, SEAT_LETTERS } from './seatNames';

export const CHAT_POLL_MS = 2000;
const SHOWN_LINES = 6;
const FLYING_GIFTS = 2;

export interface ChatLine {
  id: string;
  text: string;
  /** Who has said it, as the service tells. The player's own words have none before that. */
  userId?: string;
  /** The service's copy of the player's own words. */
  mine?: boolean;
  /** Nobody has said it: it is one whole sentence, whatever stands in a name. */
  isNotice?: boolean;
}

/** A gift that another player gave, between two places of the seat list. */
export interface SeenGift {
  from: number;
  to: number;
  giftId: string;
  caption: string;
}

let begun = { where: '', current: '' };

/**
 * What the player is writing to this table. It is still there when the table was made small and is opened again, and when the
 * lobby gives way to a match, or that to the lobby.
 */
export function lineBegunAt(tableId = ''): { current: string } {
  // A screen that is about to go has lost its table already.
  if (!tableId) return { current: '' };
  const where = `${useAppStore.getState().user.id}|${tableId}`;
  if (begun.where !== where) begun = { where, current: '' };
  return begun;
}

type Seats = readonly GiftReceiver[];

/**
 * The lines after the service's latest answer: its own, and the player's that it doesn't have. An answer without news gives
 * the very same list, so that nothing is drawn again.
 */
export function mergeChat(
  lines: readonly ChatLine[],
  messages: readonly Pick<TableChatMessage, 'id' | 'userId' | 'name' | 'text' | 'mine'>[],
): readonly ChatLine[] {
  const lineOf = ({ id, userId, name, text, mine }: (typeof messages)[number]): ChatLine => ({
    id,
    text: `${name}: ${text}`,
    // Some services write it as a number.
    userId: String(userId),
    mine,
  });
  const known = new Set(lines.map(({ id }) => id));
  const fresh = messages.filter(({ id, mine = true }) => mine && !known.has(id));
  const arrived = arrivedLines(lines, fresh.map(lineOf));
  const merged = messages.map(lineOf);
  // Some of them never reach it, as a gift to a bot. Each stays behind the line it followed, and others are heard below it.
  let before: string | undefined;
  for (const line of lines) {
    const place = before === undefined ? merged.length : merged.findIndex(({ id }) => id === before) + 1;
    if (isOwnLine(line) && !arrived.has(line.id) && (place > 0 || merged.length === 0)) merged.splice(place, 0, line);
    before = arrived.get(line.id) ?? line.id;
  }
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
    seen = new Set([...(known ?? []), ...messages.map(({ id }) => id)]);
    if (!known) return [];
    return messages.flatMap((message) => (message.mine || known.has(message.id) ? [] : giftOf(message, seats)));
  };
}

function giftOf({ userId, name, text }: TableChatMessage, seats: Seats): SeenGift[] {
  const line = parseGiftLine(text);
  if (!line) return [];
  const from = seats.findIndex((seat) => seat.id === userId || seat.name === name);
  const to = seats.findIndex((seat) => seat.name === line.target);
  if (from < 0 || to < 0 || from === to) return [];
  return [{ from, to, giftId: line.gift.id, caption: `${callName(name)} → ${callName(line.target)}` }];
}

/** Who sat at the player's match when they last looked. It outlives the screen: a match goes on while its table is small. */
let lastSeen: { match: string; seats: Seats } = { match: '', seats: [] };

/** Tells of each place that a bot has taken over from somebody since the player last looked at this match. */
export function takenOver(seats: Seats): string[] {
  const { user, game } = useAppStore.getState();
  // Between two hands the results of Okey cover the talk.
  if (game?.phase !== 'playing' || seats.length === 0) return [];
  const match = [user.id, game.tableId, game.playId ?? game.startedAt].join('|');
  const before = lastSeen.match === match ? lastSeen.seats : seats;
  lastSeen = { match, seats };
  return seats.flatMap(({ id, name }, seat) => {
    const left = before[seat];
    if (!left?.id || !id || isBot({ id: left.id }) || !isBot({ id })) return [];
    // As at the seat: on a small phone that lies on its side, a long name would push the new one out of the line.
    return [`${briefName(left.name || 'Oyuncu', SEAT_LETTERS)} masadan ayrıldı, yerine ${name} oynuyor`];
  });
}

/**
 * The talk of one table. `onGift` hears of each gift that somebody else at the table gives, with places of `seats`,
 * whose first one is the player. `onGone` hears that the service has no such table any more.
 */
export function useTableChat(
  tableId: string | null | undefined,
  seats: Seats,
  onGift: (from: number, to: number, giftId: string, caption: string) => void,
  onGone?: () => void,
) {
  const [lines, setLines] = useState<readonly ChatLine[]>([]);
  const [loaded, setLoaded] = useState(false);
  const now = useRef({ seats, onGift, onGone });
  now.current = { seats, onGift, onGone };
  const speech = useMemo(() => (hasTalk(tableId) ? new Speech(tableId) : null), [tableId]);

  useWhileInFront(() => {
    const tell = () => {
      // It waits for the player's eyes.
      if (isAppAway()) return;
      for (const text of takenOver(seats)) {
        readOut(text);
        const line = { id: ownLineId(), text, isNotice: true };
        setLines((before) => [...before, line]);
      }
    };
    tell();
    return onAppActive(tell);
  }, [seats]);

  useEffect(() => {
    if (tableId) scopeSeatGifts(tableId);
    if (!hasTalk(tableId) || !speech) return;

    const newGifts = giftWatch();
    const talk = pollAlways(async (isWanted) => {
      const takeTalk = speech.expectTalk();
      const answer = await api.tableChat(tableId).catch((error) => {
        if (isWanted() && refusalOf(error)?.says('not_found')) {
          // The results of its last match may still be looked at for long.
          talk.stop();
          now.current.onGone?.();
        }
        throw error;
      });
      const listed = recordsOf(answer.messages);
      if (!isWanted() || !listed) return;
      // The waiting room shows all of it. Here, talk about the last match would read like news of this one.
      const messages = eachOnce(listed).filter(({ beforeMatch }) => !beforeMatch);
      for (const { name, text } of takeTalk(messages)) readOut(`${name}: ${text}`);
      const { seats: present, onGift: tell } = now.current;
      const { blockedUserIds } = useAppStore.getState();
      const gifts = newGifts(messages, present).filter(
        ({ from }) => !blockedUserIds.includes(String(present[from].id)),
      );
      // Those of an absence would all fly at once, over the player's own turn.
      for (const { to, giftId } of gifts.splice(0, gifts.length - FLYING_GIFTS)) {
        recordSeatGift(tableId, present[to], giftId, 0);
      }
      for (const { from, to, giftId, caption } of gifts) tell(from, to, giftId, caption);
      setLines((before) => mergeChat(before, messages));
      setLoaded(true);
    }, CHAT_POLL_MS);
    return talk.stop;
  }, [tableId, speech]);

  const addLine = useCallback((text: string) => {
    // Made once: React may work the list out more than once, and a line with two ids would be shown twice.
    const line = { id: ownLineId(), text };
    setLines((before) => [...before, line]);
  }, []);
  const send = useCallback(
    (name: string, text: string) => {
      const words = text.trim();
      if (!words) return;
      addLine(`${name}: ${words}`);
      speech?.say(words);
    },
    [addLine, speech],
  );

  const blocked = useAppStore((state) => state.blockedUserIds);
  const shown = useMemo(
    () => lines.filter(({ userId }) => !userId || !blocked.includes(userId)).slice(-SHOWN_LINES),
    [lines, blocked],
  );
  return { lines: shown, loaded, addLine, send };
}
