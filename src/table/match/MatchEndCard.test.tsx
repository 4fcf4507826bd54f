import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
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
