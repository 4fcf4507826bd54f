import { launchBrowser } from '../browser';
import { brandPictures } from './brand';
import { facePictures } from './faces';
import { giftPictures } from './gifts';
import { writeIndexes } from './indexes';
import { type Picture, save } from './paint';
import { rankPictures } from './ranks';
import { slidePictures } from './slides';
import { lightPictures } from './stageLights';
import { tablePictures } from './table';
import { tableCardPictures } from './tableCards';
import { tilePictures } from './tiles';

/**
 * Draws the pictures of src/assets anew: all, or those whose file begins with one of the given words.
 *   npx tsx scripts/art/make.ts tiles brand/logo
 */
async function main(wanted: string[]) {
  const all: Picture[] = [
    ...tilePictures(),
    ...brandPictures(),
    ...facePictures(),
    ...tablePictures(),
    ...tableCardPictures(),
    ...giftPictures(),
    ...rankPictures(),
    ...slidePictures(),
    ...lightPictures(),
  ];
  const chosen = all.filter(({ file }) => wanted.length === 0 || wanted.some((word) => file.startsWith(word)));
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    for (const picture of chosen) {
      const bytes = await save(page, picture);
      if (chosen.length < 40) console.log(`${picture.file} ${(bytes / 1024).toFixed(1)} KB`);
    }
  } finally {
    await browser.close();
  }
  writeIndexes();
}

void main(process.argv.slice(2));
