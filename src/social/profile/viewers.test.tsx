/*
 * Checks what the visitors card counts as new and whether the open list keeps its ages fresh. Each
 * test gives the fake service a report of visits dated by how many seconds ago they happened,
 * renders the component and searches its output for the Turkish text a player would read. The
 * first two depend on the seen time in storage, which belongs to one player id, so they switch the
 * signed-in player between renders.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { installFakeService } from '../../core/service/fakeService';
import { noteServiceTime, serviceTime } from '../../core/service/serviceTime';
import { useAppStore } from '../../core/store';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { ProfileViewersScreen } from './ProfileViewersScreen';
import { markViewersSeen, ProfileViewersCard } from './viewers';

jest.mock('../../platform/secretStore');
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

const HOUR = 3_600_000;

test("visitors since the player last opened the list are new, even if the phone's clock was ahead then", async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.UTC(2026, 2, 10, 15));
  noteServiceTime('Tue, 10 Mar 2026 12:00:00 GMT');
  await markViewersSeen();

  // The clock has been corrected since.
  clock.mockReturnValue(Date.UTC(2026, 2, 10, 13));
  noteServiceTime('Tue, 10 Mar 2026 13:00:00 GMT');
  // By the service's clock, the list was seen at 12:00 and it is now 13:00. A visit 600 seconds
  // ago falls at 12:50 and is new, while one two hours ago falls at 11:00 and isn't. Had the
  // phone's 15:00 been stored, neither would count.
  const viewers = [{ ago: 600 }, { ago: (2 * HOUR) / 1000 }];
  installFakeService({ 'GET /v1/me/viewers': { json: { viewers, total: 2, days: 30 } } });
  let card: ReactTestRenderer;
  await act(async () => {
    card = create(<ProfileViewersCard onOpen={() => undefined} />);
  });
  expect(JSON.stringify(card!.toJSON())).toContain('1 yeni');
  act(() => card.unmount());

  // The next player on this phone hasn't seen any of them.
  useAppStore.getState().applyRemoteUser({ id: 'u2' });
  await act(async () => {
    card = create(<ProfileViewersCard onOpen={() => undefined} />);
  });
  // No seen time is stored for u2, so it reads as 0 and both visits are later than that.
  expect(JSON.stringify(card!.toJSON())).toContain('2 yeni');
  act(() => card.unmount());
});

test("visitors seen before an update of the app aren't new after it, but only for the same player", async () => {
  // The key has no player id here, unlike the one `markViewersSeen` writes. The first player to
  // read it, u3, must inherit the value.
  await unencryptedStore.set('viewers_seen_at', String(serviceTime()));
  installFakeService({ 'GET /v1/me/viewers': { json: { viewers: [{ ago: 600 }], total: 1, days: 30 } } });
  const showsNews = async (id: string) => {
    useAppStore.getState().applyRemoteUser({ id });
    let card: ReactTestRenderer;
    await act(async () => {
      card = create(<ProfileViewersCard onOpen={() => undefined} />);
    });
    const text = JSON.stringify(card!.toJSON());
    act(() => card.unmount());
    return text.includes('1 yeni');
  };
  // The calls run one after another. The last one shows that u3 keeps the inherited time after u4
  // has looked for it and found nothing.
  expect([await showsNews('u3'), await showsNews('u4'), await showsNews('u3')]).toEqual([false, true, false]);
});

test('a list that stays open for hours updates how long ago each visit was', async () => {
  jest.useFakeTimers();
  const visited = (ago: number) => ({ json: { isVip: true, viewers: [{ id: 'u2', name: 'Mert', ago, views: 1 }] } });
  installFakeService({ 'GET /v1/me/viewers': [visited(60), visited(5 * 3600)] });
  let screen: ReactTestRenderer;
  await act(async () => {
    screen = create(<ProfileViewersScreen navigation={{ navigate: jest.fn(), goBack: jest.fn() } as never} />);
  });
  const ago = (text: string) => screen.root.findAllByProps({ children: `${text} önce` });
  expect(ago('1 dk')).not.toEqual([]);
  // 70 seconds is longer than the 60 of `PROFILE_VIEWERS_POLL_MS`, so the second answer, with a
  // visit 5 * 3600 seconds ago, has been fetched by then.
  await act(() => jest.advanceTimersByTimeAsync(70_000));
  expect(ago('5 saat')).not.toEqual([]);
  act(() => screen.unmount());
  jest.useRealTimers();
});
