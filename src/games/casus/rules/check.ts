/*
 * Tests a match for combinations of fields that cannot occur together and describes each one in a
 * Turkish message. The entry point runs groups of checks over the same match and joins their
 * results, so an empty array means that nothing was found. The groups only read the match, and
 * their order decides just the order of the messages. A condition passed to failedChecks states
 * the problem, not the healthy case.
 */
import { failedChecks } from '../../checks';
import { CASUS_MAX_QUESTIONS } from './limits';
import { activeSeats, type CasusMatch, castVoteCount, isActive, voteNeedOf, voteRequestsOf } from './match';
import { isKnownPlace } from './places';

/**
 * Typed as plain strings, so the compiler doesn't tie this list to CasusPhase. A phase added there
 * but not here would be reported as unknown.
 */
const PHASES = ['card', 'questions', 'vote', 'lastChance', 'over'];

/** Looks for contradictions in a match. Returns a message for each one found. */
export function checkCasusState(match: CasusMatch): string[] {
  return [
    ...checkSetup(match),
    ...match.players.flatMap((_, seat) => checkPlayer(match, seat)),
    ...checkEnd(match),
    ...checkCounts(match),
    ...(match.phase === 'questions' ? checkQuestions(match) : checkNoQuestion(match)),
    ...checkVotes(match),
  ];
}

function checkSetup({ gameType, phase, seq, placeIds, place, spyCount, players }: CasusMatch): string[] {
  // Counts spies who are out or have left too. With two spies, the total must still be 2 after one
  // is caught.
  const spies = players.filter(({ role }) => role === 'spy').length;
  return failedChecks([
    [gameType !== 'casus', 'oyun türü casus değil'],
    [!PHASES.includes(phase), `bilinmeyen evre ${phase}`],
    [!Number.isInteger(seq) || seq < 0, 'geçersiz seq'],
    [placeIds.length === 0, 'yer listesi boş'],
    [new Set(placeIds).size !== placeIds.length, 'yer listesinde tekrar var'],
    [!placeIds.includes(place), 'gizli yer listede yok'],
    [!placeIds.every(isKnownPlace), 'listede bilinmeyen yer'],
    [spyCount !== 1 && spyCount !== 2, `casus sayısı ${spyCount}`],
    [spies !== spyCount, `casus ${spies}, olması gereken ${spyCount}`],
    [spyCount === 2 && players.length < 6, '6 kişiden azda 2 casus'],
  ]);
}

/**
 * Being out is reserved for spies whose card is face up; a player who leaves is marked by `left`
 * instead. A vote request must be cleared when its player becomes inactive or the phase moves on
 * from questions.
 */
function checkPlayer(match: CasusMatch, seat: number): string[] {
  const { phase, players } = match;
  const player = players[seat];
  const { role, out, shown, voteReq } = player;
  const vote = voteProblem(match, seat);
  return [
    ...failedChecks([
      [out && role !== 'spy', `koltuk ${seat} casus değil ama oyundan çıkmış`],
      [out && !shown, `koltuk ${seat} çıkmış ama kartı açılmamış`],
      [voteReq && !(isActive(player) && phase === 'questions'), `koltuk ${seat} geçersiz oylama isteği`],
    ]),
    ...(vote ? [vote] : []),
  ];
}

/**
 * Returns only the first problem of a seat. In a six-player match, a vote for seat 9 is caught by
 * the last test, because players[9] is undefined and so not active.
 */
function voteProblem({ phase, players }: CasusMatch, seat: number): string | null {
  const { vote } = players[seat];
  if (vote === null) return null;
  if (phase !== 'vote') return `koltuk ${seat} oylama dışında oy`;
  if (!isActive(players[seat])) return `koltuk ${seat} oyunda değil ama oy vermiş`;
  return vote === seat || !isActive(players[vote]) ? `koltuk ${seat} geçersiz oy ${vote}` : null;
}

function checkEnd({ phase, matchOver, deadline, winner, endReason, players }: CasusMatch): string[] {
  const isOver = phase === 'over';
  // If four players are active and all four are agents, the two counts are equal, which means no
  // spy remains and the match should be over.
  const active = players.filter(isActive);
  const agents = active.filter(({ role }) => role === 'agent').length;
  return failedChecks([
    [isOver !== matchOver, 'evre ile matchOver uyuşmuyor'],
    [isOver !== (deadline === null), 'deadline yalnız oyun bitince boş olur'],
    [isOver !== (winner !== null && endReason !== null), 'kazanan yalnız oyun bitince belli olur'],
    [!isOver && agents === active.length, 'oyunda casus kalmadı ama oyun sürüyor'],
    [!isOver && agents < 2, '2’den az oyuncu kaldı ama oyun sürüyor'],
  ]);
}

function checkCounts({ phase, players, asker, target, lastAsker, questions, questionsEnd }: CasusMatch): string[] {
  // Null passes because a match can have no target or last asker. With six players, the valid
  // seats are 0 to 5.
  const isSeat = (seat: number | null) =>
    seat === null || (Number.isInteger(seat) && seat >= 0 && seat < players.length);
  // The phase 'over' is exempt from both time checks, so a finished match may have questionsEnd
  // set or null.
  return failedChecks([
    [![asker, target, lastAsker].every(isSeat), 'geçersiz koltuk numarası'],
    [questions < 0 || questions > CASUS_MAX_QUESTIONS, `soru sayısı ${questions}`],
    [phase === 'card' && questionsEnd !== null, 'kart evresinde tur süresi başlamış'],
    [phase !== 'card' && phase !== 'over' && questionsEnd === null, 'tur süresi yok'],
  ]);
}

function checkQuestions(match: CasusMatch): string[] {
  const { players, asker, target, lastAsker, questions, questionsEnd, stepEnd, deadline } = match;
  // Both times must exist before the deadline can be compared with the earlier one. If the step
  // ends at 45,000 and the questions at 300,000, the deadline must be 45,000.
  const timed = stepEnd !== null && questionsEnd !== null;
  return failedChecks([
    [!isActive(players[asker]), 'soran oyunda değil'],
    [target !== null && (target === asker || !isActive(players[target])), 'geçersiz soru sorulan'],
    [lastAsker !== null && lastAsker === asker, 'soran kendine geri soramaz durumu'],
    [questions >= CASUS_MAX_QUESTIONS, `${CASUS_MAX_QUESTIONS} soru bitti ama sorular sürüyor`],
    [!timed, 'soru süreleri eksik'],
    [timed && deadline !== Math.min(questionsEnd, stepEnd), 'soru evresi deadline yanlış'],
    [voteRequestsOf(match) >= voteNeedOf(match), 'oylama isteği yeterli ama oylama başlamadı'],
  ]);
}

const checkNoQuestion = ({ target, stepEnd }: CasusMatch) =>
  failedChecks([
    [target !== null, 'soru evresi dışında soru bekleniyor'],
    [stepEnd !== null, 'soru evresi dışında adım süresi'],
  ]);

function checkVotes(match: CasusMatch): string[] {
  const { phase, players, placeIds, place: secret, lastChanceSeat, revealed, guesses } = match;
  // The test for more than zero active players below keeps 0 votes out of 0 players from counting
  // as a complete vote.
  const active = activeSeats(match).length;
  const caught = lastChanceSeat === null ? undefined : players[lastChanceSeat];
  // A spy making the last guess must still be active, so `out` may be set only after this phase,
  // while the card must already be face up.
  const mayGuess = isActive(caught) && caught?.role === 'spy' && caught.shown;
  // Each stored guess is compared with the secret place again, so a wrong `correct` flag is found
  // as well. Every bad record adds the same message.
  return [
    ...failedChecks([
      [phase === 'vote' && active > 0 && castVoteCount(match) === active, 'herkes oy verdi ama oylama sürüyor'],
      [phase === 'lastChance' && !mayGuess, 'son şans geçersiz casusta'],
      [phase !== 'lastChance' && lastChanceSeat !== null, 'son şans evresi dışında tahmin eden var'],
      [revealed !== null && players[revealed.seat]?.role !== revealed.role, 'açılan rol yanlış'],
    ]),
    ...guesses
      .filter(
        ({ seat, place, correct }) =>
          !placeIds.includes(place) || correct !== (place === secret) || players[seat]?.role !== 'spy',
      )
      .map(() => 'geçersiz tahmin kaydı'),
  ];
}
