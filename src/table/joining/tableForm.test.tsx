/*
 * Runs `useTableForm` in a real stack navigator against a fake service, and checks what the form
 * sends and which screens remain open. A component without output publishes the form's state in
 * `form`, through which the tests type and submit. Tests that edit a table put it in the store
 * with `restoreLobby` before they open the form.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackScreenProps } from '@react-navigation/native-stack';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { navigationRef } from '../../core/navigation';
import type { RootStackParamList } from '../../core/routes';
import { fakeSignIn, fakeTable } from '../../core/service/fakePlayer';
import { installFakeService } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import { applyTableSettings } from './tableSettings';
import { type TableFormState, useTableForm } from './useTableForm';

let form: TableFormState;
/**
 * Assigns `form` again on each render. Read it anew after every `act`, as an object kept from
 * before holds the values of an older render.
 */
function Form({ navigation, route }: NativeStackScreenProps<RootStackParamList, 'CreateTable'>) {
  form = useTableForm(navigation, undefined, Boolean(route.params?.edit));
  return null;
}
const Nothing = () => null;
const Stack = createNativeStackNavigator<RootStackParamList>();
const routes = () => navigationRef.getRootState()!.routes.map(({ name }) => name);

let page: ReactTestRenderer;
// `navigationRef` is shared by all tests, so the old navigator has to go before the next test
// mounts its own.
afterEach(() => act(async () => page.unmount()));

/**
 * Starts on Main, the first screen of the stack. When editing, it passes through Lobby, so that
 * going back from the form leads there. The container must be mounted before `navigationRef` can
 * navigate, hence the separate `act` calls.
 */
async function openForm(edit: boolean) {
  await act(async () => {
    page = create(
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen name="Main" component={Nothing} />
          <Stack.Screen name="Lobby" component={Nothing} />
          <Stack.Screen name="CreateTable" component={Form} />
        </Stack.Navigator>
      </NavigationContainer>,
    );
  });
  if (edit) await act(async () => navigationRef.navigate('Lobby'));
  await act(async () => navigationRef.navigate('CreateTable', { edit }));
}

// The two flags are `edit` and `goesBack`. In the last row, a late response must not push Lobby
// onto the tabs, yet the store still holds the new table.
test.each([
  ['a saved table leads back to its lobby', true, false, ['Main', 'Lobby']],
  ['the lobby stays open if the response arrives after the player has gone back', true, true, ['Main', 'Lobby']],
  ['a new table opens its lobby', false, false, ['Main', 'Lobby']],
  ['the tabs stay open if the new table arrives after the player has gone back', false, true, ['Main']],
])('%s', async (_situation, edit, goesBack, expected) => {
  // Both requests wait for this promise, so the test decides when the response arrives. The `!` is
  // needed because TypeScript can't tell that the promise's callback runs at once and sets
  // `answer`.
  let answer!: () => void;
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  fakeSignIn({ id: 'ben', name: 'Ben' });
  const table = fakeTable({ id: 't1', stake: 1000, ownerId: 'ben', players: [useAppStore.getState().user] });
  installFakeService({
    'POST /v1/tables': { json: { table }, after },
    'POST /v1/tables/t1/settings': { json: { table }, after },
  });
  if (edit) useAppStore.getState().restoreLobby(table);

  await openForm(edit);
  // `void` keeps `act` from waiting for the submission, which can't finish before `answer` is
  // called below.
  await act(async () => void form.submit());
  if (goesBack) await act(async () => navigationRef.goBack());
  await act(async () => {
    answer();
    // Leaves time, still within `act`, for the response to be processed and a screen to open.
    await new Promise((resolve) => setTimeout(resolve, 20));
  });

  expect([routes(), useAppStore.getState().lobbyTable?.id]).toEqual([expected, 't1']);
});

test('an edited table stays private even if the app learns that it is private after the form has opened', async () => {
  fakeSignIn({ id: 'ben' });
  const table = fakeTable({ id: 't1', stake: 1000, ownerId: 'ben' });
  const sent = installFakeService({ 'POST /v1/tables/t1/settings': { json: { table } } });
  useAppStore.getState().restoreLobby(table);
  await openForm(true);
  // The form opened with a public table, and only now does the store learn that it is private.
  // Saving the old value would open the table to everyone.
  await act(async () => applyTableSettings({ ...table, isPrivate: true, hasPassword: true }));
  await act(async () => form.submit());
  expect(sent[0].body).toMatchObject({ isPrivate: true });
  // The owner has typed no password, so the request must carry none.
  expect(sent[0].body).not.toHaveProperty('password');
});

test('a private table that closes while its form is open does not become public', async () => {
  fakeSignIn({ id: 'ben' });
  useAppStore.getState().restoreLobby(fakeTable({ id: 't1', ownerId: 'ben', isPrivate: true, hasPassword: true }));
  await openForm(true);
  await act(async () => useAppStore.getState().leaveGame());
  // `edited` is null because the table has left the store. `isPrivate` must not fall back to
  // public with it, as the form is still open.
  expect([form.edited, form.isPrivate]).toEqual([null, true]);
});

test('an owner who has lost their chips can rename the table and keep its fee', async () => {
  // With 0 chips the player couldn't pay a fee of 5000, but here the fee stays as it was. The form
  // must neither refuse to save nor lower it.
  fakeSignIn({ id: 'ben', chips: 0 });
  const table = fakeTable({ id: 't1', stake: 5000, ownerId: 'ben' });
  const sent = installFakeService({ 'POST /v1/tables/t1/settings': { json: { table } } });
  useAppStore.getState().restoreLobby(table);
  await openForm(true);
  // Renaming and submitting take separate `act` calls, so that `submit` comes from the render that
  // already has the new name.
  await act(async () => form.setName('Dostlar'));
  await act(async () => form.submit());
  expect(sent[0].body).toMatchObject({ name: 'Dostlar', stake: 5000 });
});
