/** Returns how long ago something was, as Turkish text. */
export function agoText(seconds: number): string {
  if (!(seconds >= 60)) return 'az önce';
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return `${minutes} dk önce`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `${hours} saat önce`;
  const days = Math.floor(hours / 24);
  return days === 1 ? 'dün' : `${days} gün önce`;
}
