type Handler = (error: unknown, isFatal?: boolean) => void;

/**
 * Puts `makeHandler`'s result between the app's uncaught errors and the handler that was there before, which it is given.
 * A fatal error that reaches the former handler as fatal ends the app.
 */
export function replaceErrorHandler(makeHandler: (former: Handler) => Handler): void {
  if (typeof ErrorUtils === 'undefined') return;
  const former = ErrorUtils.getGlobalHandler() as Handler | undefined;
  ErrorUtils.setGlobalHandler(makeHandler((error, isFatal) => former?.(error, isFatal)));
}
