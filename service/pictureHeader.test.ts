import { readPictureHeader } from './pictureHeader';

/** Pictures of 1600 × 900, as far as their sides. */
const HEADERS = [
  ['a PNG', 'png', '89504e470d0a1a0a 0000000d 49484452 00000640 00000384'],
  ['a GIF', 'gif', '474946383961 4006 8403 000000 2c 0000 0000 0100 0100'],
  // 35 bytes can be a whole one of 8000 × 8000.
  [
    'a GIF of a larger image',
    'gif',
    '474946383961 0100 0100 800000 000000ffffff 21f904 00000000 00 2c 0000 0000 4006 8403',
  ],
  ['a plain WebP', 'webp', '52494646 00000000 57454250 56503820 00000000 300100 9d012a 4006 8403'],
  ['a lossless WebP', 'webp', '52494646 00000000 57454250 5650384c 00000000 2f 3fc6e000'],
  ['a WebP with more to it', 'webp', '52494646 00000000 57454250 56503858 0a000000 10000000 3f0600 830300'],
  ['a JPEG, after a table', 'jpg', 'ffd8 ffc4 0004 0000 ffe0 0003 00 ffc2 0011 08 0384 0640'],
  ['a JPEG with more between its parts', 'jpg', 'ffd8 ffd0 00 ffffff c2 0011 08 0384 0640'],
] as const;

test.each(HEADERS)('knows how large %s is, and nothing of one that ends too early', (_kind, ending, hex) => {
  const picture = Buffer.from(hex.replaceAll(' ', ''), 'hex');
  expect(readPictureHeader(picture)).toEqual({ ending, width: 1600, height: 900 });
  for (let length = 0; length < picture.length; length += 1) {
    expect(readPictureHeader(picture.subarray(0, length))).toBeNull();
  }
});
