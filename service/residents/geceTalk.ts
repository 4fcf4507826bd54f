import { foldSearch } from '../../src/core/turkish';
import { type GeceView, geceSeatRole } from '../../src/games/gece/rules/view';
import type { Lines, Said } from './smallTalk';

// "{who}" is somebody who is alive. No ending hangs on the name: it would have to fit each one.
const FOUND = [
  'Gözcü benim, {who} vampir',
  'Gece baktım, {who} vampir çıktı. Gözcüyüm',
  '{who} vampir, gözcü olarak söylüyorum',
  'Saklamayacağım, gözcüyüm. {who} vampir!',
];
const CLEARED = [
  '{who} temiz, ona oy vermeyin',
  '{who} bizden, nereden bildiğimi sormayın 🙂',
  '{who} köylü tarafında, kefilim',
  '{who} için içim rahat, temiz',
];
const SAVED = [
  '{who} bu gece benim sayemde hayatta, temiz yani',
  'Doktorum, gece {who} saldırıya uğradı. Demek ki temiz',
];
const COUNTERED = [
  '{who} yalan söylüyor, gözcü benim',
  'Gözcü benim! {who} kimi kandırıyor',
  'Asıl gözcü benim, {who} uyduruyor',
];
const DENIED = [
  'Yok artık, ben köylüyüm ya',
  'Ben vampir olsam böyle mi konuşurum 😅',
  'Beni asarsanız pişman olursunuz, köylüyüm',
  'Boşuna bana bakmayın, yarın anlarsınız',
  'Ben değilim, bu kadar emin konuşmayın',
  'Hadi oradan 😄 gece uyuyordum ben',
  'Beni gönderin, sabah yine biri ölür',
];
const RETURNED = [
  '{who} niye bana yüklendi ki, asıl şüpheli o',
  '{who} lafı bana atıp kendini saklıyor',
  'Bana vampir diyen {who} önce kendini anlatsın',
];
const SUSPECTED = [
  'Bence {who}',
  '{who} çok sessiz, hoşuma gitmiyor',
  'Benim oyum {who}, içime doğdu',
  '{who} bugün bir tuhaf',
  'Gözüm sende {who} 👀',
  '{who} fazla rahat, bir şey biliyor bu',
  'Kanıtım yok ama {who} diyorum',
  '{who} gece uyumamış gibi duruyor 😅',
  '{who} olabilir mi acaba?',
  '{who} lafı hep başkasına getiriyor',
];
const CLAIMED = [
  'Ben köylüyüm, gece mışıl mışıl uyudum',
  'Köylüyüm, elimden bir şey gelmiyor 🙂',
  'Benden size zarar gelmez, düz köylüyüm',
  'Hiçbir fikrim yok, siz ne diyorsunuz?',
  'Acele etmeyelim, yanlış kişiye yazık olur',
  'Bu gece bana gelmediler, şanslıyım 😅',
  'Gözcü bir şey bulduysa söylesin artık',
];

/** A name beside such words is not meant as a suspicion, unless they are denied; and a suspicion that is denied is none. */
const IN_DEFENCE = /temiz|bizden|kefil|masum|guven|\binan|hakli|dogru (soyluy|diy)/;
const DENIAL = /degil|(guven|inan)m/;
const AS_SEER = /gozcu(yum| ben| olarak)/;
const MOST_LINES = 2;
/** How likely a vampire is to lie outright on a day, and others to tell what they know. */
const LIES = 0.2;
const TELLS = 0.5;

const firstName = (view: GeceView, seat: number) => view.seats[seat].name.split(' ')[0];
const chance = (share: number) => Math.random() < share;

/** How much a line speaks against somebody; below 0 it speaks for them. People are heard like everybody else. */
function weightOf(view: GeceView, { text }: Said, seat: number): number {
  const line = foldSearch(text);
  const words = line.split(/[^a-z0-9]+/);
  const at = words.indexOf(foldSearch(firstName(view, seat)));
  if (at < 0) return 0;
  // What follows a name is about it, up to the next one: "Elif değil, Kaan vampir".
  const isName = (word: string) => view.seats.some((other) => foldSearch(firstName(view, other.seat)) === word);
  const next = words.findIndex((word, i) => i > at && isName(word));
  const from = words.slice(0, at).some(isName) ? at : 0;
  const about = words.slice(from, next < 0 ? undefined : next).join(' ');
  if (IN_DEFENCE.test(about) !== DENIAL.test(about)) return -2;
  return AS_SEER.test(line) ? 6 : 1;
}

/**
 * What speaks against somebody: what is said today, above all by oneself, whatever a seer has said whose card is known, and
 * whom they have accused themselves. No vampire accuses another one.
 */
export function blameOf(view: GeceView, said: readonly Said[], suspect: number): number {
  const { round, mySeat, seats } = view;
  const against = said.map((line) => {
    if (line.seat === suspect) {
      const turned = seats.filter(({ dead, seat }) => dead && weightOf(view, line, seat) > 0);
      return turned.reduce((sum, { role, seat }) => sum + (role === 'vampire' ? -3 : weightOf(view, line, seat)), 0);
    }
    const isSeer = geceSeatRole(view, line.seat) === 'seer';
    if (line.turn !== round && !isSeer) return 0;
    return weightOf(view, line, suspect) * (isSeer || line.seat === mySeat ? 4 : 1);
  });
  return against.reduce((sum, weight) => sum + weight, 0);
}

/** What somebody who sees this can say by day. The likelier a suspect, the more often it stands in `suspects`. */
export function dayLines(view: GeceView, said: readonly Said[], suspects: readonly number[]): Lines {
  const { mySeat, myRole, round, lastNight, lastProtect, seerLog, seats } = view;
  const about = (seat: number, lines: Lines) => lines.map((line) => line.replace('{who}', firstName(view, seat)));
  const today = said.filter(({ turn }) => turn === round);
  const mine = today.filter(({ seat }) => seat === mySeat);
  const isLie = ({ text }: Said) => myRole === 'seer' && AS_SEER.test(foldSearch(text));
  const attack = today
    .slice(today.lastIndexOf(mine.at(-1)!) + 1)
    .findLast((line) => seats[line.seat].alive && (isLie(line) || weightOf(view, line, mySeat) > 0));
  if (mine.length >= MOST_LINES || (mine.length > 0 && !attack)) return [];

  const suspect = suspects[Math.floor(Math.random() * suspects.length)];
  const seen = seerLog?.at(-1)?.seat;
  if (geceSeatRole(view, suspect) === 'vampire') return about(suspect, FOUND);
  if (attack && isLie(attack)) return about(attack.seat, COUNTERED);
  if (attack) return chance(0.5) ? about(attack.seat, RETURNED) : DENIED;
  if (seen !== undefined && seats[seen].alive && chance(TELLS)) return about(seen, CLEARED);
  // Whom the doctor covered in a night without a victim was meant to be it.
  const isSaved = lastProtect !== null && lastProtect !== mySeat && lastNight?.victim === null;
  if (isSaved && chance(TELLS)) return about(lastProtect, SAVED);
  const isSeerKnown = seats.some(({ role }) => role === 'seer');
  if (myRole === 'vampire' && !isSeerKnown && chance(LIES)) return about(suspect, FOUND);
  return chance(0.3) ? CLAIMED : about(suspect, SUSPECTED);
}
