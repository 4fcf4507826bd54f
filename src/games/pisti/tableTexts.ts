/*
 * Words what the table tells the player in Turkish: tags and labels for cards, whose turn it is,
 * the last play and a hint. The functions keep no state and derive their results from their
 * arguments. The tag and the hint both ask `captureFromView`, so they agree on which cards
 * capture.
 */
import { upperTr, withLocative } from '../../core/turkish';
import { briefRivalName, SEAT_NAME_MAX } from '../../table/match/seatNames';
import { cardSpeech } from '../cards/CardFace';
import { cardName, type PistiCapture, type PistiCard } from './rules/cards';
import type { PistiMove } from './rules/match';
import { captureFromView, type PistiView } from './rules/view';

/** Returns a seat's score, including the piştis of the running round. */
export function getCurrentSeatScore(view: PistiView, seat: number): number {
  // A seat that isn't in the view scores 0.
  const player = view.players[seat];
  if (!player) return 0;
  return player.score + (view.phase === 'playing' ? player.pistiPoints : 0);
}

export interface CaptureTagContent {
  text: string;
  /** In design units. */
  width: number;
  gold: boolean;
}

/**
 * Returns null for a card that captures nothing. The pişti case comes first, since a pişti may
 * also match the top card's rank: H7 on a lone S7 gives "PİŞTİ +10", not "ALIR".
 */
export function captureTag(view: PistiView, card: PistiCard): CaptureTagContent | null {
  const capture = captureFromView(view, card.id);
  if (!capture?.captures) return null;
  if (capture.pisti > 0) return { text: `PİŞTİ +${capture.pisti}`, width: 76, gold: true };
  if (view.pileTop?.rank === card.rank) return { text: 'ALIR', width: 50, gold: false };
  // Reached by a card that captures although its rank differs from the top card's.
  return { text: 'HEPSİNİ ALIR', width: 88, gold: false };
}

/**
 * On the player's turn, a null `capture` reads the same as one that takes nothing.
 */
export function cardActionLabel(card: PistiCard, myTurn: boolean, capture: PistiCapture | null): string {
  const spokenText = !myTurn
    ? 'sıra sende değil'
    : !capture?.captures
      ? 'oyna (yığını almaz)'
      : capture.pisti > 0
        ? 'oyna: pişti'
        : 'oyna: yığını alır';
  return `${cardSpeech(card)}, ${spokenText}`;
}

export function turnTexts(view: PistiView, myTurn: boolean, oppName: string): { label: string; spokenText?: string } {
  if (view.phase === 'finished') return { label: 'EL BİTTİ' };
  if (myTurn) return { label: 'SIRA SENDE', spokenText: 'SIRA SENDE' };
  // The name is shortened before it gets its ending, so the ending is never cut off.
  return { label: upperTr(`Sıra ${withLocative(briefRivalName(oppName, SEAT_NAME_MAX))}`) };
}

/**
 * `mine` says whether the player made this move. The name in `who` doesn't tell, because an opponent may be called
 * "Sen" too.
 */
export function playedCardTexts({ card, captured, count, pisti }: PistiMove, who: string, mine: boolean) {
  const verb = mine ? 'attın' : 'attı';
  const extra = captured ? `${count} kart ${mine ? 'aldın' : 'aldı'}` : undefined;
  const played = `${who} ${cardName(card)}`;
  // For example, the player's S2 that takes 6 cards gives "Sen Maça 2 attın, 6 kart aldın". A
  // pişti's text names the points and leaves out `extra`.
  const text = pisti
    ? `${played} ile pişti ${mine ? 'yaptın' : 'yaptı'}, ${pisti} puan`
    : [`${played} ${verb}`, extra].filter(Boolean).join(', ');
  // Read out only the player's own captures. `pistiSpokenText` already announces what the opponent plays, and players
  // usually know which card they have played themselves.
  return { who, mine, card, verb, extra, pisti, text, spokenText: mine && captured ? text : undefined };
}

export type PlayedCardTexts = ReturnType<typeof playedCardTexts>;

export function turnHintText(view: PistiView, myTurn: boolean): string {
  if (view.phase === 'finished') return 'El bitti';
  if (!myTurn) return 'Rakibin hamlesini bekle';
  // Nothing can be captured from an empty floor, so the hand needn't be searched.
  if (view.pileCount === 0) return 'Yığın boş: attığın kart yere kalır';
  const captures = view.myHand.flatMap((card) => {
    const capture = captureFromView(view, card.id);
    return capture?.captures ? [capture] : [];
  });
  if (captures.some(({ pisti }) => pisti > 0)) return 'Pişti yapabilirsin!';
  // The number is that of hand cards able to capture, not of cards on the pile.
  return captures.length > 0 ? `${captures.length} kartın yığını alır` : 'Yığını alan kartın yok, birini at';
}
