// Nothing to do on Android, where gestures and lists work together without help.

export const blockBrowserPull = (_list: unknown, _atTop: boolean): void => {};

export const hideTouchMovesFromParents = (_view: unknown, _isTaken: boolean): void => {};
