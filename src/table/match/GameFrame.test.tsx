/*
 * Mounts the match frame around a dummy table and checks, from the texts and labels it renders,
 * what a player sees in each state of the session. Each test puts a state into the game session
 * store through `open`, and some then change it with `session` or let fake time pass with `wait`.
 * The cases at the end call `payoutLine` directly and mount nothing.
 */
import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { installFakeService } from '../../core/service/fakeService';
import { type GameSessionState, initialGameSession, useGameSession } from '../../core/service/gameSession';
import { useAppStore } from '../../core/store';
import type { SeatView } from '../../games/engine';
import { GameFrame } from './GameFrame';
import { payoutLine } from './MatchEndCard';

let page: ReactTestRenderer;
const nothing = () => {};
/**
 * Children may be a string, a number or nested arrays of them, so they are flattened and joined
 * into the text as the player reads it.
 */
const texts = () => page.root.findAllByType(Text).map(({ props }) => [props.children].flat(9).join(''));
/**
 * One label can turn up several times, because a component and the elements it passes the prop to
 * all match. Compare with `arrayContaining` or `toContain`, not with exact lists.
 */
const labels = () =>
  page.root.findAll(({ props }) => props.accessibilityLabel).map((node) => node.props.accessibilityLabel);
const session = (changes: Partial<GameSessionState>) => act(async () => useGameSession.setState(changes));
const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
/**
 * Replaces the whole store before mounting, so nothing leaks in from the previous test and the
 * frame's first render already sees the state. `frame` is spread last and can therefore override
 * `game`.
 */
async function open(changes: Partial<GameSessionState>, frame: { pot?: number; game?: 'pisti' | 'gece' } = {}) {
  useGameSession.setState({ ...initialGameSession(), tableId: 'dev-1', stake: 1000, ...changes }, true);
  await act(async () => {
    page = create(
      <GameFrame game="pisti" rules={[]} onMinimize={nothing} onLeave={nothing} onBack={nothing} {...frame}>
        <Text>masa</Text>
      </GameFrame>,
    );
  });
}
/**
 * Serves as the value of both roster entries in the prize test, where the number of entries is
 * what counts.
 */
const { user: me } = useAppStore.getState();
/**
 * Holds just the fields these tests need, hence the cast. The player sits in seat 1, so `afk:
 * [false, true]` marks the player, not an opponent.
 */
const view = (changes: object = {}) =>
  ({
    mySeat: 1,
    connected: [true, true, true],
    afk: [false, false, false],
    matchOver: false,
    ...changes,
  }) as unknown as SeatView;

beforeEach(() => {
  jest.useFakeTimers();
  installFakeService({});
  fakeSignIn({ id: 'u1' });
});
// `page` is still undefined if the `payoutLine` cases run by themselves.
afterEach(() => act(async () => page?.unmount()));

// Each row has a name, the session's changes and the complete list of state texts expected. `masa`
// in that list means that the table itself is still drawn, with or without a message.
test.each<[string, Partial<GameSessionState>, string[]]>([
  ['preparing', { status: 'connecting' }, ['Pişti masası hazırlanıyor…']],
  ['still preparing after a failed attempt to connect', { status: 'reconnecting' }, ['Oyun sunucusuna bağlanılıyor…']],
  ['waiting for a known number of players', { status: 'waiting', info: '2/4' }, ['Oyuncular bekleniyor 2/4']],
  ['waiting for an unknown number of players', { status: 'waiting' }, ['Oyuncular bekleniyor']],
  ['refused by the service', { status: 'error', info: 'Oturum bulunamadı' }, ['Oturum bulunamadı', 'Geri dön']],
  ['unreachable', { status: 'error' }, ['Oyun sunucusuna bağlanılamadı', 'Geri dön']],
  ['playing', { status: 'live', view: view() }, ['masa']],
  [
    'over for this player alone',
    { status: 'error', info: 'Bu masada oturmuyorsun. Kayıt bulunamadı', view: view() },
    ['masa', 'Bu masada oturmuyorsun. Kayıt bulunamadı', 'Geri dön'],
  ],
  ['over for everybody', { status: 'error', view: view(), end: { outcome: 'win' } }, ['masa']],
  ['reconnecting', { status: 'reconnecting', view: view() }, ['masa', 'Bağlantı yeniden kuruluyor…']],
  [
    'reconnecting for a known reason',
    { status: 'reconnecting', info: 'Hesap bulunamadı', view: view() },
    ['masa', 'Hesap bulunamadı'],
  ],
  [
    'played by the clock while the player is away',
    { view: view({ afk: [false, true] }) },
    ['masa', 'Sen yokken sıran otomatik oynandı.'],
  ],
  [
    'disconnected while the player is away',
    { status: 'reconnecting', view: view({ afk: [false, true] }) },
    ['masa', 'Bağlantı yeniden kuruluyor…'],
  ],
])('shows a table that is %s', async (_state, changes, shown) => {
  await open(changes);
  // Picks out the texts that tell the state and ignores the rest of the frame. It is
  // case-sensitive, so the bar's title `Masa` doesn't pass as the table's `masa`. A row with new
  // wording needs a matching pattern here, or its text is filtered out and the row fails.
  const states = /masa$|hazır|bekleniyor|bulunamadı|bağlanıl|Geri|kuruluyor|otomatik/;
  // Sorting makes the order on screen irrelevant, but a text that is missing, extra or drawn twice
  // still fails.
  expect(
    texts()
      .filter((text) => states.test(text))
      .sort(),
  ).toEqual([...shown].sort());
});

test('doesn’t ask an absent player to come back once the match is over', async () => {
  await open({ view: view({ afk: [false, true], matchOver: true }) });
  expect(texts()).not.toContain('Sen yokken sıran otomatik oynandı.');
});

// With a stake of 1000, three seats give 3K and two players in the roster give 2K. A reported
// prize replaces that sum, and the view's `pot` of 2000 wins over the frame's 3000.
test.each([
  ['the stakes of all seats', { view: view() }, {}, 'Ödül 3K'],
  ['the stakes of the players in the lobby until there is a view', { roster: { u1: me, u2: me } }, {}, 'Ödül 2K'],
  ['the prize that the game reports', { view: view() }, { pot: 12_500 }, 'Ödül 12.5K'],
  [
    'the prize that the service reports rather than the game’s',
    { view: view({ pot: 2000 }) },
    { pot: 3000 },
    'Ödül 2K',
  ],
  ['no prize if there is nothing to win', { view: view() }, { pot: 0 }, undefined],
])('the bar shows %s', async (_case, changes, frame, prize) => {
  await open(changes, frame);
  // Proves that the bar was drawn, so a missing prize can't be due to a missing bar.
  expect(texts()).toContain('Masa');
  expect(texts().find((text) => text.includes('Ödül'))).toBe(prize);
});

test('shows the latest refusal for its full time, even right after another one, and not again when a minimized table is reopened', async () => {
  // This refusal is in the store before the frame mounts, as when a minimized table is reopened,
  // so it counts as old.
  await open({ view: view(), rejected: { seq: 0, reason: 'Önce taş çek' } });
  expect(texts()).not.toContain('Önce taş çek');
  await session({ rejected: { seq: 1, reason: 'Sıra sende değil' } });
  await wait(1000);
  await session({ rejected: { seq: 2, reason: 'Bu kart elinde yok' } });
  // Now 3500 ms after the first refusal and 2500 ms after the second. If the first one's timer
  // were still running, it would have hidden the second by now.
  await wait(2500);
  expect(texts()).toContain('Bu kart elinde yok');
  expect(texts()).not.toContain('Sıra sende değil');
  // At 2600 ms, the second refusal has had its full time.
  await wait(100);
  expect(texts()).not.toContain('Bu kart elinde yok');
});

test('shows the chat and gift buttons once there is a table', async () => {
  await open({});
  expect(labels()).toEqual(expect.arrayContaining(['Masayı küçült', 'Kurallar', 'Masadan ayrıl']));
  expect(labels()).not.toContain('Hediye gönder');
  await session({ view: view() });
  expect(labels()).toEqual(expect.arrayContaining(['Hediye gönder', 'Masaya yaz']));
});

// `payout` and `extra` are added up for a win: 1500 + 200 gives +1.7K. Without a `table`, no
// amount is known and the text depends on the outcome alone.
test.each([
  ['win', { payout: 1500, extra: 200 }, '+1.7K çip'],
  ['lose', { payout: 0, extra: -400 }, 'Çanağa 400 çip gitti'],
  ['draw', { payout: 0 }, 'Masa ücretin iade edildi'],
  ['lose', { payout: -500 }, '-500 çip'],
  ['lose', { payout: 0 }, 'Bu maçtan çip kazanmadın'],
  ['win', null, 'Ödülün hesabına geçti'],
  ['lose', null, 'Maç kaydedildi'],
])('for the outcome "%s" and the payout %j, the card says "%s"', (outcome, table, text) =>
  expect(payoutLine(outcome, { ok: true, progress: null, chips: null, table }).text).toBe(text),
);
