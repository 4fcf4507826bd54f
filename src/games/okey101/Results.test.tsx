/*
 * Checks which outcome the results page announces at the end of a match. `read` renders the page
 * with the given totals and joins its texts with bars, and each case looks for a piece of that
 * string.
 */
import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { testGameOnMyTurn } from './play/testTable';
import { RoundResults } from './Results';

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

/** Returns the page's texts in reading order. */
function read(scores: number[]): string {
  // `winnerId` stays the player's in every case. With the totals 30, 12, 40 and 50 the page must
  // still name bot-1, so the match is decided by the scores.
  const last = testGameOnMyTurn('r1', {
    phase: 'finished',
    round: 3,
    matchOver: true,
    winnerId: 'me',
    finishKind: 'normal',
  });
  const players = last.players.map((player, seat) => ({ ...player, score: scores[seat] }));
  let page!: ReactTestRenderer;
  act(() => {
    page = create(
      <RoundResults
        game={{ ...last, players }}
        chips={0}
        progress={null}
        onNextRound={() => true}
        onLobby={() => {}}
        onLeave={() => {}}
      />,
    );
  });
  // Children can be a single string or a list of pieces, and both become one text here.
  const texts = page.root.findAllByType(Text).map(({ props }) => [props.children].flat().join(''));
  act(() => page.unmount());
  return texts.join('|');
}

test.each([
  ['the player has the lowest total', [12, 30, 40, 50], 'KAZANDIN|Sen'],
  ['somebody else has the lowest total', [30, 12, 40, 50], 'MAÇ BİTTİ|bot-1'],
  ['the player ties for the lowest total', [12, 12, 40, 50], 'BERABERE|Kazanan yok|Toplam cezada eşitlik var.'],
  // A tie refunds every stake, so nobody is shown as the winner.
  ['two others tie for the lowest total', [30, 12, 12, 50], 'BERABERE|Kazanan yok|Toplam cezada eşitlik var.'],
])('shows the right result of a match when %s', (_situation, scores, expected) => {
  expect(read(scores)).toContain(expected);
});
