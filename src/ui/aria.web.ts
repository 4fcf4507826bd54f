// Browsers allow `aria-selected` only on tabs and options.
export const toggled = (isOn?: boolean): object => ({ 'aria-pressed': isOn });

// Browsers require a value on every slider.
export const valued = (now: number, text: string): object => ({ 'aria-valuenow': now, 'aria-valuetext': text });

export const skippedByTab: object = { tabIndex: -1 };
