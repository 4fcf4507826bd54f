import { checkPieces, failedChecks } from '../../checks';
import { type BatakCard, cardOf, HAND_SIZE, MAX_BID, MIN_BID, nextSeat, SEATS, teamOf, trickWinner } from './cards';
import type { BatakState } from './match';

const DECK_SIZE = SEATS * HAND_SIZE;

/** Returns every rule of the game that a match record breaks; empty if the record is valid. */
export function checkBatakState(state: BatakState): string[] {
  if (state.players.length !== SEATS) return [`koltuk sayısı ${state.players.length}`];
  return [
    ...countCards(state),
    ...checkRound(state),
    ...checkTricks(state),
    ...checkHands(state),
    ...checkBid(state),
    ...(state.phase === 'playing' ? checkRunning(state) : checkFinished(state)),
    ...checkScores(state),
    ...failedChecks([[nextSeat(state.dealer) !== state.starter, 'ihaleyi dağıtanın sağı başlatmalı']]),
  ];
}

const countCards = ({ players, trick, tricks }: BatakState) => {
  const places: [string, BatakCard[]][] = [
    ...players.map(({ hand }, seat): [string, BatakCard[]] => [`el${seat}`, hand]),
    ['orta', trick.map((entry) => entry.card)],
    ...tricks.map(({ cards }, k): [string, BatakCard[]] => [`el#${k + 1}`, cards.map((entry) => entry.card)]),
  ];
  const isRight = ({ id, suit, rank }: BatakCard) => cardOf(id)?.suit === suit && cardOf(id)?.rank === rank;
  const wrong = new Set(places.flatMap(([, lying]) => lying.filter((card) => !isRight(card)).map((card) => card.id)));
  return checkPieces({
    piece: 'kart',
    size: DECK_SIZE,
    places,
    isKnown: (id) => !wrong.has(id),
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
  const counts = players.flatMap((player, seat) => {
    const won = tricks.filter(({ winner }) => winner === seat).length;
    return player.tricks === won ? [] : [`koltuk ${seat} el sayısı ${player.tricks}, olması gereken ${won}`];
  });
  if (!trump) return [...counts, ...failedChecks([[tricks.length + trick.length > 0, 'koz yokken kart oynanmış']])];
  const wrong = tricks.flatMap(({ cards, winner }, k) => {
    if (cards.length !== SEATS) return [`el#${k + 1} ${cards.length} kart`];
    return trickWinner(cards, trump) === winner ? [] : [`el#${k + 1} yanlış alan`];
  });
  return [...counts, ...wrong];
}

function checkHands({ players, tricks, trick, leader }: BatakState): string[] {
  const hands = players.flatMap(({ hand }, seat) => {
    const played = trick.some((entry) => entry.seat === seat) ? 1 : 0;
    const expected = HAND_SIZE - tricks.length - played;
    return hand.length === expected ? [] : [`el${seat} ${hand.length} kart, olması gereken ${expected}`];
  });
  const order = trick.flatMap(({ seat }, j) => {
    const expected = (leader + j) % SEATS;
    return seat === expected ? [] : [`ortadaki ${j + 1}. kart koltuk ${seat}, olması gereken ${expected}`];
  });
  return [...hands, ...failedChecks([[trick.length >= SEATS, 'ortada 4 kart kaldı']]), ...order];
}

function checkBid({ bid, bidder, passed, kozMaca, trump }: BatakState): string[] {
  return failedChecks([
    [bidder !== null && (bid < MIN_BID || bid > MAX_BID), `geçersiz ihale ${bid}`],
    [bidder !== null && passed[bidder], 'ihale sahibi pas demiş'],
    [kozMaca && trump !== null && trump !== 'S', 'koz hep maça masasında koz maça değil'],
  ]);
}

function checkRunning(state: BatakState): string[] {
  const { stage, trump, trick, tricks, passed, turn, bidder, leader, lastTrick, matchOver } = state;
  const bidding = stage === 'bid';
  const playing = stage === 'play';
  return failedChecks([
    [bidding && (trump !== null || trick.length + tricks.length > 0), 'ihalede kart oynanmış'],
    [bidding && passed[turn], 'pas diyenin sırası'],
    [bidding && passed.filter(Boolean).length >= SEATS, 'herkes pas demiş'],
    [!bidding && bidder === null, 'ihale sahibi yok'],
    [stage === 'trump' && (trump !== null || turn !== bidder), 'koz seçimi bozuk'],
    [playing && trump === null, 'oyunda koz yok'],
    [playing && turn !== (leader + trick.length) % SEATS, 'oyun sırası bozuk'],
    [playing && tricks.length === 0 && leader !== bidder, 'ilk eli ihale sahibi açmalı'],
    [playing && tricks.length > 0 && leader !== lastTrick?.winner, 'eli alan açmalı'],
    [matchOver, 'oyun sürerken maç bitmiş'],
  ]);
}

function checkFinished({ tricks, trick, dealResult, matchOver, round, deals }: BatakState): string[] {
  return failedChecks([
    [tricks.length !== HAND_SIZE || trick.length > 0, 'dağıtım bitmeden bitti sayılmış'],
    [dealResult === null, 'dağıtım özeti yok'],
    [matchOver !== round >= deals, 'maç sonu yanlış'],
  ]);
}

function checkScores({ players, results, round, phase, pairs }: BatakState): string[] {
  const expected = phase === 'playing' ? round - 1 : round;
  const sums = players.flatMap(({ score }, seat) => {
    const sum = results.reduce((total, { deltas }) => total + deltas[seat], 0);
    return score === sum ? [] : [`koltuk ${seat} puanı ${score}, toplam ${sum}`];
  });
  const apart = pairs && players.some(({ score }, seat) => score !== players[teamOf(seat)].score);
  return [
    ...failedChecks([[results.length !== expected, 'dağıtım özeti sayısı yanlış']]),
    ...sums,
    ...failedChecks([[apart, 'eşlerin puanı farklı']]),
  ];
}
