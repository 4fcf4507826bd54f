export interface FormFile {
  uri: string;
  type: string;
  name: string;
}

/** Adds a picked file to a form. React Native reads the file from its URI while it sends the form. */
export async function appendFileToForm(form: FormData, field: string, file: FormFile): Promise<void> {
  form.append(field, file as unknown as Blob);
}
