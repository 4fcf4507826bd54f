/** Gives a line up. A phone ignores the closing of one that is still being opened. */
export function closeLine(line: WebSocket): void {
  line.onopen = () => line.close();
  try {
    line.close();
  } catch {
    // A socket that can't be closed is as good as closed: nothing listens to it any more.
  }
}
