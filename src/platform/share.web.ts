/** Where a browser has nobody to share with, the text can be pasted. */
export async function shareText(title: string, text: string): Promise<void> {
  try {
    if (navigator.share) await navigator.share({ title, text });
    else if (navigator.clipboard) await navigator.clipboard.writeText(text);
    else await offerToCopy(title, text);
  } catch {
    // Whether it goes out is the player's affair.
  }
}

/** Pages that are neither on https nor on this machine have only the old way to copy: what is selected in the page. */
async function offerToCopy(title: string, text: string): Promise<void> {
  const { ask } = await import('./browserDialog');
  if (!(await ask({ title, text, choices: [{ value: 'copy', label: 'Kopyala', look: 'main' }] }))) return;
  const words = document.createElement('pre');
  words.textContent = text;
  words.style.cssText = '-webkit-user-select: text; user-select: text';
  document.body.append(words);
  // A field to select from would need the focus, which an open sheet keeps to itself.
  getSelection()?.selectAllChildren(words);
  document.execCommand('copy');
  words.remove();
}
