import type { GameKey } from '../../src/core/catalog';
import type { MatchState, SeatView } from '../../src/games/engine';
import { HOSTED_GAME_DEFINITIONS } from '../../src/games/hosts';
import { type Rng, seededRng, shuffleWith } from '../../src/games/random';
import { chooseResidentMove } from './chooseResidentMove';
import { RecentLines } from './recentLines';
import { MatchTalk, type ResidentMove, type TalkLine } from './talk';

/** A scripted player among the residents. */
export interface ScriptedPlayer {
  role: string;
  moveOf(view: SeatView, talk: MatchTalk, rng: Rng): ResidentMove | null;
}

const NAMES = 'Elif,Umut Ş.,Defne,Kaan,Işıl,Çağrı Koç,Ebru,Nuri,Şule,Can'.split(',');

/** Plays a match among residents and perhaps a scripted player, second by second like the service but without waits. */
export function simulateMatch(
  game: GameKey,
  players: number,
  rng: Rng,
  guest?: ScriptedPlayer,
  recentLines = new RecentLines(),
) {
  const { engine, mayTalkInMatch = () => true } = HOSTED_GAME_DEFINITIONS[game];
  if (engine.kind !== 'phase') throw new Error(`Only games with phases can be simulated, not ${game}`);
  const seats = NAMES.slice(0, players).map((name) => {
    return { id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false };
  });
  let state = engine.newMatch({ seats, options: { players }, tableId: 't', tableName: '', stake: 0 }, rng, 0);
  const { players: cards } = state as MatchState & { players: { role: string }[] };
  const guestSeat = cards.findIndex(({ role }) => role === guest?.role);
  const talk = new MatchTalk([guestSeat], recentLines);
  const act = (seat: number, move: ResidentMove, now: number) => {
    const { action, say, line } = move;
    if (line) talk.use(line);
    if (say && mayTalkInMatch(state, seat)) talk.hear(seat, say, move);
    const next = action && engine.applyAction(state, seat, action, now);
    if (next && !next.ok) throw new Error(`${next.reason} ${JSON.stringify(action)}`);
    if (next) state = next.state;
    talk.see(state);
  };
  for (let now = 0; !state.matchOver; now += 1000) {
    const ticked = engine.tick(state, now, rng);
    if (ticked.ok) state = ticked.state;
    talk.pass(state);
    for (const seat of shuffleWith([...seats.keys()], rng)) {
      const move =
        seat === guestSeat
          ? guest!.moveOf(engine.viewFor(state, seat), talk, rng)
          : chooseResidentMove(game, state, seat, talk, rng);
      if (move) act(seat, move, now);
    }
  }
  const hasWon = (role: string) =>
    engine.matchOutcome(state)![cards.findIndex((card) => card.role === role)].outcome === 'win';
  return { state, said: talk.said, hasWon };
}

/**
 * Returns the moves that a resident makes in 1,000 attempts at the same second of a match. Leaves out attempts in which
 * the resident does nothing. The latest line is a minute old, so everybody has had time to read it.
 */
export function sampleResidentMoves(
  game: GameKey,
  state: MatchState,
  seat: number,
  said: readonly TalkLine[] = [],
  lasted = 60,
): ResidentMove[] {
  const rng = seededRng(seat);
  const talk = Object.assign(new MatchTalk(), { said, silence: 60, pause: 60, lasted, step: 1 });
  for (const { line } of said) if (line) talk.use(line);
  return Array.from({ length: 1000 }, () => chooseResidentMove(game, state, seat, talk, rng)).filter(
    (move) => move !== null,
  );
}
