/*
 * Renders `MeldBoard` with small hand-made melds and checks two things that are easy to break by
 * changing its layout or nesting: where the owner's badge sits on a tile, and when exit animations
 * are skipped. Both tests build their grids with `packSeriesGrid`, as the table does.
 */
import { StyleSheet, Text } from 'react-native';
import { LayoutAnimationConfig } from 'react-native-reanimated';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { Tile } from '../tilekit/rules/tiles';
import { MeldBoard } from './MeldBoard';
import { packSeriesGrid } from './meldGrid';

/** The number in the image of a tile ends above this fraction of the image's height. */
const NUMBER_END = 0.7;

// The small cells leave hardly any margin. A cell height of 15 gives a tile height of 14 and a
// badge at 10, just below the limit of 9.8.
test.each([
  [11.25, 15],
  [11.75, 16],
  [24, 33],
])("with cells of %d by %d, the owner's badge leaves the number on a meld's first tile visible", (cellW, cellH) => {
  const tiles = [9, 10, 11].map((value): Tile => ({ id: `r${value}`, color: 'red', value }));
  const grid = packSeriesGrid([{ id: 'm1', ownerIndex: 2, kind: 'seri', pending: false, tiles }]);
  const props = { grid, cellW, cellH, cols: 13, onPressCell: () => {}, seen: new Set(tiles.map(({ id }) => id)) };
  let board!: ReactTestRenderer;
  act(() => {
    board = create(<MeldBoard {...props} />);
  });
  // The badge shows `ownerIndex + 1`, so owner 2 appears as 3. The tile values 9 to 11 can't be
  // mistaken for it.
  const owner = board.root.findAllByType(Text).find(({ props: { children } }) => children === 3)!;
  const { top } = StyleSheet.flatten(owner.parent!.props.style);
  const [tile] = board.root.findAll(({ props }) => props.tile === tiles[0] && props.height > 0);
  expect(top).toBeGreaterThanOrEqual(NUMBER_END * tile.props.height);
  act(() => board.unmount());
});

test('tiles that are taken back shrink away, but not those of a board that closes', () => {
  // Whatever is in a `LayoutAnimationConfig` disappears without its animation when that is unmounted.
  const skip = jest.spyOn(LayoutAnimationConfig.prototype, 'componentWillUnmount');
  const tiles = [9, 10, 11].map((value): Tile => ({ id: `r${value}`, color: 'red', value }));
  const pending = packSeriesGrid([{ id: 'm1', ownerIndex: 0, kind: 'seri', pending: true, tiles }]);
  const props = { cellW: 24, cellH: 33, cols: 13, onPressCell: () => {}, seen: new Set<string>() };
  let board!: ReactTestRenderer;
  act(() => {
    board = create(<MeldBoard {...props} grid={pending} />);
  });
  // Emptying the grid keeps the board mounted, so the config must not unmount and the tiles may
  // animate out. Only the unmount below should trigger the skip.
  act(() => board.update(<MeldBoard {...props} grid={packSeriesGrid([])} />));
  expect(skip).not.toHaveBeenCalled();
  act(() => board.unmount());
  expect(skip).toHaveBeenCalledTimes(1);
});
