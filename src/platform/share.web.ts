/** Where a browser has nobody to share with, the text can be pasted. */
export async function shareText(title: string, text: string): Promise<void> {
  try {
    await (navigator.share ? navigator.share({ title, text }) : navigator.clipboard.writeText(text));
  } catch {
    // Whether it goes out is the player's affair.
  }
}
