/*
 * Turns a finished hand of 101 into the data for the shared results page: a headline about the
 * outcome, a ranked list of the seats and a button that leads on. The facts are derived once from
 * the game record, and the headline, subtitle and rows are then built from them, so they can't
 * disagree. The flag matchResult separates the end of a match of several hands from the result of
 * a single hand. Seat 0 is the player throughout.
 */
import type { MatchGains } from '../../core/store/tables/matchResults';
import { LobbyCountdown } from '../tilekit/MatchProgress';
import {
  formatSigned,
  leaveButtonProps,
  type ResultAction,
  type ResultEntry,
  type ResultsHeroData,
  ResultsPage,
} from '../tilekit/ResultsPage';
import type { GameRecord } from './play/record';
import { FINISH_LABEL } from './rules/penalties';
import { finisherSeat, handWinnerSeat, isMatchOver, outcomeForPayout } from './rules/results';

interface RoundResultsProps {
  game: GameRecord;
  chips: number;
  progress: MatchGains | null;
  onNextRound: ResultAction['onPress'];
  onLobby: () => void;
  onLeave: () => void;
}

/** The result of a hand, or of the whole match after its last hand. */
export function RoundResults({ game, chips, progress, onNextRound, onLobby, onLeave }: RoundResultsProps) {
  const facts = resultFacts(game);
  const { over, matchResult, round, rounds, outcome } = facts;
  const handTitle = rounds > 1 ? `EL ${round}/${rounds} SONUCU` : 'EL SONUCU';
  // After the last hand, the countdown and the button share the same handler. Otherwise the button
  // names the coming hand: after hand 1 of 3 it shows "Sonraki El (2/3)".
  const forward = over
    ? { label: 'Lobiye Dön', counter: <LobbyCountdown onDone={onLobby} />, onPress: onLobby }
    : { label: 'Sonraki El', shown: `Sonraki El (${round + 1}/${rounds})`, onPress: onNextRound };
  return (
    <ResultsPage
      eyebrow={matchResult ? 'MAÇ SONUCU' : handTitle}
      tableName={game.tableName || '101 Okey'}
      won={outcome === 'win'}
      hero={heroOf(game, facts)}
      list={{
        title: 'Masa sıralaması',
        column: rounds > 1 ? 'TOPLAM CEZA' : 'CEZA PUANI',
        rows: facts.ranking.map((seat, index) => rowOf(seat, index, rounds)),
        hint: 'En düşük ceza puanı kazanır.',
      }}
      progress={over ? progress : null}
      chips={chips}
      leave={leaveButtonProps(over, onLeave)}
      forward={forward}
    />
  );
}

type Facts = ReturnType<typeof resultFacts>;

function resultFacts(game: GameRecord) {
  const { players, round = 1, maxRounds: rounds = 1, roundDeltas } = game;
  const isOver = isMatchOver(game);
  // A match of a single hand is over after it but still counts as a hand result, so its texts
  // speak of the hand and not of the match.
  const matchResult = isOver && rounds > 1;
  // Deltas are used only if there is one for each seat. Otherwise the total scores take their
  // place below, and the rows leave out the points of the hand.
  const deltas = roundDeltas?.length === players.length ? roundDeltas : undefined;
  // The seat is stored before sorting, because the index no longer tells it afterwards. Sorting
  // works on the mapped copy, so game.players stays in seat order. Equal scores are ordered by
  // seat, which puts the player first among equals.
  const ranking = players
    .map((player, seat) => ({ ...player, seat, delta: deltas?.[seat] }))
    .sort((one, other) => one.score - other.score || one.seat - other.seat);
  // These are the scores that decide a tie. With totals of 120 and 90 and deltas of 10 and 40,
  // seat 0 is lowest in the hand, but seat 1 is lowest in the match.
  const comparedScores = players.map(({ score }, seat) => (matchResult ? score : (deltas?.[seat] ?? score)));
  const lowest = Math.min(...comparedScores);
  // The ranking goes by total score, so during a match the featured winner of the hand may not be
  // in its first row. If handWinnerSeat gives no valid index, featured is undefined, which its
  // users must handle.
  return {
    round,
    rounds,
    over: isOver,
    matchResult,
    outcome: outcomeForPayout(game),
    ranking,
    featured: matchResult ? ranking[0] : players[handWinnerSeat(game)],
    place: 1 + ranking.findIndex(({ seat }) => seat === 0),
    stockOut: finisherSeat(game) === -1,
    anyOpened: players.some((player) => player.opened),
    tied: players.filter((_, seat) => comparedScores[seat] === lowest),
  };
}

function heroOf(game: GameRecord, facts: Facts): ResultsHeroData {
  const { outcome, matchResult, featured, stockOut, tied, ranking } = facts;
  const titles = { draw: 'BERABERE', win: 'KAZANDIN', lose: matchResult ? 'MAÇ BİTTİ' : 'EL BİTTİ' };
  const names = { draw: 'Kazanan yok', win: 'Sen', lose: featured?.user.name || 'Sonuçlar' };
  const ending = stockOut ? 'İstif bitti' : 'El tamamlandı';
  // Tied players are listed only if some seats, but not all, share the lowest score. With two of
  // four level, both are listed; with all four level, the list is empty.
  return {
    winner: outcome === 'draw' ? null : (featured?.user ?? null),
    tied: tied.length > 1 && tied.length < ranking.length ? tied.map(({ user }) => user) : [],
    title: titles[outcome],
    name: names[outcome],
    subtitle: subtitleOf(facts),
    finish: game.finishKind ? FINISH_LABEL[game.finishKind] : ending,
  };
}

function subtitleOf({ outcome, matchResult, anyOpened, stockOut, featured, place }: Facts): string {
  if (outcome === 'draw') {
    if (matchResult) return 'Toplam cezada eşitlik var.';
    return anyOpened ? 'İstif bitti, en düşük cezalar eşit.' : 'İstif bitti, kimse açamadı.';
  }
  if (outcome === 'win') {
    if (matchResult) return 'Tebrikler! Maçın birincisi sensin.';
    return stockOut ? 'İstif bitti, en az cezayla sen kazandın.' : 'Güzel oyun! Bu eli sen bitirdin.';
  }
  // Only a loss gets this far, since a draw and a win have returned above.
  if (stockOut && !matchResult && featured) return `İstif bitti, ${featured.user.name} en az cezayla kazandı.`;
  // The place comes from the total scores, even after a single hand of a longer match. It is 0 if
  // the ranking has no seat 0, because findIndex then returns −1.
  return place > 0 ? `Bu ${matchResult ? 'maçı' : 'eli'} ${place}. sırada tamamladın.` : 'Masanın sonuçları aşağıda.';
}

function rowOf({ user, isBot, seat, score, delta }: Facts['ranking'][number], at: number, rounds: number): ResultEntry {
  const first = at === 0;
  const who = seat === 0 ? 'Sen' : isBot ? 'Bot oyuncu' : 'Oyuncu';
  // The non-breaking spaces keep "Bu el" and its points on the same line.
  const hand = rounds > 1 && delta !== undefined ? ` · Bu\u00a0el\u00a0${formatSigned(delta)}` : '';
  return {
    seat,
    face: user,
    name: user.name,
    place: `0${at + 1}`,
    detail: `${who}${first ? ' · Birinci' : ''}${hand}`,
    score: formatSigned(score),
    first,
  };
}
