/** Gives a line up. A phone ignores the closing of one that is still being opened. */
export function closeLine(line: WebSocket): void {
  line.onopen = () => line.close();
  line.close();
}
