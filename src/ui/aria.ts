/** For a button that shows whether it is on. */
export const toggled = (isOn?: boolean): object => ({ 'aria-selected': isOn });

/** For a slider whose label tells where it stands. A phone would read that out twice. */
export const valued: (now: number, text: string) => object = () => ({});
