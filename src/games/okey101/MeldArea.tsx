import { memo, type RefObject, useDeferredValue, useEffect, useMemo, useRef } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView, StyleSheet, View } from 'react-native';
import { T } from '../../ui/tableTokens';
import {
  BOARD_PAD,
  PAIR_BOARDS,
  PAIR_COLS,
  PAIR_GAP,
  PAIR_ROWS,
  PAIR_SUB_GAP,
  pairBlockRows,
  SERIES_COLS,
  SERIES_PAIR_GAP,
  SPLIT_GAP,
  seriesBlockRows,
  type TableLayout,
} from '../tilekit/layout';
import { abs } from '../tilekit/TableControls';
import { MeldBoard } from './MeldBoard';
import { type BoardCell, type BoardMeld, computeMeldScrollOffset, emptyCell, packSeriesGrid } from './meldGrid';
import type { GameRecord } from './play/record';

type Grid = BoardCell[][];

interface MeldAreaProps {
  game: Pick<GameRecord, 'tableMelds' | 'pendingMelds' | 'startedAt'>;
  layout: Pick<TableLayout, 'board' | 'meld'>;
  /** Ids of the melds to highlight, joined by commas. The dragged tile fits them. */
  hot: string;
  /** Ids of the melds that keyboards and switch devices can press, joined by commas. The selected tiles fit them. */
  open: string;
  /**
   * Whether the player is dragging a tile. The board doesn't scroll by itself then, because they may want to drop the
   * tile on it.
   */
  still: boolean;
  board: RefObject<View | null>;
  series: readonly RefObject<View | null>[];
  /** Receives the grids that the series boards show, for handling drops on them. */
  grids: RefObject<readonly Grid[]>;
  onPress: (meldId: string, pending: boolean) => void;
  onMoved: () => void;
}

/** Everything laid on the table: runs and groups on the left, pairs on the right. */
export const MeldArea = memo(function MeldArea(props: MeldAreaProps) {
  const { game, layout, hot, still, board, series, grids, onPress, onMoved } = props;
  const { cellW, cellH, split, blocks, contentW } = layout.meld;
  const { tableMelds, pendingMelds } = game;
  const { rows, pairs } = useMemo(() => packMelds(tableMelds, pendingMelds), [tableMelds, pendingMelds]);
  const seen = useSeenTiles(game);
  // Update this list later, so that the tapped tile responds first. The list doesn't matter for touches, and nobody can
  // get to a meld that quickly with a keyboard or a screen reader.
  const open = useDeferredValue(props.open);

  const rowsPerBlock = seriesBlockRows(rows.length, blocks);
  const seriesBlocks = Array.from({ length: blocks }, (_, block) =>
    rows.slice(block * rowsPerBlock, (block + 1) * rowsPerBlock),
  );
  grids.current = seriesBlocks;

  const visibleRows = Math.max(1, Math.floor((layout.board.h - 2 * BOARD_PAD) / cellH));
  const firstHalfRows = pairBlockRows(true);
  const seriesRows = (block: number) => {
    if (split) return Math.max(rowsPerBlock, visibleRows);
    return block === blocks - 1 ? Math.max(0, visibleRows - rowsPerBlock * (blocks - 1)) : 0;
  };
  const pairRows = (half: number) => {
    if (split) return Math.max(firstHalfRows, visibleRows);
    return half === 0 ? firstHalfRows : Math.max(0, visibleRows - firstHalfRows);
  };
  const boardProps = { cellW, cellH, seen, onPressCell: onPress };
  const newTiles = [
    ...findNewTiles(rows, seen, split ? rowsPerBlock : rows.length),
    ...pairs.flatMap((grid) => findNewTiles(grid, seen, firstHalfRows)),
  ];
  const scrollProps = useScrollToNewTiles({
    fresh: newTiles,
    cellH,
    height: layout.board.h - 2 * BORDER,
    still,
    onMoved,
  });

  return (
    <View ref={board} collapsable={false} style={[styles.panel, abs(layout.board)]} onLayout={onMoved}>
      <ScrollView
        {...scrollProps}
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.scroll}
        onScrollEndDrag={onMoved}
        onMomentumScrollEnd={onMoved}
      >
        <View style={[styles.row, { width: contentW }]}>
          <View style={split ? styles.beside : null}>
            {seriesBlocks.map((grid, block) => (
              <MeldBoard
                key={block}
                {...boardProps}
                boardRef={series[block]}
                grid={grid}
                cols={SERIES_COLS}
                minRows={seriesRows(block)}
                hot={hot}
                open={open}
              />
            ))}
          </View>
          <View style={styles.between} />
          {pairs.map((grid, index) => (
            <View key={index} style={[split && styles.pairsBeside, index > 0 && styles.nextPairs]}>
              {[grid.slice(0, firstHalfRows), grid.slice(firstHalfRows)].map((half, halfIndex) => (
                <MeldBoard key={halfIndex} {...boardProps} grid={half} cols={PAIR_COLS} minRows={pairRows(halfIndex)} />
              ))}
            </View>
          ))}
        </View>
      </ScrollView>
    </View>
  );
});

const isPair = ({ kind, tiles }: BoardMeld) => kind === 'cift' || tiles.length === 2;

function packMelds(tableMelds: GameRecord['tableMelds'], pendingMelds: GameRecord['pendingMelds']) {
  const melds: BoardMeld[] = [
    ...tableMelds.map((meld) => ({ ...meld, pending: false })),
    ...pendingMelds.map((meld) => ({ ...meld, pending: true })),
  ];
  return {
    rows: packSeriesGrid(melds.filter((meld) => !isPair(meld))),
    pairs: packPairBoards(melds.filter(isPair)),
  };
}

/**
 * Starts each owner's pairs on a separate board. There are only three boards, so a fourth owner shares the first one.
 * When a board is full, the pairs continue on the next one.
 */
function packPairBoards(melds: readonly BoardMeld[]): Grid[] {
  const boards = Array.from({ length: PAIR_BOARDS }, () =>
    Array.from({ length: PAIR_ROWS }, () => Array.from({ length: PAIR_COLS }, emptyCell)),
  );
  const usedRows = boards.map(() => 0);
  const firstBoards = new Map<number, number>();
  for (const { id, ownerIndex, pending, tiles } of melds) {
    const firstBoard = firstBoards.get(ownerIndex) ?? (firstBoards.size < PAIR_BOARDS ? firstBoards.size : 0);
    firstBoards.set(ownerIndex, firstBoard);
    for (let from = 0; from < tiles.length; from += PAIR_COLS) {
      const boardIndex = boards
        .map((_, step) => (firstBoard + step) % PAIR_BOARDS)
        .find((board) => usedRows[board] < PAIR_ROWS);
      if (boardIndex === undefined) return boards;
      tiles.slice(from, from + PAIR_COLS).forEach((tile, column) => {
        boards[boardIndex][usedRows[boardIndex]][column] = {
          tile,
          meldId: id,
          pending,
          ownerIndex,
          start: column === 0,
        };
      });
      usedRows[boardIndex] += 1;
    }
  }
  return boards;
}

/**
 * Returns the ids of the tiles that appear without an animation. Only the latest ones drop in, and only if they arrived
 * while the player was watching. The set stays the same object as long as possible, because a new set re-renders the
 * boards.
 */
function useSeenTiles({ tableMelds, pendingMelds, startedAt = 0 }: MeldAreaProps['game']): ReadonlySet<string> {
  const seen = useRef<{ hand: number; before: ReadonlySet<string>; all: ReadonlySet<string> } | null>(null);
  const onTable = [...tableMelds, ...pendingMelds].flatMap((meld) => meld.tiles.map((tile) => tile.id));
  if (seen.current?.hand !== startedAt) {
    const all = new Set(onTable);
    seen.current = { hand: startedAt, before: all, all };
  }
  const { all } = seen.current;
  if (onTable.some((id) => !all.has(id))) {
    seen.current = { hand: startedAt, before: all, all: new Set([...all, ...onTable]) };
  }
  return seen.current.before;
}

/** Returns the tiles that have just arrived, each with its row within a block of `rowsPerBlock` rows. */
const findNewTiles = (grid: Grid, seen: ReadonlySet<string>, rowsPerBlock: number) =>
  grid.flatMap((cells, row) =>
    cells.flatMap(({ tile }) => (tile && !seen.has(tile.id) ? [{ id: tile.id, row: row % rowsPerBlock }] : [])),
  );

interface ScrollOptions extends Pick<MeldAreaProps, 'still' | 'onMoved'> {
  fresh: ReturnType<typeof findNewTiles>;
  cellH: number;
  /** Height of the visible part of the board. */
  height: number;
}

const SCROLL_MS = 400;
const BORDER = 1;

/** Scrolls to newly laid tiles if the board is too high for its space. Waits until the player isn't dragging a tile. */
function useScrollToNewTiles({ fresh, cellH, height, still, onMoved }: ScrollOptions) {
  const ref = useRef<ScrollView>(null);
  const offset = useRef(0);
  const ids = fresh.map(({ id }) => id).join();
  const shownIds = useRef(ids);
  // biome-ignore lint/correctness/useExhaustiveDependencies: scroll to each new tile only once, wherever the player scrolls afterwards
  useEffect(() => {
    if (still || shownIds.current === ids) return;
    shownIds.current = ids;
    const rows = fresh.map(({ row }) => row);
    const to = computeMeldScrollOffset(rows, offset.current, cellH, height);
    if (to === offset.current) return;
    ref.current?.scrollTo({ y: to, animated: true });
    const timer = setTimeout(onMoved, SCROLL_MS);
    return () => clearTimeout(timer);
  }, [ids, still]);
  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    offset.current = nativeEvent.contentOffset.y;
  };
  return { ref, onScroll, scrollEventThrottle: 50 };
}

const styles = StyleSheet.create({
  panel: {
    borderRadius: 14,
    borderWidth: BORDER,
    borderColor: T.boardBorder,
    backgroundColor: T.board,
    overflow: 'hidden',
  },
  scroll: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingVertical: BOARD_PAD },
  row: { flexDirection: 'row', paddingHorizontal: BOARD_PAD },
  beside: { flexDirection: 'row', gap: SPLIT_GAP },
  between: { width: SERIES_PAIR_GAP },
  pairsBeside: { flexDirection: 'row', gap: PAIR_SUB_GAP },
  nextPairs: { marginLeft: PAIR_GAP },
});
