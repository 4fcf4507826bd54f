/** Reasons for which players can report each other. The service accepts no others. */
export const REPORT_CATEGORIES = [
  { id: 'underage', label: '18 yaşından küçük olduğunu düşünüyorum' },
  { id: 'sexual', label: 'Cinsel içerik / müstehcen mesaj veya görüntü' },
  { id: 'scam', label: 'Dolandırıcılık / para veya hediye istiyor' },
  { id: 'threat', label: 'Tehdit veya şiddet' },
  { id: 'hate', label: 'Nefret söylemi' },
  { id: 'personal_info', label: 'Kişisel bilgilerimi paylaştı' },
  { id: 'harassment', label: 'Hakaret veya taciz' },
  { id: 'fake', label: 'Spam veya sahte hesap' },
  { id: 'cheating', label: 'Hile' },
  { id: 'photo', label: 'Uygunsuz fotoğraf' },
  { id: 'other', label: 'Diğer' },
] as const;

/** Where players can report each other. "message" means a single message, in a chat or in a table's lobby. */
export const REPORT_CONTEXTS = ['table', 'call', 'chat', 'message', 'gallery', 'profile'] as const;

export type ReportCategory = (typeof REPORT_CATEGORIES)[number]['id'];
export type ReportContextKind = (typeof REPORT_CONTEXTS)[number];
