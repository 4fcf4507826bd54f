import { memo, type Ref } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { LayoutAnimationConfig } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { IGNORE_LONG_PRESS_PROPS, MultiTouchButton } from '../../ui/MultiTouchButton';
import { memoWithStableCallbacks } from '../../ui/memoWithStableCallbacks';
import { T } from '../../ui/tableTokens';
import { TileView } from '../tilekit/TileView';
import { tileName } from '../tilekit/tileName';
import { MeldTilePop } from './MeldTilePop';
import { type BoardCell, gridKey } from './meldGrid';

export interface MeldBoardProps {
  grid: readonly BoardCell[][];
  cellW: number;
  cellH: number;
  cols: number;
  onPressCell: (meldId: string, pending: boolean) => void;
  boardRef?: Ref<View>;
  minRows?: number;
  /** Ids of the tiles that were already on the table. They appear without an animation. */
  seen: ReadonlySet<string>;
  /** Ids of the melds to highlight, joined by commas. */
  hot?: string;
  /** Ids of the melds that keyboards and switch devices can press, joined by commas. The selected tiles fit them. */
  open?: string;
}

/** Badge colours by seat, starting with the player's own. */
const OWNER_COLORS = ['#F7C548', '#60A5FA', '#F472B6', '#5EEBB0'];
/**
 * The owner's badge starts at this fraction of the tile's height, so that it doesn't cover the number. It can cover the
 * mark below the number, but the number shows the tile's colour too.
 */
const NUMBER_END_FRACTION = 0.72;
const STAGGER_MS = 45;
/** Limits the delay of the last tiles when many arrive at once. */
const MAX_STAGGERED_TILES = 14;

/** Shows melds on a grid of tile-sized cells. Doesn't re-render for a new grid that looks the same. */
export const MeldBoard = memoWithStableCallbacks(function MeldBoard(props: MeldBoardProps) {
  const { grid, cellW, cellH, cols, onPressCell, boardRef, minRows = 0, seen, hot = '', open = '' } = props;
  const rows = Math.max(grid.length, minRows);
  const hotIds = hot ? hot.split(',') : [];
  const openIds = open.split(',');
  const segments = segmentsOf(grid);
  const positionOf = ({ row, first, last }: Segment) => ({
    left: first * cellW,
    top: row * cellH,
    width: (last - first + 1) * cellW,
    height: cellH,
  });
  const tileW = Math.max(10, cellW - 1);
  const tileH = Math.max(14, cellH - 2);
  const badgeTop = Math.round(tileH * NUMBER_END_FRACTION);
  let newTileCount = 0;

  return (
    // With more than one child, `skipExiting` would also apply to single tiles that leave an open board.
    <LayoutAnimationConfig skipExiting>
      <View ref={boardRef} collapsable={false} style={{ width: cols * cellW, height: rows * cellH }}>
        <SlotGrid rows={rows} cols={cols} cellW={cellW} cellH={cellH} />
        {segments.map((segment) => {
          const isHot = hotIds.includes(segment.meldId);
          return (
            <MultiTouchButton
              key={`${segment.row}:${segment.first}`}
              {...IGNORE_LONG_PRESS_PROPS}
              touchAction="pan-y"
              accessibilityRole="button"
              accessibilityLabel={`Bu pere taş işle: ${tileNamesIn(grid[segment.row], segment)}`}
              tabIndex={openIds.includes(segment.meldId) ? 0 : -1}
              onPress={() => onPressCell(segment.meldId, segment.pending)}
              style={({ pressed }) => [
                styles.segment,
                positionOf(segment),
                segment.pending && styles.pending,
                isHot && styles.hot,
                pressed && styles.pressed,
              ]}
            />
          );
        })}
        {/* All rows are in one list. Otherwise, a tile that only moves to another row would shrink away too. */}
        {grid.flatMap((cells, row) =>
          cells.map(({ tile, pending, start, ownerIndex }, col) => {
            if (!tile) return null;
            const isNew = !seen.has(tile.id);
            const delay = isNew ? Math.min(newTileCount++, MAX_STAGGERED_TILES) * STAGGER_MS : 0;
            return (
              <MeldTilePop
                key={tile.id}
                fresh={isNew}
                delay={delay}
                pending={pending}
                pointerEvents="none"
                style={{ left: col * cellW, top: row * cellH, width: cellW, height: cellH }}
              >
                <TileView tile={tile} width={tileW} height={tileH} />
                {start && ownerIndex >= 0 ? (
                  <View
                    style={[
                      styles.badge,
                      { top: badgeTop, backgroundColor: OWNER_COLORS[ownerIndex % OWNER_COLORS.length] },
                    ]}
                  >
                    <Text aria-hidden allowFontScaling={false} style={styles.owner}>
                      {ownerIndex + 1}
                    </Text>
                  </View>
                ) : null}
              </MeldTilePop>
            );
          }),
        )}
        {segments
          .filter((segment) => hotIds.includes(segment.meldId))
          .map((segment) => {
            const { left, top, width, height } = positionOf(segment);
            return (
              <View
                key={`${segment.row}:${segment.first}`}
                style={[styles.outline, { left: left - 2, top: top - 2, width: width + 4, height: height + 4 }]}
              />
            );
          })}
      </View>
    </LayoutAnimationConfig>
  );
}, isDrawnAlike);

function isDrawnAlike(before: MeldBoardProps, now: MeldBoardProps) {
  const { grid: oldGrid, ...oldRest } = before;
  const { grid, ...rest } = now;
  const hasSameProps = (Object.keys({ ...oldRest, ...rest }) as (keyof typeof rest)[]).every(
    (n) => rest[n] === oldRest[n],
  );
  return hasSameProps && (grid === oldGrid || gridKey(grid) === gridKey(oldGrid));
}

interface Segment {
  row: number;
  first: number;
  last: number;
  meldId: string;
  pending: boolean;
}

const tileNamesIn = (cells: readonly BoardCell[], { first, last }: Segment) =>
  cells
    .slice(first, last + 1)
    .flatMap(({ tile }) => (tile ? [tileName(tile)] : []))
    .join(', ');

/** Joins the neighbouring cells of a meld into one touch target. */
function segmentsOf(grid: readonly BoardCell[][]): Segment[] {
  const segments: Segment[] = [];
  grid.forEach((cells, row) => {
    cells.forEach(({ meldId, pending }, col) => {
      if (meldId === null) return;
      const current = segments.at(-1);
      if (current?.row === row && current.last === col - 1 && current.meldId === meldId) current.last = col;
      else segments.push({ row, first: col, last: col, meldId, pending });
    });
  });
  return segments;
}

interface SlotGridProps {
  rows: number;
  cols: number;
  cellW: number;
  cellH: number;
}

/** The empty board. It is separate from the melds because it hardly ever changes. */
const SlotGrid = memo(function SlotGrid({ rows, cols, cellW, cellH }: SlotGridProps) {
  const width = cols * cellW;
  const height = rows * cellH;
  const lines = (count: number, size: number, end: number) =>
    Array.from({ length: count + 1 }, (_, i) => Math.min(i * size, end - 1) + 0.5);
  const across = lines(rows, cellH, height).map((y) => `M0 ${y}H${width}`);
  const down = lines(cols, cellW, width).map((x) => `M${x} 0V${height}`);
  return (
    <View style={styles.grid}>
      <Svg width={width} height={height}>
        <Path d={[...across, ...down].join('')} stroke="#C8DAFF" strokeOpacity={0.1} strokeWidth={1} />
      </Svg>
    </View>
  );
});

const styles = StyleSheet.create({
  grid: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(5, 12, 28, 0.16)', pointerEvents: 'none' },
  segment: { position: 'absolute', borderRadius: 3 },
  pending: { backgroundColor: 'rgba(245, 197, 66, 0.16)' },
  hot: { backgroundColor: 'rgba(245, 197, 66, 0.24)' },
  pressed: { opacity: 0.6 },
  badge: {
    position: 'absolute',
    left: 0,
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: 10,
    height: 7,
    borderRadius: 3.5,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(5, 12, 28, 0.7)',
  },
  owner: { color: '#0B1630', fontSize: 7, lineHeight: 7, fontWeight: '900' },
  outline: { position: 'absolute', borderWidth: 2, borderRadius: 4, borderColor: T.gold, pointerEvents: 'none' },
});
