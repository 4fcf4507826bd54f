import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { isOwnLine } from '../../core/ownLines';
import { useAppStore } from '../../core/store';
import type { GiftReceiver } from '../../table/gifts/seatGifts';
import { useSharedTableChat } from '../../table/match/TableSocial';
import { lineBegunAt, useTableChat } from '../../table/match/tableChat';

const noGiftFlies = () => undefined;

/** What is written at a table with a chat panel of its own, and how much of it came while the panel was closed. */
export function useSocialChat(tableId: string, players: readonly GiftReceiver[], visible: boolean) {
  const shared = useSharedTableChat();
  const alone = useTableChat(shared ? null : tableId, players, noGiftFlies);
  const { lines, loaded, send } = shared ?? alone;

  /** The lines that were read. */
  const seen = useRef<Set<string> | null>(null);
  const [unread, setUnread] = useState(0);
  useEffect(() => {
    if (!loaded) return;
    // What was said before the player came is no news.
    if (visible || !seen.current) seen.current = new Set(lines.map(({ id }) => id));
    const known = seen.current;
    setUnread(lines.filter((line) => !line.mine && !isOwnLine(line) && !known.has(line.id)).length);
  }, [lines, loaded, visible]);

  const write = useCallback((text: string) => send(useAppStore.getState().user.name || 'Ben', text), [send]);
  return { lines, loaded, unread, write, draft: lineBegunAt(tableId) };
}

/** Whoever presses the button so soon after the chat has come by itself was about to open it. */
const UNNOTICED_MS = 700;

/**
 * Whether the chat of an upright table is open. It lies over the seats, so it makes way at each new `sight`: whatever its
 * player now has to choose or to see between them. Who is writing keeps it, and who wants it back has it until the next one.
 * `wasOpened` tells that it has not come by itself.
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
    // While there is something to see, only the player brings it back.
    const cameByItself = chatOpen && !sight && performance.now() - cameAt.current < UNNOTICED_MS;
    if (!cameByItself) show(!chatOpen);
  };
  /** What the player wanted the chat for is written. */
  const giveWay = () => {
    Keyboard.dismiss();
    setWantedAt(undefined);
  };
  return { chatOpen, wasOpened, gaveWay, toggleChat, closeChat: () => show(false), giveWay };
}
