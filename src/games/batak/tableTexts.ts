/*
 * Turns a game view and the roster of names into the Turkish texts and row objects for the table,
 * the hand, the deal result and the match end. The functions are pure: they read their arguments,
 * build new strings or arrays and keep no state. Seat names go through `nameOf` and scores through
 * `scoreText`, so the same seat or number reads alike in the different places. Where team scores
 * or team tricks are present, the rows and texts describe two pairs, and otherwise they describe
 * single seats.
 */
import type { GameSessionState } from '../../core/service/gameSession';
import { upperTr, withLocative } from '../../core/turkish';
import type { MatchEndRowData } from '../../table/match/MatchEndCard';
import { outcomeForSeat, rankAmongScores, scoreRows } from '../../table/match/scoreRows';
import {
  briefName,
  firstName,
  type NamesAndAvatarsById,
  SEAT_NAME_MAX,
  seatFace,
  seatName,
} from '../../table/match/seatNames';
import { cardSpeech } from '../cards/CardFace';
import { SUIT_NAME, type Suit } from '../cards/suitsAndRanks';
import { type BatakCard, MAX_BID, MIN_BID, SEATS, teamOf } from './rules/cards';
import type { BatakBid, FinishedDeal } from './rules/match';
import { type BatakLegal, type BatakView, hintFromView } from './rules/view';
import type { TableDisplayState } from './scene';

/**
 * Sets the fallback word in one place, so the callers can't differ in it.
 */
export const nameOf = (view: BatakView, roster: NamesAndAvatarsById, seat: number) =>
  seatName(view, roster, seat, 'Oyuncu');

/** Formats a score with a real minus sign instead of a hyphen. */
export const scoreText = (score: number) => (score < 0 ? `−${-score}` : String(score));
/**
 * 5 becomes "+5", -3 becomes "−3" through `scoreText`, and 0 stays "0" without a sign.
 */
export const formatScoreDelta = (delta: number) => (delta > 0 ? `+${delta}` : scoreText(delta));

/**
 * A team's number is also the number of its first seat. `teamName` and the end card rely on this
 * when they add 2 to get the partner.
 */
const TEAMS = [0, 1] as const;
/**
 * Team 0 is seats 0 and 2, team 1 is seats 1 and 3. `shorten` works on each name before they are
 * joined, because afterwards it would see both partners as one long name.
 */
const teamName = (view: BatakView, roster: NamesAndAvatarsById, team: number, shorten = (name: string) => name) =>
  [team, team + 2].map((seat) => shorten(nameOf(view, roster, seat))).join(' & ');

// --- the table

export interface ScoreLineData {
  name: string;
  score: number;
  me: boolean;
}

/**
 * The two team lines are named from the player's side, so `1 - myTeam` picks the opponents: 1 for
 * team 0, and 0 for team 1.
 */
export function scoreLines(view: BatakView, roster: NamesAndAvatarsById): ScoreLineData[] {
  const { teamScores, players, mySeat } = view;
  const myTeam = teamOf(mySeat);
  const lines = teamScores
    ? [
        { name: 'Biz', score: teamScores[myTeam], me: true },
        { name: 'Onlar', score: teamScores[1 - myTeam], me: false },
      ]
    : players.map(({ score }, seat) => ({ name: nameOf(view, roster, seat), score, me: seat === mySeat }));
  // Both branches build a new array, so sorting in place leaves the view untouched. Equal scores
  // keep their order: the player's own team first, or the lower seat first.
  return lines.sort((a, b) => b.score - a.score);
}

/** Returns each seat's last bid or pass in this deal. */
export const lastBids = (bids: readonly BatakBid[]): Map<number, BatakBid> =>
  new Map(bids.map((bid) => [bid.seat, bid]));

/**
 * A seat without a bid gives undefined, so there is no label. A null value is a pass, which is
 * different from not having bid yet.
 */
export const bidLabel = (bid?: Pick<BatakBid, 'value'>) => bid && (bid.value === null ? 'Pas' : `${bid.value} dedi`);

/** Returns the trump, or null if it isn't known yet. If spades are always trump, it is known from the start. */
export const knownTrump = ({ trump, kozMaca }: BatakView): Suit | null => trump ?? (kozMaca ? 'S' : null);

/**
 * The order of the checks matters. A trump that is set wins, then the rule that spades are always
 * trump, and the stage counts only when neither gives an answer.
 */
export function trumpBadgeSubtitle({ trump, trumpBroken, stage, kozMaca }: BatakView): string {
  if (trump) return `${SUIT_NAME[trump]} · ${trumpBroken ? 'açıldı' : 'açılmadı'}`;
  if (kozMaca) return 'Hep maça';
  return stage === 'trump' ? 'Seçiliyor' : 'İhale sürüyor';
}

/** Returns the text below the bid chip. */
export function bidChipSubtitle(view: BatakView, roster: NamesAndAvatarsById): string {
  const { stage, bidder, bid, mySeat } = view;
  // Compares with null because seat 0 is a valid bidder but falsy.
  if (bidder === null) return `${MIN_BID} ile ${MAX_BID} arası ya da pas`;
  const name = nameOf(view, roster, bidder);
  if (stage === 'bid') return `En yüksek: ${name} ${bid}`;
  return bidder === mySeat ? `İhale sende · ${bid} el` : `İhale ${withLocative(name)} · ${bid} el`;
}

export function getTurnLabel(view: BatakView, roster: NamesAndAvatarsById): string {
  // Comes before the checks of `turn`, so a finished deal never names a player to move.
  if (view.phase !== 'playing') return 'EL BİTTİ';
  if (view.turn === view.mySeat) return 'SIRA SENDE';
  return upperTr(`Sıra ${withLocative(briefName(nameOf(view, roster, view.turn), SEAT_NAME_MAX))}`);
}

/**
 * Screen readers read out `spokenText`. A status of the kind `wait` has none, because the other players' moves are
 * announced as they happen.
 */
export type StatusLineContent = { spokenText?: string } & (
  | { kind: 'hint'; left: string; right: string | null; suit: Suit | null }
  | { kind: 'wait'; text: string; uri?: string | null; gender?: string | null }
  | { kind: 'warn' | 'info'; text: string }
);

/** Returns what the status line shows, or null if it is hidden. */
export function statusLineContent(
  shown: TableDisplayState,
  roster: NamesAndAvatarsById,
  legal: BatakLegal,
): StatusLineContent | null {
  // The order below is a ranking: a notice hides the trick's winner, and the winner hides the hint
  // or the waiting text.
  const { view, notice, scene } = shown;
  if (notice) {
    // The trump panel itself announces that the player has the contract.
    const spokenText = notice.kind === 'info' && legal.chooseTrump ? undefined : notice.text;
    return { kind: notice.kind, text: notice.text, spokenText };
  }
  if (scene?.stage === 'hold' && scene.winner !== null) {
    const text = scene.winner === view.mySeat ? 'Eli sen aldın' : `Eli ${nameOf(view, roster, scene.winner)} aldı`;
    return { kind: 'info', text, spokenText: text };
  }
  // While the last card of a trick flies, the view already names the next player. Hide the status line until it can
  // show who has won the trick.
  if (view.phase !== 'playing' || (scene?.stage === 'fly' && scene.full)) return null;
  // This can be null too, and then the status line is hidden although it is the player's turn.
  if (legal.myTurn) return hintOf(view);
  const name = nameOf(view, roster, view.turn);
  const text = view.stage === 'trump' ? `${name} kozu seçiyor` : `${name} düşünüyor`;
  return { kind: 'wait', text, ...seatFace(view, roster, view.turn) };
}

/**
 * Has to match the start of the hint word for word. Otherwise `hintOf` looks for a colon instead.
 */
const LEAD_TEXT = 'Eli sen açıyorsun';

/**
 * Splits a hint into two parts. "A: B." gives left "A" and right "B", and `LEAD_TEXT` followed by
 * ". B." gives `LEAD_TEXT` and "B". Without a place to split, the whole hint goes left and right
 * is null.
 */
function hintOf(view: BatakView): StatusLineContent | null {
  const hint = hintFromView(view)?.replace(/\.$/, '');
  if (!hint) return null;
  const splitAt = hint.startsWith(LEAD_TEXT) ? LEAD_TEXT.length : hint.indexOf(': ');
  const left = splitAt < 0 ? hint : hint.slice(0, splitAt);
  // Starts where `left` ends, so the separator is still there and has to be removed.
  const right = hint.slice(left.length).replace(/^[.:]\s*/, '');
  return { kind: 'hint', left, right: right || null, suit: view.ledSuit, spokenText: hint };
}

/**
 * What the spoken label of a card in the hand depends on. `playable` has no effect while
 * `mustPlay` is false.
 */
interface CardState {
  trump: Suit | null;
  selected: boolean;
  /** Whether it is the player's turn to play a card. */
  mustPlay: boolean;
  playable: boolean;
}

/**
 * For a selected, playable trump card on the player's turn, the name is followed by " (koz),
 * seçili, atmak için yeniden dokun". Outside that turn the part about the action is empty.
 */
export function handCardLabel(card: BatakCard, { trump, selected, mustPlay, playable }: CardState): string {
  const actionText = !mustPlay
    ? ''
    : !playable
      ? ', şu an oynanamaz'
      : selected
        ? ', atmak için yeniden dokun'
        : ', seç';
  return `${cardSpeech(card)}${card.suit === trump ? ' (koz)' : ''}${selected ? ', seçili' : ''}${actionText}`;
}

// --- the end of a deal

export interface DealResultRowData {
  /**
   * Built from the team or seat, such as "team0" or "seat3", and not from the row's place, which
   * changes with the bidder.
   */
  key: string;
  name: string;
  /** The first name, or those of both partners. */
  firstNames: string;
  uri?: string | null;
  gender?: string | null;
  sub: string;
  /**
   * The change from this deal alone. The running total is part of `sub`.
   */
  delta: number;
  me: boolean;
  /** Whether this row's contract failed. */
  batak: boolean;
}

/** Returns the rows of the deal's result, starting with the player or pair that had the contract. */
export function dealResultRows(
  view: BatakView,
  roster: NamesAndAvatarsById,
  result: FinishedDeal,
): DealResultRowData[] {
  const { teamTricks, teamDeltas, bidder, bid, made } = result;
  const { mySeat, teamScores, players } = view;
  if (teamTricks && teamDeltas) {
    // With two teams, `1 - first` is the one that defended.
    const first = teamOf(bidder);
    return [first, 1 - first].map((team) => {
      const me = teamOf(mySeat) === team;
      const contract = team === first ? ` · ihale ${bid}` : '';
      const total = scoreText(teamScores?.[team] ?? players[team].score);
      // The player's own pair shows the player's face, and the other pair shows that of its first
      // seat.
      return {
        key: `team${team}`,
        name: teamName(view, roster, team),
        firstNames: teamName(view, roster, team, firstName),
        ...seatFace(view, roster, me ? mySeat : team),
        sub: `Aldı ${teamTricks[team]} el${contract} · toplam ${total}`,
        delta: teamDeltas[team],
        me,
        batak: team === first && !made,
      };
    });
  }

  const bidsBySeat = lastBids(view.bids);
  // Starts at the bidder and wraps around: with four seats and bidder 2, the order is 2, 3, 0, 1.
  return Array.from({ length: SEATS }, (_, i) => (bidder + i) % SEATS).map((seat) => {
    const me = seat === mySeat;
    const taken = result.tricks[seat];
    const seatBid = bidsBySeat.get(seat);
    const took = me ? 'aldın' : 'aldı';
    // The bidder's row shows the contract, other seats show their last bid or pass, and a seat
    // without either shows just its tricks. That is why the verb is capitalised in the last case.
    const bidAndTricks =
      seat === bidder
        ? `${me ? 'Söyledin' : 'Söyledi'} ${bid} · ${took} ${taken}`
        : seatBid
          ? `${seatBid.value ?? 'Pas'} ${me ? 'dedin' : 'dedi'} · ${took} ${taken} el`
          : `${me ? 'Aldın' : 'Aldı'} ${taken} el`;
    return {
      key: `seat${seat}`,
      name: nameOf(view, roster, seat),
      firstNames: firstName(nameOf(view, roster, seat)),
      ...seatFace(view, roster, seat),
      sub: `${bidAndTricks} · toplam ${scoreText(players[seat].score)}`,
      delta: result.deltas[seat],
      me,
      batak: seat === bidder && !made,
    };
  });
}

/** Explains how the contract was scored. */
export function dealResultText(view: BatakView, roster: NamesAndAvatarsById, result: FinishedDeal): string {
  const { bidder, bid, made, tricks, teamTricks } = result;
  if (teamTricks) {
    const taken = teamTricks[teamOf(bidder)];
    return `Takım ${bid} söyledi, ${taken} aldı → ${made ? 'aldığı kadar artı' : 'ihale kadar eksi'}`;
  }
  const me = bidder === view.mySeat;
  const said = `${nameOf(view, roster, bidder)} ${bid} ${me ? 'söyledin' : 'söyledi'}`;
  const took = `${tricks[bidder]} ${me ? 'aldın' : 'aldı'}`;
  // The added "n" is the ending for "you": "aldığı" becomes "aldığın".
  const score = made ? `aldığı${me ? 'n' : ''} kadar artı` : `söylediği${me ? 'n' : ''} kadar eksi`;
  return `${said}, ${took} → ${score}`;
}

// --- the end of the match

export function getEndCardContent(view: BatakView, roster: NamesAndAvatarsById, end: GameSessionState['end']) {
  const { teamScores, deals, mySeat } = view;
  if (!teamScores) {
    const rows = scoreRows(view, roster, end).map((row) => ({ ...row, value: `${scoreText(row.score)} puan` }));
    return { rows, subtitle: `${deals} el oynandı` };
  }
  const rows: (MatchEndRowData & { score: number })[] = TEAMS.map((team) => {
    // The team's number serves as a seat here, since seat 0 is in team 0 and seat 1 in team 1.
    const outcome = outcomeForSeat(end, team);
    const score = teamScores[team];
    // `win` follows the outcome if there is one. Otherwise the higher score wins, and with equal
    // scores neither row is marked.
    return {
      rank: rankAmongScores(score, teamScores),
      name: teamName(view, roster, team),
      value: `${scoreText(score)} puan`,
      score,
      me: teamOf(mySeat) === team,
      seats: [team, team + 2],
      win: outcome ? outcome === 'win' : score > teamScores[1 - team],
    };
  }).sort((a, b) => b.score - a.score);
  // Has to come before the next line. After a tie, the first row would be team 0, which would then
  // be named as the winner.
  if (teamScores[0] === teamScores[1]) return { rows, subtitle: 'Takımlar berabere' };
  return { rows, subtitle: rows[0].me ? 'Takımın kazandı' : 'Rakip takım kazandı' };
}
