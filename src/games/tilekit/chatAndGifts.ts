/*
 * Manages the chat, gift sheet and reports of one table. A gift starts in `openGifts`, which opens
 * the sheet, goes through the checks in `sendGift` and ends in `launch`, which records it and
 * animates it between two seats. `launch` is also handed to `useTableChat`. The handlers read the
 * store when they run, so they see the current players and chips without being rebuilt whenever
 * these change.
 */
import { useCallback, useMemo, useRef, useState } from 'react';
import { type AccountLinkNavigation, openAccountLink } from '../../account/guestGate';
import { GUEST_GATE_TITLE, GUEST_GIFT_TEXT, GUEST_MESSAGE_TEXT } from '../../core/guestTexts';
import { openTableReport } from '../../core/service/report';
import { useAppStore } from '../../core/store';
import type { CurrentGame } from '../../core/store/currentGame';
import { buzz } from '../../core/store/prefs';
import type { GiftTarget } from '../../table/gifts/giftSheetParts';
import { findGift, giftLine } from '../../table/gifts/gifts';
import { giveGift } from '../../table/gifts/giveGift';
import { recordSeatGift } from '../../table/gifts/seatGifts';
import { briefName, firstName, RECEIVER_NAME_MAX } from '../../table/match/seatNames';
import { tableChatDraft, useTableChat } from '../../table/match/tableChat';
import type { TableFlightAndNoticeActions } from './tableFeedback';

/** Time for the gift sheet to disappear before the report opens. */
const SHEET_CLOSE_MS = 250;

interface TableNavigation extends AccountLinkNavigation {
  navigate(route: 'LoginSheet', params: { reason: 'link'; message?: string }): void;
  navigate(route: 'Chat', params: { threadId: string; userId: string }): void;
  navigate(route: 'Shop'): void;
}

/**
 * One shared array, because a new one on each render without a game would rebuild `seats` and
 * `targets` every time.
 */
const NO_PLAYERS: CurrentGame['players'] = [];
const CLOSED = { open: false, seat: null };
const getState = () => useAppStore.getState();
/**
 * A seat is an index into `players`, and seat 0 is the player's own. The result is undefined
 * without a game or for an empty seat.
 */
const seatPlayer = (seat: number) => getState().game?.players[seat];
/**
 * Returns the people who can be reported: the player at `seat`, or all other players if `seat` is null. Bots are left
 * out.
 */
const reportablePeople = (seat: number | null) =>
  (getState().game?.players ?? [])
    .filter(({ isBot }, index) => index > 0 && !isBot && (seat ?? index) === index)
    .map(({ user: { id, name, avatarUrl } }) => ({ id, name, avatarUrl }));

/** Manages the table's chat, gifts and reports. */
export function useChatAndGifts(
  game: CurrentGame | null,
  stage: TableFlightAndNoticeActions,
  navigation: TableNavigation,
  onGone: () => void,
) {
  const players = game?.players ?? NO_PLAYERS;
  const [sheet, setSheet] = useState<{ open: boolean; seat: number | null }>(CLOSED);
  // A ref changes at once, while a state update would only be visible after the next render. It
  // stays true after a gift until `openGifts` clears it.
  const sending = useRef(false);

  const launch = useCallback(
    async (from: number, to: number, giftId: string, caption: string) => {
      const gift = findGift(giftId);
      const receiver = seatPlayer(to);
      if (!gift || !receiver) return;
      // Recorded before the wait below, so the gift counts for the seat even if its flight can't
      // be shown.
      recordSeatGift(getState().game?.tableId, receiver.user, giftId);
      const [start, end] = await Promise.all([stage.seatPoint(from, 'from'), stage.seatPoint(to)]);
      // The table may have closed while the two points were measured, and either point may be
      // missing.
      if (start && end && stage.isOpen()) stage.places.fx.current?.gift(start, end, gift, caption);
    },
    [stage],
  );

  const seats = useMemo(() => players.map(({ user }) => ({ id: user.id, name: user.name })), [players]);
  const chat = useTableChat(game?.tableId, seats, launch, onGone);
  const { addLine, send } = chat;

  // `slice(1)` leaves out the player's own seat, so the index is one too low: the first entry has
  // index 0 but sits at seat 1.
  const targets = useMemo(
    () =>
      players.slice(1).map(
        ({ user, isBot }, index): GiftTarget => ({
          seat: index + 1,
          id: user.id,
          name: briefName(user.name, RECEIVER_NAME_MAX),
          avatarUrl: user.avatarUrl,
          bot: isBot,
        }),
      ),
    [players],
  );

  const actions = useMemo(() => {
    const close = () => setSheet(CLOSED);
    const signIn = { label: 'Giriş yap', kind: 'primary', onPress: () => openAccountLink(navigation) } as const;

    /** Opens a report. Without a seat, the player chooses whom to report, unless there is only one person. */
    function report(seat: number | null) {
      // Empty if the seat holds a bot or if only bots are left. Then the sheet stays as it is and
      // no report opens.
      const people = reportablePeople(seat);
      if (people.length === 0) return;
      close();
      setTimeout(() => openTableReport(people, getState().game?.tableId ?? ''), SHEET_CLOSE_MS);
    }

    function openGifts(seat: number | null = null) {
      const { isFeatureEnabled, user } = getState();
      if (!isFeatureEnabled('chat.gifts', true) || !isFeatureEnabled('chat_enabled', true)) {
        stage.tell({ title: 'Hediyeler kapalı', message: 'Hediye gönderme şu an kullanılamıyor.' });
      } else if (user.isGuest) {
        stage.tell({
          title: GUEST_GATE_TITLE,
          message: GUEST_GIFT_TEXT,
          buttons: [
            { label: 'Vazgeç', kind: 'ghost' },
            ...(reportablePeople(seat).length > 0
              ? [{ label: 'Şikayet et', kind: 'ghost', onPress: () => report(seat) } as const]
              : []),
            signIn,
          ],
        });
      } else if ((getState().game?.players.length ?? 0) > 1) {
        buzz(20);
        // Without this reset, `sendGift` would ignore every gift after the first.
        sending.current = false;
        setSheet({ open: true, seat });
      }
    }

    function sendGift(giftId: string, seat: number) {
      const gift = findGift(giftId);
      const player = seatPlayer(seat);
      const { user, ensureThread } = getState();
      // `sending` is set if this is a second tap, made before the sheet has closed.
      if (!gift || !player || seat === 0 || user.isGuest || sending.current) return;
      sending.current = true;
      // The sheet closes before the checks below, so a refused gift closes it too. To try again,
      // the player has to reopen it, which also clears `sending`.
      close();
      const receiver = player.user;
      const line = `${user.name}: ${giftLine(gift, receiver.name)}`;

      // A gift to a bot ends in this branch, before the price check, the thread and `giveGift`.
      // `addLine` takes the finished line with the sender's name in it, while `send` takes the
      // name and the text separately.
      if (player.isBot) {
        buzz(30);
        void launch(0, seat, gift.id, `${gift.label} → ${firstName(receiver.name)}`);
        addLine(line);
        return;
      }
      // A gift may use up the whole balance: with 50 chips, a cost of 50 passes and 51 is refused.
      if (gift.cost > user.chips) {
        stage.tell({
          title: 'Yetersiz çip',
          message: 'Bu hediye için bakiyen yetmiyor.',
          buttons: [
            { label: 'Tamam', kind: 'ghost' },
            { label: 'Çip Al', kind: 'primary', onPress: () => navigation.navigate('Shop') },
          ],
        });
        buzz(28);
        return;
      }
      // Without a thread the gift couldn't be delivered, so nothing is charged or animated.
      if (!ensureThread(receiver.id, receiver)) {
        stage.tell({ title: 'Hediye gönderilemedi', message: `${receiver.name} şu an hediye alamıyor.` });
        buzz(28);
        return;
      }
      giveGift(gift, receiver.id);
      buzz(30);
      // Not awaited, so the chat line goes out without waiting for the seats to be measured.
      void launch(0, seat, gift.id, `${gift.label} → ${firstName(receiver.name)}`);
      // The other phones show the gift when they receive this line.
      send(user.name, giftLine(gift, receiver.name));
    }

    /** Opens a private chat with the player to the right. */
    function openChat() {
      // Seat 1 can be empty, and then the button does nothing.
      const peer = seatPlayer(1)?.user;
      if (!peer?.id) return;
      if (getState().user.isGuest) {
        stage.tell({
          title: GUEST_GATE_TITLE,
          message: GUEST_MESSAGE_TEXT,
          buttons: [{ label: 'Vazgeç', kind: 'ghost' }, signIn],
        });
        return;
      }
      navigation.navigate('Chat', { threadId: getState().ensureThread(peer.id, peer), userId: peer.id });
    }

    return { close, report, openGifts, sendGift, openChat };
  }, [stage, navigation, launch, addLine, send]);

  // Reads the name when the text is sent, so `say` doesn't have to change when the name does.
  const say = useCallback((text: string) => send(getState().user.name, text), [send]);
  return {
    ...actions,
    sheet,
    targets,
    lines: chat.lines,
    loaded: chat.loaded,
    draft: tableChatDraft(game?.tableId),
    say,
  };
}
