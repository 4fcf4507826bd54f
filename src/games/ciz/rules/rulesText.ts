import { GAMES, gameOptionValuesText } from '../../../core/catalog';

/** The rules as the table and the guide show them. */
export const RULES: readonly { title: string; items: readonly string[] }[] = [
  {
    title: 'Oyun',
    items: [
      `${GAMES.ciz.minPlayers}–${GAMES.ciz.seats} kişiyle oynanır. Her turda herkes sırayla bir kez çizer.`,
      `Tur sayısı masa ayarlarından seçilir: ${gameOptionValuesText('ciz', 'rounds')}. Son turdan sonra puanı en yüksek olan kazanır.`,
      'Masada sesli sohbet vardır ama yalnız yazılan tahminler sayılır.',
    ],
  },
  {
    title: 'Çizen',
    items: [
      'Üç kelimeden birini 10 saniye içinde seçersin. Seçmezsen ilk kelime gelir.',
      '8 renk, 3 kalınlık, silgi, geri alma ve temizleme senin elindedir.',
      'Harf ve rakam çizme, kelimeyi söyleme. Yazdığın mesajda da kelime geçemez.',
    ],
  },
  {
    title: 'Tahmin',
    items: [
      'Tahminini yazıp gönder. Büyük küçük harf ve baştaki, sondaki boşluklar fark etmez.',
      'Doğru tahminini kimse göremez; diğerleri yalnız bildiğini öğrenir. Yanlış tahminler sohbette görünür.',
      'Tahminin bir harf farklıysa “çok yakın” diye işaretlenir. Bunu yalnız sen görürsün.',
      'Kelimeyi bilince çizim bitene kadar yazamazsın.',
      'Herkes bilince çizim erken biter ve kelime herkese gösterilir.',
    ],
  },
  {
    title: 'İpucu',
    items: [
      'Sürenin yarısında ve dörtte üçünde herkese birer harf açılır. Kısa kelimelerde daha az harf açılır.',
      'Her çizimde bir kez, ipucu düğmesiyle yalnız kendine bir harf açabilirsin. O çizimde alacağın puan yarıya iner.',
    ],
  },
  {
    title: 'Puan',
    items: [
      'İlk bilen 100, ikinci 80, üçüncü 60, sonrakiler 40 puan alır.',
      'Çizen, her bilen oyuncu için 25 puan alır. Kimse bilmezse puan alamaz.',
    ],
  },
  {
    title: 'Kazanan ve ödül',
    items: [
      'Turlar bitince puanı en yüksek olan kazanır. Eşitlikte ödül paylaşılır.',
      'Ödül, oyuna başlayan herkesin masa ücretinin toplamıdır.',
      'Ayrılan oyuncu sıradan çıkar ve ödül alamaz. Masa ücretini kaybeder, ayrıca ceza öder.',
      'Çizen ayrılırsa çizim biter.',
      'Masada iki kişiden az kalırsa oyun biter ve kalanlardan puanı en yüksek olan kazanır.',
    ],
  },
];
