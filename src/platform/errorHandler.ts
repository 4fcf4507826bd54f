type Handler = (error: unknown, isFatal?: boolean) => void;

/**
 * Replaces the global error handler with the one that `makeHandler` returns. `makeHandler` receives the previous
 * handler, which ends a release build of the app if it is called with `isFatal`.
 */
export function replaceErrorHandler(makeHandler: (previous: Handler) => Handler): void {
  if (typeof ErrorUtils === 'undefined') return;
  const previous = ErrorUtils.getGlobalHandler() as Handler | undefined;
  ErrorUtils.setGlobalHandler(makeHandler((error, isFatal) => previous?.(error, isFatal)));
}
