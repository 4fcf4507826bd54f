/*
 * Tests the dialogs from the call of `AppAlert.alert` to what the mounted host shows and which
 * answer comes back. Each test starts with a fresh host and fake timers, finds buttons, backdrop
 * and titles by their accessibility props, and calls their handlers directly. The tests answer
 * what they open, so that no dialog is left waiting for the next test.
 */
import { Alert, Modal, Text, View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert, cancelOpenAlerts } from '../core/alert';
import { AppAlertHost } from './AppAlertHost';
import { TapShield } from './TapShield';

let host: ReactTestRenderer;
const titles = () => host.root.findAllByProps({ accessibilityRole: 'header' }, { deep: false }).map(textOf);
const textOf = (node: ReactTestRenderer['root']) => node.findAllByType(Text)[0].props.children;
/**
 * Without `deep: false`, the same button would be found again in the components inside it that
 * receive the same props.
 */
const pressables = (matches: (props: Record<string, unknown>) => boolean) =>
  host.root.findAll(({ props }) => props.onPress && matches(props), { deep: false });
const buttons = () => pressables(({ accessibilityRole }) => accessibilityRole === 'button');
const button = (label: string) => buttons().find((node) => textOf(node) === label)!.props;
/**
 * The backdrop has no label or role to go by, but it is hidden from screen readers, and that marks
 * it here.
 */
const backdrop = () => pressables(({ importantForAccessibility }) => importantForAccessibility === 'no')[0].props;
/**
 * React Native calls `onRequestClose` for the back button on Android.
 */
const back = () => host.root.findByType(Modal).props.onRequestClose();
/**
 * The async variant lets promises settle between timers, and `act` applies the state changes they
 * cause.
 */
const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));

beforeEach(async () => {
  jest.useFakeTimers();
  await act(async () => {
    host = create(<AppAlertHost />);
  });
});
afterEach(() => act(async () => host.unmount()));

test('shows dialogs one at a time, replaces outdated ones, and shows a dialog opened by an answer last', async () => {
  await act(async () => {
    AppAlert.alert('bir', '', [{ text: 'Tamam', onPress: () => AppAlert.alert('üç') }]);
    AppAlert.alert('iki', 'eski');
    AppAlert.alert('iki', 'yeni', undefined, { replaces: true });
  });
  const shownTitles = [];
  // Each round notes the title in sight and then answers it. "iki" has to appear once although it
  // was raised twice, and "üç", opened by the answer to "bir", has to wait behind it.
  for (let count = 0; count < 3; count += 1) {
    shownTitles.push(...titles());
    await act(async () => button('Tamam').onPress());
  }
  expect(shownTitles).toEqual(['bir', 'iki', 'üç']);
});

test('ignores further taps while a dialog fades out, and then unblocks the screen', async () => {
  const pay = jest.fn();
  await act(async () =>
    AppAlert.alert('Öde', '', [
      { text: 'Vazgeç', style: 'cancel' },
      { text: 'Öde', onPress: pay },
    ]),
  );
  // Keeps the handler of the first drawing, so that the second call comes before React has drawn
  // anything new, as with a very fast double tap.
  const { onPress } = button('Öde');
  await act(async () => {
    onPress();
    onPress();
  });
  // Halfway through the fade of 160 ms the button and the backdrop are still there to be tapped.
  await wait(80);
  await act(async () => button('Öde').onPress());
  await act(async () => backdrop().onPress());
  expect(pay).toHaveBeenCalledTimes(1);
  expect(host.root.findByType(Modal).props.visible).toBe(true);
  // Now 180 ms have passed, which is past the end of the fade.
  await wait(100);
  expect(host.root.findByType(Modal).props.visible).toBe(false);
});

test('closes a question that is aborted, and shows the next dialog', async () => {
  const controller = new AbortController();
  const onDismiss = jest.fn();
  await act(async () => {
    AppAlert.alert('Ayrıl?', '', [{ text: 'Ayrıl' }], { signal: controller.signal, onDismiss });
    AppAlert.alert('iki');
  });
  await act(async () => controller.abort());
  expect(titles()).toEqual(['iki']);
  // An abort is not an answer, so the caller that aborted must not be told of a dismissal.
  expect(onDismiss).not.toHaveBeenCalled();
  await act(async () => button('Tamam').onPress());
});

test('declines every waiting question, but keeps dialogs that only inform', async () => {
  const answer = jest.fn();
  // Each answer carries its title, so the result shows which button was chosen and in what order.
  const ask = (title: string, style?: 'destructive') =>
    AppAlert.alert(title, '', [
      { text: 'Vazgeç', style: 'cancel', onPress: () => answer(`${title} no`) },
      { text: 'Evet', style, onPress: () => answer(`${title} yes`) },
    ]);
  await act(async () => {
    ask('Çıkılsın mı?', 'destructive');
    AppAlert.alert('Satın alındı');
    ask('Aransın mı?');
  });
  await act(async () => cancelOpenAlerts());
  expect(answer.mock.calls.flat()).toEqual(['Çıkılsın mı? no', 'Aransın mı? no']);
  expect(titles()).toEqual(['Satın alındı']);
  await act(async () => button('Tamam').onPress());
});

const plain = [{ text: 'Bir' }, { text: 'İki' }];
const withCancel = [{ text: 'Hayır', style: 'cancel' as const }, { text: 'Evet' }];

// The last two columns are the answers expected from the backdrop and from the back button. Null
// means that the dialog stays open: with one button, only the back button answers it.
test.each([
  ['one button', undefined, undefined, null, 'Tamam'],
  ['a cancel button', withCancel, undefined, 'Hayır', 'Hayır'],
  ['two plain buttons', plain, undefined, null, null],
  ['two plain buttons and `cancelable`', plain, { cancelable: true }, 'dismissed', 'dismissed'],
])(
  'a dialog with %s responds safely to the backdrop and the back button',
  async (_situation, choices, options, onBackdrop, onBack) => {
    for (const [dismiss, expected] of [
      [() => backdrop().onPress(), onBackdrop],
      [back, onBack],
    ] as const) {
      let answer: string | null = null;
      const answers = (choices ?? [{ text: 'Tamam' }]).map((one) => ({ ...one, onPress: () => (answer = one.text) }));
      await act(async () =>
        AppAlert.alert('Soru', '', answers, { ...options, onDismiss: () => (answer = 'dismissed') }),
      );
      await act(async () => dismiss());
      expect(answer).toBe(expected);
      // A dialog that ignored the attempt has to be answered here, or the next round's dialog
      // would queue behind it.
      if (!answer) await act(async () => buttons()[0].props.onPress());
      await wait(200);
    }
  },
);

// The last column tells whether the shield against taps is gone at the end.
test.each([
  ['has just opened accepts the second of two quick taps', false, undefined, true],
  ['interrupts the player ignores both of two quick taps', false, { isUnexpected: true }, false],
  [
    'interrupts the player ignores both of two quick taps, even if it replaces another dialog',
    true,
    { isUnexpected: true },
    false,
  ],
])('a dialog that %s', async (_situation, isReplacing, options, expected) => {
  const shields = () => host.root.findAllByType(TapShield).flatMap((shield) => shield.findAllByType(View));
  const first = new AbortController();
  if (isReplacing) await act(async () => AppAlert.alert('Önceki soru', '', undefined, { signal: first.signal }));
  await wait(1000);
  // The old dialog goes and the new one comes in a single step, so the new one takes its place
  // directly.
  await act(async () => {
    first.abort();
    AppAlert.alert('Soru', '', undefined, options);
  });
  await wait(250);
  // A shield has to exist 250 ms after the opening in each case, as this takes the last one. The
  // check follows at 550 ms: by then an ordinary dialog has to be free, while an unexpected one
  // still has to be covered after the early tap.
  await act(async () => shields().at(-1)!.props.onResponderGrant());
  await wait(300);
  expect(shields().length === 0).toBe(expected);
  await act(async () => button('Tamam').onPress());
});

test('uses the system dialog if no host is mounted', async () => {
  await act(async () => host.unmount());
  const alert = jest.spyOn(Alert, 'alert').mockImplementation(() => {});
  AppAlert.alert('Başlık', 'Metin', plain, { cancelable: true });
  expect(alert).toHaveBeenCalledWith('Başlık', 'Metin', plain, { cancelable: true });
  // A host that is mounted later must not show the dialog that the system has already taken over.
  await act(async () => {
    host = create(<AppAlertHost />);
  });
  expect(titles()).toEqual([]);
});
