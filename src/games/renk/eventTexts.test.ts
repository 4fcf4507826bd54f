/*
 * Checks what a list of game events turns into: the toast, banner and card flights on the table,
 * the sounds, and the text for screen readers. Small factories build the events around real cards
 * from the deck, and the player always sits at seat 0, so an event for seat 0 addresses the player
 * and one for another seat names its owner. The refusal texts for a dropped card depend on the
 * view alone.
 */
import type { GameEvent } from '../engine';
import { describeRenkEvents, dropRefusal, renkAnnouncement } from './eventTexts';
import { buildDeck, type RenkCardData } from './rules/cards';
import type { RenkView } from './rules/view';
import { renkCues } from './sounds';

/**
 * The cast hides a failed lookup: an id that isn't in the deck gives undefined, and `play` then
 * throws when it reads the default colour.
 */
const card = (id: string) => buildDeck(true).find((held) => held.id === id) as RenkCardData;
/**
 * For a wild card, pass the chosen colour as `color`, because the toast and the announcement take
 * the colour's name from the event, not from the card.
 */
const play = (seat: number, id: string, color = card(id).color) => ({ kind: 'play', seat, card: card(id), color });
const draw = (seat: number, count: number, reason: string) => ({ kind: 'draw', seat, count, reason });
/**
 * `describeRenkEvents` looks only for an event of this kind, not at its winner. Its presence
 * suppresses the colour toast and the banner of a played card.
 */
const END = { kind: 'end', winner: 0, canakCount: 0, canakTotal: 0 };

const nameOf = (seat: number) => ['Sen', 'Ayşe', 'Can'][seat];
const digestOf = (list: object[]) => describeRenkEvents(list as GameEvent[], 0, nameOf);

// The expected toast is the one with the highest rank. In the wild draw four case the ranks are 3
// for the colour, 9 for the missed call, 6 for the penalty and 4 for the skip, so the missed call
// is shown. A skip and a reverse both have rank 4, and then the later event wins.
test.each<[string, object[], string | null, string | null]>([
  ['an empty list', [], null, null],
  ['a list without valid events', [undefined, 7] as never, null, null],
  ['a skip against the player', [play(1, 'RAa'), { kind: 'skip', seat: 0 }], 'warn Sıran geçti', 'ATLA!'],
  [
    'a skip followed by a reverse',
    [
      { kind: 'skip', seat: 1 },
      { kind: 'reverse', dir: -1 },
    ],
    'info Yön değişti: ters yön',
    null,
  ],
  [
    'a wild draw four with a missed call',
    [play(0, 'W4a', 'B'), draw(0, 2, 'sonKart'), draw(1, 4, 'penalty'), { kind: 'skip', seat: 1 }],
    'warn SON KART! demedin: 2 kart çektin',
    '+4',
  ],
  ["another player's wild", [play(1, 'Wa', 'G')], 'info Ayşe rengi Yeşil yaptı', null],
  ['the card that ends the match', [play(1, 'W4a', 'G'), END], null, null],
  [
    'a pot card',
    [play(1, 'C1', 'R'), { kind: 'canak', seat: 1, count: 1, total: 1200 }],
    'info Çanak büyüdü: 1.2K çip',
    'ÇANAK!',
  ],
])('%s shows at most one toast and one banner', (_situation, events, toast, banner) => {
  const digest = digestOf(events);
  expect([digest.toast && `${digest.toast.tone} ${digest.toast.text}`, digest.banner?.text ?? null]).toEqual([
    toast,
    banner,
  ]);
});

test('drawn cards fly in the order of the draws, and a draw without a card is left out', () => {
  const { draws } = digestOf([draw(0, 2, 'sonKart'), draw(1, 0, 'normal'), draw(2, 4, 'penalty')]);
  expect(draws.map(({ seat, count }) => [seat, count])).toEqual([
    [0, 2],
    [2, 4],
  ]);
});

test.each([
  [{ pending: 2 }, 'Üstüne yalnız +2 atabilir ya da cezayı çekebilirsin'],
  [{ drawnId: 'R5a' }, 'Yalnız çektiğin kartı atabilir ya da geçebilirsin'],
  [{}, 'Uymuyor: Yeşil ya da 7 at'],
  [{ matchKind: 'skip' }, 'Uymuyor: Yeşil ya da Atla at'],
  [{ matchKind: 'wild' }, 'Uymuyor: Yeşil bir kart at'],
])("for %j, a card that doesn't fit is refused with: %s", (changes, text) => {
  // The changes come last so that they override the defaults. `dropRefusal` checks `pending`
  // first, then `drawnId`, and only then the colour and the kind to match.
  const view = { pending: 0, drawnId: null, color: 'G', matchKind: 'num', matchValue: 7, ...changes };
  expect(dropRefusal(view as RenkView)).toBe(text);
});

test.each<[string, object[], string[]]>([
  [
    "the player's own draw two",
    [play(0, 'RPa'), draw(1, 2, 'penalty')],
    ['cardSlide 0 0.32', 'cardPlace 300 0.9', 'cardPlus 240', 'cardSlide 60 0.45', 'cardSlide 140 0.41'],
  ],
  [
    'a missed call before a penalty',
    [draw(0, 2, 'sonKart'), draw(1, 6, 'penalty')],
    [
      'error 0 0.4',
      'cardSlide 60 0.45',
      'cardSlide 140 0.41',
      'cardSlide 200 0.45',
      'cardSlide 280 0.41',
      'cardSlide 360 0.38',
      'cardSlide 440 0.34',
    ],
  ],
  ['a wild draw four that wins', [play(1, 'W4a', 'R'), END], ['cardSlide 0 0.42', 'cardPlace 300 0.9']],
])('plays the sounds of %s', (_situation, events, expected) => {
  const cues = renkCues(null, { mySeat: 0 } as unknown as RenkView, events as GameEvent[]);
  // Each cue becomes one string of name, start and volume. A missing start counts as 0, and a
  // missing volume leaves nothing behind, as in 'cardPlus 240'. `Number` drops trailing zeros, so
  // 0.90 is written as 0.9.
  const played = cues.map(({ name, at = 0, volume }) =>
    [name, at, volume === undefined ? '' : Number(volume.toFixed(2))].join(' ').trim(),
  );
  expect(played).toEqual(expected);
});

test.each<[string, object[], Partial<RenkView>, string]>([
  ['the open card at the start', [{ kind: 'round_start' }], {}, 'Ortadaki kart: Kırmızı 5'],
  ['whose turn it is before the card that led to it', [play(1, 'R2a')], { turn: 0 }, 'SIRA SENDE. Ayşe: Kırmızı 2'],
  ['the chosen colour with its card', [play(1, 'Wa', 'G')], {}, 'Ayşe: Renk Seç, Yeşil'],
  ['no colour if the card ended the match', [play(1, 'W4a', 'G')], { matchOver: true }, 'Ayşe: +4 Renk'],
  [
    'no direction after the card that reverses it',
    [play(1, 'RTa'), { kind: 'reverse', dir: -1 }],
    {},
    'Ayşe: Kırmızı Ters',
  ],
  [
    'a penalty with the cards drawn',
    [play(1, 'RPa'), { kind: 'sonKart', seat: 1 }, draw(0, 2, 'penalty'), { kind: 'skip', seat: 0 }],
    {},
    'Ayşe: Kırmızı +2, son kart, 2 kart çektin: Sarı 3, Mavi 1',
  ],
  ['that a player keeps a drawn card', [draw(1, 1, 'normal')], {}, 'Ayşe çekti'],
  ['nothing about a drawn card that may still be played', [draw(1, 1, 'normal')], { afterDraw: true }, ''],
  [
    "a drawn card with the player's options",
    [draw(0, 1, 'normal')],
    { turn: 0, drawnId: 'R1a' },
    'Kırmızı 1 çektin: at ya da geç',
  ],
])('a screen reader says %s', (_what, events, changes, expected) => {
  // By default it is seat 1's turn, so there is no turn hint and the text consists of the events
  // alone. Cases that set `turn` to 0 get the hint first.
  const table = { phase: 'playing', mySeat: 0, turn: 1, pending: 0, color: 'R', matchKind: 'num', matchValue: 5 };
  const view = { ...table, top: card('R5a'), myHand: [card('R1a')], ...changes } as RenkView;
  // Two new cards are the most that are still named. Because there are new cards, the skip after
  // the penalty adds no text of its own.
  expect(renkAnnouncement(events as GameEvent[], view, [card('Y3a'), card('B1a')], nameOf)).toBe(expected);
});
