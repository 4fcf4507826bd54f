/*
 * Runs `useTextInput` on a real draft in a mounted field and plays the phone's part by calling the
 * field's handlers. What the phone reports may still begin with the sent message, and the tests
 * check how much of it stays in the field.
 */
import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { addToDraft } from '../core/drafts';
import { useDraft } from './useDraft';
import { useTextInput } from './useTextInput';

function Line() {
  const { text, type, clear } = useTextInput(useDraft('u1', 'chat'));
  return <TextInput value={text} onChangeText={type} onSubmitEditing={clear} />;
}

let page: ReactTestRenderer;
const field = () => page.root.findByType(TextInput).props;

beforeEach(async () => {
  await act(async () => {
    page = create(<Line />);
  });
});
// The draft outlives the page, so the next test would start with this text if it weren't emptied.
afterEach(async () => {
  await act(async () => field().onChangeText(''));
  await act(async () => page.unmount());
});

test('keeps a message that comes straight back to the field, even if its writer goes on typing', async () => {
  await act(async () => field().onChangeText('Merhaba'));
  await act(async () => field().onSubmitEditing());
  // The returned text differs from the emptied one, so none of it counts as sent. Otherwise the
  // first 7 characters would be cut off below and only " C" would remain.
  await act(() => addToDraft('u1', 'chat', 'Merhaba'));
  await act(async () => field().onChangeText('Merhaba C'));
  expect(field().value).toBe('Merhaba C');
});

// After "ha" is sent, 2 characters are cut: "hag" gives "g" and "hageld" gives "geld". In the
// second case, "hah" doesn't continue "haha", so it counts as new and stays whole.
test.each([
  ['even if the phone takes long to empty the field', ['hag', 'hage', 'hagel', 'hageld'], 'geld'],
  ['even if it begins with the same text', ['hah', 'haha', 'hah'], 'hah'],
])('starts a new message with what is typed after a sent one, %s', async (_how, reports, expected) => {
  await act(async () => field().onChangeText('ha'));
  await act(async () => field().onSubmitEditing());
  for (const words of reports) {
    await act(async () => field().onChangeText(words));
    await act(() => new Promise((later) => setTimeout(later, 120)));
  }
  expect(field().value).toBe(expected);
});
