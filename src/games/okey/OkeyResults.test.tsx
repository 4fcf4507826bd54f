/*
 * Renders the results page with a view made by the real rules and compares the texts that a player
 * would read. `open` mounts the page for seat 0 with chosen changes and scores, and `read` builds
 * on it to return the texts and unmount. The last test uses `open` directly, because it has to
 * press the button and let time pass.
 */
import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { MatchGains } from '../../core/store/tables/matchResults';
import { OkeyResults } from './OkeyResults';
import { createMatchWithHand } from './rules/testTable';
import { type OkeySeatView, okeyViewFor } from './rules/view';

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  // The page is rendered without a navigator, so the focus is fixed to true. The rest of the
  // module stays real.
  useIsFocused: () => true,
}));

/**
 * Seats 0 and 1 are people, 2 and 3 are bots. The view is made for seat 0, so "Ben" is the player.
 */
const SEATS = ['Ben', 'Ada', 'Can', 'Ece'].map((name, seat) => ({ name, avatarUrl: '', isBot: seat > 1 }));

interface Options {
  onNextRound?: () => boolean;
  progress?: MatchGains | null;
}

/**
 * `changes` is spread last, so a case can override the finished phase or the players. The caller
 * has to unmount the page.
 */
function open(changes: Partial<OkeySeatView>, scores: number[], options: Options = {}): ReactTestRenderer {
  const { onNextRound = () => true, progress = null } = options;
  const view = okeyViewFor(createMatchWithHand('r1'), 0);
  const players = view.players.map((player, seat) => ({ ...player, score: scores[seat] }));
  let page!: ReactTestRenderer;
  act(() => {
    page = create(
      <OkeyResults
        view={{ ...view, phase: 'finished', players, ...changes }}
        seats={SEATS}
        chips={0}
        progress={progress}
        nextAt={null}
        onNextRound={onNextRound}
        onLobby={() => {}}
        onLeave={() => {}}
      />,
    );
  });
  return page;
}

/** Returns the page's texts in reading order. */
function read(changes: Partial<OkeySeatView>, scores: number[], options?: Options): string {
  const page = open(changes, scores, options);
  // `children` is a single string or an array of pieces, so both are flattened and joined into one
  // text. The separator between texts lets a test check that they follow each other directly.
  const texts = page.root.findAllByType(Text).map(({ props }) => [props.children].flat().join(''));
  act(() => page.unmount());
  return texts.join('|');
}

const finished = { winnerSeat: 0, finishKind: 'normal' as const };

// The scores have to fit the outcome, counted down from 20. For the pairs finish with an okey, the
// winner has 20 − 1 = 19 because seat 1 showed the indicator, seat 1 has 20 − 8 = 12, and the
// others have 20 − 8 − 1 = 11.
test.each([
  [
    'the player finished a hand',
    finished,
    [20, 18, 18, 18],
    ['KAZANDIN', 'Eli bitirdi · diğerlerinden −2', 'Sonraki El'],
  ],
  [
    'the player finished a hand after showing the indicator',
    { ...finished, shownBy: 0 },
    [20, 17, 17, 17],
    ['Eli bitirdi · diğerlerinden −2 · gösterge\u00a0−1'],
  ],
  [
    'the player finished a hand in which somebody else showed the indicator',
    { ...finished, finishKind: 'pairsOkey' as const, shownBy: 1 },
    [19, 12, 11, 11],
    ['Çifte okeyle bitirdi · diğerlerinden −8 · gösterge\u00a0−1'],
  ],
  [
    'the stock ran out after somebody showed the indicator',
    { shownBy: 1 },
    [19, 20, 19, 19],
    ['İstif bitti · gösterge\u00a0−1'],
  ],
  ['the stock ran out', {}, [20, 20, 20, 20], ['BERABERE', 'İstif bitti, kimse eli bitiremedi.', 'Sonraki El']],
  [
    'somebody else has the most points after the player ended the match',
    { ...finished, matchOver: true },
    [4, 6, 0, 2],
    ['MAÇ BİTTİ', 'Ada maçı en yüksek puanla kazandı.', 'Ana Menü'],
  ],
  [
    'two players share first place',
    { ...finished, matchOver: true },
    [6, 6, 0, 2],
    ['BERABERE', 'En yüksek puanda eşitlik var: masa ücretleri iade edilir.', 'Ana Menü'],
  ],
  [
    'nobody wins a single-hand match',
    { matchOver: true, format: 'tek' as const },
    [20, 20, 20, 20],
    ['BERABERE', 'İade', 'Ana Menü'],
  ],
])('the results explain the outcome when %s', (_situation, changes, scores, expected) => {
  const page = read(changes, scores);
  for (const text of expected) expect(page).toContain(text);
});

test("a win that the service refuses to count isn't celebrated", () => {
  // With 9 points against 0 this would be a clear win, so only `refused` can keep the page from
  // celebrating.
  const page = read({ ...finished, matchOver: true }, [9, 0, 0, 0], { progress: { data: null, refused: true } });
  expect(page).toContain('MAÇ BİTTİ|Sen|Bu maçtan çip kazanmadın.');
  expect(page).not.toMatch(/KAZANDIN|Tebrikler|hesaplanıyor/);
});

test("the next hand is requested once, and again only if the request couldn't be sent", () => {
  jest.useFakeTimers();
  // The first request reports that it couldn't be sent, and later ones succeed.
  const onNextRound = jest.fn().mockReturnValueOnce(false).mockReturnValue(true);
  const page = open({}, [20, 20, 20, 20], { onNextRound });
  const tap = () => {
    // The button is looked up again for each tap, because its props change between renders.
    // Calling `onPress` directly would bypass `disabled`, so that is checked first.
    const [button] = page.root.findAll(({ props }) => props.accessibilityLabel === 'Sonraki El' && props.onPress);
    if (!button.props.disabled) act(() => button.props.onPress());
  };
  // A tap this early was meant for the table, so it is ignored.
  tap();
  expect(onNextRound).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(500));
  // The first tap fails, the second is sent, and the third and fourth must do nothing, which makes
  // two calls.
  for (let tapNumber = 0; tapNumber < 4; tapNumber++) tap();
  act(() => page.unmount());
  expect(onNextRound).toHaveBeenCalledTimes(2);
});
