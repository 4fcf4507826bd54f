import { type NavigationProp, useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { Pressable, StatusBar, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { getAccessToken } from '../../core/http';
import { useAppStore } from '../../core/store';
import { onAppActive } from '../../platform/appState';
import { GiftSheet } from '../../table/GiftSheet';
import { leaveWarning, resetToLobby } from '../../table/gameExit';
import { MySeatVip, SeatPlayer } from '../../table/SeatAvatar';
import { TableFxLayer } from '../../table/TableEffects';
import { PrimaryButton } from '../../ui/Buttons';
import { useAppSafeArea } from '../../ui/insets';
import type { RootStackParamList } from '../../ui/routes';
import { playGameSfx, setGameSfxMuted } from '../../ui/sounds';
import { useCallConfig } from '../../voice/callConfig';
import { TableVoiceButton } from '../../voice/TableVoiceButton';
import { GameButton, SortButtons } from '../tilekit/GameButtons';
import { computeTableLayout, type TableLayout } from '../tilekit/layout';
import { type GhostHandle, GhostLayer, Rack, TableBackdrop, useRackDrag } from '../tilekit/Rack';
import {
  abs,
  CoinPill,
  DiscardSlot,
  IconButton,
  IndicatorWell,
  MessageModal,
  OpenMeter,
  RoundPill,
  StockPile,
} from '../tilekit/TableControls';
import { TileFlightLayer } from '../tilekit/TileFlights';
import { T } from '../tilekit/tokens';
import { TurnClock, turnDeadline, turnKeyOf } from '../tilekit/turnClock';
import { HandEndCard } from './HandEndCard';
import { MeldArea } from './MeldArea';
import { useHandEnd, useMatchGains } from './matchEnd';
import { DragGhost, DraggableSource } from './PileDrag';
import { type GameRecord, isServerTable, type OnlineGame } from './play/record';
import { RoundResults } from './Results';
import { Rules101Sheet } from './Rules101Sheet';
import { OPEN_POINTS } from './rules/melds';
import { isMatchOver } from './rules/results';
import { ChatBar, ChatPopover, ChatToasts, GiftButton } from './TableTalk';
import { attachableTiles, meldsFor, statusLabel, tableFacts } from './tableFacts';
import { useTableGifts } from './tableGifts';
import { useOthersMoves, useSeatPoll } from './tableLife';
import { actionButtons, type TableMoves, useTableMoves } from './tableMoves';
import { useTableRack } from './tableRack';
import { type TableStage, useTableStage } from './tableStage';

type Navigation = NativeStackNavigationProp<RootStackParamList>;

const now = () => useAppStore.getState();
const toTabs = (navigation: Navigation) => navigation.reset({ index: 0, routes: [{ name: 'Main' }] });

/** The 101 table. It shows the match that the store holds; every move is the store's. */
export function Okey101Screen() {
  const navigation = useNavigation<Navigation>();
  const game = useAppStore((state) => state.game);
  const online = useAppStore((state) => state.online);
  const chips = useAppStore((state) => state.user.chips);
  const { stage, flyingTile, hiddenDiscard, notice } = useTableStage();
  const layout = useLayout();
  const exit = useTableExit(navigation, stage);
  const handEnd = useHandEnd(game, stage);
  const gains = useMatchGains(game);
  const moves = useTableMoves(stage, layout, game?.round);
  const gifts = useTableGifts(game, stage, navigation as never);
  useOthersMoves(game, stage, layout.sizes);
  useSeatPoll(game);
  useBotsAwake();
  // Kept here: the table itself goes after each hand, and the next one must stay as quiet.
  const [soundOff, setSoundOff] = useState(false);
  useEffect(() => setGameSfxMuted(soundOff), [soundOff]);

  const closeNotice = useCallback(() => stage.tell(null), [stage]);
  const modal = <MessageModal notice={notice} onClose={closeNotice} />;

  if (exit.leaving) return <View style={styles.empty} />;
  if (!game || game.phase === 'lobby' || game.players.length === 0) {
    return <Waiting online={online} onBack={online ? exit.close : () => navigation.goBack()} />;
  }
  if (game.phase === 'finished' && !handEnd.shown) {
    const nextRound = () => {
      if (now().startNextRound()) playGameSfx('shuffle');
    };
    return (
      <>
        <RoundResults
          game={game}
          chips={chips}
          progress={gains}
          onNextRound={nextRound}
          onLobby={exit.backToLobby}
          onLeave={isMatchOver(game) ? exit.close : exit.leave}
        />
        {modal}
      </>
    );
  }
  return (
    <>
      <Table
        game={game}
        online={online}
        layout={layout}
        stage={stage}
        flyingTile={flyingTile}
        hiddenDiscard={hiddenDiscard}
        moves={moves}
        gifts={gifts}
        exit={exit}
        soundOff={soundOff}
        onSound={() => setSoundOff((off) => !off)}
      />
      {modal}
      {handEnd.shown ? <HandEndCard game={game} onSkip={handEnd.skip} /> : null}
      <GiftSheet
        visible={gifts.sheet.open && !handEnd.shown}
        chips={chips}
        targets={gifts.targets}
        initialSeat={gifts.sheet.seat}
        onClose={gifts.close}
        onSend={gifts.sendGift}
        onReport={gifts.report}
      />
    </>
  );
}

function useLayout(): TableLayout {
  const { width, height } = useWindowDimensions();
  const { top, bottom, left, right } = useAppSafeArea();
  const voice = useCallConfig((config) => config.table.ready);
  return useMemo(
    () => computeTableLayout(width, height, { top: width > height ? 0 : top, bottom, left, right }, { voice }),
    [width, height, top, bottom, left, right, voice],
  );
}

/** A chain of bot turns that broke off goes on when the player looks at the table again. */
function useBotsAwake() {
  useEffect(() => {
    now().runBotTurnIfNeeded();
    return onAppActive(() => now().runBotTurnIfNeeded());
  }, []);
}

/** The ways off the table. From `leaving` on nothing of it is drawn. */
function useTableExit(navigation: Navigation, stage: TableStage) {
  const [leaving, setLeaving] = useState(false);
  /** Set before the navigator is told: it asks at once whether the screen may go. */
  const mayGo = useRef(false);

  const minimize = useCallback(() => {
    mayGo.current = true;
    // Back to the tabs that are there, not to new ones over a table that goes on.
    navigation.popTo('Main');
  }, [navigation]);

  useEffect(
    () =>
      (navigation as NavigationProp<RootStackParamList>).addListener(
        'beforeRemove' as never,
        ((event: { preventDefault(): void }) => {
          if (mayGo.current || now().game?.phase !== 'playing') return;
          event.preventDefault();
          minimize();
        }) as never,
      ),
    [navigation, minimize],
  );

  return useMemo(() => {
    const goOut = () => {
      mayGo.current = true;
      setLeaving(true);
    };
    const close = () => {
      goOut();
      toTabs(navigation);
      now().leaveGame();
    };
    const giveUp = () => {
      const { game } = now();
      // The match may have ended while the question was open.
      if (game && isMatchOver(game)) return close();
      goOut();
      toTabs(navigation);
      now().leaveGame({ abandon: true });
    };
    const leave = () => {
      const { appSettings, game } = now();
      const penalised = Boolean(getAccessToken()) && isServerTable(game?.tableId);
      stage.tell({
        title: 'Masadan ayrıl?',
        message: leaveWarning(appSettings, game?.stake ?? 0, penalised),
        buttons: [
          { label: 'Kal', kind: 'ghost' },
          { label: 'Ayrıl', kind: 'danger', onPress: giveUp },
        ],
      });
    };
    const backToLobby = async () => {
      if (mayGo.current) return;
      goOut();
      if (await now().returnToTableLobby()) resetToLobby(navigation);
      else toTabs(navigation);
    };
    return { leaving, minimize, close, leave, backToLobby: () => void backToLobby() };
  }, [navigation, stage, minimize, leaving]);
}

type TableExit = ReturnType<typeof useTableExit>;

function Waiting({ online, onBack }: { online: OnlineGame | null; onBack: () => void }) {
  const { width, height } = useWindowDimensions();
  return (
    <View style={styles.waiting}>
      <View style={StyleSheet.absoluteFill}>
        <TableBackdrop width={width} height={height} landscape={width > height} />
      </View>
      <Text style={styles.waitingText}>{waitingText(online)}</Text>
      <PrimaryButton title="Geri" onPress={onBack} />
    </View>
  );
}

function waitingText(online: OnlineGame | null): string {
  if (!online) return 'Oyun hazır değil';
  if (online.status === 'waiting') return `Oyuncular bekleniyor ${online.info ?? ''}`;
  if (online.status === 'error') return online.info || 'Oyun sunucusuna bağlanılamadı';
  return 'Oyun sunucusuna bağlanılıyor…';
}

interface TableProps {
  game: GameRecord;
  online: OnlineGame | null;
  layout: TableLayout;
  stage: TableStage;
  flyingTile: string | null;
  hiddenDiscard: number | null;
  moves: TableMoves;
  gifts: ReturnType<typeof useTableGifts>;
  exit: TableExit;
  soundOff: boolean;
  onSound: () => void;
}

const SEATS = [2, 3, 1] as const;

function Table(props: TableProps) {
  const { game, online, layout, stage, flyingTile, hiddenDiscard, moves, gifts, exit, soundOff, onSound } = props;
  const navigation = useNavigation<Navigation>();
  const user = useAppStore((state) => state.user);
  const { landscape, sizes } = layout;
  const { places } = stage;
  const piles = useTableRack(stage, sizes);
  const rackDrag = useRackDrag();
  const rackGhost = useRef<GhostHandle>(null);
  const [draggedTile, setDraggedTile] = useState<string | null>(null);
  const [rulesOpen, setRulesOpen] = useState(false);
  const [typing, setTyping] = useState(false);

  const facts = tableFacts(game);
  const { me, myTurn, mustDraw, mayDiscard, owes, takeable } = facts;
  const canTake = mustDraw && takeable !== null;
  const canStock = mustDraw && game.stockCount > 0;
  const deadline = turnDeadline(game);
  const hotTiles = useMemo(() => {
    const owed = game.discardDrawTileId;
    return [...attachableTiles(game), ...(owed ? [owed] : [])];
  }, [game]);
  const dragged = draggedTile && me.opened && myTurn ? me.rack.find((tile) => tile?.id === draggedTile) : null;
  const hotMelds = dragged ? meldsFor(game, dragged).join(',') : '';
  const openGifts = useCallback((seat?: number) => gifts.openGifts(seat ?? null), [gifts.openGifts]);
  const giftButton = <GiftButton size={sizes.icon} anchor={places.giftButton} onPress={() => openGifts()} />;
  const discard = { tileW: sizes.discardW, tileH: sizes.discardH };
  const caption = (text: string, shown: boolean) => (shown ? text : ' ');

  return (
    <View style={styles.table}>
      <StatusBar barStyle="light-content" hidden={landscape} />
      <TableBackdrop width={layout.width} height={layout.height} landscape={landscape} />

      <View style={[abs(layout.topLeft), styles.bar]}>
        <IconButton icon="back" label="Masadan ayrıl" size={sizes.icon} onPress={exit.leave} />
        <RoundPill round={game.round ?? 1} max={game.maxRounds ?? 3} onPress={() => setRulesOpen(true)} />
        <IconButton icon="minimize" label="Oyunu küçült" size={sizes.icon} onPress={exit.minimize} />
        {landscape ? <TableVoiceButton tableId={game.tableId} size={sizes.icon} /> : null}
      </View>
      <View style={[abs(layout.topRight), styles.bar, styles.barEnd]}>
        <IconButton
          icon={soundOff ? 'soundOff' : 'sound'}
          label="Ses"
          size={sizes.icon}
          off={soundOff}
          onPress={onSound}
        />
        {landscape ? (
          <IconButton
            icon="tableChat"
            label="Masaya yaz"
            size={sizes.icon}
            onPress={() => setTyping((open) => !open)}
          />
        ) : null}
        {landscape ? giftButton : null}
        <CoinPill chips={user.chips} width={layout.coinW} onPress={() => navigation.navigate('Shop')} />
      </View>

      {SEATS.map((seat) =>
        game.players[seat] ? (
          <SeatPlayer
            key={seat}
            player={game.players[seat]}
            frame={layout.seats[seat]}
            mode={layout.seatMode[seat]}
            avatar={sizes.avatar}
            active={game.phase === 'playing' && game.turnIndex === seat}
            drawn={game.drawnThisTurn}
            deadline={deadline}
            anchorRef={(view) => {
              places.seats[seat].current = view;
            }}
            onPress={() => openGifts(seat)}
          />
        ) : null,
      )}
      {([2, 1] as const).map((seat) => (
        <View key={seat} style={[abs(layout.discards[seat]), styles.untouched]}>
          <DiscardSlot
            {...discard}
            tile={game.lastDiscardBySeat[seat]}
            hidden={hiddenDiscard === seat}
            slotRef={places.discards[seat]}
          />
        </View>
      ))}

      <MeldArea
        game={game}
        layout={layout}
        hot={hotMelds}
        board={places.board}
        series={places.series}
        grids={moves.grids}
        onPress={moves.pressMeld}
        onMoved={moves.measureBoxes}
      />
      <ChatToasts lines={gifts.lines} frame={layout.chatLines} max={landscape ? 2 : 3} />

      <View style={[abs(layout.discards[3]), styles.raised]}>
        <DraggableSource enabled={canTake} {...piles.incoming}>
          <DiscardSlot
            {...discard}
            tile={game.lastDiscardBySeat[3]}
            hot={canTake}
            grow
            hidden={piles.dragged === 'discard' || hiddenDiscard === 3}
            caption={caption('AL', canTake)}
            slotRef={places.discards[3]}
          />
        </DraggableSource>
      </View>
      <View style={abs(layout.stock)}>
        <DraggableSource enabled={canStock} {...piles.stock}>
          <StockPile
            count={game.stockCount}
            tileW={sizes.pileW}
            tileH={sizes.pileH}
            hot={canStock}
            lifted={piles.dragged === 'stock'}
            anchorRef={places.stock}
          />
        </DraggableSource>
      </View>
      <View style={[abs(layout.indicator), styles.untouched]}>
        <IndicatorWell indicator={game.indicator} tileW={sizes.pileW} tileH={sizes.pileH} />
      </View>
      <View style={[abs(layout.meter), styles.untouched]}>
        <OpenMeter
          value={facts.openValue}
          target={me.opened ? me.openedPoints : OPEN_POINTS}
          opened={me.opened}
          size={sizes.meter}
          compact={landscape}
        />
      </View>
      <Pressable
        ref={places.myDiscard}
        accessibilityRole="button"
        accessibilityLabel="Taş at"
        style={({ pressed }) => [abs(layout.discards[0]), styles.raised, pressed && styles.pressed]}
        onLayout={moves.measureBoxes}
        onPress={moves.tapMyDiscard}
      >
        <DiscardSlot
          {...discard}
          tile={game.lastDiscardBySeat[0]}
          hot={mayDiscard}
          warn={owes}
          hidden={hiddenDiscard === 0}
          caption={caption(owes ? 'İŞLE' : 'AT', mayDiscard)}
          slotRef={places.discards[0]}
        />
      </Pressable>

      <TurnClock
        active={myTurn}
        mine={myTurn}
        turnKey={turnKeyOf(game)}
        deadline={deadline}
        onTimeout={now().forceTimeoutTurn}
        warn={owes}
        label={statusLabel(game, facts)}
        statusFrame={layout.turnStatus}
        statusAlign={landscape ? 'end' : 'start'}
        secondsFrame={layout.turnSeconds}
        barFrame={layout.timerBar}
      />
      {user.isVip ? <MySeatVip uri={user.avatarUrl} gender={user.gender} frame={layout.myVip} /> : null}

      <View
        ref={places.rackBox}
        collapsable={false}
        style={[abs(layout.rack), styles.rack]}
        onLayout={moves.measureBoxes}
        onTouchStart={moves.measureBoxes}
      >
        <Rack
          ref={places.rack}
          tiles={me.rack}
          selected={moves.selected}
          hotIds={hotTiles}
          flyingTileId={flyingTile}
          height={layout.rack.h}
          spread={false}
          tileAspect={layout.rackAspect}
          sideInset={layout.rackInset}
          drag={rackDrag}
          onSelect={moves.toggle}
          onDoubleSelect={moves.doubleTap}
          onReorder={now().reorderMyRack}
          onDiscardAttempt={moves.dropTile}
          onDragTile={setDraggedTile}
          onGhost={(ghost) => rackGhost.current?.show(ghost)}
        />
      </View>
      <Actions layout={layout} buttons={actionButtons(facts, moves)} />
      <View style={[abs(layout.sort), styles.raised]}>
        <SortButtons
          width={layout.sort.w}
          height={layout.sort.h}
          vertical={landscape}
          onSort={(mode) => now().sortMyRack(mode)}
        />
      </View>

      {layout.chatBar ? (
        <ChatBar
          frame={layout.chatBar}
          tableId={game.tableId}
          giftButton={places.giftButton}
          draft={gifts.draft}
          onSay={gifts.say}
          onEmoji={() => stage.tell({ title: 'İfade', message: 'Bu özellik yakında.' })}
          onChat={gifts.openChat}
          onGift={() => openGifts()}
        />
      ) : null}
      {landscape && typing ? (
        <ChatPopover
          frame={layout.chatPopover}
          draft={gifts.draft}
          onSay={gifts.say}
          onClose={() => setTyping(false)}
        />
      ) : null}

      <Rules101Sheet visible={rulesOpen} onClose={() => setRulesOpen(false)} />
      <TileFlightLayer ref={places.flights} />
      <GhostLayer ref={rackGhost} drag={rackDrag} offsetX={layout.rack.x} offsetY={layout.rack.y} />
      <TableFxLayer ref={places.fx} />
      <DragGhost ref={piles.ghost} />
      {game.online && online?.status === 'reconnecting' ? (
        <View style={[styles.lost, { top: layout.topLeft.y + 46 }]}>
          <Text style={styles.lostText}>Bağlantı koptu, yeniden bağlanılıyor…</Text>
        </View>
      ) : null}
    </View>
  );
}

const BUTTON_GAP = 6;

function Actions({ layout, buttons }: { layout: TableLayout; buttons: ReturnType<typeof actionButtons> }) {
  const { w, h } = layout.actions;
  const columns = layout.landscape ? (buttons.length > 3 ? 2 : 1) : buttons.length;
  const rows = Math.ceil(buttons.length / columns);
  const width = Math.floor((w - (columns - 1) * BUTTON_GAP) / columns);
  const height = layout.landscape ? Math.min(48, Math.floor((h - (rows - 1) * BUTTON_GAP) / rows)) : h;
  // Four buttons leave each so little room that picture and label only fit one above the other.
  const stacked = width < 84 || (layout.landscape && height >= 36);
  const short = width < (stacked ? 60 : 120);
  return (
    <View style={[abs(layout.actions), styles.actions]}>
      {buttons.map((button) => (
        <GameButton
          key={button.label}
          {...button}
          label={short ? button.label.replace(/^(SERİ|ÇİFT) /, '') : button.label}
          a11yLabel={button.label}
          layout={stacked ? 'stack' : 'row'}
          width={width}
          height={height}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  empty: { flex: 1, backgroundColor: T.feltBottom },
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 18, padding: 24 },
  waitingText: { color: '#FFFFFF', fontSize: 16, fontWeight: '700', textAlign: 'center' },
  table: { flex: 1, backgroundColor: T.feltBottom, overflow: 'hidden', userSelect: 'none' },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  barEnd: { justifyContent: 'flex-end' },
  untouched: { pointerEvents: 'none' },
  raised: { zIndex: 20 },
  pressed: { opacity: 0.85 },
  rack: { borderRadius: 14, backgroundColor: '#3B200F', boxShadow: '0 6px 14px rgba(0,0,0,0.35)' },
  actions: { zIndex: 20, flexDirection: 'row', flexWrap: 'wrap', gap: BUTTON_GAP },
  lost: {
    position: 'absolute',
    alignSelf: 'center',
    zIndex: 140,
    paddingHorizontal: 14,
    paddingVertical: 7,
    borderRadius: 14,
    backgroundColor: 'rgba(180,40,40,0.92)',
    pointerEvents: 'none',
  },
  lostText: { color: '#FFFFFF', fontSize: 12, fontWeight: '700' },
});
