/** Accessibility props for a button that can be on or off. */
export const toggleButtonProps = (isOn?: boolean): object => ({ 'aria-selected': isOn });

/**
 * Accessibility props with the value of a slider. Empty on Android, which would read the value out twice, since the
 * slider's label includes it.
 */
export const sliderProps: (now: number, text: string) => object = () => ({});

/**
 * Props that keep the keyboard's focus off a button that is hidden, or whose action is also available elsewhere by
 * keyboard. Empty on Android, where a `tabIndex` would also stop a screen reader from pressing the button.
 */
export const notTabbable: object = {};
