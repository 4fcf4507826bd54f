export interface FormFile {
  uri: string;
  type: string;
  name: string;
}

/** Puts a picked file into a form. React Native reads it from its address while it sends the form. */
export async function appendFile(form: FormData, field: string, file: FormFile): Promise<void> {
  form.append(field, file as unknown as Blob);
}
