import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openService } from './service';
import { DEFAULTS } from './settings';

test('an account from an earlier version has the fields that have come since', () => {
  const folder = mkdtempSync(join(tmpdir(), 'service-'));
  const dataFile = join(folder, 'state.json');
  writeFileSync(dataFile, '{ "accounts": { "$map": [["u1", { "id": "u1", "name": "Işıl", "followNotif": false }]] } }');
  const { state } = openService({ ...DEFAULTS, dataFile });
  expect(state.accounts.get('u1')).toMatchObject({
    name: 'Işıl',
    followNotif: false,
    profileViewNotif: true,
    uploads: [],
  });
  rmSync(folder, { recursive: true });
});
