/*
 * Supplies fixed data: the user record for when nobody is signed in, a set of invented players,
 * and the support contact with its lists of choices. The players are written as compact rows,
 * which become full `User` records once, when the module loads. A row's position decides its
 * player's id and portraits, so the order is part of the data. The store copies the signed-out
 * user only shallowly, so don't change its `photos` array in place.
 */
import type { Gender, User } from './records';

/** The user while nobody is signed in. */
export const currentUserSeed: User = {
  id: 'guest',
  name: '',
  age: 25,
  city: '',
  gender: 'M',
  avatarUrl: '',
  rank: 'BRONZ',
  level: 1,
  chips: 0,
  followers: 0,
  following: 0,
  earned: 0,
  online: false,
  bio: '',
  photos: [],
};

/**
 * Base address of a portrait service with "f0.jpg" to "f7.jpg" and "m0.jpg" to "m7.jpg". If empty, the app uses its own
 * portraits.
 */
const PORTRAITS = process.env.EXPO_PUBLIC_PORTRAITS_BASE ?? '';
/**
 * The portraits of each gender are numbered 0 to 7. Larger numbers wrap round: index 13 uses 13 %
 * 8 = 5.
 */
const PORTRAIT_COUNT = 8;
/**
 * Shares no factor with `PORTRAIT_COUNT`, so a player's first eight photos all differ. A step of 8
 * would repeat one portrait. The row with index 10 has three photos: 10, 21 and 32 wrap to 2, 5
 * and 0. The first one is also the avatar.
 */
const PHOTO_STEP = 11;

/**
 * Adds the slash itself, so the base address shouldn't end in one. While that address is empty, so
 * is the result, and `mockUsers` filters it out of `photos`.
 */
const portrait = (gender: Gender, number: number): string =>
  PORTRAITS && `${PORTRAITS}/${gender.toLowerCase()}${number % PORTRAIT_COUNT}.jpg`;

/**
 * `mockUsers` reads the fields by position. Within `social`, the compiler can't notice two swapped
 * numbers. The traits list only exceptions: `{}` gives an online player with an empty bio and at
 * most one photo.
 */
type Sample = [
  name: string,
  gender: Gender,
  age: number,
  city: string,
  rank: string,
  chips: number,
  social: [followers: number, following: number, earned: number],
  traits: { bio?: string; popular?: true; offline?: true; photos?: number },
];

/**
 * Add new rows at the end, because a row in the middle shifts the ids and portraits of all later
 * ones. The man at index 8 becomes `u9` with portrait m0, as 8 % 8 = 0.
 */
const SAMPLES: Sample[] = [
  [
    'Elif',
    'F',
    27,
    'İstanbul',
    'ALTIN',
    3400000,
    [2150, 310, 880000],
    { bio: 'Akşamları 101, hafta sonu çay', popular: true },
  ],
  ['Zeynep', 'F', 24, 'İzmir', 'GUMUS', 950000, [640, 220, 140000], { bio: 'Çay demlendi, masa hazır' }],
  [
    'Merve',
    'F',
    31,
    'Ankara',
    'ELMAS',
    8200000,
    [3900, 180, 2300000],
    { bio: 'Çifte giden kazanır', popular: true, photos: 2 },
  ],
  ['Emre', 'M', 29, 'Bursa', 'BRONZ', 180000, [95, 130, 21000], {}],
  [
    'Burak',
    'M',
    34,
    'İstanbul',
    'EFSANE',
    120000000,
    [7400, 95, 31000000],
    { bio: 'Okeyi hep ben çekerim', popular: true },
  ],
  ['Ayşe', 'F', 38, 'Antalya', 'ALTIN', 5100000, [1800, 260, 760000], { bio: 'Masada sohbet, elde okey' }],
  ['Selin', 'F', 22, 'Eskişehir', 'BRONZ', 95000, [140, 210, 9000], { offline: true }],
  ['Derya', 'F', 33, 'Trabzon', 'ELMAS', 12500000, [4300, 150, 3800000], { popular: true }],
  ['Murat', 'M', 41, 'Adana', 'GUMUS', 1400000, [520, 90, 230000], { bio: 'Yenilen çayları ısmarlar' }],
  ['Gizem', 'F', 26, 'Kocaeli', 'GUMUS', 700000, [730, 340, 98000], {}],
  [
    'Esra',
    'F',
    30,
    'Konya',
    'EFSANE',
    45000000,
    [6100, 120, 14000000],
    { bio: 'Seri açarım, pişman olmam', popular: true, photos: 3 },
  ],
  ['Kaan', 'M', 23, 'İstanbul', 'BRONZ', 320000, [210, 280, 33000], {}],
  ['Büşra', 'F', 28, 'Gaziantep', 'ALTIN', 2200000, [1300, 190, 410000], { popular: true }],
  ['Nazlı', 'F', 36, 'Muğla', 'ELMAS', 5000000, [2900, 170, 1500000], { bio: 'Deniz, kahve, okey', popular: true }],
  ['Serkan', 'M', 37, 'Samsun', 'ALTIN', 6000000, [1600, 110, 990000], { offline: true }],
  ['Ceren', 'F', 21, 'Ankara', 'BRONZ', 240000, [380, 410, 27000], {}],
  [
    'Onur',
    'M',
    32,
    'Mersin',
    'ELMAS',
    15000000,
    [3500, 140, 4600000],
    { bio: 'Taş saymayı severim', popular: true, photos: 2 },
  ],
  ['Pınar', 'F', 35, 'Kayseri', 'GUMUS', 1100000, [870, 200, 170000], {}],
  [
    'Tolga',
    'M',
    40,
    'Denizli',
    'EFSANE',
    200000000,
    [8000, 60, 52000000],
    { bio: 'Efsane olmak sabır ister', popular: true },
  ],
  ['İrem', 'F', 25, 'Balıkesir', 'ALTIN', 2800000, [1950, 230, 520000], { popular: true }],
  ['Volkan', 'M', 42, 'Sakarya', 'BRONZ', 130000, [55, 70, 12000], { offline: true }],
  ['Sibel', 'F', 39, 'İstanbul', 'ELMAS', 9700000, [3100, 160, 2700000], { bio: 'Kaybedince de gülerim', photos: 2 }],
  ['Hakan', 'M', 20, 'Diyarbakır', 'GUMUS', 820000, [460, 150, 88000], {}],
  [
    'Melis',
    'F',
    29,
    'Tekirdağ',
    'EFSANE',
    78000000,
    [6800, 130, 23000000],
    { bio: 'İyi oyun, iyi insan', popular: true },
  ],
];

/** Invented players. `fillLobbyWithBots` gives their names and other details to bots. */
export const mockUsers: User[] = SAMPLES.map(([name, gender, age, city, rank, chips, social, traits], index) => ({
  id: `u${index + 1}`,
  name,
  age,
  city,
  gender,
  avatarUrl: portrait(gender, index),
  rank,
  chips,
  followers: social[0],
  following: social[1],
  earned: social[2],
  online: !traits.offline,
  bio: traits.bio ?? '',
  photos: Array.from({ length: traits.photos ?? 1 }, (_, photo) => portrait(gender, index + photo * PHOTO_STEP)).filter(
    Boolean,
  ),
  ...(traits.popular && { popular: true }),
}));

export const SUPPORT_USER_ID = 'staff:support';
export const SUPPORT_THREAD_ID = 'a:staff';
/**
 * A complete `User`, so support fits wherever a user is expected. `online` is a constant and
 * doesn't tell whether anybody is there to answer.
 */
export const SUPPORT_USER: User = {
  id: SUPPORT_USER_ID,
  name: 'Pavra Destek',
  age: 25,
  city: 'İstanbul',
  gender: 'F',
  avatarUrl: '',
  rank: 'ELMAS',
  chips: 0,
  followers: 0,
  following: 0,
  earned: 0,
  online: true,
  bio: 'Resmi destek — mesajın panele düşer',
  photos: [],
};

export const SUPPORT_CATEGORIES = [
  { id: 'hesap', label: 'Hesap' },
  { id: 'odeme', label: 'Ödeme / Çip' },
  { id: 'teknik', label: 'Teknik' },
  { id: 'oyun', label: 'Oyun / Masa' },
  { id: 'sikayet', label: 'Şikâyet' },
  { id: 'oneri', label: 'Öneri' },
  { id: 'diger', label: 'Diğer' },
];

export const SUPPORT_URGENCIES = [
  { id: 'low', label: 'Düşük', color: '#6B7C96' },
  { id: 'normal', label: 'Normal', color: '#2F6FE0' },
  { id: 'high', label: 'Yüksek', color: '#E8A317' },
  { id: 'urgent', label: 'Acil', color: '#E85D4C' },
];
