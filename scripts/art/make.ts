import { launchBrowser } from '../browser';
import { writePictureIndexes } from './indexes';
import { save } from './paint';
import { drawAllPictures } from './pictures';

/**
 * Draws the app's pictures again: all of them, or those whose paths under src/assets start with one of the arguments.
 *   npx tsx scripts/art/make.ts tiles brand/logo
 */
async function main(prefixes: string[]) {
  const pictures = drawAllPictures().filter(
    ({ file }) => prefixes.length === 0 || prefixes.some((prefix) => file.startsWith(prefix)),
  );
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    for (const picture of pictures) {
      const bytes = await save(page, picture);
      if (pictures.length < 40) console.log(`${picture.file} ${(bytes / 1024).toFixed(1)} KB`);
    }
  } finally {
    await browser.close();
  }
  writePictureIndexes();
}

void main(process.argv.slice(2));
