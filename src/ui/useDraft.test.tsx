/*
 * Checks what becomes of unsaved text when its page closes: it is dropped if the screen has focus
 * at that moment and kept if something covers the screen. Each case opens the page twice and
 * compares what the second one shows.
 */
import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeFocusableScreen } from './fakeFocusableScreen';
import { useDraftUntilLeft } from './useDraft';

/** Types on a page, closes it, and returns what the page shows when it is opened again. */
async function reopenAfterTyping(draft: string, isCovered: boolean) {
  const { around, setFocused } = fakeFocusableScreen();
  let page!: ReactTestRenderer;
  // Looked up on every call, because typing changes the props and `open` replaces the page.
  const field = () => page.root.findByType(TextInput).props;
  const open = () =>
    act(async () => {
      page = create(around(<Page />));
    });
  const close = () => act(async () => page.unmount());

  await open();
  await act(async () => field().onChangeText(draft));
  await act(async () => setFocused(!isCovered));
  await close();
  // The page reopens with focus in both cases, so they differ only in the focus at closing.
  setFocused(true);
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
  ['discarded when the player leaves the page', false, 'Eski'],
  ['kept when a match covers the page', true, 'Yeni'],
])("a text that wasn't saved is %s", async (_what, isCovered, expected) => {
  expect(await reopenAfterTyping('Yeni', isCovered)).toBe(expected);
});
