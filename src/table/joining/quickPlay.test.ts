/*
 * Runs quick play and the tile game modes against a fake service and the real store, then checks
 * which requests were sent, which dialogs appeared and which routes were opened. Each flow loads
 * the open tables, tries to join one and opens a new table only if that gives no seat and no
 * refusal that was explained to the player. The order of the recorded requests therefore shows
 * which branch was taken. The stake, matching and label helpers behind these flows are checked
 * directly, without requests.
 */
import { AppAlert } from '../../core/alert';
import { CONTENT_DEFAULTS } from '../../core/contentDefaults';
import { navigationRef } from '../../core/navigation';
import { fakeSignIn, fakeTable } from '../../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../../core/service/fakeService';
import { CLIENT_GAMES } from '../../core/service/http';
import { useAppStore } from '../../core/store';
import {
  classicModes,
  feeRange,
  modeSeated,
  okeyFormatLabel,
  okeyFormatShort,
  pickStake,
  playClassicMode,
  type TileGameMode,
  tableMatches,
} from './okeyModes';
import { defaultStake, quickPlayGame } from './quickPlay';

jest.mock('../../platform/secretStore');
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
const navigate = jest.spyOn(navigationRef, 'navigate').mockImplementation(() => {});
const openedRoutes = () => navigate.mock.calls.map(([route]) => route);
const { stakes } = CONTENT_DEFAULTS;
const modes = [...classicModes('okey101', stakes), ...classicModes('okey', stakes)];
/**
 * The assertion holds because the default stakes offer all four modes; a key missing from `modes`
 * would give undefined.
 */
const mode = (key: TileGameMode['key']) => modes.find((one) => one.key === key)!;

/**
 * The fake service looks up answers by method and path, so the query must list the games in the
 * same order as the client does.
 */
const LIST = `GET /v1/tables?games=${CLIENT_GAMES.join(',')}`;
const OPEN = 'POST /v1/tables';
/**
 * The ids p0, p1 and so on differ from the signed-in u1, as `pickTable` skips tables where the
 * player already sits.
 */
const people = (count: number) => Array.from({ length: count }, (_, i) => ({ user: { id: `p${i}` } }));
/**
 * The spread comes last, so a test names only the fields that matter to it and can override the
 * defaults.
 */
const listed = (...tables: object[]): FakeAnswer => ({
  json: { tables: tables.map((table) => ({ status: 'waiting', gameType: 'renk', players: people(1), ...table })) },
});

beforeEach(() => {
  // Clears only the recorded calls. The stubbed implementations stay, so no test opens a real
  // dialog or route.
  jest.clearAllMocks();
  fakeSignIn({ id: 'u1', chips: 12_000 });
  useAppStore.setState({ appSettings: { game_state_renk: 'on', game_state_gece: 'soon' } });
});

// A preferred stake needn't be a step: 7000 is rounded down to 5000. A balance of 100 pays for no
// step, so the first one, 500, is returned.
test.each([
  ['renk', 50_000, undefined, 10_000],
  ['renk', 4000, undefined, 3000],
  ['ciz', 50_000, 7000, 5000],
  ['pisti', 100, undefined, 500],
  ['okey', 50_000, undefined, 500],
] as const)(
  'for a new table of %s, a balance of %d and a preferred stake of %s, returns a stake of %d',
  (game, chips, preferred, stake) => expect(defaultStake(game, chips, undefined, preferred)).toBe(stake),
);

// A preferred stake of 0 means none. Unlike `defaultStake`, an unlisted 777 isn't rounded down but
// replaced by the default step, 50_000. The balance then caps the result, so 12_000 chips give
// 10_000 even if 25_000 is preferred.
test.each([
  [2_000_000, 0, 50_000],
  [12_000, 0, 10_000],
  [12_000, 25_000, 10_000],
  [2_000_000, 25_000, 25_000],
  [2_000_000, 777, 50_000],
  [10, 0, 1000],
])(
  'for a new Okey table, a balance of %d and a preferred stake of %d, returns a stake of %d',
  (chips, preferred, stake) => expect(pickStake(chips, stakes.okey.stakes, preferred)).toBe(stake),
);

describe('quick play of a game hosted by the service', () => {
  const quickPlay = () => quickPlayGame('renk');

  test.each([
    ['the fullest table', [{ id: 'a' }, { id: 'b', players: people(3) }, { id: 'c', players: people(2) }], 'b'],
    [
      'the cheaper of two equally full tables',
      [
        { id: 'a', stake: 5000 },
        { id: 'b', stake: 500 },
      ],
      'b',
    ],
    ['the first of two equal tables', [{ id: 'a' }, { id: 'b' }], 'a'],
    [
      'no table of another game, no private one and none above the balance',
      [
        { id: 'a', gameType: 'pisti', players: people(3) },
        { id: 'b', isPrivate: true, players: people(3) },
        { id: 'c', stake: 20_000, players: people(3) },
        { id: 'd' },
      ],
      'd',
    ],
  ])('chooses %s', async (_name, tables, id) => {
    const sent = installFakeService({ [LIST]: listed(...tables), [`POST /v1/tables/${id}/join`]: {} });
    await quickPlay();
    // Comparing the whole list also proves that no table is opened after a successful join.
    expect(sent.map(({ call }) => call)).toEqual([LIST, `POST /v1/tables/${id}/join`]);
    expect(openedRoutes()).toEqual(['Lobby']);
  });

  // A failed list reaches `pick` as null and counts as no tables, so the join answer of the first
  // case is never used. In the second, `table_full` is a refusal that leads on to a new table.
  test.each<[string, FakeAnswer, FakeAnswer]>([
    ['the list fails to load', 'offline', 'offline'],
    ['the last seat has just been taken', listed({ id: 'a' }), { status: 409, json: { error: 'table_full' } }],
  ])('opens a table without a dialog if %s', async (_name, list, join) => {
    const opened = { table: { id: 'neu', gameType: 'renk' } };
    const sent = installFakeService({ [LIST]: list, 'POST /v1/tables/a/join': join, [OPEN]: { json: opened } });
    await quickPlay();
    expect(sent.at(-1)?.body).toMatchObject({ stake: 10_000, gameType: 'renk', options: { players: 4, canak: 1 } });
    expect(openedRoutes()).toEqual(['Lobby']);
    expect(alerts).not.toHaveBeenCalled();
  });

  test('offers the way back to a seat that the service still has for the player, instead of taking a second one', async () => {
    const sent = installFakeService({
      [LIST]: listed({ id: 'a' }),
      'POST /v1/tables/a/join': { status: 409, json: { error: 'already_seated:t7' } },
    });
    await quickPlay();
    // This refusal is dealt with by `explainTableFail`, which ends the attempt before
    // `createTable` is called.
    expect(sent.map(({ call }) => call)).not.toContain(OPEN);
    expect(alerts.mock.calls[0][2]?.map(({ text }) => text)).toEqual(['Vazgeç', 'Masadan kalk', 'Masana dön']);
  });

  // The cases depend on the order of the checks: availability comes before the lobby, so gece
  // shows its dialog although the player has a lobby table, and a running match comes before the
  // lobby too. The user's id is repeated in the last case because this table is built before
  // `beforeEach` signs anyone in.
  test.each([
    ['gece', { lobbyTable: fakeTable({ id: 't1' }) }, 'Çok yakında', 0],
    ['renk', { lobbyTable: fakeTable({ id: 't1' }) }, undefined, 1],
    ['renk', { game: { phase: 'playing', players: [] } as never }, 'Oyundasın', 0],
    ['renk', { lobbyTable: fakeTable({ id: 't1', status: 'playing' }) }, 'Oyundasın', 0],
    ['renk', { user: { ...useAppStore.getState().user, id: 'u1', chips: 3 } }, 'Çip yetmiyor', 0],
  ] as const)('for %s in the state %j, shows the dialog %s', async (game, changes, title, visits) => {
    const sent = installFakeService({ [LIST]: listed() });
    useAppStore.setState(changes);
    await quickPlayGame(game);
    expect(alerts.mock.calls.map(([shown]) => shown)).toEqual(title ? [title] : []);
    expect(openedRoutes()).toHaveLength(visits);
    expect(sent.map(({ call }) => call)).not.toContain(OPEN);
  });
});

describe('the modes of the tile games', () => {
  test('are those that the service offers', () => {
    // Okey modes are filtered by format alone, so `tek` remains although its table mode, TEK, is
    // no longer among those of 101 Okey.
    const fewer = {
      ...stakes,
      okey101: { ...stakes.okey101, modes: ['ESLI' as const] },
      okey: { ...stakes.okey, formats: ['tek' as const], defaultScore: 15 },
    };
    expect([...classicModes('okey101', fewer), ...classicModes('okey', fewer)].map(({ key }) => key)).toEqual([
      'ESLI',
      'tek',
    ]);
    expect(feeRange(mode('TEK'), stakes)).toBe('1K – 1M');
    expect(feeRange(mode('puan'), { ...stakes, okey: { ...stakes.okey, stakes: [] } })).toBe('');
  });

  // The first matching mode is taken. Rounds of 1.9 still count as a single hand, and a game
  // without tiles matches no mode.
  test.each([
    [{}, 'TEK'],
    [{ mode: 'ESLI' }, 'ESLI'],
    [{ gameType: 'okey' }, 'puan'],
    [{ gameType: 'okey', rounds: 1 }, 'tek'],
    [{ gameType: 'okey', rounds: 1.9 }, 'tek'],
    [{ gameType: 'pisti' }, undefined],
  ] as const)('a table with %j has the mode %s', (changes, key) =>
    expect(modes.find((one) => tableMatches(fakeTable({ id: 't1', ...changes }), one))?.key).toBe(key),
  );

  test('count players in a match as well as those who are waiting', () => {
    const two = [useAppStore.getState().user, useAppStore.getState().user];
    const tables = (['waiting', 'playing', 'finished'] as const).map((status) =>
      fakeTable({ id: status, status, players: two }),
    );
    // Two seats each at the waiting and the playing table make 4; the finished one is left out.
    // Seats are counted, not distinct players, so the repeated user counts twice.
    expect(modeSeated(tables, mode('TEK'))).toBe(4);
  });

  // Starting points are kept between 3 and 40, so 50 reads as 40 and 2 as 3, whereas 1 stands for
  // the single-hand format.
  test.each([
    [15, 'Puanlı · 15 puan', 'Puanlı 15'],
    [50, 'Puanlı · 40 puan', 'Puanlı 40'],
    [2, 'Puanlı · 3 puan', 'Puanlı 3'],
    [1, 'Tekli', 'Tekli'],
  ])('%d rounds are described as "%s"', (rounds, long, short) =>
    expect([okeyFormatLabel(rounds), okeyFormatShort(rounds)]).toEqual([long, short]),
  );

  test.each([
    ['TEK', { rounds: 1, mode: 'TEK', stake: 10_000 }],
    ['ESLI', { rounds: 1, mode: 'ESLI' }],
    ['puan', { rounds: 20, mode: 'TEK', gameType: 'okey' }],
    ['tek', { rounds: 1, mode: 'TEK', gameType: 'okey' }],
  ] as const)('the mode %s opens a table of that mode if there is none to join', async (key, body) => {
    // The request leaves out the game type for 101 Okey, so the default here only serves the fake
    // answer and the check below.
    const { gameType } = { gameType: 'okey101', ...body };
    const sent = installFakeService({
      [LIST]: listed({ id: 'a' }),
      [OPEN]: { json: { table: { id: 'neu', gameType } } },
    });
    const toLobby = jest.fn();
    await playClassicMode(mode(key), toLobby, stakes);
    expect(sent.at(-1)?.body).toMatchObject(body);
    // The listed table belongs to another game, so no join is sent and the second request is the
    // one that opens a table.
    expect(Object.keys(sent[1].body as object).includes('gameType')).toBe(gameType === 'okey');
    expect(toLobby).toHaveBeenCalledTimes(1);
  });

  // Table a is fuller, but its 3 rounds differ from the 1 that the mode promises, so it is
  // filtered out before the number of players is compared.
  test('a player who was promised one hand is never seated at a table for three hands, however full it is', async () => {
    const table = { gameType: 'okey101', mode: 'TEK' };
    const sent = installFakeService({
      [LIST]: listed({ ...table, id: 'a', rounds: 3, players: people(3) }, { ...table, id: 'b', rounds: 1 }),
      'POST /v1/tables/b/join': {},
    });
    await playClassicMode(mode('TEK'), () => {}, stakes);
    expect(sent.at(-1)?.call).toBe('POST /v1/tables/b/join');
  });

  test("a player who can't afford any table is told so before one is requested", async () => {
    const sent = installFakeService({ [LIST]: listed() });
    // The user is copied because `setState` merges only the top level; a bare `{ chips: 999 }`
    // would lose the id. The lowest stake is 1000, one chip more than this balance.
    useAppStore.setState(({ user }) => ({ user: { ...user, chips: 999 } }));
    await playClassicMode(mode('TEK'), () => {}, stakes);
    expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Çip yetmiyor']);
    expect(sent.map(({ call }) => call)).not.toContain(OPEN);
  });
});
