import { serviceTime } from '../../core/service/serviceTime';

const MINUTE_MS = 60_000;

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Returns the age of a notice as a short text, or its date after about a week: "şimdi", "5 dk", "3 sa", "07.03". */
export function whenLabel(time?: string): string {
  const date = new Date(time?.includes('T') ? time : (time ?? '').replace(' ', 'T'));
  if (!time || Number.isNaN(date.getTime())) return '';
  const minutes = Math.round((serviceTime() - date.getTime()) / MINUTE_MS);
  if (minutes < 1) return 'şimdi';
  if (minutes < 60) return `${minutes} dk`;
  const hours = Math.round(minutes / 60);
  if (hours < 24) return `${hours} sa`;
  const days = Math.round(hours / 24);
  return days < 7 ? `${days} g` : `${twoDigits(date.getDate())}.${twoDigits(date.getMonth() + 1)}`;
}
