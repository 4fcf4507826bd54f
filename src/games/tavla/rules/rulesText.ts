import { gameOptionValuesText } from '../../../core/catalog';

/** The rules shown at the table and in the guide. */
export const TAVLA_RULES: readonly { title: string; items: readonly string[] }[] = [
  {
    title: 'Amaç',
    items: [
      'İki oyuncu, 24 haneli tahtada 15’er taşla oynar. Son 6 hane oyuncunun evidir.',
      'Taşlarını zarla evine getirir, sonra toplarsın. Bütün taşlarını ilk toplayan eli kazanır.',
    ],
  },
  {
    title: 'Kim başlar?',
    items: [
      'Her elin başında iki oyuncu için birer zar kendiliğinden atılır. Eşitlikte yeniden atılır.',
      'Büyük atan başlar ve ilk hamlesini bu iki zarla oynar.',
    ],
  },
  {
    title: 'Zar ve hamle',
    items: [
      'Sıran gelince zarları atarsın. İki zarı ayrı ayrı, tek taşla ya da iki taşla oynarsın.',
      'Çift atarsan (örneğin 4-4) o sayıyı dört kez oynarsın.',
      'Rakibin 2 ya da daha çok taşının durduğu hane “kapı”dır; oraya taş konmaz.',
      'İki zar da oynanabiliyorsa ikisini de oynamak zorundasın.',
      'Zarlardan yalnız biri oynanabiliyorsa ve tek başına ikisi de olabiliyorsa büyük olanı oynarsın.',
      'Oynayacak hamlen yoksa sıra rakibine geçer.',
    ],
  },
  {
    title: 'Kırma',
    items: [
      'Rakibin tek duran taşına “açık taş” denir. Üstüne gelirsen taşı kırar, ortaya gönderirsin.',
      'Kırık taşı olan oyuncu, başka taş oynamadan önce onu rakibin evine sokmak zorundadır.',
      'Kırık taş giremiyorsa sıra rakibe geçer.',
    ],
  },
  {
    title: 'Toplama',
    items: [
      '15 taşın da evine girince taş toplamaya başlarsın.',
      'Zar, gösterdiği hanedeki taşı toplar.',
      'O hanede taşın yoksa daha üst hanedeki bir taşı evin içinde oynarsın.',
      'Üst hanelerde de taşın yoksa büyük zar en üstteki taşını toplar.',
    ],
  },
  {
    title: 'Puan ve maç',
    items: [
      'Eli kazanan 1 puan alır.',
      'Rakip hiç taş toplayamadan biten el marstır ve 2 puan getirir.',
      `Maçın hedefine (${gameOptionValuesText('tavla', 'target')} puan) ilk ulaşan maçı ve ödülü kazanır (masa ücreti × 2).`,
      'Katlama zarı yoktur.',
    ],
  },
];
