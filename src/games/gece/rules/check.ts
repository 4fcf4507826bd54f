/*
 * Compares the fields of a match with each other and collects a Turkish message for each rule that
 * is broken, so an empty list means that no contradiction was found. Each rule pairs a condition
 * that is true when the state is wrong with its message. Rules about the whole match run once,
 * while those about deaths, choices, votes and requests run for each seat. The helpers only read
 * the state and don't stop at the first problem, so one mistake may produce several messages.
 */
import { failedChecks } from '../../checks';
import { type GeceState, geceLiving, geceSeatOfRole, geceWinnerOf } from './match';
import { GECE_MAX_ROUNDS, GECE_PHASE_NAMES, type GeceRole, geceRoleList } from './roles';

/** Looks for contradictions in a match. Returns a message for each one found. */
export function checkGeceState(match: GeceState): string[] {
  const { gameType, phase, players, picks, ready, votes } = match;
  const seats = players.map((_, seat) => seat);
  return [
    ...failedChecks([
      [gameType !== 'gece', `oyun türü ${gameType}`],
      [!Object.hasOwn(GECE_PHASE_NAMES, phase), `geçersiz evre ${phase}`],
      [[picks, ready, votes].some((list) => list.length !== players.length), 'dizi boyları koltuk sayısına eşit değil'],
    ]),
    ...checkRoles(match),
    ...seats.flatMap((seat) => checkDeath(match, seat)),
    ...checkPhase(match),
    ...seats.flatMap((seat) => checkPick(match, seat)),
    ...seats.flatMap((seat) => checkVote(match, seat)),
    ...seats.flatMap((seat) => checkReady(match, seat)),
    ...checkResults(match),
  ];
}

/**
 * Counts the dead and those who left too, so a role has to stay with its seat for the whole match.
 */
function checkRoles({ players, extended, vampires }: GeceState): string[] {
  // Sorts a copy, because `sort` would reorder the caller's list. The joined text makes two lists
  // comparable regardless of the seats the roles were dealt to.
  const sorted = (roles: GeceRole[]) => [...roles].sort().join();
  const roles = players.map((player) => player.role);
  const expected = geceRoleList(players.length, extended);
  const count = roles.filter((role) => role === 'vampire').length;
  return failedChecks([
    [sorted(roles) !== sorted(expected), `rol dağılımı ${sorted(roles)}, olması gereken ${sorted(expected)}`],
    [count !== vampires, `vampir sayısı ${count}, kayıtlı ${vampires}`],
  ]);
}

function checkDeath({ players, round }: GeceState, seat: number): string[] {
  const { dead, death } = players[seat];
  const deathRound = death?.round ?? 1;
  // Somebody who left alive has neither `dead` nor a death record. In round 2, a death dated 0 or
  // 3 is reported.
  return failedChecks([
    [dead !== (death !== null), `koltuk ${seat}: ölüm kaydı tutarsız`],
    [death !== null && (deathRound < 1 || deathRound > round), `koltuk ${seat}: ölüm turu ${deathRound}`],
  ]);
}

function checkPhase({ phase, matchOver, deadline, winner, round }: GeceState): string[] {
  const isOver = phase === 'over';
  // Comparing two booleans catches a mismatch in both directions. In round 0 only `role` and
  // `over` are possible; from round 1 on, `role` is the one phase that may not return.
  return failedChecks([
    [isOver !== matchOver, 'matchOver ile evre uyuşmuyor'],
    [isOver !== (deadline === null), 'deadline yalnız oyun bitince boş olur'],
    [isOver !== (winner !== null), 'kazanan yalnız oyun bitince belli olur'],
    [round < 0 || round > GECE_MAX_ROUNDS, `geçersiz tur ${round}`],
    [round === 0 ? phase !== 'role' && !isOver : phase === 'role', `tur ${round} evre ${phase}`],
  ]);
}

function checkPick({ phase, players, picks, lastProtect }: GeceState, seat: number): string[] {
  const target = picks[seat] ?? null;
  // Seat 0 is a valid target, so only null means that nobody was chosen.
  if (target === null) return [];
  const { role } = players[seat];
  // A target outside the table is undefined and therefore counts as not living. A vampire who
  // chooses themselves breaks the rule about choosing vampires, but a doctor may protect
  // themselves.
  return failedChecks([
    [phase !== 'night', `gece dışında seçim (koltuk ${seat})`],
    [!geceLiving(players[seat]), `yaşamayan koltuk ${seat} seçim yapmış`],
    [!geceLiving(players[target]), `koltuk ${seat} yaşamayan ${target}'yi seçmiş`],
    [role === 'vampire' && players[target]?.role === 'vampire', `vampir ${seat} vampir ${target}'yi seçmiş`],
    [role === 'doctor' && target === lastProtect, 'doktor aynı kişiyi üst üste koruyor'],
    [role === 'seer' && target === seat, 'gözcü kendine bakıyor'],
    [role === 'villager' || role === 'hunter', `gece görevi olmayan ${seat} seçim yapmış`],
  ]);
}

function checkVote({ phase, players, votes }: GeceState, seat: number): string[] {
  const target = votes[seat] ?? null;
  if (target === null) return [];
  // When a player dies or leaves, votes for them have to be cleared as well as their own, or this
  // reports them.
  return failedChecks([
    [phase !== 'vote', `oylama dışında oy (koltuk ${seat})`],
    [!geceLiving(players[seat]), `yaşamayan koltuk ${seat} oy vermiş`],
    [!geceLiving(players[target]) || target === seat, `koltuk ${seat} geçersiz oy ${target}`],
  ]);
}

function checkReady({ phase, players, ready }: GeceState, seat: number): string[] {
  if (!ready[seat]) return [];
  return failedChecks([
    [phase !== 'day', `gündüz dışında hazır (koltuk ${seat})`],
    [!geceLiving(players[seat]), `yaşamayan koltuk ${seat} hazır`],
  ]);
}

function checkResults(match: GeceState): string[] {
  const { phase, players, hunterPending, lastNight, reveal, lastProtect, seerLog } = match;
  // During `morning` and `reveal`, a team may have won already, because the table first shows who has died. During
  // `hunter`, the shot may still change who wins.
  const isUnannounced = ['role', 'night', 'day', 'vote'].includes(phase) && geceWinnerOf(match) !== null;
  // Without a hunter the index is -1 and `hunter` is undefined, so a pending shot or a `hunter`
  // phase is then reported.
  const hunter = players[geceSeatOfRole(match, 'hunter')];
  const victim = lastNight?.victim ?? null;
  const revealed = reveal?.seat ?? null;
  // The protected seat only has to exist, as its player may have died or left since.
  return [
    ...failedChecks([
      [isUnannounced, `kazanan belli ama oyun sürüyor (${phase})`],
      [hunterPending && !hunter?.dead, 'avcı beklemede ama ölmemiş'],
      [phase === 'hunter' && (!hunter?.dead || hunter.left), 'avcı evresi geçersiz'],
      [victim !== null && players[victim]?.death?.cause !== 'night', 'gece kurbanı ölü değil'],
      [revealed !== null && !players[revealed]?.dead, 'açıklanan oyuncu ölü değil'],
      [lastProtect !== null && !players[lastProtect], 'geçersiz korunan koltuk'],
    ]),
    ...seerLog
      .filter(({ seat, role }) => players[seat]?.role !== role)
      .map(({ seat }) => `gözcü kaydı yanlış (koltuk ${seat})`),
  ];
}
