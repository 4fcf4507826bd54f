/*
 * Audits a match state against the rules and gathers a message for each rule it breaks.
 * checkBatakState first confirms the number of seats, then joins the lists from the separate
 * checks, running either checkRunning or checkFinished depending on the phase. Trick counts, hand
 * sizes, winners and scores are worked out again from the recorded tricks and results, then
 * compared with the stored values. In the pairs given to failedChecks, a true condition means the
 * rule is broken.
 */
import { failedChecks, piecePlacementProblems } from '../../checks';
import { type BatakCard, cardOf, HAND_SIZE, MAX_BID, MIN_BID, nextSeat, SEATS, teamOf, trickWinner } from './cards';
import type { BatakState } from './match';

const DECK_SIZE = SEATS * HAND_SIZE;

/** Returns a message for each problem found in the match state; empty if there is none. */
export function checkBatakState(state: BatakState): string[] {
  // Later checks index arrays by seat and count modulo SEATS, so a wrong number of players ends
  // the check here with a single message.
  if (state.players.length !== SEATS) return [`koltuk sayısı ${state.players.length}`];
  return [
    ...checkCards(state),
    ...checkRound(state),
    ...checkTricks(state),
    ...checkHands(state),
    ...checkBid(state),
    ...(state.phase === 'playing' ? checkRunning(state) : checkFinished(state)),
    ...checkScores(state),
    ...failedChecks([[nextSeat(state.dealer) !== state.starter, 'ihaleyi dağıtanın sağı başlatmalı']]),
  ];
}

const checkCards = ({ players, trick, tricks }: BatakState) => {
  const places: [string, BatakCard[]][] = [
    ...players.map(({ hand }, seat): [string, BatakCard[]] => [`el${seat}`, hand]),
    ['orta', trick.map((entry) => entry.card)],
    ...tricks.map(({ cards }, k): [string, BatakCard[]] => [`el#${k + 1}`, cards.map((entry) => entry.card)]),
  ];
  // Looks the id up in the full deck and compares both fields, so the id "D10" stored with another
  // suit fails, as does an id the deck doesn't have.
  const isRealCard = ({ id, suit, rank }: BatakCard) => cardOf(id)?.suit === suit && cardOf(id)?.rank === rank;
  const invalidIds = new Set(
    places.flatMap(([, cards]) => cards.filter((card) => !isRealCard(card)).map((card) => card.id)),
  );
  return piecePlacementProblems({
    piece: 'kart',
    size: DECK_SIZE,
    places,
    // One card with a wrong suit or rank makes its id invalid in every place.
    isKnown: (id) => !invalidIds.has(id),
    unknown: 'geçersiz',
  });
};

function checkRound({ turn, round, deals, dealer, starter, tricks }: BatakState): string[] {
  return failedChecks([
    [!Number.isInteger(turn) || turn < 0 || turn >= SEATS, `geçersiz sıra ${turn}`],
    [round < 1 || round > deals, `dağıtım ${round}/${deals}`],
    [dealer !== (starter + SEATS - 1) % SEATS, 'dağıtan ile başlayan uyuşmuyor'],
    [tricks.length > HAND_SIZE, `${tricks.length} el oynanmış`],
  ]);
}

function checkTricks({ players, tricks, trick, trump }: BatakState): string[] {
  const countErrors = players.flatMap((player, seat) => {
    const won = tricks.filter(({ winner }) => winner === seat).length;
    return player.tricks === won ? [] : [`koltuk ${seat} el sayısı ${player.tricks}, olması gereken ${won}`];
  });
  // trickWinner needs a trump, so without one only the trick counts are checked, and that no card
  // has been played yet.
  if (!trump)
    return [...countErrors, ...failedChecks([[tricks.length + trick.length > 0, 'koz yokken kart oynanmış']])];
  const trickErrors = tricks.flatMap(({ cards, winner }, k) => {
    // This has to come before trickWinner, which would throw on an empty trick.
    if (cards.length !== SEATS) return [`el#${k + 1} ${cards.length} kart`];
    return trickWinner(cards, trump) === winner ? [] : [`el#${k + 1} yanlış alan`];
  });
  return [...countErrors, ...trickErrors];
}

function checkHands({ players, tricks, trick, leader }: BatakState): string[] {
  const handErrors = players.flatMap(({ hand }, seat) => {
    const played = trick.some((entry) => entry.seat === seat) ? 1 : 0;
    // After three finished tricks a seat must hold 10 cards, or 9 if it has already played to the
    // current trick.
    const expected = HAND_SIZE - tricks.length - played;
    return hand.length === expected ? [] : [`el${seat} ${hand.length} kart, olması gereken ${expected}`];
  });
  const orderErrors = trick.flatMap(({ seat }, j) => {
    // If seat 3 leads, the cards must come from seats 3, 0 and 1 in that order.
    const expected = (leader + j) % SEATS;
    return seat === expected ? [] : [`ortadaki ${j + 1}. kart koltuk ${seat}, olması gereken ${expected}`];
  });
  return [...handErrors, ...failedChecks([[trick.length >= SEATS, 'ortada 4 kart kaldı']]), ...orderErrors];
}

/**
 * The bid stays 0 until someone bids, so its range is checked only when there is a bidder.
 */
function checkBid({ bid, bidder, passed, kozMaca, trump }: BatakState): string[] {
  return failedChecks([
    [bidder !== null && (bid < MIN_BID || bid > MAX_BID), `geçersiz ihale ${bid}`],
    [bidder !== null && passed[bidder], 'ihale sahibi pas demiş'],
    [kozMaca && trump !== null && trump !== 'S', 'koz hep maça masasında koz maça değil'],
  ]);
}

/**
 * During play the turn follows from the leader: if seat 2 leads and two cards are on the table,
 * seat 0 must be next.
 */
function checkRunning(state: BatakState): string[] {
  const { stage, trump, trick, tricks, passed, turn, bidder, leader, lastTrick, matchOver } = state;
  const isBidding = stage === 'bid';
  const isPlaying = stage === 'play';
  return failedChecks([
    [isBidding && (trump !== null || trick.length + tricks.length > 0), 'ihalede kart oynanmış'],
    [isBidding && passed[turn], 'pas diyenin sırası'],
    [isBidding && passed.filter(Boolean).length >= SEATS, 'herkes pas demiş'],
    [!isBidding && bidder === null, 'ihale sahibi yok'],
    [stage === 'trump' && (trump !== null || turn !== bidder), 'koz seçimi bozuk'],
    [isPlaying && trump === null, 'oyunda koz yok'],
    [isPlaying && turn !== (leader + trick.length) % SEATS, 'oyun sırası bozuk'],
    [isPlaying && tricks.length === 0 && leader !== bidder, 'ilk eli ihale sahibi açmalı'],
    [isPlaying && tricks.length > 0 && leader !== lastTrick?.winner, 'eli alan açmalı'],
    [matchOver, 'oyun sürerken maç bitmiş'],
  ]);
}

function checkFinished({ tricks, trick, dealResult, matchOver, round, deals }: BatakState): string[] {
  // `>=` binds tighter than `!==`, so the last condition compares matchOver with whether the final
  // round has been reached.
  return failedChecks([
    [tricks.length !== HAND_SIZE || trick.length > 0, 'dağıtım bitmeden bitti sayılmış'],
    [dealResult === null, 'dağıtım özeti yok'],
    [matchOver !== round >= deals, 'maç sonu yanlış'],
  ]);
}

function checkScores({ players, results, round, phase, pairs }: BatakState): string[] {
  // In round 3, two results are expected while the deal is running and three once it has finished.
  const expected = phase === 'playing' ? round - 1 : round;
  const scoreErrors = players.flatMap(({ score }, seat) => {
    const sum = results.reduce((total, { deltas }) => total + deltas[seat], 0);
    return score === sum ? [] : [`koltuk ${seat} puanı ${score}, toplam ${sum}`];
  });
  // teamOf returns 0 or 1, which is also a seat in that team, so seat 2 is compared with seat 0
  // and seat 3 with seat 1.
  const partnersDiffer = pairs && players.some(({ score }, seat) => score !== players[teamOf(seat)].score);
  return [
    ...failedChecks([[results.length !== expected, 'dağıtım özeti sayısı yanlış']]),
    ...scoreErrors,
    ...failedChecks([[partnersDiffer, 'eşlerin puanı farklı']]),
  ];
}
