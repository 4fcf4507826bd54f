import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { signedIn } from '../core/service/fakePlayer';
import { AgeConsentScreen } from './AgeConsentScreen';
import { useCompliance } from './compliance';

test.each([
  ['digits typed before the cursor has moved on reach the next fields', '..', ['1', '15', '150', '1505'], '15.05.'],
  ['a date put in whole fills all three', '..', ['15.05.1990'], '15.05.1990'],
  ['digits of an Arabic keyboard are digits', '..', ['١', '١٤', '١٤٠', '١٤٠٥'], '14.05.'],
  ['a digit put into the middle pushes none into the next field', '15..', ['125'], '12..'],
  ['one digit too many leaves the other fields alone', '15.05.1990', ['150'], '15.05.1990'],
])('%s', async (_what, begun, typed, date) => {
  signedIn({ id: 'ben' });
  useCompliance.setState({ ageRequired: true });
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<AgeConsentScreen />);
  });
  const fields = () => page.root.findAllByType(TextInput).map(({ props }) => props);
  for (const [at, part] of begun.split('.').entries()) await act(async () => fields()[at].onChangeText(part));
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
