import { gameOptionValues } from '../../../core/catalog';

/** The rules as shown at the table and in the guide. */
export const RULES: readonly { title: string; items: readonly string[] }[] = [
  {
    title: 'Dağıtım',
    items: [
      'İki kişiyle ve 52’lik desteyle oynanır.',
      'Ortaya dört kart konur: üçü kapalı, en üstteki açık.',
      'Herkes dört kart alır. Eller bitince desteden dörder kart daha gelir; deste altı dağıtımda biter.',
      'Dağıtan her el değişir, dağıtmayan oyuncu başlar.',
    ],
  },
  {
    title: 'Yığını almak',
    items: [
      'Sıran gelince elinden bir kart atarsın.',
      'Yığının en üstündeki kartla aynı değerde kart bütün yığını alır.',
      'Vale (J), yer boş değilse her zaman bütün yığını alır.',
      'Yer boşsa attığın kart orada kalır.',
    ],
  },
  {
    title: 'Pişti',
    items: [
      'Yerdeki tek kartı aynı değerde kartla almak piştidir: +10 puan.',
      'Tek valeyi valeyle almak +20 puandır.',
      'Tek kartı valeyle almak pişti sayılmaz.',
    ],
  },
  {
    title: 'El sonu',
    items: [
      'Deste ve eller bitince yerde kalanları yığını son alan oyuncu alır.',
      'En çok kart +3 (eşitlikte kimse almaz), 2♣ +2, 10♦ +3, her as +1, her vale +1.',
      'Pişti puanları elin puanına eklenir.',
    ],
  },
  {
    title: 'Maç',
    items: [
      `El puanları toplanır. El sonunda hedefe (${gameOptionValues('pisti', 'target').join(' / ')}) ulaşan olduysa puanı yüksek olan kazanır.`,
      'İkisi de hedefe eşit puanla ulaştıysa bir el daha oynanır.',
      'Kazanan ortadaki çipleri alır (masa ücreti × 2).',
    ],
  },
];
