import { useState } from 'react';
import { useLatest } from '../ui/useLatest';

/** What is wrong with a form, told until the player changes something in it. */
export function useFormError(...answers: readonly unknown[]) {
  const form = JSON.stringify(answers);
  // A form can change while it is being sent, and what comes of that is told all the same.
  const latest = useLatest(form);
  const [told, tell] = useState({ text: '', form });
  return {
    error: told.form === form ? told.text : '',
    setError: (text: string) => tell({ text, form: latest.current }),
  };
}
