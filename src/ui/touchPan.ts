// Nothing to do on Android, where gestures and lists work together without help.

export const leavePullToApp = (_list: unknown, _atTop: boolean): void => {};

export const keepTouch = (_view: unknown, _kept: boolean): void => {};
