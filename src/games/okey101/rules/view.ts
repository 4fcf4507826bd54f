import type { SeatOutcome } from '../../engine';
import { botChooseDiscard, botPlanTurn } from './bots';
import { hasDrawn, type Okey101Match, type Okey101Player, SEATS } from './match';
import type { Attachment, MeldGroup, Okey101Action } from './steps';
import { DECK_SIZE, HAND_BASE, HAND_MAX, type Tile } from './tiles';

type SharedFields = Omit<Okey101Match, 'players' | 'stock' | 'meldSeq'>;
type PublicPlayer = Pick<
  Okey101Player,
  'id' | 'name' | 'avatarUrl' | 'isBot' | 'level' | 'isVip' | 'score' | 'opened' | 'openedPoints' | 'openedWithPairs'
>;

export interface Okey101SeatView extends PublicPlayer {
  handCount: number;
  /** Added by the match's host. */
  connected?: boolean;
}

/** What one seat may see of a match. */
export interface Okey101View extends SharedFields {
  mySeat: number;
  stockCount: number;
  myHand: Tile[];
  players: Okey101SeatView[];
  /** The end of the turn and the time of the view, both on the host's clock. */
  deadline?: number | null;
  serverNow?: number;
}

const publicPlayer = (player: PublicPlayer): PublicPlayer => ({
  id: player.id,
  name: player.name,
  avatarUrl: player.avatarUrl,
  isBot: player.isBot,
  level: player.level,
  isVip: player.isVip,
  score: player.score,
  opened: player.opened,
  openedPoints: player.openedPoints,
  openedWithPairs: player.openedWithPairs,
});

/** The fields that lie open on the table. Named one by one: what a record gains later stays hidden. */
const sharedFields = (match: SharedFields): SharedFields => ({
  seq: match.seq,
  tableId: match.tableId,
  tableName: match.tableName,
  stake: match.stake,
  mode: match.mode,
  phase: match.phase,
  round: match.round,
  maxRounds: match.maxRounds,
  starter: match.starter,
  turn: match.turn,
  turnSeq: match.turnSeq,
  drawn: match.drawn,
  owedTileId: match.owedTileId,
  indicator: match.indicator,
  okey: match.okey,
  discard: match.discard,
  lastDiscardBySeat: match.lastDiscardBySeat,
  melds: match.melds,
  winnerSeat: match.winnerSeat,
  finishKind: match.finishKind,
  roundDeltas: match.roundDeltas,
  matchOver: match.matchOver,
});

/** The view of one seat; `extras` are fields that the host adds. */
export function viewFor<Extras extends object = object>(
  match: Okey101Match,
  seat: number,
  extras?: Extras,
): Okey101View & Extras {
  return {
    ...sharedFields(match),
    mySeat: seat,
    stockCount: match.stock.length,
    myHand: match.players[seat]?.hand ?? [],
    players: match.players.map((player) => ({ ...publicPlayer(player), handCount: player.hand.length })),
    ...(extras as Extras),
  };
}

/** A record on which the moves of the view's own seat can be tried. Whatever the view hides is a blank tile. */
export function projectView(view: Okey101View): Okey101Match {
  const blanks = (count: number, prefix: string) =>
    Array.from({ length: count }, (_, i): Tile => ({ id: `${prefix}${i}`, color: 'black', value: 0 }));
  return {
    ...sharedFields(view),
    mode: view.mode === 'ESLI' ? 'ESLI' : 'TEK',
    players: view.players.map((player, seat) => ({
      ...publicPlayer(player),
      hand: seat === view.mySeat ? view.myHand : blanks(player.handCount, `?h${seat}-`),
    })),
    stock: blanks(view.stockCount, '?s'),
    meldSeq: 1,
  };
}

/**
 * The action that a bot plays now. Asked again after each accepted action, it goes on with the same turn.
 * With `skipMelds` it lays nothing, so it takes nothing from the pile and returns what it owes.
 */
export function botStep(match: Okey101Match, seat: number, skipMelds = false): Okey101Action | null {
  if (match.phase !== 'playing' || match.turn !== seat) return null;
  const { hand, opened, openedWithPairs, skill = 'medium' } = match.players[seat];
  const plan = (tiles: Tile[], owed: string | null) =>
    botPlanTurn(tiles, match.okey, opened, match.melds, owed, openedWithPairs, skill);

  if (!hasDrawn(match, seat)) {
    const top = match.discard.at(-1);
    // An easy bot never finds a use for the pile's tile, so it needs no plan.
    const takes = !skipMelds && top && skill !== 'easy' && plan([...hand, top], top.id).owedUsed;
    return { type: 'draw', from: takes ? 'discard' : 'stock' };
  }

  const owed = hand.find((tile) => tile.id === match.owedTileId)?.id ?? null;
  if (skipMelds) {
    if (owed) return { type: 'return' };
  } else {
    const { newMelds, tableMelds, pairs, owedUsed } = plan(hand, owed);
    if (owed && !owedUsed) return { type: 'return' };

    const ids = (tiles: Tile[]) => tiles.map((tile) => tile.id);
    const groups: MeldGroup[] = newMelds.map((tiles) => ({ kind: 'seri', tileIds: ids(tiles) }));
    const attach = match.melds.flatMap((lying, i): Attachment[] => {
      const added = tableMelds[i].filter((tile) => !lying.tiles.includes(tile));
      return added.length > 0 ? [{ meldId: lying.id, tileIds: ids(added) }] : [];
    });
    if (groups.length > 0 || attach.length > 0) {
      return { type: 'meld', groups: pairs ? [{ kind: 'cift', tileIds: ids(newMelds.flat()) }] : groups, attach };
    }
  }
  return hand.length > 0 ? throwTile(hand, match, { opened, skill }) : null;
}

/** The action for a seat whose time ran out. It never lays melds. */
export function timeoutStep(match: Okey101Match, seat: number): Okey101Action | null {
  if (match.phase !== 'playing' || match.turn !== seat) return null;
  if (!hasDrawn(match, seat)) return { type: 'draw', from: 'stock' };
  const { hand, opened } = match.players[seat];
  if (hand.some((tile) => tile.id === match.owedTileId)) return { type: 'return' };
  return hand.length > 0 ? throwTile(hand, match, { opened }) : null;
}

const throwTile = (hand: Tile[], match: Okey101Match, how: Parameters<typeof botChooseDiscard>[2]): Okey101Action => ({
  type: 'discard',
  tileId: botChooseDiscard(hand, match.okey, how).id,
});

/** The problems of a record, as texts; none when all 106 tiles lie where they may. */
export function checkState(match: Okey101Match): string[] {
  const problems: string[] = [];
  const found = new Map<string, string>();
  const walk = (tiles: readonly Tile[], place: string) => {
    for (const { id } of tiles) {
      const first = found.get(id);
      if (first === undefined) found.set(id, place);
      else problems.push(`taş ${id} iki yerde: ${first} ve ${place}`);
    }
  };
  walk(match.stock, 'istif');
  walk(match.discard, 'yer');
  match.players.forEach((player, seat) => {
    walk(player.hand, `el${seat}`);
  });
  for (const lying of match.melds) walk(lying.tiles, `per ${lying.id}`);
  walk([match.indicator], 'gösterge');

  if (found.size !== DECK_SIZE) problems.push(`taş sayısı ${found.size}, olması gereken ${DECK_SIZE}`);
  if (match.turn < 0 || match.turn >= SEATS) problems.push(`geçersiz sıra ${match.turn}`);
  if (match.phase === 'playing') {
    match.players.forEach(({ hand }, seat) => {
      const most = seat === match.turn ? HAND_MAX : HAND_BASE;
      if (hand.length > most) problems.push(`el${seat} ${hand.length} taş (en fazla ${most})`);
      if (hand.length === 0) problems.push(`el${seat} boş ama el sürüyor`);
    });
  }
  match.lastDiscardBySeat.forEach((last, seat) => {
    if (last && !match.discard.some((tile) => tile.id === last.id)) problems.push(`koltuk ${seat} atığı yerde değil`);
  });
  if (match.owedTileId && !match.players[match.turn]?.hand.some((tile) => tile.id === match.owedTileId)) {
    problems.push('borç taş sıradakinin elinde değil');
  }
  return problems;
}

/** How a match that is over ended for each seat. */
export function matchOutcome(match: Okey101Match): SeatOutcome['outcome'][] | null {
  if (match.phase !== 'finished' || !match.matchOver) return null;
  const winners = winningSeats(match);
  return match.players.map((_, seat) => {
    if (winners.length > 0 && !winners.includes(seat)) return 'lose';
    return winners.length === 1 ? 'win' : 'draw';
  });
}

function winningSeats({ maxRounds, players, winnerSeat, roundDeltas }: Okey101Match): number[] {
  const lowest = (points: number[]) => points.flatMap((value, seat) => (value === Math.min(...points) ? [seat] : []));
  if (maxRounds > 1) return lowest(players.map((player) => player.score));
  if (winnerSeat !== null) return [winnerSeat];
  return roundDeltas && players.some((player) => player.opened) ? lowest(roundDeltas) : [];
}
