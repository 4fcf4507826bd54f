/*
 * Checks that state files from earlier versions are brought up to date when the service opens
 * them. Each test writes a small JSON text to a temporary file, opens the service state from it
 * and inspects the result.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openServiceState } from './service';
import { DEFAULT_SERVICE_SETTINGS } from './settings';

/** Returns the state that the service reads from a file with this text. */
function openState(text: string) {
  const folder = mkdtempSync(join(tmpdir(), 'service-'));
  const dataFile = join(folder, 'state.json');
  writeFileSync(dataFile, text);
  const { state } = openServiceState({ ...DEFAULT_SERVICE_SETTINGS, dataFile });
  // The state is in memory by now, so the file is no longer needed.
  rmSync(folder, { recursive: true });
  return state;
}

test('an account from an earlier version gets the fields that were added since', () => {
  const state = openState('{ "accounts": { "$map": [["u1", { "id": "u1", "name": "Işıl", "followNotif": false }]] } }');
  expect(state.accounts.get('u1')).toMatchObject({
    name: 'Işıl',
    followNotif: false,
    profileViewNotif: true,
    uploads: [],
  });
});

test("a notice from an earlier version loses its photo and gets the id of the player it's about", () => {
  const state = openState(`{
    "accounts": { "$map": [["u1", { "id": "u1" }]] },
    "notices": { "$map": [["u2", [{ "kind": "follow", "refId": "u1", "actorAvatar": "/media/a.jpg" }]]] }
  }`);
  // `toEqual` also fails on surplus fields, so it proves that `actorAvatar` is gone.
  // `toMatchObject` would ignore it.
  expect(state.notices.get('u2')).toEqual([{ kind: 'follow', refId: 'u1', actorId: 'u1' }]);
});
