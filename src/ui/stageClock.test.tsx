import { act, create } from 'react-test-renderer';
import { fakeScreen } from './fakeScreen';
import { StageClock, useWhileStageRuns } from './stageClock';

let moves = false;
let drawn = 0;

function Piece() {
  drawn += 1;
  useWhileStageRuns(() => {
    moves = true;
    return () => {
      moves = false;
    };
  }, []);
  return null;
}

test('pauses the pieces of a stage that is covered or out of sight, without re-rendering them', () => {
  const screen = fakeScreen();
  const piece = <Piece />;
  const stage = (hidden: boolean) => screen.around(<StageClock hidden={hidden}>{piece}</StageClock>);
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(stage(false));
  });
  expect(moves).toBe(true);
  for (const isFocused of [false, true]) {
    act(() => screen.setFocused(isFocused));
    expect(moves).toBe(isFocused);
  }
  for (const hidden of [true, false]) {
    act(() => page.update(stage(hidden)));
    expect(moves).toBe(!hidden);
  }
  expect(drawn).toBe(1);
  act(() => page.unmount());
  expect(moves).toBe(false);
});
