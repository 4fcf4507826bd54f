import { isRecord, ownPropertyOf, type UncheckedRecord } from './lookup';

export const GAME_KEYS = ['okey101', 'okey', 'renk', 'pisti', 'batak', 'tavla', 'gece', 'ciz', 'casus'] as const;
export type GameKey = (typeof GAME_KEYS)[number];

/** Listed and playable, listed but locked, or not listed. */
export type GameState = 'on' | 'soon' | 'off';

export interface GameOption {
  key: string;
  label: string;
  /** This option sets the number of seats. */
  seats?: boolean;
  default: number;
  /**
   * Table lists show the label of a choice without its option's name ("101 puan · 15 sn"), so each label has to make
   * sense on its own. Only "Açık" and "Kapalı" are shown with the option's name ("Çanak açık").
   */
  choices: OptionChoice[];
}

export interface OptionChoice {
  value: number;
  label: string;
  /** Only available at tables for at least this many players. */
  minPlayers?: number;
}

export interface GameInfo {
  key: GameKey;
  name: string;
  blurb: string;
  seats: number;
  minPlayers: number;
  bots: boolean;
  /** The game is made for voice chat. Its match may begin with empty seats, because bots never take them. */
  voice: boolean;
  kind: 'turn' | 'phase';
  options: GameOption[];
}

export type TableOptions = Record<string, number>;

const withUnit = (values: number[], unit: string) => values.map((value) => ({ value, label: `${value} ${unit}` }));
const withLabels = (...choices: [number, string, minPlayers?: number][]) =>
  choices.map(([value, label, minPlayers]) => ({ value, label, minPlayers }));

const option = (key: string, label: string, choices: GameOption['choices'], standard: number): GameOption => ({
  key,
  label,
  default: standard,
  choices,
});
const players = (counts: number[], standard: number): GameOption => ({
  ...option('players', 'Oyuncu sayısı', withUnit(counts, 'kişi'), standard),
  seats: true,
});
const turnTime = (seconds: number[], standard: number) =>
  option('turn', 'Hamle süresi', withUnit(seconds, 'sn'), standard);

const atTable = { minPlayers: 1, bots: true, voice: false, kind: 'turn', options: [] as GameOption[] } as const;
const byVoice = { bots: false, voice: true, kind: 'phase' } as const;

export const GAMES: Record<GameKey, GameInfo> = {
  okey101: {
    ...atTable,
    key: 'okey101',
    name: '101 Okey',
    blurb: 'Elini 101 puanla aç, perlere işle. Eli bitiren kazanır, en az ceza kazandırır.',
    seats: 4,
  },
  okey: {
    ...atTable,
    key: 'okey',
    name: 'Okey',
    blurb: '14 taşı diz, 15. taşı ortaya at. Puanlı: herkes puanla başlar, 0’a inen olunca maç biter.',
    seats: 4,
  },
  renk: {
    ...atTable,
    key: 'renk',
    name: 'Renk Atak',
    blurb: 'Rengi ya da sayıyı eşleştir, kartlarını ilk bitiren kazanır. Çanaklı masada ortadaki çipler de onun.',
    seats: 4,
    options: [
      players([2, 3, 4], 4),
      option('canak', 'Çanak', withLabels([1, 'Açık'], [0, 'Kapalı']), 1),
      option('stack2', 'Üst üste +2', withLabels([1, 'Açık'], [0, 'Kapalı']), 1),
      turnTime([10, 15, 20], 15),
    ],
  },
  pisti: {
    ...atTable,
    key: 'pisti',
    name: 'Pişti',
    blurb: 'Aynı kartı at, yığını topla; piştiyi yapan puanı kapar. Bitiş puanına ilk ulaşan kazanır.',
    seats: 2,
    options: [option('target', 'Bitiş puanı', withUnit([51, 101, 151], 'puan'), 101), turnTime([10, 15, 20], 15)],
  },
  batak: {
    ...atTable,
    key: 'batak',
    name: 'Batak',
    blurb: 'İhaleye gir, kozu seç, söylediğin kadar eli al. Tutturamazsan batarsın.',
    seats: 4,
    options: [
      option('pairs', 'Oyun', withLabels([0, 'Tekli'], [1, 'Eşli']), 0),
      option('deals', 'El sayısı', withUnit([5, 11], 'El'), 11),
      option('kozMaca', 'Koz', withLabels([0, 'İhaleli'], [1, 'Koz hep maça']), 0),
    ],
  },
  tavla: {
    ...atTable,
    key: 'tavla',
    name: 'Tavla',
    blurb: 'Zarı at, taşlarını evine getir ve topla. Maç puanına ilk ulaşan kazanır.',
    seats: 2,
    options: [option('target', 'Maç', withUnit([3, 5], 'puan'), 5), turnTime([30, 60], 30)],
  },
  gece: {
    ...byVoice,
    key: 'gece',
    name: 'Gece Köyü',
    blurb: 'Gizli roller, sesli tartışma. Gece vampirler avlanır; gündüz köy meydanında konuşup oylarsınız.',
    seats: 10,
    minPlayers: 5,
    options: [
      players([6, 8, 10], 10),
      option('extended', 'Roller', withLabels([0, 'Klasik'], [1, 'Genişletilmiş', 7]), 0),
      option('day', 'Gündüz tartışması', withUnit([60, 90, 120], 'sn'), 90),
    ],
  },
  ciz: {
    ...byVoice,
    key: 'ciz',
    name: 'Çiz Bil',
    blurb: 'Sıra sana gelince gizli kelimeyi çiz; diğerleri yazarak tahmin etsin, sesli sohbet de açık.',
    seats: 8,
    minPlayers: 3,
    options: [
      players([4, 6, 8], 8),
      option('rounds', 'Tur sayısı', withUnit([2, 3, 4], 'tur'), 3),
      option('draw', 'Çizim süresi', withUnit([60, 80], 'sn'), 80),
      option('words', 'Kelimeler', withLabels([0, 'Kolay'], [1, 'Karışık']), 1),
    ],
  },
  casus: {
    ...byVoice,
    key: 'casus',
    name: 'Casus Kim?',
    blurb:
      'Herkes aynı gizli yeri görür, casus göremez. Sesli sorularla casusu yakala; casus da yeri bulmaya çalışsın.',
    seats: 8,
    minPlayers: 4,
    options: [
      players([4, 6, 8], 8),
      // With two spies, a small group would have hardly anyone left to find them.
      option('spies', 'Casus sayısı', withLabels([1, '1 casus'], [2, '2 casus', 6]), 1),
      option('time', 'Tur süresi', withUnit([5, 8], 'dk'), 8),
      option('places', 'Yerler', withLabels([0, 'İstanbul'], [1, 'Dünya'], [2, 'Karışık']), 0),
    ],
  },
};

/** Returns the key of a game. Unknown or missing keys mean 101 Okey, the game that every client knows. */
export function normalizeGameKey(value: unknown): GameKey {
  return GAME_KEYS.find((key) => key === String(value)) ?? 'okey101';
}

/** Whether the game only runs on the service. The two tile games can also run on the phone. */
export function isNewGame(key: string | null | undefined): boolean {
  return Boolean(key) && key !== 'okey101' && key !== 'okey';
}

export function normalizeOptions(key: GameKey, input: unknown): TableOptions {
  const from = isRecord(input) ? input : {};
  return Object.fromEntries(
    GAMES[key].options.map((entry) => {
      const rawValue = ownPropertyOf(from, entry.key);
      const value = rawValue && typeof rawValue === 'object' ? Number.NaN : Number(rawValue);
      return [entry.key, entry.choices.some((choice) => choice.value === value) ? value : entry.default];
    }),
  );
}

/** Returns the values of one of a game's options. Texts that list them for players should be built from these. */
export const gameOptionValues = (game: GameKey, key: string): number[] =>
  GAMES[game].options.find((entry) => entry.key === key)!.choices.map(({ value }) => value);

/** Returns the values of one of a game's options as text: "51, 101 ya da 151". */
export function gameOptionValuesText(game: GameKey, key: string): string {
  const values = gameOptionValues(game, key);
  return `${values.slice(0, -1).join(', ')} ya da ${values.at(-1)}`;
}

export function seatCount(key: GameKey, options: TableOptions): number {
  const seats = GAMES[key].options.find((entry) => entry.seats);
  return seats ? Number(ownPropertyOf(options, seats.key)) || seats.default : GAMES[key].seats;
}

export type OkeyFormat = 'tek' | 'puan';

const toInteger = (rounds: unknown): number => Math.trunc(Number(rounds)) || 0;

/**
 * The `rounds` of a classic Okey table encode its format: this value means a single hand, a larger one sets the
 * starting score.
 */
export const OKEY_TEK_ROUNDS = 1;

export const okeyFormatOf = (rounds: unknown): OkeyFormat => (toInteger(rounds) === OKEY_TEK_ROUNDS ? 'tek' : 'puan');

/** Limits a starting score to 3 to 40 points. Defaults to 20. */
export function clampStartScore(score: unknown): number {
  const points = toInteger(score);
  return points > 0 ? Math.min(40, Math.max(3, points)) : 20;
}

export const okeyStartOf = (rounds: unknown): number =>
  clampStartScore(okeyFormatOf(rounds) === 'tek' ? undefined : rounds);

/** Returns the value of `rounds` for an Okey table with this format and starting score. */
export const okeyTableRounds = (format: OkeyFormat, startScore: unknown): number =>
  format === 'tek' ? OKEY_TEK_ROUNDS : clampStartScore(startScore);

const asState = (value: unknown): GameState | null =>
  value === 'on' || value === 'soon' || value === 'off' ? value : null;

export function gameStateOf(settings: Readonly<UncheckedRecord> | null | undefined, key: GameKey): GameState {
  return asState(ownPropertyOf(settings, `game_state_${key}`)) ?? (isNewGame(key) ? 'soon' : 'on');
}

/** Returns a `game_state_` setting for each game from the service's configuration, or the defaults if there is none. */
export function gameStateSettings(config: unknown): Record<string, GameState> {
  const { games, gameStates } = isRecord(config) ? config : ({} as UncheckedRecord);
  const servedGames = Array.isArray(games) ? games.map(String) : ['okey101'];
  const standard = (key: GameKey): GameState => {
    if (key === 'okey101') return 'on';
    if (key === 'okey') return servedGames.includes('okey') ? 'on' : 'off';
    return 'soon';
  };
  return Object.fromEntries(
    GAME_KEYS.map((key) => [
      `game_state_${key}`,
      asState(isRecord(gameStates) ? ownPropertyOf(gameStates, key) : null) ?? standard(key),
    ]),
  );
}

export const playableGames = (settings: Readonly<UncheckedRecord> | null | undefined): GameKey[] =>
  GAME_KEYS.filter((key) => gameStateOf(settings, key) === 'on');

export const visibleGames = (settings: Readonly<UncheckedRecord> | null | undefined): GameKey[] =>
  GAME_KEYS.filter((key) => gameStateOf(settings, key) !== 'off');
