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

export interface Toast {
  text: string;
  /** Text for screen readers. */
  spokenText?: string;
  /** `me` for the player's own moves, `warn` for their setbacks, `info` for everything else. */
  tone: 'me' | 'warn' | 'info';
  /** The part of the text to highlight. */
  em?: string;
}

export const makeToast = (text: string, tone: Toast['tone'], spokenText = text): Toast => ({ text, spokenText, tone });

export interface BannerWord {
  text: string;
  color: string;
}

export interface Digest {
  toast: Toast | null;
  banner: BannerWord | null;
  draws: { seat: number; count: number }[];
  canak: { total: number; count: number } | null;
}

type Play = Extract<RenkEvent, { kind: 'play' }>;
type Draw = Extract<RenkEvent, { kind: 'draw' }>;
/** A list of events shows a single toast: the one with the highest rank, or the last of several. */
type Ranked = [rank: number, toast: Toast];

const BANNER_COLORS: Record<RenkColor, string> = { R: '#E2463A', Y: '#F2A900', G: '#1E9E54', B: '#2563EB' };
const LAST_CARD = 'SON KART!';

/** Sums up what the table shows of a list of events: at most one toast and one banner, the draws, and the pot. */
export function describeRenkEvents(
  events: readonly GameEvent[],
  mySeat: number,
  nameOf: (seat: number) => string,
): Digest {
  const list = events.filter(isRecord) as unknown as RenkEvent[];
  const ends = list.some((event) => event.kind === 'end');
  const digest: Digest = { toast: null, banner: null, draws: [], canak: null };
  let shownRank = -1;
  for (const event of list) {
    if (event.kind === 'play' && !ends) digest.banner = bannerOf(event.card) ?? digest.banner;
    if (event.kind === 'draw' && event.count > 0) digest.draws.push({ seat: event.seat, count: event.count });
    if (event.kind === 'canak') digest.canak = { total: event.total, count: event.count };

    const [rank, toast] = toastOf(event, mySeat, nameOf, ends) ?? [-1, null];
    if (!toast || rank < shownRank) continue;
    shownRank = rank;
    digest.toast = toast;
  }
  return digest;
}

function bannerOf({ kind, color }: RenkCardData): BannerWord | null {
  const own = color ? BANNER_COLORS[color] : '#C026D3';
  switch (kind) {
    case 'skip':
      return { text: 'ATLA!', color: own };
    case 'rev':
      return { text: 'TERS!', color: own };
    case 'plus2':
      return { text: '+2', color: own };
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
  ends: boolean,
): Ranked | undefined {
  const tell = (rank: number, mine: string, myTone: Toast['tone'], theirs: string, em?: string): Ranked => {
    const aboutMe = 'seat' in event && event.seat === mySeat;
    const [text, tone] = aboutMe ? [mine, myTone] : [theirs, 'info' as const];
    return [rank, { text, tone, em }];
  };
  const name = 'seat' in event ? nameOf(event.seat) : '';
  const all = (rank: number, text: string, em?: string) => tell(rank, text, 'info', text, em);

  switch (event.kind) {
    case 'play':
      return ends ? undefined : colorToast(event);
    case 'sonKart':
      return tell(7, `Herkese ${LAST_CARD} dedin`, 'me', `${name} ${LAST_CARD} dedi`, LAST_CARD);
    case 'draw':
      return drawToast(event);
    case 'stack': {
      const em = `+${event.pending}`;
      return tell(5, `${em} birikti: +2 at ya da cezayı çek`, 'warn', `${em} birikti`, em);
    }
    case 'skip':
      return tell(4, 'Sıran geçti', 'warn', `${name} atlandı`);
    case 'reverse':
      return all(4, `Yön değişti: ${event.dir === 1 ? 'saat yönü' : 'ters yön'}`);
    case 'canak': {
      const total = formatChips(event.total);
      return all(5, `Çanak büyüdü: ${total} çip`, total);
    }
    case 'pass':
      return tell(2, 'Geçtin', 'me', `${name} geçti`);
    case 'reshuffle':
      return all(1, 'Deste karıştırıldı');
    default:
      return undefined;
  }

  function colorToast({ card, color }: Play) {
    if (card.kind !== 'wild' && card.kind !== 'wild4') return undefined;
    const turned = COLOR_NAMES[color];
    return tell(3, `Rengi ${turned} yaptın`, 'me', `${name} rengi ${turned} yaptı`);
  }

  function drawToast({ reason, count }: Draw) {
    if (reason === 'sonKart') {
      const mine = `${LAST_CARD} demedin: 2 kart çektin`;
      return tell(9, mine, 'warn', `${name} ${LAST_CARD} demedi: 2 kart çekti`, LAST_CARD);
    }
    if (reason !== 'penalty' || count <= 0) return undefined;
    return tell(6, `${count} ceza kartı çektin`, 'warn', `${name} ${count} kart çekti`);
  }
}

/** Naming more drawn cards than this takes longer than the other players' turns. */
const MOST_NAMED = 2;

/** Returns the text to read out with a new view: the turn first, because its clock is running, then the events. */
export function renkAnnouncement(
  events: readonly GameEvent[],
  view: RenkView,
  newCards: readonly RenkCardData[],
  nameOf: (seat: number) => string,
): string {
  const list = events.filter(isRecord) as unknown as (RenkEvent | { kind: 'round_start' })[];
  const named = newCards.length > MOST_NAMED ? '' : `: ${newCards.map(cardLabel).join(', ')}`;
  const news = list.map((event) => ('seat' in event && event.seat === view.mySeat ? toldOfMine(event) : toldOf(event)));
  const turn = turnHint(view, legalFromView(view))?.spokenText;
  return [turn, news.filter(Boolean).join(', ')].filter(Boolean).join('. ');

  function toldOfMine(event: RenkEvent) {
    if (event.kind === 'sonKart') return 'Son kart dedin';
    if (event.kind === 'canak') return `Çanakta ${formatChips(event.total)} çip`;
    // A player who draws a penalty is also skipped.
    if (event.kind === 'skip') return newCards.length === 0 && 'sıran geçti';
    // The turn hint already names a drawn card that fits, together with the options for it.
    if (event.kind !== 'draw' || event.count <= 0 || view.drawnId) return '';
    if (event.reason === 'sonKart') return `Son kart demedin: ${event.count} kart çektin`;
    return event.reason === 'penalty' ? `${event.count} kart çektin${named}` : `Çektin${named}`;
  }

  function toldOf(event: (typeof list)[number]) {
    const name = 'seat' in event ? nameOf(event.seat) : '';
    switch (event.kind) {
      case 'round_start':
        return `Ortadaki kart: ${cardLabel(view.top)}${isFree(view.top) ? `, ${COLOR_NAMES[view.color]}` : ''}`;
      case 'play': {
        const wish = needsColor(event.card) && !view.matchOver ? `, ${COLOR_NAMES[event.color]}` : '';
        return `${name}: ${cardLabel(event.card)}${wish}`;
      }
      case 'sonKart':
        return 'son kart';
      case 'draw':
        if (event.reason === 'sonKart') return 'son kart demedi';
        if (event.reason === 'penalty') return `${name} ${event.count} çekti`;
        // A drawn card that fits is announced only once it is played or kept.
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
  const named = COLOR_NAMES[color];
  if (matchKind === 'wild' || matchKind === 'wild4' || matchKind === 'canak') return `Uymuyor: ${named} bir kart at`;
  const match = matchKind === 'num' ? (matchValue ?? 0) : KIND_NAMES[matchKind];
  return `Uymuyor: ${named} ya da ${match} at`;
}

/** Describes what the player can do now. Shown while there is no toast about events. */
export function turnHint(view: RenkView, { myTurn, canPass, canDraw, playable }: RenkViewLegal): Toast | null {
  const { pending, myHand, drawnId } = view;
  if (!myTurn) return null;
  if (pending > 0) {
    const em = `+${pending}`;
    return { ...makeToast(`${em} birikti: +2 at ya da cezayı çek`, 'warn'), em };
  }
  const drawn = myHand.find(({ id }) => id === drawnId);
  if (canPass && drawn) {
    return makeToast('Çektiğin kart uyuyor: at ya da geç', 'me', `${cardLabel(drawn)} çektin: at ya da geç`);
  }
  if (canDraw)
    return makeToast('Uyan kartın yok: desteyi aşağı çek ya da dokun', 'me', 'Uyan kartın yok: desteden çek');
  return playable.length > 0 ? makeToast('Kartı ortaya sürükle ya da dokun', 'me', 'SIRA SENDE') : null;
}
