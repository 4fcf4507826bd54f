// The text of a photo message is the photo's address, and the text of a gift message is a sentence that names the gift.
// These functions recognize photos and gifts by such texts.

/** Whether a text is a web address with a picture's extension, such as that of a photo uploaded to the service. */
export const isChatImageUrl = (text?: string): boolean =>
  /^https?:\/\/\S+\.(jpe?g|png|webp|gif)(\?\S*)?$/i.test((text ?? '').trim());

/** Whether a text is a `file:` or `content:` address, such as that of a picture that a phone is still uploading. */
export const isLocalImageUri = (text?: string): boolean => /^(file|content):\/\//i.test((text ?? '').trim());

/** Returns the gift's name if a text has the form of a gift message, and otherwise undefined. */
export const parseGiftLabel = (text?: string): string | undefined =>
  /^(.*\S)\s+hediyesi gönderildi$/i.exec((text ?? '').trim())?.[1];

/** Returns a label if the type or the text of a message stands for a photo or a gift, and otherwise the text. */
export function messagePreview(text?: string, type?: string): string {
  const trimmed = (text ?? '').trim();
  if (type === 'image' || isChatImageUrl(trimmed) || isLocalImageUri(trimmed)) return '📷 Fotoğraf';
  const gift = parseGiftLabel(trimmed);
  return gift || type === 'gift' ? `🎁 ${gift ?? trimmed} hediyesi` : trimmed;
}
