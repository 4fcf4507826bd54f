import type { CizMatch } from '../../src/games/ciz/rules/match';
import { shuffleWith } from '../../src/games/random';
import type { GameHost } from '../gameHost';
import { tryResidentAction } from '../refusal';
import type { Service } from '../service';
import type { HostedMatch, HostedState, Table } from '../state';
import { linesSince, type TableChats } from '../tableChat';
import { mayTalkInMatch } from '../tables';
import { chooseResidentMove } from './chooseResidentMove';
import { chooseDrawingMove, ensureDrawableWord, STROKE_PIECE_MS } from './ciz/moves';
import type { RecentLines } from './recentLines';
import { inTypingStyle } from './smallTalk';
import { MatchTalk } from './talk';

/** Number of a table's latest words that residents avoid when they draw, even in its next matches. */
const MAX_REMEMBERED_WORDS = 40;

/** Lets residents play the games that have no bots. Returns a function that stops them. */
export function startResidentMoves(
  { settings, state, rng }: Service,
  host: GameHost,
  chat: TableChats,
  recentLines: RecentLines,
): () => void {
  if (settings.residents === 0 || settings.pace === 0) return () => {};
  const talks = new WeakMap<HostedMatch, { talk: MatchTalk; last?: string }>();
  const hearNewLines = (table: Table, match: HostedMatch) => {
    const isGuest = (id: string) => !state.accounts.get(id)?.resident;
    const hearing = talks.get(match) ?? {
      talk: new MatchTalk(
        match.playerIds.flatMap((id, seat) => (isGuest(id) ? [seat] : [])),
        recentLines,
      ),
      last: table.chat.at(-1)?.id,
    };
    talks.set(match, hearing);
    for (const { userId, text } of linesSince(table, hearing.last)) {
      const seat = match.playerIds.indexOf(userId);
      // What residents say apart from their moves is small talk without a meaning for the game.
      if (seat >= 0) hearing.talk.hear(seat, text, isGuest(userId) ? {} : { means: {} });
    }
    hearing.last = table.chat.at(-1)?.id;
    return hearing;
  };

  const playSecond = (table: Table, match: HostedMatch) => {
    const hearing = hearNewLines(table, match);
    const { talk } = hearing;
    talk.pass(match.state);
    const residents = match.playerIds.flatMap((id, seat) => {
      const one = state.accounts.get(id);
      return one?.resident ? [{ one, seat }] : [];
    });
    // If several residents could write in this second, only the first one in the loop does, so the order is random.
    for (const { one: resident, seat } of shuffleWith(residents, rng)) {
      const move = chooseResidentMove(table.gameType, match.state, seat, talk, rng);
      if (!move) continue;
      if (move.line) talk.use(move.line);
      if (move.say) {
        const text = inTypingStyle(resident, move.say);
        chat.write(table, resident, text);
        hearing.last = table.chat.at(-1)?.id;
        talk.hear(seat, text, move);
      }
      if (move.action) host.actFor(table, resident.id, move.action);
      talk.see(match.state);
    }
  };
  const playTable = (table: Table, match: HostedMatch) => {
    playSecond(table, match);
    // People who are out just wait for the end. Once only residents can still talk, nobody needs time to type, so they
    // play twice as fast.
    const isAmongThemselves = match.playerIds.every(
      (id) => state.accounts.get(id)?.resident || !mayTalkInMatch(table, id),
    );
    if (isAmongThemselves && !match.settled) playSecond(table, match);
  };
  const drawnWords = new WeakMap<Table, string[]>();
  const drawPiece = (table: Table, match: HostedMatch) => {
    if (table.gameType !== 'ciz') return;
    const recentWords = drawnWords.get(table) ?? [];
    const { word } = match.state as unknown as CizMatch;
    if (word && !recentWords.includes(word)) drawnWords.set(table, [...recentWords, word].slice(-MAX_REMEMBERED_WORDS));
    const drawableMatch = ensureDrawableWord(match.state as unknown as CizMatch, recentWords, rng);
    const playerId = match.playerIds[drawableMatch.drawer];
    if (!state.accounts.get(playerId)?.resident) return;
    match.state = drawableMatch as unknown as HostedState;
    const action = chooseDrawingMove(drawableMatch, rng);
    if (action) host.actFor(table, playerId, action);
  };
  const atEachTable = (act: typeof playTable) => () => {
    for (const table of state.tables.values()) {
      const match = host.matchAt(table);
      if (match) tryResidentAction(() => act(table, match));
    }
  };
  const timers = [
    setInterval(atEachTable(playTable), 1000 / settings.pace),
    setInterval(atEachTable(drawPiece), STROKE_PIECE_MS / settings.pace),
  ];
  return () => {
    for (const timer of timers) clearInterval(timer);
  };
}
