import { EASY_WORDS, HARD_WORDS } from '../../src/games/ciz/rules/words';

/**
 * Words that can be taken for one another, a kind on each line. In the game's lists they stand together: a kind goes from
 * one word to another, there and perhaps again further on. What is like nothing else has no kind.
 */
const KINDS = `
elma-turp
ekmek-börek, mantı-limonata, muz kabuğu-düğün pastası, balık ekmek-dondurma külahı
kedi-ejderha, bukalemun-mamut, köpek balığı-uğur böceği, deve kuşu-muhabbet kuşu
göz-kemik
kapı-fırın, dolap-dolap, avize-şömine
tencere-kova, oklava-mikser
süpürge-sepet, fener-kürek, tırmık-kerpeten
telefon-klavye, hoparlör-uydu, çamaşır makinesi-kum saati
kalem-gazete, pasaport-diploma
çanta-mayo, gelinlik-fermuar
güneş-gökkuşağı, gezegen-gezegen
dağ-ada, yanardağ-tünel
ağaç-orman, palmiye-palmiye, yosun-kozalak, çam ağacı-ağaç ev
araba-tekerlek, vinç-fayton, yarış arabası-çöp kamyonu
gitar-flüt, akordeon-mızıka
salıncak-kaydırak, lunapark-trambolin
kukla-bebek, dev-kardan adam
ev-çeşme, tiyatro-hamam
doktor-uzaylı, avukat-itfaiyeci
`;

const ALL_WORDS = [...EASY_WORDS, ...HARD_WORDS];

const kinds = KINDS.trim()
  .split('\n')
  .map((kind) =>
    kind.split(', ').flatMap((span) => {
      const [from, to] = span.split('-').map((word) => ALL_WORDS.indexOf(word));
      return ALL_WORDS.slice(from, to + 1);
    }),
  );

/** The words of the same kind, itself among them; none for a word that is like no other. */
export const kindOf = (word: string): readonly string[] => kinds.find((kind) => kind.includes(word)) ?? [];
