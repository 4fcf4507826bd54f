import { useState } from 'react';

/** What is wrong with a form, told until the player changes something in it. */
export function useFormError(...answers: readonly unknown[]) {
  const form = JSON.stringify(answers);
  const [told, tell] = useState({ text: '', form });
  return { error: told.form === form ? told.text : '', setError: (text: string) => tell({ text, form }) };
}
