import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { myTurn } from './play/testTable';
import { RoundResults } from './Results';

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

/** All words of the page, as somebody reads them. */
function read(scores: number[]): string {
  const last = myTurn('r1', { phase: 'finished', round: 3, matchOver: true, winnerId: 'me', finishKind: 'normal' });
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
  const words = page.root.findAllByType(Text).map(({ props }) => [props.children].flat().join(''));
  act(() => page.unmount());
  return words.join('|');
}

test.each([
  ['the player has the least', [12, 30, 40, 50], 'KAZANDIN|Sen'],
  ['somebody else has', [30, 12, 40, 50], 'MAÇ BİTTİ|bot-1'],
  ['the player ties for it', [12, 12, 40, 50], 'BERABERE|Kazanan yok|Toplam cezada eşitlik var.'],
  // Everybody's stake goes back then, so nobody is told to have won.
  ['two others tie for it', [30, 12, 12, 50], 'BERABERE|Kazanan yok|Toplam cezada eşitlik var.'],
])('the end of a match when %s', (_situation, scores, told) => {
  expect(read(scores)).toContain(told);
});
