export interface PictureFileHeader {
  ending: 'jpg' | 'png' | 'webp' | 'gif';
  width: number;
  height: number;
}

/**
 * Reads the type and size of a JPEG, PNG, GIF or WebP from its header, because the file's name can say anything.
 * Returns null if it doesn't find both.
 */
export function readPictureFileHeader(picture: Buffer): PictureFileHeader | null {
  try {
    const header = readHeader(picture);
    return header && header.width > 0 && header.height > 0 ? header : null;
  } catch {
    // The file ends before its size is found.
    return null;
  }
}

function readHeader(picture: Buffer): PictureFileHeader | null {
  const hasText = (text: string, at: number) => picture.toString('latin1', at, at + text.length) === text;
  if (hasText('\xff\xd8\xff', 0)) return readJpeg(picture);
  if (hasText('PNG', 1)) return { ending: 'png', width: picture.readUInt32BE(16), height: picture.readUInt32BE(20) };
  if (hasText('GIF8', 0)) return readGif(picture);
  if (!hasText('RIFF', 0) || !hasText('WEBP', 8)) return null;
  if (hasText('VP8X', 12)) {
    return { ending: 'webp', width: picture.readUIntLE(24, 3) + 1, height: picture.readUIntLE(27, 3) + 1 };
  }
  // The simpler formats store each side in 14 bits.
  const [width, height] = hasText('VP8L', 12)
    ? [picture.readUInt32LE(21), picture.readUInt32LE(21) >> 14].map((bits) => (bits & 0x3fff) + 1)
    : [picture.readUInt16LE(26), picture.readUInt16LE(28)].map((bits) => bits & 0x3fff);
  return { ending: 'webp', width, height };
}

/**
 * Reads the size of a GIF. If the first image extends beyond the canvas that the header states, returns a size that
 * includes the whole image.
 */
function readGif(picture: Buffer): PictureFileHeader {
  const colorFlags = picture.readUInt8(10);
  let at = 13 + (colorFlags & 0x80 ? 3 * 2 ** ((colorFlags & 7) + 1) : 0);
  // Skip the extensions before the image. Each consists of sub-blocks with their lengths, and ends with an empty one.
  while (picture.readUInt8(at) === 0x21) {
    for (at += 2; picture.readUInt8(at) > 0; ) at += 1 + picture.readUInt8(at);
    at += 1;
  }
  const side = (screen: number, image: number) =>
    Math.max(picture.readUInt16LE(screen), picture.readUInt16LE(image) + picture.readUInt16LE(image + 4));
  return { ending: 'gif', width: side(6, at + 1), height: side(8, at + 3) };
}

/**
 * Reads the size of a JPEG from its frame header. The file is a series of segments, most of which state their length.
 */
function readJpeg(picture: Buffer): PictureFileHeader {
  for (let at = 2; ; ) {
    // Like decoders, skip anything before the next marker and any repeated marker bytes.
    while (picture.readUInt8(at) !== 0xff) at += 1;
    while (picture.readUInt8(at) === 0xff) at += 1;
    const marker = picture.readUInt8(at);
    at += 1;
    // The markers from C0 to CF belong to frame headers, except for these three.
    if (marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)) {
      return { ending: 'jpg', width: picture.readUInt16BE(at + 5), height: picture.readUInt16BE(at + 3) };
    }
    const isStandalone = marker <= 0x01 || (marker >= 0xd0 && marker <= 0xd9);
    if (!isStandalone) at += picture.readUInt16BE(at);
  }
}
