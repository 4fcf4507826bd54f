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
import { type BoardCell, type BoardMeld, emptyCell, packSeriesGrid, scrollFor } from './meldGrid';
import type { GameRecord } from './play/record';

type Grid = BoardCell[][];

interface MeldAreaProps {
  game: Pick<GameRecord, 'tableMelds' | 'pendingMelds' | 'startedAt'>;
  layout: Pick<TableLayout, 'board' | 'meld'>;
  /** Ids of the melds that accept the dragged tile, joined by commas. */
  hot: string;
  /** Ids of the melds that accept the selected tiles, joined by commas. */
  open: string;
  /** Whether the player is dragging a tile, which they may be about to lay here. */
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
  const { rows, pairs } = useMemo(() => layMelds(tableMelds, pendingMelds), [tableMelds, pendingMelds]);
  const seen = useSeenTiles(game);
  // Deferred, because a tapped tile has to respond first. Nobody can reach these melds that quickly.
  const open = useDeferredValue(props.open);

  const per = seriesBlockRows(rows.length, blocks);
  const blocksOfRows = Array.from({ length: blocks }, (_, block) => rows.slice(block * per, (block + 1) * per));
  grids.current = blocksOfRows;

  const fit = Math.max(1, Math.floor((layout.board.h - 2 * BOARD_PAD) / cellH));
  const firstHalf = pairBlockRows(true);
  const seriesRows = (block: number) => {
    if (split) return Math.max(per, fit);
    return block === blocks - 1 ? Math.max(0, fit - per * (blocks - 1)) : 0;
  };
  const pairRows = (half: number) => {
    if (split) return Math.max(firstHalf, fit);
    return half === 0 ? firstHalf : Math.max(0, fit - firstHalf);
  };
  const common = { cellW, cellH, seen, onPressCell: onPress };
  const fresh = [
    ...freshTiles(rows, seen, split ? per : rows.length),
    ...pairs.flatMap((grid) => freshTiles(grid, seen, firstHalf)),
  ];
  const sight = useFreshInSight({ fresh, cellH, height: layout.board.h - 2 * BORDER, still, onMoved });

  return (
    <View ref={board} collapsable={false} style={[styles.panel, abs(layout.board)]} onLayout={onMoved}>
      <ScrollView
        {...sight}
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.scroll}
        onScrollEndDrag={onMoved}
        onMomentumScrollEnd={onMoved}
      >
        <View style={[styles.row, { width: contentW }]}>
          <View style={split ? styles.beside : null}>
            {blocksOfRows.map((grid, block) => (
              <MeldBoard
                key={block}
                {...common}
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
              {[grid.slice(0, firstHalf), grid.slice(firstHalf)].map((half, which) => (
                <MeldBoard key={which} {...common} grid={half} cols={PAIR_COLS} minRows={pairRows(which)} />
              ))}
            </View>
          ))}
        </View>
      </ScrollView>
    </View>
  );
});

const isPair = ({ kind, tiles }: BoardMeld) => kind === 'cift' || tiles.length === 2;

function layMelds(tableMelds: GameRecord['tableMelds'], pendingMelds: GameRecord['pendingMelds']) {
  const melds: BoardMeld[] = [
    ...tableMelds.map((meld) => ({ ...meld, pending: false })),
    ...pendingMelds.map((meld) => ({ ...meld, pending: true })),
  ];
  return {
    rows: packSeriesGrid(melds.filter((meld) => !isPair(meld))),
    pairs: packPairBoards(melds.filter(isPair)),
  };
}

/** Starts each owner's pairs on a separate board and continues on the next one when that is full. */
function packPairBoards(melds: readonly BoardMeld[]): Grid[] {
  const boards = Array.from({ length: PAIR_BOARDS }, () =>
    Array.from({ length: PAIR_ROWS }, () => Array.from({ length: PAIR_COLS }, emptyCell)),
  );
  const used = boards.map(() => 0);
  const homes = new Map<number, number>();
  for (const { id, ownerIndex, pending, tiles } of melds) {
    const home = homes.get(ownerIndex) ?? (homes.size < PAIR_BOARDS ? homes.size : 0);
    homes.set(ownerIndex, home);
    for (let from = 0; from < tiles.length; from += PAIR_COLS) {
      const place = boards.map((_, step) => (home + step) % PAIR_BOARDS).find((board) => used[board] < PAIR_ROWS);
      if (place === undefined) return boards;
      tiles.slice(from, from + PAIR_COLS).forEach((tile, column) => {
        boards[place][used[place]][column] = { tile, meldId: id, pending, ownerIndex, start: column === 0 };
      });
      used[place] += 1;
    }
  }
  return boards;
}

/**
 * Returns the ids of tiles that were already on the table, so only tiles that arrive while the player watches drop in.
 * The set stays the same object until another tile arrives, because a new one re-renders the boards.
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

/** Returns the tiles that have just arrived, with their row in a block of `per` rows. */
const freshTiles = (grid: Grid, seen: ReadonlySet<string>, per: number) =>
  grid.flatMap((cells, row) =>
    cells.flatMap(({ tile }) => (tile && !seen.has(tile.id) ? [{ id: tile.id, row: row % per }] : [])),
  );

interface Sight extends Pick<MeldAreaProps, 'still' | 'onMoved'> {
  fresh: ReturnType<typeof freshTiles>;
  cellH: number;
  /** Height of the visible part of the board. */
  height: number;
}

const SCROLL_MS = 400;
const BORDER = 1;

/** Scrolls to newly laid tiles if the board is too high for its space. Waits while the player is dragging a tile. */
function useFreshInSight({ fresh, cellH, height, still, onMoved }: Sight) {
  const ref = useRef<ScrollView>(null);
  const offset = useRef(0);
  const ids = fresh.map(({ id }) => id).join();
  const shown = useRef(ids);
  // biome-ignore lint/correctness/useExhaustiveDependencies: scroll to each new tile only once, wherever the player scrolls afterwards
  useEffect(() => {
    if (still || shown.current === ids) return;
    shown.current = ids;
    const rows = fresh.map(({ row }) => row);
    const to = scrollFor(rows, offset.current, cellH, height);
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
