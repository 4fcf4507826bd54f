import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeService } from '../../core/service/fakeService';
import { noteServiceTime } from '../../core/service/serviceTime';
import { markViewersSeen, ProfileViewersCard } from './viewers';

jest.mock('../../platform/secretStore');
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

const HOUR = 3_600_000;

test('whoever came after the last look counts as new, also when the phone’s clock was ahead then', async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.UTC(2026, 2, 10, 15));
  noteServiceTime('Tue, 10 Mar 2026 12:00:00 GMT');
  await markViewersSeen();

  // Set right since.
  clock.mockReturnValue(Date.UTC(2026, 2, 10, 13));
  noteServiceTime('Tue, 10 Mar 2026 13:00:00 GMT');
  const viewers = [{ ago: 600 }, { ago: (2 * HOUR) / 1000 }];
  fakeService({ 'GET /v1/me/viewers': { json: { viewers, total: 2, days: 30 } } });
  let card: ReactTestRenderer;
  await act(async () => {
    card = create(<ProfileViewersCard onOpen={() => undefined} />);
  });
  expect(JSON.stringify(card!.toJSON())).toContain('1 yeni');
  act(() => card.unmount());
});
