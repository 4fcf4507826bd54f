/** Shares a text, or copies it in browsers that can't share. */
export async function shareText(title: string, text: string): Promise<void> {
  try {
    if (navigator.share) await navigator.share({ title, text });
    else if (navigator.clipboard) await navigator.clipboard.writeText(text);
    else await offerToCopy(title, text);
  } catch {
    // `share` rejects if the player decides not to share.
  }
}

/** Copies a text by selecting it in the page, because `navigator.clipboard` exists only on https and localhost. */
async function offerToCopy(title: string, text: string): Promise<void> {
  const { ask } = await import('./browserDialog');
  if (!(await ask({ title, text, choices: [{ value: 'copy', label: 'Kopyala', look: 'main' }] }))) return;
  const element = document.createElement('pre');
  element.textContent = text;
  element.style.cssText = '-webkit-user-select: text; user-select: text';
  document.body.append(element);
  // A text field wouldn't work: selecting its text needs the focus, which an open sheet keeps for itself.
  getSelection()?.selectAllChildren(element);
  document.execCommand('copy');
  element.remove();
}
