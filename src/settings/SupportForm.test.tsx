import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../core/alert';
import { signedIn } from '../core/service/fakePlayer';
import { type FakeAnswer, fakeService } from '../core/service/fakeService';
import { useTicketForm } from './SupportForm';

jest.mock('../platform/secretStore');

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

const about = { title: 'Çipim gelmedi', body: 'Dün aldığım çipler hesabımda yok.' };

test.each<[string, FakeAnswer, object[], string]>([
  ['arrived, though its answer got lost', 'offline', [{ id: '1001', status: 'open', ...about }], 'Talep alındı'],
  ['never arrived', 'offline', [{ id: '1000', status: 'open', ...about, title: 'Başka' }], 'Gönderilemedi'],
  ['was refused', { status: 409, json: { error: 'too_many_open' } }, [{ id: '1001', ...about }], 'Gönderilemedi'],
])('a ticket that %s', async (_fate, answer, tickets, title) => {
  signedIn({ id: 'u1' });
  onSent.mockClear();
  fakeService({ 'POST /v1/support/tickets': answer, 'GET /v1/support/tickets': { json: { tickets } } });
  const alert = jest.spyOn(AppAlert, 'alert').mockClear().mockImplementation();
  let screen!: ReactTestRenderer;
  await act(async () => {
    screen = create(<Form />);
  });
  await act(async () => {
    form.setTitle(about.title);
    form.setBody(about.body);
  });
  await act(async () => form.submit());
  await act(async () => new Promise((done) => setTimeout(done, 20)));
  expect(alert.mock.calls.map(([shown]) => shown)).toEqual([title]);
  expect(onSent).toHaveBeenCalledTimes(title === 'Talep alındı' ? 1 : 0);
  act(() => screen.unmount());
});
