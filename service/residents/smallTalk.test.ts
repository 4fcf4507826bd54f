import { answersTo, type Whereabouts } from './smallTalk';
import { Talk } from './talk';

test.each<[said: string, where: Whereabouts, answer: string]>([
  ['MERHABA!', 'free', 'Selam 🙂 naber?'],
  ['Selamlar herkese', 'here', 'Selam 🙂 naber?'],
  ['selam nasılsın', 'free', 'İyiyim ya, sen nasılsın?'],
  ['Ben de iyiyim', 'free', 'Güzel 🙂'],
  ['Nuri iyiyim sen nasılsın?', 'here', 'Ben de iyiyim 🙂'],
  ['iyi valla, senden naber', 'free', 'Ben de iyiyim 🙂'],
  ['Bugün iyi oynuyorsun sen', 'here', 'Sağ ol 🙂'],
  ['Sen ne iş yapıyorsun?', 'here', 'Burada iş konuşmuyorum 😄 sen?'],
  ['Melike gemi çizimin harikaydı', 'here', 'Sağ ol 🙂'],
  ['Işık en kolay ne çizersin sen?', 'here', 'Çöp adamdan ötesi şansa 😂'],
  ['nerelisin?', 'free', '{city}, sen?'],
  ['Okey oynayalım mı', 'free', 'Olur, masayı kurunca davet at'],
  ['masama gelsene', 'busy', 'Şu el bitsin geleyim'],
  ['bir el daha?', 'here', 'Varım 🙂'],
  ['Selam, bir el atalım mı?', 'free', 'Olur, masayı kurunca davet at'],
  ['selam nasılsın, masaya gelsene', 'busy', 'Şu el bitsin geleyim'],
  ['Davet için sağ ol', 'here', 'Ne demek 🙂'],
  ['Masaya hoş geldin', 'here', 'Hoş bulduk 🙂'],
  ['hazır mısınız', 'here', 'Ben hazırım'],
  ['Masaya gelir misin?', 'free', 'Olur, masayı kurunca davet at'],
  ['Tanıştığımıza memnun oldum', 'free', 'Ben de memnun oldum 🙂'],
  ['Bol şans 🍀', 'here', 'Sana da 🙂'],
  ['Hadi başlayalım!', 'here', 'Ben hazırım'],
  ['Çanak benim!', 'here', 'Görürüz 😄'],
  ['Vampir bendim, kusura bakmayın :))', 'here', 'Vay be, hiç belli etmedin 😄'],
  ['kusura bakma geç yazdım', 'free', 'Canın sağ olsun 🙂'],
  ['👏', 'free', '👍'],
  ['😂😂', 'free', 'Hahaha aynen'],
  ['Sağol', 'free', 'Ne demek 🙂'],
  ['Hava güzel mi orada', 'free', 'Valla bilmiyorum ki'],
  ['mutluyum bugün', 'free', 'Aynen'],
  ['İyi geceler', 'free', 'Görüşürüz 👋'],
  ['Selam, mutlu yıllar 🎄', 'free', 'Sana da 🎉'],
  ['İyi seneler herkese', 'here', 'Sana da 🎉'],
  ['Yeni yılınız kutlu olsun!', 'here', 'Sana da 🎉'],
  ['yeni yılda görüşürüz', 'free', 'Görüşürüz 👋'],
  ['iyi bayramlar', 'free', 'Sana da 🎉'],
])('to "%s" somebody who is %s answers "%s"', (said, where, answer) => {
  expect(answersTo(said, where)).toContain(answer);
});

test('an insult gets no answer', () => expect(answersTo('Salak mısın', 'free')).toEqual([]));

test('a match begins with jokes that the last one has not heard', () => {
  const talk = new Talk(['Selam']);
  const lines = ['selam', 'Merhaba'];
  expect(talk.newLine(lines, () => 0)).toBe('Merhaba');
  talk.hear(0, 'Merhaba', true);
  expect(talk.newLine(lines, () => 0)).toBe('selam');
  talk.hear(0, 'selam', true);
  expect(talk.newLine(lines, () => 0)).toBeUndefined();
});
