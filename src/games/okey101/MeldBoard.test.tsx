import { StyleSheet, Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { Tile } from '../tilekit/rules/tiles';
import { MeldBoard } from './MeldBoard';
import { packSeriesGrid } from './meldGrid';

/** The number in the image of a tile ends above this fraction of the image's height. */
const NUMBER_END = 0.7;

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
  const owner = board.root.findAllByType(Text).find(({ props: { children } }) => children === 3)!;
  const { top } = StyleSheet.flatten(owner.parent!.props.style);
  const [tile] = board.root.findAll(({ props }) => props.tile === tiles[0] && props.height > 0);
  expect(top).toBeGreaterThanOrEqual(NUMBER_END * tile.props.height);
  act(() => board.unmount());
});
