/**
 * Closes a WebSocket for good. Phones ignore `close` on a socket that is still connecting, so the socket is closed
 * again as soon as it opens.
 */
export function closeSocket(socket: WebSocket): void {
  socket.onopen = () => socket.close();
  try {
    socket.close();
  } catch {
    // The caller no longer needs the socket, so it doesn't matter that it can't be closed.
  }
}
