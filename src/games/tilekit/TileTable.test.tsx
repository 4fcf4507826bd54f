/*
 * Renders the placeholder with one connection status at a time, presses its button and checks
 * which of the three exits ran.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { PrimaryButton } from '../../ui/Buttons';
import { TablePlaceholder } from './TileTable';
import type { TileTableState } from './useTileTable';

test.each([
  ['has not begun', 'waiting', 'close'],
  ['may already be running', 'connecting', 'minimize'],
  ['may already be running while the connection is lost', 'reconnecting', 'minimize'],
  ['no longer exists and whose players may be back in the lobby', 'error', 'backToTable'],
])('"Geri" leaves without losing the stake at a table whose match %s', async (_what, status, expected) => {
  const exitsUsed: string[] = [];
  const exits = ['close', 'minimize', 'backToTable'].map((name) => [name, () => exitsUsed.push(name)]);
  const exit = Object.fromEntries(exits) as TileTableState['exit'];
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<TablePlaceholder status={status} preparing="…" exit={exit} />);
  });
  page.root.findByType(PrimaryButton).props.onPress();
  // Each fake exit records its own name, so comparing with a list of one also fails if no exit
  // runs or if a second one runs too.
  expect(exitsUsed).toEqual([expected]);
});
