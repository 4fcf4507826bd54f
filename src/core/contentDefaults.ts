/*
 * Defines the content that the service can change, the built-in version of it, and the checks
 * between the two. `parseContent` passes each section of a response to its entry in
 * `CONTENT_CHECKS` through `parseSection`. A check returns a cleaned section, or null to have the
 * built-in one used instead. Some sections are accepted or rejected as a whole, while others fall
 * back field by field. Either way the result is a complete `AppContent`, so its readers don't have
 * to handle missing sections.
 */
import type { GameKey, OkeyFormat } from './catalog';
import { isRecord, type UncheckedRecord } from './lookup';
import type { TableMode } from './store/records';

/**
 * Leagues from lowest to highest. The service uses these codes for a player's `rank` and for a table's `rankTier`, the
 * rank of the player who opened it. The terms (`settings/legalDocuments.ts`) name the first and the last.
 */
export const LEAGUES = ['BRONZ', 'GUMUS', 'ALTIN', 'ELMAS', 'EFSANE'] as const;
export type League = (typeof LEAGUES)[number];

/** Numbers and texts that the service can change without a new build of the app. */
export interface AppContent {
  daily: DailyRewardContent;
  /**
   * A wheel sent by the service needs at least two valid slices.
   */
  wheel: { slices: WheelSliceContent[] };
  /**
   * The three numbers are accepted only together.
   */
  lastClick: { roundSecs: number; prize: number; cooldownSecs: number };
  gifts: { items: AppContentGift[] };
  stakes: StakesContentByGame;
  vipPerks: { tagline: string; perks: VipPerk[] };
  marketing: MarketingContent;
  progress: LevelAndLeagueRules;
}

export interface DailyRewardContent {
  /** Chips for day 1, day 2 and so on. After the last day, the cycle starts again. */
  rewards: number[];
  /** Day numbers, counted from 1. */
  milestones: number[];
}

export interface WheelSliceContent {
  /**
   * Nothing derives this from `chips`, so a change to one has to be made in the other as well.
   */
  label: string;
  chips: number;
}

export interface AppContentGift {
  id: string;
  label: string;
  /**
   * Always above 0: a record with a cost of 0 or less is ignored.
   */
  cost: number;
  /**
   * Only an explicit `false` from the service disables a gift. If the field is missing, the gift
   * stays active.
   */
  active: boolean;
  /** The translated label, or the Turkish one if there is no translation. `localizeContent` adds it. */
  name?: string;
}

export interface GameStakesContent {
  /**
   * Ascending. Lists from the service are also sorted and freed of duplicates.
   */
  stakes: number[];
  min: number;
  max: number;
  /** Suggested for a new table if the player can pay it. If it is 0, the app chooses the suggestion itself. */
  default: number;
  strict: boolean;
}

/**
 * Every game needs an entry, so a new key in `GAME_KEYS` doesn't compile until it has built-in
 * stakes and a line in the `stakes` check.
 */
export type StakesContentByGame = Record<Exclude<GameKey, 'okey101' | 'okey'>, GameStakesContent> & {
  /**
   * `defaultRounds` is one of `rounds`, and `modes` is never empty.
   */
  okey101: GameStakesContent & { rounds: number[]; defaultRounds: number; modes: TableMode[] };
  /**
   * `defaultScore` is one of `startScores`, which start at 2 or higher if the service sends them.
   */
  okey: GameStakesContent & { formats: OkeyFormat[]; startScores: number[]; defaultScore: number };
};

export interface VipPerk {
  icon: string;
  title: string;
  /**
   * Empty if the perk has no note.
   */
  note: string;
}

export interface IntroSlideTexts {
  /**
   * Matches a slide from the service to the built-in one it replaces.
   */
  key: string;
  kicker: string;
  title: string;
  body: string;
}

export interface OfferTexts {
  title: string;
  /** "{pct}" is replaced with the percentage of the best deal. */
  subtitle: string;
  note: string;
  banner: string;
}

export interface MarketingContent {
  ticker: string[];
  onboarding: IntroSlideTexts[];
  offer: OfferTexts & { hours: number };
}

/**
 * A value may be negative: by default a defeat costs 12 league points.
 */
interface ResultGains {
  win: number;
  draw: number;
  lose: number;
}

export interface LevelAndLeagueRules {
  /**
   * The lowest points of each league. With the built-in floors, GUMUS covers 300 up to 800, where
   * ALTIN begins.
   */
  leagueFloors: Record<League, number>;
  xpGain: ResultGains;
  lpGain: ResultGains;
  /**
   * Must be above 0. The check replaces anything else with the built-in step.
   */
  xpStep: number;
}

/**
 * Keep it ascending: `stakes` takes the first entry as `min` and the last as `max`, here 1000 and
 * 1000000.
 */
const TILE_STAKES = [1000, 5000, 10000, 25000, 50000, 100000, 250000, 500000, 1000000];
/** Built-in stakes of the games that run only on the service. */
export const NEW_GAME_STAKES = [500, 1000, 2000, 3000, 5000, 10000, 25000, 50000, 100000, 250000, 500000, 1000000];

const stakes = (offered: number[], preset: number): GameStakesContent => ({
  stakes: offered,
  min: offered[0],
  max: offered[offered.length - 1],
  default: preset,
  strict: false,
});
const gift = (id: string, label: string, cost: number): AppContentGift => ({ id, label, cost, active: true });

/**
 * Serves both as the content before any response and as the fallback for rejected parts.
 * `parseSection` hands out these same objects, not copies, so changing one in place would change
 * the fallback for the rest of the run.
 */
export const CONTENT_DEFAULTS: AppContent = {
  daily: {
    rewards: [10000, 15000, 25000, 40000, 60000, 90000, 150000, 250000, 400000, 1000000],
    milestones: [5],
  },
  wheel: {
    slices: [
      { label: '1K', chips: 1000 },
      { label: '5K', chips: 5000 },
      { label: '500', chips: 500 },
      { label: '10K', chips: 10000 },
      { label: '2K', chips: 2000 },
      { label: '25K', chips: 25000 },
    ],
  },
  lastClick: { roundSecs: 1200, prize: 1000, cooldownSecs: 20 },
  gifts: {
    items: [
      gift('tea', 'Çay', 250),
      gift('coffee', 'Kahve', 400),
      gift('hearts', 'Kalp', 500),
      gift('tile', 'Okey Taşı', 1000),
      gift('rose', 'Gül', 1500),
      gift('star', 'Yıldız', 3000),
      gift('trophy', 'Kupa', 5000),
      gift('crown', 'Taç', 8000),
      gift('diamond', 'Elmas', 20000),
      gift('chocolate', 'Çikolata', 25000),
      gift('letter', 'Aşk Mektubu', 50000),
      gift('bouquet', 'Gül Buketi', 100000),
      gift('balloons', 'Kalp Balon', 250000),
      gift('perfume', 'Parfüm', 500000),
      gift('champagne', 'Şampanya', 1000000),
      gift('ring', 'Pırlanta Yüzük', 2500000),
      gift('fireworks', 'Havai Fişek', 5000000),
      gift('car', 'Spor Araba', 10000000),
      gift('yacht', 'Yat', 25000000),
    ],
  },
  stakes: {
    okey101: { ...stakes(TILE_STAKES, 0), rounds: [1, 3], defaultRounds: 1, modes: ['TEK', 'ESLI'] },
    okey: { ...stakes(TILE_STAKES, 0), formats: ['tek', 'puan'], startScores: [20, 10], defaultScore: 20 },
    renk: stakes(NEW_GAME_STAKES, 10000),
    pisti: stakes(NEW_GAME_STAKES, 5000),
    batak: stakes(NEW_GAME_STAKES, 10000),
    tavla: stakes(NEW_GAME_STAKES, 5000),
    gece: stakes(NEW_GAME_STAKES, 5000),
    ciz: stakes(NEW_GAME_STAKES, 2000),
    casus: stakes(NEW_GAME_STAKES, 3000),
  },
  vipPerks: {
    tagline: 'Profiline bakanlar · Altın çerçeve · VIP rozeti',
    perks: [
      { icon: 'call', title: 'Sesli ve görüntülü arama', note: 'Arkadaşlarınla yüz yüze konuş' },
      { icon: 'eye', title: 'Profiline bakanlar', note: 'Kimlerin baktığını açıkça gör' },
      { icon: 'chat', title: 'Günün sorusunda eşleş', note: 'Aynı cevabı verenlerden birini seç' },
      { icon: 'crown', title: 'Altın çerçeve ve taç', note: 'Fotoğrafın her yerde VIP görünür' },
      { icon: 'shield', title: 'Masada VIP rozeti', note: 'Rakiplerin seni ilk bakışta tanır' },
    ],
  },
  marketing: {
    ticker: [
      'Masalar açılıyor — Katıl’a dokun',
      'Günlük ödülünü unutma',
      'Şanslı Çark günde 1 kez',
      'Son Tık’ta son dokunan kazanır',
    ],
    onboarding: [
      {
        key: 'table',
        kicker: 'GERÇEK RAKİPLER',
        title: '101 Okey’in en\ncanlı masası',
        body: 'Saniyeler içinde masaya otur, kendi masanı kur, arkadaşlarını davet et.',
      },
      {
        key: 'chips',
        kicker: 'HER GÜN ÖDÜL',
        title: 'Çipler yağmur\ngibi yağıyor',
        body: 'Günlük giriş serisi, Şanslı Çark ve Son Tık turlarıyla bakiyeni büyüt.',
      },
      {
        key: 'social',
        kicker: 'SOHBET & ARKADAŞLIK',
        title: 'Masada tanış,\nsohbette kaynaş',
        body: 'Mesajlaş, hediye gönder, takip et. Okey hiç bu kadar sosyal olmamıştı.',
      },
      {
        key: 'league',
        kicker: 'LİG & RÜTBE',
        title: 'Ligde yüksel,\nefsane ol',
        body: 'Kazandıkça seviye atla; Bronz’dan Efsane’ye uzanan rütbeleri topla.',
      },
    ],
    offer: {
      hours: 6,
      title: 'İlk alıma özel',
      subtitle: "Çip paketlerinde %{pct}'ye varan avantaj",
      note: 'Bu teklif yalnızca ilk alışverişte geçerlidir.',
      banner: 'İlk alıma özel teklifin sürüyor',
    },
  },
  progress: {
    leagueFloors: { BRONZ: 0, GUMUS: 300, ALTIN: 800, ELMAS: 1600, EFSANE: 3000 },
    xpGain: { win: 60, draw: 30, lose: 20 },
    lpGain: { win: 30, draw: 8, lose: -12 },
    xpStep: 50,
  },
};

// These checks reject blank texts and numbers sent as text, because both are editing mistakes in the content.
const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value);
/**
 * Trims only for the comparison. An accepted text keeps its outer spaces.
 */
export const isNonBlank = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';
const asList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
/**
 * Together with `asList`, this turns a value of the wrong type into an empty one, so the checks
 * can read fields and loop without testing for null first.
 */
const asRecord = (value: unknown): UncheckedRecord => (isRecord(value) ? value : {});

/** Returns the list if it isn't empty and holds only numbers from `min` up. */
const numbersFrom = (value: unknown, min: number): number[] | null =>
  Array.isArray(value) && value.length > 0 && value.every((one) => isNumber(one) && one >= min) ? value : null;

/**
 * Unlike `numbersFrom`, this drops bad entries and keeps the rest: ['TEK', 'X'] becomes ['TEK'].
 * It returns null only if nothing is left, so that the caller can use its own list.
 */
const onlyOf = <Choice extends string>(value: unknown, choices: readonly Choice[]): Choice[] | null => {
  const found = asList(value).filter((one): one is Choice => choices.includes(one as Choice));
  return found.length > 0 ? found : null;
};

/** Maps the service's records by an identifying field. If two have the same value, the later one wins. */
const recordsBy = (value: unknown, field: string): Map<string, UncheckedRecord> =>
  new Map(
    asList(value)
      .filter(isRecord)
      .map((one) => [String(one[field]), one]),
  );

/**
 * Chooses a preset that is certain to be offered: the value sent, else the built-in one, else the
 * first of the list. If the rounds are [2] and no preset is sent, the built-in 1 isn't offered and
 * the result is 2. `offered` must not be empty.
 */
function pickPreset(value: unknown, offered: number[], standard: number): number {
  if (isNumber(value) && offered.includes(value)) return value;
  return offered.includes(standard) ? standard : offered[0];
}

/**
 * Reads the fields that all games share. The list, `min` and `max` must all be valid, or the whole
 * built-in entry is used, so that limits and stakes from different sources never mix. The extra
 * fields of the tile games come from `standard`, and their callers overwrite them afterwards.
 */
function stakeEntry<Entry extends GameStakesContent>(value: unknown, standard: Entry): Entry {
  const from = asRecord(value);
  const offered = numbersFrom(from.stakes, 0);
  if (!offered || !isNumber(from.min) || !isNumber(from.max)) return standard;
  return {
    ...standard,
    stakes: [...new Set(offered)].sort((a, b) => a - b),
    min: from.min,
    max: from.max,
    default: isNumber(from.default) ? from.default : 0,
    strict: Boolean(from.strict),
  };
}

/**
 * Adds one rule to `stakeEntry`: the suggestion has to be an offered stake. With stakes of 100 and
 * 9000, a default of 7000 becomes 0, which leaves the choice to the app. The tile games don't go
 * through here and keep such a value.
 */
function newGameEntry(value: unknown, standard: GameStakesContent): GameStakesContent {
  const entry = stakeEntry(value, standard);
  return entry.stakes.includes(entry.default) ? entry : { ...entry, default: 0 };
}

/**
 * Takes all three numbers or none, so a response can't combine its own gain for a win with the
 * built-in loss. There is no lower limit, because losses may be negative.
 */
function gains(value: unknown, standard: ResultGains): ResultGains {
  const { win, draw, lose } = asRecord(value);
  return isNumber(win) && isNumber(draw) && isNumber(lose) ? { win, draw, lose } : standard;
}

/**
 * Has to list every field of `OfferTexts`. The cast in `marketing` hides a forgotten one from the
 * compiler, and the offer would then lack that text.
 */
const OFFER_TEXTS = ['title', 'subtitle', 'note', 'banner'] as const;

/**
 * Mapped over `AppContent`, so a new section doesn't compile until it has a check.
 */
type Checks = {
  /** Returns a section of the service's content without its invalid parts, or null to reject all of it. */
  [Section in keyof AppContent]: (raw: UncheckedRecord, standard: AppContent[Section]) => AppContent[Section] | null;
};

const CONTENT_CHECKS: Checks = {
  daily(raw) {
    const rewards = numbersFrom(raw.rewards, 1);
    // If the rewards were rejected, their null is passed on and rejects the section. Missing or
    // invalid milestones become an empty list, not the built-in one: day 5 would lie outside a
    // cycle of two days.
    return rewards && { rewards, milestones: numbersFrom(raw.milestones, 1) ?? [] };
  },

  wheel(raw) {
    const slices = asList(raw.slices)
      .filter(isRecord)
      .flatMap(({ label, chips }) => (isNonBlank(label) && isNumber(chips) ? [{ label, chips }] : []));
    // Slices without a label or a numeric prize are already gone here, so two must remain after
    // filtering.
    return slices.length >= 2 ? { slices } : null;
  },

  lastClick({ roundSecs, prize, cooldownSecs }) {
    return isNumber(roundSecs) && isNumber(prize) && isNumber(cooldownSecs) ? { roundSecs, prize, cooldownSecs } : null;
  },

  // The app has pictures and colours only for its own gifts. So the service can rename, reprice and disable them, but
  // not add any.
  gifts(raw, standard) {
    // Without a list the section is rejected. An empty list passes, but then no gift finds a
    // record and all keep their built-in values.
    if (!Array.isArray(raw.items)) return null;
    const sent = recordsBy(raw.items, 'id');
    return {
      items: standard.items.map((item) => {
        // A gift that the service didn't send gets an empty record, fails the next check and stays
        // as it is.
        const { label, cost, active } = sent.get(item.id) ?? {};
        // The label and the cost must both be valid before `active` is read, so a record has to
        // repeat them even if it only disables the gift.
        return isNonBlank(label) && isNumber(cost) && cost > 0
          ? { id: item.id, label, cost, active: active !== false }
          : item;
      }),
    };
  },

  // Never returns null, because each game falls back on its own. A mistake in one game's stakes
  // leaves the others as sent.
  stakes(raw, standard) {
    const tile = asRecord(raw.okey101);
    const classic = asRecord(raw.okey);
    // The lists of rounds and starting scores are settled before the entries are built, because
    // each preset is picked from the list that is really used.
    const rounds = numbersFrom(tile.rounds, 1) ?? standard.okey101.rounds;
    // The minimum is 2 because a classic table stores its starting score in `rounds`, where 1
    // means a single hand.
    const startScores = numbersFrom(classic.startScores, 2) ?? standard.okey.startScores;
    return {
      okey101: {
        ...stakeEntry(tile, standard.okey101),
        rounds,
        defaultRounds: pickPreset(tile.defaultRounds, rounds, standard.okey101.defaultRounds),
        modes: onlyOf(tile.modes, ['TEK', 'ESLI']) ?? standard.okey101.modes,
      },
      okey: {
        ...stakeEntry(classic, standard.okey),
        formats: onlyOf(classic.formats, ['tek', 'puan']) ?? standard.okey.formats,
        startScores,
        defaultScore: pickPreset(classic.defaultScore, startScores, standard.okey.defaultScore),
      },
      renk: newGameEntry(raw.renk, standard.renk),
      pisti: newGameEntry(raw.pisti, standard.pisti),
      batak: newGameEntry(raw.batak, standard.batak),
      tavla: newGameEntry(raw.tavla, standard.tavla),
      gece: newGameEntry(raw.gece, standard.gece),
      ciz: newGameEntry(raw.ciz, standard.ciz),
      casus: newGameEntry(raw.casus, standard.casus),
    };
  },

  vipPerks(raw) {
    // Only the title is required. A missing or empty icon becomes the crown, and a missing note
    // becomes an empty text.
    const perks = asList(raw.perks)
      .filter(isRecord)
      .flatMap(({ icon, title, note }) =>
        isNonBlank(title) ? [{ icon: String(icon || 'crown'), title, note: String(note || '') }] : [],
      );
    // The tagline and the perks stand or fall together: a blank tagline rejects even a valid list.
    return perks.length > 0 && isNonBlank(raw.tagline) ? { tagline: raw.tagline, perks } : null;
  },

  marketing(raw, standard) {
    // Blank lines are dropped, and the built-in ticker returns only if none are left.
    const ticker = asList(raw.ticker).filter(isNonBlank);
    const slides = recordsBy(raw.onboarding, 'key');
    const offer = asRecord(raw.offer);
    // Each text of the offer falls back separately, so the service can send a new title alone and
    // keep the other three.
    const texts = OFFER_TEXTS.map((field) => [field, isNonBlank(offer[field]) ? offer[field] : standard.offer[field]]);
    return {
      ticker: ticker.length > 0 ? ticker : standard.ticker,
      onboarding: standard.onboarding.map((slide) => {
        // The loop runs over the built-in slides, so their number and order are fixed. A slide
        // with an unknown key is ignored.
        const { kicker, title, body } = slides.get(slide.key) ?? {};
        // A slide is replaced only as a whole, because a new title above the old body might not
        // fit it.
        return isNonBlank(kicker) && isNonBlank(title) && isNonBlank(body)
          ? { key: slide.key, kicker, title, body }
          : slide;
      }),
      offer: {
        hours: isNumber(offer.hours) && offer.hours > 0 ? offer.hours : standard.offer.hours,
        ...(Object.fromEntries(texts) as unknown as OfferTexts),
      },
    };
  },

  progress(raw, standard) {
    // All five floors must be numbers, or none are used, since a mix of new and built-in floors
    // could put the leagues out of order. Unknown codes aren't copied.
    const floors = asRecord(raw.leagueFloors);
    return {
      leagueFloors: LEAGUES.every((code) => isNumber(floors[code]))
        ? (Object.fromEntries(LEAGUES.map((code) => [code, floors[code]])) as LevelAndLeagueRules['leagueFloors'])
        : standard.leagueFloors,
      xpGain: gains(raw.xpGain, standard.xpGain),
      lpGain: gains(raw.lpGain, standard.lpGain),
      xpStep: isNumber(raw.xpStep) && raw.xpStep > 0 ? raw.xpStep : standard.xpStep,
    };
  },
};

/**
 * Isolates the sections from each other: a rejected section or an error in its check affects only
 * that one. A section missing from the response is read as an empty record and ends up with the
 * built-in values.
 */
function parseSection<Section extends keyof AppContent>(section: Section, raw: UncheckedRecord): AppContent[Section] {
  const standard = CONTENT_DEFAULTS[section];
  try {
    return CONTENT_CHECKS[section](asRecord(raw[section]), standard) ?? standard;
  } catch {
    // Even parsed JSON can make a check throw: `String` fails on a gift whose `id` is {"toString":
    // 1}, for example. The other sections are still used.
    return standard;
  }
}

/** Validates content sent by the service. Invalid parts are left out or replaced with the built-in content. */
export function parseContent(value: unknown): AppContent {
  // Anything that isn't a record counts as empty, so the result is then the built-in content
  // throughout.
  const raw = asRecord(value);
  return {
    daily: parseSection('daily', raw),
    wheel: parseSection('wheel', raw),
    lastClick: parseSection('lastClick', raw),
    gifts: parseSection('gifts', raw),
    stakes: parseSection('stakes', raw),
    vipPerks: parseSection('vipPerks', raw),
    marketing: parseSection('marketing', raw),
    progress: parseSection('progress', raw),
  };
}
