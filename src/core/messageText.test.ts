/*
 * Checks which label a message gets in a preview, using a table of texts and types, and then tries
 * the patterns for picture addresses and gifts directly.
 */
import { isChatImageUrl, messagePreview, parseGiftLabel } from './messageText';

test.each([
  ['an image message as a photo, whatever its text', 'abc', 'image', '📷 Fotoğraf'],
  ['the address of a picture as a photo', ' https://x.test/a.JPG?w=2 ', undefined, '📷 Fotoğraf'],
  ['a picture that is still on the phone as a photo', 'content://media/7', undefined, '📷 Fotoğraf'],
  ['a gift recognized by its text', 'Kırmızı gül hediyesi gönderildi', undefined, '🎁 Kırmızı gül hediyesi'],
  ['a gift recognized by its type', 'Çay', 'gift', '🎁 Çay hediyesi'],
  ['a question about a gift as plain text', 'hediye ister misin?', undefined, 'hediye ister misin?'],
  ['a gift text without a name as plain text', 'hediyesi gönderildi', undefined, 'hediyesi gönderildi'],
  [
    'a gift text with a line break as plain text',
    'Bu\ngül hediyesi gönderildi',
    undefined,
    'Bu\ngül hediyesi gönderildi',
  ],
  ['whitespace as empty', ' \n ', undefined, ''],
  ['a missing text as empty', undefined, undefined, ''],
])('shows %s', (_what, text, type, preview) => {
  expect(messagePreview(text, type)).toBe(preview);
});

test("a picture's address has to be the whole text and have a known extension", () => {
  const addresses = [
    'https://x.test/a b.png',
    'https://x.test/a.pdf',
    'https://x.test/a.png#x',
    'bak https://x.test/a.png',
  ];
  // Each address fails for its own reason: a space inside, an unlisted extension, a fragment after
  // the extension, and a word in front.
  expect(addresses.filter(isChatImageUrl)).toEqual([]);
  // The name can't contain a line break, as the table shows, but the whitespace between the name
  // and "hediyesi" may be one.
  expect(parseGiftLabel('Gül\nhediyesi gönderildi')).toBe('Gül');
});
