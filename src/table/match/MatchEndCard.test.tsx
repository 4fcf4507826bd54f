import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { OverWindow } from '../../ui/OverWindow';
import { CALL_IDLE, type CallState, useCallStore } from '../../voice/callStore';
import { MatchEndCard } from './MatchEndCard';

test('the end of a match waits behind a call that fills the screen', () => {
  useGameSession.setState({ ...initialGameSession(), end: { outcome: 'win' } });
  let card: ReactTestRenderer;
  act(() => {
    card = create(<MatchEndCard onLobby={() => {}} onClose={() => {}} />);
  });
  const isShownIn = (call: Partial<CallState>) => {
    act(() => useCallStore.setState({ ...CALL_IDLE, ...call }));
    return card.toJSON() !== null;
  };
  expect(isShownIn({ phase: 'incoming' })).toBe(false);
  expect(isShownIn({ phase: 'active' })).toBe(false);
  expect(isShownIn({ phase: 'active', minimized: true })).toBe(true);
  expect(isShownIn({})).toBe(true);
  act(() => card.unmount());
});

test('the end of a match waits until its player has closed what was open, and the sheet that followed it', async () => {
  jest.useFakeTimers();
  useGameSession.setState(initialGameSession());
  const table = (sheet: string | null) => (
    <>
      <MatchEndCard onLobby={() => {}} onClose={() => {}} />
      {sheet ? (
        <OverWindow key={sheet} onBack={() => {}}>
          {null}
        </OverWindow>
      ) : null}
    </>
  );
  let page!: ReactTestRenderer;
  act(() => {
    page = create(table('gifts'));
  });
  const show = async (sheet: string | null, wait: number) => {
    await act(async () => page.update(table(sheet)));
    await act(async () => jest.advanceTimersByTimeAsync(wait));
    return page.root.findAllByProps({ children: 'Tekrar oyna' }).length > 0;
  };
  act(() => useGameSession.setState({ end: { outcome: 'win' } }));
  expect(await show('gifts', 5000)).toBe(false);
  expect(await show(null, 250)).toBe(false);
  expect(await show('report', 5000)).toBe(false);
  expect(await show(null, 1000)).toBe(true);
  // What opens over it later leaves it where it is.
  expect(await show('question', 1000)).toBe(true);
  act(() => page.unmount());
  jest.useRealTimers();
});
