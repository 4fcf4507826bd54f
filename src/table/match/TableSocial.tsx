import { createContext, type ReactNode, useCallback, useContext, useMemo, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { openAccountLink } from '../../account/guestGate';
import { AppAlert } from '../../core/alert';
import { GAMES, type GameKey } from '../../core/catalog';
import { GUEST_GATE_TITLE, GUEST_GIFT_TEXT } from '../../core/guestTexts';
import { isRecord, ownPropertyOf, seatsOf } from '../../core/lookup';
import { navigationRef } from '../../core/navigation';
import { hasSeatInThisWindow, useGameSession } from '../../core/service/gameSession';
import { openReport, openTableReport } from '../../core/service/report';
import { useAppStore } from '../../core/store';
import { buzz } from '../../core/store/prefs';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { colors } from '../../ui/theme';
import { measureMiddleOf } from '../../ui/windowPoint';
import type { FxPoint } from '../gifts/GiftFlight';
import { GiftSheet, GiftWiggle } from '../gifts/GiftSheet';
import type { GiftTarget } from '../gifts/giftSheetParts';
import { findGift, giftLine } from '../gifts/gifts';
import { giveGift } from '../gifts/giveGift';
import { seatAnchorView } from '../gifts/seatAnchors';
import { recordSeatGift } from '../gifts/seatGifts';
import { type TableFxHandle, TableFxLayer } from '../gifts/TableEffects';
import { ChatTicker, useRecentTableMessages } from './ChatTicker';
import { briefName, firstName, type NamesAndAvatarsById, RECEIVER_NAME_MAX, seatFace } from './seatNames';
import { TableChatInput } from './TableChatInput';
import { tableChatDraft, useTableChat } from './tableChat';

export type TablePlayer = Omit<GiftTarget, 'seat'>;

const asText = (value: unknown) => (value === null || value === undefined ? '' : String(value));

/** Returns the players in the order of the seats, starting with the player's own. */
export function tablePlayers(view: unknown, roster: NamesAndAvatarsById, playerId: string): TablePlayer[] {
  if (!isRecord(view)) return [];
  const players = seatsOf(view).map((seat) => {
    const { id, name, avatarUrl, isBot, bot } = isRecord(seat) ? seat : {};
    return { id: asText(id), name: asText(name), avatarUrl: asText(avatarUrl), bot: Boolean(isBot ?? bot) };
  });
  const ownSeat = typeof view.mySeat === 'number' ? view.mySeat : players.findIndex(({ id }) => id === playerId);
  const first = ownSeat in players ? ownSeat : 0;
  return players.map((_, index) => {
    const seat = (index + first) % players.length;
    return { ...players[seat], avatarUrl: seatFace({ players }, roster, seat).uri ?? '' };
  });
}

const MEASURE_TIMEOUT_MS = 300;

type SharedTableChat = Pick<ReturnType<typeof useTableChat>, 'lines' | 'loaded' | 'send'>;
const SharedChat = createContext<SharedTableChat | null>(null);

/** Returns the chat of the surrounding table, or null if it has none. */
export const useSharedTableChat = (): SharedTableChat | null => useContext(SharedChat);

interface TableSocialProps {
  game: GameKey;
  dark: boolean;
  /** Whether the player is out of the game. They can't give gifts until the match ends. */
  isOut?: boolean;
  /** Distance from the top of the window to the bottom of the frame's bar. */
  topOffset: number;
  children: ReactNode;
  /** Renders the frame's bar around the buttons, which are null until the table has a view. */
  renderButtons: (buttons: ReactNode) => ReactNode;
}

/** Adds chat, gifts and reports to the table of a game that runs only on the service. */
export function TableSocial({ game, dark, isOut = false, topOffset, children, renderButtons }: TableSocialProps) {
  const insets = useAppSafeArea();
  const tableId = useGameSession((state) => state.tableId);
  const hasView = useGameSession((state) => state.view !== null);
  const players = useTablePlayers();
  const [writing, setWriting] = useState(false);

  const fx = useRef<TableFxHandle>(null);
  const giftButton = useRef<View>(null);
  const fly = useGiftFlights(fx, giftButton, players, topOffset);
  // In Çiz, players chat by guessing, so there is no separate chat.
  const hasChat = game !== 'ciz';
  // The chat stops if the player has lost the seat, or if they are continuing the match in another window or on another
  // phone.
  const hasSeat = useGameSession(hasSeatInThisWindow);
  const { lines, loaded, addLine, send } = useTableChat(hasChat && hasSeat ? tableId : '', players, fly);
  const sharedChat = useMemo(() => (hasChat ? { lines, loaded, send } : null), [hasChat, lines, loaded, send]);
  const showsChat = !GAMES[game].voice;
  const recentMessages = useRecentTableMessages(lines, loaded);
  const { width, height } = useWindowDimensions();
  const landscape = width > height;
  const giving = useGiving({ tableId, players, isOut, fly, addLine, send });

  const sendAndClose = (text: string) => {
    if (text) send(useAppStore.getState().user.name || 'Ben', text);
    setWriting(false);
  };

  const ink = dark ? '#FFFFFF' : colors.primaryDark;
  const backgroundStyle = dark ? styles.darkButton : styles.lightButton;
  const buttons = hasView ? (
    <>
      {showsChat && landscape ? <ChatTicker messages={recentMessages} /> : null}
      {showsChat ? (
        <MultiTouchButton
          accessibilityRole="button"
          accessibilityLabel={writing ? 'Masa sohbetini kapat' : 'Masaya yaz'}
          hitSlop={4}
          onPress={() => setWriting(!writing)}
          style={[styles.button, backgroundStyle, writing && styles.openButton]}
        >
          <GameIcon name="chat" size={19} color={writing ? '#3A1F00' : ink} />
        </MultiTouchButton>
      ) : null}
      <MultiTouchButton
        accessibilityRole="button"
        accessibilityLabel="Hediye gönder"
        hitSlop={4}
        onPress={giving.open}
        style={[styles.button, backgroundStyle]}
      >
        <View ref={giftButton} collapsable={false}>
          <GiftWiggle>
            <GameIcon name="gift" size={20} color="#F5B93E" />
          </GiftWiggle>
        </View>
      </MultiTouchButton>
    </>
  ) : null;

  return (
    <SharedChat value={sharedChat}>
      <View style={styles.frame}>
        {renderButtons(buttons)}
        {/* The field for messages stays below the bar. If a player types for so long that the clock plays for them, the
            bar shows a notice with a button that must stay reachable. */}
        <View collapsable={false} style={styles.screen}>
          {/* If Android flattened this view, the table's layers would mix with those of the frame. */}
          <View collapsable={false} style={styles.screen}>
            {children}
          </View>
          {showsChat && !landscape ? (
            <ChatTicker messages={recentMessages} over={{ top: writing ? 56 : 2, left: 12 + insets.left }} />
          ) : null}
          {showsChat ? (
            <TableChatInput
              open={writing}
              top={4}
              draft={tableChatDraft(tableId)}
              onSend={sendAndClose}
              onClose={() => setWriting(false)}
            />
          ) : null}
        </View>
        <TableFxLayer ref={fx} />
        <GiftChoice giving={giving} />
      </View>
    </SharedChat>
  );
}

/**
 * Returns the players at the table. The list stays the same object until a player's data changes, although every move
 * brings a new view.
 */
function useTablePlayers(): readonly TablePlayer[] {
  const playerId = useAppStore((state) => state.user.id);
  const json = useGameSession(({ view, roster }) => JSON.stringify(tablePlayers(view, roster, playerId)));
  return useMemo(() => JSON.parse(json), [json]);
}

type Fx = { current: TableFxHandle | null };
type MeasuredView = { current: View | null };

/**
 * Returns a function that animates a gift from one seat to another, and records it for the gift sheet, which shows what
 * the other players have received. Each call measures where the two seats are on the screen.
 */
function useGiftFlights(fx: Fx, giftButton: MeasuredView, players: readonly TablePlayer[], topOffset: number) {
  const window = useWindowDimensions();
  const latest = useRef({ players, topOffset, window });
  latest.current = { players, topOffset, window };

  return useCallback(
    async (from: number, to: number, giftId: string, caption: string) => {
      const gift = findGift(giftId);
      if (!gift) return;
      recordSeatGift(useGameSession.getState().tableId, latest.current.players[to], giftId);
      const pointOf = async (seat: number, isSender: boolean): Promise<FxPoint> => {
        const { players: seats, topOffset: top, window: size } = latest.current;
        const avatarPoint = await measureMiddleOf(seatAnchorView(seats[seat]?.id), MEASURE_TIMEOUT_MS);
        if (avatarPoint) return avatarPoint;
        if (seat !== 0) return { x: size.width / 2, y: top + 70 };
        const button = isSender ? await measureMiddleOf(giftButton.current, MEASURE_TIMEOUT_MS) : null;
        return button ?? { x: size.width / 2, y: size.height - 140 };
      };
      const [start, end] = await Promise.all([pointOf(from, true), pointOf(to, false)]);
      // `fx` is empty if the table has closed while the seats were being measured.
      fx.current?.gift(start, end, gift, caption);
    },
    [fx, giftButton],
  );
}

interface GivingOptions extends Pick<ReturnType<typeof useTableChat>, 'addLine' | 'send'> {
  tableId: string;
  players: readonly TablePlayer[];
  isOut: boolean;
  fly: ReturnType<typeof useGiftFlights>;
}

function GiftChoice({ giving }: { giving: ReturnType<typeof useGiving> }) {
  const chips = useAppStore((state) => state.user.chips);
  return (
    <GiftSheet
      visible={giving.isOpen}
      chips={chips}
      targets={giving.targets}
      initialSeat={null}
      onClose={giving.close}
      onSend={giving.give}
      onReport={giving.report}
    />
  );
}

/** The state of the gift sheet, from which players can also be reported. */
function useGiving({ tableId, players, isOut, fly, addLine, send }: GivingOptions) {
  const [isOpen, setOpen] = useState(false);
  /**
   * Whether the sheet accepts a choice. A closing sheet can still be tapped, but such a tap mustn't send a gift and
   * charge for it.
   */
  const isChoosing = useRef(false);
  const targets = useMemo(
    () =>
      players
        .map((player, seat): GiftTarget => ({ ...player, name: briefName(player.name, RECEIVER_NAME_MAX), seat }))
        .filter(({ seat, id }) => seat > 0 && id),
    [players],
  );
  const open = () => {
    const { user, isFeatureEnabled } = useAppStore.getState();
    if (!isFeatureEnabled('chat.gifts') || !isFeatureEnabled('chat_enabled')) {
      AppAlert.alert('Hediyeler kapalı', 'Hediye gönderme şu an kullanılamıyor.');
    } else if (user.isGuest) {
      const people = players.filter(({ id, bot }, seat) => seat > 0 && id && !bot);
      askForAccount(people, tableId);
    } else if (targets.length > 0) {
      isChoosing.current = true;
      buzz(20);
      setOpen(true);
    }
  };
  const close = useCallback(() => {
    isChoosing.current = false;
    setOpen(false);
  }, []);
  const give = (giftId: string, seat: number) => {
    const gift = findGift(giftId);
    const player = players[seat];
    const { user, ensureThread } = useAppStore.getState();
    if (!isChoosing.current || !gift || !player || seat === 0 || user.isGuest) return;
    close();
    // The service refuses all messages to the table from a player who is out, since they could reveal a secret. That
    // includes the message about a gift. The sheet opens anyway, because players can be reported from it.
    if (isOut) {
      AppAlert.alert('Oyun dışındasın', 'Maç bitene kadar masadakilere hediye gönderemezsin.');
      return;
    }
    buzz(30);

    const sender = user.name || 'Ben';
    const line = giftLine(gift, player.name);
    const caption = `${gift.label} → ${firstName(player.name)}`;
    if (player.bot) {
      fly(0, seat, gift.id, caption);
      addLine(`${sender}: ${line}`);
      return;
    }
    if (user.chips < gift.cost) {
      AppAlert.alert('Yetersiz çip', 'Bu hediye için bakiyen yetmiyor.', [
        { text: 'Tamam', style: 'cancel' },
        { text: 'Çip Al', onPress: () => navigationRef.isReady() && navigationRef.navigate('Shop') },
      ]);
      return;
    }
    // A gift is sent as a private message. If that isn't possible, don't charge for the gift or animate it.
    if (!ensureThread(player.id, ownPropertyOf(useGameSession.getState().roster, player.id))) {
      AppAlert.alert('Hediye gönderilemedi', 'Bu kullanıcıya şu an ulaşılamıyor.');
      return;
    }
    giveGift(gift, player.id);
    fly(0, seat, gift.id, caption);
    send(sender, line);
  };
  const report = (seat: number) => {
    const player = players[seat];
    if (!player || seat === 0 || player.bot) return;
    close();
    const { id, name, avatarUrl } = player;
    // Let the gift sheet close before the report sheet opens.
    setTimeout(() => openReport({ id, name, avatarUrl }, 'table', { refId: tableId }), 250);
  };
  return { isOpen, targets, open, close, give, report };
}

/**
 * Tells guests that they need an account to give gifts. Other players report somebody from the gift sheet, which
 * doesn't open for guests, so this dialog offers reporting too.
 */
function askForAccount(people: readonly TablePlayer[], tableId: string): void {
  AppAlert.alert(GUEST_GATE_TITLE, GUEST_GIFT_TEXT, [
    { text: 'Vazgeç', style: 'cancel' },
    ...(people.length > 0 ? [{ text: 'Şikayet et', onPress: () => openTableReport(people, tableId) }] : []),
    { text: 'Giriş yap', onPress: () => navigationRef.isReady() && openAccountLink(navigationRef) },
  ]);
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  screen: { flex: 1 },
  button: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center', borderRadius: 18 },
  darkButton: { backgroundColor: 'rgba(255,255,255,0.12)' },
  lightButton: { backgroundColor: '#FFFFFF' },
  openButton: { backgroundColor: '#F5B93E' },
});
