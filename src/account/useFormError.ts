import { useState } from 'react';
import { useLatest } from '../ui/useLatest';

/** Returns a form's error message, which disappears when the player changes the form. */
export function useFormError(...answers: readonly unknown[]) {
  const form = JSON.stringify(answers);
  // The form may change while it is being sent. The error must still show then.
  const latest = useLatest(form);
  const [told, tell] = useState({ text: '', form });
  return {
    error: told.form === form ? told.text : '',
    setError: (text: string) => tell({ text, form: latest.current }),
  };
}
