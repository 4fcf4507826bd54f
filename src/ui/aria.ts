/** Accessibility props for a button that can be on or off. */
export const toggleButtonProps = (isOn?: boolean): object => ({ 'aria-selected': isOn });

/** Accessibility props for a slider whose label includes its value. Android would read the value out twice. */
export const sliderProps: (now: number, text: string) => object = () => ({});

/**
 * For a button whose action is also available elsewhere by keyboard. On Android, a `tabIndex` would also stop a screen
 * reader from pressing it.
 */
export const notTabbable: object = {};
