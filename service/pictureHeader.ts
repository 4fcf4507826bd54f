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
  if (says('GIF8', 0)) return { ending: 'gif', width: picture.readUInt16LE(6), height: picture.readUInt16LE(8) };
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

/** A JPEG is a row of parts, each with its length. The one that opens a frame knows the sides. */
function readJpeg(picture: Buffer): PictureHeader {
  for (let at = 2; ; at += 2 + picture.readUInt16BE(at + 2)) {
    const part = picture.readUInt8(at + 1);
    // Three numbers among those of the frames mean something else.
    if (part < 0xc0 || part > 0xcf || [0xc4, 0xc8, 0xcc].includes(part)) continue;
    return { ending: 'jpg', width: picture.readUInt16BE(at + 7), height: picture.readUInt16BE(at + 5) };
  }
}
