/*
 * Bundles the rules of a match into the one object that a caller drives, and adds two functions
 * that only read a state: one settles a finished match, the other looks for damage. The check
 * works in layers: the number of players, the whereabouts of the cards, the table, and last the
 * rules of the current phase. It returns texts instead of throwing, and a failed layer doesn't
 * stop the next, so later layers have to cope with a state that is already known to be broken.
 */
import { failedChecks, piecePlacementProblems } from '../../checks';
import type { MatchOutcome, TurnEngine } from '../../engine';
import { renkBotDelayMs, renkBotStep, renkTimeoutStep } from './bots';
import { buildDeck, canPlayOn, deckSize, isColor, type RenkCardData } from './cards';
import { newRenkMatch, nextRenkRound, type RenkState, renkTurnMs } from './match';
import { applyRenkAction, isRenkAction, type RenkAction, type RenkEvent } from './steps';
import { type RenkView, renkViewFor } from './view';

/**
 * Returns how the match ended for each seat. The winner gets the table's prize. Every other seat also owes the winner
 * one `canakUnit` for each pot card that was played. A pot card that ended the match doesn't count.
 */
export function renkMatchOutcome(state: RenkState): MatchOutcome | null {
  const { phase, matchOver, winner, players, canakUnit, canakCount } = state;
  if (phase !== 'finished' || !matchOver || winner === null) return null;
  // With a stake of 100, `canakUnit` is 10. Two pot cards among four players then cost each loser
  // 20 and bring the winner 60, so the extras of all seats add up to zero.
  const contribution = canakUnit * canakCount;
  // Zero is handled separately because negating it gives -0, which `Object.is` and strict test
  // comparisons tell apart from 0.
  return players.map((_, seat) =>
    seat === winner
      ? { outcome: 'win', share: 1, extra: contribution * (players.length - 1) }
      : { outcome: 'lose', share: 0, extra: contribution === 0 ? 0 : -contribution },
  );
}

/** Returns a message for each problem found in the match state; empty if there is none. */
export function checkRenkState(state: RenkState): string[] {
  return [
    ...failedChecks([[state.players.length < 2 || state.players.length > 4, `oyuncu sayısı ${state.players.length}`]]),
    ...countCards(state),
    ...checkTable(state),
    ...(state.phase === 'playing' ? checkPlaying(state) : checkFinished(state)),
  ];
}

function countCards({ deck, pile, players, opts }: RenkState): string[] {
  // The known ids depend on the table's own option, so a pot card counts as unknown at a table
  // that plays without them.
  const knownIds = new Set(buildDeck(opts.canak).map((card) => card.id));
  return piecePlacementProblems({
    piece: 'kart',
    size: deckSize(opts.canak),
    places: [
      ['deste', deck],
      ['yığın', pile],
      ...players.map(({ hand }, seat): [string, RenkCardData[]] => [`el${seat}`, hand]),
    ],
    isKnown: (id) => knownIds.has(id),
    unknown: 'bilinmeyen',
  });
}

/**
 * The integer test matters because a fraction such as 1.5 lies within the range but is no index of
 * a player.
 */
const isSeat = (state: RenkState, seat: number) => Number.isInteger(seat) && seat >= 0 && seat < state.players.length;

function checkTable(state: RenkState): string[] {
  // A called last card is valid only while the hand holds exactly one card, so every step that
  // changes a hand must keep `sonKart` in line. A penalty grows by two with each draw two, which
  // is why an odd number can't be right.
  const { players, pile, turn, dir, color, sonKart, voids, pending, canakCount, opts } = state;
  return failedChecks([
    [pile.length === 0, 'ortada kart yok'],
    [!isSeat(state, turn), `geçersiz sıra ${turn}`],
    [dir !== 1 && dir !== -1, `geçersiz yön ${dir}`],
    [!isColor(color), `geçersiz renk ${color}`],
    [sonKart.length !== players.length, 'SON KART! listesi boyu yanlış'],
    [voids.length !== players.length, 'renk bilgisi listesi boyu yanlış'],
    ...players.map(({ hand }, seat): [boolean, string] => [
      sonKart[seat] === true && hand.length !== 1,
      `el${seat} SON KART! dedi ama ${hand.length} kartı var`,
    ]),
    [pending < 0 || pending % 2 !== 0, `geçersiz ceza ${pending}`],
    [canakCount < 0 || (canakCount > 0 && !opts.canak), `geçersiz çanak sayısı ${canakCount}`],
  ]);
}

function checkPlaying(state: RenkState): string[] {
  const { players, turn, pending, drawnId, matchKind } = state;
  // An invalid `turn` is reported by `checkTable`. The empty hand lets the checks below run
  // anyway.
  const hand = players[turn]?.hand ?? [];
  const drawn = hand.find((card) => card.id === drawnId);
  // A penalty stays pending only if the seat on turn holds a draw two to answer it. Otherwise the
  // cards are drawn within the same step.
  const hasPenalty = pending > 0;
  return failedChecks([
    [state.winner !== null || state.matchOver, 'el sürerken kazanan var'],
    ...players.map((player, seat): [boolean, string] => [player.hand.length === 0, `el${seat} boş ama el sürüyor`]),
    [hasPenalty && !state.opts.stack2, 'üst üste +2 kapalıyken bekleyen ceza'],
    [hasPenalty && matchKind !== 'plus2', 'bekleyen ceza var ama ortada +2 yok'],
    [hasPenalty && !hand.some((card) => card.kind === 'plus2'), 'cezası bekleyenin +2 kartı yok'],
    [hasPenalty && drawnId !== null, 'ceza beklerken çekilmiş kart'],
    [drawnId !== null && !drawn, `çekilen kart ${drawnId} sıradakinin elinde değil`],
    [
      drawn !== undefined && !canPlayOn(drawn, state.color, matchKind, state.matchValue),
      'çekilen kart atılamıyor ama sıra bekliyor',
    ],
  ]);
}

function checkFinished(state: RenkState): string[] {
  const { matchOver, winner, players } = state;
  // Guards the index into `players` below, so that a missing or invalid winner gives a message and
  // not an exception.
  const hasWinner = winner !== null && isSeat(state, winner);
  return failedChecks([
    [!matchOver, 'el bitti ama maç bitmedi'],
    [!hasWinner, 'el bitti ama kazanan yok'],
    [hasWinner && players[winner].hand.length > 0, 'kazananın elinde kart var'],
  ]);
}

/**
 * `nextRound` returns its state unchanged, because a match has only one hand.
 */
export const ENGINE: TurnEngine<RenkState, RenkAction, RenkView, RenkEvent> = {
  kind: 'turn',
  gameType: 'renk',
  newMatch: newRenkMatch,
  nextRound: nextRenkRound,
  applyAction: applyRenkAction,
  botStep: renkBotStep,
  timeoutStep: renkTimeoutStep,
  checkState: checkRenkState,
  viewFor: renkViewFor,
  matchOutcome: renkMatchOutcome,
  isAction: isRenkAction,
  turnMs: renkTurnMs,
  botDelayMs: renkBotDelayMs,
};
