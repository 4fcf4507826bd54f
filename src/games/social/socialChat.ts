import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { isLocalMessage } from '../../core/localMessages';
import { useAppStore } from '../../core/store';
import type { GiftReceiver } from '../../table/gifts/seatGifts';
import { useSharedTableChat } from '../../table/match/TableSocial';
import { tableChatDraft, useTableChat } from '../../table/match/tableChat';

const ignoreGift = () => undefined;

/** Returns the latest messages of a table with its own chat panel, and how many of them the player hasn't read. */
export function useSocialChat(tableId: string, players: readonly GiftReceiver[], visible: boolean) {
  const shared = useSharedTableChat();
  const ownChat = useTableChat(shared ? null : tableId, players, ignoreGift);
  const { lines, loaded, send } = shared ?? ownChat;

  /** Ids of the messages that were read */
  const readIds = useRef<Set<string> | null>(null);
  const [unread, setUnread] = useState(0);
  useEffect(() => {
    if (!loaded) return;
    // Messages that are already there when the table opens count as read, even if the table was only minimized.
    if (visible || !readIds.current) readIds.current = new Set(lines.map(({ id }) => id));
    const knownIds = readIds.current;
    setUnread(lines.filter((line) => !line.mine && !isLocalMessage(line) && !knownIds.has(line.id)).length);
  }, [lines, loaded, visible]);

  const write = useCallback((text: string) => send(useAppStore.getState().user.name || 'Ben', text), [send]);
  return { lines, loaded, unread, write, draft: tableChatDraft(tableId) };
}

/**
 * For this many milliseconds after the chat has opened automatically, its button doesn't close it. A player who taps
 * the button so soon hasn't noticed the change and wants to open the chat.
 */
const UNNOTICED_MS = 700;

/**
 * Returns whether the chat of a portrait table is open, and functions to change that. The chat covers the table. If the
 * player has to choose or see something there, `sight` names it, for example "vote". The chat is then hidden, unless
 * the player is typing or reopens it. When `sight` is undefined again, a hidden chat reopens automatically. `wasOpened`
 * is false after that, because the player didn't open the chat.
 */
export function useChatPanel(startsOpen: boolean, sight: string | undefined, typing: boolean) {
  const [isOpen, setOpen] = useState(startsOpen);
  const [wasOpened, setOpened] = useState(false);
  const [reopenedSight, setReopenedSight] = useState<string>();
  if (reopenedSight && reopenedSight !== sight) setReopenedSight(undefined);
  const chatOpen = isOpen && (!sight || typing || reopenedSight === sight);
  const gaveWay = isOpen && !chatOpen;
  if (wasOpened && gaveWay) setOpened(false);
  const shownAt = useRef(0);
  useLayoutEffect(() => {
    if (!gaveWay) shownAt.current = performance.now();
  }, [gaveWay]);
  const show = (open: boolean) => {
    setOpen(open);
    setOpened(open);
    setReopenedSight(open ? sight : undefined);
  };
  const toggleChat = () => {
    // The chat reopens automatically when `sight` becomes undefined. While `sight` is set, the chat is open only if the
    // player is typing or has reopened it.
    const hasJustReopened = chatOpen && !sight && performance.now() - shownAt.current < UNNOTICED_MS;
    if (!hasJustReopened) show(!chatOpen);
  };
  /**
   * Hides the keyboard, and also the chat if `sight` is set. Call this when the player has sent the message that the
   * table needed.
   */
  const giveWay = () => {
    Keyboard.dismiss();
    setReopenedSight(undefined);
  };
  return { chatOpen, wasOpened, gaveWay, toggleChat, closeChat: () => show(false), giveWay };
}
