/*
 * Types into the rendered birth date fields by calling their `onChangeText`, and compares the
 * three values, joined by dots, with the expected date. Each case gives the starting date, the
 * texts that the first field reports in turn, and the result.
 */
import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { AgeConsentScreen } from './AgeConsentScreen';
import { useCompliance } from './compliance';

test.each([
  ['digits typed before the focus moves end up in the next fields', '..', ['1', '15', '150', '1505'], '15.05.'],
  ['a full date pasted into the first field fills all three', '..', ['15.05.1990'], '15.05.1990'],
  ['Arabic digits are accepted', '..', ['١', '١٤', '١٤٠', '١٤٠٥'], '14.05.'],
  ['a digit inserted in the middle pushes none into the next field', '15..', ['125'], '12..'],
  ['an extra digit leaves the other fields unchanged', '15.05.1990', ['150'], '15.05.1990'],
])('%s', async (_what, initialDate, typed, date) => {
  fakeSignIn({ id: 'ben' });
  useCompliance.setState({ ageRequired: true });
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<AgeConsentScreen />);
  });
  const fields = () => page.root.findAllByType(TextInput).map(({ props }) => props);
  for (const [at, part] of initialDate.split('.').entries()) await act(async () => fields()[at].onChangeText(part));
  // Taken once, so each text reaches the handler from the same render, as when typing outruns the
  // screen. `1505` therefore arrives at the day field, which must keep `15` and pass on `05`.
  const [day] = fields();
  await act(async () => {
    for (const text of typed) day.onChangeText(text);
  });
  expect(
    fields()
      .map(({ value }) => value)
      .join('.'),
  ).toBe(date);
  await act(async () => page.unmount());
});
