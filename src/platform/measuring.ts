/** Does nothing, because a phone measures all views of a frame at once anyway. */
export function batchMeasuring() {}
