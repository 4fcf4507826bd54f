import { readPictureFileHeader } from './pictureHeader';

/** The headers of pictures of 1600 × 900 pixels. */
const HEADERS = [
  ['a PNG', 'png', '89504e470d0a1a0a 0000000d 49484452 00000640 00000384'],
  ['a GIF', 'gif', '474946383961 4006 8403 000000 2c 0000 0000 0100 0100'],
  // The canvas of this GIF has only one pixel, but its image is larger. A GIF could hide a huge image in this way.
  [
    'a GIF whose image is larger than its canvas',
    'gif',
    '474946383961 0100 0100 800000 000000ffffff 21f904 00000000 00 2c 0000 0000 4006 8403',
  ],
  ['a plain WebP', 'webp', '52494646 00000000 57454250 56503820 00000000 300100 9d012a 4006 8403'],
  ['a lossless WebP', 'webp', '52494646 00000000 57454250 5650384c 00000000 2f 3fc6e000'],
  ['an extended WebP', 'webp', '52494646 00000000 57454250 56503858 0a000000 10000000 3f0600 830300'],
  ['a JPEG that begins with a table', 'jpg', 'ffd8 ffc4 0004 0000 ffe0 0003 00 ffc2 0011 08 0384 0640'],
  ['a JPEG with extra bytes between its segments', 'jpg', 'ffd8 ffd0 00 ffffff c2 0011 08 0384 0640'],
] as const;

test.each(HEADERS)('reads the size of %s, and returns null if the header is cut off', (_kind, ending, hex) => {
  const picture = Buffer.from(hex.replaceAll(' ', ''), 'hex');
  expect(readPictureFileHeader(picture)).toEqual({ ending, width: 1600, height: 900 });
  for (let length = 0; length < picture.length; length += 1) {
    expect(readPictureFileHeader(picture.subarray(0, length))).toBeNull();
  }
});
