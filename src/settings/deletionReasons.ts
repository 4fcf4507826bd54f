/** Reasons for deleting an account. The service accepts no others. */
export const DELETION_REASONS = [
  { id: 'not_using', label: 'Artık kullanmıyorum' },
  { id: 'new_account', label: 'Yeni bir hesap açacağım' },
  { id: 'privacy', label: 'Gizlilik endişesi' },
  { id: 'bad_experience', label: 'Kötü bir deneyim yaşadım' },
  { id: 'too_many_notifications', label: 'Çok fazla bildirim' },
  { id: 'other', label: 'Diğer' },
] as const;
