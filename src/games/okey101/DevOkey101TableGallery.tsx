/*
 * Shows the table's components with local state in place of a match, so that layout, dragging,
 * flights and gifts can be tried by hand. A seeded deal fills the rack and the stock, and the
 * handlers then move tiles between `stock`, `rack` and `discarded`. Throwing and drawing follow
 * the same order: the state changes at once, the start and end places are measured, and a flight
 * covers the change until it completes. A second, smaller component shows the classic Okey rack
 * with its own tiles and drag layer.
 */
import { useCallback, useMemo, useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { findGift } from '../../table/gifts/gifts';
import { type TableFxHandle, TableFxLayer } from '../../table/gifts/TableEffects';
import { IconButton } from '../../ui/IconButton';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';
import { OKEY_RACK } from '../okey/rules/rack';
import { seededRng } from '../random';
import { GameButton, SortButtons } from '../tilekit/GameButtons';
import { computeTableLayout, type LayoutFrame, SERIES_COLS, seriesBlockRows } from '../tilekit/layout';
import { MessageModal, type ModalNotice } from '../tilekit/MessageModal';
import { measureWindowBox } from '../tilekit/measureWindowBox';
import { Rack, type RackHandle } from '../tilekit/Rack';
import { DraggedTileLayer, type DraggedTileLayerHandle, ghostBox, useDragPosition } from '../tilekit/RackGhost';
import { moveSlot } from '../tilekit/rules/moveSlot';
import type { Tile } from '../tilekit/rules/tiles';
import { SeatPlayer } from '../tilekit/SeatPlayer';
import { TableBackdrop } from '../tilekit/TableBackdrop';
import { abs, CoinPill, DiscardSlot, IndicatorWell, OpenMeter, RoundPill, StockPile } from '../tilekit/TableControls';
import { type TileFlightHandle, TileFlightLayer } from '../tilekit/TileFlights';
import { TurnClock } from '../tilekit/turnClock';
import { MeldBoard } from './MeldBoard';
import { type BoardMeld, packSeriesGrid } from './meldGrid';
import { Rules101Sheet } from './Rules101Sheet';
import { arrangeRack, moveRackTile } from './rules/rack';
import { dealGame, emptyRack, putTile, type RackSlots } from './rules/tiles';

/**
 * Indexed by seat. Seat 0 is the player at the bottom rack, so only entries 1 to 3 are passed to a
 * `SeatPlayer`.
 */
const NAMES = ['Ben', 'Ayşe', 'Mehmet', 'Zeynep'];
const GIFTS = ['tea', 'bouquet', 'car'];
const GIFT_INTERVAL_MS = 1600;

const tile = (color: Tile['color'], value: number, id: string): Tile => ({ id, color, value });
/**
 * The kind is `seri` both for a run (red 5, 6, 7) and for equal values in different colours (the
 * 9s and the 12s). Only `m3` starts as pending, which gives `nextMelds` something to play.
 */
const MELDS: BoardMeld[] = [
  { id: 'm1', ownerIndex: 1, kind: 'seri', pending: false, tiles: [5, 6, 7].map((v) => tile('red', v, `m1${v}`)) },
  {
    id: 'm2',
    ownerIndex: 2,
    kind: 'seri',
    pending: false,
    tiles: (['red', 'black', 'blue'] as const).map((color) => tile(color, 9, `m2${color}`)),
  },
  {
    id: 'm3',
    ownerIndex: 0,
    kind: 'seri',
    pending: true,
    tiles: (['yellow', 'black', 'blue', 'red'] as const).map((color) => tile(color, 12, `m3${color}`)),
  },
];

/** A table for trying out the components. Nobody else plays, and no score is kept. */
export function DevOkey101TableGallery({ onLeave }: { onLeave?: () => void }) {
  const { width, height } = useWindowDimensions();
  const insets = useAppSafeArea();
  // In landscape the top inset is replaced by 0, so the layout uses the full height there. The
  // other insets apply in both orientations.
  const layout = useMemo(
    () => computeTableLayout(width, height, { ...insets, top: width > height ? 0 : insets.top }),
    [width, height, insets],
  );
  const { sizes } = layout;
  // The initializer runs once per mount and the seed is fixed, so each opening of the screen
  // starts from the same deal. `rack` and `stock` are copied into their own state because they
  // change, while `deal` keeps supplying the indicator and the okey.
  const [deal] = useState(() => dealGame(4, seededRng(7)));
  const [rack, setRack] = useState<RackSlots>(() => arrangeRack(deal.racks[0], deal.okey, 'series').rack);
  const [stock, setStock] = useState(deal.stock);
  const [discarded, setDiscarded] = useState<Tile | null>(null);
  const [selected, setSelected] = useState<string[]>([]);
  // Id of the drawn tile that is already in `rack` but still on its way there. It also blocks
  // another draw until it is null again.
  const [flyingTileId, setFlyingTileId] = useState<string | null>(null);
  // True while a thrown tile flies. `discarded` already holds the tile then, so the slot has to
  // hide it or it would be seen twice.
  const [isLanding, setIsLanding] = useState(false);
  const [notice, setNotice] = useState<ModalNotice | null>(null);
  const [rulesOpen, setRulesOpen] = useState(false);
  // One Set for the whole life of the screen, shared by all blocks of the board. Creating it
  // during render would give the boards an empty one each time.
  const [seen] = useState(() => new Set<string>());
  // Measured on the `performance.now()` clock, not in wall time. A throw or a timeout moves it 60
  // seconds ahead, and its new value also serves as the clock's `turnKey`.
  const [deadline, setDeadline] = useState(() => performance.now() + 60_000);

  const drag = useDragPosition();
  const rackRef = useRef<RackHandle>(null);
  const ghost = useRef<DraggedTileLayerHandle>(null);
  const flights = useRef<TileFlightHandle>(null);
  const fx = useRef<TableFxHandle>(null);
  const stockRef = useRef<View>(null);
  const slotRef = useRef<View>(null);

  const [melds, setMelds] = useState(MELDS);
  const grid = useMemo(() => packSeriesGrid(melds), [melds]);
  // Number of grid rows in each block when the board is split. With 4 rows, block 0 shows rows 0
  // to 3 and block 1 shows rows 4 to 7.
  const boardRows = seriesBlockRows(grid.length, layout.meld.blocks);

  /** Plays the pending melds. On the next calls, removes a meld and then lays it out again. */
  const nextMelds = () => {
    // The calls go round in threes: the first confirms `m3`, the second cuts the list to `m1` and
    // `m2`, and the third restores `MELDS`, where `m3` is pending again.
    if (melds.some((meld) => meld.pending)) setMelds(melds.map((meld) => ({ ...meld, pending: false })));
    else setMelds(melds.length === MELDS.length ? melds.slice(0, 2) : MELDS);
  };

  // The updater form reads the latest selection, so the callback needs no dependencies and keeps
  // its identity between renders.
  const toggle = useCallback((id: string) => {
    setSelected((before) => (before.includes(id) ? before.filter((other) => other !== id) : [...before, id]));
  }, []);
  const reorder = useCallback((from: number, to: number) => setRack((before) => moveRackTile(before, from, to)), []);

  // Throws a tile into the player's own slot. `at` is the point where a dragged tile was let go;
  // without it, the tile flies from its place in the rack.
  const throwTile = async (id: string, at?: { x: number; y: number }) => {
    // For an unknown id the index is -1, `rack[-1]` is undefined, and the throw ends before any
    // state changes.
    const slot = rack.findIndex((held) => held?.id === id);
    const thrown = rack[slot];
    if (!thrown) return;
    // The slot becomes null instead of being removed, so the other tiles stay where they are and
    // `slot` still names the right place when it is measured below.
    setRack(rack.map((held) => (held === thrown ? null : held)));
    setSelected((before) => before.filter((other) => other !== id));
    setDiscarded(thrown);
    setIsLanding(true);
    setDeadline(performance.now() + 60_000);
    const target = await measureWindowBox(slotRef);
    const box = await rackRef.current?.slotBox(slot);
    // Without both boxes there is nothing to animate. The throw still stands, so the tile is
    // simply revealed in the slot.
    if (!target || !box) {
      setIsLanding(false);
      return;
    }
    // A dragged tile starts under the finger and takes a short, low path of 190 ms. A tile thrown
    // from the rack starts 7 above its slot, is lifted and takes 300 ms. Both shrink or grow from
    // the rack size to the discard size on the way.
    flights.current?.launch([
      {
        tile: thrown,
        from: at ? ghostBox(at.x, at.y, box.w, box.h) : { x: box.x, y: box.y - 7 },
        to: { x: target.x + 5, y: target.y + 5 },
        w: box.w,
        h: box.h,
        toW: sizes.discardW,
        toH: sizes.discardH,
        duration: at ? 190 : 300,
        lift: !at,
        ...(at ? { arc: 12, tilt: 0 } : {}),
        impact: thrown.isOkey ? 'gold' : 'dust',
        onComplete: () => setIsLanding(false),
      },
    ]);
  };

  // Moves the last tile of `stock` to the first empty rack slot. The flight aims at the slot found
  // here, so `putTile` has to fill that same slot.
  const draw = async () => {
    const drawn = stock.at(-1);
    const slot = rack.indexOf(null);
    // Nothing happens when the stock is empty, the rack is full or the previous tile is still
    // flying. `flyingTileId` holds one id, so two draws can't be in the air together.
    if (!drawn || slot < 0 || flyingTileId) return;
    setStock(stock.slice(0, -1));
    setRack(putTile(rack, drawn));
    setFlyingTileId(drawn.id);
    const from = await measureWindowBox(stockRef);
    const to = await rackRef.current?.slotBox(slot);
    // The tile is already in the rack at this point. Clearing the id shows it there and allows the
    // next draw, which would otherwise stay blocked.
    if (!from || !to) {
      setFlyingTileId(null);
      return;
    }
    flights.current?.launch([
      {
        tile: drawn,
        flip: true,
        from,
        to,
        w: to.w,
        h: to.h,
        fromW: from.w,
        fromH: from.h,
        duration: 340,
        lift: true,
        impact: drawn.isOkey ? 'gold' : 'dust',
        onComplete: () => setFlyingTileId(null),
      },
    ]);
  };

  const dropOut = (id: string, x: number, y: number) => {
    const slot = layout.discards[0];
    // Measures from the centre of the slot. For a slot at (100, 200) of 40 by 60, the centre is
    // (120, 230): a drop at (160, 260) is 50 away and counts, while one at (190, 230) is exactly
    // 70 away and doesn't.
    const isNear = Math.hypot(x - slot.x - slot.w / 2, y - slot.y - slot.h / 2) < 70;
    if (isNear) void throwTile(id, { x, y });
    // Tells the rack at once whether the tile was taken, without waiting for the flight.
    return isNear;
  };

  /** Sends a classic, a romantic and a luxury gift one after another, with enough time to drag a tile in between. */
  const giveGifts = () => {
    const middle = ({ x, y, w, h }: LayoutFrame) => ({ x: x + w / 2, y: y + h / 2 });
    // The gifts leave the middle of the rack after 400, 2000 and 3600 ms, for seats 1, 2 and 3. An
    // id that `findGift` doesn't know is skipped, but the later ones keep their times. If the
    // screen closes first, `fx.current` is null and the timer does nothing.
    GIFTS.forEach((id, i) => {
      const gift = findGift(id);
      const to = middle(layout.seats[(i + 1) as 1 | 2 | 3]);
      if (gift) setTimeout(() => fx.current?.gift(middle(layout.rack), to, gift), GIFT_INTERVAL_MS * i + 400);
    });
  };

  // Depends on the layout alone, so selecting, dragging or drawing tiles reuses the same elements
  // and React needn't render the seats again.
  const seats = useMemo(
    () =>
      ([1, 2, 3] as const).map((seat) => (
        <SeatPlayer
          key={seat}
          player={{ isBot: seat > 1, user: { id: `gallery-${seat}`, name: NAMES[seat], avatarUrl: '' } }}
          frame={layout.seats[seat]}
          mode={layout.seatMode[seat]}
          avatar={layout.sizes.avatar}
          active={false}
          hasDrawn={false}
        />
      )),
    [layout],
  );
  // Later children are painted over earlier ones, so the dragged tile, the flights and the gift
  // effects come after the rack and the board. Some values only exercise a component: each
  // selected tile adds 21 to the meter, so four give 84 and five give 105, past the target of 101.
  // Any selection highlights `m1`, and seat 3's slot shows the red 5 from that meld.
  return (
    <View style={styles.table}>
      <TableBackdrop width={width} height={height} landscape={layout.landscape} />
      <View style={[abs(layout.topLeft), styles.bar]}>
        <IconButton icon="back" label="Geri" size={sizes.icon} onPress={() => setNotice(leaveQuestion(onLeave))} />
        <RoundPill round={1} max={3} onPress={() => setRulesOpen(true)} />
        <IconButton icon="minimize" label="Küçült" size={sizes.icon} off />
      </View>
      <View style={[abs(layout.topRight), styles.bar, styles.end]}>
        {layout.landscape ? <IconButton icon="tableChat" label="Sohbet" size={sizes.icon} /> : null}
        <IconButton icon="gift" label="Hediyeler" size={sizes.icon} onPress={giveGifts} />
        <CoinPill chips={48_500} width={layout.coinW} onPress={giveGifts} />
      </View>

      <View style={[abs(layout.board), styles.board]}>
        {Array.from({ length: layout.meld.split ? layout.meld.blocks : 1 }, (_, block) => (
          <MeldBoard
            key={block}
            grid={layout.meld.split ? grid.slice(block * boardRows, (block + 1) * boardRows) : grid}
            cellW={layout.meld.cellW}
            cellH={layout.meld.cellH}
            cols={SERIES_COLS}
            seen={seen}
            hot={selected.length > 0 ? 'm1' : ''}
            onPressCell={() => setNotice(HINT)}
          />
        ))}
      </View>
      {seats}
      {layout.discards.map((frame, seat) => (
        <View key={seat} style={abs(frame)}>
          <DiscardSlot
            tile={seat === 0 ? discarded : seat === 3 ? MELDS[0].tiles[0] : null}
            tileW={sizes.discardW}
            tileH={sizes.discardH}
            hot={seat === 0 || seat === 3}
            grow={seat === 3}
            hidden={seat === 0 && isLanding}
            caption={seat === 0 ? 'AT' : seat === 3 ? 'AL' : undefined}
            slotRef={seat === 0 ? slotRef : undefined}
          />
        </View>
      ))}
      <Pressable accessibilityLabel="Taş çek" style={abs(layout.stock)} onPress={draw}>
        <StockPile count={stock.length} tileW={sizes.pileW} tileH={sizes.pileH} hot anchorRef={stockRef} />
      </Pressable>
      <View style={abs(layout.indicator)}>
        <IndicatorWell indicator={deal.indicator} tileW={sizes.pileW} tileH={sizes.pileH} />
      </View>
      <View style={abs(layout.meter)}>
        <OpenMeter
          value={selected.length * 21}
          target={101}
          opened={false}
          size={sizes.meter}
          compact={layout.landscape}
        />
      </View>
      <TurnClock
        active
        mine
        turnKey={String(deadline)}
        deadline={deadline}
        onTimeout={() => setDeadline(performance.now() + 60_000)}
        label="Sıra sende"
        statusFrame={layout.turnStatus}
        statusAlign={layout.landscape ? 'end' : 'start'}
        secondsFrame={layout.turnSeconds}
        barFrame={layout.timerBar}
      />
      <View style={[abs(layout.actions), styles.buttons, layout.landscape ? null : styles.bar]}>
        {(['series', 'pairs'] as const).map((kind) => (
          <GameButton
            key={kind}
            label={kind === 'series' ? 'SERİ AÇ' : 'ÇİFT AÇ'}
            tone={kind === 'series' ? 'coral' : 'gold'}
            glyph={kind}
            glow={kind === 'series'}
            layout={layout.landscape ? 'stack' : 'row'}
            width={layout.landscape ? layout.actions.w : Math.floor((layout.actions.w - 6) / 2)}
            height={layout.landscape ? Math.min(48, Math.floor((layout.actions.h - 6) / 2)) : layout.actions.h}
            onPress={kind === 'series' ? nextMelds : () => setNotice(HINT)}
          />
        ))}
      </View>
      <View style={abs(layout.sort)}>
        <SortButtons
          width={layout.sort.w}
          height={layout.sort.h}
          vertical={layout.landscape}
          onSort={(kind) => setRack(arrangeRack(rack, deal.okey, kind).rack)}
        />
      </View>
      <View style={abs(layout.rack)}>
        <Rack
          ref={rackRef}
          tiles={rack}
          selected={selected}
          tileAspect={layout.rackAspect}
          sideInset={layout.rackInset}
          flyingTileId={flyingTileId}
          drag={drag}
          onSelect={toggle}
          onDoubleSelect={throwTile}
          onReorder={reorder}
          onDiscardAttempt={dropOut}
          onGhost={(held) => ghost.current?.show(held)}
        />
      </View>
      <DraggedTileLayer ref={ghost} drag={drag} offsetX={layout.rack.x} offsetY={layout.rack.y} />
      <TileFlightLayer ref={flights} />
      <TableFxLayer ref={fx} />
      <MessageModal notice={notice} onClose={() => setNotice(null)} />
      <Rules101Sheet visible={rulesOpen} onClose={() => setRulesOpen(false)} />
    </View>
  );
}

/**
 * Declared below the component but read only in its press handlers, which run after the module has
 * loaded.
 */
const HINT: ModalNotice = { title: 'Taş işle', message: 'Önce takozdan taş seç, sonra perin üstüne dokun.' };
/**
 * Built on each press so that it carries the current `onLeave`. Without one, the leave button has
 * no handler of its own.
 */
const leaveQuestion = (leave?: () => void): ModalNotice => ({
  title: 'Masadan kalk',
  message: 'Oyun sürüyor. Kalkarsan masa ücretini kaybedersin.',
  buttons: [
    { label: 'Vazgeç', kind: 'ghost' },
    { label: 'Kalk', kind: 'danger', onPress: leave },
  ],
});

/** The smaller rack of classic Okey on its own. */
export function DevOkeyRackGallery() {
  // Cuts the empty rack down to the classic size and fills it by index. Slots 4, 14, 24 and so on
  // are left empty to give dragging some gaps; the tile dealt to such an index is left out, not
  // shifted, so slot 5 still shows `hand[5]`. Slots past the end of the hand become null.
  const [tiles, setTiles] = useState(() => {
    const [hand] = dealGame(4, seededRng(3)).racks;
    return emptyRack()
      .slice(0, OKEY_RACK.cols * OKEY_RACK.rows)
      .map((_, slot) => (slot % 10 === 4 ? null : (hand[slot] ?? null)));
  });
  // Holds at most one id here: tapping the selected tile clears it, and tapping another replaces
  // it. The table above lets several tiles be selected.
  const [selected, setSelected] = useState<string[]>([]);
  const drag = useDragPosition();
  const ghost = useRef<DraggedTileLayerHandle>(null);
  return (
    <View style={styles.okeyRack}>
      <Rack
        tiles={tiles}
        selected={selected}
        tileAspect={0.75}
        {...OKEY_RACK}
        drag={drag}
        onSelect={(id) => setSelected((before) => (before[0] === id ? [] : [id]))}
        onReorder={(from, to) => setTiles((before) => moveSlot(before, from, to, OKEY_RACK.cols, OKEY_RACK.rows))}
        onGhost={(held) => ghost.current?.show(held)}
      />
      <DraggedTileLayer ref={ghost} drag={drag} offsetX={0} offsetY={0} />
      <Text style={styles.text}>{tiles.map((held) => (held ? `${held.color[0]}${held.value}` : '–')).join(' ')}</Text>
    </View>
  );
}

/**
 * The gap of 6 in `bar` and `buttons` is the same 6 that is subtracted when the two action buttons
 * are sized. In a row 200 wide, each gets 97, and 97 + 6 + 97 fills it exactly. Changing one means
 * changing the other.
 */
const styles = StyleSheet.create({
  table: { flex: 1, overflow: 'hidden' },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  end: { justifyContent: 'flex-end' },
  buttons: { gap: 6 },
  board: {
    flexDirection: 'row',
    gap: 6,
    overflow: 'hidden',
    padding: 3,
    borderRadius: 10,
    backgroundColor: 'rgba(8, 16, 34, 0.26)',
  },
  okeyRack: { width: '100%', height: 210 },
  text: { padding: 8 },
});
