/**
 * Holds the places that a match can be about and turns a table's list option into one of three
 * selections. The raw option goes through normalizePlaceList first, and placesFor then returns the
 * matching places, from which a new match draws its secret. Lookups by id use a map over both
 * lists, whichever list the table chose. An id must therefore be unique across the two lists and
 * stay unchanged while stored matches use it.
 */
export interface CasusPlace {
  /** Stored matches and guesses refer to the place by this id. */
  id: string;
  name: string;
}

/** The place list of a table: İstanbul, the world, or both */
export type CasusPlaceListId = 0 | 1 | 2;

/**
 * Selected by 0, which is also the fallback. A new match picks its secret by index, so reordering
 * entries changes which place a given random number yields.
 */
export const ISTANBUL_PLACES: readonly CasusPlace[] = [
  { id: 'kapalicarsi', name: 'Kapalıçarşı' },
  { id: 'vapur', name: 'Vapur' },
  { id: 'kizkulesi', name: 'Kız Kulesi' },
  { id: 'galatakulesi', name: 'Galata Kulesi' },
  { id: 'ayasofya', name: 'Ayasofya' },
  { id: 'misircarsisi', name: 'Mısır Çarşısı' },
  { id: 'metrobus', name: 'Metrobüs' },
  { id: 'buyukada', name: 'Büyükada' },
  { id: 'balat', name: 'Balat' },
  { id: 'kadikoy', name: 'Kadıköy' },
  { id: 'ortakoy', name: 'Ortaköy' },
  { id: 'marmaray', name: 'Marmaray' },
  { id: 'sultanahmet', name: 'Sultanahmet' },
  { id: 'topkapisarayi', name: 'Topkapı Sarayı' },
  { id: 'dolmabahce', name: 'Dolmabahçe' },
  { id: 'yerebatan', name: 'Yerebatan Sarnıcı' },
  { id: 'rumelihisari', name: 'Rumeli Hisarı' },
  { id: 'taksimmeydani', name: 'Taksim Meydanı' },
  { id: 'istiklal', name: 'İstiklal Caddesi' },
  { id: 'eminonu', name: 'Eminönü' },
  { id: 'galatakoprusu', name: 'Galata Köprüsü' },
  { id: 'bogazkoprusu', name: 'Boğaz Köprüsü' },
  { id: 'camlicatepesi', name: 'Çamlıca Tepesi' },
  { id: 'gulhaneparki', name: 'Gülhane Parkı' },
  { id: 'haydarpasa', name: 'Haydarpaşa Garı' },
  { id: 'tramvay', name: 'Nostaljik Tramvay' },
  { id: 'maraton', name: 'İstanbul Maratonu' },
  { id: 'lalefestivali', name: 'Lale Festivali' },
];

export const WORLD_PLACES: readonly CasusPlace[] = [
  { id: 'hastane', name: 'Hastane' },
  { id: 'okul', name: 'Okul' },
  { id: 'banka', name: 'Banka' },
  { id: 'otel', name: 'Otel' },
  { id: 'lokanta', name: 'Lokanta' },
  { id: 'muze', name: 'Müze' },
  { id: 'sinema', name: 'Sinema' },
  { id: 'tiyatro', name: 'Tiyatro' },
  { id: 'kutuphane', name: 'Kütüphane' },
  { id: 'dugunsalonu', name: 'Düğün Salonu' },
  { id: 'berber', name: 'Berber' },
  { id: 'firin', name: 'Fırın' },
  { id: 'eczane', name: 'Eczane' },
  { id: 'supermarket', name: 'Süpermarket' },
  { id: 'hamam', name: 'Hamam' },
  { id: 'sporsalonu', name: 'Spor Salonu' },
  { id: 'stadyum', name: 'Stadyum' },
  { id: 'hayvanat', name: 'Hayvanat Bahçesi' },
  { id: 'lunapark', name: 'Lunapark' },
  { id: 'sirk', name: 'Sirk' },
  { id: 'plaj', name: 'Plaj' },
  { id: 'kayakmerkezi', name: 'Kayak Merkezi' },
  { id: 'havaalani', name: 'Havaalanı' },
  { id: 'ucak', name: 'Uçak' },
  { id: 'tren', name: 'Tren' },
  { id: 'yolcugemisi', name: 'Yolcu Gemisi' },
  { id: 'korsangemisi', name: 'Korsan Gemisi' },
  { id: 'denizalti', name: 'Denizaltı' },
  { id: 'uzayistasyonu', name: 'Uzay İstasyonu' },
  { id: 'kutupistasyon', name: 'Kutup İstasyonu' },
];

/**
 * Selected by 2. An id present in both lists would appear twice here, and the state check reports
 * repeated ids in a match.
 */
const ALL_PLACES: readonly CasusPlace[] = [...ISTANBUL_PLACES, ...WORLD_PLACES];

/**
 * Removing a place makes isKnownPlace reject its id, so a stored match that lists it would fail
 * the state check.
 */
const NAMES = new Map(ALL_PLACES.map(({ id, name }) => [id, name]));

/**
 * Accepts numeric text as well as numbers: '2' becomes 2, while undefined, 'abc', 1.5 and 7 all
 * become 0.
 */
export function normalizePlaceList(value: unknown): CasusPlaceListId {
  const list = Number(value);
  return list === 1 || list === 2 ? list : 0;
}

/**
 * Compares strictly without converting, so the text '1' would select the İstanbul list. Pass a
 * value from normalizePlaceList.
 */
export function placesFor(list: unknown): readonly CasusPlace[] {
  if (list === 1) return WORLD_PLACES;
  return list === 2 ? ALL_PLACES : ISTANBUL_PLACES;
}

export const isKnownPlace = (id: string) => NAMES.has(id);

/**
 * An id that is no longer known is shown as it is, so old records still display something; a
 * missing id gives empty text.
 */
export const casusPlaceName = (id: string | null | undefined) => (id ? (NAMES.get(id) ?? id) : '');
