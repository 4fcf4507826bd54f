import { foldSearch } from '../../src/core/turkish';
import { type GeceLegal, type GeceView, geceSeatRole, legalFromView } from '../../src/games/gece/rules/view';
import type { Rng } from '../../src/games/random';
import type { Lines } from './smallTalk';
import { type Move, pick, type Said, type Talk, weighedPick } from './talk';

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
/** How likely somebody who has nothing more to say is within a second to ask for the vote, when nobody else has. */
const ASKS = 0.1;

const firstName = (view: GeceView, seat: number) => view.seats[seat].name.split(' ')[0];

/** What somebody does who sees this. */
export function geceMove(view: GeceView, talk: Talk, rng: Rng): Move | null {
  const { said } = talk;
  const legal = legalFromView(view);
  if (!legal) return null;
  if (legal.type === 'ready') {
    if (!legal.on) return null;
    const say = talk.newLine(dayLines(view, said, rng), rng);
    if (say) return { say };
    // Nobody hurries those who talk, unless somebody else has had enough.
    return view.ready?.count || rng() < ASKS ? { action: { type: 'ready', on: true } } : null;
  }
  const choose = (seat?: number) => ({ action: { type: legal.type, seat } });
  // The night waits for vampires who disagree, so the first one who has chosen leads.
  const leader = view.pack?.find(({ target }) => target !== null);
  if (leader && leader.seat !== view.mySeat && leader.target !== view.myTarget) return choose(leader.target!);
  if (view.myTarget !== null || (view.vote?.mine ?? null) !== null) return null;
  return choose(legal.type === 'target' ? pick(likelySeats(view, legal), rng) : suspectOf(view, said, rng));
}

/** Whom a vote could hit, the likelier the more is said against them or has voted for them already. */
function suspectOf(view: GeceView, said: readonly Said[], rng: Rng): number {
  const others = view.seats.filter(({ alive, seat }) => alive && seat !== view.mySeat).map(({ seat }) => seat);
  const suspicion = (seat: number) => Math.max(1, 1 + 2 * ((view.vote?.tally[seat] ?? 0) + blameOf(view, said, seat)));
  return weighedPick(likelySeats(view, { type: 'vote', seats: others }), suspicion, rng)!;
}

/** What somebody has learned of the others counts: no vampire votes for a friend, and no seer spares one or looks twice. */
function likelySeats(view: GeceView, { type, seats }: GeceLegal): readonly number[] {
  if (view.nightAction === 'protect' && type === 'target') return seats;
  const caught = seats.filter((seat) => geceSeatRole(view, seat) === 'vampire');
  if (type !== 'target' && view.myRole !== 'vampire' && caught.length > 0) return caught;
  const strangers = seats.filter((seat) => geceSeatRole(view, seat) === null);
  return strangers.length > 0 ? strangers : seats;
}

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
function blameOf(view: GeceView, said: readonly Said[], suspect: number): number {
  const { round, mySeat, seats } = view;
  const against = said.map((line) => {
    if (line.seat === suspect) {
      const turned = seats.filter(({ dead, seat }) => dead && weightOf(view, line, seat) > 0);
      return turned.reduce((sum, { role, seat }) => sum + (role === 'vampire' ? -3 : weightOf(view, line, seat)), 0);
    }
    const isSeer = geceSeatRole(view, line.seat) === 'seer';
    if (line.round !== round && !isSeer) return 0;
    return weightOf(view, line, suspect) * (isSeer || line.seat === mySeat ? 4 : 1);
  });
  return against.reduce((sum, weight) => sum + weight, 0);
}

/** What somebody who sees this can say by day. */
function dayLines(view: GeceView, said: readonly Said[], rng: Rng): Lines {
  const chance = (share: number) => rng() < share;
  const { mySeat, myRole, round, lastNight, lastProtect, seerLog, seats } = view;
  const about = (seat: number, lines: Lines) => lines.map((line) => line.replace('{who}', firstName(view, seat)));
  const today = said.filter((line) => line.round === round);
  const mine = today.filter(({ seat }) => seat === mySeat);
  const isLie = ({ text }: Said) => myRole === 'seer' && AS_SEER.test(foldSearch(text));
  const attack = today
    .slice(today.lastIndexOf(mine.at(-1)!) + 1)
    .findLast((line) => seats[line.seat].alive && (isLie(line) || weightOf(view, line, mySeat) > 0));
  if (mine.length >= MOST_LINES || (mine.length > 0 && !attack)) return [];

  const suspect = suspectOf(view, said, rng);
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
