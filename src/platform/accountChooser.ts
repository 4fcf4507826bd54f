import { ask } from './browserDialog';

// The service derives the player's name from the address, so "yıldız" isn't written as "yildiz" here.
const ACCOUNTS = [
  { name: 'Elif Yıldız', email: 'elif.yıldız@ornek.test' },
  { name: 'Mert Kaya', email: 'mert.kaya@ornek.test' },
  { name: 'Zeynep Arslan', email: 'zeynep.arslan@ornek.test' },
  { name: 'Hasan Demir', email: 'hasan.demir@ornek.test' },
];

/** Returns the e-mail address of the chosen account; null if the player closed the dialog. */
export function chooseAccount(provider: 'Google' | 'Facebook'): Promise<string | null> {
  return ask({
    title: `${provider} hesabı seç`,
    text: 'Yerel deneme hesapları; gerçek bir hesaba bağlanılmaz. Aynı hesabı seçen iki kişi tek oyuncu olur.',
    choices: ACCOUNTS.map(({ name, email }) => ({ value: email, label: `${name}\n${email.replaceAll('ı', 'i')}` })),
    field: { label: 'Başka bir e-posta', type: 'email', submit: 'Devam et' },
  });
}
