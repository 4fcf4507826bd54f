import { gameOptionValuesText } from '../../../core/catalog';
import { CASUS_CARD_MS, CASUS_LAST_CHANCE_MS, CASUS_MAX_QUESTIONS, CASUS_STEP_MS, CASUS_VOTE_MS } from './limits';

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
      `Herkes ${CASUS_CARD_MS / 1000} saniye kartına bakar. Sonra ${gameOptionValuesText('casus', 'time')} dakikalık soru süresi başlar.`,
      'Sırası gelen, bir oyuncu seçer, sorusunu sesli sorar ya da masa sohbetine yazar. Sorulan cevap verip “Cevapladım”a basar; sonra o sorar.',
      'Kimse, az önce kendisine soru sorana hemen geri soramaz.',
      `Oyuncu seçmek ya da cevaplamak ${CASUS_STEP_MS / 1000} saniyeyi geçerse sıra ilerler. Bir oyunda en çok ${CASUS_MAX_QUESTIONS} soru sorulur.`,
    ],
  },
  {
    title: 'Oylama',
    items: [
      'Birinden şüphelenirsen oylama iste; isteğini geri de alabilirsin. Oyundakilerin yarısı isteyince oylama başlar.',
      `Süre ya da ${CASUS_MAX_QUESTIONS} soru bitince son oylama yapılır. Soru süresi oylamalarda da işler.`,
      `Oylama ${CASUS_VOTE_MS / 1000} saniye sürer, herkes oy verince erken biter. Kimse kendine oy veremez; verdiğin oyu değiştirebilirsin.`,
      'Tek başına en çok oyu alanın kartı açılır. Casus değilse casuslar kazanır.',
      'Eşitlikte sorulara dönülür. Son oylamadaki eşitlikte ise casuslar kazanır.',
    ],
  },
  {
    title: 'Casus',
    items: [
      'Casus, sorular sürerken yeri tahmin edebilir. Bilirse casuslar, bilemezse oyuncular kazanır.',
      `Oylamada yakalanan casusun ${CASUS_LAST_CHANCE_MS / 1000} saniyede tek bir tahmin hakkı vardır. Bilirse casuslar kazanır.`,
      'Bilemeyen casus oyundan çıkar. Başka casus varsa kalan süreyle sorulara dönülür, yoksa oyuncular kazanır.',
    ],
  },
  {
    title: 'Masadan ayrılan',
    items: [
      'Ayrılan oyuncu sıradan çıkar ve ödül alamaz. Masa ücretini kaybeder, ayrıca ceza öder.',
      'Ayrılan casus yakalanmış sayılır, tahmin hakkı da olmaz.',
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
