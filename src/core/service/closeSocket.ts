/**
 * Closes a WebSocket for good. Phones ignore `close` on a socket that is still connecting, so it is repeated on
 * opening.
 */
export function closeSocket(line: WebSocket): void {
  line.onopen = () => line.close();
  try {
    line.close();
  } catch {
    // Nothing listens to the socket any more, so it doesn't matter that it can't be closed.
  }
}
