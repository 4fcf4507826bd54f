/*
 * Sends a message from a field that runs `useTyped` on a draft, gives it back at once and types
 * on, to check that the returned words aren't cut off as already sent.
 */
import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { giveBack } from '../core/drafts';
import { useDraft } from './useDraft';
import { useTyped } from './useTyped';

function Line() {
  const { text, type, clear } = useTyped(useDraft('u1', 'chat'));
  return <TextInput value={text} onChangeText={type} onSubmitEditing={clear} />;
}

test('a message that comes back at once is still there when its writer types on', async () => {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Line />);
  });
  const field = () => page.root.findByType(TextInput).props;
  await act(async () => field().onChangeText('Merhaba'));
  await act(async () => field().onSubmitEditing());
  // This resets `gone` from 7 to 0 in the next render. Otherwise "Merhaba C" would shrink to " C".
  await act(() => giveBack('u1', 'chat', 'Merhaba'));
  await act(async () => field().onChangeText('Merhaba C'));
  expect(field().value).toBe('Merhaba C');
  await act(async () => page.unmount());
});
