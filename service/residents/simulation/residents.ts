import { CONTENT_DEFAULTS, LEAGUES } from '../../../src/core/contentDefaults';
import { xpForLevel } from '../../../src/core/progression';
import { type Rng, shuffleWith } from '../../../src/games/random';
import { TERMS_VERSION } from '../../config';
import { facePhotoPath, getFacePhotoNumbers, randomAgeForPhoto } from '../../faces';
import { weekResultsOf } from '../../league';
import { newAccount } from '../../players';
import { addMatchToProgress } from '../../progress';
import type { Service } from '../../service';
import type { Account } from '../../state';

const WOMEN =
  'Işıl,Şeyma,Gülşen,Çağla,İlknur,Nihal,Tuğçe,Ebru,Defne,Aslı,Sibel,Yağmur,Pınar,Nazlı,Özge,Şirin,Beyza,Hande,Gizem,İrem,Ceren,Nurgül,Ayça,Melike'.split(
    ',',
  );
const MEN =
  'Çağrı,Oğuzhan,Barış,İlker,Şükrü,Yiğit,Umut,Kaan,Cihan,Doğan,Ferhat,Gökhan,Selçuk,Tarık,Uğur,Yalçın,Erdinç,Işık,Rıfat,Sinan,Koray,Nuri,Özgür,Cem'.split(
    ',',
  );
const SURNAMES = 'Yıldız,Şahin,Öztürk,Aydın,Çelik,Koç,Kılıç,Güneş,Işık,Doğan,Ünal,Bozkurt,Erdoğdu,Taş'.split(',');
const CITIES =
  'İstanbul,İstanbul,İstanbul,İzmir,İzmir,Ankara,Ankara,Bursa,Antalya,Adana,Eskişehir,Muğla,Trabzon,Gaziantep,Samsun,Balıkesir,Denizli,Tekirdağ,Iğdır,Şanlıurfa,Elazığ,Kırklareli,Çanakkale,Mersin'.split(
    ',',
  );
const BIOS = [
  'Çay demli, taşlar hazır.',
  'Akşamları iki el atarım, fazlasına söz vermem 🙂',
  'Okeyde şans, tavlada akıl.',
  'Kedimle birlikte oynuyoruz.',
  'Kaybedince küsmem, kazanınca övünmem.',
  'Eşli masada iyi anlaşırız.',
  'Vardiyadan çıkınca buradayım.',
  'Sohbet güzelse el uzasın.',
  'Pişti ustası, batakta çırak.',
  'İyi oyun, güzel insanlar.',
];

/** One bio fits only residents from these cities, and another one only older residents. */
const AEGEAN = ['İzmir', 'Muğla', 'Denizli', 'Balıkesir', 'Çanakkale'];
const biosFor = (age: number, city: string) => [
  ...BIOS,
  ...(AEGEAN.includes(city) ? ['Ege’den selamlar 🌊'] : []),
  ...(age > 51 ? ['Torunlar uyuyunca masaya geçerim.'] : []),
];

const DAY = 24 * 3_600_000;
const YEAR = 365 * DAY;
const leagueFloors = LEAGUES.map((league) => CONTENT_DEFAULTS.progress.leagueFloors[league]);
/** The points at which each league begins, and an upper limit for residents in the last one. */
const BOUNDS = [...leagueFloors, leagueFloors.at(-1)! * 1.5];

/**
 * Derives a resident's standing from their id: the integer part is the league, the fraction their place in it. Most are
 * in the first leagues, and a few in the last.
 */
const standingOf = (id: string) => LEAGUES.length * ((Number(id.slice(0, 7)) % 100) / 100) ** 2;

const pick = <Value>(list: readonly Value[], rng: Rng) => list[Math.floor(rng() * list.length)];
const between = (min: number, max: number, rng: Rng) => min + Math.floor(rng() * (max - min + 1));

/** Creates residents who differ in league, sex, age and city. */
export function newResidents(count: number, rng: Rng): Account[] {
  const women = shuffleWith(WOMEN, rng);
  const men = shuffleWith(MEN, rng);
  return Array.from({ length: count }, (_, index) => {
    const isWoman = index % 2 === 0;
    const names = isWoman ? women : men;
    const firstName = names[(index >> 1) % names.length];
    const nameStyle = rng();
    const surname = pick(SURNAMES, rng);
    const hasSurname = index >> 1 >= names.length || nameStyle < 0.3;
    const name = hasSurname ? `${firstName} ${surname}` : nameStyle < 0.5 ? `${firstName} ${surname[0]}.` : firstName;

    // The ids don't depend on chance, so residents who are already stored aren't added again. Other players see only
    // the first seven digits, which are different for each resident, because 7,654,321 and 9,000,000 have no common
    // factor.
    const id = `${1_000_000 + (((index + 1) * 7_654_321) % 9_000_000)}${100 + (index % 900)}`;
    const league = Math.floor(standingOf(id));
    const level = 2 + league * 6 + between(0, 7, rng);
    const gamesPlayed = level * between(9, 16, rng);
    const faces = getFacePhotoNumbers(isWoman);
    const face = faces[(index >> 1) % faces.length];
    const avatarUrl = rng() < 0.88 ? facePhotoPath(isWoman, face) : '';
    const age = randomAgeForPhoto(avatarUrl, rng);
    const city = pick(CITIES, rng);
    return newAccount({
      id,
      resident: true,
      provider: 'google',
      name,
      gender: isWoman ? 'F' : 'M',
      age,
      city,
      bio: rng() < 0.6 ? pick(biosFor(age, city), rng) : '',
      avatarUrl,
      photos: avatarUrl ? [avatarUrl] : [],
      chips: between(80, 320, rng) * 1000 * (1 + league * league * 4),
      earned: gamesPlayed * between(2, 9, rng) * 1000,
      xp: xpForLevel(level) + between(0, 90, rng),
      gamesPlayed,
      wins: Math.floor(gamesPlayed * (0.2 + rng() * 0.25)),
      fans: Math.floor(between(8, 140, rng) * (1 + league * 3)),
      popular: rng() < 0.3,
      vipUntil: rng() < 0.18 ? Date.now() + YEAR : 0,
      birthDate: '1985-01-01',
      termsVersion: TERMS_VERSION,
      acceptsCalls: rng() < 0.5 ? 'following' : 'off',
      purchases: 1,
      seenAt: 0,
    });
  });
}

/**
 * Adds matches to the residents' results, so that each of them has at least one for every day of this week so far, even
 * if the service was off. The matches that residents play among themselves don't count. There are so many of them that
 * newcomers would otherwise soon meet only players far above their level.
 */
export function catchUpResidentMatches(service: Service, residents: readonly Account[], rng: Rng) {
  for (const resident of residents) {
    const standing = standingOf(resident.id);
    const { from, games } = weekResultsOf(resident);
    const due = Math.floor((1 + standing) * (1 + (Date.now() - from) / DAY));
    for (let left = due - games; left > 0; left--)
      addMatchToProgress(service, resident, rng() < 1 / 3 ? 'win' : 'lose');

    // This keeps residents in their league, and lets them start every week with the same points.
    const league = Math.floor(standing);
    const span = BOUNDS[league + 1] - BOUNDS[league];
    const startPoints = (1 / 8 + (standing - league) / 4) * span;
    const gained = Math.max(-span / 8, Math.min(span / 2, weekResultsOf(resident).points));
    resident.leaguePoints = Math.floor(BOUNDS[league] + startPoints + gained);
    if (resident.vipUntil > 0) resident.vipUntil = Date.now() + YEAR;
  }
}
