/*
 * Renders whole lobby scenes and checks what a player would hear, tap and read, and also tests two
 * functions that need no rendering. A typical test calls `open` with a fake lobby, changes it with
 * `show`, and then inspects the sounds from `takePlayed` or the texts from `labels`. Sounds and
 * voice are mocked, but the lobby session and the report sheet are shared stores, so what a test
 * puts there outlives its page. A test that taps has to wait first, because a scene ignores taps
 * shortly after a change.
 */
import { act, create, type ReactTestInstance, type ReactTestRenderer } from 'react-test-renderer';
import { type FakeLobbyOptions, fakeLobby } from '../../app/gallery/DevLobbyGallery';
import type { GameKey } from '../../core/catalog';
import { closeReport, useReportSheet } from '../../core/service/report';
import { playGameSfx } from '../../core/sounds';
import { useSeatSpeaking } from '../../voice/tableVoice';
import { useLobbySession } from '../lobbySession';
import { okeyMatchFormatText, partnerSeat } from './CardTableScene';
import type { LobbyControls } from './lobbyControls';
import { lookOf } from './lobbyLooks';
import { LOBBY_SCENES } from './lobbyScenes';
import { LobbySceneScaleContext, ScenePlayerName } from './sceneParts';

jest.mock('../../core/sounds', () => ({ playGameSfx: jest.fn(), playUiSfx: jest.fn() }));
// Each render of a taken seat calls `useSeatSpeaking`, so its mock counts the renders.
jest.mock('../../voice/tableVoice', () => ({ useSeatSpeaking: jest.fn(() => 'off') }));
/**
 * Clears the mock after reading it, so each call returns only the sounds played since the previous
 * one.
 */
const takePlayed = () => {
  const names = jest.mocked(playGameSfx).mock.calls.map(([name]) => name);
  jest.mocked(playGameSfx).mockClear();
  return names;
};

/**
 * The scene depends on the look's key. Width and scale are fixed, so that an update changes
 * nothing but the lobby's state.
 */
function sceneOf(c: LobbyControls) {
  const look = lookOf(c.game);
  const Scene = LOBBY_SCENES[look.key];
  return <Scene c={c} look={look} width={336} k={0.9} />;
}

/**
 * Waits until taps count. Just after a change they are ignored, because they may have been meant for what was there
 * before.
 */
const waitUntilTapsCount = () => new Promise((resolve) => setTimeout(resolve, 550));

/**
 * Shared, so that the cleanup also reaches pages that a test creates without `open`.
 */
let page: ReactTestRenderer;
beforeEach(() => jest.clearAllMocks());
// Otherwise the page's animation loops would keep running.
afterEach(() => act(() => page?.unmount()));

function open(state: FakeLobbyOptions) {
  act(() => {
    page = create(sceneOf(fakeLobby(state)));
  });
  // `next` is laid over the state given to `open`, not over the previous `show`. A test therefore
  // has to repeat values such as `people: 3` if they should stay.
  const show = (next: Omit<FakeLobbyOptions, 'game'>) =>
    act(() => page.update(sceneOf(fakeLobby({ ...state, ...next }))));
  return { page, show };
}

/**
 * The test tree contains both components and the native elements they render, often with the same
 * props. Only native elements have a string as their type, so this filter avoids counting a label
 * twice.
 */
const isDrawn = ({ type }: ReactTestInstance) => typeof type === 'string';
const labels = (page: ReactTestRenderer) =>
  page.root
    .findAll((node) => isDrawn(node) && Boolean(node.props.accessibilityLabel))
    .map((node) => node.props.accessibilityLabel);

test.each<GameKey>(['renk', 'gece'])('%s: plays sounds only for players who come or get ready later', (game) => {
  const { show } = open({ game, people: 2, ready: 1 });
  expect(takePlayed()).toEqual([]);
  show({ people: 3, ready: 1 });
  // With `ready: 1`, only the last player is ready. Here, the last player is the one who has just sat down.
  expect(takePlayed()).toEqual(['join', 'ready']);
  // One of the three was ready already, so only the two others make a sound.
  show({ people: 3, ready: 3 });
  expect(takePlayed()).toEqual(['ready', 'ready']);
  // The sounds of this update and the next are read together. The single "join" thus also proves
  // that leaving is silent.
  show({ people: 2, ready: 2 });
  show({ people: 3, ready: 0 });
  expect(takePlayed()).toEqual(['join']);
});

test.each<GameKey>(['renk', 'gece'])('%s: plays no sound for players who were ready all along', (game) => {
  const known = fakeLobby({ game, people: 3, ready: 2 });
  // A missing flag means something other than "not ready". When it turns out to be true, the
  // player hasn't just become ready, so the scene must stay silent.
  const around = known.around.map((seat) => ({ ...seat, ready: undefined }));
  act(() => {
    page = create(sceneOf({ ...known, around }));
  });
  act(() => page.update(sceneOf(known)));
  expect(takePlayed()).toEqual([]);
});

test('plays no sound when the player sits down, and two for each bot, which is ready at once', () => {
  const { show } = open({ game: 'okey', people: 0, ready: 0 });
  show({ people: 1 });
  expect(takePlayed()).toEqual([]);
  show({ people: 4, bots: 3 });
  expect(takePlayed()).toEqual(['join', 'ready', 'join', 'ready', 'join', 'ready']);
});

test.each<[GameKey, string[]]>([
  ['renk', ['Sen, bekliyor', 'Ayşe Nur, hazır', 'Boş koltuk, arkadaşını davet et']],
  ['gece', ['Sen, bekliyor', 'Ayşe Nur, ev sahibi, hazır', 'Boş koltuk, davet et']],
])('%s: an empty seat can be tapped, but not during the countdown', async (game, expected) => {
  const { page, show } = open({ game, people: 2, ready: 1 });
  expect(labels(page)).toEqual(expect.arrayContaining(expected));

  // Searches the page anew on each call, because the countdown takes the press handler away from
  // these seats.
  const seats = () =>
    page.root.findAll(({ props }) => props.accessibilityLabel === expected[2] && typeof props.onPress === 'function');
  const tappedSeats: number[] = [];
  act(() =>
    page.update(sceneOf({ ...fakeLobby({ game, people: 2 }), onEmptySeat: (seat) => void tappedSeats.push(seat) })),
  );
  await waitUntilTapsCount();
  act(() => seats()[0].props.onPress());
  // Seats count from 0. Two people occupy 0 and 1, so the first empty one is 2.
  expect(tappedSeats).toEqual([2]);

  // The number comes from the session store, while `counting` in the controls switches the scene
  // to the countdown. The test has to set both.
  act(() => useLobbySession.setState({ countdown: 3 }));
  show({ people: 2, ready: 2, counting: true });
  expect(seats()).toEqual([]);
  expect(labels(page)).toContain('Oyun 3 saniye içinde başlıyor');
  // There is no `show` after this, so the label has to follow the store without new props from the
  // page.
  act(() => useLobbySession.setState({ countdown: 2 }));
  expect(labels(page)).toContain('Oyun 2 saniye içinde başlıyor');
});

test.each<GameKey>(['renk', 'gece'])(
  '%s: a tap on a seat that somebody has just taken reports nobody',
  async (game) => {
    const { page, show } = open({ game, people: 1 });
    await waitUntilTapsCount();
    show({ people: 2 });
    const report = page.root.findAll(
      ({ props }) => props.accessibilityLabel === 'Şikayet et: Ayşe Nur' && props.onPress,
    );
    act(() => report[0].props.onPress());
    // The tap came right after the seat was taken, so it was ignored. The same button works after
    // the wait. The sheet is closed at the end because the next game's run expects an empty list
    // again.
    expect(useReportSheet.getState().people).toEqual([]);
    await waitUntilTapsCount();
    act(() => report[0].props.onPress());
    expect(useReportSheet.getState().people).toMatchObject([{ name: 'Ayşe Nur' }]);
    closeReport();
  },
);

test.each([
  [1, 'Mahmut Can'],
  // At this scale the text has stopped shrinking with the drawing, so only the first name fits.
  [0.6, 'Mahmut'],
])('at scale %d, the name "Mahmut Can" is shown as "%s"', (scale, shown) => {
  act(() => {
    page = create(
      <LobbySceneScaleContext value={scale}>
        <ScenePlayerName name="Mahmut Can" maxWidth={60} style={{ fontSize: 9 }} />
      </LobbySceneScaleContext>,
    );
  });
  // `includes` compares whole text children, so "Mahmut Can" wouldn't pass for "Mahmut".
  expect(page.root.findAll((node) => isDrawn(node) && node.children.includes(shown))).toHaveLength(1);
});

test('the countdown hides only the tiles in the middle of an Okey table', () => {
  const meld = 'Bir per: kırmızı, mavi ve siyah 7';
  const { page, show } = open({ game: 'okey101', people: 4 });
  expect(labels(page)).toContain(meld);
  show({ people: 4, counting: true });
  expect(labels(page)).not.toContain(meld);
  expect(labels(page)).toContain('Masa: 5 EL · TEKLİ');
});

test.each<[GameKey, Omit<FakeLobbyOptions, 'game'>, string[]]>([
  ['pisti', { people: 1 }, ['Kapalı deste', '1 / 2 oyuncu']],
  ['tavla', { people: 2 }, ['Tavla tahtası', '2 / 2 oyuncu']],
  ['batak', { options: { kozMaca: 1 } }, ['Koz hep maça', '3 / 4 oyuncu, 1 hazır']],
  ['batak', { options: { kozMaca: 0 } }, ['Koz ihaleyle seçilir']],
  ['batak', { options: { pairs: 1 } }, ['Mehmet Ali Karahanoğlu, eşin, hazır']],
  ['batak', { options: { pairs: 1 }, people: 2 }, ['Eşinin koltuğu boş, arkadaşını davet et']],
  ['renk', { options: { canak: 1 } }, ['Çanak: eli ilk bitiren alır']],
  ['renk', { options: { canak: 0 } }, ['Rengi ya da sayıyı eşleştir']],
  ['gece', { people: 0, ready: 0 }, ['0 / 10 oyuncu, 0 kişi hazır']],
  ['ciz', { people: 2 }, ['Çizim tahtası: oyuncular bekleniyor, 2 / 8']],
  ['casus', { people: 4 }, ['4 / 8 oyuncu, 1 hazır', 'Gizli yer mühürlü, oyun başlayınca açılır']],
])('the table of %s with %j has labels for its state', (game, state, expected) => {
  // Each row lists just the labels that matter for its state. Others may be present, in any order.
  expect(labels(open({ game, ...state }).page)).toEqual(expect.arrayContaining(expected));
});

test.each<GameKey>(['batak', 'ciz'])('%s: re-renders only the seat that has changed', (game) => {
  const { show } = open({ game, people: 3, ready: 1 });
  const renders = jest.mocked(useSeatSpeaking).mock;
  // Opening the page has already called the hook. The list is emptied in place, so that
  // `renders.calls` stays the one the mock writes to.
  renders.calls.length = 0;
  // The values are the same but the objects are new, so a seat that compared its props by identity
  // alone could render again here.
  show({ people: 3, ready: 1 });
  expect(renders.calls).toEqual([]);
  show({ people: 3, ready: 2 });
  // The last players are the ready ones. Going from one to two out of three adds the middle
  // player, "u1", whose seat must render exactly once.
  expect(renders.calls).toEqual([['u1']]);
});

/**
 * `rounds` is unknown so that rows can pass text or nothing, as well as numbers.
 */
const match = (game: GameKey, rounds: unknown, mode = 'TEK') =>
  ({ game, lobbyTable: { rounds, mode } }) as Pick<LobbyControls, 'game' | 'lobbyTable'>;

// In "okey", 1 means a single hand and other values are points kept between 3 and 40: 2 becomes 3,
// 55 becomes 40, and a missing value gives 20. In "okey101", the text "7" counts as 7, while 0 and
// unreadable text give 1.
test.each([
  [match('okey', 1), 'TEKLİ · TEK EL'],
  [match('okey', undefined), 'PUANLI · 20 PUAN'],
  [match('okey', 2), 'PUANLI · 3 PUAN'],
  [match('okey', 55), 'PUANLI · 40 PUAN'],
  [match('okey101', '7', 'ESLI'), '7 EL · EŞLİ'],
  [match('okey101', 0), '1 EL · TEKLİ'],
  [match('okey101', 'çok'), '1 EL · TEKLİ'],
  [{ game: 'okey101', lobbyTable: null } as const, '1 EL · TEKLİ'],
  [{ game: 'okey', lobbyTable: null } as const, 'PUANLI · 20 PUAN'],
])('the badge for %j is "%s"', (lobby, badge) => expect(okeyMatchFormatText(lobby)).toBe(badge));

// Partners sit two seats apart at a table of four: seat 3 gives (3 + 2) % 4 = 1. In "batak" the
// `pairs` option decides whether there is one, whatever the mode says; in "okey101" the mode does.
test.each([
  ['batak', 3, { pairs: 1 }, 'TEK', 1],
  ['batak', 0, { pairs: 0 }, 'ESLI', null],
  ['okey101', 1, {}, 'ESLI', 3],
  ['okey101', 1, {}, 'TEK', null],
  ['okey', 1, {}, 'ESLI', null],
] as const)(
  'in %s, the partner of seat %s with the options %j and the mode %s is at seat %s',
  (game, mySeat, options, mode, partner) => {
    expect(partnerSeat({ ...match(game, 1, mode), mySeat, options })).toBe(partner);
  },
);
