/*
 * Checks the texts, labels and sounds that the Batak table derives from a view, mostly as seat 0
 * sees them. The states come from `newTestMatch` and `matchWithHands`, with single fields
 * overwritten to reach a situation without playing up to it. Results of deals are computed by the
 * real `scoreDeal`, so their rows and sentences are checked against actual scoring; the tests on
 * ties set the scores directly. The last table covers `batakCues`.
 */
import type { NamesAndAvatarsById } from '../../table/match/seatNames';
import type { GameEvent } from '../engine';
import type { BatakState } from './rules/match';
import { scoreDeal } from './rules/steps';
import { type BatakView, batakViewFor, legalFromView } from './rules/view';
import { type CardPlayAnimation, createTableDisplayState } from './scene';
import { batakCues } from './sounds';
import {
  bidChipSubtitle,
  dealResultRows,
  dealResultText,
  getEndCardContent,
  getTurnLabel,
  handCardLabel,
  knownTrump,
  scoreLines,
  statusLineContent,
  trumpBadgeSubtitle,
} from './tableTexts';
import { matchWithHands, newTestMatch, parseCards } from './testTable';

/**
 * Stands for the player in seat 1. Cem and Derya have no entry here, so their names in the
 * expected rows don't come from the roster.
 */
const roster: NamesAndAvatarsById = { p1: { name: 'Işıl' } };
const viewOf = (state: BatakState, seat = 0) => batakViewFor(state, seat);

const status = (view: BatakView) => statusLineContent(createTableDisplayState(1, view), roster, legalFromView(view));

// A row gives a situation, its view and the part of the status line that matters; null means that
// no line is shown. Hearts are trump in the hands from `matchWithHands`, so `S2 H3` can't lead the
// heart yet, while a lone `S2` has no such limit. With `SA S2` against a led `SK`, the ace has to
// be played.
test.each<[string, BatakView, object | null]>([
  ['another player is bidding', viewOf(newTestMatch({}, 1)), { kind: 'wait', text: 'Işıl düşünüyor' }],
  ['the player is bidding in the panel', viewOf(newTestMatch({}, 0)), null],
  [
    'another player is choosing the trump',
    viewOf({ ...newTestMatch({}, 1), stage: 'trump' }),
    { kind: 'wait', text: 'Işıl kozu seçiyor' },
  ],
  [
    'the player leads before trumps are broken',
    viewOf(matchWithHands(['S2 H3'])),
    { left: 'Eli sen açıyorsun', right: 'Koz çıkmadı: kozla açamazsın' },
  ],
  [
    'the player may lead any card',
    viewOf(matchWithHands(['S2'])),
    { left: 'Eli sen açıyorsun', right: null, suit: null },
  ],
  [
    'the player has to follow suit',
    viewOf(matchWithHands(['SA S2'], 'SK', { turn: 0 })),
    { left: 'Maça açıldı', right: 'Papazdan büyüğünü at', suit: 'S' },
  ],
])('shows the right status line, if any, when %s', (_situation, view, expected) => {
  if (expected) expect(status(view)).toMatchObject(expected);
  else expect(status(view)).toBeNull();
});

test('the contract is shown above the hand, but not read out while the trump panel is open', () => {
  const won = { ...newTestMatch({}, 0), stage: 'trump' as const, bidder: 0, bid: 6 };
  const notice = { id: 1, kind: 'info' as const, text: 'İhale sende · 6 el' };
  // In the first state the player is choosing the trump, in the second they are playing cards.
  // Both get the same notice, so a difference in `spokenText` comes from the stage.
  const statuses = [won, matchWithHands(['S2'])].map((state) => {
    const view = viewOf(state);
    return statusLineContent({ ...createTableDisplayState(1, view), notice }, roster, legalFromView(view));
  });
  expect(statuses).toMatchObject([{ text: notice.text, spokenText: undefined }, { spokenText: notice.text }]);
});

test('the next turn is announced after the winner of the trick', () => {
  const view = viewOf(matchWithHands(['S2 H3', 'S3'], '', { turn: 1 }));
  const statuses = (['fly', 'hold', 'sweep'] as const).map((stage) => {
    // A partial scene is enough here, and the cast hides the fields left out. The code under test
    // has to get by with `stage`, `full` and `winner`.
    const scene = { stage, full: [], winner: 1 } as unknown as CardPlayAnimation;
    return statusLineContent({ ...createTableDisplayState(1, view), scene }, roster, legalFromView(view));
  });
  expect(statuses).toMatchObject([null, { text: 'Eli Işıl aldı' }, { text: 'Işıl düşünüyor' }]);
});

test('names get Turkish suffixes and capitals', () => {
  // The Turkish suffix depends on the end of the name: -da after Işıl, but -te after Muhammet,
  // with its front vowel and voiceless t.
  expect(getTurnLabel(viewOf(newTestMatch({}, 1)), roster)).toBe("SIRA IŞIL'DA");
  expect(getTurnLabel(viewOf(newTestMatch({}, 0)), roster)).toBe('SIRA SENDE');
  // The id is read from the match, so that the long name belongs to seat 1. The label keeps just
  // the first name.
  const long = { ...roster, [viewOf(newTestMatch({}, 1)).players[1].id]: { name: 'Muhammet Karaosmanoğlu' } };
  expect(getTurnLabel(viewOf(newTestMatch({}, 1)), long)).toBe("SIRA MUHAMMET'TE");
  const won = { ...newTestMatch({}, 1), stage: 'trump' as const, bidder: 1, bid: 6 };
  expect([bidChipSubtitle(viewOf(won), roster), bidChipSubtitle(viewOf(won, 1), roster)]).toEqual([
    "İhale Işıl'da · 6 el",
    'İhale sende · 6 el',
  ]);
});

// With `kozMaca`, `knownTrump` answers 'S' while the bidding is still going on. In the last row no
// heart has been played yet, hence 'açılmadı'.
test.each([
  ['is still to be chosen', newTestMatch(), [null, 'İhale sürüyor']],
  ['is always spades', newTestMatch({ kozMaca: 1 }), ['S', 'Hep maça']],
  ['has been chosen', matchWithHands([]), ['H', 'Kupa · açılmadı']],
])('the badge describes a trump that %s', (_trump, state, expected) => {
  expect([knownTrump(viewOf(state)), trumpBadgeSubtitle(viewOf(state))]).toEqual(expected);
});

test('the label of a card says what can be done with it', () => {
  const [card] = parseCards('HK');
  // The variants below start from this state. An unplayable card says so even though `mustPlay` is
  // true, and the invitation to tap again needs both `selected` and `mustPlay`.
  const state = { trump: 'H' as const, selected: false, mustPlay: true, playable: true };
  expect([
    handCardLabel(card, state),
    handCardLabel(card, { ...state, selected: true }),
    handCardLabel(card, { ...state, playable: false }),
    handCardLabel(card, { ...state, selected: true, mustPlay: false }),
  ]).toEqual([
    'Kupa Papaz (koz), seç',
    'Kupa Papaz (koz), seçili, atmak için yeniden dokun',
    'Kupa Papaz (koz), şu an oynanamaz',
    'Kupa Papaz (koz), seçili',
  ]);
});

/**
 * Builds the state after a first deal, so a player's total equals the delta of that deal. Seat 0
 * bids 5 and passes later, which is what 'Pas dedin' reports.
 */
function finishedDeal(pairs: boolean, tricks: number[], bidder: number, bid: number) {
  const score = scoreDeal(tricks, bidder, bid, pairs);
  const base = newTestMatch({ pairs: pairs ? 1 : 0 });
  const result = { round: 1, bidder, bid, trump: 'H' as const, tricks, ...score };
  const players = base.players.map((player, seat) => ({ ...player, score: score.deltas[seat] }));
  const bids = [
    { seat: 0, value: 5 },
    { seat: 1, value: bid },
    { seat: 0, value: null },
  ];
  const state: BatakState = { ...base, players, bids, bidder, bid, phase: 'finished', dealResult: result };
  return { view: viewOf(state), result };
}

test('the result of a deal lists what each player bid and took', () => {
  const { view, result } = finishedDeal(false, [3, 6, 2, 2], 1, 7);
  // The rows start with the bidder and go on round the table: seats 1, 2, 3, 0. Seat 1 took 6
  // tricks of the 7 it bid, so it loses 7.
  expect(dealResultRows(view, roster, result).map(({ name, sub, delta, batak }) => [name, sub, delta, batak])).toEqual([
    ['Işıl', 'Söyledi 7 · aldı 6 · toplam −7', -7, true],
    ['Cem', 'Aldı 2 el · toplam 2', 2, false],
    ['Derya', 'Aldı 2 el · toplam 2', 2, false],
    ['Sen', 'Pas dedin · aldın 3 el · toplam 3', 3, false],
  ]);
  expect(dealResultText(view, roster, result)).toBe('Işıl 7 söyledi, 6 aldı → söylediği kadar eksi');
  // With 8 tricks against a bid of 7, the trick above the bid earns a point too.
  const own = finishedDeal(false, [8, 2, 2, 1], 0, 7);
  expect(dealResultText(own.view, roster, own.result)).toBe('Sen 7 söyledin, 8 aldın → aldığın kadar artı');
});

test('partners are scored together', () => {
  // Seats 1 and 3 took 4 + 4 = 8 and just make the contract; seats 0 and 2 have 3 + 2 = 5.
  const { view, result } = finishedDeal(true, [3, 4, 2, 4], 1, 8);
  expect(dealResultRows(view, roster, result).map(({ name, sub, delta, me }) => [name, sub, delta, me])).toEqual([
    ['Işıl & Derya', 'Aldı 8 el · ihale 8 · toplam 8', 8, false],
    ['Sen & Cem', 'Aldı 5 el · toplam 5', 5, true],
  ]);
  expect(dealResultText(view, roster, result)).toBe('Takım 8 söyledi, 8 aldı → aldığı kadar artı');
  expect(scoreLines(view, roster)).toEqual([
    { name: 'Onlar', score: 8, me: false },
    { name: 'Biz', score: 5, me: true },
  ]);
  expect(getEndCardContent(view, roster, null)).toMatchObject({
    subtitle: 'Rakip takım kazandı',
    rows: [{ win: true }, {}],
  });
});

test('a match without pairs can have several winners, and a tie between pairs has none', () => {
  const viewWithScores = (options: object, scores: number[]) => {
    const base = newTestMatch({ deals: 5, ...options });
    return viewOf({ ...base, players: base.players.map((player, seat) => ({ ...player, score: scores[seat] })) });
  };
  const alone = getEndCardContent(viewWithScores({}, [9, -12, 9, 3]), roster, null);
  // Equal scores share a rank, and the rank after them is skipped: 9, 9, 3 and -12 are ranked 1,
  // 1, 3 and 4.
  expect(alone.rows.map(({ rank, name, value, win }) => [rank, name, value, win])).toEqual([
    [1, 'Sen', '9 puan', true],
    [1, 'Cem', '9 puan', true],
    [3, 'Derya', '3 puan', false],
    [4, 'Işıl', '−12 puan', false],
  ]);
  expect(alone.subtitle).toBe('5 el oynandı');
  const level = getEndCardContent(viewWithScores({ pairs: 1 }, [7, 7, 7, 7]), roster, null);
  expect(level).toMatchObject({ subtitle: 'Takımlar berabere', rows: [{ rank: 1 }, { rank: 1 }] });
});

const played = (cut: boolean) => ({ kind: 'play', seat: 1, card: parseCards('S2')[0], cut });
/**
 * One delta is enough, since the view belongs to seat 0 and `batakCues` looks up the delta of that
 * seat.
 */
const dealEnd = (delta: number, matchOver = false) => ({ kind: 'deal_end', summary: { deltas: [delta] }, matchOver });
const DEAL_SOUNDS = Array.from({ length: 8 }, (_, i) => `cardSlide ${55 * i}`);

// In a ruff, the knock coincides with `cardPlace`. A deal result that comes with its last trick
// sounds 950 ms later than one without, because the full trick is held first.
test.each<[string, object[], string[]]>([
  ['the first deal', [{ kind: 'round_start', round: 1 }], DEAL_SOUNDS],
  ['a later deal', [{ kind: 'round_start', round: 2 }], ['cardShuffle 0', ...DEAL_SOUNDS]],
  ['a ruff', [played(true), { kind: 'turn' }], ['cardSlide 0', 'cardPlace 240', 'knock 240']],
  ['a full trick', [played(false), { kind: 'trick' }], ['cardSlide 0', 'cardPlace 240', 'cardCollect 1210']],
  ['a won deal', [{ kind: 'trick' }, dealEnd(9)], ['cardCollect 1210', 'win 1740']],
  ['a lost deal without its last trick', [dealEnd(-7)], ['lose 790']],
  ['the end of the match, which has its own sound', [dealEnd(9, true)], []],
])('plays the right sounds for %s', (_what, events, expectedCues) => {
  const cues = batakCues(null, viewOf(newTestMatch()), events as GameEvent[]);
  // A cue without `at` is listed with a delay of 0.
  expect(cues.map(({ name, at = 0 }) => `${name} ${at}`)).toEqual(expectedCues);
});
