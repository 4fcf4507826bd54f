import { gameOptionValuesText } from '../../../core/catalog';
import { MAX_BID, MIN_BID } from './cards';

/** The rules shown at the table and in the guide. */
export const RULES: readonly { title: string; items: readonly string[] }[] = [
  {
    title: 'Dağıtım',
    items: [
      'Dört kişiyle ve 52’lik desteyle oynanır, herkes 13 kart alır.',
      'Dağıtan, her dağıtımda bir sağa geçer.',
      'Masa “Tekli” ise herkes kendi adına oynar, “Eşli” ise karşılıklı oturanlar eştir.',
    ],
  },
  {
    title: 'İhale',
    items: [
      `İhaleyi dağıtanın sağındaki oyuncu başlatır; sırası gelen ${MIN_BID} ile ${MAX_BID} arasında, son söylenenden büyük bir sayı söyler ya da pas der.`,
      'Pas diyen o dağıtımda bir daha ihaleye giremez; tek kalan oyuncu ihaleyi alır.',
      `İlk üç oyuncu pas derse dağıtan en az ${MIN_BID} söylemek zorundadır.`,
    ],
  },
  {
    title: 'Koz',
    items: [
      'Her masada ihale yapılır. İhaleli masada kozu ihaleyi alan seçer, “Koz hep maça” masasında koz her zaman maçadır.',
      'İlk eli ihaleyi alan açar, sonraki elleri bir önceki eli alan açar.',
      'Biri koz çakana kadar kozla el açılmaz; elinde yalnız koz kaldıysa açabilirsin.',
    ],
  },
  {
    title: 'Kart atmak',
    items: [
      'Açılan renkten kartın varsa o renge uyarsın.',
      'Ortadakinden büyük kartın varsa onu atmak zorundasın; ele koz çakıldıysa renge uyman yeter.',
      'Açılan renkten kartın yoksa koz atarsın; ortada koz varsa ve elindeki daha büyükse büyüğünü atarsın.',
      'Kozun da yoksa istediğin kartı atarsın.',
      'Eli en büyük koz, koz yoksa açılan rengin en büyüğü alır; sıralama A, K, Q, J, 10 … 2 şeklindedir.',
    ],
  },
  {
    title: 'Puan',
    items: [
      'Tekli oyunda ihaleyi alan, sözünü tutarsa aldığı el kadar artı, tutamazsa (batak) söylediği kadar eksi puan yazar.',
      'Diğer oyuncular aldıkları el kadar puan yazar.',
      'Eşli oyunda eşlerin elleri birlikte sayılır: ihaleyi alan takım sözünü tutarsa aldığı kadar artı, tutamazsa söylediği kadar eksi, diğer takım aldığı kadar yazar ve puan iki eşe de işlenir.',
    ],
  },
  {
    title: 'Maç sonu',
    items: [
      `Seçilen dağıtım sayısı (${gameOptionValuesText('batak', 'deals')}) dolunca puanı en yüksek olan kazanır ve ödülü alır (masa ücreti × 4).`,
      'Birinciler eşitse ödülü paylaşır, dördü de eşitse masa ücretleri geri verilir.',
      'Eşli masada kazanan takımın iki oyuncusu ödülü yarı yarıya alır, takımlar eşitse masa ücretleri geri verilir.',
    ],
  },
];
