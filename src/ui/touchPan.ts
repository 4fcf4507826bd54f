// Nothing to do on a phone: there gestures and lists agree by themselves.

export const leavePullToApp = (_list: unknown, _atTop: boolean): void => {};

export const keepTouch = (_view: unknown, _kept: boolean): void => {};
