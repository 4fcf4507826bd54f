/**
 * Returns the text to show until the match appears, or if it can't be played here. That is `preparing` as long as there
 * is nothing else to report.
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
