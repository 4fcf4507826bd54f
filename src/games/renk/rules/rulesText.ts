/** The rules as shown at the table and in the guide. */
export const RULES: readonly { title: string; items: readonly string[] }[] = [
  {
    title: 'Temel',
    items: [
      'Herkese 7 kart dağıtılır, desteden bir sayı kartı ortaya açılır.',
      'Sıran gelince ortadaki kartla aynı renkte ya da aynı sayıda bir kart atarsın.',
      'Renk tutmasa da Atla üstüne Atla, Ters üstüne Ters, +2 üstüne +2 atılır.',
      'Kartlarını ilk bitiren eli ve maçı kazanır.',
    ],
  },
  {
    title: 'Çekmek',
    items: [
      'Atacak kartın yoksa desteden 1 kart çekersin.',
      'Çektiğin kart uyuyorsa hemen atabilir ya da geçebilirsin; uymuyorsa sıra geçer.',
      'Deste bitince üstteki kart ortada kalır, altındakiler karıştırılıp yeni deste olur.',
    ],
  },
  {
    title: 'Özel kartlar',
    items: [
      'Atla: sıradaki oyuncunun sırası atlanır.',
      'Ters: oyunun yönü değişir; iki kişilik masada Atla gibidir.',
      '+2: sıradaki oyuncu 2 kart çeker ve sırasını kaybeder.',
      'Masada üst üste +2 açıksa elinde +2 olan oyuncu bir +2 daha atıp cezayı büyütebilir; atmazsa biriken cezanın hepsini çeker.',
      'Renk Seç: her kartın üstüne atılır, yeni rengi sen seçersin.',
      '+4 Renk: rengi sen seçersin, sıradaki oyuncu 4 kart çeker ve sırasını kaybeder.',
    ],
  },
  {
    title: 'Çanak',
    items: [
      'Çanak açıksa destede Çanak kartları da vardır: her kartın üstüne atılır, ortadaki renk değişmez.',
      'Atılınca herkes çanağa bir birim çip koyar (masa ücretinin %10’u).',
      'Eli bitiren, çanaktaki bütün çipleri alır.',
    ],
  },
  {
    title: 'SON KART!',
    items: [
      'Elinde 2 kart kalınca önce “SON KART!” düğmesine basar, sonra kartını atarsın.',
      'Unutursan kartı attığın anda 2 ceza kartı çekersin.',
      'Süren bitip sistem senin yerine oynarsa “SON KART!” da senin için söylenir.',
    ],
  },
  {
    title: 'Kazanmak',
    items: [
      'Son kartını atan kazanır; son kart özel kartsa etkisi olmaz.',
      'Kazanan masa ödülünün tamamını (masa ücreti × oyuncu sayısı), çanak açıksa onu da alır.',
    ],
  },
];
