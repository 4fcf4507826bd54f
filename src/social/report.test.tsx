/*
 * Drives the report sheet as a player would and checks both the requests it sends and what it
 * shows afterwards. `ReportSheetHost` is mounted once per test, and reports reach it through
 * `openReport`, `openTableReport` and `closeReport`, not through props. The helpers find buttons
 * by their Turkish labels and run each action inside `act`, so the sheet has rendered again before
 * the next check. Timers are fake, so waiting periods pass only when a test advances them.
 */
import { DeviceEventEmitter, Dimensions, Text, TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { closeReport, openReport, openTableReport } from '../core/service/report';
import { useAppStore } from '../core/store';
import { ReportSheetHost } from './ReportSheet';

/**
 * The slash in the id shows that ids are encoded in the path: `u/2` has to arrive as `u%2F2`, as
 * in `CALL`.
 */
const ALI = { id: 'u/2', name: 'Ali', avatarUrl: null };
const CALL = 'POST /v1/users/u%2F2/report';

let sheet: ReactTestRenderer;
/**
 * Children can be a single string or several pieces, as with a name inserted into a sentence.
 * Flattening and joining them lets a test compare the whole sentence.
 */
const texts = () => sheet.root.findAllByType(Text).map(({ props }) => [props.children].flat().join(''));
/**
 * Presses the first component that has an `onPress` and either carries the label or contains a
 * text equal to it. A label that isn't on screen makes the helper throw, so a press can't silently
 * miss.
 */
const press = (label: string) =>
  act(async () => {
    // With `deep: false`, the search doesn't go inside a match. It yields the outer button, whose
    // `disabled` prop is the one to respect.
    const [found] = sheet.root.findAll(
      (node) =>
        node.props.onPress &&
        (node.props.accessibilityLabel === label ||
          node.findAllByType(Text).some((text) => text.props.children === label)),
      { deep: false },
    );
    // Calling the handler directly would get past `disabled`, which a real tap can't do.
    if (!found.props.disabled) await found.props.onPress();
  });
const open = (...report: Parameters<typeof openReport>) => act(async () => openReport(...report));
const write = (note: string) => act(async () => sheet.root.findByType(TextInput).props.onChangeText(note));

beforeEach(async () => {
  jest.useFakeTimers();
  fakeSignIn({ id: 'u1' });
  await act(async () => {
    sheet = create(<ReportSheetHost />);
  });
});
afterEach(async () => {
  // The open report is kept outside the component, so unmounting alone could leave it open for the
  // next test.
  await act(async () => closeReport());
  await act(async () => sheet.unmount());
});

test('reporting a photo sends its address, and the player counts as reported', async () => {
  const sent = installFakeService({ [CALL]: { json: { ok: true } } });
  await open(ALI, 'gallery', { refId: 'https://x/foto.jpg', suggested: 'photo' });
  await write('  çıplak  ');
  await press('Gönder');
  // The note arrives without the spaces around it, and `refId` is sent as `ref`.
  expect(sent.map(({ body }) => body)).toEqual([
    { category: 'photo', context: 'gallery', note: 'çıplak', ref: 'https://x/foto.jpg' },
  ]);
  // Reporting doesn't block. The sheet only offers that as a next step.
  expect(useAppStore.getState()).toMatchObject({ reportedUserIds: ['u/2'], blockedUserIds: [] });
  expect(texts()).toContain('Bu kişiyi engellemek ister misin?');
});

test('at a table with several players, the player first chooses whom to report', async () => {
  const sent = installFakeService({ [CALL]: { json: { ok: true } } });
  await act(async () => openTableReport([{ id: 'u3', name: 'Can' }, ALI], 't1'));
  await press('Ali');
  // Can's name disappears once Ali is chosen, which shows that the sheet has moved on from the
  // list of players.
  expect(texts()).not.toContain('Can');
  await press('Hile');
  await press('Gönder');
  expect(sent.map(({ body }) => body)).toEqual([{ category: 'cheating', context: 'table', ref: 't1' }]);
});

test('sends nothing without a reason, and leaves out a blank note', async () => {
  const sent = installFakeService({ [CALL]: { json: {} } });
  await open(ALI, 'profile');
  await write('   ');
  await press('Gönder');
  // No category was suggested or chosen yet, so the first press must not reach the service.
  expect(sent).toEqual([]);
  await press('Hile');
  await press('Gönder');
  expect(sent.map(({ body }) => body)).toEqual([{ category: 'cheating', context: 'profile' }]);
});

test.each<[string, FakeAnswer, string]>([
  ['there is no connection', 'offline', 'İnternet bağlantısı yok. Tekrar dene.'],
  ["the service doesn't respond", 'silent', 'İnternet bağlantısı yok. Tekrar dene.'],
  [
    'there were too many reports',
    { status: 429, json: { error: 'too_many_reports' } },
    'Kısa sürede çok fazla şikayet gönderdin. Biraz sonra tekrar dene.',
  ],
  ['the player is gone', { status: 404, json: { error: 'not_found' } }, 'Bu kullanıcı bulunamadı.'],
  ['the service fails', { status: 500 }, 'Şikayet gönderilemedi. Tekrar dene.'],
])('if %s, the form shows an error, keeps its text and can be sent again', async (_reason, answer, text) => {
  // The first request gets the failure and the second succeeds, so one test covers both the error
  // and the retry.
  const sent = installFakeService({ [CALL]: [answer, { json: {} }] });
  await open(ALI, 'table', { refId: 't1', suggested: 'cheating' });
  await write('taş sakladı');
  // Deliberately not awaited. The 20 seconds have to pass while the press below waits for its
  // answer, or the silent service would keep it waiting forever.
  jest.advanceTimersByTimeAsync(20_000);
  await press('Gönder');
  expect(texts()).toContain(text);
  expect(useAppStore.getState().reportedUserIds).toEqual([]);
  await press('Gönder');
  // Equal bodies prove that the category, the note and the reference all survived the failure.
  expect(sent[1].body).toEqual(sent[0].body);
  expect(texts()).not.toContain(text);
});

test('a player who has sent too many reports can still block', async () => {
  const refusal = { status: 429, json: { error: 'too_many_reports' } };
  installFakeService({ [CALL]: refusal, 'POST /v1/users/u%2F2/block': { json: {} } });
  await open(ALI, 'table', { suggested: 'harassment' });
  await press('Gönder');
  await press('Engelle');
  // The press came right after the block button had appeared, so it is ignored. The same press
  // works 500 ms later.
  expect(useAppStore.getState().blockedUserIds).toEqual([]);
  expect(texts()).toContain('Bu kişiyi engellemek ister misin?');
  // The report was refused, so the sheet must not claim that it was received.
  expect(texts()).not.toContain('Şikayetin alındı, incelenecek');
  await act(async () => jest.advanceTimersByTimeAsync(500));
  await press('Engelle');
  expect(useAppStore.getState().blockedUserIds).toEqual(['u/2']);
});

test('a repeated tap on “Gönder” blocks nobody, and the sheet that closes after a block leaves the next report open', async () => {
  installFakeService({ [CALL]: { json: {} }, 'POST /v1/users/u%2F2/block': { json: {} } });
  await open(ALI, 'chat', { suggested: 'fake' });
  await press('Gönder');
  // This tap was meant for “Gönder”, where “Engelle” has just appeared. It must not block the player.
  await press('Engelle');
  expect(useAppStore.getState().blockedUserIds).toEqual([]);
  await act(async () => jest.advanceTimersByTimeAsync(500));
  await press('Engelle');
  expect(texts()).toContain('Ali engellendi.');
  expect(useAppStore.getState().blockedUserIds).toEqual(['u/2']);
  await press('Tamam');
  await open({ id: 'u3', name: 'Veli' }, 'chat');
  // Gives a delayed close left over from the first report time to run. It must not take the new
  // report with it.
  await act(async () => jest.advanceTimersByTimeAsync(900));
  expect(texts()).toEqual(expect.arrayContaining(['Veli', 'Neden şikayet ediyorsun?']));
});

test("a player without an id can't be reported", async () => {
  await open({ id: '', name: 'Bot' }, 'table');
  await open(null, 'table');
  // Neither an empty id nor a missing player opens anything, so the host renders nothing at all.
  expect(sheet.toJSON()).toBeNull();
});

test('a note is restored after a match has closed the sheet, but not after the player has cancelled the report', async () => {
  // `closeReport` stands for anything that closes the sheet without the player's decision. It
  // keeps the note, whereas “Vazgeç” discards it.
  const reopenReport = async (refId: string) => {
    await act(async () => closeReport());
    await open(ALI, 'message', { refId });
    return sheet.root.findByType(TextInput).props.value;
  };
  await reopenReport('m1');
  await write('küfür etti');
  // Notes belong to one reference: m2 starts empty, and m1 still has its own text afterwards.
  expect(await reopenReport('m2')).toBe('');
  expect(await reopenReport('m1')).toBe('küfür etti');
  await press('Vazgeç');
  expect(await reopenReport('m1')).toBe('');
});

test('in landscape, the keyboard leaves space only for the note, and the rest returns when it closes', async () => {
  // `Dimensions` is shared by all tests in this file, so the original size is put back at the end.
  const portrait = Dimensions.get('window');
  const turn = (window: typeof portrait) => act(async () => Dimensions.set({ window, screen: window }));
  await turn({ ...portrait, width: 640, height: 360 });
  await open(ALI, 'table');
  // The keyboard covers the lower 180 of 360, which leaves too little height for the whole form.
  await act(async () => DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { screenY: 180, height: 180 } }));
  expect(texts()).not.toContain('Gönder');
  await write('küfür etti');
  await act(async () => DeviceEventEmitter.emit('keyboardDidHide'));
  expect(texts()).toContain('Gönder');
  // Hiding the rest of the form must not recreate the input in a way that loses its text.
  expect(sheet.root.findByType(TextInput).props.value).toBe('küfür etti');
  await turn(portrait);
});
