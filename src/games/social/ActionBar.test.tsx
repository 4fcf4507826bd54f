/*
 * Checks that `ActionBar` drops a tap that comes shortly after its button has changed and accepts
 * a later one. Fake timers set the time between change and tap, and `pressed` records the label of
 * each handler that ran.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { simulateTap } from '../../ui/simulateTap';
import { ActionBar } from './ActionBar';
import { LIGHT_TONE } from './tones';

test('ignores the second tap of a double tap if the response has changed the button in between', async () => {
  jest.useFakeTimers();
  const pressed: string[] = [];
  const bar = (label: string) => (
    <ActionBar tone={LIGHT_TONE} title="" button={{ label, onPress: () => pressed.push(label) }} />
  );
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(bar('Cevapladım'));
  });
  const tapAfter = async (ms: number) => {
    await act(async () => jest.advanceTimersByTimeAsync(ms));
    // Use the innermost component. Only its `onPress` ignores all taps that the app has to ignore.
    const button = page.root.findAll(({ props }) => props.accessibilityRole === 'button' && props.onPress).at(-1)!;
    await act(async () => simulateTap(button.props.onPress));
  };
  await tapAfter(500);
  await act(async () => page.update(bar('Casusu oyla')));
  // This tap comes 300 ms after the change and must not count. The next one follows 500 ms later,
  // about 800 ms after the change.
  await tapAfter(300);
  expect(pressed).toEqual(['Cevapladım']);
  await tapAfter(500);
  expect(pressed).toEqual(['Cevapladım', 'Casusu oyla']);
  await act(async () => page.unmount());
});
