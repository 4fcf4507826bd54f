/*
 * Plays a table's news and the player's task through two read-outs in one component. Fake timers
 * move the clock, and the texts handed to the screen reader are compared in order.
 */
import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useReadOut } from './useReadOut';

function Told({ news, task }: { news: string; task?: string }) {
  useReadOut(news, true);
  useReadOut(task);
  return null;
}

test('news wait until the voice has finished, the newest in the place of others; what there is to do does not', async () => {
  jest.useFakeTimers();
  // Each call has a list of arguments, so `flat` joins them into one list of texts.
  const heard = () => jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.flat();
  const long = 'Tuğçe: +4 Renk, Yeşil, 4 kart çektin';
  let table: ReactTestRenderer;
  await act(async () => {
    table = create(<Told news={long} />);
  });
  const show = async (props: Parameters<typeof Told>[0]) => {
    await act(async () => table.update(<Told {...props} />));
    jest.advanceTimersByTime(1000);
  };
  // Longer than the 300 ms for which a text has to stay before it is read out.
  jest.advanceTimersByTime(400);
  await show({ news: 'Ceren: Yeşil 8' });
  expect(heard()).toEqual([long]);
  await show({ news: 'Nuri: Mavi 8', task: 'SIRA SENDE' });
  expect(heard()).toEqual([long, 'SIRA SENDE']);
  jest.advanceTimersByTime(2000);
  expect(heard()).toEqual([long, 'SIRA SENDE', 'Nuri: Mavi 8']);
});
