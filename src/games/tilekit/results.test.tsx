/*
 * Tests the building blocks of a results page: its scale, the progress bar, the card with the
 * gains, the countdown to the lobby and the message dialog. Components are rendered without a
 * device and compared by the texts they show. Time is faked, and `wait` advances it inside `act`,
 * so that React has applied the updates before the next check. The perf mode and the rematch flag
 * outlive a test, so tests that set them also reset them.
 */
import { AppState, type AppStateStatus, Text } from 'react-native';
import { act, create, type ReactTestRenderer, type ReactTestRendererJSON } from 'react-test-renderer';
import { setPerfMode } from '../../core/device';
import type { EarnedProgress } from '../../core/progression';
import { setServerRematch } from '../../core/service/onlineConnection';
import type { MatchGains } from '../../core/store/tables/matchResults';
import { AppModal } from '../../ui/AppModal';
import { fakeFocusableScreen } from '../../ui/fakeFocusableScreen';
import { simulateTap } from '../../ui/simulateTap';
import { LobbyCountdown, MatchProgressCard, progressBetween } from './MatchProgress';

import { MessageModal, type ModalNotice } from './MessageModal';
import { fitScale } from './resultFit';

beforeEach(() => {
  jest.useFakeTimers();
});

type Json = ReactTestRendererJSON | string | null | Json[];
/**
 * Returns one string for each outermost `Text`, with nested texts joined into it. That is why a
 * button label and the countdown inside it come out as `Lobiye Dön (6)`.
 */
const textOf = (json: Json): string[] => {
  if (json === null) return [];
  if (typeof json === 'string') return [json];
  if (Array.isArray(json)) return json.flatMap(textOf);
  const inside = (json.children ?? []).flatMap((child) => textOf(child as Json));
  return json.type === 'Text' ? [inside.join('')] : inside;
};

async function show(element: React.ReactElement) {
  // Assigned inside the callback, which TypeScript can't follow, hence the `!`.
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(element);
  });
  return page;
}

test('shrinks a page to fit, but keeps it readable', () => {
  // The pages are one not yet measured, one that fits, one that is slightly too high, and one that
  // would need a scale of 0.33 and stops at the minimum.
  const area = { w: 600, h: 300 };
  const scales = [
    { w: 0, h: 0 },
    { w: 500, h: 200 },
    { w: 600, h: 360 },
    { w: 600, h: 900 },
  ].map((s) => fitScale(area, s));
  expect(scales).toEqual([1, 1, 300 / 360, 0.72]);
});

// Without a next threshold, the bar is full. It is also full if floor and next are equal, where a
// plain division would give −30 / 0.
test.each([
  [50, 0, 100, 0.5],
  [120, 0, 100, 1],
  [50, 0, null, 1],
  [50, 80, 80, 1],
])('%s between %s and %s fills %s of the bar', (value, floor, next, share) =>
  expect(progressBetween(value, floor, next)).toBe(share),
);

/**
 * Both values cross a threshold. The XP pass 100 into level 4, with 200 − 120 = 80 to go. The
 * league points fall below 80 into the lower league, with 80 − 78 = 2 to go back up.
 */
const progress: EarnedProgress = {
  xp: {
    before: 90,
    after: 120,
    gain: 30,
    levelBefore: 3,
    levelAfter: 4,
    floorBefore: 50,
    nextBefore: 100,
    floor: 100,
    next: 200,
  },
  league: {
    before: 90,
    after: 78,
    gain: -12,
    rankBefore: 'GUMUS',
    rankAfter: 'BRONZ',
    floorBefore: 80,
    nextBefore: 200,
    floor: 0,
    next: 80,
  },
};

// `null` means no gains at all, while `data: null` means that they are still on their way. In the
// last case, the payout of 0 makes the card show the lost stake, and the equal levels leave out
// the line about a new level.
test.each<[string, MatchGains | null, string[]]>([
  ['nothing if there are no gains', null, []],
  ['a spinner until the gains arrive', { data: null }, ['Seviye ve lig puanın hesaplanıyor…']],
  [
    'a won table, a new level and a lower league',
    { data: progress, table: { stake: 500, pot: 2000, payout: 2000 } },
    [
      'Bu maçtan kazandıkların',
      'Masa ödülü',
      '+2K',
      '4',
      'SEVİYE',
      '+30 XP',
      'Seviye 4 · sonrakine 80 XP',
      'SEVİYE ATLADIN!',
      'LİG PUANI',
      '−12 LP',
      'Bronz · sonraki lige 2 LP',
    ],
  ],
  [
    'a lost table and the top league',
    {
      data: {
        xp: { ...progress.xp, levelBefore: 4 },
        league: { ...progress.league, rankBefore: 'ALTIN', rankAfter: 'ELMAS', gain: 0, next: null },
      },
      table: { stake: 500, pot: 2000, payout: 0 },
    },
    [
      'Bu maçtan kazandıkların',
      'Masa ücreti',
      '−500',
      '4',
      'SEVİYE',
      '+30 XP',
      'Seviye 4 · sonrakine 80 XP',
      'LİG PUANI',
      '±0 LP',
      'Elmas · zirvedesin',
      'ELMAS!',
    ],
  ],
])('the card shows %s', async (_case, gains, texts) => {
  // Without motion, the final state shows from the start.
  setPerfMode('lite');
  const page = await show(<MatchProgressCard progress={gains} />);
  expect(textOf(page.toJSON() as Json).filter((text) => text.trim())).toEqual(texts);
  // Unmounts before the mode changes back, so that the change can't reach the card.
  await act(async () => page.unmount());
  setPerfMode('auto');
});

test('returns to the lobby automatically if the table reopens there', async () => {
  const back = jest.fn();
  const button = (
    <Text>
      Lobiye Dön
      <LobbyCountdown onDone={back} />
    </Text>
  );
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));

  const closed = await show(button);
  await wait(10_000);
  expect(back).not.toHaveBeenCalled();
  // Otherwise, this countdown could also call `back` once the rematch is on.
  await act(async () => closed.unmount());

  setServerRematch(true);
  const page = await show(button);
  expect(textOf(page.toJSON() as Json)).toEqual(['Lobiye Dön (6)']);
  // Less than a second is left now, and it still shows as 1.
  await wait(5100);
  expect(textOf(page.toJSON() as Json)).toEqual(['Lobiye Dön (1)']);
  // Runs well past the end, to show that `back` is called just once.
  await wait(5000);
  expect(textOf(page.toJSON() as Json)).toEqual(['Lobiye Dön']);
  expect(back).toHaveBeenCalledTimes(1);
  setServerRematch(false);
});

test('each touch of the results starts the countdown to the lobby over', async () => {
  const back = jest.fn();
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
  const touch = () => simulateTap(() => {});
  setServerRematch(true);
  // The tap that opened the results doesn't shorten the countdown.
  touch();
  // If the countdown ran from the earlier tap, it would be over by the first check, 8 seconds
  // after that tap.
  await wait(3000);
  const page = await show(<LobbyCountdown onDone={back} />);
  await wait(5000);
  expect(textOf(page.toJSON() as Json)).toEqual([' (1)']);
  touch();
  // Gives the display a moment to pick up the touch.
  await wait(250);
  expect(textOf(page.toJSON() as Json)).toEqual([' (6)']);
  // Now 5.75 seconds after the touch, but 10.75 after mounting. Without the new start, `back`
  // would have been called long ago.
  await wait(5500);
  expect(back).not.toHaveBeenCalled();
  await wait(500);
  expect(back).toHaveBeenCalledTimes(1);
  setServerRematch(false);
});

test('the countdown to the lobby waits while something covers the results', async () => {
  const { around, setFocused } = fakeFocusableScreen();
  setFocused(false);
  const back = jest.fn();
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
  setServerRematch(true);
  // Has to be in place before the first render, to record the listeners that the components
  // register. `switchTo` then calls them as if the app had changed its state.
  const addEventListener = jest.spyOn(AppState, 'addEventListener');
  const results = (isSheetOpen: boolean) => (
    <>
      {around(<LobbyCountdown onDone={back} />)}
      <AppModal visible={isSheetOpen} onBack={() => {}}>
        {null}
      </AppModal>
    </>
  );
  const page = await show(results(false));
  const switchTo = (state: AppStateStatus) =>
    act(async () => {
      for (const [, listener] of addEventListener.mock.calls) listener(state);
    });

  // The screen isn't focused yet, so this time doesn't count.
  await wait(10_000);
  expect(back).not.toHaveBeenCalled();
  await act(async () => setFocused(true));
  // These 4 seconds and the one after the sheet closes add up to less than 6, so `back` isn't due
  // before the app goes to the background.
  await wait(4000);
  await act(async () => page.update(results(true)));
  await wait(10_000);
  expect(back).not.toHaveBeenCalled();
  await act(async () => page.update(results(false)));
  await wait(1000);
  await switchTo('background');
  await wait(10_000);
  expect(back).not.toHaveBeenCalled();
  // Back in the foreground, the countdown starts from 6 again instead of resuming.
  await switchTo('active');
  expect(textOf(page.toJSON() as Json)).toEqual([' (6)']);
  await wait(6500);
  expect(back).toHaveBeenCalledTimes(1);
  setServerRematch(false);
});

test('a notice closes before its button acts, so that the action can show the next one', async () => {
  const order: string[] = [];
  const notice: ModalNotice = {
    title: 'Masadan kalk',
    message: 'Emin misin?',
    buttons: [{ label: 'Kalk', kind: 'danger', onPress: () => order.push('act') }],
  };
  const page = await show(<MessageModal notice={notice} onClose={() => order.push('close')} />);
  // Nested elements can carry the same props, so it takes the first match.
  const press = () =>
    page.root.findAll((node) => node.props.accessibilityRole === 'button' && node.props.onPress)[0].props.onPress();
  await act(async () => {
    press();
    // Checked before any time passes: the press closes the notice at once, and the action follows
    // from a timer.
    expect(order).toEqual(['close']);
    await jest.advanceTimersByTimeAsync(1);
  });
  expect(order).toEqual(['close', 'act']);
  // A notice without buttons still gets one to close it, labelled `Tamam`.
  await act(async () => page.update(<MessageModal notice={{ title: 'Olmadı', message: '' }} onClose={() => {}} />));
  expect(textOf(page.toJSON() as Json)).toContain('Tamam');
});
