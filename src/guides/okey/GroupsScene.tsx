/*
 * Compares three rows of tiles, two that form a group and one that doesn't. Each `Case` gets a
 * beat that times both its coloured box and its verdict pill, and a wrong row also shakes.
 */
import { StyleSheet, View } from 'react-native';
import { type Keyframes, keyframes } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { kfS1, kfS3, kfS5, LOOP_MS } from '../kit/okeyBeats';
import { Label, OkPill } from '../kit/okeyKit';
import { RESTING_SHADOW, T, TileRow } from '../kit/okeyTiles';
import { at } from '../kit/sceneStyles';

const shaken = (translateX: number) => ({ transform: [{ translateX }] });
/**
 * The swings shrink from 8 to 6 to 3 and end at 0, so the row comes to rest where it began.
 */
const kfRefused = keyframes({
  '0%, 30%': shaken(0),
  '34%': shaken(-8),
  '38%': shaken(8),
  '42%': shaken(-6),
  '46%': shaken(6),
  '50%': shaken(-3),
  '54%, 100%': shaken(0),
});

interface CaseProps {
  /** Top edge of the tiles. */
  y: number;
  name: string;
  /**
   * Tile codes separated by single spaces. Their number sets the width of the box.
   */
  tiles: string;
  kf: Keyframes;
  ok?: boolean;
}

/** A row of tiles, and whether they form a group. */
function Case({ y, name, tiles, kf, ok = true }: CaseProps) {
  // Four tiles make the box 36 * 4 + 12 = 156 wide, which leaves 6 on each side of the row and
  // ends at 246, before the pill at 258. Five tiles would make it reach 282 and run under the
  // pill.
  const codes = tiles.split(' ');
  // Built once, because both branches below show the same row and only the wrong one wraps it in
  // the shake.
  const row = <TileRow tiles={codes.map(T)} w={36} h={50} gap={0} shadow={RESTING_SHADOW} />;
  return (
    <>
      <Label text={name} x={18} y={y + 15} w={64} />
      <A
        kf={kf}
        dur={LOOP_MS}
        ease="ease-out"
        style={[at(90, y - 6, 36 * codes.length + 12, 62), s.box, ok ? s.right : s.wrong]}
      />
      {ok ? (
        <View style={at(96, y)}>{row}</View>
      ) : (
        <A kf={kfRefused} dur={LOOP_MS} style={at(96, y)}>
          {row}
        </A>
      )}
      <A kf={kf} dur={LOOP_MS} ease="ease-out" style={at(258, y + 12)}>
        <OkPill text={ok ? 'OLUR' : 'OLMAZ'} ok={ok} />
      </A>
    </>
  );
}

/** Shows which tiles form a group. The 1 may follow the 13, but the run ends there. */
export const GroupsScene = () => (
  <>
    <Case y={60} name="SERİ" tiles="b11 b12 b13 b1" kf={kfS1} />
    <Case y={140} name="SERİ" tiles="b13 b1 b2" kf={kfS3} ok={false} />
    <Case y={220} name="PER" tiles="r7 k7 y7" kf={kfS5} />
  </>
);

const s = StyleSheet.create({
  box: { borderRadius: 12, borderWidth: 2 },
  right: {
    borderColor: '#34D399',
    backgroundColor: 'rgba(52, 211, 153, 0.12)',
    boxShadow: '0 0 14px rgba(52, 211, 153, 0.45)',
  },
  wrong: {
    borderColor: '#F87171',
    backgroundColor: 'rgba(248, 113, 113, 0.12)',
    boxShadow: '0 0 14px rgba(248, 113, 113, 0.45)',
  },
});
