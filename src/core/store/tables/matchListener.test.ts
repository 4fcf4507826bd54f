/*
 * Feeds connection messages into a match listener and checks where the player ends up, which
 * dialogs open and which requests go out. The first group builds its listener around mocked
 * `connect` and `play` functions and runs a table of stories through `playStory`. The second
 * starts a match through the app store and picks up the listener that was handed to the mocked
 * `OnlineConnection`. Both groups share the global app store and one spy on `AppAlert.alert`, so
 * the spy is cleared and the player signed in again before each test.
 */
import { type AlertButton, AppAlert } from '../../alert';
import { fakeSignIn } from '../../service/fakePlayer';
import { installFakeService } from '../../service/fakeService';
import { useGameSession } from '../../service/gameSession';
import { type MatchConnectionListener, OnlineConnection } from '../../service/onlineConnection';
import { useAppStore } from '../../store';
import { isMatchRunning } from '../currentGame';
import { mapTable } from '../records';
import { createMatchListener } from './matchListener';

jest.mock('../../../platform/secretStore');
jest.mock('../../service/onlineConnection');

const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
const titles = () => alerts.mock.calls.map(([title]) => title);
/**
 * Searches the buttons of all dialogs since the last clear and takes the newest match, because a
 * dialog can open twice with the same label. Without a match, nothing is pressed.
 */
const press = (wanted: string) => {
  const buttons = alerts.mock.calls.flatMap(([, , shown]) => shown ?? []) as AlertButton[];
  buttons.findLast(({ text }) => text === wanted)?.onPress?.();
};
/**
 * The listener starts its requests without handing back a promise, so tests can only wait a few
 * milliseconds for the answers to reach the store.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 5));
const state = () => useAppStore.getState();

const record = (status: string, ready: boolean) => {
  const players = [{ ready, user: { id: 'u1' } }, { user: { id: 'u2' } }];
  return { id: 't1', gameType: 'pisti', name: 'Masa', status, stake: 500, maxPlayers: 2, players };
};
/** Fakes a service where the table is waiting for its next match, or where one is running. */
const service = (status: 'waiting' | 'playing', chips = 10_000) =>
  installFakeService({
    'GET /v1/tables/t1': { json: { table: record(status, status === 'playing') } },
    'GET /v1/me': { json: { user: { id: 'u1', chips } } },
  });

beforeEach(() => {
  alerts.mockClear();
  fakeSignIn({ id: 'u1', chips: 10_000 });
});

describe('in any game', () => {
  const view = (matchOver = false) => ({ matchOver });
  /** Passes messages of the service to a match that the phone could also play, and returns where the player ends up. */
  async function playStory(say: (listener: MatchConnectionListener<{ matchOver: boolean }>) => void) {
    // The listener reads this through a function, so a view with `matchOver` takes effect for the
    // messages right after it.
    let hasResults = false;
    const connect = jest.fn();
    const play = jest.fn();
    // The second person keeps this from being a match against bots, for which the listener would
    // start a 12-second timer.
    const roster = [state().user, { ...state().user, id: 'u2' }];
    state().restoreLobby(mapTable(record('waiting', true)));
    // Leaves the restored lobby but keeps its `game`, now marked as playing, so that the story
    // begins inside a match.
    useAppStore.setState(({ game }) => ({ lobbyTable: null, game: game && { ...game, phase: 'playing' } }));
    const match = {
      tableId: 't1',
      connect,
      hasResults: () => hasResults,
      onPhone: { play, roster, isUnderWay: false },
    };
    const listener = createMatchListener(useAppStore, match, {
      onView: ({ matchOver }) => {
        hasResults = matchOver;
      },
      onEnd: () => {},
      onStatus: () => {},
    });
    // Messages arrive back to back, before any request they trigger has been answered.
    say(listener);
    await settle();
    const { lobbyTable, game } = state();
    // The order matters: open results hide the state of `game`. A closed table is what remains,
    // either because `game` is null or because an error has marked it as finished.
    const place = lobbyTable ? 'lobby' : hasResults ? 'results' : isMatchRunning(game) ? 'match' : 'closed table';
    // `play` is a mock and starts nothing. A place of "match" together with `playsAlone` therefore
    // means that the listener left `game` running and asked the phone to take over.
    return { place, connects: connect.mock.calls.length, playsAlone: play.mock.calls.length > 0 };
  }
  type Story = Parameters<typeof playStory>[0];

  // Each row holds a name, the table status that the service reports, the messages, the expected
  // outcome and the dialog titles in order. The outcome is matched partially, so `connects` is
  // checked only where a row lists it.
  test.each<[string, 'waiting' | 'playing', Story, object, string[]]>([
    [
      'returns to the others in the lobby after an error before the first view',
      'waiting',
      (listener) => listener.onStatus('error', 'Maç başlamadı.'),
      { place: 'lobby', playsAlone: false },
      ['Maç başlamadı'],
    ],
    [
      'starts a match on the phone after an error before the first view, if nobody is waiting',
      'playing',
      (listener) => listener.onStatus('error', 'Maç yok.'),
      { place: 'match', playsAlone: true },
      [],
    ],
    [
      'never continues a match on the phone once the service has shown it',
      'playing',
      (listener) => {
        listener.onView(view(), []);
        listener.onStatus('error', 'Maç yok.');
      },
      { place: 'closed table', playsAlone: false },
      [],
    ],
    [
      "doesn't deal a match again that was called off before this phone reached it",
      'playing',
      (listener) => listener.onStatus('error', 'Maç yarıda kaldı.', true),
      { place: 'closed table', playsAlone: false },
      [],
    ],
    [
      'counts a match as running if it goes on after an error',
      'playing',
      (listener) => {
        listener.onView(view(), []);
        // This error marks the match as finished. The next view has `matchOver: false`, which sets
        // the phase back to playing.
        listener.onStatus('error', 'Bir sorun oldu.');
        listener.onView(view(), []);
      },
      { place: 'match' },
      [],
    ],
    [
      'takes a player who missed the end to the lobby',
      'waiting',
      (listener) => {
        listener.onView(view(), []);
        listener.onStatus('waiting', '1/2');
      },
      { place: 'lobby' },
      ['Maçın bitti'],
    ],
    [
      'keeps a match open that is waiting for a disconnected player',
      'playing',
      (listener) => {
        // These are the same messages as in the story before. Only the status of the table
        // differs, and it decides between lobby and match.
        listener.onView(view(), []);
        listener.onStatus('waiting', '1/2');
      },
      { place: 'match' },
      [],
    ],
    [
      'keeps the results open, whatever the service sends after them',
      'waiting',
      (listener) => {
        listener.onView(view(true), []);
        listener.onStatus('waiting', '1/2');
        listener.onStatus('error', 'Maç başlamadı.');
        listener.onRemoved?.('elsewhere');
      },
      { place: 'results', connects: 0 },
      [],
    ],
    [
      'leads to the lobby if a match that was taken back from another window has ended there',
      'waiting',
      (listener) => {
        listener.onRemoved?.('elsewhere');
        // The removal has set `game` to null, which `takeBack` requires. Pressing the button
        // restores `game` and connects once.
        press('Burada oyna');
        listener.onStatus('waiting', '1/2');
      },
      { place: 'lobby', connects: 1, playsAlone: false },
      ['Maçın başka yerde açık', 'Maçın bitti'],
    ],
  ])('%s', async (_what, status, story, expected, expectedTitles) => {
    service(status);
    expect(await playStory(story)).toMatchObject(expected);
    expect(titles()).toEqual(expectedTitles);
  });
});

describe('in a game that only the service plays', () => {
  const connections = jest.mocked(OnlineConnection);
  // Looks up the newest connection on each call, because taking a match back creates another one
  // with its own listener.
  const listener = () => connections.mock.calls.at(-1)![3] as MatchConnectionListener;

  beforeEach(() => {
    state().restoreLobby(mapTable(record('waiting', true)));
    installFakeService({});
    expect(state().startGameFromLobby()).toBe(true);
    listener().onView({ gameType: 'pisti', seq: 1, phase: 'playing', matchOver: false }, []);
  });

  test('tells a player who was removed for being away, and applies the new balance', async () => {
    // The balance differs from the 10,000 chips of the sign-in, so 8500 can only come from the
    // refresh.
    const sent = service('playing', 8500);
    listener().onRemoved?.('away');
    await settle();
    expect(alerts).toHaveBeenCalledWith('Masadan çıkarıldın', useGameSession.getState().info);
    expect(state()).toMatchObject({ game: null, user: { chips: 8500 } });
    state().leaveGame();
    expect(useGameSession.getState().active).toBe(false);
    // Leaving after the seat is lost must not send a request to give it up. Only the balance was
    // loaded.
    expect(sent.map(({ call }) => call)).toEqual(['GET /v1/me']);
  });

  test("doesn't touch a match that continues in another window until the player takes it back", async () => {
    const sent = installFakeService({});
    // Read before the removal, which sets `game` to null. The match must come back under the same
    // `playId`.
    const { playId } = state().game!;
    listener().onRemoved?.('elsewhere');
    expect(useGameSession.getState()).toMatchObject({
      status: 'error',
      info: expect.stringContaining('devam ediyorsun'),
    });
    const count = connections.mock.calls.length;
    press('Burada oyna');
    expect(connections.mock.calls).toHaveLength(count + 1);
    expect(state().game).toMatchObject({ tableId: 't1', playId, phase: 'playing' });

    // This goes to the listener of the second connection. Leaving now must still send nothing, or
    // it would give up the seat that the other window is using.
    listener().onRemoved?.('elsewhere');
    state().leaveGame();
    await settle();
    expect(sent).toEqual([]);
  });
});
