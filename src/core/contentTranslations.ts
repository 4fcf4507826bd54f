/*
 * Puts the app's Turkish content into German, English, Russian or Arabic, text by text, and keeps
 * the Turkish text wherever a translation is missing or blank. `parseContentI18n` decides which
 * translations apply: those sent inside a section, or the built-in ones whose Turkish original is
 * still the same. `localizeContent` then lays such translations over the base content for one
 * language. List entries are matched by position, gifts by id and slides by key, so the order of a
 * translated list must follow its Turkish list. Both functions build new objects and leave their
 * inputs as they are.
 */
import { type AppContent, CONTENT_DEFAULTS, isNonBlank } from './contentDefaults';
import { isRecord, ownPropertyOf, type UncheckedRecord } from './lookup';

/**
 * Turkish isn't listed because the base texts are already Turkish. A language added here also
 * needs entries under `gifts`, `vipPerks` and `marketing` in the built-in translations, since
 * `matchingTranslations` reads those without checking that they exist.
 */
export const CONTENT_LANGS = ['de', 'en', 'ru', 'ar'] as const;
export type ContentLang = (typeof CONTENT_LANGS)[number];

/**
 * These are the keys of the translation object and also the keys looked up in the raw content. The
 * mapped type of `matchingTranslations` requires a function for each of them, so a new section
 * doesn't compile until it has one.
 */
const SECTIONS = ['wheel', 'gifts', 'vipPerks', 'marketing'] as const;
type Section = (typeof SECTIONS)[number];

/**
 * Translations of the Turkish texts, by field, position, gift id or slide key. They may come from the service, so check
 * that an entry exists and is text.
 */
export type ContentTranslations = { [section in Section]?: { [lang in ContentLang]?: UncheckedRecord } };

/**
 * `satisfies` checks the shape but keeps the exact type, so code below can read
 * `gifts[lang].labels` without checks. In `perks` and `ticker`, the position is the link to the
 * Turkish text: moving an entry here without moving it there pairs it with the wrong one. `{pct}`
 * has to stay in each subtitle as it is, since this code copies it without filling it in.
 */
export const CONTENT_I18N_DEFAULTS = {
  wheel: {},
  gifts: {
    de: {
      labels: {
        tea: 'Tee',
        coffee: 'Kaffee',
        hearts: 'Herz',
        tile: 'Okey-Stein',
        rose: 'Rose',
        star: 'Stern',
        trophy: 'Pokal',
        crown: 'Krone',
        diamond: 'Diamant',
        chocolate: 'Schokolade',
        letter: 'Liebesbrief',
        bouquet: 'Rosenstrauß',
        balloons: 'Herzballons',
        perfume: 'Parfüm',
        champagne: 'Champagner',
        ring: 'Diamantring',
        fireworks: 'Feuerwerk',
        car: 'Sportwagen',
        yacht: 'Yacht',
      },
    },
    en: {
      labels: {
        tea: 'Tea',
        coffee: 'Coffee',
        hearts: 'Heart',
        tile: 'Okey Tile',
        rose: 'Rose',
        star: 'Star',
        trophy: 'Trophy',
        crown: 'Crown',
        diamond: 'Diamond',
        chocolate: 'Chocolate',
        letter: 'Love Letter',
        bouquet: 'Rose Bouquet',
        balloons: 'Heart Balloons',
        perfume: 'Perfume',
        champagne: 'Champagne',
        ring: 'Diamond Ring',
        fireworks: 'Fireworks',
        car: 'Sports Car',
        yacht: 'Yacht',
      },
    },
    ru: {
      labels: {
        tea: 'Чай',
        coffee: 'Кофе',
        hearts: 'Сердце',
        tile: 'Фишка окей',
        rose: 'Роза',
        star: 'Звезда',
        trophy: 'Кубок',
        crown: 'Корона',
        diamond: 'Бриллиант',
        chocolate: 'Шоколад',
        letter: 'Любовное письмо',
        bouquet: 'Букет роз',
        balloons: 'Шарики-сердца',
        perfume: 'Духи',
        champagne: 'Шампанское',
        ring: 'Кольцо с бриллиантом',
        fireworks: 'Фейерверк',
        car: 'Спорткар',
        yacht: 'Яхта',
      },
    },
    ar: {
      labels: {
        tea: 'شاي',
        coffee: 'قهوة',
        hearts: 'قلب',
        tile: 'حجر أوكي',
        rose: 'وردة',
        star: 'نجمة',
        trophy: 'كأس',
        crown: 'تاج',
        diamond: 'ألماسة',
        chocolate: 'شوكولاتة',
        letter: 'رسالة حب',
        bouquet: 'باقة ورد',
        balloons: 'بالونات قلوب',
        perfume: 'عطر',
        champagne: 'شمبانيا',
        ring: 'خاتم ألماس',
        fireworks: 'ألعاب نارية',
        car: 'سيارة رياضية',
        yacht: 'يخت',
      },
    },
  },
  vipPerks: {
    de: {
      tagline: 'Profilbesucher · Goldrahmen · VIP-Abzeichen',
      perks: [
        { title: 'Sprach- und Videoanrufe', note: 'Sprich mit Freunden von Angesicht zu Angesicht' },
        { title: 'Profilbesucher', note: 'Sieh genau, wer dein Profil besucht hat' },
        { title: 'Match bei der Tagesfrage', note: 'Wähle jemanden mit derselben Antwort' },
        { title: 'Goldrahmen und Krone', note: 'Dein Foto erscheint überall als VIP' },
        { title: 'VIP-Abzeichen am Tisch', note: 'Deine Gegner erkennen dich sofort' },
      ],
    },
    en: {
      tagline: 'Profile visitors · Gold frame · VIP badge',
      perks: [
        { title: 'Voice and video calls', note: 'Talk face to face with your friends' },
        { title: 'Profile visitors', note: 'See exactly who viewed your profile' },
        { title: 'Match on the daily question', note: 'Pick someone who gave the same answer' },
        { title: 'Gold frame and crown', note: 'Your photo shows as VIP everywhere' },
        { title: 'VIP badge at the table', note: 'Opponents recognize you at a glance' },
      ],
    },
    ru: {
      tagline: 'Гости профиля · Золотая рамка · VIP-значок',
      perks: [
        { title: 'Аудио- и видеозвонки', note: 'Общайся с друзьями лицом к лицу' },
        { title: 'Гости профиля', note: 'Смотри, кто заходил в твой профиль' },
        { title: 'Пара по вопросу дня', note: 'Выбери того, кто ответил так же' },
        { title: 'Золотая рамка и корона', note: 'Твоё фото везде выглядит как VIP' },
        { title: 'VIP-значок за столом', note: 'Соперники сразу узнают тебя' },
      ],
    },
    ar: {
      tagline: 'زوار الملف · إطار ذهبي · شارة VIP',
      perks: [
        { title: 'مكالمات صوتية ومرئية', note: 'تحدث مع أصدقائك وجهًا لوجه' },
        { title: 'زوار ملفك', note: 'اعرف بوضوح من شاهد ملفك' },
        { title: 'تطابق في سؤال اليوم', note: 'اختر أحد من أجابوا الإجابة نفسها' },
        { title: 'إطار ذهبي وتاج', note: 'تظهر صورتك كـ VIP في كل مكان' },
        { title: 'شارة VIP على الطاولة', note: 'يتعرف عليك خصومك من النظرة الأولى' },
      ],
    },
  },
  marketing: {
    de: {
      ticker: [
        'Tische öffnen sich — tippe auf Beitreten',
        'Vergiss deine tägliche Belohnung nicht',
        'Glücksrad einmal am Tag',
        'Beim Last Click gewinnt, wer zuletzt tippt',
      ],
      onboarding: {
        table: {
          kicker: 'ECHTE GEGNER',
          title: 'Der lebendigste\n101-Okey-Tisch',
          body: 'Setz dich in Sekunden an einen Tisch, eröffne deinen eigenen und lade Freunde ein.',
        },
        chips: {
          kicker: 'JEDEN TAG BELOHNUNGEN',
          title: 'Chips regnen\nvom Himmel',
          body: 'Erhöhe dein Guthaben mit Login-Serie, Glücksrad und Last-Click-Runden.',
        },
        social: {
          kicker: 'CHAT & FREUNDSCHAFT',
          title: 'Am Tisch kennenlernen,\nim Chat anfreunden',
          body: 'Schreib Nachrichten, verschicke Geschenke, folge anderen. Okey war noch nie so sozial.',
        },
        league: {
          kicker: 'LIGA & RANG',
          title: 'Steig in der Liga auf,\nwerde zur Legende',
          body: 'Gewinne, steig im Level auf und sammle Ränge von Bronze bis Legende.',
        },
      },
      offer: {
        title: 'Nur für den ersten Kauf',
        subtitle: 'Bis zu {pct} % Vorteil bei Chip-Paketen',
        note: 'Dieses Angebot gilt nur für den ersten Kauf.',
        banner: 'Dein Erstkauf-Angebot läuft noch',
      },
    },
    en: {
      ticker: [
        'Tables are opening — tap Join',
        "Don't forget your daily reward",
        'Lucky Wheel once a day',
        'Last Click: the last tap wins',
      ],
      onboarding: {
        table: {
          kicker: 'REAL OPPONENTS',
          title: 'The liveliest table\nin 101 Okey',
          body: 'Sit at a table in seconds, open your own and invite your friends.',
        },
        chips: {
          kicker: 'REWARDS EVERY DAY',
          title: 'Chips are\nraining down',
          body: 'Grow your balance with the daily login streak, Lucky Wheel and Last Click rounds.',
        },
        social: {
          kicker: 'CHAT & FRIENDSHIP',
          title: 'Meet at the table,\nbond in the chat',
          body: 'Message, send gifts, follow players. Okey has never been this social.',
        },
        league: {
          kicker: 'LEAGUE & RANK',
          title: 'Climb the league,\nbecome a legend',
          body: 'Level up as you win and collect ranks from Bronze to Legend.',
        },
      },
      offer: {
        title: 'First purchase special',
        subtitle: 'Up to {pct}% extra on chip packs',
        note: 'This offer is valid for your first purchase only.',
        banner: 'Your first-purchase offer is on',
      },
    },
    ru: {
      ticker: [
        'Столы открываются — нажми «Войти»',
        'Не забудь ежедневную награду',
        'Колесо удачи раз в день',
        'Последний клик: побеждает последний',
      ],
      onboarding: {
        table: {
          kicker: 'РЕАЛЬНЫЕ СОПЕРНИКИ',
          title: 'Самый живой\nстол 101 Окей',
          body: 'Садись за стол за секунды, создай свой и приглашай друзей.',
        },
        chips: {
          kicker: 'НАГРАДЫ КАЖДЫЙ ДЕНЬ',
          title: 'Фишки льются\nкак дождь',
          body: 'Увеличивай баланс: ежедневная серия входов, Колесо удачи и раунды «Последний клик».',
        },
        social: {
          kicker: 'ЧАТ И ДРУЖБА',
          title: 'Знакомься за столом,\nобщайся в чате',
          body: 'Переписывайся, дари подарки, подписывайся. Окей ещё никогда не был таким общительным.',
        },
        league: {
          kicker: 'ЛИГА И РАНГ',
          title: 'Поднимайся в лиге,\nстань легендой',
          body: 'Побеждай, повышай уровень и собирай ранги от Бронзы до Легенды.',
        },
      },
      offer: {
        title: 'Только для первой покупки',
        subtitle: 'До {pct}% выгоды на пакетах фишек',
        note: 'Предложение действует только при первой покупке.',
        banner: 'Предложение на первую покупку активно',
      },
    },
    ar: {
      ticker: [
        'الطاولات تُفتح — اضغط انضمام',
        'لا تنسَ مكافأتك اليومية',
        'عجلة الحظ مرة يوميًا',
        'النقرة الأخيرة: آخر من يلمس يفوز',
      ],
      onboarding: {
        table: {
          kicker: 'منافسون حقيقيون',
          title: 'أكثر طاولات\nأوكي 101 حيوية',
          body: 'اجلس إلى طاولة في ثوانٍ، أنشئ طاولتك وادعُ أصدقاءك.',
        },
        chips: {
          kicker: 'مكافآت كل يوم',
          title: 'الرقائق تتساقط\nكالمطر',
          body: 'نمِّ رصيدك مع سلسلة الدخول اليومية وعجلة الحظ وجولات النقرة الأخيرة.',
        },
        social: {
          kicker: 'دردشة وصداقة',
          title: 'تعارف على الطاولة\nوتقارب في الدردشة',
          body: 'راسل، أرسل الهدايا، تابع اللاعبين. لم تكن أوكي اجتماعية هكذا من قبل.',
        },
        league: {
          kicker: 'الدوري والرتبة',
          title: 'اصعد في الدوري\nوكن أسطورة',
          body: 'ارتقِ بالمستوى مع كل فوز واجمع الرتب من البرونز إلى الأسطورة.',
        },
      },
      offer: {
        title: 'عرض خاص لأول شراء',
        subtitle: 'ميزة تصل إلى {pct}% على حزم الرقائق',
        note: 'هذا العرض صالح لأول عملية شراء فقط.',
        banner: 'عرض أول شراء الخاص بك مستمر',
      },
    },
  },
} satisfies ContentTranslations;

/**
 * Reads unchecked data without throwing. Something that isn't an array, or an index past its end,
 * gives undefined, which callers treat as "no translation".
 */
const itemAt = (list: unknown, index: number): unknown => (Array.isArray(list) ? list[index] : undefined);
/**
 * Does the same for records. Calls can be nested, because a failed inner lookup just makes the
 * outer one return undefined.
 */
const fieldOf = (record: unknown, key: string): unknown => (isRecord(record) ? ownPropertyOf(record, key) : undefined);

/** Returns a copy of `base` in which each of `fields` is translated if there is a text for it. */
function translated<Texts extends object>(base: Texts, texts: unknown, fields: (keyof Texts & string)[]): Texts {
  // Unusable texts must be dropped before the spread below, or they would overwrite the Turkish
  // ones. With `{ title: 'Rose', note: 5 }` and the fields `title` and `note`, only `title` is
  // left. Keys outside `fields` are never read, so a translation can't replace other properties of
  // `base`.
  const found = fields.map((field) => [field, fieldOf(texts, field)]).filter(([, text]) => isNonBlank(text));
  // The translated fields come last so that they win over `base`. The result is a new object even
  // if nothing was found.
  return { ...base, ...Object.fromEntries(found) };
}

/**
 * A slide's `key` is left out on purpose of the lookup: its translation is found by that key, so
 * it has to stay the same in each language.
 */
const SLIDE_TEXTS = ['kicker', 'title', 'body'] as const;
const OFFER_TEXTS = ['title', 'subtitle', 'note', 'banner'] as const;

/**
 * Returns the content in a language. Sections that have nothing to translate, such as `daily`, stay the same objects,
 * so their components don't re-render when only the language changes.
 */
export function localizeContent(base: AppContent, overrides: ContentTranslations, language: string): AppContent {
  // The match is exact: "de" is found, but "de-AT" isn't. For "tr" or an unknown code, `lang` is
  // undefined, so each section gets an empty record and shows its Turkish texts.
  const lang = CONTENT_LANGS.find((one) => one === language);
  // The empty record lets the code below read fields such as `wheel.labels` without checking each
  // section first.
  const texts = (section: Section): UncheckedRecord => (lang && overrides[section]?.[lang]) || {};
  const wheel = texts('wheel');
  const gifts = texts('gifts');
  const vip = texts('vipPerks');
  const marketing = texts('marketing');
  // Sections that aren't listed here keep their identity through the spread. The four listed ones
  // become new objects on each call, even for Turkish.
  return {
    ...base,
    wheel: {
      slices: base.wheel.slices.map((slice, index) => {
        // The label at index 2 belongs to the third slice. If there are fewer labels than slices,
        // the remaining slices are returned as the same objects, with their Turkish labels.
        const label = itemAt(wheel.labels, index);
        return isNonBlank(label) ? { ...slice, label } : slice;
      }),
    },
    gifts: {
      items: base.gifts.items.map((item) => {
        // The translation goes into `name`, and `label` stays Turkish. In German, the gift `tea`
        // gets the name "Tee"; without a translation, `name` repeats `label`, so it is set in
        // either case.
        const name = fieldOf(gifts.labels, item.id);
        return { ...item, name: isNonBlank(name) ? name : item.label };
      }),
    },
    vipPerks: {
      ...translated(base.vipPerks, vip, ['tagline']),
      perks: base.vipPerks.perks.map((perk, index) => translated(perk, itemAt(vip.perks, index), ['title', 'note'])),
    },
    marketing: {
      ticker: base.marketing.ticker.map((line, index) => {
        // The Turkish list sets the number of lines: surplus translations are ignored, and gaps
        // are filled with the Turkish line.
        const text = itemAt(marketing.ticker, index);
        return isNonBlank(text) ? text : line;
      }),
      onboarding: base.marketing.onboarding.map((slide) =>
        translated(slide, fieldOf(marketing.onboarding, slide.key), [...SLIDE_TEXTS]),
      ),
      offer: translated(base.marketing.offer, marketing.offer, [...OFFER_TEXTS]),
    },
  };
}

/** Returns the fields of a built-in translation whose Turkish text the service hasn't changed. */
function unchanged<Texts extends object>(
  texts: Partial<Record<keyof Texts, string>> | undefined,
  sent: Texts | undefined,
  builtIn: Texts | undefined,
): UncheckedRecord {
  // Keeps a translation only if the Turkish text sent and the built-in one are identical. If
  // either object is missing, as for a perk past the end of the service's list, nothing is kept. A
  // field that is absent from both objects counts as the same.
  const same = Object.entries(texts ?? {}).filter(
    ([field]) => sent && builtIn && sent[field as keyof Texts] === builtIn[field as keyof Texts],
  );
  return Object.fromEntries(same);
}

/** Returns the built-in translations of a section that still match the Turkish texts of `base`. */
const matchingTranslations: { [section in Section]: (base: AppContent, lang: ContentLang) => UncheckedRecord } = {
  // There are no built-in wheel translations, so slices stay Turkish unless the service sends
  // labels for them.
  wheel: () => ({}),
  gifts(base, lang) {
    // Turns the list into a record of labels by id, so gifts are compared by id and their order
    // doesn't matter. If an id occurs twice, the later label counts.
    const labels = (items: AppContent['gifts']['items']) =>
      Object.fromEntries(items.map(({ id, label }) => [id, label]));
    const names = CONTENT_I18N_DEFAULTS.gifts[lang].labels;
    // If the service renames `tea` but not `rose`, the German labels keep "Rose" and lose "Tee".
    // The tea then shows its new Turkish name instead of a translation of the old one.
    return { labels: unchanged(names, labels(base.gifts.items), labels(CONTENT_DEFAULTS.gifts.items)) };
  },
  vipPerks(base, lang) {
    const { tagline, perks } = CONTENT_I18N_DEFAULTS.vipPerks[lang];
    const builtIn = CONTENT_DEFAULTS.vipPerks;
    // The tagline is wrapped in an object so that `unchanged` can compare it like other fields.
    // Perks are compared by position, title and note separately: a new note drops only the
    // translated note. A perk that changed completely leaves an empty record, which holds its
    // place in the list.
    return {
      ...unchanged({ tagline }, base.vipPerks, builtIn),
      perks: perks.map((perk, index) => unchanged(perk, base.vipPerks.perks[index], builtIn.perks[index])),
    };
  },
  marketing(base, lang) {
    const { ticker, onboarding, offer } = CONTENT_I18N_DEFAULTS.marketing[lang];
    // The loop over the built-in slides finds a translation by key but the service's slide by
    // index. If the service swaps two slides, their differing texts no longer match, and both stay
    // Turkish.
    const builtIn = CONTENT_DEFAULTS.marketing;
    return {
      ticker: ticker.map((line, index) => (base.marketing.ticker[index] === builtIn.ticker[index] ? line : '')),
      onboarding: Object.fromEntries(
        builtIn.onboarding.map((slide, index) => [
          slide.key,
          unchanged(fieldOf(onboarding, slide.key) as UncheckedRecord, base.marketing.onboarding[index], slide),
        ]),
      ),
      offer: unchanged(offer, base.marketing.offer, builtIn.offer),
    };
  },
};

/**
 * Returns the translations for content from the service. If it sends translations for a section, only those are used.
 * Otherwise, the built-in ones are used, except for texts that the service has changed: these must not show their old
 * version in another language.
 */
export function parseContentI18n(raw: unknown, base: AppContent): ContentTranslations {
  // Each section gets an entry even if `raw` is missing or malformed, because failed lookups lead
  // to the built-in translations.
  return Object.fromEntries(
    SECTIONS.map((section) => {
      // The service nests translations inside the content, as in `gifts.i18n.de`. The result
      // leaves out the middle level: `gifts.de`.
      const sent = fieldOf(fieldOf(raw, section), 'i18n');
      // The choice is made per section, not per language. If `gifts.i18n` holds only `en`, German
      // gift names stay Turkish rather than coming from the built-in list. An empty object also
      // counts as sent, while null or a string doesn't.
      const texts = (lang: ContentLang) =>
        typeof sent === 'object' && sent !== null ? fieldOf(sent, lang) : matchingTranslations[section](base, lang);
      // A language whose entry isn't a record is left out. The texts inside an entry aren't
      // checked here, which is why `localizeContent` tests each one before using it.
      return [
        section,
        Object.fromEntries(CONTENT_LANGS.map((lang) => [lang, texts(lang)]).filter(([, entry]) => isRecord(entry))),
      ];
    }),
  );
}
