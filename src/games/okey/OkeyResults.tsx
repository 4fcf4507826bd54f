/*
 * Turns the view of a finished hand into the props of the shared results page. The seats are first
 * ranked and a winner chosen; that winner then decides the hero and its sentence, while the order
 * decides the rows of the list. The spoken sentence for screen readers takes the same path, so it
 * names the same winner as the page. A seat number is the index into the seats, the players, their
 * scores and the point changes alike, so these lists must keep the same order.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { serverRematch } from '../../core/service/onlineConnection';
import type { User } from '../../core/store/records';
import type { MatchGains } from '../../core/store/tables/matchResults';
import { briefName, SEAT_NAME_MAX } from '../../table/match/seatNames';
import { Text } from '../../ui/boxedText';
import { LobbyCountdown } from '../tilekit/MatchProgress';
import {
  formatSigned,
  leaveButtonProps,
  type ResultAction,
  type ResultEntry,
  type ResultsHeroData,
  ResultsPage,
} from '../tilekit/ResultsPage';
import type { Tile } from '../tilekit/rules/tiles';
import { TileView } from '../tilekit/TileView';
import { secondsLeft } from '../tilekit/turnClock';
import { OKEY_FINISH_LABEL, OKEY_POINTS } from './rules/finish';
import { okeyRanks } from './rules/match';
import { SHOW_POINTS } from './rules/steps';
import type { OkeySeatView } from './rules/view';

export interface ResultPlayer extends Pick<User, 'name' | 'avatarUrl'>, Partial<Pick<User, 'gender'>> {
  /**
   * Changes only the word beside a player in the ranking, and not for the viewer's own seat, which
   * reads 'Sen' either way.
   */
  isBot: boolean;
}

interface OkeyResultsProps {
  /** The view of a finished hand. */
  view: OkeySeatView;
  /** In the order of the view's seats. */
  seats: ResultPlayer[];
  chips: number;
  /**
   * Reaches the page only once the match is over; after an ordinary hand, null is passed instead.
   */
  progress: MatchGains | null;
  /** When the next hand is dealt at the latest, on the clock of `performance.now()`. */
  nextAt: number | null;
  /**
   * Used only while the match goes on. The countdown inside the button just displays time and
   * never calls this.
   */
  onNextRound: ResultAction['onPress'];
  /**
   * Serves both as the press handler of the button and as the end of its countdown, so either one
   * can trigger it.
   */
  onLobby: () => void;
  onLeave: () => void;
}

/** The result of a hand, or of the whole match after its last one. */
export function OkeyResults(props: OkeyResultsProps) {
  const { view, seats, chips, progress, nextAt, onNextRound, onLobby, onLeave } = props;
  const { matchOver, round, tableName, winningGroups, finishTile, winnerSeat, mySeat } = view;
  // Computed once and shared, so that the hero, the `won` flag and the order of the rows can't
  // disagree.
  const facts = rankingAndWinnerOf(view);
  const isSingle = view.format === 'tek';
  // Changes only the wording of the button below; a press and the end of the countdown call
  // `onLobby` either way.
  const rematch = serverRematch();
  // Built on every render, but the countdown inside starts only when the page mounts it. That
  // needs this action to be passed as `forward`, which happens only after the match.
  const lobby: ResultAction = {
    label: rematch ? 'Lobiye Dön' : 'Aynı ayarla yeni masa',
    shown: rematch ? 'Lobiye Dön' : 'Aynı Ayarla Yeni Masa',
    short: rematch ? 'Lobiye Dön' : 'Yeni Masa',
    counter: <LobbyCountdown onDone={onLobby} />,
    onPress: onLobby,
  };
  const next: ResultAction = { label: 'Sonraki El', counter: <NextHandCountdown at={nextAt} />, onPress: onNextRound };
  // Goes by who finished this hand, not by `facts.winner`. If seat 2 finishes the last hand but
  // seat 0 wins the match on points, the hero shows seat 0 and this title still names seat 2.
  const handTitle = winnerSeat === mySeat ? 'Açtığın el' : `Kazanan el · ${nameOf(seats, winnerSeat)}`;

  return (
    <ResultsPage
      eyebrow={matchOver ? 'MAÇ SONUCU' : `EL ${round} SONUCU`}
      tableName={`Normal Okey · ${tableName}`}
      won={facts.winner === mySeat}
      hero={heroOf(view, seats, facts)}
      list={{
        title: isSingle ? 'Tekli masa' : 'Masa sıralaması',
        column: isSingle ? 'SONUÇ' : 'KALAN PUAN',
        rows: facts.order.map((seat, index) => rowOf(view, seats, seat, index)),
        hint: isSingle
          ? 'Tekli masa: tek el oynanır, eli bitiren kazanır.'
          : `Herkes ${view.startScore} puanla başlar; puanı 0’a inen olunca en yüksek puanlı kazanır.`,
      }}
      hand={
        winningGroups?.length
          ? (compact) => <WinningHand title={handTitle} groups={winningGroups} last={finishTile} compact={compact} />
          : undefined
      }
      progress={matchOver ? progress : null}
      chips={chips}
      leave={leaveButtonProps(matchOver, onLeave)}
      forward={matchOver ? lobby : next}
    />
  );
}

/**
 * `||` instead of `??` makes an empty name fall back to 'Rakip' too, not only a missing player.
 */
const nameOf = (seats: readonly ResultPlayer[], seat: number | null) =>
  (seat === null ? '' : seats[seat]?.name) || 'Rakip';

/**
 * Returns the seats by rank and the winner to celebrate: that of the match if it is over, otherwise that of the hand.
 */
export function rankingAndWinnerOf(view: OkeySeatView): { order: number[]; winner: number | null } {
  const { format, matchOver, winnerSeat } = view;
  const scores = view.players.map((player) => player.score);
  // A new array of seat numbers, so the in-place sorts below don't reorder anything in the view.
  const seats = scores.map((_, seat) => seat);
  if (format === 'tek') {
    // Puts the winner first and keeps the others by seat number. With seat 2 as the winner, the
    // order is 2, 0, 1, 3; without a winner, each comparison falls through to `a - b`, which gives
    // 0, 1, 2, 3.
    const order = seats.sort((a, b) => Number(b === winnerSeat) - Number(a === winnerSeat) || a - b);
    return { order, winner: winnerSeat };
  }
  const ranks = okeyRanks(scores);
  const leaders = seats.filter((seat) => ranks[seat] === 1);
  // More than one seat of rank 1 means a tie at the top, and the match then has no winner.
  const matchWinner = leaders.length === 1 ? leaders[0] : null;
  // Sorts by score, with the lower seat first among equals: scores of 4, 9, 9 and 0 give the order
  // 1, 2, 0, 3. The match winner counts only after the last hand; before that, the leader on
  // points is ignored in favour of whoever finished the hand.
  return { order: seats.sort((a, b) => scores[b] - scores[a] || a - b), winner: matchOver ? matchWinner : winnerSeat };
}

/**
 * A null winner stands for a tie in the match as well as for a hand that nobody finished, and both
 * get the title 'BERABERE'. The subtitle tells them apart.
 */
function heroOf(
  view: OkeySeatView,
  seats: readonly ResultPlayer[],
  { winner }: { winner: number | null },
): ResultsHeroData {
  const { mySeat, matchOver, finishKind, format, shownBy } = view;
  const isMine = winner === mySeat;
  const ending = matchOver ? 'MAÇ BİTTİ' : 'EL BİTTİ';
  // Only a points table charges the others for a finish, so a single hand shows the label of the
  // finish alone.
  const points = finishKind && format === 'puan' ? ` · diğerlerinden −${OKEY_POINTS[finishKind]}` : '';
  // When a points match ends without a finish, the line is left out entirely; in the other cases
  // it says that the stock ran out.
  const unfinished = matchOver && format === 'puan' ? undefined : 'İstif bitti';
  const finish = finishKind ? OKEY_FINISH_LABEL[finishKind] + points : unfinished;
  // Mention the point that a shown indicator costs the other players. Without it, their losses wouldn't add up.
  const indicator = shownBy === null ? '' : ` · gösterge\u00a0−${SHOW_POINTS}`;
  // For a null winner, `nameOf` yields a placeholder that `subtitleOf` never reads. `finish && …`
  // keeps the indicator's cost from appearing alone when there is no finish text to attach it to.
  return {
    winner: winner === null ? null : seats[winner],
    title: winner === null ? 'BERABERE' : isMine ? 'KAZANDIN' : ending,
    name: winner === null ? 'Kazanan yok' : isMine ? 'Sen' : nameOf(seats, winner),
    // A short name is enough, because the ranking shows the full one.
    subtitle: subtitleOf(view, winner, briefName(nameOf(seats, winner), SEAT_NAME_MAX)),
    finish: finish && finish + indicator,
  };
}

/** Says who has won, for screen readers. */
export function winnerText(view: OkeySeatView): string {
  // Works without the `seats` prop: the name comes from the view and isn't shortened, as speech
  // has no width limit.
  const { winner } = rankingAndWinnerOf(view);
  return subtitleOf(view, winner, winner === null ? '' : view.players[winner].name);
}

/**
 * Each branch handles a null winner before it looks at `isMine` or `name`, so callers may pass any
 * name when nobody has won.
 */
function subtitleOf({ format, matchOver, mySeat }: OkeySeatView, winner: number | null, name: string): string {
  const isMine = winner === mySeat;
  if (format === 'tek') {
    if (winner === null) return 'İstif bitti, kimse eli bitiremedi: masa ücretleri iade edilir.';
    return isMine ? 'Tebrikler! Eli bitirip masayı kazandın.' : `${name} eli bitirip masayı kazandı.`;
  }
  if (matchOver) {
    if (winner === null) return 'En yüksek puanda eşitlik var: masa ücretleri iade edilir.';
    return isMine ? 'Tebrikler! Maçı en yüksek puanla sen kazandın.' : `${name} maçı en yüksek puanla kazandı.`;
  }
  if (winner === null) return 'İstif bitti, kimse eli bitiremedi.';
  return isMine ? 'Güzel oyun! Bu eli sen bitirdin.' : `${name} bu eli bitirdi.`;
}

/**
 * `index` is the position in the ranking and `seat` the place at the table; only the latter may be
 * used to look up a player.
 */
function rowOf(view: OkeySeatView, seats: readonly ResultPlayer[], seat: number, index: number): ResultEntry {
  const { mySeat, winnerSeat, roundDeltas, players } = view;
  const { name, isBot } = seats[seat];
  const { score } = players[seat];
  const playerKind = seat === mySeat ? 'Sen' : isBot ? 'Bot oyuncu' : 'Oyuncu';
  const row = { seat, face: seats[seat], name: name || 'Oyuncu' };
  if (view.format === 'tek') {
    const won = seat === winnerSeat;
    // Without a winner, each row says 'İade', which matches the refund that the subtitle
    // announces.
    const outcome = winnerSeat === null ? 'İade' : won ? 'Kazandı' : 'Kaybetti';
    // A single hand has no order among the losers, so they get a dash instead of a place.
    return { ...row, place: won ? '01' : '–', detail: playerKind, score: outcome, first: won };
  }
  // Includes scores below 0, as a deduction can be larger than what was left: 2 points less 4
  // would be −2.
  const out = score <= 0;
  // The non-breaking spaces keep this text together if the line wraps.
  const handText = `Bu\u00a0el\u00a0${formatSigned(roundDeltas?.[seat] ?? 0)}`;
  // The place follows the position in the sorted list, so seats with equal scores still get
  // successive numbers.
  return {
    ...row,
    place: `0${index + 1}`,
    detail: `${playerKind} · ${handText}${out ? ' · Puanı\u00a0bitti' : ''}`,
    score: String(score),
    first: index === 0,
    out,
  };
}

interface WinningHandProps {
  title: string;
  /**
   * No group may be empty, because the id of its first tile serves as the React key.
   */
  groups: readonly (readonly Tile[])[];
  /** The tile that ended the hand. */
  last: Tile | null;
  compact: boolean;
}

function WinningHand({ title, groups, last, compact }: WinningHandProps) {
  // One size for the groups and the last tile, so that both stay aligned in the row.
  const size = compact ? { width: 17, height: 23 } : { width: 22, height: 30 };
  return (
    <View style={[styles.hand, compact && styles.tightHand]}>
      <Text style={styles.handTitle}>{title}</Text>
      <View style={styles.tiles}>
        <View style={[styles.groups, compact && styles.tightGroups]}>
          {groups.map((group) => (
            <View key={group[0].id} style={styles.group}>
              {group.map((tile) => (
                <TileView key={tile.id} tile={tile} {...size} />
              ))}
            </View>
          ))}
        </View>
        {last ? (
          <View style={styles.last}>
            <TileView tile={last} {...size} />
          </View>
        ) : null}
      </View>
    </View>
  );
}

/**
 * Twice per second, so the number shown is at most about half a second behind when a tick doesn't
 * fall on the change of a second.
 */
const TICK_MS = 500;

/** Shows the seconds until the next hand is dealt automatically, in the label of the button that asks for it. */
function NextHandCountdown({ at }: { at: number | null }) {
  // The initializer computes the first value, so the number is there at once and not only after
  // the first tick.
  const [left, setLeft] = useState(() => (at ? secondsLeft(at) : 0));
  useEffect(() => {
    if (!at) return;
    // Each tick calculates the rest from `at` instead of subtracting one, so late or skipped ticks
    // don't add up to an error.
    const timer = setInterval(() => setLeft(secondsLeft(at)), TICK_MS);
    // Stops the old timer when `at` changes or the button goes away; otherwise, several timers
    // would set the same state.
    return () => clearInterval(timer);
  }, [at]);
  return <Text>{at && left > 0 ? ` (${left})` : ''}</Text>;
}

const styles = StyleSheet.create({
  hand: {
    alignItems: 'center',
    gap: 8,
    paddingVertical: 10,
    paddingHorizontal: 8,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: 'rgba(235,194,113,0.28)',
    backgroundColor: 'rgba(235,194,113,0.07)',
  },
  tightHand: { gap: 4, paddingVertical: 6 },
  handTitle: { color: '#EBC271', fontSize: 12, fontWeight: '800' },
  tiles: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  groups: { flexShrink: 1, flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 8, rowGap: 6 },
  // On a small phone in portrait, seven pairs have to fit into one row.
  tightGroups: { columnGap: 4, rowGap: 4 },
  group: { flexDirection: 'row' },
  last: { justifyContent: 'center', paddingLeft: 8, borderLeftWidth: 1, borderColor: 'rgba(235,194,113,0.45)' },
});
