import { NavigationContext } from '@react-navigation/native';
import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useDraftUntilLeft } from './useDraft';

/** Writes on a page, which then goes; the next page says what is left of it. */
async function writeAndGo(begun: string, isCovered: boolean) {
  let isFocused = true;
  const listeners = new Set<() => void>();
  const navigation = {
    isFocused: () => isFocused,
    addListener: (_event: string, changed: () => void) => {
      listeners.add(changed);
      return () => listeners.delete(changed);
    },
  };
  let page!: ReactTestRenderer;
  const field = () => page.root.findByType(TextInput).props;
  const open = () =>
    act(async () => {
      page = create(
        <NavigationContext value={navigation as never}>
          <Page />
        </NavigationContext>,
      );
    });
  const close = () => act(async () => page.unmount());

  await open();
  await act(async () => field().onChangeText(begun));
  await act(async () => {
    isFocused = !isCovered;
    for (const changed of listeners) changed();
  });
  await close();
  isFocused = true;
  await open();
  const { value } = field();
  await close();
  return value;
}

function Page() {
  const [bio, setBio] = useDraftUntilLeft('u1', 'bio', 'Eski');
  return <TextInput value={bio} onChangeText={setBio} />;
}

test.each([
  ['given up by whoever leaves the page', false, 'Eski'],
  ['kept when a match has come over the page', true, 'Yeni'],
])('what was begun is %s', async (_what, isCovered, left) => {
  expect(await writeAndGo('Yeni', isCovered)).toBe(left);
});
