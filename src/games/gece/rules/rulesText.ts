import { GECE_MAX_ROUNDS, GECE_PHASE_MS } from './roles';

/** The rules as the table and the guide show them. */
export const GECE_RULES: readonly { title: string; items: readonly string[] }[] = [
  {
    title: 'Roller',
    items: [
      'Oyun başında herkese gizli bir rol verilir. Rolünü kimseye söyleme.',
      '5–6 kişide 1, 7–9 kişide 2, 10 kişide 3 vampir vardır. Birer de Doktor ve Gözcü olur; kalanlar Köylü’dür.',
      'Genişletilmiş rollerde (7 kişi ve üstü) bir Köylü’nün yerini Avcı alır.',
      'Vampirler birbirini tanır. Öteki roller gizlidir.',
    ],
  },
  {
    title: `Gece (${GECE_PHASE_MS.night / 1000} sn)`,
    items: [
      'Vampirler birlikte bir kurban seçer, en çok seçilen ölür. Eşitlikte adaylardan biri, hiç seçim yoksa vampir olmayan rastgele biri ölür.',
      'Doktor bir kişiyi korur; kendini de koruyabilir. Aynı kişiyi iki gece üst üste koruyamaz.',
      'Gözcü bir oyuncunun rolünü öğrenir. Bunu yalnız o görür.',
      'Herkes seçimini yapınca ve vampirler anlaşınca gece erken biter.',
    ],
  },
  {
    title: 'Sabah ve tartışma',
    items: [
      'Sabah, gece ölen oyuncu duyurulur ve rolü açılır. Doktor onu koruduysa kimse ölmez.',
      'Gündüz sesli tartışılır. Yaşayanların yarısından çoğu “Oylamaya geç” düğmesine basarsa oylama erken başlar.',
      'Ölenler konuşamaz, oyunu izler.',
    ],
  },
  {
    title: `Oylama (${GECE_PHASE_MS.vote / 1000} sn)`,
    items: [
      'Yaşayan herkes bir kişiye oy verir; başkasına dokunarak verdiği oyu değiştirebilir. Kimse kendine oy veremez.',
      'En çok oy alan köyden çıkar ve rolü açılır. Eşitlikte ya da hiç oy verilmezse kimse çıkmaz.',
      'Herkes oy verince oylama erken biter.',
    ],
  },
  {
    title: 'Avcı',
    items: [
      `Gece ya da oylamayla ölen Avcı, ${GECE_PHASE_MS.hunter / 1000} saniye içinde yaşayan birini yanına alır. Seçmezse kimse ölmez.`,
      'Yanına aldığı oyuncunun rolü de açılır. Kazanan ancak ondan sonra belli olur.',
    ],
  },
  {
    title: 'Kim kazanır?',
    items: [
      'Bütün vampirler ölünce köy kazanır.',
      'Yaşayan vampirler, yaşayan öteki oyuncular kadar ya da onlardan çok olunca vampirler kazanır.',
      'Ölsen de takımın kazanınca sen de kazanırsın.',
      `${GECE_MAX_ROUNDS} geceyi aşan oyun berabere biter ve masa ücretleri geri verilir.`,
    ],
  },
  {
    title: 'Masadan ayrılmak',
    items: [
      'Ayrılan oyuncu ölmüş sayılır ama rolü açılmaz. Oyu sayılmaz ve ödül alamaz.',
      'Masa ücretini kaybeder, ayrıca ceza öder.',
    ],
  },
  {
    title: 'Ödül',
    items: [
      'Ödül, oyuna başlayan herkesin masa ücretinin toplamıdır.',
      'Kazanan takımdaki herkes ödülü eşit paylaşır. Ölenler de pay alır, ayrılanlar alamaz.',
    ],
  },
];
