import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { PROJECT_ROOT, runProgram } from '../runProgram';

const LIST = `
  import { drawAllPictures } from './scripts/art/pictures';
  for (const { file } of drawAllPictures()) console.log(file);
`;

// Lists the drawings with tsx, the program that runs `make.ts`. The test therefore also fails if a drawing imports
// React Native, which tsx can't load.
test('draws exactly the pictures of the app', async () => {
  const drawn = (await runProgram('tsx', ['--eval', LIST])).split('\n').filter((file) => !file.startsWith('..'));
  const existing = readdirSync(join(PROJECT_ROOT, 'src/assets'), { recursive: true, encoding: 'utf8' });
  expect(drawn.sort()).toEqual(existing.filter((file) => /\.(webp|png)$/.test(file)).sort());
});
