/** The rules as shown at the table and in the guide. */
export const OKEY_RULES: readonly { title: string; lines: readonly string[] }[] = [
  {
    title: 'Dağıtım',
    lines: [
      'Oyun 106 taşla 4 kişi arasında oynanır. Herkes 14 taş alır; ele başlayan 15 taş alır ve çekmeden atar.',
      'Bir taş gösterge olarak açılır, istifte 48 taş kalır.',
      'Okey, göstergenin bir üstündeki taştır (13’ten sonra 1 gelir). Her taşın yerine geçer.',
      'Sahte okey, okey taşının kendisi olarak oynanır.',
    ],
  },
  {
    title: 'Sıra',
    lines: [
      'Sıra sağa geçer. Sıran gelince ya istiften ya da solundaki oyuncunun son attığı taşı çekersin.',
      'Sonra sağındaki oyuncuya bir taş atarsın. Atılan taşlar atanın yanında birikir.',
    ],
  },
  {
    title: 'Bitirmek',
    lines: [
      'Elinde 15 taş varken birini ortadaki “BİTİR” alanına bırak.',
      'Kalan 14 taşın hepsi geçerli gruplarda olmalı:',
      '• Seri: aynı renkten en az 3 ardışık taş. 12-13-1 olur, 13-1-2 olmaz.',
      '• Per: aynı sayının farklı renklerde 3 ya da 4 taşı.',
      'Ya da 7 çift: her çift aynı renk ve aynı sayı. Buna çifte bitmek denir.',
    ],
  },
  {
    title: 'Tekli ve Puanlı',
    lines: [
      'Masayı açan, tek el (“Tekli”) ya da puan (“Puanlı”) seçer.',
      'Tekli: Bir el oynanır. Eli bitiren masayı kazanır ve ödülü alır (masa ücreti × 4).',
      'Tekli masada istif biterse kimse kazanmaz, masa ücretleri iade edilir.',
      'Puanlı: Aşağıdaki puan kuralıyla art arda eller oynanır.',
    ],
  },
  {
    title: 'Puanlı masa',
    lines: [
      'Herkes 20 puanla başlar. 10 puanlık masalar da vardır.',
      'Normal bitiş, diğer oyuncuların her birinden 2 puan düşürür.',
      'Okey atarak ya da çifte bitmek 4, çifte okeyle bitmek 8 puan düşürür.',
      'Göstergenin aynısını ilk sıranda göstermek (“GÖSTER”) diğerlerinden 1’er puan düşürür.',
      'İstif biterse el berabere biter ve yeni el dağıtılır.',
    ],
  },
  {
    title: 'Maç sonu (Puanlı)',
    lines: [
      'Bir elin sonunda birinin puanı 0’a düşmüşse maç biter.',
      'Puanı en yüksek olan kazanır ve masanın ödülünü alır (masa ücreti × 4). Eşitlikte masa ücreti iade edilir.',
    ],
  },
];
