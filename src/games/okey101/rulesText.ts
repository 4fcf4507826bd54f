/*
 * Builds a constant list of Turkish rule sections, each with a title, lines of text and, in some,
 * example tiles under a caption. The numbers are typed into the sentences, so a change to a
 * constant such as `OPEN_POINTS` or `HAND_MAX` doesn't reach them and has to be repeated here. The
 * same goes for the button names quoted in the text, such as “SERİ AÇ” and “İADE”, which match
 * labels at the table. Some numbers also depend on each other: 106 tiles less 22 for the starter,
 * 3 × 21 for the others and 1 indicator leave the 20 stated for the stock.
 */
import { type RulesSection, ruleTile } from '../tilekit/RulesSheet';

/**
 * Makes one group of two equal tiles by calling `ruleTile` twice with the same arguments, so
 * `pair('blue', 4)` gives two blue fours. Taking the parameter types from `ruleTile` keeps the two
 * signatures in step. The example for opening with pairs calls this five times and so shows 10
 * tiles, exactly the minimum of 5 pairs that its section states. With one call fewer, the picture
 * would contradict the text.
 */
const pair = (...face: Parameters<typeof ruleTile>) => [ruleTile(...face), ruleTile(...face)];

/** The rules of 101 Okey, as shown at the table and in the guide. */
export const RULES_101: readonly RulesSection[] = [
  {
    title: 'Amaç',
    lines: [
      'Elindeki taşları seri ve per yaparak masaya aç ve eli bitir.',
      'Her elin sonunda ceza puanı yazılır. Maç bitince cezası en az olan kazanır.',
    ],
  },
  {
    title: 'Dağıtım ve okey',
    lines: [
      'Oyun 106 taşla 4 kişi arasında oynanır. Herkes 21 taş alır; ele başlayan 22 taş alır ve çekmeden atar.',
      'Bir taş gösterge olarak açılır, istifte 20 taş kalır.',
      'Okey, göstergenin bir üstündeki taştır (13’ten sonra 1 gelir). Her taşın yerine geçer.',
      'Sahte okey, okey taşının kendisi olarak oynanır.',
    ],
    examples: [
      {
        caption: 'Gösterge sarı 5 ise okey sarı 6’dır.',
        groups: [[ruleTile('yellow', 5)], [ruleTile('yellow', 6, { isOkey: true })]],
      },
    ],
  },
  {
    title: 'Seri ve per',
    lines: [
      'Seri, aynı renkten en az 3 ardışık taştır. 101’de 13’ten sonra 1 gelmez.',
      'Per, aynı sayının farklı renklerde 3 ya da 4 taşıdır.',
    ],
    examples: [
      {
        caption: 'Seri (30 puan) ve per (21 puan)',
        groups: [
          [ruleTile('red', 9), ruleTile('red', 10), ruleTile('red', 11)],
          [ruleTile('black', 7), ruleTile('blue', 7), ruleTile('yellow', 7)],
        ],
      },
    ],
  },
  {
    title: 'Açmak',
    lines: [
      'Takozda aralarında boşluk bırakarak dizdiğin seri ve perler en az 101 puan ederse “SERİ AÇ” ile elini açarsın.',
      'En az 5 çiftin varsa (aynı renk, aynı sayı) elini “ÇİFT AÇ” ile de açabilirsin.',
      'Seri ve perle açan sonradan çift açamaz; çiftle açan çift eklemeyi sürdürür.',
    ],
    examples: [
      {
        caption: 'Çift açılış: 5 çift',
        groups: [pair('blue', 4), pair('red', 12), pair('black', 2), pair('yellow', 9), pair('red', 1)],
      },
    ],
  },
  {
    title: 'Sıra ve işlemek',
    lines: [
      'Oyun sağa doğru ilerler. Sıran gelince istiften ya da soldaki oyuncunun attığından bir taş alır, sonra bir taş atarsın.',
      'Atılanlardan aldığın taşı aynı turda masaya açman gerekir. Açamıyorsan “İADE” ile geri bırakırsın.',
      'Elini açtıktan sonra masadaki seri ve perlere taş ekleyebilirsin (“İŞLE”). Yeni seri ve perler için artık 101 gerekmez.',
    ],
  },
  {
    title: 'Bitiş ve ceza',
    lines: [
      'Son taşını atarak eli bitiren −101 yazar.',
      'Okey atarak, çiftten ya da aynı turda açıp bitirmek (kafa) −202; okey kafa ya da çiftten okeyle bitirmek −404 yazar.',
      'Elini hiç açmayan 202 yazar; bitiş katlıysa 404 ya da 808.',
      'Elini açan, kalan taşlarının toplamını yazar; çiftle açan iki katını. Eldeki okey 25 sayılır.',
      'Okeyle ya da çiftten bitişte açan herkes bu toplamın iki katını, çiftten okeyle bitişte dört katını yazar.',
      'İstif biterse eli kimse bitirmiş sayılmaz: açan elindekini, açmayan 202 yazar.',
    ],
  },
  {
    title: 'Maç sonu',
    lines: [
      '“Eşli” masada eşin karşında oturur ama herkes kendi puanını yazar ve kendisi için kazanır.',
      'Seçilen el sayısı tamamlanınca toplam cezası en az olan kazanır ve masanın ödülünü (masa ücreti × 4) alır. Beraberlikte masa ücretleri geri ödenir.',
      'Oyun bitmeden masadan kalkan oyuncu masa ücretini kaybeder, ayrıca ceza öder.',
    ],
  },
];
