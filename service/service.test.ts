import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openService } from './service';
import { DEFAULTS } from './settings';

/** What the service makes of a file that it finds. */
function read(file: string) {
  const folder = mkdtempSync(join(tmpdir(), 'service-'));
  const dataFile = join(folder, 'state.json');
  writeFileSync(dataFile, file);
  const { state } = openService({ ...DEFAULTS, dataFile });
  rmSync(folder, { recursive: true });
  return state;
}

test('an account from an earlier version has the fields that have come since', () => {
  const state = read('{ "accounts": { "$map": [["u1", { "id": "u1", "name": "Işıl", "followNotif": false }]] } }');
  expect(state.accounts.get('u1')).toMatchObject({
    name: 'Işıl',
    followNotif: false,
    profileViewNotif: true,
    uploads: [],
  });
});

test('a notice from an earlier version keeps no photo, and is known to be of the player whom it leads to', () => {
  const state = read(`{
    "accounts": { "$map": [["u1", { "id": "u1" }]] },
    "notices": { "$map": [["u2", [{ "kind": "follow", "refId": "u1", "actorAvatar": "/media/a.jpg" }]]] }
  }`);
  expect(state.notices.get('u2')).toEqual([{ kind: 'follow', refId: 'u1', actorId: 'u1' }]);
});
