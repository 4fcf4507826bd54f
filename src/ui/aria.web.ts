// Browsers let only tabs and options be selected.
export const toggled = (isOn?: boolean): object => ({ 'aria-pressed': isOn });

// Nor is there a slider without a value.
export const valued = (now: number, text: string): object => ({ 'aria-valuenow': now, 'aria-valuetext': text });

export const skippedByTab: object = { tabIndex: -1 };
