/** Nothing to do on a phone: there a gesture and a list agree by themselves. */
export const leavePullToApp = (_list: unknown, _atTop: boolean): void => {};
