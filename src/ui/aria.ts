/** For a button that shows whether it is on. */
export const toggled = (isOn?: boolean): object => ({ 'aria-selected': isOn });

/** For a slider whose label tells where it stands. A phone would read that out twice. */
export const valued: (now: number, text: string) => object = () => ({});

/** For a button that keys reach elsewhere. On a phone a `tabIndex` would also take a screen reader's press from it. */
export const skippedByTab: object = {};
