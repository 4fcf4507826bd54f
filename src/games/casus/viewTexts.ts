import { shortestName } from '../../table/match/seatNames';
import { type BarTexts, barTexts } from '../social/barTexts';
import { CASUS_CARD_MS, CASUS_LAST_CHANCE_MS, CASUS_VOTE_MS } from './rules/limits';
import { casusQuestionsMs, isActive } from './rules/match';
import type { CasusAction } from './rules/steps';
import type { CasusView } from './rules/view';

/** Texts that the table shows or reads out. */

/** Each question should fit every place and give none away. */
export const QUESTION_TIPS: readonly string[] = [
  'Buraya en çok kiminle gelmek isterdin?',
  'Buraya gelirken ne giyersin?',
  'Sence burası en çok ne zaman kalabalık olur?',
  'Burada en çok hangi sesi duyarsın?',
  'Buraya bir çocukla gelir miydin?',
  'Burada ne kadar kalmak isterdin?',
  'Gelirken yanına ne alırsın?',
  'Burada burnuna nasıl bir koku gelir?',
  'Burada çalışmak ister miydin?',
  'Burada ilk gözüne çarpan ne olur?',
  'Burada üşür müsün, terler misin?',
  'Burada telefonla rahatça konuşur musun?',
];

/** `tip` is the number of suggestions that the player has skipped. */
export const getSuggestedQuestion = ({ questions }: Pick<CasusView, 'questions'>, tip: number) =>
  QUESTION_TIPS[(questions + tip) % QUESTION_TIPS.length];

export const isActiveSeat = ({ players }: Pick<CasusView, 'players'>, seat: number | null) =>
  seat !== null && isActive(players[seat]);

export function nameOf({ players, mySeat }: Pick<CasusView, 'players' | 'mySeat'>, seat: number | null, me = 'Sen') {
  const player = seat === null ? undefined : players[seat];
  if (!player) return '';
  return seat === mySeat ? me : player.name;
}

export const canGuess = (legal: readonly CasusAction[]) => legal.some(({ type }) => type === 'guess');

/** Returns the action that a tap on a seat sends, or null. */
export const seatAction = (legal: readonly CasusAction[], seat: number) =>
  legal.find(
    (action): action is Extract<CasusAction, { type: 'ask' | 'vote' }> =>
      (action.type === 'ask' || action.type === 'vote') && action.seat === seat,
  ) ?? null;

export function winnerShort({ result, spyCount }: Pick<CasusView, 'result' | 'spyCount'>): string {
  if (!result) return 'Oyun bitti';
  if (result.winner !== 'spies') return 'Oyuncular kazandı';
  return spyCount > 1 ? 'Casuslar kazandı' : 'Casus kazandı';
}

export function phaseTag({ phase, questions, maxQuestions, finalVote }: CasusView): string {
  switch (phase) {
    case 'card':
      return 'KARTLAR DAĞITILDI';
    case 'questions':
      return `SORU TURU · SORU ${Math.min(maxQuestions, questions + 1)}/${maxQuestions}`;
    case 'vote':
      return finalVote ? 'SON OYLAMA' : 'OYLAMA';
    case 'lastChance':
      return 'SON ŞANS';
    default:
      return 'OYUN BİTTİ';
  }
}

/** Returns the title of the phase. If it has more than `maxLength` characters, the players' names are shortened. */
export function phaseTitle(view: CasusView, maxLength = Infinity): string {
  switch (view.phase) {
    case 'card':
      return 'Kartına bak';
    case 'questions': {
      const title = questionTitle(view);
      if (title.length <= maxLength) return title;
      return questionTitle({ ...view, players: view.players.map((one) => ({ ...one, name: shortestName(one.name) })) });
    }
    case 'vote':
      return 'Casusu seç';
    case 'lastChance':
      return 'Casusun son şansı';
    default:
      return winnerShort(view);
  }
}

function questionTitle(view: CasusView): string {
  const { asker, target, mySeat } = view;
  if (asker === null) return 'Sorular';
  const mine = asker === mySeat;
  if (target === null) return mine ? 'Sıra sende: birine sor' : `${nameOf(view, asker)} soru seçiyor`;
  const asks = mine ? 'Sen soruyorsun' : `${nameOf(view, asker)} soruyor`;
  return `${asks} · ${target === mySeat ? 'sen cevaplıyorsun' : `${nameOf(view, target)} cevaplıyor`}`;
}

/** Returns the full length of the phase in milliseconds; null after the end of the match, which has no time limit. */
export function phaseTotalMs({ phase }: Pick<CasusView, 'phase'>, options: Record<string, number>): number | null {
  switch (phase) {
    case 'card':
      return CASUS_CARD_MS;
    case 'questions':
      return casusQuestionsMs(options);
    case 'vote':
      return CASUS_VOTE_MS;
    case 'lastChance':
      return CASUS_LAST_CHANCE_MS;
    default:
      return null;
  }
}

export function voteLeaders({ phase, players }: Pick<CasusView, 'phase' | 'players'>): number[] {
  const top = Math.max(0, ...players.map(({ votes }) => votes));
  if (phase !== 'vote' || top === 0) return [];
  return players.flatMap(({ votes }, seat) => (votes === top ? [seat] : []));
}

const GREY = '#94A3B8';
const PINK = '#DB2777';
const GREEN = '#16A34A';
const AMBER = '#B45309';
const INDIGO = '#4F46E5';

export interface SeatCaptionContent {
  sub: string | null;
  color?: string;
}

/** Returns the line under a seat. `pick` is the seat that the player votes for, as shown on the table. */
export function seatSub(view: CasusView, seat: number, pick: number | null): SeatCaptionContent {
  const { phase, players, mySeat, revealed, asker, target, lastAsker } = view;
  const { left, out, role } = players[seat];
  if (left) return { sub: 'ayrıldı', color: GREY };
  if (out) return { sub: 'yakalandı', color: PINK };
  if (phase === 'over') return role === 'spy' ? { sub: 'Casus', color: PINK } : { sub: null };
  const isRevealed = revealed?.seat === seat || (seat !== mySeat && role !== null);
  if (isRevealed) return role === 'spy' ? { sub: 'Casus!', color: PINK } : { sub: 'casus değil', color: GREEN };
  if (phase === 'vote') {
    if (pick === seat) return { sub: 'senin oyun', color: AMBER };
    if (voteLeaders(view).includes(seat)) return { sub: 'en çok oy', color: INDIGO };
  }
  if (phase !== 'questions') return { sub: null };
  if (seat === target) return { sub: 'cevap sırası', color: INDIGO };
  if (seat === asker) return { sub: 'soru sırası', color: INDIGO };
  const mayNotBeAsked = asker === mySeat && target === null && seat === lastAsker;
  return mayNotBeAsked ? { sub: 'geri soramazsın', color: GREY } : { sub: null };
}

/** Returns the spoken label of a seat, including what a tap on it does. */
export function getSpokenSeatLabel(view: CasusView, seat: number, selectable: boolean): string {
  const { left, out, name } = view.players[seat];
  if (left) return `${name}, ayrıldı`;
  if (out) return `${name}, yakalandı`;
  if (selectable) return view.phase === 'vote' ? `${name} için oy ver` : `${name}: soru sor`;
  return nameOf(view, seat);
}

export interface ActionBarTexts extends BarTexts {
  button?: 'answered' | 'call' | 'takeBack' | 'guess';
}

/** Returns the texts of the action bar, and which button it has, if any. */
export function getActionBarTexts(view: CasusView, pick: number | null): ActionBarTexts {
  const { phase, mySeat, result, lastChanceSeat, revealed } = view;
  switch (phase) {
    case 'card':
      return barTexts('Kartına iyi bak', 'Sorular birazdan başlıyor');
    case 'questions':
      return questionTexts(view);
    case 'vote': {
      const sub = `${view.finalVote ? 'Son oylama · ' : ''}${votedText(view)}`;
      const ask = isActiveSeat(view, mySeat) ? 'Casusu seç, birine dokun' : 'Oylama sürüyor';
      const title = pick === null ? ask : `Oyun: ${nameOf(view, pick)}`;
      return { title, sub, spokenText: title };
    }
    case 'lastChance':
      return lastChanceSeat === mySeat
        ? { ...barTexts('Son şansın!', 'Yeri bilirsen casuslar kazanır'), button: 'guess' }
        : barTexts(`${nameOf(view, lastChanceSeat)} yakalandı`, 'Yeri tahmin ediyor…');
    default: {
      const title = winnerShort(view);
      if (!result) return { title, spokenText: title };
      const sub = `Yer: ${result.place.name}`;
      // The spoken text names the spies. A screen reader reads the line under a player's face only if the user moves
      // the focus to that player.
      const spies = result.spies.map((seat) => nameOf(view, seat)).join(', ');
      const accusedText = revealed?.role === 'agent' ? `Seçilen: ${nameOf(view, revealed.seat)}. ` : '';
      return { title, sub, spokenText: `${title}. ${accusedText}Casus: ${spies}. ${sub}` };
    }
  }
}

function questionTexts(view: CasusView): ActionBarTexts {
  const { mySeat, asker, target, myVoteRequest } = view;
  if (!isActiveSeat(view, mySeat)) return barTexts('Oyundan çıktın', 'Kalanları izliyorsun');
  if (target === mySeat) {
    return { ...barTexts('Sana soru soruldu', 'Cevabını söyle, sonra dokun'), button: 'answered' };
  }
  const sub = `${view.voteRequests}/${view.voteNeed} kişi oylamaya hazır · ${view.questionsLeft} soru kaldı`;
  const isChoosing = asker === mySeat && target === null;
  const title = myVoteRequest
    ? 'Oylama isteğin açık'
    : isChoosing
      ? 'Sıra sende: birine dokun, sor'
      : 'Şüphelin var mı?';
  // Don't read out "Şüphelin var mı?". Right after the player's own question, it would sound like an answer to it.
  const spokenText = isChoosing || myVoteRequest ? title : undefined;
  return { title, sub, spokenText, button: myVoteRequest ? 'takeBack' : 'call' };
}

const votedText = ({ votedCount, voterCount }: CasusView) => `${votedCount}/${voterCount} kişi oy verdi`;

/** Returns the texts in the middle of the table while nobody asks. */
export function getTableCentreTexts(view: CasusView): { title: string; sub?: string } {
  const { phase, mySeat, lastChanceSeat, result } = view;
  switch (phase) {
    case 'vote':
      return { title: 'Casus kim?', sub: votedText(view) };
    case 'card':
      return { title: 'Kartına bak', sub: 'Sorular birazdan başlıyor' };
    case 'lastChance':
      return lastChanceSeat === mySeat
        ? { title: 'Yakalandın!', sub: 'Yeri tahmin et' }
        : { title: `${nameOf(view, lastChanceSeat)} casus çıktı!`, sub: 'Yeri tahmin ediyor…' };
    default:
      return result ? { title: winnerShort(view), sub: `Yer: ${result.place.name}` } : { title: 'Casus kim?' };
  }
}
