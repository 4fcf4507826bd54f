/** The suits and ranks of playing cards, with their symbols and their Turkish names. */

export const SUITS = ['S', 'H', 'C', 'D'] as const;
/** In the order of a new deck. Sorted hands have the ace as the highest card. */
export const RANKS = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K'] as const;

export type Suit = (typeof SUITS)[number];
export type CardRank = (typeof RANKS)[number];

export const SUIT_SYMBOL: Record<Suit, string> = { S: '♠', H: '♥', D: '♦', C: '♣' };
export const SUIT_NAME: Record<Suit, string> = { S: 'Maça', H: 'Kupa', D: 'Karo', C: 'Sinek' };

const numberNames = Object.fromEntries(RANKS.map((rank) => [rank, rank])) as Record<CardRank, string>;
export const RANK_NAME: Record<CardRank, string> = { ...numberNames, A: 'As', J: 'Vale', Q: 'Kız', K: 'Papaz' };
