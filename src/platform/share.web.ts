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
  const field = document.createElement('textarea');
  field.value = text;
  document.body.append(field);
  field.select();
  document.execCommand('copy');
  field.remove();
}
