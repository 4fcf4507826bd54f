/** Returns the text to show until the match appears. During the first attempt to connect, that is `preparing`. */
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
