import { giftLabelOf, isChatImageUrl, messagePreview } from './messageText';

test.each([
  ['a picture, whatever its text', 'abc', 'image', '📷 Fotoğraf'],
  ['a picture known by its address', ' https://x.test/a.JPG?w=2 ', undefined, '📷 Fotoğraf'],
  ['a picture that is still on the phone', 'content://media/7', undefined, '📷 Fotoğraf'],
  ['a gift known by its text', 'Kırmızı gül hediyesi gönderildi', undefined, '🎁 Kırmızı gül hediyesi'],
  ['a gift known by its type', 'Çay', 'gift', '🎁 Çay hediyesi'],
  ['words about a gift', 'hediye ister misin?', undefined, 'hediye ister misin?'],
  ['a gift without a name', 'hediyesi gönderildi', undefined, 'hediyesi gönderildi'],
  ['a name over two lines', 'Bu\ngül hediyesi gönderildi', undefined, 'Bu\ngül hediyesi gönderildi'],
  ['nothing but space', ' \n ', undefined, ''],
  ['no text', undefined, undefined, ''],
])('shows %s', (_what, text, type, preview) => {
  expect(messagePreview(text, type)).toBe(preview);
});

test('an address is a picture only as a whole and with a known ending', () => {
  const addresses = [
    'https://x.test/a b.png',
    'https://x.test/a.pdf',
    'https://x.test/a.png#x',
    'bak https://x.test/a.png',
  ];
  expect(addresses.filter(isChatImageUrl)).toEqual([]);
  expect(giftLabelOf('Gül\nhediyesi gönderildi')).toBe('Gül');
});
