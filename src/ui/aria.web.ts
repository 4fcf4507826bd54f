// In browsers, `aria-selected` isn't allowed on buttons.
export const toggleButtonProps = (isOn?: boolean): object => ({ 'aria-pressed': isOn });

// On a web page, every slider has to state its value.
export const sliderProps = (now: number, text: string): object => ({ 'aria-valuenow': now, 'aria-valuetext': text });

export const notTabbable: object = { tabIndex: -1 };
