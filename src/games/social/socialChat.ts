import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { isLocalMessage } from '../../core/localMessages';
import { useAppStore } from '../../core/store';
import type { GiftReceiver } from '../../table/gifts/seatGifts';
import { useSharedTableChat } from '../../table/match/TableSocial';
import { tableDraft, useTableChat } from '../../table/match/tableChat';

const noGiftFlies = () => undefined;

/** Returns the messages of a table that has its own chat panel, and how many arrived while the panel was closed. */
export function useSocialChat(tableId: string, players: readonly GiftReceiver[], visible: boolean) {
  const shared = useSharedTableChat();
  const alone = useTableChat(shared ? null : tableId, players, noGiftFlies);
  const { lines, loaded, send } = shared ?? alone;

  /** Ids of the messages that were read */
  const seen = useRef<Set<string> | null>(null);
  const [unread, setUnread] = useState(0);
  useEffect(() => {
    if (!loaded) return;
    // Messages from before the player joined aren't new.
    if (visible || !seen.current) seen.current = new Set(lines.map(({ id }) => id));
    const known = seen.current;
    setUnread(lines.filter((line) => !line.mine && !isLocalMessage(line) && !known.has(line.id)).length);
  }, [lines, loaded, visible]);

  const write = useCallback((text: string) => send(useAppStore.getState().user.name || 'Ben', text), [send]);
  return { lines, loaded, unread, write, draft: tableDraft(tableId) };
}

/** Milliseconds after the chat has reopened automatically in which a press of its button was still meant to open it */
const UNNOTICED_MS = 700;

/**
 * Returns whether the chat of a portrait table is open, and functions to change it. The chat covers the seats, so it
 * makes way for each new `sight`, which names what the player now has to choose or see between them. A player who is
 * writing keeps the chat, and one who reopens it keeps it until the next sight. `wasOpened` is false if it has reopened
 * automatically.
 */
export function useChatPanel(startsOpen: boolean, sight: string | undefined, typing: boolean) {
  const [isOpen, setOpen] = useState(startsOpen);
  const [wasOpened, setOpened] = useState(false);
  const [wantedAt, setWantedAt] = useState<string>();
  if (wantedAt && wantedAt !== sight) setWantedAt(undefined);
  const chatOpen = isOpen && (!sight || typing || wantedAt === sight);
  const gaveWay = isOpen && !chatOpen;
  if (wasOpened && gaveWay) setOpened(false);
  const cameAt = useRef(0);
  useLayoutEffect(() => {
    if (!gaveWay) cameAt.current = performance.now();
  }, [gaveWay]);
  const show = (open: boolean) => {
    setOpen(open);
    setOpened(open);
    setWantedAt(open ? sight : undefined);
  };
  const toggleChat = () => {
    // While there is something to see, only the player can have reopened the chat.
    const cameByItself = chatOpen && !sight && performance.now() - cameAt.current < UNNOTICED_MS;
    if (!cameByItself) show(!chatOpen);
  };
  /** Hides the chat again once the player has written their message. */
  const giveWay = () => {
    Keyboard.dismiss();
    setWantedAt(undefined);
  };
  return { chatOpen, wasOpened, gaveWay, toggleChat, closeChat: () => show(false), giveWay };
}
