/*
 * Compares a match record with the rules and collects a Turkish message for each contradiction
 * instead of throwing. Checks run from shape to meaning: first the seats and both checker arrays,
 * then shared points and general fields, then whatever the phase demands. A finished round is
 * compared with its result, a running one with its dice and moves. Nothing here changes the
 * record.
 */
import { failedChecks } from '../../checks';
import { BAR, CHECKERS, diceToPlay, OFF, POINTS, type SeatCheckerCounts, singleSteps } from './board';
import { checkersBySide, type TavlaState } from './match';

/** Returns the problems found in a match record; empty if the record is consistent. */
export function checkTavlaState(state: TavlaState): string[] {
  const seatProblems = failedChecks([[state.players.length !== 2, `oyuncu sayısı ${state.players.length}`]]);
  if (!Array.isArray(state.pos) || state.pos.length !== 2) return [...seatProblems, 'taş dizisi yok'];
  const countProblems = [...seatProblems, ...state.pos.flatMap(checkSide)];
  // Later checks index into both sides and count borne-off checkers, so a malformed side ends the
  // work here.
  if (countProblems.length > 0) return countProblems;

  const problems = [...checkPoints(state), ...checkFields(state)];
  if (state.phase === 'finished') return [...problems, ...checkFinished(state)];
  if (state.phase !== 'playing') return [...problems, `geçersiz evre ${state.phase}`];
  return [...problems, ...checkRunning(state), ...checkTurn(state)];
}

const isCount = (value: unknown): value is number => Number.isInteger(value) && (value as number) >= 0;
const isDie = (value: unknown): value is number => isCount(value) && value >= 1 && value <= 6;
const isSeat = (seat: number) => seat === 0 || seat === 1;

/**
 * `flatMap` passes the array index as `seat`. Length is tested before contents, and contents
 * before the sum, so the total is only taken over whole, non-negative counts.
 */
function checkSide(side: SeatCheckerCounts, seat: number): string[] {
  if (!Array.isArray(side) || side.length !== BAR + 1) return [`koltuk ${seat} taş dizisi uzunluğu yanlış`];
  if (!side.every(isCount)) return [`koltuk ${seat} geçersiz taş sayısı`];
  const sum = side.reduce((total, count) => total + count, 0);
  return failedChecks([[sum !== CHECKERS, `koltuk ${seat} taş toplamı ${sum}, olması gereken ${CHECKERS}`]]);
}

/**
 * Each side counts points from its own end, so the same place is `point` for one and `25 - point`
 * for the other: seat 0's 6 is seat 1's 19.
 */
function checkPoints({ pos: [first, second] }: TavlaState): string[] {
  const shared: string[] = [];
  for (let point = 1; point <= POINTS; point++) {
    if (first[point] > 0 && second[25 - point] > 0) shared.push(`mutlak hane ${point}'de iki oyuncunun taşı var`);
  }
  return shared;
}

function checkFields({ turn, starter, seed, opening, players }: TavlaState): string[] {
  const dice = opening?.dice;
  // Opening dice are indexed by seat and can't tie, so the starter's die must be the larger. This
  // also holds for a forced starter, because `rollOpening` swaps the dice: 2 and 5 with seat 0
  // forced become 5 and 2.
  const isOpeningValid = dice?.length === 2 && dice.every(isDie) && dice[0] !== dice[1];
  return failedChecks([
    [!isSeat(turn), `geçersiz sıra ${turn}`],
    [!isSeat(starter), `geçersiz başlayan ${starter}`],
    [seed?.length !== 4 || !seed.every((word) => isCount(word) && word < 2 ** 32), 'zar tohumu bozuk'],
    [!isOpeningValid, 'açılış zarları bozuk'],
    [isOpeningValid && dice[starter] !== Math.max(...dice), 'açılışta büyük atan başlamadı'],
    [!players.every((player) => isCount(player.score)), 'geçersiz maç puanı'],
  ]);
}

const hasReachedTarget = ({ players, target }: TavlaState) => players.some((player) => player.score >= target);

function checkFinished(state: TavlaState): string[] {
  const { result, pos, matchOver } = state;
  // Kept apart because it is reported even when the result is missing.
  const matchEnd: [boolean, string] = [matchOver !== hasReachedTarget(state), 'maç sonu bilgisi puanlarla uyuşmuyor'];
  if (!result) return failedChecks([[true, 'el bitti ama sonuç yok'], matchEnd]);
  // An impossible winner such as 2 makes both lookups undefined, so the checks below report it
  // instead of throwing.
  const loserOff = pos[1 - result.winner]?.[OFF];
  const mars = loserOff === 0;
  return failedChecks([
    [pos[result.winner]?.[OFF] !== CHECKERS, 'kazanan bütün taşlarını toplamamış'],
    [loserOff >= CHECKERS, 'kaybeden de bütün taşlarını toplamış'],
    [result.mars !== mars || result.points !== (mars ? 2 : 1), 'el puanı yanlış'],
    matchEnd,
  ]);
}

const checkRunning = (state: TavlaState) =>
  failedChecks([
    [state.result !== null, 'el sürerken sonuç var'],
    [state.matchOver, 'el sürerken maç bitti görünüyor'],
    [hasReachedTarget(state), 'maç puanına ulaşılmış ama maç sürüyor'],
    [state.pos.some((side) => side[OFF] >= CHECKERS), 'taşlarını toplayan var ama el sürüyor'],
  ]);

function checkTurn(state: TavlaState): string[] {
  const { rolled, dice, remaining, turnMoves, turn, openingTurn, starter } = state;
  if (!rolled) {
    return failedChecks([[dice.length + remaining.length + turnMoves.length > 0, 'zar atılmadan zar ya da hamle var']]);
  }
  if (dice.length !== 2 || !dice.every(isDie)) return ['zarlar bozuk'];
  // Played and remaining dice together must equal the throw. After one move of a 4-4, three 4s
  // remain and one is in `turnMoves`, which makes the four expected.
  const thrownDice = diceToPlay(dice[0], dice[1]);
  const accountedDice = [...remaining, ...turnMoves.map((move) => move.die)];
  // A bad `turn` is already reported by `checkFields`; seat 0 stands in so that the side lookup
  // still works.
  const { me, op } = checkersBySide(state, isSeat(turn) ? turn : 0);
  const isStuck = remaining.length > 0 && singleSteps(me, op, remaining).length === 0;
  // The dice are sorted as copies, since the order of play is free and the record must stay
  // untouched.
  return failedChecks([
    [accountedDice.length !== thrownDice.length, 'oynanan ve kalan zar sayısı tutmuyor'],
    [[...accountedDice].sort().join() !== [...thrownDice].sort().join(), 'kullanılan zarlar atılan zarlarla uyuşmuyor'],
    [turnMoves.some((move) => move.seat !== turn), 'bu sıranın hamlesi başka koltuğun'],
    [isStuck, 'oynanacak hamle yok ama sıra geçmedi'],
    [remaining.length === 0, 'zarlar bitti ama sıra geçmedi'],
    [openingTurn && turn !== starter, 'açılış sırası başlayanda değil'],
  ]);
}
