/** Does nothing, because phones don't use React Native Web. */
export function installBatchViewMeasuring() {}
