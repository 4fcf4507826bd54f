import type { GameKey } from '../../src/core/catalog';
import { type CasusView, legalFromView as casusLegal } from '../../src/games/casus/rules/view';
import type { CizMatch } from '../../src/games/ciz/rules/match';
import type { CizView } from '../../src/games/ciz/rules/view';
import type { SeatView } from '../../src/games/engine';
import { type GeceLegal, type GeceView, geceSeatRole, legalFromView } from '../../src/games/gece/rules/view';
import { HOSTED_GAMES } from '../../src/games/hosts';
import type { GameHost } from '../gameHost';
import type { Service } from '../service';
import type { HostedMatch, HostedState, Table } from '../state';
import { linesSince, type TableChat } from '../tableChat';
import { answersFor, doubtsOf, isBeingAsked, likelyPlaces, questionFor } from './casusTalk';
import { drawingMove, guessOf, HAND_MS, withDrawableWord } from './cizMoves';
import { blameOf, dayLines } from './geceTalk';
import { type Lines, lineOf, type Said } from './smallTalk';

/** How likely somebody is to act within a second of the evening, and to ask or answer while the whole table waits for it. */
const QUICKNESS = 0.12;
const AWAITED = 0.3;

/** So many seconds of the evening belong to whoever has just said something at the table. */
const READING = 3;

/** An action of the game, words, or an action with the words that go with it. */
interface Choice {
  type?: string;
  say?: Lines;
  [detail: string]: unknown;
}
/** What a seat could do now, one of which is done by chance; an entry without an action is a moment of doubt. */
type Choices = readonly (Choice | null)[];

/** The games that people play by talking have no bots. So that one person can try them, the evening's players join in. */
const CHOICES: Record<GameKey, ((view: SeatView, said: readonly Said[], state: HostedState) => Choices) | null> = {
  // Bots play these.
  okey101: null,
  okey: null,
  renk: null,
  pisti: null,
  batak: null,
  tavla: null,
  gece: (view, said) => geceChoices(view as GeceView, said),
  ciz: (view, _said, state) => [guessOf(view as CizView, (state as unknown as CizMatch).word)],
  casus: (view, said) => casusChoices(view as CasusView, said),
};

const repeat = <Value>(value: Value, times: number): Value[] => new Array(Math.max(1, times)).fill(value);

export function geceChoices(view: GeceView, said: readonly Said[]): Choices {
  const legal = legalFromView(view);
  if (!legal) return [];
  if (legal.type === 'ready') {
    if (!legal.on) return [];
    const ask = { type: 'ready', on: true };
    const say = dayLines(view, said, suspectsOf(view, said));
    if (say.length > 0) return [{ say }];
    // Nobody hurries those who talk, unless somebody else has had enough.
    return view.ready?.count ? [ask] : [ask, ...repeat(null, 9)];
  }
  const choose = (seats: readonly number[]) => seats.map((seat) => ({ type: legal.type, seat }));
  // The night waits for vampires who disagree, so the first one who has chosen leads.
  const leader = view.pack?.find(({ target }) => target !== null);
  if (leader && leader.seat !== view.mySeat && leader.target !== view.myTarget) return choose([leader.target!]);
  const hasChosen = view.myTarget !== null || (view.vote?.mine ?? null) !== null;
  if (hasChosen) return [];
  return choose(legal.type === 'target' ? likelySeats(view, legal) : suspectsOf(view, said));
}

/** Whom a vote could hit, the more often the more is said against them or has voted for them already. */
function suspectsOf(view: GeceView, said: readonly Said[]): number[] {
  const others = view.seats.filter(({ alive, seat }) => alive && seat !== view.mySeat).map(({ seat }) => seat);
  return likelySeats(view, { type: 'vote', seats: others }).flatMap((seat) =>
    repeat(seat, 1 + 2 * ((view.vote?.tally[seat] ?? 0) + blameOf(view, said, seat))),
  );
}

/** What somebody has learned of the others counts: no vampire votes for a friend, and no seer spares one or looks twice. */
function likelySeats(view: GeceView, { type, seats }: GeceLegal): readonly number[] {
  if (view.nightAction === 'protect' && type === 'target') return seats;
  const caught = seats.filter((seat) => geceSeatRole(view, seat) === 'vampire');
  if (type !== 'target' && view.myRole !== 'vampire' && caught.length > 0) return caught;
  const strangers = seats.filter((seat) => geceSeatRole(view, seat) === null);
  return strangers.length > 0 ? strangers : seats;
}

export function casusChoices(view: CasusView, said: readonly Said[]): Choices {
  const { phase, players } = view;
  const legal = casusLegal(view);
  if (phase === 'vote' && view.myVote !== null) return [];
  // A wrong guess would end the game for everybody, so only a caught spy dares one.
  if (phase === 'lastChance') {
    return legal.length > 0 ? likelyPlaces(view, said).map(({ id }) => ({ type: 'guess', place: id })) : [];
  }
  const turn = legal.flatMap((action): Choice[] => {
    switch (action.type) {
      case 'vote':
        return repeat(action, 1 + 2 * players[action.seat].votes + 3 * doubtsOf(view, said, action.seat));
      case 'ask':
        return [{ ...action, say: [questionFor(view, action.seat)] }];
      case 'answered':
        return isBeingAsked(view, said) ? [] : [{ ...action, say: answersFor(view, said) }];
      default:
        return [];
    }
  });
  if (turn.length > 0) return turn;
  // Nobody calls a vote that no person has asked for.
  return view.voteRequests > 0 && !view.myVoteRequest ? [{ type: 'callVote', on: true }, ...repeat(null, 9)] : [];
}

/** What has been said in a match, and how many seconds of the evening ago the last of it. */
interface Talk {
  said: Said[];
  last?: string;
  silence: number;
}

/** Lets the residents at hosted tables play; gives what ends that. */
export function residentMoves({ settings, state }: Service, host: GameHost, chat: TableChat): () => void {
  if (settings.residents === 0 || settings.pace === 0) return () => {};
  const talks = new WeakMap<HostedMatch, Talk>();
  const listen = (table: Table, match: HostedMatch): Talk => {
    const talk = talks.get(match) ?? { said: [], last: table.chat.at(-1)?.id, silence: 0 };
    talks.set(match, talk);
    const fresh = linesSince(table, talk.last);
    const { questions, round } = match.state as { questions?: number; round?: number };
    const turn = questions ?? round ?? 0;
    for (const { userId, text } of fresh) {
      const seat = match.playerIds.indexOf(userId);
      if (seat >= 0) talk.said.push({ seat, text, turn });
    }
    talk.last = table.chat.at(-1)?.id;
    talk.silence = fresh.length > 0 ? 0 : talk.silence + 1;
    return talk;
  };

  const pass = () => {
    for (const table of state.tables.values()) {
      const choicesOf = CHOICES[table.gameType];
      // A match that is over may be one of another game: its table can have changed since.
      const { match } = table;
      if (!choicesOf || !match || match.settled) continue;
      const talk = listen(table, match);
      for (const [seat, playerId] of match.playerIds.entries()) {
        const one = state.accounts.get(playerId);
        if (talk.silence < READING) break;
        if (!one?.resident) continue;
        const view = HOSTED_GAMES[table.gameType].engine.viewFor(match.state, seat);
        const choices = choicesOf(view, talk.said, match.state);
        const { say = [], ...action } = choices[Math.floor(Math.random() * choices.length)] ?? {};
        if (Math.random() > (action.type && say.length > 0 ? AWAITED : QUICKNESS)) continue;
        const known = talk.said.map((line) => line.text);
        const text = lineOf(one, say, known, Math.random);
        if (text) {
          chat.write(table, one, text);
          listen(table, match);
        }
        if (action.type) host.actFor(table, playerId, action);
      }
    }
  };
  const draw = () => {
    for (const table of state.tables.values()) {
      const match = table.gameType === 'ciz' && table.match;
      if (!match || match.settled) continue;
      const drawing = withDrawableWord(match.state as unknown as CizMatch);
      const playerId = match.playerIds[drawing.drawer];
      if (!state.accounts.get(playerId)?.resident) continue;
      match.state = drawing as unknown as HostedState;
      const action = drawingMove(drawing);
      if (action) host.actFor(table, playerId, action);
    }
  };
  const beats = [setInterval(pass, 1000 / settings.pace), setInterval(draw, HAND_MS / settings.pace)];
  return () => {
    for (const beat of beats) clearInterval(beat);
  };
}
