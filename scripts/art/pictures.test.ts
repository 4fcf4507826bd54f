import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from '../run';

const LIST = `
  import { allPictures } from './scripts/art/pictures';
  for (const { file } of allPictures()) console.log(file);
`;

// Started as make.ts is, where nothing that the drawings share with the app may bring React Native along.
test('draws exactly the pictures of the app', async () => {
  const drawn = (await run('tsx', ['--eval', LIST])).split('\n').filter((file) => !file.startsWith('..'));
  const there = readdirSync(join(root, 'src/assets'), { recursive: true, encoding: 'utf8' });
  expect(drawn.sort()).toEqual(there.filter((file) => /\.(webp|png)$/.test(file)).sort());
});
