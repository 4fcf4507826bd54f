import { choicesInWords } from '../../../core/catalog';

/** The rules as the table and the guide show them. */
export const CASUS_RULES: readonly { title: string; items: readonly string[] }[] = [
  {
    title: 'Amaç',
    items: [
      'Casus dışında herkes aynı gizli yeri görür. İki casuslu masada casuslar birbirini tanımaz.',
      'Oyuncular casusu bulmaya, casus da gizli yeri anlamaya çalışır.',
      'Casus, olası yerlerin listesini görür ve elediği yerlerin üstünü çizebilir.',
    ],
  },
  {
    title: 'Sorular',
    items: [
      `Herkes 10 saniye kartına bakar. Sonra ${choicesInWords('casus', 'time')} dakikalık soru süresi başlar.`,
      'Sırası gelen, bir oyuncu seçer ve sorusunu sesli sorar. Sorulan cevap verip “Cevapladım”a basar; sonra o sorar.',
      'Kimse, az önce kendisine soru sorana hemen geri soramaz.',
      'Oyuncu seçmek ya da cevaplamak 45 saniyeyi geçerse sıra ilerler. Bir oyunda en çok 12 soru sorulur.',
    ],
  },
  {
    title: 'Oylama',
    items: [
      'Birinden şüphelenirsen oylama iste; isteğini geri de alabilirsin. Oyundakilerin yarısı isteyince oylama başlar.',
      'Süre ya da 12 soru bitince son oylama yapılır. Soru süresi oylamalarda da işler.',
      'Oylama 30 saniye sürer, herkes oy verince erken biter. Kimse kendine oy veremez; verdiğin oyu değiştirebilirsin.',
      'Tek başına en çok oyu alanın kartı açılır. Casus değilse casuslar kazanır.',
      'Eşitlikte sorulara dönülür. Son oylamadaki eşitlikte ise casuslar kazanır.',
    ],
  },
  {
    title: 'Casus',
    items: [
      'Casus, sorular sürerken yeri tahmin edebilir. Bilirse casuslar, bilemezse oyuncular kazanır.',
      'Oylamada yakalanan casusun 30 saniyede tek bir tahmin hakkı vardır. Bilirse casuslar kazanır.',
      'Bilemeyen casus oyundan çıkar. Başka casus varsa kalan süreyle sorulara dönülür, yoksa oyuncular kazanır.',
    ],
  },
  {
    title: 'Masadan ayrılan',
    items: [
      'Ayrılan oyuncu sıradan çıkar ve ödül alamaz. Ayrılan casus yakalanmış sayılır, tahmin hakkı da olmaz.',
      'Oyunda casus olmayan en az 2 kişi kalmazsa casuslar kazanır.',
    ],
  },
  {
    title: 'Ödül',
    items: [
      'Ödül, oyuna başlayan herkesin masa ücretinin toplamıdır. Kazanan taraf eşit paylaşır; yakalanan casus da pay alır.',
    ],
  },
];
