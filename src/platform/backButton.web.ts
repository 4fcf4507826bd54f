/** A browser has no such button; its own back button belongs to the navigator. */
export const onBackButton =
  (_handler: () => boolean): (() => void) =>
  () =>
    undefined;
