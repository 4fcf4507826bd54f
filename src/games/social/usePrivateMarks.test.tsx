import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { useAppStore } from '../../core/store';
import type { CurrentGame } from '../../core/store/currentGame';
import { usePrivateMarks } from './usePrivateMarks';

let marks!: ReturnType<typeof usePrivateMarks>;
function Table() {
  marks = usePrivateMarks();
  return null;
}

const startMatch = (game: Pick<CurrentGame, 'startedAt' | 'playId'>) =>
  useAppStore.setState({ game: { gameType: 'casus', players: [] as CurrentGame['players'], ...game } as CurrentGame });
/** Opens the table, calls `mark` there and minimizes the table. Returns what was marked at the start. */
async function visit(mark?: () => void) {
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<Table />);
  });
  const found = [marks.isCovered, ...marks.crossed];
  if (mark) await act(async () => mark());
  await act(async () => table.unmount());
  return found;
}

test("a player's own marks last as long as the match", async () => {
  fakeSignIn({ id: 'u1' });
  startMatch({ startedAt: 1, playId: 77 });
  await visit(() => marks.toggleCover());
  expect(await visit(() => marks.toggle('vapur'))).toEqual([true]);
  // After a restart of the app, the same match has another `startedAt`.
  startMatch({ startedAt: 2, playId: 77 });
  expect(await visit()).toEqual([true, 'vapur']);

  fakeSignIn({ id: 'u2' });
  expect(await visit()).toEqual([false]);
  fakeSignIn({ id: 'u1' });
  startMatch({ startedAt: 3, playId: 78 });
  expect(await visit()).toEqual([false]);

  // If the service sends no id for its matches, `startedAt` tells them apart.
  startMatch({ startedAt: 4 });
  await visit(() => marks.toggleCover());
  expect(await visit()).toEqual([true]);
  startMatch({ startedAt: 5 });
  expect(await visit()).toEqual([false]);
});
