import { Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { fakeFocusableScreen } from '../ui/fakeFocusableScreen';
import { DailyQuestionCard } from './DailyQuestionCard';

const TODAY = 'GET /v1/events/today';
const question = { id: 'q', text: 'Çay mı, kahve mi?', options: ['Çay', 'Kahve'] };
const unanswered = { enabled: true, active: true, question, myAnswer: null, totals: [3, 1], participants: 4 };
const numbersAsText = { myAnswer: '0', totals: ['3', '1'] };
const answered = {
  ...unanswered,
  ...numbersAsText,
  same: { count: 2, preview: null },
  isVip: true,
  picks: { used: 0, max: 1 },
};

const navigation = { navigate: jest.fn() };
let card: ReactTestRenderer;
const screen = fakeFocusableScreen();
const show = async (focused: boolean) => {
  await act(async () => {
    screen.setFocused(focused);
    card ??= create(screen.around(<DailyQuestionCard navigation={navigation} />));
  });
  await settle();
};
const settle = (ms = 0) => act(async () => void (await jest.advanceTimersByTimeAsync(ms)));
const texts = () =>
  card.root
    .findAllByType(Text)
    .map(({ props }) => [props.children].flat().join(''))
    .join('|');
const press = (label: string) =>
  act(async () => {
    const [text] = card.root.findAll(({ type, props }) => type === Text && props.children === label);
    let pressed = text.parent;
    while (!pressed?.props.onPress) pressed = pressed!.parent;
    pressed.props.onPress();
  });
/** Waits until the button accepts taps, then taps it. */
const pick = async () => {
  await settle(500);
  await press('🎲 Eşleş');
};

beforeEach(() => {
  jest.useFakeTimers();
  navigation.navigate.mockClear();
  card = undefined as never;
  fakeSignIn({ id: `u${Math.random()}` });
});
afterEach(() => {
  act(() => card.unmount());
  jest.useRealTimers();
});

test("a late response with the unanswered question doesn't undo the answer", async () => {
  const sent = installFakeService({
    [TODAY]: [{ json: { sameAnswer: unanswered } }, { json: { sameAnswer: unanswered }, afterMs: 900 }],
    'POST /v1/events/answer': { json: { sameAnswer: answered }, afterMs: 300 },
  });
  await show(true);
  await press('Çay');
  await press('Kahve');
  await show(false);
  await show(true);
  await settle(300);
  expect(texts()).toContain('✓ Çay|%75');
  await settle(900);
  expect(texts()).toContain('✓ Çay|%75');
  expect(sent.map(({ call, body }) => [call, body]).filter(([, body]) => body)).toEqual([
    ['POST /v1/events/answer', { questionId: 'q', option: 0 }],
  ]);
});

test('shows the new match even if the response to the request for it was lost', async () => {
  const elif = { id: 'e1', name: 'Elif', gender: 'F', avatarUrl: '', online: true, isVip: false };
  const sent = installFakeService({
    [TODAY]: [{ json: { sameAnswer: answered } }, { json: { sameAnswer: { ...answered, matches: [elif] } } }],
    'POST /v1/events/match': 'cut off',
  });
  await show(true);
  // The card ignores a tap right after the button has appeared, because it may have been meant for an answer.
  await press('🎲 Eşleş');
  expect(sent).toHaveLength(1);
  await pick();
  await settle();
  expect(texts()).toContain('Elif');
  expect(texts()).not.toContain('yapılamadı');
});

test("a late response doesn't open the shop if the player has moved on to another screen", async () => {
  installFakeService({
    [TODAY]: { json: { sameAnswer: answered } },
    'POST /v1/events/match': { status: 403, json: { error: 'vip_required' }, afterMs: 5000 },
  });
  for (const [focused, opened] of [
    [false, 0],
    [true, 1],
  ] as const) {
    await show(true);
    await pick();
    await show(focused);
    await settle(5000);
    expect(navigation.navigate).toHaveBeenCalledTimes(opened);
  }
});

test('a card left open overnight shows the new question and nothing of the old one', async () => {
  const next = { ...unanswered, question: { id: 'q2', text: 'Deniz mi, dağ mı?', options: ['Deniz', 'Dağ'] } };
  installFakeService({
    [TODAY]: [{ json: { sameAnswer: answered } }, { json: { sameAnswer: answered } }, { json: { sameAnswer: next } }],
    'POST /v1/events/match': { status: 409, json: { error: 'no_picks_left' } },
  });
  await show(true);
  await pick();
  expect(texts()).toContain('Yarın yeni soruyla tekrar dene.');
  await settle(60_000);
  expect(texts()).toContain('Deniz mi, dağ mı?');
  expect(texts()).not.toContain('Yarın yeni soruyla tekrar dene.');
});
