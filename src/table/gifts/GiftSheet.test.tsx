/*
 * Renders the whole gift sheet and works it as a player would, through its accessibility labels
 * and visible texts. `show` keeps one sheet mounted and changes its props, so each test can follow
 * what the sheet remembers between openings and what it resets. One mock records the calls that
 * leave the sheet.
 */
import { Keyboard, Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { groupDigits } from '../../core/turkish';
import { formatChips } from '../../ui/format';
import { GiftSheet } from './GiftSheet';
import { findGift } from './gifts';

jest.mock('../../platform/secretStore');

const person = (seat: number, name: string, bot = false) => ({ seat, id: `u${seat}`, name, avatarUrl: '', bot });
const ALI = person(1, 'Ali');
const AYSE = person(2, 'Ayşe');
const BOT = person(3, 'Zeki', true);

const tea = findGift('tea')!.cost;
const bouquet = findGift('bouquet')!.cost;

type SheetProps = Parameters<typeof GiftSheet>[0];
const onSend = jest.fn();
let sheet: ReactTestRenderer;
let props: SheetProps;
/**
 * Changes add up over a test, because they are merged into the previous props. The first call
 * mounts the sheet, and later ones update it and so keep its state.
 */
const show = (changes: Partial<SheetProps> = {}) => {
  props = { ...props, ...changes };
  act(() => {
    if (sheet) sheet.update(<GiftSheet {...props} />);
    else sheet = create(<GiftSheet {...props} />);
  });
};
/**
 * One text may have several children, for example a name and a suffix, so they are joined before
 * comparing.
 */
const texts = () => sheet.root.findAllByType(Text).map(({ props: { children } }) => [children].flat().join(''));
/**
 * Skips host elements, which can carry the same label. The result is undefined if there is no such
 * button.
 */
const button = (label: string) =>
  sheet.root.findAll(
    ({ type, props: { accessibilityLabel, onPress } }) =>
      typeof type !== 'string' && accessibilityLabel === label && onPress,
  )[0];
const press = (label: string) => act(() => button(label).props.onPress());
const openTab = (label: string) =>
  act(() =>
    sheet.root
      .findAll(({ props: { accessibilityRole, onPress } }) => accessibilityRole === 'tab' && onPress)
      .find((tab) => tab.findByType(Text).props.children === label)!
      .props.onPress(),
  );

beforeEach(() => {
  onSend.mockClear();
  // Makes the next `show` mount a new sheet instead of updating the unmounted one.
  sheet = undefined as never;
  // The balance is one chip short of the bouquet's price, so the bouquet is too expensive unless a
  // test raises it.
  props = {
    visible: true,
    chips: bouquet - 1,
    targets: [ALI, AYSE, BOT],
    initialSeat: null,
    onClose: () => {},
    onSend,
  };
});
afterEach(() => act(() => sheet.unmount()));

test('opens for the tapped seat, hides the keyboard, and remembers the receiver and the tab but not the gift', () => {
  const dismiss = jest.spyOn(Keyboard, 'dismiss');
  show({ initialSeat: 2 });
  expect(dismiss).toHaveBeenCalledTimes(1);
  expect(texts()).toContain('Ayşe için');
  openTab('Klasik');
  press(`Çay, ${groupDigits(tea)} çip`);
  expect(texts()).toContain('Çay → Ayşe');

  show({ visible: false });
  expect(sheet.toJSON()).toBeNull();
  show({ visible: true, initialSeat: null });
  expect(texts()).toEqual(expect.arrayContaining(['Ayşe için', 'Bir hediye seç, sonra Gönder’e dokun', 'Çay']));

  // Ayşe has left, so the selection falls back to the first remaining player.
  show({ targets: [ALI] });
  expect(texts()).toContain('Ali için');
});

test('deselects the gift when a bot takes over the seat of its receiver', () => {
  show({ chips: bouquet });
  press(`Gül Buketi, ${groupDigits(bouquet)} çip`);
  expect(button('Hediyeyi gönder').props.disabled).toBe(false);
  // The seat stays the same, but its occupant's id changes from u1 to u3.
  show({ targets: [{ ...BOT, seat: ALI.seat }, AYSE] });
  expect(texts()).toContain('Zeki için');
  expect(button('Hediyeyi gönder').props.disabled).toBe(true);
});

test('offers to buy chips if the player can’t afford the gift, unless it is for a bot', () => {
  show();
  press(`Gül Buketi, ${groupDigits(bouquet)} çip`);
  expect(texts()).toContain(`Bakiyen yetmiyor · ${formatChips(bouquet)} çip`);
  press('Çip al');
  press('Zeki seç');
  expect(texts()).toContain('Bota ücretsiz, yalnızca masada görünür');
  press('Hediyeyi gönder');
  // 'Çip al' also reports the gift through `onSend`. The selected bouquet survives the change from
  // Ali to Zeki.
  expect(onSend.mock.calls).toEqual([
    ['bouquet', 1],
    ['bouquet', 3],
  ]);
});

test('sends nothing without a gift and a receiver, and reports people but not bots', () => {
  // Uses the same mock for reports, which pass only a seat.
  show({ onReport: onSend });
  expect(button('Hediyeyi gönder').props.disabled).toBe(true);
  press('Şikayet et: Ali');
  expect(onSend).toHaveBeenCalledWith(1);
  press('Zeki seç');
  expect(button('Şikayet et: Zeki')).toBeUndefined();
  show({ targets: [] });
  expect(texts()).toEqual(expect.arrayContaining(['Masada kimse yok', 'Masada hediye gönderilecek kimse yok']));
});
