/*
 * Checks that an effect passed to `useWhileStageRuns` follows both the focus of the screen and the
 * `hidden` prop of `StageClock`. A probe component records in module variables whether its effect
 * is active and how often it has rendered.
 */
import { act, create } from 'react-test-renderer';
import { fakeFocusableScreen } from './fakeFocusableScreen';
import { StageClock, useWhileStageRuns } from './stageClock';

let isMoving = false;
let renderCount = 0;

function Piece() {
  renderCount += 1;
  useWhileStageRuns(() => {
    isMoving = true;
    return () => {
      isMoving = false;
    };
  }, []);
  return null;
}

test('pauses the pieces of a stage that is covered or out of sight, without re-rendering them', () => {
  const screen = fakeFocusableScreen();
  // Both stages share this one element, so React can skip the piece when the stage around it
  // renders again.
  const piece = <Piece />;
  const stage = (hidden: boolean) => screen.around(<StageClock hidden={hidden}>{piece}</StageClock>);
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(stage(false));
  });
  expect(isMoving).toBe(true);
  for (const isFocused of [false, true]) {
    act(() => screen.setFocused(isFocused));
    expect(isMoving).toBe(isFocused);
  }
  for (const hidden of [true, false]) {
    act(() => page.update(stage(hidden)));
    expect(isMoving).toBe(!hidden);
  }
  expect(renderCount).toBe(1);
  act(() => page.unmount());
  expect(isMoving).toBe(false);
});
