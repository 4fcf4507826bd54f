/*
 * Audits a whole match and reports every contradiction it finds as a message, without changing the
 * match. `checkCizState` joins the results of five checkers, which look at the table, the phase,
 * the points, the hints and the lists with a size limit. In the rows passed to `failedChecks`, the
 * condition is true when something is wrong, and the text next to it says what. The checkers don't
 * use each other's results, so one broken field can cause several messages. An empty array means
 * that no contradiction was found.
 */
import { failedChecks } from '../../checks';
import { letterIndexes } from './guess';
import {
  activeSeats,
  CIZ_CHAT_MAX,
  CIZ_MAX_STROKES,
  type CizMatch,
  drawerPoints,
  isInt,
  isStroke,
  maxPublicHints,
} from './match';

const PHASES = ['choose', 'draw', 'reveal', 'over'];

/**
 * A set keeps each value once, so [0, 1, 1] shrinks from 3 entries to 2. This works for words and
 * seat numbers, but two equal objects would count as different.
 */
const hasDuplicates = (list: readonly unknown[]) => new Set(list).size !== list.length;

/** Looks for contradictions in a match. Returns a message for each one found. */
export function checkCizState(match: CizMatch): string[] {
  return [
    ...checkTable(match),
    ...checkPhase(match),
    ...checkPoints(match),
    ...checkHints(match),
    ...checkLists(match),
  ];
}

/**
 * The phase `over`, the flag `matchOver` and a null deadline must come together. The drawer's seat
 * is only checked if there are players, because an empty table has no valid seat.
 */
function checkTable(match: CizMatch): string[] {
  const { phase, players, drawer, queue, round, totalRounds, used } = match;
  const isOver = phase === 'over';
  const isSeat = (seat: unknown) => isInt(seat, 0, players.length - 1);
  // These lists are read by seat number, so each needs one entry per player.
  const wrongFields = (['gains', 'selfHints', 'near'] as const).filter(
    (field) => match[field].length !== players.length,
  );
  return [
    ...failedChecks([
      [match.gameType !== 'ciz', 'gameType ciz değil'],
      [!PHASES.includes(phase), `bilinmeyen evre ${phase}`],
      [isOver !== match.matchOver, 'matchOver evreyle uyuşmuyor'],
      [isOver !== (match.deadline === null), 'deadline evreyle uyuşmuyor'],
      [round < 1 || round > totalRounds, `tur geçersiz ${round}/${totalRounds}`],
      [players.length > 0 && !isSeat(drawer), `çizen koltuğu geçersiz ${drawer}`],
    ]),
    ...wrongFields.map((field) => `${field} uzunluğu koltuk sayısıyla uyuşmuyor`),
    ...players.flatMap(({ score }, seat) =>
      isInt(score, 0, Number.MAX_SAFE_INTEGER) ? [] : [`koltuk ${seat} puanı geçersiz ${score}`],
    ),
    ...failedChecks([
      [!isOver && activeSeats(match).length < 2, 'masada 2 kişiden az kaldı ama oyun sürüyor'],
      [hasDuplicates(queue) || !queue.every(isSeat), 'sıra geçersiz'],
      [queue.includes(drawer), 'çizen sırada da var'],
      [!isOver && queue.some((seat) => players[seat]?.left), 'ayrılan oyuncu sırada'],
      [hasDuplicates(used), 'aynı kelime iki kez sunuldu'],
    ]),
  ];
}

/**
 * Each phase has its own rules for the word: none may be set while the drawer is choosing, and
 * from then on it must be one of the used words.
 */
function checkPhase({ phase, players, drawer, choices, used, word, deadline, drawEnd, hintTimes }: CizMatch): string[] {
  const drawerLeft = players[drawer]?.left === true;
  if (phase === 'choose') {
    return failedChecks([
      [choices.length !== 3 || hasDuplicates(choices), '3 farklı kelime sunulmadı'],
      [!choices.every((choice) => used.includes(choice)), 'sunulan kelime kullanılmışlarda yok'],
      [word !== null, 'seçimde kelime belirlenmiş'],
      [drawerLeft, 'çizen ayrılmış ama seçim sürüyor'],
    ]);
  }
  // There is nothing to check here for a finished match, and `checkTable` already reports an
  // unknown phase.
  if (phase !== 'draw' && phase !== 'reveal') return [];
  const wordProblems = failedChecks([
    [!word, 'çizimde kelime yok'],
    [Boolean(word) && !used.includes(word!), 'kelime kullanılmışlarda yok'],
  ]);
  // A drawer who has left is allowed here, because leaving ends the drawing but the word is still
  // revealed.
  if (phase === 'reveal') return wordProblems;
  // Hint times must not decrease or lie past the end of the drawing. The first has no predecessor,
  // so it is compared with itself. With a `drawEnd` of 80000, [40000, 60000] passes and [60000,
  // 40000] doesn't.
  const badTime = hintTimes.some((time, i) => time > drawEnd || time < (hintTimes[i - 1] ?? time));
  return [
    ...wordProblems,
    ...failedChecks([
      [drawerLeft, 'çizen ayrılmış ama çizim sürüyor'],
      [deadline !== null && deadline > drawEnd, 'deadline çizim sonundan sonra'],
      [badTime, 'ipucu anları geçersiz'],
      [hintTimes.length > 0 && deadline !== hintTimes[0], 'deadline sıradaki ipucu anı değil'],
    ]),
  ];
}

/**
 * `gains` holds the points of the current drawing, which are already part of the score, so a gain
 * can't exceed its player's score. Only the drawer and those who guessed the word may have one.
 */
function checkPoints({ phase, players, drawer, guessed, gains }: CizMatch): string[] {
  const isSeat = (seat: unknown) => isInt(seat, 0, players.length - 1);
  // An empty table has no gain to look up, so 0 stands in for it.
  const drawerGain = players.length > 0 ? gains[drawer] : 0;
  return [
    ...failedChecks([
      [hasDuplicates(guessed) || !guessed.every(isSeat), 'bilenler geçersiz'],
      [guessed.includes(drawer), 'çizen bilenler arasında'],
      [phase === 'choose' && guessed.length > 0, 'seçimde bilen var'],
      [phase !== 'over' && drawerGain !== drawerPoints(guessed.length), 'çizenin puanı bilen sayısıyla uyuşmuyor'],
    ]),
    ...gains.flatMap((gain, seat) =>
      failedChecks([
        [!isInt(gain, 0, Number.MAX_SAFE_INTEGER), `koltuk ${seat} kazancı geçersiz`],
        [gain > 0 && seat !== drawer && !guessed.includes(seat), `koltuk ${seat} bilmeden puan aldı`],
        [gain > (players[seat]?.score ?? 0), `koltuk ${seat} kazancı puanından büyük`],
      ]),
    ),
  ];
}

function checkHints({ word, publicHints, selfHints, drawer }: CizMatch): string[] {
  // A missing word counts as an empty one. It has no letters, so an open position left over from
  // an earlier word is reported.
  const indexes = letterIndexes(word ?? '');
  const isLetter = (at: number) => indexes.includes(at);
  return [
    ...failedChecks([
      [publicHints.length > maxPublicHints(word ?? ''), 'fazla ortak ipucu açıldı'],
      [hasDuplicates(publicHints) || !publicHints.every(isLetter), 'ortak ipucu konumu geçersiz'],
    ]),
    ...selfHints.flatMap((at, seat) =>
      at < 0
        ? []
        : failedChecks([
            [!isLetter(at), `koltuk ${seat} ipucu konumu geçersiz`],
            [seat === drawer, 'çizen ipucu almış'],
          ]),
    ),
  ];
}

function checkLists({ phase, players, strokes, chat, winners }: CizMatch): string[] {
  // Also false for a seat number that doesn't exist, so such a winner is reported too.
  const hasStayed = (seat: number) => players[seat] !== undefined && !players[seat].left;
  // Chat ids must rise strictly, so a repeated id is reported. The line of a correct guess must
  // have no text, because the text would tell the others the word.
  return failedChecks([
    [strokes.length > CIZ_MAX_STROKES, 'çizgi sınırı aşıldı'],
    [strokes.length > 0 && !isStroke(strokes.at(-1)), 'son çizgi geçersiz'],
    [phase === 'choose' && strokes.length > 0, 'seçimde tuvalde çizgi var'],
    [chat.length > CIZ_CHAT_MAX, 'sohbet sınırı aşıldı'],
    [chat.some(({ kind, text }) => kind === 'correct' && text !== ''), 'doğru tahmin yazısı sohbette'],
    [chat.some(({ id }, i) => i > 0 && id <= chat[i - 1].id), 'sohbet sırası bozuk'],
    [phase === 'over' && !winners.every(hasStayed), 'kazanan geçersiz'],
  ]);
}
