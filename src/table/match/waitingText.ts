/**
 * Returns the text to show while the match is loading, or after an error. The text is `preparing` if there is nothing
 * else to report.
 */
export function waitingText(status: string | undefined, info: string | null | undefined, preparing: string): string {
  switch (status) {
    case 'waiting':
      return ['Oyuncular bekleniyor', info].filter(Boolean).join(' ');
    case 'reconnecting':
      return info || 'Oyun sunucusuna bağlanılıyor…';
    case 'error':
      return info || 'Oyun sunucusuna bağlanılamadı';
    default:
      return info || preparing;
  }
}
