import { isRecord } from '../../core/lookup';
import { formatChips } from '../../ui/format';
import type { GameEvent } from '../engine';
import {
  COLOR_NAMES,
  cardLabel,
  isFree,
  KIND_NAMES,
  needsColor,
  type RenkCardData,
  type RenkColor,
} from './rules/cards';
import type { RenkEvent } from './rules/steps';
import { legalFromView, type RenkView, type RenkViewLegal } from './rules/view';

export interface ToastData {
  text: string;
  /** Text for screen readers. */
  spokenText?: string;
  /** `warn` for the player's setbacks, `me` for other texts that address the player, `info` for everything else. */
  tone: 'me' | 'warn' | 'info';
  /** The part of the text to highlight. */
  em?: string;
}

export const makeToastData = (text: string, tone: ToastData['tone'], spokenText = text): ToastData => ({
  text,
  spokenText,
  tone,
});

export interface RenkBannerContent {
  text: string;
  color: string;
}

export interface RenkEventSummary {
  toast: ToastData | null;
  banner: RenkBannerContent | null;
  draws: { seat: number; count: number }[];
  canak: { total: number; count: number } | null;
}

type Play = Extract<RenkEvent, { kind: 'play' }>;
type Draw = Extract<RenkEvent, { kind: 'draw' }>;
/**
 * A toast and its rank. The table shows only one toast for a list of events: the one with the highest rank, or the last
 * of several with that rank.
 */
type RankedToast = [rank: number, toast: ToastData];

const BANNER_COLORS: Record<RenkColor, string> = { R: '#E2463A', Y: '#F2A900', G: '#1E9E54', B: '#2563EB' };
const LAST_CARD_CALL = 'SON KART!';

/** Sums up what the table shows of a list of events: at most one toast and one banner, the draws, and the pot. */
export function describeRenkEvents(
  events: readonly GameEvent[],
  mySeat: number,
  nameOf: (seat: number) => string,
): RenkEventSummary {
  const list = events.filter(isRecord) as unknown as RenkEvent[];
  const endsMatch = list.some((event) => event.kind === 'end');
  const digest: RenkEventSummary = { toast: null, banner: null, draws: [], canak: null };
  let shownRank = -1;
  for (const event of list) {
    if (event.kind === 'play' && !endsMatch) digest.banner = bannerOf(event.card) ?? digest.banner;
    if (event.kind === 'draw' && event.count > 0) digest.draws.push({ seat: event.seat, count: event.count });
    if (event.kind === 'canak') digest.canak = { total: event.total, count: event.count };

    const [rank, toast] = toastOf(event, mySeat, nameOf, endsMatch) ?? [-1, null];
    if (!toast || rank < shownRank) continue;
    shownRank = rank;
    digest.toast = toast;
  }
  return digest;
}

function bannerOf({ kind, color }: RenkCardData): RenkBannerContent | null {
  const cardColor = color ? BANNER_COLORS[color] : '#C026D3';
  switch (kind) {
    case 'skip':
      return { text: 'ATLA!', color: cardColor };
    case 'rev':
      return { text: 'TERS!', color: cardColor };
    case 'plus2':
      return { text: '+2', color: cardColor };
    case 'wild4':
      return { text: '+4', color: '#7C1D8F' };
    case 'canak':
      return { text: 'ÇANAK!', color: '#B8860B' };
    case 'num':
    case 'wild':
      return null;
  }
}

function toastOf(
  event: RenkEvent,
  mySeat: number,
  nameOf: (seat: number) => string,
  endsMatch: boolean,
): RankedToast | undefined {
  const rankToast = (
    rank: number,
    mine: string,
    myTone: ToastData['tone'],
    theirs: string,
    em?: string,
  ): RankedToast => {
    const aboutMe = 'seat' in event && event.seat === mySeat;
    const [text, tone] = aboutMe ? [mine, myTone] : [theirs, 'info' as const];
    return [rank, { text, tone, em }];
  };
  const name = 'seat' in event ? nameOf(event.seat) : '';
  const neutralToast = (rank: number, text: string, em?: string) => rankToast(rank, text, 'info', text, em);

  switch (event.kind) {
    case 'play':
      return endsMatch ? undefined : colorToast(event);
    case 'sonKart':
      return rankToast(7, `Herkese ${LAST_CARD_CALL} dedin`, 'me', `${name} ${LAST_CARD_CALL} dedi`, LAST_CARD_CALL);
    case 'draw':
      return drawToast(event);
    case 'stack': {
      const em = `+${event.pending}`;
      return rankToast(5, `${em} birikti: +2 at ya da cezayı çek`, 'warn', `${em} birikti`, em);
    }
    case 'skip':
      return rankToast(4, 'Sıran geçti', 'warn', `${name} atlandı`);
    case 'reverse':
      return neutralToast(4, `Yön değişti: ${event.dir === 1 ? 'saat yönü' : 'ters yön'}`);
    case 'canak': {
      const total = formatChips(event.total);
      return neutralToast(5, `Çanak büyüdü: ${total} çip`, total);
    }
    case 'pass':
      return rankToast(2, 'Geçtin', 'me', `${name} geçti`);
    case 'reshuffle':
      return neutralToast(1, 'Deste karıştırıldı');
    default:
      return undefined;
  }

  function colorToast({ card, color }: Play) {
    if (card.kind !== 'wild' && card.kind !== 'wild4') return undefined;
    const colorName = COLOR_NAMES[color];
    return rankToast(3, `Rengi ${colorName} yaptın`, 'me', `${name} rengi ${colorName} yaptı`);
  }

  function drawToast({ reason, count }: Draw) {
    if (reason === 'sonKart') {
      const mine = `${LAST_CARD_CALL} demedin: 2 kart çektin`;
      return rankToast(9, mine, 'warn', `${name} ${LAST_CARD_CALL} demedi: 2 kart çekti`, LAST_CARD_CALL);
    }
    if (reason !== 'penalty' || count <= 0) return undefined;
    return rankToast(6, `${count} ceza kartı çektin`, 'warn', `${name} ${count} kart çekti`);
  }
}

/**
 * If the player has drawn more cards than this, their names aren't read out, because that could take longer than the
 * other players' turns.
 */
const MAX_NAMED_CARDS = 2;

/**
 * Returns the text to read out with a new view. If it is the player's turn, that comes first, because the clock is
 * running. Then come the events.
 */
export function renkAnnouncement(
  events: readonly GameEvent[],
  view: RenkView,
  newCards: readonly RenkCardData[],
  nameOf: (seat: number) => string,
): string {
  const list = events.filter(isRecord) as unknown as (RenkEvent | { kind: 'round_start' })[];
  const cardNames = newCards.length > MAX_NAMED_CARDS ? '' : `: ${newCards.map(cardLabel).join(', ')}`;
  const eventTexts = list.map((event) =>
    'seat' in event && event.seat === view.mySeat ? describeOwnEvent(event) : describeEvent(event),
  );
  const turn = turnHint(view, legalFromView(view))?.spokenText;
  return [turn, eventTexts.filter(Boolean).join(', ')].filter(Boolean).join('. ');

  function describeOwnEvent(event: RenkEvent) {
    if (event.kind === 'sonKart') return 'Son kart dedin';
    if (event.kind === 'canak') return `Çanakta ${formatChips(event.total)} çip`;
    // If another player's card made this player draw, mention only the drawn cards. Such a draw always costs the turn.
    if (event.kind === 'skip') return newCards.length === 0 && 'sıran geçti';
    // If the drawn card fits, the turn hint already names it, together with the player's options.
    if (event.kind !== 'draw' || event.count <= 0 || view.drawnId) return '';
    if (event.reason === 'sonKart') return `Son kart demedin: ${event.count} kart çektin`;
    return event.reason === 'penalty' ? `${event.count} kart çektin${cardNames}` : `Çektin${cardNames}`;
  }

  function describeEvent(event: (typeof list)[number]) {
    const name = 'seat' in event ? nameOf(event.seat) : '';
    switch (event.kind) {
      case 'round_start':
        return `Ortadaki kart: ${cardLabel(view.top)}${isFree(view.top) ? `, ${COLOR_NAMES[view.color]}` : ''}`;
      case 'play': {
        const chosenColor = needsColor(event.card) && !view.matchOver ? `, ${COLOR_NAMES[event.color]}` : '';
        return `${name}: ${cardLabel(event.card)}${chosenColor}`;
      }
      case 'sonKart':
        return 'son kart';
      case 'draw':
        if (event.reason === 'sonKart') return 'son kart demedi';
        if (event.reason === 'penalty') return `${name} ${event.count} çekti`;
        // If the drawn card fits, wait until the other player plays or keeps it. Only a card that they keep is
        // announced as drawn.
        return !view.afterDraw && `${name} çekti`;
      case 'pass':
        return `${name} çekti`;
      case 'canak':
        return `${formatChips(event.total)} çip`;
      default:
        return '';
    }
  }
}

/** Explains why a card dropped on the pile can't be played. */
export function dropRefusal({ pending, drawnId, color, matchKind, matchValue }: RenkView): string {
  if (pending > 0) return 'Üstüne yalnız +2 atabilir ya da cezayı çekebilirsin';
  if (drawnId) return 'Yalnız çektiğin kartı atabilir ya da geçebilirsin';
  const colorName = COLOR_NAMES[color];
  if (matchKind === 'wild' || matchKind === 'wild4' || matchKind === 'canak')
    return `Uymuyor: ${colorName} bir kart at`;
  const matchName = matchKind === 'num' ? (matchValue ?? 0) : KIND_NAMES[matchKind];
  return `Uymuyor: ${colorName} ya da ${matchName} at`;
}

/**
 * Returns a hint about what the player can do now, or null if it isn't their turn. `renkAnnouncement` begins with the
 * hint's `spokenText`.
 */
export function turnHint(view: RenkView, { myTurn, canPass, canDraw, playable }: RenkViewLegal): ToastData | null {
  const { pending, myHand, drawnId } = view;
  if (!myTurn) return null;
  if (pending > 0) {
    const em = `+${pending}`;
    return { ...makeToastData(`${em} birikti: +2 at ya da cezayı çek`, 'warn'), em };
  }
  const drawn = myHand.find(({ id }) => id === drawnId);
  if (canPass && drawn) {
    return makeToastData('Çektiğin kart uyuyor: at ya da geç', 'me', `${cardLabel(drawn)} çektin: at ya da geç`);
  }
  if (canDraw)
    return makeToastData('Uyan kartın yok: desteyi aşağı çek ya da dokun', 'me', 'Uyan kartın yok: desteden çek');
  return playable.length > 0 ? makeToastData('Kartı ortaya sürükle ya da dokun', 'me', 'SIRA SENDE') : null;
}
