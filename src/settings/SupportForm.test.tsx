/*
 * Drives the ticket form's hook through a component that renders nothing, so the tests type,
 * submit and read state through `form` without any real fields. A fake service supplies the
 * answers, and a spied alert shows what the player would be told. Submitting doesn't wait for the
 * request, so each test lets some time pass before it checks the outcome.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../core/alert';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { useTicketForm } from './SupportForm';

jest.mock('../platform/secretStore');

let screen: ReactTestRenderer;
const open = () =>
  act(async () => {
    screen = create(<Form />);
  });
const wait = (ms: number) => act(() => new Promise<void>((done) => setTimeout(done, ms)));

let form: ReturnType<typeof useTicketForm>;
const onSent = jest.fn();
const requireAuth = (action?: () => void) => {
  action?.();
  return true;
};

function Form() {
  form = useTicketForm(requireAuth, onSent);
  return null;
}

const ticketText = { title: 'Çipim gelmedi', body: 'Dün aldığım çipler hesabımda yok.' };

// The last row lists a ticket with the very text that was refused. It still has to end in failure,
// because a refusal skips the search for a sent ticket. In the third row, the later `title`
// overrides the spread one, so the body alone matches.
test.each<[string, FakeAnswer, object[], string]>([
  [
    'arrived, although its response was lost',
    'offline',
    [{ id: '1001', status: 'open', ...ticketText }],
    'Talep alındı',
  ],
  ['was accepted without a number and is missing from the list', { status: 204 }, [], 'Talep alındı'],
  ['never arrived', 'offline', [{ id: '1000', status: 'open', ...ticketText, title: 'Başka' }], 'Gönderilemedi'],
  ['was refused', { status: 409, json: { error: 'too_many_open' } }, [{ id: '1001', ...ticketText }], 'Gönderilemedi'],
])('tells the player what became of a ticket that %s', async (_fate, answer, tickets, title) => {
  fakeSignIn({ id: 'u1' });
  onSent.mockClear();
  installFakeService({ 'POST /v1/support/tickets': answer, 'GET /v1/support/tickets': { json: { tickets } } });
  const alert = jest.spyOn(AppAlert, 'alert').mockClear().mockImplementation();
  await open();
  await act(async () => {
    form.setTitle(ticketText.title);
    form.setBody(ticketText.body);
  });
  // Needs its own act: `submit` checks the title and text of the render that created it.
  await act(async () => form.submit());
  await wait(20);
  expect(alert.mock.calls.map(([alertTitle]) => alertTitle)).toEqual([title]);
  expect(onSent).toHaveBeenCalledTimes(title === 'Talep alındı' ? 1 : 0);
  act(() => screen.unmount());
});

test('doesn’t send a ticket twice if the player leaves and returns while it is in flight', async () => {
  fakeSignIn({ id: 'u3' });
  jest.spyOn(AppAlert, 'alert').mockImplementation();
  const sent = installFakeService({ 'POST /v1/support/tickets': { json: { ticket: { id: '1001' } }, afterMs: 50 } });
  await open();
  await act(async () => {
    form.setTitle(ticketText.title);
    form.setBody(ticketText.body);
  });
  await act(async () => form.submit());
  act(() => screen.unmount());
  await open();
  expect(form).toMatchObject({ ...ticketText, sending: true });
  await act(async () => form.submit());
  await wait(80);
  // The unmounted form's request empties the draft. Resetting the sender then makes the new form
  // read it again.
  expect(form).toMatchObject({ title: '', body: '', sending: false });
  expect(sent.filter(({ call }) => call === 'POST /v1/support/tickets')).toHaveLength(1);
  act(() => screen.unmount());
});
