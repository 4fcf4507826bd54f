import { type ComponentProps, type ReactNode, type Ref, useCallback, useState } from 'react';
import { StatusBar, StyleSheet, Text, View } from 'react-native';
import { useAppStore } from '../../core/store';
import type { CurrentGame } from '../../core/store/currentGame';
import { useScreenSize } from '../../platform/screenSize';
import { GiftSheet } from '../../table/gifts/GiftSheet';
import { TableFxLayer } from '../../table/gifts/TableEffects';
import {
  ConnectionLostNotice,
  MissedTurnNotice,
  TABLE_BAR_NOTICE_HEIGHT,
  TableBarNotice,
} from '../../table/match/TableBarNotice';
import { waitingText } from '../../table/match/waitingText';
import { PrimaryButton } from '../../ui/Buttons';
import { IconButton } from '../../ui/IconButton';
import { SheetBackdrop } from '../../ui/MultiTouchButton';
import { T } from '../../ui/tableTokens';
import { TableVoiceButton } from '../../voice/TableVoiceButton';
import { ChatBar, ChatPopover, GiftButton } from './ChatBar';
import type { TableLayout } from './layout';
import { MessageModal } from './MessageModal';
import { DragGhost, type DragGhostHandle } from './PileDrag';
import { Rack, type RackProps } from './Rack';
import { DraggedTileLayer } from './RackGhost';
import { MySeatVip, SeatPlayer } from './SeatPlayer';
import { TableBackdrop } from './TableBackdrop';
import { abs, CoinPill } from './TableControls';
import { TileFlightLayer } from './TileFlights';
import { TurnClock, type TurnClockProps } from './turnClock';
import type { TileTableState } from './useTileTable';

interface TableProps {
  table: TileTableState;
  layout: TableLayout;
}

interface TileTableProps extends TableProps, SeatsProps {
  tableId: string;
  /** The pill in the top bar, which opens the rules. */
  pill: ReactNode;
  /** The button of the chat bar that depends on the game. */
  chatKey: ChatKey;
  pileGhost: Ref<DragGhostHandle>;
  /** Text to show while the connection to the match is lost, else null. */
  connectionText: string | null;
  /** Whether the player has missed a turn of this hand and isn't back yet. */
  isLate: boolean;
  children: ReactNode;
}

export const reconnectingText = ({ status, info }: { status: string; info?: string | null }): string | null =>
  status === 'reconnecting' ? info || 'Bağlantı koptu, yeniden bağlanılıyor…' : null;

/**
 * Returns the position of a notice in the top bar. The notice covers the buttons on the right. In portrait, it is wider
 * than these buttons, but it doesn't reach the button for leaving the table.
 */
const noticePosition = ({ width, topRight: { x, y, w, h } }: TableLayout) => ({
  top: y + (h - TABLE_BAR_NOTICE_HEIGHT) / 2,
  right: width - x - w,
  width: Math.max(w, 190),
});

type ChatKey = ComponentProps<typeof ChatBar>['ownKey'];

/** A table for four with everything around the game: bars, the other seats, chat, and all that flies above it. */
export function TileTable(props: TileTableProps) {
  const { table, layout, tableId, pill, chatKey, pileGhost, connectionText, isLate, children, ...seats } = props;
  const [typing, setTyping] = useState(false);
  const mine = seats.activeSeat === 0;
  const [wasLate, setLate] = useState(false);
  // Keep the notice when `isLate` turns false, because a player who returns from another app hasn't read it yet. The
  // notice disappears at the latest when the player has drawn a tile and can discard one. It doesn't matter whether the
  // tile was drawn automatically.
  const late = !(mine && seats.drawn) && (isLate || wasLate);
  if (late !== wasLate) setLate(late);
  return (
    <View style={styles.table}>
      <StatusBar barStyle="light-content" hidden={layout.landscape} />
      <TableBackdrop width={layout.width} height={layout.height} landscape={layout.landscape} />
      <TopBar table={table} layout={layout} tableId={tableId} pill={pill} onType={() => setTyping((open) => !open)} />
      <OtherSeats table={table} layout={layout} {...seats} />
      {children}
      <ChatInput
        table={table}
        layout={layout}
        tableId={tableId}
        chatKey={chatKey}
        typing={typing}
        onClose={() => setTyping(false)}
      />
      <TileFlightLayer ref={table.stage.places.flights} />
      <DraggedTileLayer ref={table.rackGhost} drag={table.rackDrag} offsetX={layout.rack.x} offsetY={layout.rack.y} />
      <TableFxLayer ref={table.stage.places.fx} />
      <DragGhost ref={pileGhost} />
      <TableBarNotice place={noticePosition(layout)}>
        {connectionText ? (
          <ConnectionLostNotice text={connectionText} />
        ) : late ? (
          <MissedTurnNotice isOnTurn={mine} />
        ) : null}
      </TableBarNotice>
    </View>
  );
}

interface TopBarProps extends TableProps {
  tableId: string;
  pill: ReactNode;
  onType: () => void;
}

function TopBar({ table, layout, tableId, pill, onType }: TopBarProps) {
  const { exit, gifts, stage, soundOff, toggleSound, navigation } = table;
  const { landscape } = layout;
  const size = layout.sizes.icon;
  const chips = useAppStore((state) => state.user.chips);
  return (
    <>
      <View style={[abs(layout.topLeft), styles.bar]}>
        <IconButton icon="back" label="Masadan ayrıl" size={size} onPress={exit.leave} />
        {pill}
        <IconButton icon="minimize" label="Oyunu küçült" size={size} onPress={exit.minimize} />
        {landscape ? <TableVoiceButton tableId={tableId} size={size} /> : null}
      </View>
      <View style={[abs(layout.topRight), styles.bar, styles.barEnd]}>
        <IconButton
          icon={soundOff ? 'soundOff' : 'sound'}
          label="Ses"
          size={size}
          off={soundOff}
          onPress={toggleSound}
        />
        {landscape ? <IconButton icon="tableChat" label="Masaya yaz" size={size} onPress={onType} /> : null}
        {landscape ? (
          <GiftButton size={size} anchor={stage.places.giftButton} onPress={() => gifts.openGifts()} />
        ) : null}
        <CoinPill chips={chips} width={layout.coinW} onPress={() => navigation.navigate('Shop')} />
      </View>
    </>
  );
}

interface SeatsProps {
  players: CurrentGame['players'];
  /** Seat whose turn it is; null between hands. */
  activeSeat: number | null;
  drawn: boolean;
  deadline: number;
  /** Hides the lines that say what the other players are doing. At the sides, the scores take their place. */
  hidesStatus?: boolean;
}

const OTHER_SEATS = [2, 3, 1] as const;

function OtherSeats({ table, layout, players, activeSeat, drawn, deadline, hidesStatus }: TableProps & SeatsProps) {
  const user = useAppStore((state) => state.user);
  const { seats } = table.stage.places;
  return (
    <>
      {OTHER_SEATS.map((seat) =>
        players[seat] ? (
          <SeatPlayer
            key={seat}
            player={players[seat]}
            frame={layout.seats[seat]}
            mode={layout.seatMode[seat]}
            avatar={layout.sizes.avatar}
            active={activeSeat === seat}
            hasDrawn={drawn}
            hidesStatus={hidesStatus}
            deadline={deadline}
            anchorRef={(view) => {
              seats[seat].current = view;
            }}
            onPress={() => table.gifts.openGifts(seat)}
          />
        ) : null,
      )}
      {user.isVip ? <MySeatVip uri={user.avatarUrl} gender={user.gender} frame={layout.myVip} /> : null}
    </>
  );
}

interface ChatInputProps extends TableProps {
  tableId: string;
  chatKey: ChatKey;
  typing: boolean;
  onClose: () => void;
}

function ChatInput({ table, layout, tableId, chatKey, typing, onClose }: ChatInputProps) {
  const { gifts, stage } = table;
  if (layout.chatBar) {
    return (
      <ChatBar
        frame={layout.chatBar}
        tableId={tableId}
        giftButton={stage.places.giftButton}
        draft={gifts.draft}
        ownKey={chatKey}
        onSay={gifts.say}
        onChat={gifts.openChat}
        onGift={() => gifts.openGifts()}
      />
    );
  }
  if (!typing) return null;
  return <ChatPopover frame={layout.chatPopover} draft={gifts.draft} onSay={gifts.say} onClose={onClose} />;
}

type OwnRackProps = 'drag' | 'height' | 'spread' | 'tileAspect' | 'sideInset' | 'flyingTileId' | 'onGhost';

interface TableRackProps extends TableProps, Omit<RackProps, OwnRackProps> {
  /** Called when the rack is laid out or touched, to measure the places where the player can drop a tile. */
  onMeasure: () => void;
}

/** The player's rack. Tiles dragged from it can move over the whole table. */
export function TableRack({ table, layout, onMeasure, ...rack }: TableRackProps) {
  const { stage, rackDrag, rackGhost, flyingTile } = table;
  return (
    <View
      ref={stage.places.rackBox}
      collapsable={false}
      style={[abs(layout.rack), styles.rack]}
      onLayout={onMeasure}
      onTouchStart={onMeasure}
    >
      <Rack
        ref={stage.places.rack}
        {...rack}
        flyingTileId={flyingTile}
        height={layout.rack.h}
        spread={false}
        tileAspect={layout.rackAspect}
        sideInset={layout.rackInset}
        drag={rackDrag}
        onGhost={(ghost) => rackGhost.current?.show(ghost)}
      />
    </View>
  );
}

type ClockProps = Omit<TurnClockProps, 'statusFrame' | 'statusAlign' | 'secondsFrame' | 'barFrame'>;

export const TileTableTurnClock = ({ layout, ...clock }: ClockProps & Pick<TableProps, 'layout'>) => (
  <TurnClock
    {...clock}
    statusFrame={layout.turnStatus}
    statusAlign={layout.landscape ? 'end' : 'start'}
    secondsFrame={layout.turnSeconds}
    barFrame={layout.timerBar}
  />
);

/** Shows notices above the table and its results. */
export function TableNoticeModal({
  table: { stage, notice },
  kicker,
}: Pick<TableProps, 'table'> & { kicker?: string }) {
  const close = useCallback(() => stage.tell(null), [stage]);
  return <MessageModal notice={notice} kicker={kicker} onClose={close} />;
}

export function TableGiftSheet({ table }: Pick<TableProps, 'table'>) {
  const { sheet, targets, close, sendGift, report } = table.gifts;
  const chips = useAppStore((state) => state.user.chips);
  return (
    <GiftSheet
      visible={sheet.open}
      chips={chips}
      targets={targets}
      initialSeat={sheet.seat}
      onClose={close}
      onSend={sendGift}
      onReport={report}
    />
  );
}

interface TablePlaceholderProps {
  /** Status of the connection to the match, if there is one. */
  status?: string;
  info?: string | null;
  /** Text to show while nothing is wrong and no players are missing. */
  preparing: string;
  exit: TileTableState['exit'];
}

/** Returns what "Geri" does while there is no table. */
function backAction({ status, exit }: TablePlaceholderProps) {
  if (status === 'waiting') return exit.close;
  if (status === 'error') return exit.backToTable;
  // Keep the seat. The match may already be running, and giving up the seat then could cost the stake.
  return exit.minimize;
}

/** Shown before the table is ready, or after it has closed. */
export function TablePlaceholder(props: TablePlaceholderProps) {
  const { status, info, preparing } = props;
  const { width, height } = useScreenSize();
  return (
    <View style={styles.waiting}>
      <StatusBar barStyle="light-content" />
      <View style={StyleSheet.absoluteFill}>
        <TableBackdrop width={width} height={height} landscape={width > height} />
      </View>
      <Text style={styles.waitingText}>{waitingText(status, info, preparing)}</Text>
      <PrimaryButton title="Geri" onPress={backAction(props)} />
    </View>
  );
}

/** Covers a table whose hand has ended. A tap skips to the results. */
export const SkipToResults = ({ onSkip }: { onSkip: () => void }) => (
  <SheetBackdrop accessibilityRole="button" accessibilityLabel="Sonuçlara geç" style={styles.end} onPress={onSkip} />
);

/** Background that remains while the player leaves the table. */
export const LeavingTableBackground = () => <View style={styles.empty} />;

const styles = StyleSheet.create({
  empty: { flex: 1, backgroundColor: T.feltBottom },
  end: { ...StyleSheet.absoluteFill, zIndex: 120, elevation: 120 },
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 18, padding: 24 },
  waitingText: { color: '#FFFFFF', fontSize: 16, fontWeight: '700', textAlign: 'center' },
  table: { flex: 1, backgroundColor: T.feltBottom, overflow: 'hidden' },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  barEnd: { justifyContent: 'flex-end' },
  rack: { borderRadius: 14, backgroundColor: '#3B200F', boxShadow: '0 6px 14px rgba(0,0,0,0.35)' },
});
