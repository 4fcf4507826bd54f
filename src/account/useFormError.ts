import { useState } from 'react';
import { useLatest } from '../ui/useLatest';

/**
 * Returns a form's error message and a function that sets it. The message is shown only while the form's contents are
 * the same as when it was set.
 */
export function useFormError(...fields: readonly unknown[]) {
  const form = JSON.stringify(fields);
  // The player may change the form while it is being sent. If sending fails, the error must still show.
  const latestForm = useLatest(form);
  const [shownError, setShownError] = useState({ text: '', form });
  return {
    error: shownError.form === form ? shownError.text : '',
    setError: (text: string) => setShownError({ text, form: latestForm.current }),
  };
}
