// Photos and gifts travel as plain text, and are known again by it.

/** The address of a picture that the service holds. */
export const isChatImageUrl = (text?: string): boolean =>
  /^https?:\/\/\S+\.(jpe?g|png|webp|gif)(\?\S*)?$/i.test((text ?? '').trim());

/** The address of a picture that is still on its way from this phone. */
export const isLocalImageUri = (text?: string): boolean => /^(file|content):\/\//i.test((text ?? '').trim());

/** The name of the gift that a message brought, or nothing when it only speaks of one. */
export const giftLabelOf = (text?: string): string | undefined =>
  /^(.*\S)\s+hediyesi gönderildi$/i.exec((text ?? '').trim())?.[1];

/** A message in one line, as lists and toasts show it. */
export function messagePreview(text?: string, type?: string): string {
  const words = (text ?? '').trim();
  if (type === 'image' || isChatImageUrl(words) || isLocalImageUri(words)) return '📷 Fotoğraf';
  const gift = giftLabelOf(words);
  return gift || type === 'gift' ? `🎁 ${gift ?? words} hediyesi` : words;
}
