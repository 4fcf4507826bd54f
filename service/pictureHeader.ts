export interface PictureHeader {
  ending: 'jpg' | 'png' | 'webp' | 'gif';
  width: number;
  height: number;
}

/** What a picture's own first bytes say of it: a name can say anything. Null when it is none. */
export function readPictureHeader(picture: Buffer): PictureHeader | null {
  try {
    const header = readHeader(picture);
    return header && header.width > 0 && header.height > 0 ? header : null;
  } catch {
    // It ends in the middle of its header.
    return null;
  }
}

function readHeader(picture: Buffer): PictureHeader | null {
  const says = (text: string, at: number) => picture.toString('latin1', at, at + text.length) === text;
  if (says('\xff\xd8\xff', 0)) return readJpeg(picture);
  if (says('PNG', 1)) return { ending: 'png', width: picture.readUInt32BE(16), height: picture.readUInt32BE(20) };
  if (says('GIF8', 0)) return readGif(picture);
  if (!says('RIFF', 0) || !says('WEBP', 8)) return null;
  if (says('VP8X', 12)) {
    return { ending: 'webp', width: picture.readUIntLE(24, 3) + 1, height: picture.readUIntLE(27, 3) + 1 };
  }
  // The older kinds keep each side in 14 bits.
  const [width, height] = says('VP8L', 12)
    ? [picture.readUInt32LE(21), picture.readUInt32LE(21) >> 14].map((bits) => (bits & 0x3fff) + 1)
    : [picture.readUInt16LE(26), picture.readUInt16LE(28)].map((bits) => bits & 0x3fff);
  return { ending: 'webp', width, height };
}

/** Where the first image is larger than the screen that the header names, it counts. */
function readGif(picture: Buffer): PictureHeader {
  const colours = picture.readUInt8(10);
  let at = 13 + (colours & 0x80 ? 3 * 2 ** ((colours & 7) + 1) : 0);
  // Notes stand before it, each in pieces with their lengths and an empty one at the end.
  while (picture.readUInt8(at) === 0x21) {
    for (at += 2; picture.readUInt8(at) > 0; ) at += 1 + picture.readUInt8(at);
    at += 1;
  }
  const side = (screen: number, image: number) =>
    Math.max(picture.readUInt16LE(screen), picture.readUInt16LE(image) + picture.readUInt16LE(image + 4));
  return { ending: 'gif', width: side(6, at + 1), height: side(8, at + 3) };
}

/** A JPEG is a row of parts, most with a length. The one that opens a frame knows the sides. */
function readJpeg(picture: Buffer): PictureHeader {
  for (let at = 2; ; ) {
    // As decoders do, over whatever lies before the next part, and however often its mark is repeated.
    while (picture.readUInt8(at) !== 0xff) at += 1;
    while (picture.readUInt8(at) === 0xff) at += 1;
    const part = picture.readUInt8(at);
    at += 1;
    // Three numbers among those of the frames mean something else.
    if (part >= 0xc0 && part <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(part)) {
      return { ending: 'jpg', width: picture.readUInt16BE(at + 5), height: picture.readUInt16BE(at + 3) };
    }
    const isAlone = part <= 0x01 || (part >= 0xd0 && part <= 0xd9);
    if (!isAlone) at += picture.readUInt16BE(at);
  }
}
