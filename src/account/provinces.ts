import { foldSearch } from '../core/turkish';

/** The 81 provinces in Turkish alphabetical order. A chosen name is stored and sent as spelled here. */
export const TR_CITIES: readonly string[] = (
  'Adana,Adıyaman,Afyonkarahisar,Ağrı,Aksaray,Amasya,Ankara,Antalya,Ardahan,Artvin,Aydın,Balıkesir,Bartın,Batman,' +
  'Bayburt,Bilecik,Bingöl,Bitlis,Bolu,Burdur,Bursa,Çanakkale,Çankırı,Çorum,Denizli,Diyarbakır,Düzce,Edirne,Elazığ,' +
  'Erzincan,Erzurum,Eskişehir,Gaziantep,Giresun,Gümüşhane,Hakkari,Hatay,Iğdır,Isparta,İstanbul,İzmir,Kahramanmaraş,' +
  'Karabük,Karaman,Kars,Kastamonu,Kayseri,Kırıkkale,Kırklareli,Kırşehir,Kilis,Kocaeli,Konya,Kütahya,Malatya,Manisa,' +
  'Mardin,Mersin,Muğla,Muş,Nevşehir,Niğde,Ordu,Osmaniye,Rize,Sakarya,Samsun,Siirt,Sinop,Sivas,Şanlıurfa,Şırnak,' +
  'Tekirdağ,Tokat,Trabzon,Tunceli,Uşak,Van,Yalova,Yozgat,Zonguldak'
).split(',');

/** Returns the provinces whose name contains the text, ignoring case and diacritics. */
export function findProvinces(search: string): readonly string[] {
  const foldedQuery = foldSearch(search);
  return foldedQuery === '' ? TR_CITIES : TR_CITIES.filter((name) => foldSearch(name).includes(foldedQuery));
}
