/*
 * Fetches the picked file's content from its URI, because a browser's form needs a real `Blob`.
 */
import type { FormFile } from './formFile';

export type { FormFile };

export async function appendFileToForm(form: FormData, field: string, file: FormFile): Promise<void> {
  const picked = await (await fetch(file.uri)).blob();
  form.append(field, new Blob([picked], { type: file.type }), file.name);
}
