import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from '../run';

const LIST = `
  import { allPictures } from './scripts/art/pictures';
  for (const { file } of allPictures()) console.log(file);
`;

// Lists the drawings with tsx, which also runs `make.ts`. It can't load them if a module that they share with the app
// imports React Native.
test('draws exactly the pictures of the app', async () => {
  const drawn = (await run('tsx', ['--eval', LIST])).split('\n').filter((file) => !file.startsWith('..'));
  const existing = readdirSync(join(root, 'src/assets'), { recursive: true, encoding: 'utf8' });
  expect(drawn.sort()).toEqual(existing.filter((file) => /\.(webp|png)$/.test(file)).sort());
});
