/*
 * Draws the table gifts as still icons and, in a modal, lets a developer fire gifts and effects at
 * four invented players. The buttons and the gift sheet end in the same two helpers: one measures
 * the table to turn seats into window coordinates and calls the effect layer through its ref, the
 * other looks up a gift, plays it and records it for the seat's badge. The seat number ties
 * everything together, since it indexes the players, the effect positions and the seat styles
 * alike. The draggable tile keeps its position in shared values, apart from the React state of the
 * table.
 */
import { type ReactNode, useMemo, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { GiftIcon } from '../../table/gifts/GiftArt';
import { GiftSheet } from '../../table/gifts/GiftSheet';
import { findGift, TABLE_GIFTS } from '../../table/gifts/gifts';
import { SeatGiftBadge } from '../../table/gifts/SeatGiftBadge';
import { recordSeatGift } from '../../table/gifts/seatGifts';
import { type TableFxHandle, TableFxLayer } from '../../table/gifts/TableEffects';
import { AppModal } from '../../ui/AppModal';
import { Avatar } from '../../ui/Avatar';
import { ScalePress } from '../../ui/Buttons';

const SIZES = [28, 48, 96, 200];
const BACKGROUNDS = ['#FFFFFF', '#111C34'];

/** All table gifts, in several sizes, on a light and a dark background. */
export const DevGiftGallery = () => (
  <>
    {BACKGROUNDS.map((ground) => (
      <View key={ground} style={[styles.sheet, { backgroundColor: ground }]}>
        {TABLE_GIFTS.map(({ id, label }) => (
          <View key={id} style={styles.gift}>
            <View style={styles.sizes}>
              {SIZES.map((size) => (
                <GiftIcon key={size} id={id} size={size} />
              ))}
            </View>
            <Text style={styles.label}>{label}</Text>
          </View>
        ))}
      </View>
    ))}
  </>
);

/**
 * The index doubles as the seat number, so the order must match the positions in play and the
 * entries of SEATS. Seat 0 is the player's own and seat 3 is the bot.
 */
const PLAYERS = ['Ben', 'Ayşe', 'Mehmet', 'Zeynep'].map((name, seat) => ({
  seat,
  id: `gallery-${seat}`,
  name,
  avatarUrl: '',
  bot: seat === 3,
}));
const TABLE = 'gallery';

export function DevTableFxGallery() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button label="open the table" onPress={() => setOpen(true)} />
      <AppModal visible={open} transparent={false} onBack={() => setOpen(false)}>
        <FxTable onClose={() => setOpen(false)} />
      </AppModal>
    </>
  );
}

/** A table without a game, to try gifts and effects, and a tile to drag while they play. */
function FxTable({ onClose }: { onClose: () => void }) {
  // Measured each time an effect plays, so the coordinates follow the table's present size.
  const table = useRef<View>(null);
  const fx = useRef<TableFxHandle>(null);
  const [open, setOpen] = useState(false);
  // Lives only in this component: the sheet shows it and onSend lowers it, so reopening the table
  // starts again at 120,000 once the component has been unmounted.
  const [chips, setChips] = useState(120_000);

  /** Plays an effect with the positions of the seats: the player's own at the bottom, the others around the table. */
  const play = (effect: (layer: TableFxHandle, at: { x: number; y: number }[]) => void) =>
    table.current?.measureInWindow((x, y, width, height) => {
      // Fractions of the table's width and height in seat order. For a table of 400 by 800 at the
      // window's origin, seat 1 gets x = 0.88 * 400 = 352 and y = 0.5 * 800 = 400.
      const positions = [
        [0.5, 0.9],
        [0.88, 0.5],
        [0.5, 0.12],
        [0.12, 0.5],
      ];
      // The measurement answers through a callback, so the layer's ref is read here rather than
      // before it, and nothing is played if the layer isn't mounted.
      if (fx.current) {
        effect(
          fx.current,
          positions.map(([left, top]) => ({ x: x + left * width, y: y + top * height })),
        );
      }
    });
  // An unknown id stops here, before either the effect or the record. Without a third argument the
  // gift flies from seat 0, the player's own.
  const give = (id: string, to: number, from = 0) => {
    const gift = findGift(id);
    if (!gift) return;
    play((layer, at) => layer.gift(at[from], at[to], gift, `${gift.label} → ${PLAYERS[to].name}`));
    // Stands outside the measuring callback, so the gift is recorded even when no effect can be
    // played.
    recordSeatGift(TABLE, PLAYERS[to], id);
  };
  // Cycles through the gifts and through seats 1, 2 and 3: i = 0 goes to seat 1, i = 2 to seat 3,
  // i = 3 to seat 1 again. Seat 0 is never a target, because it is the giver.
  const giveThirty = () => {
    for (let i = 0; i < 30; i += 1) give(TABLE_GIFTS[i % TABLE_GIFTS.length].id, (i % 3) + 1);
  };

  // With collapsable off, Android keeps a native view for the table; a view that has been
  // flattened away can't be measured. The effect layer comes after the seats and the tile, so it
  // is drawn over them.
  return (
    <View ref={table} collapsable={false} style={styles.table}>
      <View style={styles.buttons}>
        <Button label="close" onPress={onClose} />
        <Button label="tea" onPress={() => give('tea', 2)} />
        <Button label="bouquet" onPress={() => give('bouquet', 1)} />
        <Button label="car" onPress={() => give('car', 2)} />
        <Button label="thirty gifts" onPress={giveThirty} />
        <Button label="banner" onPress={() => play((layer, at) => layer.banner(at[2], 'ELİNİ AÇTI'))} />
        <Button label="green banner" onPress={() => play((layer, at) => layer.banner(at[1], 'TAŞ İŞLEDİ', 'green'))} />
        <Button label="burst" onPress={() => play((layer, at) => layer.burst(at[3], 'royal', true))} />
        <Button label="confetti" onPress={() => play((layer, at) => layer.confetti(at[0]))} />
        <Button label="gift sheet" onPress={() => setOpen(true)} />
      </View>
      {PLAYERS.map((player, seat) => (
        <View key={player.id} style={[styles.seat, SEATS[seat]]}>
          <Avatar size={44} />
          <SeatGiftBadge who={player} style={styles.badge} />
        </View>
      ))}
      <DragTile />
      <TableFxLayer ref={fx} />
      <GiftSheet
        visible={open}
        chips={chips}
        targets={PLAYERS.slice(1)}
        initialSeat={null}
        onClose={() => setOpen(false)}
        onReport={() => setOpen(false)}
        onSend={(id, seat) => {
          setOpen(false);
          // Uses the updater form so that the cost comes off the latest balance; an id that isn't
          // found costs 0.
          setChips((before) => before - (findGift(id)?.cost ?? 0));
          give(id, seat);
        }}
      />
    </View>
  );
}

function DragTile() {
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  // Memoized so that a render of the table, for example when the sheet opens, doesn't build a new
  // gesture for the detector.
  const pan = useMemo(
    () =>
      Gesture.Pan().onChange(({ changeX, changeY }) => {
        // Adds the movement since the last event, not since the start of the drag, so a new drag
        // continues where the tile was left: 30 to the right, then 10 more, gives 40.
        x.value += changeX;
        y.value += changeY;
      }),
    [x, y],
  );
  const tileStyle = useAnimatedStyle(() => ({ transform: [{ translateX: x.value }, { translateY: y.value }] }));
  return (
    <GestureDetector gesture={pan}>
      <Animated.View style={[styles.tile, tileStyle]}>
        <Text>drag</Text>
      </Animated.View>
    </GestureDetector>
  );
}

const Button = ({ label, onPress }: { label: ReactNode; onPress: () => void }) => (
  <ScalePress onPress={onPress} style={styles.button}>
    <Text>{label}</Text>
  </ScalePress>
);

/**
 * The margin of -22 is half the avatar's 44, which centres the avatar on the 50% line. The entries
 * follow the order of PLAYERS.
 */
const SEATS = [
  { left: '50%', bottom: 12, marginLeft: -22 },
  { right: 12, top: '50%', marginTop: -22 },
  { left: '50%', top: 40, marginLeft: -22 },
  { left: 12, top: '50%', marginTop: -22 },
] as const;

/**
 * The button area starts 70 from each side, which clears the side seats: they end at 12 + 44 = 56.
 */
const styles = StyleSheet.create({
  sheet: { flexDirection: 'row', flexWrap: 'wrap', gap: 16, padding: 16 },
  gift: { alignItems: 'center' },
  sizes: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', gap: 8 },
  label: { color: '#7F8BA3', fontSize: 11 },
  buttons: { position: 'absolute', left: 70, right: 70, top: '30%', flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  button: { paddingVertical: 8, paddingHorizontal: 12, borderRadius: 999, backgroundColor: '#EEF1F8' },
  table: { flex: 1, backgroundColor: '#1E3A5F' },
  seat: { position: 'absolute' },
  badge: { position: 'absolute', right: -8, top: -8 },
  tile: {
    position: 'absolute',
    left: 60,
    bottom: 120,
    width: 46,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    backgroundColor: '#FFF8E6',
  },
});
