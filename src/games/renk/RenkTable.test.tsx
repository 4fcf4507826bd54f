/*
 * Checks what a screen reader gets from the table: the announcements after a change of the
 * session, and the labels that a finger can find. Each test builds a view from a match state with
 * a fixed seed, stores it in the session and lets the mounted table react. `sitDown` leaves the
 * table in `table`, which is unmounted after each test.
 */
import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { findTouchReachableLabels } from '../../ui/exploringFinger';
import { seededRng } from '../random';
import { RenkTable } from './RenkTable';
import { buildDeck, type RenkCardData } from './rules/cards';
import { newRenkMatch, type RenkState } from './rules/match';
import { type RenkView, renkViewFor } from './rules/view';

// The stage is higher than wide, so the table uses its portrait layout.
jest.mock('../../table/match/useStageSize', () => ({ useStageSize: () => ({ w: 390, h: 708, onLayout: () => {} }) }));

const cards = (ids: string) =>
  ids.split(' ').map((id) => buildDeck(true).find((card) => card.id === id) as RenkCardData);
const seat = (id: string) => ({ id, name: id, avatarUrl: null, isBot: false, level: 1, isVip: false });
const setup = { seats: ['Ben', 'Ali', 'Ece'].map(seat), options: {}, tableId: 't', tableName: '', stake: 100 };
const newMatch = newRenkMatch(setup, seededRng(1));

/** Returns the view of a player with this hand. The top card is a red five. */
function viewOf(hand: string, changes: Partial<RenkState>): RenkView {
  const players = newMatch.players.map((player, index) => (index === 0 ? { ...player, hand: cards(hand) } : player));
  const pile = { color: 'R', matchKind: 'num', matchValue: 5, pile: cards('R5a') } as const;
  // Later spreads win, so a test can override the red five or another field through `changes`.
  return renkViewFor({ ...newMatch, players, ...pile, ...changes }, 0);
}

const Table = () => <RenkTable view={useGameSession((session) => session.view) as RenkView} roster={{}} />;

let table: ReactTestRenderer;
async function sitDown(view: RenkView) {
  jest.useFakeTimers();
  useGameSession.setState({ ...initialGameSession(), view });
  await act(async () => {
    table = create(<Table />);
  });
  // Let the opening announcements pass, then clear the mock, so that a test sees only what its own
  // changes cause.
  await act(async () => jest.advanceTimersByTime(400));
  jest.mocked(AccessibilityInfo.announceForAccessibility).mockClear();
}
afterEach(() => act(async () => table.unmount()));

test('reads out whose turn it is before the events, and names drawn cards', async () => {
  await sitDown(viewOf('R1a B1a', { turn: 2 }));
  // The draw of two matches the two cards added to the hand below, `Y3a` and `Wa`. The expected
  // text names them and leaves the reversal out.
  const list = [
    { kind: 'draw', seat: 0, count: 2, reason: 'penalty' },
    { kind: 'reverse', dir: -1 },
  ];
  await act(async () =>
    useGameSession.setState({
      view: viewOf('R1a B1a Y3a Wa', { turn: 0, seq: 1 }),
      events: { seq: 1, list, light: false },
    }),
  );
  await act(async () => jest.advanceTimersByTime(400));
  const announced = jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.flat();
  expect(announced).toEqual(['SIRA SENDE. 2 kart çektin: Sarı 3, Renk Seç']);
});

test("a screen reader's touch exploration finds the colour, the penalty and the pot", async () => {
  // It is seat 1's turn, so the player's red one is read out as not playable, although its colour
  // matches.
  await sitDown(viewOf('R1a B1a', { turn: 1, pending: 2 }));
  expect(findTouchReachableLabels(table.root)).toEqual(
    expect.arrayContaining([
      'Geçerli renk: Kırmızı',
      '2 ceza kartı birikti',
      expect.stringMatching(/^Çanak: /),
      'Kırmızı 1, şu an atılamaz',
    ]),
  );
});
