/*
 * Supplies the Turkish phrases that residents write in chat, one list per occasion.
 * `ResidentInteractions` decides when an occasion has come and hands over the whole list. Its
 * placeholders are then filled in, `RecentLines` picks one entry, and `inTypingStyle` adapts that
 * to the resident. `CONFESSIONS` is looked up by role and then outcome, and a pair without an
 * entry means that the resident confesses nothing.
 */
import type { ResidentLines } from '../smallTalk';

export const GREETINGS = ['Selam', 'Herkese selam', 'Merhaba 🙂', 'Selam, kolay gelsin', 'Bol şans', 'Selam, naber?'];
export const WELCOMES = ['Hoş geldin', 'Selam, hoş geldin 🙂', 'Hoş geldin, iyi oyunlar'];
export const INVITED_ARRIVAL_LINES = ['Davet için sağ ol 🙂', 'Geldim!', 'Selam, hazırım'];
/**
 * Said at most once per table, and only in games with voice.
 */
export const NO_VOICE_EXCUSES = [
  'Mikrofonum bozuk, oyunda da sohbetten yazacağım',
  'Evde uyuyan var, konuşamam. Sohbete yazarım 🙂',
  'Benden ses çıkmaz, oyunda sohbete bakın 💬',
  'Ben yazarak oynuyorum, sohbeti açık tutun',
];
/**
 * With no change in readiness, reminders come after about 5, 15 and 45 simulated seconds.
 */
export const ASK_TO_START_LINES = [
  'Hepimiz hazırız, başlatabilirsin 🙂',
  'Başlatalım mı?',
  'Hadi başlat, heyecanlandım 😄',
  'Kimi bekliyoruz? Başlayalım',
  'Tamamız bence, bas düğmeye 🙂',
  'Başlat gitsin, gelen sonra gelir',
];
/**
 * Also used when the speaker lost but no person won, so the lines have to suit winners and losers.
 */
export const REMATCH_OFFER_LINES = [
  'Güzel maçtı, bir daha?',
  'Ben varım, bir el daha?',
  'Heyecanlıydı ya, devam edelim',
  'Kalkmayın, bir el daha çevirelim 😄',
  'Bir tur daha dönelim mi?',
  'Çayımı tazeledim, hazırım ☕',
];
/** Said by a resident who has lost to a person. */
export const CONGRATULATIONS = [
  'Tebrikler 👏 devam mı?',
  'Helal, güzel kazandın 👏 rövanş?',
  'Tebrikler, hak ettin 👏',
];
/** What residents who were vampires or spies say after the match, by role and outcome. */
export const CONFESSIONS: Partial<Record<string, Partial<Record<string, ResidentLines>>>> = {
  vampire: {
    win: [
      'Vampir bendim, hiç mi şüphelenmediniz 😏',
      'Köyünüz çok lezzetliydi, sağ olun 🧛',
      'Gözünüzün içine baka baka yedim sizi 😄',
      'Masum rolü yaparken çok zorlandım 😅',
    ],
    lose: [
      'Nasıl anladınız vampir olduğumu ya 😅',
      'Bir gece daha verseydiniz bitiyordu işiniz',
      'Yakaladınız beni, helal olsun 👏',
      'Yüzümden mi anladınız, hemen buldunuz 🧛',
    ],
  },
  spy: {
    win: [
      'Yeri bilmeden konuştum durdum, ter döktüm 😅',
      'Casus bendim, iyi kıvırdım değil mi 😏',
      'Bir ara bittim dedim, yine yırttım 😄',
    ],
    lose: ['Nerede olduğumuzu hiç anlamadım ki 😅', 'Tek yanlış cevap yaktı beni', 'Yakaladınız, iyi dinlemişsiniz 👏'],
  },
};
export const PARTINGS = [
  'Güzel eldi, ben kaçtım',
  'Yine oynarız, görüşürüz',
  'Benden bu kadar, iyi oyunlar',
  'Eyvallah, görüşürüz 👋',
];
/**
 * Used both at tables and in private chats, so no line should mention the place.
 */
export const GIFT_THANKS = ['Çok teşekkür ederim 🌹', 'Ya ne incesin, sağ ol!', 'Günümü güzelleştirdin 🙂'];
/**
 * Skipped when the sender has recently written something sad, because that gets the answer
 * instead.
 */
export const PHOTO_THANKS = ['Foto için sağ ol 🙂', 'Fotoyu gördüm, sağ ol 🙂', 'Foto geldi, teşekkürler'];
